// What a person asks to print, and the pages that this makes.
import { isRecord } from '../base/json.ts'
import type { Size } from '../base/rect.ts'
import { addDaysToKey, civilOfKey, dayIndexOf, isDayKey } from '../calendar/day-key.ts'
import { pad2, pad4 } from '../base/text.ts'
import type { PeriodSource } from '../calendar/period.ts'
import { firstDayOfWeek, type WeekStart, type WeekStartNumber, weekStartNumber } from '../calendar/weeks.ts'
import { isDayHidden } from '../page-plan/hidden-days.ts'
import { monthPageCount, weekPageCount } from '../page-plan/looks.ts'
import { pagesAroundDay } from '../page-plan/sequence.ts'
import type { DayKey, PageKind, PlannerData } from '../records/types.ts'
import { isPrintLayout, layoutKindOf, pagesPerSheet, type PrintLayout, sheetCountOf, sheetSizeOf } from './layouts.ts'
import { printText } from './texts.ts'

/** Days, weeks or months of one run. */
export const MAX_PRINT_PAGES = 3700
/** Pages of one run on a phone, which holds them all at once. */
export const MAX_ANDROID_PRINT_PAGES = 400
export const PRINT_FRONT_ITEMS = ['cover', 'motto'] as const

export interface PrintRequest {
  readonly layout: PrintLayout
  /** In either order. */
  readonly from: DayKey
  readonly to: DayKey
  readonly cutGuides: boolean
  readonly frontMatter: boolean
  readonly inserts: boolean
  readonly output: 'pdf' | 'print'
  readonly fileName?: string
  readonly weekStart?: WeekStart
}

/**
 * A page. `day` is the first day of a week, or any of a month; `slot` is as in a position. `further` counts the sheets on which the
 * words of an inserted page go on.
 */
export type PrintItem =
  | { readonly day: DayKey; readonly slot?: number; readonly further?: number }
  | { readonly front: (typeof PRINT_FRONT_ITEMS)[number] }

export interface PrintPlan {
  readonly layout: PrintLayout
  readonly kind: PageKind
  readonly sheet: Size
  readonly items: readonly PrintItem[]
  readonly sheets: number
  readonly cutGuides: boolean
  readonly weekStart: WeekStart
}

export function normalizePrintRequest(value: unknown): PrintRequest | null {
  if (!isRecord(value) || !isPrintLayout(value.layout)) return null
  const { layout, from, to, fileName, weekStart } = value
  return {
    layout,
    from: typeof from === 'string' ? from : '',
    to: typeof to === 'string' ? to : '',
    cutGuides: value.cutGuides !== false,
    frontMatter: value.frontMatter !== false,
    inserts: value.inserts !== false,
    output: value.output === 'print' ? 'print' : 'pdf',
    ...(typeof fileName === 'string' && { fileName }),
    ...((weekStart === 'monday' || weekStart === 'sunday') && { weekStart }),
  }
}

export const inOrder = (from: DayKey, to: DayKey): [lo: DayKey, hi: DayKey] => (from <= to ? [from, to] : [to, from])

/** How many days, weeks or months the range touches. */
export function printPageSpan(layout: PrintLayout, from: DayKey, to: DayKey, weekStart: WeekStart): number {
  const [lo, hi] = inOrder(from, to)
  if (layout === 'monthly') return monthIndexOf(hi) - monthIndexOf(lo) + 1
  if (layout !== 'weekly') return dayIndexOf(hi)! - dayIndexOf(lo)! + 1
  return Math.ceil((dayIndexOf(hi)! - dayIndexOf(firstDayOfWeek(lo, weekStart))! + 1) / 7)
}

export function printSheetDays(
  layout: PrintLayout,
  from: DayKey,
  to: DayKey,
  today: DayKey,
  weekStart: WeekStart,
): DayKey[] {
  const [lo] = inOrder(from, to)
  return Array.from({ length: printPageSpan(layout, from, to, weekStart) }, (_, index) => {
    if (layout === 'weekly') return addDaysToKey(firstDayOfWeek(lo, weekStart), 7 * index)
    if (layout !== 'monthly') return addDaysToKey(lo, index)
    const month = monthIndexOf(lo) + index
    return month === monthIndexOf(today) ? today : `${pad4(Math.floor(month / 12))}-${pad2((month % 12) + 1)}-01`
  })
}

export const frontMatterAllowed = (layout: PrintLayout): boolean => layout !== 'monthly'

