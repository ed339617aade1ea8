// Fills the planner store from the data folder when the planner window starts.
import { getBridge } from '../../bridge/current.ts'
import { usagePerf } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { holdUiForLaunch, startSyncInWindow, syncReportingBackend } from '../../sync/hooks.ts'
import { whenStarted } from '../../ui/after-start.ts'
import { takeReadAhead, takeShelfAhead } from '../start/read-ahead.ts'
import { backupEntries } from './backup-entries.ts'

let loading: Promise<void> | null = null
let tellRead = () => {}
/** Ends once the planner can be drawn. */
const isRead = new Promise<void>((done) => (tellRead = done))
/** So long the window waits with nothing in it; then it draws what there is without a planner. */
const READ_WITHIN_MS = 30

export function loadPlanner(): Promise<void> {
  loading ??= load()
  return loading
}

export const plannerIsRead = (): Promise<unknown> =>
  Promise.race([isRead, new Promise((late) => setTimeout(late, READ_WITHIN_MS))])

async function load(): Promise<void> {
  const { storage } = getBridge()
  await plannerStore.load(syncReportingBackend(storage), {
    inSyncGroup: await holdUiForLaunch(),
    backupEntries,
    shelfAhead: takeShelfAhead(),
    readAhead: takeReadAhead,
  })
  performance.mark('the planner is read')
  tellRead()
  await plannerStore.seedSampleBookIfNeeded()
  usagePerf('launch', Math.round(performance.now()))
  await whenStarted()
  startSyncInWindow()
}
