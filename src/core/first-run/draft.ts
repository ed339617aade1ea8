// The planner that a new owner is about to make.
import { cutCharacters } from '../base/text.ts'
import { addDaysToKey, dayIndexOf } from '../calendar/day-key.ts'
import { addDays, formatDayKey, mondayOf } from '../calendar/local-dates.ts'
import { addMonthsToKey } from '../calendar/months.ts'
import type { PlannerPeriod } from '../calendar/period.ts'
import type { BookFields } from '../page-plan/draft.ts'
import { CATEGORY_PALETTE } from '../page/colours.ts'
import type { BookEntry, DayKey } from '../records/types.ts'
import { translate } from '../texts/translate.ts'
import { welcomeText } from './texts.ts'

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
  /** The person picked the cover's colour. */
  readonly coloured?: boolean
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

/** The last day of so many months from `start` on. */
export const monthsEnd = (start: DayKey, months: number): DayKey => addDaysToKey(addMonthsToKey(start, months), -1)

/** The day that the welcome's pictures show as today: the Tuesday of this week, the fullest of the sample weeks. */
export const demoToday = (now: Date): Date => addDays(mondayOf(now), 1)

/** What the wizard is handed of it. */
export const draftFields = (
  draft: FirstRunDraft,
): BookFields & { readonly named: boolean; readonly coloured: boolean } => ({
  name: firstRunDraftName(draft),
  named: firstRunNameTyped(draft),
  start: draft.start,
  end: draftEnd(draft),
  cover: draft.cover,
  coloured: draft.coloured === true,
})

/** An end that would come before the new start moves along, and the period keeps its length. */
export function withStart(draft: FirstRunDraft, start: DayKey): FirstRunDraft {
  if (draft.end >= start) return { ...draft, start }
  return { ...draft, start, end: addDaysToKey(start, Math.max(0, dayIndexOf(draft.end)! - dayIndexOf(draft.start)!)) }
}

/** Null without an end. Whole years and whole months under a year are named too. */
export function plannerLengthText({ start, end }: PlannerPeriod): string | null {
  if (end === undefined) return null
  const days = dayIndexOf(end)! - dayIndexOf(start)! + 1
  const months = Math.round(days / (365.25 / 12))
  const whole = months > 0 && monthsEnd(start, months) === end
  if (whole && months % 12 === 0) return welcomeText('length.years', { n: months / 12, days })
  if (whole && months < 12) return welcomeText('length.months', { n: months, days })
  return welcomeText('length.days', { days })
}
