/*
 * Runs a namespace index over a small planner and checks its answers, and how little it reads
 * again, through edits. `setUp` makes a fresh index and planner for each test and logs in `read`
 * the id of each record the index reads. The edits go through `produce`, so the earlier planner
 * can be asked again afterwards.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { extPatch, extRemove, extSet, monthNamespaces } from './ext-bag.ts'
import { namespaceIndex } from './per-namespace.ts'
import { emptyPlannerData } from './planner.ts'
import type { PlannerData } from './types.ts'

function setUp() {
  const read: string[] = []
  // A record whose `on` is not a text reads as null, so `damaged` is logged in `read` but turns up
  // in no answer.
  const notes = namespaceIndex(
    monthNamespaces('note'),
    ({ id, item }) => (read.push(id), typeof item.on === 'string' ? { id, on: item.on } : null),
    ({ on }) => on,
  )
  const data: PlannerData = {
    ...emptyPlannerData(),
    ext: {
      'note-2026-02': { c: { on: 'monday' }, keep: { k: 'keep' } },
      'note-2026-01': { a: { on: 'monday' }, b: { on: 'friday' }, damaged: { on: 7 } },
      other: { x: { on: 'monday' } },
    },
  }
  const on = (planner: PlannerData, day: string) => notes.at(planner, day).map(({ id }) => id)
  return { notes, data, read, on }
}

test('an edit has only its own record read again, and one of another subject changes no answer', () => {
  const { notes, data, read, on } = setUp()
  expect([on(data, 'monday'), on(data, 'sunday'), [...notes.keys(data)]]).toEqual([
    ['a', 'c'],
    [],
    ['monday', 'friday'],
  ])
  // Empties the log of the first reading, so that it shows only what the edits below cause.
  read.length = 0
  const elsewhere = produce(data, (draft) => extSet(draft, 'more', 'y', {}))
  // `toBe` asks for the very same list: the namespace `more` does not match, so the months'
  // results are kept.
  expect(notes.at(elsewhere, 'monday')).toBe(notes.at(data, 'monday'))
  expect(notes.all(elsewhere)).toBe(notes.all(data))
  const moved = produce(elsewhere, (draft) => extPatch(draft, 'note-2026-01', 'a', { on: 'friday' }))
  // `b` shares the month with `a`, yet only `a` is read again, since items are kept by record
  // object.
  expect([on(moved, 'friday'), on(data, 'friday'), read]).toEqual([['a', 'b'], ['b'], ['a']])
})

test('a half-done edit sees its own changes and leaves nothing of them behind', () => {
  const { data, on } = setUp()
  // The index is asked in the middle of the edit, so a result kept for the draft's bag must not
  // outlive the next change to it.
  produce(data, (draft) => {
    extRemove(draft, 'note-2026-01', 'a')
    expect(on(draft, 'monday')).toEqual(['c'])
    extSet(draft, 'note-2026-03', 'd', { on: 'monday' })
    expect(on(draft, 'monday')).toEqual(['c', 'd'])
  })
  expect(on(data, 'monday')).toEqual(['a', 'c'])
})

test('a record that is stored under a second id is read under both', () => {
  const { data, on } = setUp()
  // The very same object now stands under `b` and `e`. Items are kept by record, so without
  // comparing the id the index would answer `b` twice.
  const copied = produce(data, (draft) => extSet(draft, 'note-2026-02', 'e', data.ext['note-2026-01']!.b!))
  expect([on(data, 'friday'), on(copied, 'friday')]).toEqual([['b'], ['b', 'e']])
})

test('whoever asks for the keys of a whole planner gets the same answers as one who asks for a few', () => {
  const { data, on } = setUp()
  // A thousand keys go well past the 300 after which `at` looks into one joined map instead of
  // each month, so the answers below come from that map.
  for (let day = 0; day < 1000; day++) on(data, `day ${day}`)
  expect([on(data, 'monday'), on(data, 'friday'), on(data, 'sunday')]).toEqual([['a', 'c'], ['b'], []])
})
