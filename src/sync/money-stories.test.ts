// Two or three people keep one day's ledger, on the way and at home: they write entries, correct, move and delete them, on sheets that are nearly
// empty and on full ones. SYNC_SEEDS=500 tells that many of these stories, and SYNC_SEED=17 one again.
import { expect, test } from 'vitest'
import { clearInsertRow } from '../core/inserts/fields.ts'
import { LEDGER_ROWS } from '../core/inserts/kinds.ts'
import { parseAmount } from '../core/ledger/money.ts'
import { isRowWritten, moveRowPatch, overflowRowsPatch, rowsBelow, SHEET_ROWS, textOf } from '../core/ledger/rows.ts'
import { extPatch, extRecord, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord } from '../core/records/types.ts'
import { prepareRandomRuns, type Random, randomOf, repeatably, seeds } from './random-runs.ts'
import { MS_PER_TURN, NS, Person, SHEET, wait } from './sheet-person.ts'
import { groupOf, syncAll, type TestDevice } from './testing.ts'

/**
 * The order matters: the texts of an entry, `Entry.columns` and `rowsOf` use a column's place here
 * as their index. A field's name is the column and the row, such as `la3` for the amount in row 3.
 */
const COLUMNS = ['li', 'lc', 'la', 'lk', 'lp'] as const

prepareRandomRuns()

const sheetOf = ({ data }: TestDevice): ExtRecord => extRecord(data, NS, SHEET)!
const rowsOf = (device: TestDevice) => {
  const sheet = sheetOf(device)
  return rowsBelow(LEDGER_ROWS)
    .filter((row) => isRowWritten(sheet, row))
    .map((row) => COLUMNS.map((column) => textOf(sheet[column + row])))
}

/** All that somebody has written in each column, and who. */
interface Entry {
  /**
   * `correct` leaves the item alone, so a row can be matched to its entry wherever it has moved.
   */
  readonly item: string
  /**
   * One list for each of COLUMNS, from the first text to the latest correction.
   */
  readonly columns: readonly { readonly who: number; readonly text: string }[][]
  readonly gone: Set<number>
  /** Somebody has deleted it without having seen all of it, or has taken that back. */
  mayReturn?: boolean
}

/**
 * Lets everybody live at the same time, then syncs and returns what each device shows beside what
 * was written. `entries`, `whole` and `count` are shared by all people, so they cover deeds that a
 * device has not seen yet.
 */
