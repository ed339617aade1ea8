// Two devices at once, and when the engine acts by itself.
import { afterEach, expect, test, vi } from 'vitest'
import { editDayRecord, editTask, setCommentIn, setMemoIn } from '../core/edits/day.ts'
import { extPatch, extSet } from '../core/records/ext-bag.ts'
import { emptyPlannerData } from '../core/records/planner.ts'
import { dayKey } from '../core/sync/keys.ts'
import { commentEditKey, ddayEditKey, insertEditKey, noteEditKey, taskEditKey } from '../store/edit-keys.ts'
import { bookId, plannerWith } from '../store/testing.ts'
import { syllable } from '../ui/input/composition.ts'
import { editMarkStore, isOthersLine, isUnseenLine, othersStart } from '../ui/state/edit-marks.ts'
import { longTexts } from './long-texts.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice, until } from './testing.ts'

const DAY = '2026-03-02'
const TASK = bookId(50)
/**
 * A function, so that each group starts from a planner of its own and not from one that an earlier
 * test has changed.
 */
const planners = () => ({
  1: plannerWith('motto', (data) =>
    editDayRecord(data, DAY, ({ tasks }) => tasks.push({ id: TASK, text: '·', mark: 0 })),
  ),
})
const type = (device: TestDevice, text: string) =>
  device.edit((data) => editTask(data, DAY, TASK, (task) => (task.text = text)))
const taskOf = ({ data }: TestDevice) => data.days[DAY]!.tasks[0]!

// `running` puts fake timers in place, and the tests that do without it need the real ones back.
afterEach(() => {
  endDevices()
  vi.useRealTimers()
})

/** Devices that run by themselves, on a clock that the test moves. */
async function running(count: number) {
  const setup = await groupOf(count, planners())
  // The group is set up on real time, and the clock is replaced afterwards. Just the named
  // functions are faked, so other ways to wait still run by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] })
  const requests: [ms: number, device: number, what: string][] = []
  let began = 0
  for (const [at, device] of setup.devices.entries()) {
    device.options = {}
    await device.start()
    // Each request is noted with its time, its device and its kind, then let through unchanged. A
    // GET counts as a 'pull', anything else goes by the last part of its path, such as 'records'.
    device.line.meddle = ({ method, url }, pass) => (
      requests.push([Date.now() - began, at, method === 'GET' ? 'pull' : url.split('/').at(-1)!]),
      pass()
    )
  }
  // Time moves in steps, and what is under way may finish before each of them; in one big jump,
  // timers would run out while answers are still on their way. A time that is no multiple of the
  // step is rounded up: 120 ms in steps of 50 become 150.
  async function pass(ms: number, stepMs = 50): Promise<void> {
    for (let passed = 0; passed < ms; passed += stepMs) {
      await settleLines()
      await vi.advanceTimersByTimeAsync(stepMs)
    }
    await settleLines()
  }
  await pass(1000)
  // What the start itself requested is forgotten, and times count from here. The array is emptied
  // rather than replaced, because the listeners above keep pushing into this same one.
  requests.length = 0
  began = Date.now()
  return { ...setup, requests, pass }
}

test('letters show on the other device at once; the record follows as one write, which its writer does not pull back', async () => {
  const { devices, requests, pass } = await running(2)
  // Each letter has to arrive within 50 ms, long before any request is made: the list below has
  // its first entry in second 2.
  for (const text of ['ㅂ', '바', '밥']) {
    type(devices[0], text)
    await pass(50)
    expect(taskOf(devices[1]).text).toBe(text)
  }
  await pass(60_000, 250)
  // Two requests in a whole minute: the writer's push, and the pull of the other device. A third
  // entry would mean that the writer fetches its own record again, or that each letter was pushed
  // by itself.
  expect(requests.map(([ms, ...rest]) => [Math.floor(ms / 1000), ...rest])).toEqual([
    [2, 0, 'records'],
    [2, 1, 'pull'],
  ])
  expect(devices[1].file(1)!.days[DAY]!.tasks[0]!.text).toBe('밥')
})

test('alone, steady writing is pushed every five seconds; without a server, ever more rarely, until its socket is back', async () => {
  const { devices, requests, pass } = await running(1)
  const [device] = devices
  for (let second = 0; second < 6; second++) {
    type(device, `${second}`)
    await pass(1000)
  }
  // Six edits, a second apart, give one push at 5 s. If each new edit put the push off, steady
  // typing would never be sent.
  expect(requests.map(([ms]) => Math.round(ms / 1000))).toEqual([5])

  const tried: number[] = []
  // Answering null lets every request fail, while the time of each try is kept. The gaps between
  // them are taken from neighbours in `tried`: 2, 4, 8 and 16 seconds, 30 in all, which fit into
  // the 35 that pass.
  device.line.meddle = () => (tried.push(Date.now()), null)
  type(device, 'unsent')
  await pass(35_000, 250)
  expect([device.view.state, tried.slice(1).map((at, n) => Math.floor((at - tried[n]!) / 1000))]).toEqual([
    'offline',
    [2, 4, 8, 16],
  ])
  device.line.meddle = (_, answer) => answer()
  // The line goes down and up again to give the device a new connection. Two seconds would be far
  // too short for the next try if the gaps went on doubling, so it is the returning socket that
  // has to start the sync.
  device.line.setUp(false)
  device.line.setUp(true)
  await pass(2000)
  expect(device.view).toMatchObject({ state: 'idle', pending: 0, live: true })
})

