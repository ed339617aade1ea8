// A device of the group lets a new one in. It shows a secret; the new device claims the offer with it and shows four digits; with
// those typed here, the server hands it the group key, wrapped under that secret.
import { isRecord } from '../../core/base/json.ts'
import { isText } from '../../core/records/reading.ts'
import { platformOfName, type SyncPlatform } from '../../core/sync/device-names.ts'
import { confirmDigits, newPairingSecret, type PairingKeys, pairingKeysOf, type PairingMode } from './code-keys.ts'
import type { EngineCore, Group } from './core.ts'
import { engineErrorOf, isRefusal, serverCall, SyncEngineError, SyncHttpError, unlessGone } from './errors.ts'
import { poll } from './polling.ts'
import { labels, sameText } from './sealing.ts'
import type { SyncEngineEvent } from './types.ts'

/**
 * Counts the first try too: a fourth `code_in_use` in a row is thrown to the caller.
 */
const CODES_TRIED = 4
const DIGIT_TRIES = 3

export interface PairingRequest {
  readonly deviceId: string
  readonly platform: SyncPlatform | null
  /** In the server's time. */
  readonly expiresAt: number
}

/**
 * Just one of `code` and `qrText` is set, depending on the mode. `wait` has to find a device
 * before `approve` can be called.
 */
export interface PairingOffer {
  readonly pairingId: string
  readonly code: string | null
  readonly qrText: string | null
  readonly expiresAt: number
  readonly triesLeft: number
  /** Null when no device came. */
  wait(options?: { intervalMs?: number }): Promise<PairingRequest | null>
  approve(digits: string): Promise<void>
  /** Withdraws the offer, and so denies a device that has claimed it. */
  cancel(): Promise<void>
}

export async function startPairing(core: EngineCore, mode: PairingMode, ttlSec: number): Promise<PairingOffer> {
  const group = core.needGroup()
  for (let tried = 1; ; tried++) {
    // Each round needs a new secret, as the hash that collided derives from it; the group key is
    // then wrapped anew under the new keys. The server is sent the hash and the wrapped key, not
    // the secret's text.
    const { text, input } = newPairingSecret(mode)
    const keys = await pairingKeysOf(input)
    const wrappedKey = group.keys.wrap(keys.wrapKey, labels.pair, group.gid)
    try {
      const body = { codeHash: keys.codeHash, wrappedKey, expiresIn: ttlSec, mode }
      const { pairingId, expiresAt } = await core.transport.createPairing(group, body)
      const shown = { code: mode === 'code' ? text : null, qrText: mode === 'qr' ? text : null }
      return offerOf(core, group, keys, { pairingId, expiresAt, ...shown })
    } catch (error) {
      // Only a code that is taken is worth another round. Any other failure, or the last try, ends
      // the loop, which has no condition of its own.
      if (!(error instanceof SyncHttpError && error.code === 'code_in_use') || tried === CODES_TRIED)
        throw engineErrorOf(error)
    }
  }
}

function offerOf(
  core: EngineCore,
  group: Group,
  keys: PairingKeys,
  opened: Pick<PairingOffer, 'pairingId' | 'expiresAt' | 'code' | 'qrText'>,
): PairingOffer {
  const { transport } = core
  const { pairingId } = opened
  // Shared by `wait`, which hands its signal to the polling, and `approve`, which refuses once it
  // is aborted.
  const cancelled = new AbortController()
  /** The digits never leave this function: they must be read from the other device. */
  let claim: { readonly deviceId: string; readonly digits: string } | null = null
  // Counts for the whole offer: calling `wait` again does not give the tries back.
  let triesLeft = DIGIT_TRIES

  // One question to the server. While the offer is pending it gives the deadline to go on with;
  // otherwise a result, which is null when the offer is gone or has any status but claimed or
  // approved.
  async function ask() {
    const answer = await transport.pairingStatus(group, pairingId).catch((error: unknown) => {
      if (isRefusal(error, 404, 'pairing_not_found')) return null
      throw error
    })
    if (answer?.status === 'pending') return { deadline: answer.expiresAt }
    return { result: answer?.status === 'claimed' || answer?.status === 'approved' ? answer : null }
  }

  // Lets a pairing event for this very offer wake the polling between its intervals. The function
  // returned takes the listener off again.
  function onWake(wake: () => void) {
    const listener = (event: SyncEngineEvent) => event.type === 'pairing' && event.pairingId === pairingId && wake()
    core.listeners.add(listener)
    return () => void core.listeners.delete(listener)
  }

  function cancel(): Promise<void> {
    // Aborted before the server is asked, so the offer is dead here even if that call fails.
    cancelled.abort()
    return unlessGone(transport.cancelPairing(group, pairingId), 404)
  }

  return {
    ...opened,
    cancel,
    // A getter, because a plain property would stay at the 3 it was created with.
    get triesLeft() {
      return triesLeft
    },
    async wait({ intervalMs = 2000 } = {}) {
      const answer = await poll({
        now: core.now,
        intervalMs,
        signal: cancelled.signal,
        deadline: opened.expiresAt,
        ask,
        onWake,
      })
      if (!isRecord(answer)) return null
      const { device, nonce, expiresAt } = answer
      if (!isRecord(device) || !isText(device.id) || !isText(nonce)) return null
      const deviceId = device.id
      // Worked out here from the secret's keys and the nonce, bound to this group, offer and
      // device; the server's answer is not asked for digits.
      claim = { deviceId, digits: confirmDigits(keys, { gid: group.gid, pairingId, deviceId, nonce }) }
      return {
        deviceId,
        platform: platformOfName(String(device.name)),
        expiresAt: Number(expiresAt) || opened.expiresAt,
      }
    },
    async approve(typed) {
      if (!claim) throw new Error('No device has claimed the offer yet')
      if (cancelled.signal.aborted) throw new SyncEngineError('pairing-denied')
      // Spaces and hyphens don't count: "12-34" is compared as "1234".
      if (sameText(typed.replace(/[\s-]/g, ''), claim.digits))
        return void (await serverCall(transport.approvePairing(group, pairingId, { deviceId: claim.deviceId }), {
          404: 'pairing-expired',
        }))
      // Two wrong entries leave 2 and then 1 try; the third reaches 0 and withdraws the offer.
      if (--triesLeft > 0) throw new SyncEngineError('digits-mismatch')
      // A failed call is only logged, so that the caller still gets `pairing-denied`; later calls
      // of `approve` meet the aborted signal.
      await cancel().catch((error: unknown) => core.log('warn', 'the server was not told of a denial', error))
      throw new SyncEngineError('pairing-denied')
    },
  }
}
