/*
 * Checks the shortcuts for large tables against plain ways of reaching the same result. The first
 * test takes each size through 300 random steps, makes the same writes on a working copy and on an
 * ordinary object, and compares the two, along with the keys that differ and the answers per
 * namespace. Finished states go into a list that later steps start from, so histories branch. The
 * other tests cover days grouped by month and a member with a special name.
 */
import { expect, test } from 'vitest'
import { extEntries, extNames } from '../records/ext-bag.ts'
import { perNamespace } from '../records/per-namespace.ts'
import { forEachMonth, forEditedMonths } from './months.ts'
import { produce, settled } from './produce.ts'
import { editedKeys, withMembers } from './tables.ts'

type Bag = Record<string, Record<string, { n: number }>>

const differing = (one: Bag, other: Bag) =>
  [...new Set([...Object.keys(one), ...Object.keys(other)])].filter((key) => one[key] !== other[key]).sort()

// Below, between and above the sizes at which a table gets a history and a kept list of keys.
test.each([20, 100, 1005])('what follows the edits of %i namespaces finds what reading them all finds', (size) => {
  let seed = size
  // The size is the seed, so a failing run can be repeated. The quotient stays below 1, so the
  // answer is from 0 to `limit - 1`.
  const pick = (limit: number) => Math.floor(((seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647) * limit)
  const nameOf = (at: number) => `${at % 4 ? 'other' : 'mine'}-${at}`
  const MINE = /^mine-/
  const followed = perNamespace(MINE, (entries, ns) => `${ns} ${entries.map(({ item }) => item.n).join()}`)
  const read = (ext: Bag) =>
    Object.keys(ext)
      .filter((ns) => MINE.test(ns))
      .sort()
      .map(
        (ns) =>
          `${ns} ${extEntries({ ext }, ns)
            .map(([, { n }]) => n)
            .join()}`,
      )
  const states: Bag[] = [Object.fromEntries(Array.from({ length: size }, (_, at) => [nameOf(at), { a: { n: 0 } }]))]

  for (let step = 1; step <= 300; step++) {
    // Now and then an earlier state is edited, as after an undo, or a copy that no edit made.
    const from = pick(8) ? states.at(-1)! : states[pick(states.length)]!
    const plain = { ...from }
    const ext = produce(pick(20) ? from : { ...from }, (draft) => {
      for (let write = pick(4); write >= 0; write--) {
        // With 100 namespaces the second range is 88 to 111, so half of its names are not in the
        // first table.
        const ns = nameOf(pick(24) + (pick(2) ? 0 : size - 12))
        const way = pick(8)
        if (way === 0) for (const bag of [draft, plain]) delete bag[ns]
        else if (way === 1 || !draft[ns]) for (const bag of [draft, plain]) bag[ns] = { b: { n: step } }
        else if (way === 2) states.push(settled(draft))
        else {
          draft[ns].a = { n: step }
          // `plain` is a shallow copy: changing the namespace in place would change `from` as
          // well.
          plain[ns] = { ...plain[ns], a: { n: step } }
        }
        if (!pick(6)) expect(followed({ ext: draft })).toEqual(read(plain))
      }
    })
    // The text also shows the order of members, so a name deleted and added again must stand last
    // in both.
    expect(JSON.stringify(ext)).toBe(JSON.stringify(plain))
    for (const other of [from, states[pick(states.length)]!])
      expect(editedKeys(other, ext).sort()).toEqual(differing(other, ext))
    // About one step in three goes unasked here, so a later answer may have to span several edits.
    if (pick(3)) expect(followed({ ext })).toEqual(read(plain))
    expect(extNames({ ext }, MINE)).toHaveLength(read(plain).length)
    states.push(ext)
    if (pick(4)) continue
    const name = nameOf(pick(24))
    const given: Bag[string] | undefined = pick(3) ? { a: { n: -step } } : undefined
    const synced: Bag = withMembers(ext, new Map([[name, given]]))
    expect(editedKeys(ext, synced)).toEqual(differing(ext, synced))
    expect(extNames({ ext: synced }, MINE).toSorted()).toEqual(
      Object.keys(synced)
        .filter((ns) => MINE.test(ns))
        .sort(),
    )
    states.push(synced)
  }
})

test('the months of a table follow days that change, come and go', () => {
  const text = ({ keys, days }: { keys: readonly string[]; days: readonly number[] }) => `${keys.join()} ${days.join()}`
  const [followed, read] = [forEditedMonths(text), forEachMonth(text)]
  const dayOf = (at: number) => new Date(Date.UTC(2026, 0, 1 + at)).toISOString().slice(0, 10)
  // These days end on 21 March. Day 200 is 20 July, so the edits below open a new month and later
  // empty it again.
  const first: Record<string, number> = Object.fromEntries(Array.from({ length: 80 }, (_, at) => [dayOf(at), 0]))
  const edits: ((days: Record<string, number>) => unknown)[] = [
    (days) => (days[dayOf(3)] = 1),
    (days) => (days[dayOf(4)] = days[dayOf(70)] = 2),
    (days) => (days[dayOf(81)] = 3),
    (days) => (days[dayOf(200)] = 4),
    (days) => delete days[dayOf(40)],
    (days) => (days[dayOf(200)] = 5),
    (days) => delete days[dayOf(200)],
  ]
  const states = [first]
  for (const edit of edits) states.push(produce(states.at(-1)!, edit))
  // The way back asks for states that were already answered, from later to earlier.
  for (const days of [...states, ...states.toReversed()]) expect(followed(days)).toEqual(read(days))
})

test('a member called "__proto__" survives the copy of a large table', () => {
  const members = Array.from({ length: 1200 }, (_, at) => `"${at}x":0`)
  // `JSON.parse` makes "__proto__" an own member, where an assignment would set the prototype. The
  // "x" keeps the other names from being array indexes, which would be listed first.
  const table = JSON.parse(`{"__proto__":{"n":1},${members.join()}}`) as Record<string, unknown>
  const edited = produce(table, (draft) => void (draft['5x'] = 1))
  expect(Object.getPrototypeOf(edited)).toBe(Object.prototype)
  expect(JSON.stringify(edited)).toBe(JSON.stringify(table).replace('"5x":0', '"5x":1'))
})
