/*
 * Checks how the copies of one task in several planners are settled, added, carried, removed, put
 * back and indexed. `source`, which holds one shared task, and `empty` are built once and used by
 * several tests, so a test makes its own state from them through `produce` and leaves both as they
 * were. The settling rules are a table of cases, while the later tests call the edits on whole
 * planners and compare what comes out.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { taskOn } from '../edits/day.ts'
import { setMarkIn } from '../edits/marks.ts'
import { addTaskIn, setTaskTextIn } from '../edits/tasks.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import {
  addSharedCopyIn,
  type HeldCopy,
  putBackCopyIn,
  reconcileSharedTask,
  removeCopyIn,
  sharedCarriedCopies,
  shareTaskIn,
  startSharing,
  takeOutCopyIn,
  writeSettledTask,
} from './shared-settle.ts'
import {
  plannersInOrder,
  saysTheSame,
  type SharedCopy,
  sharedCopiesOf,
  sharedFieldsOf,
  sharedKey,
  SharedTaskIndex,
  sharedTaskRemoveNote,
  stripSharedFields,
} from './shared.ts'

const DAY = '2026-03-02'
const ID = '0F0E0D0C-0B0A-4908-8706-050403020100'
const period = { start: DAY, end: '2026-03-31' }
const carry = { period, withdraw: 'now', spareId: 'SPARE' } as const

/**
 * Without overrides the copy agrees with its memory: `text` equals `st` and `mark` equals `sm`. A
 * case names only what differs, so `{ text: '산책' }` alone is an edit, because `st` is still '운동'.
 */
const held = (book: string, copy: Partial<SharedCopy>): HeldCopy => ({
  book,
  copy: { text: '운동', mark: 0, st: '운동', sm: 0, sv: 3, ...copy },
})
/**
 * A null result means nothing to write. An edit raises `sv` from 3 to 4 and is written to its own
 * planner too, whose memory has to follow. With no edit the highest `sv` counts: B and C both have
 * 3, B comes first, so its mark 2 goes to A and C and `sv` stays 3.
 */
const settled: [name: string, copies: HeldCopy[], prefer: string | undefined, result: object | null][] = [
  ['nothing is written while all agree', [held('A', {}), held('B', {})], undefined, null],
  [
    'one edited text reaches the others',
    [held('A', {}), held('B', { text: '산책' })],
    undefined,
    { text: '산책', mark: 0, sv: 4, written: ['A', 'B'] },
  ],
  [
    'the open planner wins when both were edited',
    [held('A', { text: '수영' }), held('B', { text: '산책' })],
    'B',
    { text: '산책', mark: 0, sv: 4, written: ['A', 'B'] },
  ],
  [
    'the older planner wins when the open one was not edited',
    [held('A', { text: '수영' }), held('B', { text: '산책' }), held('C', {})],
    'C',
    { text: '수영', mark: 0, sv: 4, written: ['A', 'B', 'C'] },
  ],
  [
    'without an edit the latest agreement counts',
    [held('A', { mark: 1, sm: 1, sv: 1 }), held('B', { mark: 2, sm: 2 }), held('C', { mark: 3, sm: 3 })],
    undefined,
    { text: '운동', mark: 2, sv: 3, written: ['A', 'C'] },
  ],
  [
    'a strike is shared once somebody strikes',
    [held('A', { cx: true }), held('B', {})],
    undefined,
    { text: '운동', mark: 0, sv: 4, strike: true, written: ['A', 'B'] },
  ],
  ['an emptied text stays in its planner', [held('A', { text: ' ' }), held('B', {})], undefined, null],
  [
    'an emptied text keeps nothing from the others',
    [held('A', { text: '' }), held('B', { mark: 1 }), held('C', {})],
    'A',
    { text: '운동', mark: 1, sv: 4, written: ['B', 'C'] },
  ],
]
// Three quarters of the old letters must survive at the two ends, counted after Hangul is split
// up. '치가' has four letters and shares three with '치과': 3 * 4 >= 4 * 3 just passes. 'Buy milk'
// keeps 4 of 8, and 16 is below 24. Added words cost nothing, as only the old length counts.
test.each<[old: string, now: string, same: boolean]>([
  ['치가', '치과', true],
  ['Docter 3 pm', 'doctor 3 pm ', true],
  ['Call Anna', 'Call Anna at five o’clock', true],
  ['Buy milk', 'Buy bread', false],
  ['우유 사기', '빵 사기', false],
  ['Run', 'Return the book', false],
])('"%s", rubbed out and written as "%s", is the same task: %s', (old, now, same) =>
  expect(saysTheSame(old, now)).toBe(same),
)

for (const [name, copies, prefer, result] of settled)
  test(name, () => expect(reconcileSharedTask(copies, prefer)).toEqual(result))

const empty = emptyPlannerData() as PlannerData
const source = produce(empty, (data) => {
  addTaskIn(data, DAY, { id: ID, text: '운동', cat: 1 }, 4)
  // Marked before it is shared, so that the copies start out agreeing on mark 4; the next test
  // expects it as `sm`.
  setMarkIn(data, DAY, ID, 4, carry)
  shareTaskIn(data, DAY, ID, 0)
})
/**
 * Copies the task of `source` into the given planner and hands back the answer. The default period
 * lets it be passed to `produce` as it is.
 */
const add = (data: PlannerDraft, planner = period as Parameters<typeof addSharedCopyIn>[1]) =>
  addSharedCopyIn(data, planner, DAY, taskOn(source, DAY, ID)!, 1, carry)

