// The inserted page that the window is open at.
import { insertAtSlot, pagesAroundDay, type PlanPage } from '../../core/page-plan/sequence.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { plannerStore } from '../planner-store.ts'
import { activePlanner, currentPos } from './nav-store.ts'
import { weekStartDay } from './position.ts'

interface Before {
  readonly data?: PlannerData
  readonly weekStart?: ReturnType<typeof weekStartDay>
}

/** `before` names what has just changed, for the page that was shown until then. */
export function shownInsert(before: Before = {}): PlanPage | null {
  const { data = plannerStore.getState().data, weekStart = weekStartDay() } = before
  const { kind, front, day, slot = 0 } = currentPos()
  const book = activePlanner()
  if (!book || kind !== 'daily' || front) return null
  return insertAtSlot(pagesAroundDay(data, book, day, weekStart), slot)
}
