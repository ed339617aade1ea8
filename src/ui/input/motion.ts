// Time and motion as the person at the screen wants them.

export function prefersReducedMotion(): boolean {
  return typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches
}

/** Milliseconds of a clock that never jumps, where there is one. */
export function nowMs(): number {
  return typeof performance === 'undefined' ? Date.now() : performance.now()
}

/** When the person did it, by the clock that all windows share. A busy one hears of it later. */
export const clockTimeOf = (event: Event | undefined): number =>
  Date.now() - (event ? performance.now() - event.timeStamp : 0)

/**
 * Calls back once when the element's own leaving animation has ended: one whose name ends in "-out". Without one it
 * calls back on the next frame, and after 420 ms at the latest. Returns a function that calls it off.
 */
export function afterCloseAnimation(element: Element | null, callback: () => void): () => void {
  const leaving = element && /-out(,|$)/.test(getComputedStyle(element).animationName)
  if (!leaving) {
    const frame = requestAnimationFrame(callback)
    return () => cancelAnimationFrame(frame)
  }
  const finish = () => {
    stop()
    callback()
  }
  const onEnd = (event: Event) => {
    if (event.target === element && (event as AnimationEvent).animationName.endsWith('-out')) finish()
  }
  const timer = setTimeout(finish, 420)
  const stop = () => {
    clearTimeout(timer)
    element.removeEventListener('animationend', onEnd)
  }
  element.addEventListener('animationend', onEnd)
  return stop
}
