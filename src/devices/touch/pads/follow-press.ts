// One finger on a pad or sticker, and all that may end its press before it lifts.
import { smoothLean } from '../../../core/pads/motion.ts'
import { watchPageTurns, watchPressBreaks } from '../../../paper/pads/press-breaks.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'

export interface PressListener {
  move(event: PointerEvent): void
  up(event: PointerEvent): void
  /** The press was taken away: nothing of it may be written. */
  cancel(): void
}

/** Follows one pointer over the whole window, so that it outlives what it came down on. The answer ends it. */
export function followPress(
  { pointerId }: { readonly pointerId: number },
  { move, up, cancel }: PressListener,
): () => void {
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  const own = (run: (event: PointerEvent) => void) => (event: PointerEvent) =>
    event.pointerId === pointerId && run(event)
  addEventListener('pointermove', own(move), options)
  addEventListener('pointerup', own(up), options)
  addEventListener('pointercancel', own(cancel), options)
  watchPressBreaks(cancel, listening.signal)
  watchPageTurns(cancel, listening.signal)
  return () => listening.abort()
}

/** How a carried thing leans into the way it goes. */
export function leanMeter(start: PointerEvent): (event: PointerEvent) => number {
  let [last, lean] = [start, 0]
  return (event) => {
    const ms = event.timeStamp - last.timeStamp
    if (ms < 1) return lean
    lean = smoothLean(lean, ((event.clientX - last.clientX) * 1000) / ms, ms, prefersReducedMotion())
    last = event
    return lean
  }
}

/**
 * For a tap that has opened a field: the mouse events that follow it would fall beside a field that moves, and close it. The next tap may come
 * before the busy page has even drawn that field, and has its own.
 */
export function skipMouseEcho(): void {
  const skip = (event: Event) => event.cancelable && event.preventDefault()
  const next = new AbortController()
  addEventListener('touchend', skip, { capture: true, passive: false, once: true, signal: next.signal })
  addEventListener('pointerdown', () => next.abort(), { capture: true, once: true })
}
