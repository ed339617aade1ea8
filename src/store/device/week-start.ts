// The first day of the week in this window, as its user chose it on this device.
import { useSyncExternalStore } from 'react'
import { WEEK_STARTS, type WeekStart } from '../../core/calendar/weeks.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from './device-choice.ts'

const chosen = deviceChoice<WeekStart>('quillmoor:weekStart', {
  read: (text) => (text === 'sunday' ? text : 'monday'),
  write: (start) => (start === 'sunday' ? start : null),
})
/** What it was before it was first changed. */
const original = deviceChoice<WeekStart | null>('quillmoor:firstWeekStart', {
  read: (text) => WEEK_STARTS.find((start) => start === text) ?? null,
  write: (start) => start,
})
const listeners = new Set<(start: WeekStart, before: WeekStart) => void>()

export function isWeekStart(value: unknown): value is WeekStart {
  return WEEK_STARTS.includes(value as WeekStart)
}

/** A window whose address names a week start keeps it, whatever is chosen elsewhere; pictures of pages begin on Monday. */
const forced = forcedStart()
let current: WeekStart = forced ?? chosen.get()

export const weekStart = (): WeekStart => current

export function setWeekStart(start: WeekStart): void {
  if (forced || start === current) return
  const before = current
  current = start
  for (const listener of listeners) listener(start, before)
}

export function onWeekStartChange(listener: (start: WeekStart, before: WeekStart) => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export const useWeekStart = (): WeekStart => useSyncExternalStore(onWeekStartChange, weekStart)

/** The one that counts for what was placed and written before planners kept to which day it belongs. */
export const unnotedWeekStart = (): WeekStart => original.get() ?? current

export const readWeekStart = (): WeekStart => chosen.get()

/** Every window follows, this one too. */
export function chooseWeekStart(start: WeekStart): void {
  usageSettingChanged('week_start')
  if (start !== chosen.get() && !original.get()) original.set(chosen.get())
  chosen.set(start)
}

chosen.follow(() => setWeekStart(chosen.get()))

function forcedStart(): WeekStart | null {
  if (typeof location === 'undefined') return null
  const query = new URLSearchParams(location.search)
  const named = query.get('weekStart')
  if (isWeekStart(named)) return named
  return query.get('view') === 'snap' ? 'monday' : null
}
