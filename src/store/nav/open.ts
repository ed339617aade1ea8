// Jumps to a page: today, a day, a week, a month, a front page, an inserted page.
import { TURN_END_MS } from '../../core/base/waits.ts'
import { addDaysToKey, isDayKey } from '../../core/calendar/day-key.ts'
import { bookHasDay, hasEnded } from '../../core/calendar/period.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { pageKeyFirstDay, pageKeyLevel, pageKeyRange } from '../../core/page-plan/page-keys.ts'
import { isDayHidden } from '../../core/page-plan/hidden-days.ts'
import { pagesAroundDay, type PlanPage } from '../../core/page-plan/sequence.ts'
import { normalizePageKind } from '../../core/records/planner.ts'
import type { BookEntry, DayKey, PageKey, PageKind, PlannerData } from '../../core/records/types.ts'
import { plannerStore } from '../planner-store.ts'
import { clampPositionToBook, movePosition, switchKindPosition, todayKey, todayPositionOf } from './moves.ts'
import {
  activePlanner,
  applyPosition,
  currentPos,
  hasWeeklyPages,
  hooks,
  isMorphing,
  isTurning,
  kindBeforeMonth,
  mustWait,
  rememberPageKind,
  showKind,
  turnTo,
} from './nav-store.ts'
import {
  bookRange,
  effectiveSlot,
  type FrontPage,
  type PagePosition,
  positionAtIndex,
  positionKey,
  type SlotsAround,
  weekStartDay,
  withSlot,
} from './position.ts'

/** Opens the page of a kind that shows the day, with a turn of the pages where that is possible. */
export function goToPage(kind: PageKind, day: DayKey, slot = 0): void {
  if (isMorphing()) return
  if (kind === 'weekly' && !hasWeeklyPages()) return goToPage('daily', day)
  const from = currentPos()
  if (mustWait(() => goToPage(kind, day, slot), kind !== from.kind)) return
  if (kind !== from.kind && isTurning()) return
  const page =
    kind === 'daily' ? pageOfDay(day, day) : clampPositionToBook({ kind, day, week: day, front: null }, activePlanner())
  const to = kind === 'weekly' ? withEffectiveSlot(page, slot) : page
  if (kind !== from.kind) show(to)
  else if (positionKey(to) !== positionKey(from) && !hooks.pager?.go(to, 'day') && !turnTo(from, to, 'today'))
    applyPosition(to)
}

export function goToday(): void {
  const shown = currentPos()
  if (isMorphing() || mustWait(goToday, shown.kind === 'monthly')) return
  const book = activePlanner()
  const today = todayKey()
  // A turn to a week brings no day with it.
  if (shown.kind === 'weekly') applyPosition({ ...shown, day: today })
  const from = currentPos()
  const to = todayPositionOf(from, book)
  hooks.todayNotice?.(to)
  if (book && hasEnded(book, today)) hooks.ended?.()
  else if (to.kind === 'daily' && !bookHasDay(book, today)) hooks.otherDay?.(today, to.day)
  if (!hooks.pager?.go(to, 'today') && !turnTo(from, to, 'today')) applyPosition(to)
}

/** Shows the nearest moment on another kind of page. A word that is no kind changes nothing. */
export function switchKind(wanted: string): void {
  const kind = normalizePageKind(wanted)
  const from = currentPos()
  if (!kind || (kind === 'weekly' && !hasWeeklyPages()) || kind === from.kind) return
  if (isMorphing() || isTurning() || mustWait(() => switchKind(kind), true)) return
  if (kind === 'monthly') rememberPageKind()
  const to = switchKindPosition(from, kind, activePlanner())
  if (to.day === todayKey()) hooks.todayNotice?.(to)
  show(to)
}

export function openDay(day: DayKey): void {
  const { kind, week } = currentPos()
  if (mustWait(() => openDay(day), kind !== 'daily')) return
  jump(pageOfDay(day, week))
}

/** The day's own page. Where it has none the nearest one stands for it, and whoever asked for the day is told. */
function pageOfDay(day: DayKey, week: DayKey): PagePosition {
  const page = clampPositionToBook({ kind: 'daily', day, week, front: null }, activePlanner())
  if (isDayKey(day) && page.day !== day) hooks.otherDay?.(day, page.day)
  return page
}

