// Two devices edit one record: what travels, what wins, and what is built from it.
import { expect, test } from 'vitest'
import { produce, type Draft } from '../base/produce.ts'
import { emptyDay } from '../records/day.ts'
import { defaultPrefs } from '../records/planner.ts'
import type { Day, Prefs, Task } from '../records/types.ts'
import { buildBook, buildDay, buildExt, buildPrefs } from './build.ts'
import { Hlc, makeStamp, MAX_DRIFT_MS, parseStamp, stampPast } from './clock.ts'
import { dropCovered, liftDelta } from './deltas.ts'
import { diffFlat } from './diff.ts'
import { protectedState } from './edit-targets.ts'
import { flattenDay, flattenPrefs, isoTime } from './flatten.ts'
import { normalizeRecordKey, parseKey } from './keys.ts'
import { withOwnMembers } from './planner-parts.ts'
import { EMPTY_FLAT } from './schema.ts'
import { emptyState, isEmptyState, merge, type RecordState, validateState, wireState } from './state.ts'

/**
 * Padding to twelve digits keeps the form of a UUID for the large numbers, too, that the test with
 * a hundred thousand items needs.
 */
const id = (n: number) => `AAAAAAAA-0000-4000-8000-${String(n).padStart(12, '0')}`
const task = (n: number, more: Partial<Task> = {}): Task => ({ id: id(n), text: `task ${n}`, mark: 0, row: n, ...more })
/**
 * The time stands still, so stamps of one such clock can differ in their counter only. The node is
 * one letter, sixteen times.
 */
const clockAt = (time: number, node = 'a') => new Hlc(node.repeat(16), null, () => time)
const stamp = (time: number) => makeStamp(time, 0, 'f'.repeat(16))
/**
 * Takes a state the way it goes to another device: wire form, JSON text, and the check on arrival.
 */
const sent = (state: RecordState) => validateState(JSON.parse(JSON.stringify(wireState(state))))

const start: Day = { ...emptyDay(), comment: 'start', tasks: [task(1), task(2, { rm: '2026-03-02T09:00' })] }
/**
 * The whole day as a delta from nothing, written by device a at time 1, and so older than the
 * edits at 10 and 20.
 */
const first = diffFlat('day', EMPTY_FLAT, flattenDay(start), clockAt(1))
type Edit = (day: Draft<Day>) => unknown
/**
 * Both devices start from the same day and the same state, and neither has heard of the other's
 * edit.
 */
const edited = (edit: Edit, time: number, node: string) =>
  sent(diffFlat('day', flattenDay(start), flattenDay(produce(start, edit)), clockAt(time, node), { state: first }))

/**
 * The last column is the edit that would give the merged day in one go. In the last two cases the
 * rows tell who yields. On row 5, away from the list, the earlier task 9 stays and task 8 goes to
 * 6. Row 3 follows tasks 1 and 2, which device a wrote: its task 8 stays there, though it is
 * later, and task 9 goes to 4.
 */