/** The pages of the range, before the planner has had its say. */
export function planPrint(request: PrintRequest, today: DayKey): PrintPlan | { readonly error: string } {
  const { layout, from, to, weekStart = 'monday' } = request
  if (!isPrintLayout(layout)) return { error: printText('unknownLayout') }
  if (!isDayKey(from) || !isDayKey(to)) return { error: printText('badPeriod') }
  if (printPageSpan(layout, from, to, weekStart) > MAX_PRINT_PAGES)
    return { error: printText('tooMany', { n: MAX_PRINT_PAGES }) }
  const fronts = request.frontMatter && frontMatterAllowed(layout) ? PRINT_FRONT_ITEMS : []
  const items = [
    ...fronts.map((front) => ({ front })),
    ...printSheetDays(layout, from, to, today, weekStart).map((day) => ({ day })),
  ]
  const cutGuides = layout === 'dailyHalf' && request.cutGuides
  return withItems({ layout, kind: layoutKindOf(layout), sheet: sheetSizeOf(layout), cutGuides, weekStart }, items)
}

/** A range of only hidden days keeps them all: somebody who asks for them wants the empty forms. */
export function dropHiddenDays(plan: PrintPlan, isHidden: (day: DayKey) => boolean): PrintPlan {
  if (plan.kind !== 'daily') return plan
  const items = plan.items.filter((item) => !('day' in item) || !isHidden(item.day))
  return items.some((item) => 'day' in item) ? withItems(plan, items) : plan
}

/** The further sheets of a stored inserted page. Only a window that has the handwriting can count them. */
export type FurtherSheets = (pageId: string) => number

/** Adds the inserted pages around each day, and the second pages of weeks and months. */
export function expandPrintPlan(
  plan: PrintPlan,
  data: PlannerData,
  book: PeriodSource,
  inserts: boolean,
  further: FurtherSheets = () => 0,
): PrintPlan {
  const pagesOf = (day: DayKey): PrintItem[] => {
    if (plan.kind === 'daily') return pagesOfDay(data, book, day, weekStartNumber(plan.weekStart), further, inserts)
    const count = (plan.kind === 'weekly' ? weekPageCount : monthPageCount)(data.ext)
    return Array.from({ length: count }, (_, slot) => (slot ? { day, slot } : { day }))
  }
  return withItems(
    plan,
    plan.items.flatMap((item) => ('day' in item ? pagesOf(item.day) : [item])),
  )
}

export function fitPlanToPlanner(
  plan: PrintPlan,
  data: PlannerData,
  book: PeriodSource,
  inserts: boolean,
  further?: FurtherSheets,
): PrintPlan {
  const shown = dropHiddenDays(plan, (day) => isDayHidden(data, day, book))
  return expandPrintPlan(shown, data, book, inserts, further)
}

/** What a range has beside a page for each day; without the inserted pages, what the words of the days' own pages need. */
export function countInsertPages(
  data: PlannerData,
  book: PeriodSource,
  from: DayKey,
  to: DayKey,
  weekStart: WeekStartNumber,
  further: FurtherSheets = () => 0,
  inserts = true,
): number {
  const [lo, hi] = inOrder(from, to)
  let count = 0
  for (let day = lo, steps = 0; day <= hi && steps < MAX_PRINT_PAGES; day = addDaysToKey(day, 1), steps++)
    count += pagesOfDay(data, book, day, weekStart, further, inserts).length - 1
  return count
}

export const groupIntoSheets = ({ layout, items }: Pick<PrintPlan, 'layout' | 'items'>): PrintItem[][] =>
  inRunsOf(items, pagesPerSheet(layout))

export const inRunsOf = <Item>(items: readonly Item[], size: number): Item[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, run) => items.slice(run * size, (run + 1) * size))

/** Sheets that are drawn at a time. */
export const batchSizeOf = (layout: PrintLayout, output: PrintRequest['output']): number =>
  output === 'print' ? 24 : layout === 'dailyHalf' ? 12 : 16

/** Without the inserted pages there is the day's own one, which may be a diary of two. */
function pagesOfDay(
  data: PlannerData,
  book: PeriodSource,
  day: DayKey,
  weekStart: WeekStartNumber,
  further: FurtherSheets,
  inserts: boolean,
): PrintItem[] {
  const { before, main, after } = pagesAroundDay(data, book, day, weekStart)
  const pages = [...before, main, ...after]
  const goesOn = (at: number) => pages[at + 1]?.part === 2 && pages[at + 1]!.page === pages[at]?.page
  return pages.flatMap((page, at) => {
    const slot = at - before.length
    if (!inserts && slot !== 0 && !(slot === 1 && goesOn(before.length))) return []
    const item = slot ? { day, slot } : { day }
    const count = page?.page && !page.daily && !goesOn(at) ? further(page.page) : 0
    return [item, ...Array.from({ length: count }, (_, index) => ({ ...item, further: index + 1 }))]
  })
}

const withItems = (plan: Omit<PrintPlan, 'items' | 'sheets'>, items: readonly PrintItem[]): PrintPlan => ({
  ...plan,
  items,
  sheets: sheetCountOf(plan.layout, items.length),
})

function monthIndexOf(day: DayKey): number {
  const [year, month] = civilOfKey(day)!
  return year * 12 + month - 1
}
