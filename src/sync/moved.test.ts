// Two people add words to something that a third one moves. None of them knows of the others.
import { afterEach, expect, test } from 'vitest'
import { carryTaskTo } from '../core/edits/move.ts'
import { redateDay } from '../core/edits/redate.ts'
import { writeMonthEvent } from '../core/monthly/events.ts'
import { extList, extPatch } from '../core/records/ext-bag.ts'
import type { PlannerData, PlannerDraft } from '../core/records/types.ts'
import { bookEntry, bookId } from '../store/testing.ts'
import { longTexts } from './long-texts.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { endDevices, groupOf, settleLines, syncAll } from './testing.ts'

const [DAY, LATER] = ['2026-03-02', '2026-03-05']
afterEach(endDevices)

type Move = (data: PlannerDraft) => unknown

const taskToAnotherDay: Move = (data) => {
  const task = data.days[DAY]!.tasks.find(({ text, dt }) => `${text} ${String(dt)}`.includes('rice'))!
  return carryTaskTo(data, bookEntry(1), DAY, task.id, LATER)
}
const withItsPage: Move = (data) => redateDay(data, bookEntry(1), DAY, LATER, () => bookId(99))
const toAnotherMonth: Move = (data) => {
  const [event] = extList(data, /^mev-/)
  return writeMonthEvent(data, { id: event!.id, text: 'rice', s: '2026-04-07' }, '2026-03-01T00:00:00Z')
}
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
  if (typeof value === 'string') return /rice|kimchi|tofu/.test(value) ? [value] : []
  return value && typeof value === 'object' ? Object.values(value).flatMap(textsIn) : []
}
const wordsOf = ({ days, ext }: PlannerData) =>
  textsIn([days, ext]).map((text) => text.trim().split(/\s+/).toSorted().join(' '))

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
      const { write } = [...longTexts, ...oneLineTexts].find((text) => text.what === what)!
      const { devices } = await groupOf(3)
      devices[0].edit((data) => write(data, 'rice'))
      await syncAll(devices)
      for (const device of devices) device.line.setUp(false)
      await settleLines()
      const add = (word: string) => (data: PlannerDraft) => void write(data, `rice ${word}`)
      const edits = [(data: PlannerDraft) => void expect(move(data)).toBeTruthy(), add('kimchi'), add('tofu')]
      // Whoever comes back last was the first to edit.
      for (const at of order.toReversed()) {
        devices[at]!.edit(edits[at]!)
        await devices[at]!.store.saveNow()
        for (const device of devices) device.aheadMs += 60_000
      }
      for (const at of order) {
        devices[at]!.line.setUp(true)
        await devices[at]!.sync()
      }
      await syncAll(devices, 3)
      expect(devices.map(({ data }) => wordsOf(data))).toEqual(devices.map(() => ['kimchi rice tofu']))
    },
  )