/** The week of the day; its daily page in a planner without weekly pages. */
export function openWeek(day: DayKey): void {
  if (!hasWeeklyPages()) return openDay(day)
  const { kind, week } = currentPos()
  if (mustWait(() => openWeek(day), kind !== 'weekly')) return
  const book = activePlanner()
  jump(clampPositionToBook(switchKindPosition({ kind: 'daily', day, week, front: null }, 'weekly', book), book))
}

export function openMonth(day: DayKey, slot = 0): void {
  const from = currentPos()
  if (isMorphing() || mustWait(() => openMonth(day, slot), from.kind !== 'monthly')) return
  const page = clampPositionToBook({ kind: 'monthly', day, week: from.week, front: null }, activePlanner())
  const to = withEffectiveSlot(page, slot)
  if (from.kind === 'monthly') {
    if (positionKey(to) !== positionKey(from)) jump(to)
  } else if (!isTurning()) {
    rememberPageKind()
    show(to)
  }
}

/** The cover or the motto page, among the pages of the given kind or of the kind shown. A planner opens there with `turns` false. */
export function showFront(front: FrontPage, wanted?: PageKind, turns = true): void {
  const from = currentPos()
  if (mustWait(() => showFront(front, wanted, turns), wanted !== undefined && wanted !== from.kind)) return
  const book = activePlanner()
  if (!book) return
  const shown = wanted ?? from.kind
  const kind = shown === 'monthly' ? kindBeforeMonth() : shown
  const to = positionAtIndex({ ...from, kind }, front === 'cover' ? -2 : -1, bookRange(book), todayKey())
  if (kind !== from.kind || isMorphing() || !turns) show(to)
  else if (!hooks.pager?.go(to, 'front') && !turnTo(from, to, 'front')) applyPosition(to)
}

export type GalleryTarget =
  | { readonly kind: 'front'; readonly front: FrontPage }
  | { readonly kind: PageKind; readonly day: DayKey; readonly slot?: number }

/** Opens a page picked in the gallery. */
export function openGalleryTarget(target: GalleryTarget): void {
  if (isMorphing()) return
  const from = currentPos()
  if (target.kind === 'front') return showFront(target.front, from.kind === 'weekly' ? 'weekly' : 'daily')
  const { kind, day, slot = 0 } = target
  if (kind === 'monthly') return openMonth(day, slot)
  if (kind === 'weekly' || slot === 0) return goToPage(kind, day, slot)
  if (mustWait(() => openGalleryTarget(target), from.kind !== 'daily')) return
  const to: PagePosition = { kind, day, week: from.week, front: null, slot }
  if (from.kind === 'daily') {
    if (positionKey(to) !== positionKey(from)) jump(to)
  } else if (!isTurning()) show(to)
}

/** The page on which the day itself is written; it may be kept behind one of another type. */
export function openOwnPage(day: DayKey): void {
  const book = activePlanner()
  const { after } = book ? pagesAroundDay(plannerStore.getState().data, book, day, weekStartDay()) : { after: [] }
  openGalleryTarget({ kind: 'daily', day, slot: after.findIndex(({ daily }) => daily) + 1 })
}

/**
 * Opens an inserted page where it stands among the pages of a day; false when it is not found. One that is only promised now is known from
 * an earlier planner in which it was `stored`. A diary that has lost its second page opens at the first.
 */
export function openInsert(id: string, part: 1 | 2 = 1, stored?: PlannerData): boolean {
  const { data } = plannerStore.getState()
  const to = positionOfPage(id, data, stored, part) ?? positionOfPage(id, data, stored)
  if (to) show(to)
  return to !== null
}

/** Where the inserted page of that id stands in that planner. */
export function positionOfPage(id: string, data: PlannerData, stored = data, part: 1 | 2 = 1): PagePosition | null {
  const page = findInsertPage(data, id) ?? findInsertPage(stored, id)
  const isPage = (other: PlanPage) => (other.page ?? other.id) === id && (other.part ?? 1) === part
  return page && findPage(page.item.at, page.item.pos === 'after', isPage, data)
}

/** Where an inserted page stands now, stored or only promised; null when it is gone. */
export function positionOfInsert({ at, pos, rule, part, ...own }: PlanPage): PagePosition | null {
  const id = own.page ?? own.id
  const isPage = (other: PlanPage) =>
    (other.page ?? other.id) === id &&
    other.rule === rule &&
    other.part === part &&
    other.at === at &&
    other.pos === pos
  const { data } = plannerStore.getState()
  // Somebody else may have moved it to another day.
  return findPage(at, pos === 'after', isPage) ?? (own.page ? positionOfPage(own.page, data, data, part) : null)
}

