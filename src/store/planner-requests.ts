// What a person asks for about the planners on the shelf, from whichever window: checked here, then done by the store.
import { dayStartIso, parseDayKey } from '../core/calendar/localdates.ts'
import { type DateStyle } from '../core/calendar/datetexts.ts'
import { setDateStyleIn } from '../core/calendar/date-style.ts'
import { setThemeIn } from '../core/dayedits/day.ts'
import type { DayKey } from '../core/records/types.ts'
import { usageCount } from '../core/usage/usage.ts'
import { plannerStore } from './planner-store.ts'

export interface PlannerWish {
  readonly name: string
  readonly start: DayKey
  /** Anything but a day leaves the planner without an end. */
  readonly end?: DayKey | null
  /** A cover colour, 0 to 8. */
  readonly cover: number
}

/** Makes a planner and opens it. Answers its id, or null when the name or the first day is missing. */
export async function createPlanner({ name, start, end, cover }: PlannerWish): Promise<string | null> {
  const first = parseDayKey(start)
  if (!first || !name.trim()) return null
  usageCount('book.create/custom')
  const last = parseDayKey(end)
  return plannerStore.createBook({ name: name.trim(), start: first, cover, ...(last && { end: last }) })
}

/** False when the name or the first day is missing; then nothing changes. */
export function updatePlanner(id: string, { name, start, end, cover }: PlannerWish): boolean {
  const first = parseDayKey(start)
  if (!first || !name.trim()) return false
  const last = parseDayKey(end)
  plannerStore.updateBook(id, (book) => {
    Object.assign(book, { name: name.trim(), start: dayStartIso(first), cover })
    if (last) book.end = dayStartIso(last < first ? first : last)
    else delete book.end
  })
  return true
}

/** The last planner that is no sample stays. */
export function canDeletePlanner(id: string): boolean {
  const own = plannerStore.getState().userBooks()
  return own.length > (own.some((book) => book.id === id) ? 1 : 0)
}

/** How the open planner writes its dates; no undo step, like everything that only changes its look. */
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
