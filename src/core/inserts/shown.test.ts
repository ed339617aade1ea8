/*
 * Checks the week, month and name of inserted pages, the due dates of monthly task lists, and the
 * sums of a review. Anchor and due-date cases take today as a fixed key, so results do not move
 * with the clock.
 */
import { expect, test } from 'vitest'
import { stampOfDay } from '../calendar/local-dates.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import { dueLabel, monthTaskDday, monthTaskDots } from './month-tasks.ts'
import { insertA11yName, monthOfInsertAnchor, weekOfInsertAnchor } from './shown.ts'
import { minutesText, reviewOfDays } from './summaries.ts'

// Sunday 2026-03-15 ends the week of Monday the 9th when weeks start on day 1, but opens the next
// when they start on day 7, and that week is still named by its Monday, the 16th.
test.each([
  ['w:2026-03-30', 1, '2026-03-30', '2026-03'],
  ['d:2026-03-15', 1, '2026-03-09', '2026-03'],
  ['d:2026-03-15', 7, '2026-03-16', '2026-03'],
  ['m:2026-06', 1, '2026-07-06', '2026-06'],
  ['y:2026', 1, '2026-07-06', '2026-01'],
  ['b:3', 1, '2026-07-06', '2026-07'],
  ['w:never', 1, '2026-07-06', '2026-07'],
] as const)(
  'a page at %s, standing by July 9 in weeks from day %i, shows the week of %s and %s',
  (at, start, week, month) => {
    expect([weekOfInsertAnchor(at, '2026-07-09', start), monthOfInsertAnchor(at, '2026-07-09')]).toEqual([week, month])
  },
)

test('a page is named by its kind and its time', () => {
  const name = (kind: string, at: string) => insertA11yName({ kind, at, pos: 'after' }, 7)
  expect([
    name('wplan', 'w:2026-03-09'),
    name('msum', 'm:2026-03'),
    name('todo', 'd:2026-03-05'),
    name('todo', 'd:?'),
  ]).toEqual(['주간 계획, 3월 8일부터', '한 달 정리, 3월', '할 일 목록, 3월 5일', '할 일 목록'])
})

test('a due date counts down until its task is done, and is a dot of its month', () => {
  const task = { text: 'a', mark: 0, due: '2026-03-05' } as const
  // Four days ahead is still later and three is already soon, so both sides of that limit are
  // held.
  const seen = ['2026-03-01', '2026-03-02', '2026-03-05', '2026-03-06'].map((today) =>
    Object.values(monthTaskDday(task, today)!).join(' '),
  )
  expect(seen).toEqual(['D-4 later', 'D-3 soon', 'D-DAY today', 'D+1 late'])
  expect(monthTaskDday({ ...task, pr: 100 }, '2026-03-06')).toBeNull()
  // The April task gets no dot in March, and one due today stays open: late begins the day after.
  const tasks = [task, { ...task, mark: 1 as const }, { ...task, due: '2026-03-06' }, { ...task, due: '2026-04-01' }]
  expect(Object.fromEntries(monthTaskDots(tasks, '2026-03', '2026-03-06'))).toEqual({
    '2026-03-05': ['late', 'done'],
    '2026-03-06': ['open'],
  })
  expect([dueLabel('2026-03-05', '2026-12'), dueLabel('2027-01-15', '2026-12')]).toEqual(['03.05 THU', '27.01.15'])
})

test('a review adds the time of skipped days but does not count them, and ranks pens that do not count too', () => {
  const data = emptyPlannerData()
  data.prefs.categories = [0, 1].map((id) => ({ id, name: `${id}`, hex: '000000', counts: id === 0 }))
  const task = (mark: 0 | 1 | 3, cx = false) => ({ id: `${mark}${cx}`, text: 'a', mark, cx })
  data.days['2026-03-02'] = {
    ...emptyDay(),
    slots: [0, 0, 0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1],
    tasks: [task(1), task(3), task(0), task(1, true)],
  }
  data.days['2026-03-03'] = { ...emptyDay(), slots: [0, 0, 0, 0, 0, 0] }
  // Both days give pen 0 nine slots, 90 minutes at ten each. The skipped day adds its 60 but is
  // not in `painted`, so the average divides by one day.
  data.ext = { skip: { '2026-03-03': {} } }
  const review = reviewOfDays(data, { start: stampOfDay('2026-03-02') }, ['2026-03-01', '2026-03-02', '2026-03-03'])
  expect(review).toMatchObject({
    minutes: 90,
    painted: 1,
    average: 90,
    done: 1,
    marked: 2,
    pens: [{ minutes: 100 }, { minutes: 90 }],
  })
  // Only the day before the planner's start is hidden; a skipped day is not.
  expect(review.days.map(({ hidden }) => hidden)).toEqual([true, false, false])
  expect([0, 45, 120, 90].map(minutesText)).toEqual(['0', '45m', '2h', '1h 30m'])
})
