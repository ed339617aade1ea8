// From a place in the diary's text to a place on its rows, and back.
import { graphemesOf } from '../lettering/breaks.ts'
import { caretIndexInLines } from '../lettering/caret.ts'
import { alignedX, type LineAlign } from '../lettering/ruled-text.ts'
import { type DiaryLayout, type DiaryLine, type DiaryMeasure, usableRowFrom } from './flow.ts'

export type CaretPosition = Pick<DiaryLine, 'part' | 'ri' | 'row' | 'x'>

/** Where a line wraps, the caret stands at the start of the next one; at the end of a paragraph it stays. */
export function lineOfCaret({ lines }: DiaryLayout, offset: number): DiaryLine | undefined {
  return lines.findLast((line) => line.from <= offset) ?? lines[0]
}

export function xInLine(line: DiaryLine, offset: number, measure: DiaryMeasure): number {
  const x = line.x + measure.width(line.text.slice(0, Math.max(0, offset - line.from)))
  // Spaces hang over the end of their line; the caret stays on the rows.
  return Math.min(x, line.seg.x + line.seg.w)
}

/** `align` places the caret of a diary without any text. */
export function caretPosition(
  layout: DiaryLayout,
  offset: number,
  measure: DiaryMeasure,
  align: LineAlign = 'l',
): CaretPosition | null {
  const line = lineOfCaret(layout, offset)
  if (line) return { part: line.part, ri: line.ri, row: line.row, x: xInLine(line, offset, measure) }
  const ri = usableRowFrom(layout.rows, 0)
  const first = layout.rows[ri]
  return first
    ? { part: first.part, ri, row: first.row, x: alignedX(first.segs[0]!.x, first.segs[0]!.w, 0, align) }
    : null
}

/** The offset nearest to `x` on a row; null where the row holds no line. */
export function offsetOnRow(layout: DiaryLayout, ri: number, x: number, measure: DiaryMeasure): number | null {
  const away = ({ seg }: DiaryLine) => Math.max(seg.x - x, x - seg.x - seg.w, 0)
  const [line] = layout.lines.filter((each) => each.ri === ri).sort((a, b) => away(a) - away(b))
  if (!line) return null
  const whole = [{ location: 0, length: line.text.length }]
  const offset = line.from + caretIndexInLines(line.text, whole, 0, x - line.x, (text) => measure.width(text))
  return Math.min(offset, endOfLine(layout, line))
}

/** The last offset whose caret still shows on the line: before the space at which it wraps. */
export function endOfLine(layout: DiaryLayout, line: DiaryLine): number {
  const wraps = lineOfCaret(layout, line.to) !== line
  return wraps && line.text.endsWith(' ') ? line.to - 1 : line.to
}

/** Rows without text are skipped; past the first and the last one lie the ends of the text. */
export function caretUpDown(
  layout: DiaryLayout,
  offset: number,
  step: 1 | -1,
  goalX: number,
  measure: DiaryMeasure,
  length: number,
): number {
  const { lines } = layout
  const now = lineOfCaret(layout, offset)?.ri ?? 0
  const row = (step > 0 ? lines.find(({ ri }) => ri > now) : lines.findLast(({ ri }) => ri < now))?.ri
  if (row === undefined) return step > 0 ? length : 0
  const found = offsetOnRow(layout, row, goalX, measure)!
  if (lineOfCaret(layout, found)!.ri === row) return found
  // The very end of a wrapped line shows on the next row, and Up would never leave that one.
  const last = lines.findLast(({ ri }) => ri === row)!
  return found - graphemesOf(last.text).at(-1)!.length
}

let words: Intl.Segmenter | undefined

/** The word at an offset; an empty range where there is none. */
export function wordAround(text: string, offset: number): [start: number, end: number] {
  words ??= new Intl.Segmenter('ko', { granularity: 'word' })
  for (const { index, segment, isWordLike } of words.segment(text))
    if (isWordLike && index <= offset && offset <= index + segment.length) return [index, index + segment.length]
  return [offset, offset]
}
