// Where the days stand on inserted pages that show a week or a month, and how what lies on such a day is found again once weeks begin on
// another day.
import { type Rect, rectXYWH } from '../base/rect.ts'
import { isoWeekdayOfKey } from '../calendar/day-key.ts'
import type { PeriodSource } from '../calendar/period.ts'
import { weekDays, weekKeyOf, type WeekStartNumber } from '../calendar/weeks.ts'
import { LEDGER_LAYOUT } from '../ledger/layout.ts'
import { monthGrid } from '../monthly/layout.ts'
import { pageKeyFirstDay } from '../page-plan/page-keys.ts'
import { pagesAroundDay } from '../page-plan/sequence.ts'
import { INSERT_PAGE_METRICS as M } from '../page/regions.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import type { DayKey, PageKey, PlannerData } from '../records/types.ts'
import { MTASK_LAYOUT } from './month-tasks.ts'
import { findPlanPage, insertPagesAt, type PageEntry } from './pages.ts'
import { monthPlanCellRegion } from './regions.ts'
import type { PlanCalendar } from './week-plan.ts'

/** A seventh of the room between the margins. */
export const DAY_COLUMN = (M.right - M.left) / 7

export const WEEK_PLAN_DAYS = { top: 400, height: 166 } as const
export const WEEK_REVIEW_DAYS = { top: 150, height: 162 } as const
export const MONTH_REVIEW_DAYS = { top: 168, pitch: 66 } as const

const cell = (top: number, height: number, at: number): Rect =>
  rectXYWH(M.left + DAY_COLUMN * (at % 7), top + height * Math.floor(at / 7), DAY_COLUMN, height)
/** What lies in the margin beside a day belongs to it, too. */
const row = (top: number, height: number, at: number): Rect =>
  rectXYWH(0, top + height * at, PAGE_DESIGN_SIZE.daily.width, height)

type BoxAt = (at: number, weeks: number) => Rect

const ofWeek: Readonly<Record<string, BoxAt>> = {
  wplan: (at) => row(WEEK_PLAN_DAYS.top, WEEK_PLAN_DAYS.height, at),
  wsum: (at) => cell(WEEK_REVIEW_DAYS.top, WEEK_REVIEW_DAYS.height, at),
  ledgerw: (at) => row(LEDGER_LAYOUT.week.days.top, LEDGER_LAYOUT.week.days.pitch, at),
}

const ofMonth: Readonly<Record<string, BoxAt>> = {
  mplan: (at, weeks) => monthPlanCellRegion(weeks, at).cell!,
  mtask(at, weeks) {
    const { top, bottom } = MTASK_LAYOUT.calendar
    return cell(top, (bottom - top) / weeks, at)
  },
  msum: (at) => cell(MONTH_REVIEW_DAYS.top, MONTH_REVIEW_DAYS.pitch, at),
}

/** Of an inserted page whose days stand elsewhere when weeks begin on another day. */
export interface InsertDays extends PlanCalendar {
  readonly kind: string
  readonly at: PageKey
  /** The stored page of the week beside it that keeps what lies on the Sunday which this one shows now. */
  readonly beside?: { readonly id: string; readonly at: PageKey }
  /** What this page keeps of the other Sunday lies on the page of that week. */
  readonly gives?: true
}

export function insertDaysOf(
  data: PlannerData,
  entry: PageEntry,
  calendar: PlanCalendar,
  book: PeriodSource,
): InsertDays | undefined {
  const { kind, at } = entry
  const first = pageKeyFirstDay(at)
  if (!first || !(kind in ofWeek || kind in ofMonth)) return undefined
  const days = { kind, at, weekStart: calendar.weekStart, unnoted: calendar.unnoted }
  if (kind in ofMonth) return days
  const { weekStart } = calendar
  const otherStart = weekStart === 7 ? 1 : 7
  const rule = findPlanPage(data, entry)?.item.r ?? entry.rule
  const sundayFrom = (start: WeekStartNumber) => weekDays(first, start).find((day) => isoWeekdayOfKey(day) === 7)!
  const keyOf = (day: DayKey, start: WeekStartNumber) => `w:${weekKeyOf(day, start)}`
  const besideKey = keyOf(sundayFrom(weekStart), otherStart)
  const beside = insertPagesAt(data, besideKey).find(({ item }) => item.k === kind && item.r === rule)
  const gone = sundayFrom(otherStart)
  // The planner, or its pages of this kind, may begin or end between them.
  const gives = weekDays(gone, weekStart).some((day) => {
    const { before, after } = pagesAroundDay(data, book, day, weekStart)
    return [...before, ...after].some(
      (page) => page.kind === kind && page.rule === rule && page.at === keyOf(gone, weekStart),
    )
  })
  return { ...days, ...(beside && { beside: { id: beside.id, at: beside.item.at } }), ...(gives && { gives }) }
}

/** The box of each day, if weeks begin on that one. */
export function insertDayBoxes(
  { kind, at }: Pick<InsertDays, 'kind' | 'at'>,
  weekStart: WeekStartNumber,
): ReadonlyMap<DayKey, Rect> {
  const first = pageKeyFirstDay(at)!
  const week = ofWeek[kind]
  if (week) return new Map(weekDays(first, weekStart).map((day, index) => [day, week(index, 1)]))
  const { cells, rows } = monthGrid(first.slice(0, 7), weekStart)!
  return new Map(cells.map(({ key }, index) => [key, ofMonth[kind]!(index, rows)]))
}
