// The time of a drawing that moves.
import { useEffect, useState } from 'react'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'

/** Seconds since it became active, at most `fps` times a second. A clock that is stopped keeps its time and asks for no frames. */
export function useAnimationClock(active: boolean, still: number, fps = 30): number {
  const [seconds, setSeconds] = useState(() => (active && !prefersReducedMotion() ? 0 : still))
  useEffect(() => {
    if (!active || prefersReducedMotion()) return
    let [start, taken] = [-1, -Infinity]
    let frame = requestAnimationFrame(function tick(now) {
      if (prefersReducedMotion()) return
      frame = requestAnimationFrame(tick)
      if (start < 0) start = now
      if (now - taken < 1000 / fps - 2) return
      taken = now
      setSeconds((now - start) / 1000)
    })
    return () => cancelAnimationFrame(frame)
  }, [active, fps])
  return seconds
}
