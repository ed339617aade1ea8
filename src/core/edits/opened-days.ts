// Days that nobody has opened yet, as they will stand then. Opening a day writes the repeating tasks and D-days into it that are
// due; whoever only shows a day asks here instead, and writes nothing.
import { produce } from '../base/produce.ts'
import { sameItems } from '../base/lists.ts'
import { sameJson } from '../base/same.ts'
import type { PeriodSource } from '../calendar/period.ts'
import { ddayShowsOnDays } from '../ddays/ddays.ts'
import { isDayHidden, SKIPPED } from '../page-plan/hidden-days.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { extNamespace } from '../records/ext-bag.ts'
import type { Day, DayKey, PlannerData } from '../records/types.ts'
import { listRepeatingTasks, madeNamespaceOf, REPEATING_TASKS } from '../repeats/repeating-tasks.ts'
import { PARTNER_ITEMS } from '../tasks/partner-locks.ts'
import type { StampOptions } from './dday-stamps.ts'
import { hasPageForRepeats, placeRepeatsOnDay } from './repeats.ts'

/** Whether opening a day of this planner may write anything into it. */
export function daysFillThemselves(data: PlannerData): boolean {
  return listRepeatingTasks(data).length > 0 || data.prefs.ddays.some(ddayShowsOnDays)
}

function dayOnceOpened(
  data: PlannerData,
  period: PeriodSource | null,
  day: DayKey,
  today: DayKey,
  options: StampOptions = {},
): Day | undefined {
  const stored = dayRecordOf(data, day)
  if (day < today || !daysFillThemselves(data)) return stored
  // Alone, so that a planner of ten years is not copied for one day of it.
  const alone: PlannerData = { ...data, days: stored ? { [day]: stored } : {} }
  return produce(alone, (draft) => void placeRepeatsOnDay(draft, period, day, today, options)).days[day]
}

const MAX_KEPT_DAYS = 400
const kept = new Map<string, { readonly inputs: readonly unknown[]; readonly opened: Day | undefined }>()

/** The same object for as long as nothing on the day changes. */
export function openedDay(
  data: PlannerData,
  period: PeriodSource | null,
  day: DayKey,
  today: DayKey,
  { editing = null }: StampOptions = {},
): Day | undefined {
  const stored = dayRecordOf(data, day)
  if (day < today || !daysFillThemselves(data)) return stored
  const key = `${period?.id} ${day} ${today} ${editing}`
  const before = kept.get(key)
  const inputs = [stored, period, ...whatFillsDays(data, period, day)]
  if (before && sameItems(before.inputs, inputs)) return before.opened
  const now = dayOnceOpened(data, period, day, today, { editing })
  const opened = now !== stored && before && sameJson(now, before.opened) ? before.opened : now
  if (kept.size >= MAX_KEPT_DAYS) kept.clear()
  kept.set(key, { inputs, opened })
  return opened
}

/** All that `placeRepeatsOnDay` reads beside the day itself; writing elsewhere, such as in the plan of a month, is not among it. */
function whatFillsDays(data: PlannerData, period: PeriodSource | null, day: DayKey): unknown[] {
  const namespaces = [REPEATING_TASKS, madeNamespaceOf(day), SKIPPED, PARTNER_ITEMS].map((name) =>
    extNamespace(data, name),
  )
  const hasPage = hasPageForRepeats(data, period, day)
  return [data.prefs, ...namespaces, hasPage, isDayHidden(data, day, period)]
}
