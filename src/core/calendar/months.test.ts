/*
 * Two tables of dates go through the month arithmetic and the month grid, one test for each row.
 */
import { expect, test } from 'vitest'
import { addMonthsToKey, monthWeeks } from './months.ts'

const steps: [from: string, months: number, to: string][] = [
  ['2026-01-31', 1, '2026-02-28'],
  ['2024-01-31', 1, '2024-02-29'],
  ['2026-12-05', 1, '2027-01-05'],
  ['2026-01-05', -13, '2024-12-05'],
]
for (const [from, months, to] of steps)
  test(`${months} months from ${from} is ${to}`, () => expect(addMonthsToKey(from, months)).toBe(to))

/**
 * August 2026 begins on a Saturday, so from Monday five days of July come first: 5 + 31 = 36 days,
 * which take six rows.
 */
const months: [day: string, start: 'monday' | 'sunday', first: string, weeks: number][] = [
  ['2026-06-15', 'monday', '2026-06-01', 5],
  ['2026-02-10', 'sunday', '2026-02-01', 4],
  ['2026-08-31', 'monday', '2026-07-27', 6],
]
for (const [day, start, first, weeks] of months)
  test(`the month of ${day} takes ${weeks} weeks from ${start}`, () => {
    const days = monthWeeks(day, start)
    expect([days[0], days.length / 7]).toEqual([first, weeks])
  })
