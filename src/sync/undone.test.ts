// What is taken back where several devices write: all that was deleted is there again, and nothing goes but what the person did last.
import { afterEach, expect, test } from 'vitest'
import { isRecord } from '../core/base/json.ts'
import { editDayRecord, setCommentIn } from '../core/edits/day.ts'
import { redateDay } from '../core/edits/redate.ts'
import { clearInsertRow } from '../core/inserts/fields.ts'
import { insertTasksOf, writeInsertTask } from '../core/inserts/insert-tasks.ts'
import { LEDGER_ROWS } from '../core/inserts/kinds.ts'
import { deleteInsertPage, listInsertPages } from '../core/inserts/pages.ts'
import { applyEntry } from '../core/journal/apply.ts'
import { makeEntry } from '../core/journal/entry.ts'
import { ledgerRowsOf, rowsBelow, SHEET_ROWS } from '../core/ledger/rows.ts'
import { applyMonthPlanPatch, type MonthPlanOp, monthPlanOf, monthPlanPatch } from '../core/month-plan/plan.ts'
import { extPatch, extRecord, extRemove, extSet } from '../core/records/ext-bag.ts'
import { libraryToText } from '../core/records/library.ts'
import type { PlannerData, PlannerDraft } from '../core/records/types.ts'
import { taskEditKey } from '../store/edit-keys.ts'
import { everyKind } from '../store/history/testing.ts'
import { bookId } from '../store/testing.ts'
import { longTexts } from './long-texts.ts'
import { onDay } from './moving-pages.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

// The tests build groups of devices with groupOf, let one device write or delete, often let
// another write in the same place, and then take the first change back and compare what the
// devices hold. open supplies a pair with the large planner, and bringBack a pair of which one was
// cut off during the deletion. The other helpers make edits to feed in or turn a planner into text
// that can be compared. Each test makes its own devices, so only constants are shared.
afterEach(endDevices)

type Edit = (data: PlannerDraft) => unknown

const { entry, text } = everyKind
const [DAY, LATER] = ['2026-03-02', '2026-03-09']

/**
 * The pattern is anchored at both ends and so takes whole field names: li0 and t3 pass, while la0,
 * lk1 and id do not. The amounts of a ledger are therefore neither written on by writeOn nor taken
 * out one by one in removals.
 */
const WORDS = /^(?:text|title|cue|sum|cap|name|one|next|goal|review|comment|dt|li\d+|[tcd]\d+)$/
const hasWords = ([name, value]: [string, unknown]) => WORDS.test(name) && typeof value === 'string' && value !== ''
/**
 * Gives back only the changed fields, so that the result serves as a patch: { k: 'ledger', li0:
 * 'rice', la0: '12' } becomes { li0: 'rice 더' }, and k and la0 stay as they are.
 */
const withMore = (record: object) =>
  Object.fromEntries(Object.entries(record).flatMap((each) => (hasWords(each) ? [[each[0], `${each[1]} 더`]] : [])))

/** Adds a word to every text. */
function writeOn(data: PlannerDraft): void {
  for (const day of Object.keys(data.days))
    editDayRecord(data, day, (record) => {
      // withMore looks only at the top level of a record, where a list is not a string, so the
      // lines of the three lists have to be handed over one by one.
      for (const each of [record, ...record.tasks, ...record.notes, ...record.ddays])
        Object.assign(each, withMore(each))
    })
  for (const week of Object.values(data.weeks)) Object.assign(week, withMore(week))
  for (const [ns, records] of Object.entries(data.ext))
    for (const [id, record] of Object.entries(records)) extPatch(data, ns, id, withMore(record))
}

/** Two devices with a planner of every kind of record, in which both have written. */
async function open(): Promise<readonly [TestDevice, TestDevice, ...TestDevice[]]> {
  const { devices } = await groupOf(2, {}, ({ files }, at) => {
    // Only the first device, at 0, is given the files. The second has to get the planner through
    // the group.
    if (at) return
    files.set(entry.id, text)
    files.set('library', libraryToText({ books: [entry], activeID: entry.id, sampleSeeded: true }))
  })
  // One device after the other, with a sync in between, so that the second writes on after the
  // words of the first instead of at the same time.
  for (const device of devices) {
    await device.store.activate(entry.id)
    device.edit(writeOn)
    await syncAll(devices)
  }
  return devices
}

