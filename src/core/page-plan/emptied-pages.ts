// Pages that only their writing has kept in the planner or in their form, as its plan has others by now, and on which nothing is written
// any more. They stay while they lie open, for whoever rubs something out to write something else there.

import { beforeEdit } from '../base/produce.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { DayKey, PlannerData } from '../records/types.ts'

/**
 * Each with the day that it stands by: an inserted page by "i:" and its id, the daily page behind another one by "d:" and its day, a whole
 * day by its key alone, and the form of its page by `formKey`.
 */
export type EmptiedPages = ReadonlyMap<string, DayKey>

const NONE: EmptiedPages = new Map()
/** They are no part of the planner, and are not stored. */
const emptied = new WeakMap<HasExt, EmptiedPages>()

export const emptiedPages = (data: HasExt): EmptiedPages => emptied.get(beforeEdit(data)) ?? NONE

export function setEmptiedPages(data: PlannerData, pages: EmptiedPages): void {
  if (pages.size) emptied.set(data, pages)
  else emptied.delete(data)
}
