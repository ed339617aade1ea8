// What the pane itself remembers, in both forms: the chosen form and whether the earlier versions are open.
import { useEffect, useState } from 'react'
import { type SyncPick, syncPaneMode } from '../../../core/sync/pane/modes.ts'
import { hasFailedToRestore, type HistoryPage, isSyncing } from '../../../core/sync/view.ts'
import { useSyncView } from '../../../store/shared/sync-view.ts'
import type { StepHold } from './surroundings.ts'

/** Outlives the pane, so that a request opens the history once. */
let lastHistoryRequestId = 0

export function usePaneState() {
  const whole = useSyncView((view) => view)
  const [pick, setPick] = useState<SyncPick | null>(null)
  // The form of the restore says itself that it failed, and keeps what was typed.
  const view = pick === 'restore' && hasFailedToRestore(whole.flow) ? { ...whole, flow: null } : whole
  const [hold, setHold] = useState<StepHold | null>(null)
  const [history, setHistory] = useState<{ readonly id?: number; readonly page?: HistoryPage } | null>(null)
  const syncing = isSyncing(view)
  // The device is in its group a moment before the form's command answers, and that may still be a failure.
  const staysInForm = hold === 'running' && !view.flow && pick !== null
  if (pick && (view.flow || (view.inGroup && !staysInForm))) setPick(null)
  if (history && !syncing) setHistory(null)

  const request = view.historyRequest
  useEffect(() => {
    if (!request || !syncing || request.id === lastHistoryRequestId) return
    lastHistoryRequestId = request.id
    // oxlint-disable-next-line react/set-state-in-effect
    setHistory({ id: request.id, page: request })
  }, [request, syncing])

  return {
    view,
    mode: staysInForm ? pick : syncPaneMode(view, pick),
    pick,
    setPick,
    hold,
    setHold,
    history,
    openHistory: () => setHistory({}),
    closeHistory: () => setHistory(null),
  }
}
