// Two enter another value in the same place of a ledger, or in one line of a list, without knowing of each other: each payment, budget and goal
// counts once, as one of them entered it, and the other one is told what gave way.
import { expect, test } from 'vitest'
import { removeLedgerRecord, saveLedgerConfig, setLedgerRecord } from '../core/inserts/fields.ts'
import { insertTasksOf } from '../core/inserts/insert-tasks.ts'
import { type CategoryOp, ledgerCategoriesOf, ledgerCategoryOp } from '../core/ledger/categories.ts'
import { collectLedgerPages } from '../core/ledger/ledger.ts'
import {
  ledgerConfigOf,
  ledgerMonthKey,
  ledgerRecord,
  parseLedgerMonth,
  writeLedgerMonth,
} from '../core/ledger/records.ts'
import { DEFAULT_LEDGER_CATEGORIES } from '../core/ledger/words.ts'
import { extPatch, extRecord, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord, PlannerData, PlannerDraft } from '../core/records/types.ts'
import { bookId, plannerWith } from '../store/testing.ts'
import { prepareRandomRuns, randomOf, repeatably, seeds } from './random-runs.ts'
import { approve, groupOf, settleLines, syncAll, TestDevice } from './testing.ts'

prepareRandomRuns()

/**
 * One fixed time for the config, the month and the lines, so that two edits of the same place
 * differ in the value entered and not in a time written beside it.
 */
const TIME = '2026-03-02T09:00:00Z'
/**
 * The length of one turn of simulated time: `wait` divides by it and `repeatably` is given the
 * same number, so the two have to agree. A wait of 3000 ms is 300 turns.
 */
const MS_PER_TURN = 10
/**
 * The ids 74 to 77 are taken further down for lines and payments that are added, so new ones must
 * stay clear of both ranges.
 */
const [RENT, SHEET, LIST, TASK] = [bookId(70), bookId(71), bookId(72), bookId(73)]
const MONTH = ledgerMonthKey('2026-03')
const NS = 'ins-2026-03'

type Edit = (data: PlannerDraft) => unknown

/**
 * Like the other makers of edits below, it answers a function that reads the draft only when it is
 * run. The same edit can thus be used on several devices and planners.
 */
const config = (change: ExtRecord) => (data: PlannerDraft) => saveLedgerConfig(data, change, TIME)
/**
 * The change is laid over the whole record as the draft has it, so what it does not name, such as
 * the name of the payment, stays.
 */
const rent = (change: ExtRecord) => (data: PlannerDraft) =>
  setLedgerRecord(data, RENT, { ...ledgerRecord(data as PlannerData, RENT), ...change })
/**
 * `i` counts in the list as it stands in that draft. Only `cl` of what the operation answers is
 * saved, so an edit of a category hands over no budget or goal of the ledger.
 */
const category = (op: CategoryOp) => (data: PlannerDraft) =>
  config({ cl: ledgerCategoryOp(ledgerCategoriesOf(ledgerConfigOf(data as PlannerData), 'ko'), op).cl })(data)
const month = (mb: number) => (data: PlannerDraft) =>
  setLedgerRecord(data, MONTH, writeLedgerMonth(ledgerRecord(data as PlannerData, MONTH), { mb }, TIME))
const line = (change: ExtRecord) => (data: PlannerDraft) => extPatch(data, NS, TASK, change)
const row = (change: ExtRecord) => (data: PlannerDraft) => extPatch(data, NS, SHEET, change)

/**
 * The common ground of both sides, laid before they part. Payment amounts are in hundredths:
 * 300_000_00 is told as 300,000원. The amount in the row of the ledger page is text, and is told
 * just as it was typed.
 */
