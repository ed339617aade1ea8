// Two people add words to something that a third one moves. None of them knows of the others.
import { afterEach, expect, test } from 'vitest'
import { editDayRecord } from '../core/edits/day.ts'
import { carryTaskTo } from '../core/edits/move.ts'
import { redateDay } from '../core/edits/redate.ts'
import { patchInsertPage } from '../core/inserts/fields.ts'
import { deleteInsertPage } from '../core/inserts/pages.ts'
import { writeMonthEvent } from '../core/monthly/events.ts'
import { isSkipped, setSkippedIn } from '../core/page-plan/hidden-days.ts'
import { dayHasWriting } from '../core/page-plan/written-days.ts'
import { extList, extPatch, extSet } from '../core/records/ext-bag.ts'
import type { PlannerData, PlannerDraft } from '../core/records/types.ts'
import { taskEditKey } from '../store/edit-keys.ts'
import { bookEntry, bookId } from '../store/testing.ts'
import { followedNotice, leftPageNotice } from './controller/left-page.ts'
import { longTexts } from './long-texts.ts'
import { onDay } from './moving-pages.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

/**
 * Both days lie in March, so a page moved between them stays within its month.
 */
const [DAY, LATER, TASK, PAGE] = ['2026-03-02', '2026-03-05', bookId(80), bookId(82)]
afterEach(endDevices)

type Move = (data: PlannerDraft) => unknown

/**
 * The word is searched in text and dt together, because the note of a task keeps its words in dt
 * while the task itself may be called something else. A missing dt becomes "undefined", which
 * cannot match.
 */
const taskToAnotherDay: Move = (data) => {
  const task = data.days[DAY]!.tasks.find(({ text, dt }) => `${text} ${String(dt)}`.includes('rice'))!
  return carryTaskTo(data, bookEntry(1), DAY, task.id, LATER)
}
const withItsPage: Move = (data) => redateDay(data, bookEntry(1), DAY, LATER, () => bookId(99))
/**
 * The mover passes the plain "rice" as text, since it knows nothing of the words that the others
 * add. Only the first event found is moved, so the test must have written just one.
 */
const toAnotherMonth: Move = (data) => {
  const [event] = extList(data, /^mev-/)
  return writeMonthEvent(data, { id: event!.id, text: 'rice', s: '2026-04-07' }, '2026-03-01T00:00:00Z')
}
/**
 * Only the place is patched and the text is left alone. It returns true by itself because the test
 * checks that each move gives something truthy.
 */
const toAnotherPage: Move = (data) => {
  const [stuck] = extList(data, /^(pad|dpic|wbox)-/)
  extPatch(data, stuck!.ns, stuck!.id, { loc: { at: `d:${LATER}`, x: 5, y: 5 } })
  return true
}

const moves: Record<string, Move> = {
  task: taskToAnotherDay,
  'note of a task': taskToAnotherDay,
  'text in the timetable': withItsPage,
  "day's D-day": withItsPage,
  diary: withItsPage,
  event: toAnotherMonth,
  'memo pad': toAnotherPage,
  caption: toAnotherPage,
  'text box': toAnotherPage,
}

/** Wherever they stand. */
function textsIn(value: unknown): string[] {
  // The four words are all that these tests write, so ids, dates and other strings in the records
  // are passed over.
  if (typeof value === 'string') return /rice|kimchi|tofu|miso/.test(value) ? [value] : []
  // Arrays and objects are both walked through their values. The check for a truthy value comes
  // first because null also counts as an object.
  return value && typeof value === 'object' ? Object.values(value).flatMap(textsIn) : []
}
/**
 * Words are sorted within each text, so "rice tofu kimchi" and "rice kimchi tofu" both become
 * "kimchi rice tofu". Texts are not joined with each other: a copy left in the old place would be
 * a second entry and fail the comparison.
 */
const wordsOf = ({ days, ext }: PlannerData) =>
  textsIn([days, ext]).map((text) => text.trim().split(/\s+/).toSorted().join(' '))

