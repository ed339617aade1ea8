// Where a pad or sticker lands that is dropped at a point of a page, or stuck on without one.
import { clamp } from '../base/numbers.ts'
import { type Point, type Rect, rectCentre, rectXYWH } from '../base/rect.ts'
import { roundHalfAway } from '../base/text.ts'
import { weekDays } from '../calendar/weeks.ts'
import type { DayKey } from '../records/types.ts'
import { weekColumns, weekDiaryCell, weekDiaryDayAt } from '../weekly/layout.ts'
import { rectsOverlap } from '../window/rects.ts'
import { roomFor } from './free-room.ts'
import { PAGE_SIZE, padSideFor, type PadSize, placePadDrop, stickerSide, TURN_CORNERS } from './geometry.ts'
import { type MemoBoxFace, snapMemoBoxNear } from './memo-box.ts'
import { itemPoint, type PageItem } from './page-items.ts'
import { locOnPage, type PaperPage } from './paper-page.ts'
import type { PadLoc } from './records.ts'

/** The size of new items on paper, in percent. */
export const PAPER_PERCENT = 75

/** As much of an item as decides the room that it takes. */
export type ItemShape =
  | { readonly kind: 'pad'; readonly sz: PadSize; readonly pr?: number | undefined; readonly memoBox?: MemoBoxFace }
  | { readonly kind: 'deco'; readonly s: number; readonly pr?: number | undefined }

export function shapeOf(item: PageItem): ItemShape {
  if (item.kind === 'deco') return { kind: 'deco', s: item.read.s, pr: item.read.pr }
  return { kind: 'pad', sz: item.read.sz, pr: item.read.pr, ...(item.box && { memoBox: item.box }) }
}

/** The place for the record, and the item's point on the page. */
export interface Placed extends Point {
  readonly loc: PadLoc
  readonly pushed: boolean
}

/** `left` and `top` are a pad's corner or a sticker's centre. Null when the item has to go back. */
export function placeOnPage(page: PaperPage, item: ItemShape, left: number, top: number, topBand = 0): Placed | null {
  if (!Number.isFinite(left) || !Number.isFinite(top)) return null
  if (item.kind === 'pad' && item.memoBox) {
    if (page.kind !== 'daily') return null
    const { x, y } = snapMemoBoxNear(item.memoBox, left, top, topBand)
    return { loc: { ...locOnPage(page, x, y, x), on: 'page' }, x, y, pushed: false }
  }
  const drop = { page: page.kind, x: roundHalfAway(left), y: roundHalfAway(top), topBand, mode: 'drop' } as const
  const side = sideOf(page, item)
  const placed = placePadDrop(
    item.kind === 'pad' ? { ...drop, kind: 'pad', side } : { ...drop, kind: 'sticker', size: side },
  )
  if (placed.back) return null
  const { x, y, pushed } = placed
  const loc: PadLoc =
    item.kind === 'pad'
      ? { ...locOnPage(page, x, y, x + side / 2, y + side / 2), on: 'page' }
      : locOnPage(page, x, y, x)
  return { loc, x, y, pushed }
}

const sideOf = (page: PaperPage, item: ItemShape): number =>
  item.kind === 'pad' ? padSideFor(item.sz, page.kind, item.pr) : stickerSide(item.s, page.kind, item.pr)

/** A pad with its centre at the point. On a weekly page it belongs to the day under the point, wherever it is pushed. */
export function pagePointToLoc(page: PaperPage, point: Point, sz: PadSize, topBand = 0, pr?: number): Placed | null {
  const half = padSideFor(sz, page.kind, pr) / 2
  const placed = placeOnPage(page, { kind: 'pad', sz, pr }, point.x - half, point.y - half, topBand)
  return placed && { ...placed, loc: { ...locOnPage(page, placed.x, placed.y, point.x, point.y), on: 'page' } }
}

/** Of a weekly page the middle of today's column or cell, or of the first one. */
export function pageCentre(page: PaperPage, today: DayKey): Point {
  const { width, height } = PAGE_SIZE[page.kind]
  const y = Math.round(height / 2)
  if (page.kind !== 'weekly') return { x: Math.round(width / 2), y }
  const columns = weekColumns(page.shown)
  const todays = weekDays(page.monday, page.weekStart).indexOf(today)
  if (page.cells) return rectCentre(weekDiaryCell(Math.max(0, todays)))
  const column = columns.shown[todays] ? todays : columns.shown.indexOf(true)
  return { x: Math.round(columns.x(column) + columns.g.width / 2), y }
}

