import { syncViewStore } from '../../../store/shared/sync-view.ts'
import { requestCommand } from '../../../ui/commands.ts'

/** Whether this device is the only one of a sync group: its owner may not think of the room that photos take there. */
export async function syncsAlone(): Promise<boolean> {
  if (!syncViewStore.getState().inGroup) return false
  const { ok, data } = await requestCommand('sync.devices')
  return ok && data?.devices.length === 1
}
