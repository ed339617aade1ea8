/*
 * Plays several devices against each other in memory, each with its own state and clock, to check
 * that ledger rows written apart end up as one row each with their own amount. An edit is diffed
 * against what its writer last saw, gets the names of its lines, and is then merged into that
 * writer's state. Hearing another writer merges a copy of that one's state, and the screen may lag
 * behind it. One test does this at random over many rounds; the others replay a fixed order of
 * writing and hearing, where that order decides the outcome.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '../base/random.ts'
import type { PlainRecord } from '../base/json.ts'
import { Hlc, makeStamp } from './clock.ts'
import { liftDelta } from './deltas.ts'
import { diffFlat } from './diff.ts'
import { mergeJoining, shareEdit } from './joint-fields.ts'
import { linesShown, shareRows, type ShownLines } from './joint-rows.ts'
import { parseKey } from './keys.ts'
import type { FlatValue } from './schema.ts'
import { emptyState, mergeInto, validateState } from './state.ts'

/**
 * Has to parse to a key of the kind 'ext': for others shareRows names no lines and linesShown
 * finds none.
 */
const SHEETS = parseKey(`e/0B0E7C1A-0000-4000-8000-00000000A11C/ins-2026-03`)!
const PAGE = 'A'
const ROWS = Array.from({ length: 12 }, (_, row) => row)
const sheetOf = (f: PlainRecord): FlatValue => ({ s: {}, c: { i: [{ id: PAGE, f }] } })

/** Somebody who writes in a ledger's sheet, and hears of the others now and then. */
class Writer {
  readonly state = emptyState()
  readonly #clock: Hlc
  readonly #name: string
  /** Has a version of the program that knows only the places. */
  readonly isEarlier: boolean
  /**
   * What this person sees, which may be older than the state. Edits are measured against it, never
   * against the state.
   */
  #shown: FlatValue = { s: {}, c: {} }
  /**
   * Which named lines the seen rows stand for; unset until somebody has been heard.
   */
  #lines?: ShownLines

  constructor(name: string, now: () => number, isEarlier = false) {
    // Names are single letters: a node fills the 16 characters that follow the first 16 of a
    // stamp, and the name of a run is 8 long.
    this.#clock = new Hlc(name.repeat(16), null, now)
    this.#name = name.repeat(8)
    this.isEarlier = isEarlier
  }

  get sheet(): PlainRecord {
    const fields = Object.entries(this.state.c.i?.[PAGE]?.f ?? {})
    return Object.fromEntries(fields.flatMap(([name, [value]]) => (value === null ? [] : [[name, value]])))
  }
  /**
   * In order of place, without rows that have no item: li0 'rice' with la0 '12' reads 'rice 12'.
   */
  get rows(): string[] {
    return ROWS.flatMap((row) =>
      this.sheet[`li${row}`] ? [`${this.sheet[`li${row}`]} ${this.sheet[`la${row}`]}`] : [],
    )
  }

