// Cuts a text into lines of a width. The page engine of a view is never asked: its breaks differ from window to window.

import { handFontOf, type HandFontId } from './hand-fonts.ts'
import { mayBreakBefore, mayBreakKeepWords, Segments } from './breaks.ts'
import { contextOf, segmentWidth, measuredContextOf, type LineRange, type MeasureContext } from './measure.ts'

export interface LineSpan {
  readonly location: number
  readonly length: number
}

/** A context that holds this many wrapped texts starts afresh. */
export const WRAP_CACHE_LIMIT = 4000

const minimumWidth = 10
const tolerance = 1e-7
const lineBreaks = /^[\n\v\f\r\u0085\u2028\u2029]+|[\n\v\f\r\u0085\u2028\u2029]+$/g

export const trimLineBreaks = (line: string) => line.replace(lineBreaks, '')

const roomFor = (width: number) => Math.max(width, minimumWidth) + tolerance

/** The size a text is drawn at in a handwriting, for the size that a layout names. */
export const drawnSize = (size: number, font: HandFontId) => size * handFontOf(font).scale

/** The lines of a text at its drawn size. */
export function wrapRanges(
  text: string,
  size: number,
  width: number,
  context: MeasureContext,
  keepWords = false,
): readonly LineRange[] {
  if (text === '') return [[0, 0]]
  const key = `${keepWords ? 'k|' : ''}${size}|${width}|${text}`
  const known = context.wrapCache.get(key)
  if (known) return known

  const segments = new Segments(text)
  const mayBreak = keepWords ? mayBreakKeepWords : mayBreakBefore
  const ranges: LineRange[] = []
  for (let first = 0; first < segments.count;) {
    const end = lineEnd(segments, first, size, width, context, mayBreak)
    ranges.push([segments.start(first), end === segments.count ? text.length : segments.start(end)])
    first = end
  }
  if (context.wrapCache.size >= WRAP_CACHE_LIMIT) context.wrapCache.clear()
  context.wrapCache.set(key, ranges)
  return ranges
}

/** The segment after the last one of the line that begins at `first`. */
function lineEnd(
  segments: Segments,
  first: number,
  size: number,
  width: number,
  context: MeasureContext,
  mayBreak: (segments: Segments, index: number) => boolean,
): number {
  const room = roomFor(width)
  let used = 0
  let next = first
  for (; next < segments.count; next++) {
    if (isLineBreak(segments, next)) return next + 1
    used += segmentWidth(context, segments, next, used / size) * size
    if (used > room) break
  }
  if (next === segments.count) return next
  if (segments.unit(next) === 0x20) return afterSpaces(segments, next)
  for (let end = next; end > first; end--) if (mayBreak(segments, end)) return end
  // A number that is longer than a line, such as 010-2345-6789.
  for (let end = next; end > first + 1; end--) if (segments.unit(end - 1) === 0x2d) return end
  return next > first ? next : afterSpaces(segments, first + 1)
}

/** Spaces hang at the end of their line, and a line break right behind them belongs to it too. */
function afterSpaces(segments: Segments, index: number): number {
  while (index < segments.count && segments.unit(index) === 0x20) index++
  return index < segments.count && isLineBreak(segments, index) ? index + 1 : index
}

function isLineBreak(segments: Segments, index: number): boolean {
  const code = segments.text.charCodeAt(segments.start(index))
  return (code >= 0x0a && code <= 0x0d) || code === 0x85 || code === 0x2028 || code === 0x2029
}

/** Width of a text on one line at its drawn size. */
export function widthIn(context: MeasureContext, text: string, size: number): number {
  const segments = new Segments(text)
  let width = 0
  for (let index = 0; index < segments.count; index++) {
    if (!isLineBreak(segments, index)) width += segmentWidth(context, segments, index, width / size) * size
  }
  return width
}

/** The lines as they are written on paper: a closing duration such as "· 30분" never stands alone. */
function paperRanges(text: string, size: number, width: number, font: HandFontId): readonly LineRange[] {
  const context = contextOf(font)
  const drawn = drawnSize(size, font)
  const ranges = wrapRanges(text, drawn, width, context)
  const start = ranges.length > 1 ? startWithMinutes(text, ranges) : null
  if (start === null) return ranges
  if (widthIn(context, trimLineBreaks(text.slice(start)), drawn) > roomFor(width)) return ranges
  return [...ranges.slice(0, -2), [ranges.at(-2)![0], start], [start, text.length]]
}

/** Where the last line begins when the word before a lonely duration joins it. */
function startWithMinutes(text: string, ranges: readonly LineRange[]): number | null {
  const [previousStart, lastStart] = [ranges.at(-2)![0], ranges.at(-1)![0]]
  const tag = /^ *(·?) *\d+분 *$/.exec(text.slice(lastStart))
  if (!tag) return null
  const previous = text.slice(previousStart, lastStart)
  if (trimLineBreaks(previous) !== previous || !(tag[1] || / *· *$/.test(previous))) return null
  const kept = /^.*[ ·](?=[^ ·]*[\p{L}\p{N}])/su.exec(previous)
  return kept ? previousStart + kept[0].length : null
}

const spansOf = (ranges: readonly LineRange[]): LineSpan[] =>
  ranges.map(([start, end]) => ({ location: start, length: end - start }))

const linesOf = (text: string, ranges: readonly LineRange[]): string[] =>
  ranges.map(([start, end]) => trimLineBreaks(text.slice(start, end)))

export function wrapText(text: string, size: number, width: number, font: HandFontId): string[] {
  return linesOf(text, paperRanges(text, size, width, font))
}

export function lineRanges(text: string, size: number, width: number, font: HandFontId): LineSpan[] {
  return spansOf(paperRanges(text, size, width, font))
}

const wordRanges = (text: string, size: number, width: number, font: HandFontId) =>
  wrapRanges(text, drawnSize(size, font), width, measuredContextOf(font), true)

/** The lines of a text whose words stay whole. */
export function wrapKeepWords(text: string, size: number, width: number, font: HandFontId): string[] {
  return linesOf(text, wordRanges(text, size, width, font))
}

export function lineRangesKeepWords(text: string, size: number, width: number, font: HandFontId): LineSpan[] {
  return spansOf(wordRanges(text, size, width, font))
}

/** Width of a text as the keep-words lines measure it. */
export function measuredWidth(text: string, size: number, font: HandFontId): number {
  return widthIn(measuredContextOf(font), text, drawnSize(size, font))
}
