// Two people begin to write in the same free line of a month or a ledger.
import { afterEach, expect, test } from 'vitest'
import { setCommentIn } from '../core/edits/day.ts'
import { collectLedgerPages } from '../core/ledger/ledger.ts'
import { extPatch, extRecord, extRemove, extSet } from '../core/records/ext-bag.ts'
import { emptyPlannerData } from '../core/records/planner.ts'
import { insertEditKey, planEditKey } from '../store/edit-keys.ts'
import { bookId } from '../store/testing.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice, until } from './testing.ts'

const SHEET = bookId(70)
const DAY = '2026-03-02'
afterEach(endDevices)

/**
 * Maps a row and a column to the place where the text is stored, so that the same tests run on
 * lists that are stored quite differently. `key` names the same cell for the focus.
 */
interface List {
  readonly ns: string
  readonly cell: (row: number, column: number) => readonly [item: string, field: string]
  readonly key: (row: number, column: number) => string
  readonly rows: readonly number[]
  readonly columns: readonly number[]
}
const lists: Record<string, List> = {
  'the rows of a ledger': {
    ns: 'ins-2026-03',
    // All rows of a ledger are fields of one record: row 3 has its item in `li3` and its amount in
    // `la3`.
    cell: (row, column) => [SHEET, `${column ? 'la' : 'li'}${row}`],
    key: (row, column) => insertEditKey(SHEET, `${column ? 'la' : 'li'}${row}`),
    rows: [0, 1, 2, 3, 4, 5, 6, 7],
    columns: [0, 1],
  },
  'the to-dos of a month': {
    ns: 'month-2026-03',
    // The to-dos are fields of one record too, but have a single column, so `column` does not
    // matter.
    cell: (row) => ['todo', `t${row}`],
    key: (row) => planEditKey('2026-03', `todo${row}`),
    rows: [1, 2, 3, 4],
    columns: [0],
  },
  'the habits of a month': {
    ns: 'month-2026-03',
    // Here each row is a record of its own and the field is the same for all.
    cell: (row) => [`h${row}`, 'name'],
    key: (row) => planEditKey('2026-03', `habit${row}`),
    rows: [1, 2, 3],
    columns: [0],
  },
}

/** Devices in step, with the empty sheet of a ledger. */
async function withSheet(count = 2, planners?: Parameters<typeof groupOf>[1]) {
  const { devices } = await groupOf(count, planners)
  // One device creates the sheet and the others get it by syncing. So what they write later meets
  // in one record that all know already.
  devices[0].edit((data) => extSet(data, 'ins-2026-03', SHEET, { k: 'ledger', at: `d:${DAY}`, pos: 'after' }))
  await syncAll(devices)
  return devices
}

/** From now on none hears of the others. */
async function goApart(devices: readonly TestDevice[]): Promise<void> {
  for (const { line } of devices) line.setUp(false)
  // Gives what was still under way time to end before anybody writes.
  await settleLines()
}

/**
 * A record or field that is not there reads as empty, which is how a free row is told.
 */
const textAt = ({ data }: TestDevice, { ns, cell }: List, row: number, column = 0): string => {
  const [item, field] = cell(row, column)
  return String(extRecord(data, ns, item)?.[field] ?? '')
}
const written = (device: TestDevice, list: List) =>
  list.rows.map((row) => list.columns.map((column) => textAt(device, list, row, column)))

