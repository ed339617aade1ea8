// What hangs on an inserted page or a memo pad: pen strokes, text boxes and photos. Their own subjects draw and edit them;
// here is what every page needs to know: whether there is any, and how it goes when its page goes.

import { sha256Hex } from '../base/digest.ts'
import { isRecord } from '../base/json.ts'
import { InkLimits } from '../ink/limits.ts'
import { parseDiaryPhoto } from '../photos/record.ts'
import {
  extEntries,
  extList,
  extPatch,
  extRecord,
  extRemove,
  extSet,
  type HasExt,
  KEEP_ID,
  KEEP_RECORD,
  monthNamespaces,
} from '../records/ext-bag.ts'
import { monthKeyAt } from '../calendar/day-key.ts'
import { namespaceIndex } from '../records/per-namespace.ts'
import type { ExtRecord, PageKey, PlannerDraft } from '../records/types.ts'

/** The second page of an inserted page, a week or a month that has two: "i:…#2". */
const SECOND_PART = '#2'
const HAS_PARTS = /^[iwm]:/

export function partPageKey(key: PageKey, part: 1 | 2 = 1): PageKey {
  return part === 2 && HAS_PARTS.test(key) ? key + SECOND_PART : key
}

export function splitPartKey(key: PageKey): { readonly at: PageKey; readonly part: 1 | 2 } {
  return HAS_PARTS.test(key) && key.endsWith(SECOND_PART)
    ? { at: key.slice(0, -SECOND_PART.length), part: 2 }
    : { at: key, part: 1 }
}

/** The `pg` of everything placed on that part. */
export function pageGroupOfPart(part: 1 | 2 | undefined): 'i' | 'i2' {
  return part === 2 ? 'i2' : 'i'
}

/** Makes sure that the namespace stays when its last real record goes. */
export function ensureKeepRecord(data: PlannerDraft, ns: string): void {
  if (!extRecord(data, ns, KEEP_ID)) extSet(data, ns, KEEP_ID, { ...KEEP_RECORD })
}

function isKeepRecord(id: string, record: ExtRecord): boolean {
  return id === KEEP_ID || record.k === KEEP_ID
}

// Text boxes

export const TEXT_BOX_NS_PATTERN = monthNamespaces('wbox')

export function textBoxNamespaceOf(time: Date, timeZone?: string): string {
  return `wbox-${monthKeyAt(time, timeZone)}`
}

export function textBoxRecord(data: HasExt, ns: string, id: string): ExtRecord | null {
  const record = extRecord(data, ns, id)
  return record && !isKeepRecord(id, record) ? record : null
}

export function patchTextBox(data: PlannerDraft, ns: string, id: string, fields: ExtRecord): boolean {
  if (!textBoxRecord(data, ns, id)) return false
  extPatch(data, ns, id, fields)
  return true
}

export interface TextBoxPlace {
  readonly x: number
  readonly y: number
  readonly w: number
  /** Lines or cells that a line of the box takes; on free paper the font size instead. */
  readonly ln?: number
  readonly fs?: number
}

/** `on` says more of its place than its point. */
export function placeTextBox(
  data: PlannerDraft,
  ns: string,
  id: string,
  place: TextBoxPlace,
  on: ExtRecord = {},
): boolean {
  const box = textBoxRecord(data, ns, id)
  if (!box) return false
  const ln = Number.isInteger(place.ln) ? place.ln : undefined
  const fs = ln === undefined && Number.isInteger(place.fs) ? place.fs : undefined
  const { spot: _, ...before } = box.loc as ExtRecord
  const loc = { ...before, x: Math.round(place.x), y: Math.round(place.y), ...on }
  return patchTextBox(data, ns, id, { loc, w: Math.round(place.w), ln, fs })
}

export function deleteTextBox(data: PlannerDraft, ns: string, id: string): boolean {
  if (!textBoxRecord(data, ns, id)) return false
  extRemove(data, ns, id)
  return true
}

/** Removes every text box of an inserted page, on both of its parts. */
export function deleteTextBoxesOf(data: PlannerDraft, pageId: string): number {
  return removeAt(data, TEXT_BOX_NS_PATTERN, `i:${pageId}`)
}

function removeAt(data: PlannerDraft, names: RegExp, at: PageKey): number {
  const found = extList(data, names).filter(({ item }) => placedAt(item) === at)
  for (const { ns, id } of found) extRemove(data, ns, id)
  return found.length
}

export function placedAt(record: ExtRecord): PageKey | null {
  const at = isRecord(record.loc) ? record.loc.at : null
  return typeof at === 'string' && !isKeepRecord('', record) ? at : null
}

// Ink

const MAX_INK_NAMES = 4096
const inkNames = new Map<PageKey, string>()

/** The namespace of all ink of a page ("i:…") or pad ("p:…"). */
export function inkNamespaceOf(target: PageKey): string {
  let name = inkNames.get(target)
  if (!name) {
    if (inkNames.size >= MAX_INK_NAMES) inkNames.clear()
    inkNames.set(target, (name = `ink-${sha256Hex(target).slice(0, 28)}`))
  }
  return name
}

