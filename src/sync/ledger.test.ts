// Two who keep one ledger: its categories, its regular payments, its budgets and its notes. The links of a day are such a list, too.
import { afterEach, expect, test } from 'vitest'
import { editDayRecord } from '../core/edits/day.ts'
import { saveLedgerConfig, setLedgerRecord } from '../core/inserts/fields.ts'
import { ledgerRowFields } from '../core/inserts/kinds.ts'
import { type CategoryOp, findCategory, ledgerCategoriesOf, ledgerCategoryOp } from '../core/ledger/categories.ts'
import { settingsOfFirstAmount } from '../core/ledger/own-language.ts'
import {
  ledgerConfigOf,
  ledgerMonthKey,
  ledgerRecord,
  type MonthChange,
  noteLines,
  parseLedgerMonth,
  writeLedgerMonth,
} from '../core/ledger/records.ts'
import { moveRowPatch } from '../core/ledger/rows.ts'
import { DEFAULT_LEDGER_CATEGORIES } from '../core/ledger/words.ts'
import { editDayLink, storedDayLinks } from '../core/links/day-links.ts'
import { extPatch, extRecord, extRemove, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord } from '../core/records/types.ts'
import { emptyPlannerData } from '../core/records/planner.ts'
import type { Language } from '../core/texts/translate.ts'
import { insertEditKey } from '../store/edit-keys.ts'
import { bookId } from '../store/testing.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

afterEach(endDevices)

/**
 * Every ledger setting and month below is written with this one time, so it cannot tell which of
 * two changes came later. Where the order matters, a test shifts `aheadMs` of its devices instead.
 */
const TIME = '2026-03-02T09:00:00Z'
const DAY = '2026-03-02'
const MONTH = ledgerMonthKey('2026-03')

const categories = ({ data }: TestDevice, language: Language = 'en') =>
  ledgerCategoriesOf(ledgerConfigOf(data), language)
/**
 * The position `i` of an op counts in the list as this device sees it at that moment, in the given
 * language. The op is applied to that list first, and the resulting `cl` alone goes into the
 * config, so two calls in a row build on each other.
 */
function change(device: TestDevice, op: CategoryOp, language?: Language): void {
  const { cl } = ledgerCategoryOp(categories(device, language), op)
  device.edit((data) => saveLedgerConfig(data, { cl }, TIME))
}
const month = (device: TestDevice, op: MonthChange) =>
  device.edit((data) => setLedgerRecord(data, MONTH, writeLedgerMonth(ledgerRecord(device.data, MONTH), op, TIME)))

/**
 * Both devices put their link at the same position 0 of the day, so after a time apart the two
 * additions compete for one place.
 */
const link = (device: TestDevice, address: string) =>
  device.edit((data) => editDayLink(data, DAY, device.store.getState().day(DAY), 'daily', 0, address, 1))

/** Both are offline, and `restarts` ends their programs before they meet. */
async function apart(devices: readonly TestDevice[], act: () => void, restarts = false): Promise<void> {
  for (const device of devices) device.line.setUp(false)
  // The closed lines have to be noticed before anybody writes, or the first edits could still slip
  // through to the other device.
  await settleLines()
  act()
  for (const device of restarts ? devices : []) {
    // The save comes before the new start, so that the edits are in what the next program reads.
    // The sync runs while the line is still down, so it cannot deliver them early.
    await device.store.saveNow()
    await device.run('sync.now', {})
    await device.start()
  }
  for (const device of devices) device.line.setUp(true)
  await syncAll(devices, 3)
}

