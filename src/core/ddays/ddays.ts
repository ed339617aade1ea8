// D-days: countdowns to a date. A planner keeps a list of them; days carry copies, written by the repeat rule of the saved
// one, by its wish to stand on every day, or by hand.

import { formatDayKey, dayOfStamp } from '../calendar/local-dates.ts'
import { dayIndexOf } from '../calendar/day-key.ts'
import { workdaysBetween } from '../calendar/holidays.ts'
import type { DayKey, DDay, IsoTime, PlannerData, PlannerDraft, RepeatRule } from '../records/types.ts'
import { markMade } from '../repeats/repeating-tasks.ts'
import { isValidRepeatRule, nextOccurrenceIso } from '../repeats/rules.ts'

/** The most D-days that a day carries. */
export const MAX_DDAYS = 2

/** The repeat rule, when this version can read it. */
export function ddayRepeatRule(dday: Pick<DDay, 'rep'>): RepeatRule | null {
  return isValidRepeatRule(dday.rep) ? dday.rep : null
}

/** It has a rule, but a damaged one or one of a later version. */
export const hasUnreadableRule = (dday: Pick<DDay, 'rep'>): boolean =>
  dday.rep !== undefined && dday.rep !== null && !isValidRepeatRule(dday.rep)

export const ddayName = (dday: Pick<DDay, 'title'>): string => dday.title || 'D-day'

/** Stands on every day until its date. */
export function isAttachedDDay(dday: Pick<DDay, 'rep' | 'att'>): boolean {
  return (dday.rep === undefined || dday.rep === null) && dday.att === true
}

/** Writes itself onto days. */
export function isStampedDDay(dday: Pick<DDay, 'rep' | 'att'>): boolean {
  return ddayRepeatRule(dday) !== null || isAttachedDDay(dday)
}

/** A repeating one writes itself onto days unless that was switched off. */
export function ddayShowsOnDays(dday: Pick<DDay, 'rep' | 'att'>): boolean {
  const rule = ddayRepeatRule(dday)
  return rule ? rule.auto !== false : isAttachedDDay(dday)
}

/** The saved D-day that a day's copy came from. */
export function savedDDayOf(data: PlannerData, copy: Pick<DDay, 'source'>): DDay | null {
  return data.prefs.ddays.find((saved) => saved.id === copy.source) ?? null
}

/** Whether it is among those of a day, which shows it once: a copy that comes from another day has an id of its own. */
export function hasDDay(ddays: readonly DDay[], { id, title, date, source }: DDay): boolean {
  return ddays.some(
    (other) =>
      other.id === id ||
      (source === undefined ? other.title === title && other.date === date : other.source === source),
  )
}

/** The date it counts to, seen from a day: of a repeating one the next time it is due. */
export function ddayTargetIso(dday: Pick<DDay, 'rep' | 'date'>, day: DayKey): IsoTime {
  const rule = ddayRepeatRule(dday)
  return (rule && nextOccurrenceIso(rule, day)) ?? dday.date
}

/** "D-3", "D-DAY" or "D+3"; nothing for a date that cannot be read. Only the day itself is D-DAY, also in working days. */
export function ddayLabel(date: IsoTime | DayKey | Date, from: DayKey | Date, workdaysOnly = false): string {
  const target = dayOf(date)
  const day = dayOf(from)
  const [a, b] = [dayIndexOf(day), dayIndexOf(target)]
  if (a === null || b === null) return ''
  if (a === b) return 'D-DAY'
  const days = workdaysOnly ? workdaysBetween(day!, target!) : b - a
  return days > 0 ? `D-${days}` : `D+${-days}`
}

function dayOf(date: IsoTime | DayKey | Date): DayKey | null {
  return typeof date === 'string' ? dayOfStamp(date) : formatDayKey(date)
}

// What was written once is never written again

export function ddayOccurrenceKey(savedId: string, day: DayKey): string {
  return `d/${savedId}/${day}`
}

/** A copy that a person takes off or changes must not be written again by its saved D-day. */
export function markDDayCopyMade(data: PlannerDraft, copy: Pick<DDay, 'source'>, day: DayKey): void {
  const saved = savedDDayOf(data, copy)
  if (saved && isStampedDDay(saved)) markMade(data, day, ddayOccurrenceKey(saved.id, day))
}
