// Memo pads and stickers as they are stored: where they lie, how they look, and the month that each is kept in.

import { canonicalJson, deepCopy, isRecord } from '../base/json.ts'
import { compareText, roundHalfAway } from '../base/text.ts'
import { isDayKey, monthKeyAt } from '../calendar/day-key.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
import {
  extPatch,
  extRecord,
  extRemove,
  extSet,
  type HasExt,
  KEEP_ID,
  monthNamespaces,
  NAMESPACE_BYTES,
  namespaceFits,
  nullsRemoved,
} from '../records/ext-bag.ts'
import { namespaceIndex } from '../records/per-namespace.ts'
import type { DayKey, ExtRecord, IsoTime, PageKey, PlannerDraft } from '../records/types.ts'
import { PAD_SIZES, type PadSize } from './geometry.ts'

/** Where a pad or sticker lies. Members of later versions travel along. */
export interface PadLoc {
  /** "d:" a day, "i:" an inserted page, "i:m:" a monthly page, "cover", or "pin" for pads shown on every day. */
  readonly at: PageKey
  readonly on?: 'page' | 'desk'
  /** On a page: daily, weekly, first or second inserted page, cover. */
  readonly pg?: 'd' | 'w' | 'i' | 'i2' | 'c'
  /** The page index on weekly and monthly pages that have several, from 1. */
  readonly pk?: number
  /** Page units; on weekly pages counted from the left edge of the day's column. */
  readonly x?: number
  readonly y?: number
  /** On a page that shows several days; only for as long as x and y are these, as earlier versions leave it out of account. */
  readonly spot?: DaySpot & { readonly x: number; readonly y: number }
  /** Beside the book, in thousandths of the page height from its outer edge and its top. */
  readonly side?: 'l' | 'r'
  readonly dx?: number
  readonly dy?: number
  /** Put there on the memo page, which has twice the height; only for as long as dx and dy are these, as earlier versions leave it alone. */
  readonly memo?: { readonly dx: number; readonly dy: number }
}

/** Where an item lies in the box of its day: how far from the middle. */
export interface DaySpot {
  readonly dx: number
  readonly dy: number
  /** On a monthly page, whose key names no day. */
  readonly day?: DayKey
}

export interface PadRecord {
  readonly loc: PadLoc
  readonly sz: PadSize
  readonly look: string
  readonly text: string
  /** When it was made; never changes. */
  readonly t: IsoTime
  readonly fold?: boolean
  readonly z?: number
  /** Size on paper in percent. */
  readonly pr?: number
}

export interface DecoRecord {
  readonly loc: PadLoc
  readonly k: string
  /** Scale in percent. */
  readonly s?: number
  readonly t: IsoTime
  /** Rotation in degrees. */
  readonly r?: number
  readonly z?: number
  readonly pr?: number
}

export const PAD_LIMITS = { monthBytes: NAMESPACE_BYTES, stickersPerPage: 30, textScalars: 2000 } as const
export const PAD_DEFAULTS = { look: 'base/butter', deskSize: 'm', paperSize: 'xs' } as const

export const PAD_NS_RE = monthNamespaces('pad')
export const DECO_NS_RE = monthNamespaces('deco')

export function padNamespaceAt(time: Date, timeZone?: string): string {
  return `pad-${monthKeyAt(time, timeZone)}`
}

export function decoNamespaceAt(time: Date, timeZone?: string): string {
  return `deco-${monthKeyAt(time, timeZone)}`
}

export function padNamespaceOfDay(day: DayKey): string {
  return `pad-${day.slice(0, 7)}`
}

export const listPads = namespaceIndex(
  PAD_NS_RE,
  (entry) => entry,
  ({ id }) => id,
).all

export const listDecos = namespaceIndex(
  DECO_NS_RE,
  (entry) => entry,
  ({ id }) => id,
).all

/** The namespace that holds a pad. */
export function padNamespaceOf(data: HasExt, id: string): string | null {
  return listPads(data).find((pad) => pad.id === id)?.ns ?? null
}