const meetings: [name: string, earlier: Edit, later: Edit, both: Edit][] = [
  [
    'other fields both stay',
    (day) => (day.comment = 'a'),
    (day) => (day.memos[1] = 'b'),
    (day) => Object.assign(day, { comment: 'a', memos: ['', 'b', ''] }),
  ],
  [
    'one field has the later text',
    (day) => (day.comment = 'z'),
    (day) => (day.comment = 'a'),
    (day) => (day.comment = 'a'),
  ],
  [
    'two hours are both painted',
    (day) => (day.slots[0] = 1),
    (day) => (day.slots[6] = 2),
    (day) => Object.assign(day.slots, { 0: 1, 6: 2 }),
  ],
  [
    'a removed task stays removed',
    (day) => day.tasks.shift(),
    (day) => (day.tasks[0]!.mark = 1),
    (day) => day.tasks.shift(),
  ],
  [
    'a reminder that was taken away stays away',
    (day) => delete day.tasks[1]!.rm,
    () => {},
    (day) => delete day.tasks[1]!.rm,
  ],
  ['memos beyond the third travel', (day) => day.memos.push('', 'five'), () => {}, (day) => day.memos.push('', 'five')],
  [
    'two tasks on one row both stay, the earlier one there and the other below',
    (day) => day.tasks.push(task(9, { row: 5 })),
    (day) => day.tasks.push(task(8, { row: 5 })),
    (day) => day.tasks.push(task(9, { row: 5 }), task(8, { row: 6 })),
  ],
  [
    'whoever goes on with their own list stays there',
    (day) => day.tasks.push(task(9, { row: 3 })),
    (day) => day.tasks.push(task(8, { row: 3 })),
    (day) => day.tasks.push(task(8, { row: 3 }), task(9, { row: 4 })),
  ],
]
for (const [name, earlier, later, both] of meetings)
  test(`of two edits of a day, in either order: ${name}`, () => {
    // The earlier edit comes from b and the later one from a, so a merge that went by the device's
    // name before the time would pick the wrong text.
    const [one, other] = [edited(earlier, 10, 'b'), edited(later, 20, 'a')]
    const expected = produce(start, both)
    // The second merge takes the states in another order and one of them twice. Neither may change
    // the day, as records can arrive late or again.
    expect([buildDay(merge(first, one, other)), buildDay(merge(other, one, first, one))]).toEqual([expected, expected])
  })

test('an edit beats what the device holds, also with its clock far behind and on an item that came back', () => {
  // The item was removed at 8000 and added again at 9000, so it is alive and still carries its
  // removal.
  const back = { a: stamp(9000), d: stamp(8000), f: { text: ['back', stamp(9000)], row: [1, stamp(9000)] } }
  const state = validateState({ f: { comment: ['future', stamp(9000)] }, c: { tasks: { [id(1)]: back } } })
  const before = buildDay(state)!
  const after = { ...before, comment: 'mine', tasks: [task(1, { dt: 'details' })] }
  // The clock reads 5 while what is held was written at 9000. By time alone the new comment and
  // the task's new text would lose.
  const delta = diffFlat('day', flattenDay(before), flattenDay(after), clockAt(5), { state })
  liftDelta(delta, state, 'a'.repeat(16))
  const merged = merge(state, delta)
  expect(buildDay(merged)).toEqual(after)
  // Once the merged state holds what the delta says, nothing of it is left to send.
  dropCovered(delta, merged)
  expect(isEmptyState(delta)).toBe(true)
})

test('a deleted record stays deleted, and holds nothing', () => {
  // The removal is of time 2 and the edit of time 99: a record's deletion wins whatever the times
  // are, and takes the fields and items of both states with it.
  expect(
    wireState(
      merge(
        first,
        { ...emptyState(), x: stamp(2) },
        edited((day) => (day.comment = 'late'), 99, 'a'),
      ),
    ),
  ).toEqual({ c: {}, f: {}, x: stamp(2) })
})

test('the clock never goes back, and follows another no further than a day', () => {
  let now = 1000
  // The clock goes on from a stamp of another device whose counter is one short of 0xffff, and
  // then the device's time falls back to 500. The first stamp takes the last count at 1000. The
  // second has no count left, so it moves on to 1001 and begins at 0.
  const clock = new Hlc('a'.repeat(16), makeStamp(1000, 0xfffe, 'b'.repeat(16)), () => now)
  now = 500
  // Keeps the time and the counter and leaves out the node.
  const read = () => Object.values(parseStamp(clock.next())).slice(0, 2)
  expect([read(), read()]).toEqual([
    [1000, 0xffff],
    [1001, 0],
  ])
  // The entries run in order, so the clock has seen both stamps when it is read. What is no stamp
  // is refused. The one three times too far ahead is accepted, but moves the clock just to 500 +
  // MAX_DRIFT_MS, and the next stamp there counts 1.
  expect([clock.observe('nonsense'), clock.observe(stamp(3 * MAX_DRIFT_MS)), read()]).toEqual([
    false,
    true,
    [500 + MAX_DRIFT_MS, 1],
  ])
})

