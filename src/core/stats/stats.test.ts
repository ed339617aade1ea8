/*
 * Checks the statistics from painted slots through to the words printed beside them. Planners are
 * built in memory and summed by `computeBookStats`, and its result or plain numbers then go to the
 * helpers for axes, ink and text. Days are given as offsets from one fixed date, so expected
 * figures can be worked out by hand. `painted` changes the planner it is handed and returns it, so
 * nested calls lay several pens into one planner, the innermost first.
 */
import { describe, expect, test } from 'vitest'
import { addDaysToKey } from '../calendar/day-key.ts'
import { editPenIn } from '../edits/pens.ts'
import { setSkippedIn } from '../page-plan/hidden-days.ts'
import { retirePen } from '../pens/pens.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerDraft, Task } from '../records/types.ts'
import { computeBookStats } from './compute.ts'
import { axisScale, heatLevel, heatNeedsLightInk, heatRuns, WEEK_AXIS, WEEKDAY_AXIS } from './scales.ts'
import { donePercent, hourRangeLabel } from './texts.ts'

/** A Wednesday. */
const TODAY = '2026-03-11'
const pens = emptyPlannerData().prefs.categories
/**
 * The figures below rely on both of these pens counting towards the totals.
 */
const [WORK, MEETING] = pens.map(({ id }) => id) as [number, number]
const REST = pens.find(({ counts }) => !counts)!.id

/**
 * Creates the day only when it is missing, so painting a date twice adds to the same record.
 */
const dayAt = (data: PlannerDraft, offset: number) => (data.days[addDaysToKey(TODAY, offset)] ??= emptyDay())

/** An hour on each of the days, which are counted from today. */
function painted(offsets: readonly number[], pen = WORK, data = emptyPlannerData(), row = 3): PlannerDraft {
  // Six slots of ten minutes make the hour: row 3 fills slots 18 to 23, and `fill` leaves out its
  // end.
  for (const offset of offsets) dayAt(data, offset).slots.fill(pen, 6 * row, 6 * row + 6)
  return data
}

const statsOf = (data: PlannerDraft) => computeBookStats(data, TODAY)

/**
 * Walks nested arrays and objects, so that a NaN or Infinity is found wherever it sits. `typeof
 * null` is also 'object', hence the check for a value first.
 */
function numbersIn(value: unknown): number[] {
  if (typeof value === 'number') return [value]
  return value && typeof value === 'object' ? Object.values(value).flatMap(numbersIn) : []
}