/**
 * These are all six orders of three devices. The numbers are indexes into devices and also into
 * the edits of a test.
 */
const orders = [
  [0, 1, 2],
  [0, 2, 1],
  [1, 0, 2],
  [1, 2, 0],
  [2, 0, 1],
  [2, 1, 0],
]
for (const [what, move] of Object.entries(moves))
  test.each(orders)(
    `what two add to a ${what} goes along when a third moves it (%s, %s and %s come back)`,
    async (...order) => {
      // The name of the move must also be the name of an entry in one of the two lists, or the
      // destructuring throws.
      const { write } = [...longTexts, ...oneLineTexts].find((text) => text.what === what)!
      const { devices } = await groupOf(3)
      // All three start from the same synced "rice", so each later edit is a change to a text that
      // everyone knows.
      devices[0].edit((data) => write(data, 'rice'))
      await syncAll(devices)
      // With every line down, the three edits are made without knowledge of each other.
      for (const device of devices) device.line.setUp(false)
      await settleLines()
      // The whole text is written anew instead of being appended to, so "rice kimchi" and "rice
      // tofu" are rival versions that have to be merged.
      const add = (word: string) => (data: PlannerDraft) => void write(data, `rice ${word}`)
      // The position is the device: 0 moves, 1 adds kimchi and 2 adds tofu. The check inside the
      // edit fails the test when a move is refused, which could otherwise pass unnoticed.
      const edits = [(data: PlannerDraft) => void expect(move(data)).toBeTruthy(), add('kimchi'), add('tofu')]
      // Whoever comes back last was the first to edit.
      for (const at of order.toReversed()) {
        // For the order 1, 2, 0, device 0 edits first, device 2 a minute later and device 1 a
        // minute after that. Device 1 then comes back first with the newest edit.
        devices[at]!.edit(edits[at]!)
        await devices[at]!.store.saveNow()
        // All clocks go forward by the same minute, so the edits get distinct times while the
        // devices still agree on the time.
        for (const device of devices) device.aheadMs += 60_000
      }
      // Each one syncs before the next line goes up, so the order of return decides which edits a
      // device meets first.
      for (const at of order) {
        devices[at]!.line.setUp(true)
        await devices[at]!.sync()
      }
      // Whoever came back first has not seen the edits of those after it, so all have to sync
      // again before they are compared.
      await syncAll(devices, 3)
      expect(devices.map(({ data }) => wordsOf(data))).toEqual(devices.map(() => ['kimchi rice tofu']))
    },
  )

/**
 * The two targets lie in different months, so the month alone tells which move has won, for day
 * records and for events.
 */
const [EARLIER_MOVE, LAST_MOVE] = ['2026-04-05', '2026-05-06']
const toDay =
  (list: 'tasks' | 'notes' | 'ddays') =>
  (data: PlannerDraft, to: string): unknown => {
    // The entry is cut out of the old day and the same object goes into the new one, so it keeps
    // its id. It takes the first entry, which is the right one only while the list holds nothing
    // else.
    const [moved] = data.days[DAY]![list].splice(0, 1)
    return editDayRecord(data, to, (day) => (day[list] as unknown[]).push(moved))
  }
