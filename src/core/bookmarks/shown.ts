// The bookmarks of a planner as tabs and lists show them.

import { sameJson } from '../base/same.ts'
import { formatDateWithWeekday, formatYmd } from '../calendar/date-texts.ts'
import { civilOfKey, mondayOfKey } from '../calendar/day-key.ts'
import { parseDayKey } from '../calendar/local-dates.ts'
import { dayNeedsYear, type PeriodSource } from '../calendar/period.ts'
import { findInsertPage } from '../inserts/pages.ts'
import { kindNames, shortKindNameId } from '../page-plan/kind-names.ts'
import { pagesStay } from '../page-plan/sequence.ts'
import { extNamespace, type ExtNamespace } from '../records/ext-bag.ts'
import type { DayKey, PageKey, PlannerData } from '../records/types.ts'
import { dayLabel, dayWithWeekday } from '../texts/dates.ts'
import { bookmarkNameOf, parseBookmarkAt, readBookmarks } from './bookmarks.ts'
import { resolveBookmarkTarget } from './tabs.ts'
import { bookmarkText } from './texts.ts'

export interface ShownBookmark {
  readonly id: string
  readonly at: PageKey | null
  readonly name: string
  readonly c: number
  /** It does not lead to exactly its own page. */
  readonly faint: boolean
}

/**
 * One worked-out list with the planner and period it was worked out from, which decide whether it
 * may be handed out again.
 */
interface Answer {
  readonly data: PlannerData
  readonly period: PeriodSource | null
  readonly shown: readonly ShownBookmark[]
}

/**
 * Keyed weakly by the namespace object, so an answer can go once its bookmarks are no longer held
 * elsewhere.
 */
const lastAnswers = new WeakMap<ExtNamespace, Answer>()
/**
 * One shared array, so that an empty list also stays the same object from call to call.
 */
const NONE: readonly ShownBookmark[] = []

const hasBookmarks = (data: PlannerData): boolean => Object.keys(extNamespace(data, 'bmk')).length > 0

/** The same list until a tab would look different, which the first words on any other day may cause. */
export function shownBookmarks(data: PlannerData, period: PeriodSource | null): readonly ShownBookmark[] {
  if (!hasBookmarks(data)) return NONE
  const records = extNamespace(data, 'bmk')
  const last = lastAnswers.get(records)
  // Without a last answer the left side is undefined, which equals neither a period nor null, so
  // `last` is set beyond this test.
  if (last?.period === period && (last.data === data || pagesStay(last.data, data))) {
    // Moves the stored planner forward: the next call can match it by identity, and the older one
    // is not held here.
    lastAnswers.set(records, { ...last, data })
    return last.shown
  }
  const now = readBookmarks(data).map((bookmark) => {
    const { id, at, c } = bookmark
    return { id, at, c, name: bookmarkNameOf(data, bookmark), faint: resolveBookmarkTarget(data, period, at).faint }
  })
  // Equal content keeps the old array, so callers that compare by identity see no change. The new
  // planner and period are stored either way.
  const shown = last && sameJson(last.shown, now) ? last.shown : now
  lastAnswers.set(records, { data, period, shown })
  return shown
}

/** Says in the list which page a bookmark marks. */
export function bookmarkTargetLine(
  data: PlannerData,
  at: PageKey | null,
  period: PeriodSource | null,
  today: DayKey,
): string {
  const place = parseBookmarkAt(at)
  switch (place.kind) {
    case 'day':
      return dayNeedsYear(period, place.v, today)
        ? formatDateWithWeekday(parseDayKey(place.v)!, false)
        : dayWithWeekday(place.v)
    case 'week': {
      const monday = mondayOfKey(place.v)
      // The Monday decides about the year, also when the key names a later day of that week.
      const needsYear = dayNeedsYear(period, monday, today)
      return bookmarkText('weekLine', { day: needsYear ? formatYmd(...civilOfKey(monday)!) : dayLabel(monday) })
    }
    case 'insert': {
      // An insert that is gone is looked up as an empty kind; without a name for its kind the line
      // falls back to the general word.
      const name = shortKindNameId(findInsertPage(data, place.v)?.item.k ?? '')
      return name ? kindNames(name) : bookmarkText('name.insert')
    }
    case 'unknown':
      return bookmarkText('unknownPage')
    default:
      // The key is built from the kind, so a kind that gets here needs its own `name.` entry in
      // texts.ts.
      return bookmarkText(`name.${place.kind}`)
  }
}
