// Keeps the position on a page that is there when the open planner, its days or its pages change.
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { emptiedPages } from '../../core/page-plan/emptied-pages.ts'
import { isDayHidden, nextVisibleDay } from '../../core/page-plan/hidden-days.ts'
import { monthPageCount, weekPageCount } from '../../core/page-plan/looks.ts'
import { keepOpenPages } from '../../core/page-plan/open-pages.ts'
import { pagesStay } from '../../core/page-plan/sequence.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { plannerStore } from '../planner-store.ts'
import { sharedStore } from '../shared/view-state.ts'
import { onWeekStartChange } from '../device/week-start.ts'
import { pageLeftIn } from './left-page.ts'
import { clampPositionToBook, positionAtToday } from './moves.ts'
import {
  activePlanner,
  applyPosition,
  currentPos,
  hasWeeklyPages,
  hooks,
  isMorphing,
  isTurning,
  navStore,
  showKind,
} from './nav-store.ts'
import { isMovingPage, openDay, positionOfInsert, slotsInOpenBook } from './open.ts'
import {
  bookRange,
  clampWeekToBook,
  daysOfPage,
  effectiveSlot,
  isHidden,
  setPageSources,
  weekStartDay,
  withSlot,
} from './position.ts'
import { shownInsert } from './shown-insert.ts'

const MORPH_RETRY_MS = 300

/** The days of the open page and of those beside it: two may lie open, and one is still seen while it turns. */
function daysAround(data: PlannerData): DayKey[] {
  const at = currentPos()
  if (at.kind === 'monthly') return []
  if (at.kind === 'weekly')
    return [-7, 0, 7].flatMap((days) => daysOfPage({ ...at, week: addDaysToKey(at.week, days) }))
  const beside = ([-1, 1] as const).flatMap((step) => nextVisibleDay(data, activePlanner(), at.day, step) ?? [])
  return [at.day, ...beside]
}

/** Started by the planner window; the answer ends it. */
export function startNavSync(): () => void {
  const open = () => (activePlanner() ? plannerStore.getState().data : null)
  setPageSources({
    isHidden(day) {
      const data = open()
      return data !== null && isDayHidden(data, day, activePlanner())
    },
    slotsAround: slotsInOpenBook,
    weekPages: () => weekPageCount(open()?.ext),
    monthPages: () => monthPageCount(open()?.ext),
  })

  let seen = { id: '', dates: '' }
  let isStart = true
  function followPlanner(): void {
    const book = activePlanner()
    const now = { id: book?.id ?? '-', dates: book ? `${book.start}|${book.end ?? ''}` : '' }
    const before = seen
    seen = now
    if (now.id !== before.id) {
      const left = isStart && book ? pageLeftIn(book) : null
      isStart &&= !book
      if (left) {
        applyPosition(left)
        return showKind(left.kind)
      }
      const target = positionAtToday(currentPos(), book)
      hooks.todayNotice?.(target)
      applyPosition(target)
    } else if (now.dates !== before.dates) applyPosition(clampPositionToBook(currentPos(), book))
  }

  /** The page in view may have been deleted or hidden, or stand further on because another one has come before it. */
  function followPages(before: PlannerData): void {
    if (isMorphing() || isTurning()) return
    if (navStore.getState().slot && !isMovingPage() && !pagesStay(before, plannerStore.getState().data)) {
      const insert = shownInsert({ data: before })
      const there = insert && positionOfInsert(insert)
      if (there) return applyPosition(there)
    }
    const at = currentPos()
    const lost = (at.slot ?? 0) !== effectiveSlot(at)
    if (at.kind !== 'daily') {
      if (lost) applyPosition(withSlot(at, 0))
    } else if (at.front === null && !isMovingPage() && (lost || isHidden(at.day)))
      applyPosition(clampPositionToBook(at, activePlanner()))
  }

  followPlanner()
  const stops = [
    plannerStore.onArriving((before, after) => {
      const book = activePlanner()
      if (book) keepOpenPages(before, after, { book, weekStart: weekStartDay(), days: daysAround(before) })
    }),
    navStore.subscribe(() => {
      const { data } = plannerStore.getState()
      if (!emptiedPages(data).size) return
      const days = daysAround(data)
      // An open book pairs its pages anew when one before them goes.
      const isBefore = (day: DayKey) => hooks.pager !== null && day < days[0]!
      plannerStore.forgetEmptiedPages((day) => days.includes(day) || isBefore(day))
    }),
    plannerStore.subscribe((state, before) => {
      if (state.library !== before.library || state.blocked !== before.blocked) followPlanner()
      else if (state.data !== before.data) followPages(before.data)
    }),
    sharedStore.subscribe(({ kind }, before) => {
      if (kind !== before.kind) plannerStore.forgetEmptiedPages(() => false)
    }),
    onWeekStartChange((_, before) => {
      const at = currentPos()
      const range = bookRange(activePlanner())
      // Both week starts agree on the Monday of a week.
      const monday = before === 'sunday' ? addDaysToKey(at.week, 1) : at.week
      const week = clampWeekToBook(at.front && range ? range.start : monday, range)
      // Somebody may be writing there. A page of the week now stands beside another day.
      const insert = shownInsert({ weekStart: weekStartNumber(before) })
      applyPosition({ ...(insert ? (positionOfInsert(insert) ?? withSlot(at, 0)) : at), week })
    }),
  ]
  return () => {
    for (const stop of stops) stop()
    setPageSources(null)
  }
}

/** Leaves the weekly pages when the planner has none (any more). The answer ends it. */
export function startWeeklyLookGuard(): () => void {
  let retry: ReturnType<typeof setTimeout> | undefined
  function check(): void {
    clearTimeout(retry)
    const { kind, ext } = sharedStore.getState()
    // The shelf borrows the weekly shape for its statistics.
    if (hasWeeklyPages() || kind !== 'weekly' || ext.deskHome === true) return
    if (isMorphing()) retry = setTimeout(check, MORPH_RETRY_MS)
    else openDay(navStore.getState().day)
  }
  check()
  const stops = [
    plannerStore.subscribe((state, before) => {
      if (state.data.ext.looks !== before.data.ext.looks || state.dataOf !== before.dataOf) check()
    }),
    sharedStore.subscribe((state, before) => {
      // Whoever changed the kind finishes first.
      const changed = state.kind !== before.kind || state.ext.deskHome !== before.ext.deskHome
      if (state.kind === 'weekly' && changed) queueMicrotask(check)
    }),
  ]
  return () => {
    clearTimeout(retry)
    for (const stop of stops) stop()
  }
}
