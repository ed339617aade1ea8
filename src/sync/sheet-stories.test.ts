// Several people write in the rows of one ledger's sheet, letter by letter: in the same ones, in those beside them and in free ones.
// SYNC_SEEDS=500 tells that many of these stories, and SYNC_SEED=17 one again.
import { expect, test } from 'vitest'
import { extPatch, extRecord, extSet } from '../core/records/ext-bag.ts'
import { type LedgerKind, moveRowPatch } from '../core/ledger/rows.ts'
import { prepareRandomRuns, type Random, randomOf, repeatably, seeds } from './random-runs.ts'
import { COLUMNS, MS_PER_TURN, NS, Person, ROWS, SHEET, textAt, wait } from './sheet-person.ts'
import { groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

/** Of what each of them writes. */
const SIGNS: readonly LedgerKind[] = ['e', 'i', 'e']
/**
 * The index is the row each item starts in, so FIRST[row] later tells whether a row still holds
 * its first text.
 */
const FIRST = ['coffee', 'bread', 'stamps']
/**
 * A Hangul syllable takes several keys: 눈 is written as its first consonant, then 누, then 눈, each
 * form replacing the one before.
 */
const WORDS = ['sun', 'gel', '눈', '감', '달콤', 'winter', '꽃값', 'rose']

prepareRandomRuns()

/**
 * Gives item, category, amount and sign of each row that holds any of them. Empty rows drop out,
 * so an index in the result is not a row number.
 */
const rowsOf = (device: TestDevice) =>
  ROWS.map((row) => [...COLUMNS, 'lk'].map((column) => textAt(device, column + row))).filter((row) => row.some(Boolean))

type Place = 'free' | 'end' | 'inside' | 'over'

/**
 * The row is the one drawn at the start. An entry with place 'free' ignores it and takes what
 * pressFree finds.
 */
interface Entry {
  readonly who: number
  readonly place: Place
  readonly row: number
  readonly words: readonly [item: string, category: string, amount: string]
}

async function tell(random: Random, people: number) {
  const { below, pick, chance, next } = random
  const { devices } = await groupOf(people, undefined, (device) => (device.options = { auto: true, socket: true }))
  const delayMs = pick([20, 60, 150, 400])!
  for (const device of devices) {
    // With next() between 0 and 1 this waits a quarter to three quarters of delayMs: 100 to 300 ms
    // for 400.
    device.line.delay = () => wait((delayMs * (0.5 + next())) / 2)
    device.delay = () => settleLines(1)
  }
  const first = Object.fromEntries(FIRST.map((item, row) => [`li${row}`, item]))
  devices[0].edit((data) => extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after', ...first }))
  // The sheet has to be on each device before anyone types, as Person.type counts on its record
  // being there.
  await wait(3000)
  const entries: Entry[] = []
  let count = 0
  // Four entries in five go to this one row, so that people really meet in it.
  const shared = below(FIRST.length)
  const places = pick<readonly Place[]>([['free'], ['inside'], ['inside', 'over'], ['free', 'end', 'inside', 'over']])!
  async function live(device: TestDevice, who: number): Promise<void> {
    const person = new Person(device, SIGNS[who])
    await wait(below(2) * below(400))
    for (let entry = 0; entry < 1 + below(2); entry++) {
      let place = pick(places)!
      const row = chance(0.8) ? shared : below(FIRST.length)
      // Nobody writes over what others have just written.
      const there = textAt(device, `li${row}`)
      // Inside means two letters into the first item, as in co|ffee. Once Aasungel stands there,
      // the text is coAasungelffee, coffee is no longer found, and the next entry goes to the end
      // instead.
      const first = there.indexOf(FIRST[row]!)
      if ((place === 'over' && there !== FIRST[row]) || (place === 'inside' && first < 0)) place = 'end'
      // The count is shared by all and raised with no await in between, so no two entries get the
      // same mark. Three people with at most two entries each need six of the eight letters.
      const mark = `${'ABC'[who]}${'abcdefgh'[count++]}`
      const words = [mark + pick(WORDS) + pick(WORDS), mark + pick(WORDS), `${1 + who}${100 + count}`] as const
      entries.push({ who, place, row, words })
      const keyMs = 30 + below(150)
      if (place === 'free') person.pressFree()
      else person.press(`li${row}`, (text) => (place === 'inside' ? first + 2 : text.length))
      // In this pause somebody else can take the free row just pressed; type then moves on to
      // another because of begins.
      await wait(keyMs)
      const typed = place === 'end' ? ` ${words[0]}` : words[0]
      await person.type(typed, { over: place === 'over', begins: place === 'free', ends: place === 'end' }, keyMs)
      for (const column of [1, 2] as const) {
        if (chance(0.2)) continue
        // The row is asked of the person, since a free entry has its own and the field may have
        // changed while the item was typed.
        person.press(COLUMNS[column] + person.row, (text) => text.length)
        await wait(keyMs)
        await person.type(words[column], { over: true }, keyMs)
      }
      if (chance(0.5)) person.leave()
      await wait(below(2) * below(3000))
    }
    person.leave()
  }
  await Promise.all(devices.slice(0, people).map(live))
  await wait(8000)
  await syncAll(devices, 3)
  const sheets = devices.map(rowsOf)
  return { sheets, entries }
}

/**
 * The later checks read the first sheet alone, so they mean something only once all sheets are
 * equal.
 */
function faultsIn(sheets: readonly (readonly (readonly string[])[])[], entries: readonly Entry[]): string[] {
  const rows = sheets[0]!
  if (sheets.some((each) => JSON.stringify(each) !== JSON.stringify(rows))) return ['the sheets differ']
  const faults: string[] = []
  const begun = entries.filter(({ place }) => place === 'free').length
  // Each free entry must end in a row of its own: two of them make five rows with the three first
  // ones.
  if (rows.length !== FIRST.length + begun) faults.push(`${rows.length} rows instead of ${FIRST.length + begun}`)
  if (rows.some(([item]) => !item)) faults.push('a row has no item')
  for (const { who, place, words } of entries) {
    const items = rows.filter(([item]) => item!.includes(words[0]))
    if (items.length > 1) faults.push(`${words[0]} is doubled`)
    // Words put inside or over an item may be broken up or replaced by others, so only those at
    // the end or in a free row must be found whole.
    if (!items.length && place !== 'inside' && place !== 'over') faults.push(`${words[0]} is missing`)
    if (place === 'free' && items[0] && items[0][0] !== words[0]) faults.push(`${words[0]} is not alone`)
    if (place === 'free' && items[0] && items[0][3] !== (SIGNS[who] === 'i' ? 'i' : ''))
      faults.push(`${words[0]} has the sign of another`)
    for (const column of [1, 2]) {
      const found = rows.filter((row) => row[column] === words[column])
      if (found.length > 1) faults.push(`${words[column]} is doubled`)
      // Both come from the same rows array, so comparing the references tells whether it is the
      // same row. A category or amount that is gone is no fault, as another may have written over
      // it.
      if (found[0] && items[0] && found[0] !== items[0]) faults.push(`${words[column]} stands in another row`)
    }
  }
  return faults
}

test.each(seeds)(
  'what several write at once in the rows of a ledger stands there whole and once (seed %i)',
  async (seed) => {
    await repeatably(seed, MS_PER_TURN, async () => {
      const { sheets, entries } = await tell(randomOf(seed), 2 + (seed % 2))
      const told = [...entries.map((entry) => JSON.stringify(entry)), ...sheets.map((rows) => JSON.stringify(rows))]
      expect(faultsIn(sheets, entries), told.join('\n')).toEqual([])
    })
  },
)

test('rows that somebody moves keep their words and amounts while another writes in one of them', async () => {
  await repeatably(3, MS_PER_TURN, async () => {
    const { devices } = await groupOf(2, undefined, (device) => (device.options = { auto: true, socket: true }))
    const [mover, writer] = devices
    const rows = { li0: 'milk', la0: '10', li1: 'tea', la1: '20', li2: 'gift', li3: 'bus', la3: '40' }
    writer.edit((data) => extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after', ...rows }))
    await wait(3000)
    const person = new Person(writer)
    person.press('li1', (text) => text.length)
    const typed = person.type(' and cake', {}, 70)
    // At 70 ms a key, about five of the nine letters stand there when the move comes; the rest
    // must follow tea from row 1 to row 0.
    await wait(300)
    mover.edit((data) => extPatch(data, NS, SHEET, moveRowPatch(extRecord(data, NS, SHEET)!, 0, 3)!))
    await typed
    person.leave()
    await wait(8000)
    await syncAll(devices, 3)
    const moved = [
      ['tea and cake', '', '20', ''],
      ['gift', '', '', ''],
      ['bus', '', '40', ''],
      ['milk', '', '10', ''],
    ]
    expect(devices.map(rowsOf)).toEqual([moved, moved])
  })
})

test('two who begin in the same free row and take it back again leave no sign there', async () => {
  await repeatably(3, MS_PER_TURN, async () => {
    const { devices } = await groupOf(2, undefined, (device) => (device.options = { auto: true, socket: true }))
    devices[0].edit((data) => extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after' }))
    await wait(3000)
    const people = devices.map((device, who) => new Person(device, SIGNS[who]))
    // Both press the same amount before either types, and type gets no begins, so Person does not
    // look for another free row itself.
    for (const person of people) person.press('la0', () => 0)
    await Promise.all(people.map((person, who) => person.type(`${who + 5}`, {}, 70)))
    await wait(8000)
    const written = [
      ['', '', '5', ''],
      ['', '', '6', 'i'],
    ]
    // Sorted, because either of the two may have kept the first row.
    expect(devices.map((device) => rowsOf(device).sort())).toEqual([written, written])
    for (const { device, leave } of people) {
      leave()
      device.store.undo()
      await wait(3000)
    }
    // rowsOf keeps a row that has nothing but a sign, so an 'i' left behind would show here.
    expect(devices.map(rowsOf)).toEqual([[], []])
  })
})
