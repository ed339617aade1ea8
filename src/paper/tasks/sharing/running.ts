// What the pages and menus know of the tasks that several planners share. The engine that keeps them the same comes behind the first
// page.
import { createStore } from 'zustand/vanilla'
import type { BookEntry, DayKey } from '../../../core/records/types.ts'
import type { SharedOthers } from '../../../core/tasks/shared.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'

export const nobodyElse: SharedOthers = { others: {}, names: {} }
/** The planners that hold tasks of the open one too. */
export const sharedOthersStore = createStore<SharedOthers>(() => nobodyElse)
export const useSharedOthers = storeHook(sharedOthersStore)

/** Another planner that a task may be written into. */
export interface ShareTarget {
  readonly book: BookEntry
  /** It holds the task already. */
  readonly member: boolean
  readonly blocked?: 'period' | 'hidden' | 'noPage' | 'unreadable' | 'unlinked'
}

export interface SharedTaskEngine {
  targets(day: DayKey, id: string): Promise<readonly ShareTarget[]>
  isShared(day: DayKey, id: string): boolean
  /** False when not everything could be done. */
  applyShare(day: DayKey, id: string, add: readonly string[], remove: readonly string[]): Promise<boolean>
  /** One step, also when something else than a plain deletion takes it out of the open planner. */
  deleteEverywhere(day: DayKey, id: string, deleteHere?: () => unknown): Promise<void>
  /** The copies in other planners stay. */
  removeHere(day: DayKey, id: string): void
  /** Ends when nothing is left to do. */
  idle(): Promise<void>
  dispose(): void
}

let engine: SharedTaskEngine | null = null

/** The engine of the planner window; null in other windows. */
export const sharedTasks = () => engine

/** Answers what ends it. */
export function runSharedTasks(own: SharedTaskEngine): () => void {
  engine = own
  return () => {
    own.dispose()
    if (engine === own) engine = null
  }
}