/** From the bottom of a stack to its top. */
export function byStackOrder(a: Stacked, b: Stacked): number {
  return (a.z ?? 0) - (b.z ?? 0) || compareText(a.t ?? '', b.t ?? '') || compareText(a.id, b.id)
}

interface Stacked {
  readonly id: string
  readonly z?: number
  readonly t?: string
}

// Reading

export interface PadView extends PadPlace {
  readonly sz: PadSize
  readonly look: string | null
  /** The look is a reference that can be looked up. */
  readonly lookKnown: boolean
  readonly text: string
  readonly pr?: number
  readonly fold: boolean
  readonly z: number
  readonly t: string
  /** Shrinks the text until its widest line fits. */
  readonly fit?: true
  readonly tsz?: 's' | 'l' | 'xl'
  /** One letter for each paragraph: l, c or r. */
  readonly al?: string
}

export interface PadPlace {
  readonly where: 'cover' | 'page' | 'desk'
  readonly at: PageKey
  readonly pg?: 'd' | 'w' | 'i' | 'i2' | 'c'
  readonly pk?: number
  readonly x?: number
  readonly y?: number
  readonly spot?: DaySpot
  /** On the desk: at a spot of its own or in the row of slots. */
  readonly place?: 'loc' | 'slot'
  readonly side?: 'l' | 'r'
  readonly dx?: number
  readonly dy?: number
  /** It was put there on the memo page. */
  readonly onMemo?: true
  /** The placement cannot be read; the pad is shown on the desk of every day, so that it can be put back. */
  readonly lost: boolean
}

/** A pad as every view reads it. Nothing in the record can make it fail. */
export function normalizePad(record: ExtRecord): PadView {
  const { sz, look, text, pr, fold, z, t, fit, tsz, al } = record
  return {
    ...padPlaceOf(record.loc),
    sz: PAD_SIZES.find((size) => size === sz) ?? 'm',
    look: typeof look === 'string' ? look : null,
    lookKnown: typeof look === 'string' && look.indexOf('/') > 0,
    text: typeof text === 'string' ? text : '',
    ...(isPaperPercent(pr) ? { pr } : {}),
    fold: fold === true,
    z: Number.isInteger(z) ? (z as number) : 0,
    t: typeof t === 'string' ? t : '',
    ...(fit === true ? { fit } : {}),
    ...(tsz === 's' || tsz === 'l' || tsz === 'xl' ? { tsz } : {}),
    ...(typeof al === 'string' && /^l*[cr][lcr]*$/.test(al) ? { al } : {}),
  }
}

const LOST: PadPlace = { where: 'desk', at: 'pin', place: 'slot', lost: true }

function padPlaceOf(loc: unknown): PadPlace {
  if (!isRecord(loc) || typeof loc.at !== 'string') return LOST
  const { at, on, side, dx, dy, memo } = loc
  const onDay = isDayAnchor(at) || at === 'pin'
  if (on === 'page') {
    const page = pagePlaceOf(loc)
    if (page) return { where: page.pg === 'c' ? 'cover' : 'page', ...page, lost: false }
    return onDay ? { where: 'desk', at, place: 'slot', lost: false } : LOST
  }
  if (on !== 'desk' || !onDay) return LOST
  const free = (side === 'l' || side === 'r') && Number.isInteger(dx) && (dx as number) >= 0 && Number.isInteger(dy)
  if (!free) return { where: 'desk', at, place: 'slot', lost: false }
  const onMemo = isRecord(memo) && memo.dx === dx && memo.dy === dy && { onMemo: true as const }
  return { where: 'desk', at, place: 'loc', side, dx: dx as number, dy: dy as number, ...onMemo, lost: false }
}

type PagePlace = Required<Pick<PadPlace, 'at' | 'x' | 'y'>> & { pg: NonNullable<PadPlace['pg']> } & Pick<
    PadPlace,
    'pk' | 'spot'
  >

