// Page positions and their neighbours. Weeks are counted from the day on which this device begins them.
import { clamp } from '../../core/base/numbers.ts'
import { addDaysToKey, daysFrom, isDayKey } from '../../core/calendar/day-key.ts'
import { type PeriodSource, periodOf } from '../../core/calendar/period.ts'
import { firstDayOfWeek, type WeekStartNumber } from '../../core/calendar/weeks.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import { weekStart } from '../device/week-start.ts'

export type FrontPage = 'cover' | 'motto'

export interface PagePosition {
  readonly kind: PageKind
  /** The day shown; of a month any day in it. A weekly position keeps the day that was shown, pressed or written on last. */
  readonly day: DayKey
  /** The first day of the week. */
  readonly week: DayKey
  readonly front: FrontPage | null
  /** A further page there: before (below 0) or after the day's own page, or the second page of a week or month. */
  readonly slot?: number
}

/** The days of a planner; the end is never before the start. */
export interface BookRange {
  readonly start: DayKey
  readonly end?: DayKey
}

/** What the open planner adds to the arithmetic. */
export interface PageSources {
  readonly isHidden: (day: DayKey) => boolean
  readonly slotsAround: (day: DayKey) => SlotsAround
  readonly weekPages: () => number
  readonly monthPages: () => number
}
export interface SlotsAround {
  readonly before: number
  readonly after: number
}

const FRONT_PAGES: readonly FrontPage[] = ['cover', 'motto']
/** Walks over hidden days end after so many steps. */
export const MAX_STEPS = 100_001

let sources: Partial<PageSources> = {}

/** Installed while a planner is shown; null takes them away. */
export function setPageSources(next: PageSources | null): void {
  sources = next ?? {}
}

function ask<T>(read: (() => T) | undefined, otherwise: T): T {
  try {
    return read ? read() : otherwise
  } catch (error) {
    console.error('page sources', error)
    return otherwise
  }
}

export const isHidden = (day: DayKey) => ask(sources.isHidden && (() => sources.isHidden!(day)), false)
export const slotsAround = (day: DayKey) =>
  ask(sources.slotsAround && (() => sources.slotsAround!(day)), { before: 0, after: 0 })
export const weekPages = () => Math.max(1, ask(sources.weekPages, 1))
export const monthPages = () => Math.max(1, ask(sources.monthPages, 1))

/** The ISO weekday on which weeks begin. */
export const weekStartDay = (): WeekStartNumber => (weekStart() === 'sunday' ? 7 : 1)

/** The first day of the week that holds the day. */
export function weekOf(day: DayKey): DayKey {
  return firstDayOfWeek(day, weekStartDay())
}

/** The days that a daily or weekly page is about. */
export function daysOfPage({ kind, day, week }: Pick<PagePosition, 'kind' | 'day' | 'week'>): DayKey[] {
  return kind === 'weekly' ? Array.from({ length: 7 }, (_, index) => addDaysToKey(weekOf(week), index)) : [day]
}

export function bookRange(book: PeriodSource | null | undefined): BookRange | null {
  if (!book) return null
  const { start, end } = periodOf(book)
  return end === undefined ? { start } : { start, end: end < start ? start : end }
}

/** A text that names no day counts as today. */
export const dayOr = (day: string, today: DayKey): DayKey => (isDayKey(day) ? day : today)

export function clampDayToBook(day: DayKey, range: BookRange | null): DayKey {
  if (!range) return day
  if (day < range.start) return range.start
  return range.end !== undefined && day > range.end ? range.end : day
}

export function clampWeekToBook(day: DayKey, range: BookRange | null): DayKey {
  return weekOf(clampDayToBook(day, range))
}

/** The day itself, else the next shown one of the planner, else the last before it. */
export function nearestShownDay(day: DayKey, range: BookRange | null): DayKey {
  if (!isHidden(day)) return day
  for (const step of [1, -1]) {
    let at = day
    for (let i = 0; i < MAX_STEPS && clampDayToBook(at, range) === at; i++, at = addDaysToKey(at, step))
      if (!isHidden(at)) return at
  }
  return day
}

/** The position with a slot where its kind has any; slot 0 is left out. */
export function withSlot({ kind, day, week, front }: PagePosition, slot: number): PagePosition {
  const position = { kind, day, week, front }
  return slot !== 0 && (kind === 'monthly' || front === null) ? { ...position, slot } : position
}

