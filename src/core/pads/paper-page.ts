// A page as pads and stickers know it: which one it is, and what a place on it is called in their records.
import { addDaysToKey, isDayKey, isoWeekdayOfKey, mondayOfKey } from '../calendar/day-key.ts'
import { weekDays } from '../calendar/weeks.ts'
import type { InsertDays } from '../inserts/day-boxes.ts'
import type { DayKey, PageKey } from '../records/types.ts'
import { type ShownDays, weekColumns, weekDiaryDayAt } from '../weekly/layout.ts'
import { placeOnInsert, spotToKeep } from './day-boxes.ts'
import { weekColumnX } from './geometry.ts'
import { clampPageIndex, monthPageAnchor, type MonthPaperPage, type WeeklyPaperPage } from './on-page.ts'
import type { DaySpot, PadLoc } from './records.ts'

export type PaperPage =
  | { readonly kind: 'daily'; readonly day: DayKey }
  | WeeklyPaperPage
  | {
      readonly kind: 'insert'
      readonly id: string
      readonly anchor: PageKey
      readonly part?: 2
      readonly days?: InsertDays
    }
  | MonthPaperPage

/** `week` is the week's first day. */
export function weeklyPaperPage(week: DayKey, slot = 0, pages = 1, shown?: ShownDays): WeeklyPaperPage {
  const sunday = isoWeekdayOfKey(week) === 7
  return {
    kind: 'weekly',
    monday: sunday ? addDaysToKey(week, 1) : mondayOfKey(week),
    weekStart: sunday ? 7 : 1,
    ...(pages > 1 && { pages }),
    ...(pages > 1 && slot > 0 && { pk: clampPageIndex(slot, pages) }),
    ...(shown?.includes(false) && { shown }),
  }
}

export function monthPaperPage(month: string, slot = 0, pages = 1): MonthPaperPage {
  return { kind: 'month', month, pages: Math.max(1, pages), pk: clampPageIndex(slot, pages) }
}

export function samePaperPage(a: PaperPage | null | undefined, b: PaperPage | null | undefined): boolean {
  return !!a && !!b && pageName(a) === pageName(b)
}

function pageName(page: PaperPage): string {
  if (page.kind === 'weekly') return `w:${page.monday} ${page.weekStart} ${page.pk ?? 0}`
  const { at, pg, pk } = locOnPage(page, 0, 0, 0)
  return `${at} ${pg} ${pk ?? 0}`
}

/**
 * The record's words for a point of the page. On a weekly page the item belongs to the day that lies under
 * `middle` and `middleY`; `x` counts from where that column stands in a full week, so that no item moves when days are turned off.
 */
export function locOnPage(
  page: PaperPage,
  x: number,
  y: number,
  middle: number,
  middleY = y,
): PadLoc & { x: number; y: number } {
  const pk = 'pk' in page && page.pk ? { pk: page.pk } : {}
  const under = { x: middle, y: middleY }
  switch (page.kind) {
    case 'daily':
      return { at: `d:${page.day}`, pg: 'd', x, y }
    case 'insert':
      return { at: `i:${page.id}`, pg: page.part === 2 ? 'i2' : 'i', ...placeOnInsert(page.days, { x, y }, under) }
    case 'month':
      return withSpot({ at: monthPageAnchor(page.month), pg: 'i', ...pk, x, y }, spotToKeep(page, { x, y }, under))
    case 'weekly': {
      const column = page.cells ? weekDiaryDayAt(middle, middleY) : weekColumns(page.shown).colAt(middle)
      const day = weekDays(page.monday, page.weekStart)[column]!
      const loc = { at: `d:${day}`, pg: 'w', ...pk, x: x - weekColumnX(column), y } as const
      return withSpot(loc, spotToKeep(page, { x, y }, under, day))
    }
  }
}

function withSpot<Loc extends PadLoc & { x: number; y: number }>(loc: Loc, spot: DaySpot | undefined): Loc {
  return spot ? { ...loc, spot: { x: loc.x, y: loc.y, ...spot } } : loc
}

/** The day of a place that lies on one. */
export function dayOfPlace(at: PageKey): DayKey | null {
  return at.startsWith('d:') && isDayKey(at.slice(2)) ? at.slice(2) : null
}
