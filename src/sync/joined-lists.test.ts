// Somebody comes into a group with planners of their own, in which the same free lines were written in as in the group's.
import { afterEach, expect, test } from 'vitest'
import { extPatch, extRecord, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord, PlannerData } from '../core/records/types.ts'
import { bookId, plannerWith } from '../store/testing.ts'
import { approve, endDevices, groupOf, syncAll, TestDevice } from './testing.ts'

// Writes the same kinds of lists into two planners apart, brings the planners together in a group
// and compares the rows as plain text. One table describes how each list is stored, so the same
// two tests run over ledger rows, goals, to-dos and habits. The later tests take the ledger alone
// and ask when two entries count as one, and whether a deleted entry stays deleted. Rows are
// written to the same positions on both sides on purpose, because that is where a merge by field
// would mix them.
afterEach(endDevices)

const SHEET = bookId(70)
type Row = readonly string[]

/**
 * How one list is stored, and three sets of rows for it. The cells of a row follow the order of
 * columns, and an empty cell means that the field is not written. What start holds goes in only
 * when a record is first made, and first is the number of the first row, 0 or 1.
 */
interface List {
  readonly ns: string
  readonly item: (at: number) => string
  readonly columns: readonly string[]
  readonly start?: ExtRecord
  readonly first: number
  readonly both: Row
  readonly his: readonly Row[]
  readonly hers: readonly Row[]
}
const lists: Record<string, List> = {
  'the rows of a ledger': {
    ns: 'ins-2026-03',
    item: () => SHEET,
    columns: ['li', 'lc', 'la', 'lk', 'lp'],
    start: { k: 'ledger', at: 'd:2026-03-02', pos: 'after' },
    first: 0,
    both: ['쌀', '식비', '30000', '', ''],
    his: [
      ['못', '', '7000', '', ''],
      ['사다리', '', '90000', '', 'red'],
    ],
    hers: [
      ['표씨네 회비', '', '20000', 'i', 'blue'],
      ['회관 적립', '저축', '40000', '', ''],
    ],
  },
  'the goals of a month': {
    ns: 'month-2026-03',
    item: () => 'goals',
    columns: ['t', 'x'],
    first: 1,
    both: ['read', ''],
    his: [['paint the hall', '']],
    hers: [['plant trees', '1']],
  },
  'the to-dos of a month': {
    ns: 'month-2026-03',
    item: () => 'todo',
    columns: ['t', 'x'],
    first: 1,
    both: ['call Anna', ''],
    his: [['buy nails', '1']],
    hers: [['write to all', '']],
  },
  'the habits of a month': {
    ns: 'month-2026-03',
    item: (at) => `h${at}`,
    columns: ['name', 'd1', 'd2'],
    first: 1,
    both: ['walk', '1', ''],
    his: [['swim', '1', '']],
    hers: [['sing', '', '1']],
  },
}

/**
 * Lists kept in one record number their fields, so row 2 of the goals has 't2'. Habits have a
 * record for each row, 'h1' and 'h2', and there the column name stands alone.
 */
const fieldOf = ({ ns, item }: List, column: string, at: number) =>
  ns.startsWith('month') && item(1) !== item(2) ? column : column + at

/**
 * Rows go to consecutive positions beginning at from, over whatever is there.
 */
function write(data: Parameters<typeof extPatch>[0], list: List, rows: readonly Row[], from: number): void {
  for (const [i, row] of rows.entries()) {
    const at = from + i
    const fields = Object.fromEntries(
      list.columns.flatMap((column, c) => (row[c] ? [[fieldOf(list, column, at), row[c]]] : [])),
    )
    // The first row makes the record and later ones patch it, since setting it again would lose
    // the rows before. For habits each row is a new record.
    if (extRecord(data as PlannerData, list.ns, list.item(at))) extPatch(data, list.ns, list.item(at), fields)
    else extSet(data, list.ns, list.item(at), { ...list.start, ...fields })
  }
}

/**
 * Looks at twelve positions from the first on and leaves out those whose first column is empty, so
 * gaps do not count. A test with rows further down would need a larger number here.
 */
const rowsIn = ({ data }: TestDevice, list: List): string[] =>
  Array.from({ length: 12 }, (_, i) => list.first + i)
    .map((at) =>
      list.columns.map((column) => `${extRecord(data, list.ns, list.item(at))?.[fieldOf(list, column, at)] ?? ''}`),
    )
    .filter(([text]) => text)
    .map((row) => row.join('|'))

const joinRows = (rows: readonly Row[]) => rows.map((row) => row.join('|'))

