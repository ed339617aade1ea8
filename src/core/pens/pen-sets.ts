// The pen sets of a planner. One is in use; the others wait with their pens, and what was painted with them keeps its look.

import { isRecord } from '../base/json.ts'
import { remembered } from '../base/produce.ts'
import { rememberedFor } from '../base/remember.ts'
import { compareText } from '../base/text.ts'
import { keysOf } from '../base/tables.ts'
import { extEntries, extNamespace, extPatch, extRecord, extRemove, extSet } from '../records/ext-bag.ts'
import type { Category, Day, ExtBag, ExtRecord, IsoTime, PlannerData, PlannerDraft } from '../records/types.ts'
import {
  currentPenBlock,
  effectivePens,
  MAX_CATEGORIES,
  PEN_SETS,
  penBlockOf,
  PENS_KNOWN,
  PENS_RETIRED,
  readPen,
  restingPens,
  retirePen,
  storedPens,
} from './pens.ts'
import type { SetPen, SharedPenSet } from './shared-pen-sets.ts'

export interface PenSet {
  readonly id: string
  readonly name: string
  /** The first id of the set's block of pen ids. */
  readonly base: number
  readonly pens: readonly Category[]
  /** The set of the library that it was copied from. */
  readonly src?: string
  readonly t: IsoTime
}

const STATE = 'pen-set-state'
const NEXT_BLOCK = 1000

/** The planner's own sets. Pens that another device added to a set meanwhile are in them too. */
export function readPenSets(data: PlannerData): readonly PenSet[] {
  const retired = new Set(storedPens(data, PENS_RETIRED).map(([pen]) => pen.id))
  const known = storedPens(data, PENS_KNOWN)
    .map(([pen]) => pen)
    .filter((pen) => !retired.has(pen.id))
  return extEntries(data, PEN_SETS)
    .flatMap(([id, record]): PenSet[] => {
      const { name, base, pens, src, t } = record
      if (typeof name !== 'string' || !Number.isInteger(base) || !Array.isArray(pens)) return []
      const own = pens.flatMap((pen: unknown) => (isRecord(pen) ? (readPen(pen.id, pen) ?? []) : []))
      const ids = new Set(own.map((pen) => pen.id))
      return [
        {
          id,
          name,
          base: base as number,
          pens: [...own, ...known.filter((pen) => penBlockOf(pen.id) === base && !ids.has(pen.id))],
          ...(typeof src === 'string' ? { src } : {}),
          t: typeof t === 'string' ? t : '',
        },
      ]
    })
    .sort((a, b) => a.base - b.base || compareText(a.id, b.id))
}

/** The set whose pens are in use. */
export function activePenSetOf(data: PlannerData): PenSet | null {
  const block = currentPenBlock(data)
  const sets = readPenSets(data).filter((set) => set.base === block)
  const active = extRecord(data, STATE, 'active')?.id
  return sets.find((set) => set.id === active) ?? sets[0] ?? null
}

/** What a pane about pens shows of a planner beside its pens. The same object until one of its parts changes. */
export interface PenLibrary {
  readonly sets: readonly PenSet[]
  readonly active: string | null
  /** Pens that can be taken up again. */
  readonly resting: readonly Category[]
}

export const penLibraryOf: (data: PlannerData) => PenLibrary = rememberedFor(
  (data) => [data.prefs.categories, ...[PEN_SETS, STATE, PENS_RETIRED, PENS_KNOWN].map((ns) => extNamespace(data, ns))],
  (data) => ({ sets: readPenSets(data), active: activePenSetOf(data)?.id ?? null, resting: restingPens(data) }),
)

function copyPens(pens: readonly Category[]): Category[] {
  return pens.map(({ id, name, hex, counts }) => ({ id, name, hex, counts }))
}

/** Writes the pens in use into their set. Runs after every change of the pens. */
export function syncActivePenSet(data: PlannerDraft): void {
  const active = activePenSetOf(data)
  if (active) extPatch(data, PEN_SETS, active.id, { pens: copyPens(data.prefs.categories) })
}

/** The pens in use as a set of its own, when they belong to none. */
function keepCurrentPens(data: PlannerDraft, name: string, makeId: () => string, t?: IsoTime): string {
  const active = activePenSetOf(data)
  if (active) {
    syncActivePenSet(data)
    return active.id
  }
  const id = makeId()
  extSet(data, PEN_SETS, id, {
    name,
    base: currentPenBlock(data),
    pens: copyPens(data.prefs.categories),
    ...(t ? { t } : {}),
  })
  return id
}

