// On a tablet the memo page faces the first of its day's pages.
import { insertAtSlot, pagesAroundDay } from '../../../core/page-plan/sequence.ts'
import { currentPos } from '../../../store/nav/nav-store.ts'
import { openGalleryTarget } from '../../../store/nav/open.ts'
import { weekStartDay } from '../../../store/nav/position.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import type { PlannerState } from '../../../store/types.ts'

/** The slot of that page; null while it is in front, and for pages without a day. */
export function memoLeadSlot({ data, activeBook }: PlannerState): number | null {
  const [{ kind, day, slot: shown = 0, front }, book] = [currentPos(), activeBook()]
  if (kind !== 'daily' || front || !book) return null
  const pages = pagesAroundDay(data, book, day, weekStartDay())
  let slot = shown
  while (slot > -pages.before.length && (insertAtSlot(pages, slot - 1)?.at ?? `d:${day}`) === `d:${day}`) slot--
  return slot === shown ? null : slot
}

/** Turns back from a further page of the day. False where nothing has to turn. */
export function turnToMemoLead(): boolean {
  const slot = memoLeadSlot(plannerStore.getState())
  if (slot !== null) openGalleryTarget({ kind: 'daily', day: currentPos().day, slot })
  return slot !== null
}
