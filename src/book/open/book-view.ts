// What an open book shows, told to those who do not draw it and to those who hear it.

import { weekKeyOf } from '../../core/calendar/weeks.ts'
import { memoPageDays } from '../../core/pads/desk/memo-page.ts'
import type { BookPage, BookSides } from '../../core/page-plan/book-layout.ts'
import { bookText, leafLabel } from '../../core/page-plan/book-texts.ts'
import { backMatter, type BookSequence, leafToSpread } from '../../core/page-plan/leaves.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import type { OpenBookView } from '../../paper/pads/desk/spread-state.ts'
import { insertPageIdOf } from '../../paper/inserts/lookup.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { leafDay } from './leaf-position.ts'
import { insertOnLeaf, type WrittenBook } from './memo-layouts.ts'

/**
 * Condenses the open spread into a plain object that can go through JSON, with each per-page field
 * as a pair in the order left, right. A memo page on the left is read as no page in those pairs
 * and is described by the memo field instead. Beside this snapshot, pageLabel words one page, and
 * bookLabel builds on it to word the whole spread.
 */
export function bookView(
  open: WrittenBook,
  book: BookSequence,
  { left, right }: BookSides,
  turning: boolean,
): OpenBookView {
  // For a null page the reader's own fallback stands, such as null, false or an empty string, so
  // both places of a pair are filled even when a side is empty.
  const both = <Value>(read: (page: BookPage | null) => Value) => [read(left?.memo ? null : left), read(right)] as const
  const insertOn = (page: BookPage | null) => insertOnLeaf(open, page?.leaf ?? null)
  const back = backMatter(book)
  return {
    kind: book.kind,
    spread: open.spread,
    last: back && leafToSpread(back.backCover),
    turning,
    types: both((page) => page?.leaf.type ?? null),
    dated: both((page) => {
      // A weekly book reports the key of the week, which depends on the chosen first day of the
      // week; other kinds keep the day itself. A leaf that is not dated, or has no day, gives
      // null.
      const key = page?.leaf.type === 'dated' ? leafDay(page.leaf, book.kind, open.planner) : null
      return key && book.kind === 'weekly' ? weekKeyOf(key, weekStartDay()) : key
    }),
    inserts: both((page) => insertOn(page) !== null),
    insertIds: both((page) => {
      const insert = insertOn(page)
      return insert ? insertPageIdOf(open.data, insert) : ''
    }),
    insertBlanks: both((page) => (insertOn(page)?.blank ? insertOn(page)!.kind : '')),
    ...(book.kind === 'weekly' && { slots: both((page) => (page?.leaf.type === 'dated' ? (page.leaf.slot ?? 0) : 0)) }),
    memo: left?.memo ? { page: left.memo, days: memoPageDays(left.memo, todayKey()) } : null,
  }
}

export const pageLabel = ({ kind, leaf }: BookPage, planner: BookEntry | undefined): string =>
  leafLabel(kind, leaf, leafDay(leaf, kind, planner))

export function bookLabel(pages: readonly BookPage[], planner: BookEntry | undefined): string {
  const parts = pages.map((page) => {
    const human = pageLabel(page, planner)
    return page.memo ? bookText('memoPage', { human }) : human
  })
  // Labels A and B become "A – B" inside the text for an open book. With no pages there is nothing
  // to join, so a translated word stands alone.
  return parts.length > 0 ? bookText('open', { join: parts.join(' – ') }) : translate('플래너')
}
