// In which order the pads beside the book are laid out, and how they are told apart.
import { weekdayShortNamesMondayFirst } from '../../calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../calendar/day-key.ts'
import { compareText } from '../../base/text.ts'
import type { DayKey } from '../../records/types.ts'
import { monthDaySlash } from '../../texts/dates.ts'
import { byStackOrder, normalizePad, type PadView } from '../records.ts'
import type { StoredPad } from './squares.ts'

export interface ReadPad {
  readonly id: string
  readonly view: PadView
}

export interface DayPad extends ReadPad {
  readonly tag: string
}

export const readPads = (pads: readonly StoredPad[], read = normalizePad): ReadPad[] =>
  pads.map(({ id, item }) => ({ id, view: read(item) }))

/**
 * Returns a new array, so the callers below may sort it without disturbing the pads they were
 * given.
 */
const onDeskAt = (pads: readonly ReadPad[], at: string) =>
  pads.filter(({ view }) => view.where === 'desk' && view.at === at)

/**
 * The id is stored outside the view, so it is merged in for the comparison.
 */
export function pinsOf(pads: readonly ReadPad[]): ReadPad[] {
  return onDeskAt(pads, 'pin').sort((a, b) => byStackOrder({ ...a.view, id: a.id }, { ...b.view, id: b.id }))
}

/** With `several` days on one desk the tags name the weekday. */
export function dayPadsOf(pads: readonly ReadPad[], days: readonly DayKey[], several = days.length > 1): DayPad[] {
  // The `Set` keeps a day that is named twice from laying out its pads twice. Days run from the
  // earliest on, and within a day the lowest `t` comes first, the reverse of the order in the
  // lists.
  return [...new Set(days)].sort(compareText).flatMap((day) =>
    onDeskAt(pads, `d:${day}`)
      .sort((a, b) => compareText(a.view.t, b.view.t) || compareText(a.id, b.id))
      .map(({ id, view }) => ({ id, view, tag: several ? weekdayAndDate(day) : monthDaySlash(day) })),
  )
}

/** "목 3/5" */
export function weekdayAndDate(day: DayKey, names = weekdayShortNamesMondayFirst()): string {
  // The ISO weekday starts at 1 for Monday, the names at index 0: a Thursday is 4 and takes index
  // 3.
  return `${names[isoWeekdayOfKey(day) - 1]} ${monthDaySlash(day)}`
}
