// What somebody writes without a connection into a line that another device moves, or writes by itself.
import { afterEach, expect, test } from 'vitest'
import { editDayRecord } from '../core/edits/day.ts'
import { setMarkIn } from '../core/edits/marks.ts'
import { placeRepeatsOnDay } from '../core/edits/repeats.ts'
import { extSet } from '../core/records/ext-bag.ts'
import type { PlannerDraft, Task } from '../core/records/types.ts'
import { bookEntry, bookId } from '../store/testing.ts'
import { longTexts } from './long-texts.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice, until } from './testing.ts'

/**
 * This is a Monday, which the weekly rule with `on: [1]` further down relies on. LATER is the
 * Thursday of the same week.
 */
const FARM = '2026-03-02'
const LATER = '2026-03-05'
// Runs after failing tests too, so that no device of one test goes on syncing into the next.
afterEach(endDevices)

type Edit = (data: PlannerDraft) => void

/**
 * One row per task, with `dt` as a fourth member only where it is not empty. Days without tasks
 * give no row, so an empty list means that the task is gone everywhere on that device. A task that
 * stands on two days gives two rows, which is how a doubled one shows.
 */
const tasksOf = ({ data }: TestDevice) =>
  Object.entries(data.days).flatMap(([day, { tasks }]) =>
    tasks.map(({ text, mark, dt }) => [day, text, mark, ...(dt ? [dt] : [])]),
  )

/**
 * Makes an edit out of a change to the first task on FARM. The assertions check nothing at run
 * time: if that day or its first task is missing, the edit throws.
 */
const write = (change: (task: PlannerDraft['days'][string]['tasks'][number]) => void) => (data: PlannerDraft) =>
  change(data.days[FARM]!.tasks[0]!)
/**
 * Pushes the very object that was taken out, so the task has the same id on LATER as it had on
 * FARM. A copy with a new id would be another task, and words written in the old one could not
 * follow it.
 */
const move = (data: PlannerDraft) => {
  const [task] = data.days[FARM]!.tasks.splice(0, 1)
  editDayRecord(data, LATER, ({ tasks }) => void tasks.push(task!))
}

/**
 * Lets the devices edit without a connection and then brings them back in a chosen order. The
 * index in `edits` is the index of the device; devices beyond the end of the list only lose their
 * connection. `first` names whoever comes back before the others.
 */
async function apart(
  first: number | readonly number[],
  edits: readonly (readonly Edit[])[],
  devices: readonly TestDevice[],
  restarts = false,
) {
  // Every line goes down before the first edit, so that no device hears of another's change while
  // it makes its own.
  for (const device of devices) device.line.setUp(false)
  await settleLines()
  for (const [at, steps] of edits.entries()) {
    for (const step of steps) {
      // Saved after each step, so that `[open, note]` is two saved changes, while one function
      // that does both is a single one.
      devices[at]!.edit(step)
      await devices[at]!.store.saveNow()
    }
    // All clocks go on by ten minutes after one device's steps. The edits at index 1 are thus
    // clearly later than those at index 0, and the order of the list decides which change is the
    // older one.
    for (const device of devices) device.aheadMs += 600_000
  }
  // Syncing while the lines are still down gets nothing across. After the new start, a device has
  // to know its unsent changes from what it stored, not from memory.
  if (restarts)
    for (const device of devices) {
      await device.sync()
      await device.start()
    }
  // `flat` lets one index and a list be treated alike. With `[2, 1]` and three devices the order
  // is 2, 1, 0, 1, 2: those named first sync a second time, when the line of each is up already.
  for (const device of [...[first].flat().map((at) => devices[at]!), ...devices]) {
    device.line.setUp(true)
    await device.sync()
  }
  await syncAll(devices, 3)
}

/**
 * Four cases: either device comes back first, and the move is either the older or the newer
 * change. `first` is an index and no role, so with `movesFirst` device 0 is the one that moves.
 */
