// Which timetable markers there are, in which order and under which names. The list belongs to the device and all its planners: it
// lies in the shared settings, one record for each marker.

import { isRecord, type PlainRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { compareText } from '../base/text.ts'
import { graphemesOf } from '../lettering/breaks.ts'
import type { Language } from '../texts/translate.ts'
import { isMarkerIcon } from './marker-pictures.ts'
import { BUILT_IN_MARKERS, type BuiltInMarker, isBuiltInMarker, isCustomMarkerKey, isMarkerKey } from './markers.ts'

export interface MarkerEntry {
  readonly key: string
  readonly custom: boolean
  /** Its own name; a built-in marker without one has that of the program. */
  readonly name: string | null
  readonly icon: string | null
  readonly order: number
  /**
   * Breaks ties between equal orders: the place among the built-in markers, and one shared rank
   * behind them for custom ones.
   */
  readonly rank: number
  /** Not offered any more; what was placed stays. */
  readonly hidden: boolean
  /** Its time stands under TOTAL TIME. */
  readonly total: boolean
  /** Stays in the list, so that its key is never used again and placed ones keep their look. */
  readonly deleted: boolean
}

export type MarkerCatalog = readonly MarkerEntry[]
/** The stored records by marker. */
export type MarkerItems = Readonly<Record<string, PlainRecord>>

export const MAX_MARKERS = 12
export const DEFAULT_MARKER_ICON = 'star'
export const MAX_MARKER_NAME = 10
const PREFIX = 'tmark.'
/**
 * The order of a custom marker whose record has none. It puts the marker behind built-in ones that
 * still have their default places.
 */
const CUSTOM_ORDER = 1000

const builtInNames: Readonly<Record<BuiltInMarker, Readonly<Record<Language, string>>>> = {
  meal: { ko: '밥', en: 'Meal' },
  exercise: { ko: '운동', en: 'Exercise' },
  sleep: { ko: '잠', en: 'Sleep' },
  move: { ko: '이동', en: 'Travel' },
}

/** One line of at most ten characters; null when nothing is left. */
export function sanitizeMarkerName(value: unknown): string | null {
  if (typeof value !== 'string') return null
  const line = value.replace(/[\r\n\t]+/g, ' ').trim()
  // Counts graphemes, so that a character made of several code points is not cut apart. The second
  // trim removes a blank left at the cut: "abcdefghi jk" becomes "abcdefghi".
  return graphemesOf(line).slice(0, MAX_MARKER_NAME).join('').trim() || null
}

export function extractMarkerItems(settings: PlainRecord): MarkerItems | null {
  const items = Object.entries(settings).flatMap(([name, record]): [string, PlainRecord][] => {
    const key = name.startsWith(PREFIX) ? name.slice(PREFIX.length) : ''
    // An empty record counts as no record. applyMarkerOpToSettings relies on this when it writes
    // one for a marker that lost its fields.
    return isMarkerKey(key) && isRecord(record) && Object.keys(record).length ? [[key, record]] : []
  })
  return items.length ? Object.fromEntries(items) : null
}

export function parseMarkerCatalog(items: MarkerItems | null): MarkerCatalog {
  const records = items ?? {}
  // A stored order that is not a whole number is ignored, so the sort below never compares with
  // NaN.
  const orderOf = (record: PlainRecord, otherwise: number) =>
    Number.isInteger(record.o) ? (record.o as number) : otherwise
  const builtIn = BUILT_IN_MARKERS.map((key, place): MarkerEntry => {
    const record = isRecord(records[key]) ? records[key] : {}
    // Here t has three states: 1 counts the time, 0 does not, and without either the time counts
    // except for a meal. Built-in markers can be hidden but not deleted.
    return {
      key,
      custom: false,
      name: sanitizeMarkerName(record.n),
      icon: null,
      order: orderOf(record, place),
      rank: place,
      hidden: record.h === 1,
      total: record.t === 1 || (record.t !== 0 && key !== 'meal'),
      deleted: false,
    }
  })
  const custom = Object.entries(records).flatMap(([key, record]): MarkerEntry[] => {
    // A custom marker has no program name to fall back on, so a record without a usable name is
    // left out.
    const name = isCustomMarkerKey(key) && isRecord(record) ? sanitizeMarkerName(record.n) : null
    if (name === null) return []
    return [
      {
        key,
        custom: true,
        name,
        icon: isMarkerIcon(record.i) ? record.i : DEFAULT_MARKER_ICON,
        order: orderOf(record, CUSTOM_ORDER),
        rank: BUILT_IN_MARKERS.length,
        hidden: record.h === 1,
        total: record.t !== 0,
        deleted: record.x === 1,
      },
    ]
  })
  // The key decides last, so the result does not depend on the order of the stored records.
  return [...builtIn, ...custom].sort((a, b) => a.order - b.order || a.rank - b.rank || compareText(a.key, b.key))
}

export const BUILT_IN_MARKER_CATALOG = parseMarkerCatalog(null)

export const liveMarkers = (catalog: MarkerCatalog): MarkerCatalog => catalog.filter((entry) => !entry.deleted)

/** The markers that are offered; there is always one. */
export function visibleMarkers(catalog: MarkerCatalog): MarkerCatalog {
  const shown = liveMarkers(catalog).filter((entry) => !entry.hidden)
  // Meal is built in and therefore in every parsed catalog, even when its own record says hidden.
  return shown.length ? shown : catalog.filter((entry) => entry.key === 'meal')
}

// Names and totals

export function markerDisplayName({ key, name }: Pick<MarkerEntry, 'key' | 'name'>, language: Language): string {
  // A custom key without a name gives an empty text.
  return name ?? (isBuiltInMarker(key) ? builtInNames[key][language] : '')
}

/** A marker that the catalog does not know is a meal. */
export function markerNameOf(catalog: MarkerCatalog, key: string, language: Language): string {
  const entry = catalog.find((other) => other.key === key) ?? catalog.find((other) => other.key === 'meal')
  return markerDisplayName(entry ?? { key: 'meal', name: null }, language)
}

/**
 * The order of the totals line is fixed and does not follow the order of the menu. Custom markers
 * come after these, in catalog order.
 */
const builtInTotals: readonly string[] = ['sleep', 'exercise', 'move', 'meal']

export function markerTotalsOrder(catalog: MarkerCatalog): readonly string[] {
  // Hidden markers stay in, since those already placed still take up time; deleted ones drop out.
  const counting = liveMarkers(catalog).filter((entry) => entry.total)
  const keys = new Set(counting.map((entry) => entry.key))
  return [
    ...builtInTotals.filter((key) => keys.has(key)),
    ...counting.filter((entry) => entry.custom).map((entry) => entry.key),
  ]
}

/** "1h 30m", in every language. */
export function formatMarkerMinutes(minutes: number): string {
  const [h, m] = [Math.floor(minutes / 60), minutes % 60]
  // Zero minutes are written only when there are no hours: 60 gives "1h", 90 gives "1h 30m" and 0
  // gives "0m".
  return [h ? `${h}h` : '', m || !h ? `${m}m` : ''].filter(Boolean).join(' ')
}

export function markerTotalsText(
  catalog: MarkerCatalog,
  minutes: ReadonlyMap<string, number>,
  language: Language,
): string {
  return markerTotalsOrder(catalog)
    .flatMap((key) => {
      const time = minutes.get(key) ?? 0
      // A marker without time gives an empty list, which flatMap drops, so no separator is left
      // over.
      return time > 0 ? `${markerNameOf(catalog, key, language)} ${formatMarkerMinutes(time)}` : []
    })
    .join(' · ')
}

// Edits

export type MarkerOp =
  | { readonly op: 'add'; readonly key: string; readonly name: string; readonly icon: string }
  | { readonly op: 'rename'; readonly key: string; readonly name: string }
  | { readonly op: 'icon'; readonly key: string; readonly icon: string }
  | { readonly op: 'hide' | 'total'; readonly key: string; readonly on: boolean }
  | { readonly op: 'reorder'; readonly keys: readonly string[] }
  | { readonly op: 'remove'; readonly key: string }

/** The records after an edit; null when it is refused. */
export function applyMarkerOp(items: MarkerItems | null, op: MarkerOp): MarkerItems | null {
  const catalog = parseMarkerCatalog(items)
  const live = liveMarkers(catalog)
  if (op.op === 'reorder') {
    const known = live.map((entry) => entry.key)
    // Repeated, unknown and deleted keys fall away, and live markers that the request left out
    // follow in their old order. With a, b, c live, a request of c, c, z stores c, a, b as 0, 1,
    // 2.
    const listed = [...new Set(op.keys)].filter((key) => known.includes(key))
    const order = [...listed, ...known.filter((key) => !listed.includes(key))]
    return order.reduce((result, key, place) => patched(result, key, { o: place }), items ?? {})
  }
  // Searched among deleted markers too, so that adding refuses a key that was used before.
  const entry = catalog.find((other) => other.key === op.key)
  const patch = (fields: PlainRecord) => patched(items ?? {}, op.key, fields)
  switch (op.op) {
    case 'add': {
      const n = sanitizeMarkerName(op.name)
      // The limit counts built-in and hidden markers, but not deleted ones.
      if (n === null || entry || !isCustomMarkerKey(op.key) || live.length >= MAX_MARKERS) return null
      const i = isMarkerIcon(op.icon) ? op.icon : DEFAULT_MARKER_ICON
      // One more than the highest order in the catalog, deleted markers included, puts the new
      // marker last.
      return patch({ n, i, o: Math.max(...catalog.map((other) => other.order)) + 1 })
    }
    case 'rename': {
      const n = sanitizeMarkerName(op.name)
      if (!entry || (entry.custom && n === null)) return null
      // A built-in marker given its program name in either language stores no name, so it keeps
      // following the language. An empty name does the same.
      const isOwn = entry.custom || !Object.values(builtInNames[entry.key as BuiltInMarker]).includes(n ?? '')
      return patch({ n: isOwn ? (n ?? undefined) : undefined })
    }
    case 'icon':
      return entry?.custom && isMarkerIcon(op.icon) ? patch({ i: op.icon }) : null
    case 'hide': {
      const shown = live.filter((other) => !other.hidden)
      // Hiding the last visible marker is refused, so the menu never runs empty through this edit.
      const isLast = shown.length <= 1 && shown[0]?.key === op.key
      return !entry || (op.on && isLast) ? null : patch({ h: op.on ? 1 : undefined })
    }
    case 'total':
      // Off is stored as 0 and not removed, because a missing t would mean the default, which is
      // on for all but a meal.
      return entry ? patch({ t: op.on ? 1 : 0 }) : null
    case 'remove':
      // The record stays with its name and icon and is only marked, which keeps the key taken.
      return entry?.custom && !entry.deleted ? patch({ x: 1, h: undefined }) : null
  }
}

function patched(items: MarkerItems, key: string, fields: PlainRecord): MarkerItems {
  // New fields win over old ones, and an undefined value removes its field. The given items are
  // not changed.
  const record = Object.entries({ ...items[key], ...fields }).filter(([, value]) => value !== undefined)
  const rest = Object.fromEntries(Object.entries(items).filter(([other]) => other !== key))
  return record.length ? { ...rest, [key]: Object.fromEntries(record) } : rest
}

/** The shared settings after an edit; null when it is refused. A marker without fields keeps an empty record. */
export function applyMarkerOpToSettings(settings: PlainRecord, op: MarkerOp): PlainRecord | null {
  const before = extractMarkerItems(settings) ?? {}
  const after = applyMarkerOp(before, op)
  if (!after) return null
  // Keys from both sides are compared, so a record that the edit dropped is noticed as well.
  const changed = Object.keys({ ...before, ...after }).filter((key) => !sameJson(before[key], after[key]))
  // Only changed markers are written. A dropped one becomes an empty record because the spread of
  // the old settings would otherwise bring its old fields back.
  return { ...settings, ...Object.fromEntries(changed.map((key) => [PREFIX + key, after[key] ?? {}])) }
}

/**
 * Draws until a key is free, so random must vary between calls. With values from 0 up to but not
 * including 1 it gives eight hex digits: 0.5 becomes c-80000000.
 */
export function newCustomMarkerKey(used: readonly string[], random: () => number): string {
  for (;;) {
    const digits = Math.floor(random() * 2 ** 32).toString(16)
    const key = `c-${digits.padStart(8, '0').slice(-8)}`
    if (!used.includes(key)) return key
  }
}
