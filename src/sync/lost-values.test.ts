// Two people write or paint different things in one place, such as the amount of a ledger's row, a word of a task or an hour of a timetable.
import { expect, test } from 'vitest'
import { editDayRecord } from '../core/edits/day.ts'
import { extPatch, extRecord, extSet } from '../core/records/ext-bag.ts'
import { insertEditKey } from '../store/edit-keys.ts'
import { bookId } from '../store/testing.ts'
import { prepareRandomRuns, repeatably } from './random-runs.ts'
import { groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

const SHEET = bookId(70)
const NS = 'ins-2026-03'
const MS_PER_TURN = 10

prepareRandomRuns()

/**
 * Drops all up to the first ': ' of a message, so that the tables below name only what gave way,
 * such as 'coffee 120'.
 */
const noticesOf = ({ store }: TestDevice) =>
  store.getState().notices.map(({ message }) => message.slice(message.indexOf(': ') + 2))

/**
 * Takes milliseconds of the story and passes them on as turns: 5000 ms are 500 turns. Multiples of
 * MS_PER_TURN keep the turns whole.
 */
const wait = (ms: number) => settleLines(ms / MS_PER_TURN)

/**
 * Writes each beginning of the text as an edit of its own: '120' is stored as '1', '12' and '120'
 * within 300 ms, while the field keeps the focus.
 */
async function type(device: TestDevice, field: string, text: string): Promise<void> {
  device.focus(insertEditKey(SHEET, field))
  for (let end = 1; end <= text.length; end++) {
    device.edit((data) => extPatch(data, NS, SHEET, { [field]: text.slice(0, end) }))
    await wait(100)
  }
  device.focus(null)
}

type Way = 'at once' | 'a moment later' | 'apart' | 'apart, and restart' | 'one after the other'
/**
 * `told` lists the notices of the first writer, then those of the second. '4500' and '4,500' are
 * one amount, so nobody is told although the later spelling stays; correcting what has been seen
 * brings no notice either.
 */
const cases: [what: string, way: Way, field: string, texts: [string, string], told: [string[], string[]]][] = [
  ['two amounts', 'at once', 'la0', ['120', '3400'], [['coffee 120'], []]],
  ['two amounts', 'a moment later', 'la0', ['120', '3400'], [['coffee 120'], []]],
  ['two amounts', 'apart', 'la0', ['120', '3400'], [['coffee 120'], []]],
  ['two amounts', 'apart, and restart', 'la0', ['120', '3400'], [['coffee 120'], []]],
  ['an amount that is corrected', 'one after the other', 'la0', ['120', '3400'], [[], []]],
  ['one amount', 'at once', 'la0', ['4500', '4,500'], [[], []]],
  ['two categories', 'apart', 'lc0', ['Food', 'Culture'], [['coffee Food'], []]],
]
for (const [what, way, field, texts, told] of cases)
  for (const isFirstBack of [true, false])
    test(`a row holds the later of ${what}, and whoever wrote the other one is told (${way}, ${isFirstBack ? 'the earlier' : 'the later'} is back first)`, () =>
      repeatably(1, MS_PER_TURN, async () => {
        const { devices } = await groupOf(2, undefined, (device) => (device.options = { auto: true, socket: true }))
        const [one, other] = devices
        one.edit((data) => extSet(data, NS, SHEET, { k: 'ledger', at: 'd:2026-03-02', pos: 'after', li0: 'coffee' }))
        await wait(5000)
        const isApart = way.startsWith('apart')
        if (isApart) for (const { line } of devices) line.setUp(false)
        // Not awaited here, so that 'at once' lets both type together. The second text must then
        // be the longer one: '120' ends after 300 ms and '3400' after 400 ms, which makes '3400'
        // the later value that the test expects.
        const first = type(one, field, texts[0])
        if (way !== 'at once') await first.then(() => wait(way === 'a moment later' ? 100 : 2000))
        await type(other, field, texts[1])
        for (const device of way === 'apart, and restart' ? devices : []) {
          await device.store.saveNow()
          await device.run('sync.now', {})
          await device.start()
        }
        // The device that is back first syncs alone before the other's line goes up. `toReversed`
        // copies, so `told` still fits the order of `devices`.
        for (const device of isFirstBack ? devices : devices.toReversed()) {
          device.line.setUp(true)
          await syncAll([device], 2)
        }
        await wait(10_000)
        await syncAll(devices, 2)
        await wait(10_000)
        for (const { data } of devices) {
          // Takes in the items, categories and amounts of all rows, so a value that had landed in
          // another row would fail the comparison.
          const rows = Object.entries(extRecord(data, NS, SHEET)!).filter(
            ([name, text]) => /^l[ica]/.test(name) && text,
          )
          expect(Object.fromEntries(rows)).toEqual({ li0: 'coffee', [field]: texts[1] })
        }
        expect(devices.map(noticesOf)).toEqual(told)
      }))

const DAY = '2026-03-02'
const TASK = bookId(71)
/**
 * Keeps the other fields of the first task and sets one fixed id, so both devices change the same
 * task instead of adding two.
 */
const call = (text: string) => (device: TestDevice) =>
  device.edit((data) =>
    editDayRecord(data, DAY, (day) => void (day.tasks = [{ ...day.tasks[0], id: TASK, text, mark: 0 }])),
  )
/**
 * `to` is exclusive and a slot lasts ten minutes, with slot 18 at 9:00: slots 20 to 23 are the
 * 9:20–10:00 of the notice below.
 */
const paint = (from: number, to: number, pen: number) => (device: TestDevice) =>
  device.edit((data) => editDayRecord(data, DAY, ({ slots }) => void slots.fill(pen, from, to)))
const goal = (text: string) => (device: TestDevice) =>
  device.edit((data) => extSet(data, 'month-2026-03', 'goals', { t1: text }))

type Deed = (device: TestDevice) => unknown
/**
 * `first` is the state that both have seen, and `told` holds only for 'apart'. Where slots 22 to
 * 25 are rubbed out, `one` had painted just 22 and 23 of them, hence 9:40–10:00.
 */
const deeds: [what: string, first: Deed, one: Deed, other: Deed, told: [string[], string[]]][] = [
  ['one time of a task', call('치과 3시'), call('치과 4시'), call('치과 5시 반'), [['치과 4시'], []]],
  ['two words of a task', call('cold milk'), call('warm milk'), call('cold tea'), [[], []]],
  ['more onto one word', call('6명'), call('6명KIDS'), call('6명으로 변경'), [[], []]],
  ['one word of a goal', goal('run 5km'), goal('run 8km'), goal('run 10km'), [['run 8km'], []]],
  ['the same hours', paint(0, 1, 2), paint(18, 30, 0), paint(20, 24, 1), [['3월 2일 (월) 9:20–10:00 집중 업무'], []]],
  [
    'hours of which one is rubbed out',
    paint(18, 24, 2),
    paint(18, 24, 0),
    paint(22, 26, -1),
    [['3월 2일 (월) 9:40–10:00 집중 업무'], []],
  ],
  ['hours beside each other', paint(18, 24, 2), paint(24, 28, 0), paint(28, 34, 1), [[], []]],
  ['the same hours with one pen', paint(0, 1, 2), paint(18, 30, 0), paint(20, 24, 0), [[], []]],
]
for (const [what, first, one, other, told] of deeds)
  for (const way of ['apart', 'one after the other'])
    test(`whoever changes ${what} is told what gave way to somebody who had not seen it (${way})`, () =>
      repeatably(1, MS_PER_TURN, async () => {
        const { devices } = await groupOf(2, undefined, (device) => (device.options = { auto: true, socket: true }))
        first(devices[0])
        // Both must have the first state before the lines go down, or the two deeds would not
        // change the same thing.
        await wait(10_000)
        const isApart = way === 'apart'
        if (isApart) for (const { line } of devices) line.setUp(false)
        one(devices[0])
        await wait(2000)
        other(devices[1])
        await wait(100)
        for (const { line } of devices) line.setUp(true)
        await wait(20_000)
        await syncAll(devices, 2)
        await wait(10_000)
        expect(devices[0].data).toEqual(devices[1].data)
        expect(devices.map(noticesOf)).toEqual(isApart ? told : [[], []])
      }))
