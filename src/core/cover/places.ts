// Where pads and stickers lie on a cover. They are stored for the upright cover, whatever the shape of the book.
// A pad's point is its top left corner, a sticker's its centre.
import { clamp } from '../base/numbers.ts'
import { besideOriginal, type Point, rectXYWH } from '../base/rect.ts'
import { roundHalfAway } from '../base/text.ts'
import { keepOnPage, PAD_SIDE, PAGE_SIZE, type PadSize } from '../pads/geometry.ts'
import type { PadLoc } from '../pads/records.ts'

export type CoverFaceKind = 'daily' | 'weekly'

export interface CoverPoint extends Point {
  readonly kind: 'pad' | 'deco'
  readonly sz?: PadSize
}

export const coverDecoLoc = ({ x, y }: Point): PadLoc => ({
  at: 'cover',
  pg: 'c',
  x: roundHalfAway(x),
  y: roundHalfAway(y),
})
export const coverPadLoc = (point: Point): PadLoc => ({ ...coverDecoLoc(point), on: 'page' })

export const coverToPaperPoint = (item: CoverPoint): Point => turned(item, 'daily', 'weekly')
export const paperToCoverPoint = (item: CoverPoint): Point => turned(item, 'weekly', 'daily')

/** Where a stored item is drawn. */
export function coverSpot(item: CoverPoint, face: CoverFaceKind): Point {
  return face === 'weekly' ? coverToPaperPoint(item) : { x: item.x, y: item.y }
}

/** What to store for an item that is let go at a point of the face, whose top `band` moves the window. */
export function coverDropSpot(item: CoverPoint, face: CoverFaceKind, band = 0): Point {
  const below = { ...item, y: Math.max(item.y, band) }
  const { x, y } = face === 'weekly' ? paperToCoverPoint(below) : below
  const { width, height } = PAGE_SIZE.daily
  return { x: roundHalfAway(clamp(x, 0, width - sideOf(item))), y: roundHalfAway(clamp(y, 0, height - sideOf(item))) }
}

export function coverCopySpot(item: CoverPoint, step: number): Point {
  const { width, height } = PAGE_SIZE.daily
  return besideOriginal(item, step, { width: width - sideOf(item), height: height - sideOf(item) })
}

/** Below the name, and a step aside from the `count` items that came before. */
export function defaultCoverSpot(kind: CoverPoint['kind'], count: number): Point {
  const aside = (count % 4) * 40
  return kind === 'deco'
    ? { x: 1080 - aside, y: 1240 + (count % 6) * 90 }
    : { x: 760 - aside, y: 1300 + (count % 5) * 70 }
}

const sideOf = ({ kind, sz = 'm' }: CoverPoint) => (kind === 'pad' ? PAD_SIDE[sz] : 0)

/** The middle keeps its share of the way across and down. */
function turned(item: CoverPoint, from: CoverFaceKind, to: CoverFaceKind): Point {
  const side = sideOf(item)
  const along = (at: number, way: 'width' | 'height') =>
    roundHalfAway(((at + side / 2) * PAGE_SIZE[to][way]) / PAGE_SIZE[from][way] - side / 2)
  const [x, y] = [along(item.x, 'width'), along(item.y, 'height')]
  return item.kind === 'pad' ? keepOnPage(to, rectXYWH(x, y, side, side)) : { x, y }
}
