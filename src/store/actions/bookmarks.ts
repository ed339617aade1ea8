// Sticking bookmarks into the planner, and changing them.

import {
  readBookmarks,
  recolorBookmarkIn,
  removeBookmarkIn,
  renameBookmarkIn,
  reorderBookmarkIn,
  stepBookmarkIn,
  toggleBookmarkIn,
} from '../../core/bookmarks/bookmarks.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { ensurePlanPage, type PageRequest } from '../../core/inserts/pages.ts'
import type { HasExt } from '../../core/records/ext-bag.ts'
import type { PageKey, PlannerDraft } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { stepLabels } from '../history/step-label.ts'
import { asSeen } from '../as-seen.ts'
import type { ActionContext } from './context.ts'
import { guardedStep } from './guard.ts'

const bookmarkLabel = stepLabels({
  add: ['책갈피 꽂기', 'Add Bookmark'],
  remove: ['책갈피 빼기', 'Remove Bookmark'],
  rename: ['책갈피 이름 바꾸기', 'Rename Bookmark'],
  recolor: ['책갈피 색 바꾸기', 'Recolor Bookmark'],
  order: ['책갈피 순서 바꾸기', 'Reorder Bookmarks'],
})

export type ToggleResult = 'none' | 'full' | 'monthFull' | 'added' | 'removed'

/** An inserted page that is only promised; it is stored in the same step as its bookmark. */
export interface PromisedPage {
  readonly request: PageRequest
  readonly id: string
}

export function bookmarkActions(context: ActionContext) {
  const { kernel } = context
  const step = guardedStep(context, bookmarkLabel)

  // The answer comes from comparing the data objects before and after by identity: an edit that
  // leaves the same object in the store gives false.
  function change(book: string, label: Parameters<typeof bookmarkLabel>[0], edit: (data: PlannerDraft) => void) {
    const before = kernel.get().data
    step(book, label, undefined, edit)
    return kernel.get().data !== before
  }

  return {
    /** `id` is that of a new bookmark. */
    toggle(book: string, page: PageKey | PromisedPage, id: string): ToggleResult {
      const now = new Date(kernel.env.now())
      // A promised page is an object and `at` is compared with it by identity, so no stored
      // bookmark matches and the press counts as adding.
      const bookmarkOf = (data: HasExt) => readBookmarks(data).find(({ at }) => at === page)
      const marked = asSeen(kernel, (data) => bookmarkOf(data) !== undefined)
      // Read from the current data, while `marked` goes through `asSeen`, so the two can disagree.
      // Its id and time are reused below.
      const there = bookmarkOf(kernel.get().data)
      const toggle = (data: PlannerDraft): ToggleResult => {
        // The press means what the user saw. If the page looked unmarked but the draft already has
        // its bookmark, toggling would remove it, so nothing is done.
        if ((bookmarkOf(data) !== undefined) !== marked) return 'none'
        // Where somebody else has just marked that page, too, it is the same one.
        const made = { id: there?.id ?? id, language: currentLanguage(), now: there?.t ?? toIsoSeconds(now) }
        if (typeof page === 'string') return toggleBookmarkIn(data, page, made)
        // The page has to be stored before its bookmark, which points to it as `i:` and the id
        // that comes back. That id is used and not `page.id`, and a refusal is passed on as the
        // result.
        const stored = ensurePlanPage(data, page.request, now, page.id)
        return stored.ok ? toggleBookmarkIn(data, `i:${stored.id}`, made) : stored.refused
      }
      // 'full' is not accepted, since a promised page may already have been put into the draft by
      // the time its bookmark is turned away.
      const result = step(book, marked ? 'remove' : 'add', 'none', toggle, { accepts: (done) => done !== 'full' })
      // Counted after the step has answered, so removals, refusals and presses without effect
      // leave the usage figures alone.
      if (result === 'added') {
        usageCount('bookmark.add')
        usageFirstUse('bookmark')
      }
      return result
    },
    remove: (book: string, id: string) => change(book, 'remove', (data) => removeBookmarkIn(data, id)),
    rename: (book: string, id: string, name: string) =>
      change(book, 'rename', (data) => renameBookmarkIn(data, id, name, currentLanguage())),
    recolor: (book: string, id: string, colour: number) =>
      change(book, 'recolor', (data) => recolorBookmarkIn(data, id, colour)),
    // This `step` is a property and does not hide the guarded `step` above, which `change` goes on
    // calling. It shares its undo label with `reorder`.
    step: (book: string, id: string, steps: number) => change(book, 'order', (data) => stepBookmarkIn(data, id, steps)),
    reorder: (book: string, from: number, to: number) =>
      change(book, 'order', (data) => reorderBookmarkIn(data, from, to)),
  }
}
