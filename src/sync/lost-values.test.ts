// Two people write a category or an amount in the same place of a ledger's row.
import { expect, test } from 'vitest'
import { extPatch, extRecord, extSet } from '../core/records/ext-bag.ts'
import { insertEditKey } from '../store/edit-keys.ts'
import { bookId } from '../store/testing.ts'
import { prepareRandomRuns, repeatably } from './random-runs.ts'
import { groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

const SHEET = bookId(70)
const NS = 'ins-2026-03'
const MS_PER_TURN = 10

prepareRandomRuns()

const wait = (ms: number) => settleLines(ms / MS_PER_TURN)

async function type(device: TestDevice, field: string, text: string): Promise<void> {
  device.focus(insertEditKey(SHEET, field))
  for (let end = 1; end <= text.length; end++) {
    device.edit((data) => extPatch(data, NS, SHEET, { [field]: text.slice(0, end) }))
    await wait(100)
  }
  device.focus(null)
}

type Way = 'at once' | 'a moment later' | 'apart' | 'apart, and restart' | 'one after the other'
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
        const first = type(one, field, texts[0])
        if (way !== 'at once') await first.then(() => wait(way === 'a moment later' ? 100 : 2000))
        await type(other, field, texts[1])
        for (const device of way === 'apart, and restart' ? devices : []) {
          await device.store.saveNow()
          await device.run('sync.now', {})
          await device.start()
        }
        for (const device of isFirstBack ? devices : devices.toReversed()) {
          device.line.setUp(true)
          await syncAll([device], 2)
        }
        await wait(10_000)
        await syncAll(devices, 2)
        await wait(10_000)
        for (const { data } of devices) {
          const rows = Object.entries(extRecord(data, NS, SHEET)!).filter(
            ([name, text]) => /^l[ica]/.test(name) && text,
          )
          expect(Object.fromEntries(rows)).toEqual({ li0: 'coffee', [field]: texts[1] })
        }
        const notices = devices.map(({ store }) =>
          store.getState().notices.map(({ message }) => message.split(': ')[1]),
        )
        expect(notices).toEqual(told)
      }))