const ways = [0, 1].flatMap((first) => [true, false].map((movesFirst) => ({ first, movesFirst })))
for (const { first, movesFirst } of ways)
  test(`words and a mark in a task that another device moves ${movesFirst ? 'before' : 'after'} that go along (${first} comes back first)`, async () => {
    // The third device edits nothing. It shows whether somebody who only receives both changes
    // ends with the same result.
    const { devices } = await groupOf(3)
    devices[0].edit((data) =>
      editDayRecord(
        data,
        FARM,
        ({ tasks }) => void tasks.push({ id: bookId(50), text: 'lame ewe', mark: 0, dt: 'left hind' } as Task),
      ),
    )
    await syncAll(devices)
    const edits = [
      [write((task) => Object.assign(task, { text: 'lame ewe, 2nd dose 09:55', mark: 1, dt: 'left hind, 39.8' }))],
      [move],
    ]
    // Reversing the list swaps both the devices and the times: the mover becomes device 0 and its
    // change ten minutes older than the words.
    await apart(first, movesFirst ? edits.toReversed() : edits, devices)
    // One row for each device: text, mark and `dt` have all gone to LATER, and nothing is left on
    // FARM under the old words.
    const there = [[LATER, 'lame ewe, 2nd dose 09:55', 1, 'left hind, 39.8']]
    expect(devices.map(tasksOf)).toEqual([there, there, there])
  })

test('a task comes back that was moved, and then deleted without a connection, when somebody has written in its old place meanwhile', async () => {
  const { devices } = await groupOf(3)
  const [desk, phone] = devices
  desk.edit((data) =>
    editDayRecord(data, FARM, ({ tasks }) => void tasks.push({ id: bookId(50), text: 'lame ewe', mark: 0 })),
  )
  await syncAll(devices)
  // Only the desk keeps its connection, so its move gets out while the phone still has the task on
  // FARM.
  for (const device of devices) device.line.setUp(device === desk)
  await settleLines()
  phone.edit(write((task) => void (task.text = 'lame ewe, 2nd dose 09:55')))
  desk.edit(move)
  await desk.sync()
  // The move is known to the service now; the deletion that follows is known to the desk alone
  // until it comes back.
  desk.line.setUp(false)
  await settleLines()
  desk.edit((data) => editDayRecord(data, LATER, ({ tasks }) => void tasks.pop()))
  // The phone goes first, so its words for the old place arrive before the deletion in the new
  // place does.
  for (const device of [phone, desk, devices[2]]) {
    device.line.setUp(true)
    await device.sync()
  }
  await syncAll(devices, 3)
  // Only the words are compared, as the test leaves open on which day the task comes back. It must
  // be there exactly once on each device.
  const words = devices.map((device) => tasksOf(device).map(([, text]) => text))
  expect(words).toEqual(devices.map(() => ['lame ewe, 2nd dose 09:55']))
})

test('Ctrl+Z after deleting a task that somebody else has written in and moved meanwhile leaves it in one place, with their words', async () => {
  const { devices } = await groupOf(3)
  const [desk, phone] = devices
  desk.edit((data) =>
    editDayRecord(data, FARM, ({ tasks }) => void tasks.push({ id: bookId(50), text: 'lame ewe', mark: 0 })),
  )
  await syncAll(devices)
  phone.line.setUp(false)
  await settleLines()
  phone.edit(write((task) => void (task.text = 'lame ewe, 2nd dose 09:55')))
  phone.edit(move)
  // The desk deletes the task on FARM with its old words, as the phone's words and its move are
  // both still unsent.
  desk.edit((data) => editDayRecord(data, FARM, ({ tasks }) => void tasks.pop()))
  phone.line.setUp(true)
  await syncAll(devices)
  // Makes sure that the task has already come back at the desk before the undo. Otherwise the undo
  // would have no second place to deal with.
  expect(tasksOf(desk)).toEqual([[LATER, 'lame ewe, 2nd dose 09:55', 0]])
  // Takes back the deletion, whose step remembers the task on FARM as 'lame ewe'. Putting that
  // back as it was would leave a second task beside the one on LATER, or lose the dose.
  desk.store.undo()
  await syncAll(devices, 3)
  const there = [[FARM, 'lame ewe, 2nd dose 09:55', 0]]
  expect(devices.map(tasksOf)).toEqual([there, there, there])
})

