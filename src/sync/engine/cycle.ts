// One round of the engine: scan, pull, apply, push. And what becomes of a round that fails.
import { MINUTE_MS } from '../../core/base/waits.ts'
import { isShutOut } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import { applyPending } from './apply.ts'
import type { EngineCore, Wishes } from './core.ts'
import { pushable } from './entry.ts'
import { isRefusal, NetworkError, quotaMessage, serverErrorMessage, SyncEngineError, SyncHttpError } from './errors.ts'
import { retryRename } from './group.ts'
import { adoptDrafts } from './inbox.ts'
import { noteHeld } from './live.ts'
import { sendDrafts } from './outbox.ts'
import { pull } from './pull.ts'
import { pushAll } from './push.ts'
import { importAll, scan } from './scan.ts'
import { armPush, endRetries, hintScan, requestPush, retryLater } from './schedule.ts'
import { endAsGone, endAsRemoved } from './socket.ts'

/** Never fails: a failure becomes the engine's state, and a retry. */
export async function cycle(core: EngineCore, asked: Wishes): Promise<void> {
  const { table, memory } = core
  if (!core.group || isShutOut(core.state)) return
  const wishes: Wishes = table.meta.imported ? { ...asked } : { scan: 'all', pull: true, push: true }
  wishes.pull ||= wishes.headPull && memory.highestHead > table.meta.head
  const talks = wishes.pull || wishes.push
  try {
    await (talks ? exchange(core, wishes) : workHere(core, wishes))
    if (!talks && table.where(pushable).length) (memory.localChange || !memory.waiting ? requestPush : armPush)(core)
    else if (memory.localChange && table.where(pushable).length) requestPush(core)
  } catch (error) {
    await table.flush().catch(() => {})
    memory.isServerKnown = false
    if (wishes.scan) hintScan(core, wishes.scan)
    if (!isShutOut(core.state)) onFailure(core, error)
  }
  memory.localChange = false
  // Between two polls it may be set back and filled again; a socket would have been closed for that.
  if (!core.isSocketOpen) memory.isServerKnown = false
  sendDrafts(core)
  noteHeld(core)
}

async function takeInEdits(core: EngineCore, wishes: Wishes): Promise<void> {
  await findEdits(core, wishes)
  await core.table.flush()
}

async function findEdits(core: EngineCore, wishes: Wishes): Promise<void> {
  if (!core.table.meta.imported) await importAll(core)
  if (wishes.pull && core.isStranger) return
  if (wishes.scan) await scan(core, wishes.scan)
  // Done: a failure from here on does not ask for it again.
  delete wishes.scan
}

async function workHere(core: EngineCore, wishes: Wishes): Promise<void> {
  await takeInEdits(core, wishes)
  const isApplied = await applyPending(core)
  adoptDrafts(core)
  await core.table.flush()
  if (!isApplied) throw new SyncEngineError('save-failed')
}

async function exchange(core: EngineCore, wishes: Wishes): Promise<void> {
  const { table, memory } = core
  await takeInEdits(core, wishes)
  if (isShutOut(core.state)) return
  core.setState('syncing')
  try {
    if (wishes.pull && core.isStranger) await meetGroup(core, wishes)
    else if (wishes.pull) await pull(core)
  } catch (error) {
    // A lost file comes back without the server too.
    await applyPending(core)
    throw error
  }
  const isApplied = await applyPending(core)
  if (wishes.pull && memory.pulledToHead) memory.pulledAt = memory.lastPullAt
  adoptDrafts(core)
  // Nothing is sent that is not stored.
  await table.flush()
  await pushAll(core)
  await retryRename(core)
  // The push may have met other devices' versions.
  if (!isApplied || !(await applyPending(core))) throw new SyncEngineError('save-failed')
  table.meta.lastSyncAt = core.now()
  await table.flush()
  endRetries(core)
  if (!isShutOut(core.state)) core.setState('idle')
}

/** What was written here meanwhile gets its stamps after those of the group are known: a clock that is behind would put it first. */
async function meetGroup(core: EngineCore, wishes: Wishes): Promise<void> {
  core.memory.isMeeting = true
  try {
    await pull(core)
  } finally {
    core.memory.isMeeting = false
  }
  // What all records of the group hold is stored once: with what the planners are about to show.
  await findEdits(core, { scan: wishes.scan })
  delete wishes.scan
}

function onFailure(core: EngineCore, error: unknown): void {
  if (isRefusal(error, 401, 'device_removed')) return endAsRemoved(core)
  if (isRefusal(error, 404, 'group_not_found'))
    return endAsGone(core, translate('서버에서 이 동기화 그룹을 찾지 못했어요.'))
  if (error instanceof NetworkError) {
    core.setState('offline')
    return retryLater(core)
  }
  core.log('error', 'a cycle failed', error)
  if (!(error instanceof SyncHttpError)) {
    core.setState(
      'error',
      error instanceof SyncEngineError ? error.message : translate('동기화하다가 문제가 생겼어요.'),
    )
    return retryLater(core)
  }
  const [message, waitMs] = refusalOf(error, core.backOffMs)
  core.setState(error.code === 'quota_exceeded' ? 'quota' : 'error', message)
  retryLater(core, waitMs)
}

function refusalOf(error: SyncHttpError, backOffMs: number): [message: string, waitMs?: number] {
  switch (error.status) {
    case 401:
      // A timer cannot wait longer than some weeks.
      return [
        translate('동기화 서버가 이 기기를 알아보지 못했어요.'),
        Math.min(Math.max(MINUTE_MS, backOffMs * 2), 2 ** 30),
      ]
    case 413:
      return [
        error.code === 'quota_exceeded' ? quotaMessage(error) : translate('보내려는 기록이 너무 커요.'),
        30 * MINUTE_MS,
      ]
    case 429:
      return [translate('요청이 많아 잠깐 쉬고 있어요.'), Math.min(Math.max(error.retryAfter ?? 60, 1) * 1000, 2 ** 30)]
    default:
      return [serverErrorMessage(error)]
  }
}
