// How sync stands, in every window. The planner window publishes it; the others keep a copy.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import { isSingleWindow } from '../../bridge/single-window.ts'
import { isStandInServer, reachableServer } from '../../core/sync/server-choice.ts'
import { INITIAL_SYNC_VIEW, type SyncView } from '../../core/sync/view.ts'
import { askUntil, busListen } from './bus.ts'

export const SYNC_VIEW_MSG = 'shell.sync'
export const SYNC_VIEW_REQUEST = 'shell.sync?'

export const syncViewStore = createStore<SyncView>()(() => INITIAL_SYNC_VIEW)

export const useSyncView = <T>(selector: (view: SyncView) => T): T => useStore(syncViewStore, selector)

/** Whether a first page may offer it. Where no server is named, only the pane speaks of sync, and says why it cannot begin. */
export function isSyncOffered(): boolean {
  const { sync } = getBridge()
  return sync !== undefined && !sync.unavailable && !isStandInServer(reachableServer(sync.envUrl))
}

/** For a window other than the planner's. Returns a function that stops it. */
export function requestSyncView(): () => void {
  if (getBridge().snap.active) {
    // A scene may have put its own there.
    if (!syncViewStore.getState().ready)
      syncViewStore.setState({ ready: true, available: false, state: 'off', suggestedName: 'Windows PC', known: true })
    return () => {}
  }
  if (isSingleWindow()) return () => {}
  const stop = busListen(({ type, payload }) => {
    if (type === SYNC_VIEW_MSG) syncViewStore.setState(payload as SyncView, true)
  })
  const stopAsking = askUntil(() => syncViewStore.getState().ready, SYNC_VIEW_REQUEST)
  return () => {
    stopAsking()
    stop()
  }
}
