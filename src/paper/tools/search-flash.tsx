// Lights up the spot that a search has led to.

import { useLayoutEffect, useRef } from 'react'
import { isSameMonth } from '../../core/calendar/months.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { weekOf } from '../../store/nav/position.ts'
import { nowMs, prefersReducedMotion } from '../../ui/input/motion.ts'
import {
  SEARCH_FLASH_MS,
  type SearchFlashTarget,
  searchFlashStore,
  useSearchFlash,
} from '../../ui/state/search-flash.ts'
import type { FaceProps } from '../faces.tsx'

/**
 * Offsets are shares of the running time, paired with the opacities by index: full at 8 %, down to
 * 0.55 at 22 %, full again from 36 to 70 %, then out.
 */
const pulse = { opacity: [0, 1, 0.55, 1, 1, 0], offset: [0, 0.08, 0.22, 0.36, 0.7, 1] }
const steady = { opacity: [1, 1, 0], offset: [0, 0.8, 1] }

/**
 * A front page matches by its face alone. Anything else needs a day and the same kind and slot,
 * and a slot that is left out counts as 0.
 */
function searchFlashMatches({ kind, front, day, slot = 0 }: SearchFlashTarget, page: FaceProps): boolean {
  if (kind === 'front') return page.face === front
  if (!day || kind !== page.kind || page.face === page.front || slot !== page.slot) return false
  if (kind === 'weekly') return weekOf(day) === weekOf(page.week)
  return kind === 'monthly' ? isSameMonth(day, page.day) : day === page.day
}

export function SearchFlash(page: FaceProps) {
  const { target, rect, at } = useSearchFlash((hit) => hit)
  const box = useRef<HTMLDivElement>(null)
  const shown = page.interactive && target !== null && searchFlashMatches(target, page)
  // As `at` is among the dependencies, a new hit on the same spot starts the light over.
  useLayoutEffect(() => {
    // A page that is turned back to meanwhile shows the rest.
    const timing = { duration: SEARCH_FLASH_MS, delay: at - nowMs() }
    // For a hit 300 ms ago the delay is -300, so the animation begins 300 ms in.
    const animation = box.current?.animate(prefersReducedMotion() ? steady : pulse, timing)
    if (animation) animation.onfinish = () => searchFlashStore.setState({ target: null })
    // Cancelling does not fire `onfinish`, so the target outlives a page that goes away too early.
    return () => animation?.cancel()
  }, [shown, at])
  // Stands after the hooks, which must run in every render.
  if (!shown) return null

  // A spot 100 wide gets a box of 116, 8 more on either side.
  const look = rect
    ? {
        left: rect.x - 8,
        top: rect.y - 4,
        width: rect.width + 16,
        height: rect.height + 8,
        background: 'rgba(255, 214, 64, 0.3)',
        boxShadow: '0 0 0 3px rgba(244, 188, 30, 0.75), 0 0 30px 6px rgba(255, 208, 56, 0.45)',
      }
    : {
        left: 0,
        top: 0,
        ...PAGE_DESIGN_SIZE[page.kind],
        boxShadow: 'inset 0 0 0 8px rgba(244, 188, 30, 0.75), inset 0 0 70px 16px rgba(255, 208, 56, 0.5)',
      }
  return (
    <div
      ref={box}
      data-search-flash={rect ? 'spot' : 'whole'}
      style={{ position: 'absolute', zIndex: 40, borderRadius: 12, opacity: 0, pointerEvents: 'none', ...look }}
    />
  )
}
