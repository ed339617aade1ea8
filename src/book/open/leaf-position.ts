// Between the pages that the window can be on and the leaves of the bound book.

import type { PeriodSource } from '../../core/calendar/period.ts'
import type { BookLeafRef } from '../../core/page-plan/leaves.ts'
import type { PageKind } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { bookRange, pageIndexOf, positionAtIndex, type PagePosition } from '../../store/nav/position.ts'

type Book = PeriodSource | null | undefined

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

/** The page of a leaf by itself, wherever the window is. */
export function positionOfLeaf(ref: BookLeafRef, kind: PageKind, book: Book): PagePosition {
  const start = bookRange(book)?.start ?? todayKey()
  return leafToPos(ref, { kind, day: start, week: start, front: null }, book)
}

/** Names what a leaf shows: its day, week or month, or what kind of leaf it is. */
export function leafDay(ref: BookLeafRef | null, kind: PageKind, book: Book): string | null {
  if (ref?.type !== 'dated') return ref && ref.type
  const { day, week } = positionOfLeaf(ref, kind, book)
  if (kind === 'weekly') return week
  return kind === 'monthly' ? day.slice(0, 7) : day
}
