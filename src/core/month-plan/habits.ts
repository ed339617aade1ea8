// The month's habits as they stand on the page of one day.

import { rememberedFor } from '../base/remember.ts'
import { civilOfKey } from '../calendar/day-key.ts'
import { normaliseHex } from '../page/colours.ts'
import { extBagOf, extPatch, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { Category, DayKey, PlannerDraft } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import { monthPlanOf } from './plan.ts'

export const habitText = textTable({
  shown: ['일간에 습관 보이기', 'Show Habits on Daily Pages'],
  hint: [
    '누르면 이 날 습관 체크 — 월간 HABIT TRACKER 에 같이 적혀요',
    'Click to check this habit for the day — the monthly Habit Tracker shows it too',
  ],
  day: ['{name}, {month}월 {day}일', '{name}, {month|month} {day}'],
  dayDone: ['{name}, {month}월 {day}일, 함', '{name}, {month|month} {day}, done'],
})

/**
 * Slots keep their numbers from the month plan, so a list may have gaps: with rows 1 and 3 named,
 * the entries carry slots 1 and 3.
 */
export interface HabitEntry {
  readonly slot: number
  readonly name: string
  readonly color: number
  /** Kept on this day. */
  readonly on: boolean
}

/**
 * Shown is the default: a missing record or any `v` other than the number 0 counts as shown.
 */
export function habitRowShown(data: HasExt): boolean {
  return extRecord(data, 'prefs', 'habitDaily')?.v !== 0
}

/**
 * Hiding stores `v: 0` beside whatever else the record holds. Showing takes `v` out again, and the
 * whole record when no other field is left, so the default is stored as absence.
 */
export function setHabitRowShownIn(data: PlannerDraft, shown: boolean): void {
  const record = extRecord(data, 'prefs', 'habitDaily')
  if (!shown) extSet(data, 'prefs', 'habitDaily', { ...record, v: 0 })
  else if (record && Object.keys(record).some((field) => field !== 'v'))
    extPatch(data, 'prefs', 'habitDaily', { v: undefined })
  else extRemove(data, 'prefs', 'habitDaily')
}

const daysOfBag = rememberedFor(
  (data: HasExt) => [extBagOf(data)],
  () => new Map<DayKey, readonly HabitEntry[]>(),
)
/**
 * One shared list, so that days without habits also get the same reference each time.
 */
const nothing: readonly HabitEntry[] = []

/** Habits with a name. The same list until something in the planner's bag changes. */
export function monthHabitsOf(data: HasExt, day: DayKey): readonly HabitEntry[] {
  const known = daysOfBag(data)
  let entries = known.get(day)
  if (!entries) known.set(day, (entries = readHabits(data, day)))
  return entries
}

function readHabits(data: HasExt, day: DayKey): readonly HabitEntry[] {
  const date = civilOfKey(day)
  if (!date || !habitRowShown(data)) return nothing
  // A row with ticked days but no name is still a habit of the month plan, so it has to be dropped
  // here. '2026-04-05' reads the plan of '2026-04'.
  const habits = monthPlanOf(data, day.slice(0, 7)).habits.filter(({ name }) => name.trim())
  return habits.length
    ? habits.map(({ slot, name, color, days }) => ({ slot, name, color, on: days.includes(date[2]) }))
    : nothing
}

const colours = ['#FFE45C', '#FFB3C7', '#9FE3C9', '#A9CBF5', '#D7B8F2', '#FFC48A', '#C5E38C']

/** The pen at the habit's place in the planner's list. */
export function habitHex(pens: readonly Pick<Category, 'hex'>[], color: number): string {
  // The planner's own pen comes first. Without one, the remainder keeps a large index within the
  // seven colours: 9 takes the one at 2.
  return normaliseHex(pens[color]?.hex ?? colours[color % colours.length]!)
}