test('what others write just as a device reaches the server again does not wait for the retry that was due', async () => {
  const { devices, pass } = await running(2)
  const [writer, reader] = devices
  reader.line.meddle = () => null
  type(reader, 'unsent')
  // Over a minute without answers makes the waits between the tries long, so a retry that is due
  // would not come within the five seconds at the end.
  await pass(70_000, 250)
  let hasPulled = false
  reader.line.meddle = ({ url }, answer) => ((hasPulled ||= url.includes('limit=500')), answer())
  reader.delay = () => settleLines(100)
  // The sync is not awaited on purpose. It is slowed down, the loop waits until its pull has gone
  // out, and only then does the writer push. So the new name falls into the time when the reader
  // is connected again but has already asked for what is new.
  const syncing = reader.run('sync.now', {})
  while (!hasPulled) await settleLines(1)
  writer.store.updateBook(bookId(1), (book) => (book.name = 'renamed'))
  await writer.sync()
  await syncing
  await pass(5000, 250)
  expect(reader.store.getState().userBooks()[0]!.name).toBe('renamed')
})

test('the field that is being typed in keeps its text until the typing pauses, a composed syllable for as long as it takes', async () => {
  const { devices, pass } = await running(2)
  const [other, typing] = devices
  const key = taskEditKey(DAY, TASK)
  typing.focus(key)
  type(typing, '하')
  syllable.isOpen = true
  await pass(100)
  // Text and mark change in one edit, but only the text is being typed in elsewhere. So the mark
  // arrives while the text is held back.
  other.edit((data) => editTask(data, DAY, TASK, (task) => Object.assign(task, { text: 'theirs', mark: 1 })))
  await pass(100)
  expect(editMarkStore.getState()).toEqual({ key, held: key })
  // After 20 seconds the field no longer counts as being typed in, `key` is null, but the open
  // syllable still holds the text. Once it is closed, a pause of a few seconds lets the other text
  // in.
  await pass(20_000, 500)
  expect([taskOf(typing), editMarkStore.getState()]).toMatchObject([
    { text: '하', mark: 1 },
    { key: null, held: key },
  ])
  syllable.isOpen = false
  await pass(5500, 250)
  expect([devices.map((device) => taskOf(device).text), editMarkStore.getState().held]).toEqual([
    ['theirs', 'theirs'],
    null,
  ])
})

test('only tasks with words reach others: two who press the same free line both keep theirs', async () => {
  const { devices } = await groupOf(2, { 1: plannerWith('motto') })
  const begin = (device: TestDevice, n: number) => {
    device.edit((data) =>
      editDayRecord(data, DAY, ({ tasks }) => tasks.push({ id: bookId(60 + n), text: '', mark: 0, row: 0 })),
    )
    device.focus(taskEditKey(DAY, bookId(60 + n)))
  }
  const write = (device: TestDevice, n: number, text: string) =>
    device.edit((data) => editTask(data, DAY, bookId(60 + n), (task) => (task.text = text)))
  const written = () => devices.map(({ data }) => data.days[DAY]?.tasks.map(({ row, text }) => `${row} ${text}`))
  // `forEach` hands over the position as second argument, so `n` is 0 and 1, and each device makes
  // an empty task with an id of its own on row 0.
  devices.forEach(begin)
  await settleLines()
  // Each sees just its own empty line. When the first gets its word, it is sent and takes row 0 on
  // both devices, and the empty line of the second moves to row 1, keeping its id, so the caret's
  // key still fits.
  expect(written()).toEqual([['0 '], ['0 ']])
  write(devices[0], 0, '우유')
  await settleLines()
  expect(written()).toEqual([['0 우유'], ['0 우유', '1 ']])
  write(devices[1], 1, '달걀')
  await syncAll(devices)
  expect(written()).toEqual([
    ['0 우유', '1 달걀'],
    ['0 우유', '1 달걀'],
  ])
})

test('a task that is deleted elsewhere stays with whoever goes on writing in it', async () => {
  const { devices } = await groupOf(2, planners())
  const [other, typing] = devices
  typing.focus(taskEditKey(DAY, TASK))
  type(typing, '우')
  await settleLines()
  other.edit((data) => editDayRecord(data, DAY, (day) => void (day.tasks = [])))
  await settleLines()
  type(typing, '우유')
  await syncAll(devices)
  expect(devices.map((device) => taskOf(device).text)).toEqual(['우유', '우유'])
})

/**
 * Makes one way to read and write for items of three kinds, so that the test below can treat them
 * alike. `write` replaces the whole list by this one item, or by an empty list when the text is
 * null, which is the deletion.
 */