describe('painted time', () => {
  test('weeks, the month and the averages each count their own days', () => {
    // This week holds offsets 2, 0 and -2 of the first pen and 0 of the second: 180 + 60 = 240
    // minutes. Offset -79 is the Monday that opens the twelve weeks, and -80 falls just before it.
    // Offset -11 is 28 February, so the month gets 360 minutes on 5 days, 72 a day. The Wednesdays
    // average 180 / 8 = 22.5, cut to 22.
    const stats = statsOf(painted([0, -7], MEETING, painted([2, 0, -2, -3, -11, -79, -80]), 5))
    expect(stats.weeks.map(({ minutes }) => minutes)).toEqual([60, 0, 0, 0, 0, 0, 0, 0, 0, 60, 120, 240])
    expect(stats.weeks.at(-1)).toMatchObject({ start: '2026-03-09', byCategory: [180, 60, 0, 0, 0, 0, 0] })
    expect(stats).toMatchObject({ monthMinutes: 360, monthDays: 5, daysInMonth: 31, dailyAverage: 72 })
    // Eight of each weekday; Friday is still to come.
    expect(stats.weekdayAverage).toEqual([7, 0, 22, 0, 0, 7, 7])
    // The calendar closes with the whole current week, so the seventh cell from the end is its
    // first day, even though today is a Wednesday.
    expect(stats.calendar.map(({ key }) => key).slice(-7, -6)).toEqual(['2026-03-09'])
  })

  test('a Sunday belongs to the week that it begins', () => {
    // Offset -3 is Sunday 8 March. It is also the first recorded day, so the average spans four
    // days with a single Sunday and stays at 60 instead of being divided by eight. Today is then
    // the fourth column of the fifth row: 28 + 3 = 31.
    const stats = computeBookStats(painted([-3]), TODAY, 'sunday')
    expect([stats.weekMinutes, stats.weeks.at(-1)!.start, stats.weekdayAverage[0]]).toEqual([60, '2026-03-08', 60])
    expect(stats.calendar.findIndex(({ isToday }) => isToday)).toBe(31)
  })

  test('a pen that does not count records the day and gets its own bar, but adds to no total', () => {
    const stats = statsOf(painted([0], REST))
    expect(stats).toMatchObject({ weekMinutes: 0, monthMinutes: 0, monthDays: 1, streak: 1, peakHour: null })
    expect(stats.categories[0]).toMatchObject({ pen: { id: REST }, minutes: 60 })
  })

  test('a deleted pen keeps its hours, and is listed only in a month that has some', () => {
    const listed = (offset: number) => {
      const data = painted([offset])
      retirePen(data, data.prefs.categories.shift()!)
      const stats = statsOf(data)
      return [
        stats.weeks.reduce((sum, week) => sum + week.minutes, 0),
        stats.categories.some(({ pen }) => pen.id === WORK),
      ]
    }
    // Twenty days back is still within the twelve weeks but lies in February. The hour therefore
    // stays in the weekly sum, while the retired pen, with no minutes in March, drops out of the
    // list.
    expect([listed(0), listed(-20)]).toEqual([
      [60, true],
      [60, false],
    ])
  })

  test('a planner that has ended is told as on its last day', () => {
    const ended = { start: '2026-01-01', end: TODAY }
    const { hasEnded, ...stats } = computeBookStats(painted([0, -1, -9]), '2031-01-01', 'monday', ended)
    expect([hasEnded, stats.streak]).toEqual([true, 2])
    // `toEqual` treats an undefined property as absent, which matches `hasEnded` having been taken
    // out above. All other figures must equal those counted on the last day itself.
    expect(stats).toEqual({ ...statsOf(painted([0, -1, -9])), hasEnded: undefined })
  })

  test('a pen that was renamed for the days to come, and back, is one pen', () => {
    const data = painted([-2])
    // Each forward edit returns the id to paint with from then on, so three ids are in play: the
    // first, the renamed one and the one named back.
    const renamed = editPenIn(data, WORK, { name: '독서' }, 'forward')
    painted([-1], renamed, data)
    const back = editPenIn(data, renamed, { name: pens[0]!.name }, 'forward')
    painted([0], back, data, 5)
    const shown = statsOf(data)
    expect(shown.categories.filter(({ minutes }) => minutes).map(({ pen, minutes }) => [pen.name, minutes])).toEqual([
      [pens[0]!.name, 120],
      ['독서', 60],
    ])
    // The pen named back owns slots 30 to 35 of today and, through its twin, 18 to 23 of two days
    // ago. In the latter it ties one to one with the renamed pen, and a tie goes to the pen listed
    // first.
    expect([shown.heat.filter(({ pen }) => pen?.id === back).length, shown.monthMinutes]).toEqual([12, 180])
  })

  test('the time of day is shared among the days since the first recorded one', () => {
    // Four days have passed since the first recorded one, the empty day among them. Slot 18 is
    // painted on three, twice by the first pen: 3 / 4 = 0.75. Slot 54 has 0.25, a third of the
    // strongest, so its strength rounds to 3.
    const stats = statsOf(painted([-1], MEETING, painted([0, -3], WORK, painted([-3], MEETING, undefined, 9))))
    expect([stats.peakHour, stats.heat[18]]).toMatchObject([3, { pen: { id: WORK }, ratio: 0.75 }])
    expect(heatRuns(stats.heat)).toMatchObject([
      { from: 18, count: 6, strength: 10 },
      { from: 54, count: 6, strength: 3 },
    ])
  })

  test.each<[string, () => PlannerDraft]>([
    ['nothing', emptyPlannerData],
    ['only days to come', () => painted([40])],
    ['pens that it does not know', () => painted([0], 2 ** 31 - 1, painted([-1], 99))],
    [
      'no pens',
      () => painted([0], WORK, { ...emptyPlannerData(), prefs: { ...emptyPlannerData().prefs, categories: [] } }),
    ],
    [
      'keys that are no days',
      () => ({ ...emptyPlannerData(), days: { '2026-02-31': dayAt(painted([0]), 0), '': emptyDay() } }),
    ],
  ])('a planner with %s has nothing to show, and no broken figure', (_, planner) => {
    // With nothing recorded the first day is Infinity and the averaged stretches are empty, so
    // this guards against divisions by zero and infinite lengths.
    const stats = statsOf(planner())
    expect(stats).toMatchObject({ monthMinutes: 0, dailyAverage: 0, streak: 0, peakHour: null })
    expect(numbersIn(stats).every(Number.isFinite)).toBe(true)
  })
})

