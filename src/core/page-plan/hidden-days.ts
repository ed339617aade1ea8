// Days without a daily page: skipped ones, and those that the planner's weekday rule turns off.

import { settled } from '../base/produce.ts'
import { type Version, versionOf, writtenBetween } from '../base/tables.ts'
import { addDaysToKey, isDayKey, isoWeekdayOfKey, MAX_WALK_DAYS } from '../calendar/day-key.ts'
import { holidayOn } from '../calendar/holidays.ts'
import { bookHasDay, type PeriodSource, periodOf } from '../calendar/period.ts'
import { extBagOf, extPatch, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, PlannerData, PlannerDraft } from '../records/types.ts'
import { emptiedPages } from './emptied-pages.ts'
import { weekendRuleOf } from './rules.ts'
import { candidateDays, dayHasWriting, writtenDayTest } from './written-days.ts'

/** Stands for public holidays in a list of weekdays off. */
export const HOLIDAYS_OFF = 8
export const SKIPPED = 'skip'
const SHOWN = 'shown'

/** ISO weekdays, and 8 when public holidays are off too. A list of all seven hides nothing. */
export function hiddenWeekdays(data: HasExt): number[] {
  const rule = weekendRuleOf(data)
  const hide = [1, 2, 3, 4, 5, 6, 7].filter((weekday) => Array.isArray(rule?.hide) && rule.hide.includes(weekday))
  if (hide.length === 7) return []
  return rule?.holidays === true ? [...hide, HOLIDAYS_OFF] : hide
}

/** Given the planner's data, a day that its owner turned on again is not hidden. */
export function weekdayHidesDay(day: DayKey, list: readonly number[], data?: HasExt): boolean {
  if (!list.length || !isDayKey(day) || (data && isDayForcedShown(data, day))) return false
  return list.includes(isoWeekdayOfKey(day)) || (list.includes(HOLIDAYS_OFF) && holidayOn(day) !== null)
}

/** The day is off because it is a holiday, not because of its weekday. */
export function holidayHidesDay(day: DayKey, list: readonly number[]): boolean {
  return list.includes(HOLIDAYS_OFF) && !list.includes(isoWeekdayOfKey(day)) && holidayOn(day) !== null
}

export function isDayForcedShown(data: HasExt, day: DayKey): boolean {
  return extRecord(data, SHOWN, day) !== null
}

/** Turns a day that the weekday rule hides on, or off again. */
export function setDayShownIn(data: PlannerDraft, day: DayKey, shown: boolean): boolean {
  return setDayRecord(data, SHOWN, day, shown)
}

export function isSkipped(data: HasExt, day: DayKey): boolean {
  return extRecord(data, SKIPPED, day) !== null
}

export function setSkippedIn(data: PlannerDraft, day: DayKey, skipped: boolean): boolean {
  return setDayRecord(data, SKIPPED, day, skipped)
}

/** Leaves out a day whose page has gone to another one: what others add to it meanwhile is to follow. */
export function setMovedIn(data: PlannerDraft, day: DayKey, to: DayKey): void {
  setSkippedIn(data, day, true)
  extPatch(data, SKIPPED, day, { to })
}

/** Where the page of a day lies now that was moved, maybe more than once; null where it was only skipped. */
export function movedTo(data: HasExt, day: DayKey): DayKey | null {
  const passed = new Set([day])
  for (let at = day; ;) {
    const to = extRecord(data, SKIPPED, at)?.to
    if (!isDayKey(to) || passed.has(to)) return null
    if (!isSkipped(data, to)) return to
    passed.add((at = to))
  }
}

function setDayRecord(data: PlannerDraft, ns: string, day: DayKey, present: boolean): boolean {
  if ((extRecord(data, ns, day) !== null) === present || !isDayKey(day)) return false
  if (present) extSet(data, ns, day, {})
  else extRemove(data, ns, day)
  return true
}

/** What is written on a day keeps its page. */
export function keepsPage(data: PlannerData, day: DayKey): boolean {
  return dayHasWriting(data, day) || emptiedPages(data).has(day)
}

export function isSkippedButWritten(data: PlannerData, day: DayKey): boolean {
  return isSkipped(data, day) && keepsPage(data, day)
}

const effectiveLists = new WeakMap<PlannerData, Map<string, readonly number[]>>()

/** The weekdays off, or none when they would leave a planner without a single day. */
export function effectiveHiddenWeekdays(data: PlannerData, period?: PeriodSource | null): readonly number[] {
  const list = hiddenWeekdays(data)
  const { start, end } = period ? periodOf(period) : { start: '', end: undefined }
  if (!list.length || end === undefined) return list
  const plain = settled(data)
  let known = effectiveLists.get(plain)
  if (!known) effectiveLists.set(plain, (known = new Map()))
  const key = `${start} ${end}`
  let effective = known.get(key)
  if (!effective) known.set(key, (effective = leavesADay(plain, start, end, list) ? list : []))
  return effective
}

function leavesADay(data: PlannerData, start: DayKey, end: DayKey, list: readonly number[]): boolean {
  for (let day = start, steps = 0; day <= end && steps < MAX_WALK_DAYS; day = addDaysToKey(day, 1), steps++)
    if (!isHiddenBy(data, day, list)) return true
  return false
}