const inDay = (list: 'tasks' | 'notes' | 'ddays', field: string, editKey: typeof taskEditKey, item: object) => ({
  editKey: editKey(DAY, TASK),
  // `Object(undefined)` is an empty object, so a missing item or a missing day reads as undefined
  // and does not throw.
  read: ({ data }: TestDevice) => Object(data.days[DAY]?.[list].find(({ id }) => id === TASK))[field] as unknown,
  write: (device: TestDevice, text: string | null) =>
    device.edit((data) =>
      editDayRecord(data, DAY, (day) =>
        Object.assign(day, { [list]: text === null ? [] : [{ id: TASK, ...item, [field]: text }] }),
      ),
    ),
})
const task = inDay('tasks', 'text', taskEditKey, { mark: 0 })
/** Its name is written in the window of the settings. */
const savedDDay = {
  editKey: null,
  read: ({ data }: TestDevice) => data.prefs.ddays.find(({ id }) => id === TASK)?.title,
  write: (device: TestDevice, title: string | null) =>
    device.edit(({ prefs }) => {
      prefs.ddays = title === null ? [] : [{ id: TASK, title, date: '2026-03-20T00:00:00Z' }]
    }),
}

for (const [what, { editKey, read, write }, gone] of [
  ['task that is emptied', task, ''],
  ['task that is deleted', task, null],
  [
    'note of the timetable that is deleted',
    inDay('notes', 'text', noteEditKey, { kind: 'text', start: 54, end: 56 }),
    null,
  ],
  ['D-day that is deleted', inDay('ddays', 'title', ddayEditKey, { date: '2026-03-20T00:00:00Z' }), null],
  ['saved D-day that is deleted', savedDDay, null],
] as const)
  test(`a ${what} elsewhere stays while somebody has the caret in it, and for good when they type there`, async () => {
    const { devices, pass } = await running(2)
    const [other, waiting] = devices
    const focus = (on: boolean) =>
      editKey === null ? waiting.store.setEditingDDay(on ? TASK : null) : waiting.focus(on ? editKey : null)
    const takeAway = async () => {
      write(other, gone)
      await pass(8000, 250)
      // Whoever took the words away must not get them back just because somebody's caret is in
      // them. An emptied text and a missing item both count as gone here.
      expect(read(other) || null).toBe(null)
    }
    write(other, '우유')
    await pass(8000, 250)
    focus(true)
    await takeAway()
    expect(read(waiting)).toBe('우유')
    // Typing makes the difference: the item returns on both devices. In the second round the caret
    // stays without a letter being typed, so the removal was merely put off and takes effect once
    // the field is left.
    write(waiting, '우유 둘')
    await pass(8000, 250)
    expect(devices.map(read)).toEqual(['우유 둘', '우유 둘'])

    await takeAway()
    focus(false)
    await pass(8000, 250)
    expect(devices.map((device) => read(device) || null)).toEqual([null, null])
  })

test('in a line, who goes on typing wins; who leaves the field gets the other text at once', async () => {
  const { devices } = await groupOf(2, planners())
  const [other, typing] = devices
  const write = async (device: TestDevice, text: string) => {
    type(device, text)
    await settleLines()
    return devices.map((device) => taskOf(device).text)
  }
  typing.focus(taskEditKey(DAY, TASK))
  await write(typing, 'a')
  // The pairs are what the other device and the typing one show. 'x' does not disturb the 'a' in
  // the focused field, 'ab' then replaces it on both, and 'y' again stays outside the field.
  expect([await write(other, 'x'), await write(typing, 'ab'), await write(other, 'y')]).toEqual([
    ['x', 'a'],
    ['ab', 'ab'],
    ['y', 'ab'],
  ])
  typing.focus(null)
  // There is no wait between leaving the field and this check: 'y' had arrived long before and was
  // held back, so it has to appear in the same moment.
  expect(typing.data.days[DAY]!.tasks[0]!.text).toBe('y')
})

for (const { what, editKey, write, read } of longTexts.filter((text) => text.editKey))
  test(`two who write in the same ${what} at once both keep every word, also of the letters that cross`, async () => {
    const { devices } = await groupOf(2, planners())
    const texts = ['오늘 저녁 일곱 시에 만나요.', 'Dinner is at seven tonight!']
    devices[0].edit((data) => write(data, ''))
    await syncAll(devices)
    const shown = ['', '']
    for (const device of devices) device.focus(editKey)
    // The loop runs to the length of the second text, the longer one; the slice of the first
    // simply stays complete once its end is reached.
    for (let letters = 1; letters <= texts[1]!.length; letters++) {
      for (const [at, device] of devices.entries()) {
        shown[at] = texts[at]!.slice(0, letters)
        device.edit((data) => write(data, shown[at]!))
        // Some letters go out without any wait and so cross those of the other device. At letter 3
        // the first device does not wait, since 3 % 3 is 0, while the second does, since 4 % 3 is
        // 1.
        if ((letters + at) % 3) await settleLines(letters % 5)
      }
      if (letters % 4 === 0) await settleLines()
      // As long as both carets are in the text, each sees exactly its own words. They are joined
      // after both have left, as one line each, in an order that is the same on both but not fixed
      // here.
      expect(devices.map(({ data }) => read(data))).toEqual(shown)
    }
    devices[0].focus(null)
    devices[1].focus(null)
    await syncAll(devices)
    const [one, other] = devices.map(({ data }) => read(data))
    expect(one).toBe(other)
    expect(one!.split('\n').toSorted()).toEqual(texts.toSorted())
  })

