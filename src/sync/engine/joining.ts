// A new device asks to be let into a group, with the code or link text that a device of the group shows.
import { isText } from '../../core/records/reading.ts'
import type { SyncDevice } from '../../core/sync/view.ts'
import { wakeWorkers } from './beside.ts'
import { confirmDigits, newPairingNonce, pairingKeysOf, parsePairingInput } from './code-keys.ts'
import type { EngineCore } from './core.ts'
import { isRefusal, serverCall, SyncEngineError } from './errors.ts'
import { GroupKeys } from './group-keys.ts'
import { enterGroup, type EnterWishes, listDevices, plainName, refuseInGroup } from './group.ts'
import { poll } from './polling.ts'
import { type ReadAhead, readAhead, readRest } from './pull.ts'
import { labels } from './sealing.ts'

/**
 * Claims a pairing with the typed code or link, polls until a device of the group answers, unwraps
 * the group's key and enters the group. The methods of the returned handle share the approval, the
 * keys, the pages read ahead and `isUsed`. `accept` waits for the approval itself, since only that
 * fills in the keys. Whichever of `accept` and `reject` takes the handle first uses it up, and
 * failures after the claim withdraw the request where the device could otherwise stay behind in
 * the group.
 */
const ACCEPT_WITHIN_MS = 25 * 60_000

/**
 * `groupDevices` leaves out this device, and is also empty when the list could not be fetched.
 * `acceptBy` is in milliseconds by the clock of `core.now`.
 */
export type Approval =
  | { readonly status: 'approved'; readonly groupDevices: readonly SyncDevice[]; readonly acceptBy: number }
  | { readonly status: 'denied' | 'expired' | 'cancelled' }

export interface JoinHandle {
  readonly deviceId: string
  /** To be typed on the device that lets this one in. */
  readonly confirmDigits: string
  readonly expiresAt: number
  /** All callers share one answer. */
  waitForApproval(options?: { intervalMs?: number }): Promise<Approval>
  /** Enters the group; what is on this device only fills in what the group lacks. */
  accept(wishes?: EnterWishes): Promise<void>
  reject(): Promise<void>
}

export async function joinGroup(core: EngineCore, text: string, name: string): Promise<JoinHandle> {
  const { transport } = core
  refuseInGroup(core)
  const input = parsePairingInput(text)
  if (!input) throw new SyncEngineError('invalid-code')
  const keys = await pairingKeysOf(input)
  const nonce = newPairingNonce()
  const claim = await serverCall(
    transport.claimPairing({ codeHash: keys.codeHash, deviceName: plainName(core), mode: input.kind, nonce }),
    { 404: 'invalid-code' },
  )
  wakeWorkers({ beforeJoin: true })
  const { gid, pairingId, deviceId, expiresAt } = claim
  // Kept apart from `readingAhead`, because `accept` has to stop the early reading without making
  // the request look rejected.
  const rejected = new AbortController()
  let approval: Promise<Approval> | null = null
  let groupKeys: GroupKeys | null = null
  const readingAhead = new AbortController()
  const ahead: ReadAhead = { pages: new Map() }
  let isUsed = false

  /** Once approved, this is a device of the group, and may have to remove itself. */
  const withdraw = () =>
    transport
      .withdrawJoin(claim, pairingId)
      .catch(() => transport.removeDevice(claim, 'me'))
      .catch((error: unknown) => core.log('warn', 'a request to join was not withdrawn', error))

  async function ask() {
    try {
      const { status, wrappedKey, expiresAt: deadline } = await transport.pollJoin(claim, pairingId)
      // A `deadline` keeps the polling going, with the expiry that the server now gives; a
      // `result` ends it.
      if (status === 'waiting') return { deadline }
      if (status === 'approved' && isText(wrappedKey)) return { result: { wrappedKey } }
      // Any other status ends as expired, even an approval whose wrapped key is not text, as there
      // would be nothing to unwrap.
      return { result: status === 'denied' ? ('denied' as const) : ('expired' as const) }
    } catch (error) {
      // After a 404 the request is still withdrawn, while a 401 ends it without that. Other errors
      // are left to `poll`.
      if (isRefusal(error, 404)) await withdraw()
      else if (!isRefusal(error, 401)) throw error
      return { result: 'expired' as const }
    }
  }

  async function awaitApproval(intervalMs: number): Promise<Approval> {
    const answer = await poll<{ wrappedKey: string } | 'denied' | 'expired'>({
      now: core.now,
      intervalMs,
      signal: rejected.signal,
      deadline: expiresAt,
      ask,
    })
    if (typeof answer === 'string') return { status: answer }
    try {
      groupKeys = GroupKeys.unwrap(answer.wrappedKey, keys.wrapKey, labels.pair, gid)
    } catch (error) {
      // The group has already approved this device, so it takes itself out before the error is
      // reported.
      await withdraw()
      throw new SyncEngineError('wrong-key', error)
    }
    const member = { ...claim, keys: groupKeys }
    // What cannot be read now is asked for again.
    readAhead(core, member, ahead, readingAhead.signal).catch(() => {})
    const list = await listDevices(core, member).catch((error: unknown) =>
      core.log('warn', 'the devices of the group were not listed', error),
    )
    const groupDevices = list ? list.devices.filter(({ current }) => !current) : []
    return { status: 'approved', groupDevices, acceptBy: core.now() + ACCEPT_WITHIN_MS }
  }

  // The first caller's interval sets the pace; later ones get the same promise, also when it has
  // failed.
  const waitForApproval = ({ intervalMs = 1500 } = {}) => (approval ??= awaitApproval(intervalMs))

  return {
    deviceId,
    expiresAt,
    confirmDigits: confirmDigits(keys, { gid, pairingId, deviceId, nonce }),
    waitForApproval,
    async accept({ withoutBackup } = {}) {
      const answer = await waitForApproval()
      if (answer.status === 'denied') throw new SyncEngineError('pairing-denied')
      // The approval may have come before `reject` was called. Without the check of the signal,
      // `accept` would then meet `isUsed` and return as if it had worked.
      if (answer.status !== 'approved' || !groupKeys || rejected.signal.aborted)
        throw new SyncEngineError('pairing-expired')
      if (isUsed) return
      isUsed = true
      // Stops the background reading before `readRest` goes on with the same `ahead`.
      readingAhead.abort()
      try {
        // Approved at 0, it can be accepted up to and including 1500000. This stands inside the
        // `try`, so that coming too late also withdraws the device.
        if (core.now() > answer.acceptBy) throw new SyncEngineError('pairing-expired')
        // Asked again, as this device may have entered a group while it waited.
        refuseInGroup(core)
        readRest(core, { ...claim, keys: groupKeys }, ahead)
        await enterGroup(core, claim, groupKeys, { importMode: 'zero', name, withoutBackup, readAhead: ahead })
      } catch (error) {
        // `isUsed` stays set, so another attempt needs a new `joinGroup`.
        await withdraw()
        throw error
      }
    },
    async reject() {
      if (isUsed) return
      // Set before anything is awaited, so that an `accept` that is still waiting cannot enter the
      // group afterwards.
      isUsed = true
      rejected.abort()
      readingAhead.abort()
      await withdraw()
    },
  }
}
