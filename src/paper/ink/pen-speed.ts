// How fast and how hard a pen moves over the paper, for whoever makes a sound of it.
import { createEventBus } from '../../ui/input/events.ts'

export type PenMotion =
  | { readonly phase: 'start'; readonly kind: 'pen' | 'marker' }
  /** In screen pixels for each second. */
  | { readonly phase: 'move'; readonly speed: number; readonly pressure: number }
  | { readonly phase: 'end' }

export const penMotionEvents = createEventBus<PenMotion>()

const FASTEST = 4000

export function trackPenSpeed(press: PointerEvent, kind: 'pen' | 'marker') {
  let last = press
  let speed = 0
  penMotionEvents.emit({ phase: 'start', kind })
  return {
    move(event: PointerEvent): void {
      const seconds = (event.timeStamp - last.timeStamp) / 1000
      if (seconds <= 0) return
      const way = Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY)
      speed = 0.6 * speed + 0.4 * Math.min(FASTEST, way / seconds)
      last = event
      penMotionEvents.emit({ phase: 'move', speed, pressure: (event.pointerType === 'pen' && event.pressure) || 0.5 })
    },
    end: (): void => void penMotionEvents.emit({ phase: 'end' }),
  }
}
