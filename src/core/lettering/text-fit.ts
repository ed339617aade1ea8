// Fits handwritten text onto paper: wrapped, shrunk, cut with "…" and spread over the ruled rows.
// Sizes are nominal: each handwriting multiplies them by its own scale.

import { handFontOf, handLineFactor, type HandFontId } from './hand-fonts.ts'
import { cutToFit, endLine } from './cut.ts'
import { contextOf } from './measure.ts'
import { drawnSize, lineRanges, widthIn, wrapText } from './wrap.ts'

export interface TextLayout {
  readonly rows: number
  readonly scale: number
  /** The lines of each text. */
  readonly lines: readonly (readonly string[])[]
  /** The first row of each text. */
  readonly start: readonly number[]
  /** How many lines all texts take. */
  readonly used: number
}

export interface RowItem {
  readonly row: number
  readonly lines: readonly string[]
  /** Scale of this item beside that of the rows. */
  readonly fit: number
  /** How many lines it takes. */
  readonly span: number
  readonly oneLine?: true
  readonly truncated?: boolean
}

export interface RowLayout {
  readonly rows: number
  readonly scale: number
  readonly items: readonly RowItem[]
  /** For each row the index of the item that covers it. */
  readonly owners: readonly (number | null)[]
}

export interface RowLayoutOptions {
  readonly fitFloor?: number
  /** Items that stay on one line. */
  readonly oneLine?: readonly boolean[]
  readonly oneLineFloor?: number
  readonly font: HandFontId
  /** Items that stay on one line and may shrink without end. */
  readonly shrinkOnly?: readonly boolean[]
}

export interface LineFit {
  readonly line: string
  readonly scale: number
  readonly truncated: boolean
}

/** No text is drawn smaller; a lower floor would let the search below run for thousands of steps. */
const smallestScale = 0.05
const shrinkStep = 0.94

function width(text: string, size: number, font: HandFontId): number {
  return widthIn(contextOf(font), text, drawnSize(size, font))
}

function lineHeight(size: number, font: HandFontId): number {
  return handLineFactor(handFontOf(font)) * drawnSize(size, font)
}

function oneLineScale(text: string, size: number, room: number, floor: number, font: HandFontId): number {
  const needed = width(text, size, font)
  return needed <= room ? 1 : Math.max(floor, room / needed)
}

function layout(
  texts: readonly string[],
  rows: number,
  size: number,
  room: number,
  floor: number,
  font: HandFontId,
): TextLayout {
  let virtual = rows
  for (let pass = 1; ; pass++) {
    const scale = rows / virtual
    const lines = texts.map((text) => wrapText(text, size * scale, room, font))
    const start: number[] = []
    let used = 0
    for (const own of lines) {
      start.push(used)
      used += own.length
    }
    if (used <= virtual || scale <= floor || pass === 24)
      return { rows: Math.max(virtual, used), scale, lines, start, used }
    virtual = used
  }
}

function rowLayout(
  items: readonly { readonly row: number; readonly text: string }[],
  rows: number,
  size: number,
  room: number,
  { fitFloor = 0.4, oneLine, oneLineFloor = 0.4, font, shrinkOnly }: RowLayoutOptions,
): RowLayout {
  const count = items.reduce((most, item) => Math.max(most, item.row + 1), rows)
  const scale = rows / count
  const rowSize = size * scale
  const owners: (number | null)[] = Array.from({ length: count }, () => null)
  const clamped = (row: number) => Math.min(Math.max(row, 0), count - 1)

  const laid = items.map(({ row: wanted, text }, index): RowItem => {
    const row = clamped(wanted)
    let item: RowItem
    if (shrinkOnly?.[index] || oneLine?.[index]) {
      const fitted = oneLineFit(text, rowSize, room, shrinkOnly?.[index] ? 0 : oneLineFloor, font)
      item = { row, lines: [fitted.line], fit: fitted.scale, span: 1, oneLine: true, truncated: fitted.truncated }
    } else {
      const next = items[index + 1]
      const end = next ? Math.min(Math.max(next.row, row + 1), count) : count
      item = wrappedItem(text, row, Math.max(end - row, 1), rowSize, room, fitFloor, font)
    }
    for (let line = row; line < Math.min(row + item.span, count); line++) owners[line] ??= index
    return item
  })
  return { rows: count, scale, items: laid, owners }
}

function wrappedItem(
  text: string,
  row: number,
  most: number,
  size: number,
  room: number,
  floor: number,
  font: HandFontId,
): RowItem {
  const lines = wrapText(text, size, room, font)
  if (lines.length <= most) return { row, lines, fit: 1, span: lines.length }
  const fit = fitScale(text, size, room, Infinity, most, floor, font)
  const smaller = wrapText(text, size * fit, room, font)
  if (smaller.length <= most) return { row, lines: smaller, fit, span: smaller.length }
  const kept = smaller.slice(0, most)
  kept[most - 1] = endLine(kept[most - 1]!, smaller[most])
  return { row, lines: kept, fit, span: most, truncated: true }
}

function oneLineFit(text: string, size: number, room: number, floor: number, font: HandFontId): LineFit {
  const line = text
    .split(/[\n\v\f\r\u0085\u2028\u2029]+/)
    .filter(Boolean)
    .join(' ')
    .replace(/^[\s\u0085]+|[\s\u0085]+$/g, '')
  const needed = width(line, size, font)
  if (needed <= room || needed === 0) return { line, scale: 1, truncated: false }

  const fitsAt = (part: string, scale: number) => width(part, size * scale, font) <= room
  let scale = Math.max(floor, room / needed)
  while (scale > floor && !fitsAt(line, scale)) scale = Math.max(floor, scale * 0.995)
  if (fitsAt(line, scale)) return { line, scale, truncated: false }

  return { line: cutToFit(line, (part) => fitsAt(part, scale)), scale, truncated: true }
}

function fitScale(
  text: string,
  size: number,
  room: number,
  maxHeight: number,
  maxLines: number,
  floor: number,
  font: HandFontId,
): number {
  const least = Math.max(floor, smallestScale)
  let scale = 1
  while (scale > least) {
    const lines = lineRanges(text, size * scale, room, font).length
    if (lines <= maxLines && lines * lineHeight(size * scale, font) <= maxHeight) break
    scale *= shrinkStep
  }
  return Math.max(scale, least)
}

export const TextFit = {
  /** The lines of a text. */
  wrap: wrapText,
  /** The same lines as positions in the text. */
  lineRanges,
  /** Width on one line. */
  width,
  /** Scale at which a text fits on one line. */
  oneLineScale,
  /** Distance from one line to the next. */
  lineHeight,
  /** Texts one after another on a number of rows, shrunk until they fit. */
  layout,
  /** Each item from its own row down to the next item's. */
  rowLayout,
  /** One line: shrunk first, then cut with "…". */
  oneLineFit,
  /** The largest scale at which the wrapped text fits a height and a number of lines. */
  fitScale,
}

/** The item that covers a row. */
export function rowOwner(layout: Pick<RowLayout, 'owners'>, row: number): number | null {
  return layout.owners[row] ?? null
}

/** Rows that no item covers, from the top. */
export function freeRows(layout: Pick<RowLayout, 'owners'>): number[] {
  return layout.owners.flatMap((owner, row) => (owner === null ? [row] : []))
}