test.each([false, true])('what two change apart in a ledger is all there (restarts: %s)', async (restarts) => {
  const { devices } = await groupOf(2, { 1: emptyPlannerData() })
  const [one, other] = devices
  // This change is synced before the two part, so both own a stored list and mean the same
  // category by the same position. 'water' is ticked here too: when the other device toggles it
  // again later, that unticks it, which is why the month ends with 'phone' and 'rent' alone.
  change(one, { op: 'add', name: 'Rent' })
  month(one, { toggle: 'water' })
  await syncAll(devices)
  // `before[0]` is the category that the other device deletes. `before[1]` gets the budget,
  // because the first device still counts with the deleted one in its list: there `i: 1` means
  // `before[1]`, although the other device has it at 0 by then.
  const before = categories(one).map(({ name }) => name)
  await apart(
    devices,
    () => {
      change(one, { op: 'add', name: 'Flowers' })
      change(other, { op: 'add', name: '청첩장' })
      change(other, { op: 'delete', i: 0 })
      change(one, { op: 'budget', i: 1, b: 5000 })
      month(one, { toggle: 'rent' })
      month(other, { toggle: 'phone', mb: 90_000 })
      month(other, { toggle: 'water' })
      month(one, { next: 'less coffee' })
      month(other, { next: '\n꽃값 남기기' })
      link(one, 'flowers.example')
      link(other, 'hall.example')
    },
    restarts,
  )
  const [mine, theirs] = devices.map((device) => categories(device).map(({ name, budget }) => [name, budget]))
  // First both devices must show the same list in the same order. The content is then compared
  // sorted, since it is left open which of the two new names stands first.
  expect(mine).toEqual(theirs)
  expect(mine!.toSorted()).toEqual(
    [...before.slice(1), 'Flowers', '청첩장'].map((name) => [name, name === before[1] ? 5000 : null]).toSorted(),
  )
  for (const { data } of devices) {
    const { next, ...rest } = parseLedgerMonth(ledgerRecord(data, MONTH))
    expect(rest).toEqual({ paid: ['phone', 'rent'], mb: 90_000 })
    // The second note was written with a line break before it, on a device that did not know the
    // first one. The joined text must give two lines and no empty one.
    expect(noteLines(next)).toEqual(['less coffee', '꽃값 남기기'])
    expect(storedDayLinks(data, DAY)!.map(({ u }) => u)).toEqual(
      expect.arrayContaining(['flowers.example', 'hall.example']),
    )
  }
})

test.each([0, 1] as const)(
  'a category that is renamed apart keeps its place (%s changes the list last)',
  async (last) => {
    const { devices } = await groupOf(2, { 1: emptyPlannerData() })
    const [one, other] = devices
    // Two renames in a row, so the name that counts is the second, and 'Rides' must not turn up as
    // a category of its own.
    const rename = () => ['Rides', 'Bus'].forEach((name) => change(one, { op: 'rename', i: 1, name }))
    const add = () => change(other, { op: 'add', name: 'Flowers' })
    // A synced budget gives both devices a stored list before they part. What happens when neither
    // has stored one is the matter of the next test.
    change(one, { op: 'budget', i: 0, b: 5000 })
    await syncAll(devices)
    // `last` is the number of the device that changes its list last: with 1 the rename by the
    // first device runs before the other adds 'Flowers', with 0 after it. The result has to be the
    // same, with 'Bus' on the second place and 'Flowers' at the end.
    await apart(devices, () => (last ? [rename, add] : [add, rename]).forEach((act) => act()))
    const [food, , ...rest] = DEFAULT_LEDGER_CATEGORIES.en
    for (const device of devices)
      expect(categories(device).map(({ name }) => name)).toEqual([food, 'Bus', ...rest, 'Flowers'])
  },
)

