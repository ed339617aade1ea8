// What an inserted page has no room for: its fields show it while one writes, and on paper it goes on on further sheets.
import { WEEKDAYS_UPPER } from '../calendar/date-texts.ts'
import { diaryMeasure, layoutDiaryText } from '../diary/flow.ts'
import { DIARY_METRICS as M } from '../diary/layout.ts'
import { rowsAroundPhotos, storedDiary } from '../diary/stored.ts'
import { insertPageForm } from '../inserts/forms.ts'
import type { NoteLook } from '../inserts/kinds.ts'
import { findPlanPage, type InsertEntry, type PageEntry } from '../inserts/pages.ts'
import { photosOnInsertPage } from '../inserts/photos.ts'
import { insertLookOf } from '../inserts/shown.ts'
import type { HandFontId } from '../lettering/hand-fonts.ts'
import { contextOf } from '../lettering/measure.ts'
import { alignsOf, rowsGivenWay } from '../lettering/ruled-text.ts'
import { TextFit } from '../lettering/text-fit.ts'
import type { WritingRegion } from '../page/regions.ts'
import type { HasExt } from '../records/ext-bag.ts'

/** The ruled rows of such a sheet. */
export const FURTHER_ROWS = { top: 135.64, pitch: M.pitch, count: 22 } as const

export interface FurtherLine {
  readonly row: number
  readonly x: number
  readonly text: string
  /** It names the field whose text follows. */
  readonly heading?: true
}

interface TextLeft {
  readonly heading?: string
  readonly text: string
  readonly align: string
}

const ROW = { part: 2, row: 0, segs: [{ x: M.bodyLeft, w: M.bodyWidth }] } as const

interface Known {
  /** What the lines depend on beside the stored page. */
  readonly by: readonly [photos: unknown, measured: unknown, look: unknown]
  readonly sheets: readonly (readonly FurtherLine[])[]
}
const known = new WeakMap<object, Known>()

/** The lines of each further sheet of a page; none for most pages. */
export function furtherSheets(data: HasExt, page: PageEntry, font: HandFontId): Known['sheets'] {
  const stored = findPlanPage(data, page)
  if (!stored) return []
  const look = insertLookOf(data, page)
  const by = [photosOnInsertPage(data, stored.id, 'all'), contextOf(font), look] as const
  const before = known.get(stored.item)
  if (before?.by.every((each, at) => each === by[at])) return before.sheets
  const sheets = layOut(textsLeft(data, stored, look, font), font)
  known.set(stored.item, { by, sheets })
  return sheets
}

function layOut(texts: readonly TextLeft[], font: HandFontId): FurtherLine[][] {
  const sheets: FurtherLine[][] = []
  let next = 0
  const add = (line: Omit<FurtherLine, 'row'>, at: number) => {
    const sheet = Math.floor(at / FURTHER_ROWS.count)
    ;(sheets[sheet] ??= []).push({ ...line, row: at % FURTHER_ROWS.count })
  }
  for (const { heading, text, align } of texts) {
    if (heading) {
      // Never the last line of a sheet.
      if (next % FURTHER_ROWS.count === FURTHER_ROWS.count - 1) next++
      add({ text: heading, x: M.left, heading: true }, next++)
    }
    // No text takes more rows than it has characters.
    const rows = Array.from({ length: text.length + 1 }, () => ROW)
    const { lines } = layoutDiaryText(text, rows, diaryMeasure(font), align)
    for (const { ri, x, text } of lines) add({ x, text }, next + ri)
    next += lines.length + 1
  }
  return sheets
}

function textsLeft(data: HasExt, { id, item }: InsertEntry, look: NoteLook, font: HandFontId): TextLeft[] {
  const textOf = (field: string) => (typeof item[field] === 'string' ? item[field] : '')
  const from = (field: string, start: number | null | undefined, heading?: string): TextLeft[] => {
    const whole = textOf(field)
    const text = typeof start === 'number' ? whole.slice(start).trimEnd() : ''
    if (!text.trim()) return []
    const before = whole.slice(0, start!).split('\n').length - 1
    const align = alignsOf(textOf(`a-${field}`), whole.split('\n').length).slice(before)
    return [{ text, align: align.join(''), ...(heading && { heading }) }]
  }
  if (item.k === 'diary') {
    const { text, twoPages } = storedDiary(data, id)
    const rows = rowsAroundPhotos(twoPages, photosOnInsertPage(data, id, 'all'))
    return from('text', layoutDiaryText(text, rows, diaryMeasure(font)).overflow)
  }
  const { regions } = insertPageForm(item.k, look)
  const endOf = (field: string, { fs, width, count }: WritingRegion) => {
    const text = textOf(field)
    const rows = text ? TextFit.lineRanges(text, fs, width, font) : []
    return rows[count + rowsGivenWay(text, rows.length, count)]?.location
  }
  return regions
    .filter(({ count, oneLinePerRow, record }) => count > 1 && !oneLinePerRow && !record)
    .flatMap((region) =>
      fieldsOf(region.field).flatMap(([field, heading]) => from(field, endOf(field, region), heading)),
    )
    .sort((a, b) => Number(a.heading !== undefined) - Number(b.heading !== undefined))
}

/** The stored fields of a region, with what they are called where the page has several. */
function fieldsOf(region: string): readonly (readonly [field: string, heading?: string])[] {
  // The days of a week plan have the same room, and are stored by their weekday.
  if (region === 'day0') return [...WEEKDAYS_UPPER.map((name, at) => [`d${at + 1}`, name] as const), ['d0', 'SUN']]
  if (region === 'cue') return [['cue', 'CUES']]
  if (region === 'sum') return [['sum', 'SUMMARY']]
  return region === 'text' ? [['text']] : []
}