/** Takes up another set; the pens in use are kept in theirs, made under the name when they have none. */
export function switchPenSetIn(data: PlannerDraft, id: string, previousName: string, makeId: () => string): boolean {
  const set = readPenSets(data).find((one) => one.id === id)
  if (!set?.pens.length || activePenSetOf(data)?.id === id) return false
  keepCurrentPens(data, previousName, makeId)
  data.prefs.categories = copyPens(set.pens.slice(0, MAX_CATEGORIES))
  extSet(data, STATE, 'active', { id })
  return true
}

function samePens(a: readonly SetPen[], b: readonly SetPen[]): boolean {
  return (
    a.length === b.length &&
    a.every((pen, i) => pen.name === b[i]!.name && pen.hex === b[i]!.hex.toUpperCase() && pen.counts === b[i]!.counts)
  )
}

/** Makes a set of the library the planner's pens. Answers whether there was anything to do. */
export function applyPenSet(
  data: PlannerDraft,
  set: SharedPenSet,
  newId: string,
  previousName: string,
  makeId: () => string,
  time: IsoTime,
): boolean {
  const source = { name: set.name, src: set.id }
  if (samePens(data.prefs.categories, set.pens)) {
    if (activePenSetOf(data)?.src) return false
    const id = keepCurrentPens(data, set.name, () => newId, time)
    extPatch(data, PEN_SETS, id, source)
    extSet(data, STATE, 'active', { id })
    return true
  }
  const known = readPenSets(data).find((own) => samePens(own.pens, set.pens))
  if (known) {
    if (!known.src) extPatch(data, PEN_SETS, known.id, { src: set.id })
    return switchPenSetIn(data, known.id, previousName, makeId)
  }
  const base = penBlockOf(Math.max(0, ...effectivePens(data).map((pen) => pen.id))) + NEXT_BLOCK
  extSet(data, PEN_SETS, newId, { ...source, base, pens: numberedPens(set.pens, base), t: time })
  return switchPenSetIn(data, newId, previousName, makeId)
}

function numberedPens(pens: readonly SetPen[], base: number): Category[] {
  return pens
    .slice(0, MAX_CATEGORIES)
    .map(({ name, hex, counts }, i) => ({ id: base + i, name, hex: hex.toUpperCase(), counts }))
}

/** Every pen id in a day's cells and tasks. */
const pensOfDay = remembered(
  (day: Day): ReadonlySet<number | undefined> => new Set([...day.slots, ...day.tasks.map((task) => task.cat)]),
)

export function isPenUsed(data: PlannerData, id: number): boolean {
  return keysOf(data.days).some((day) => pensOfDay(data.days[day]!).has(id))
}

/** Removes a set that is not in use. Its pens stay where something was painted with them. */
export function removePenSetIn(data: PlannerDraft, id: string): boolean {
  const sets = readPenSets(data)
  const set = sets.find((one) => one.id === id)
  if (!set || activePenSetOf(data)?.id === id) return false
  const others = sets.filter((one) => one.id !== id).flatMap((one) => one.pens)
  const kept = new Set([...data.prefs.categories, ...others].map((pen) => pen.id))
  for (const pen of set.pens)
    if (!kept.has(pen.id) && !extRecord(data, PENS_RETIRED, String(pen.id)) && isPenUsed(data, pen.id))
      retirePen(data, pen)
  extRemove(data, PEN_SETS, id)
  return true
}

/** Takes a resting pen up again, at the end of the list unless a place is given. */
export function restoreRetiredPen(data: PlannerDraft, id: number, at?: number): boolean {
  const pen = restingPens(data).find((one) => one.id === id)
  if (!pen || data.prefs.categories.length >= MAX_CATEGORIES) return false
  data.prefs.categories.splice(at ?? data.prefs.categories.length, 0, { ...pen })
  extRemove(data, PENS_RETIRED, String(id))
  syncActivePenSet(data)
  return true
}

/** What a new planner that starts with a set of the library holds. */
export function penSetExtForNewPlanner(set: SharedPenSet, id: string, time: IsoTime): ExtBag {
  const record: ExtRecord = { name: set.name, base: 0, pens: numberedPens(set.pens, 0), src: set.id, t: time }
  return { [PEN_SETS]: { [id]: record }, [STATE]: { active: { id } } }
}

/** A new planner draws with the pens of the set that it starts with, whatever it took over from another. */
export function takeChosenPens(data: PlannerDraft): void {
  const id = extRecord(data, STATE, 'active')?.id
  const set = readPenSets(data).find((one) => one.id === id)
  if (set?.pens.length) data.prefs.categories = copyPens(set.pens.slice(0, MAX_CATEGORIES))
}
