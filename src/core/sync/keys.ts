// The names of sync records. No planner file ever travels: each day, week and namespace is a record of its own, and the list of
// planners is the set of their "b/" records.
import { isUuid } from '../base/ids.ts'
import type { DayKey } from '../records/types.ts'

export type RecordKey = string

export type ParsedKey = { readonly kind: 'lib' } | { readonly kind: 'book'; readonly bookId: string } | PartKey

/** A record whose value lies in a planner's file. Only these travel as drafts. */
export type PartKey =
  | { readonly kind: 'prefs'; readonly bookId: string }
  | { readonly kind: 'day' | 'week'; readonly bookId: string; readonly date: DayKey }
  | { readonly kind: 'ext'; readonly bookId: string; readonly ns: string }

export type RecordKind = ParsedKey['kind']

/** A planner's own record is pushed last, so that another device finds its content there when it learns of it. */
export const recordKinds = {
  lib: { pushOrder: 0, bodyVersion: 1 },
  book: { pushOrder: 2, bodyVersion: 1 },
  prefs: { pushOrder: 0, bodyVersion: 2 },
  day: { pushOrder: 0, bodyVersion: 1 },
  week: { pushOrder: 0, bodyVersion: 1 },
  ext: { pushOrder: 1, bodyVersion: 1 },
} satisfies Record<RecordKind, { pushOrder: number; bodyVersion: number }>

/** The settings that belong to no planner. */
export const LIB_KEY = 'l'
export const EXT_NS_RE = /^[a-z][a-z0-9-]{0,31}$/
export const DATE_RE = /^\d{4}-\d{2}-\d{2}$/

export const bookKey = (id: string): RecordKey => `b/${id.toUpperCase()}`
export const prefsKey = (id: string): RecordKey => `p/${id.toUpperCase()}`
export const dayKey = (id: string, date: DayKey): RecordKey => `d/${id.toUpperCase()}/${date}`
export const weekKey = (id: string, date: DayKey): RecordKey => `w/${id.toUpperCase()}/${date}`
export const extKey = (id: string, ns: string): RecordKey => `e/${id.toUpperCase()}/${ns}`

export function parseKey(key: string): ParsedKey | null {
  if (key === LIB_KEY) return { kind: 'lib' }
  const [letter, bookId, rest, more] = key.split('/')
  if (more !== undefined || !isUuid(bookId) || bookId !== bookId.toUpperCase()) return null
  if (rest === undefined)
    return letter === 'b' ? { kind: 'book', bookId } : letter === 'p' ? { kind: 'prefs', bookId } : null
  if (letter === 'e') return EXT_NS_RE.test(rest) ? { kind: 'ext', bookId, ns: rest } : null
  if (letter !== 'd' && letter !== 'w') return null
  return DATE_RE.test(rest) ? { kind: letter === 'd' ? 'day' : 'week', bookId, date: rest } : null
}

export function isPartKey(key: ParsedKey | null): key is PartKey {
  return key !== null && key.kind !== 'lib' && key.kind !== 'book'
}

/** The key with its planner's id in upper case; null for anything that is no key. */
export function normalizeRecordKey(value: unknown): RecordKey | null {
  if (typeof value !== 'string') return null
  const key = value.slice(0, 2) + value.slice(2, 38).toUpperCase() + value.slice(38)
  return parseKey(key) ? key : null
}

export function validItemId(value: unknown): value is string {
  return typeof value === 'string' && value !== '' && value !== '__proto__'
}
