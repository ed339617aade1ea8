// This device lets a new one into the group.
import type { PairFlow } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import type { PairingOffer } from '../engine/pairing.ts'
import { type Answer, failureOf, type Flows } from './flows.ts'

const PAIR_TTL_SEC = 600
/** However late a request comes, there is time to type its digits. */
const LEAST_ANSWER_MS = 30_000
/**
 * The timer fires this much after the deadline that is shown.
 */
const GRACE_MS = 1500

export async function startPairing(flows: Flows, mode: PairFlow['mode']): Promise<Answer> {
  const engine = flows.session.inGroupEngine()
  // Withdraws an offer that is still open and begins a new turn, which is why `thisTurn` is enough
  // on the next line.
  flows.end()
  const lasts = flows.thisTurn()
  flows.show({ kind: 'pair', mode, stage: 'opening' })
  const fail = (error: unknown) => {
    const failure = failureOf(error, 'pair')
    if (lasts()) flows.show({ kind: 'pair', mode, stage: 'error', error: failure.message })
    return failure
  }
  try {
    const offer = await engine.startPairing({ mode, ttlSec: PAIR_TTL_SEC })
    // The flow ended while the offer was being made. `end` could not withdraw it, as it was not
    // yet in `flows.offer`.
    if (!lasts()) {
      flows.withdraw(offer)
      return { ok: false }
    }
    const deadline = Date.now() + PAIR_TTL_SEC * 1000
    flows.offer = offer
    flows.show({ kind: 'pair', mode, stage: 'waiting', qrText: offer.qrText, code: offer.code, deadline })
    // The deadline counts by this device's clock and `expiresAt` by the server's. If the server is
    // two minutes ahead, the difference is 120,000 ms, which is later taken off the request's
    // expiry.
    awaitRequest(flows, offer, offer.expiresAt - deadline).catch(fail)
    return { ok: true }
  } catch (error) {
    return fail(error)
  }
}

async function awaitRequest(flows: Flows, offer: PairingOffer, serverAheadMs: number): Promise<void> {
  const { session } = flows
  const lasts = flows.thisTurn()
  const request = await offer.wait({ intervalMs: session.deps.pollIntervalMs })
  if (!lasts()) return
  if (!request) return finish(flows, { stage: 'expired' })
  // A request with ten seconds left still gets thirty.
  const deadline = Math.max(Date.now() + LEAST_ANSWER_MS, request.expiresAt - serverAheadMs)
  moveOn(flows, { stage: 'request', request: { platform: request.platform, deadline, triesLeft: offer.triesLeft } })
  session.later(deadline - Date.now() + GRACE_MS, () => {
    // Wrong digits do not begin a new turn, so this timer holds for all tries. If an approval is
    // under way when it fires, nothing is done.
    if (!lasts() || flows.flow?.stage !== 'request') return
    flows.withdraw(offer)
    finish(flows, { stage: 'expired' })
  })
}

export async function approvePairing(flows: Flows, digits: string): Promise<Answer> {
  const { flow, offer, session } = flows
  if (flow?.kind !== 'pair' || flow.stage !== 'request' || !flow.request || !offer)
    return { ok: false, message: translate('승인할 요청이 없어요.') }
  const lasts = flows.thisTurn()
  // `moveOn` keeps the turn, so that the answer to `approve` still counts when it comes.
  moveOn(flows, { stage: 'approving' })
  try {
    await offer.approve(digits)
    if (lasts()) finish(flows, { stage: 'approved' })
    // Done even when the flow has ended meanwhile, because the list of devices has changed all the
    // same.
    session.patch({ devicesRev: session.view.devicesRev + 1 })
    return { ok: true }
  } catch (error) {
    const failure = failureOf(error, 'pair')
    if (!lasts()) return failure
    // Goes back to the request with its old deadline; only the tries left are read anew from the
    // offer.
    if (failure.code === 'digits-mismatch')
      moveOn(flows, { stage: 'request', request: { ...flow.request, triesLeft: offer.triesLeft, wrong: true } })
    else if (failure.code === 'pairing-expired') finish(flows, { stage: 'expired' })
    else
      finish(
        flows,
        failure.code === 'pairing-denied' ? { stage: 'denied' } : { stage: 'error', error: failure.message },
      )
    return failure
  }
}

export function denyPairing(flows: Flows): void {
  // Read before `finish`, which sets `flows.offer` to null.
  const { offer } = flows
  if (flows.flow?.kind !== 'pair') return
  finish(flows, { stage: 'denied' })
  if (offer) flows.withdraw(offer)
}

/** The server's notice: "denied" for an offer that is still open here means that the new device gave up. */
export function notePairing(flows: Flows, pairingId: string, status: string): void {
  const isOpen = flows.flow?.stage === 'waiting' || flows.flow?.stage === 'request'
  // The id is compared so that a late notice about an earlier offer does not end the present one.
  // While an approval is running, its own answer decides.
  if (isOpen && status === 'denied' && flows.offer?.pairingId === pairingId) finish(flows, { stage: 'withdrawn' })
}

/**
 * Fields that `change` does not name stay as they are; a flow of another kind is left untouched.
 */
function moveOn(flows: Flows, change: Partial<PairFlow>): void {
  if (flows.flow?.kind === 'pair') flows.show({ ...flows.flow, ...change })
}

/**
 * The new turn stops the wait and the timer from changing the flow afterwards. The offer is only
 * let go of here; a caller that wants it withdrawn does so itself.
 */
function finish(flows: Flows, change: Partial<PairFlow>): void {
  flows.nextTurn()
  flows.offer = null
  moveOn(flows, change)
}