function begin(data: PlannerDraft): void {
  config({ cur: 'KRW' })(data)
  rent({ k: 'sub', name: '월세', amt: 300_000_00, kind: 'e', every: 'm', on: 25, from: '2026-01-01', mode: 'once' })(
    data,
  )
  extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after', li0: '전기', la0: '30000' })
  extSet(data, NS, LIST, { k: 'todo', at: 'd:2026-03-02', pos: 'after' })
  // Row 5 leaves room above: lines that are added later at row 0 come before this one.
  extSet(data, NS, TASK, { k: 'task', in: LIST, text: 'eggs 6', mark: 0, row: 5, t: TIME })
}

/**
 * Cycle and day are read as one word, so that the cycle of one device with the day of the other
 * would show: 'w2' and 'm27' may come out, 'w27' may not. A payment that came twice would add an
 * entry.
 */
const payments = (data: PlannerData) =>
  collectLedgerPages(data).subs.map(({ amt, every, on }) => `${amt} ${every}${on}`)
const settings = (data: PlannerData) => {
  const { open, wb, mb, sg } = ledgerConfigOf(data)
  return [open, wb, mb, sg]
}
/**
 * The cast promises the compiler a first category; with an empty list the destructuring would
 * throw.
 */
const food = (data: PlannerData) => {
  const [{ name, budget, color }] = ledgerCategoriesOf(ledgerConfigOf(data), 'ko') as [never]
  return [name, budget, color]
}

interface Case {
  readonly read: (data: PlannerData) => unknown
  /**
   * The order matters: the first edit is made earlier, or by the device that is in the group
   * already, and the second one later, or by the newcomer. `left` and `said` follow the same
   * order.
   */
  readonly edits: readonly [Edit, Edit]
  /** Where the first counts, and where the second does. */
  readonly left: readonly [unknown, unknown]
  /** What is said of each where it gives way. */
  readonly said: readonly [string, string]
}
const cases: Record<string, Case> = {
  'what a payment costs': {
    read: payments,
    edits: [rent({ amt: 350_000_00 }), rent({ amt: 320_000_00 })],
    left: [['35000000 m25'], ['32000000 m25']],
    said: ['월세 350,000원', '월세 320,000원'],
  },
  'the cycle of a payment and its day': {
    read: payments,
    edits: [rent({ every: 'w', on: 2 }), rent({ every: 'm', on: 27 })],
    left: [['30000000 w2'], ['30000000 m27']],
    said: ['월세 매주 화', '월세 매월 27일'],
  },
  'the budgets and goals of a ledger': {
    read: settings,
    edits: [config({ open: 100, wb: 200, mb: 300, sg: 400 }), config({ open: 1100, wb: 1200, mb: 1300, sg: 1400 })],
    left: [
      [100, 200, 300, 400],
      [1100, 1200, 1300, 1400],
    ],
    said: [
      '시작 잔액 1원, 주 예산 2원, 달 예산 3원, 저축 목표 (달마다) 4원',
      '시작 잔액 11원, 주 예산 12원, 달 예산 13원, 저축 목표 (달마다) 14원',
    ],
  },
  'the budget of a month': {
    read: (data) => parseLedgerMonth(ledgerRecord(data, MONTH)).mb,
    edits: [month(500_000_00), month(700_000_00)],
    left: [500_000_00, 700_000_00],
    said: ['2026년 3월 예산 500,000원', '2026년 3월 예산 700,000원'],
  },
  'the budget of a category': {
    read: food,
    edits: [category({ op: 'budget', i: 0, b: 5000 }), category({ op: 'budget', i: 0, b: 6000 })],
    left: [
      ['식비', 5000, 'red'],
      ['식비', 6000, 'red'],
    ],
    said: ['식비 달 예산 50원', '식비 달 예산 60원'],
  },
  'the amount of a ledger’s row': {
    read: (data) => [extRecord(data, NS, SHEET)?.li0, extRecord(data, NS, SHEET)?.la0],
    edits: [row({ la0: '32000' }), row({ la0: '31000' })],
    left: [
      ['전기', '32000'],
      ['전기', '31000'],
    ],
    said: ['전기 32000', '전기 31000'],
  },
  'a line of a list page': {
    read: (data) => insertTasksOf(data, LIST).map(({ text }) => text),
    edits: [line({ text: 'eggs 12' }), line({ text: 'eggs 20' })],
    left: [['eggs 12'], ['eggs 20']],
    said: ['eggs 12', 'eggs 20'],
  },
  'the day on which a line of a list is due': {
    read: (data) => insertTasksOf(data, LIST).map(({ due }) => due),
    edits: [line({ due: '2026-03-05' }), line({ due: '2026-03-09' })],
    left: [['2026-03-05'], ['2026-03-09']],
    said: ['eggs 6 3월 5일', 'eggs 6 3월 9일'],
  },
}

