// The library of pen sets, which all planners of the device share. A deleted set leaves a mark, so that it does not come
// back from another device.

import { isRecord } from '../base/json.ts'
import { compareText, cutCharacters, cutCodeUnits } from '../base/text.ts'
import { normalizeHex } from '../records/planner.ts'
import type { IsoTime } from '../records/types.ts'
import { MAX_PEN_NAME } from './new-pen.ts'
import { MAX_CATEGORIES } from './pens.ts'

export interface SetPen {
  readonly name: string
  readonly hex: string
  readonly counts: boolean
  /** It stays when others are taken out or added before it. */
  readonly key?: string
}

/** The pens of a set that nobody has changed yet are known by their places. */
export const withPenKeys = (pens: readonly SetPen[]) => pens.map((pen, at) => ({ ...pen, key: pen.key ?? String(at) }))

export interface SharedPenSet {
  readonly id: string
  readonly name: string
  readonly pens: readonly SetPen[]
  readonly t: IsoTime
}

/** The program-wide settings, of which the keys "penset.…" are read here. */
type Settings = Readonly<Record<string, unknown>>

const PREFIX = 'penset.'
const MAX_SHARED_PEN_SETS = 50
export const MAX_SET_NAME = 40

/**
 * By name. Of several with the same name and pens only the first is listed, or the one that somebody is editing: its new name may begin with
 * that of another.
 */
export function readSharedPenSets(settings: Settings, editedId: string | null = null): readonly SharedPenSet[] {
  const all = readAll(settings)
  const edited = all.find(({ id }) => id === editedId)
  const seen = new Set(edited && [contentKey(edited)])
  return all.filter((set) => {
    const key = contentKey(set)
    return set === edited || (!seen.has(key) && seen.add(key))
  })
}

/** A set as another window sends it; null when it could not stand in the library. */
export function readSharedPenSet(value: unknown): SharedPenSet | null {
  const [set] = isRecord(value) && typeof value.id === 'string' ? readAll({ [PREFIX + value.id]: value }) : []
  if (!set?.name.trim()) return null
  const pens = set.pens.map((pen) => ({ ...pen, name: cutCharacters(pen.name, MAX_PEN_NAME) }))
  return { ...set, name: cutCodeUnits(set.name, MAX_SET_NAME), pens }
}

function readAll(settings: Settings): SharedPenSet[] {
  return Object.entries(settings)
    .flatMap(([key, value]): SharedPenSet[] => {
      if (!key.startsWith(PREFIX) || !isRecord(value) || value.del || typeof value.name !== 'string') return []
      const pens = Array.isArray(value.pens) ? value.pens.map(readSetPen) : []
      if (!pens.length || pens.length > MAX_CATEGORIES || pens.includes(null)) return []
      const t = typeof value.t === 'string' ? value.t : ''
      return [{ id: key.slice(PREFIX.length), name: value.name, pens: pens as SetPen[], t }]
    })
    .sort((a, b) => compareText(a.name, b.name) || compareText(a.id, b.id))
}

function readSetPen(value: unknown): SetPen | null {
  if (!isRecord(value) || typeof value.name !== 'string' || typeof value.hex !== 'string') return null
  const hex = value.hex.startsWith('#') ? null : normalizeHex(value.hex)
  const { name, counts, key } = value
  return hex ? { name, hex, counts: counts !== false, ...(typeof key === 'string' && { key }) } : null
}

function contentKey({ name, pens }: Pick<SharedPenSet, 'name' | 'pens'>): string {
  return JSON.stringify([name, pens.map((pen) => [pen.name, pen.hex, pen.counts])])
}

/** The settings with the set; null when the name is blank, there are no pens, or the library is full. */
export function saveSharedPenSet(
  settings: Settings,
  id: string,
  name: string,
  pens: readonly SetPen[],
  time: IsoTime,
): Settings | null {
  const sets = readSharedPenSets(settings)
  const shown = cutCodeUnits(name.trim(), MAX_SET_NAME)
  if (!shown || !pens.length) return null
  if (sets.length >= MAX_SHARED_PEN_SETS && !sets.some((set) => set.id === id)) return null
  const kept = pens
    .slice(0, MAX_CATEGORIES)
    .map(({ name: own, hex, counts, key }) => ({ name: own, hex, counts, ...(key && { key }) }))
  return { ...settings, [PREFIX + id]: { name: shown, pens: kept, t: time } }
}

/** The ids of all sets with the same name and pens; the id alone when the library does not hold it. */
export function sameSharedPenSets(settings: Settings, id: string): readonly string[] {
  const sets = readAll(settings)
  const set = sets.find((one) => one.id === id)
  return set ? sets.filter((one) => contentKey(one) === contentKey(set)).map((one) => one.id) : [id]
}

export function withoutPenSets(settings: Settings, ids: readonly string[], time: IsoTime): Settings {
  return { ...settings, ...Object.fromEntries(ids.map((id) => [PREFIX + id, { del: 1, t: time }])) }
}

export const deleteSharedPenSet = (settings: Settings, id: string, time: IsoTime): Settings =>
  withoutPenSets(settings, sameSharedPenSets(settings, id), time)
