// Finds the place in a text that a press on one of its lines means.

import type { HandFontId } from './hand-fonts.ts'
import { graphemesOf } from './breaks.ts'
import { TextFit } from './text-fit.ts'
import { trimLineBreaks, type LineSpan } from './wrap.ts'

/** The position nearest to `x` on a line of the wrapped text. */
export function caretIndexAt(
  text: string,
  size: number,
  width: number,
  row: number,
  x: number,
  font: HandFontId,
): number {
  const measure = (part: string) => TextFit.width(part, size, font)
  return caretIndexInLines(text, TextFit.lineRanges(text, size, width, font), row, x, measure)
}

/** The same on given lines. */
export function caretIndexInLines(
  text: string,
  ranges: readonly LineSpan[],
  row: number,
  x: number,
  measure: (text: string) => number,
): number {
  if (text === '') return 0
  if (row >= ranges.length) return text.length
  const { location, length } = ranges[Math.max(row, 0)]!
  const line = text.slice(location, location + length)
  if (x <= 0) return location
  const best = { position: 0, distance: x }
  let position = 0
  for (const grapheme of graphemesOf(trimLineBreaks(line))) {
    position += grapheme.length
    const distance = Math.abs(measure(line.slice(0, position)) - x)
    if (distance < best.distance) Object.assign(best, { position, distance })
  }
  return location + best.position
}

/** Whether a caret stands on the last row of a text, for `down`, or on its first one. */
export function isOnEdgeRow(
  text: string,
  caret: number,
  down: boolean,
  size: number,
  width: number,
  font: HandFontId,
): boolean {
  const starts = TextFit.lineRanges(text, size, width, font).map(({ location }) => location)
  if (text.endsWith('\n')) starts.push(text.length)
  const row = starts.findLastIndex((start) => start <= caret)
  return down ? row === starts.length - 1 : row <= 0
}

const digitsOf = (text: string) => text.replace(/\D/g, '')

/**
 * The place in a figure as it was written, for one in the figure as it is shown: "+150000" stands there as "+150,000원". Behind the
 * last digit it is the end, as for "15만", whose digits are others.
 */
export function caretInFigure(written: string, shown: string, at: number): number {
  const [all, before] = [digitsOf(shown), digitsOf(shown.slice(0, at)).length]
  if (shown === written) return at
  if (all !== digitsOf(written) || before === all.length) return written.length
  return [...written.matchAll(/\d/g)][before]!.index
}
