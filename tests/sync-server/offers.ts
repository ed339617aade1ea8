// Offers by which a new device gets into a group. Each is claimed once, and its wrapped key goes only to the device that was approved.
import { type Device, type Group, type Json, newId, type Offer, Refusal, textIn } from './group.ts'

/**
 * An offer counts here while it is pending or claimed and not yet expired, so an offer that has
 * run out frees its place by itself.
 */
const MOST_OPEN = 3
const LONGEST_SEC = 600

/**
 * Expiry is not a status: an offer that ran out keeps its last status, so the clock must be asked
 * as well. At exactly expiresAt it is no longer open.
 */
export const isOpen = (offer: Offer, now: number): boolean =>
  (offer.status === 'pending' || offer.status === 'claimed') && offer.expiresAt > now

export function createOffer(group: Group, body: Json, now: number): Json {
  if ([...group.offers.values()].filter((offer) => isOpen(offer, now)).length >= MOST_OPEN)
    throw new Refusal(409, 'pairing_limit')
  group.needRoom()
  const [codeHash, wrappedKey, mode] = [textIn(body, 'codeHash'), textIn(body, 'wrappedKey'), textIn(body, 'mode')]
  // LONGEST_SEC is both the default and the ceiling. With 60 the offer ends at now + 60,000 ms,
  // 3600 is cut to 600, and a missing, zero or non-numeric value gives 600.
  const expiresAt = now + Math.min(Number(body.expiresIn) || LONGEST_SEC, LONGEST_SEC) * 1000
  const offer: Offer = { id: newId(), codeHash, wrappedKey, mode, expiresAt, status: 'pending' }
  group.offers.set(offer.id, offer)
  return { pairingId: offer.id, expiresAt }
}

/**
 * Relies on the caller for the offer being pending and open, which `#claim` in service.ts checks.
 * The device gets its token at once but is only 'waiting', so that token serves for nothing but
 * the join requests until approval.
 */
export function claimOffer(group: Group, offer: Offer, body: Json, now: number): Json {
  group.needRoom()
  const nonce = textIn(body, 'nonce')
  const device = group.addDevice(textIn(body, 'deviceName'), 'waiting', now)
  offer.claim = { device, nonce }
  moveOn(group, offer, 'claimed')
  return { gid: group.id, token: device.token, pairingId: offer.id, deviceId: device.id, expiresAt: offer.expiresAt }
}

export function offerStatus(group: Group, id: string, now: number): Json {
  // An approved offer can still be read after its time, while a denied or expired one is answered
  // as not found.
  const { status, expiresAt, claim } = offerOf(group, id, (offer) => offer.status === 'approved' || isOpen(offer, now))
  return {
    status,
    expiresAt,
    ...(claim && { device: { id: claim.device.id, name: claim.device.name }, nonce: claim.nonce }),
  }
}

export function approveOffer(group: Group, id: string, { deviceId }: Json, now: number): void {
  const offer = offerOf(
    group,
    id,
    (offer) => isOpen(offer, now) && offer.claim !== undefined && offer.claim.device.id === deviceId,
  )
  // Asked before anything is changed, so that a refusal here leaves the offer claimed and the
  // device waiting.
  group.needRoom()
  offer.claim!.device.standing = 'member'
  moveOn(group, offer, 'approved')
  group.tell({ devices: true })
}

export function cancelOffer(group: Group, id: string, now: number): void {
  moveOn(
    group,
    offerOf(group, id, (offer) => isOpen(offer, now)),
    'denied',
  )
}

export function pollJoin(group: Group, id: string, device: Device, now: number): Json {
  const offer = offerOf(group, id, ({ claim }) => claim?.device === device)
  // Looked at before the clock, so a device that polls late still gets its key once it was
  // approved.
  if (offer.status === 'approved') return { status: 'approved', wrappedKey: offer.wrappedKey }
  if (offer.status === 'denied') return { status: 'denied' }
  return isOpen(offer, now) ? { status: 'waiting', expiresAt: offer.expiresAt } : { status: 'expired' }
}

export function withdrawJoin(group: Group, id: string, device: Device): void {
  moveOn(
    group,
    offerOf(group, id, ({ claim }) => claim?.device === device),
    'denied',
  )
  group.remove(device)
}

/**
 * An unknown id and an offer that does not fit get the same refusal, so the answer does not tell
 * which it was.
 */
function offerOf(group: Group, id: string, fits: (offer: Offer) => boolean): Offer {
  const offer = group.offers.get(id)
  if (!offer || !fits(offer)) throw new Refusal(404, 'pairing_not_found')
  return offer
}

function moveOn(group: Group, offer: Offer, status: Offer['status']): void {
  offer.status = status
  group.tell({ pairing: offer.id, status })
}
