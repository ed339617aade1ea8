/*
 * Pins down what callers may rely on when they edit a record through `produce`, `produceWith` and
 * `settled`. The edits write to a draft as if it were a plain object, while the record handed in
 * has to stay as it was. Many checks use `toBe`, since the identity of unchanged parts matters as
 * much as their content. The later tests run the same edits on a plain copy and expect equal
 * outcomes.
 */
import { expect, test } from 'vitest'
import { produce, produceWith, settled } from './produce.ts'

/**
 * Built anew on each call, so that no test sees another's changes.
 */
const planner = () => ({
  days: {
    '2026-03-01': {
      tasks: [
        { id: 'a', text: 'tea' },
        { id: 'b', text: 'rain' },
      ],
      slots: [-1, -1, 2],
    },
    '2026-03-02': { tasks: [{ id: 'c', text: 'bus' }], slots: [0] },
  } as Record<string, { tasks: { id: string; text: string; row?: number }[]; slots: number[] }>,
  prefs: { pens: [1, 2] },
})

test('an edit copies only what it changed', () => {
  const before = planner()
  // A deep copy taken beforehand, since comparing `before` with itself could not show that the
  // edit had written into it.
  const kept = structuredClone(before)
  const after = produce(before, (draft) => {
    draft.days['2026-03-01']!.tasks[1]!.text = 'sun'
  })
  expect(before).toEqual(kept)
  expect(after.days['2026-03-01']!.tasks[1]).toEqual({ id: 'b', text: 'sun' })
  // Only the path from the root to the changed task may be new; its sibling, the other day and the
  // preferences must be the very same objects.
  expect(after.days['2026-03-01']!.tasks[0]).toBe(before.days['2026-03-01']!.tasks[0])
  expect(after.days['2026-03-02']).toBe(before.days['2026-03-02'])
  expect(after.prefs).toBe(before.prefs)
})

type Edit = (draft: ReturnType<typeof planner>) => unknown
/**
 * Each of these ends where it began, though some change the draft on the way.
 */
const nothing: [name: string, edit: Edit][] = [
  ['reads', (draft) => draft.days['2026-03-01']!.tasks.map((task) => task.text)],
  ['writes the same value', (draft) => (draft.days['2026-03-01']!.tasks[0]!.text = 'tea')],
  ['writes back what it read', (draft) => Object.assign(draft.days, draft.days)],
  [
    'takes a change back',
    (draft) => (draft.days['2026-03-01']!.tasks.push({ id: 'd', text: '' }), draft.days['2026-03-01']!.tasks.pop()),
  ],
  [
    'takes a day out and puts it back',
    (draft) => {
      // Read before the delete, so a working copy goes back in. This day is the last key, so
      // putting it back also restores the order of the keys.
      const day = draft.days['2026-03-02']!
      delete draft.days['2026-03-02']
      draft.days['2026-03-02'] = day
    },
  ],
  ['sorts what is in order', (draft) => draft.days['2026-03-01']!.tasks.sort((a, b) => (a.id < b.id ? -1 : 1))],
]
for (const [name, edit] of nothing)
  test(`an edit that only ${name} answers the same record`, () => {
    const before = planner()
    expect(produce(before, edit)).toBe(before)
  })

test('what an edit answers holds no working copy, and a working copy ends with its edit', () => {
  let leaked: { text: string } | undefined
  const { record, result } = produceWith(planner(), (draft) => {
    leaked = draft.days['2026-03-01']!.tasks[0]!
    leaked.text = 'coffee'
    return { task: leaked }
  })
  // The answer must hold the finished task of the new record, the same object and not the draft's
  // view of it.
  expect(result.task).toBe(record.days['2026-03-01']!.tasks[0])
  expect(() => (leaked!.text = 'late')).toThrow('after its edit had ended')
  expect(record.days['2026-03-01']!.tasks[0]!.text).toBe('coffee')
})

