// No page goes away under the hands: what lies open stays as it is, whatever is written or rubbed out there, here or on another device.

import type { PeriodSource } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { findInsertPage, insertPagesAt } from '../inserts/pages.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { emptiedPages, setEmptiedPages } from './emptied-pages.ts'
import { dayFace, dayFaceOf, formKey } from './faces.ts'
import { isDayHidden } from './hidden-days.ts'
import { pagesAroundDay, pagesStay } from './sequence.ts'

export interface OpenPages {
  readonly book: PeriodSource
  readonly weekStart: WeekStartNumber
  readonly days: readonly DayKey[]
}

/** Whoever changes these wants other pages. */
const PLAN = ['layout', 'looks', 'skip', 'shown']

/** For every change of the planner, before anybody sees it. */
export function keepOpenPages(before: PlannerData, after: PlannerData, open: OpenPages): void {
  setEmptiedPages(after, emptiedPages(before))
  if (PLAN.some((name) => before.ext[name] !== after.ext[name])) return
  const keep = (gone: (day: DayKey) => readonly string[]) => {
    const pages = open.days.flatMap((day) => gone(day).map((page) => [page, day] as const))
    if (pages.length) setEmptiedPages(after, new Map([...emptiedPages(after), ...pages]))
  }
  keep((day) => lostForm(before, after, day))
  if (pagesStay(before, after)) return
  const isGone = (day: DayKey) => isDayHidden(after, day, open.book) && !isDayHidden(before, day, open.book)
  keep((day) => (isGone(day) && !pageWasDeleted(before, after, day) ? [day] : []))
  keep((day) => {
    const left = pagesOn(after, day, open)
    return pagesOn(before, day, open).filter((page) => !left.includes(page))
  })
}

/** The form that a day had for the sake of its writing. */
function lostForm(before: PlannerData, after: PlannerData, day: DayKey): string[] {
  const form = dayFaceOf(before, day)
  const isByRule = form === (dayFace(after, day)?.k ?? 'daily')
  return isByRule || dayFaceOf(after, day) === form ? [] : [formKey(after, day, form)]
}

function pagesOn(data: PlannerData, day: DayKey, { book, weekStart }: OpenPages): string[] {
  const { before, main, after } = pagesAroundDay(data, book, day, weekStart)
  return [...before, ...(main ? [main] : []), ...after].flatMap(({ page, daily, at }) =>
    daily ? at : page ? `i:${page}` : [],
  )
}

const pageWasDeleted = (before: PlannerData, after: PlannerData, day: DayKey): boolean =>
  insertPagesAt(before, `d:${day}`).some(({ id }) => !findInsertPage(after, id))