test('the first list of categories that one stores takes back nothing of what the other changed before', async () => {
  const { devices } = await groupOf(2, { 1: emptyPlannerData() })
  const [one, other] = devices
  // Neither device has stored a list yet, so both begin from the usual one. Three changes by one
  // and an addition by the other make the usual number, plus two added, minus one deleted, so one
  // more than usual. A list stored as a whole over the other would lose one side's changes.
  await apart(devices, () => {
    change(one, { op: 'add', name: 'Flowers' })
    change(one, { op: 'budget', i: 0, b: 5000 })
    change(one, { op: 'delete', i: 1 })
    change(other, { op: 'add', name: '청첩장' })
  })
  const usual = DEFAULT_LEDGER_CATEGORIES.en
  for (const device of devices) {
    expect(categories(device).map(({ name }) => name)).toEqual(expect.arrayContaining(['Flowers', '청첩장']))
    expect(categories(device)).toHaveLength(usual.length + 1)
    expect(categories(device)[0]).toMatchObject({ name: usual[0], budget: 5000 })
  }
})

// The names after the op are what remains of the second category: 'Rides' after the rename,
// nothing after the deletion. They are spread into the expected list between the first category
// and 'Home'.
test.each<[CategoryOp, ...string[]]>([[{ op: 'rename', i: 1, name: 'Rides' }, 'Rides'], [{ op: 'delete', i: 1 }]])(
  'the first change to the usual categories counts where the other makes one, too (%o)',
  async (op, ...left) => {
    const { devices } = await groupOf(2, { 1: emptyPlannerData() })
    const [one, other] = devices
    await apart(devices, () => {
      change(one, op)
      change(other, { op: 'rename', i: 2, name: 'Home' })
    })
    const [food, , , ...rest] = DEFAULT_LEDGER_CATEGORIES.en
    for (const device of devices)
      expect(categories(device).map(({ name }) => name)).toEqual([food, ...left, 'Home', ...rest])
  },
)

const nine = DEFAULT_LEDGER_CATEGORIES
/**
 * Rows at the same position of the two usual lists are one category: a Korean rename at 1 replaces
 * the English name at 1, and a Korean deletion at 2 removes the English row at 2. If both change
 * the same row, nothing is dropped, so position 0 leaves two rows, the Korean name with its budget
 * and 'Meals', and the list is one longer.
 */
const inTwoLanguages: Record<string, { ko?: CategoryOp[]; en?: CategoryOp[]; left: readonly string[] }> = {
  'both add one': {
    ko: [{ op: 'add', name: '꽃' }],
    en: [{ op: 'add', name: 'Rent' }],
    left: [...nine.en, '꽃', 'Rent'],
  },
  'one is renamed in Korean, one has a budget in English': {
    ko: [{ op: 'rename', i: 1, name: '버스' }],
    en: [{ op: 'budget', i: 0, b: 5000 }],
    left: nine.en.with(1, '버스'),
  },
  'one is deleted in Korean, one is renamed in English': {
    ko: [{ op: 'delete', i: 2 }],
    en: [{ op: 'rename', i: 1, name: 'Rides' }],
    left: nine.en.with(1, 'Rides').toSpliced(2, 1),
  },
  'both change the same one': {
    ko: [{ op: 'budget', i: 0, b: 5000 }],
    en: [{ op: 'rename', i: 0, name: 'Meals' }],
    left: [nine.ko[0]!, 'Meals', ...nine.en.slice(1)],
  },
}
for (const [what, { ko = [], en = [], left }] of Object.entries(inTwoLanguages))
  test.each([0, 1])(`two languages make one list of categories: ${what} (%s stores its list first)`, async (first) => {
    // The third device writes nothing and just receives, yet it has to end with the same list as
    // the two who wrote.
    const { devices } = await groupOf(3, { 1: emptyPlannerData() })
    const [one, other] = devices
    await apart(devices, () => {
      const acts = [() => ko.forEach((op) => change(one, op, 'ko')), () => en.forEach((op) => change(other, op, 'en'))]
      for (const act of first ? acts.toReversed() : acts) {
        act()
        // All clocks move on together, by a second after each act, so the two lists have clearly
        // different times while no device is ahead of another.
        for (const device of devices) device.aheadMs += 1000
      }
    })
    const lists = devices.map((device) => categories(device).map(({ name }) => name))
    expect(lists.map((list) => list.toSorted())).toEqual(lists.map(() => left.toSorted()))
    expect(lists).toEqual(lists.map(() => lists[0]))
    // A row keeps what was written there.
    expect(devices.map((device) => findCategory(categories(device), '문화')?.name)).toEqual(lists.map(() => 'Culture'))
  })

