/*
 * Runs the edits of days, tasks and notes through `produce` and compares the planners that come
 * out. Most tests start from one small shared planner, which stays as it was because each edit
 * answers with its own result. They pin down that edits without effect keep the identity of the
 * planner, that emptied days vanish, and how tasks, memos and notes are placed, stretched and
 * erased.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { addNoteIn, commitMarkerStroke, removeNotesIn } from './notes.ts'
import { deleteTaskIn, editDayRecord, setMemoIn, setSlotsIn, setThemeIn } from './day.ts'
import { dayTaskLayout, placeNewTask } from '../tasks/rows.ts'
import { addTaskAfterLastIn, addTaskIn, cleanupTasksIn, duplicateTaskIn, setTaskTextIn } from './tasks.ts'

const DAY = '2026-03-02'
const edit = (data: PlannerData, change: (draft: PlannerDraft) => unknown) => produce(data, change)
const planner = edit(emptyPlannerData(), (data) => {
  addTaskIn(data, DAY, { id: 'a' }, 2)
  setTaskTextIn(data, DAY, 'a', '장보기')
})

test('an edit that changes nothing answers the very same planner', () => {
  // Each case stops for another reason: equal text, a missing task, a theme cleared on a day
  // without a record, a memo index beyond the limit, a slot list of the wrong length, a key that
  // exists only on the prototype, and a missing source. The theme case does run editDayRecord,
  // whose temporary empty day must not be stored.
  const nothing: ((data: PlannerDraft) => unknown)[] = [
    (data) => setTaskTextIn(data, DAY, 'a', '장보기'),
    (data) => setTaskTextIn(data, DAY, 'gone', 'x'),
    (data) => setThemeIn(data, '2026-03-05', null),
    (data) => setMemoIn(data, DAY, 1e9, 'x'),
    (data) => setSlotsIn(data, DAY, [1, 2]),
    (data) => deleteTaskIn(data, '__proto__', 'a'),
    (data) => duplicateTaskIn(data, DAY, 'gone', 'b'),
  ]
  // `toBe` asks for the same object, not an equal one; the source text of the change names the
  // case that fails.
  for (const change of nothing) expect(edit(planner, change), String(change)).toBe(planner)
})

test('a day disappears with its last task', () => {
  expect(edit(planner, (data) => deleteTaskIn(data, DAY, 'a')).days).toEqual({})
})

test('tasks land below what is written, and blank ones tidy themselves away', () => {
  // Task 'a' stands on row 2, so its copy takes 3 and 'c' takes 4. 'd' asks for row 2, which is
  // taken, and lands on 5.
  const written = edit(planner, (data) => {
    duplicateTaskIn(data, DAY, 'a', 'b')
    addTaskAfterLastIn(data, DAY, { id: 'c', cat: 3 })
    addTaskIn(data, DAY, { id: 'd' }, 2)
  })
  expect(written.days[DAY]!.tasks.map(({ id, row, text }) => [id, row, text])).toEqual([
    ['a', 2, '장보기'],
    ['b', 3, '장보기'],
    ['c', 4, ''],
    ['d', 5, ''],
  ])
  // Both 'c' and 'd' are blank, but the id handed to the cleanup is spared, so only 'c' goes.
  expect(edit(written, (data) => cleanupTasksIn(data, DAY, 'd')).days[DAY]!.tasks.map(({ id }) => id)).toEqual([
    'a',
    'b',
    'd',
  ])
})

/**
 * The row after the last task; an empty day gives -1 + 1 = 0.
 */
const below = (data: PlannerDraft) => (data.days[DAY]?.tasks.at(-1)?.row ?? -1) + 1
test.each<[string, (data: PlannerDraft, id: string, text: string) => void]>([
  ['is written on its page', (data, id) => addTaskIn(data, DAY, { id }, below(data))],
  ['is written in its week', (data, id) => addTaskAfterLastIn(data, DAY, { id })],
  [
    'gets copies',
    (data, id) => {
      if (!duplicateTaskIn(data, DAY, `${Number(id) - 1}`, id)) addTaskIn(data, DAY, { id }, 0)
    },
  ],
  [
    'gets tasks from other days',
    (data, id, text) => editDayRecord(data, DAY, (record) => placeNewTask(record, { id, text, mark: 0 })),
  ],
])('a list that %s and needs more lines than the page has keeps no empty ones below long texts', (_, add) => {
  const written = edit(emptyPlannerData(), (data) => {
    for (let line = 0; line < 20; line++) {
      const text = line % 6 === 3 ? 'Call the plumber about the leak at noon' : 'Water the plants'
      add(data, `${line}`, text)
      setTaskTextIn(data, DAY, `${line}`, text)
    }
  })
  const { tasks } = written.days[DAY]!
  expect(tasks.map(({ id }) => id)).toEqual(tasks.map((_, line) => `${line}`))
  // An owner of null would be a line that belongs to no task.
  expect(dayTaskLayout(tasks).owners).not.toContain(null)
})

test('a memo grows its list with empty lines', () => {
  expect(edit(planner, (data) => setMemoIn(data, DAY, 4, '우산')).days[DAY]!.memos).toEqual(['', '', '', '', '우산'])
})

test('a marker stroke that begins on its marker stretches it, and goes on beyond 06:00 as one more', () => {
  const ids = ['new', 'more'] as const
  const stroke = { marker: 'sleep', anchor: 10, span: [10, 12], carry: null, setsEnd: true } as const
  let data = edit(planner, (draft) => commitMarkerStroke(draft, DAY, stroke, ids))
  // The stroke starts at 10, on the note just made, so that note grows from 12 to 20 and the ids
  // 'x' and 'y' stay unused.
  data = edit(data, (draft) => commitMarkerStroke(draft, DAY, { ...stroke, span: [10, 20] }, ['x', 'y']))
  expect(data.days[DAY]!.notes).toEqual([{ id: 'new', kind: 'meal', start: 10, end: 20, text: '', mk: 'sleep' }])
  // `carry` becomes a second note from 0 to 2 under the second id, beside the one from 140 to 143.
  const across = { marker: 'meal', anchor: 140, span: [140, 143], carry: [0, 2], setsEnd: false } as const
  data = edit(data, (draft) => commitMarkerStroke(draft, DAY, across, ids))
  expect(data.days[DAY]!.notes.slice(1)).toEqual([
    { id: 'new', kind: 'meal', start: 140, end: 143, text: '' },
    { id: 'more', kind: 'meal', start: 0, end: 2, text: '' },
  ])
})

test('an eraser stroke takes the notes that it touches, drawn in either direction, but no words that stand in an earlier hour', () => {
  // The eraser covers 6 to 7. 'n' is stored backwards, from 8 to 6, and is still hit; 'm' at 9
  // lies outside; 'o' spans the stroke but begins at 0, so it stays.
  const data = edit(planner, (draft) => {
    addNoteIn(draft, DAY, { id: 'n', kind: 'text', start: 8, end: 6, text: '회의' })
    addNoteIn(draft, DAY, { id: 'm', kind: 'text', start: 9, end: 9, text: '산책' })
    addNoteIn(draft, DAY, { id: 'o', kind: 'text', start: 0, end: 20, text: '출근' })
  })
  const erased = edit(data, (draft) => removeNotesIn(draft, DAY, [[6, 7]]))
  expect(erased.days[DAY]!.notes.map(({ id }) => id)).toEqual(['m', 'o'])
})
