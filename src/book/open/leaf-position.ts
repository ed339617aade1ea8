// Between the pages that the window can be on and the leaves of the bound book.

import { isDayKey } from '../../core/calendar/day-key.ts'
import type { PeriodSource } from '../../core/calendar/period.ts'
import { bookSequence, type BookLeafRef, type BookSequence, type LeafPager } from '../../core/page-plan/leaves.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { bookRange, pageIndexOf, pageIndexRange, positionAtIndex, type PagePosition } from '../../store/nav/position.ts'

type Book = PeriodSource | null | undefined

/** The pages of a planner of one kind; null without a planner. */
export function sequenceOfBook(
  kind: PageKind,
  book: Book,
  hiddenDays: readonly DayKey[] = [],
  seq: LeafPager | null = null,
): BookSequence | null {
  if (!book) return null
  const [, last] = pageIndexRange(kind, bookRange(book))
  return bookSequence(kind, Number.isFinite(last) ? last : null, hiddenDayIndices(hiddenDays, book), seq)
}

/** Days as page indexes, rising; days before the planner are left out. */
export function hiddenDayIndices(days: readonly DayKey[], book: Book): number[] {
  const range = bookRange(book)
  return days
    .filter(isDayKey)
    .map((day) => pageIndexOf({ kind: 'daily', day, week: day, front: null }, range, todayKey()))
    .filter((index) => index >= 0)
    .toSorted((a, b) => a - b)
}

export function posToLeaf(position: PagePosition, book: Book): BookLeafRef | null {
  if (!book) return null
  const { kind, front, slot } = position
  if (front && kind !== 'monthly') return { type: front }
  const index = Math.max(0, pageIndexOf(position, bookRange(book), todayKey()))
  return slot ? { type: 'dated', index, slot } : { type: 'dated', index }
}

/** The page of a leaf; one without a page of its own leaves the window where it is. */
export function leafToPos(ref: BookLeafRef, base: PagePosition, book: Book): PagePosition {
  const at = (index: number) => positionAtIndex(base, index, bookRange(book), todayKey())
  if (ref.type === 'cover') return at(-2)
  if (ref.type === 'motto') return at(-1)
  if (ref.type !== 'dated') return base
  return ref.slot ? { ...at(ref.index), slot: ref.slot } : at(ref.index)
}

/** Names what a leaf shows: its day, week or month, or what kind of leaf it is. */
export function leafDay(ref: BookLeafRef | null, kind: PageKind, book: Book): string | null {
  if (ref?.type !== 'dated') return ref && ref.type
  const today = todayKey()
  const { day, week } = positionAtIndex(
    { kind, day: today, week: today, front: null },
    ref.index,
    bookRange(book),
    today,
  )
  if (kind === 'weekly') return week
  return kind === 'monthly' ? day.slice(0, 7) : day
}