async function tell(random: Random, people: number) {
  const { below, pick, chance } = random
  const { devices } = await groupOf(people, undefined, (device) => (device.options = { auto: true, socket: true }))
  const entries = new Map<string, Entry>()
  const told: string[] = []
  let count = 0
  // `count` only rises, which keeps the items unique. With `count` at 27, B gets the item 'Bb1'
  // and the amount '2800'.
  const newEntry = (who: number, isTyped = false): string[] => {
    const item = `${'ABC'[who]}${'abcdefghijklmnopqrstuvwxyz'[count % 26]}${Math.floor(count / 26) || ''}`
    count++
    const pen = isTyped ? '' : pick(['', '', 'red'])!
    const texts = [item, pick(['', 'Food', 'Fun'])!, `${count}00`, pick(['', 'i'])!, pen]
    entries.set(item, { item, columns: texts.map((text) => [{ who, text }]), gone: new Set() })
    return texts
  }
  const inRow = (row: number, texts: readonly string[]) =>
    Object.fromEntries(COLUMNS.map((column, at) => [column + row, texts[at] || undefined]))
  const first = Object.assign({}, ...rowsBelow(pick([0, 3, 9, 11, 12])!).map((row) => inRow(row, newEntry(0))))
  devices[0].edit((data) => extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after', ...first }))
  await wait(3000)
  // Nobody takes back the sheet itself.
  await devices[0].store.saveNow()
  await devices[0].start()
  // Entries whose columns have all been written. Only these are corrected, moved or deleted, so
  // nobody touches one that is still being typed.
  const whole = new Set(entries.keys())
  const alive = () => [...entries.values()].filter(({ gone, mayReturn }) => !gone.size || mayReturn).length

  async function live(device: TestDevice, who: number): Promise<void> {
    let person = new Person(device)
    const write = (patch: ExtRecord | null) => patch && device.edit((data) => extPatch(data, NS, SHEET, patch))
    const say = (what: string) => told.push(`${'ABC'[who]} ${what}`)
    const freeRow = () => rowsBelow(SHEET_ROWS).find((each) => !isRowWritten(sheetOf(device), each))
    // Counts the entries of everybody, also those not yet on this device, so that people who are
    // apart do not together begin more than LEDGER_ROWS allows.
    const isFull = () => alive() >= LEDGER_ROWS
    /** At once, as from a table or by Ctrl+Z. */
    const begin = (row = freeRow()) => {
      if (row === undefined || isFull()) return null
      const texts = newEntry(who)
      say(`writes ${texts} in ${row}`)
      write(inRow(row, texts))
      whole.add(texts[0]!)
      return texts[0]!
    }
    // The entry is registered before the first key, so its place counts as taken while it is
    // typed; if `person.type` finds no room for the item, it is struck off again.
    const type = async (row = freeRow()) => {
      if (row === undefined || isFull()) return
      const [item, category, amount, kind] = newEntry(who, true) as [string, string, string, string]
      const keyMs = 30 + below(150)
      person.press(`li${row}`, () => 0)
      await wait(below(2) * below(2000))
      say(`types ${[item, category, amount, kind]} in ${row}`)
      person.kind = kind ? 'i' : 'e'
      if (!(await person.type(item, { begins: true }, keyMs))) {
        say('finds no room')
        entries.delete(item)
        return
      }
      for (const [column, text] of [
        ['lc', category],
        ['la', amount],
      ] as const) {
        if (!text) continue
        person.press(column + person.row, () => 0)
        await wait(keyMs)
        await person.type(text, { over: true }, keyMs)
      }
      whole.add(item)
      if (chance(0.8)) person.leave()
    }
    // Deeds without parameters can be done on an empty sheet; the others need a row and its entry.
    // `live` tells them apart by their number of parameters, so adding one changes when a deed is
    // picked.
    const deeds = {
      async begin() {
        begin()
      },
      async type() {
        await type()
      },
      async regret() {
        const item = begin()
        await wait(below(2) * below(1000))
        if (!item) return
        say(`takes ${item} back`)
        entries.get(item)!.gone.add(who)
        device.store.undo()
      },
      async fold() {
        const patch = overflowRowsPatch(sheetOf(device))
        if (patch) say(`folds ${JSON.stringify(patch)}`)
        write(patch)
      },
      async offline() {
        say('is offline')
        device.line.setUp(false)
      },
      async online() {
        say('is online')
        device.line.setUp(true)
      },
      async restart() {
        say('restarts')
        person.leave()
        await device.store.saveNow()
        await device.start()
        person = new Person(device)
      },
      async correct(row: number, entry: Entry) {
        const column = 1 + below(4)
        const was = textOf(sheetOf(device)[`lk${row}`])
        // All five are worked out whichever is used, so `count` rises each time. With `count` at 7
        // the category is 'C7' and the amount '750', which no new entry has, since theirs end in
        // 00. The kind flips between '' and 'i'.
        const text = ['', `C${count}`, `${count++}50`, was ? '' : 'i', pick(['blue', 'red'])!][column]!
        say(`corrects ${entry.item} to ${text}`)
        entry.columns[column]!.push({ who, text })
        write({ [COLUMNS[column]! + row]: text || undefined })
      },
      async move(row: number) {
        const to = below(SHEET_ROWS)
        say(`moves ${row} to ${to}`)
        write(moveRowPatch(sheetOf(device), row, to))
      },
      async delete(row: number, entry: Entry) {
        say(`deletes ${entry.item} in ${row}`)
        entry.gone.add(who)
        const seen = sheetOf(device)
        // Compares the row as this device shows it with the latest text of anybody. If A has made
        // the amount '750' while B, offline, still sees '300', the entry may outlive B's delete.
        // This has to be worked out before the row is cleared.
        entry.mayReturn ||= entry.columns.some((texts, at) => textOf(seen[COLUMNS[at]! + row]) !== texts.at(-1)!.text)
        device.edit((data) => clearInsertRow(data, SHEET, row))
      },
      async restore(row: number, entry: Entry) {
        say(`deletes ${entry.item} in ${row} and takes that back`)
        // `gone` stays as it is: the undo has to bring the entry back, and `faultsIn` reports it
        // as missing if nobody else has deleted it.
        entry.mayReturn = true
        device.edit((data) => clearInsertRow(data, SHEET, row))
        await wait(below(2) * below(3000))
        device.store.undo()
      },
      async replace(row: number, entry: Entry) {
        await deeds.delete(row, entry)
        await wait(below(3) * 20)
        if (isRowWritten(sheetOf(device), row)) return
        if (below(2)) begin(row)
        else await type(row)
      },
    }
    // Added to the twelve deeds, these make `begin` and `type` three of the 17 choices each,
    // `replace` two and the others one.
    const often: readonly (keyof typeof deeds)[] = ['begin', 'type', 'begin', 'type', 'replace']
    if (below(2)) await deeds.offline()
    // The bound is drawn anew before each step, which gives three to ten steps.
    for (let step = 0; step < 3 + below(8); step++) {
      await wait(below(2) ? below(300) : below(8000))
      const sheet = sheetOf(device)
      // The text must be exactly one finished item, so a row that two entries share is passed
      // over.
      const row = pick(rowsBelow(SHEET_ROWS).filter((each) => whole.has(textOf(sheet[`li${each}`]))))
      const deed = pick([...often, ...(Object.keys(deeds) as (keyof typeof deeds)[])])!
      if (row !== undefined) await deeds[deed](row, entries.get(textOf(sheet[`li${row}`]))!)
      else if (deeds[deed].length === 0) await (deeds[deed] as () => Promise<void>)()
    }
    // Whoever ended offline would keep their changes to themselves, and the sheets would differ.
    person.leave()
    device.line.setUp(true)
  }
  await Promise.all(devices.slice(0, people).map(live))
  await wait(8000)
  await syncAll(devices, 3)
  return { sheets: devices.map(rowsOf), entries: [...entries.values()], told }
}

function faultsIn(sheets: readonly (readonly (readonly string[])[])[], entries: readonly Entry[]): string[] {
  const rows = sheets[0]!
  // The checks below read only the first sheet, so they speak for all devices only once the sheets
  // are alike.
  if (sheets.some((each) => JSON.stringify(each) !== JSON.stringify(rows))) return ['the sheets differ']
  const strange = rows.filter(([item]) => !entries.some((entry) => entry.item === item))
  return [
    ...strange.map((row) => `nobody has written ${row}`),
    ...entries.flatMap(({ item, columns, gone, mayReturn }) => {
      const found = rows.filter((row) => row[0] === item)
      if (found.length > 1) return [`${item} is doubled`]
      const isTouched = columns.some((texts) => texts.length > 1)
      // A deleted entry may be missing; it may be back only if somebody has corrected it or
      // `mayReturn` holds.
      if (gone.size) return found.length && !isTouched && !mayReturn ? [`${item} is back`] : []
      if (!found.length) return [`${item} is missing`]
      // Any text that somebody wrote in the column will do: an amount of '300' that was corrected
      // to '450' may end as either.
      return columns.flatMap((texts, at) =>
        texts.some(({ text }) => text === found[0]![at]) ? [] : [`${item} has ${found[0]![at]} in ${COLUMNS[at]}`],
      )
    }),
  ]
}

test.each(seeds)('each entry that several write in a day’s ledger counts once, as it was written (seed %i)', (seed) =>
  repeatably(seed, MS_PER_TURN, async () => {
    const { sheets, entries, told } = await tell(randomOf(seed), 2 + (seed % 2))
    expect(faultsIn(sheets, entries), [...told, ...sheets.map((rows) => JSON.stringify(rows))].join('\n')).toEqual([])
  }),
)

test('what two write in the last free row counts twice, and the row that one of them clears next stays free for what they write there', () =>
  repeatably(3, MS_PER_TURN, async () => {
    const { devices } = await groupOf(2, undefined, (device) => (device.options = { auto: true, socket: true }))
    const [one, other] = devices
    // Fills rows 0 to 10 and leaves only row 11, where both then write while apart. The earlier
    // entry is expected to stay there and the later one, 50 ms behind, to stand whole in row 12.
    const rows = Object.assign({}, ...rowsBelow(SHEET_ROWS - 1).map((row) => ({ [`li${row}`]: `${row}` })))
    one.edit((data) => extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after', ...rows }))
    await wait(3000)
    for (const { line } of devices) line.setUp(false)
    one.edit((data) => extPatch(data, NS, SHEET, { li11: 'taxi', la11: '20' }))
    await wait(50)
    other.edit((data) => extPatch(data, NS, SHEET, { li11: 'wage', la11: '100', lk11: 'i' }))
    for (const { line } of devices) line.setUp(true)
    await wait(8000)
    one.edit((data) => clearInsertRow(data, SHEET, 2))
    await wait(3000)
    const { li2, ...written } = sheetOf(other)
    // A cleared field may be absent or null. The entry in row 12 must not be drawn up into row 2.
    expect(li2 ?? null).toBeNull()
    expect(written).toMatchObject({ li11: 'taxi', la11: '20', li12: 'wage', la12: '100', lk12: 'i' })
    expect(rowsOf(one)).toEqual(rowsOf(other))
  }))

/** What a sheet counts, by sign and category. */
function sumsOf(rows: readonly (readonly string[])[]): Record<string, number> {
  const sums: Record<string, number> = {}
  // A row of 'B4', 'Fun', '30' and 'i' adds 30 to `iFun`. Sums can be compared with the single
  // entries even while two of them share a row.
  for (const [, category = '', amount = '', kind = ''] of rows)
    sums[kind + category] = (sums[kind + category] ?? 0) + parseAmount(amount, null)!
  return sums
}

test.each(seeds)('each entry counts once, and can be read, where two fill one sheet apart (seed %i)', (seed) =>
  repeatably(seed, MS_PER_TURN, async () => {
    const { below, pick } = randomOf(seed)
    const { devices } = await groupOf(2, undefined, (device) => (device.options = { auto: true, socket: true }))
    const [one, other] = devices
    one.edit((data) => extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after', text: 'March' }))
    await wait(3000)
    for (const { line } of devices) line.setUp(false)
    const entries: string[][] = []
    // Both go through the same rows and skip about one in eight, so up to 24 entries meet on a
    // sheet of twelve rows.
    for (const row of rowsBelow(SHEET_ROWS))
      for (const [who, device] of [one, other].entries()) {
        if (!below(8)) continue
        const texts = [`${'AB'[who]}${row}`, pick(['', 'Food', 'Fun'])!, `${1 + below(900)}`, pick(['', '', 'i'])!]
        entries.push(texts)
        const fields = texts.map((text, at) => [COLUMNS[at]! + row, text || undefined])
        device.edit((data) => extPatch(data, NS, SHEET, Object.fromEntries(fields)))
        await wait(50)
      }
    for (const { line } of devices) line.setUp(true)
    await wait(8000)
    // What should still be on the sheet. Each round checks it, clears one row, strikes off all
    // that the row held and folds the overflow, until nothing is left.
    const left = [...entries]
    while (left.length) {
      const sheets = devices.map(rowsOf)
      expect(sheets[0]).toEqual(sheets[1])
      expect(sumsOf(sheets[0]!)).toEqual(sumsOf(left))
      // Entries that share a row have their items in one text with a space between: 'A3 B3' counts
      // as both.
      const words = sheets[0]!.flatMap(([item]) => item!.split(' '))
      expect(left.filter(([item]) => !words.includes(item!))).toEqual([])
      // Whoever clears a row makes room for what shares another one.
      const row = rowsBelow(SHEET_ROWS).find((each) => isRowWritten(sheetOf(other), each))
      expect(row).toBeDefined()
      const gone = textOf(sheetOf(other)[`li${row}`]).split(' ')
      left.splice(0, left.length, ...left.filter(([item]) => !gone.includes(item!)))
      other.edit((data) => clearInsertRow(data, SHEET, row!))
      await wait(3000)
      const moved = overflowRowsPatch(sheetOf(other))
      if (moved) other.edit((data) => extPatch(data, NS, SHEET, moved))
      await wait(3000)
    }
    expect(rowsOf(one)).toEqual([])
  }),
)