const wait = (ms: number) => settleLines(ms / MS_PER_TURN)
const live = (device: TestDevice) => void (device.options = { auto: true, socket: true })
/**
 * Only what follows the first ': ' is compared, so the words that introduce a notice may change
 * without touching these tests. It relies on each message having that mark.
 */
const noticesOf = ({ store }: TestDevice) =>
  store.getState().notices.map(({ message }) => message.slice(message.indexOf(': ') + 2))

/** Both devices, after the first edit was made on one and the second on the other. */
async function meet(way: 'apart' | 'one after the other', [first, second]: Case['edits']) {
  const { devices } = await groupOf(2, { 1: plannerWith('home', begin) }, live)
  const [one, other] = devices
  // Both lines go down before the first edit, so neither device can hear of the other's. In the
  // other way they stay up.
  for (const { line } of way === 'apart' ? devices : []) line.setUp(false)
  one.edit(first)
  // Connected, this gives the first edit time to arrive before the second is made. Apart, it makes
  // the second clearly the later one, which the expected values depend on.
  await wait(3000)
  other.edit(second)
  await wait(1000)
  for (const { line } of devices) line.setUp(true)
  await wait(10_000)
  // By now the engines have had time to meet on their own. The explicit round, and the wait after
  // it, let what follows from the merge, such as a notice or an edit that answers it, come out
  // too.
  await syncAll(devices)
  await wait(10_000)
  return [one, other]
}

async function join([first, second]: Case['edits']) {
  // Each side builds its planner on its own, with the same ids but no shared history of syncing.
  const planner = (edit: Edit) => plannerWith('home', (data) => (begin(data), edit(data)))
  const { service, devices } = await groupOf(1, { 1: planner(first) }, live)
  const newcomer = new TestDevice(service, { 1: planner(second) })
  // The options are set before the start, and the newcomer is started and approved before it
  // accepts; each step builds on the one before.
  live(newcomer)
  await newcomer.start()
  await approve(devices[0], newcomer)
  await newcomer.run('sync.join.accept', {})
  await wait(10_000)
  await syncAll([devices[0], newcomer])
  await wait(10_000)
  return [devices[0], newcomer]
}

for (const [what, { read, edits, left, said }] of Object.entries(cases)) {
  test(`of two who change ${what} apart the later counts, and the other one is told`, () =>
    repeatably(1, MS_PER_TURN, async () => {
      const devices = await meet('apart', edits)
      // The edit that was made later counts on both devices.
      expect(devices.map(({ data }) => read(data))).toEqual([left[1], left[1]])
      // Only the first device is told, and of its own value, since that is the one that gave way.
      expect(devices.map(noticesOf)).toEqual([[said[0]], []])
    }))
  test(`whoever changes ${what} after having seen it loses nobody's`, () =>
    repeatably(1, MS_PER_TURN, async () => {
      const devices = await meet('one after the other', edits)
      // The same value counts as when they were apart, but nobody is told: the second had the
      // first value before them when they changed it.
      expect(devices.map(({ data }) => read(data))).toEqual([left[1], left[1]])
      expect(devices.map(noticesOf)).toEqual([[], []])
    }))
  test(`whoever comes into a group that has ${what} otherwise is told what they had`, () =>
    repeatably(1, MS_PER_TURN, async () => {
      const devices = await join(edits)
      // Here the group's value counts, not the later one, so the newcomer is the one to be told
      // what they brought.
      expect(devices.map(({ data }) => read(data))).toEqual([left[0], left[0]])
      expect(devices.map(noticesOf)).toEqual([[], [said[1]]])
    }))
}

