// Where a bookmark leads, and where its tab stands on the edge of the paper.
import { addDaysToKey, mondayOfKey } from '../calendar/day-key.ts'
import { type PeriodSource, periodOf } from '../calendar/period.ts'
import { findInsertPage } from '../inserts/pages.ts'
import { shownDayFor } from '../page-plan/hidden-days.ts'
import type { PageKey, PlannerData } from '../records/types.ts'
import { parseBookmarkAt } from './bookmarks.ts'

export interface BookmarkTarget {
  /** The page to open; null when there is none. */
  readonly go: PageKey | null
  /** It does not lead to exactly its own page. */
  readonly faint: boolean
  readonly hint?: 'bookmarkHidden' | 'bookmarkMissing' | 'unknownPage'
}

export function resolveBookmarkTarget(
  data: PlannerData,
  period: PeriodSource | null,
  at: PageKey | null,
): BookmarkTarget {
  const place = parseBookmarkAt(at)
  const there = { go: at, faint: false }
  switch (place.kind) {
    case 'day': {
      const day = shownDayFor(data, period, place.v)
      return day === place.v ? there : { go: day && `d:${day}`, faint: true, hint: 'bookmarkHidden' }
    }
    case 'week': {
      const monday = mondayOfKey(place.v)
      const { start, end } = period ? periodOf(period) : { start: undefined, end: undefined }
      const outside =
        start !== undefined && addDaysToKey(monday, 6) < start ? start : end !== undefined && monday > end ? end : null
      return outside === null
        ? { go: `w:${monday}`, faint: false }
        : { go: `w:${mondayOfKey(outside)}`, faint: true, hint: 'bookmarkHidden' }
    }
    case 'insert':
      return findInsertPage(data, place.v) ? there : { go: null, faint: true, hint: 'bookmarkMissing' }
    case 'unknown':
      return { go: null, faint: true, hint: 'unknownPage' }
    default:
      return there
  }
}

/** In design units: the page, the widths of a tab and of the shown page's tab, and the room that tabs have. */
export const BOOKMARK_TAB_METRICS = {
  daily: { W: 1277, H: 2000, free: 1227, w: 40, top: 110, h: 130, gap: 2, bottom: 300, max: 12 },
  weekly: { W: 2000, H: 1277, free: 1958, w: 40, top: 60, h: 112, gap: 2, bottom: 300, max: 8 },
} as const

export type TabPaper = keyof typeof BOOKMARK_TAB_METRICS

export interface BookmarkTab {
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  /** The page that is shown. */
  readonly current: boolean
}

export interface BookmarkTabs {
  /** `i` is the bookmark's place in the list. */
  readonly tabs: readonly (BookmarkTab & { readonly i: number })[]
  /** Stands for the `n` that did not fit. */
  readonly more: (BookmarkTab & { readonly n: number }) | null
}

/** Tabs one below another; `heights` are those that long names ask for. */
export function bookmarkTabLayout(
  paper: TabPaper,
  count: number,
  current: readonly number[] = [],
  heights: readonly (number | null)[] | null = null,
): BookmarkTabs {
  const { W, H, free, w, top, h, gap, bottom, max } = BOOKMARK_TAB_METRICS[paper]
  const heightOf = (i: number) => Math.max(heights?.[i] ?? h, h)
  const ends: number[] = []
  const startOf = (i: number) => (i ? ends[i - 1]! + gap : top)
  for (let i = 0; i < count; i++) ends.push(startOf(i) + heightOf(i))

  const lowest = H - bottom
  let shown = count
  if (count > max || (count && ends[count - 1]! > lowest)) {
    shown = 0
    while (shown + 1 < max && shown < count && ends[shown]! + gap + h <= lowest) shown++
  }
  const tab = (i: number, height: number, isCurrent: boolean): BookmarkTab => {
    const width = isCurrent ? W - free : w
    return { x: W - width, y: startOf(i), w: width, h: height, current: isCurrent }
  }
  const tabs = Array.from({ length: shown }, (_, i) => ({ i, ...tab(i, heightOf(i), current.includes(i)) }))
  const more =
    shown < count
      ? {
          n: count - shown,
          ...tab(
            shown,
            h,
            current.some((i) => i >= shown),
          ),
        }
      : null
  return { tabs, more }
}

/** Too small for a finger at this scale of the page. */
export function bookmarkTabTooSmall(paper: TabPaper, scale: number, zoom: number, platform: string): boolean {
  return zoom < 1 && BOOKMARK_TAB_METRICS[paper].h * scale < (platform === 'android' ? 48 : 44)
}
