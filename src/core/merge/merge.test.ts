import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { editDayRecord, setCommentIn } from '../dayedits/day.ts'
import { addTaskIn, deleteTaskIn, setTaskTextIn } from '../dayedits/tasks.ts'
import { emptyPlannerData } from '../records/planner.ts'
import { extSet } from '../records/extbag.ts'
import type { PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { mergeSnapshots, replacedTaskIds, trackMoves } from './moves.ts'
import { mergeBookData } from './planner.ts'

const MONDAY = '2026-03-02'
const TUESDAY = '2026-03-03'
type Edit = (data: PlannerDraft) => void
const write =
  (day: string, id: string, text: string, row = 0): Edit =>
  (data) => {
    addTaskIn(data, day, { id, text }, row)
  }
const base = produce(emptyPlannerData() as PlannerData, (data) => {
  write(MONDAY, 'a', '편지', 0)(data)
  write(MONDAY, 'b', '운동', 1)(data)
})
const move: Edit = (data) => {
  const task = data.days[MONDAY]!.tasks[0]!
  deleteTaskIn(data, MONDAY, task.id)
  editDayRecord(data, TUESDAY, (day) => day.tasks.push(task))
}
const tasks = (data: PlannerData, day = MONDAY) =>
  data.days[day]?.tasks.map(({ id, text, row }) => `${row} ${id} ${text}`)

const cases: [name: string, ours: Edit, theirs: Edit, monday: string[], tuesday?: string[]][] = [
  [
    'two fields of a day',
    (d) => setCommentIn(d, MONDAY, '맑음'),
    (d) => setTaskTextIn(d, MONDAY, 'a', '엽서'),
    ['0 a 엽서', '1 b 운동'],
  ],
  [
    'the same text: theirs wins',
    (d) => setTaskTextIn(d, MONDAY, 'a', '책'),
    (d) => setTaskTextIn(d, MONDAY, 'a', '엽서'),
    ['0 a 엽서', '1 b 운동'],
  ],
  [
    'a deletion and an edit of the same task',
    (d) => setTaskTextIn(d, MONDAY, 'a', '책'),
    (d) => deleteTaskIn(d, MONDAY, 'a'),
    ['1 b 운동'],
  ],
  [
    'tasks written on the same line: both stay',
    write(MONDAY, 'x', '우리', 2),
    write(MONDAY, 'y', '그들', 2),
    ['0 a 편지', '1 b 운동', '2 y 그들', '3 x 우리'],
  ],
  [
    'a move and an edit of the moved task',
    move,
    (d) => setTaskTextIn(d, MONDAY, 'a', '엽서'),
    ['1 b 운동'],
    ['0 a 엽서'],
  ],
  ['a move and a deletion of the moved task', move, (d) => deleteTaskIn(d, MONDAY, 'a'), ['1 b 운동']],
]
for (const [name, ours, theirs, monday, tuesday] of cases)
  test(`merges ${name}`, () => {
    const merged = mergeSnapshots(produce(base, ours), base, produce(base, theirs))
    expect([tasks(merged), tasks(merged, TUESDAY)]).toEqual([monday, tuesday])
  })

test('records that nothing was brought into stay the same objects', () => {
  const ours = produce(base, (data) => extSet(data, 'cover', 'a', { v: 1 }))
  const theirs = produce(base, (data) => {
    data.weeks[MONDAY] = { goal: '쉬기', review: '', stars: 0 }
    extSet(data, 'cover', 'b', { v: 2 })
  })
  const merged = mergeBookData(ours, base, theirs)
  expect(merged.days).toBe(ours.days)
  expect(merged.prefs).toBe(ours.prefs)
  expect(merged.ext).toEqual({ cover: { a: { v: 1 }, b: { v: 2 } } })
  expect(mergeBookData(merged, base, theirs)).toBe(merged)
})

test('what theirs did to an occurrence reaches the task that took its place', () => {
  const ours = produce(base, (data) => void (data.days[MONDAY]!.tasks[0]!.id = 'own'))
  const theirs = produce(base, (data) => void (data.days[MONDAY]!.tasks[0]!.mark = 1))
  const ids = replacedTaskIds(base, ours, MONDAY, (_, id) => id === 'a')
  expect(ids).toEqual(['a', 'own'])
  const moves = trackMoves(ours, base, theirs, [MONDAY], () => new Set(ids))
  const merged = mergeBookData(ours, moves.base, moves.theirs, [MONDAY])
  expect(merged.days[MONDAY]!.tasks[0]).toEqual({ id: 'own', text: '편지', mark: 1, row: 0 } satisfies Task)
})