/** Each value with its place. What stands in a list is known by its id. */
function valuesIn(value: unknown, at = ''): string[] {
  // An empty text gives no line, so it compares as equal to a missing field. A null does give one.
  if (typeof value !== 'object' || value === null) return value === '' ? [] : [`${at} ${String(value)}`]
  // A task { id: 7, text: 'rice' } gives '/days/2026-03-02/tasks/7/text rice' whatever its index
  // is. The order within a list is thus not compared; the pens have a test of their own for that.
  return Object.entries(value).flatMap(([name, each]) =>
    valuesIn(each, `${at}/${isRecord(each) && 'id' in each ? String(each.id) : name}`),
  )
}
/**
 * Sorted, because a key that is deleted and set again moves to the end of its object, though
 * nothing that was written has changed.
 */
const written = ({ data: { days, weeks, ext, prefs } }: TestDevice) => valuesIn({ days, weeks, ext, prefs }).sort()

/** Everything that can be missing: each record, what it says, and each line of a day. */
function* removals({ days, weeks, ext, prefs }: PlannerData): Generator<(data: PlannerDraft) => unknown> {
  // The edits remember names and indexes from the data handed in, but work on the draft they are
  // given later. An index still means the same line only if the removals before it have been
  // undone.
  for (const [ns, records] of Object.entries(ext)) {
    for (const [id, record] of Object.entries(records)) {
      yield (data) => extRemove(data, ns, id)
      for (const name of Object.keys(record))
        if (WORDS.test(name)) yield (data) => extPatch(data, ns, id, { [name]: null })
    }
    // Takes out all records of a namespace in a single edit, so that one undo has to bring back
    // several.
    yield (data) => Object.keys(records).forEach((id) => extRemove(data, ns, id))
  }
  // A day goes once as a whole and then line by line: with two tasks, one note and no D-day that
  // makes four edits.
  for (const [day, record] of Object.entries(days)) {
    yield (data) => delete data.days[day]
    for (const list of ['tasks', 'notes', 'ddays'] as const)
      for (const at of record[list].keys())
        yield (data) => editDayRecord(data, day, (draft) => void draft[list].splice(at, 1))
  }
  for (const week of Object.keys(weeks)) yield (data) => delete data.weeks[week]
  for (const at of prefs.ddays.keys()) yield (data) => data.prefs.ddays.splice(at, 1)
}

test('Ctrl+Z brings back whatever was taken out', async () => {
  const devices = await open()
  const [one, other] = devices
  const before = written(one)
  // Array.from runs the generator to its end before the first act, so all removals are drawn from
  // the starting state.
  const acts = [
    () => one.store.skipDay(DAY),
    ...listInsertPages(one.data).map(
      ({ id }) =>
        () =>
          one.edit((data) => deleteInsertPage(data, id)),
    ),
    ...Array.from(removals(one.data), (remove) => () => one.edit(remove)),
  ]
  // The acts run one after another on the same devices, and each is compared with the first state,
  // so a loss shows in the round that caused it.
  for (const act of acts) {
    act()
    // Gives the deletion time to settle on the lines before undo, so that undo also has to deal
    // with a change the other device may already have.
    await settleLines(5)
    one.store.undo()
    await settleLines(5)
    expect(written(one)).toEqual(before)
  }
  await syncAll(devices)
  expect(written(other)).toEqual(before)
  // After a new start and another sync the deletions must not come back from anything that was
  // stored.
  for (const device of devices) await device.start()
  await syncAll(devices)
  expect(devices.map(written)).toEqual([before, before])
})

test('a page that was deleted before a restart comes back whole', async () => {
  const devices = await open()
  const [one] = devices
  const before = written(one)
  const pages = listInsertPages(one.data).map(({ id }) => id)
  for (const page of [null, ...pages]) {
    // Taken before the deletion, because makeEntry is given the planner as it was and as it is
    // now. Read afterwards, the two would be the same state.
    const { data } = one
    if (page) one.store.inserts.deletePage(entry.id, page)
    else one.store.skipDay(DAY)
    const work = { op: page ? 'delete' : 'skip', from: DAY, to: DAY } as const
    const made = makeEntry(work, data, one.data, 'E', '2026-03-02T09:00:00Z')!
    await syncAll(devices)
    await one.start()
    const applied = applyEntry(one.data, made, true)
    // If the result had no data, Object.assign would copy nothing, and the comparison below would
    // fail because the page is still gone.
    one.edit((draft) => void Object.assign(draft, (applied as { data: PlannerData }).data))
    await syncAll(devices)
    expect(devices.map(written)).toEqual([before, before])
  }
})

