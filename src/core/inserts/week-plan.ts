// Where the plan of a day stands in the plans of weeks. They keep each plan by its weekday, and as weeks begin on Monday or on Sunday a
// page's Sunday is another one: the words of a Sunday may lie on the page of the week beside it.
import { addDaysToKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { weekKeyOf, type WeekStartNumber } from '../calendar/weeks.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { DayKey } from '../records/types.ts'
import {
  findInsertPage,
  findPlanPage,
  type InsertEntry,
  insertPagesAt,
  type InsertPage,
  type PageEntry,
} from './pages.ts'

export interface PlanCalendar {
  readonly weekStart: WeekStartNumber
  /** For words that were written before pages noted it. */
  readonly unnoted: WeekStartNumber
}

const isWritten = (page: InsertPage, field: string) => typeof page[field] === 'string' && page[field] !== ''

/** The first day of the week for which "d7" of a page stands; its other Sunday has "d0". */
function sundayOrder(page: InsertPage | undefined, { weekStart, unnoted }: PlanCalendar): WeekStartNumber {
  if (page?.ws === 1 || page?.ws === 7) return page.ws
  return page && (isWritten(page, 'd7') || isWritten(page, 'd0')) ? unnoted : weekStart
}

export interface DayPlanPlace {
  readonly field: string
  /** Goes with the words of a Sunday, so that their page tells which one it is. */
  readonly ws?: WeekStartNumber
  /** The words for that Sunday on the page of the week beside it, which count where this page has none. */
  readonly beside?: { readonly page: string; readonly field: string; readonly ws: WeekStartNumber }
}

export function placeOfDayPlan(data: HasExt, entry: PageEntry, day: DayKey, calendar: PlanCalendar): DayPlanPlace {
  const weekday = isoWeekdayOfKey(day)
  if (weekday !== 7) return { field: `d${weekday}` }
  const own = findPlanPage(data, entry)?.item
  const ws = sundayOrder(own, calendar)
  const { weekStart } = calendar
  const otherStart = weekStart === 7 ? 1 : 7
  const [rule, at] = [own?.r ?? entry.rule, `w:${weekKeyOf(day, otherStart)}`]
  const beside = insertPagesAt(data, at).find(({ item }) => item.k === entry.kind && item.r === rule)
  const besideStart = beside && sundayOrder(beside.item, { ...calendar, weekStart: otherStart })
  return {
    field: ws === weekStart ? 'd7' : 'd0',
    ws,
    ...(beside && { beside: { page: beside.id, field: besideStart === otherStart ? 'd7' : 'd0', ws: besideStart! } }),
  }
}

/** The words of a day on that stored page. */
export function dayPlanText(data: HasExt, { id, item }: InsertEntry, day: DayKey, calendar: PlanCalendar): string {
  const { field, beside } = placeOfDayPlan(data, { ...item, kind: item.k, page: id }, day, calendar)
  const texts = [item[field], beside && findInsertPage(data, beside.page)?.item[beside.field]]
  return texts.find((text): text is string => typeof text === 'string' && text !== '') ?? ''
}

/** The Sunday whose words a page has in "d0" or "d7". */
export function sundayOfPlan({ at, ws }: InsertPage, field: string, unnoted: WeekStartNumber): DayKey {
  const isAtEnd = ((ws ?? unnoted) === 1) === (field === 'd7')
  return addDaysToKey(at.slice('w:'.length), isAtEnd ? 6 : -1)
}
