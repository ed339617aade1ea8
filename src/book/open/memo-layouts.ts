// The book with its memo pages: the first page of each day faces that day's memo page, and the further ones pair up.

import { sameJson } from '../../core/base/same.ts'
import { memoPageDays, memoSpreadPair } from '../../core/pads/desk/memo-page.ts'
import type { StoredPad } from '../../core/pads/desk/squares.ts'
import { deskPadsAt, type PageView } from '../../core/pads/on-page.ts'
import { type LeafLayout, nearestUsableLeaf, type TurnPages, turnReveal } from '../../core/page-plan/book-layout.ts'
import { type BookLeafRef, leafToSpread, pageAtLeaf, rectoLeafOf, versoLeafOf } from '../../core/page-plan/leaves.ts'
import { insertAtSlot, pagesAroundDay, type PlanPage } from '../../core/page-plan/sequence.ts'
import type { HasExt } from '../../core/records/ext-bag.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { insertPageIdOf } from '../../paper/inserts/lookup.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import type { BookState } from './book-place.ts'
import { leafDay } from './leaf-position.ts'

/** An open book with what is written in it. */
export interface WrittenBook extends Pick<BookState, 'planner' | 'book' | 'focus' | 'spread'> {
  readonly data: PlannerData
}

export function insertOnLeaf({ book, planner, data }: WrittenBook, leaf: BookLeafRef | null): PlanPage | null {
  if (!planner || book?.kind !== 'daily' || leaf?.type !== 'dated') return null
  return insertAtSlot(pagesAroundDay(data, planner, leafDay(leaf, 'daily', planner)!, weekStartDay()), leaf.slot ?? 0)
}

/** The inserted page, or the day, week or month, that a leaf shows. */
export function placeOfLeaf(open: WrittenBook, leaf: BookLeafRef): string | null {
  const insert = insertOnLeaf(open, leaf)
  return insert ? insertPageIdOf(open.data, insert) : leafDay(leaf, open.book!.kind, open.planner)
}

/** The page whose memo page a leaf has; null for one that belongs to no single day. */
export function memoPageOfLeaf(open: WrittenBook, P: number): PageView | null {
  const leaf = open.book?.kind === 'daily' ? pageAtLeaf(P, open.book) : null
  if (leaf?.type !== 'dated') return null
  const insert = insertOnLeaf(open, leaf)
  const page: PageView = insert
    ? { kind: 'insert', id: insertPageIdOf(open.data, insert), anchor: insert.at }
    : { kind: 'daily', day: leafDay(leaf, 'daily', open.planner)! }
  return memoPageDays(page, todayKey()).length > 0 ? page : null
}

export function leafLayoutOf(open: WrittenBook, P: number): LeafLayout {
  const memo = memoPageOfLeaf(open, P)
  const pair = memoSpreadPair(P, (leaf) => memoPageDays(memoPageOfLeaf(open, leaf), todayKey())[0] ?? null)
  if (!memo || !pair) return { spread: leafToSpread(P) }
  return 'left' in pair ? { left: pair.left, right: pair.right } : { memo, P }
}

/** What lies open in the memo view. */
export function shownMemoLayout(open: WrittenBook): LeafLayout {
  const layout = leafLayoutOf(open, open.focus)
  return 'spread' in layout ? { spread: open.spread } : layout
}

/** The leaf whose memo page the desktop shows for the open spread: the one in use, else today's, else the right one. */
export function memoTargetOfSpread(open: WrittenBook): { readonly memo: PageView; readonly P: number } | null {
  const pages = [rectoLeafOf(open.spread), versoLeafOf(open.spread)].flatMap((P) => {
    const memo = memoPageOfLeaf(open, P)
    return memo ? [{ memo, P }] : []
  })
  const isToday = ({ memo }: (typeof pages)[number]) => memoPageDays(memo, todayKey()).includes(todayKey())
  return pages.find(({ P }) => P === open.focus) ?? pages.find(isToday) ?? pages[0] ?? null
}

/** The leaf that one step in the memo view leads to. */
export function nextMemoLeaf(open: WrittenBook, dir: number): number | null {
  const now = shownMemoLayout(open)
  const from = 'left' in now ? (dir > 0 ? (now.right ?? now.left) : now.left) : open.focus
  return open.book && nearestUsableLeaf(open.book, from, dir)
}

/** Null where the leaf lies open already. */
export function memoTurnPages(open: WrittenBook, to: number): TurnPages | null {
  const [now, next] = [shownMemoLayout(open), leafLayoutOf(open, to)]
  return open.book && !sameJson(now, next) ? turnReveal(open.book, to - open.focus, now, next) : null
}

export function deskPadsOn(data: HasExt, page: PageView | null): readonly StoredPad[] {
  return memoPageDays(page, todayKey()).flatMap((day) => deskPadsAt(data, `d:${day}`))
}