/** Types on wherever the words stand by now. `step` lets a part of what is on the lines arrive. */
async function write(
  device: TestDevice,
  list: List,
  texts: readonly string[],
  step: () => Promise<void>,
): Promise<void> {
  // Looked up again before every letter, because what arrives in between may have sent the words
  // to another row.
  let row: number | undefined
  for (const [column, text] of texts.entries())
    for (let letters = 1; letters <= text.length; letters++) {
      const typed = text.slice(0, letters - 1)
      // What the row must show for the next letter. With `bus` and `3300`, the `s` looks for `bu`
      // in column 0, the first `3` for `bus` in column 0, and the second `3` for `3` in column 1.
      // The very first letter has nothing to look for and takes a free row.
      const known = letters > 1 ? ([column, typed] as const) : column ? ([0, texts[0]!] as const) : null
      row = known
        ? list.rows.findLast((each) => textAt(device, list, each, known[0]) === known[1])
        : list.rows.find((each) => list.columns.every((column) => !textAt(device, list, each, column)))
      // Ends the test as soon as the writer's own words are nowhere to be found, or no row is
      // free, and shows what stands in the list at that moment.
      if (row === undefined) throw new Error(`${typed} went away: ${JSON.stringify(written(device, list))}`)
      const [item, field] = list.cell(row, column)
      device.focus(list.key(row, column))
      device.edit((data) => {
        const fields = { [field]: text.slice(0, letters) }
        // To-dos and habits have no record before the first letter, so that letter sets it. From
        // then on just the one field is patched.
        if (extRecord(data, list.ns, item)) extPatch(data, list.ns, item, fields)
        else extSet(data, list.ns, item, fields)
      })
      await step()
    }
  device.focus(null)
}

for (const [what, list] of Object.entries(lists))
  for (let pace = 0; pace < 8; pace++)
    test(`two who begin in the same one of ${what} keep their words apart (pace ${pace})`, async () => {
      const devices = await withSheet()
      const lines = [
        ['시장', '1200'],
        ['bus', '3300'],
      ].map((texts) => (what.includes('ledger') ? texts : texts.slice(0, 1)))
      // Both write at once, so the letters of one arrive while the other is in the middle of a
      // word.
      await Promise.all(
        devices.map(async (device, at) => {
          // The second begins 0, 1 or 2 later, depending on the pace.
          await settleLines(at ? pace % 3 : 0)
          // Between 1 and 11 after each letter, and different for the two: at pace 2 the first
          // waits 4 and the second 7. The eight paces thus let the letters meet in different
          // orders.
          await write(device, list, lines[at]!, () => settleLines(1 + ((pace * 7 + at * 3) % 11)))
        }),
      )
      await settleLines(100)
      await syncAll(devices)
      const [one, other] = devices.map((device) => written(device, list).filter(([text, amount]) => text || amount))
      // Not sorted, since the rows must stand in the same order on both devices. Which of the two
      // comes first is left open, so the next comparison sorts.
      expect(one).toEqual(other)
      expect(one!.toSorted()).toEqual(lines.toSorted())
    })

for (const closes of [false, true])
  test(`what both wrote while the server was away stands in two lines${closes ? ', also when the programs were closed meanwhile' : ''}`, async () => {
    const list = lists['the rows of a ledger']!
    const devices = await withSheet()
    await goApart(devices)
    await write(devices[0], list, ['시장', '1200'], () => settleLines(1))
    await write(devices[1], list, ['bus', '3300'], () => settleLines(1))
    // Makes sure that both really took the first row, each without seeing the other. Without that
    // the rest would prove nothing.
    expect(devices.map((device) => written(device, list)[0])).toEqual([
      ['시장', '1200'],
      ['bus', '3300'],
    ])
    if (closes)
      for (const device of devices) {
        // Everything is saved and the sync is asked for while the line is still down, then the
        // program starts anew. So both rows have to come back from what the device itself has
        // stored.
        await device.store.saveNow()
        await device.run('sync.now', {})
        await device.start()
      }
    for (const device of devices) device.line.setUp(true)
    await syncAll(devices, 3)
    for (const device of devices)
      expect(
        written(device, list)
          .filter(([text]) => text)
          .toSorted(),
      ).toEqual([
        ['bus', '3300'],
        ['시장', '1200'],
      ])
  })

