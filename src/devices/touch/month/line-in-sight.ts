// Scrolls the month until the line that is being written lies between the bars and the soft keyboard.
import { type RefObject, useEffect } from 'react'
import { rectBottom } from '../../../core/base/rect.ts'
import { REVEAL_MARGIN, revealShift } from '../../../core/touch/camera-pose.ts'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { deviceStore, keyboardTopOf } from '../../../ui/state/device.ts'
import { editStore } from '../../../ui/state/editing.ts'
import { caretRectOf, followWriting, writtenOn } from '../caret-line.ts'

/** Where what covers the lower end of the page begins while a line is written. */
export type WritingEnd = (keyboardTop: number | null) => number

/** `covered` is how much of the scroller's top lies under a bar. */
export function useLineInSight(scroller: RefObject<HTMLElement | null>, covered: number, end: WritingEnd): void {
  useEffect(() => {
    const look = () => {
      const box = scroller.current
      if (!box) return
      const field = writtenOn(box)
      const seen = rectOf(box)
      const bottom = field ? Math.min(rectBottom(seen), end(keyboardTopOf(deviceStore.getState()))) : rectBottom(seen)
      // The last lines of the sheet need room below them to come up.
      box.style.setProperty('--ph-monthly-room', `${rectBottom(seen) - bottom}px`)
      if (!field) return
      const rect = rectOf(field)
      // A keyboard that leaves too little room below the bar takes the bar's own.
      const needed = bottom - seen.y - rect.height - 2 * REVEAL_MARGIN
      const top = Math.min(covered, Math.max(deviceStore.getState().insets.top, needed))
      const area = { ...seen, y: seen.y + top, height: Math.max(40, bottom - seen.y - top) }
      const shift = revealShift(area, rect, () => caretRectOf(field, rect))
      // Not by the way that is left: with each key a scroll on its way would begin anew from elsewhere.
      const to = box.scrollTop - shift
      if (Math.abs(shift) >= 1) box.scrollTo({ top: to, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
    }
    const { soon, stop } = followWriting(look)
    const stops = [deviceStore.subscribe(soon), editStore.subscribe(soon), stop]
    return () => {
      for (const each of stops) each()
    }
  }, [scroller, covered, end])
}