const placements: Record<string, (data: PlannerDraft, to: string) => unknown> = {
  task: toDay('tasks'),
  'note of a task': toDay('tasks'),
  'text in the timetable': toDay('notes'),
  "day's D-day": toDay('ddays'),
  event(data, s) {
    const [{ id, item }] = extList(data, /^mev-/) as [ReturnType<typeof extList>[number]]
    // The current text is read and passed along, so a move made right after a write keeps "rice
    // kimchi" and does not fall back to "rice".
    return writeMonthEvent(data, { id, text: String(item.text), s }, '2026-03-01T00:00:00Z')
  },
}
// The chosen orders are 0-1-2, 1-2-0 and 2-0-1, so each device is once the first, once the second
// and once the last to come back.
for (const [what, place] of Object.entries(placements))
  test.each([orders[0]!, orders[3]!, orders[4]!])(
    `${what}: moved by two at the same time, it stands where it was put last, with the words of all (%s, %s and %s come back)`,
    async (...order) => {
      const { write } = [...longTexts, ...oneLineTexts].find((text) => text.what === what)!
      const { devices } = await groupOf(3)
      devices[0].edit((data) => write(data, 'rice'))
      await syncAll(devices)
      for (const device of devices) device.line.setUp(false)
      await settleLines()
      // The first two write and move within one edit. The third only writes, in the place that the
      // others have left.
      const edits: Move[] = [
        (data) => (write(data, 'rice kimchi'), place(data, EARLIER_MOVE)),
        (data) => (write(data, 'rice tofu'), place(data, LAST_MOVE)),
        (data) => write(data, 'rice miso'),
      ]
      // Unlike in the test above, the edits are always made in device order, whatever the order of
      // return. So the move to May is a minute later than the one to April and has to win every
      // time.
      for (const [at, edit] of edits.entries()) {
        devices[at]!.edit(edit)
        await devices[at]!.store.saveNow()
        for (const device of devices) device.aheadMs += 60_000
      }
      for (const at of order) {
        devices[at]!.line.setUp(true)
        await devices[at]!.sync()
      }
      await syncAll(devices, 3)
      // A day key such as 2026-05-06 and an event key such as mev-2026-05 both shorten to 2026-05,
      // so one expected value serves all four kinds. The month goes first and the sorted words
      // follow.
      const placed = ({ days, ext }: PlannerData) =>
        [...Object.entries(days), ...Object.entries(ext)].flatMap(([at, record]) =>
          textsIn(record).map((text) => [at.replace('mev-', '').slice(0, 7), ...text.split(/\s+/).toSorted()]),
        )
      const there = [[LAST_MOVE.slice(0, 7), 'kimchi', 'miso', 'rice', 'tofu']]
      expect(devices.map(({ data }) => placed(data))).toEqual([there, there, there])
    },
  )

// In the first row device 0 moves the page there and back before device 1 moves it there. In the
// second row device 1 moves it first.
test.each([
  [0, 0, 1],
  [1, 0, 0],
])(
  "a page's own texts are there once when two move it to one day, and the first of them back (%s, %s and %s move it)",
  async (...order) => {
    const { devices } = await groupOf(2)
    const texts = Object.values(onDay)
    devices[0].edit((data) => {
      // Each text gets a word with its own number, from word0 to word4, so a text that lands in
      // the wrong field is noticed.
      for (const [at, [write]] of texts.entries()) write(data, DAY, `word${at}`)
    })
    await syncAll(devices)
    for (const { line } of devices) line.setUp(false)
    await settleLines()
    for (const at of order) {
      const device = devices[at]!
      // The comment shows where the page stands on this device. On its first turn it is on DAY and
      // goes to LATER, and on a second turn it goes back.
      const [from, to] = device.data.days[DAY]?.comment ? [DAY, LATER] : [LATER, DAY]
      device.edit((data) => void expect(redateDay(data, bookEntry(1), from, to, () => bookId(99))).toBe(true))
      await device.store.saveNow()
      for (const each of devices) each.aheadMs += 1000
    }
    for (const { line } of devices) line.setUp(true)
    await syncAll(devices, 3)
    // Both days are joined because either may be the final place. A text that stands on both would
    // read "word0word0" and fail.
    const wordsIn = ({ data }: TestDevice) =>
      texts.map(([, read]) => (read(data, DAY) ?? '') + (read(data, LATER) ?? ''))
    for (const device of devices) expect(wordsIn(device)).toEqual(texts.map((_, at) => `word${at}`))
  },
)