/**
 * Mark 4 leaves the task on FARM and puts a copy with mark 0 on the next day, as the expected rows
 * show. The ids are fixed, so that a run gives the same records each time.
 */
const postpone = (data: PlannerDraft) =>
  void setMarkIn(data, FARM, bookId(50), 4, { period: bookEntry(1), withdraw: 'now', spareId: bookId(51) })
for (const { first, movesFirst } of ways)
  test(`words in a task that another device postpones ${movesFirst ? 'before' : 'after'} that are in its copy, too (${first} comes back first)`, async () => {
    const { devices } = await groupOf(3)
    devices[0].edit((data) =>
      editDayRecord(
        data,
        FARM,
        ({ tasks }) => void tasks.push({ id: bookId(50), text: 'call the vet', mark: 0, dt: 'left hind' } as Task),
      ),
    )
    await syncAll(devices)
    // The device that writes this knows of no copy: it changes only the task on FARM. The merge
    // has to carry both the text and `dt` over to 2026-03-03.
    const add = write((task) => Object.assign(task, { text: 'call the vet about Bella', dt: 'left hind, 39.8' }))
    const edits = [[add], [postpone]]
    await apart(first, movesFirst ? edits.toReversed() : edits, devices)
    const words = ['call the vet about Bella', 'left hind, 39.8'] as const
    // The original and its copy have the same words and differ in day and mark: 4 on FARM, 0 on
    // the day after.
    const there = [
      [FARM, words[0], 4, words[1]],
      ['2026-03-03', words[0], 0, words[1]],
    ]
    expect(devices.map(tasksOf)).toEqual([there, there, there])
  })

test('whoever is writing in a task while another device postpones it writes in its copy, too', async () => {
  const { devices } = await groupOf(2)
  const [desk, phone] = devices
  desk.edit((data) =>
    editDayRecord(data, FARM, ({ tasks }) => void tasks.push({ id: bookId(50), text: 'call the vet', mark: 0 })),
  )
  await syncAll(devices)
  const added = ' about Bella'
  for (let letters = 1; letters <= added.length; letters++) {
    phone!.edit(write((task) => void (task.text = `call the vet${added.slice(0, letters)}`)))
    // The phone has just typed ' abo', four of the twelve letters, and nothing has settled since.
    // The other eight are typed into the task on FARM alone, yet have to reach the copy as well.
    if (letters === 4) desk.edit(postpone)
    await settleLines(4)
  }
  await syncAll(devices, 3)
  const there = [
    [FARM, 'call the vet about Bella', 4],
    ['2026-03-03', 'call the vet about Bella', 0],
  ]
  expect(devices.map(tasksOf)).toEqual([there, there])
})

/**
 * Texts without a `remove` cannot be deleted by themselves and are left out. This is also why
 * `remove!` is sound in the tests below.
 */
const removable = [...longTexts, ...oneLineTexts].filter(({ remove }) => remove)
// In these loops `write` and `remove` belong to the text in question and hide the helpers of the
// same names that work on the first task.
for (const { what, write, read, remove } of removable)
  for (const first of [0, 1])
    test(`words that were added to a ${what} bring it back when another device deletes it before they are known there (${first} comes back first)`, async () => {
      const { devices } = await groupOf(2)
      devices[0].edit((data) => write(data, 'rice'))
      await syncAll(devices)
      const add = (data: PlannerDraft) => void write(data, 'rice and kimchi')
      // Device 0 adds words, and ten minutes later device 1 deletes the text knowing only 'rice'.
      // Though the deletion is newer, it must lose. Both devices start anew before they meet, so
      // this has to survive in what they stored.
      await apart(first, [[add], [(data) => void remove!(data)]], devices, true)
      expect(devices.map(({ data }) => read(data))).toEqual(['rice and kimchi', 'rice and kimchi'])
      // The counterpart: now the words are known where the text is deleted, so the deletion holds.
      // Having come back once must not make a text impossible to delete.
      devices[1]!.edit(remove!)
      await syncAll(devices)
      expect(devices.map(({ data }) => read(data))).toEqual(['', ''])
    })

