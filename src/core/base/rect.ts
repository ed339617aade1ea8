// Points, sizes and rectangles, in design units of a page or in screen pixels.

export interface Point {
  readonly x: number
  readonly y: number
}

export interface Size {
  readonly width: number
  readonly height: number
}

export interface Rect extends Point, Size {}

export const rectXYWH = (x: number, y: number, width: number, height: number): Rect => ({ x, y, width, height })
export const rectRight = (rect: Rect) => rect.x + rect.width
export const rectBottom = (rect: Rect) => rect.y + rect.height
export const rectMidX = (rect: Rect) => rect.x + rect.width / 2
export const rectMidY = (rect: Rect) => rect.y + rect.height / 2

/** The rectangle shrunk by an amount on each side. */
export function insetRect(rect: Rect, top: number, left: number, bottom: number, right: number): Rect {
  return rectXYWH(rect.x + left, rect.y + top, rect.width - left - right, rect.height - top - bottom)
}

export const sameRect = (a: Rect, b: Rect) => a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height

export const rectCentre = (rect: Rect): Point => ({ x: rectMidX(rect), y: rectMidY(rect) })

/** The edges count. */
export const rectContains = (rect: Rect, { x, y }: Point) =>
  x >= rect.x && x <= rectRight(rect) && y >= rect.y && y <= rectBottom(rect)

export function unionOfRects(rects: readonly Rect[]): Rect {
  const [x, y] = [Math.min(...rects.map((rect) => rect.x)), Math.min(...rects.map((rect) => rect.y))]
  return rectXYWH(x, y, Math.max(...rects.map(rectRight)) - x, Math.max(...rects.map(rectBottom)) - y)
}

/** Where a copy lies: a step down and to the right of its original, or a step back where the room ends. */
export const besideOriginal = ({ x, y }: Point, step: number, room: Size): Point => ({
  x: x + (x + step <= room.width ? step : -step),
  y: y + (y + step <= room.height ? step : -step),
})

/** All of the inner one lies in it. */
export const rectHolds = (rect: Rect, inner: Rect) =>
  rectContains(rect, inner) && rectContains(rect, { x: rectRight(inner), y: rectBottom(inner) })
