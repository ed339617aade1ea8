/*
 * Renders a hidden marker and, when the look changes at the same place, fades in the elements that
 * come after it under the same parent.
 */
import { useLayoutEffect, useRef } from 'react'
import { prefersReducedMotion } from '../../ui/input/motion.ts'

/** Fades in what follows it when the page changes without being turned. */
export function LookSwapFade({ place, look, animate }: { place: string; look: string; animate: boolean }) {
  const marker = useRef<HTMLSpanElement>(null)
  const last = useRef({ place, look })
  useLayoutEffect(() => {
    const before = last.current
    // Stored before the early return, so that a change without a fade is not made up for later.
    last.current = { place, look }
    if (!animate || before.place !== place || before.look === look || prefersReducedMotion()) return
    for (let face = marker.current?.nextElementSibling; face; face = face.nextElementSibling)
      face.animate({ opacity: [0, 1] }, { duration: 180, easing: 'ease-in-out' })
  }, [place, look, animate])
  return <span ref={marker} hidden />
}