// `first` is who reconnects first, `laterMs` how long after the first writer the second one
// writes, and `fastMs` how far the first writer's clock is wrong. With 60_000 and 600_000 the
// first writes at +600 s by its own clock and the second at +60 s by its own, so the plain times
// name the wrong one as first. The true first must still win.
test.each([
  { first: 0, begins: 'en', laterMs: 60_000 },
  { first: 1, begins: 'en', laterMs: 60_000 },
  { first: 0, begins: 'en', laterMs: 300 },
  { first: 0, begins: 'ko', laterMs: 300 },
  { first: 0, begins: 'en', laterMs: 60_000, fastMs: 600_000 },
  { first: 1, begins: 'ko', laterMs: 60_000, fastMs: 600_000 },
] satisfies { first: number; begins: Language; laterMs: number; fastMs?: number }[])(
  'a ledger keeps the currency and the categories with which it was first written, and who has begun it in others is told (%o)',
  async ({ first, begins, laterMs, fastMs = 0 }) => {
    const { devices: both } = await groupOf(2, { 1: emptyPlannerData() })
    // The order is turned round for Korean, so `one` is the earlier writer in each case, but not
    // the same member of the group. `first` counts in this turned order as well.
    const devices = begins === 'ko' ? both.toReversed() : both
    const [one, other] = devices as [TestDevice, TestDevice]
    const [early, late] = begins === 'ko' ? (['ko', 'en'] as const) : (['en', 'ko'] as const)
    const settle = (device: TestDevice, language: Language) =>
      device.edit((data) => saveLedgerConfig(data, settingsOfFirstAmount(data, language)!, TIME))
    const [kept, changed] = begins === 'ko' ? ['KRW', 'USD'] : ['USD', 'KRW']
    const currencies = () => devices.map(({ data }) => ledgerConfigOf(data).cur)
    const told = () => devices.map(({ store }) => store.getState().notices.length)
    // Its clock is wrong, and the other one has heard of that.
    one.aheadMs = fastMs
    one.edit((data) => editDayRecord(data, '2026-03-02', (day) => void (day.comment = 'rice')))
    await syncAll(devices)
    for (const { line } of devices) line.setUp(false)
    await settleLines()
    settle(one, early)
    for (const device of devices) device.aheadMs += laterMs
    settle(other, late)
    await settleLines()
    // The first device to return syncs alone while the other is still offline. With `first: 1` the
    // later settings reach the server before the earlier ones, and still have to give way.
    for (const device of first ? devices.toReversed() : devices) {
      device.line.setUp(true)
      await syncAll([device], 2)
    }
    await syncAll(devices, 3)
    // The one who began second has lost their currency and gets one notice; the earlier writer
    // gets none.
    expect([currencies(), told()]).toEqual([
      [kept, kept],
      [0, 1],
    ])
    for (const device of devices)
      expect(categories(device).map(({ name }) => name)).toEqual(DEFAULT_LEDGER_CATEGORIES[begins])
    // A currency that somebody changes on purpose later does count for both. The notice moves with
    // it: the one who changed it has none left, and the other now has one.
    other.edit((data) => saveLedgerConfig(data, { cur: changed }, TIME))
    await syncAll(devices, 2)
    expect([currencies(), told()]).toEqual([
      [changed, changed],
      [1, 0],
    ])
  },
)

const SHEET = bookId(70)
const SHEETS = 'ins-2026-03'
const lunch = { li0: 'Lunch', lc0: 'Food', la0: '12.00', lk0: 'e' }
/**
 * Every field name of row 0 with the value undefined. As a patch, that takes the whole row out of
 * the sheet.
 */
