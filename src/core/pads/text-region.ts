// Where the words of a pad stand, at each size of writing, and where a press on the pad puts the caret.
import { lookupPackItem } from '../art/lookup.ts'
import { padLookName } from '../art/look-facts.ts'
import { clamp } from '../base/numbers.ts'
import type { Point } from '../base/rect.ts'
import type { HandFontId } from '../lettering/fonts.ts'
import {
  alignOf,
  fitPadTextRows,
  leadsBelow,
  linesOnRows,
  rowsGivenWay,
  type RuledRows,
  trimLineEnd,
} from '../lettering/ruled-text.ts'
import { TextFit } from '../lettering/text-fit.ts'
import type { WritingRegion } from '../page/regions.ts'
import type { DayKey } from '../records/types.ts'
import { dayLabel } from '../texts/dates.ts'
import { padRegions } from './paper-layout.ts'
import { paperPadText } from './paper-texts.ts'
import { PAD_LIMITS, type PadView } from './records.ts'
import { padText } from './texts.ts'

export const TEXT_SIZES = ['s', 'm', 'l', 'xl'] as const
export type TextSize = (typeof TEXT_SIZES)[number]

const letterScale: Readonly<Record<TextSize, number>> = { s: 0.8, m: 1, l: 1.25, xl: 1.6 }

/** In units of the pad at its full size. Printed lines and squares stay where they are, whatever the writing. */
export function padTextRegion(look: string | null, sz: unknown, face = 'daily', tsz: TextSize = 'm'): WritingRegion {
  const { textBox, pattern } = lookupPackItem(look, 'pad') ?? {}
  const { r: region, end } = padRegions({ ref: look ?? '', textBox, pattern }, sz, face)
  if (tsz === 'm') return region
  const fs = region.fs * letterScale[tsz]
  if (region.grid) return { ...region, fs }
  if (region.mode === 'sit') {
    const lines = tsz === 'xl' ? 2 : 1
    return { ...region, fs, pitch: region.pitch * lines, count: Math.max(1, Math.floor(region.count / lines)) }
  }
  const pitch = region.pitch * letterScale[tsz]
  return { ...region, fs, pitch, count: Math.max(1, Math.floor((end - region.top) / pitch)) }
}

export function scaleRegion(region: WritingRegion, k: number): WritingRegion {
  const { top, pitch, left, width, fs } = region
  return { ...region, top: top * k, pitch: pitch * k, left: left * k, width: width * k, fs: fs * k }
}

/** What decides how the words of a pad are set. */
export type PadWords = Pick<PadView, 'look' | 'sz' | 'text' | 'al' | 'tsz'>

export interface PadCaret {
  readonly caret: number
  /** Empty lines that bring the text down to the pressed row. */
  readonly fill: number
}

/** A pad takes more lines than it shows: below its last one there is always another. */
function withNextRow(region: RuledRows, text: string, font: HandFontId): RuledRows {
  return { ...region, count: Math.max(region.count, linesOnRows(trimLineEnd(text), region, font).length + 1) }
}

/** Whether Down leads below the text from where the caret stands. */
export function leadsBelowPad(text: string, region: RuledRows, caret: number, font: HandFontId): boolean {
  return leadsBelow(text, withNextRow(region, text, font), caret, PAD_LIMITS.textScalars, font)
}

/** The point counts from the top left corner of the pad at its full size. */
export function padCaretAt({ text, al }: PadWords, region: RuledRows, { x, y }: Point, font: HandFontId): PadCaret {
  const above = rowsGivenWay(text, linesOnRows(text, region, font).length, region.count)
  const shown = text.slice(above)
  const isBelowAll = y >= region.top + region.count * region.pitch
  const rows = isBelowAll ? withNextRow(region, shown, font) : region
  const at = isBelowAll ? Infinity : y
  const { caret, fill } = fitPadTextRows(shown, rows, x, at, alignOf(al), PAD_LIMITS.textScalars, font)
  return { caret: above + caret, fill }
}

/** Empty lines that nothing was written after are no part of a text. */
function dropFillLines(saved: string, fill: number, current: string): string {
  return current === saved + '\n'.repeat(fill) ? saved : trimLineEnd(current)
}

/** A text while it is written. */
export interface RowsBelow {
  readonly value: string
  /** Its words when a press or Down has last added empty lines below them, or the stored ones. */
  readonly base: string
  readonly fill: number
}

/** The text to keep. Empty lines that were added above its last words give way as these need the room: a pad at rest would show those lines alone. */
export function keptWords(
  { value, base, fill }: RowsBelow,
  { look = null, sz, tsz }: Partial<PadWords>,
  font: HandFontId,
  face?: string,
): string {
  const text = dropFillLines(base, fill, value)
  const empty = base ? fill - 1 : 0
  if (empty <= 0 || !text.startsWith(base + '\n'.repeat(fill))) return text
  const region = padTextRegion(look, sz, face, tsz)
  const over = clamp(linesOnRows(text, region, font).length - region.count, 0, empty)
  return base + text.slice(base.length + over)
}

export function addRowsBelow({ value, base, fill }: RowsBelow, rows: number): RowsBelow & { readonly caret: number } {
  const words = dropFillLines(base, fill, value)
  const next = value + '\n'.repeat(rows)
  return { value: next, base: words, fill: next.length - words.length, caret: next.length }
}

/** For whoever goes back to the end of the words: nothing was written in the lines below them, and they go. Null without any. */
export const withoutRowsBelow = ({ value, base, fill }: RowsBelow): (RowsBelow & { readonly caret: number }) | null =>
  fill > 0 && value === base + '\n'.repeat(fill) ? { value: base, base, fill: 0, caret: base.length } : null

/** Those that were begun below the words. They are no part of the text, and stay when others change it. */
export const emptyRowsBelow = (current: string): number => current.length - trimLineEnd(current).length

/** The size at which the widest line fits. */
export function fitFontSize(
  text: string,
  { fs, width }: Pick<WritingRegion, 'fs' | 'width'>,
  font: HandFontId,
): number {
  const widest = Math.max(...text.split('\n').map((line) => TextFit.width(line, fs, font)))
  return widest > width - 4 && widest > 0 ? (fs * (width - 4)) / widest : fs
}

/** `month` is "YYYY-MM", for a pad on a monthly page. */
export function padA11yLabel(look: string | null, day: DayKey | null, text: string, month?: string | null): string {
  const where = month
    ? paperPadText('monthPage', { m: Number(month.slice(5)) })
    : day
      ? padText('a11y.dayOnly', { date: dayLabel(day) })
      : padText('list.paper')
  return padText('a11y.pad', { color: padLookName(look), where, lines: text ? text.split('\n').length : 0 })
}
