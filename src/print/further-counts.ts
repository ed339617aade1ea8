// Counts the further sheets that a range of days needs. Only the planner window measures in the handwriting of its planner.
import { handFontValue } from '../core/lettering/current-font.ts'
import { furtherSheets } from '../core/print/further.ts'
import { layoutKindOf } from '../core/print/layouts.ts'
import { countInsertPages, type PrintRequest } from '../core/print/plan.ts'
import { findInsertPage } from '../core/inserts/pages.ts'
import { weekStartNumber } from '../core/calendar/weeks.ts'
import type { BookEntry, PlannerData } from '../core/records/types.ts'
import { slicer } from '../store/slices.ts'

/** By the id of the page; those without any are left out. Weeks and months have no inserted pages. */
export async function furtherSheetCounts(
  data: PlannerData,
  book: BookEntry,
  { layout, from, to, weekStart = 'monday' }: Pick<PrintRequest, 'layout' | 'from' | 'to' | 'weekStart'>,
): Promise<Record<string, number>> {
  const counts: Record<string, number> = {}
  if (layoutKindOf(layout) !== 'daily') return counts
  const pages = new Set<string>()
  countInsertPages(data, book, from, to, weekStartNumber(weekStart), (page) => (pages.add(page), 0))
  const slice = slicer()
  for (const page of pages) {
    const stored = findInsertPage(data, page)
    if (!stored) continue
    const { k: kind, at, pos } = stored.item
    const { length } = furtherSheets(data, { kind, at, pos, page }, handFontValue.get())
    if (length) counts[page] = length
    if (slice.isUp()) await slice.next()
  }
  return counts
}
