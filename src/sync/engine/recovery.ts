// The way back into a group when all its devices are lost: the server keeps the group key wrapped under a code that only the person has.
import { canonicalRecoveryCode, newRecoveryCode } from '../../core/sync/codes.ts'
import { type RecoveryKeys, recoveryKeysOf } from './code-keys.ts'
import type { EngineCore } from './core.ts'
import { serverCall, SyncEngineError } from './errors.ts'
import { GroupKeys } from './group-keys.ts'
import { enterGroup, type EnterWishes, plainName, refuseInGroup } from './group.ts'
import { labels, randomBytes } from './sealing.ts'

export interface NewRecovery {
  readonly code: string
  readonly keys: Promise<RecoveryKeys>
}

/** Its keys take the longest of all that makes a group, and ask nothing of it. */
export function newRecovery(): NewRecovery {
  const code = newRecoveryCode(randomBytes)
  const keys = recoveryKeysOf(canonicalRecoveryCode(code)!)
  // It is passed on to whoever takes them.
  keys.catch(() => {})
  return { code, keys }
}

/** Answers the new code, which is kept nowhere. The one before it is void from then on. */
export async function setupRecovery(core: EngineCore, { code, keys }: NewRecovery = newRecovery()): Promise<string> {
  const group = core.needGroup()
  const { recoveryId, wrapKey, authHash } = await keys
  const wrappedKey = group.keys.wrap(wrapKey, labels.recovery, group.gid)
  await serverCall(core.transport.putRecovery(group, recoveryId, { gid: group.gid, wrappedKey, authHash }))
  core.table.meta.recovery = { recoveryId, at: core.now() }
  // The server has the new code: the person must get it, whatever this disk says.
  await core.table.flush().catch((error: unknown) => core.log('warn', 'the new recovery was not noted', error))
  return code
}

/** `evicted`: the group was full, and lost its longest unused device. */
export async function restoreFromRecovery(
  core: EngineCore,
  typed: string,
  name: string,
  { withoutBackup }: EnterWishes,
): Promise<{ evicted: boolean }> {
  const { transport } = core
  refuseInGroup(core)
  const code = canonicalRecoveryCode(typed)
  if (code === null) throw new SyncEngineError('invalid-code')
  const { recoveryId, wrapKey, auth } = await recoveryKeysOf(code)
  const { gid, wrappedKey } = await serverCall(transport.getRecovery(recoveryId), { 404: 'recovery-not-found' })
  let keys: GroupKeys
  try {
    keys = GroupKeys.unwrap(wrappedKey, wrapKey, labels.recovery, gid)
  } catch (error) {
    throw new SyncEngineError('wrong-key', error)
  }
  const joined = await serverCall(transport.joinByRecovery(recoveryId, { auth, deviceName: plainName(core) }), {
    403: 'recovery-not-found',
    404: 'recovery-not-found',
  })
  if (joined.gid !== gid) throw new SyncEngineError('wrong-key')
  await enterGroup(core, joined, keys, { importMode: 'zero', name, withoutBackup })
  return { evicted: Boolean(joined.evicted) }
}
