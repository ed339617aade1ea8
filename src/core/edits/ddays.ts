// D-days of a planner: the copies that stand on days, and the saved list that most of them come from.
import { ddayCopyId, isUuid } from '../base/ids.ts'
import type { Draft } from '../base/produce.ts'
import { settled } from '../base/produce.ts'
import { sameJson } from '../base/same.ts'
import { entriesOf } from '../base/tables.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { dayOfStamp, stampOfDay } from '../calendar/local-dates.ts'
import {
  ddayOccurrenceKey,
  ddayRepeatRule,
  ddayTargetIso,
  hasDDay,
  isAttachedDDay,
  isStampedDDay,
  markDDayCopyMade,
  MAX_DDAYS,
  savedDDayOf,
} from '../ddays/ddays.ts'
import { extRemove } from '../records/ext-bag.ts'
import type { DayKey, DDay, IsoTime, PlannerData, PlannerDraft, RepeatRule } from '../records/types.ts'
import { madeNamespaceOf } from '../repeats/repeating-tasks.ts'
import { isValidRepeatRule, nextOccurrenceIso } from '../repeats/rules.ts'
import { editDayRecord, readDayRecord, removeWhere } from './day.ts'

/** A D-day as a person enters it. */
export interface NewSavedDDay {
  readonly id: string
  readonly title: string
  readonly date: DayKey
  readonly rep?: RepeatRule | null
  /** Stands on every day until its date; the default. */
  readonly att?: boolean
  /** Counts working days only. */
  readonly wd?: boolean
}

export interface NewDDay extends Omit<NewSavedDDay, 'id'> {
  /** Keeps it in the list as well; one that repeats always is. */
  readonly save?: boolean
}

/** Ids for the entry of the list and for the day's copy, when that has none of its own. */
export interface DDayIds {
  readonly saved: string
  readonly copy: string
}

/** Writes a D-day on a day and answers the copy's id; null when the day is full. */
export function addDDayIn(data: PlannerDraft, day: DayKey, dday: NewDDay, today: DayKey, ids: DDayIds): string | null {
  if (readDayRecord(data, day).ddays.length >= MAX_DDAYS) return null
  const { save = true, wd } = dday
  let saved: DDay | null = null
  if (save || isValidRepeatRule(dday.rep)) {
    addSavedDDayIn(data, { ...dday, id: ids.saved }, today)
    saved = settled(data.prefs.ddays.at(-1)!)
  }
  const copy: DDay = {
    id: saved ? copyIdOn(saved, day, ids.copy) : ids.copy,
    title: dday.title,
    date: (saved && repeatDate(saved, day)) ?? stampOfDay(dday.date),
    ...(saved ? { source: saved.id } : {}),
    ...(wd ? { wd } : {}),
  }
  addCopy(data, day, copy)
  return copy.id
}

function addCopy(data: PlannerDraft, day: DayKey, copy: DDay): void {
  editDayRecord(data, day, (record) => record.ddays.push(copy as Draft<DDay>))
}

/** Copies that write themselves onto days have an id that follows from the day, the same on every device. */
function copyIdOn(saved: DDay, day: DayKey, newId: string): string {
  const stamps = ddayRepeatRule(saved) !== null || (isAttachedDDay(saved) && day <= (dayOfStamp(saved.date) ?? ''))
  return stamps && isUuid(saved.id) ? ddayCopyId(saved.id, day) : newId
}

/** When a repeating one is due next, seen from a day. */
function repeatDate(saved: DDay, day: DayKey) {
  const rule = ddayRepeatRule(saved)
  return rule && nextOccurrenceIso(rule, day)
}