const INK_SCALE = InkLimits.scale

/** Where a group of strokes sits. */
export interface InkLocation {
  readonly target: 'page' | 'pad'
  readonly id: string
  readonly part?: 2
  /** Painted with a highlighter pen. */
  readonly pa?: true
  readonly x: number
  readonly y: number
  /** Scale in thousandths. */
  readonly s: number
  readonly z: number
}

export function parseInkLocation(record: unknown): InkLocation | null {
  if (!isRecord(record) || record.k === KEEP_ID || !isRecord(record.loc)) return null
  const { at, pg, x, y } = record.loc
  if (typeof at !== 'string' || !/^[ip]:./s.test(at) || !Number.isInteger(x) || !Number.isInteger(y)) return null
  const onPage = at.startsWith('i:')
  return {
    target: onPage ? 'page' : 'pad',
    id: at.slice(2),
    ...(onPage && pg === 'i2' ? { part: 2 } : {}),
    ...(record.pa === 1 ? { pa: true } : {}),
    x: x as number,
    y: y as number,
    s: Number.isInteger(record.s)
      ? Math.min(Math.max(record.s as number, INK_SCALE.min), INK_SCALE.max)
      : INK_SCALE.usual,
    z: Number.isInteger(record.z) ? (record.z as number) : 0,
  }
}

/** The key of the page or pad that the ink is on. */
function inkTargetOf(location: InkLocation): PageKey {
  return `${location.target === 'page' ? 'i' : 'p'}:${location.id}`
}

/** The stored ink groups of a page or pad, without their strokes read. */
export function inkRecordsOf(data: HasExt, target: PageKey): { id: string; item: ExtRecord; location: InkLocation }[] {
  return extEntries(data, inkNamespaceOf(target)).flatMap(([id, item]) => {
    const location = parseInkLocation(item)
    return location && inkTargetOf(location) === target ? [{ id, item, location }] : []
  })
}

/** Whether ink is on the page or pad; of a page with two parts on either, or only on the part that the key names. */
export function pageHasInk(data: HasExt, key: PageKey, anyPart = true): boolean {
  const { at, part } = splitPartKey(key)
  return inkRecordsOf(data, at).some(({ location }) => anyPart || (location.part ?? 1) === part)
}

/** How much ink is stored for a page or pad, in encoded characters. */
export function inkCharsOfTarget(data: HasExt, key: PageKey): number {
  return inkRecordsOf(data, splitPartKey(key).at).reduce(
    (sum, { item }) => sum + (typeof item.st === 'string' ? item.st.length : 0),
    0,
  )
}

export function deleteInkGroup(data: PlannerDraft, key: PageKey, id: string): boolean {
  const ns = inkNamespaceOf(splitPartKey(key).at)
  if (id === KEEP_ID || !extRecord(data, ns, id)) return false
  extRemove(data, ns, id)
  return true
}

/** Removes all ink of a page or pad, or of the second part alone. Answers how many records went. */
export function deleteInkOfTarget(data: PlannerDraft, key: PageKey): number {
  const { at, part } = splitPartKey(key)
  const ns = inkNamespaceOf(at)
  const gone = extEntries(data, ns).filter(([id, record]) => {
    if (isKeepRecord(id, record)) return false
    const location = parseInkLocation(record)
    if (part === 2) return location?.part === 2 && inkTargetOf(location) === at
    return !location || inkTargetOf(location) === at
  })
  for (const [id] of gone) extRemove(data, ns, id)
  return gone.length
}

const writtenBoxes = namespaceIndex(
  TEXT_BOX_NS_PATTERN,
  ({ item }) => (typeof item.text === 'string' && item.text ? item : null),
  placedAt,
)

/** Ink anywhere on it, or, of an inserted page, a text box with text. */
export function pageHasWriting(data: HasExt, key: PageKey): boolean {
  const { at } = splitPartKey(key)
  return writtenBoxes.at(data, at).length > 0 || pageHasInk(data, at)
}

export function padInkCount(data: HasExt, padIds: readonly string[]): number {
  return padIds.reduce((sum, id) => sum + inkRecordsOf(data, `p:${id}`).length, 0)
}

// Photos

export const PHOTO_NS_PATTERN = monthNamespaces('dpic')

const placedPhotos = namespaceIndex(PHOTO_NS_PATTERN, ({ item }) => item, placedAt)

export const pageHasPhotos = (data: HasExt, key: PageKey): boolean => placedPhotos.at(data, key).length > 0

/** Removes the photos of a page, and each picture that nothing else names. A photo that this version cannot read stays. */
export function deletePhotosOf(data: PlannerDraft, pageId: string): number {
  const gone = extList(data, PHOTO_NS_PATTERN).filter(({ item }) => parseDiaryPhoto(item)?.at === `i:${pageId}`)
  const pictures = new Set(gone.map(({ item }) => item.img))
  for (const { ns, id } of gone) extRemove(data, ns, id)
  for (const { item } of extList(data, PHOTO_NS_PATTERN)) pictures.delete(item.img)
  for (const id of pictures) extRemove(data, `dimg-${id as string}`, 'i')
  return gone.length
}
