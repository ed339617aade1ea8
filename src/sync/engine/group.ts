// Being in a group: starting and stopping, entering and leaving, and the group's devices.
import type { SyncCredentials } from '../../bridge/records.ts'
import { isShutOut, type SyncDeviceList } from '../../core/sync/view.ts'
import { wakeWorkers } from './beside.ts'
import { type EngineCore, type Group, GroupMemory } from './core.ts'
import { isRefusal, serverCall, SyncEngineError, unlessGone } from './errors.ts'
import { GroupKeys } from './group-keys.ts'
import { armAdoption } from './inbox.ts'
import { noteHeld } from './live.ts'
import { newMeta } from './load.ts'
import type { ReadAhead } from './pull.ts'
import { kick, schedulePoll } from './schedule.ts'
import { connectSocket, halt } from './socket.ts'

export type Membership = Omit<SyncCredentials, 'key'>

export interface EnterWishes {
  /** The person has been told that none could be made, and goes on. */
  readonly withoutBackup?: boolean
}

export function start(core: EngineCore): void {
  if (!core.group || core.running || core.disposed) return
  core.running = true
  core.retryAt = 0
  core.setState('idle')
  if (core.options.socket) connectSocket(core)
  schedulePoll(core)
  armAdoption(core)
  core.memory.heldTarget = null
  noteHeld(core)
  kick(core, { scan: 'all', pull: true, push: true })
}

export function stop(core: EngineCore): void {
  halt(core)
  if (core.group && !isShutOut(core.state)) core.setState('idle')
}

/** Until its own name is uploaded, sealed, this is all that the server learns of a device. */
export const plainName = (core: EngineCore): string => `p.${core.options.platform}`

export function refuseInGroup(core: EngineCore): void {
  if (core.group) throw new SyncEngineError('already-in-group')
}

export async function createGroup(core: EngineCore, name: string): Promise<void> {
  refuseInGroup(core)
  wakeWorkers()
  const membership = await serverCall(core.transport.createGroup({ deviceName: plainName(core) }))
  await enterGroup(core, membership, GroupKeys.generate(), { importMode: 'real', name })
}

export async function enterGroup(
  core: EngineCore,
  { gid, deviceId, token }: Membership,
  keys: GroupKeys,
  {
    importMode,
    name,
    withoutBackup,
    readAhead = { pages: new Map() },
  }: EnterWishes & { importMode: 'real' | 'zero'; name: string; readAhead?: ReadAhead },
): Promise<void> {
  const { table, host } = core
  stop(core)
  wakeWorkers()
  await core.run(async () => {
    const credentials = { gid, deviceId, token, key: keys.toBase64() }
    // The credentials come last: with them there, a start must not find another group's records.
    const wishes = { importMode, rename: name, ...(withoutBackup && { withoutBackup }) }
    await table.reset({ ...newMeta(table.meta.nodeId, host), ...wishes })
    await core.options.credentials.set(credentials)
    core.group = { ...credentials, keys }
    core.memory = Object.assign(new GroupMemory(), { readAhead })
  })
  start(core)
  await retryRename(core)
}

/** Asks nothing of the server: this is also how a device that was removed gets back to "off". */
export async function forgetGroup(core: EngineCore): Promise<void> {
  const { table, host } = core
  stop(core)
  await core.run(async () => {
    await core.options.credentials.set(null)
    core.group = null
    core.memory = new GroupMemory()
    await table.reset(newMeta(table.meta.nodeId, host)).finally(() => core.setState('off'))
  })
}

export async function leaveGroup(core: EngineCore): Promise<void> {
  await unlessGone(core.transport.removeDevice(core.needGroup(), 'me'), 401, 404)
  await forgetGroup(core)
}

export async function wipeGroup(core: EngineCore): Promise<void> {
  await unlessGone(core.transport.deleteGroup(core.needGroup()), 404)
  await forgetGroup(core)
}

/** Asks once more before the credentials are let go: the server may only have been wrong for a while. */
export async function recheck(core: EngineCore): Promise<'ok' | 'removed' | 'group-gone' | 'unknown'> {
  if (!core.group) return 'unknown'
  try {
    await core.transport.groupInfo(core.group)
  } catch (error) {
    if (isRefusal(error, 401, 'device_removed')) return 'removed'
    return isRefusal(error, 404, 'group_not_found') ? 'group-gone' : 'unknown'
  }
  start(core)
  return 'ok'
}

const uploadName = ({ transport }: EngineCore, group: Group, name: string) =>
  transport.renameDevice(group, 'me', group.keys.encryptName(name, group.deviceId))

export async function renameThisDevice(core: EngineCore, name: string): Promise<void> {
  await serverCall(uploadName(core, core.needGroup(), name))
  delete core.table.meta.rename
  await core.table.flush()
}

/** A name that did not get through is no failure: every cycle tries again. */
export async function retryRename(core: EngineCore): Promise<void> {
  const { meta } = core.table
  const { rename } = meta
  if (rename === undefined || !core.group) return
  try {
    await uploadName(core, core.group, rename)
    if (meta.rename === rename) delete meta.rename
  } catch (error) {
    core.log('warn', 'the name of this device was not uploaded', error)
  }
}

export async function listDevices(
  { transport }: EngineCore,
  group: Membership & Pick<Group, 'keys'>,
): Promise<SyncDeviceList> {
  const { maxDevices, devices } = await serverCall(transport.devices(group))
  return {
    maxDevices,
    devices: devices.map((device) => ({
      id: device.id,
      ...group.keys.deviceNameOf(device),
      current: device.id === group.deviceId,
      lastSeen: Number(device.lastSeen) || 0,
      created: Number(device.created) || 0,
    })),
  }
}

export async function removeDevice(core: EngineCore, deviceId: string): Promise<void> {
  const group = core.needGroup()
  if (deviceId === group.deviceId || deviceId === 'me') return leaveGroup(core)
  await serverCall(core.transport.removeDevice(group, deviceId))
}
