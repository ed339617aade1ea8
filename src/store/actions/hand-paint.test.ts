/*
 * Checks that hours painted by hand survive what happens to a task that has a time in the same
 * pen. Each entry of steps names a change, the cells expected on Monday afterwards and, where
 * something moves, those of another day. Every entry runs twice, with the painting done before and
 * after the task gets its time. The days are compared as text that painted makes from their slots.
 */
import { expect, test } from 'vitest'
import { swapDayPage } from '../../core/edits/swap.ts'
import type { DayKey } from '../../core/records/types.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import { slotOfClockText } from '../../core/timetable/slots.ts'
import { startStroke } from '../../core/timetable/strokes.ts'
import type { PlannerStore } from '../planner-store.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'

const [MONDAY, TUESDAY, WEDNESDAY] = ['2026-03-02', '2026-03-03', '2026-03-04'] as const
const [ORANGE, BLUE] = [1, 2]

/** The painted cells of a time log day, each hour as its six tens of minutes: "10 11111. 17 111111". */
function painted(store: PlannerStore, day: DayKey): string {
  const { slots } = store.getState().day(day)
  const hours = Array.from({ length: 24 }, (_, row) => slots.slice(row * 6, row * 6 + 6))
  // The day starts at 6, so row 3 is 9 o'clock: 9:50 is slot 23, the last of that row, and reads
  // "9 .....1". Hours without a painted cell are left out.
  return hours.flatMap((hour, row) => (hour.some((pen) => pen >= 0) ? `${row + 6} ${words(hour)}` : [])).join(' ')
}
/**
 * A negative pen is an empty cell. Pens need one digit here, or the six places would no longer
 * line up.
 */
const words = (hour: readonly number[]) => hour.map((pen) => (pen < 0 ? '.' : pen)).join('')

function paint(store: PlannerStore, day: DayKey, from: string, to: string, pen = ORANGE): void {
  const [first, end] = [from, to].map(slotOfClockText) as [number, number]
  const tool = { word: 'pen', pen, marker: '' } as const
  const stroke = startStroke(tool, standardClock, store.getState().day(day).slots, first)
  // The end is exclusive but current is the last cell painted: 9:50 to 10:50 runs from slot 23 to
  // slot 28.
  store.paintStroke(day, { ...stroke, current: end - 1, moved: true })
}

async function planner() {
  const { store } = await loadedStore([
    plannerWith('', (data) => {
      for (const day of [MONDAY, TUESDAY, WEDNESDAY]) swapDayPage(data, bookId(1), day, 'tlog', new Date(0))
    }),
  ])
  // The task has the pen that paint uses by default, so its cells look just like the painted ones
  // and colour cannot tell them apart.
  const task = store.addTask(MONDAY, 0, ORANGE)
  store.setTaskText(MONDAY, task, '상담')
  return { store, task }
}

type Step = (store: PlannerStore, task: string) => unknown
/**
 * The painting covers 9:50 to 10:50 and the task 10 to 11, so the cell at 10:50 belongs to the
 * task alone. It is the one that empties when the task goes, or turns to 2 with the blue pen.
 */
const steps: [what: string, step: Step, monday: string, other?: [day: DayKey, cells: string]][] = [
  ['its time changes', (store, task) => store.setTaskTime(MONDAY, task, '17-18'), '9 .....1 10 11111. 17 111111'],
  [
    'its time has changed twice',
    (store, task) => {
      // This time overlaps the painting from 10:30 and runs past it; none of its own cells may
      // remain after the second change.
      store.setTaskTime(MONDAY, task, '10:30-12')
      store.setTaskTime(MONDAY, task, '7-8')
    },
    '7 111111 9 .....1 10 11111.',
  ],
  ['its time is cleared', (store, task) => store.setTaskTime(MONDAY, task, ''), '9 .....1 10 11111.'],
  [
    'its time is cleared after another task was deleted',
    (store, task) => {
      const other = store.addTask(MONDAY, 1, ORANGE)
      store.setTaskTime(MONDAY, other, '8-9')
      store.deleteTask(MONDAY, other)
      store.setTaskTime(MONDAY, task, '')
    },
    '9 .....1 10 11111.',
  ],
  ['it gets another pen', (store, task) => store.setCategory(MONDAY, task, BLUE), '9 .....1 10 111112'],
  ['it is deleted', (store, task) => store.deleteTask(MONDAY, task), '9 .....1 10 11111.'],
  [
    'it is deleted, brought back, and deleted again',
    (store, task) => {
      store.deleteTask(MONDAY, task)
      store.undo()
      expect(painted(store, MONDAY)).toBe('9 .....1 10 111111')
      store.redo()
    },
    '9 .....1 10 11111.',
  ],
  [
    'it moves to a blank day',
    (store, task) => store.moveTasksToDay(MONDAY, [task], TUESDAY),
    '9 .....1 10 11111.',
    [TUESDAY, '10 111111'],
  ],
  [
    'it moves to a day painted in its pen, and on',
    (store, task) => {
      // One cell, 10:20, lies under the hour that the task brings along, and it alone must stay
      // when the task moves on.
      paint(store, TUESDAY, '10:20', '10:30')
      store.moveTasksToDay(MONDAY, [task], TUESDAY)
      store.moveTasksToDay(TUESDAY, [task], WEDNESDAY)
    },
    '9 .....1 10 11111.',
    [TUESDAY, '10 ..1...'],
  ],
  [
    'its page moves, and it is deleted there',
    (store, task) => {
      // The painting travels with the page, so it is expected on Wednesday.
      store.redate(MONDAY, WEDNESDAY)
      store.deleteTask(WEDNESDAY, task)
    },
    '',
    [WEDNESDAY, '9 .....1 10 11111.'],
  ],
]

const orders: [when: string, painting: 'before' | 'after'][] = [
  ['that were painted already', 'before'],
  ['that are painted over it', 'after'],
]
for (const [when, painting] of orders)
  test.each(steps)(`hours ${when} in the pen of a task with a time stay when %s`, async (_, step, monday, other) => {
    const { store, task } = await planner()
    if (painting === 'before') paint(store, MONDAY, '9:50', '10:50')
    store.setTaskTime(MONDAY, task, '10-11')
    if (painting === 'after') paint(store, MONDAY, '9:50', '10:50')
    // Both orders must give the same cells before the step runs, which is why one expected text
    // serves for both.
    expect(painted(store, MONDAY)).toBe('9 .....1 10 111111')
    step(store, task)
    expect(painted(store, MONDAY)).toBe(monday)
    if (other) expect(painted(store, other[0])).toBe(other[1])
  })
