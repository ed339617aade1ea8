// Several people write their lines on one day while they are apart: each list stands there in one piece. SYNC_SEEDS=500 tells that many stories.
import { expect, test } from 'vitest'
import { DailyPageGeometry } from '../core/daily/layout.ts'
import { editDayRecord } from '../core/edits/day.ts'
import { addTaskAtRow, dayTaskLayout } from '../core/tasks/rows.ts'
import { bookId } from '../store/testing.ts'
import { prepareRandomRuns, randomOf, repeatably, seeds } from './random-runs.ts'
import { groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

prepareRandomRuns()

const DAY = '2026-03-02'
const tasksOn = ({ data }: TestDevice) => data.days[DAY]?.tasks ?? []
/**
 * The row is part of the compared text, so devices that agree on the words but not on their places
 * fail too.
 */
const listed = (device: TestDevice) => tasksOn(device).map(({ text, row }) => `${row} ${text}`)

async function writeApart(seed: number): Promise<void> {
  const random = randomOf(seed)
  const { devices } = await groupOf(2 + random.below(2))
  let count = 0
  for (let round = 0; round < 2; round++) {
    for (const { line } of devices) line.setUp(false)
    // Each round begins below what is there: with the last task on row 3, at row 5 or 6, so an
    // empty row lies between the rounds. On an empty day the start is 0 or 1.
    const start = Math.max(0, ...tasksOn(devices[0]).map(({ row }) => row! + 2)) + random.below(2)
    const lists = devices.map((device, who) => {
      // In most cases there is no gap, so that the devices begin on the very same row and their
      // lists collide.
      const gap = random.below(4) ? 0 : random.below(3)
      return { device, who, row: start + gap, length: random.below(5), texts: [] as string[] }
    })
    while (lists.some(({ length, texts }) => texts.length < length)) {
      const list = random.pick(lists.filter(({ length, texts }) => texts.length < length))!
      const text = `${'abc'[list.who]}${++count}`
      list.device.edit((data) =>
        editDayRecord(data, DAY, (day) => {
          addTaskAtRow(day, { id: bookId(100 + count), text, mark: 0 }, list.row)
          // The task may not land on the row that was asked for, so its real row is looked up by
          // its text, which the counter keeps unique. The next line goes right below it.
          list.row = day.tasks.find((task) => task.text === text)!.row! + 1
        }),
      )
      list.texts.push(text)
      await settleLines(random.below(30))
    }
    for (const { line } of devices) line.setUp(true)
    await settleLines(100)
    await syncAll(devices, 3)
    for (const device of devices) expect(listed(device), `seed ${seed}`).toEqual(listed(devices[0]))
    const all = tasksOn(devices[0]).map(({ text }) => text)
    // On a full page each text looks for room of its own.
    if (dayTaskLayout(tasksOn(devices[0])).rows > DailyPageGeometry.taskCount) return
    for (const { texts } of lists) {
      // A device may have written nothing. Then any position will do, since the slice has length
      // 0; on an empty day `indexOf` gives -1 and the slice is empty as well.
      const at = all.indexOf(texts[0] ?? all[0]!)
      expect(
        all.slice(at, at + texts.length),
        `seed ${seed}, round ${round}: ${listed(devices[0]).join(', ')}`,
      ).toEqual(texts)
    }
  }
}

for (const seed of seeds)
  test(`what each has written line by line stays together (seed ${seed})`, () => repeatably(seed, 0.1, writeApart))
