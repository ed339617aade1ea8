// Which page or day a pad belongs to once it is let go, wherever the desk around the book is drawn.
import { isRecord } from '../../base/json.ts'
import { type Point, type Rect, rectMidX } from '../../base/rect.ts'
import type { DayKey, ExtRecord, PageKey } from '../../records/types.ts'
import { weekColumns, weekDiaryDayAt } from '../../weekly/layout.ts'
import { PAGE_SIZE } from '../geometry.ts'
import { daysOfView, monthPageAnchor, type PageView, seenDayOfView } from '../on-page.ts'

export type CarriedKind = 'pad' | 'sticker'

export type DropRefusal =
  | 'stickerNoPage'
  | 'noPaperPads'
  | 'stickerOnlyPaper'
  | 'palette'
  | 'noRoom'
  | 'noDay'
  | 'outside'
  | 'book'
  | 'menu'

export interface Refused {
  readonly to: 'none'
  readonly why: DropRefusal
}

export const refused = (why: DropRefusal): Refused => ({ to: 'none', why })
export const refusedByPage = (kind: CarriedKind) => refused(kind === 'sticker' ? 'stickerNoPage' : 'noPaperPads')

/** Undefined where the point alone does not tell, and the paper has to be asked. */
export function placeUnder(point: Point, page: PageView, paper: Rect, today: DayKey): PageKey | undefined {
  const onDay = (index: number) => {
    const day = daysOfView(page, today)[index]
    return day && `d:${day}`
  }
  switch (page.kind) {
    case 'daily':
      return onDay(0)
    case 'dailyBook':
      return onDay(point.x < rectMidX(paper) ? 0 : page.days.length - 1)
    case 'weekly': {
      const u = paper.width / PAGE_SIZE.weekly.width
      const [x, y] = [(point.x - paper.x) / u, (point.y - paper.y) / u]
      return onDay(page.cells ? weekDiaryDayAt(x, y) : weekColumns(page.shown).colAt(x))
    }
    case 'insert':
      return `i:${page.id}`
    case 'month':
      return monthPageAnchor(page.month)
    case 'cover':
      return 'cover'
    default:
      return undefined
  }
}

export interface DayOrigin {
  readonly from: string
  readonly old?: ExtRecord | null
  /** The day of the paper that the pad comes from. */
  readonly day?: DayKey | null
}

/** A pad that is moved among the pads of the shown days, or peeled off one of them, keeps its day. */
export function dayPlaceFor(
  { from, old, day }: DayOrigin,
  days: readonly DayKey[],
  page: PageView,
  today: DayKey,
): PageKey {
  const own = from === 'paper' ? `d:${day}` : from === 'bottom' || from === 'memo' ? storedPlaceOf(old) : null
  return `d:${days.find((shown) => `d:${shown}` === own) ?? seenDayOfView(page, today)}`
}

export function storedPlaceOf(record: ExtRecord | null | undefined): unknown {
  return isRecord(record?.loc) ? record.loc.at : null
}
