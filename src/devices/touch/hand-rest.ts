// Whether a hand is at work on the glass. Until it rests, paper that the keyboard has pushed up stays where it is seen: the next stroke of a
// letter, or the next tick, is aimed at what lies there now.

/** Strokes and presses that belong together follow one another sooner. */
const AWAY_MS = 700

/** Calls `rested` each time the hand has been away for a moment. */
export function followHand(rested: () => void): { isNear(): boolean; stop(): void } {
  const down = new Set<number>()
  let away: ReturnType<typeof setTimeout> | undefined
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  const onDown = ({ pointerId, isPrimary }: PointerEvent) => {
    // A new first finger also says that the end of the last touch was never told.
    if (isPrimary) down.clear()
    down.add(pointerId)
    clearTimeout(away)
    away = undefined
  }
  const onEnd = ({ pointerId, isTrusted, type }: PointerEvent) => {
    // A drag takes the finger from all else by such a cancel, and goes on. A press that waited for its page comes there with its end.
    const isDragged = type === 'pointercancel' && !isTrusted
    if (isDragged || !down.delete(pointerId) || down.size > 0) return
    away = setTimeout(() => {
      away = undefined
      rested()
    }, AWAY_MS)
  }
  addEventListener('pointerdown', onDown, options)
  addEventListener('pointerup', onEnd, options)
  addEventListener('pointercancel', onEnd, options)
  return {
    isNear: () => down.size > 0 || away !== undefined,
    stop() {
      clearTimeout(away)
      listeners.abort()
    },
  }
}
