// Two who begin a month's habits apart: each habit keeps its own days, also where the month has no row left for it.
import { afterEach, expect, test } from 'vitest'
import { hiddenHabits, monthPlanOf } from '../core/month-plan/plan.ts'
import { endDevices, groupOf, settleLines, syncAll } from './testing.ts'

// Two devices fill the same habit rows of one month while one of them is offline, then sync. Names
// and days must stay together for each habit, and habits beyond the rows of the month are listed
// as hidden. Removing a shown habit then lets a hidden one move up with its days.
afterEach(endDevices)

const MONTH = '2026-03'

test.each([
  { rows: 1, shown: ['run 1', 'read 11'], hidden: [], next: ['read 11'] },
  {
    rows: 3,
    shown: ['run 1', 'walk 2', 'sing 3'],
    hidden: ['read', 'cook', 'paint'],
    next: ['read 11', 'walk 2', 'sing 3'],
  },
])('$rows habits each keep the days on which they were kept', async ({ rows, shown, hidden, next }) => {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  other.line.setUp(false)
  await settleLines()
  for (const [who, names] of [
    ['run', 'walk', 'sing'],
    ['read', 'cook', 'paint'],
  ].entries())
    for (const [at, text] of names.slice(0, rows).entries()) {
      const { store } = devices[who]!
      store.runMonthPlanOp(MONTH, { k: 'habitName', i: at + 1, text })
      // The day tells whose habit it is: 'run' gets 1 + 0 = 1 and 'read' gets 1 + 10 = 11, though
      // both are habit 1. Days that slipped to another habit would show.
      store.runMonthPlanOp(MONTH, { k: 'habitDay', i: at + 1, d: at + 1 + 10 * who, on: true })
      await settleLines()
    }
  other.line.setUp(true)
  await syncAll(devices, 3)
  const habits = () =>
    devices.map(({ data }) => [
      monthPlanOf(data, MONTH).habits.map(({ name, days }) => `${name} ${days.join()}`),
      hiddenHabits(data, MONTH),
    ])
  expect(habits()).toEqual(Array(2).fill([shown, hidden]))
  one.store.runMonthPlanOp(MONTH, { k: 'habitRemove', i: 1 })
  await syncAll(devices, 3)
  // Both have the month open.
  for (const { store } of devices) store.moveUpHabits(MONTH)
  // Each device has moved a habit up by itself, without waiting for a sync between. 'read' must
  // still stand in the freed row once, with day 11, and leave the hidden ones.
  await syncAll(devices, 3)
  expect(habits()).toEqual(Array(2).fill([next, hidden.slice(1)]))
})
