// This device comes into a group, by pairing or by the recovery code. Where both have written the same field the group wins, so what
// is here is backed up first.
import { clamp } from '../../core/base/numbers.ts'
import { backupFailureText } from '../../core/sync/error-texts.ts'
import type { JoinFlow, RestoreFlow } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import { SyncEngineError } from '../engine/errors.ts'
import type { JoinHandle } from '../engine/joining.ts'
import { dropEmpty, undrop } from './empty-planners.ts'
import { type Answer, failureOf, type Flows } from './flows.ts'
import type { Session, SyncSettings } from './session.ts'

/** The server's clock may be far from this one. */
const WAIT_MS = { least: 60_000, most: 900_000 }

/**
 * `drop` lists the planners handed to `dropEmpty` before the group is entered. With
 * `withoutBackup` no backup is tried and `backupDir` is null.
 */
export interface MergeWishes {
  readonly drop?: readonly string[]
  readonly withoutBackup?: boolean
}

/**
 * Answers as soon as the digits can be shown. The wait for approval goes on by itself, since
 * `exclusively` stays locked until this step returns.
 */
export function startJoin(flows: Flows, code: string, deviceName: string): Promise<Answer> {
  const { session } = flows
  return flows.exclusively('join', async () => {
    const lasts = flows.nextTurn()
    const { localBooks } = session.snapshot()
    const join = await (await flows.ensureEngine()).joinGroup(code, deviceName)
    // The settings were closed, or another flow began, while the group was being asked. The handle
    // is not yet in `flows.join`, where `end` could reject it, so that is done here.
    if (!lasts()) {
      void join.reject()
      return { ok: false }
    }
    flows.join = join
    void session.saveSettings({ deviceName })
    // With five minutes left and a server clock two hours ahead, the difference is 7,500,000 ms
    // and is cut to 900,000. With a clock far behind it is negative and becomes 60,000.
    const deadline = Date.now() + clamp(join.expiresAt - Date.now(), WAIT_MS.least, WAIT_MS.most)
    const waiting: JoinFlow = { kind: 'join', stage: 'waiting', digits: join.confirmDigits, deadline, localBooks }
    flows.show(waiting)
    void awaitApproval(flows, join, waiting)
    return { ok: true }
  })
}

async function awaitApproval(flows: Flows, join: JoinHandle, waiting: JoinFlow): Promise<void> {
  // Taken before the first wait, so it is still the turn that `startJoin` began.
  const lasts = flows.thisTurn()
  const end = (flow: Pick<JoinFlow, 'stage' | 'error'>) => {
    flows.join = null
    flows.show({ kind: 'join', localBooks: waiting.localBooks, ...flow })
  }
  try {
    const approval = await join.waitForApproval({ intervalMs: flows.session.deps.pollIntervalMs })
    if (!lasts() || approval.status === 'cancelled') return
    // The remaining statuses double as names of stages.
    if (approval.status !== 'approved') return end({ stage: approval.status })
    const groupDevices = approval.groupDevices.map(({ name, platform }) => ({ name, platform }))
    flows.show({ ...waiting, stage: 'approved', deadline: approval.acceptBy, groupDevices })
  } catch (error) {
    if (lasts()) end({ stage: 'error', error: failureOf(error, 'join').message })
  }
}

export async function acceptJoin(flows: Flows, wishes: MergeWishes): Promise<Answer> {
  const { flow, join } = flows
  if (flow?.kind !== 'join' || flow.stage !== 'approved' || !join)
    return { ok: false, message: translate('연결이 아직 승인되지 않았어요.') }
  const lasts = flows.thisTurn()
  // `settingsClosed` leaves a flow in this stage alone, so the merge is not broken off when the
  // window closes.
  flows.show({ ...flow, stage: 'accepting' })
  try {
    // No settings are passed, as `startJoin` has saved the device name already.
    const { backupDir } = await merge(flows.session, wishes, {}, () => join.accept(wishes))
    if (lasts()) flows.show({ ...flow, stage: 'done', backupDir })
    return { ok: true }
  } catch (error) {
    const failure = failureOf(error, 'join')
    // After a failed backup the handle is kept and the approved stage is shown again, so the same
    // approval can be accepted once more, if wished without a backup. After any other failure the
    // handle is of no more use.
    if (failure.code !== 'backup-failed') void join.reject()
    if (lasts())
      flows.show(
        failure.code === 'backup-failed'
          ? flow
          : { kind: 'join', stage: 'error', localBooks: flow.localBooks, error: failure.message },
      )
    return failure
  }
}

/**
 * Unlike joining, this shows no flow until it is done or has failed, and it passes its error on to
 * the caller.
 */
export function restore(flows: Flows, code: string, deviceName: string, wishes: MergeWishes): Promise<Answer> {
  return flows.exclusively('restore', async () => {
    const lasts = flows.nextTurn()
    const show = (result: Omit<RestoreFlow, 'kind'>) => lasts() && flows.show({ kind: 'restore', ...result })
    try {
      const engine = await flows.ensureEngine()
      const { backupDir, entered } = await merge(flows.session, wishes, { deviceName }, () =>
        engine.restoreFromRecovery(code, deviceName, wishes),
      )
      show({ stage: 'done', evicted: entered.evicted, backupDir })
      return { ok: true }
    } catch (error) {
      // Whoever asked may look at another pane by now, where the answer is not heard.
      show({ stage: 'failed', error: failureOf(error, 'restore').message })
      throw error
    }
  })
}

/**
 * Runs in a fixed order: the backup must be there before planners are dropped, and they are
 * dropped before `enter` is called. If entering fails they are put back.
 */
async function merge<T>(
  session: Session,
  { drop = [], withoutBackup }: MergeWishes,
  settings: SyncSettings,
  enter: () => Promise<T>,
) {
  // A planner that is dropped while in a group is deleted everywhere.
  if (session.engine?.inGroup) throw new SyncEngineError('already-in-group')
  session.patch({ merging: true })
  session.publishNow()
  session.yielding.begin()
  // It is made while the settings are written.
  const backup = withoutBackup ? null : backUp(session)
  // Nobody may be waiting for the backup yet when it fails, and this keeps that from being
  // reported as an unhandled rejection. The `await backup` further down still throws.
  backup?.catch(() => {})
  try {
    return await session.entering(settings, async () => {
      const backupDir = await backup
      const dropped = await dropEmpty(session, drop)
      try {
        return { backupDir, entered: await enter() }
      } catch (error) {
        // Finished before the error goes on, so the caller hears of the failure with the planners
        // restored.
        await undrop(session, dropped)
        throw error
      }
    })
  } catch (error) {
    // When both fail, the person is asked whether to go on without a backup.
    await backup
    // Reached only if the backup did not fail; otherwise the await above has thrown
    // `backup-failed` in place of this error.
    throw error
  } finally {
    // A device that is now in the group goes on yielding; only one that stayed outside stops.
    if (!session.engine?.inGroup) session.yielding.end()
    session.patch({ merging: false })
  }
}

/**
 * Gives each failure the code `backup-failed`, by which `acceptJoin` tells it from a failure of
 * the join.
 */
async function backUp({ yielding, log }: Session): Promise<string | null> {
  try {
    return await yielding.backUp()
  } catch (error) {
    log('warn', 'no backup was made before the merge', error)
    throw new SyncEngineError('backup-failed', error, backupFailureText(error))
  }
}
