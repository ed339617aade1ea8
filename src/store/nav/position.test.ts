/*
 * Checks how page positions move, change kind, are clamped and sort, against one planner of March
 * 2026 with a fixed today, so the real date plays no part. Small builders make the positions, and
 * results are mostly compared through `positionKey`, which reduces a position to the page it
 * shows. The page sources and the first weekday are module state shared by all tests, so they are
 * set inside a test and put back after each one.
 */
import { afterEach, expect, test } from 'vitest'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { setWeekStart } from '../device/week-start.ts'
import { canMovePosition, clampPositionToBook, movePosition, switchKindPosition } from './moves.ts'
import { comparePositions, type PagePosition, positionKey, setPageSources } from './position.ts'

const today = '2026-03-18'
const book = { start: '2026-03-01', end: '2026-03-31' }
/**
 * Slot 0 spreads to nothing, so the position has no `slot` key at all, just as `withSlot` leaves
 * it out.
 */
const daily = (day: string, slot = 0): PagePosition => ({
  kind: 'daily',
  day,
  week: '2026-03-16',
  front: null,
  ...(slot && { slot }),
})
const weekly = (week: string, slot = 0): PagePosition => ({
  kind: 'weekly',
  day: today,
  week,
  front: null,
  ...(slot && { slot }),
})
const monthly = (day: string): PagePosition => ({ kind: 'monthly', day, week: '2026-03-16', front: null })
const cover = { ...daily('2026-03-01'), front: 'cover' } as const
const motto = { ...daily('2026-03-01'), front: 'motto' } as const

afterEach(() => {
  setPageSources(null)
  setWeekStart('monday')
})

/**
 * Noon without a zone is read as local time, so `getDay` gives the weekday of the written date; a
 * bare date would be read as UTC and could fall on the day before.
 */
const weekendsOff = (day: string) => [0, 6].includes(new Date(`${day}T12:00:00`).getDay())
const inserts = {
  isHidden: weekendsOff,
  // The 17th thus has four pages, at slots -2, -1, 0 and 1; other days have just their own.
  slotsAround: (day: string) => (day === '2026-03-17' ? { before: 2, after: 1 } : { before: 0, after: 0 }),
  weekPages: () => 2,
  monthPages: () => 1,
}

/**
 * 1 March 2026 is a Sunday and so hidden, which is why the step on from the motto page ends on the
 * 2nd. Single steps pass over hidden days, while the jump by 2 from the 19th stays on Saturday the
 * 21st.
 */
const steps: [name: string, from: PagePosition, n: number, key: string][] = [
  ['from the first day to the motto page', daily('2026-03-01'), -1, 'daily:motto'],
  ['from the motto page to the cover', motto, -1, 'daily:cover'],
  ['not beyond the cover', cover, -1, 'daily:cover'],
  ['from the motto page to the first shown day', motto, 1, 'daily:2026-03-02'],
  ['over a weekend that is off', daily('2026-03-20'), 1, 'daily:2026-03-23'],
  ['back over it', daily('2026-03-23'), -1, 'daily:2026-03-20'],
  ['in a jump onto a day that is off', daily('2026-03-19'), 2, 'daily:2026-03-21'],
  ['not beyond the last day', daily('2026-03-31'), 1, 'daily:2026-03-31'],
  ['to the first page before a day', daily('2026-03-16'), 1, 'daily:2026-03-17:-2'],
  ['on to the day itself', daily('2026-03-17', -1), 1, 'daily:2026-03-17'],
  ['back to the last page after a day', daily('2026-03-18'), -1, 'daily:2026-03-17:1'],
  ['to the second page of a week', weekly('2026-03-16'), 1, 'weekly:2026-03-16:1'],
  ['back to the second page of the week before', weekly('2026-03-16'), -1, 'weekly:2026-03-09:1'],
  ['not before the first month', monthly('2026-03-05'), -1, 'monthly:2026-03'],
]
for (const [name, from, n, key] of steps)
  test(`a step leads ${name}`, () => {
    setPageSources(inserts)
    const to = movePosition(from, n, book, today)
    expect(positionKey(to)).toBe(key)
    // Compares identity, not content: a move that leads nowhere has to return the very object it
    // was given.
    expect(canMovePosition(from, n, book, today)).toBe(to !== from)
  })

test('another kind of page shows the nearest moment', () => {
  const key = (from: PagePosition, kind: PagePosition['kind']) =>
    positionKey(switchKindPosition(from, kind, book, today))
  expect(key(weekly('2026-03-16'), 'daily')).toBe(`daily:${today}`)
  // Today, the 18th, lies outside the week of the 9th, so that week's first day is taken instead.
  expect(key(weekly('2026-03-09'), 'daily')).toBe('daily:2026-03-09')
  // The day from which the week was opened, or that was pressed there.
  for (const week of ['2026-03-16', '2026-03-09'])
    for (const day of [week, addDaysToKey(week, 3)]) {
      expect(key({ ...weekly(week), day }, 'daily')).toBe(`daily:${day}`)
      expect(switchKindPosition({ ...weekly(week), day }, 'monthly', book, today).day).toBe(day)
    }
  expect(key(motto, 'weekly')).toBe('weekly:motto')
  expect(key(cover, 'monthly')).toBe('monthly:2026-03')
  setWeekStart('sunday')
  expect(key(daily('2026-03-18'), 'weekly')).toBe('weekly:2026-03-15')
})

test('a position stays inside the planner and on a page that is there', () => {
  setPageSources(inserts)
  const clamped = (position: PagePosition) => clampPositionToBook(position, book, today)
  const fine = daily('2026-03-17', -2)
  expect(clamped(fine)).toBe(fine)
  expect(positionKey(clamped(daily('2026-03-18', 3)))).toBe('daily:2026-03-18')
  // Only the day is pulled back to the planner's end; the week kept beside a daily position stays
  // as it was.
  expect(clamped(daily('2026-04-09'))).toMatchObject({ day: '2026-03-31', week: '2026-03-16' })
  expect(clampPositionToBook(cover, null, today).front).toBeNull()
})

test('without a planner pages count from today and never end', () => {
  // 365 days back is 18 March 2025, and 35 more give 11 February.
  expect(positionKey(movePosition(daily(today), -400, null, today))).toBe('daily:2025-02-11')
})

test('front pages stand before all days, and inserted pages around theirs', () => {
  const sorted = [
    daily('2026-03-17', 1),
    daily('2026-03-17'),
    daily('2026-03-16'),
    motto,
    daily('2026-03-17', -1),
    cover,
  ]
  expect(sorted.sort(comparePositions).map(positionKey)).toEqual([
    'daily:cover',
    'daily:motto',
    'daily:2026-03-16',
    'daily:2026-03-17:-1',
    'daily:2026-03-17',
    'daily:2026-03-17:1',
  ])
})