/** Writes a D-day of the list on a day. False when the day is full or has it already. */
export function applyDDayIn(data: PlannerDraft, savedId: string, day: DayKey, newId: string): boolean {
  const saved = settled(data.prefs.ddays).find((dday) => dday.id === savedId)
  const { ddays } = readDayRecord(data, day)
  if (!saved || ddays.length >= MAX_DDAYS || ddays.some((dday) => dday.source === savedId)) return false
  addCopy(data, day, {
    id: copyIdOn(saved, day, newId),
    title: saved.title,
    date: ddayTargetIso(saved, day),
    source: savedId,
    ...(saved.wd === undefined ? {} : { wd: saved.wd }),
  })
  return true
}

/** Writes the D-days of the day before on a day, as far as there is room. */
export function copyPreviousDDaysIn(data: PlannerDraft, day: DayKey, newIds: readonly string[]): void {
  readDayRecord(data, addDaysToKey(day, -1)).ddays.forEach((dday, at) => {
    const { ddays } = readDayRecord(data, day)
    if (ddays.length >= MAX_DDAYS || hasDDay(ddays, dday)) return
    const saved = savedDDayOf(settled<PlannerData>(data), dday)
    const { title, source, wd } = dday
    addCopy(data, day, {
      id: saved ? copyIdOn(saved, day, newIds[at]!) : newIds[at]!,
      title,
      date: (saved && repeatDate(saved, day)) ?? dday.date,
      ...(source === undefined ? {} : { source }),
      ...(wd === undefined ? {} : { wd }),
    })
  })
}

/** Counts working days only, on every day that shows the same D-day. */
export function setDDayWorkdaysIn(data: PlannerDraft, id: string, day: DayKey, on: boolean): void {
  const dday = readDayRecord(data, day).ddays.find((other) => other.id === id)
  if (!dday || (dday.wd === true) === on) return
  const saved = data.prefs.ddays.find((other) => other.id === dday.source)
  const set = (on_: DayKey, test: (other: DDay) => boolean) =>
    editDayRecord(data, on_, (record) => {
      for (const other of record.ddays) if (test(other)) other.wd = on
    })
  if (!saved) return set(day, (other) => other.id === id)
  saved.wd = on
  const ofSource = (other: DDay) => other.source === saved.id
  for (const [key, record] of entriesOf(settled<PlannerData>(data).days))
    if (record.ddays.some((other) => ofSource(other) && (other.wd === true) !== on)) set(key, ofSource)
}

/** Takes a D-day off a day. One that writes itself onto days does not come back there. */
export function removeDDayIn(data: PlannerDraft, id: string, day: DayKey): void {
  const dday = readDayRecord(data, day).ddays.find((other) => other.id === id)
  if (!dday) return
  markDDayCopyMade(data, dday, day)
  editDayRecord(data, day, (record) => removeWhere(record.ddays, (other) => other.id === id))
}

/** What can be changed in the editor of a D-day. */
export interface DDayChange {
  readonly title?: string
  readonly date?: DayKey
}

/** Changes a D-day on one day. A new name of one that stands on every day reaches the list too. */
export function editDDayIn(data: PlannerDraft, id: string, day: DayKey, change: DDayChange): void {
  const dday = readDayRecord(data, day).ddays.find((other) => other.id === id)
  if (!dday) return
  editDayRecord(data, day, (record) =>
    writeChange(
      record.ddays.find((other) => other.id === id)!,
      change,
    ),
  )
  const saved = data.prefs.ddays.find((other) => other.id === dday.source)
  const { title } = change
  if (saved && title !== undefined && title !== dday.title && isStampedDDay(saved) && copyIdOn(saved, day, '') === id)
    saved.title = title
}

/** The stamp of a date that stays is left as it is: in another time zone a new one could name another day. */
function writeChange(dday: Draft<DDay>, { title, date }: DDayChange): void {
  if (title !== undefined) dday.title = title
  if (date !== undefined) dday.date = stampOfDay(date, dday.date)
}

