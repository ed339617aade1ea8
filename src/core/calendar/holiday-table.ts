// The public holidays of Korea. A release extends the table by whole years; days outside them have no holidays.

import type { DayKey } from '../records/types.ts'

/**
 * Lists the holidays of 2026 and 2027, one record for each day. The names are written once, the
 * yearly rows point to them by key, and `HOLIDAYS` unfolds the rows into dated records when the
 * module loads. The leave tips take their first and last year from the two ends of that list, so
 * its order matters beyond looks.
 */
export interface Holiday {
  readonly day: DayKey
  readonly ko: string
  readonly en: string
  /** A working day off in place of a holiday that fell on a day off. */
  readonly substitute?: true
}

const names = {
  newYear: ['신정', 'New Year’s Day'],
  seollal: ['설날', 'Seollal'],
  march1: ['삼일절', 'Independence Movement Day'],
  labor: ['노동절', 'Labor Day'],
  children: ['어린이날', 'Children’s Day'],
  buddha: ['부처님오신날', 'Buddha’s Birthday'],
  election: ['지방선거일', 'Local Election Day'],
  memorial: ['현충일', 'Memorial Day'],
  constitution: ['제헌절', 'Constitution Day'],
  liberation: ['광복절', 'Liberation Day'],
  chuseok: ['추석', 'Chuseok'],
  foundation: ['개천절', 'National Foundation Day'],
  hangeul: ['한글날', 'Hangeul Day'],
  christmas: ['성탄절', 'Christmas Day'],
  substitute: ['대체공휴일', 'Substitute Holiday'],
} as const satisfies Record<string, readonly [ko: string, en: string]>

/**
 * Nothing sorts the rows, so they must be written in the order of their days; the years themselves
 * are walked in ascending order. A row with several days gives a record for each: "02-16 02-17
 * 02-18" becomes three. Keep to one entry a day, since `workdaysBetween` would subtract a weekday
 * listed twice two times.
 */
const years: Record<number, readonly (readonly [days: string, name: keyof typeof names])[]> = {
  2026: [
    ['01-01', 'newYear'],
    ['02-16 02-17 02-18', 'seollal'],
    ['03-01', 'march1'],
    ['03-02', 'substitute'],
    ['05-01', 'labor'],
    ['05-05', 'children'],
    ['05-24', 'buddha'],
    ['05-25', 'substitute'],
    ['06-03', 'election'],
    ['06-06', 'memorial'],
    ['07-17', 'constitution'],
    ['08-15', 'liberation'],
    ['08-17', 'substitute'],
    ['09-24 09-25 09-26', 'chuseok'],
    ['10-03', 'foundation'],
    ['10-05', 'substitute'],
    ['10-09', 'hangeul'],
    ['12-25', 'christmas'],
  ],
  2027: [
    ['01-01', 'newYear'],
    ['02-06 02-07 02-08', 'seollal'],
    ['02-09', 'substitute'],
    ['03-01', 'march1'],
    ['05-01', 'labor'],
    ['05-03', 'substitute'],
    ['05-05', 'children'],
    ['05-13', 'buddha'],
    ['06-06', 'memorial'],
    ['07-17', 'constitution'],
    ['07-19', 'substitute'],
    ['08-15', 'liberation'],
    ['08-16', 'substitute'],
    ['09-14 09-15 09-16', 'chuseok'],
    ['10-03', 'foundation'],
    ['10-04', 'substitute'],
    ['10-09', 'hangeul'],
    ['10-11', 'substitute'],
    ['12-25', 'christmas'],
    ['12-27', 'substitute'],
  ],
}

/** In the order of their days. */
export const HOLIDAYS: readonly Holiday[] = Object.entries(years).flatMap(([year, rows]) =>
  rows.flatMap(([days, name]) =>
    days.split(' ').map((monthDay): Holiday => {
      const [ko, en] = names[name]
      // `substitute` is left off other holidays altogether, as its type allows only true or
      // absence.
      return { day: `${year}-${monthDay}`, ko, en, ...(name === 'substitute' ? { substitute: true } : {}) }
    }),
  ),
)