for (const { what, write, read, remove } of removable)
  test(`words that the server had first bring a ${what} back, though a third device has heard of its deletion at once`, async () => {
    const { devices } = await groupOf(3)
    devices[0].edit((data) => write(data, 'rice'))
    await syncAll(devices)
    devices[0].line.setUp(false)
    await settleLines()
    devices[0].edit((data) => write(data, 'rice and kimchi'))
    // Puts the deletion in a later millisecond than the words, so that their order in time is not
    // left to chance.
    await new Promise((over) => setTimeout(over, 5))
    // Device 2 is connected and hears of this at once, while device 0 still holds its words back.
    // Device 2 must then take back a deletion that it has already carried out.
    devices[1].edit(remove!)
    await settleLines()
    devices[0].line.setUp(true)
    // Syncs alone before the others, so that the words are sent by their writer and not mixed up
    // with a round of everybody.
    await devices[0].sync()
    await syncAll(devices, 3)
    expect(devices.map(({ data }) => read(data))).toEqual(devices.map(() => 'rice and kimchi'))
  })

for (const { what, write, read, remove } of removable)
  test(`words bring a ${what} back that reach a third device first, which has heard of its deletion and passes that on`, async () => {
    const { devices } = await groupOf(3)
    const [one, two, three] = devices
    one.edit((data) => write(data, 'rice'))
    await syncAll(devices)
    one.line.setUp(false)
    one.edit((data) => write(data, 'rice and kimchi'))
    await new Promise((over) => setTimeout(over, 5))
    two.edit(remove!)
    await settleLines()
    // Whoever deleted goes offline once the third device has heard of it. From here on only the
    // third can pass the deletion on.
    two.line.setUp(false)
    // The third device's clock runs ten minutes ahead of the other two. What it passes on must not
    // win merely because its time is later than that of the words.
    three.aheadMs += 600_000
    one.line.setUp(true)
    // The words meet the deletion at the third device while the one that deleted is still away,
    // and it has to find the result when it comes back.
    for (const device of [one, three]) await device.sync()
    two.line.setUp(true)
    await syncAll(devices, 3)
    expect(devices.map(({ data }) => read(data))).toEqual(devices.map(() => 'rice and kimchi'))
  })

// The first member says who comes back first, the second who deletes. The last case brings back
// one writer, then the deleter, and only then the other writer.
for (const { what, write, read, remove } of removable)
  for (const [first, deletes] of [
    [0, 0],
    [2, 0],
    [[2, 1], 1],
  ] as const)
    test(`what two have added to a ${what} is all there when a third device deletes it before any of that is known there (${String(first)} comes back first)`, async () => {
      const { devices } = await groupOf(3)
      devices[0].edit((data) => write(data, 'rice'))
      await syncAll(devices)
      const add = (word: string) => [(data: PlannerDraft) => void write(data, `rice ${word}`)]
      const edits = [add('kimchi'), add('tofu')]
      // Inserting the deletion shifts the writers. With `deletes` 1 the list is kimchi, deletion,
      // tofu, so device 1 deletes ten minutes after the first words and ten before the second.
      await apart(first, edits.toSpliced(deletes, 0, [(data) => void remove!(data)]), devices)
      // Either addition may stand first, so the words are sorted before they are compared. 'rice'
      // must still be there just once: a text put together from two whole copies would fail.
      const words = devices.map(({ data }) => read(data).split(/\s+/).toSorted())
      expect(words).toEqual(devices.map(() => ['kimchi', 'rice', 'tofu']))
    })

