// How a person without a planner of their own comes to their first one.
import { firstRunMerging } from '../../core/first-run/steps.ts'
import type { SyncView } from '../../core/sync/view.ts'

export type SyncJoinState = 'unknown' | 'none' | 'merging' | 'group'

export function syncJoinStateOf(view: SyncView): SyncJoinState {
  if (!view.ready) return 'unknown'
  if (!view.available) return 'none'
  if (firstRunMerging(view)) return 'merging'
  return view.inGroup ? 'group' : view.known ? 'none' : 'unknown'
}

export interface FirstRunInput {
  /** The shelf has been read and can be written to. */
  readonly ready: boolean
  readonly noUserBook: boolean
  /** Somebody asked for a new planner. */
  readonly forced: boolean
  /** The program can open the window that greets new owners. */
  readonly firstRunWindow: boolean
  /** A touch form is in use. */
  readonly material: boolean
  readonly onboardingDone: boolean
  readonly sync: SyncJoinState
  /** The group has had its time to send a planner. */
  readonly groupWaited: boolean
}

export interface FirstRunChoice {
  readonly show: 'card' | 'cardFirst' | 'material' | 'materialFirst' | null
  readonly openWindow: boolean
}

export function firstRunChoice(input: FirstRunInput): FirstRunChoice {
  const { ready, noUserBook, forced, firstRunWindow, material, onboardingDone, sync, groupWaited } = input
  if (!ready || sync === 'unknown') return { show: null, openWindow: false }
  const needsPlanner = noUserBook && (sync === 'none' || (sync === 'group' && groupWaited))
  const openWindow = needsPlanner && firstRunWindow
  if (material)
    return { show: noUserBook || !onboardingDone ? 'materialFirst' : forced ? 'material' : null, openWindow }
  return { show: forced ? 'card' : needsPlanner && !firstRunWindow ? 'cardFirst' : null, openWindow }
}
