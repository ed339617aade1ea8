// What hangs on a task, through every way in which it comes to another day.
import { expect, test } from 'vitest'
import { emptyDay } from '../../core/records/day.ts'
import type { DayKey } from '../../core/records/types.ts'
import { timeLogEntryOf } from '../../core/time-log/time-log.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'

const [MONDAY, TUESDAY, WEDNESDAY, THURSDAY] = ['2026-03-02', '2026-03-03', '2026-03-04', '2026-03-05'] as const
const TASK = 'B0000000-0000-4000-8000-000000000001'
type Store = Awaited<ReturnType<typeof loadedStore>>['store']

/** `stays`: the task itself is marked as moved, and a copy of it goes on. The time that it took stays with it then. */
const ways: [way: string, to: DayKey, stays: boolean, ...steps: ((store: Store) => unknown)[]][] = [
  ['is postponed', TUESDAY, true, (store) => store.postpone(MONDAY, TASK)],
  ['is marked as moved', TUESDAY, true, (store) => store.setMark(MONDAY, TASK, 4)],
  ['is carried to a day', THURSDAY, true, (store) => store.carryTo(MONDAY, TASK, THURSDAY)],
  ['is moved to a day', THURSDAY, false, (store) => store.inserts.moveTask(bookId(1), MONDAY, TASK, THURSDAY)],
  ['is moved with others', THURSDAY, false, (store) => store.moveTasksToDay(MONDAY, [TASK], THURSDAY)],
  ['goes with its page', THURSDAY, false, (store) => store.redate(MONDAY, THURSDAY)],
  [
    'is postponed before its page moves',
    WEDNESDAY,
    true,
    (store) => store.postpone(MONDAY, TASK),
    (store) => store.redate(MONDAY, TUESDAY),
  ],
  [
    'is postponed to a day that is skipped then',
    WEDNESDAY,
    true,
    (store) => store.postpone(MONDAY, TASK),
    (store) => store.skipDay(TUESDAY),
  ],
]

/**
 * The day after each day on which the task can land; Monday has no entry because no way ends
 * there. A reminder at 02:00 on Tuesday belongs to the night after Monday, so a task that lands on
 * Thursday must have it at 02:00 on 2026-03-06.
 */
const nextDay: Record<DayKey, DayKey> = { [TUESDAY]: WEDNESDAY, [WEDNESDAY]: THURSDAY, [THURSDAY]: '2026-03-06' }
const reminders: [when: string, reminder: string, after: (to: DayKey) => string][] = [
  ['on its day', `${MONDAY}T21:00@pc`, (to) => `${to}T21:00@pc`],
  ['in the night after it', `${TUESDAY}T02:00`, (to) => `${nextDay[to]}T02:00`],
  ['on a day of its own', '2026-03-20T09:00', () => '2026-03-20T09:00'],
]

// Crosses the eight ways with the three reminders, which makes 24 tests. In the ways with two
// steps, the second has to push on the copy that the first one wrote: postponed to Tuesday, it
// ends on Wednesday once Tuesday is taken or skipped.
for (const [way, to, stays, ...steps] of ways)
  test.each(reminders)(`a task that ${way} keeps all that hangs on it, and its reminder %s`, async (_, rm, after) => {
    const belongings = { cat: 2, fit: 'shrink', pr: 40, dt: 'two of them', rm } as const
    const { store } = await loadedStore([
      plannerWith('', (data) => {
        data.days[MONDAY] = { ...emptyDay(), tasks: [{ id: TASK, text: 'stamps', mark: 2, row: 0, ...belongings }] }
      }),
    ])
    // Logged before the first snapshot is taken, so the undo loop below stops short of this step.
    store.setTaskTime(MONDAY, TASK, { s: 540, e: 600 })
    // One snapshot before the steps and one after each of them: two steps give three.
    const seen = [store.getState().data]
    for (const step of steps) {
      step(store)
      seen.push(store.getState().data)
    }
    const { data } = store.getState()
    const [task] = data.days[to]!.tasks
    // A copy starts with mark 0 yet keeps the progress of 40, while a task that moves itself keeps
    // its mark 2.
    expect(task).toMatchObject({ ...belongings, text: 'stamps', mark: stays ? 0 : 2, rm: after(to) })
    expect(timeLogEntryOf(data, to, task!.id)).toEqual(stays ? null : { s: 540, e: 600 })
    // The last snapshot is the present state and is left out. Each step has to be exactly one undo
    // step, or the days would not match here.
    for (const before of seen.slice(0, -1).reverse()) {
      store.undo()
      expect(store.getState().data.days).toEqual(before.days)
    }
    for (const next of seen.slice(1)) {
      store.redo()
      expect(store.getState().data.days).toEqual(next.days)
    }
  })