test('a task keeps the words of all when it is moved and put back, and two write in its old place who know nothing of that', async () => {
  const { write } = oneLineTexts.find(({ what }) => what === 'task')!
  const { devices } = await groupOf(3)
  const [one, mover, other] = devices
  one.edit((data) => write(data, 'rice'))
  await syncAll(devices)
  for (const { line } of devices) line.setUp(false)
  await settleLines()
  mover.edit(taskToAnotherDay)
  // The two writers are put a second ahead, so their words are later than the move they know
  // nothing of.
  for (const device of [one, other]) device.aheadMs += 1000
  other.edit((data) => write(data, 'rice kimchi'))
  one.edit((data) => write(data, 'rice tofu'))
  mover.line.setUp(true)
  await mover.sync()
  // The mover goes offline again after sending the move, so its undo stays with it until the other
  // two have synced. They therefore meet the move first and the return to the old place later.
  mover.line.setUp(false)
  mover.store.undo()
  for (const device of [other, one, mover]) {
    device.line.setUp(true)
    await device.sync()
  }
  await syncAll(devices, 3)
  expect(devices.map(({ data }) => wordsOf(data))).toEqual(devices.map(() => ['kimchi rice tofu']))
})

test("a memo's tag keeps its words when somebody who was away has moved its page to where others had it for a moment", async () => {
  const { devices } = await groupOf(3)
  const [away, other, mover] = devices
  const [write, read] = onDay.tag
  const move = async (device: TestDevice, from: string, to: string) => {
    device.edit((data) => void expect(redateDay(data, bookEntry(1), from, to, () => bookId(99))).toBe(true))
    // The pause lets the devices that are online exchange the move before the next step builds on
    // it.
    await settleLines(60)
  }
  away.edit((data) => write(data, DAY, 'rice'))
  await syncAll(devices)
  away.line.setUp(false)
  await settleLines()
  // This device is offline, so its move waits while the others move the page there, write on it
  // and move it back.
  await move(away, DAY, LATER)
  await move(mover, DAY, LATER)
  // The write goes to LATER, so it needs the mover's page to have arrived here already.
  other.edit((data) => write(data, LATER, 'rice kimchi'))
  await settleLines(60)
  await move(mover, LATER, DAY)
  away.line.setUp(true)
  await syncAll(devices, 3)
  // The joined days must give the words exactly once. The test leaves open on which of the two
  // days they end up.
  for (const { data } of devices) expect([DAY, LATER].map((day) => read(data, day) ?? '').join('')).toBe('rice kimchi')
})

test('whoever writes on a page that somebody else moves goes on there, and is told, as is whoever looks at it', async () => {
  const { devices } = await groupOf(3)
  const [one, other, looks] = devices
  // The one who moves the page does not have it open, and it is also the one who gets no notice.
  for (const device of [one, looks]) device.open = [`d:${DAY}`]
  // The task is looked up on DAY at every call. If it had gone along with the page, the second
  // write would throw, so this also checks that a task with the focus stays.
  const write = (text: string) =>
    one.edit((data) =>
      editDayRecord(
        data,
        DAY,
        ({ tasks }) =>
          void Object.assign(
            tasks.find(({ id }) => id === TASK)!,
            { text },
          ),
      ),
    )
  one.edit((data) =>
    editDayRecord(data, DAY, ({ tasks }) => {
      // The second task is never focused, so it shows what happens to the rest of the page.
      for (const [row, id] of [TASK, bookId(81)].entries()) tasks.push({ id, text: 'rice', mark: 0, row })
    }),
  )
  await syncAll(devices)
  one.focus(taskEditKey(DAY, TASK))
  write('rice and')
  await settleLines()
  other.edit(withItsPage)
  await settleLines()
  write('rice and tofu')
  await settleLines()
  // The focus is given up only after the second write, so the move arrives while the task is still
  // being edited.
  one.focus(null)
  await syncAll(devices, 3)
  const onDays = ({ data: { days } }: TestDevice) => [DAY, LATER].map((day) => days[day]?.tasks.map(({ text }) => text))
  // The task being written stays on DAY with its new words and the other one goes to LATER, the
  // same on all three devices.
  expect(devices.map(onDays)).toEqual(Array(3).fill([['rice and tofu'], ['rice']]))
  // The writer and the onlooker get different versions of the notice, which the flag selects.
  expect(devices.map(({ store }) => store.getState().notices.map(({ message }) => message))).toEqual([
    [leftPageNotice(true)],
    [],
    [leftPageNotice(false)],
  ])
})

