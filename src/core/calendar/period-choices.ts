// How long a new planner may last, for a person who does not want to pick a last day.
import type { DayKey } from '../records/types.ts'
import { translate } from '../texts/translate.ts'
import { civilOfKey, dayIndexOf, daysInMonth, daysOfCivil, dayKeyOfIndex } from './day-key.ts'

/** `months` is null for the end of the year. */
export const PERIOD_CHOICES = [
  { id: 'month1', title: '1개월', months: 1 },
  { id: 'month3', title: '3개월', months: 3 },
  { id: 'month6', title: '6개월', months: 6 },
  { id: 'year1', title: '1년', months: 12 },
  { id: 'yearEnd', title: '올해 말', months: null },
] as const

export type PeriodChoice = (typeof PERIOD_CHOICES)[number]['id']

const choiceOf = (choice: PeriodChoice) => PERIOD_CHOICES.find(({ id }) => id === choice)!

export const periodChoiceTitle = (choice: PeriodChoice): string => translate(choiceOf(choice).title)

/** The last day: the one before the same date so many months later, or the last of a shorter month. */
export function periodEndFor(start: DayKey, choice: PeriodChoice): DayKey {
  const civil = civilOfKey(start)
  if (!civil) return start
  const [year, month, day] = civil
  const { months } = choiceOf(choice)
  if (months === null) return dayKeyOfIndex(daysOfCivil(year, 12, 31))
  const later = month - 1 + months
  const [endYear, endMonth] = [year + Math.trunc(later / 12), (later % 12) + 1]
  const last = daysInMonth(endYear, endMonth)
  return dayKeyOfIndex(day > last ? daysOfCivil(endYear, endMonth, last) : daysOfCivil(endYear, endMonth, day) - 1)
}

/** The end of the year, unless that is less than 30 days away. */
export function defaultPeriodEnd(start: DayKey): DayKey {
  const yearEnd = periodEndFor(start, 'yearEnd')
  return (dayIndexOf(yearEnd) ?? 0) - (dayIndexOf(start) ?? 0) >= 30 ? yearEnd : periodEndFor(start, 'year1')
}
