// Whether a page of a day, a week or a month looks otherwise after a change. What repeats, D-days and money are seen on pages far
// from the one on which they were written: so the page is asked what it shows, before and after.
import { sameJson } from '../base/same.ts'
import type { PeriodSource } from '../calendar/period.ts'
import { weekDays, type WeekStartNumber } from '../calendar/weeks.ts'
import { openedDay } from '../edits/opened-days.ts'
import { monthTaskDues } from '../inserts/month-tasks.ts'
import { daysOfMonth } from '../ledger/budgets.ts'
import { type LedgerData, countedLedger } from '../ledger/ledger.ts'
import { ledgerMonthKey, parseLedgerMonth } from '../ledger/records.ts'
import { ledgerDaySummary } from '../ledger/sums.ts'
import { monthHabitsOf } from '../month-plan/habits.ts'
import { monthPlanOf } from '../month-plan/plan.ts'
import { monthEventsAround } from '../monthly/events.ts'
import { monthFacts } from '../monthly/facts.ts'
import { expandMonthEvent } from '../monthly/lanes.ts'
import type { DayKey, PageKind, PlannerData } from '../records/types.ts'
import { dayFaceOf } from './faces.ts'
import { monthPageCount, pageLooks, weeklyLookOfSlot } from './looks.ts'

export interface DatedPage {
  readonly kind: PageKind
  /** Any day of the week or month. */
  readonly day: DayKey
  /** 1 on the second page of a week or month. */
  readonly slot?: number
}

export interface PageCalendar {
  readonly period: PeriodSource | null
  readonly weekStart: WeekStartNumber
  readonly today: DayKey
}

/**
 * Builds what the page shows from each state and compares the two as JSON, so a field left out of
 * the lists below can change without being reported.
 */
export function pageShowsChange(
  page: DatedPage,
  before: PlannerData,
  after: PlannerData,
  calendar: PageCalendar,
): boolean {
  const shown = { daily: shownOnDay, weekly: shownInWeek, monthly: shownInMonth }[page.kind]
  return !sameJson(shown(before, page, calendar), shown(after, page, calendar))
}

function shownOnDay(data: PlannerData, { day }: DatedPage, { period, today }: PageCalendar): unknown {
  // Notes are taken out of the rest because a day with the 'tasks' face must not report a change
  // in them.
  const { notes, ...shown } = openedDay(data, period, day, today) ?? {}
  return [shown, dayFaceOf(data, day) !== 'tasks' && notes, monthHabitsOf(data, day)]
}

function shownInWeek(data: PlannerData, page: DatedPage, { period, weekStart, today }: PageCalendar): unknown {
  const days = weekDays(page.day, weekStart)
  const look = weeklyLookOfSlot(data.ext, page.slot ?? 0)
  if (look === 'ledger') return moneyOn(countedLedger(data, period), days)
  // With null on both sides nothing is reported. A switch between diary and another look still is,
  // since null differs from a list.
  if (look === 'diary') return null
  return days.map((day) => {
    const { tasks, slots, notes, dayOff, theme } = openedDay(data, period, day, today) ?? {}
    return [tasks, slots, notes, dayOff, theme]
  })
}

function shownInMonth(data: PlannerData, page: DatedPage, { period, weekStart, today }: PageCalendar): unknown {
  const month = page.day.slice(0, 7)
  const facts = monthFacts(data, month, weekStart, today, period)
  if (!facts) return null
  const look = pageLooks(data.ext).m
  if (look === 'todo') return [facts, monthPlanOf(data, month)]
  // The grid also holds days of the neighbouring months: an event on 2 January is in a cell of
  // December 2026.
  const { first, last } = facts.grid
  const events = monthEventsAround(data, first, last).flatMap((event) => expandMonthEvent(event, first, last))
  if (look === 'events') {
    // Only these parts of a cell count here, so an edited task alone does not make an events page
    // differ.
    const marks = facts.cells.map(({ veil, layout: { sticker, diary, dayOff } }) => [veil, sticker, diary, dayOff])
    return [marks, facts.ddays, events, monthTaskDues(data, first, last), monthPlanOf(data, month)]
  }
  const ledger = countedLedger(data, period)
  // Money is taken for the days of the month itself, not for the whole grid.
  const days = daysOfMonth(month)
  const own = parseLedgerMonth(ledger.record(ledgerMonthKey(month)))
  // The summary is the second of two pages, or the only one when the month has a single page.
  const isSummary = page.slot === 1 || monthPageCount(data.ext) === 1
  if (!isSummary) return [moneyOn(ledger, days), own.mb, events]
  // Day keys compare in date order as strings. With today at 2026-12-31, December counts all 31
  // days and January none, while regular entries below are asked for the whole month.
  const passed = days.filter((day) => day <= today)
  return [moneyOn(ledger, passed), days.map((day) => ledger.regularEntriesOn(day)), own]
}

/**
 * The settings stand beside the sums, so a change in them counts even where the sums stay equal.
 */
const moneyOn = (ledger: LedgerData, days: readonly DayKey[]) => [
  ledger.cfg,
  days.map((day) => ledgerDaySummary(ledger, day)),
]