export function addSavedDDayIn(
  data: PlannerDraft,
  { id, title, date, rep, att = true, wd }: NewSavedDDay,
  today: DayKey,
): void {
  const rule = isValidRepeatRule(rep) ? rep : null
  const stamp = (rule && nextOccurrenceIso(rule, today)) ?? stampOfDay(date)
  const saved: DDay = { id, title, date: stamp, ...(rule ? { rep: rule } : { att }), ...(wd ? { wd } : {}) }
  data.prefs.ddays.push(saved as Draft<DDay>)
}

export function editSavedDDayIn(
  data: PlannerDraft,
  id: string,
  change: DDayChange & { readonly att?: boolean },
  today: DayKey,
): void {
  const saved = data.prefs.ddays.find((dday) => dday.id === id)
  if (!saved) return
  const { date } = saved
  writeChange(saved, change)
  if (change.att !== undefined) saved.att = change.att
  if (saved.date !== date) redateHandmadeCopies(data, settled(saved), date, today)
}

/** Copies that were attached by hand do not follow by themselves: they would go on counting to the old date. */
function redateHandmadeCopies(data: PlannerDraft, saved: DDay, before: IsoTime, today: DayKey): void {
  for (const day of daysItWroteOn(settled<PlannerData>(data), saved, today))
    editDayRecord(data, day, ({ ddays }) => {
      const copy = ddays.find(({ source }) => source === saved.id)!
      const counted = dayOfStamp(copy.date) === dayOfStamp(before)
      if (counted && copy.id !== ddayCopyId(saved.id, day)) copy.date = saved.date
    })
}

/** Makes a D-day of the list repeat, or, with null, count to its one date again. */
export function setSavedDDayRepeatIn(data: PlannerDraft, id: string, rep: RepeatRule | null, today: DayKey): void {
  const saved = data.prefs.ddays.find((dday) => dday.id === id)
  if (!saved) return
  if (rep === null) {
    if (saved.rep === undefined || saved.rep === null) return
    const rule = ddayRepeatRule(saved)
    saved.rep = null
    if (rule && rule.auto !== false) saved.att = true
  } else if (isValidRepeatRule(rep) && !sameJson(settled(saved).rep, rep)) {
    saved.rep = rep as Draft<RepeatRule>
    saved.date = nextOccurrenceIso(rep, today) ?? saved.date
  }
}

/** Removes a D-day from the list, and from today on the copies that it wrote itself. */
export function removeSavedDDayIn(data: PlannerDraft, id: string, today: DayKey): void {
  const saved = settled(data.prefs.ddays).find((dday) => dday.id === id)
  if (!saved) return
  for (const day of daysItWroteOn(settled<PlannerData>(data), saved, today)) removeItsCopy(data, saved, day)
  removeWhere(data.prefs.ddays, (dday) => dday.id === id)
}

/** Undo may take a D-day from the list that has written itself onto days since. Redo lets it write itself there again. */
export function removeCopiesOfUndone(current: PlannerData, data: PlannerDraft, today: DayKey): void {
  const stay = new Set(settled(data.prefs.ddays).map(({ id }) => id))
  for (const saved of current.prefs.ddays.filter(({ id }) => !stay.has(id)))
    for (const day of daysItWroteOn(settled<PlannerData>(data), saved, today)) {
      removeItsCopy(data, saved, day)
      extRemove(data, madeNamespaceOf(day), ddayOccurrenceKey(saved.id, day))
    }
}

/** The days from today on that show a D-day which writes itself onto days. */
function daysItWroteOn({ days }: PlannerData, saved: DDay, today: DayKey): DayKey[] {
  if (!isStampedDDay(saved) || !isUuid(saved.id)) return []
  return entriesOf(days).flatMap(([day, { ddays }]) =>
    day >= today && ddays.some(({ source }) => source === saved.id) ? [day] : [],
  )
}

function removeItsCopy(data: PlannerDraft, { id }: DDay, day: DayKey): void {
  const copy = ddayCopyId(id, day)
  editDayRecord(data, day, (record) => removeWhere(record.ddays, (dday) => dday.source === id && dday.id === copy))
}
