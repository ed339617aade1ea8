// Whether a picture of a page came out. Its binding is punched with dark holes, so lines across them are never all paper.

import type { Rect } from '../../core/base/rect.ts'
import { ringHolesFor, type PageSide } from '../../core/page/rings.ts'
import { bindingEdgeOf, PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'

/** A line through the holes and one through the middle of the page, in pixels of the picture. */
export function blankProbeRects(kind: PageKind, width: number, height: number, side: PageSide = 'recto'): Rect[] {
  const page = PAGE_DESIGN_SIZE[kind]
  const hole = ringHolesFor(kind, side)[0]!
  const column = (x: number): Rect => {
    const end = height > 12 ? 3 : 0
    return { x: within(x, width), y: end, width: 1, height: height - 2 * end }
  }
  const row = (y: number): Rect => {
    const end = width > 12 ? 3 : 0
    return { x: end, y: within(y, height), width: width - 2 * end, height: 1 }
  }
  return bindingEdgeOf(kind) === 'leading'
    ? [column(((hole.x + hole.width / 2) / page.width) * width), row(height / 2)]
    : [row(((hole.y + hole.height / 2) / page.height) * height), column(width / 2)]
}

const within = (place: number, size: number) => Math.min(size - 1, Math.max(0, Math.floor(place)))

export type PictureVerdict = 'page' | 'blank' | 'empty'

const OPAQUE = 250
const LEAST_CONTRAST = 40

/** Judges RGBA pixels: "empty" shows through, "blank" has no contrast. */
export function pixelProbe(pixels: ArrayLike<number> | null): PictureVerdict {
  const count = (pixels?.length ?? 0) / 4
  if (!pixels || count === 0) return 'empty'
  let clear = 0
  let [darkest, lightest] = [Infinity, -Infinity]
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at + 3]! < OPAQUE) {
      clear++
      continue
    }
    const light = 0.2126 * pixels[at]! + 0.7152 * pixels[at + 1]! + 0.0722 * pixels[at + 2]!
    darkest = Math.min(darkest, light)
    lightest = Math.max(lightest, light)
  }
  if (clear > count * 0.01) return 'empty'
  return lightest - darkest < LEAST_CONTRAST ? 'blank' : 'page'
}
