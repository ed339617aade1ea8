// What two write apart where there is no room for both: a month's habits each keep their own days, and whoever finds something gone is told.
import { afterEach, expect, test } from 'vitest'
import { hiddenHabits, monthPlanOf } from '../core/month-plan/plan.ts'
import { endDevices, groupOf, settleLines, syncAll } from './testing.ts'

// Two devices fill the same places while one of them has no line, and the tests look at who keeps
// a place once they meet again. One does so with the habits of a month and then frees a place, the
// other with the D-days of a day, where the notices count too.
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
      // The day tells whose habit it is: in place 1 the first device keeps day 1 and the second
      // day 11. A habit that took over the days of another would show.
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
  await syncAll(devices, 3)
  expect(habits()).toEqual(Array(2).fill([next, hidden.slice(1)]))
})

test('a D-day that two others have left without room on its day stays in the list, and both are told', async () => {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  const DAY = '2026-03-02'
  const add = ({ store }: typeof one, title: string, save = true) =>
    store.addDDay(DAY, { title, date: '2026-05-01', save })
  // Not saved, so 'exam' takes room on the day but never appears in prefs.ddays.
  add(one, 'exam', false)
  await syncAll(devices)
  other.line.setUp(false)
  await settleLines()
  add(one, 'trip')
  await settleLines()
  add(other, 'feast')
  other.line.setUp(true)
  await syncAll(devices, 3)
  for (const { store } of devices) store.materialize([DAY], DAY)
  await syncAll(devices, 3)
  for (const { data, store } of devices) {
    expect(data.days[DAY]!.ddays.map(({ title }) => title)).toEqual(['exam', 'feast'])
    expect(data.prefs.ddays.map(({ title }) => title)).toEqual(['feast', 'trip'])
    // Polled, because the notice may come after the sync has ended. Each device must show exactly
    // one, including the one that did not write 'trip'.
    await expect
      .poll(() => store.getState().notices.map(({ message }) => message))
      .toEqual([expect.stringContaining('‘trip’')])
  }
})