test('a sheet that two fill while they are apart counts what both have paid, and keeps all words once', async () => {
  const devices = await withSheet()
  await goApart(devices)
  // These are all the rows that a sheet has. Two people fill each of them, so sixteen items have
  // to find room in eight rows.
  const rows = Array.from({ length: 8 }, (_, row) => row)
  const categories = ['Food', 'Travel']
  for (const [at, device] of devices.entries())
    device.edit((data) => {
      for (const row of rows) {
        // The first device writes `a0` to `a7` under Food for 1000 each, the second `b0` to `b7`
        // under Travel for 10000 each. Items and amounts thus show whose they are.
        const cells = { li: `${'ab'[at]}${row}`, lc: categories[at]!, la: `${10 ** at}000` }
        for (const [column, text] of Object.entries(cells))
          extPatch(data, 'ins-2026-03', SHEET, { [column + row]: text })
      }
    })
  for (const device of devices) device.line.setUp(true)
  await syncAll(devices, 3)
  for (const { data } of devices) {
    const sheet = extRecord(data, 'ins-2026-03', SHEET)!
    // There are more items than rows, so a row may hold several of them, separated by spaces.
    const words = Object.entries(sheet).flatMap(([field, text]) => (field.startsWith('li') ? `${text}`.split(' ') : []))
    const items = words.filter((word) => /^[ab]/.test(word))
    // Each of the sixteen must be there once: the sorted lists would differ if one were missing or
    // doubled.
    expect(items.toSorted()).toEqual(['a', 'b'].flatMap((who) => rows.map((row) => who + row)))
    for (const item of items) {
      const row = Object.keys(sheet).find(
        (field) => field.startsWith('li') && `${sheet[field]}`.split(' ').includes(item),
      )!
      // From `li3` this goes to `lc3`. The category of an item may stand in its category field or
      // among the words of the item, and either will do.
      const said = `${sheet[row]} ${sheet[row.replace('li', 'lc')]}`
      expect(said, item).toContain(categories['ab'.indexOf(item[0]!)])
    }
    // Eight times 1000 and eight times 10000 make 88000. The net comes out a hundred times as
    // large, and negative because it is spent.
    expect(collectLedgerPages(data).sheetsOn(DAY)[0]!.net).toBe(-8_800_000)
  }
})

/**
 * `paid(2, 'bus')` gives `bus0` with 100 and `bus1` with 200.
 */
const paid = (count: number, name: string) => Array.from({ length: count }, (_, at) => [`${name}${at}`, `${at + 1}00`])
const apart: [name: string, mine: string[][], theirs: string[][], isUndone: boolean][] = [
  ['one writes two rows and the other three', paid(2, 'bus'), paid(3, 'tea'), false],
  ['one writes four rows and the other one', paid(4, 'bus'), paid(1, 'tea'), false],
  ['one deletes the sheet again with the row that it wrote there', paid(1, 'bus'), paid(1, 'tea'), true],
]
for (const [name, mine, theirs, isUndone] of apart)
  for (const first of [0, 1])
    test(`in a sheet on which two write apart all rows stand with their amounts: ${name} (${first} is back first, and leaves)`, async () => {
      const list = lists['the rows of a ledger']!
      const devices = await withSheet()
      await goApart(devices)
      // The clock of the second device is a second ahead, so its rows count as the later ones
      // whichever device is back first.
      devices[1].aheadMs = 1000
      // Both fill from row 0 on, so they meet in as many rows as the shorter list has.
      for (const [at, rows] of [mine, theirs].entries())
        for (const [row, [item, amount]] of rows.entries())
          devices[at]!.edit((data) => extPatch(data, list.ns, SHEET, { [`li${row}`]: item, [`la${row}`]: amount }))
      if (isUndone) devices[0].edit((data) => extRemove(data, list.ns, SHEET))
      // Nobody is there to put right what the second one does.
      for (const at of [first, 1 - first]) {
        devices[at]!.line.setUp(true)
        await syncAll([devices[at]!])
        // The first one leaves after its sync. The second has to sort out the rows alone, from
        // what the first has left with the server.
        if (at === first) devices[at]!.kill()
      }
      // Whoever deletes the sheet takes back their own rows with it, but not those that the other
      // one wrote there meanwhile.
      const left = isUndone ? theirs : [...mine, ...theirs]
      const rows = written(devices[1 - first]!, list).filter(([item, amount]) => item || amount)
      expect(rows.toSorted()).toEqual(left.toSorted())
    })

