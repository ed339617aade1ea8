// The few primitives that all of sync's encryption is made of. The server relays only what was sealed here.
import sodium from 'libsodium-wrappers-sumo'
import { CryptoError } from './errors.ts'

const CIPHER_VERSION = 1
const NONCE_BYTES = 24
const TAG_BYTES = 16
export const KEY_BYTES = 32

/** What a sealed text is bound to. Devices of a group must agree on these for good: never change one. */
export const labels = {
  draft: 'quillmoor/draft/v1',
  deviceName: 'quillmoor/device-name/v1',
  pair: 'quillmoor/pair/v1',
  pairConfirm: 'quillmoor/pair-confirm/v1',
  recovery: 'quillmoor/recovery/v1',
} as const

/** Nothing else here may be called before this has ended. */
export const cryptoReady = (): Promise<void> => sodium.ready

/** The library draws from the same source, but with a call for each byte: a seventh of a first import went into nonces. */
export const randomBytes = (count: number): Uint8Array => crypto.getRandomValues(new Uint8Array(count))
export const newKey = (): Uint8Array => sodium.crypto_kdf_keygen()
export const digest = (bytes: Uint8Array): Uint8Array => sodium.crypto_hash_sha256(bytes)

const short = new Uint8Array(256)

/** The library copies what it is given, so one place serves all short texts: to take new memory for each costs more than the rest. */
export function hmac(key: Uint8Array, text: string): Uint8Array {
  const { read, written } = encoder.encodeInto(text, short)
  return sodium.crypto_auth_hmacsha256(read === text.length ? short.subarray(0, written) : bytesOf(text), key)
}

export function deriveSubkey(key: Uint8Array, number: number, context: string): Uint8Array {
  return sodium.crypto_kdf_derive_from_key(KEY_BYTES, number, context, key)
}

/** Makes each guess at a typed code cost 64 MiB and up to a second. */
export function stretchNow(code: string, label: string): Uint8Array {
  const salt = digest(bytesOf(label)).subarray(0, 16)
  return sodium.crypto_pwhash(KEY_BYTES, bytesOf(code), salt, 3, 64 * 2 ** 20, sodium.crypto_pwhash_ALG_ARGON2ID13)
}

/** A version byte, the nonce, and the ciphertext with its tag. It opens only with the same `boundTo`. */
export function seal(
  key: Uint8Array,
  plain: Uint8Array,
  boundTo: string,
  nonce = randomBytes(NONCE_BYTES),
): Uint8Array {
  const sealed = new Uint8Array(1 + NONCE_BYTES + plain.length + TAG_BYTES)
  sealed[0] = CIPHER_VERSION
  sealed.set(nonce, 1)
  sealed.set(
    sodium.crypto_aead_xchacha20poly1305_ietf_encrypt(plain, bytesOf(boundTo), null, nonce, key),
    1 + NONCE_BYTES,
  )
  return sealed
}

export function openSealed(key: Uint8Array, sealed: Uint8Array, boundTo: string): Uint8Array {
  if (sealed.length < 1 + NONCE_BYTES + TAG_BYTES) throw new CryptoError('the sealed text is too short')
  if (sealed[0] !== CIPHER_VERSION) throw new CryptoError(`unknown cipher version ${sealed[0]}`)
  const [nonce, cipher] = [sealed.subarray(1, 1 + NONCE_BYTES), sealed.subarray(1 + NONCE_BYTES)]
  try {
    return sodium.crypto_aead_xchacha20poly1305_ietf_decrypt(null, cipher, bytesOf(boundTo), nonce, key)
  } catch {
    throw new CryptoError('another key, or changed content')
  }
}

/** Takes as long wherever the texts differ. */
export function sameText(a: string, b: string): boolean {
  const [one, other] = [bytesOf(a), bytesOf(b)]
  return one.length === other.length && sodium.memcmp(one, other)
}

const encoder = new TextEncoder()
const decoder = new TextDecoder('utf-8', { fatal: true })

export const bytesOf = (text: string): Uint8Array => encoder.encode(text)

/** Fails on bytes that are no UTF-8. */
export const textOf = (bytes: Uint8Array): string => decoder.decode(bytes)