test('a day that is skipped long after its page was moved keeps what others write there meanwhile', async () => {
  const { devices } = await groupOf(2)
  const [one, other] = devices
  const edits: Move[] = [
    (data) => onDay.comment[0](data, DAY, 'rice'),
    withItsPage,
    (data) => setSkippedIn(data, DAY, false),
  ]
  // A sync after each edit makes the move old and known to both before anybody writes on the day
  // again.
  for (const edit of edits) {
    one.edit(edit)
    await syncAll(devices)
  }
  other.line.setUp(false)
  await settleLines()
  // The new comment goes on the emptied DAY while the other device skips that day, and neither
  // knows of it.
  other.edit((data) => onDay.comment[0](data, DAY, 'soup'))
  one.edit((data) => setSkippedIn(data, DAY, true))
  other.line.setUp(true)
  await syncAll(devices, 3)
  const comments = ({ data }: TestDevice) => [DAY, LATER].map((day) => data.days[day]?.comment)
  // The new text must stay on DAY. If it followed the old move, it would end up with "rice" on
  // LATER.
  expect(devices.map(comments)).toEqual(Array(2).fill(['soup', 'rice']))
  // The undo takes back the skipping alone, and that has to reach the other device as well.
  one.store.undo()
  await syncAll(devices)
  expect(devices.map(({ data }) => isSkipped(data, DAY))).toEqual([false, false])
})

test.each([
  ['deletes', (data: PlannerDraft) => deleteInsertPage(data, PAGE), 1],
  ['moves', (data: PlannerDraft) => patchInsertPage(data, PAGE, { at: `d:${LATER}` }), 1],
  ['writes on', (data: PlannerDraft) => patchInsertPage(data, PAGE, { text: 'rice' }), 0],
] as const)(
  'whoever looks at an inserted page that somebody else %s is told where it goes',
  async (_, change, told) => {
    const { devices } = await groupOf(2)
    const [one, other] = devices
    one.edit((data) => extSet(data, 'ins-2026-03', PAGE, { k: 'diary', at: `d:${DAY}`, pos: 'after' }))
    await syncAll(devices)
    // Both have the page open, so the 0 expected for the second device shows that whoever makes
    // the change is not told.
    for (const device of devices) device.open = [`i:${PAGE}`]
    other.edit(change)
    await syncAll(devices)
    expect(devices.map(({ store }) => store.getState().notices.length)).toEqual([told, 0])
  },
)

/**
 * The ids are fixed, so adding the same kind twice would meet the same record and not make a
 * second one.
 */
const added: Record<string, (data: PlannerDraft, word: string) => unknown> = {
  task: (data, text) => editDayRecord(data, DAY, ({ tasks }) => tasks.push({ id: bookId(90), text, mark: 0, row: 1 })),
  ...Object.fromEntries(Object.entries(onDay).map(([what, [write]]) => [what, (data, word) => write(data, DAY, word)])),
  // Inserted pages and pads are records of their own that only name the day, so they have to be
  // pointed to the new day when the page moves.
  diary: (data, text) => extSet(data, 'ins-2026-03', PAGE, { k: 'diary', at: `d:${DAY}`, pos: 'after', text }),
  pad: (data, text) => extSet(data, 'pad-2026-03', PAGE, { text, loc: { at: `d:${DAY}`, on: 'page', x: 5, y: 5 } }),
}
for (const [what, add] of Object.entries(added))
  test.each([true, false])(
    `a ${what} that two add to a page follows when a third moves that (together: %s)`,
    async (isOnline) => {
      const { devices } = await groupOf(3)
      const [mover, one, other] = devices
      mover.edit((data) =>
        editDayRecord(data, DAY, ({ tasks }) => tasks.push({ id: TASK, text: 'rice', mark: 0, row: 0 })),
      )
      await syncAll(devices)
      // When together, only the mover is cut off and the other two can exchange the new piece
      // before the move arrives. Otherwise all three are on their own.
      for (const device of isOnline ? [mover] : devices) device.line.setUp(false)
      await settleLines()
      one.open = [`d:${DAY}`]
      one.edit((data) => add(data, 'kimchi'))
      await settleLines()
      // The mover has not received "kimchi", so its move carries only "rice".
      mover.edit(withItsPage)
      for (const { line } of devices) line.setUp(true)
      // The mover is listed first here, ahead of the two who were on the old page.
      await syncAll([mover, other, one], 4)
      for (const { data } of devices) {
        expect(wordsOf(data).toSorted()).toEqual(['kimchi', 'rice'])
        // Finding both words is not enough, as they could still be on the old day, so that day
        // must have no writing left.
        expect(dayHasWriting(data, DAY)).toBe(false)
      }
      const told = devices.map(({ store }) => store.getState().notices.map(({ message }) => message))
      // Only the device that had the page open is told, and its open page changes to the new day
      // along with the text.
      expect(told).toEqual([[], [followedNotice(DAY, LATER)], []])
      expect(one.open).toEqual([`d:${LATER}`])
    },
  )

