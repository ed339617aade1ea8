// Text boxes: handwritten text anywhere on an inserted page.
import { isRecord } from '../base/json.ts'
import { remembered } from '../base/produce.ts'
import { cutCharacters } from '../base/text.ts'
import { placeOnInsert, pointOnInsert } from '../pads/day-boxes.ts'
import { daySpotOf } from '../pads/records.ts'
import { alignOf, type LineAlign } from '../lettering/ruled-text.ts'
import { extSet, type ExtEntry, type HasExt, KEEP_ID, namespaceFits } from '../records/ext-bag.ts'
import { namespaceIndex } from '../records/per-namespace.ts'
import { isWhole } from '../records/reading.ts'
import type { ExtRecord, IsoTime, PlannerDraft } from '../records/types.ts'
import { ensureKeepRecord, pageGroupOfPart, TEXT_BOX_NS_PATTERN, type TextBoxPlace } from './attachments.ts'
import type { InsertDays } from './day-boxes.ts'
import { byStackOrder } from './stacking.ts'

/**
 * `perPage` counts the boxes of one page part, not of both together. `minW` is also the width that
 * `readTextBox` gives a record without a usable one.
 */
export const TEXT_BOX_LIMITS = { perPage: 40, maxChars: 500, maxLines: 30, minW: 120 } as const

export interface NewTextBox extends TextBoxPlace {
  readonly pageId: string
  readonly part?: 1 | 2
  readonly days?: InsertDays | undefined
  readonly text: string
  readonly al?: string
  readonly z: number
  readonly t: IsoTime
}

export type TextBoxRefusal = 'badName' | 'empty' | 'exists' | 'boxFull' | 'boxMonthFull'
export type TextBoxResult =
  | { readonly ok: true; readonly ns: string; readonly id: string }
  | { readonly ok: false; readonly refused: TextBoxRefusal }

export interface TextBox extends TextBoxPlace {
  readonly page: string
  readonly part: 1 | 2
  readonly text: string
  readonly al: LineAlign
  /** It has a text and a width. */
  readonly drawn: boolean
}

export interface TextBoxEntry extends ExtEntry {
  readonly read: TextBox
}

/**
 * Null unless the record names an inserted page, a known part and a whole corner; a missing `pg`
 * means the first part. Other bad fields fall back instead: without `w` a box reads as 120 wide
 * with `drawn` false, so it is still listed and still counts towards the page's limit.
 */
export function readTextBox({ loc, w, ln, fs, text, al }: ExtRecord): TextBox | null {
  if (!isRecord(loc) || typeof loc.at !== 'string' || !/^i:./s.test(loc.at)) return null
  const { pg = 'i', x, y } = loc
  if ((pg !== 'i' && pg !== 'i2') || !isWhole(x) || !isWhole(y)) return null
  const width = typeof w === 'number' && w > 0 ? w : null
  const words = typeof text === 'string' ? text : ''
  return {
    page: loc.at.slice(2),
    part: pg === 'i2' ? 2 : 1,
    x,
    y,
    w: width ?? TEXT_BOX_LIMITS.minW,
    ...(isWhole(ln) && { ln }),
    ...(isWhole(fs) && { fs }),
    text: words,
    al: alignOf(typeof al === 'string' ? al : ''),
    drawn: words !== '' && width !== null,
  }
}

/**
 * Grouped by page id alone, so both parts of a page share one list and `listTextBoxes` has to pick
 * the part.
 */
const boxes = namespaceIndex(
  TEXT_BOX_NS_PATTERN,
  (entry): TextBoxEntry | null => {
    const read = readTextBox(entry.item)
    return read && { ...entry, read }
  },
  ({ read }) => read.page,
)

/** The boxes of a page part, the lowest first. An entry stays the same object until its box changes. */
export function listTextBoxes(data: HasExt, pageId: string, part: 1 | 2 | 'all' = 1): TextBoxEntry[] {
  // `filter` makes a new array, so sorting in place leaves the order inside the index alone.
  return boxes
    .at(data, pageId)
    .filter(({ read }) => part === 'all' || read.part === part)
    .sort(byStackOrder)
}

