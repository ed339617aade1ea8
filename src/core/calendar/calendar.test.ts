/*
 * Checks the calendar helpers from day numbers up to leave tips, mostly with fixed dates around
 * March 2026 whose weekdays and holidays are known. Day numbers and working-day counts are also
 * run over wide ranges, where a round trip or a slow count gives the expected value. The holiday
 * and leave cases rest on the entries of the holiday table, so a change to its 2026 rows can
 * change the results expected here. The time zone cases must hold whatever zone the machine runs
 * in.
 */
import { expect, test } from 'vitest'
import { addDaysToKey, dayIndexOf, dayKeyOfIndex, isoWeekdayOfIndex, mondayOfKey } from './day-key.ts'
import { dateLineText, DATE_STYLES, formatDateWithWeekday } from './date-texts.ts'
import { isOffDay, workdaysBetween } from './holidays.ts'
import { bridgeTipA11y, bridgeTipsForMonth, bridgeTipText } from './leave-tips.ts'
import { dayOfStamp, dayStartIso, daysBetween, parseDayKey, stampOfDay, toIsoSeconds } from './local-dates.ts'
import { bookHasDay, periodOf } from './period.ts'
import { monthStartColumn, weekDays, weekKeyOf } from './weeks.ts'

test('day numbers count every real date and no other', () => {
  // The refused texts each break one rule: no leap day in 2026, no year 0, no month 13, and no
  // single digits. 2024 is a leap year, so its 29 February has a number.
  expect(['2026-02-29', '2024-02-29', '0000-01-01', '2026-13-01', '2026-1-1', null].map(dayIndexOf)).toEqual([
    null,
    19782,
    null,
    null,
    null,
    null,
  ])
  // The range starts before year 1 and ends after year 9999. The step of 997 is no multiple of 7,
  // so weekdays and places in the month keep changing.
  for (let index = -800_000; index < 3_000_000; index += 997) {
    const key = dayKeyOfIndex(index)
    // Numbers outside the years 1 to 9999 have no valid key to read back: a five-digit year makes
    // the key longer than 10, and year 0 sorts before "0001".
    if (key.length === 10 && key >= '0001') expect(dayIndexOf(key)).toBe(index)
  }
  // Day 0 was a Thursday. Day -4 checks the remainder of a negative number: (-4 + 3) % 7 is -1,
  // which must still come out as 7, Sunday.
  expect([dayKeyOfIndex(0), isoWeekdayOfIndex(0), isoWeekdayOfIndex(-4)]).toEqual(['1970-01-01', 4, 7])
  expect([addDaysToKey('2026-03-01', -1), mondayOfKey('2026-03-01')]).toEqual(['2026-02-28', '2026-02-23'])
})

test('a week from Sunday is kept under the Monday after it', () => {
  // 1 March 2026 is a Sunday: it closes the week of 23 February when weeks start on Monday, but
  // opens the one kept under 2 March when they start on Sunday. A text that is no day comes back
  // unchanged.
  expect([weekKeyOf('2026-03-01', 'monday'), weekKeyOf('2026-03-01', 'sunday'), weekKeyOf('x', 'sunday')]).toEqual([
    '2026-02-23',
    '2026-03-02',
    'x',
  ])
  const week = weekDays('2026-03-01', 7)
  expect([week[0], week[6]]).toEqual(['2026-03-01', '2026-03-07'])
  // Whichever day of the week is asked for, the same seven days must come back; the second
  // argument names the day that failed.
  for (const day of week) expect(weekDays(day, 7), day).toEqual(week)
  const march = parseDayKey('2026-03-15')!
  // The month starts on a Sunday, the last column (6) or the first (0). The date passed in is the
  // 15th, so the answer must come from the month and not from the day given.
  expect([monthStartColumn(march, 'monday'), monthStartColumn(march, 'sunday')]).toEqual([6, 0])
})

test('dates read as their style says', () => {
  const day = '2026-03-05'
  // The rows follow the order of `DATE_STYLES`, so a new style needs its row at the same place.
  // The 5th of March shows both the padding and the swapped day and month of `us` and `eu`.
  expect(DATE_STYLES.map((style) => [dateLineText(day, style, 'ko'), dateLineText(day, style, 'en')])).toEqual([
    ['20260305 THU', '20260305 THU'],
    ['2026.03.05 목', '2026.03.05 THU'],
    ['2026-03-05 (목)', '2026-03-05 Thu'],
    ['2026년 3월 5일 목요일', 'Thursday, March 5, 2026'],
    ['3월 5일 (목)', 'Mar 5 · Thu'],
    ['03/05/2026 목', '03/05/2026 THU'],
    ['05/03/2026 목', '05/03/2026 THU'],
    ['5 Mar 2026 (목)', '5 Mar 2026 · Thu'],
  ])
  expect(dateLineText(day, 'unknown', 'ko', true)).toBe('2026.03.05 THU')
  // The short year applies to Korean alone; English keeps all four digits.
  expect(formatDateWithWeekday(parseDayKey(day)!, true, 'ko')).toBe('26. 3. 5. (목)')
  expect(formatDateWithWeekday(parseDayKey(day)!, true, 'en')).toBe('Mar 5, 2026 (Thu)')
})

