// What follows from the place of an inserted page: its look, the week and the month that it shows, and its spoken name.

import { weekKeyOf, weekDays, type WeekStartNumber } from '../calendar/weeks.ts'
import { pageKeyFirstDay, pageKeyLevel } from '../page-plan/page-keys.ts'
import { extRecord, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, PageKey } from '../records/types.ts'
import { dayLabel } from '../texts/dates.ts'
import { type NoteLook, noteLookOf } from './kinds.ts'
import { findPlanPage, type PageEntry } from './pages.ts'
import { insertText, kindNameOrUnknown } from './texts.ts'

/** A page that a rule only promises has the look of its rule. */
export function insertLookOf(data: HasExt, entry: PageEntry): NoteLook {
  if (entry.kind !== 'note') return 'line'
  if (entry.look || entry.swap) return noteLookOf(entry.look)
  const stored = findPlanPage(data, entry)?.item
  return noteLookOf(stored?.look ?? (entry.rule ? extRecord(data, 'layout', entry.rule)?.look : null))
}

/** The day of an anchor that names one. */
export function dayOfInsertAnchor(at: PageKey): DayKey | null {
  return pageKeyLevel(at) === 'day' ? pageKeyFirstDay(at) : null
}

/** "YYYY-MM". `day` is the one that the page stands by: it counts where the anchor names no time. */
export function monthOfInsertAnchor(at: PageKey, day: DayKey): string {
  return (pageKeyFirstDay(at) ?? day).slice(0, 7)
}

/** The Monday that the record of the page's week is kept under. */
export function weekOfInsertAnchor(at: PageKey, day: DayKey, weekStart: WeekStartNumber): DayKey {
  const level = pageKeyLevel(at)
  const named = level === 'week' || level === 'day' ? pageKeyFirstDay(at) : null
  return weekKeyOf(named ?? day, weekStart)
}

/** The kind, and the day, week or month that the page belongs to. */
export function insertA11yName({ kind, at }: PageEntry, weekStart: WeekStartNumber): string {
  const name = kindNameOrUnknown(kind)
  const first = pageKeyFirstDay(at)
  const level = first && pageKeyLevel(at)
  if (level === 'day') return `${name}, ${dayLabel(first!)}`
  if (level === 'week') return insertText('onWeek', { name, date: dayLabel(weekDays(first!, weekStart)[0]!) })
  return level === 'month' ? insertText('onMonth', { name, m: Number(first!.slice(5, 7)) }) : name
}
