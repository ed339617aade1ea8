import { expect, test } from 'vitest'
import { extEntries, extNames } from '../records/ext-bag.ts'
import { perNamespace } from '../records/per-namespace.ts'
import { produce, settled } from './produce.ts'
import { editedKeys } from './tables.ts'

type Bag = Record<string, Record<string, { n: number }>>

const differing = (one: Bag, other: Bag) =>
  [...new Set([...Object.keys(one), ...Object.keys(other)])].filter((key) => one[key] !== other[key]).sort()

// Below, between and above the sizes at which a table gets a history and a kept list of keys.
test.each([20, 100, 1005])('what follows the edits of %i namespaces finds what reading them all finds', (size) => {
  let seed = size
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
    // Now and then an earlier state is edited, as after an undo, or a copy that no edit made, as after a sync.
    const from = pick(8) ? states.at(-1)! : states[pick(states.length)]!
    const plain = { ...from }
    const ext = produce(pick(20) ? from : { ...from }, (draft) => {
      for (let write = pick(4); write >= 0; write--) {
        const ns = nameOf(pick(24) + (pick(2) ? 0 : size - 12))
        const way = pick(8)
        if (way === 0) for (const bag of [draft, plain]) delete bag[ns]
        else if (way === 1 || !draft[ns]) for (const bag of [draft, plain]) bag[ns] = { b: { n: step } }
        else if (way === 2) states.push(settled(draft))
        else {
          draft[ns].a = { n: step }
          plain[ns] = { ...plain[ns], a: { n: step } }
        }
        if (!pick(6)) expect(followed({ ext: draft })).toEqual(read(plain))
      }
    })
    expect(JSON.stringify(ext)).toBe(JSON.stringify(plain))
    for (const other of [from, states[pick(states.length)]!])
      expect(editedKeys(other, ext).sort()).toEqual(differing(other, ext))
    if (pick(3)) expect(followed({ ext })).toEqual(read(plain))
    expect(extNames({ ext }, MINE)).toHaveLength(read(plain).length)
    states.push(ext)
  }
})

test('a member called "__proto__" survives the copy of a large table', () => {
  const members = Array.from({ length: 1200 }, (_, at) => `"${at}x":0`)
  const table = JSON.parse(`{"__proto__":{"n":1},${members.join()}}`) as Record<string, unknown>
  const edited = produce(table, (draft) => void (draft['5x'] = 1))
  expect(Object.getPrototypeOf(edited)).toBe(Object.prototype)
  expect(JSON.stringify(edited)).toBe(JSON.stringify(table).replace('"5x":0', '"5x":1'))
})
