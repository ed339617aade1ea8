// Edits of the highlighter pens. What was painted keeps its look: a pen that leaves the list is remembered with its colour.
import { normalizeHex } from '../records/planner.ts'
import type { Category, Day, DayKey, PlannerData, PlannerDraft } from '../records/types.ts'
import {
  effectivePens,
  MAX_CATEGORIES,
  nextPenId,
  type Pen,
  refreshKnownPen,
  rememberKnownPen,
  retirePen,
} from '../pens/pens.ts'
import { isPenUsed, syncActivePenSet } from '../pens/pen-sets.ts'
import { translate } from '../texts/translate.ts'
import { removeWhere } from './day.ts'

export type PenChange = Partial<Omit<Category, 'id'>>

const NEW_PEN_HEX = 'B9E4A8'
const MINUTES_OF_SLOT = 10

/** A pen at the end of the list; null when there are as many as a planner takes. */
export function addPenIn(data: PlannerDraft, name = translate('새 형광펜'), hex = NEW_PEN_HEX): number | null {
  if (data.prefs.categories.length >= MAX_CATEGORIES) return null
  const pen: Category = { id: nextPenId(data), name, hex: normalizeHex(hex) ?? NEW_PEN_HEX, counts: true }
  data.prefs.categories.push({ ...pen })
  rememberKnownPen(data, pen)
  syncActivePenSet(data)
  return pen.id
}

/** Changes a pen wherever it was used. */
export function updatePenIn(data: PlannerDraft, id: number, change: PenChange): void {
  const pen = data.prefs.categories.find((other) => other.id === id)
  if (!pen) return
  Object.assign(pen, readable(change))
  refreshKnownPen(data, pen)
  syncActivePenSet(data)
}

/** A colour that could not be read again would cost the pen its colour. */
function readable({ name, hex, counts }: PenChange): PenChange {
  const colour = hex === undefined ? null : normalizeHex(hex)
  return {
    ...(name === undefined ? {} : { name }),
    ...(colour ? { hex: colour } : {}),
    ...(counts === undefined ? {} : { counts }),
  }
}

/** Puts a new pen in the place of one, so that old days keep their colour; null when there is no such pen. */
export function forkPenIn(data: PlannerDraft, id: number, change: PenChange): number | null {
  const at = data.prefs.categories.findIndex((other) => other.id === id)
  if (at < 0) return null
  const old = { ...data.prefs.categories[at]! }
  const pen: Category = { ...old, ...readable(change), id: nextPenId(data) }
  data.prefs.categories[at] = { ...pen }
  retirePen(data, old, pen.id)
  rememberKnownPen(data, pen)
  syncActivePenSet(data)
  return pen.id
}

/** "forward" leaves what is painted already alone. Answers the id that the pen has afterwards. */
export function editPenIn(data: PlannerDraft, id: number, change: PenChange, scope: 'all' | 'forward'): number {
  if (scope === 'forward' && isPenUsed(data, id)) return forkPenIn(data, id, change) ?? id
  updatePenIn(data, id, change)
  return id
}

/** The last pen stays. */
export function removePenIn(data: PlannerDraft, id: number): void {
  const pen = data.prefs.categories.find((other) => other.id === id)
  if (!pen || data.prefs.categories.length <= 1) return
  retirePen(data, pen)
  removeWhere(data.prefs.categories, (other) => other.id === id)
  syncActivePenSet(data)
}

/** Moves the pens at these places, together, before the one that stands at `to`. */
export function movePensIn(data: PlannerDraft, places: readonly number[], to: number): void {
  const pens = [...data.prefs.categories]
  const moving = new Set(places.filter((place) => place in pens))
  if (!moving.size) return
  const rest = pens.filter((_, place) => !moving.has(place))
  const before = [...moving].filter((place) => place < to).length
  const at = Math.min(Math.max(to - before, 0), rest.length)
  data.prefs.categories = rest.toSpliced(at, 0, ...pens.filter((_, place) => moving.has(place)))
  syncActivePenSet(data)
}

/** The minutes painted on a day: with one pen, or with all whose time counts. */
export function penUseCount(day: Pick<Day, 'slots'>, pens: readonly Category[], id?: number): number {
  const counted = new Set(id === undefined ? pens.filter((pen) => pen.counts).map((pen) => pen.id) : [id])
  return day.slots.filter((slot) => counted.has(slot)).length * MINUTES_OF_SLOT
}

/** The same for a stored day, with all pens that anything may be painted with. */
export function penUsedInDay(data: PlannerData, day: DayKey, id?: number): number {
  const pens: readonly Pen[] = effectivePens(data)
  return Object.hasOwn(data.days, day) ? penUseCount(data.days[day]!, pens, id) : 0
}
