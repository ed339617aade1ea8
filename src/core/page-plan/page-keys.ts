// The keys of spans of time that pages stand before or after: a day, a week, a month, a year, the whole book.

import { addDaysToKey, civilOfKey, daysInMonth, isDayKey, mondayOfKey } from '../calendar/day-key.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import type { PlanLevel } from '../inserts/places.ts'
import type { DayKey, PageKey } from '../records/types.ts'

export interface DaySpan {
  readonly first: DayKey
  readonly last: DayKey
  readonly anchor: PageKey
}

const levels: Readonly<Record<string, PlanLevel>> = { d: 'day', w: 'week', m: 'month', y: 'year', b: 'book' }

export function pageKeyLevel(key: PageKey): PlanLevel | null {
  return key[1] === ':' && Object.hasOwn(levels, key[0]!) ? levels[key[0]!]! : null
}

/** The first day of the span that the key names; null for the book and for keys of pages. */
export function pageKeyFirstDay(key: PageKey): DayKey | null {
  const rest = key.slice(2)
  const level = pageKeyLevel(key)
  const day = level === 'month' ? `${rest}-01` : level === 'year' ? `${rest}-01-01` : rest
  return level && level !== 'book' && isDayKey(day) ? day : null
}

/** The span of that level which holds the day. */
export function pageKeyRange(day: DayKey, level: Exclude<PlanLevel, 'book'>, weekStart: WeekStartNumber): DaySpan {
  const [year, month] = civilOfKey(day) ?? [0, 0]
  switch (level) {
    case 'day':
      return { first: day, last: day, anchor: `d:${day}` }
    case 'week': {
      // A week from Sunday goes by the Monday after it.
      const monday = weekStart === 7 ? mondayOfKey(addDaysToKey(day, 1)) : mondayOfKey(day)
      const first = weekStart === 7 ? addDaysToKey(monday, -1) : monday
      return { first, last: addDaysToKey(first, 6), anchor: `w:${monday}` }
    }
    case 'month': {
      const key = day.slice(0, 7)
      return { first: `${key}-01`, last: `${key}-${daysInMonth(year, month)}`, anchor: `m:${key}` }
    }
    case 'year': {
      const key = day.slice(0, 4)
      return { first: `${key}-01-01`, last: `${key}-12-31`, anchor: `y:${key}` }
    }
  }
}
