// The memo page, which shows the pads of a day on a sheet beside its page. Screen pixels.
import { clamp } from '../../base/numbers.ts'
import { insetRect, type Rect, rectBottom, rectRight, rectXYWH, unionOfRects } from '../../base/rect.ts'
import { weekdayShortNamesMondayFirst } from '../../calendar/date-texts.ts'
import type { DayKey, ExtRecord, PageKey } from '../../records/types.ts'
import { monthDaySlash } from '../../texts/dates.ts'
import { currentLanguage } from '../../texts/translate.ts'
import { PAGE_SIZE, type PadPage, type PadSize } from '../geometry.ts'
import { daysOfView, type PageView } from '../on-page.ts'
import { monthDayWeekday } from '../side-texts.ts'
import { MEMO_SPACING } from '../spacing.ts'
import { memoText } from './memo-texts.ts'
import { type DayPad, dayPadsOf, readPads, weekdayAndDate } from './order.ts'
import {
  besideOthers,
  changedLoc,
  deskLoc,
  layOut,
  movedInto,
  rectOfSquare,
  SAME_PLACE,
  type Slot,
  slotIn,
  type Square,
  type StoredPad,
  touchPadSide,
} from './squares.ts'

/** Thousandths of the page's height; `gutter` is in page units. The lower half of the side column fills the whole page. */
export const MEMO_FRAME = {
  margin: 24,
  band: 64,
  gap: 16,
  cascade: 24,
  stack: 24,
  split: MEMO_SPACING.split,
  stretch: 2,
  gutter: 28,
} as const

export type BookOnDesk = {
  /** Whether the memo page of a single page stands left of it or above it. */
  readonly axis: 'h' | 'v'
  readonly kind: PadPage
  /** The memo page is shown. */
  readonly memo: boolean
  readonly attachments?: readonly Rect[]
} & (
  | { readonly layout: 'book'; readonly verso: Rect; readonly recto: Rect }
  | { readonly layout: 'single'; readonly page: Rect }
)

export interface MemoFrame {
  /** Pixels for a thousandth of the page's height. */
  readonly k: number
  /** The book, and the bounds of the book with all that belongs to it. */
  readonly K: Rect
  readonly X: Rect
  /** The memo page and its writing area, while it is shown. */
  readonly M?: Rect
  readonly I?: Rect
}

export type OpenMemoFrame = Required<MemoFrame>

export const isMemoOpen = (frame: MemoFrame): frame is OpenMemoFrame => frame.M !== undefined && frame.I !== undefined

export function memoFrame(book: BookOnDesk): MemoFrame {
  const { attachments = [] } = book
  const k = (book.layout === 'book' ? book.recto : book.page).height / 1000
  const K = book.layout === 'book' ? unionOfRects([book.verso, book.recto]) : book.page
  if (!book.memo) return { k, K, X: unionOfRects([K, ...attachments]) }
  const gutter = (MEMO_FRAME.gutter * K.height) / PAGE_SIZE[book.kind].height
  const beside = book.axis === 'h' ? { ...K, x: K.x - gutter - K.width } : { ...K, y: K.y - gutter - K.height }
  const M = book.layout === 'book' ? book.verso : beside
  const margin = MEMO_FRAME.margin * k
  return {
    k,
    K,
    X: unionOfRects([K, M, ...attachments]),
    M,
    I: insetRect(M, MEMO_FRAME.band * k, margin, margin, margin),
  }
}

export function memoDays(page: PageView, today: DayKey): readonly DayKey[] {
  return page.kind === 'daily' || page.kind === 'weekly' || page.kind === 'insert' ? daysOfView(page, today) : []
}

/** On a tablet the pads of a week stick to its paper only. */
export function memoPageDays(page: PageView | null, today: DayKey): readonly DayKey[] {
  return page && page.kind !== 'weekly' ? memoDays(page, today) : []
}

export function memoLabel(page: PageView, today: DayKey, language = currentLanguage()): string | null {
  const [first, ...more] = memoDays(page, today)
  if (!first) return null
  if (more.length > 0)
    return memoText.in(language, 'memo.label.week', { a: monthDaySlash(first), b: monthDaySlash(more.at(-1)!) })
  const d =
    language === 'ko' ? monthDayWeekday(first, language) : weekdayAndDate(first, weekdayShortNamesMondayFirst(language))
  return memoText.in(language, 'memo.label.day', { d })
}

