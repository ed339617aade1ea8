/*
 * Checks the month plan from edit to reading: operations become patches, patches are written into
 * a draft, and the plan or a day's habits are read back from the resulting data. The cases cover
 * limits on length, clearing without leftovers, and hiding habits on daily pages. The last one
 * pins the default layout to exact numbers.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData } from '../records/types.ts'
import { monthHabitsOf, setHabitRowShownIn } from './habits.ts'
import { applyMonthPlanPatch, type MonthPlanOp, monthPlanLayout, monthPlanOf, monthPlanPatch } from './plan.ts'

const run = (data: PlannerData, ...ops: MonthPlanOp[]) =>
  produce(data, (draft) => {
    // Each patch is applied before the next is made, so a later operation meets the records that
    // earlier ones wrote.
    for (const op of ops) applyMonthPlanPatch(draft, 'month-2026-04', monthPlanPatch(op, '2026-04-01T00:00:00Z'))
  })
const empty = emptyPlannerData() as PlannerData
const april = (data: PlannerData) => monthPlanOf(data, '2026-04')

test('a plan reads as it was written, within its limits', () => {
  const plan = april(
    run(
      empty,
      { k: 'goal', i: 2, text: '책 두 권\r\n읽기' },
      { k: 'goalDone', i: 2, on: true },
      { k: 'todo', i: 4, text: '😀'.repeat(41) },
      { k: 'memo', text: 'a\r\nb\rc\nd' },
      { k: 'copyHabits', from: ['물', '걷기', '독서', '잠'].map((name, color) => ({ name, color: color * 2.9 })) },
    ),
  )
  expect(plan.goals[1]).toEqual({ text: '책 두 권 읽기', done: true })
  // The cut counts whole emoji, not UTF-16 units, and each of the three kinds of line break ends
  // one memo line.
  expect([plan.todo[3]!.text, plan.memo]).toEqual(['😀'.repeat(40), 'a\nb\nc'])
  // Colours 0, 2.9 and 5.8 are truncated to 0, 2 and 5; the fourth habit is beyond the limit of
  // three.
  expect(plan.habits.map(({ name, color }) => `${name}${color}`)).toEqual(['물0', '걷기2', '독서5'])
})

test('a memo that two people made longer than it is keeps all lines while one of them is corrected', () => {
  const memo = ['a', 'b', 'c', 'd', 'e'].join('\n')
  const data = { ...empty, ext: { 'month-2026-04': { memo: { text: memo } } } } as unknown as PlannerData
  expect(april(data).memo).toBe(memo)
  const textAfter = (text: string) => monthPlanPatch({ k: 'memo', text }, 'now', april(data).memo).memo
  expect(textAfter('a\nb\nC\nd\ne')).toEqual({ text: 'a\nb\nC\nd\ne', t: 'now' })
})

test('what is cleared leaves no trace, and nothing is made to clear it', () => {
  // `toBe` asks for the very same object: a patch of nulls and a time stamp must not create a
  // record.
  expect(run(empty, { k: 'habitRemove', i: 1 }, { k: 'goalDone', i: 1, on: false })).toBe(empty)
  const cleared = run(
    empty,
    { k: 'goal', i: 1, text: 'x' },
    { k: 'goalDone', i: 1, on: true },
    { k: 'goal', i: 1, text: '' },
  )
  // Emptying the text removes the tick as well, which leaves only the stamp in the existing
  // record.
  expect(cleared.ext['month-2026-04']!.goals).toEqual({ t: '2026-04-01T00:00:00Z' })
  expect(april(cleared).empty).toBe(true)
})

test('a day shows the habits with a name', () => {
  const named: MonthPlanOp[] = [1, 3].map((i) => ({ k: 'habitName', i, text: `습관 ${i}` }))
  const data = run(empty, ...named, { k: 'habitDay', i: 2, d: 5, on: true }, { k: 'habitDay', i: 3, d: 5, on: true })
  const entries = monthHabitsOf(data, '2026-04-05')
  expect(entries.map(({ slot, on }) => [slot, on])).toEqual([
    [1, false],
    [3, true],
  ])
  // April has 30 days, so this key names no date.
  expect(monthHabitsOf(data, '2026-04-31')).toEqual([])

  const hidden = produce(data, (draft) => setHabitRowShownIn(draft, false))
  expect(monthHabitsOf(hidden, '2026-04-05')).toEqual([])
  expect(produce(hidden, (draft) => setHabitRowShownIn(draft, true)).ext).toEqual(data.ext)
})

test('the column beside the desktop month ends with its page', () => {
  const { ddays, habits, todo, memo, bottom } = monthPlanLayout()
  // Down from 52: goals start at 110, D-days at 364, habits at 616, to-dos at 812. The dot step is
  // (480 - 96 - 4) / 31.
  expect([ddays.rows.top, habits.rows.top, habits.dots.step, todo.slots.top]).toEqual([364, 616, 12.258, 812])
  expect([memo.slots.top, memo.slots.count, bottom]).toEqual([1066, 3, 1216])
})