const STEP = 40
const TRIES = 40
const RUN = 8

/** What lies on a page, and where something is written. */
export interface PageContent {
  readonly items: readonly PageItem[]
  readonly words?: readonly Rect[]
}

/** A new pad lies as near to the point as there is room, with the day whose place that is. */
export function freePadPlace(
  page: PaperPage,
  pad: ItemShape,
  { items, words = [] }: PageContent,
  centre: Point,
): Placed | null {
  const side = sideOf(page, pad)
  const { width, height } = PAGE_SIZE[page.kind]
  const along = (middle: number, length: number) => {
    const nearest = clamp(middle - side / 2, 0, length - side)
    const steps = Math.ceil(length / STEP)
    const starts = Array.from({ length: 2 * steps + 1 }, (_, at) => nearest + (at - steps) * STEP)
    return starts.filter((start) => start >= 0 && start + side <= length)
  }
  const lefts = page.kind === 'weekly' ? [centre.x - side / 2] : along(centre.x, width)
  const isOfDay = (y: number) =>
    page.kind !== 'weekly' || !page.cells || weekDiaryDayAt(centre.x, y) === weekDiaryDayAt(centre.x, centre.y)
  const corners = TURN_CORNERS[page.kind].map(({ x, y, w, h }) => rectXYWH(x, y, w, h))
  const places = along(centre.y, height)
    .filter((y) => isOfDay(y + side / 2))
    .flatMap((y) => lefts.map((x) => rectXYWH(x, y, side, side)))
    .filter((place) => !corners.some((corner) => rectsOverlap(place, corner)))
    .map((place) => {
      const [across, down] = [place.x + side / 2 - centre.x, place.y + side / 2 - centre.y]
      return { ...place, away: Math.hypot(across, down), down: Math.abs(down) }
    })
    // Of two places as near, the one beside it.
    .sort((a, b) => a.away - b.away || a.down - b.down || b.x - a.x)
  const boxOf = (item: PageItem) =>
    item.kind === 'pad'
      ? rectXYWH(item.x, item.y, item.w, Math.max(item.h, 1))
      : rectXYWH(item.cx - item.side / 2, item.cy - item.side / 2, item.side, item.side)
  const boxesOf = (kind: PageItem['kind']) => items.filter((item) => item.kind === kind).map(boxOf)
  const place = roomFor(places, boxesOf('pad'), [...words, ...boxesOf('deco')])
  return placeOnPage(page, pad, place?.x ?? centre.x - side / 2, place?.y ?? centre.y - side / 2)
}

/** A new sticker without a point goes to the middle, or a step aside from one that lies there. */
export function autoPlaceSticker(
  page: PaperPage,
  centre: Point,
  items: readonly PageItem[],
  sticker: ItemShape,
): Placed | null {
  const taken = items.filter(({ kind }) => kind === 'deco').map(itemPoint)
  let placed: Placed | null = null
  for (let attempt = 0; attempt < TRIES; attempt++) {
    const [step, run] = [STEP * (attempt % RUN), Math.floor(attempt / RUN)]
    // On a weekly page it stays in the column of its day.
    const [dx, dy] = page.kind === 'weekly' ? [0, step + 13 * run] : [step - 60 * run, step]
    const candidate = placeOnPage(page, sticker, centre.x + dx, centre.y + dy)
    placed = candidate ?? placed
    if (candidate && !taken.some(({ x, y }) => x === candidate.x && y === candidate.y)) break
  }
  return placed
}

const FREE_TRIES = 12

/** A point near the middle where a new sticker leaves the others to be seen. */
export function freeStickerSpot(
  page: PaperPage,
  centre: Point,
  items: readonly PageItem[],
  s = 100,
  pr?: number,
): Point {
  const clear = stickerSide(s, page.kind, pr) / 2
  const others = items.filter((item) => item.kind === 'deco')
  for (let attempt = 0; attempt < FREE_TRIES; attempt++) {
    const point = { x: centre.x + STEP * attempt, y: centre.y + STEP * attempt }
    if (!placeOnPage(page, { kind: 'deco', s, pr }, point.x, point.y)) break
    if (others.every(({ cx, cy }) => Math.hypot(cx - point.x, cy - point.y) >= clear)) return point
  }
  return centre
}

export const stickerScale = (percent: number): number => Math.min(Math.max(roundHalfAway(percent), 50), 200)

/** Whole degrees from -179 to 180. */
export function stickerAngle(degrees: number): number {
  const turned = ((roundHalfAway(degrees) % 360) + 360) % 360
  return turned > 180 ? turned - 360 : turned
}