test('of the words that come back into what was removed the last ones count, also when they were written in the moment of the removal', () => {
  // The second word has the same time as the removal, and its device f sorts after a. So its stamp
  // is past the removal already, while the one from 1000 has to be lifted without overtaking it.
  const written = [clockAt(1000, 'c'), clockAt(2000, 'f')].map((clock) => clock.next())
  const removedAt = clockAt(2000, 'a').next()
  const back = written.map((stamp) => stampPast(removedAt, stamp))
  expect(back).toEqual(back.toSorted())
  // Another device may bring them back once more.
  expect(back.map((stamp) => stampPast(removedAt, stamp))).toEqual(back)
})

const pens = (edit: (prefs: Draft<Prefs>) => unknown, from: Prefs = defaultPrefs()) => produce(from, edit)
const penDelta = (from: Prefs, to: Prefs, time: number, options = {}) =>
  diffFlat('prefs', flattenPrefs(from), flattenPrefs(to), clockAt(time), options)
const penNames = (state: RecordState) => buildPrefs(state)!.categories.map(({ id, name }) => `${id} ${name}`)

test('default pens yield to pens that were really chosen, but for the one that was changed', () => {
  const two = pens(
    (prefs) =>
      (prefs.categories = [
        { ...prefs.categories[1]!, name: 'b' },
        { ...prefs.categories[0]!, name: 'a' },
      ]),
  )
  // The seed holds two pens, in the order 1, 0. It is older than the renaming, which changes
  // nothing but the name of pen 0.
  const founded = penDelta(defaultPrefs(), two, 1, { seed: true })
  const renamed = penDelta(
    defaultPrefs(),
    pens((prefs) => (prefs.categories[0]!.name = 'new')),
    2,
  )
  // The pens and their order come from the seed, the name of pen 0 from the later edit. The other
  // default pens do not return.
  expect(penNames(merge(founded, renamed))).toEqual(['1 b', '0 new'])
  // A device on which nobody changed a pen has nothing to tell, so its defaults cannot compete
  // with anybody's choice.
  expect(isEmptyState(penDelta(defaultPrefs(), defaultPrefs(), 3))).toBe(true)
})

test('pens are put in order after one was added and removed again', () => {
  const steps = [
    pens((prefs) => prefs.categories.push({ id: 7, name: 'x', hex: '000000', counts: true })),
    defaultPrefs(),
    pens((prefs) => prefs.categories.push(prefs.categories.splice(5, 1)[0]!)),
  ]
  // Each step is compared with the one before it, the first with the default pens, and gets the
  // times 1, 2 and 3. The state held so far goes along, and with it what is known of pen 7, which
  // was removed.
  const state = steps.reduce(
    (held, step, at) => merge(held, penDelta(steps[at - 1] ?? defaultPrefs(), step, at + 1, { state: held })),
    emptyState(),
  )
  expect(buildPrefs(state)!.categories.map((pen) => pen.id)).toEqual([0, 1, 2, 3, 4, 6, 5])
})