function findPage(
  at: PageKey,
  after: boolean,
  isPage: (page: PlanPage) => boolean,
  data = plannerStore.getState().data,
): PagePosition | null {
  const book = activePlanner()
  if (!book) return null
  for (const day of daysAround(at, after, book)) {
    const slot = slotOfInsert(data, book, day, isPage)
    if (slot !== null) return withSlot({ kind: 'daily', day, week: currentPos().week, front: null }, slot)
  }
  return null
}

const BOOK_DAYS = 40
const SPAN_MARGIN = 14

/** The days on which a page with that anchor can stand. */
function daysAround(anchor: PageKey, after: boolean, book: BookEntry): DayKey[] {
  const range = bookRange(book)!
  const level = pageKeyLevel(anchor)
  if (level === 'book')
    return after && range.end !== undefined
      ? daysBetween(addDaysToKey(range.end, -BOOK_DAYS), range.end)
      : daysBetween(range.start, addDaysToKey(range.start, BOOK_DAYS))
  const first = pageKeyFirstDay(anchor)
  if (!level || !first) return []
  if (level === 'day') return [first]
  const span = pageKeyRange(first, level, weekStartDay())
  return daysBetween(addDaysToKey(span.first, -SPAN_MARGIN), addDaysToKey(span.last, SPAN_MARGIN))
}

function daysBetween(first: DayKey, last: DayKey): DayKey[] {
  const days: DayKey[] = []
  for (let day = first; day <= last; day = addDaysToKey(day, 1)) days.push(day)
  return days
}

function slotOfInsert(
  data: PlannerData,
  book: BookEntry,
  day: DayKey,
  isPage: (page: PlanPage) => boolean,
): number | null {
  const { before, main, after } = pagesAroundDay(data, book, day, weekStartDay())
  if (main && isPage(main)) return 0
  const [front, back] = [before.findIndex(isPage), after.findIndex(isPage)]
  if (front >= 0) return front - before.length
  return back >= 0 ? back + 1 : null
}

/** How many pages stand before and after the day's own in the open planner. */
export function slotsInOpenBook(day: DayKey): SlotsAround {
  const book = activePlanner()
  if (!book) return { before: 0, after: 0 }
  const { before, after } = pagesAroundDay(plannerStore.getState().data, book, day, weekStartDay())
  return { before: before.length, after: after.length }
}

let movingPage = false
export const isMovingPage = (): boolean => movingPage

/** Runs the move of a day's page to another day and follows it there. */
export function movePageTo(fromDay: DayKey, toDay: DayKey, move: () => boolean): boolean {
  const shows = (day: DayKey) => {
    const { kind, front, day: shown } = currentPos()
    return kind === 'daily' && front === null && shown === day
  }
  const following = shows(fromDay) && !isMorphing() && !isTurning()
  movingPage = true
  try {
    if (!move()) return false
  } finally {
    movingPage = false
  }
  const direction = toDay < fromDay ? -1 : 1
  const next = movePosition(currentPos(), direction, activePlanner())
  // A turn would end on an inserted page that stands between here and the moved one.
  const isNext = next.front === null && next.day === toDay && !next.slot
  if (!following || !isNext || !hooks.turn?.(direction, false)) {
    openDay(toDay)
    return true
  }
  setTimeout(() => {
    if (shows(fromDay) && !isTurning() && isDayHidden(plannerStore.getState().data, fromDay, activePlanner()))
      openDay(toDay)
  }, TURN_END_MS)
  return true
}

/** Sets the position, then the kind of the window when that is another. */
function show(to: PagePosition): void {
  const shown = currentPos().kind
  applyPosition(to)
  if (to.kind !== shown) showKind(to.kind)
}

/** Within one kind the open book may turn to the page itself. */
function jump(to: PagePosition): void {
  if (to.kind !== currentPos().kind || !hooks.pager?.go(to, 'day')) show(to)
}

function withEffectiveSlot(page: PagePosition, slot: number): PagePosition {
  return withSlot(page, effectiveSlot(withSlot(page, slot)))
}