describe('the streak', () => {
  const dayOff = (data: PlannerDraft) => void (dayAt(data, -1).dayOff = true)
  const skipped = (data: PlannerDraft) => void setSkippedIn(data, addDaysToKey(TODAY, -1), true)
  // The numbers are the painted offsets and the expected streak; the optional function changes
  // yesterday after the painting. A painted day off still counts, whereas skipping a day takes
  // away its record, so it is merely bridged.
  test.each<[string, number[], number, ((data: PlannerDraft) => void)?]>([
    ['runs up to today', [1, 0, -1, -2], 3],
    ['waits for today to be painted', [-1, -2], 2],
    ['ends at an empty day', [0, -2, -3], 1],
    ['is over after an empty yesterday', [-2], 0],
    ['passes over a day off', [0, -2], 2, dayOff],
    ['counts a painted day off', [0, -1, -2], 3, dayOff],
    ['passes over a skipped day, also a painted one', [0, -1, -2], 2, skipped],
  ])('%s', (_, offsets, streak, change) => {
    const data = painted(offsets)
    change?.(data)
    expect(statsOf(data).streak).toBe(streak)
  })

  test('a skipped day gives the month its minutes but no recorded day', () => {
    const data = painted([0, -1])
    skipped(data)
    expect(statsOf(data)).toMatchObject({ monthMinutes: 120, monthDays: 1 })
  })
})

test("the done rate is that of the month's marked tasks, without the struck ones", () => {
  const data = emptyPlannerData()
  expect(donePercent(statsOf(data))).toBeNull()
  const tasks = (...changes: Partial<Task>[]) =>
    changes.map((change, at) => ({ id: String(at), text: '할 일', mark: 0, cat: null, ...change }) as Task)
  // Of today's tasks the unmarked and the struck one fall out, leaving two done and one moved: 2 /
  // 3 gives 67. The task at offset -11 belongs to February.
  dayAt(data, 0).tasks = tasks({}, { mark: 1 }, { mark: 1 }, { mark: 4 }, { mark: 3, cx: true })
  dayAt(data, -11).tasks = tasks({ mark: 2 })
  expect([statsOf(data).markCounts, donePercent(statsOf(data))]).toEqual([[2, 0, 0, 1], 67])
})

test('an axis has four lines at most and holds the highest bar', () => {
  // The first step that needs four lines or fewer wins: 8 fits steps of 2, but 8.1 would need five
  // and moves on to 5, which gives a top of 10. Zero and NaN both get the empty axis.
  expect([0, NaN, 0.2, 8, 8.1, 41, 168].map((hours) => axisScale(hours, WEEK_AXIS).top)).toEqual([
    40, 40, 1, 8, 10, 45, 200,
  ])
  expect(axisScale(24, WEEKDAY_AXIS)).toEqual({ top: 24, step: 6 })
})

test('a day is inked by steps of two hours, and written on in paper colour only where it is dark', () => {
  // The level is one plus the full two-hour steps, capped at 7, so 119 minutes stay at 1 and 120
  // reach 2. An unrecorded day is 0 whatever its minutes.
  expect([0, 119, 120, 719, 720, 1440].map((minutes) => heatLevel({ recorded: true, minutes }))).toEqual([
    1, 1, 2, 6, 7, 7,
  ])
  expect(heatLevel({ recorded: false, minutes: 60 })).toBe(0)
  expect([heatNeedsLightInk('#2B3A80', 7), heatNeedsLightInk('#2B3A80', 2), heatNeedsLightInk('#F2C94C', 7)]).toEqual([
    true,
    false,
    false,
  ])
})

test.each([
  [9, '오전 9시 – 10시'],
  [11, '오전 11시 – 정오'],
  [23, '오후 11시 – 자정'],
])('the hour from %i is "%s"', (hour, text) => expect(hourRangeLabel(hour)).toBe(text))
