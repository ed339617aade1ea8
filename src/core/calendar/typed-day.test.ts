/*
 * Typed texts go through the day reader in Korean and in English, all on the same fixed day, so
 * that a date without its year has one right answer. A second test moves that day around 29
 * February.
 */
import { expect, test } from 'vitest'
import { parseDayText } from './typed-day.ts'

/** What people type on 16 March 2027, and which day it is in a Korean and in an English planner. */
const days: [typed: string, korean: string | null, english?: string | null][] = [
  ['2027-03-26', '2027-03-26'],
  ['2027. 3. 26.', '2027-03-26'],
  ['20270326', '2027-03-26'],
  ['20270326 FRI', '2027-03-26'],
  ['2027년 3월 26일 (금)', '2027-03-26'],
  ['3/26/2027', '2027-03-26'],
  ['03262027', '2027-03-26'],
  ['Friday, March 26, 2027', '2027-03-26'],
  ['26 mar 2027', '2027-03-26'],
  ['27/3/26', '2027-03-26', null],
  ['270326', '2027-03-26', null],
  ['3/26/27', null, '2027-03-26'],
  ['27년 3월 26일', '2027-03-26'],
  ['26/3/2027', '2027-03-26'],
  // The next one.
  ['3/20', '2027-03-20'],
  ['0101', '2028-01-01'],
  ['3월 2일', '2028-03-02'],
  ['March 2nd', '2028-03-02'],
  ['29.1.', '2028-01-29'],
  ['29/1', '2028-01-29'],
  ['the 29th of January', '2028-01-29'],
  ['1월 29일 토', '2028-01-29'],
  ['3월 26일까지', '2027-03-26'],
  ['5.3.', '2027-05-03'],
  ['내일', '2027-03-17'],
  ['Tomorrow', '2027-03-17'],
  ['모레까지', '2027-03-18'],
  // Another day, if they were read at all.
  ['26 mar 27', null],
  ['2903', null],
  ['2일 3월 4', null],
  ['mar apr 3', null],
  ['2027/02/30', null],
  ['2/30', null],
  ['13.13.', null],
  ['2027-03', null],
  ['2031', null],
  ['31', null],
  ['3/26?', null],
  ['', null],
]

// A row without a third value expects the same in both languages; undefined takes the default,
// while a written null stays and means that English must read nothing.
test.each(days)('"%s" is that day or none', (typed, korean, english = korean) => {
  const read = (['ko', 'en'] as const).map((language) => parseDayText(typed, '2027-03-16', '2027-03-16', language))
  expect(read).toEqual([korean, english])
})

// 2100 is no leap year, so from March 2096 the next one is 2104, the full eight years that the
// reader looks ahead.
test('29 February is the next one that there is', () => {
  const next = (from: string) => parseDayText('2/29', from, from)
  expect([next('2028-02-29'), next('2028-03-01'), next('2096-03-01')]).toEqual([
    '2028-02-29',
    '2032-02-29',
    '2104-02-29',
  ])
})
