// A demo planner while it is being built, and its clock.
import { parseDayKey, toIsoSeconds } from '../../calendar/local-dates.ts'
import type { BookEntry, DayKey, IsoTime, PlannerDraft } from '../../records/types.ts'
import type { Language } from '../../texts/translate.ts'
import type { SampleText } from '../sample-text.ts'
import type { DemoPhotos } from './photos.ts'

export interface Demo {
  /** Changed in place: nobody else holds it yet. */
  readonly data: PlannerDraft
  readonly book: BookEntry
  readonly language: Language
  readonly photos: DemoPhotos
  readonly days: readonly DayKey[]
  readonly first: DayKey
  readonly last: DayKey
  /** The day so many after the first, also beyond the last. */
  readonly day: (index: number) => DayKey
  /** The same ids in the same order for every build of one kind on one day. */
  readonly newId: () => string
  readonly say: (text: SampleText) => string
}

export function demoTime(day: DayKey, hour: number, minute = 0): Date {
  const time = parseDayKey(day)!
  time.setHours(hour, minute)
  return time
}

/** When the planner was set up: the time of its rules. */
export const setUpTime = ({ first }: Demo): IsoTime => toIsoSeconds(demoTime(first, 9))
