// Which screen the sync pane shows, and how a flow may be left.
import { pad2 } from '../../base/text.ts'
import { isShutOut, type SyncFlow, type SyncView } from '../view.ts'

/** The forms that a person chooses while sync is off. */
export type SyncPick = 'start' | 'join' | 'restore'
export type SyncPaneMode = 'waiting' | 'loading' | 'flow' | 'gone' | 'status' | 'restoring' | 'off' | SyncPick

export function syncPaneMode(view: SyncView, pick: SyncPick | null): SyncPaneMode {
  if (!view.ready) return 'waiting'
  if (!view.available) return pick ?? 'off'
  if (view.flow) return 'flow'
  if (view.state === 'loading') return 'loading'
  if (view.inGroup) return isShutOut(view.state) ? 'gone' : 'status'
  // The form that began it may have been left.
  if (view.merging && pick !== 'restore') return 'restoring'
  return pick ?? 'off'
}

export function countdownText(deadline: number, now: number): string {
  const seconds = Math.max(0, Math.floor((deadline - now) / 1000))
  return `${Math.floor(seconds / 60)}:${pad2(seconds % 60)}`
}

/** Its time is up, though the controller may not have said so yet. */
export function flowExpired(flow: SyncFlow | null, now: number): boolean {
  const isPast = (deadline = Infinity) => now >= deadline
  if (flow?.kind === 'join') return (flow.stage === 'waiting' || flow.stage === 'approved') && isPast(flow.deadline)
  if (flow?.kind !== 'pair') return false
  return flow.stage === 'request' ? isPast(flow.request?.deadline) : flow.stage === 'waiting' && isPast(flow.deadline)
}

/** The id of the words on a sheet's close control; null while the flow must not be left. */
export function flowCloseLabel(flow: SyncFlow | null): 'cancel' | 'later' | 'stop' | 'close' | null {
  if (!flow) return 'cancel'
  if (['accepting', 'working', 'approving', 'request'].includes(flow.stage)) return null
  if (flow.stage === 'show') return 'later'
  return flow.stage === 'waiting' || flow.stage === 'opening' ? 'stop' : 'close'
}
