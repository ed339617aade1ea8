// Where a move leads: to the next page, to today, to another kind of page.
import { addDaysToKey, isDayKey } from '../../core/calendar/day-key.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import type { PeriodSource } from '../../core/calendar/period.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import {
  type BookRange,
  bookRange,
  clampDayToBook,
  clampWeekToBook,
  dayOr,
  effectiveSlot,
  hasSlot,
  nearestSlot,
  isHidden,
  MAX_STEPS,
  monthPages,
  nearestShownDay,
  pageIndexOf,
  pageIndexRange,
  type PagePosition,
  positionAtIndex,
  slotsAround,
  weekOf,
  weekPages,
  withSlot,
} from './position.ts'

type Book = PeriodSource | null | undefined

export const todayKey = (): DayKey => formatDayKey(new Date())

/** Whether the step stays among the pages of the same day, week or month. */
function staysInSlots(position: PagePosition, n: number): boolean {
  if (Math.abs(n) !== 1 || (position.kind !== 'monthly' && position.front !== null)) return false
  return hasSlot(position.kind, position.day, effectiveSlot(position) + n)
}

/** The index that a move leads to. A single step goes over hidden days. */
function targetIndex(
  position: PagePosition,
  n: number,
  range: BookRange | null,
  today: DayKey,
): { index: number; from: number; skipped: boolean } {
  const [lowest, highest] = pageIndexRange(position.kind, range)
  const from = pageIndexOf(position, range, today)
  let index = from + n
  if (position.kind === 'daily' && Math.abs(n) === 1) {
    const origin = range?.start ?? today
    const hides = () =>
      index >= lowest && index <= highest && !(range && index < 0) && isHidden(addDaysToKey(origin, index))
    for (let step = 0; step < MAX_STEPS && hides(); step++) index += n
  }
  return { index, from, skipped: index !== from + n }
}

/** The position `n` pages further, or the very same position when there is none. */
export function movePosition(position: PagePosition, n: number, book: Book, today: DayKey = todayKey()): PagePosition {
  if (staysInSlots(position, n)) return withSlot(position, effectiveSlot(position) + n)
  const range = bookRange(book)
  const [lowest, highest] = pageIndexRange(position.kind, range)
  const { index, from, skipped } = targetIndex(position, n, range, today)
  const kept = Math.min(Math.max(index, lowest), highest)
  if (kept === from || (skipped && kept !== index)) return position
  const target = positionAtIndex(position, kept, range, today)
  return target.front !== null || Math.abs(n) !== 1 ? target : withSlot(target, arrivalSlot(target, n))
}

/** Forward a step arrives at the first page of a day, week or month, backward at the last. */
function arrivalSlot({ kind, day }: PagePosition, n: number): number {
  if (kind === 'daily') return n > 0 ? 0 - slotsAround(day).before : slotsAround(day).after
  return n > 0 ? 0 : (kind === 'weekly' ? weekPages() : monthPages()) - 1
}

export function canMovePosition(position: PagePosition, n: number, book: Book, today: DayKey = todayKey()): boolean {
  if (staysInSlots(position, n)) return true
  const range = bookRange(book)
  const [lowest, highest] = pageIndexRange(position.kind, range)
  const { index } = targetIndex(position, n, range, today)
  return index >= lowest && index <= highest
}

/** The page of another kind that shows the nearest moment. */
export function switchKindPosition(
  position: PagePosition,
  kind: PageKind,
  book: Book,
  today: DayKey = todayKey(),
): PagePosition {
  const { day, week } = position
  if (kind === position.kind) return position
  const range = bookRange(book)
  if (position.front !== null && range && kind !== 'monthly')
    return positionAtIndex({ kind, day, week, front: null }, pageIndexOf(position, range, today), range, today)
  const shown = position.front !== null ? (range?.start ?? today) : dayShown(position, today)
  if (kind === 'monthly')
    return { kind, day: position.kind === 'daily' ? shown : clampDayToBook(shown, range), week, front: null }
  if (kind === 'weekly') return { kind, day, week: clampWeekToBook(shown, range), front: null }
  return { kind, day: nearestShownDay(clampDayToBook(shown, range), range), week, front: null }
}

/** The day that a position stands for: of a week the one that was shown or pressed there last, else today, else its first. */
function dayShown({ kind, day, week }: PagePosition, today: DayKey): DayKey {
  if (kind !== 'weekly') return dayOr(day, today)
  const first = weekOf(dayOr(week, today))
  return [day, today].find((each) => isDayKey(each) && weekOf(each) === first) ?? first
}

/** Today's day and week; the kind stays. */
export function positionAtToday({ kind }: PagePosition, book: Book, today: DayKey = todayKey()): PagePosition {
  const range = bookRange(book)
  return {
    kind,
    day: nearestShownDay(clampDayToBook(today, range), range),
    week: clampWeekToBook(today, range),
    front: null,
  }
}

/** Today's page of the position's kind; what the kind does not show stays. */
export function todayPositionOf(position: PagePosition, book: Book, today: DayKey = todayKey()): PagePosition {
  const at = positionAtToday(position, book, today)
  if (position.kind === 'weekly') return { ...at, day: position.day }
  return position.kind === 'daily' ? { ...at, week: position.week } : at
}

/** The position kept inside the planner, on a page that is there; the very same one when it is. */
export function clampPositionToBook(position: PagePosition, book: Book, today: DayKey = todayKey()): PagePosition {
  const range = bookRange(book)
  const { kind, front } = position
  if (!range) return front === null ? position : { ...position, front: null }
  if (front !== null) {
    const [day, week] = [range.start, weekOf(range.start)]
    return day === position.day && week === position.week ? position : { kind, day, week, front }
  }
  const day = nearestShownDay(clampDayToBook(dayOr(position.day, today), range), range)
  const week = clampWeekToBook(dayOr(position.week, today), range)
  const slot = nearestSlot(position)
  if (day !== position.day) return { kind, day, week, front }
  return week === position.week && slot === (position.slot ?? 0) ? position : withSlot({ kind, day, week, front }, slot)
}