for (const { what, editKey, write, read, remove } of longTexts.filter((text) => text.remove))
  test(`whoever goes on writing in a ${what} that another device deletes keeps the whole text, in its order`, async () => {
    const { devices, pass } = await running(2)
    const [other, typing] = devices
    other.edit((data) => write(data, 'We signed today.'))
    await pass(8000, 250)
    typing.focus(editKey)
    let text = read(typing.data)
    async function writeOn(more: string): Promise<void> {
      for (const [at, letter] of [...more].entries()) {
        typing.edit((data) => write(data, (text += letter)))
        // Some letters are on their way by then.
        if (at === 4) other.edit(remove!)
        await pass(50)
      }
      await pass(8000, 250)
    }
    await writeOn(' The light is lovely')
    // The second piece is written with a clock that has suddenly jumped five minutes ahead, and is
    // deleted in the middle again.
    typing.aheadMs = 300_000
    await writeOn(', and so is the kitchen')
    typing.focus(null)
    await pass(8000, 250)
    expect(devices.map(({ data }) => read(data))).toEqual([text, text])
  })

for (const { what, editKey, write, read, remove } of longTexts.filter((text) => text.remove))
  test(`a ${what} of two comes back as it was when one of them deletes it, twice, knowing each letter, and the other goes on`, async () => {
    const { devices, pass } = await running(2)
    const [other, typing] = devices
    for (const [at, text] of ['scissors\nprinter', '열쇠는 관장님'].entries())
      devices[at]!.edit((data) => write(data, text))
    await pass(1000, 250)
    typing.focus(editKey)
    let text = read(typing.data)
    for (const more of ['\nask the care', 'taker bef', 'ore noon']) {
      for (const letter of more) {
        typing.edit((data) => write(data, (text += letter)))
        await pass(50)
      }
      // Unlike in the test above, the last letter has had time to arrive, so the deletion is made
      // by someone who has seen everything. It happens after the first two pieces; the third ends
      // in 'noon' and is left alone, so that the words can come to rest.
      if (!text.endsWith('noon')) other.edit(remove!)
      await pass(200)
    }
    typing.focus(null)
    await pass(8000, 250)
    expect(devices.map(({ data }) => read(data))).toEqual([text, text])
  })

for (const { what, write, read, remove } of longTexts.filter((text) => text.remove))
  test(`a ${what} that is deleted while another device writes there in a tunnel comes back with those words`, async () => {
    const { devices, pass } = await running(2)
    const [other, tunnel] = devices
    other.edit((data) => write(data, 'milk'))
    await pass(8000, 250)
    tunnel.line.setUp(false)
    await pass(1000)
    tunnel.edit((data) => write(data, 'milk and bread'))
    await pass(5000, 500)
    // The deletion is later than the words from the tunnel but was made without knowing them, so
    // the time alone must not decide. The second deletion, further down, comes after the words
    // were shown there, and that one holds.
    other.edit(remove!)
    await pass(5000, 500)
    tunnel.line.setUp(true)
    await pass(30_000, 500)
    expect(devices.map(({ data }) => read(data))).toEqual(['milk and bread', 'milk and bread'])
    other.edit(remove!)
    await pass(8000, 250)
    expect(devices.map(({ data }) => read(data))).toEqual(['', ''])
  })

for (const moves of [true, false])
  test(`letters that cross the ${moves ? 'move' : 'removal'} of their task are in it ${moves ? 'where it went' : 'when it comes back'}`, async () => {
    const { devices, pass } = await running(2)
    const [other, typing] = devices
    // Their stamps alone would say that they were seen.
    other.aheadMs = 300_000
    type(typing, 'bulb')
    await pass(8000, 250)
    // 'bulb' is known to both. The longer text and the move or removal follow one another without
    // a wait, so the other device acts on the short text while the rest is on its way.
    type(typing, 'bulbs for the hall')
    other.edit((data) => {
      const [task] = data.days[DAY]!.tasks.splice(0, 1)
      if (moves) editDayRecord(data, '2026-03-05', ({ tasks }) => tasks.push(task!))
    })
    await pass(8000, 250)
    // Every task of every day is listed, so a move that left a copy behind on the old day would
    // show as a second entry.
    const words = devices.map(({ data }) =>
      Object.entries(data.days).flatMap(([day, { tasks }]) => tasks.map(({ text }) => [day, text])),
    )
    const there = [[moves ? '2026-03-05' : DAY, 'bulbs for the hall']]
    expect(words).toEqual([there, there])
    other.edit((data) => data.days[there[0]![0]!]!.tasks.splice(0, 1))
    await pass(8000, 250)
    expect(devices.map(({ data }) => data.days[DAY]?.tasks ?? [])).toEqual([[], []])
  })

