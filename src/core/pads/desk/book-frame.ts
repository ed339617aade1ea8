// The book as a phone or tablet shows it on screen, and what a pad that is let go there belongs to.
import {
  type Point,
  type Rect,
  rectBottom,
  rectContains,
  rectMidX,
  rectMidY,
  rectRight,
  rectXYWH,
  unionOfRects,
} from '../../base/rect.ts'
import { roundHalfAway } from '../../base/text.ts'
import type { WeekStartNumber } from '../../calendar/weeks.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import type { ShownDays } from '../../weekly/layout.ts'
import { keepOnPage, padSideFor, type PadSize, PAGE_SIZE } from '../geometry.ts'
import { locOnPage, type PaperPage, type WeeklyPaperPage } from '../paper-page.ts'
import { mergeLoc, type PadLoc } from '../records.ts'
import { MEMO_SPACING } from '../spacing.ts'
import { deskLoc, movedInto, touchPadSide } from './squares.ts'

/** The rest of the desk's measures are `MEMO_SPACING`. */
export const PAD_GEOMETRY = {
  /** Thousandths of the page's height that a pad may be put from the book. */
  dropMax: MEMO_SPACING.pull.max,
  /** Pixels: the smallest target for a finger, the smallest pad to write on, and the smallest that shows its pin. */
  target: { ios: 44, android: 48 },
  approachBelow: 200,
  pinAbove: 120,
} as const

/** Page units. */
const RINGS_STRIP = 38

export interface BookPlace {
  readonly page: 'daily' | 'weekly'
  /** Two daily pages lie side by side, two weekly pages above each other. */
  readonly book: 'single' | 'landscape' | 'portrait'
  /** Pixels for a page unit. */
  readonly u: number
  readonly origin: Point
  readonly gapPt: number
  readonly rings?: Rect | null
  readonly tabs?: Rect | null
}

interface Surroundings {
  readonly view: Rect
  readonly rail?: Rect | null
  readonly bars?: readonly Rect[]
  /** One for each page: its day, or the Monday of its week. */
  readonly days: readonly DayKey[]
  readonly weekStart?: WeekStartNumber
  readonly shown?: ShownDays
  /** Of each page of a week: which one it is, and whether its days stand in the cells of a diary. */
  readonly weekly?: readonly Pick<WeeklyPaperPage, 'pk' | 'cells'>[]
}

export interface TouchBookFrame extends BookPlace, Surroundings {
  readonly platform: keyof typeof PAD_GEOMETRY.target
  /** 1 where the book just fits. */
  readonly z: number
  readonly phone?: true
}

export function padBoardRect({ page, book, u, origin, gapPt: gap, rings, tabs }: BookPlace) {
  const [pw, ph] = [PAGE_SIZE[page].width * u, PAGE_SIZE[page].height * u]
  const first = rectXYWH(origin.x, origin.y, pw, ph)
  const second = book === 'landscape' ? { ...first, x: first.x + pw + gap } : { ...first, y: first.y + ph + gap }
  const pages = book === 'single' ? [first] : [first, second]
  const rect = unionOfRects(pages)
  const attachments = [rings ?? [], tabs ?? []].flat()
  const all = unionOfRects([rect, ...attachments])
  return { rect, pages, attachments, k: ph / 1000, L: all.x, R: rectRight(all), pw, ph, gap }
}

/** The page under the point, with its corner. */
export function padBoardPages(
  { pages }: { readonly pages: readonly Rect[] },
  point: Point,
): (Point & { i: number }) | null {
  const i = pages.findIndex((page) => rectContains(page, point))
  return i < 0 ? null : { i, x: pages[i]!.x, y: pages[i]!.y }
}

/** The rectangles of the pages are in the units of the layer that is zoomed. */
export function tabletBookFrame(
  layer: Pick<BookPlace, 'page' | 'u'> & {
    readonly pages: readonly [Rect, Rect?]
    readonly zoom: Point & { readonly z: number }
  },
  around: Surroundings,
): TouchBookFrame {
  const {
    page,
    pages: [verso, recto],
    zoom: { x, y, z },
  } = layer
  const place = { page, u: layer.u * z, origin: { x: z * verso.x + x, y: z * verso.y + y } }
  if (!recto) return { ...around, ...singlePage(place), platform: 'android', z }
  const between = page === 'daily' ? recto.x - rectRight(verso) : recto.y - rectBottom(verso)
  const book = page === 'daily' ? 'landscape' : 'portrait'
  return { ...around, ...place, book, gapPt: Math.max(0, between * z), platform: 'android', z }
}

