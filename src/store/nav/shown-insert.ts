// The inserted page that the window is open at.
import { insertAtSlot, pagesAroundDay, type PlanPage } from '../../core/page-plan/sequence.ts'
import { plannerStore } from '../planner-store.ts'
import { activePlanner, currentPos } from './nav-store.ts'
import { weekStartDay } from './position.ts'

export function shownInsert(): PlanPage | null {
  const { kind, front, day, slot = 0 } = currentPos()
  const book = activePlanner()
  if (!book || kind !== 'daily' || front) return null
  return insertAtSlot(pagesAroundDay(plannerStore.getState().data, book, day, weekStartDay()), slot)
}
