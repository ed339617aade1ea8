// Bytes as text for addresses and JSON. Reading is strict: every sequence of bytes has exactly one text that is accepted.
import { translate } from '../texts/translate.ts'

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_'
const CODES = Uint8Array.from(ALPHABET, (letter) => letter.charCodeAt(0))
const VALUES = new Int8Array(128).fill(-1)
CODES.forEach((code, value) => (VALUES[code] = value))

/** A call takes only so many arguments. */
const RUN = 8192

export function toBase64Url(bytes: Uint8Array): string {
  const codes = new Uint8Array(Math.ceil((bytes.length * 4) / 3))
  let gathered = 0
  let bits = 0
  let at = 0
  for (let i = 0; i < bytes.length; i++) {
    gathered = (gathered << 8) | bytes[i]!
    for (bits += 8; bits >= 6; bits -= 6) codes[at++] = CODES[(gathered >> (bits - 6)) & 63]!
  }
  if (bits) codes[at] = CODES[(gathered << (6 - bits)) & 63]!
  let text = ''
  for (let i = 0; i < codes.length; i += RUN)
    text += Reflect.apply(String.fromCharCode, null, codes.subarray(i, i + RUN)) as string
  return text
}

/** A person reads its failures when the stored key is damaged. */
export function fromBase64Url(text: string): Uint8Array {
  if (text.length % 4 === 1) throw new Error(translate('base64url 길이가 틀림'))
  const bytes = new Uint8Array(Math.floor((text.length * 3) / 4))
  let gathered = 0
  let bits = 0
  let at = 0
  for (let i = 0; i < text.length; i++) {
    const value = VALUES[text.charCodeAt(i)] ?? -1
    if (value < 0) throw new Error(translate('base64url 이 아님'))
    gathered = (gathered << 6) | value
    bits += 6
    if (bits >= 8) bytes[at++] = gathered >> (bits -= 8)
  }
  if (gathered & ((1 << bits) - 1)) throw new Error(translate('base64url 정규형이 아님'))
  return bytes
}