/** The spot on paper, or null where one of its members does not fit the others. */
function pagePlaceOf(loc: ExtRecord): PagePlace | null {
  const { at, x, y, pk } = loc
  if (typeof at !== 'string' || !Number.isInteger(x) || !Number.isInteger(y)) return null
  const pg = isDayAnchor(at)
    ? oneOf(loc.pg ?? 'd', ['d', 'w'])
    : isInsertAnchor(at)
      ? oneOf(loc.pg ?? 'i', ['i', 'i2'])
      : at === 'cover'
        ? oneOf(loc.pg, ['c'])
        : null
  if (!pg) return null
  const spot = daySpotOf(loc)
  return {
    at,
    pg,
    x: x as number,
    y: y as number,
    ...(Number.isInteger(pk) && (pk as number) > 0 && { pk: pk as number }),
    ...(spot && { spot }),
  }
}

export function daySpotOf({ x, y, spot }: ExtRecord): DaySpot | null {
  if (!isRecord(spot) || spot.x !== x || spot.y !== y) return null
  const { dx, dy, day } = spot
  if (!Number.isInteger(dx) || !Number.isInteger(dy)) return null
  return { dx: dx as number, dy: dy as number, ...(typeof day === 'string' && { day }) }
}

function oneOf<Word extends string>(value: unknown, words: readonly Word[]): Word | null {
  return words.find((word) => word === value) ?? null
}

function isDayAnchor(at: string): boolean {
  return at.startsWith('d:') && isDayKey(at.slice(2))
}

function isInsertAnchor(at: string): boolean {
  return at.startsWith('i:') && at.length > 2
}

export interface DecoView {
  /** False when the placement cannot be read. */
  readonly drawn: boolean
  readonly at: PageKey
  readonly pg?: 'd' | 'w' | 'i' | 'i2' | 'c'
  readonly pk?: number
  readonly x: number
  readonly y: number
  readonly spot?: DaySpot
  readonly k: string | null
  readonly s: number
  readonly r: number
  readonly pr?: number
  readonly z: number
  readonly t: string
}

export function normalizeDeco(record: ExtRecord): DecoView {
  const place = isRecord(record.loc) ? pagePlaceOf(record.loc) : null
  const { k, s, r, pr, z, t } = record
  return {
    drawn: place !== null,
    ...(place ?? { at: '', x: 0, y: 0 }),
    k: typeof k === 'string' ? k : null,
    s: wholeWithin(s, 50, 200) ?? 100,
    r: wholeWithin(r, -180, 180) ?? 0,
    ...(isPaperPercent(pr) ? { pr } : {}),
    z: Number.isInteger(z) ? (z as number) : 0,
    t: typeof t === 'string' ? t : '',
  }
}

function isPaperPercent(value: unknown): value is number {
  return typeof value === 'number' && wholeWithin(value, 20, 200) === value
}

/** The number brought into its range; null when it is none. */
function wholeWithin(value: unknown, min: number, max: number): number | null {
  if (typeof value !== 'number' || !Number.isFinite(value)) return null
  return Math.min(Math.max(roundHalfAway(value), min), max)
}

// Placements

const DESK_KEYS = ['at', 'on', 'side', 'dx', 'dy', 'memo']
const PAGE_KEYS = ['at', 'on', 'pg', 'pk', 'x', 'y', 'spot']

/** The new placement. Members that are no placement stay while the item remains on the same surface. */
export function mergeLoc(before: unknown, loc: PadLoc): PadLoc {
  const keys = loc.on === 'desk' ? DESK_KEYS : PAGE_KEYS
  const merged: Record<string, unknown> = {}
  if (isRecord(before) && (before.on === 'desk') === (loc.on === 'desk'))
    for (const key of Object.keys(before)) if (!keys.includes(key)) merged[key] = before[key]
  for (const key of keys) merged[key] = loc[key as keyof PadLoc]
  return sorted(merged) as unknown as PadLoc
}

