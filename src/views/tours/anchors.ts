// Finds on the screen what a tour points at: controls by their `data-tour` mark, and pages.
import { useLayoutEffect, useState } from 'react'
import { type Rect, rectXYWH, unionOfRects } from '../../core/base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { overlapOf, type PageBox } from '../../core/tours/shapes.ts'

const OUT_OF_PLAY = '[aria-hidden="true"], [inert], [data-tour-layer]'

export const windowRect = (): Rect => rectXYWH(0, 0, innerWidth, innerHeight)

function shownBox(element: Element): Rect[] {
  const { x, y, width, height } = element.getBoundingClientRect()
  const box = { x, y, width, height }
  return overlapOf(box, windowRect(), 0.5) && element.checkVisibility({ visibilityProperty: true }) ? [box] : []
}

/** All that wear the mark, as one box. A control may be hidden from screen readers itself, but not lie in something that is. */
export function markedRect(mark: string): Rect | null {
  const marked = [...document.querySelectorAll(`[data-tour="${mark}"]`)]
  const boxes = marked.filter((element) => !element.parentElement?.closest(OUT_OF_PLAY)).flatMap(shownBox)
  return boxes.length ? unionOfRects(boxes) : null
}

/** With the key of a day, only its page; with `motto`, only the first page. */
export function pagesOnScreen(kind: PageKind, only?: string): PageBox[] {
  const mark = only === 'motto' ? '[data-motto-face]' : `[data-daily-day="${only}"]`
  return [...document.querySelectorAll(`[data-page-kind="${kind}"]`)]
    .filter((page) => !page.closest(OUT_OF_PLAY) && (!only || page.querySelector(mark)))
    .flatMap(shownBox)
    .map((box) => ({ box, u: box.width / PAGE_DESIGN_SIZE[kind].width }))
}

const toHalfPixels = (value: unknown) =>
  JSON.stringify(value, (_, part) => (typeof part === 'number' ? Math.round(part * 2) : part))

/** Measures at once and then again and again, every so often or on every frame. Only what has moved is drawn anew. */
export function useMeasured<Value>(measure: () => Value, everyMs?: number): Value {
  const [value, setValue] = useState(measure)
  useLayoutEffect(() => {
    let [known, frame] = ['', 0]
    function look() {
      const now = measure()
      const text = toHalfPixels(now)
      if (text !== known) setValue(now)
      known = text
    }
    const onFrame = () => {
      look()
      if (!everyMs) frame = requestAnimationFrame(onFrame)
    }
    const onResize = () => void (everyMs && (frame = requestAnimationFrame(look)))
    const timer = everyMs ? setInterval(look, everyMs) : undefined
    addEventListener('resize', onResize)
    onFrame()
    return () => {
      clearInterval(timer)
      cancelAnimationFrame(frame)
      removeEventListener('resize', onResize)
    }
  }, [measure, everyMs])
  return value
}