const task = (id: string, text: string) => (data: PlannerDraft) =>
  extSet(data, NS, id, { k: 'task', in: LIST, text, mark: 0, row: 0, t: TIME })
/**
 * A copy of the rent under another id: the two new payments differ from it, and from each other,
 * in their names alone.
 */
const payment = (id: string, name: string) => (data: PlannerDraft) =>
  setLedgerRecord(data, id, { ...ledgerRecord(data as PlannerData, RENT), name })
const removeRent: Edit = (data) => removeLedgerRecord(data, RENT)

/**
 * `all` is of an open type because it may also hold a matcher of the test library instead of a
 * plain value.
 */
const both: Record<string, Omit<Case, 'left' | 'said'> & { readonly all: unknown }> = {
  'lines of a list page': {
    // Both lines are entered at row 0, and one of them has to move to row 1. The same order is
    // expected whoever was first, so it must not hang on the time of the edits.
    read: (data) => insertTasksOf(data, LIST).map(({ row, text }) => `${row} ${text}`),
    edits: [task(bookId(74), 'nails'), task(bookId(75), 'rice')],
    all: ['0 nails', '1 rice', '5 eggs 6'],
  },
  'payments of their own': {
    // The matcher below leaves the order of the payments open; it asks only that the three names
    // are there.
    read: (data) => collectLedgerPages(data).subs.map(({ name }) => name),
    edits: [payment(bookId(76), '물'), payment(bookId(77), '가스')],
    all: expect.arrayContaining(['가스', '물', '월세']),
  },
  'the budget and the colour of a category': {
    read: food,
    edits: [category({ op: 'budget', i: 0, b: 5000 }), category({ op: 'color', i: 0, color: 'green' })],
    all: ['식비', 5000, 'green'],
  },
  'an amount of a payment that the other one deletes': {
    read: payments,
    edits: [rent({ amt: 350_000_00 }), removeRent],
    all: ['35000000 m25'],
  },
}
for (const [what, { read, edits, all }] of Object.entries(both))
  test.each([false, true])(`two who enter ${what} apart keep both (the other way round: %s)`, (isTurned) =>
    repeatably(1, MS_PER_TURN, async () => {
      // Turned round, the deletion comes before the change of the amount instead of after it. The
      // payment must stay in either case, so the later edit does not simply win here.
      const devices = await meet('apart', isTurned ? [edits[1], edits[0]] : edits)
      expect(devices.map(({ data }) => read(data))).toEqual([all, all])
      expect(devices.map(noticesOf)).toEqual([[], []])
    }),
  )

test.each<[CategoryOp]>([[{ op: 'delete', i: 0 }], [{ op: 'rename', i: 0, name: '식사' }]])(
  'a budget that goes with its category is told of, unless whoever did that had seen it (%o)',
  (op) =>
    repeatably(1, MS_PER_TURN, async () => {
      const edits = [category({ op: 'budget', i: 0, b: 5000 }), category(op)] as const
      // The notice names the category as it was when the budget was entered, also where the other
      // device has renamed it since.
      expect((await meet('apart', edits)).map(noticesOf)).toEqual([['식비 달 예산 50원'], []])
      expect((await meet('one after the other', edits)).map(noticesOf)).toEqual([[], []])
    }),
)

/**
 * Deleting one of n categories leaves n - 1, and the one added then stands last, at index n - 1.
 * That is where the colour goes.
 */
