// What a person types to prove something: the recovery code, two of its groups, the word that deletes a group.
import { hangulToQwerty } from '../../base/hangul-keys.ts'
import { checkRecoveryCode, RECOVERY_SYMBOLS, withoutAliases } from '../codes.ts'
import { paneText } from './texts.ts'

const SEPARATORS = /[\s\-\u2010\u2011\u2013\u2014]/g

export const splitCodeGroups = (code: string): string[] =>
  code
    .replace(/[^a-z0-9]/gi, '')
    .toUpperCase()
    .match(/.{1,5}/g) ?? []

/** Two different groups in rising order; every pair is as likely as any other. */
export function pickCheckGroups(count: number, random: () => number): [number, number] {
  const first = Math.min(count - 1, Math.floor(random() * count))
  const second = Math.min(count - 2, Math.floor(random() * (count - 1)))
  return second < first ? [second, first] : [first, second + 1]
}

export const sameCodeGroup = (typed: string, expected: string): boolean =>
  withoutAliases(typed).replace(SEPARATORS, '') === expected.toUpperCase()

export const groupOrdinalLabel = (index: number): string => paneText('check.ordinal', { 0: index + 1 })

/** A code that is only too short is not `wrong`: it is still being typed. */
export function recoveryCodeHint(typed: string): { ok: boolean; wrong: boolean; text: string } {
  const check = checkRecoveryCode(typed)
  const n = typed.replace(SEPARATORS, '').length
  const id = check === 'short' && n === 0 ? 'empty' : check
  const text = paneText(`restore.${id}`, { n, length: RECOVERY_SYMBOLS })
  return { ok: check === 'ok', wrong: check !== 'ok' && check !== 'short', text }
}

export const WIPE_CONFIRM_WORD = paneText.in('ko', 'wipe.word')

export const isWipeConfirmWord = (typed: string): boolean =>
  [WIPE_CONFIRM_WORD, paneText('wipe.word').toLowerCase()].includes(typed.trim().toLowerCase())

/** Also the keys of the Korean word, typed on a Latin keyboard. */
export function isWipeWord(typed: string): boolean {
  const keys = hangulToQwerty(typed.trim()).toLowerCase()
  return keys === hangulToQwerty(WIPE_CONFIRM_WORD) || isWipeConfirmWord(keys)
}

export const countCodeChars = (text: string): number => text.replace(/[^a-z0-9]/gi, '').length

/** The place behind the nth letter or digit, which stays the same one however the hyphens move. */
export function caretIndexFor(value: string, n: number): number {
  return n <= 0 ? 0 : ([...value.matchAll(/[a-z0-9]/gi)][n - 1]?.index ?? value.length - 1) + 1
}
