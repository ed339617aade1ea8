// What a planner from a file of an earlier version needs before it is shown.
import { produce } from '../core/base/produce.ts'
import { normaliseAllDays } from '../core/dayedits/day.ts'
import type { BookEntry, PlannerData, PlannerDraft } from '../core/records/types.ts'

/** The data to show, and whether the change is worth saving by itself. */
export function migrateLoadedBook(
  data: PlannerData,
  _entry: BookEntry,
  _today: Date,
): { data: PlannerData; migrated: boolean } {
  return { data: produce(data, (draft) => normaliseAllDays(draft as PlannerDraft)), migrated: false }
}