for (const [what, list] of Object.entries(lists)) {
  // Both planners begin with the shared row, so his and hers start at the same position after it.
  const planner = (rows: readonly Row[]) =>
    plannerWith('motto', (data) => [write(data, list, [list.both, ...rows], list.first)])
  const all = joinRows([list.both, ...list.his, ...list.hers]).toSorted()

  test(`${what} that two have written apart are all there once one joins the other, each as it was written`, async () => {
    const { service, devices } = await groupOf(1, { 1: planner(list.his) })
    const newcomer = await new TestDevice(service, { 1: planner(list.hers) }).start()
    await approve(devices[0], newcomer)
    await newcomer.run('sync.join.accept', {})
    const both = [devices[0], newcomer]
    await syncAll(both, 3)
    // Sorted here, because which row goes where is left open. The next line compares unsorted:
    // both devices must have settled on the same order.
    expect(both.map((device) => rowsIn(device, list).toSorted())).toEqual([all, all])
    expect(rowsIn(newcomer, list)).toEqual(rowsIn(devices[0], list))
  })

  test(`${what} are all there when somebody leaves the group, and comes back after both have written on`, async () => {
    const { devices } = await groupOf(2, { 1: planner([]) })
    const [one, other] = devices
    await syncAll([one, other])
    await other.run('sync.leave', {})
    // Both write from the row after the shared one, one inside the group and the other outside it,
    // so the same positions hold different entries.
    one.edit((data) => write(data, list, list.his, list.first + 1))
    other.edit((data) => write(data, list, list.hers, list.first + 1))
    await syncAll([one])
    // The edits made outside the group go to the file before the device asks to come back.
    await other.store.saveNow()
    await approve(one, other)
    await other.run('sync.join.accept', {})
    await syncAll([one, other], 3)
    expect([one, other].map((device) => rowsIn(device, list).toSorted())).toEqual([all, all])
  })
}

const LEDGER = lists['the rows of a ledger']!
const RICE = LEDGER.both

// Equal entries are paired off wherever they stand, and one that occurs once here and twice there
// ends up twice. If only the amount differs, or a category is on one side, it is still one entry
// and the group's version stands: 32000, not 30000. The other sign makes it an entry of its own.
test.each<[what: string, his: readonly Row[], hers: readonly Row[], together: readonly Row[]]>([
  [
    'in other lines',
    [
      ['못', '', '7000', '', ''],
      ['버스', '', '1500', '', ''],
    ],
    [
      ['버스', '', '1500', '', ''],
      ['회비', '', '20000', 'i', ''],
    ],
    [
      ['못', '', '7000', '', ''],
      ['버스', '', '1500', '', ''],
      ['회비', '', '20000', 'i', ''],
    ],
  ],
  [
    'twice on one side',
    [['버스', '', '1500', '', '']],
    [
      ['버스', '', '1500', '', ''],
      ['버스', '', '1500', '', ''],
    ],
    [
      ['버스', '', '1500', '', ''],
      ['버스', '', '1500', '', ''],
    ],
  ],
  [
    'with another amount, or a category on one side',
    [
      ['전기', '', '32000', '', ''],
      ['적립', '', '40000', '', ''],
    ],
    [
      ['전기', '', '30000', '', ''],
      ['적립', '저축', '40000', '', ''],
    ],
    [
      ['전기', '', '32000', '', ''],
      ['적립', '', '40000', '', ''],
    ],
  ],
  [
    'with the other sign',
    [['회비', '', '20000', '', '']],
    [['회비', '', '20000', 'i', '']],
    [
      ['회비', '', '20000', '', ''],
      ['회비', '', '20000', 'i', ''],
    ],
  ],
])('an entry that both have counts once: %s', async (_, his, hers, together) => {
  const planner = (rows: readonly Row[]) => plannerWith('motto', (data) => [write(data, LEDGER, [RICE, ...rows], 0)])
  const { service, devices } = await groupOf(1, { 1: planner(his) })
  const newcomer = await new TestDevice(service, { 1: planner(hers) }).start()
  await approve(devices[0], newcomer)
  await newcomer.run('sync.join.accept', {})
  const both = [devices[0], newcomer]
  await syncAll(both, 3)
  const all = joinRows([RICE, ...together]).toSorted()
  expect(both.map((device) => rowsIn(device, LEDGER).toSorted())).toEqual([all, all])
})

test('what the group has deleted does not come back with somebody who was away, and what a third one writes apart stays', async () => {
  const { devices } = await groupOf(3, { 1: plannerWith('motto', (data) => [write(data, LEDGER, [RICE], 0)]) })
  const [one, away, third] = devices
  await syncAll(devices)
  await away.run('sync.leave', {})
  // Offline from before the deletion, so its rows are written on a sheet that still has the shared
  // entry.
  third.line.setUp(false)
  // Undefined takes a field away. The other two cells of this row are empty and were never
  // written, so nothing of it is left.
  one.edit((data) => extPatch(data, LEDGER.ns, SHEET, { li0: undefined, lc0: undefined, la0: undefined }))
  away.edit((data) => write(data, LEDGER, LEDGER.hers, 1))
  third.edit((data) => write(data, LEDGER, LEDGER.his, 1))
  // The deletion is on the server before the device that still has the entry comes back.
  await syncAll([one])
  await away.store.saveNow()
  await approve(one, away)
  await away.run('sync.join.accept', {})
  await syncAll([away, one])
  third.line.setUp(true)
  await syncAll(devices, 3)
  // The shared entry is missing on purpose: the returning device brought it along, and it must not
  // count as newly written. The four other rows share two positions and must all be there.
  const all = joinRows([...LEDGER.his, ...LEDGER.hers]).toSorted()
  expect(devices.map((device) => rowsIn(device, LEDGER).toSorted())).toEqual([all, all, all])
})