/** From its corner to where it counts. */
const TO_MIDDLE = { x: 10, y: 10 }

/** The record's words for where a box lies. */
export const placeOfBox = (days: InsertDays | undefined, place: TextBoxPlace) => {
  // Rounded before the middle is derived, so that both points are whole and exactly 10 apart: x
  // 99.6 gives 100 and 110.
  const point = { x: Math.round(place.x), y: Math.round(place.y) }
  return placeOnInsert(days, point, { x: point.x + TO_MIDDLE.x, y: point.y + TO_MIDDLE.y })
}

/**
 * Keyed by the days first and by the box within them. Own and beside need separate functions,
 * since the same box gets another point depending on the page it is seen from.
 */
const placing = remembered((days: InsertDays) => {
  const place = (isFromBeside: boolean) =>
    remembered((box: TextBoxEntry): TextBoxEntry | null => {
      const { x, y } = box.read
      const spot = daySpotOf(box.item.loc as ExtRecord) ?? undefined
      const point = pointOnInsert(days, { x, y, spot }, TO_MIDDLE, isFromBeside)
      // Only `read` takes the point for these days; `item` keeps the place as stored. Null means
      // that the box has no place here, and `textBoxesOn` drops it.
      return point && { ...box, read: { ...box.read, ...point } }
    })
  return { own: place(false), beside: place(true) }
})

/** The boxes that a page part shows, each on its day; `read.page` is the page that keeps it. */
export function textBoxesOn(data: HasExt, pageId: string, part: 1 | 2, days: InsertDays | undefined): TextBoxEntry[] {
  const own = listTextBoxes(data, pageId, part)
  if (!days) return own
  const beside = days.beside ? listTextBoxes(data, days.beside.id, part) : []
  // Own boxes come first, then those from beside. Each group is in stacking order, but they are
  // not merged: a box from beside with `z` 0 still follows an own one with `z` 5.
  return [...own.map(placing(days).own), ...beside.map(placing(days).beside)].filter((box) => box !== null)
}

/**
 * The refusal is settled before the first write, so a refused box leaves the draft as it was.
 */
export function createTextBox(data: PlannerDraft, ns: string, id: string, box: NewTextBox): TextBoxResult {
  const refused = refusalOf(data, ns, id, box)
  if (refused) return { ok: false, refused }
  const { pageId, part, w, ln, fs, text, al, z, t } = box
  ensureKeepRecord(data, ns)
  // Text beyond 500 characters is cut, not refused. A whole `ln` wins over `fs`, so at most one of
  // them is stored, and an `al` other than "c" or "r" is left out.
  extSet(data, ns, id, {
    loc: { at: `i:${pageId}`, pg: pageGroupOfPart(part), ...placeOfBox(box.days, box) },
    w: Math.round(w),
    text: cutCharacters(text, TEXT_BOX_LIMITS.maxChars),
    z,
    t,
    ...(Number.isInteger(ln) ? { ln } : Number.isInteger(fs) ? { fs } : {}),
    ...((al === 'c' || al === 'r') && { al }),
  })
  return { ok: true, ns, id }
}

/**
 * The first reason that applies is the answer. Names are checked before they serve as keys:
 * `KEEP_ID` is reserved, and assigning to "__proto__" on a plain object would set its prototype
 * instead of adding a record.
 */
function refusalOf(data: PlannerDraft, ns: string, id: string, box: NewTextBox): TextBoxRefusal | null {
  if (!TEXT_BOX_NS_PATTERN.test(ns) || id === KEEP_ID || id === '__proto__') return 'badName'
  if (!box.text) return 'empty'
  if (Object.hasOwn(data.ext, ns) && Object.hasOwn(data.ext[ns]!, id)) return 'exists'
  // With 39 boxes on the part one more goes in, with 40 none. Boxes that are not drawn count too.
  if (listTextBoxes(data, box.pageId, box.part).length >= TEXT_BOX_LIMITS.perPage) return 'boxFull'
  return namespaceFits(data, ns) ? null : 'boxMonthFull'
}