/** The slot that is really there; 0 when its page is gone. */
export function effectiveSlot({ kind, day, front, slot = 0 }: PagePosition): number {
  if (slot === 0 || (kind !== 'monthly' && front !== null)) return 0
  return hasSlot(kind, day, slot) ? slot : 0
}

/** The slot itself, else the nearest one that is there: whoever deletes the last of several pages stands on the one before it. */
export function nearestSlot(position: PagePosition): number {
  const { kind, day, front, slot = 0 } = position
  if (kind !== 'daily' || front !== null || slot === 0) return effectiveSlot(position)
  const { before, after } = slotsAround(day)
  return clamp(slot, -before, after)
}

export function hasSlot(kind: PageKind, day: DayKey, slot: number): boolean {
  if (kind !== 'daily') return slot >= 0 && slot < (kind === 'weekly' ? weekPages() : monthPages())
  const { before, after } = slotsAround(day)
  return slot >= -before && slot <= after
}

/** Months since the year 0 of a text that begins "YYYY-MM". */
export function monthNumberOf(text: string): number {
  return Number(text.slice(0, 4)) * 12 + Number(text.slice(5, 7)) - 1
}

export function monthKeyOfNumber(month: number): string {
  return `${String(Math.floor(month / 12)).padStart(4, '0')}-${String((month % 12) + 1).padStart(2, '0')}`
}

const weeksFrom = (from: DayKey, to: DayKey): number => Math.round(daysFrom(weekOf(from), weekOf(to)) / 7)

/** Orders the pages of one kind: 0 is the first dated page, the motto page stands at -1 and the cover at -2. */
export function pageIndexOf(position: PagePosition, range: BookRange | null, today: DayKey): number {
  const origin = range?.start ?? today
  if (position.kind === 'monthly') return monthNumberOf(dayOr(position.day, today)) - monthNumberOf(origin)
  if (position.front !== null && range) return FRONT_PAGES.indexOf(position.front) - FRONT_PAGES.length
  if (position.kind === 'weekly') return weeksFrom(origin, dayOr(position.week, today))
  return daysFrom(origin, dayOr(position.day, today))
}

export function pageIndexRange(kind: PageKind, range: BookRange | null): readonly [lowest: number, highest: number] {
  if (!range) return [-Infinity, Infinity]
  const { start, end } = range
  const lowest = kind === 'monthly' ? 0 : -FRONT_PAGES.length
  if (end === undefined) return [lowest, Infinity]
  if (kind === 'monthly') return [lowest, monthNumberOf(end) - monthNumberOf(start)]
  return [lowest, kind === 'weekly' ? weeksFrom(start, end) : daysFrom(start, end)]
}

export function positionAtIndex(
  position: PagePosition,
  index: number,
  range: BookRange | null,
  today: DayKey,
): PagePosition {
  const origin = range?.start ?? today
  const { kind, day, week } = position
  if (kind === 'monthly') {
    const month = monthKeyOfNumber(monthNumberOf(origin) + index)
    const shown = today.startsWith(month) ? today : `${month}-01`
    return { kind, day: clampDayToBook(shown, range), week, front: null }
  }
  if (index < 0 && range) {
    const front = FRONT_PAGES[Math.max(0, index + FRONT_PAGES.length)]!
    return kind === 'weekly' ? { kind, day, week: weekOf(origin), front } : { kind, day: origin, week, front }
  }
  if (kind === 'weekly') return { kind, day, week: addDaysToKey(weekOf(origin), index * 7), front: null }
  return { kind, day: addDaysToKey(origin, index), week, front: null }
}

/** Tells whether two positions show the same page. */
export function positionKey({ kind, day, week, front, slot }: PagePosition): string {
  const tail = slot ? `:${slot}` : ''
  if (kind === 'monthly') return `monthly:${day.slice(0, 7)}${tail}`
  return front ? `${kind}:${front}` : `${kind}:${kind === 'weekly' ? week : day}${tail}`
}

/** Front pages first, then by date, then by slot. */
export function comparePositions(a: PagePosition, b: PagePosition): -1 | 0 | 1 {
  const [one, other] = [sortText(a), sortText(b)]
  if (one !== other) return one < other ? -1 : 1
  const difference = a.front ? 0 : (a.slot ?? 0) - (b.slot ?? 0)
  return difference < 0 ? -1 : difference > 0 ? 1 : 0
}

function sortText({ kind, day, week, front }: PagePosition): string {
  if (front) return `0${FRONT_PAGES.indexOf(front)}`
  return `1${kind === 'weekly' ? week : kind === 'monthly' ? day.slice(0, 7) : day}`
}