for (const { what, write, read, remove } of longTexts.filter((text) => text.remove))
  test(`words bring a ${what} back that were joined with somebody else's when a third device deletes it who knows only those`, async () => {
    const { devices } = await groupOf(3)
    const [one, two, three] = devices
    one.edit((data) => write(data, 'rice'))
    await syncAll(devices)
    two.line.setUp(false)
    await settleLines()
    two.edit((data) => write(data, 'rice tofu'))
    one.edit((data) => write(data, 'rice kimchi'))
    await syncAll([one, three])
    // Its own words do not get through.
    two.line.meddle = ({ method }, pass) => (method === 'GET' ? pass() : null)
    two.line.setUp(true)
    // Fetches 'rice kimchi' while every request but GET is answered with null. The joined text
    // with 'tofu' in it is therefore known to this device alone.
    await two.sync()
    two.line.setUp(false)
    // Deletes a text in which it knows 'rice' and 'kimchi' but not 'tofu'. The one unknown word is
    // enough to bring back all three.
    three.edit(remove!)
    await three.sync()
    two.line.meddle = (_, pass) => pass()
    two.line.setUp(true)
    await syncAll(devices, 3)
    const words = devices.map(({ data }) => read(data).split(/\s+/).toSorted())
    expect(words).toEqual(devices.map(() => ['kimchi', 'rice', 'tofu']))
  })

for (const { what, write, read, remove } of removable)
  for (const first of [0, 1])
    test(`words that were added to a ${what} stand there once when another device has deleted it and taken that back (${first} comes back first)`, async () => {
      const { devices } = await groupOf(2)
      // Three edits instead of one, so that the text consists of several changes when it is
      // deleted and taken back.
      for (const text of ['r', 'ri', 'rice']) devices[0].edit((data) => write(data, text))
      await syncAll(devices)
      for (const device of devices) device.line.setUp(false)
      await settleLines()
      devices[1].edit((data) => write(data, 'rice and kimchi'))
      // Nobody deletes in the very millisecond in which somebody else writes.
      await new Promise((over) => setTimeout(over, 5))
      devices[0].edit(remove!)
      // Puts 'rice' back through the store's undo. Were that taken for newly written words,
      // merging it with the other device's text would give 'rice' twice, which the exact
      // comparison at the end would show.
      devices[0].store.undo()
      for (const at of [first, 1 - first]) {
        devices[at]!.line.setUp(true)
        await devices[at]!.sync()
      }
      await syncAll(devices, 3)
      expect(devices.map(({ data }) => read(data))).toEqual(['rice and kimchi', 'rice and kimchi'])
    })

for (const { what, write, read, remove } of removable)
  test(`words that were added to a ${what} right before a crash bring it back when another device has deleted it`, async () => {
    const { devices } = await groupOf(2)
    const [phone, desk] = devices
    phone.edit((data) => write(data, 'rice'))
    await syncAll(devices)
    phone.line.setUp(false)
    await settleLines()
    phone.edit((data) => write(data, 'rice and kimchi'))
    // The device dies at the write of the planner itself, while its other writes land. The words
    // have to come back from something other than the planner's file.
    phone.fate = (written) => (written === bookId(1) ? 'dies before' : 'lands')
    // Not awaited, since the device dies in the middle of this save; the next line waits for that
    // instead.
    void phone.store.saveNow()
    await until(() => !phone.isRunning)
    // Set back before the new start, or the device would die again at its next write of the
    // planner.
    phone.fate = () => 'lands'
    desk!.edit(remove!)
    await desk!.sync()
    phone.line.setUp(true)
    await phone.start()
    await syncAll(devices, 3)
    expect(devices.map(({ data }) => read(data))).toEqual(['rice and kimchi', 'rice and kimchi'])
  })

