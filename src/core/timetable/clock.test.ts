/*
 * Checks how a timetable page is turned against the stored day, which begins at 06:00. A shared
 * clock that starts at midnight lies 18 rows on from stored row 0, and standardClock stands for
 * the unturned page. Cells run from 0 to 143, six to an hour, so the expected numbers shift by
 * whole rows.
 */
import { expect, test } from 'vitest'
import { standardClock, TimetableClock } from './clock.ts'

const midnight = new TimetableClock(0)

test('any number gives an hour to start at', () => {
  expect([-1, 24, 30, 6.9, Number.NaN].map((hour) => new TimetableClock(hour).startHour)).toEqual([23, 0, 6, 6, 6])
})

test('a page from midnight shows the stored small hours first', () => {
  expect([0, 35, 36].map((slot) => midnight.storedSlot(slot))).toEqual([108, 143, 0])
  expect([0, 143, -5, 200].map((slot) => midnight.displaySlot(slot))).toEqual([36, 35, 36, 35])
  expect([midnight.hourLabel(0), midnight.hourLabel(13)]).toEqual(['12', '1'])
  expect([standardClock.displayClock(3), midnight.displayClock(144)]).toEqual(['6:30', '0:00'])
  const cells = Array.from({ length: 144 }, (_, slot) => slot)
  expect(midnight.toStored(midnight.toDisplay(cells))).toEqual(cells)
})

test('a range over the start of the stored day is two ranges, and a drag keeps one', () => {
  expect(midnight.storedPieces([30, 41])).toEqual([
    [0, 5],
    [138, 143],
  ])
  expect(midnight.displayPieces([100, 120])).toEqual([
    [136, 143],
    [0, 12],
  ])
  expect(midnight.storedSpan(30, 41)).toEqual([138, 143])
  // Page cells 0 and 72 are stored 108 and 36, also 72 apart, so the tie keeps the anchor's side.
  // One cell further the stored way is 71 against 73 and wins.
  expect(midnight.storedSpan(0, 72)).toEqual([108, 143])
  expect(midnight.storedSpan(0, 73)).toEqual([37, 108])
  expect(midnight.markerCarry(30, 41, true)).toEqual([0, 5])
  // Cell 33 is stored 141; an hour from there ends at 146, three cells past 143.
  expect(midnight.markerCarry(33, 33, false)).toEqual([0, 2])
  expect(midnight.markerCarry(30, 30, false)).toBeNull()
  expect(standardClock.markerCarry(140, 140, false)).toBeNull()
})

test('hours are named as people say them', () => {
  expect([6, 0, -1].map((hour) => TimetableClock.title(hour))).toEqual(['6시 (기본)', '밤 12시 (0시)', '23시'])
  expect([12, 17, 18, 5].map((hour) => new TimetableClock(hour).fromPhrase)).toEqual([
    '정오부터',
    '오후 5시부터',
    '저녁 6시부터',
    '새벽 5시부터',
  ])
  expect([midnight.startText, standardClock.startText]).toEqual(['밤 12시', null])
})
