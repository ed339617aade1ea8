// Finding the words of a query in a text, and the piece of it that shows them.
import { characterStarts } from '../base/characters.ts'
import { partBetween } from '../lettering/cut.ts'

export type TextRange = readonly [start: number, end: number]

export interface SnippetPart {
  readonly text: string
  readonly hit: boolean
}

/** In characters. At the end of a text `atEnd` are shown: in a narrow window more would push the word out of sight. */
const SNIPPET_WINDOW = { before: 10, length: 48, atEnd: 24 } as const

/** Signs that copied text has in place of letters: joined ones ("ﬁ"), those of formulas and those as wide as Hangul. */
const DRESSED_LETTERS = /[\ufb00-\ufb06\uff01-\uff5e\u{1d400}-\u{1d7ff}]/gu

/**
 * Copied text in the letters of a keyboard, without the soft hyphens and the blanks without a width inside its words.
 * What joins two emoji to one stays.
 */
export const asTyped = (text: string): string =>
  text
    .replace(/\u00ad[\r\n]+|[\u00ad\u200b\u200c\u200e\u200f\u2060\ufeff]/g, '')
    .replace(DRESSED_LETTERS, (letter) => letter.normalize('NFKC'))

export const normaliseText = (text: string): string => asTyped(text.normalize()).replace(/[\r\n\t]/g, ' ')

/** Most writing is its own normal and folded form, and one look tells so. */
export const isFolded = (text: string): boolean => !/[^ -@[-~가-힣]/.test(text)

const MARKED_LETTERS = /[\u00c0-\u024f\u1e00-\u1eff]/g

/** Letters that are no plain one with a mark. */
const OWN_LETTERS: Readonly<Record<string, string>> = {
  ł: 'l',
  ø: 'o',
  đ: 'd',
  ð: 'd',
  ı: 'i',
  ħ: 'h',
  ŧ: 't',
  ŋ: 'n',
  ß: 'ss',
  æ: 'ae',
  œ: 'oe',
  þ: 'th',
}

function plainLetter(letter: string): string {
  const base = letter.normalize('NFD')[0]!.toLowerCase()
  return OWN_LETTERS[base] ?? base
}

/**
 * Lower case and the signs of a keyboard. Who looks for "Dvořák" has no ř on the keyboard, and who wrote of him perhaps none either. `findWords`
 * knows of the letters that become two.
 */
export function foldText(written: string): string {
  const text = written
    .replace(MARKED_LETTERS, plainLetter)
    .replace(/[\u2018\u2019\u02bc]/g, "'")
    .replace(/[\u201c-\u201e]/g, '"')
    .replace(/[\u2010-\u2015\u2212]/g, '-')
  // Only this one is lowered otherwise in a word than alone.
  return text.includes('Σ') ? Array.from(text, (character) => character.toLowerCase()).join('') : text.toLowerCase()
}

export const searchWords = (query: string): string[] => foldText(normaliseText(query)).split(/\s+/).filter(Boolean)

/** Where each word stands first, from the left, in a text whose folded form holds them all. */
export function findWords(text: string, fold: string, words: readonly string[]): TextRange[] {
  const places = fold.length === text.length ? null : placesOf(text)
  const placeOf = (at: number) => places?.[at] ?? at
  return words
    .map((word): TextRange => {
      const at = fold.indexOf(word)
      return [placeOf(at), placeOf(at + word.length - 1) + 1]
    })
    .sort((one, other) => one[0] - other[0] || one[1] - other[1])
}

/** For each letter of the folded text the place of its own in the text. */
const placesOf = (text: string): number[] =>
  text.split('').flatMap((letter, at) => Array<number>(foldText(letter).length).fill(at))

export function searchSnippet(text: string, ranges: readonly TextRange[]): SnippetPart[] {
  const starts = characterStarts(text)
  const count = starts?.length ?? text.length
  const characterAt = (offset: number) => starts?.findLastIndex((start) => start <= offset) ?? offset
  const offsetOf = (character: number) => (starts ? (starts[character] ?? text.length) : character)

  const { before, length, atEnd } = SNIPPET_WINDOW
  const start = Math.max(0, Math.min(characterAt(ranges[0]?.[0] ?? 0) - before, count - atEnd))
  const part = partBetween(text, offsetOf(start), offsetOf(Math.min(count, start + length)))
  const [first, last] = [characterAt(part.from), part.to === text.length ? count : characterAt(part.to)]
  const parts: { text: string; hit: boolean }[] = []
  const add = (piece: string, hit: boolean) => {
    const previous = parts.at(-1)
    if (previous?.hit === hit) previous.text += piece
    else if (piece) parts.push({ text: piece, hit })
  }
  let reached = first
  const addUpTo = (character: number, hit: boolean) => {
    const end = Math.min(character, last)
    if (end <= reached) return
    add(text.slice(offsetOf(reached), offsetOf(end)), hit)
    reached = end
  }

  add(part.before, false)
  for (const [start, end] of ranges) {
    addUpTo(characterAt(start), false)
    addUpTo(characterAt(end - 1) + 1, true)
  }
  addUpTo(last, false)
  add(part.after, false)
  return parts
}
