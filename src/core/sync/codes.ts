// The codes that a person reads from one screen and types on another. Keys are derived from the canonical text, so every way of
// typing a code that is accepted must give the same one.

/** Without I, L, O and U, which are easily misread. */
const ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ'
const SEPARATORS = /[- \u2010\u2011\u2013\u2014\t\n]/g
export const PAIRING_SYMBOLS = 8
const RECOVERY_RANDOM_SYMBOLS = 23
export const RECOVERY_SYMBOLS = 25

/** Followed by the secret of a pairing, this is what a QR code carries. */
export const QR_PREFIX = 'QUILLMOOR-PAIR:1:'

export type RandomBytes = (count: number) => Uint8Array
export type RecoveryCodeCheck = 'invalid-char' | 'short' | 'long' | 'checksum' | 'ok'

export const newPairingCode = (random: RandomBytes): string => groupCode(randomSymbols(PAIRING_SYMBOLS, random), 4)

export function canonicalPairingCode(text: string): string | null {
  const symbols = readCodeSymbols(text)
  return symbols?.length === PAIRING_SYMBOLS ? symbols : null
}

export const formatPairingCode = (text: string): string => groupCode(canonicalPairingCode(text) ?? text, 4)

export function newRecoveryCode(random: RandomBytes): string {
  const symbols = randomSymbols(RECOVERY_RANDOM_SYMBOLS, random)
  return groupCode(symbols + recoveryCheck(symbols), 5)
}

export function checkRecoveryCode(text: string): RecoveryCodeCheck {
  const symbols = readCodeSymbols(text)
  if (symbols === null) return 'invalid-char'
  if (symbols.length !== RECOVERY_SYMBOLS) return symbols.length < RECOVERY_SYMBOLS ? 'short' : 'long'
  return symbols.endsWith(recoveryCheck(symbols.slice(0, RECOVERY_RANDOM_SYMBOLS))) ? 'ok' : 'checksum'
}

export const canonicalRecoveryCode = (text: string): string | null =>
  checkRecoveryCode(text) === 'ok' ? readCodeSymbols(text) : null

/** What the field for a pairing code shows while it is being typed. */
export function formatJoinCode(text: string): string {
  return groupCode(
    withoutAliases(text)
      .replace(/[^0-9A-TV-Z]/g, '')
      .slice(0, PAIRING_SYMBOLS),
    4,
  )
}

export const isJoinCodeComplete = (text: string): boolean => canonicalPairingCode(text) !== null

/** The first link text in a message that was pasted whole. */
export function findPairingLink(text: string): string | null {
  return new RegExp(`${QR_PREFIX}[\\w-]{43}(?![\\w-])`).exec(text)?.[0] ?? null
}

export const CONFIRM_DIGITS = 4
export const cleanConfirmDigits = (text: string): string => text.replace(/\D/g, '').slice(0, CONFIRM_DIGITS)

export const withoutAliases = (text: string): string => text.toUpperCase().replaceAll('O', '0').replace(/[IL]/g, '1')

function readCodeSymbols(text: string): string | null {
  const symbols = withoutAliases(text).replace(SEPARATORS, '')
  return /^[0-9A-TV-Z]*$/.test(symbols) ? symbols : null
}

/** 256 is a multiple of 32, so every symbol is as likely as any other. */
const randomSymbols = (count: number, random: RandomBytes): string =>
  Array.from(random(count), (byte) => ALPHABET[byte & 31]).join('')

/** 1021 is prime and above any weight times any difference: one wrong symbol or two swapped neighbours always show. */
function recoveryCheck(symbols: string): string {
  let sum = 0
  for (let at = 0; at < symbols.length; at++) sum = (sum + (at + 1) * ALPHABET.indexOf(symbols[at]!)) % 1021
  return ALPHABET[sum >> 5]! + ALPHABET[sum & 31]!
}

const groupCode = (text: string, size: number): string => text.match(new RegExp(`.{1,${size}}`, 'gs'))?.join('-') ?? ''