test("what another device sends reaches the planner only in a form that its file can hold, and a later version's members stay in the state", () => {
  const f = (fields: object) =>
    Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, [value, stamp(5)]]))
  const item = (fields: object) => ({ a: stamp(5), f: f(fields) })
  // Nearly every value here has a wrong type or range. The keys 'x:tasks', 'x:rm' and 'x:id' bear
  // the names of members that the program knows itself, and must not replace them.
  const state = validateState({
    f: f({ comment: 7, s00: ['x', 2], 'm+': [null], dayOff: 'yes', theme: 1.5, 'x:tasks': 1, 'x:mood': 'fine' }),
    c: {
      tasks: {
        [id(1)]: item({ text: {}, mark: 9, row: 0, 'x:rm': 5, 'x:id': 'other', 'x:colour': 'red' }),
        constructor: item({ text: 'no id' }),
      },
      ddays: { [id(2)]: item({ title: 'when?', date: '2026-13-01T00:00:00Z' }) },
    },
  })
  const day = buildDay(state)!
  // Wrong values fall back one by one: of ['x', 2] the 2 still reaches slot 1, and the null beyond
  // the third memo becomes a blank fourth. The item without a proper id and the one dated in month
  // 13 are left out whole.
  expect(day).toEqual({
    ...emptyDay(),
    slots: emptyDay().slots.with(1, 2),
    memos: ['', '', '', ''],
    tasks: [{ id: id(1), text: '', mark: 0, row: 0 }],
  })
  // The colour is there before and gone after. As the program does not know that member, its
  // absence must not travel as a removal.
  const delta = diffFlat(
    'day',
    flattenDay({ ...day, tasks: [{ ...day.tasks[0]!, colour: 'red' } as Task] }),
    flattenDay(day),
    clockAt(9),
  )
  expect(isEmptyState(delta)).toBe(true)

  // This is JSON text because an object literal would take __proto__ as its prototype, whereas
  // JSON.parse makes a plain member of it. 1e999 is read as Infinity, which JSON cannot hold, so
  // toString drops out and valueOf stays.
  const bag = validateState(
    JSON.parse(
      `{"c":{"i":{"__proto__":{"a":"1"},"constructor":{"a":"1","f":{"toString":[1e999,"1"],"valueOf":[1,"1"]}}}}}`.replaceAll(
        '"1"',
        `"${stamp(1)}"`,
      ),
    ),
  )
  expect(JSON.stringify(buildExt(merge(bag)))).toBe('{"constructor":{"valueOf":1}}')
  // Without its dates a planner is not built at all. With them it is, but a sender cannot mark it
  // as a sample.
  expect(buildBook(id(1), validateState({ f: f({ name: 'no dates' }) }))).toBeUndefined()
  expect(
    buildBook(
      id(1),
      validateState({ f: f({ start: '2026-03-01T00:00:00Z', created: '2026-03-01T00:00:00Z', 'x:isSample': true }) }),
    ),
  ).not.toHaveProperty('isSample')
})

const deep: unknown = JSON.parse('['.repeat(300) + ']'.repeat(300))
// In turn: a list, a field with three parts, a blank stamp, two stamps that are numbers, and a
// value nested 300 deep. One such spot is enough to refuse the whole state.
for (const value of [
  [],
  { f: { a: [1, stamp(1), 2] } },
  { f: { a: [1, ''] } },
  { c: { i: { a: 1 } } },
  { x: 5 },
  { f: { a: [deep, stamp(1)] } },
])
  test(`no state: ${JSON.stringify(value).slice(0, 40)}`, () => expect(() => validateState(value)).toThrow())

test('a day with a hundred thousand items is merged before anybody gives up waiting', () => {
  // With so many items, a search through the whole list for each of them would run into the test's
  // time limit. The tasks are blank and share row 0, so finding them free rows has to be quick,
  // too.
  const many = <Item>(make: (at: number) => Item) => Array.from({ length: 100_000 }, (_, at) => make(at))
  const ddays = many((at) => ({ id: id(at), title: 'day', date: '2026-03-01T00:00:00Z' }))
  const state = merge(diffFlat('day', EMPTY_FLAT, flattenDay({ ...emptyDay(), ddays }), clockAt(1)))
  const key = { kind: 'day', bookId: id(0), date: '2026-03-02' } as const
  const begun = many((at) => task(at, { text: '', row: 0 }))
  const shown = withOwnMembers(key, buildDay(state), { ...emptyDay(), tasks: begun }) as Day
  expect([shown.ddays.length, shown.tasks.length]).toEqual([100_000, 100_000])
})

