// Saved D-days write copies of themselves onto the days that are opened, and keep those copies up to date.
import { ddayCopyId, isUuid } from '../base/ids.ts'
import { settled } from '../base/produce.ts'
import { entriesOf } from '../base/tables.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { dayOfStamp } from '../calendar/local-dates.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import {
  ddayOccurrenceKey,
  ddayRepeatRule,
  ddayShowsOnDays,
  isAttachedDDay,
  isStampedDDay,
  MAX_DDAYS,
  savedDDayOf,
} from '../ddays/ddays.ts'
import { isDayHidden, isSkipped } from '../page-plan/hidden-days.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { dayHasRecord } from '../records/day.ts'
import { extRemove } from '../records/ext-bag.ts'
import type { DayKey, DDay, PlannerData, PlannerDraft } from '../records/types.ts'
import { madeNamespaceOf, markMade, wasMade } from '../repeats/repeating-tasks.ts'
import { nextOccurrenceIso } from '../repeats/rules.ts'
import { editDayRecord } from './day.ts'

export interface StampOptions {
  /** The saved D-day whose editor is open; its title is still being typed. */
  readonly editing?: string | null
}

/** Tells whether it changed anything. Days before today and days without a page stay as they are. */
export function placeDDaysOnDay(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  today: DayKey,
  { editing = null }: StampOptions = {},
): boolean {
  if (!isDayKey(day) || day < today || !bookHasDay(period, day)) return false
  if (isSkipped(data, day) || isDayHidden(data, day, period)) return false
  const before = dayRecordOf(data, day)?.ddays ?? []
  const standing = before.flatMap((copy) => refreshed(data, copy, day, editing) ?? [])
  const wanted = settled(data.prefs.ddays).flatMap(
    (saved) => (ddayShowsOnDays(saved) && isUuid(saved.id) && copyFor(saved, day, editing)) || [],
  )
  const coming = wanted.filter(
    (copy) =>
      !standing.some(({ source }) => source === copy.source) &&
      !wasMade(data, day, ddayOccurrenceKey(copy.source, day)),
  )
  const next = withRoom(data, day, standing, coming)

  let changed = next.length !== before.length || next.some((copy, at) => copy !== before[at])
  for (const { source } of wanted) {
    const key = ddayOccurrenceKey(source, day)
    if (wasMade(data, day, key) || !next.some((copy) => copy.source === source)) continue
    markMade(data, day, key)
    changed = true
  }
  // What gave way was not taken off: it comes back as soon as there is room.
  for (const copy of standing)
    if (!next.includes(copy)) extRemove(data, madeNamespaceOf(day), ddayOccurrenceKey(copy.source!, day))
  if (changed)
    editDayRecord(data, day, (record) => {
      record.ddays = next as typeof record.ddays
    })
  return changed
}

/**
 * Those that a day has room for, with the ones whose day it is at the top. What a person put there stays; then come those
 * whose day it is, those that stand there already, and the others, each as in the list.
 */
function withRoom(data: PlannerDraft, day: DayKey, standing: readonly DDay[], coming: readonly DDay[]): DDay[] {
  const isDue = ({ date }: DDay) => dayOfStamp(date) === day
  const all = [...coming.filter(isDue), ...standing, ...coming.filter((copy) => !isDue(copy))]
  if (all.length <= MAX_DDAYS) return all
  const byHand = standing.filter((copy) => !isStampedCopy(data, copy, day))
  const { ddays } = settled(data.prefs)
  const rank = (copy: DDay) => (isDue(copy) ? 0 : standing.includes(copy) ? 1 : 2)
  const place = (copy: DDay) => rank(copy) * ddays.length + ddays.findIndex(({ id }) => id === copy.source)
  const others = all.filter((copy) => !byHand.includes(copy)).toSorted((a, b) => place(a) - place(b))
  const kept = new Set([...byHand, ...others.slice(0, Math.max(0, MAX_DDAYS - byHand.length))])
  return all.filter((copy) => kept.has(copy))
}