test('a copy is carried in its new planner too, and leaves with what was carried', () => {
  const copy = produce(empty, add)
  // Id, text and mark come along, but category 1 and row 4 do not: those are each planner's own.
  expect(taskOn(copy, DAY, ID)).toEqual({ id: ID, text: '운동', mark: 4, st: '운동', sm: 4, sv: 1, row: 0 })
  const carried = sharedCarriedCopies(
    [source, copy].map((data, at) => ({ id: `P${at}`, period, data })),
    DAY,
    ID,
  )
  expect(carried.map(({ book, day }) => [book, day])).toEqual([
    ['P0', '2026-03-03'],
    ['P1', '2026-03-03'],
  ])
  // The carried task becomes shared in its own right, with an agreement that starts at mark 0 and
  // `sv` 1.
  const both = produce(copy, (data) => startSharing(data, '2026-03-03', carried[0]!.id, '운동'))
  expect(sharedFieldsOf(taskOn(both, '2026-03-03', carried[0]!.id))).toEqual({ st: '운동', sm: 0, sv: 1 })
  // Equal to `empty` only if the carried task of the next day goes together with the copy.
  expect(produce(copy, (data) => takeOutCopyIn(data, DAY, taskOn(copy, DAY, ID)!, carry))).toEqual(empty)
})

test('a planner refuses what it has no page for, and never gets a task twice', () => {
  const answers: string[] = []
  produce(source, (data) => {
    // The first planner starts after the day, the second is a sample, and the third already holds
    // the id.
    answers.push(add(data, { start: '2026-04-01' }), add(data, { ...period, isSample: true }), add(data))
  })
  expect(answers).toEqual(['refused', 'refused', 'there'])
})

test('a settled mark is carried by the rules of the planner it reaches', () => {
  const copy = produce(empty, add)
  // Text and `st`, mark and `sm` have to move together; a copy with only one of a pair renewed
  // would look edited at the next settling.
  const done = produce(copy, (data) => writeSettledTask(data, DAY, ID, { text: '산책', mark: 1, sv: 2 }, carry))
  expect(taskOn(done, DAY, ID)).toMatchObject({ text: '산책', st: '산책', mark: 1, sm: 1, sv: 2 })
})

test('a removed copy comes back to its line, or below the others', () => {
  const removed = produce(source, (data) => void removeCopyIn(data, DAY, ID))
  // Read from `source`, as the task is already gone from `removed`.
  const copy = taskOn(source, DAY, ID)!
  const rows = (data: PlannerData) => data.days[DAY]!.tasks.map((task) => task.row)
  expect(rows(produce(removed, (data) => putBackCopyIn(data, DAY, copy)))).toEqual([4])
  // With row 4 taken by another task, the returning copy goes to row 5 and the other keeps its
  // place.
  const taken = produce(removed, (data) => {
    addTaskIn(data, DAY, { id: 'x', text: 'x' }, 4)
    putBackCopyIn(data, DAY, copy)
  })
  expect(rows(taken)).toEqual([4, 5])
})

test('the index tells which shared tasks changed', () => {
  const index = new SharedTaskIndex()
  const key = sharedKey(DAY, ID)
  expect(index.set('A', sharedCopiesOf(source))).toEqual([key])
  // The copies are new objects each time, so this holds only because the index compares them field
  // by field.
  expect(index.set('A', sharedCopiesOf(source))).toEqual([])
  const edited = produce(source, (data) => setTaskTextIn(data, DAY, ID, '산책'))
  expect(index.set('A', sharedCopiesOf(edited, [DAY]), new Set([DAY]))).toEqual([key])
  // Only keys of the named days can count as gone. Without the set of days, the empty map would
  // report the key as changed and drop it from A.
  expect(index.set('A', new Map(), new Set(['2026-03-09']))).toEqual([])
  index.set('B', sharedCopiesOf(source))
  // The elements are evaluated from left to right, so the holders are read before and after the
  // drop. Each reading is a fresh array that the drop can't alter.
  expect([index.holders(key), index.drop('A'), index.holders(key)]).toEqual([['A', 'B'], [key], ['B']])
})

test('an imported planner is untied from the others, and planners stand by their age', () => {
  expect(sharedCopiesOf(produce(source, stripSharedFields)).size).toBe(0)
  // Identity, not mere equality: with nothing to strip, no draft is written to and the same object
  // comes back.
  expect(produce(empty, stripSharedFields)).toBe(empty)
  // As plain text '.900Z' would sort before 'Z' and put b ahead of A, so the ages have to be read
  // as times first. Ids decide only between equal ages, whatever their case.
  const entries = [
    { id: 'b', created: '2026-03-02T00:00:00.900Z' },
    { id: 'A', created: '2026-03-02T00:00:00Z' },
    { id: 'c', created: '2025-03-02T00:00:00Z' },
  ]
  expect(plannersInOrder(entries).map(({ id }) => id)).toEqual(['c', 'A', 'b'])
})

test('the question before a removal names the task and the planners', () => {
  expect(sharedTaskRemoveNote('운동', ['일기장'])).toBe(
    '‘운동’은 다른 플래너(일기장)에도 적혀 있어요. 이 플래너에서만 빼면 다른 플래너에는 그대로 남아요.',
  )
  // A blank text and an empty list of names both fall back to general words.
  expect(sharedTaskRemoveNote(' ', [])).toMatch(/^이 할 일은 다른 플래너에도/)
})