export function moveLocTo(loc: PadLoc, at: PageKey): PadLoc {
  return mergeLoc(loc, { ...loc, at })
}

export function sameLoc(a: PadLoc, b: PadLoc): boolean {
  return canonicalJson(a) === canonicalJson(b)
}

function sorted(record: Record<string, unknown>): Record<string, unknown> {
  const entries = Object.entries(record).filter(([key, value]) => value !== undefined && key !== '__proto__')
  return Object.fromEntries(entries.sort(([a], [b]) => compareText(a, b)))
}

// Writing

export type AddResult =
  | { readonly ok: true; readonly ns: string; readonly id: string }
  | { readonly ok: false; readonly refused: 'badName' | 'exists' | 'monthFull' }

export function addPad(data: PlannerDraft, ns: string, id: string, pad: PadRecord): AddResult {
  const { loc, sz, look, text, t, fold, z, pr } = pad
  return add(data, PAD_NS_RE, ns, id, {
    loc: mergeLoc(null, loc),
    sz,
    look,
    text,
    t,
    ...(fold === true ? { fold } : {}),
    ...(Number.isInteger(z) ? { z } : {}),
    ...(isPaperPercent(pr) ? { pr } : {}),
  })
}

export function addDeco(data: PlannerDraft, ns: string, id: string, deco: DecoRecord): AddResult {
  const { loc, k, s, t, r, z, pr } = deco
  const turn = wholeWithin(r, -180, 180)
  return add(data, DECO_NS_RE, ns, id, {
    loc: sorted({ ...loc }),
    k,
    ...(s === undefined ? {} : { s }),
    t,
    ...(turn ? { r: turn } : {}),
    ...(Number.isInteger(z) ? { z } : {}),
    ...(isPaperPercent(pr) ? { pr } : {}),
  })
}

function add(data: PlannerDraft, names: RegExp, ns: string, id: string, record: ExtRecord): AddResult {
  if (!names.test(ns) || id === KEEP_ID) return { ok: false, refused: 'badName' }
  if (extRecord(data, ns, id)) return { ok: false, refused: 'exists' }
  if (!namespaceFits(data, ns)) return { ok: false, refused: 'monthFull' }
  extSet(data, ns, id, record)
  return { ok: true, ns, id }
}

/** Merges fields into a pad or sticker; null removes one. False when it is gone. */
export function patchPadRecord(data: PlannerDraft, ns: string, id: string, patch: ExtRecord): boolean {
  if (id === KEEP_ID || !extRecord(data, ns, id)) return false
  extPatch(data, ns, id, nullsRemoved(deepCopy(patch)))
  return true
}

export function removePadRecord(data: PlannerDraft, ns: string, id: string): boolean {
  if (id === KEEP_ID || !extRecord(data, ns, id)) return false
  extRemove(data, ns, id)
  return true
}

/** Text that is being typed into a pad. */
export interface PadDraft {
  readonly ns: string
  readonly id: string
  readonly text: string
  /** The pad as it was last seen. */
  readonly last: ExtRecord
}

export type PadEditTarget =
  | { readonly kind: 'patch'; readonly ns: string; readonly id: string; readonly patch: { readonly text: string } }
  | {
      readonly kind: 'make'
      readonly ns: string
      readonly id: string
      readonly record: ExtRecord
      readonly notice: 'keptDraft'
    }

/** Where typed text goes: into its pad, or into a new one when the pad was deleted meanwhile, so that no word is lost. */
export function padEditTarget(
  data: HasExt,
  draft: PadDraft,
  now: Date,
  newId: string,
  timeZone?: string,
): PadEditTarget {
  if (extRecord(data, draft.ns, draft.id))
    return { kind: 'patch', ns: draft.ns, id: draft.id, patch: { text: draft.text } }
  const record = { ...deepCopy(draft.last), text: draft.text, t: toIsoSeconds(now) }
  return { kind: 'make', ns: padNamespaceAt(now, timeZone), id: newId, record, notice: 'keptDraft' }
}
