// The state of sync for a sign beside the way to the settings.
import { useEffect, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { type SyncShellStatus, syncShellStatus, syncStatusLine } from '../../core/sync/status-texts.ts'
import { useSyncView } from '../../store/shared/sync-view.ts'

/** "A moment ago" must not stand there for an hour. */
const RETELL_MS = 30_000

/** Null on a device that does not sync. `line` is the state alone, and null outside a group. */
export function useSyncStatus(): (SyncShellStatus & { readonly line: string | null }) | null {
  const view = useSyncView((whole) => whole)
  const [ticked, setTicked] = useState(Date.now)
  useEffect(() => {
    if (!view.inGroup) return
    const timer = setInterval(() => setTicked(Date.now()), RETELL_MS)
    return () => clearInterval(timer)
  }, [view.inGroup])
  const now = Math.max(ticked, view.lastSyncAt ?? 0)
  const status = syncShellStatus(view, now)
  return status && { ...status, line: view.inGroup ? syncStatusLine(view, now) : null }
}

/** At the sync pane when there is something to see to. */
export function openSettingsFor(status: SyncShellStatus | null): void {
  getBridge().shell.openSettings(status?.attention ? 'sync' : undefined)
}
