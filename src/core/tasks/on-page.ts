// Which tasks of a day its page draws.
import { remembered } from '../base/produce.ts'
import type { Task } from '../records/types.ts'

/** With more lines the letters could not be told apart. A file, or a device in the group, may bring thousands of tasks for one day. */
export const MOST_ROWS = 100

interface TasksOnPage {
  readonly shown: readonly Task[]
  readonly beyond: readonly Task[]
}

/** The tasks stand in the order of their rows. */
export const tasksOnPage = remembered((tasks: readonly Task[]): TasksOnPage => {
  const end = tasks.findIndex(({ row = 0 }) => row >= MOST_ROWS)
  return end < 0 ? { shown: tasks, beyond: [] } : { shown: tasks.slice(0, end), beyond: tasks.slice(end) }
})
