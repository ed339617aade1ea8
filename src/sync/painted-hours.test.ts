// Several people paint in the timetable of one day.
import { afterEach, expect, test } from 'vitest'
import { editDayRecord } from '../core/edits/day.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

/**
 * Checks that strokes painted on two devices while their lines are down merge cell by cell. Each
 * case shares a first stroke among three devices, cuts the lines, paints once on two of them,
 * reconnects, and expects the same two hours on all three, the third having painted nothing.
 */
const DAY = '2026-03-02'
afterEach(endDevices)

/** Of the first hour and the next one, a sign for each ten minutes. */
const hoursOf = ({ data }: TestDevice) =>
  (data.days[DAY]?.slots ?? [])
    .slice(0, 12)
    .map((pen) => (pen < 0 ? '.' : pen))
    .join('')
const paint = (device: TestDevice, from: number, pens: string) =>
  device.edit((data) =>
    editDayRecord(data, DAY, ({ slots }) => {
      // A dot stores -1, which hoursOf shows as a dot again. With one sign for each cell, only
      // pens 0 to 9 fit.
      for (const [at, pen] of [...pens].entries()) slots[from + at] = pen === '.' ? -1 : Number(pen)
    }),
  )

type Stroke = readonly [from: number, pens: string]
const cases: [name: string, first: Stroke, one: Stroke, other: Stroke, left: string][] = [
  ['in two halves of an hour that was free', [0, ''], [0, '111'], [3, '222'], '111222......'],
  ['across the same hour', [0, ''], [0, '22222'], [4, '1111'], '22221111....'],
  ['in an hour that is painted already', [0, '333333'], [0, '11'], [4, '22'], '113322......'],
  ['where the other rubs out a part', [0, '333333'], [0, '11'], [2, '....'], '11..........'],
  ['where the other has rubbed out the rest', [0, '333333'], [0, '11'], [1, '.....'], '1...........'],
  ['a whole hour of which the other paints a part', [0, ''], [0, '111111'], [4, '2222'], '11112222....'],
]
for (const [name, first, one, other, left] of cases)
  for (const closes of [false, true])
    test(`what two paint apart ${name} is all there${closes ? ', also when the programs were closed meanwhile' : ''}`, async () => {
      const { devices } = await groupOf(3)
      paint(devices[0], ...first)
      await syncAll(devices)
      for (const { line } of devices) line.setUp(false)
      await settleLines()
      paint(devices[0], ...one)
      // Makes the second stroke the later one, which decides the cells both touched: '22222' from
      // 0 and '1111' from 4 meet in cell 4, which ends as 1.
      devices[1].aheadMs = 1000
      paint(devices[1], ...other)
      // The lines are still down here, so the strokes have to outlast a restart before any other
      // device has them.
      for (const device of closes ? devices : []) {
        await device.sync()
        await device.start()
      }
      for (const { line } of devices) line.setUp(true)
      await syncAll(devices, 3)
      expect(devices.map(hoursOf)).toEqual([left, left, left])
    })
