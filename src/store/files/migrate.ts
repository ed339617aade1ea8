// What a planner from a file of an earlier version needs before it is shown.
import { produce } from '../../core/base/produce.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { normaliseAllDays } from '../../core/edits/day.ts'
import { migrateDDaysPerDay } from '../../core/edits/dday-stamps.ts'
import type { BookEntry, PlannerData, PlannerDraft } from '../../core/records/types.ts'

/** The data to show, and whether the change is worth saving by itself. */
export function migrateLoadedBook(
  data: PlannerData,
  entry: BookEntry,
  today: Date,
): { data: PlannerData; migrated: boolean } {
  let migrated = false
  const result = produce(data, (draft) => {
    const planner = draft as PlannerDraft
    migrated = migrateDDaysPerDay(planner, formatDayKey(today), entry)
    normaliseAllDays(planner)
  })
  return { data: result, migrated }
}
