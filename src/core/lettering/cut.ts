// How a text ends that is longer than its room.

import { largestWhere } from '../base/numbers.ts'
import { charCount, cutCharacters } from '../base/text.ts'
import { graphemesOf } from './breaks.ts'

/** An amount, a time or a date with its signs and unit. "3시 30분" and "1만 2천원" are one number, too. */
const NUMBERS =
  /(?:[-+−]|[$€£¥₩]\s?)*\d(?:(?:[.,:/~–-]|(?:시간|[백천만억조시h])\s?)?\d)*(?:\s?[ap]m\b|[a-z%]+|[백천만억조]+)?/giu

/** The words and, at every odd place, the numbers between them. */
export const splitAtNumbers = (text: string): string[] => text.split(new RegExp(`(${NUMBERS.source})`, 'giu'))

/** "…" after what stands before a place. A number there goes as a whole: "$20…" is read as another one than "$205.00". */
function endAt(text: string, place: number): string {
  const cut = [...text.matchAll(NUMBERS)].find(({ 0: number, index }) => index + number.length > place)
  return `${text.slice(0, Math.min(place, cut?.index ?? place)).replace(/[\s\u0085]+$/, '')}…`
}

/** As much of a text as fits together with the "…" behind it, but no fewer letters than `least`. */
export function cutToFit(text: string, fits: (part: string) => boolean, least = 0): string {
  const letters = graphemesOf(text)
  const head = (count: number) => letters.slice(0, count).join('')
  const count = largestWhere(letters.length, (most) => fits(`${head(most).trimEnd()}…`))
  return endAt(text, head(Math.max(least, count)).length)
}

/** At most so many characters of a text. */
export const cutToLength = (text: string, most: number): string =>
  charCount(text) > most ? endAt(text, cutCharacters(text, most - 1).length) : text