const withoutRow = Object.fromEntries(ledgerRowFields(0).map((name) => [name, undefined]))
/**
 * In `left`, an empty string stands for a field that is empty or absent, and fields not named
 * there are not compared. A moved amount has to be in `la3` and gone from `la0`; were it in both,
 * it would count twice.
 */
const meanwhile: readonly [what: string, patch: (sheet: ExtRecord) => ExtRecord, left: ExtRecord][] = [
  ['a row that somebody clears comes back whole', () => withoutRow, { ...lunch, li0: 'Lunch with Anna' }],
  [
    'an amount that somebody takes out stays out',
    () => ({ la0: undefined }),
    { ...lunch, li0: 'Lunch with Anna', la0: '' },
  ],
  ['an amount that somebody moves counts once', (sheet) => moveRowPatch(sheet, 0, 3)!, { la3: '12.00', la0: '' }],
]
const orders = [
  { first: 0, restarts: false },
  { first: 1, restarts: false },
  { first: 0, restarts: true },
  { first: 1, restarts: true },
]
for (const [what, patch, left] of meanwhile)
  test.each(orders)(
    `${what} where another adds words to its row ($first is back first, restarts: $restarts)`,
    async (how) => {
      const { devices } = await groupOf(2, { 1: emptyPlannerData() })
      const [one, other] = devices
      one.edit((data) =>
        extSet(data, SHEETS, SHEET, { k: 'ledger', at: `d:${DAY}`, pos: 'after', ...lunch, li1: 'Tea' }),
      )
      await syncAll(devices)
      for (const device of devices) device.line.setUp(false)
      await settleLines()
      // Both patches start from the same synced sheet, and both lines are down, so neither writer
      // can know of the other's change.
      one.edit((data) => extPatch(data, SHEETS, SHEET, patch(extRecord(data, SHEETS, SHEET)!)))
      other.edit((data) => extPatch(data, SHEETS, SHEET, { li0: 'Lunch with Anna' }))
      for (const device of how.restarts ? devices : []) {
        await device.store.saveNow()
        await device.run('sync.now', {})
        await device.start()
      }
      for (const device of how.first ? [other, one] : [one, other]) {
        device.line.setUp(true)
        await syncAll([device], 2)
      }
      await syncAll(devices, 3)
      for (const { data } of devices) {
        const sheet = extRecord(data, SHEETS, SHEET)!
        expect(Object.fromEntries(Object.keys(left).map((name) => [name, sheet[name] ?? '']))).toEqual(left)
      }
    },
  )

test.each([0, 1, 2, 3, 4, 5])(
  'a row that somebody clears while another writes in it keeps its amount (after %s letters)',
  async (after) => {
    const { devices } = await groupOf(2, { 1: emptyPlannerData() })
    const [one, other] = devices
    one.edit((data) => extSet(data, SHEETS, SHEET, { k: 'ledger', at: `d:${DAY}`, pos: 'after', ...lunch, li1: 'Tea' }))
    await syncAll(devices)
    other!.focus(insertEditKey(SHEET, 'li0'))
    const added = ' with Anna'
    for (let letters = 1; letters <= added.length; letters++) {
      other!.edit((data) => extPatch(data, SHEETS, SHEET, { li0: `Lunch${added.slice(0, letters)}` }))
      // With `after` 2, the row is cleared right after the other has written 'Lunch w', with no
      // wait between, so the two changes cross. The remaining letters are then typed into a row
      // that somebody else has taken away.
      if (letters === after) one.edit((data) => extPatch(data, SHEETS, SHEET, withoutRow))
      await settleLines(3)
    }
    await syncAll(devices, 3)
    for (const { data } of devices)
      expect(extRecord(data, SHEETS, SHEET)).toMatchObject({ ...lunch, li0: 'Lunch with Anna' })
  },
)

