// Starting later than a plan does: its days are joined until they fit into those that are left.
import { addDaysToKey, daysFrom } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import { MOST_PLAN_DAYS, type PartnerPlan, type PartnerPlanDay } from './plan.ts'

/** Of a day as it came. A joined day keeps all of its parts' items. */
const MOST_TASKS = 12
/** A plan is not begun with two weeks or less to go. */
const LEAST_DAYS = 15

export interface StartRange {
  readonly min: DayKey
  readonly max: DayKey
  readonly def: DayKey
}

/** Every day from the start to the eve of the exam. */
export const daysBeforeExam = ({ startDate, examDate }: PartnerPlan): DayKey[] =>
  Array.from({ length: Math.min(daysFrom(startDate, examDate), MOST_PLAN_DAYS) }, (_, at) =>
    addDaysToKey(startDate, at),
  )

/** The days as they came, but that what was sent in parts stands together. */
function oneForEachDate(days: readonly PartnerPlanDay[]): PartnerPlanDay[] {
  const byDate = new Map<DayKey, PartnerPlanDay>()
  for (const { date, items, theme, memo } of days) {
    const before = byDate.get(date)
    const own = { theme: before?.theme ?? theme, memo: [before?.memo, memo].filter(Boolean).join('\n') }
    byDate.set(date, {
      date,
      items: [...(before?.items ?? []), ...items.slice(0, MOST_TASKS)],
      ...(own.theme !== undefined && { theme: own.theme }),
      ...(own.memo && { memo: own.memo }),
    })
  }
  return [...byDate.values()]
}

/** The plan as its planner gets it, with one entry for each date; without a start, on the days that it names. */
export function packPartnerPlan(plan: PartnerPlan, start: DayKey | null): PartnerPlan {
  const received = oneForEachDate(plan.days)
  if (start === null || start <= plan.startDate || start >= plan.examDate) return { ...plan, days: received }
  const groups = daysBeforeExam(plan).map((day) => received.filter(({ date }) => date === day))
  const sizes = groups.map((group) => group[0]?.items.length ?? 0)
  while (groups.length > daysFrom(start, plan.examDate)) {
    const pairs = sizes.slice(1).map((size, at) => size + sizes[at]!)
    const at = pairs.indexOf(Math.min(...pairs))
    groups.splice(at, 2, [...groups[at]!, ...groups[at + 1]!])
    sizes.splice(at, 2, pairs[at]!)
  }
  const packed = groups.flatMap((group, at): PartnerPlanDay[] => {
    const leading = group.find(({ items }) => items.length) ?? group[0]
    if (!leading || !(leading.items.length || leading.theme || leading.memo)) return []
    return [{ ...leading, date: addDaysToKey(start, at), items: group.flatMap(({ items }) => items) }]
  })
  return { ...plan, startDate: start, days: [...packed, ...received.filter(({ date }) => date >= plan.examDate)] }
}

export function startDateRange({ startDate, examDate }: PartnerPlan, today: DayKey): StartRange | null {
  if (daysFrom(today, examDate) < LEAST_DAYS) return null
  const max = addDaysToKey(examDate, -LEAST_DAYS)
  const min = clampDay(startDate, today, max)
  return { min, max, def: min }
}

export const clampDay = (day: DayKey, min: DayKey, max: DayKey): DayKey => (day < min ? min : day > max ? max : day)

export function partnerStartSummary(plan: PartnerPlan, start: DayKey): { days: number; packed: boolean } {
  const studyDays = ({ days, startDate, examDate }: PartnerPlan) =>
    days.filter(({ date, items }) => items.length && date >= startDate && date < examDate).length
  const [packed, received] = [start, null].map((from) => studyDays(packPartnerPlan(plan, from)))
  return { days: daysFrom(start, plan.examDate) + 1, packed: packed! < received! }
}