/** What a row was for and how much it was belong together, and so do the parts of a saved D-day. */
const whole = ['item of a ledger', 'saved D-day']
/**
 * Each kind of text is tested twice, the second time with the typing scope on another line when
 * undo is called.
 */
const firstWords = [...longTexts, ...oneLineTexts].flatMap((text) =>
  ['', ' from the next line'].map((from) => ({ ...text, from })),
)
for (const { what, write, read, from } of firstWords)
  test(`Ctrl+Z${from} takes back the first words of a ${what}, where another device has added some, and nothing older`, async () => {
    const { devices } = await groupOf(2)
    const [one, other] = devices
    const words = () => devices.map(({ data }) => read(data).trim())
    const older = () => one.data.days[LATER]?.comment
    // This older step marks a point in the history: the first undo must not reach it, and the loop
    // at the end stops when it is gone.
    one.edit((data) => setCommentIn(data, LATER, 'older'))
    // Read instead of assumed, since the expected text begins with whatever this kind holds before
    // the first word.
    const [before] = words()
    one.edit((data) => write(data, 'rice'))
    // The new task has the typing scope now, yet a single undo must still take back 'rice'.
    if (from) one.store.setTypingScope(taskEditKey(LATER, one.store.addTask(LATER, 5)))
    await settleLines()
    other.edit((data) => write(data, 'rice kimchi'))
    await settleLines()
    one.store.undo()
    await settleLines()
    // Where the parts belong together, 'rice kimchi' stays and one notice tells of it. Elsewhere
    // only 'rice' goes, without a notice: if nothing stood there before, 'kimchi' is left.
    const isTold = whole.includes(what)
    const left = isTold ? 'rice kimchi' : [before, 'kimchi'].join(' ').trim()
    expect([words(), older(), one.store.getState().notices.length]).toEqual([[left, left], 'older', Number(isTold)])
    one.store.redo()
    await settleLines()
    expect(words()).toEqual(['rice kimchi', 'rice kimchi'])
    // Goes on undoing until the older comment is gone too, which is the only end of this loop. The
    // word of the other device is no step of this history, so the text must be what the first undo
    // had left.
    while (older()) one.store.undo()
    expect(words()[0]).toBe(left)
  })

/** While the second device has no line, it writes on in what the first one deletes. */
async function bringBack(write: Edit, add: Edit, remove: Edit): Promise<readonly TestDevice[]> {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  one.edit(write)
  await syncAll(devices)
  // The line goes down before the second device writes and comes up after the deletion has been
  // synced, so neither knows of the other's change when it makes its own.
  other.line.setUp(false)
  await settleLines()
  other.edit(add)
  await other.store.saveNow()
  one.edit(remove)
  await one.sync()
  other.line.setUp(true)
  await syncAll(devices, 3)
  // The words of the second device have brought the text back by now. Undo has to see that and
  // must not put 'rice' beside 'rice kimchi'.
  one.store.undo()
  await syncAll(devices, 3)
  return devices
}

/** The second is deleted in the middle of a syllable, which the next key turns into another one. */
const growing = [
  ['rice', 'rice kimchi'],
  ['쌀 기', '쌀 김치'],
  ['쌀 ㄱ', '쌀 3 kg'],
] as const
for (const { what, write, read, remove } of [...longTexts, ...oneLineTexts])
  if (remove)
    test(`a deleted ${what} that words of another device have brought back stands there once after Ctrl+Z`, async () => {
      for (const [known, written] of growing) {
        // bringBack makes new devices for each pair of words, so no history carries over from one
        // pair to the next.
        const devices = await bringBack(
          (data) => write(data, known),
          (data) => write(data, written),
          remove,
        )
        expect(devices.map(({ data }) => read(data))).toEqual([written, written])
      }
    })

