import { expect, test } from 'vitest'
import { produce, settled } from '../base/produce.ts'
import { deleteTaskIn, editDayRecord, setCommentIn } from '../edits/day.ts'
import { addTaskIn, setTaskTextIn } from '../edits/tasks.ts'
import { bookToText, emptyPlannerData, parseBookText } from '../records/planner.ts'
import { extPatch, extRemove, extSet } from '../records/ext-bag.ts'
import type { PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { hasOrderedRows } from '../tasks/rows.ts'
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

test('an event that one side moved to another month is there alone, with what the other side wrote in it, or gone if that deleted it', () => {
  const [march, april] = ['mev-2026-03', 'mev-2026-04']
  const before = produce(base, (data) => extSet(data, march, 'a', { text: '소풍', s: MONDAY }))
  const ours = produce(before, (data) => {
    extRemove(data, march, 'a')
    extSet(data, april, 'a', { text: '소풍', s: '2026-04-02' })
  })
  const written = produce(before, (data) => extPatch(data, march, 'a', { text: '소풍 김밥' }))
  const deleted = produce(before, (data) => extRemove(data, march, 'a'))
  expect([written, deleted].map((theirs) => mergeSnapshots(ours, before, theirs).ext)).toEqual([
    { [april]: { a: { text: '소풍 김밥', s: '2026-04-02' } } },
    {},
  ])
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

test('of one pad, the place from here and the words from elsewhere stay', () => {
  const pad =
    (value: object): Edit =>
    (data) =>
      extSet(data, 'pad-2026-03', 'a', { text: '우유', loc: 1, ...value })
  const [before, moved, written] = [{}, { loc: 2 }, { text: '우유, 달걀' }].map((value) => produce(base, pad(value)))
  expect(mergeBookData(moved!, before!, written!).ext['pad-2026-03']!.a).toEqual({ text: '우유, 달걀', loc: 2 })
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

test('random edits on two sides: no task is lost, doubled or out of order', () => {
  const seed = Date.now() % 1e9
  let state = seed || 1
  const random = (count: number) => {
    state = (state * 48271) % 2147483647
    return state % count
  }
  const days = ['2026-03-02', '2026-03-03', '2026-03-04', '2026-03-05']
  let made = 0
  const edit = (data: PlannerData, deleted: Set<string>) =>
    produce(data, (draft) => {
      for (let step = 1 + random(5); step > 0; step--) {
        const day = days[random(4)]!
        const to = days[random(4)]!
        const task = draft.days[day]?.tasks[random(4)]
        const kind = random(4)
        if (kind === 0 || !task) write(day, `n${++made}`, `${made}`, random(6))(draft)
        else if (kind === 1) setTaskTextIn(draft, day, task.id, `t${random(99)}`)
        else if (kind === 2) {
          deleted.add(task.id)
          deleteTaskIn(draft, day, task.id)
        } else if (day !== to) {
          const moved = { ...settled(task) }
          deleteTaskIn(draft, day, moved.id)
          editDayRecord(draft, to, (record) => record.tasks.push(moved))
        }
      }
    })
  const idsOf = (data: PlannerData) => Object.values(data.days).flatMap((day) => day.tasks.map((task) => task.id))
  for (let round = 0; round < 500; round++) {
    const deleted = new Set<string>()
    const start = edit(edit(emptyPlannerData() as PlannerData, new Set()), new Set())
    const [ours, theirs] = [edit(start, deleted), edit(start, deleted)]
    const merged = mergeSnapshots(ours, start, theirs)
    const where = `seed ${seed}, round ${round}`
    const ids = idsOf(merged)
    expect(new Set(ids).size, where).toBe(ids.length)
    // What one side deleted may come back when the other moved it to another day.
    const kept = (list: string[]) => list.filter((id) => !deleted.has(id)).sort()
    expect(kept(ids), where).toEqual(kept([...new Set([...idsOf(ours), ...idsOf(theirs)])]))
    for (const day of Object.values(merged.days)) expect(hasOrderedRows(day), where).toBe(true)
    expect(parseBookText(bookToText(merged)), where).toEqual(merged)
  }
})