for (const restarts of [false, true])
  test(`a row stays of which another device never heard before somebody began there, too${restarts ? ', also after a start' : ''}`, async () => {
    const list = lists['the rows of a ledger']!
    const devices = await withSheet()
    const [one, other] = devices
    const put = (device: TestDevice, li0: string, la0: string) =>
      device.edit((data) => extPatch(data, list.ns, SHEET, { li0, la0 }))
    // With drafts being lost on its line, the other device does not learn of the row and begins in
    // the same place.
    other.line.losesDraft = () => true
    put(one, 'bus', '3300')
    await one.store.saveNow()
    if (restarts) one.kill()
    await settleLines()
    // Both clocks go forward by the same ten seconds, so what is written next is clearly later
    // than the first row.
    for (const device of devices) device.aheadMs += 10_000
    put(other, 'market', '1200')
    await settleLines()
    await other.sync()
    if (restarts) await one.start()
    await syncAll(devices, 4)
    for (const device of devices)
      expect(
        written(device, list)
          .filter(([item, amount]) => item || amount)
          .toSorted(),
      ).toEqual([
        ['bus', '3300'],
        ['market', '1200'],
      ])
  })

test('two rows that were begun in one place stand apart also in a planner that is closed by then, the same on all devices', async () => {
  const list = lists['the rows of a ledger']!
  const devices = await withSheet(2, { 1: emptyPlannerData(), 2: emptyPlannerData() })
  await goApart(devices)
  for (const [at, device] of devices.entries()) {
    device.edit((data) => extPatch(data, list.ns, SHEET, { li0: ['bus', 'tea'][at]!, la0: `${at + 1}00` }))
    // Each leaves the planner right after writing in it. When the lines come back the rows have to
    // be put apart in a file that nobody has open.
    await device.store.activate(bookId(2))
  }
  for (const { line } of devices) line.setUp(true)
  await syncAll(devices, 4)
  const sheets = devices.map((device) => extRecord(device.file(1)!, list.ns, SHEET)!)
  // Sorted, because it is open which of the two keeps row 0. That rows 0 and 1 hold them, each
  // with its own amount, is not.
  expect([0, 1].map((row) => `${sheets[0]![`li${row}`]} ${sheets[0]![`la${row}`]}`).toSorted()).toEqual([
    'bus 100',
    'tea 200',
  ])
  // The whole sheet is compared, so the two devices must also have picked the same row to make
  // way.
  expect(sheets[1]).toEqual(sheets[0])
})

test('an amount goes to its own item while another one makes way there', async () => {
  const list = lists['the rows of a ledger']!
  const devices = await withSheet()
  const [one, other] = devices
  // Slow lines leave a while in which one device has already heard of the other row and the other
  // has not.
  for (const { line } of devices) line.delay = () => settleLines(5)
  const put = (device: TestDevice, fields: object) =>
    device.edit((data) => extPatch(data, list.ns, SHEET, { ...fields }))
  // Which of them stays depends on their ids.
  for (const [mine, theirs] of [devices, [other, one]] as const) {
    // The first turn finds row 0 free. It leaves two rows filled, so the second finds row 2, which
    // is where the names expected at the end come from.
    const free = written(one, list).findIndex(([item]) => !item)
    const gel = `gel ${free}`
    put(mine, { [`li${free}`]: gel })
    put(theirs, { [`li${free}`]: `lunch ${free}`, [`la${free}`]: '28000' })
    // Asked anew each time, since `gel` may be sent to another row at any moment.
    const row = () => written(mine, list).findIndex(([item]) => item === gel)
    for (let turn = 0; turn < 60; turn++) {
      await settleLines(1)
      // At no time may the 28000 of the other row stand beside `gel`, not even for the moment in
      // which the two are being put apart.
      expect(textAt(mine, list, row(), 1)).toBe('')
    }
    // The amount is written into the row where `gel` stands now, which need not be the one where
    // it was begun.
    put(mine, { [`la${row()}`]: '24000' })
    await syncAll(devices, 4)
  }
  for (const device of devices)
    expect(
      written(device, list)
        .filter(([item]) => item)
        .toSorted(),
    ).toEqual([
      ['gel 0', '24000'],
      ['gel 2', '24000'],
      ['lunch 0', '28000'],
      ['lunch 2', '28000'],
    ])
})

