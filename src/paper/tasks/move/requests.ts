// Asks for the calendar on which a day for tasks is chosen.
import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../../core/records/types.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import type { TaskRef } from '../task-ref.ts'

export interface MoveAsk {
  readonly planner: PlannerStore
  readonly day: DayKey
  /** In the order of their rows. */
  readonly ids: readonly string[]
  /** To carry a task on marks it moved and writes it once more. */
  readonly kind: 'move' | 'carry'
  /** The tasks were picked together. */
  readonly picked?: boolean
}

export const moveDialogStore = createStore<{ readonly ask: MoveAsk | null }>(() => ({ ask: null }))
export const useMoveDialog = storeHook(moveDialogStore)

export const closeMoveDialog = (): void => moveDialogStore.setState({ ask: null })

export function askMove(ask: MoveAsk): void {
  endEdit()
  moveDialogStore.setState({ ask })
}

export const askMoveTask = ({ planner, day, task }: TaskRef, kind: MoveAsk['kind']) =>
  askMove({ planner, day, ids: [task.id], kind })
