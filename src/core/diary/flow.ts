// Pours the text of a diary over its rows and around its photos. Offsets count the units of the text, as those of a text field do.
import type { HandFontId } from '../lettering/hand-fonts.ts'
import { alignedX, alignsOf } from '../lettering/ruled-text.ts'
import { TextFit } from '../lettering/text-fit.ts'
import { DIARY_METRICS, type DiaryPart } from './layout.ts'
import { diaryItemRows, type DiaryRow, type PhotoRect, type RowSegment } from './rows.ts'

export interface DiaryMeasure {
  /** How much of a paragraph's start goes on a line of that width; at least one character. */
  fit(text: string, width: number): number
  width(text: string): number
}

export interface DiaryLine {
  readonly part: DiaryPart
  /** The row among those of both parts, and on its own part. */
  readonly ri: number
  readonly row: number
  readonly seg: RowSegment
  readonly from: number
  readonly to: number
  readonly text: string
  readonly para: number
  readonly x: number
}

export interface DiaryLayout {
  readonly rows: readonly DiaryRow[]
  readonly lines: readonly DiaryLine[]
  /** Where the text begins that found no room. */
  readonly overflow: number | null
}

/** About three rows of Korean. */
const LOOK_AHEAD = 128

export function diaryMeasure(font: HandFontId): DiaryMeasure {
  const { fs } = DIARY_METRICS
  return {
    fit(text, width) {
      // Only the start is wrapped: a key at the end of a long paragraph then finds all earlier lines remembered.
      for (let reach = LOOK_AHEAD; ; reach *= 2) {
        const lines = TextFit.lineRanges(text.slice(0, reach), fs, width, font)
        if (lines.length > 2 || reach >= text.length) return lines[0]!.length
      }
    },
    width: (text) => TextFit.width(text, fs, font),
  }
}

const isBesidePhoto = ({ w }: RowSegment) => w < DIARY_METRICS.bodyWidth

/** Words stay whole beside a photo, unless the text only finds room without that. */
export function layoutDiaryText(
  text: string,
  rows: readonly DiaryRow[],
  measure: DiaryMeasure,
  alignment = '',
): DiaryLayout {
  const layout = pour(text, rows, measure, alignment, true)
  const hasPhotos = () => rows.some(({ segs }) => segs.some(isBesidePhoto))
  return layout.overflow !== null && hasPhotos() ? pour(text, rows, measure, alignment, false) : layout
}

function pour(
  text: string,
  rows: readonly DiaryRow[],
  measure: DiaryMeasure,
  alignment: string,
  keepsWords: boolean,
): DiaryLayout {
  const lines: DiaryLine[] = []
  const places = rows.flatMap(({ part, row, segs }, ri) => segs.map((seg) => ({ part, ri, row, seg })))
  const paragraphs = text ? text.split('\n') : []
  const aligns = alignsOf(alignment, paragraphs.length)
  let [from, next] = [0, 0]
  for (const [para, paragraph] of paragraphs.entries()) {
    const end = from + paragraph.length
    const align = aligns[para]!
    do {
      const place = places[next++]
      if (!place) return { rows, lines, overflow: from }
      const { x: left, w } = place.seg
      let to = from < end ? from + measure.fit(text.slice(from, end), w) : end
      const beyond = places[next]
      if (keepsWords && to < end && beyond && isBesidePhoto(place.seg)) {
        const fits = (word: string) => measure.width(word) <= beyond.seg.w
        to = beforeWord(text, [end - paragraph.length, end], [from, to], fits)
        // Its first word needs the next piece.
        if (to === from) continue
      }
      const own = text.slice(from, to)
      const x = align === 'l' ? left : alignedX(left, w, measure.width(own.trimEnd()), align)
      lines.push({ ...place, from, to, text: own, para, x })
      from = to
    } while (from < end)
    // A paragraph never shares a row with the one before it.
    while (places[next]?.ri === lines.at(-1)!.ri) next++
    from = end + 1
  }
  return { rows, lines, overflow: null }
}

/** Where a line ends that would cut a word in two. Both its paragraph and the line are places in the text. */
function beforeWord(
  text: string,
  [begin, end]: readonly [begin: number, end: number],
  [from, cut]: readonly [from: number, cut: number],
  fitsNext: (word: string) => boolean,
): number {
  const start = Math.max(begin, text.lastIndexOf(' ', cut - 1) + 1)
  // Another line may have cut it already.
  if (start < from || start === cut || text[cut] === ' ') return cut
  const space = text.indexOf(' ', cut)
  return fitsNext(text.slice(start, space < 0 ? end : Math.min(space, end))) ? start : cut
}

/**
 * The text as it shows around a place in it. What found no room is read and written on the last part all the same, whose rows then
 * move on by half of it; some of the text below the place always shows too.
 */
export function layoutAround(
  place: number,
  text: string,
  rows: readonly DiaryRow[],
  measure: DiaryMeasure,
  alignment = '',
): DiaryLayout {
  let layout = layoutDiaryText(text, rows, measure, alignment)
  if (layout.overflow === null) return layout
  const firstRow = rows.findIndex(({ part }) => part === rows.at(-1)!.part)
  const before = layout.lines.filter(({ ri }) => ri < firstRow)
  const aligns = alignsOf(alignment, text.split('\n').length)
  while (layout.overflow !== null && place >= layout.lines.at(-1)!.from) {
    const shown = layout.lines.slice(before.length)
    const start = shown[Math.ceil(shown.length / 2)]
    if (!start) break
    const { from, para } = start
    const rest = layoutDiaryText(text.slice(from), rows.slice(firstRow), measure, aligns.slice(para).join(''))
    const lines = rest.lines.map((line) => ({
      ...line,
      ri: line.ri + firstRow,
      from: line.from + from,
      to: line.to + from,
      para: line.para + para,
    }))
    layout = { rows, lines: [...before, ...lines], overflow: rest.overflow === null ? null : rest.overflow + from }
  }
  return layout
}

/** Whether the text needs more than one page beside these photos. */
export function diaryOverflowsWith(text: string, photos: readonly PhotoRect[], measure: DiaryMeasure): boolean {
  return layoutDiaryText(text, diaryItemRows({ photos1: photos }), measure).overflow !== null
}

/** The first row from this one on that can be written on; -1 when none is left. */
export const usableRowFrom = (rows: readonly DiaryRow[], ri: number): number =>
  rows.findIndex(({ segs }, index) => index >= ri && segs.length > 0)

/** The line breaks that bring the end of the text down to a row. */
export function blankRowsTo({ rows, lines, overflow }: DiaryLayout, ri: number): number {
  const target = usableRowFrom(rows, ri)
  if (target < 0 || overflow !== null) return 0
  const last = lines.at(-1)?.ri ?? usableRowFrom(rows, 0)
  return rows.slice(last + 1, target + 1).filter(({ segs }) => segs.length > 0).length
}