for (const first of [0, 1])
  test(`what two wrote in one comment while the server was away is joined, whichever comes back first (${first})`, async () => {
    const { devices } = await groupOf(2, planners())
    const texts = ['비가 온다.', 'I slept well.']
    for (const device of devices) device.line.setUp(false)
    await settleLines()
    for (const [at, device] of devices.entries()) {
      // The texts are written 100 seconds apart by their clocks, and both clocks are set alike
      // before the devices return. The later text must not simply replace the earlier one,
      // whichever reaches the server first.
      device.aheadMs = at * 100_000
      device.focus(commentEditKey(DAY))
      for (let letters = 1; letters <= texts[at]!.length; letters++)
        device.edit((data) => setCommentIn(data, DAY, texts[at]!.slice(0, letters)))
      device.focus(null)
    }
    for (const device of devices) device.aheadMs = 200_000
    for (const device of first ? devices.toReversed() : devices) {
      device.line.setUp(true)
      await device.sync()
    }
    await syncAll(devices, 3)
    const [one, other] = devices.map(({ data }) => data.days[DAY]!.comment)
    expect(one).toBe(other)
    expect(one!.split('\n').toSorted()).toEqual(texts.toSorted())
  })

for (const [seconds, end] of [
  [5, 'goes on'],
  [60, 'has died'],
] as const)
  test(`a ledger row that was written in a tunnel stands beside the other's when the connection ${end} after ${seconds} s`, async () => {
    const { devices, pass } = await running(2)
    // Whichever has the smaller id.
    for (const [round, inTunnel] of devices.entries()) {
      const other = devices[1 - round]!
      // Each device is in the tunnel once, with a new sheet per round, so that the rows of the
      // first round do not get in the way of the second.
      const sheet = bookId(71 + round)
      const rows = ({ data }: TestDevice) => {
        const cells = data.ext['ins-2026-03']![sheet]!
        return [0, 1].map((row) => `${String(cells[`li${row}`])} ${String(cells[`la${row}`])}`)
      }
      const write = (device: TestDevice, cells: Record<string, string>) => {
        for (const [name, value] of Object.entries(cells)) {
          device.focus(insertEditKey(sheet, name))
          device.edit((data) => extPatch(data, 'ins-2026-03', sheet, { [name]: value }))
        }
        device.focus(null)
      }
      inTunnel.edit((data) => extSet(data, 'ins-2026-03', sheet, { k: 'ledger', at: `d:${DAY}`, pos: 'after' }))
      await pass(10_000)
      const { delay } = inTunnel.line
      let leave = () => {}
      const silence = new Promise<void>((resolve) => (leave = resolve))
      // The line still counts as up, but nothing gets through, as its delay waits for a promise
      // that `leave` alone can fulfil. In the case 'has died' nobody calls it: what was sent then
      // stays stuck, and the row has to arrive over what follows.
      inTunnel.line.delay = () => silence
      write(inTunnel, { li0: '시장', la0: '1200' })
      await pass((seconds - 1) * 1000)
      // Both write into row 0, the other one a second before the tunnel ends. Neither may
      // overwrite the other, so one of the entries has to move to row 1, and both devices must
      // agree on which.
      write(other, { li0: 'bus', la0: '3300' })
      await pass(1000)
      inTunnel.line.delay = delay
      if (end === 'goes on') leave()
      await pass(90_000, 250)
      expect(rows(inTunnel)).toEqual(rows(other))
      expect(rows(other).toSorted()).toEqual(['bus 3300', '시장 1200'])
    }
  })

test('what another device is just writing is known as theirs, and whether it was seen: a line that it begins, and more at the end of a text, but no correction', async () => {
  const { devices } = await groupOf(2, planners())
  const comment = async (text: string) => {
    devices[0].edit((data) => setCommentIn(data, DAY, text))
    await settleLines()
    return othersStart(commentEditKey(DAY), text)
  }
  expect([await comment('W'), await comment('We')]).toEqual([0, 0])
  devices[1].aheadMs = 7000
  // The result is where the other's new words begin. 'Me' in place of 'We' changes a letter inside
  // the text and gives null; 'Me b' adds to the end of 'Me', so it begins at 2, and so does 'Me
  // by'. The clock was moved on before, so that the first words no longer count as just written.
  expect([await comment('Me'), await comment('Me b'), await comment('Me by')]).toEqual([null, 2, 2])
  const write = async (text: string) => {
    type(devices[0], text)
    await settleLines()
    return isOthersLine(taskEditKey(DAY, TASK), text)
  }
  // The task had a text already, and replacing it is a correction. After it has been emptied, '김'
  // begins a new line, and the line stays the other's with the next letter.
  expect(await write('rain')).toBe(false)
  await write('')
  expect([await write('김'), await write('김치')]).toEqual([true, true])
  const isUnseen = () => isUnseenLine(taskEditKey(DAY, TASK), '김치')
  expect(isUnseen()).toBe(true)
  // Two seconds later the line counts as seen, yet it is still known as the other's. The two
  // answers are independent.
  devices[1].aheadMs += 2000
  expect([isUnseen(), isOthersLine(taskEditKey(DAY, TASK), '김치')]).toEqual([false, true])
})