test('a settled record is the stored record until it changes, and stays as it was', () => {
  const before = planner()
  produce(before, (draft) => {
    const day = draft.days['2026-03-01']!
    expect(settled(day)).toBe(before.days['2026-03-01'])
    day.tasks[0]!.text = 'one'
    // A snapshot in the middle of an edit: the next write must not reach it, while settling the
    // whole draft afterwards shows "two".
    const first = settled(day)
    day.tasks[0]!.text = 'two'
    expect(first.tasks[0]!.text).toBe('one')
    expect(settled(draft).days['2026-03-01']!.tasks[0]!.text).toBe('two')
  })
})

test('random edits come out like those of a plain copy', () => {
  // Differs from run to run, so it is part of the failure messages; putting the reported number
  // here repeats the run.
  const seed = Date.now() % 1e9
  let state = seed
  const random = (count: number) => {
    // The product stays near 10^14, below 2^53, so it is exact and a seed always gives the same
    // sequence.
    state = (state * 48271 + 11) % 2147483647
    return state % count
  }
  for (let round = 0; round < 400; round++) {
    // Drawn before the edit runs, because the edit runs twice, on the plain copy and on the draft,
    // and both need the same numbers.
    const steps = Array.from({ length: 1 + random(8) }, () => [random(9), random(5), random(5), random(100)] as const)
    const edit: Edit = (draft) => {
      for (const [kind, one, two, value] of steps) {
        const keys = Object.keys(draft.days)
        // With no days left the remainder is taken by 1 instead of 0, the key is undefined and the
        // step is skipped.
        const day = draft.days[keys[one % Math.max(1, keys.length)]!]
        const other = draft.days[keys[two % Math.max(1, keys.length)]!]
        if (!day || !other) continue
        if (kind === 0) day.tasks.push({ id: `n${value}`, text: '' })
        if (kind === 1) other.tasks.push(...day.tasks.splice(two, 1))
        if (kind === 2 && day.tasks[two]) day.tasks[two].text = `t${value}`
        if (kind === 3) day.tasks.unshift({ id: `u${value}`, text: 'x', row: value })
        if (kind === 4) day.tasks.reverse()
        // The new day holds the same task object as the old one, so a later change of its text has
        // to show in both.
        if (kind === 5) draft.days[`2026-04-0${1 + one}`] = { tasks: day.tasks.slice(0, 1), slots: [value] }
        // `one` may lie past the last key; then nothing is deleted.
        if (kind === 6) delete draft.days[keys[one]!]
        if (kind === 7) day.tasks = day.tasks.filter((task) => task.id !== 'a')
        if (kind === 8) day.slots[two] = value
      }
    }
    const before = planner()
    const kept = structuredClone(before)
    const copy = structuredClone(before)
    edit(copy)
    expect(produce(before, edit), `seed ${seed}, round ${round}`).toEqual(copy)
    expect(before, `seed ${seed}, round ${round}`).toEqual(kept)
  }
})

// Each edit starts from the record the previous one produced, so a mistake in an early step would
// carry on into the later comparisons.
test('a record of many members keeps those that came and loses those that went, through all later edits', () => {
  type Counts = Record<string, number>
  const edits: ((counts: Counts) => unknown)[] = [
    (counts) => (counts.k1 = -1),
    (counts) => (counts.added = 1),
    (counts) => (counts.k2 = -2),
    (counts) => delete counts.k3,
    (counts) => [(counts.k4 = -4), settled(counts), (counts.late = 1), settled(counts), (counts.k5 = -5)],
  ]
  const plain: Counts = Object.fromEntries(Array.from({ length: 1500 }, (_, at) => [`k${at}`, at]))
  // A copy of its own, since the edits also write straight into `plain`.
  let record = { ...plain }
  for (const edit of edits) {
    edit(plain)
    record = produce(record, edit)
    // Comparing entries checks the order of the members as well: "added" has to come after
    // "k1499", and "late" after "added".
    expect(Object.entries(record)).toEqual(Object.entries(plain))
  }
})