test('a ledger row that is deleted while somebody writes there stays once, with its amount, and no notice says that it is gone', async () => {
  for (const [known, written] of growing) {
    const { devices } = await groupOf(2)
    const [one, other] = devices
    const [ns, sheet] = ['ins-2026-03', bookId(70)]
    // Picks the fields of rows that hold something: li0 and la0 match, while k, at and pos do not.
    // A second copy of the row would show as extra keys.
    const rows = () =>
      Object.entries(extRecord(one.data, ns, sheet)!).filter(([name, value]) => /^l\w\d/.test(name) && value)
    one.edit((data) => extSet(data, ns, sheet, { k: 'ledger', at: `d:${DAY}`, pos: 'after', li0: known, la0: '30000' }))
    await syncAll(devices)
    // Nothing is awaited between this and the other device's edit, so that one writes in the row
    // before it can have heard of the deletion.
    one.edit((data) => clearInsertRow(data, sheet, 0))
    one.store.tellOfNewest(one.store.pushNotice({ level: 'info', message: 'Deleted' }), 'Deleted')
    other.edit((data) => extPatch(data, ns, sheet, { li0: written }))
    await settleLines(20)
    // The notice pushed above has to go by itself, for with the new words the row is there again.
    expect(one.store.getState().notices).toEqual([])
    one.store.undo()
    await syncAll(devices)
    expect(Object.fromEntries(rows())).toEqual({ li0: written, la0: '30000' })
  }
})

// The edits are a new row, another amount and longer words. What the other device wrote wins over
// what undo restores: with la1 '5' the page ends with Lunch 12 and Tea 5, not Tea 4.
test.each([{ li2: 'Bread', la2: '3' }, { la1: '5' }, { li0: 'Lunch with Anna' }])(
  'Ctrl+Z brings back all rows of a deleted ledger page of which %o had brought back one',
  async (row) => {
    const [ns, id] = ['ins-2026-03', bookId(70)]
    const rows = { li0: 'Lunch', la0: '12', li1: 'Tea', la1: '4' }
    const devices = await bringBack(
      (data) => extSet(data, ns, id, { k: 'ledger', at: `d:${DAY}`, pos: 'after', ...rows }),
      (data) => extPatch(data, ns, id, row),
      (data) => extRemove(data, ns, id),
    )
    for (const { data } of devices) expect(extRecord(data, ns, id)).toMatchObject({ ...rows, ...row })
  },
)

test('a ledger page that was deleted and is back stands there once with what somebody wrote on it meanwhile', async () => {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  const [ns, id] = ['ins-2026-03', bookId(70)]
  other.edit((data) => extSet(data, ns, id, { k: 'ledger', at: `d:${DAY}`, pos: 'after', li0: 'rice', la0: '12' }))
  await syncAll(devices)
  other.line.setUp(false)
  await settleLines()
  one.edit((data) => extRemove(data, ns, id))
  await settleLines()
  // Deletion and undo both happen while the other device has no line. Afterwards each writes on
  // from 'rice', one in front and one behind, and the merged row must hold both additions.
  one.store.undo()
  other.edit((data) => extPatch(data, ns, id, { li0: 'miso rice' }))
  one.edit((data) => extPatch(data, ns, id, { li0: 'rice kimchi' }))
  other.line.setUp(true)
  await syncAll(devices, 3)
  for (const { data } of devices) {
    const rows = ledgerRowsOf(extRecord(data, ns, id)!, null)
    // For an array toMatchObject also wants the same length, so a doubled row fails here just as a
    // lost word does.
    expect(rows).toMatchObject([{ name: 'miso rice kimchi', amount: '12' }])
  }
})

test('Ctrl+Z puts pens back into their order, though another device has added one', async () => {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  const order = () => devices.map(({ data }) => data.prefs.categories.map(({ id }) => id).join())
  const [before] = order()
  one.edit(({ prefs }) => void prefs.categories.reverse())
  await settleLines()
  other.edit(({ prefs }) => void prefs.categories.push({ ...prefs.categories[0]!, id: 70, name: 'choir' }))
  await settleLines()
  one.store.undo()
  await settleLines()
  // With pens 1, 2 and 3 the order becomes 3,2,1, then 3,2,1,70, and undo must make it 1,2,3,70.
  // Putting the old list back as it was would lose pen 70.
  expect(order()).toEqual(Array(2).fill(`${before},70`))
})

