// The ruled rows of a diary, and what the photos on them leave free for the words.
import { thousandths, type WritingRegion } from '../page/regions.ts'
import { type DiaryBounds, diaryPageLayout, type DiaryPart, type DiaryPartLayout, isTwoPageDiary } from './layout.ts'

/** `x` and `y` are its centre; it is tilted by `r` degrees. */
export interface PhotoRect {
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  readonly r: number
}

export interface RowSegment {
  readonly x: number
  readonly w: number
}

export interface DiaryRow {
  readonly part: DiaryPart
  readonly row: number
  /** From left to right; none where the words have to skip the row. */
  readonly segs: readonly RowSegment[]
}

export interface DiaryItem {
  readonly pp?: unknown
  readonly photos1?: readonly PhotoRect[]
  readonly photos2?: readonly PhotoRect[]
}

const PHOTO_MARGIN = { x: 14, y: 6 }
const NARROWEST_SEGMENT = 180

export function rotatedBounds({ x, y, w, h, r }: PhotoRect): DiaryBounds {
  const [cos, sin] = [Math.abs(Math.cos((r * Math.PI) / 180)), Math.abs(Math.sin((r * Math.PI) / 180))]
  return grown({ x0: x, y0: y, x1: x, y1: y }, (w * cos + h * sin) / 2, (w * sin + h * cos) / 2)
}

export const photoKeepOut = (photo: PhotoRect): DiaryBounds =>
  grown(rotatedBounds(photo), PHOTO_MARGIN.x, PHOTO_MARGIN.y)

export function diaryRows({ part, body }: DiaryPartLayout, photos: readonly PhotoRect[]): DiaryRow[] {
  const keepOuts = photos.map(photoKeepOut).sort((a, b) => a.x0 - b.x0)
  return Array.from({ length: body.count }, (_, row) => ({ part, row, segs: rowSegments(body, row, keepOuts) }))
}

/** The rows of both parts, one after the other. */
export function diaryItemRows({ pp, photos1 = [], photos2 = [] }: DiaryItem): DiaryRow[] {
  const two = isTwoPageDiary(pp)
  return [...diaryRows(diaryPageLayout(1, two), photos1), ...(two ? diaryRows(diaryPageLayout(2, true), photos2) : [])]
}

function rowSegments({ top, pitch, left, width }: WritingRegion, row: number, keepOuts: readonly DiaryBounds[]) {
  // Letters don't reach the top of their row, and reach a little below its rule.
  const [y0, y1] = [thousandths(top + pitch * (row + 0.2)), thousandths(top + pitch * (row + 1) + 2)]
  const right = left + width
  const segments: RowSegment[] = []
  let x = left
  const freeUpTo = (end: number) => {
    if (end - x >= NARROWEST_SEGMENT - 1e-9) segments.push({ x: thousandths(x), w: thousandths(end - x) })
  }
  for (const photo of keepOuts.filter((bounds) => bounds.y0 < y1 && bounds.y1 > y0)) {
    freeUpTo(Math.min(photo.x0, right))
    x = Math.max(x, photo.x1)
  }
  freeUpTo(right)
  return segments
}

const grown = ({ x0, y0, x1, y1 }: DiaryBounds, across: number, down: number): DiaryBounds => ({
  x0: thousandths(x0 - across),
  y0: thousandths(y0 - down),
  x1: thousandths(x1 + across),
  y1: thousandths(y1 + down),
})
