// What a person asks for about the planners on the shelf, from whichever window: checked here, then done by the store.
import { randomUuid } from '../../core/base/ids.ts'
import { dayStartIso, parseDayKey, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { type DateStyle } from '../../core/calendar/date-texts.ts'
import { setDateStyleIn } from '../../core/calendar/date-style.ts'
import { setThemeIn } from '../../core/edits/day.ts'
import { mergeExtPatch } from '../../core/records/ext-patch.ts'
import { compositionLimits } from '../../core/page-plan/composition.ts'
import { layoutFromPlan, type PagePlan } from '../../core/page-plan/page-plan.ts'
import { type CompositionPresetName, presetToRules } from '../../core/page-plan/presets.ts'
import { penSetExtForNewPlanner } from '../../core/pens/pen-sets.ts'
import type { SharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import type { DayKey, ExtBag } from '../../core/records/types.ts'
import { mayDelete } from '../../core/shelf/may-delete.ts'
import { usageCount } from '../../core/usage/usage.ts'
import { plannerStore } from '../planner-store.ts'

export interface PlannerWish {
  readonly name: string
  readonly start: DayKey
  /** Anything but a day leaves the planner without an end. */
  readonly end?: DayKey | null
  /** A cover colour, 0 to 8. */
  readonly cover: number
}

/** How a new planner is composed: by a plan, else by a preset. */
export interface Composition {
  readonly plan?: PagePlan
  readonly preset?: CompositionPresetName
  readonly weekendIncluded?: boolean
  /** The pens that it starts with. */
  readonly penSet?: SharedPenSet
  /** Records of a designed cover. */
  readonly coverExt?: ExtBag
  /** What the planner was made from, to be counted. */
  readonly usageSet?: string
}

/** Makes a planner and opens it. Answers its id, or null when the name or the first day is missing. */
export async function createPlanner(wish: PlannerWish, composition: Composition = {}): Promise<string | null> {
  const { name, start, end, cover } = wish
  const first = parseDayKey(start)
  if (!first || !name.trim()) return null
  usageCount(`book.create/${composition.usageSet ?? 'custom'}`)
  const last = parseDayKey(end)
  return plannerStore.createBook({
    name: name.trim(),
    start: first,
    cover,
    ext: composedExt(composition),
    ...(last && { end: last }),
  })
}

function composedExt({ plan, penSet, coverExt, ...preset }: Composition): ExtBag {
  const now = toIsoSeconds(new Date())
  const ids = Array.from({ length: compositionLimits.rules }, randomUuid)
  const rules = plan ? layoutFromPlan(plan, { ids, now }).ext : presetToRules({ ...preset, ids, now })
  const pens = penSet && penSetExtForNewPlanner(penSet, randomUuid(), now)
  return mergeExtPatch(mergeExtPatch(rules, pens), plan && coverExt) ?? {}
}

/** Changes what is given. False when that is an empty name or no first day; then nothing changes. */
export function updatePlanner(id: string, { name, start, end, cover }: Partial<PlannerWish>): boolean {
  const first = start === undefined ? undefined : parseDayKey(start)
  if (first === null || name?.trim() === '') return false
  const last = parseDayKey(end)
  plannerStore.updateBook(id, (book) => {
    if (name !== undefined) book.name = name.trim()
    if (cover !== undefined) book.cover = cover
    if (first) book.start = dayStartIso(first)
    if (last) book.end = dayStartIso(last)
    else if (end !== undefined) delete book.end
    if (book.end && Date.parse(book.end) < Date.parse(book.start)) book.end = book.start
  })
  return true
}

export function canDeletePlanner(id: string): boolean {
  const { library, unreadableBooks } = plannerStore.getState()
  return mayDelete(library.books, id, unreadableBooks)
}

/** For the settings: how the open planner writes its dates; no undo step, like everything there that only changes its look. */
export function setDateStyle(style: DateStyle): boolean {
  return plannerStore.applyLinked((data) => setDateStyleIn(data, style))
}

/** Every day goes back to the planner's colour. */
export function resetDayThemes(): boolean {
  const coloured = Object.entries(plannerStore.getState().data.days).filter(([, day]) => day.theme !== undefined)
  return plannerStore.applyLinked((data) => {
    for (const [day] of coloured) setThemeIn(data, day, null)
  })
}
