/*
 * Pins the numbers that the ruling of a daily page rests on: its derived measures, the path texts
 * of rules and dots, and the place of the mark for the present time. The functions are called
 * directly and nothing is rendered. Each time is a made Date passed in as an argument, so the
 * results do not hang on when the tests run.
 */
import { expect, test } from 'vitest'
import { DailyPageGeometry as P, timePillRect } from '../../core/daily/layout.ts'
import { TimetableClock } from '../../core/timetable/clock.ts'
import { nowLineGeometry, nowLineMarkup, nowLineMinutes } from './now-line.tsx'
import { dotRun, ruleBar, ruleStrength } from './rule-path.ts'

test('the derived measures of the daily page follow from its base values', () => {
  const rounded = [P.gridBottom, P.hourPitch * 24, P.slotsLeft, P.taskTextWidthFor('tasks'), P.taskWrapWidthFor()].map(
    (value) => Math.round(value * 100) / 100,
  )
  expect(rounded).toEqual([1890.78, 1446.28, 889.37, 960.39, 515.3])
  expect([15, 20, 30].map((rows) => Math.round(P.box(0, rows).width * 100) / 100)).toEqual([43, 32.54, 21.69])
  expect(P.taskPitch(0)).toBe(P.tasksHeight)
  expect(timePillRect(0, 76.12).height).toBe(43)
})

test('a rule stands exactly in print and on whole pixels on a screen', () => {
  expect(ruleBar(10, 20, 100, 2.7)).toBe('M10 98.65H20V101.35H10Z')
  // At 0.45 pixels for a unit, 2.7 units are one pixel: row 44 to 45.
  expect(ruleBar(10, 20, 100, 2.7, 0.5)).toBe('M10 100H20V102H10Z')
  // 1.35 units at half a pixel each are 0.675 of a pixel but fill a whole one, so the ink is
  // thinned to 0.68.
  expect(ruleStrength(1.35, 0.5)).toBe(0.68)
})

test('a line of dots has both ends however short it is', () => {
  const dots = (path: string) => path.split('M').length - 1
  expect(dots(dotRun([0, 0, 2, 0], 6.63, 2))).toBe(2)
  expect(dots(dotRun([0, 0, 43, 0], 43 / 6, 3.5, { ends: false }))).toBe(5)
})

test('the time stands on the page of its day, from 06:00 to the next morning', () => {
  const at = (hour: number, minute: number, day = 11) => new Date(2026, 2, day, hour, minute)
  expect(nowLineMinutes('2026-03-11', at(5, 59))).toBeNull()
  expect(nowLineMinutes('2026-03-11', at(5, 59, 12))).toBe(1439)
  expect(nowLineMinutes('2026-03-11', at(6, 0, 12))).toBeNull()
  expect(nowLineMinutes('not a day', at(12, 0))).toBeNull()
  // The clocks were put forward in the night: an hour less has passed.
  const summer = Object.assign(at(4, 30, 12), { getTime: () => at(3, 30, 12).getTime() })
  // By the hands of the clock: 24 + 4 - 6 = 22 hours and 30 minutes. Counting from getTime would
  // give 1290.
  expect(nowLineMinutes('2026-03-11', summer)).toBe(1350)

  const half = nowLineGeometry('2026-03-11', at(7, 30), 0.2)
  // At a scale of 0.2 the least visible sizes win: 1.6 / 0.2 = 8 and 5 / 0.2 = 25.
  expect(half).toMatchObject({ row: 1, line: { width: 8 }, dot: { d: 25, cx: P.slotsLeft + 3 * P.cell } })
  expect(nowLineGeometry('2026-03-11', at(7, 30), 1, new TimetableClock(0))?.row).toBe(7)
  expect(nowLineMarkup(half!, 'red"/><script>')).not.toContain('<script')
})