export function phoneBookFrame(
  page: BookPlace['page'],
  { x, y, u }: Point & { readonly u: number },
  fittedU: number | null,
  around: Omit<Surroundings, 'rail'>,
): TouchBookFrame {
  return {
    ...around,
    ...singlePage({ page, u, origin: { x, y } }),
    platform: 'android',
    z: fittedU ? u / fittedU : 1,
    phone: true,
  }
}

function singlePage({ page, u, origin }: Pick<BookPlace, 'page' | 'u' | 'origin'>): BookPlace {
  const [strip, { width, height }] = [RINGS_STRIP * u, PAGE_SIZE[page]]
  const rings =
    page === 'daily'
      ? rectXYWH(origin.x - strip, origin.y, strip, height * u)
      : rectXYWH(origin.x, origin.y - strip, width * u, strip)
  return { page, u, origin, book: 'single', gapPt: 0, rings }
}

/** The room for the column of pads: what is in view, less the rail and the bars. */
export function padGeometryOnPage(frame: TouchBookFrame) {
  const { view, rail, bars = [] } = frame
  const { rect: paper, ph: unitH, attachments } = padBoardRect(frame)
  const isLow = (bar: Rect) => rectMidY(bar) > rectMidY(view)
  const left = Math.max(view.x, rail && rectMidX(rail) < rectMidX(view) ? rectRight(rail) : view.x)
  const top = Math.max(view.y, ...bars.filter((bar) => !isLow(bar)).map(rectBottom))
  const bottom = Math.min(rectBottom(view), ...bars.filter(isLow).map(({ y }) => y))
  const visible = rectXYWH(left, top, Math.max(0, rectRight(view) - left), Math.max(0, bottom - top))
  return { paper, unitH, attachments, visible, sizePage: frame.page, touch: true }
}

export interface TouchPadDrop extends Point {
  readonly sz: PadSize
  readonly at: PageKey
  readonly old?: unknown
  readonly from: 'page' | 'desk'
}

export type TouchDropAnswer =
  | { readonly back: true; readonly notice: 'touch.weeklyNoStick' }
  | { readonly toPage: PadLoc }
  | { readonly loc: PadLoc; readonly pushed: boolean; readonly capped: boolean }

export function padDropGeometry(frame: TouchBookFrame, drop: TouchPadDrop): TouchDropAnswer {
  const board = padBoardRect(frame)
  const { rect, k, L, R } = board
  const size = touchPadSide(drop.sz, { unitH: board.ph })
  const centre = { x: drop.x + size / 2, y: drop.y + size / 2 }
  const dayOf = (page: { i: number } | null) => frame.days[page?.i ?? 0] ?? frame.days[0]!

  const under = padBoardPages(board, centre)
  if (under) {
    if (frame.phone && frame.page === 'weekly') return { back: true, notice: 'touch.weeklyNoStick' }
    const { u, weekStart = 1, shown } = frame
    const day = dayOf(under)
    const page: PaperPage =
      frame.page === 'daily'
        ? { kind: 'daily', day }
        : { kind: 'weekly', monday: day, weekStart, shown, ...frame.weekly?.[under.i] }
    const side = padSideFor(drop.sz, frame.page)
    const [across, down] = [(centre.x - under.x) / u, (centre.y - under.y) / u]
    const { x, y } = keepOnPage(
      frame.page,
      rectXYWH(roundHalfAway(across - side / 2), roundHalfAway(down - side / 2), side, side),
    )
    return { toPage: { ...locOnPage(page, x, y, across, down), on: 'page' } }
  }

  const square = movedInto(rectXYWH(drop.x, drop.y, size, size), frame.view)
  const left = rectMidX(square) < rectMidX(rect)
  const out = Math.max(0, left ? L - rectRight(square) : square.x - R) / k
  const down = (square.y - rect.y) / k
  const { dropMax } = PAD_GEOMETRY
  const dx = Math.min(out, dropMax)
  const dy = Math.min(Math.max(down, -dropMax - size / k), rect.height / k + dropMax)
  const fromPage = drop.from === 'page'
  const at = fromPage
    ? `d:${dayOf(padBoardPages(board, movedInto(rectXYWH(centre.x, centre.y, 0, 0), rect)))}`
    : drop.at
  return {
    loc: mergeLoc(fromPage ? null : drop.old, deskLoc(at, left ? 'l' : 'r', dx, dy)),
    pushed: square.x !== drop.x || square.y !== drop.y,
    capped: dx !== out || dy !== down,
  }
}
