/*
 * Follows a repeat rule through the editor and into words. A stored rule is opened as choices for
 * a task's day, some choices are changed, and the rule built from them is compared whole, so that
 * lost or added fields show up. The second half reads rules aloud in Korean and English.
 */
import { expect, test } from 'vitest'
import { type RepeatChoices, ruleOfChoices, taskRepeatChoices } from './choices.ts'
import { repeatSummary } from './texts.ts'

/**
 * A Wednesday, hence weekday 3 in the weekly rules below and day 4 in the monthly one.
 */
const start = '2026-03-04'
/**
 * Stands for a rule with fields that the editor does not know: "sunrise" and "colour" have to
 * survive an edit. Its weekdays are out of order on purpose, as they come back as 1, 5.
 */
const later = { freq: 'weekly', on: [5, 1], every: 3, start: '2025-01-01', shift: 'sunrise', colour: 7 }

/**
 * Each change is laid over the choices opened from the stored value. An end before the start is
 * raised to the start, and a shift chosen for a monthly rule replaces the unknown "sunrise", while
 * the interval of 3 falls away.
 */
const edits: [name: string, stored: unknown, change: Partial<RepeatChoices>, rule: unknown][] = [
  ['begins with the weekday of the task', undefined, {}, { freq: 'weekly', on: [3], start }],
  ['replaces one that cannot be read', { freq: 'hourly', colour: 7 }, {}, { freq: 'weekly', on: [3], start }],
  ['is none without days', undefined, { weekly: [] }, null],
  [
    'never ends before it starts',
    undefined,
    { ends: true, end: '2026-01-01' },
    { freq: 'weekly', on: [3], start, end: start },
  ],
  ['keeps what a later version wrote', later, {}, { ...later, on: [1, 5] }],
  [
    'has an interval only by weeks, and a shift only otherwise',
    later,
    { freq: 'monthly', shift: true },
    { freq: 'monthly', on: [4], start: later.start, shift: 'workday', colour: 7 },
  ],
  [
    'loses an end and a shift that were switched off',
    { freq: 'yearly', on: ['02-29'], start, end: '2030-01-01', shift: 'workday' },
    { ends: false, shift: false },
    { freq: 'yearly', on: ['02-29'], start },
  ],
]
for (const [name, stored, change, rule] of edits)
  test(`the rule from the editor ${name}`, () =>
    expect(ruleOfChoices({ ...taskRepeatChoices(start, stored), ...change })).toEqual(rule))

/**
 * All seven weekdays, with Sunday (7) in front to show that their order does not matter.
 */
const week = [7, 1, 2, 3, 4, 5, 6]
/**
 * The last rule ends before the start that the test adds, so it is invalid and gets the text for
 * unreadable rules.
 */
const summaries: [rule: object, korean: string, english: string][] = [
  [{ freq: 'weekly', on: week }, '매일', 'Every day'],
  [{ freq: 'weekly', on: [7, 1], every: 2 }, '2주마다 월 · 일', 'Every 2 weeks on Mon, Sun'],
  [{ freq: 'monthly', on: [-1] }, '매달 말일', 'Monthly on the last day'],
  [
    { freq: 'monthly', on: [-1, 11, 21, 2], shift: 'workday' },
    '매달 2 · 11 · 21일 · 말일 · 주말·공휴일이면 평일로',
    'Monthly on the 2nd, 11th, 21st, last day · next weekday if off',
  ],
  [
    { freq: 'yearly', on: ['02-29'], end: '2027-03-05' },
    '매년 2월 29일 · 2027년 3월 5일까지',
    'Yearly on Feb 29 · until Mar 5, 2027',
  ],
  [{ freq: 'weekly', on: [1], end: '2020-01-01' }, '규칙을 읽을 수 없어요', 'Can’t read this rule'],
]
for (const [rule, korean, english] of summaries)
  test(`a task's rule reads "${english}"`, () =>
    expect((['ko', 'en'] as const).map((language) => repeatSummary({ start, ...rule }, start, language))).toEqual([
      korean,
      english,
    ]))
