/*
 * Pins down on which days rules fall, which rules are refused, how a rule is tidied and how
 * countdowns count. Each case of a rule goes through two searches, one by number of days and one
 * by range, which have to agree. The countdown tests at the end use a yearly rule as well, to find
 * the next date of something that comes back.
 */
import { expect, test } from 'vitest'
import { parseDayKey, stampOfDay } from '../calendar/local-dates.ts'
import { ddayLabel, ddayTargetIso } from '../ddays/ddays.ts'
import type { RepeatRule } from '../records/types.ts'
import { isValidRepeatRule, nextOccurrence, nextOccurrences, occurrencesBetween, tidyRepeatRule } from './rules.ts'

const start = '2026-01-01'
/**
 * In January 2026 the 7th is a Wednesday, so the Monday of that week lies before the start and the
 * next week that counts begins on the 19th. The 31st and the last day meet on one date, which is
 * listed once. The 10th is a Saturday and moves to Monday the 12th, even when the rule ends on the
 * 10th.
 */
const cases: [name: string, rule: RepeatRule, from: string, days: string[]][] = [
  [
    'every second week',
    { freq: 'weekly', every: 2, on: [1, 3], start: '2026-01-07' },
    '2026-01-01',
    ['2026-01-07', '2026-01-19', '2026-01-21'],
  ],
  [
    'the 31st or the last day',
    { freq: 'monthly', on: [31, -1], start },
    '2026-02-01',
    ['2026-02-28', '2026-03-31', '2026-04-30'],
  ],
  ['29 February', { freq: 'yearly', on: ['02-29'], start }, '2026-03-01', ['2027-02-28', '2028-02-29', '2029-02-28']],
  [
    'the 10th, moved off days off',
    { freq: 'monthly', on: [10], start, shift: 'workday' },
    '2026-01-01',
    ['2026-01-12', '2026-02-10', '2026-03-10'],
  ],
  ['a Saturday that never moves', { freq: 'weekly', on: [6], start, shift: 'workday' }, '2026-01-01', ['2026-01-03']],
  [
    'its last day, moved past the end',
    { freq: 'monthly', on: [10], start, end: '2026-01-10', shift: 'workday' },
    '2026-01-01',
    ['2026-01-12'],
  ],
]
for (const [name, rule, from, days] of cases)
  test(`a rule falls on ${name}`, () => {
    expect(nextOccurrences(rule, from, days.length)).toEqual(days)
    // The range includes its last day, here the last expected one, and nothing else may turn up in
    // between.
    expect(occurrencesBetween(rule, from, days.at(-1)!)).toEqual(days)
  })

test('rules that cannot be read never fall due', () => {
  // An interval belongs to weekly rules alone. "constructor" is a name that every plain object
  // inherits, so a careless lookup by kind would find something.
  const broken = [
    null,
    { freq: 'daily', on: [1], start },
    { freq: 'weekly', on: [8], start },
    { freq: 'weekly', on: [], start },
    { freq: 'monthly', every: 2, on: [1], start },
    { freq: 'yearly', on: ['02-30'], start },
    { freq: 'weekly', on: [1], start, end: '2025-12-31' },
    { freq: 'constructor', on: [1], start },
  ]
  expect(broken.filter(isValidRepeatRule)).toEqual([])
  // An unreadable rule gives null instead of throwing, so callers need not check it first.
  expect(nextOccurrence(broken[1], start)).toBeNull()
})

test('a tidy rule lists its days once, the last of the month at the end', () => {
  // Sorting by number alone would put -1 in front. An interval of 1 says nothing and is dropped,
  // while the unknown field "later" stays.
  const rule = { freq: 'monthly', every: 1, on: [-1, 20, 3, 20], start, end: undefined, later: 'kept' } as RepeatRule
  expect(tidyRepeatRule(rule)).toEqual({ freq: 'monthly', on: [3, 20, -1], start, later: 'kept' })
})

test('a countdown reads from any day, in calendar or working days', () => {
  const friday = '2026-03-06'
  // From Friday to Tuesday the 10th are four calendar days but two working days, Monday and
  // Tuesday. The same span looking back gives D+4 and D+2.
  const rows: [date: string, from: string, workdays: boolean, label: string][] = [
    [friday, friday, false, 'D-DAY'],
    ['2026-03-08', friday, false, 'D-2'],
    ['2026-03-08', friday, true, 'D-1'],
    ['2026-03-10', friday, true, 'D-2'],
    [friday, '2026-03-10', false, 'D+4'],
    [friday, '2026-03-10', true, 'D+2'],
  ]
  for (const [date, from, workdays, label] of rows) {
    expect(ddayLabel(stampOfDay(date), parseDayKey(from)!, workdays)).toBe(label)
  }
  const birthday = { date: stampOfDay('2020-05-01'), rep: { freq: 'yearly', on: ['05-01'], start } } as const
  // This year's 1 May was the day before, so the target is the one in 2027, not the stored date of
  // 2020.
  expect(ddayTargetIso(birthday, '2026-05-02')).toBe(stampOfDay('2027-05-01'))
})
