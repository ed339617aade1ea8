// The highlighter pens of a planner. A pen's id is in every cell and task it painted, so pens that are no longer in use are
// kept with their colours.

import { compareText } from '../base/text.ts'
import { rememberedFor } from '../base/remember.ts'
import { extEntries, extNamespace, type HasExt, extRecord, extSet } from '../records/ext-bag.ts'
import { normalizeHex } from '../records/planner.ts'
import type { Category, ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'

/** A planner holds at least one pen and at most this many. */
export const MAX_CATEGORIES = 12

export const PENS_RETIRED = 'pens-retired'
export const PENS_KNOWN = 'pens-known'
export const PEN_SETS = 'pen-sets'

/** The ids of one pen set share a block. */
const PEN_BLOCK = 1000

export interface Pen extends Category {
  /** Deleted, but painted with. */
  readonly retired?: true
  /** Replaced by a newer pen from some day on. */
  readonly earlier?: true
  /** Of a pen set that is not in use. */
  readonly inactive?: true
}

export function penBlockOf(id: number): number {
  return Math.floor(id / PEN_BLOCK) * PEN_BLOCK
}

/** The block of the pens in use. */
export function currentPenBlock(data: Pick<PlannerData, 'prefs'>): number {
  return penBlockOf(data.prefs.categories[0]?.id ?? 0)
}

/** A pen as the extension bag keeps it, under its id or in a list. Null when its id or colour cannot be read. */
export function readPen(id: unknown, record: ExtRecord): Category | null {
  const hex = normalizeHex(record.hex)
  if (!Number.isSafeInteger(id) || id === -1 || !hex) return null
  return {
    id: id as number,
    name: typeof record.name === 'string' ? record.name : '',
    hex,
    counts: record.counts !== false,
  }
}

/** Pens that are kept under their ids, with the records they come from, by id. */
export function storedPens(data: HasExt, ns: typeof PENS_RETIRED | typeof PENS_KNOWN): [Category, ExtRecord][] {
  return extEntries(data, ns)
    .flatMap(([id, record]): [Category, ExtRecord][] => {
      const pen = /^-?\d{1,9}$/.test(id) ? readPen(Number(id), record) : null
      return pen ? [[pen, record]] : []
    })
    .sort(([a], [b]) => a.id - b.id)
}

/** The pens of every stored set, sets by their block and id. */
function pensOfSets(data: HasExt): Category[] {
  return extEntries(data, PEN_SETS)
    .sort(([a, one], [b, other]) => Number(one.base) - Number(other.base) || compareText(a, b))
    .flatMap(([, record]) => (Array.isArray(record.pens) ? (record.pens as unknown[]) : []))
    .flatMap((pen) => (pen && typeof pen === 'object' ? (readPen((pen as ExtRecord).id, pen as ExtRecord) ?? []) : []))
}

/** The pens in use, then all others that something may be painted with. The list stays the same object while they do. */
export const effectivePens = rememberedFor(
  (data: PlannerData) => [
    data.prefs.categories,
    extNamespace(data, PENS_RETIRED),
    extNamespace(data, PEN_SETS),
    extNamespace(data, PENS_KNOWN),
  ],
  (data): readonly Pen[] => {
    const pens: Pen[] = [...data.prefs.categories]
    const ids = new Set(pens.map((pen) => pen.id))
    const add = (pen: Pen) => {
      if (!ids.has(pen.id)) pens.push(pen)
      ids.add(pen.id)
    }
    for (const [pen, { next }] of storedPens(data, PENS_RETIRED))
      add({ ...pen, retired: true, ...(Number.isInteger(next) ? { earlier: true } : {}) })
    for (const pen of pensOfSets(data)) add({ ...pen, inactive: true })
    for (const [pen] of storedPens(data, PENS_KNOWN)) add({ ...pen, inactive: true })
    return pens
  },
)

export function activePens(pens: readonly Pen[]): readonly Pen[] {
  return pens.filter((pen) => !pen.retired && !pen.inactive)
}

/** The pens that menus offer. */
export function usablePens(pens: readonly Pen[]): readonly Pen[] {
  return activePens(pens).filter((pen) => pen.name.trim() !== '')
}

/** Pens that can be taken up again: deleted ones that no newer pen replaced, and known ones of the set in use. */
export function restingPens(data: PlannerData): readonly Category[] {
  const current = new Set(data.prefs.categories.map((pen) => pen.id))
  const block = currentPenBlock(data)
  const retired = storedPens(data, PENS_RETIRED)
  const gone = new Set(retired.map(([pen]) => pen.id))
  return [
    ...retired.filter(([, { next }]) => !Number.isInteger(next)).map(([pen]) => pen),
    ...storedPens(data, PENS_KNOWN)
      .map(([pen]) => pen)
      .filter((pen) => !gone.has(pen.id) && penBlockOf(pen.id) === block),
  ].filter((pen) => !current.has(pen.id))
}

/** Never the id of a pen that anything was painted with. */
export function nextPenId(data: PlannerData): number {
  const block = currentPenBlock(data)
  const ids = effectivePens(data).flatMap((pen) => (penBlockOf(pen.id) === block ? pen.id : []))
  return Math.max(block - 1, ...ids) + 1
}

/** Keeps a pen that was made or changed, for devices whose list of pens did not hold it yet. */
export function rememberKnownPen(data: PlannerDraft, { id, name, hex, counts }: Category): void {
  extSet(data, PENS_KNOWN, String(id), { name, hex, counts })
}

/** Brings the kept form of a changed pen up to date, when there is one. */
export function refreshKnownPen(data: PlannerDraft, pen: Category): void {
  if (extRecord(data, PENS_KNOWN, String(pen.id))) rememberKnownPen(data, pen)
}

/** Keeps the look of a pen that leaves the list, and the id of the one that takes its place from now on. */
export function retirePen(data: PlannerDraft, { id, name, hex, counts }: Category, next?: number): void {
  extSet(data, PENS_RETIRED, String(id), { name, hex, counts, ...(next === undefined ? {} : { next }) })
}
