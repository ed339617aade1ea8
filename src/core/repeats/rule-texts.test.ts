/*
 * Checks the one-line wording of a repeat in Korean and English, and that a due day other than
 * today is not called today.
 */
import { expect, test } from 'vitest'
import type { RepeatRule } from '../records/types.ts'
import { repeatLine } from './rule-texts.ts'

const start = '2026-01-01'
const day = '2026-03-02'
/**
 * The fixed day, 2 March 2026, is a Monday, so the first two rules are due at once. Days are given
 * out of order where the text must list them sorted, with -1 as the last day of the month at the
 * end.
 */
const cases: [rule: RepeatRule | null, korean: string, english: string][] = [
  [{ freq: 'weekly', on: [3, 1], start }, '매주 월 · 수 · 다음은 오늘이에요', 'Every Mon · Wed · Next: today'],
  [{ freq: 'weekly', on: [1, 2, 3, 4, 5, 6, 7], start }, '매일 · 다음은 오늘이에요', 'Every day · Next: today'],
  [
    { freq: 'monthly', on: [-1, 3, 1], start },
    '매달 1일 · 3일 · 말일 · 다음은 3월 3일 (1일 남음)',
    'Every month on the 1st · 3rd · last day · Next: Mar 3 (1 day left)',
  ],
  [
    { freq: 'yearly', on: ['12-25'], start, end: '2026-03-01' },
    '매년 12월 25일 · 끝난 반복이에요',
    'Every year on Dec 25 · This repeat has ended',
  ],
  [null, '규칙을 읽을 수 없어요', 'Can’t read this rule'],
]
for (const [rule, korean, english] of cases)
  test(`a repeat reads "${korean}"`, () =>
    expect([repeatLine(rule, day, day, 'ko'), repeatLine(rule, day, day, 'en')]).toEqual([korean, english]))

test('a repeat that falls on another day than today does not call that today', () => {
  const weekly = { freq: 'weekly', on: [1], start }
  expect(repeatLine(weekly, day, '2026-03-01', 'ko')).toBe('매주 월 · 다음은 이 날이에요')
})
