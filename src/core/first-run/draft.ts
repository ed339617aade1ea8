// The planner that a new owner is about to make.
import { cutCharacters } from '../base/text.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { addDays, formatDayKey, isoToDay, mondayOf, parseDayKey } from '../calendar/local-dates.ts'
import { addMonthsToKey } from '../calendar/months.ts'
import type { BookFields } from '../page-plan/draft.ts'
import { CATEGORY_PALETTE } from '../page/colours.ts'
import type { BookEntry, DayKey } from '../records/types.ts'
import { translate } from '../texts/translate.ts'

const NAME_CODE_POINTS = 30

export interface FirstRunDraft {
  /** As it is typed. */
  readonly name: string
  readonly placeholder: string
  readonly start: DayKey
  readonly hasEnd: boolean
  /** Kept while `hasEnd` is off. */
  readonly end: DayKey
  readonly cover: number
}

/** Samples alone take neither the first name nor the first colour. */
export function firstRunDraft(books: readonly BookEntry[], now: Date): FirstRunDraft {
  const rivals = books.some((book) => !book.isSample) ? books : []
  const base = translate('내 플래너')
  let name = base
  for (let n = 2; rivals.some((book) => book.name === name); n++) name = `${base} ${n}`
  const cover = CATEGORY_PALETTE.find(({ id }) => rivals.every((book) => book.cover !== id))?.id ?? 0
  const start = formatDayKey(now)
  return { name, placeholder: name, start, hasEnd: false, end: monthsEnd(start, 12), cover }
}

/** For an owner who leaves the welcome without a planner. */
export const firstRunDefaultDraft = (now: Date): BookFields => ({
  name: translate('내 플래너'),
  start: formatDayKey(now),
  end: null,
  cover: 0,
})

export const firstRunDraftName = ({ name, placeholder }: FirstRunDraft): string =>
  cutCharacters(name.trim() || placeholder, NAME_CODE_POINTS)

export const firstRunNameTyped = ({ name, placeholder }: FirstRunDraft): boolean =>
  name.trim() !== '' && name.trim() !== placeholder.trim()

export const draftEnd = ({ hasEnd, end }: FirstRunDraft): DayKey | null => (hasEnd ? end : null)
export const draftValid = ({ hasEnd, start, end }: FirstRunDraft): boolean => !hasEnd || end >= start

/** A day, or a time stamp. */
export const parseDraftDate = (text: string): Date | null =>
  /^\d{4}-\d{2}-\d{2}$/.test(text) ? parseDayKey(text) : isoToDay(text)

/** The last day of so many months from `start` on. */
export const monthsEnd = (start: DayKey, months: number): DayKey => addDaysToKey(addMonthsToKey(start, months), -1)

/** The day that the welcome's pictures show as today: the Tuesday of this week, the fullest of the sample weeks. */
export const demoToday = (now: Date): Date => addDays(mondayOf(now), 1)
