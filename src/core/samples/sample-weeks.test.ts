/*
 * Checks the generated weeks around one fixed Monday: that they repeat, leave the base planner
 * alone, and keep to their limits.
 */
import { expect, test } from 'vitest'
import { dayIsEmpty } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import { makeSampleWeeks } from './sample-weeks.ts'

/**
 * Months count from 0, so this is 2 March 2026.
 */
const monday = new Date(2026, 2, 2)

test('the weeks follow from the Monday alone, and the given planner stays as it is', () => {
  const base = emptyPlannerData()
  const made = makeSampleWeeks(monday, base, () => 'id')
  // Late on the Sunday of the same week. The constant id maker removes the one thing that would
  // differ.
  expect(makeSampleWeeks(new Date(2026, 2, 8, 23), base, () => 'id')).toEqual(made)
  expect(base).toEqual(emptyPlannerData())
  expect(made.days['2026-02-23']!.tasks).toHaveLength(5)
})

test('no day is empty or painted late, and the week at hand counts down to its D-days', () => {
  const { days, weeks } = makeSampleWeeks(monday)
  // The bound of slot 90 holds for the handwritten week as well as for the drawn ones.
  expect(Object.values(days).filter((day) => dayIsEmpty(day) || day.slots.slice(90).some((pen) => pen >= 0))).toEqual(
    [],
  )
  const week = [2, 3, 4, 5, 6, 7, 8].map((date) => days[`2026-03-0${date}`]!)
  expect(week.map(({ tasks, ddays }) => `${tasks.length}/${ddays.length}`).join(' ')).toBe(
    '5/2 7/2 4/2 3/2 3/2 2/1 2/1',
  )
  expect(Object.keys(weeks)).toEqual(['2026-03-02'])
})