// The two orders in which device 2 comes back first are left out. That device adds no words and
// only moves the page.
test.each(orders.slice(0, 4))(
  'a page that two move to the same day has the words of both once, also those that one has added (%s, %s and %s come back)',
  async (...order) => {
    const { devices } = await groupOf(3)
    const texts = Object.entries({ comment: onDay.comment, memo: onDay.memo, links: onDay.links })
    devices[0].edit((data) => {
      for (const [, [write]] of texts) write(data, DAY, 'rice')
    })
    await syncAll(devices)
    for (const { line } of devices) line.setUp(false)
    await settleLines()
    // The position is again the device. The third writes "rice" as it was, so it contributes just
    // its move.
    for (const [at, word] of ['rice kimchi', 'rice tofu', 'rice'].entries()) {
      devices[at]!.edit((data) => {
        for (const [, [write]] of texts) write(data, DAY, word)
      })
      // Writing and moving are separate edits here, unlike in the test where both happen in one.
      devices[at]!.edit((data) => void expect(withItsPage(data)).toBe(true))
      await devices[at]!.store.saveNow()
      for (const device of devices) device.aheadMs += 60_000
    }
    for (const at of order) {
      devices[at]!.line.setUp(true)
      await devices[at]!.sync()
    }
    await syncAll(devices, 3)
    // The words of both days are put together before sorting, so a leftover on the old day shows
    // up as "kimchi rice rice tofu".
    const wordsIn = ({ data }: TestDevice) =>
      texts.map(
        ([what, [, read]]) =>
          `${what}: ${[DAY, LATER]
            .flatMap((day) => read(data, day)?.trim().split(/\s+/) ?? [])
            .toSorted()
            .join(' ')}`,
      )
    for (const device of devices) expect(wordsIn(device)).toEqual(texts.map(([what]) => `${what}: kimchi rice tofu`))
  },
)

test.each(Object.entries(onDay))(
  "words that somebody adds to a page's %s while another moves the page stand behind those that have moved",
  async (_, [write, read]) => {
    const { devices } = await groupOf(2)
    const [mover, one] = devices
    mover.edit((data) => write(data, DAY, 'rice'))
    await syncAll(devices)
    for (const { line } of devices) line.setUp(false)
    await settleLines()
    one.edit((data) => write(data, DAY, 'rice kimchi'))
    mover.edit(withItsPage)
    for (const { line } of devices) line.setUp(true)
    await syncAll(devices, 3)
    // The words are not sorted here, because their order is what is tested. An empty text splits
    // into one empty string, hence the [''] expected for the old day.
    const texts = devices.map(({ data }) => [DAY, LATER].map((day) => (read(data, day) ?? '').trim().split(/\s+/)))
    expect(texts).toEqual(devices.map(() => [[''], ['rice', 'kimchi']]))
  },
)