/** What a saved D-day that shows on days writes onto this one, or null when it does not. */
function copyFor(saved: DDay, day: DayKey, editing: string | null): (DDay & { readonly source: string }) | null {
  const rule = ddayRepeatRule(saved)
  const past = (dayOfStamp(saved.date) ?? '') < day
  if (!rule && (!saved.title || saved.id === editing || past)) return null
  const date = rule ? nextOccurrenceIso(rule, day) : saved.date
  if (!date) return null
  const { id, title, wd } = saved
  return { id: ddayCopyId(id, day), title, date, source: id, ...(wd === undefined ? {} : { wd }) }
}

/** A copy as its saved D-day has it now; null when it no longer belongs on the day. */
function refreshed(data: PlannerDraft, copy: DDay, day: DayKey, editing: string | null): DDay | null {
  const saved = savedDDayOf(data, copy)
  if (!saved) return copy
  const rule = ddayRepeatRule(saved)
  const stamped = isUuid(saved.id) && copy.id === ddayCopyId(saved.id, day)
  let next: DDay = copy
  if (rule) next = changedDate(copy, nextOccurrenceIso(rule, day) ?? copy.date)
  else if (stamped && isAttachedDDay(saved) && copy.date !== saved.date) {
    const key = ddayOccurrenceKey(saved.id, day)
    if ((dayOfStamp(saved.date) ?? '') < day && wasMade(data, day, key)) {
      extRemove(data, madeNamespaceOf(day), key)
      return null
    }
    next = changedDate(copy, saved.date)
  }
  if (!stamped || !isStampedDDay(saved)) return next
  if (saved.title && saved.id !== editing && saved.title !== next.title) next = { ...next, title: saved.title }
  return saved.wd !== undefined && saved.wd !== next.wd ? { ...next, wd: saved.wd } : next
}

/** The same day written on another device may have another stamp; that is no change. */
function changedDate(copy: DDay, date: string): DDay {
  return dayOfStamp(copy.date) === dayOfStamp(date) ? copy : { ...copy, date }
}

/**
 * Planners once showed their saved D-days on every day. Now each day has its own: the first two go onto the days that hold
 * something, and onto today. Every device that does this writes the same copies.
 */
export function migrateDDaysPerDay(data: PlannerDraft, today: DayKey, entry: PeriodSource | null): boolean {
  if (data.prefs.ddaysPerDay) return false
  const saved = settled(data.prefs.ddays)
    .filter((dday) => isUuid(dday.id))
    .slice(0, MAX_DDAYS)
  const days = entriesOf(settled(data.days)).filter(([, day]) => dayHasRecord(day) && !day.ddays.length)
  const targets = new Set(days.map(([day]) => day))
  if (bookHasDay(entry, today) && !(Object.hasOwn(data.days, today) && data.days[today]!.ddays.length))
    targets.add(today)
  if (saved.length)
    for (const day of targets)
      editDayRecord(data, day, (record) => {
        record.ddays = saved.map(({ id, title, date }) => ({ id: ddayCopyId(id, day), title, date, source: id }))
      })
  data.prefs.ddaysPerDay = true
  return true
}

/** D-days that a person wrote on the day itself. */
export function handmadeDDays(data: PlannerData, day: DayKey): readonly DDay[] {
  return (dayRecordOf(data, day)?.ddays ?? []).filter((copy) => !isStampedCopy(data, copy, day))
}

function isStampedCopy(data: PlannerData | PlannerDraft, copy: DDay, day: DayKey): boolean {
  const saved = savedDDayOf(data, copy)
  return saved !== null && isStampedDDay(saved) && isUuid(saved.id) && copy.id === ddayCopyId(saved.id, day)
}

/** Takes the copies that wrote themselves off a day, so that they can write themselves again. */
export function dropStampedDDays(data: PlannerDraft, day: DayKey): void {
  const stamped = (dayRecordOf(data, day)?.ddays ?? []).filter((copy) => isStampedCopy(data, copy, day))
  if (!stamped.length) return
  for (const copy of stamped) extRemove(data, madeNamespaceOf(day), ddayOccurrenceKey(copy.source!, day))
  const ids = new Set(stamped.map((copy) => copy.id))
  editDayRecord(data, day, (record) => {
    record.ddays = record.ddays.filter((copy) => !ids.has(copy.id))
  })
}
