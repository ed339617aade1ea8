/*
 * Follows a task's time from typed text to painted cells: the text is parsed, the range stored
 * beside the day, the cells repainted and the strip joined into bands. The edits go through
 * `edited`, because setting a time does not paint; `pruneTimeLogs` does that at the end of the
 * edit.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { emptyDay } from '../records/day.ts'
import { extRecord } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import {
  buildTimeStrip,
  pruneTimeLogs,
  repaintTaskCells,
  repaintWouldChange,
  setTaskTimeIn,
  timeLogRuns,
} from './paint.ts'
import { parseTimeRange } from './typed-times.ts'
import { hasTimeLog, setTimeLogMemo, slotsOfTimeLog, timeLogMemo, timeStripRangeText } from './time-log.ts'

/**
 * The second column is the normal text of the range, or the kind of failure. Bare hours take the
 * likely half of the day, so 10-2 ends at 14:00, while 22-3 runs over midnight. Minutes go to the
 * nearest ten, yet 23:58 stays at 23:50, the last start of a day.
 */
const typed: [text: string, result: string][] = [
  ['9-10:30', '9:00–10:30'],
  ['0930-1100', '9:30–11:00'],
  ['9시 반-11시', '9:30–11:00'],
  ['9시부터 11시까지', '9:00–11:00'],
  ['9 to 11', '9:00–11:00'],
  ['９－１１', '9:00–11:00'],
  ['오후 3시-5시', '15:00–17:00'],
  ['3pm-5', '15:00–17:00'],
  ['9-5pm', '9:00–17:00'],
  ['11pm-1', '23:00–1:00'],
  ['오전 9시-오후 1시', '9:00–13:00'],
  ['10-2', '10:00–14:00'],
  ['11-1', '11:00–13:00'],
  ['12-1', '12:00–13:00'],
  ['22-3', '22:00–3:00'],
  ['13-1', '13:00–1:00'],
  ['10:00-02:00', '10:00–02:00'],
  ['9:05-10', '9:10–10:00'],
  ['9:04-10', '9:00–10:00'],
  ['23:58-24', '23:50–24:00'],
  ['0-24', '0:00–24:00'],
  ['24-1', '0:00–1:00'],
  ['9시 30-11', '9:30–11:00'],
  ['22-0', '22:00–24:00'],
  ['0-0', 'zero'],
  ['9-9', 'zero'],
  ['9', 'end'],
  ['9-', 'end'],
  ['-9', 'format'],
  ['9-10-11', 'format'],
  ['abc', 'format'],
  ['25-26', 'range'],
  ['9:75-10', 'range'],
  ['13pm-2', 'range'],
  ['오후 3시pm-5', 'format'],
  ['  ', 'clear'],
]
test('a typed range reads as the person means it, and its text reads back the same', () => {
  const read = (text: string) => {
    const range = parseTimeRange(text)
    return 'clear' in range ? 'clear' : range.ok ? range.text : range.error
  }
  expect(typed.map(([text]) => [text, read(text)])).toEqual(typed)
  // This is why one result says 02:00: without the zero, 10:00–2:00 could be taken for 10-2, which
  // ends at 14:00.
  for (const [, text] of typed) if (text.includes('–')) expect(read(text)).toBe(text)
})

const DAY = '2026-03-01'
function planner(): PlannerData {
  const data = produce(emptyPlannerData() as PlannerData, (data) => {
    const day = emptyDay()
    day.tasks.push(
      { id: 'a', text: '', mark: 0, row: 0, cat: 0 },
      { id: 'b', text: '', mark: 0, row: 1, cat: 1 },
      { id: 'c', text: '', mark: 0, row: 2 },
    )
    data.days[DAY] = day
  })
  return edited(data, (draft) => {
    setTaskTimeIn(draft, DAY, 'a', '9-11', null)
    setTaskTimeIn(draft, DAY, 'b', '10-10:30', null)
  })
}
/**
 * `pruneTimeLogs` compares the day before the edit with the draft, so it has to run after `edit`.
 * Every day counts as a time log page here.
 */
