// Tasks of one day that are picked together.
import { createStore } from 'zustand/vanilla'
import { groupBy } from '../../../core/base/lists.ts'
import type { DayKey, Task } from '../../../core/records/types.ts'
import { taskText } from '../../../core/tasks/menu-texts.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { isLockedTask } from '../menu/delete.ts'
import { losesSightOfTimes, ringsOnOtherDay } from '../move/move.ts'
import { sharedTasks } from '../sharing/running.ts'
import { taskToast } from '../task-toast.ts'

export interface MultiSelect {
  /** The planner whose tasks are picked. */
  readonly planner: PlannerStore
  readonly day: DayKey
  /** In the order of picking. */
  readonly ids: readonly string[]
  /** The last task that was picked or let go: a range starts there. */
  readonly anchor: string | null
}

export const multiSelectStore = createStore<{ readonly picked: MultiSelect | null }>(() => ({ picked: null }))
export const useMultiSelect = storeHook(multiSelectStore)

const pick = (picked: MultiSelect | null) => multiSelectStore.setState({ picked })

export function startMultiSelect(planner: PlannerStore, day: DayKey, id: string): void {
  endEdit()
  pick({ planner, day, ids: [id], anchor: id })
}

export const endMultiSelect = (): void => pick(null)

interface Range {
  readonly range: boolean
  /** The day's tasks from the top. */
  readonly order: readonly string[]
}

export function toggleTaskSelection(id: string, { range, order }: Range = { range: false, order: [] }): void {
  const { picked } = multiSelectStore.getState()
  if (!picked) return
  const { ids, anchor } = picked
  const [from, to] = [order.indexOf(anchor ?? ''), order.indexOf(id)]
  if (range && from >= 0 && to >= 0) {
    const between = order.slice(Math.min(from, to), Math.max(from, to) + 1)
    pick({ ...picked, ids: [...ids, ...between.filter((other) => !ids.includes(other))], anchor: id })
  } else pick({ ...picked, ids: ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id], anchor: id })
}

const rowOf = ({ row }: Task) => row ?? Infinity

export function selectedInRowOrder(planner: PlannerStore, day: DayKey, ids: readonly string[]): Task[] {
  const wanted = new Set(ids.map((id) => id.toUpperCase()))
  const { tasks } = planner.getState().day(day)
  return tasks.filter(({ id }) => wanted.has(id.toUpperCase())).sort((a, b) => rowOf(a) - rowOf(b) || 0)
}

/** Drops what is gone from the day; ends with the last of its tasks. */
export function tidySelection(): void {
  const { picked } = multiSelectStore.getState()
  if (!picked) return
  const { tasks } = picked.planner.getState().day(picked.day)
  if (!tasks.length) return endMultiSelect()
  const present = new Set(tasks.map(({ id }) => id))
  const ids = picked.ids.filter((id) => present.has(id))
  if (ids.length < picked.ids.length) pick({ ...picked, ids })
}

/** Some tasks cannot go without a question, or at all. */
const mustDeleteAlone = (planner: PlannerStore, day: DayKey, task: Task): boolean =>
  isLockedTask(planner, task) || (sharedTasks()?.isShared(day, task.id) ?? false)

export function deleteSelection(): void {
  const { picked } = multiSelectStore.getState()
  if (!picked) return
  const kept = deleteTogether(picked.planner, picked.day, picked.ids)
  if (kept.length) pick({ ...picked, ids: kept, anchor: null })
  else endMultiSelect()
}

/** Deletes tasks in one step, and says so. Answers those that stay, as they need a question of their own. */
export function deleteTogether(planner: PlannerStore, day: DayKey, ids: readonly string[]): readonly string[] {
  const sorted = groupBy(selectedInRowOrder(planner, day, ids), (task) => mustDeleteAlone(planner, day, task))
  const [kept, gone] = [true, false].map((alone) => (sorted.get(alone) ?? []).map(({ id }) => id)) as [
    string[],
    string[],
  ]
  endEdit()
  if (gone.length) planner.deleteTasks(day, gone)
  const said = [
    gone.length && taskText('deleted', { n: gone.length }),
    kept.length && taskText('keptAlone', { n: kept.length }),
  ]
  taskToast(planner, said.filter(Boolean).join(' '), { glyph: 'trash', undo: gone.length > 0 })
  return kept
}

/** Moves tasks to another day in one step; those that it does not take stay. False when none was moved. */
export function moveSelection(planner: PlannerStore, day: DayKey, ids: readonly string[], to: DayKey): boolean {
  endEdit()
  const order = selectedInRowOrder(planner, day, ids).map(({ id }) => id)
  const shared = order.filter((id) => sharedTasks()?.isShared(day, id))
  const { moved, left } = planner.moveTasksToDay(day, order, to)
  if (!moved) return false
  const said = [
    taskText('movedMany', { n: moved, date: dayLabel(to) }),
    selectedInRowOrder(planner, day, shared).length < shared.length && taskText('unlinked'),
    losesSightOfTimes(planner, day, order, to) && taskText('timeUnseen'),
    ringsOnOtherDay(planner, day, order, to) && taskText('reminderStays'),
    left && taskText('left', { n: left }),
  ]
  taskToast(planner, said.filter(Boolean).join(' '), { undo: true })
  endMultiSelect()
  return true
}
