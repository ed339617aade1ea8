// Turning sync on, and the recovery code that is shown once.
import type { RecoveryFlow } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import { SyncEngineError, SyncHttpError } from '../engine/errors.ts'
import type { NewRecovery } from '../engine/recovery.ts'
import { type Answer, failureOf, type Flows } from './flows.ts'

/**
 * Both requests run inside one exclusive turn, and the object from newRecovery, taken before the
 * group exists, is handed on to makeRecovery.
 */
export function createGroup(flows: Flows, deviceName: string): Promise<Answer> {
  const { session } = flows
  return flows.exclusively('create', async () => {
    const engine = await flows.ensureEngine()
    const recovery = engine.newRecovery()
    await session.store.saveNow()
    // recoveryPending is on the disk before the group is made, so a program that ends before the
    // code is shown still warns at its next start.
    await session.entering({ deviceName, recoveryPending: true }, () => engine.createGroup(deviceName))
    return makeRecovery(flows, 'create', recovery)
  })
}

/**
 * Outside a group inGroupEngine throws before the try, so the promise rejects; later failures come
 * back as an Answer.
 */
export async function makeRecovery(
  flows: Flows,
  reason: RecoveryFlow['reason'],
  recovery?: NewRecovery,
): Promise<Answer> {
  const { session } = flows
  const engine = session.inGroupEngine()
  // Of two requests the server might take the one last whose code is not shown.
  if (flows.flow?.stage === 'working') return { ok: false, message: translate('지금 하던 일을 먼저 끝내 주세요.') }
  flows.end()
  const lasts = flows.thisTurn()
  flows.show({ kind: 'recovery', reason, stage: 'working' })
  try {
    // When the answer is lost the old code may be void all the same, so the warning stays.
    const code = await session.withSettingsAhead(
      { recoveryPending: true },
      () => engine.setupRecovery(recovery),
      isClearRefusal,
    )
    // Another flow may have taken over during the wait; the code is then neither kept nor shown.
    if (!lasts()) return { ok: true }
    flows.recoveryCode = code
    flows.show({ kind: 'recovery', reason, stage: 'show' })
    return { ok: true }
  } catch (error) {
    const failure = failureOf(error, 'general')
    if (lasts()) flows.show({ kind: 'recovery', reason, stage: 'failed', error: failure.message })
    return failure
  }
}

/**
 * The view carries only the stage, so the code itself leaves through this answer.
 */
export function revealRecovery({ recoveryCode }: Flows): Answer {
  return recoveryCode === null
    ? { ok: false, message: translate('복구 코드는 한 번만 보여 드려요. 필요하면 새로 만들어 주세요.') }
    : { ok: true, value: recoveryCode, private: true }
}

export async function confirmRecovery(flows: Flows): Promise<void> {
  if (flows.flow?.kind === 'recovery') flows.end()
  // JSON leaves out an undefined field, and readSettings takes a missing one as not pending.
  await flows.session.saveSettings({ recoveryPending: undefined })
}

/**
 * A 409 counts as proof that nothing was done; a 503 or a lost connection does not, so the warning
 * stays.
 */
const isClearRefusal = (error: unknown): boolean =>
  error instanceof SyncEngineError && error.cause instanceof SyncHttpError && error.cause.status < 500
