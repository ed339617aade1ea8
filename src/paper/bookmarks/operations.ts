// Bookmarking the page in view, and going to a bookmark.

import { randomUuid } from '../../core/base/ids.ts'
import {
  bookmarkKeyOfPage,
  bookmarkNameOf,
  bookmarkPageName,
  parseBookmarkAt,
  readBookmarks,
} from '../../core/bookmarks/bookmarks.ts'
import { resolveBookmarkTarget } from '../../core/bookmarks/tabs.ts'
import { bookmarkText } from '../../core/bookmarks/texts.ts'
import { findInsertPage, requestInsertPage } from '../../core/inserts/pages.ts'
import { insertText } from '../../core/inserts/texts.ts'
import type { PlanPage } from '../../core/page-plan/sequence.ts'
import type { PageKey, PlannerData } from '../../core/records/types.ts'
import { usageCount } from '../../core/usage/usage.ts'
import type { ToggleResult } from '../../store/actions/bookmarks.ts'
import { activePlanner, currentPos } from '../../store/nav/nav-store.ts'
import { goToPage, openInsert, openOwnPage, showFront, switchKind } from '../../store/nav/open.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { shownInsert } from '../../store/nav/shown-insert.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { refuseToWrite } from '../../ui/input/still-writing.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { forgetInsertId, insertPageIdOf } from '../inserts/lookup.ts'
import { finishWriting } from '../tools/open-date-menu.ts'
import { tellStep } from '../tools/tell-step.ts'
import { closeBookmarkUi, jumpListeners, openBookmarkRename } from './state.ts'

/** Null for an inserted page that is only promised, which no bookmark can mark yet. */
export function bookmarkKeyOf({ kind, day, week, front }: PagePosition, insert: PlanPage | null): PageKey | null {
  // An inserted page in view goes before the position, which still names the day or week it was
  // reached from.
  if (insert) return insert.page ? bookmarkKeyOfPage({ insert: insert.page }) : null
  // The monthly view has the one key 'home' whatever its month. Elsewhere a front page goes before
  // the day or week.
  return kind === 'monthly' ? 'home' : (front ?? bookmarkKeyOfPage(kind === 'weekly' ? { week } : { day }))
}

export const currentBookmarkKey = (): PageKey | null => bookmarkKeyOf(currentPos(), shownInsert())

/**
 * Adds or removes the bookmark of the page in view and answers what happened. With askName, an
 * added one opens its name field and a refusal is shown by refuseToWrite instead of showInfo.
 */
export function toggleBookmarkHere({ askName = false } = {}): ToggleResult {
  // Comes before the state is read, so that data is from after the writing has ended.
  finishWriting()
  const { data, dataOf } = plannerStore.getState()
  const insert = shownInsert()
  // The key is missing only for a promised page, so there is an insert to make a request from. The
  // request goes to the toggle along with the bookmark, so that page and bookmark are stored
  // together or not at all.
  const page = currentBookmarkKey() ?? { request: requestInsertPage(data, insert!), id: insertPageIdOf(data, insert!) }
  // Made here, because the name field needs the id of the new bookmark afterwards.
  const id = randomUuid()
  const result = plannerStore.bookmarks.toggle(dataOf ?? '', page, id)
  const refusal =
    (result === 'full' && bookmarkText('bookmarkFull')) || (result === 'monthFull' && insertText('monthFull'))
  if (refusal) (askName ? refuseToWrite : showInfo)(refusal)
  // data was read before the toggle and so still holds the bookmark and its name. A removal also
  // means that the page had a key, which the cast relies on.
  if (result === 'removed') tellOfName(data, page as PageKey)
  if (result !== 'added') return result
  // The promised page now exists, so its reserved id is let go. After a refusal it is kept for the
  // next try.
  if (typeof page !== 'string') forgetInsertId(page.id)
  if (askName) {
    // Closing comes first, so that the name field is what stays open.
    closeBookmarkUi()
    openBookmarkRename(id)
  }
  return result
}

/** All months share one, which may have got its name in another. */
function tellOfName(before: PlannerData, page: PageKey): void {
  const names = readBookmarks(before).flatMap((each) => (each.at === page ? bookmarkNameOf(before, each) : []))
  // A name equal to the page's own was not given by anybody and goes without a word.
  const given = names.find((name) => name !== bookmarkPageName(before, page))
  if (given) tellStep(bookmarkText('removed', { name: given }))
}

/** By its id, or by its place in the list. */
export function jumpToBookmark(which: string | number): void {
  const { data } = plannerStore.getState()
  const book = activePlanner()
  // Compared strictly, so the number 2 means the third in the list and the text '2' can only be an
  // id.
  const bookmark = readBookmarks(data).find(({ id }, place) => id === which || place === which)
  if (!bookmark || !book) return
  usageCount('bookmark.jump')
  closeBookmarkUi()
  const { go, hint } = resolveBookmarkTarget(data, book, bookmark.at)
  if (hint) showInfo(bookmarkText(hint))
  // Without a target the view stays as it is, and a hint may already have said why.
  if (!go) return
  finishWriting()
  // Listeners hear of the jump before the page changes.
  for (const listener of jumpListeners) listener()
  goToPageKey(go)
}

export function goToPageKey(key: PageKey): void {
  const place = parseBookmarkAt(key)
  if (place.kind === 'home') switchKind('monthly')
  else if (place.kind === 'cover' || place.kind === 'motto') showFront(place.kind)
  else if (place.kind === 'day') openOwnPage(place.v)
  else if (place.kind === 'week') goToPage('weekly', place.v)
  else if (place.kind === 'insert' && !openInsert(place.v)) {
    // The inserted page could not be opened. If its record is still found and hangs on a day or
    // week, that page is opened instead, and otherwise a message says that it is missing.
    const anchor = findInsertPage(plannerStore.getState().data, place.v)?.item.at ?? ''
    if (/^[dw]:/.test(anchor)) goToPageKey(anchor)
    else showInfo(bookmarkText('bookmarkMissing'))
  }
}
