// Rectangles on the desktop, in its pixels: which area a window lies in, and how it comes back into one.
import { rectXYWH, type Rect } from '../base/rect.ts'

/** Frames that differ by this much count as the same: window systems round. */
const TOLERANCE = 2

export function sameFrame(a: Rect, b: Rect): boolean {
  return (['x', 'y', 'width', 'height'] as const).every((side) => Math.abs(a[side] - b[side]) <= TOLERANCE)
}

export const roundedRect = ({ x, y, width, height }: Rect): Rect =>
  rectXYWH(Math.round(x), Math.round(y), Math.round(width), Math.round(height))

/** In whole pixels of another scale. Its edges are rounded, not its size: what touched before still does. */
export function scaledRect({ x, y, width, height }: Rect, by: number): Rect {
  const [left, top] = [Math.round(x * by), Math.round(y * by)]
  return rectXYWH(left, top, Math.round((x + width) * by) - left, Math.round((y + height) * by) - top)
}

/** Moved into the area; what is larger than the area starts where the area starts. */
export function clampRectInto(rect: Rect, area: Rect): Rect {
  const inside = (at: number, length: number, start: number, room: number) =>
    length >= room ? start : Math.min(Math.max(at, start), start + room - length)
  return roundedRect({
    ...rect,
    x: inside(rect.x, rect.width, area.x, area.width),
    y: inside(rect.y, rect.height, area.y, area.height),
  })
}

export function overlapArea(a: Rect, b: Rect): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)
  return width > 0 && height > 0 ? width * height : 0
}

export const rectsOverlap = (a: Rect, b: Rect) => overlapArea(a, b) > 0

/** The area that holds most of the rectangle; the first one where none does, null without any. */
export function areaMostOverlapping<Area extends Rect>(rect: Rect, areas: readonly Area[]): Area | null {
  let best = areas[0] ?? null
  for (const area of areas) if (overlapArea(rect, area) > overlapArea(rect, best!)) best = area
  return best
}

/** The display that shows most of the rectangle; the first one where none does. */
export function displayMostOverlapping<Display extends { readonly bounds: Rect }>(
  rect: Rect,
  displays: readonly Display[],
): Display | null {
  const bounds = areaMostOverlapping(
    rect,
    displays.map((display) => display.bounds),
  )
  return displays.find((display) => display.bounds === bounds) ?? null
}
