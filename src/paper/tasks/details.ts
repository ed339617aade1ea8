// Which task's details lie open over the page.
import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { endEditForForm, writing } from '../../ui/state/editing.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface TaskDetailAsk {
  readonly planner: PlannerStore
  readonly day: DayKey
  readonly id: string
}

export const taskDetailAskStore = createStore<{ readonly ask: TaskDetailAsk | null }>(() => ({ ask: null }))
export const useTaskDetailAsk = storeHook(taskDetailAskStore)

export function openTaskDetails(planner: PlannerStore, day: DayKey, id: string): void {
  endEditForForm()
  // Whoever types on at once adds a line to what stands there.
  writing.caret = 'next'
  taskDetailAskStore.setState({ ask: { planner, day, id } })
}
