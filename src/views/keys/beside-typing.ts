// A task can be ticked while another line is being written, and the focus stays in that line. The undo keys then mean the tick, and not
// the words that were typed before it.
import type { PlannerData } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { undoKeyOf } from './key-rules.ts'

interface Typed {
  readonly field: EventTarget | null
  /** The planner after the last letter, or before the first press beside a line in which nothing was typed yet. */
  readonly planner: PlannerData
  /** Something was taken back since, which redo brings again. */
  hasUndone: boolean
}

let typed: Typed | null = null

/** Heard at the window, when the page has stored the letter. */
export function noteTyped({ target }: Event): void {
  typed = { field: target, planner: plannerStore.getState().data, hasUndone: false }
}

/** Heard before the page does what was pressed. */
export function notePressed(): void {
  const { activeElement } = document
  if (typed?.field !== activeElement)
    typed = { field: activeElement, planner: plannerStore.getState().data, hasUndone: false }
}

/** Null where the key belongs to the field. */
export function undoWayBesideTyping(event: KeyboardEvent): 'undo' | 'redo' | null {
  const way = undoKeyOf(event)
  if (!way || typed?.field !== event.target || !(event.target as Element).closest('[data-page-kind]')) return null
  if (way === 'undo' && plannerStore.pickedSince(typed.planner)) typed.hasUndone = true
  else if (way === 'undo' || !typed.hasUndone) return null
  return way
}