test.each(['clears', 'moves'])(
  'what somebody goes on with in a row stays there, while another %s that and a row above reads the same',
  async (how) => {
    const { devices } = await groupOf(2, { 1: emptyPlannerData() })
    const [one, other] = devices
    const rows = { li0: 'Soap bar', la0: '5.00', li1: 'Soap', la1: '9.00' }
    one.edit((data) => extSet(data, SHEETS, SHEET, { k: 'ledger', at: `d:${DAY}`, pos: 'after', ...rows }))
    await syncAll(devices)
    other.focus(insertEditKey(SHEET, 'li1'))
    const write = async (li1: string) => {
      other.edit((data) => extPatch(data, SHEETS, SHEET, { li1 }))
      await settleLines()
    }
    // After the third text, row 1 reads 'Soap bar' just like row 0. Finding the row again by its
    // words alone could now hit the wrong one, with 5.00 instead of 9.00.
    for (const text of ['Soap b', 'Soap ba', 'Soap bar']) await write(text)
    // The sheet is read after the typing, so the move takes along the text as it stands by now.
    const sheet = extRecord(one.data, SHEETS, SHEET)!
    const cleared = Object.fromEntries(ledgerRowFields(1).map((name) => [name, undefined]))
    one.edit((data) => extPatch(data, SHEETS, SHEET, how === 'clears' ? cleared : moveRowPatch(sheet, 1, 3)!))
    await settleLines(60)
    for (const text of ['Soap bars', 'Soap bars, 20']) await write(text)
    other.focus(null)
    await syncAll(devices, 3)
    const left = devices.map(({ data }) => {
      const { li0, la0, ...rest } = extRecord(data, SHEETS, SHEET)!
      // Rows 1 to 3 are gathered without their empty cells, because it does not matter in which of
      // them the row ends. Row 0 is listed unfiltered, so a loss there shows as well.
      return [li0, la0, ...[1, 2, 3].flatMap((row) => [rest[`li${row}`], rest[`la${row}`]]).filter(Boolean)]
    })
    expect(left).toEqual(devices.map(() => ['Soap bar', '5.00', 'Soap bars, 20', '9.00']))
  },
)

for (const [what, patch, left] of [
  ['an amount', { la0: '15.00' }, { li0: 'Lunch', la0: '15.00', li1: 'Tea' }],
  ['an item', { li0: 'Lunch with Anna' }, { li0: 'Lunch with Anna', la0: '12.00', li1: 'Tea' }],
] as const)
  test(`a deleted sheet comes back whole, with each row once, for ${what} that is corrected where it still shows`, async () => {
    const { devices } = await groupOf(2, { 1: emptyPlannerData() })
    const [one, other] = devices
    one.edit((data) => extSet(data, SHEETS, SHEET, { k: 'ledger', at: `d:${DAY}`, pos: 'after', ...lunch, li1: 'Tea' }))
    await syncAll(devices)
    // What it cannot store, it does not show.
    one.fate = (written) => (written === 'database' ? 'fails' : 'lands')
    one.edit((data) => editDayRecord(data, DAY, (day) => void (day.comment = 'rain')))
    await one.store.saveNow()
    other.edit((data) => extRemove(data, SHEETS, SHEET))
    await settleLines()
    // This has to hold for the test to mean anything: the sheet is deleted on the other device and
    // still shown here, so the correction below is made in something that is already gone.
    expect(extRecord(one.data, SHEETS, SHEET)).toBeTruthy()
    one.edit((data) => extPatch(data, SHEETS, SHEET, patch))
    await settleLines()
    one.fate = () => 'lands'
    await syncAll(devices, 3)
    for (const { data } of devices) {
      // Filled item and amount cells of every row are collected, not just the expected ones, so a
      // row that came back twice would show up as extra entries.
      const rows = Object.entries(extRecord(data, SHEETS, SHEET) ?? {}).filter(
        ([name, text]) => /^l[ia]/.test(name) && text,
      )
      expect(Object.fromEntries(rows)).toEqual(left)
    }
  })
