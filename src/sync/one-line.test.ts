// Two or three people change one line, such as a task or a title, while they are apart.
import { afterEach, beforeEach, expect, test } from 'vitest'
import { parseLibraryText } from '../core/records/library.ts'
import { bookId } from '../store/testing.ts'
import type { JoinedText } from './long-texts.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice, until } from './testing.ts'

let devices: readonly TestDevice[]
// A new group for each test. `apart` and `written` work on this shared variable, so a test that
// makes devices of its own cannot use them.
beforeEach(async () => void ({ devices } = await groupOf(3)))
afterEach(endDevices)

/** Each does one of these things before anybody hears of the others. */
async function apart(...deeds: readonly ((device: TestDevice) => unknown)[]): Promise<void> {
  // All must know the same line before they part, also the first text that `written` has just put
  // in. Otherwise they would not be changing one common line.
  await syncAll(devices)
  for (const { line } of devices) line.setUp(false)
  for (const [at, deed] of deeds.entries()) {
    // The first deed goes to the first device and so on, so there can be three at most. Devices
    // without a deed just take in what the others did.
    deed(devices[at]!)
    await devices[at]!.store.saveNow()
    // So that one is later than the other.
    await new Promise((next) => setTimeout(next, 2))
  }
  for (const { line } of devices) line.setUp(true)
  await syncAll(devices, 3)
}

/** What all have in the end. */
async function written(text: JoinedText, first: string, ...lines: readonly string[]): Promise<string> {
  devices[0]!.edit((data) => text.write(data, first))
  await apart(...lines.map((line) => (device: TestDevice) => device.edit((data) => text.write(data, line))))
  // When all agree one text is left. When they do not, the different ones appear side by side with
  // a bar between them, and the comparison fails with both in view.
  return [...new Set(devices.map(({ data }) => text.read(data)))].join(' | ')
}

test('what each adds to a line of any kind is there, and a number that both change is what the later one wrote', async () => {
  for (const text of oneLineTexts) {
    // One adds `, 빵` at the end, one ` 2개` at the same spot and one `큰 ` in front. All three
    // additions must survive, and the later of the two at the end stands before the earlier.
    expect(await written(text, '우유', '우유, 빵', '우유 2개', '큰 우유'), text.what).toBe('큰 우유 2개, 빵')
    // The first changes the word and the other two the number. The word comes through beside the
    // number, and of 3500 and 4800 the one written last stays.
    expect(await written(text, '우유 1200', '두유 1200', '우유 3500', '우유 4800'), text.what).toBe('두유 4800')
  }
})

test('what two begin in an empty line of which there is one stands there side by side', async () => {
  for (const text of oneLineTexts.filter(({ isFixed }) => isFixed))
    expect(await written(text, '', '우유', '빵'), text.what).toBe('우유 빵')
})

test("a planner's name is a line, too", async () => {
  const call = (name: string) => (device: TestDevice) =>
    device.store.updateBook(bookId(1), (entry) => void (entry.name = name))
  await apart(call('Home'))
  // `apart` syncs first, so both start from `Home`. One adds behind it and the other in front,
  // where `Our home` also has a small h, and both changes show in the result.
  await apart(call('Home 2026'), call('Our home'))
  // The name stands in the library file, not in the data of the planner, so it is read from there.
  const names = devices.map(({ files }) => parseLibraryText(files.get('library')!).books.map(({ name }) => name))
  expect(names).toEqual(Array(3).fill([['Our', 'home', '2026'].join(' ')]))
})

test('a standard pen has just the name that somebody gave it, whatever happened to other pens before', async () => {
  const [first, second] = devices as [TestDevice, TestDevice]
  const call = (device: TestDevice, pen: number, name: string) =>
    device.edit(({ prefs }) => void (prefs.categories[pen]!.name = name))
  first.line.setUp(false)
  await settleLines()
  call(first, 0, '독서')
  // Leaves a naming and its undoing behind from the time without a line. Neither may show up in
  // the name that the pen gets afterwards.
  first.store.undo()
  first.line.setUp(true)
  first.controller.waking.networkChanged(true)
  await until(() => first.view.live)
  await settleLines()
  call(first, 0, '운동')
  // Goes on when the second device has the new name, so that its own change to another pen comes
  // surely after it.
  await until(() => second.data.prefs.categories[0]!.name === '운동')
  call(second, 2, '가족')
  await syncAll(devices, 3)
  const names = devices.map(({ data }) => data.prefs.categories.map(({ name }) => name).join())
  // Pens 0 and 2 have the new names, and the other five keep the ones they came with.
  expect(names).toEqual(Array(3).fill('운동,미팅,가족,기획,학습,개인,휴식·이동'))
})

test('undo takes back what one wrote oneself, and none of the words that came since', async () => {
  const task = oneLineTexts[0]!
  // After this all have `우유 2개, 빵`. The undo of the first device then takes out ` 2개`, which it
  // wrote, and must leave `, 빵` from the second.
  await written(task, '우유', '우유 2개', '우유, 빵')
  devices[0]!.store.undo()
  await syncAll(devices)
  expect(devices.map(({ data }) => task.read(data))).toEqual(Array(3).fill('우유, 빵'))
})

test('what one person writes leaves nothing beside it, and a line that two change for years does not grow', async () => {
  const task = oneLineTexts[0]!
  const [one, other] = devices as [TestDevice, TestDevice]
  const turn = async (device: TestDevice, line: string) => {
    device.edit((data) => task.write(data, line))
    await syncAll([one, other])
  }
  const stored = () => [...other.database.records.values()].join('')
  for (const line of ['우유', '우유 2개', '두유 2개']) await turn(one, line)
  // The word was replaced in the third turn. It must be gone from everything that the other device
  // has stored, not just from the line.
  expect(stored()).not.toContain('우유')
  for (let count = 0; count < 30; count++) await turn(count % 2 ? one : other, `우유 ${count}개`)
  // Measured after 30 turns, when the store has its usual size. Another 90 turns may add less than
  // a fifth, which leaves room for longer numbers but not for a trace of each turn.
  const { length } = stored()
  for (let count = 30; count < 120; count++) await turn(count % 2 ? one : other, `우유 ${count}개`)
  expect(stored().length).toBeLessThan(length * 1.2)
  expect([one, other].map(({ data }) => task.read(data))).toEqual(['우유 119개', '우유 119개'])
})

test('whoever goes on with a word that they have just added has it once, though somebody else deletes that task meanwhile', async () => {
  const task = oneLineTexts[0]!
  const [one, other] = devices as [TestDevice, TestDevice]
  const write = async (device: TestDevice, line: string) => {
    device.edit((data) => task.write(data, line))
    await settleLines()
  }
  await write(one, 'Tape')
  other.focus(task.editKey)
  await write(other, 'Tape red')
  one.edit((data) => task.remove!(data))
  await settleLines()
  // The task may be gone by now, and then `write` creates it again under the same id with the
  // whole line. `Tape` must not come back a second time from what was known before.
  for (const line of ['Tape reds', 'Tape reds, 20']) await write(other, line)
  other.focus(null)
  await syncAll(devices, 2)
  expect(devices.map(({ data }) => task.read(data))).toEqual(Array(3).fill('Tape reds, 20'))
})