for (const [how, steps] of [
  ['at once', ['']],
  ['letter by letter', ['rai', 'ra', 'r', '']],
  ['in part', ['rai', 'ra']],
] as const)
  test(`what is taken out ${how} of words that another has just written stays out, unless their writer goes on`, async () => {
    const { devices } = await groupOf(2, planners())
    const [writer, other] = devices
    const write = async (device: TestDevice, text: string) => {
      device.focus(commentEditKey(DAY))
      device.edit((data) => setCommentIn(data, DAY, text))
      await settleLines()
    }
    const settled = async () => {
      for (const device of devices) device.focus(null)
      await syncAll(devices)
      return devices.map(({ data }) => data.days[DAY]!.comment)
    }
    for (const text of ['r', 'ra', 'rai', 'rain']) await write(writer, text)
    let drafts = 0
    // The condition is never true, so no draft is lost; the hook is there to count them. As many
    // drafts as removals means that the writer's device did not send its words again in answer.
    for (const { line } of devices) line.losesDraft = () => ++drafts < 0
    for (const text of steps) await write(other, text)
    // The devices do not argue.
    expect(drafts).toBe(steps.length)
    expect(await settled()).toEqual([steps.at(-1), steps.at(-1)])

    // The same removal has a different end when the writer goes on: 'sun' is written after the
    // other has emptied the field, and it stands whole, not just its last letter.
    for (const text of ['', 's', 'su']) await write(writer, text)
    await write(other, '')
    await write(writer, 'sun')
    expect(await settled()).toEqual(['sun', 'sun'])
  })

test('who begins to write while the engine is still starting keeps that text through the first pull', async () => {
  const { devices } = await groupOf(2, planners())
  const [other, typing] = devices
  const earlier = typing.controller
  typing.kill()
  // The other text is newer by a minute according to its clock, and it is on the server before the
  // device starts. By time alone it would win in the first pull.
  other.aheadMs = 60_000
  type(other, 'theirs')
  await other.sync()
  const starting = typing.start()
  // The start is not awaited; a new controller shows that it has begun. The typing then falls
  // between that moment and the end of the start.
  while (typing.controller === earlier) await settleLines(1)
  typing.focus(taskEditKey(DAY, TASK))
  type(typing, 'mine')
  await starting
  await typing.sync()
  expect(taskOf(typing).text).toBe('mine')
})

test('a draft that the engine cannot store stays out of the file, and is no edit after a kill', async () => {
  const { devices } = await groupOf(2, planners())
  const [writer, reader] = devices
  // The draft is shown but cannot be stored. Two edits of the reader's own are then saved to the
  // file, and had the half syllable gone along with them, it would look like a third one after the
  // kill and could stand against '밥'.
  reader.fate = (what) => (what === 'database' ? 'fails' : 'lands')
  type(writer, 'ㅂ')
  await settleLines()
  expect(taskOf(reader).text).toBe('ㅂ')
  reader.edit((data) => setCommentIn(data, DAY, 'mine'))
  // As another window does.
  await reader.store.editBook(bookId(1), (data) => setMemoIn(data, DAY, 0, 'mine too'))
  expect(await reader.store.saveNow()).toBe(true)
  reader.kill()
  type(writer, '밥')
  await writer.sync()
  reader.fate = () => 'lands'
  await reader.start()
  await syncAll(devices)
  for (const device of devices)
    expect(device.data.days[DAY]).toMatchObject({
      comment: 'mine',
      memos: ['mine too', '', ''],
      tasks: [{ text: '밥' }],
    })
})

for (const stored of ['stored', 'not stored'])
  test(`words written after a kill outdo the half-typed ones that went out before it, also when the clock is behind, and the time of other devices was ${stored}`, async () => {
    // The first device, the writer, is ten minutes behind, so its plain time would make everything
    // it writes older than the words of the other.
    const { devices } = await groupOf(2, planners(), (device, at) => (device.aheadMs = at ? 0 : -600_000))
    const [writer, reader] = devices
    const { delay } = writer
    // From here on, nothing the writer stores is ever finished. In one case this begins before the
    // other's words arrive, in the other after they have been synced.
    const stopStoring = () => (writer.delay = () => new Promise(() => {}))
    if (stored === 'not stored') stopStoring()
    reader.edit((data) => setMemoIn(data, DAY, 0, 'theirs'))
    await until(() => writer.data.days[DAY]!.memos[0] === 'theirs')
    if (stored === 'stored') {
      await syncAll(devices)
      stopStoring()
    }
    for (const text of ['ㅂ', '바', '밥']) type(writer, text)
    await settleLines()
    // The half-typed words go out only if the time of the other device could be stored. Where it
    // could not, they have not reached the reader, so after the kill nothing of them is left to
    // outdo.
    expect(taskOf(reader).text === '밥').toBe(stored === 'stored')
    writer.kill()
    // Without the old delay back, the new start could not store anything either.
    writer.delay = delay
    await writer.start()
    type(writer, '국')
    await syncAll(devices)
    expect(devices.map((device) => taskOf(device).text)).toEqual(['국', '국'])
  })