test('items of old files do not travel, and stay when the day is applied', () => {
  const own = {
    ...start,
    tasks: [task(0, { id: 'old-7' }), ...start.tasks],
    ddays: [{ id: id(5), title: 'someday', date: 'soon' }],
  }
  // 'old-7' is no UUID and 'soon' is no date, so flattening passes over both.
  expect(flattenDay(own)).toEqual(flattenDay(start))
  const key = { kind: 'day', bookId: id(0), date: '2026-03-02' } as const
  expect(withOwnMembers(key, { ...start, comment: 'theirs' }, own)).toEqual({ ...own, comment: 'theirs' })
  // When the record holds no day any more, its comment and its proper tasks go, but the two old
  // items were never part of it and stay.
  expect(withOwnMembers(key, undefined, own)).toEqual({ ...emptyDay(), tasks: [own.tasks[0]], ddays: own.ddays })
})

test('a task whose words come back stands there once, however many blank ones had its id', () => {
  const key = { kind: 'day', bookId: id(0), date: '2026-03-02' } as const
  const blank = task(1, { text: '' })
  const begun = task(3, { text: '' })
  // The blank task 1 gives way to the written one, be it there once or twice. Task 3 is blank as
  // well, but the record has none of that id, so it stays. Task 2 gets back the reminder that the
  // own day lacks.
  for (const blanks of [[blank], [blank, { ...blank, row: 4 }]])
    expect(withOwnMembers(key, start, { ...start, tasks: [...blanks, task(2), begun] })).toEqual({
      ...start,
      tasks: [...start.tasks, begun],
    })
})

test('the field that is being typed in keeps its text, and only that field', () => {
  const state = merge(
    first,
    edited((day) => Object.assign(day.tasks[0]!, { text: 'theirs', mark: 1 }), 9, 'b'),
  )
  const shown = protectedState(state, 'day', { key: '', coll: 'tasks', item: id(1), field: 'text' }, flattenDay(start))
  // The text comes from the day on the screen and the mark from the other device. The state itself
  // still says 'theirs', so the protection worked on a copy and loses nothing.
  expect([buildDay(shown)!.tasks[0], buildDay(state)!.tasks[0]!.text]).toEqual([task(1, { mark: 1 }), 'theirs'])
})

test('keys and moments are read strictly', () => {
  const book = id(1)
  // The name with 33 letters is one over the limit. The slash at the end of the day's key makes a
  // fourth, blank part, which counts as one part too many.
  const wrong = [
    `d/${book}`,
    `b/${book}/2026-03-02`,
    `b/${book.toLowerCase()}`,
    `e/${book}/Pad-2026`,
    `e/${book}/${'a'.repeat(33)}`,
    `d/${book}/2026-03-02/`,
    'l/',
  ]
  expect(wrong.filter(parseKey)).toEqual([])
  // Just the 36 characters of the id are put in upper case. The namespace keeps its small letters,
  // without which it would not be valid.
  expect(normalizeRecordKey(`e/${book.toLowerCase()}/pad-2026-03`)).toBe(`e/${book}/pad-2026-03`)
  const moments = [
    '2024-03-01T09:00:00+09:00',
    '2024-03-01T09:00:00+0900',
    '2024-03-01T00:00:00.500Z',
    '2024-02-31T00:00:00Z',
    '2024-03-01',
  ]
  // Nine o'clock at +09:00 is midnight in UTC, with or without the colon, and the half second is
  // cut off. The 31st of February stays as written instead of rolling over into March, and a date
  // without a time is no moment.
  expect(moments.map(isoTime)).toEqual([
    ...Array<string>(3).fill('2024-03-01T00:00:00Z'),
    '2024-02-31T00:00:00Z',
    undefined,
  ])
})
