// One device moves pages with repeated tasks, while the other one has opened the same days by itself.
import { afterEach, expect, test } from 'vitest'
import { canonicalJson } from '../core/base/json.ts'
import { editDayRecord } from '../core/edits/day.ts'
import { redateDay } from '../core/edits/redate.ts'
import { detachOccurrence, makeRepeatFromTask, placeRepeatsOnDay } from '../core/edits/repeats.ts'
import type { PlannerDraft } from '../core/records/types.ts'
import { bookEntry, bookId } from '../store/testing.ts'
import { endDevices, groupOf, syncAll, type TestDevice } from './testing.ts'

const today = '2026-03-02'
const [before, day, there] = ['2026-03-09', '2026-03-10', '2026-03-12'] as const
const days = [before, day, there]
afterEach(endDevices)

const look = (device: TestDevice) => device.store.materialize(days, today)
/**
 * A mark of 0 adds nothing, so an open task reads "log" and one with mark 1 reads "log1". A day
 * without a record gives an empty string.
 */
const linesOn = ({ data }: TestDevice) =>
  days.map((each) => data.days[each]?.tasks.map(({ text, mark }) => `${text}${mark || ''}`).join(' ') ?? '')

const deeds: Record<string, [line: string, deed: (data: PlannerDraft, task: string) => unknown]> = {
  ticked: ['log1', (data) => editDayRecord(data, day, ({ tasks }) => void (tasks[0]!.mark = 1))],
  reworded: [
    'probe',
    (data, task) => {
      // The new text alone leaves the task tied to its repeat, so it is detached in the same edit.
      editDayRecord(data, day, ({ tasks }) => void (tasks[0]!.text = 'probe'))
      detachOccurrence(data, day, task, bookId(70))
    },
  ],
}
const cases = Object.keys(deeds).flatMap((what) => [true, false].map((both) => [what, both] as const))
test.each(cases)('a %s task on a moved page stands once on every device (both move it: %s)', async (what, both) => {
  const [line, deed] = deeds[what]!
  const { devices } = await groupOf(2)
  const [one, other] = devices
  one.edit((data) => {
    editDayRecord(data, today, ({ tasks }) => void tasks.push({ id: bookId(60), text: 'log', mark: 0 }))
    makeRepeatFromTask(
      data,
      today,
      bookId(60),
      { freq: 'weekly', on: [1, 2, 3, 4, 5, 6, 7], start: today },
      '',
      bookId(61),
    )
    // The repeat is placed on this one day only, since the deed needs a task there to change.
    placeRepeatsOnDay(data, bookEntry(1), day, today)
    deed(data, data.days[day]!.tasks[0]!.id)
  })
  await syncAll(devices)
  const movePages = (device: TestDevice) => {
    for (const [from, to] of [
      [day, there],
      [before, day],
    ] as const) {
      device.edit((data) => void redateDay(data, bookEntry(1), from, to, () => bookId(99)))
      look(device)
    }
  }
  // The other device opens all three days before any page moves, so it has repeats of its own
  // there.
  look(other)
  movePages(one)
  if (both) movePages(other)
  await syncAll(devices, 3)
  for (const device of devices) look(device)
  await syncAll(devices, 3)
  // The empty first day shows that looking again puts no new repeat on a page that was moved away.
  expect(devices.map(linesOn)).toEqual([
    ['', 'log', line],
    ['', 'log', line],
  ])
  // Equal lines could still hide different ids or fields, so the whole day records are compared
  // too.
  expect(canonicalJson(one.data.days)).toBe(canonicalJson(other.data.days))
})