for (const list of ['tasks', 'notes'] as const)
  test(`whoever takes back one of the ${list} that they made leaves the words that somebody else has added there`, async () => {
    const { devices } = await groupOf(2)
    const [one, other] = devices
    // What a record of either list needs besides id and text; a note also takes a kind and its
    // minutes.
    const made = { tasks: { mark: 0 }, notes: { kind: 'text', start: 60, end: 120 } }[list]
    one.edit((data) =>
      editDayRecord(data, FARM, (day) => void (day[list] as object[]).push({ id: bookId(50), text: 'rice', ...made })),
    )
    await syncAll(devices)
    other!.edit((data) => void (data.days[FARM]![list][0]!.text = 'rice and kimchi'))
    await syncAll(devices)
    // Takes back the step that made the record. Only the 'rice' of that step goes; the other
    // device's ' and kimchi' stays and keeps the record alive, without the space that stood before
    // it.
    one.store.undo()
    await syncAll(devices)
    const texts = devices.map(({ data }) => data.days[FARM]![list].map(({ text }) => text))
    expect(texts).toEqual([['and kimchi'], ['and kimchi']])
  })

test('a mark alone brings no deleted task back', async () => {
  const { devices } = await groupOf(2)
  devices[0].edit((data) =>
    editDayRecord(data, FARM, ({ tasks }) => void tasks.push({ id: bookId(50), text: 'side dishes', mark: 0 })),
  )
  await syncAll(devices)
  // The mark is ten minutes older than the deletion and comes back first, just as words do above.
  // Only words outweigh a deletion, so both devices end without the task.
  await apart(
    0,
    [[write((task) => void (task.mark = 1))], [(data) => void data.days[FARM]!.tasks.splice(0, 1)]],
    devices,
  )
  expect(devices.map(tasksOf)).toEqual([[], []])
})

for (const { what, write, read, remove } of removable)
  test(`a ${what} stays deleted whose words were known, though the device that wrote them fell asleep before it heard of that`, async () => {
    const { service, devices } = await groupOf(2)
    const [phone, desk] = devices
    phone.edit((data) => write(data, 'side dishes'))
    await syncAll(devices)
    desk!.line.setUp(false)
    await settleLines()
    // The service takes the next words in, but its answer is lost: the phone cannot tell that they
    // arrived.
    service.answersToLose = 1
    phone.edit((data) => write(data, 'side dishes: kimchi'))
    await phone.sync()
    phone.line.setUp(false)
    desk!.line.setUp(true)
    await desk!.sync()
    // Proves that the desk knew the new words before it deletes them. Without this the test could
    // pass for the wrong reason.
    expect(read(desk!.data)).toBe('side dishes: kimchi')
    desk!.edit(remove!)
    await desk!.sync()
    // The phone comes back with words that it may still take for unsent. Sending them again must
    // not count as something new that the deletion did not know.
    phone.line.setUp(true)
    await syncAll(devices, 3)
    expect(devices.map(({ data }) => read(data))).toEqual(['', ''])
  })

/**
 * Places the repeating task on FARM as a task of that day. Each device does so for itself, without
 * knowing that another one has done it too.
 */
const open = (data: PlannerDraft) => void placeRepeatsOnDay(data, bookEntry(1), FARM, FARM)
const remove = (data: PlannerDraft) => void data.days[FARM]!.tasks.splice(0, 1)
const note = write((task) => void (task.text = 'Herd check: 61 clear'))
/**
 * As in `apart`, the outer list in `edits` goes by device, and the second device acts ten minutes
 * later. `left` holds the rows that both devices must end with; a second 'Herd check' row would
 * mean that the two openings made two tasks.
 */
