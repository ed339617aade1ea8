// A planner as it would be with a plan that is still being chosen.
import { produceWith } from '../base/produce.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { periodOf } from '../calendar/period.ts'
import { addMonthsToKey } from '../calendar/months.ts'
import { newPlannerData } from '../records/planner.ts'
import type { BookEntry, DayKey, PlannerData, PlannerDraft } from '../records/types.ts'
import { bundleCount, compositionLimits } from './composition.ts'
import { applyPlanInserts, type PlanStamps, type Refusal } from './operations.ts'
import { layoutFromPlan, type PagePlan } from './page-plan.ts'
import { ISO_WEEKDAYS, listPagePlanRules } from './rules.ts'

/** What the shelf knows of a planner, as a person sets it. */
export interface BookFields {
  readonly name: string
  readonly start: DayKey
  readonly end: DayKey | null
  /** A cover colour, 0 to 8. */
  readonly cover: number
}

export function bookFieldsOf(book: BookEntry): BookFields {
  const { start, end = null } = periodOf(book)
  return { name: book.name, start, end, cover: book.cover }
}

/** An end before the start becomes the start. */
export const tidyBookFields = ({ name, start, end, cover }: BookFields): BookFields => ({
  name: name.trim(),
  start,
  end: end !== null && end < start ? start : end,
  cover,
})

/** Without a name the planner keeps the one that it has. */
export function withBookFields({ end: stamp, ...book }: BookEntry, fields: BookFields): BookEntry {
  const { name, start, end, cover } = tidyBookFields(fields)
  return {
    ...book,
    name: name || book.name,
    cover,
    start: stampOfDay(start, book.start),
    ...(end !== null && { end: stampOfDay(end, stamp) }),
  }
}

/** Three months less a day; a date that the month lacks runs on into the next. */
export function defaultEndDate(start: DayKey): DayKey {
  const month = addMonthsToKey(`${start.slice(0, 8)}01`, 3)
  return addDaysToKey(month, Number(start.slice(8)) - 2)
}

/** The planner that is being arranged, and the plan that was read from it. */
export interface DraftBase {
  readonly data: PlannerData
  readonly from: PagePlan
}

export interface PlannedData {
  readonly data: PlannerData
  readonly refused: readonly Refusal[]
}

/** Without a base it is a new planner. */
export function plannedData(plan: PagePlan, base: DraftBase | null, stamps: PlanStamps): PlannedData {
  if (base) {
    const apply = (draft: unknown) => applyPlanInserts(draft as PlannerDraft, base.from, plan, stamps)
    const { record, result } = produceWith(base.data, apply)
    return { data: record, refused: result.refused }
  }
  const ids = Array.from({ length: compositionLimits.rules }, () => stamps.newId())
  const { ext, dropped } = layoutFromPlan(plan, { ids, now: stamps.now })
  return { data: { ...newPlannerData(), ext }, refused: dropped ? ['rules'] : [] }
}

export type Limit = 'bundle' | 'rules'

export function limitBreaches({ data, refused }: PlannedData): Limit[] {
  const over = {
    bundle: ISO_WEEKDAYS.some((weekday) => bundleCount(data, weekday) > compositionLimits.bundlePerDay),
    rules: listPagePlanRules(data).length > compositionLimits.rules,
  }
  return (['bundle', 'rules'] as const).filter((limit) => over[limit] || refused.includes(limit))
}
