// The first day of the week in this window, as its user chose it on this device.
import { useSyncExternalStore } from 'react'
import { WEEK_STARTS, type WeekStart } from '../../core/calendar/weeks.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from './device-choice.ts'

const chosen = deviceChoice<WeekStart>('quillmoor:weekStart', {
  read: (text) => (text === 'sunday' ? text : 'monday'),
  write: (start) => (start === 'sunday' ? start : null),
})
const firstChoice = (name: string) =>
  deviceChoice<WeekStart | null>(name, {
    read: (text) => WEEK_STARTS.find((start) => start === text) ?? null,
    write: (start) => start,
  })
/** What it was before it was first changed, since that kind of page keeps to which day something belongs. */
const originals = {
  dated: firstChoice('quillmoor:firstWeekStart'),
  inserted: firstChoice('quillmoor:insertedWeekStart'),
}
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
export const unnotedWeekStart = (on: keyof typeof originals = 'dated'): WeekStart => originals[on].get() ?? current

export const readWeekStart = (): WeekStart => chosen.get()

/** Every window follows, this one too. */
export function chooseWeekStart(start: WeekStart): void {
  usageSettingChanged('week_start')
  if (start !== chosen.get())
    for (const original of Object.values(originals)) if (!original.get()) original.set(chosen.get())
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
