// Ids that every device derives alike: of a plan's planner and its tasks, and of this install towards a partner.
import { base64Of, bytesOfBase64 } from '../base/base64.ts'
import { sha256, utf8Bytes } from '../base/digest.ts'
import { uuidV5 } from '../base/ids.ts'
import { addresses } from '../program/addresses.ts'

const URL_NAMESPACE = '6BA7B811-9DAD-11D1-80B4-00C04FD430C8'

export const partnerBookId = (code: string): string =>
  uuidV5(URL_NAMESPACE, `https://${addresses.sites[0]}/ns/partner-book/${code}`)

/** The records of tasks that an event made have this before the event's key. */
export const EVENT_ITEM = 'e:'

export function taskIdOfItem(book: string, key: string): string {
  return uuidV5(book, key.startsWith(EVENT_ITEM) ? `event/${key.slice(EVENT_ITEM.length)}` : `item/${key}`)
}

export const examDDayId = (book: string): string => uuidV5(book, 'dday')

const forAddresses = (bytes: Uint8Array) =>
  base64Of(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')

/** Of 32 random bytes. It never goes to a partner. */
export const partnerRootOf = forAddresses
export const isPartnerRoot = (value: unknown): value is string => typeof value === 'string' && /^[\w-]{43}$/.test(value)

/** Partners know installs by it: neither the label nor the key may ever change. */
export function partnerIdFor(root: string, partnerId: string): string {
  const key = bytesOfBase64(root.replaceAll('-', '+').replaceAll('_', '/'))!
  return forAddresses(hmacSha256(key, utf8Bytes(`Quillmoor/partner-id/v1/${partnerId}`))).slice(0, 22)
}

/** For keys of at most one block. */
function hmacSha256(key: Uint8Array, message: Uint8Array): Uint8Array {
  const keyed = (pad: number, rest: Uint8Array) =>
    sha256(Uint8Array.from([...Array.from({ length: 64 }, (_, at) => (key[at] ?? 0) ^ pad), ...rest]))
  return keyed(0x5c, keyed(0x36, message))
}