export function memoFrameSlot({ k, I }: OpenMemoFrame, side: number, others: readonly Rect[] = []): Slot | null {
  return slotIn(I, side, others, {
    margin: 0,
    gap: MEMO_FRAME.gap * k,
    cascade: MEMO_FRAME.cascade * k,
    bottom: rectBottom(I),
  })
}

export interface MemoPad extends Square {
  readonly id: string
  readonly tag: string | null
  readonly pushed?: true
  readonly mirrored?: true
  readonly slot?: true
}

export interface MemoLayout {
  readonly memo: { readonly rect: Rect; readonly inner: Rect; readonly label: string; readonly count: number }
  readonly pads: readonly MemoPad[]
}

/** Null while the memo page is closed, and beside a page that has no day. */
export function layoutMemoFrame(
  pads: readonly StoredPad[],
  page: PageView,
  today: DayKey,
  frame: MemoFrame,
  sideOf = (sz: PadSize) => touchPadSide(sz, { unitH: 1000 * frame.k }),
): MemoLayout | null {
  const label = memoLabel(page, today)
  if (!isMemoOpen(frame) || label === null) return null
  const { k, M, I } = frame
  const days = memoDays(page, today)
  const named = ({ id, tag, view }: DayPad) => ({
    id,
    tag: days.length > 1 ? tag : null,
    s: sideOf(view.sz),
  })
  const wantedFor = ({ view }: DayPad) => {
    const s = sideOf(view.sz)
    const y = M.y + MEMO_FRAME.stretch * (view.dy! - MEMO_FRAME.split) * k
    return rectXYWH(rectRight(M) - view.dx! * k - s, y, s, s)
  }
  const isGuest = (pad: DayPad) => {
    const { x, y } = wantedFor(pad)
    return !pad.view.onMemo && (x < I.x - SAME_PLACE || y < I.y - SAME_PLACE)
  }
  const placed = layOut<DayPad & { readonly isGuest: boolean }, MemoPad>(
    dayPadsOf(readPads(pads), days).map((pad) => ({ ...pad, isGuest: isGuest(pad) })),
    (pad, others) => {
      const wanted = wantedFor(pad)
      const { x, y, width: s } = movedInto(wanted, I)
      const fit = (tried: number) => movedInto({ ...wanted, y: tried }, I).y
      return {
        ...named(pad),
        x,
        y: besideOthers({ x, y, s }, others, MEMO_FRAME.stack * k, fit),
        ...((x !== wanted.x || y !== wanted.y) && { pushed: true }),
        ...(pad.view.side === 'r' && { mirrored: true }),
      }
    },
    (pad, others) => {
      const { s } = named(pad)
      const { x, y } = memoFrameSlot(frame, s, others.map(rectOfSquare))?.rect ?? { x: rectRight(I) - s, y: I.y }
      return { ...named(pad), x, y, slot: true }
    },
  )
  return { memo: { rect: M, inner: I, label, count: placed.length }, pads: placed }
}

/** Where a square that is let go on the memo page comes to lie, and what to store; null when that is what is stored. */
export function memoFrameLoc(square: Rect, { k, M, I }: OpenMemoFrame, at: PageKey, old: ExtRecord | null = null) {
  const { margin, band, split, stretch } = MEMO_FRAME
  const side = square.width / k
  const dx = clamp((rectRight(M) - rectRight(square)) / k, margin, Math.floor(M.width / k - margin - side))
  const down = clamp((square.y - M.y) / k, band, Math.floor(1000 - margin - side))
  return { rect: movedInto(square, I), loc: changedLoc(old, deskLoc(at, 'l', dx, split + down / stretch, true)) }
}

export type SpreadPair = { readonly first: number; readonly last: number } & (
  | { readonly memo: number }
  | { readonly left: number; readonly right: number | null }
)

/** The first leaf of a day faces the memo page; its further leaves pair up among themselves. */
export function memoSpreadPair(leaf: number, dayOfLeaf: (leaf: number) => DayKey | null): SpreadPair | null {
  const day = dayOfLeaf(leaf)
  if (day === null) return null
  let start = leaf
  while (dayOfLeaf(start - 1) === day) start--
  if (start === leaf) return { memo: leaf, first: leaf, last: leaf }
  const left = leaf - ((leaf - start - 1) % 2)
  const right = dayOfLeaf(left + 1) === day ? left + 1 : null
  return { left, right, first: left, last: right ?? left }
}
