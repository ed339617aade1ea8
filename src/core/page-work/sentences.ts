// The questions before page work, and how a step is named afterwards.

import { pad2 } from '../base/text.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { formatDayKey } from '../calendar/local-dates.ts'
import type { PeriodSource } from '../calendar/period.ts'
import { daysPassedOver, hasDayBetween, carriedByMove } from '../edits/redate.ts'
import type { DaySummary } from '../edits/skip.ts'
import { insertKindChoice } from '../inserts/kinds.ts'
import { cutToLength } from '../lettering/cut.ts'
import { deletedPage, entryFaceChoice, type RedateJournalEntry } from '../journal/entry.ts'
import { isDayPageKind, shownChoice } from '../page-plan/faces.ts'
import { pageKindName } from '../page-plan/kind-names.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { othersOf, type SharedOthers } from '../tasks/shared.ts'
import { dayLabel } from '../texts/dates.ts'
import { currentLanguage } from '../texts/translate.ts'
import { redateText as text } from './redate-texts.ts'
import { datePageText } from './texts.ts'

/**
 * Puts page work into words: a summary of what a day holds, the questions before a move or a
 * change of page type, and the rows of recent work. The functions change nothing; they read the
 * planner, a summary or a journal entry and fill in texts from the two tables. Most of them build
 * a list in which a part that does not apply is false, null or 0, and filter it before it is
 * joined or returned. A new part has to follow that pattern, or it shows up as a stray word.
 */
const NAMED_TASKS = 3
const NAME_LENGTH = 14

/**
 * Gives an empty string for a day that has nothing to sum up. COMMENT, LINKS and MEMO are written
 * the same in both languages, so they do not come from the table.
 */
export function daySummaryText({ tasks, notes, ddays, pads, decos, inserts, ink, ...has }: DaySummary): string {
  const named = tasks
    .slice(0, NAMED_TASKS)
    .map((task) => cutToLength(task, NAME_LENGTH))
    .join(', ')
  // Five tasks give three names "and 2 more", and the count before the brackets is still 5.
  const names = tasks.length > NAMED_TASKS ? text('sum.more', { names: named, n: tasks.length - NAMED_TASKS }) : named
  // An insert without counted entries is given by its name alone, one with three as "name: 3
  // entries".
  const pages = inserts.map(({ choice, entries }) => {
    const page = pageKindName(choice)
    return entries ? text('sum.entries', { page, n: entries }) : page
  })
  return [
    tasks.length && text('sum.tasks', { n: tasks.length, names }),
    notes && text('sum.notes', { n: notes }),
    has.painted && text('sum.painted'),
    has.comment && 'COMMENT',
    has.links && 'LINKS',
    has.memo && 'MEMO',
    has.color && text('sum.color'),
    ddays.length && text('sum.ddays', { n: ddays.length }),
    pads && text('sum.pads', { n: pads }),
    decos && text('sum.decos', { n: decos }),
    inserts.length && text('sum.inserts', { n: inserts.length, names: pages.join(', ') }),
    ink && text('sum.ink', { n: ink }),
  ]
    .filter(Boolean)
    .join(' · ')
}

/** Null for a page without tasks that stand in other planners too. */
export function sharedTasksWarning(data: PlannerData, day: DayKey, shared: SharedOthers): string | null {
  // Counts tasks, not planners: a task that stands in three other planners adds one. A day without
  // a record counts as having no tasks.
  const n = (dayRecordOf(data, day)?.tasks ?? []).filter(({ id }) => othersOf(shared, day, id).length).length
  return n ? text('shared', { n }) : null
}

/** Null when the move of a page leaves all tasks that were carried over from it on their day. */
export function carriedText(data: PlannerData, period: PeriodSource | null, from: DayKey, to: DayKey): string | null {
  const carried = carriedByMove(data, period, from, to)
  return carried && text('carried', { n: carried.n, day: dayLabel(carried.day) })
}

/** `undoKey` is null where there is no keyboard. */
export function moveConfirmLines(
  data: PlannerData,
  period: PeriodSource | null,
  from: DayKey,
  to: DayKey,
  undoKey: string | null,
  shared: SharedOthers,
): string[] {
  // One day passed over is named, several are only counted, and none adds no line.
  const between = daysPassedOver(data, period, from, to)
  // The first and the last line are always there; those between depend on the move. The filter by
  // type drops both false and null and leaves a list of strings.
  return [
    text('confirmWhole', { from: dayLabel(from) }),
    to < from && hasDayBetween(data, period, to, from) && text('confirmPast'),
    between.length === 1 && text('confirmOneBetween', { day: dayLabel(between[0]!) }),
    between.length > 1 && text('confirmBetween', { n: between.length }),
    carriedText(data, period, from, to),
    sharedTasksWarning(data, from, shared),
    undoKey ? text('confirmUndo', { key: undoKey }) : text('confirmUndoTouch'),
  ].filter((line) => typeof line === 'string')
}

export function swapQuestion(data: PlannerData, day: DayKey, choice: string) {
  const present = shownChoice(data, day)
  // The faces of the day's own page are one sheet: no page stays behind it.
  const isOneSheet = isDayPageKind(present) && isDayPageKind(choice)
  // Three cases: the writing stays on a page behind, the sheet becomes 'tlog', or it goes from one
  // day page face to another that is not 'tlog'. The body names the present type, as the one to
  // change back to, while the title names the new one.
  const body = !isOneSheet ? 'swapAskBody' : choice === 'tlog' ? 'swapAskToTlogBody' : 'swapAskTlogBody'
  return {
    title: datePageText('swapAskTitle', { to: pageKindName(choice) }),
    body: datePageText(body, { back: pageKindName(present) }),
    ok: datePageText('swapAskOK'),
  }
}

export function recentRowText(entry: RedateJournalEntry, today: DayKey): string {
  return [whatHappened(entry), whenText(new Date(entry.at), today), entry.state === 'undone' && text('recentUndone')]
    .filter(Boolean)
    .join(' · ')
}

/**
 * Skip and restore name one day. Move and swap share the text with the arrow, which points to a
 * day for a move and to a page type for a swap.
 */
function whatHappened(entry: RedateJournalEntry): string {
  const day = dayLabel(entry.from)
  if (entry.op === 'skip') return text('recentSkip', { day })
  if (entry.op === 'restore') return text('recentRestore', { day })
  const page = entry.op === 'delete' && deletedPage(entry)?.item
  if (page) return text('recentDelete', { day, page: pageKindName(insertKindChoice(String(page.k), page.look)) })
  const to = entry.op === 'swap' ? pageKindName(entryFaceChoice(entry)) : dayLabel(entry.to)
  return text('recentMove', { from: day, to })
}

/**
 * Only today and yesterday get a time; an older entry shows its date alone.
 */
function whenText(at: Date, today: DayKey): string {
  const day = formatDayKey(at)
  if (day !== today && day !== addDaysToKey(today, -1)) return dayLabel(day)
  const [hour, minutes] = [at.getHours(), pad2(at.getMinutes())]
  // English uses twelve hours, where 0 and 12 both become 12: 0:05 gives "12:05 AM" and 13:05
  // gives "1:05 PM". Otherwise the hour has two digits out of 24, as in "09:05".
  const time =
    currentLanguage() === 'en' ? `${hour % 12 || 12}:${minutes} ${hour < 12 ? 'AM' : 'PM'}` : `${pad2(hour)}:${minutes}`
  return text(day === today ? 'todayAt' : 'yesterdayAt', { time })
}
