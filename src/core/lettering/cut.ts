// How a text ends that is longer than its room.

import { largestWhere } from '../base/numbers.ts'
import { charCount, cutCharacters } from '../base/text.ts'
import { graphemesOf } from './breaks.ts'

/** An amount, a time or a date with its signs and unit. "3시 30분" and "1만 2천원" are one number, too. */
const NUMBERS =
  /(?:[-+−]|[$€£¥₩][^\S\n]?)*\d(?:(?:[.,:/~–-]|(?:시간|[백천만억조시h])[^\S\n]?)?\d)*(?:[^\S\n]?[ap]m\b|[a-z%]+|[백천만억조]+)?/giu

/** What tells that a number before it is whole. Of a "1️⃣" or an emoji all goes along. */
const BEHIND = /(?:[.,:/~–-]*[^\S\n]|(?:\p{RI}{2}|[^\d\n])(?:[\p{M}\p{EMod}]|\u200d.)*)?/u

/** The words and, at every odd place, the numbers between them, each with what tells that it is whole. */
export const splitAtNumbers = (text: string): string[] =>
  text.split(new RegExp(`(${NUMBERS.source}${BEHIND.source})`, 'giu'))

/**
 * "…" after what stands before a place. A number there goes as a whole: "$20…" is read as another one than "$205.00". One that is whole stands
 * apart from the "…", or "11…" would be read as the beginning of a longer one.
 */
function endAt(text: string, place: number, fits: (part: string) => boolean): string {
  const head = text.slice(0, place).replace(/[\s\u0085]+$/, '')
  const last = [...text.matchAll(NUMBERS)].findLast(({ index }) => index < head.length)
  if (!last) return `${head}…`
  const end = last.index + last[0].length
  if (end <= head.length) {
    if (/[\p{L}\s]/u.test(head.slice(end))) return `${head}…`
    if (fits(`${head} …`)) return `${head} …`
  }
  return endAt(text, last.index, fits)
}

/** A line behind which the text goes on, out of sight. */
export const endLine = (line: string, next = ''): string =>
  endAt(line + (/[-–/~]$/.test(line) ? '' : ' ') + next, line.length, () => true)

/** A part of a text between "…", with the whole of any number that it would begin or end in. */
export function partBetween(text: string, from: number, to: number) {
  const around = (place: number) =>
    Array.from(text.matchAll(NUMBERS), ({ 0: number, index }) => ({ start: index, end: index + number.length })).find(
      ({ start, end }) => start <= place && place <= end,
    ) ?? null
  const [first, last] = [from > 0 ? around(from) : null, to < text.length ? around(to) : null]
  const part = { from: first && from < first.end ? first.start : from, to: last && to > last.start ? last.end : to }
  return {
    ...part,
    before: part.from === 0 ? '' : part.from === first?.start ? '… ' : '…',
    after: part.to === text.length ? '' : part.to === last?.end ? ' …' : '…',
  }
}

/** As much of a text as fits together with the "…" behind it, but no fewer letters than `least`. */
export function cutToFit(text: string, fits: (part: string) => boolean, least = 0): string {
  const letters = graphemesOf(text)
  const head = (count: number) => letters.slice(0, count).join('')
  const count = largestWhere(letters.length, (most) => fits(`${head(most).trimEnd()}…`))
  return endAt(text, head(Math.max(least, count)).length, fits)
}

/** At most so many characters of a text. */
export const cutToLength = (text: string, most: number): string =>
  charCount(text) > most ? endAt(text, cutCharacters(text, most - 1).length, (part) => charCount(part) <= most) : text