const repeating: Record<string, { edits: Edit[][]; left: unknown[] }> = {
  'words in it outlast that another device opens its day later': {
    edits: [[open, note], [open]],
    left: [[FARM, 'Herd check: 61 clear', 0]],
  },
  'words in it outlast that, also when they were written at once': {
    edits: [[(data) => (open(data), note(data))], [open]],
    left: [[FARM, 'Herd check: 61 clear', 0]],
  },
  'words in it go along when another device moves it': {
    edits: [
      [open, note],
      [open, move],
    ],
    left: [[LATER, 'Herd check: 61 clear', 0]],
  },
  'it stays deleted when another device opens its day later': {
    edits: [[open, remove], [open]],
    left: [],
  },
  'it comes back with words that another device writes in it after it was deleted': {
    edits: [
      [open, remove],
      [open, note],
    ],
    left: [[FARM, 'Herd check: 61 clear', 0]],
  },
  'it stands where it was moved to, also when another device opens its day later': {
    edits: [[open, move], [open]],
    left: [[LATER, 'Herd check', 0]],
  },
}
for (const [what, { edits, left }] of Object.entries(repeating))
  for (const first of [0, 1])
    test(`a repeating task: ${what} (${first} comes back first)`, async () => {
      const { devices } = await groupOf(2)
      // Starts on its first due day, so opening FARM places it at once. With three weeks between
      // repeats, a row on LATER can only come from `move`.
      const rule = { freq: 'weekly', every: 3, on: [1], start: FARM }
      devices[0].edit((data) =>
        extSet(data, 'rtask', bookId(60), { text: 'Herd check', rule, created: '2026-03-01T08:00:00Z' }),
      )
      // Both know the rule before they part, so what each one places comes from the same record.
      await syncAll(devices)
      await apart(first, edits, devices)
      expect(devices.map(tasksOf)).toEqual([left, left])
    })

for (const first of [0, 1])
  for (const isAlone of [true, false])
    test(`two doses in the place of one are both whole (${first} comes back first${isAlone ? ', the other was without a connection, too' : ''})`, async () => {
      const { devices } = await groupOf(3)
      // Every text is saved and settled by itself, as it would be with slow typing. The number is
      // taken apart and built anew: '0.5', '0.', '0.7', '0.75'.
      const type = async (device: TestDevice, texts: readonly string[]) => {
        for (const text of texts) {
          device.edit((data) => editDayRecord(data, FARM, (day) => void (day.comment = text)))
          await device.store.saveNow()
          await settleLines(3)
        }
      }
      await type(devices[0], ['give 0.5 ml/kg'])
      await syncAll(devices)
      devices[first]!.line.setUp(false)
      // Without this only the device named by `first` is offline, and the other one's steps reach
      // the third device as they are typed.
      if (isAlone) for (const device of devices) device.line.setUp(false)
      await settleLines()
      await type(devices[0], ['give 0. ml/kg', 'give 0.7 ml/kg', 'give 0.75 ml/kg'])
      await type(devices[1], ['give 0. ml/kg', 'give 0.2 ml/kg', 'give 0.25 ml/kg'])
      for (const device of devices) device.line.setUp(true)
      await syncAll(devices, 3)
      const [comment, ...others] = devices.map(({ data }) => data.days[FARM]!.comment)
      expect(others).toEqual([comment, comment])
      // Both kept the '0.' and typed their digits behind it, so a merge letter by letter could
      // give '0.7525', a dose that nobody wrote. Each number has to stand there whole; which comes
      // first is open, as long as all devices agree.
      expect(['give 0.75 0.25 ml/kg', 'give 0.25 0.75 ml/kg']).toContain(comment)
    })

