// A field of the month whose letters are too small to be read comes near while it is written, as on the pages of days.
import { type RefObject, useEffect } from 'react'
import { type Point, rectCentre, rectRight } from '../../../core/base/rect.ts'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { writeZoomOn } from '../../../store/device/desk.ts'
import { useLatest } from '../../../ui/overlays/floating.tsx'
import { closerToWrite, followWriting, writtenOn } from '../caret-line.ts'

const SIDE_ROOM = 16

export function useNearWhileWritten(
  scroller: RefObject<HTMLElement | null>,
  zoom: { readonly z: number; zoomTo(zoom: number, point: Point): void },
): void {
  const latest = useLatest(zoom)
  useEffect(() => {
    let before: number | null = null
    const { stop } = followWriting(() => {
      const box = scroller.current
      const field = box && writtenOn(box)
      const { z, zoomTo } = latest.current
      if (!box) return
      if (!field) {
        if (before !== null) zoomTo(before, rectCentre(rectOf(box)))
        before = null
        return
      }
      const [rect, seen] = [rectOf(field), rectOf(box)]
      const closer = before === null && writeZoomOn() && closerToWrite(field)
      if (closer) {
        before = z
        return zoomTo(z * closer, rectCentre(rect))
      }
      // The next field may lie beyond the side.
      const beyond =
        Math.min(0, rect.x - seen.x - SIDE_ROOM) || Math.max(0, rectRight(rect) - rectRight(seen) + SIDE_ROOM)
      if (beyond) box.scrollLeft += beyond
    })
    return stop
  }, [scroller, latest])
}