// The sheet starts with this many rows, counted from 0, and row 1 must come back at the given
// place. With 3 rows, 0 to 2 are in use, so it goes to 3. In a full sheet it goes to row 0 if that
// was cleared, and otherwise right behind the last one.
test.each([
  { what: 'the next free row', rows: 3, at: 3 },
  { what: 'a free row above', rows: SHEET_ROWS, cleared: 0, at: 0 },
  { what: 'a row below a full sheet, where it counts', rows: SHEET_ROWS, at: SHEET_ROWS },
])('a deleted row of a ledger comes back whole in $what, where somebody else has written in its place', async (way) => {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  const [sheet, ns] = [bookId(70), 'ins-2026-03']
  // entry(1, 'taxi', '9000') gives { li1: 'taxi', la1: '9000' }. Within this test the name hides
  // the planner entry from above.
  const entry = (row: number, item: string, amount: string) => ({ [`li${row}`]: item, [`la${row}`]: amount })
  const rows = Object.assign({}, ...rowsBelow(way.rows).map((row) => entry(row, `item ${row}`, `${row}00`)))
  // Row 1 also has lk1 and lp1, which must travel with it: in the first case they come back as lk3
  // and lp3.
  one.edit((data) =>
    extSet(data, ns, sheet, { k: 'ledger', at: `d:${DAY}`, pos: 'after', ...rows, lk1: 'i', lp1: 'red' }),
  )
  await syncAll(devices)
  one.edit((data) => clearInsertRow(data, sheet, 1))
  await settleLines()
  other.edit((data) => extPatch(data, ns, sheet, entry(1, 'taxi', '9000')))
  // Compared with undefined, because row 0 is a real row and would count as false.
  if (way.cleared !== undefined) other.edit((data) => clearInsertRow(data, sheet, way.cleared))
  await settleLines()
  one.store.undo()
  await syncAll(devices)
  const { at } = way
  for (const { data } of devices)
    expect(extRecord(data, ns, sheet)).toMatchObject({
      ...entry(1, 'taxi', '9000'),
      ...entry(at, 'item 1', '100'),
      [`lk${at}`]: 'i',
      [`lp${at}`]: 'red',
    })
  one.store.redo()
  await syncAll(devices)
  for (const { data } of devices) {
    const written = extRecord(data, ns, sheet)!
    // Redo has to delete the row where it stands now and spare 'taxi' in row 1. The search goes up
    // to LEDGER_ROWS, since the third case had put the row behind the sheet.
    expect(rowsBelow(LEDGER_ROWS).filter((row) => written[`li${row}`] === 'item 1')).toEqual([])
    expect(written.li1).toBe('taxi')
  }
})

const MONTH = '2026-03'
/**
 * Each patch carries the same time, so the time cannot tell which of two devices wrote later.
 */
const plan = (op: MonthPlanOp) => (data: PlannerDraft) =>
  applyMonthPlanPatch(data, `month-${MONTH}`, monthPlanPatch(op, '2026-03-02T09:00:00Z'))
const LIST = bookId(71)
const lineOfList =
  (row: number, text: string, at = 0) =>
  (data: PlannerDraft) => {
    const request = { page: LIST, k: 'todo', at: `d:${DAY}`, pos: 'after' } as const
    // Row 1 gives the id bookId(82), or bookId(83) when at is 1, and row 2 gives bookId(84). A
    // line that somebody else writes in row 1 is thus a task of its own, not a new text of the
    // deleted one.
    writeInsertTask(data, request, row, text, new Date(0), { page: LIST, task: bookId(80 + 2 * row + at) })
  }

/**
 * What the test below needs to handle one kind of list. Places count from 1, tick and remove act
 * on place 1, and a ticked line is read with ' ✓' behind it.
 */