const edited = (data: PlannerData, edit: (draft: PlannerDraft) => void) =>
  produce(data, (draft) => {
    edit(draft)
    pruneTimeLogs(data, draft, () => 'tlog')
  })
/** The painted cells from 9:00 to 11:00. */
const cells = (data: PlannerData) => data.days[DAY]!.slots.slice(18, 30).join(' ')

test('the cells of a time log page follow the log, but not over what a person painted', () => {
  const data = planner()
  // Cell 0 is 6:00, so 9:00 is cell 18. Task b takes 24 to 26 from a, as its 30 minutes are
  // shorter than 120.
  expect(cells(data)).toBe('0 0 0 0 0 0 1 1 1 0 0 0')
  // An edit that writes cells is left as it is. In the next one, 5 differs from the 0 that the log
  // had painted, which marks the cell as the person's.
  const painted = edited(data, (draft) => void (draft.days[DAY]!.slots[18] = 5))
  const recoloured = edited(painted, (draft) => void (draft.days[DAY]!.tasks[0]!.cat = 2))
  expect(cells(recoloured)).toBe('5 2 2 2 2 2 1 1 1 2 2 2')
  expect(repaintWouldChange(recoloured, DAY, 'a')).toBe(true)
  expect(cells(produce(recoloured, (draft) => repaintTaskCells(draft, DAY, 'a')))).toBe('2 2 2 2 2 2 1 1 1 2 2 2')
  const deleted = edited(recoloured, (draft) => void draft.days[DAY]!.tasks.shift())
  expect(cells(deleted)).toBe('5 -1 -1 -1 -1 -1 1 1 1 -1 -1 -1')
  expect(extRecord(deleted, 'tlog-2026-03', `${DAY}/a`)).toBeNull()
  // The first text has no end and the second is for a task that is gone; both answer before
  // anything is written.
  const answers = ['9', '9-10'].map((text) =>
    produce(deleted, (draft) => void expect(setTaskTimeIn(draft, DAY, 'a', text, 1)).toMatch(/end|noTask/)),
  )
  expect(answers).toEqual([deleted, deleted])
})

test('the strip shows the painted pen first and the logged ones beside it', () => {
  const data = planner()
  const { slots, tasks } = data.days[DAY]!
  const strip = buildTimeStrip(slots, tasks, data, DAY, [0, 1, 2])
  // Cell 24 is painted with pen 1, but the log names that pen too, so the order of the rows stays.
  expect([strip[17], strip[18], strip[24]]).toEqual([[], [0], [0, 1]])
  const runs = timeLogRuns(
    strip,
    Array.from({ length: 144 }, (_, i) => i),
  )
  // Pen 0 breaks at 24 and 27 though its lane stays 0, because the number of lanes changes there.
  expect(runs.map(({ a, b, k, n, v }) => [a, b, k, n, v].join(' '))).toEqual([
    '18 23 0 1 0',
    '24 26 0 2 0',
    '24 26 1 2 1',
    '27 29 0 1 0',
  ])
  // 5:30 to 6:30 crosses the page's beginning at 6:00, so its cells go from the last ones on to
  // the first.
  expect(slotsOfTimeLog({ s: 330, e: 390 })).toEqual([141, 142, 143, 0, 1, 2])
  expect([timeStripRangeText(540, 630), timeStripRangeText(1380, 0)]).toEqual([
    '9:00 › 10:30 · 1h 30m',
    '23:00 › 24:00 · 1h',
  ])
})

test('the memo keeps three lines and goes when it is blank', () => {
  const data = emptyPlannerData()
  setTimeLogMemo(data, DAY, 'a\nb\nc\nd')
  expect([timeLogMemo(data, DAY), hasTimeLog(undefined, data, DAY)]).toEqual(['a\nb\nc', true])
  setTimeLogMemo(data, DAY, ' \n')
  // The emptied namespace goes as well, not just the memo.
  expect(data.ext).toEqual({})
})