for (const order of [
  [1, 2],
  [2, 1],
])
  test(`a task stays deleted whose words somebody knew who deleted it, also when another one deletes it later who did not (${order.join(' before ')})`, async () => {
    const { devices } = await groupOf(3)
    const [one, two, three] = devices
    one.edit((data) =>
      editDayRecord(data, FARM, ({ tasks }) => void tasks.push({ id: bookId(50), text: 'milk', mark: 0 } as Task)),
    )
    await syncAll(devices)
    const remove = (data: PlannerDraft) => void data.days[FARM]!.tasks.splice(0, 1)
    three.line.setUp(false)
    await settleLines()
    // Reaches the service while the third device is offline. Of the two that delete below, only
    // this one knows 'bread'.
    two.edit(write((task) => (task.text = 'milk, bread')))
    await two.sync()
    two.line.setUp(false)
    await settleLines()
    for (const device of [two, three]) {
      // Ten seconds on all clocks before each deletion, so the one made without knowing 'bread' is
      // the later of the two.
      for (const each of devices) each.aheadMs += 10_000
      device.edit(remove)
      await device.store.saveNow()
    }
    // The later deletion would by itself give way to the unknown words. The earlier one knew them,
    // and that has to settle it in whichever order the two arrive.
    for (const at of order) {
      devices[at]!.line.setUp(true)
      await devices[at]!.sync()
    }
    await syncAll(devices, 3)
    expect(devices.map(tasksOf)).toEqual([[], [], []])
  })

test('a task with new words that shows on two days, as it has just come back on one, stays when it is deleted there', async () => {
  const { devices } = await groupOf(3)
  const [phone, desk, third] = devices
  phone.edit((data) =>
    editDayRecord(data, FARM, ({ tasks }) => void tasks.push({ id: bookId(50), text: 'milk', mark: 0 } as Task)),
  )
  await syncAll(devices)
  phone.line.setUp(false)
  await settleLines()
  // Moves the task and deletes it in its new place, both offline, so the others learn of the two
  // changes together.
  phone.edit(move)
  phone.edit((data) => void data.days[LATER]!.tasks.pop())
  phone.line.setUp(true)
  for (const device of [phone, third]) await device.sync()
  // The desk writes in the task on FARM before it has taken in what the phone did there.
  desk.edit(write((task) => (task.text = 'milk, bread')))
  await settleLines()
  await third.sync()
  await settleLines()
  // The state that this test is about: one task, shown on both days with the same words.
  expect(tasksOf(desk)).toEqual([FARM, LATER].map((day) => [day, 'milk, bread', 0]))
  desk.line.setUp(false)
  // Removes only the row on LATER. As the task has one id, this must not be taken as deleting it
  // on FARM too.
  desk.edit((data) => void data.days[LATER]!.tasks.pop())
  desk.line.setUp(true)
  await syncAll(devices, 4)
  expect(devices.map((device) => tasksOf(device).map(([, text]) => text))).toEqual(devices.map(() => ['milk, bread']))
})

test('a deleted task comes back everywhere with words that had arrived, but did not show yet where it was deleted', async () => {
  const { devices } = await groupOf(3)
  const [one, two] = devices
  one.edit((data) =>
    editDayRecord(data, FARM, ({ tasks }) => void tasks.push({ id: bookId(50), text: 'milk', mark: 0 } as Task)),
  )
  await syncAll(devices)
  // What it cannot store, it does not show.
  one.fate = (what) => (what === 'database' ? 'fails' : 'lands')
  one.edit((data) => editDayRecord(data, LATER, (day) => void (day.comment = 'rain')))
  await one.store.saveNow()
  two.edit(write((task) => (task.text = 'milk, bread')))
  await settleLines()
  // The new words have reached this device, but as it could not store them it still shows 'milk'.
  // The deletion below is made by somebody who has not seen them.
  expect(tasksOf(one)).toEqual([[FARM, 'milk', 0]])
  one.edit((data) => void data.days[FARM]!.tasks.splice(0, 1))
  await settleLines()
  one.fate = () => 'lands'
  await syncAll(devices, 3)
  // Arriving is not the same as being seen: the deletion gives way as if the words had still been
  // under way.
  expect(devices.map(tasksOf)).toEqual(devices.map(() => [[FARM, 'milk, bread', 0]]))
})
