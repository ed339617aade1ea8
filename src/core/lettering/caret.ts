// Finds the place in a text that a press on one of its lines means.

import type { HandFontId } from './hand-fonts.ts'
import { graphemesOf } from './breaks.ts'
import { TextFit } from './text-fit.ts'
import { trimLineBreaks, type LineSpan } from './wrap.ts'

/**
 * The position nearest to `x` on a line. Whoever presses right of its letters goes on behind its last word, and does not part a number
 * that goes on on the next line. `room` is the width of a task's last line that shows: its "…" stands for the rest of the text, which ends behind it.
 */
export function caretIndexInLines(
  text: string,
  lines: readonly LineSpan[],
  row: number,
  x: number,
  measure: (text: string) => number,
  room = Infinity,
): number {
  if (text === '') return 0
  if (row >= lines.length) return text.length
  const { location, length } = lines[Math.max(row, 0)]!
  const whole = text.slice(location, location + length)
  const goesOn = row < lines.length - 1
  // Before the blank at which it wraps.
  const words = trimLineBreaks(goesOn ? whole.replace(/ $/, '') : whole)
  const end = location + words.length
  const width = measure(words.trimEnd())
  const isCut = room < Infinity && (goesOn || width > room)
  const sign = measure('…')
  if (isCut && x > Math.min(width, room - sign) + sign / 2) return text.length
  if (x > width && goesOn) return end + /^\S*/.exec(text.slice(end))![0].length
  if (x <= 0) return location
  const best = { position: 0, distance: x }
  let position = 0
  for (const grapheme of graphemesOf(words)) {
    position += grapheme.length
    const distance = Math.abs(measure(words.slice(0, position)) - x)
    if (distance < best.distance) Object.assign(best, { position, distance })
  }
  return location + best.position
}

/** A text that shows on one line, cut where it is wider than its room. */
export const wholeLine = (text: string): readonly LineSpan[] => [{ location: 0, length: text.length }]

/** The same in such a text. */
export function caretIndexOnLine(text: string, size: number, room: number, x: number, font: HandFontId): number {
  const measure = (part: string) => TextFit.width(part, size, font)
  return caretIndexInLines(text, wholeLine(text), 0, x, measure, room)
}

/** Whether a caret stands on the last line, for `down`, or on the first one. */
export function isOnEdgeLine(lines: readonly LineSpan[], caret: number, down: boolean): boolean {
  const row = lines.findLastIndex(({ location }) => location <= caret)
  return down ? row === lines.length - 1 : row <= 0
}

let words: Intl.Segmenter | undefined

/** The word at an offset; an empty range where there is none. */
export function wordAround(text: string, offset: number): [start: number, end: number] {
  words ??= new Intl.Segmenter('ko', { granularity: 'word' })
  for (const { index, segment, isWordLike } of words.segment(text))
    if (isWordLike && index <= offset && offset <= index + segment.length) return [index, index + segment.length]
  return [offset, offset]
}