interface ShortList {
  readonly write: (at: number, text: string) => Edit
  readonly tick: Edit
  readonly remove: Edit
  readonly read: (data: PlannerData) => readonly string[]
}
const linesOfPlan = (k: 'goal' | 'todo', name: 'goals' | 'todo'): ShortList => ({
  write: (i, text) => plan({ k, i, text }),
  tick: plan({ k: `${k}Done`, i: 1, on: true }),
  remove: plan({ k, i: 1, text: '' }),
  read: (data) =>
    monthPlanOf(data, MONTH)[name].flatMap(({ text, done }) => (text ? `${text}${done ? ' ✓' : ''}` : [])),
})
const shortLists: Record<string, ShortList> = {
  'goal of a month': linesOfPlan('goal', 'goals'),
  'to-do of a month': linesOfPlan('todo', 'todo'),
  habit: {
    write: (i, text) => plan({ k: 'habitName', i, text }),
    tick: plan({ k: 'habitDay', i: 1, d: 5, on: true }),
    remove: plan({ k: 'habitRemove', i: 1 }),
    read: (data) => monthPlanOf(data, MONTH).habits.map(({ name, days }) => `${name}${days.length ? ' ✓' : ''}`),
  },
  'line of a list page': {
    // 'paint' is what the second device writes, so it gets the other id for the same row.
    write: (row, text) => lineOfList(row, text, Number(text === 'paint')),
    // This is the id that row 1 got with 'read', so the mark belongs to the line that is deleted
    // later.
    tick: (data) => extPatch(data, 'ins-2026-03', bookId(82), { mark: 1 }),
    remove: lineOfList(1, ''),
    // Adds the row number where a task is not in the row its index calls for: 'sing' alone in row
    // 2 reads 'sing2'. Expected texts without numbers thus prove that rows 1, 2 and 3 are filled
    // in order.
    read: (data) =>
      insertTasksOf(data, LIST).map(
        ({ text, mark, row }, at) => `${text}${mark ? ' ✓' : ''}${row === at + 1 ? '' : row}`,
      ),
  },
}
for (const [what, { write, tick, remove, read }] of Object.entries(shortLists))
  test(`a deleted ${what} comes back whole in the next free line, where somebody else has written in its place`, async () => {
    const { devices } = await groupOf(2)
    const [one, other] = devices
    if (what.startsWith('line'))
      one.edit((data) => extSet(data, 'ins-2026-03', LIST, { k: 'todo', at: `d:${DAY}`, pos: 'after' }))
    one.edit((data) => [write(1, 'read')(data), write(2, 'sing')(data), tick(data)])
    await syncAll(devices)
    one.edit(remove)
    await settleLines()
    other.edit(write(1, 'paint'))
    await settleLines()
    // Place 1 now belongs to 'paint' and place 2 to 'sing', so 'read' has to go to place 3 and
    // take its tick along. Redo must then find it there.
    one.store.undo()
    await syncAll(devices)
    expect(devices.map(({ data }) => read(data))).toEqual(Array(2).fill(['paint', 'sing', 'read ✓']))
    one.store.redo()
    await syncAll(devices)
    expect(devices.map(({ data }) => read(data))).toEqual(Array(2).fill(['paint', 'sing']))
  })

/**
 * The third day lies in another month, so that moving a page on also crosses the end of a month.
 */
const [FIRST_DAY, SECOND_DAY, THIRD_DAY] = ['2026-03-02', '2026-03-09', '2026-04-03'] as const
test.each([
  { since: 'moved it on', to: [SECOND_DAY, THIRD_DAY], left: THIRD_DAY },
  { since: 'moved it back', to: [SECOND_DAY, FIRST_DAY], left: FIRST_DAY },
  { since: 'added to it', to: null, left: FIRST_DAY },
])('Ctrl+Z of a moved page leaves all its words there once, where somebody else has $since', async ({ to, left }) => {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  const texts = Object.entries(onDay)
  // Gives one line for each kind and day with words. As all three days are looked at, a copy left
  // behind shows as an extra line.
  const written = ({ data }: TestDevice) =>
    texts.flatMap(([kind, [, read]]) =>
      [FIRST_DAY, SECOND_DAY, THIRD_DAY].flatMap((day) =>
        read(data, day) ? [`${kind} ${day} ${read(data, day)}`] : [],
      ),
    )
  const move = (from: string, day: string) => (data: PlannerDraft) => redateDay(data, null, from, day, () => bookId(40))
  // Each kind gets its own name as its text, so words that end up in another kind would be
  // noticed.
  const write =
    (day: string, more = '') =>
    (data: PlannerDraft) =>
      texts.map(([kind, [put]]) => put(data, day, `${kind}${more}`))
  one.edit(write(FIRST_DAY))
  await syncAll(devices)
  one.edit(move(FIRST_DAY, SECOND_DAY))
  await settleLines()
  other.edit(to ? move(to[0]!, to[1]!) : write(SECOND_DAY, ' more'))
  await settleLines()
  // If the page has been moved since, undo must leave it where the other device put it. If words
  // were only added, it goes back to the first day and takes ' more' with it.
  one.store.undo()
  await syncAll(devices)
  const all = texts.map(([kind]) => `${kind} ${left} ${kind}${to ? '' : ' more'}`)
  expect(devices.map(written)).toEqual([all, all])
})
