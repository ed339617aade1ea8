/*
 * Simulates several devices that edit one ledger at the same time and checks that their lists come
 * out equal. Each person is a record state with a clock of its own. An edit becomes a delta
 * against what was shown, `shareEdit` adds to it what happened to the single entries, and
 * `mergeInto` puts it into the writer's state. States then reach the others through
 * `mergeJoining`, in random or enumerated order. The clocks run on made-up times, so the tests
 * decide which change is the later one.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '../base/random.ts'
import { settingsOfFirstAmount } from '../ledger/own-language.ts'
import { DEFAULT_LEDGER_CATEGORIES } from '../ledger/words.ts'
import { Hlc } from './clock.ts'
import { liftDelta } from './deltas.ts'
import { diffFlat } from './diff.ts'
import { mergeJoining, shareEdit } from './joint-fields.ts'
import { parseKey } from './keys.ts'
import type { FlatValue } from './schema.ts'
import { firstCurrency } from './self-written.ts'
import { emptyState, mergeInto, validateState } from './state.ts'

const LEDGER = parseKey(`e/0B0E7C1A-0000-4000-8000-00000000A11C/lgr`)!
/** Its record goes with the last entry. */
const flatOf = (paid: readonly string[]): FlatValue => ({
  s: {},
  c: { i: paid.length ? [{ id: 'm-2026-03', f: { paid } }] : [] },
})

test('several who add to one list and take out of it end with the same, and only what somebody took out is gone', () => {
  // The seed differs from run to run and stands in the message of the first expectation below, so
  // a failing run can be repeated with it.
  const seed = Date.now() % 1e9
  const random = mulberry32(seed)
  const below = (count: number) => Math.floor(random() * count)
  for (let round = 0; round < 100; round++) {
    // All three clocks count up this one variable, so each reading is later than those before it,
    // whoever takes it.
    let time = 1e12
    const people = ['a', 'b', 'c'].map((name) => {
      const [state, clock] = [emptyState(), new Hlc(name.repeat(16), null, () => ++time)]
      let shown = flatOf([])
      const list = () => (state.c.i?.['m-2026-03']?.f.paid?.[0] ?? []) as readonly string[]
      // One of them has a version of the program that writes the whole list.
      const isEarlier = name === 'c' && round % 2 === 1
      return {
        state,
        list,
        write(paid: readonly string[]) {
          const delta = diffFlat('ext', shown, flatOf(paid), clock, { state })
          liftDelta(delta, state, clock.node)
          if (!isEarlier) shareEdit(LEDGER, state, delta, { base: shown, known: [], run: name })
          mergeInto(state, delta)
          shown = flatOf(list())
        },
        get(theirs: object) {
          // The round trip through JSON gives the receiver a copy, so no two people share objects.
          const incoming = validateState(JSON.parse(JSON.stringify(theirs)))
          if (isEarlier) mergeInto(state, incoming)
          else mergeJoining(LEDGER, state, incoming)
          shown = flatOf(list())
        },
        isEarlier,
      }
    })
    const [there, gone] = [new Set<string>(), new Set<string>()]
    // The second pass lets everyone hear the lists that the others put together during the first.
    const meet = () => {
      for (let times = 0; times < 2; times++)
        for (const one of people) for (const other of people) if (one !== other) one.get(other.state)
    }
    for (let turn = 0; turn < 15; turn++) {
      const person = people[below(3)]!
      // A list written whole counts as taking out whatever it lacks, so its writer has to know
      // every entry beforehand.
      if (person.isEarlier) meet()
      const [list, entry] = [person.list(), `payment ${turn}`]
      // With 4 entries the index runs from 0 to 11 and only 0 to 3 hit one, so about a third of
      // the turns remove something. An empty list gives index 0, thus undefined, and the turn
      // adds.
      const out = list[below(list.length * 3)]
      if (out) gone.add(out)
      else there.add(entry)
      person.write(out ? list.filter((each) => each !== out) : [...list, entry])
      if (person.isEarlier) meet()
      else if (below(2)) people[below(3)]!.get(person.state)
    }
    meet()
    for (const { list } of people) {
      expect(list(), `seed ${seed}, round ${round}`).toEqual(people[0]!.list())
      // Each entry is named after its turn and never added again, so one removal is final. Order
      // was compared above and is left out here.
      expect(list().toSorted()).toEqual([...there].filter((entry) => !gone.has(entry)).toSorted())
    }
  }
})

test('what was taken out last and comes back is there again', () => {
  let time = 1e12
  const [state, clock] = [emptyState(), new Hlc('a'.repeat(16), null, () => ++time)]
  // The empty list in the middle has no record at all, so that step removes the record and not
  // just its entry.
  const texts = [['rent'], [], ['rent']].map(flatOf)
  for (const [at, text] of texts.entries()) {
    const base = texts[at - 1] ?? flatOf([])
    const delta = diffFlat('ext', base, text, clock, { state })
    shareEdit(LEDGER, state, delta, { base, known: [], run: 'a' })
    mergeInto(state, delta)
  }
  expect(state.c.i!['m-2026-03']!.f.paid![0]).toEqual(['rent'])
})

test('three who begin a ledger at once in two languages keep its usual categories once, whomever each hears first', () => {
  for (let order = 0; order < 8; order++) {
    const states = (['ko', 'en', 'en'] as const).map((language, at) => {
      // The Korean list is stamped between the two English ones, so neither language is simply the
      // earlier.
      const [state, clock] = [emptyState(), new Hlc('abc'[at]!.repeat(16), null, () => 1e12 + [2, 3, 1][at]!)]
      const flat: FlatValue = { s: {}, c: { i: [{ id: 'cfg', f: settingsOfFirstAmount({ ext: {} }, language)! }] } }
      const origin = (_: string, item: FlatValue['c'][string][number]) => ({ f: firstCurrency(item, clock.last)! })
      const delta = diffFlat('ext', flatOf([]), flat, clock, { state, origin })
      shareEdit(LEDGER, state, delta, { base: flatOf([]), known: [], run: 'a' })
      mergeInto(state, delta)
      return state
    })
    // Kept from before any merge, so that what each hears first is one person's list and not a
    // joint one.
    const first = structuredClone(states)
    const get = (to: number, from: number, known = states) =>
      mergeJoining(LEDGER, states[to]!, validateState(structuredClone(known[from]!)))
    // Each bit of `order` picks one person's first source, one or two places on. Order 5 is binary
    // 101: 0 hears 2, 1 hears 2, and 2 hears 1.
    for (const to of [0, 1, 2]) get(to, (to + 1 + ((order >> to) & 1)) % 3, first)
    for (let times = 0; times < 3; times++) for (const to of [0, 1, 2]) for (const from of [0, 1, 2]) get(to, from)
    const lists = states.map((state) => (state.c.i!.cfg!.f.cl![0] as { n: string }[]).map(({ n }) => n))
    expect(lists).toEqual(lists.map(() => lists[0]))
    // Either language may stay, but a mixture, a double or another sequence fails.
    expect([DEFAULT_LEDGER_CATEGORIES.ko, DEFAULT_LEDGER_CATEGORIES.en]).toContainEqual(lists[0])
  }
})