for (const at of [0, 1])
  test(`Ctrl+Z takes back one's own row also after it had to make way, and leaves the other one (${at} does so)`, async () => {
    const list = lists['the rows of a ledger']!
    const devices = await withSheet()
    await goApart(devices)
    const rows = [
      ['bus', '100'],
      ['tea', '200'],
    ] as const
    for (const [who, device] of devices.entries())
      device.edit((data) => extPatch(data, list.ns, SHEET, { li0: rows[who]![0], la0: rows[who]![1] }))
    for (const { line } of devices) line.setUp(true)
    // Now one of the two rows has been sent elsewhere. As `at` takes both values, the undo is
    // tried on the row that stayed and on the one that moved.
    await syncAll(devices, 3)
    devices[at]!.store.undo()
    await syncAll(devices, 2)
    for (const device of devices)
      expect(written(device, list).filter(([item, amount]) => item || amount)).toEqual([rows[1 - at]])
  })

test("Ctrl+Z after one's own row went to where somebody else's stood leaves that one, once", async () => {
  const list = lists['the rows of a ledger']!
  const devices = await withSheet(3)
  const [one, late, gone] = devices
  await goApart(devices)
  // In order of time: each entry is written with the clock a second further on. Two pairs meet,
  // `milk` and `gel` in row 0, `tea` and `bus` in row 1.
  const begun = [
    [one, 0, 'milk'],
    [late, 1, 'bus'],
    [one, 1, 'tea'],
    [gone, 0, 'gel'],
  ] as const
  for (const [at, [device, row, item]] of begun.entries()) {
    device.aheadMs = at * 1000
    device.edit((data) => extPatch(data, list.ns, SHEET, { [`li${row}`]: item, [`la${row}`]: '100' }))
  }
  const items = () => Object.fromEntries(list.rows.map((row) => [row, textAt(one, list, row)]))
  gone.line.setUp(true)
  await gone.sync()
  // Its row is with the server by now, and from here on the others have to move it without its
  // help.
  gone.kill()
  one.line.setUp(true)
  await one.sync()
  // `milk` was in row 0 before `gel`, so `gel` makes way. Row 1 has `tea`, which leaves row 2.
  expect(items()).toMatchObject({ 0: 'milk', 1: 'tea', 2: 'gel', 3: '' })
  late.line.setUp(true)
  await syncAll([late, one], 3)
  // `bus` is older than `tea` and keeps row 1. `tea` goes on to row 2, where `gel` stood, and
  // `gel` to row 3.
  expect(items()).toMatchObject({ 0: 'milk', 1: 'bus', 2: 'tea', 3: 'gel' })
  // Takes back `tea`, the last thing this device wrote. It must follow the row to its new place
  // and not empty row 1, where `tea` was written and `bus` now stands.
  one.store.undo()
  await syncAll([late, one], 2)
  expect(Object.values(items()).filter(Boolean).toSorted()).toEqual(['bus', 'gel', 'milk'])
})

test('a row that was written in a planner that is not open stands there once after a kill', async () => {
  const list = lists['the rows of a ledger']!
  const { devices } = await groupOf(2, { 1: emptyPlannerData(), 2: emptyPlannerData() })
  const [one, other] = devices
  // Written in planner 2 while planner 1 is the open one.
  await one.store.editBook(bookId(2), (data) =>
    extSet(data, list.ns, SHEET, { k: 'ledger', at: `d:${DAY}`, li0: 'tea' }),
  )
  one.delay = () => settleLines(20)
  // The device dies at its first write to the database, while its other writes still land. So a
  // start finds files that are ahead of the database.
  one.fate = (what) => (what === 'database' ? 'dies before' : 'lands')
  void one.run('sync.now', {})
  // Goes on writing in the open planner until the device has died. The text gets longer each time,
  // so there is something new to save in every round.
  for (let letters = 1; one.isRunning; letters++) {
    one.edit((data) => setCommentIn(data, DAY, 'a'.repeat(letters)))
    await settleLines(1)
  }
  one.delay = () => settleLines(1)
  one.fate = () => 'lands'
  await one.start()
  await syncAll(devices, 3)
  const sheet = extRecord(other.file(2)!, list.ns, SHEET)!
  // Rows without an item drop out, so a second `tea` anywhere in the sheet would show.
  expect(list.rows.flatMap((row) => sheet[`li${row}`] ?? [])).toEqual(['tea'])
})

