// What the actions of the open planner work with.
import { type PlannerPeriod, periodOf } from '../../core/calendar/period.ts'
import type { Editing } from '../edit.ts'
import { type Kernel, openEntry } from '../kernel.ts'

export interface ActionContext extends Pick<Editing, 'edit' | 'stepEdit' | 'stepCleanup'> {
  readonly kernel: Kernel
  readonly newId: () => string
  scheduleSave(): void
}

/** The days of the open planner. */
export function openPeriod(kernel: Kernel): PlannerPeriod | null {
  const entry = openEntry(kernel.get())
  return entry ? periodOf(entry) : null
}
