// The pens that a plan's planner gains after it was made.
import { settled } from '../base/produce.ts'
import { MAX_CATEGORIES, nextPenId, rememberKnownPen } from '../pens/pens.ts'
import type { Category, PlannerDraft } from '../records/types.ts'
import { ITEM_KINDS, partnerCategories, PEN } from './study-words.ts'

/** The planner's pen of that name, or a new one like it; null when there is no room for one. */
export function penLike(data: PlannerDraft, like: Category, olderName?: string): number | null {
  const pens = settled(data.prefs).categories
  const named = pens.find(({ name }) => name === like.name) ?? pens.find(({ name }) => name === olderName)
  if (named || pens.length >= MAX_CATEGORIES) return named?.id ?? null
  const pen = { id: nextPenId(settled(data)), name: like.name, hex: like.hex, counts: like.counts }
  data.prefs.categories.push(pen)
  rememberKnownPen(data, pen)
  return pen.id
}

export const kindCategory = (data: PlannerDraft, kind: 'lecture' | 'quiz'): number | null =>
  penLike(data, partnerCategories[PEN[kind]]!, ITEM_KINDS.get(kind)!.name)
