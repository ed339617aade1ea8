// How fast and how hard a pen moves over the paper, for whoever makes a sound of it.
import { soundPlayer } from '../../ui/sound/player.ts'

/** In screen pixels for each second. */
const FASTEST = 4000

export function trackPenSpeed(press: PointerEvent, kind: 'pen' | 'marker') {
  let last = press
  let speed = 0
  soundPlayer.penStart(kind)
  return {
    move(event: PointerEvent): void {
      const seconds = (event.timeStamp - last.timeStamp) / 1000
      if (seconds <= 0) return
      const way = Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY)
      speed = 0.6 * speed + 0.4 * Math.min(FASTEST, way / seconds)
      last = event
      soundPlayer.penMove(speed, (event.pointerType === 'pen' && event.pressure) || 0.5)
    },
    end: (): void => soundPlayer.penEnd(),
  }
}
