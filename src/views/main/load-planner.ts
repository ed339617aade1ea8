// Fills the planner store from the data folder when the planner window starts.
import { getBridge } from '../../bridge/current.ts'
import { usagePerf } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { holdUiForLaunch, startSyncInWindow, syncReportingBackend } from '../../sync/hooks.ts'
import { whenStarted } from '../../ui/after-start.ts'
import { takeReadAhead, takeShelfAhead } from '../start/read-ahead.ts'
import { backupEntries } from './backup-entries.ts'

let loading: Promise<void> | null = null

export function loadPlanner(): Promise<void> {
  loading ??= load()
  return loading
}

async function load(): Promise<void> {
  const { storage } = getBridge()
  await plannerStore.load(syncReportingBackend(storage), {
    inSyncGroup: await holdUiForLaunch(),
    backupEntries,
    shelfAhead: takeShelfAhead(),
    readAhead: takeReadAhead,
  })
  performance.mark('the planner is read')
  await plannerStore.seedSampleBookIfNeeded()
  usagePerf('launch', Math.round(performance.now()))
  await whenStarted()
  startSyncInWindow()
}