  write(patch: PlainRecord): void {
    const { state } = this
    const next = sheetOf({ ...this.#shown.c.i?.[0]!.f, ...patch })
    const delta = diffFlat('ext', this.#shown, next, this.#clock, { state })
    liftDelta(delta, state, this.#clock.node)
    if (!this.isEarlier) {
      // Before the merge below, since it compares the edit with the lines as they stood without
      // it, and adds their names to the same delta.
      shareRows(SHEETS, state, delta, {
        base: this.#shown,
        known: this.#lines,
        run: this.#name,
        node: this.#clock.node,
      })
      shareEdit(SHEETS, state, delta, { base: this.#shown, known: [], run: this.#name })
    }
    mergeInto(state, delta)
    this.#shown = sheetOf(this.sheet)
  }

  /** What has come may take a moment to show. */
  hear({ state }: Writer, isShown = true): void {
    // Through JSON, so that two writers never hold the same objects and a later change in one
    // cannot show up in the other.
    const incoming = validateState(JSON.parse(JSON.stringify(state)))
    // Has to come before the merge: afterwards a line may have other words or another place, and
    // the seen text would no longer lead to it.
    this.#lines = linesShown(SHEETS, this.state, incoming, { flat: this.#shown, known: this.#lines })
    if (this.isEarlier) mergeInto(this.state, incoming)
    else mergeJoining(SHEETS, this.state, incoming)
    if (isShown) this.#shown = sheetOf(this.sheet)
  }
}

for (const withEarlier of [false, true])
  test(`rows that several write apart in a ledger stand there once, with their own amounts${withEarlier ? ', also in turns with an earlier version of the program' : ''}`, () => {
    // Differs from run to run. The generator runs on through the rounds, so repeating a failure
    // takes the seed told and the rounds before it.
    const seed = Date.now() % 1e9
    const random = mulberry32(seed)
    const below = (count: number) => Math.floor(random() * count)
    for (let round = 0; round < 60; round++) {
      // One counter for all clocks: each reading is later than the one before, whoever asks.
      let time = 1e12
      const people = ['a', 'b', 'c'].map((name) => new Writer(name, () => ++time, withEarlier && name === 'c'))
      const amounts = new Map<string, Set<number>>()
      const gone = new Set<string>()
      const meet = () => {
        // More than one pass, because settling rows after a merge can write fields of its own,
        // which the others have to hear as well.
        for (let times = 0; times < 3; times++)
          for (const one of people) for (const other of people) if (one !== other) one.hear(other)
      }
      people[0]!.write({ k: 'ledger' })
      meet()
      for (let turn = 0; turn < 12; turn++) {
        const person = people[below(3)]!
        // Without names a line is known by its place alone, so this writer has to see all before
        // writing and be heard by all after it.
        if (person.isEarlier) meet()
        const { sheet } = person
        const written = ROWS.filter((row) => sheet[`li${row}`])
        // Half of the draws fall past the end and begin the first free row: with 3 rows written, 0
        // to 2 pick one and 3 to 5 a new one. A turn begins one line at most, so 12 turns find a
        // free row among the 12.
        const row = written[below(written.length * 2)] ?? ROWS.find((each) => !written.includes(each))!
        const item = `${sheet[`li${row}`] ?? `item${turn}`}`
        if (written.includes(row) && below(3) === 0) {
          gone.add(item)
          person.write({ [`li${row}`]: null, [`la${row}`]: null })
        } else {
          amounts.set(item, (amounts.get(item) ?? new Set()).add(turn))
          person.write({ [`li${row}`]: item, [`la${row}`]: `${turn}` })
        }
        if (person.isEarlier) meet()
        else if (below(2)) people[below(3)]!.hear(person)
      }
      meet()
      const told = `seed ${seed}, round ${round}`
      const [{ rows }] = people as [Writer]
      for (const person of people) expect(person.rows, told).toEqual(rows)
      const items = rows.map((row) => row.split(' '))
      // Somebody may have gone on in a row that was taken out elsewhere.
      expect([...new Set([...items.map(([item]) => item!), ...gone])].toSorted(), told).toEqual(
        [...amounts.keys()].toSorted(),
      )
      expect(new Set(items.map(([item]) => item)).size, told).toBe(items.length)
      // An amount must be one that was written for that very item; a sum of two, as rows sharing a
      // place would show, fails here.
      for (const [item, amount] of items) expect([...amounts.get(item!)!], `${told}, ${item}`).toContain(Number(amount))
    }
  })

test('the first entry of a sheet stands there once, though another device has just made the same sheet', () => {
  let time = 1e12
  const [one, other] = ['a', 'b'].map((name) => new Writer(name, () => ++time)) as [Writer, Writer]
  other.write({ k: 'ledger', li0: 'rice', la0: '12' })
  // Heard but not seen: the sheet still looks empty, so 'miso' is written into the row that 'rice'
  // has. The earlier stamp keeps the place and 'miso' moves to the next.
  one.hear(other, false)
  one.write({ k: 'ledger', li0: 'miso', la0: '5' })
  expect(one.rows).toEqual(['rice 12', 'miso 5'])
})

test('a sheet that was deleted and came back does not come into a planner that was deleted since', () => {
  let time = 1e12
  const writer = new Writer('a', () => ++time)
  writer.write({ k: 'ledger', li0: 'tea', la0: '1' })
  const { state } = writer
  const page = state.c.i![PAGE]!
  page.d = makeStamp(1, 0, 'a'.repeat(16))
  // Later than what the writer wrote, so neither the page nor the names of its lines may get in.
  const deleted = { ...emptyState(), x: makeStamp(++time, 0, 'b'.repeat(16)) }
  expect(mergeJoining(SHEETS, deleted, state)).toBe(false)
  expect(deleted).toEqual({ ...emptyState(), x: deleted.x })
})

test('an amount that is corrected in a row in which three write at once counts once', () => {
  let time = 1e12
  const people = ['a', 'b', 'c'].map((name) => new Writer(name, () => ++time))
  const [one, other, third] = people as [Writer, Writer, Writer]
  one.write({ k: 'ledger', li0: 'bus', la0: '5' })
  for (const writer of [other, third]) writer.hear(one)
  third.write({ li0: 'old bus' })
  one.write({ li0: 'bus home' })
  other.write({ li0: 'red bus' })
  other.hear(one)
  // The screen now lacks 'old', so its words differ from those of the line. The ids noted while
  // hearing still lead the amount to it; as a second line, its 7 would be added to the 5.
  other.hear(third, false)
  other.write({ la0: '7' })
  for (let times = 0; times < 2; times++)
    for (const writer of people) for (const each of people) if (each !== writer) writer.hear(each)
  expect(people.map(({ rows }) => rows)).toEqual(people.map(() => ['old red bus home 7']))
})

test('a row that was cleared comes back once when it is undone while somebody else corrects its amount', () => {
  let time = 1e12
  const [one, other] = [new Writer('a', () => ++time), new Writer('b', () => ++time)]
  one.write({ k: 'ledger', li0: 'bus', la0: '5' })
  other.hear(one)
  other.write({ la0: '7' })
  // The removal notes what was known of the row and how it read, 'bus' with 5. The 7 is not among
  // that, so the row stays once both are merged.
  one.write({ li0: null, la0: null })
  expect(one.rows).toEqual([])
  one.hear(other, false)
  // Reads just as the removal noted it, and the row is there already, so nothing new is written
  // and the 7 stands.
  one.write({ li0: 'bus', la0: '5' })
  other.hear(one)
  expect([one.rows, other.rows]).toEqual([['bus 7'], ['bus 7']])
})

test('a row stays one while somebody writes inside its item and another its category, also when letters come before they show', () => {
  let time = 1e12
  const [one, other] = [new Writer('a', () => ++time), new Writer('b', () => ++time)]
  one.write({ k: 'ledger', li0: 'coffee', la0: '5' })
  other.hear(one)
  for (const [at, category] of ['F', 'Fo', 'Foo', 'Food'].entries()) {
    one.write({ li0: `co${'with'.slice(0, at + 1)}ffee` })
    // The other one's screen stays a step behind: it shows 'coffee' while the state has 'cowffee',
    // and the category must still go to that same row.
    other.hear(one, false)
    other.write({ lc0: category })
    one.hear(other)
  }
  expect([one.rows, other.rows]).toEqual([['cowithffee 5'], ['cowithffee 5']])
  expect([one.sheet.lc0, other.sheet.lc0]).toEqual(['Food', 'Food'])
})
