// From a place in the diary's text to a place on its rows, and back.
import { caretIndexInLines } from '../lettering/caret.ts'
import { alignedX, type LineAlign } from '../lettering/ruled-text.ts'
import { type DiaryLayout, type DiaryLine, type DiaryMeasure, usableRowFrom } from './flow.ts'

export type CaretPosition = Pick<DiaryLine, 'part' | 'ri' | 'row' | 'x'>

/**
 * A place between two characters. Where a line wraps in the middle of a word they stand on two lines: the caret is at the start of the lower one
 * unless it `stays` behind the character before it, as End leaves it.
 */
export interface Caret {
  readonly offset: number
  readonly stays?: boolean
}

export function lineOfCaret({ lines }: DiaryLayout, { offset, stays = false }: Caret): DiaryLine | undefined {
  return lines.findLast(({ from }) => from < offset || (from === offset && !stays)) ?? lines[0]
}

const onLine = (line: DiaryLine, offset: number): Caret => ({ offset, stays: offset > line.from })

export function xInLine(line: DiaryLine, offset: number, measure: DiaryMeasure): number {
  const x = line.x + measure.width(line.text.slice(0, Math.max(0, offset - line.from)))
  // Spaces hang over the end of their line; the caret stays on the rows.
  return Math.min(x, line.seg.x + line.seg.w)
}

/** `align` places the caret of a diary without any text. */
export function caretPosition(
  layout: DiaryLayout,
  caret: Caret,
  measure: DiaryMeasure,
  align: LineAlign = 'l',
): CaretPosition | null {
  const line = lineOfCaret(layout, caret)
  if (line) return { part: line.part, ri: line.ri, row: line.row, x: xInLine(line, caret.offset, measure) }
  const ri = usableRowFrom(layout.rows, 0)
  const first = layout.rows[ri]
  return first
    ? { part: first.part, ri, row: first.row, x: alignedX(first.segs[0]!.x, first.segs[0]!.w, 0, align) }
    : null
}

/** The place nearest to `x` on a row; null where the row holds no line. */
export function caretOnRow(layout: DiaryLayout, ri: number, x: number, measure: DiaryMeasure): Caret | null {
  const away = ({ seg }: DiaryLine) => Math.max(seg.x - x, x - seg.x - seg.w, 0)
  const [line] = layout.lines.filter((each) => each.ri === ri).sort((a, b) => away(a) - away(b))
  if (!line) return null
  const whole = [{ location: 0, length: line.text.length }]
  const offset = line.from + caretIndexInLines(line.text, whole, 0, x - line.x, (text) => measure.width(text))
  return onLine(line, Math.min(offset, endOfLine(layout, line).offset))
}

/** Before the space at which it wraps. */
export function endOfLine(layout: DiaryLayout, line: DiaryLine): Caret {
  const wraps = lineOfCaret(layout, { offset: line.to }) !== line
  return onLine(line, wraps && line.text.endsWith(' ') ? line.to - 1 : line.to)
}

/** From the first to the last line around the caret that stands on an open part; null where none does. */
export function linesInSight(
  { lines }: DiaryLayout,
  caretLine: DiaryLine | undefined,
  isOpen: (line: DiaryLine) => boolean,
): readonly [from: number, to: number] | null {
  const at = lines.findIndex((line) => isOpen(line) && (line === caretLine || !caretLine || !isOpen(caretLine)))
  if (at < 0) return null
  // Where the rows have moved on, what lies between two parts does not show.
  const parted = (line: DiaryLine | undefined, next: DiaryLine | undefined) =>
    !line || !next || !isOpen(line) || !isOpen(next) || next.from > line.to + 1
  const first = lines.findLast((line, index) => index <= at && parted(lines[index - 1], line))!
  const last = lines.find((line, index) => index >= at && parted(line, lines[index + 1]))!
  return [first.from, last.to]
}

/** Rows without text are skipped; past the first and the last one lie the ends of the text. */
export function caretUpDown(
  layout: DiaryLayout,
  caret: Caret,
  step: 1 | -1,
  goalX: number,
  measure: DiaryMeasure,
  length: number,
): Caret {
  const { lines } = layout
  const now = lineOfCaret(layout, caret)?.ri ?? 0
  const row = (step > 0 ? lines.find(({ ri }) => ri > now) : lines.findLast(({ ri }) => ri < now))?.ri
  return row === undefined ? { offset: step > 0 ? length : 0 } : caretOnRow(layout, row, goalX, measure)!
}