const END = DEFAULT_LEDGER_CATEGORIES.ko.length - 1
test.each<[how: string, ops: CategoryOp[], now: unknown[]]>([
  [
    'renamed there and back',
    [
      { op: 'rename', i: 0, name: '밥' },
      { op: 'budget', i: 0, b: 9000 },
      { op: 'rename', i: 0, name: '식비' },
      { op: 'color', i: 0, color: 'green' },
    ],
    ['식비', 9000, 'green'],
  ],
  [
    'deleted and added again',
    [
      { op: 'delete', i: 0 },
      { op: 'add', name: '식비' },
      { op: 'color', i: END, color: 'green' },
    ],
    ['식비', null, 'green'],
  ],
])('a category that is %s has nothing of the earlier one of its name', async (_, ops, now) => {
  const { devices } = await groupOf(2)
  // A budget of 5000 comes first in both rows, and is what must not return: the first row ends
  // with its own 9000, the second with none. Syncing after each step lets the other device see the
  // name go and come back, not just the outcome.
  for (const op of [{ op: 'budget', i: 0, b: 5000 } as const, ...ops]) {
    devices[0].edit(category(op))
    await syncAll(devices)
  }
  // Read by name, as the place in the list changes. A second category of that name would add an
  // entry and fail the comparison.
  const named = ({ data }: TestDevice) =>
    ledgerCategoriesOf(ledgerConfigOf(data), 'ko').flatMap(({ name, budget, color }) =>
      name === '식비' ? [[name, budget, color]] : [],
    )
  expect(devices.map(named)).toEqual([[now], [now]])
})

test('a first budget that was taken back does not return with the next', async () => {
  const { devices } = await groupOf(2)
  const [one] = devices
  one.edit(config({ wb: 100 }))
  await syncAll(devices)
  // The undo is synced before the next budget is set, so the other device has seen the 100 come
  // and go. At the end `wb` must be null on both, beside the new `mb` of 200.
  one.store.undo()
  await syncAll(devices)
  one.edit(config({ mb: 200 }))
  await syncAll(devices)
  expect(devices.map(({ data }) => settings(data))).toEqual(Array(2).fill([0, null, 200, null]))
})

test.each(seeds)('three who change categories and a payment, also offline, end up with the same (seed %i)', (seed) =>
  repeatably(seed, MS_PER_TURN, async () => {
    // The choices of devices, changes and waits are drawn from this one source, so a seed that
    // fails can be run again. Adding or moving a draw gives the seeds other runs.
    const { below, pick, chance } = randomOf(seed)
    const { devices } = await groupOf(3, { 1: plannerWith('home', begin) }, live)
    for (let step = 1; step <= 20; step++) {
      const device = pick(devices)!
      // About three steps in ten touch the line, and half of these set it up, so edits pile up
      // offline for stretches of varying length.
      if (chance(0.3)) device.line.setUp(chance(0.5))
      // Now and then a device begins anew in the middle; what it holds is saved first.
      if (chance(0.1)) {
        await device.store.saveNow()
        await device.start()
      }
      const i = below(3)
      // The list is built in full at each step, so the numbers for the changes that are not picked
      // are drawn as well.
      const change = pick([
        category({ op: 'budget', i, b: below(3) * 1000 * step }),
        category({ op: 'color', i, color: pick(['green', 'red', 'blue'])! }),
        category({ op: 'rename', i, name: `name ${step}` }),
        category({ op: 'delete', i }),
        category({ op: 'add', name: `new ${step}` }),
        rent({ amt: 100 * step }),
        rent({ every: 'w', on: 1 + below(7) }),
        rent({ every: 'm', on: 10 + below(18) }),
      ])!
      device.edit(change)
      // The short wait lets edits follow each other before the engine's default delay of 400 ms
      // for a push has passed; the long one leaves time for it.
      await wait(pick([30, 1500])!)
    }
    for (const { line } of devices) line.setUp(true)
    await wait(8000)
    await syncAll(devices, 3)
    await wait(3000)
    const [one, ...others] = devices.map(({ data }) => [ledgerCategoriesOf(ledgerConfigOf(data), 'ko'), payments(data)])
    // Which edit wins is not asked here, only that the three agree.
    expect(others).toEqual([one, one])
    // No change in this run adds or deletes a payment, so more than one, or none, would come from
    // the merging.
    expect(one![1]).toHaveLength(1)
  }),
)