test('working days leave out weekends and holidays and always count the day itself', () => {
  // From Friday 6 March, Sunday is 1 away because the target itself counts, and Tuesday is 2
  // because Monday lies between. In the last case 16 to 18 February are holidays, which leaves the
  // 19th and the target.
  const cases: [from: string, to: string, days: number][] = [
    ['2026-03-06', '2026-03-06', 0],
    ['2026-03-06', '2026-03-08', 1],
    ['2026-03-06', '2026-03-10', 2],
    ['2026-03-10', '2026-03-06', -2],
    ['2026-02-13', '2026-02-20', 2],
  ]
  expect(cases.map(([from, to]) => workdaysBetween(from, to))).toEqual(cases.map((row) => row[2]))
  for (let from = 20500; from < 20900; from += 13)
    for (let to = from + 1; to < from + 60; to += 7) {
      // The slow count starts at 1 for the day counted to, then adds each working day strictly
      // between; the quick formula must agree.
      let expected = 1
      for (let day = from + 1; day < to; day++) if (!isOffDay(dayKeyOfIndex(day))) expected++
      expect(workdaysBetween(dayKeyOfIndex(from), dayKeyOfIndex(to))).toBe(expected)
    }
  // Nearly eight thousand years ahead, which is quick only because the weeks are calculated and
  // not walked day by day.
  expect(workdaysBetween('2026-03-06', '9999-12-31')).toBeGreaterThan(2_000_000)
})

test('a day written in another time zone stays the day that was meant', () => {
  const home = dayStartIso(parseDayKey('2026-03-01')!)
  expect([dayOfStamp(home), dayOfStamp('2026-03-01'), dayOfStamp('soon')]).toEqual(['2026-03-01', '2026-03-01', null])
  // The midnights of every place, from the Chathams over Kathmandu to Hawaii; the machine's own zone can be only one of them.
  for (const ahead of [13.75, 13, 12, 9, 5.75, 0, -3.5, -8, -9.5, -10]) {
    // Midnight at 9 hours ahead is 15:00 UTC on 28 February, so the UTC date alone would give the
    // wrong day for places east of Greenwich.
    const stamp = toIsoSeconds(new Date(Date.UTC(2026, 2, 1) - ahead * 3_600_000))
    expect(dayOfStamp(stamp)).toBe('2026-03-01')
    // A stamp that already means the wanted day is kept as it is, not rewritten to the midnight of
    // this machine.
    expect(stampOfDay('2026-03-01', stamp)).toBe(stamp)
  }
  expect(stampOfDay('2026-03-02', home)).toBe(dayStartIso(parseDayKey('2026-03-02')!))
  // Where summer time starts between the two dates, the hours between them need not be a multiple
  // of 24, yet the count must be whole days.
  expect(daysBetween(parseDayKey('2026-03-01')!, parseDayKey('2026-11-01')!)).toBe(245)
})

test('a bound that cannot be read is open', () => {
  for (const stamp of ['x', '9999-12-31T23:59:59Z', '0000-01-01', '-000001-01-01T00:00:00Z'])
    expect(periodOf({ start: stamp, end: stamp })).toEqual({ start: '0001-01-01' })
  const period = { start: '2026-03-01', end: '2026-03-31' }
  // Both bounds belong to the period; the days just outside do not.
  expect(['2026-02-28', '2026-03-01', '2026-03-31', '2026-04-01'].map((day) => bookHasDay(period, day))).toEqual([
    false,
    true,
    true,
    false,
  ])
})

test('leave between holidays gives the longest rest for a day of it', () => {
  const february = bridgeTipsForMonth('2026-02')
  // Saturday 14 to Wednesday 18 February are off already; leave on the 19th and 20th joins them to
  // the next weekend, 9 days in all.
  expect(february[0]).toEqual({
    from: '2026-02-14',
    to: '2026-02-22',
    days: 9,
    leave: 2,
    leaveDays: ['2026-02-19', '2026-02-20'],
    holidays: ['설날'],
  })
  expect(bridgeTipText(february[0]!, 'ko')).toBe('2.14–2.22 · 연차 2일 → 9일 쉬어요')
  expect(bridgeTipText(february[0]!, 'en')).toBe('2.14–2.22 · 2 days off → 9 days')
  expect(bridgeTipA11y(february[0]!, 'en')).toBe('Leave tip: 2.14–2.22, take 2 days off for 9 days off (Seollal)')
  expect(bridgeTipsForMonth('2026-11')).toEqual([])
})