function isHiddenBy(data: PlannerData, day: DayKey, list: readonly number[]): boolean {
  return (isSkipped(data, day) || weekdayHidesDay(day, list, data)) && !keepsPage(data, day)
}

/** The weekday rule turns the day off, written or not. */
export function weekdayHidden(
  data: PlannerData,
  day: DayKey,
  period?: PeriodSource | null,
  list: readonly number[] = effectiveHiddenWeekdays(data, period),
): boolean {
  return weekdayHidesDay(day, list, data)
}

export function hiddenByWeekendRule(data: PlannerData, day: DayKey, period?: PeriodSource | null): boolean {
  return bookHasDay(period, day) && weekdayHidden(data, day, period)
}

/** Skipped or off, and nothing written on it. */
export function isDayHidden(
  data: PlannerData,
  day: DayKey,
  period?: PeriodSource | null,
  list: readonly number[] = effectiveHiddenWeekdays(data, period),
): boolean {
  return isHiddenBy(data, day, list)
}

/** The next day with a daily page after the day, or before it for a step of -1; null at the planner's end. */
export function nextVisibleDay(
  data: PlannerData,
  period: PeriodSource | null | undefined,
  day: DayKey,
  step: 1 | -1,
): DayKey | null {
  if (!isDayKey(day)) return null
  const list = effectiveHiddenWeekdays(data, period)
  for (let steps = 0, next = addDaysToKey(day, step); steps < MAX_WALK_DAYS; steps++, next = addDaysToKey(next, step)) {
    if (!isDayKey(next) || !bookHasDay(period, next)) return null
    if (!isHiddenBy(data, next, list)) return next
  }
  return null
}

/**
 * Up to which day payments are counted when this one ends. Those of a day without a page belong to the next page of its month, or
 * to the last one there; in a month without any page they stay on their day.
 */
export function paidUntil(data: PlannerData, period: PeriodSource | null | undefined, day: DayKey): DayKey {
  const list = effectiveHiddenWeekdays(data, period)
  const inReach = (each: DayKey) => each.startsWith(day.slice(0, 7)) && bookHasDay(period, each)
  if (!isDayKey(day) || !inReach(day)) return day
  /** Beyond the month or the planner where there is none. */
  const nextPage = (from: DayKey, step: 1 | -1) => {
    let next = from
    while (inReach(next) && isHiddenBy(data, next, list)) next = addDaysToKey(next, step)
    return next
  }
  const [before, after] = [nextPage(day, -1), nextPage(addDaysToKey(day, 1), 1)]
  if (inReach(after)) return before
  return inReach(before) ? addDaysToKey(after, -1) : day
}

/** The day that is shown in a day's place: itself, the nearest inside the planner, or the next one with a page. */
export function shownDayFor(data: PlannerData, period: PeriodSource | null | undefined, day: DayKey): DayKey | null {
  if (!isDayKey(day)) return null
  const { start, end } = period ? periodOf(period) : { start: undefined, end: undefined }
  if (start !== undefined && day < start) return nextVisibleDay(data, period, addDaysToKey(start, -1), 1)
  if (end !== undefined && day > end) return nextVisibleDay(data, period, addDaysToKey(end, 1), -1)
  if (!isDayHidden(data, day, period)) return day
  return nextVisibleDay(data, period, day, 1) ?? nextVisibleDay(data, period, day, -1)
}

/** Which days of a week have a column: all of them, unless the weekday rule turns some off. */
export function shownWeekDays(
  data: PlannerData,
  days: readonly DayKey[],
  period?: PeriodSource | null,
): readonly boolean[] {
  const shown = days.map(
    (day) => !hiddenByWeekendRule(data, day, period) || isSkipped(data, day) || keepsPage(data, day),
  )
  return shown.includes(true) ? shown : days.map(() => true)
}

/** How many written days a list of weekdays would hide if writing did not keep them. */
export function countHiddenWrittenDays(
  data: PlannerData,
  list: readonly number[],
  period?: PeriodSource | null,
): number {
  return writtenDaysOff(data, list).filter((day) => bookHasDay(period, day) && !isSkipped(data, day)).length
}

let lastOff: { list: string; ext: Version; days: Version; written: readonly DayKey[] } | undefined

/** The days that the list turns off and that hold writing, in order. After an edit of days only those are looked at again. */
export function writtenDaysOff(data: PlannerData, list: readonly number[]): readonly DayKey[] {
  const plain = settled(data)
  const now = { list: list.join(), ext: versionOf(extBagOf(plain)), days: versionOf(plain.days) }
  const isOff = (day: string) => weekdayHidesDay(day, list)
  const isWritten = writtenDayTest(plain)
  const last = lastOff?.list === now.list && lastOff.ext === now.ext ? lastOff : undefined
  const edited = last && writtenBetween(last.days, now.days)
  const stays = edited && [...edited].every((day) => !isOff(day) || isWritten(day) === last.written.includes(day))
  lastOff = { ...now, written: stays ? last.written : candidateDays(plain, isOff).filter(isWritten) }
  return lastOff.written
}
