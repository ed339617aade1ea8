// A finger hides the cells that it paints. Where the frame around its cell and the bubble with the painted time stand.
import { clamp } from '../base/numbers.ts'
import type { Point, Rect } from '../base/rect.ts'
import { DailyPageGeometry } from '../daily/layout.ts'
import type { SlotWords } from '../timetable/slots.ts'

export function paintCursorRect(layer: Rect, { x, y }: Point) {
  const [width, height] = [layer.width / 6, layer.height / 24]
  const column = clamp(Math.floor((x - layer.x) / width), 0, 5)
  const row = clamp(Math.floor((y - layer.y) / height), 0, 23)
  return {
    left: layer.x + column * width - 1.5,
    top: layer.y + row * height + 1,
    width: width + 3,
    height: height - 2,
    borderRadius: Math.min(4, 0.2 * height),
    borderWidth: Math.max(1.5, (4 * width) / DailyPageGeometry.cell),
  }
}

export function paintDurationText(minutes: number): string {
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  return hours === 0 ? `${rest}m` : rest === 0 ? `${hours}h` : `${hours}h ${rest}m`
}

export const paintBubbleText = ({ start, end, minutes }: SlotWords, space = ' '): string =>
  [start, '›', end, '·', paintDurationText(minutes)].join(space)

/** The phone's: above the finger, or below it near the top of the screen. */
export function placePaintBubble({ x, y }: Point, width: number, windowWidth: number) {
  const half = windowWidth / 2
  const centre = clamp(x, Math.min(140, half), Math.max(windowWidth - 140, half))
  return {
    left: Math.round(clamp(centre - width / 2, 8, windowWidth - width - 8)),
    top: Math.round((y < 150 ? y + 62 : y - 66) - 19),
  }
}

/** The centre of the tablet's, which stays on its page. */
export function placeTabletPaintBubble({ x, y }: Point, page: Rect | null): Point {
  if (!page) return { x: x - 40, y: y - 54 }
  return {
    x: page.x + Math.min(Math.max(x - page.x - 40, 90), page.width - 90),
    y: page.y + Math.max(y - page.y - 54, 22),
  }
}