test('however often a device was started just before, what another writes seconds later stands', async () => {
  const { devices } = await groupOf(2, planners())
  const [restless, other] = devices
  // The other device is offline meanwhile and learns nothing of these starts, so its own clock
  // alone dates 'newer'. If every start moved the restless one some seconds ahead, five of them
  // would be enough to make 'older' look later, though it was written three seconds before.
  other.line.setUp(false)
  for (let start = 0; start < 5; start++) {
    type(restless, `start ${start}`)
    await restless.sync()
    await restless.start()
    for (const device of devices) device.aheadMs += 3000
  }
  type(restless, 'older')
  await restless.sync()
  for (const device of devices) device.aheadMs += 3000
  type(other, 'newer')
  other.line.setUp(true)
  await syncAll(devices)
  expect(devices.map((device) => taskOf(device).text)).toEqual(['newer', 'newer'])
})

test("undo takes back one's own edit, a reminder too, and leaves the other device's", async () => {
  const { devices } = await groupOf(2, planners())
  const [own, other] = devices
  own.store.setReminder(DAY, TASK, '2099-03-12T09:00')
  await syncAll(devices)
  expect(taskOf(other).rm).toBe('2099-03-12T09:00')
  type(other, 'theirs')
  await syncAll(devices)
  // The last edit made on this device is the reminder, while the text has since come from the
  // other. Undo must take back the one and not touch the other; `toEqual` lets the reminder be
  // missing or undefined.
  own.store.undo()
  await syncAll(devices)
  expect(devices.map(taskOf)).toEqual(devices.map(() => ({ id: TASK, text: 'theirs', mark: 0, row: 0 })))
})

for (const { what, editKey, write, read } of longTexts)
  for (const isShown of editKey ? [true, false] : [true])
    test(`undo takes one's own words out of a ${what}, and none of what another has written there ${isShown ? 'since' : 'unseen'}`, async () => {
      const { devices } = await groupOf(2, planners())
      const [own, other] = devices
      own.edit((data) => write(data, 'both know this'))
      await syncAll(devices)
      own.store.setTypingScope('own words')
      own.focus(editKey)
      own.edit((data) => write(data, 'both know this\nmine'))
      if (isShown) own.focus(null)
      await settleLines()
      // The new line goes in front of everything, so one's own words no longer stand where they
      // were typed. Undo has to find them again and take out just those, and redo has to put them
      // back behind the line of the other.
      other.edit((data) => write(data, `theirs\n${read(other.data)}`))
      await settleLines()
      expect(read(own.data).includes('theirs')).toBe(isShown)
      own.store.undo()
      own.focus(null)
      await syncAll(devices)
      expect(devices.map(({ data }) => read(data).trim())).toEqual(Array(2).fill('theirs\nboth know this'))
      own.store.redo()
      await syncAll(devices)
      expect(devices.map(({ data }) => read(data).trim())).toEqual(Array(2).fill('theirs\nboth know this\nmine'))
    })

test('a task that made way on its row stays where it is when the day is edited', async () => {
  const { devices } = await groupOf(2, planners(), (device) => (device.options = { auto: false }))
  devices.forEach((device, at) =>
    device.edit((data) =>
      editDayRecord(data, DAY, ({ tasks }) => tasks.push({ id: bookId(60 + at), text: `${at}`, mark: 0, row: 5 })),
    ),
  )
  await syncAll(devices)
  const rows = () => devices.map(({ data }) => data.days[DAY]!.tasks.map(({ row }) => row))
  expect(rows()).toEqual([
    [0, 5, 6],
    [0, 5, 6],
  ])
  // The task on row 5 is removed, which frees the row that the other one had wanted at first. That
  // one still stays on row 6 and does not slide back.
  devices[0].edit((data) => editDayRecord(data, DAY, ({ tasks }) => tasks.splice(1, 1)))
  await syncAll(devices)
  expect(rows()).toEqual([
    [0, 6],
    [0, 6],
  ])
})

for (const [name, setMs] of [
  ['', 0],
  [', also when its clock is set back by a day', -86_400_000],
] as const)
  test(`a draft whose sender never pushes is pushed by a device that saw it${name}`, async () => {
    const { devices, requests, pass } = await running(2)
    type(devices[0], 'last words')
    await pass(100)
    devices[0].kill()
    devices[1].aheadMs += setMs
    await pass(36_000, 500)
    // One push is expected, by the device that is still alive. With a steady clock it waits at
    // least 30 seconds, to leave the sender time for its own push. After the clock has been set
    // back it comes sooner, and must not wait for a day to pass.
    expect(requests.filter(([, , what]) => what === 'records').map(([ms, device]) => [ms >= 30_000, device])).toEqual([
      [setMs === 0, 1],
    ])
  })

test('words that were joined with newer ones do not bring older ones back when the record comes', async () => {
  const { devices } = await groupOf(2, planners(), (device) => (device.options = { auto: false, socket: true }))
  const [writer, reader] = devices
  const write = (device: TestDevice, text: string) => device.edit((data) => setCommentIn(data, DAY, text))
  writer.line.setUp(false)
  await settleLines()
  reader.focus(commentEditKey(DAY))
  write(reader, 'mine')
  reader.focus(null)
  writer.line.setUp(true)
  writer.controller.waking.networkChanged(true)
  await settleLines(50)
  // From here on the reader gets nothing of what the writer types as a draft, so it knows 'one'
  // and 'two' from records alone.
  writer.line.losesDraft = () => true
  write(writer, 'one')
  await settleLines()
  await writer.run('sync.now', {})
  write(writer, 'two')
  await settleLines(50)
  // The server still has what stood there before.
  await reader.run('sync.now', {})
  await syncAll(devices)
  // 'one' was replaced by its own writer, so it must not return as a third line. 'mine' comes from
  // somebody else and stays beside 'two'.
  for (const { data } of devices) expect(data.days[DAY]!.comment.split('\n').toSorted()).toEqual(['mine', 'two'])
})

