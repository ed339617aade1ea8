/*
 * Each row names a first day, a choice and the last day that must follow.
 */
import { expect, test } from 'vitest'
import { periodEndFor } from './period-choices.ts'

/**
 * From 30 November, three months lead to a February of 28 days: the 28th itself is the last day,
 * with none taken off.
 */
const cases: [start: string, choice: Parameters<typeof periodEndFor>[1], end: string][] = [
  ['2026-01-15', 'month1', '2026-02-14'],
  ['2026-01-31', 'month1', '2026-02-28'],
  ['2028-01-31', 'month1', '2028-02-29'],
  ['2026-11-30', 'month3', '2027-02-28'],
  ['2026-03-01', 'month6', '2026-08-31'],
  ['2026-12-26', 'year1', '2027-12-25'],
  ['2028-02-29', 'year1', '2029-02-28'],
  ['2026-12-31', 'yearEnd', '2026-12-31'],
]
for (const [start, choice, end] of cases)
  test(`${choice} from ${start} ends on ${end}`, () => expect(periodEndFor(start, choice)).toBe(end))
