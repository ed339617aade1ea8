// Which inserted page stands at a slot of a day, and the id under which it is written before it is stored.

import { randomUuid } from '../../core/base/ids.ts'
import { findInsertPage, findPlanPage, type PageEntry } from '../../core/inserts/pages.ts'
import { insertAtSlot, pagesAroundDay, type PlanPage } from '../../core/page-plan/sequence.ts'
import type { HasExt } from '../../core/records/ext-bag.ts'
import type { DayKey } from '../../core/records/types.ts'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useWeekStart } from '../../store/device/week-start.ts'

/** Null where the day's own page is. The entry stays the same object while the page is written. */
export function useInsertAt(day: DayKey, slot: number): PlanPage | null {
  const weekStart = weekStartNumber(useWeekStart())
  return usePlannerStore((planner) => {
    const book = planner.activeBook()
    return book ? insertAtSlot(pagesAroundDay(planner.data, book, day, weekStart), slot) : null
  })
}

/** Ids of promised pages for which none follows from their rule; the first writing stores the page under it. */
const drawnIds = new Map<string, string>()

export function insertPageIdOf(data: HasExt, entry: PageEntry): string {
  if (entry.page) return entry.page
  if (entry.id && (findPlanPage(data, entry) || !findInsertPage(data, entry.id))) return entry.id
  const place = `${entry.rule ?? ''}|${entry.at}|${entry.pos}`
  let id = drawnIds.get(place)
  if (!id) drawnIds.set(place, (id = randomUuid()))
  return id
}

export const useInsertPageId = (entry: PageEntry): string =>
  usePlannerStore((planner) => insertPageIdOf(planner.data, entry))

/** Once the page is stored, the next one promised at its place needs an id of its own. */
export function forgetInsertId(id: string): void {
  for (const [place, drawn] of drawnIds) if (drawn === id) drawnIds.delete(place)
}