test('what was written into a planner before it was opened does not replace what was typed over it since, after a kill', async () => {
  const { devices } = await groupOf(2, { ...planners(), 2: emptyPlannerData() })
  const [writer, reader] = devices
  await writer.store.editBook(bookId(2), (data) => setCommentIn(data, DAY, 'before'))
  for (const { store } of devices) await store.activate(bookId(2))
  writer.edit((data) => setCommentIn(data, DAY, 'after'))
  await until(() => reader.data.days[DAY]?.comment === 'after')
  writer.kill()
  // This makes sure that the kill came before the save: the file still has the old text, while the
  // other device already shows the new one. The start therefore brings an older text back, and it
  // must not pass for a fresh edit.
  expect(writer.file(2)!.days[DAY]!.comment).toBe('before')
  await writer.start()
  await syncAll(devices)
  expect(devices.map(({ data }) => data.days[DAY]!.comment)).toEqual(['after', 'after'])
})

test('what takes the place of a comment without being typed in it leaves words that have come and are not shown yet', async () => {
  const { devices } = await groupOf(2, planners())
  const [writer, reader] = devices
  const write = (device: TestDevice, text: string) => device.edit((data) => setCommentIn(data, DAY, text))
  reader.focus(commentEditKey(DAY))
  write(reader, 'before')
  reader.focus(null)
  await syncAll(devices)
  // Both clocks move on, so that the two texts below are clearly later than 'before', which both
  // devices know.
  for (const device of devices) device.aheadMs = 10_000
  reader.line.setUp(false)
  write(writer, 'theirs')
  await writer.sync()
  let hasCome = false
  reader.line.meddle = (_, pass) => ((hasCome = true), pass())
  reader.fate = (what) => {
    // The edit is made from within the storing, after an answer of the server has been let through
    // and while the old comment is still on the screen. It happens once, since the comment no
    // longer reads 'before' afterwards. The field has no focus, so the words that have arrived are
    // not protected by it.
    if (what === 'database' && hasCome && reader.data.days[DAY]!.comment === 'before') write(reader, 'mine')
    return 'lands'
  }
  reader.line.setUp(true)
  await reader.run('sync.now', {})
  await syncAll(devices)
  for (const { data } of devices) expect(data.days[DAY]!.comment.split('\n').toSorted()).toEqual(['mine', 'theirs'])
})

test('repeats wait from a start or a wake until the pull, and sleeping and closing send what waits', async () => {
  const { devices, group, pass } = await running(1)
  const [device] = devices
  // Reads the newest record of this day as the server holds it, so the checks see what was really
  // sent and not what the device believes.
  const onServer = () =>
    JSON.stringify(
      device.keys.decryptRecord(
        device.keys.rid(dayKey(bookId(1), DAY)),
        group.records.get(device.keys.rid(dayKey(bookId(1), DAY)))!.at(-1)!.ct,
      ),
    )
  // Gives two answers: whether the gate is open directly after the event, and whether it is 200 ms
  // later. A start and a wake give false and then true, as the pull comes in between; going to
  // sleep keeps it shut both times.
  const gateAround = async (what: () => unknown) => {
    await what()
    const isOpenAtOnce = device.gate.check()
    await pass(200)
    return [isOpenAtOnce, device.gate.check()]
  }
  expect(await gateAround(() => device.start())).toEqual([false, true])
  const { waking } = device.controller
  type(device, 'before sleep')
  expect([await gateAround(() => waking.willSleep()), onServer()]).toEqual([
    [false, false],
    expect.stringContaining('before sleep'),
  ])
  expect(await gateAround(() => waking.didWake())).toEqual([false, true])
  // Coming to the foreground without having slept does not shut the gate. A clock that jumps by an
  // hour does, just like an announced sleep.
  expect(await gateAround(() => waking.foreground())).toEqual([true, true])
  // A sleep that nobody announced.
  expect(await gateAround(() => vi.setSystemTime(Date.now() + 3_600_000))).toEqual([false, true])

  // With nothing waiting there is nothing to hold up the closing, so the answer is null and not a
  // promise. After an edit it is something to wait for, and the record is on the server once it is
  // done.
  expect(device.controller.beforeClose()).toBeNull()
  device.edit((data) => setMemoIn(data, DAY, 0, 'before closing'))
  await device.controller.beforeClose()
  expect(onServer()).toContain('before closing')

  device.line.setUp(false)
  // Without a server no pull can open the gate, so it is still shut after 200 ms. It must not stay
  // shut for good, though: within ten more seconds it opens by itself.
  expect(await gateAround(() => device.start())).toEqual([false, false])
  await pass(10_000, 500)
  expect(device.gate.check()).toBe(true)
})