test.each([0, 1])(
  'rows that are saved while the engine still waits for its database stand there once after a kill (it stored %s of two)',
  async (stored) => {
    const list = lists['the rows of a ledger']!
    const { devices } = await groupOf(
      2,
      { 1: emptyPlannerData() },
      (device) => (device.options = { auto: true, socket: true }),
    )
    const [one] = devices
    one.edit((data) => extSet(data, list.ns, SHEET, { k: 'ledger', at: `d:${DAY}` }))
    await syncAll(devices)
    const { database } = one
    // The real way to write, bound to its database, as it is called on its own further down and
    // put back after the kill.
    const store = database.write.bind(database)
    const waiting: (() => void)[] = []
    database.write = ({ put = [], meta }) => {
      // Copies the list at the time of the call, so that later changes to it do not get into a
      // write that is held back.
      const changes = { put: [...put], ...(meta !== undefined && { meta }) }
      return new Promise((resolve) => waiting.push(() => resolve(store(changes))))
    }
    for (const [row, item] of ['bus', 'tea'].entries()) {
      one.edit((data) => extPatch(data, list.ns, SHEET, { [`li${row}`]: item }))
      // This has to come to its end although no write to the database does: the files are saved
      // without waiting for it.
      await one.store.saveNow()
    }
    // Lets the first write through, or none. The others are still held when the device is killed,
    // so they never land.
    for (const land of waiting.slice(0, stored)) land()
    await settleLines()
    one.kill()
    database.write = store
    await one.start()
    await syncAll(devices, 3)
    for (const { data } of devices)
      expect(list.rows.flatMap((row) => extRecord(data, list.ns, SHEET)![`li${row}`] ?? [])).toEqual(['bus', 'tea'])
  },
)

for (const [what, list] of Object.entries(lists))
  test(`what somebody begins after a crash in one of ${what} of a planner that is not open stands beside what had arrived, but was not written yet`, async () => {
    const { devices } = await groupOf(2, { 1: emptyPlannerData(), 2: emptyPlannerData() })
    const [one, other] = devices
    const begin = ({ store }: TestDevice, texts: readonly string[]) =>
      store.editBook(bookId(2), (data) => {
        // Both devices use the first row of the list, so that their words meet there.
        const [item] = list.cell(list.rows[0]!, 0)
        const fields = list.columns.map((column) => [list.cell(list.rows[0]!, column)[1], texts[column]] as const)
        // Just a ledger needs the fields of its sheet. For the other lists this is `false`, and
        // spreading that adds nothing.
        const sheet = item === SHEET && { k: 'ledger', at: `d:${DAY}`, pos: 'after' }
        extSet(data, list.ns, item, { ...sheet, ...Object.fromEntries(fields) })
      })
    await begin(one, ['bus', '100'])
    await one.sync()
    // The row has arrived, but the device dies before the file of planner 2 is written. After the
    // start that file does not show it, and the first row looks free.
    other.fate = (what) => (what === bookId(2) ? 'dies before' : 'lands')
    void other.sync()
    await until(() => !other.isRunning)
    other.fate = () => 'lands'
    await other.start()
    await begin(other, ['tea', '200'])
    await syncAll(devices, 3)
    // Lists with a single column have no amounts, so these are cut off what is expected.
    const both = [
      ['bus', '100'],
      ['tea', '200'],
    ].map((texts) => texts.slice(0, list.columns.length))
    const rows = devices.map((device) => {
      const data = device.file(2)!
      return list.rows
        .map((row) =>
          list.columns.map(
            (column) => extRecord(data, list.ns, list.cell(row, column)[0])?.[list.cell(row, column)[1]],
          ),
        )
        .filter(([text]) => text)
    })
    // The order counts here: on both devices `bus`, which was there first, stands above `tea`.
    expect(rows).toEqual([both, both])
  })
