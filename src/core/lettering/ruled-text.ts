// Text on ruled rows: how its paragraphs are aligned, how many rows it takes, and where a press on the rows puts the caret.
import { clamp } from '../base/numbers.ts'
import { charCount, cutCharacters } from '../base/text.ts'
import { INSERT_TITLE_REGION, type WritingRegion } from '../page/regions.ts'
import { caretIndexInLines, isOnEdgeLine } from './caret.ts'
import type { HandFont, HandFontId } from './hand-fonts.ts'
import { TextFit } from './text-fit.ts'
import { type LineSpan, trimLineBreaks } from './wrap.ts'

/** Left, in the middle or right. */
export type LineAlign = 'l' | 'c' | 'r'

const isAlign = (letter: unknown): letter is LineAlign => letter === 'l' || letter === 'c' || letter === 'r'

/** One for each paragraph. The last stored letter serves all that follow. */
export function alignsOf(stored: string | null | undefined, count: number): LineAlign[] {
  return Array.from({ length: count }, (_, line) => {
    const letter = stored?.[Math.min(line, stored.length - 1)]
    return isAlign(letter) ? letter : 'l'
  })
}

export const alignOf = (stored: string | null | undefined): LineAlign => alignsOf(stored, 1)[0]!

export const nextAlign = (align: LineAlign): LineAlign => (align === 'l' ? 'c' : align === 'c' ? 'r' : 'l')

/** The word that styles use. */
export const alignWord = (align: LineAlign) => ({ l: 'left', c: 'center', r: 'right' } as const)[align]

export function alignedX(x: number, box: number, text: number, align: LineAlign): number {
  const free = box - text
  return x + (align === 'c' ? free / 2 : align === 'r' ? free : 0)
}

type Rows = Pick<WritingRegion, 'top' | 'pitch' | 'count'>

/** How a text is broken into lines. */
export type BreakLines = (text: string) => readonly LineSpan[]

export interface RuledRows extends Rows, Pick<WritingRegion, 'left' | 'width' | 'fs'> {
  /** Without it the text breaks as on all ruled paper. */
  readonly breakLines?: BreakLines
}

export function rowAtY({ top, pitch, count }: Rows, y: number): number {
  return Math.min(Math.max(Math.floor((y - top) / pitch), 0), count - 1)
}

/** The hands whose letters stand higher than the middle of their line, in em above the baseline. */
const TEXT_MIDDLES: Partial<Record<HandFontId, number>> = { clean: 0.33, classic: 0.33, cute: 0.33 }

/** How far below the top of a row a mark of that size is centred on the row's letters. */
export function rowMarkCentre({ pitch, fs }: Pick<WritingRegion, 'pitch' | 'fs'>, hand: HandFont, mark = 40): number {
  const lineMiddle = (hand.ascender + hand.descender) / 2
  const centre = pitch / 2 + (lineMiddle - (TEXT_MIDDLES[hand.id] ?? lineMiddle)) * fs * hand.scale
  return clamp(centre, mark / 2 + 2, pitch - mark / 2 - 2)
}

export const trimLineEnd = (text: string) => text.replace(/[\r\n]+$/, '')

/** The lines of a text; a break at its end begins one more. */
export function linesOnRows(
  text: string,
  { fs, width, breakLines }: Pick<RuledRows, 'fs' | 'width' | 'breakLines'>,
  font: HandFontId,
): readonly LineSpan[] {
  const lines = breakLines?.(text) ?? TextFit.lineRanges(text, fs, width, font)
  return /[\r\n]$/.test(text) ? [...lines, { location: text.length, length: 0 }] : lines
}

export const padTextLineCount = (text: string, fs: number, width: number, font: HandFontId): number =>
  linesOnRows(text, { fs, width }, font).length

/** Empty rows in front only bring the words down to where these were begun, and give way as the words need the room. */
export const rowsGivenWay = (text: string, rows: number, count: number): number =>
  clamp(rows - count, 0, /^\n*/.exec(text)![0].length)

/** Line breaks that bring the end of a text down to the row under `y`; 0 where a line stands or the text would get too long. */
export function padFillRows(text: string, region: RuledRows, y: number, maxChars: number, font: HandFontId): number {
  const fill = rowAtY(region, y) - linesOnRows(text, region, font).length + 1
  return fill > 0 && charCount(text) + fill <= maxChars ? fill : 0
}

/** Whether Down leads below the text: the caret stands on its last row, and the next one is free, or gets free as those in front give way. */
export const leadsBelow = (
  text: string,
  region: RuledRows,
  caret: number,
  maxChars: number,
  font: HandFontId,
): boolean =>
  padFillRows(text.replace(/^\n+/, ''), region, Infinity, maxChars, font) > 0 &&
  isOnEdgeLine(linesOnRows(text, region, font), caret, true)

/** Where a press puts the caret, and the line breaks that have to be added for it. */
export function fitPadTextRows(
  text: string,
  region: RuledRows,
  x: number,
  y: number,
  align: LineAlign,
  maxChars: number,
  font: HandFontId,
): { readonly caret: number; readonly fill: number } {
  const { fs, width, left } = region
  const lines = linesOnRows(text, region, font)
  const row = rowAtY(region, y)
  if (row >= lines.length) {
    const fill = padFillRows(text, region, y, maxChars, font)
    return { caret: text.length + fill, fill }
  }
  const measure = (part: string) => TextFit.width(part, fs, font)
  const { location, length } = lines[row]!
  const line = trimLineBreaks(text.slice(location, location + length))
  const start = alignedX(left, width, Math.min(measure(line), width), align)
  const room = lines.length === 1 ? width : undefined
  return { caret: caretIndexInLines(text, lines, row, x - start, measure, room), fill: 0 }
}

/** A page's title as it is kept: two lines and 40 characters at most. */
export function titleTextOf(text: string): string {
  const [first = '', ...rest] = text.replace(/\r\n?/g, '\n').split('\n')
  const title = rest.length ? `${first}\n${rest.join(' ')}` : first
  return cutCharacters(title, INSERT_TITLE_REGION.maxChars)
}

/** `lines` of the title at the size of two lines. One that is full has no second line, however short its first one looks. */
export function titleEnterAction(text: string, lines: number, command: boolean): 'end' | 'refuse' | 'newline' {
  const { maxLines, maxChars } = INSERT_TITLE_REGION
  if (command) return 'end'
  return text && !text.includes('\n') && lines < maxLines && charCount(text) < maxChars ? 'newline' : 'refuse'
}
