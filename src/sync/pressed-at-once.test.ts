// Two people press the same thing at the same moment, each before the other's press can have been seen.
import { afterEach, expect, test } from 'vitest'
import { readBookmarks } from '../core/bookmarks/bookmarks.ts'
import { editDayRecord, editWeekRecord, taskOn } from '../core/edits/day.ts'
import { monthPlanOf } from '../core/month-plan/plan.ts'
import { extRecord, extSet } from '../core/records/ext-bag.ts'
import type { PlannerData } from '../core/records/types.ts'
import { standardClock } from '../core/timetable/clock.ts'
import { startStroke } from '../core/timetable/strokes.ts'
import { weekDiaryDays } from '../core/weekly/diary.ts'
import { tickPayment } from '../paper/ledger/month-record.ts'
import { cellsAsSeen } from '../paper/timetable/stroke-pointer.ts'
import type { PlannerStore } from '../store/planner-store.ts'
import { bookId } from '../store/testing.ts'
import { endDevices, groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

afterEach(endDevices)

/**
 * Runs one scenario over many kinds of toggle: two devices press the same thing within moments,
 * and the second press must not cancel the first, even though the first has already arrived. Then
 * the second device undoes, redoes, and presses again a minute later, which does switch it off.
 * Each case supplies the press and a way to read its state from a device's data. DAY serves as the
 * key of both the day and its week.
 */
const [DAY, MONTH, TASK, ITEM] = ['2026-03-02', '2026-03', bookId(70), bookId(71)]
const book = bookId(1)

/** A tap of the pen on the hour from 10. */
const paint = (store: PlannerStore) =>
  store.paintStroke(
    DAY,
    startStroke({ word: 'pen', pen: 1, marker: '' }, standardClock, cellsAsSeen(store, DAY), 24, true),
  )

/**
 * The result of isOn is compared with true and false exactly, so a case has to turn a missing
 * record into false, not undefined.
 */
type Case = [what: string, press: (store: PlannerStore) => unknown, isOn: (data: PlannerData) => unknown]
/**
 * The presses count goals and habits from 1, while the lists read back count from 0. Each bookmark
 * press brings a fresh id, so a length of 1 also shows that two presses did not leave two
 * bookmarks.
 */
const cases: Case[] = [
  ['an hour of the timetable', paint, ({ days }) => days[DAY]!.slots[24]! >= 0],
  ['the mark of a task', (store) => store.cycleMark(DAY, TASK), (data) => taskOn(data, DAY, TASK)!.mark === 1],
  [
    'the mark of a task on a page',
    (store) => store.inserts.cycleTaskMark(book, `ins-${MONTH}`, ITEM),
    (data) => extRecord(data, `ins-${MONTH}`, ITEM)!.mark === 1,
  ],
  [
    'a goal of the month',
    (store) => store.tickMonthPlan(MONTH, { k: 'goalDone', i: 1 }),
    (data) => monthPlanOf(data, MONTH).goals[0]!.done,
  ],
  [
    'a day of a habit',
    (store) => store.tickMonthPlan(MONTH, { k: 'habitDay', i: 1, d: 2 }),
    (data) => monthPlanOf(data, MONTH).habits[0]?.days.includes(2) ?? false,
  ],
  ['the stars of a week', (store) => store.rateWeek(DAY, 3), ({ weeks }) => weeks[DAY]!.stars === 3],
  [
    'the weather in a weekly diary',
    (store) => store.diary.weekDiary(book, { day: DAY, field: 'wx', value: 'sun' }),
    (data) => weekDiaryDays(data, DAY).days[0]!.wx === 'sun',
  ],
  [
    'a regular payment',
    (store) => tickPayment(store, book, MONTH, 'rent'),
    (data) => (extRecord(data, 'lgr', `m-${MONTH}`)?.paid as string[] | undefined)?.includes('rent') ?? false,
  ],
  [
    'a bookmark',
    (store) => store.bookmarks.toggle(book, `d:${DAY}`, crypto.randomUUID()),
    (data) => readBookmarks(data).length === 1,
  ],
]

for (const [what, press, isOn] of cases)
  test(`two who press ${what} at once leave it on; undo takes back that press, and whoever has seen it takes it off`, async () => {
    const { devices } = await groupOf(2)
    const [one, other] = devices
    const both = () => devices.map(({ data }: TestDevice) => isOn(data))
    // Every case starts from this same data, so the task, goal and habit that some of them press
    // exist on both devices after the sync below.
    one.edit((data) => {
      editDayRecord(data, DAY, ({ tasks }) => void tasks.push({ id: TASK, text: 'rice', mark: 0, row: 0 }))
      editWeekRecord(data, DAY, (week) => void (week.goal = 'rice'))
      extSet(data, `ins-${MONTH}`, ITEM, { k: 'task', text: 'rice' })
      extSet(data, `month-${MONTH}`, 'goals', { t1: 'rice' })
      extSet(data, `month-${MONTH}`, 'h1', { name: 'rice' })
    })
    await syncAll(devices)
    // An earlier edit of the same device, there to show that undo goes back by the press alone and
    // leaves this comment.
    other.edit((data) => editDayRecord(data, DAY, (day) => void (day.comment = 'older')))
    await settleLines()
    // Moved before the first press, not after it: by this clock no time passes between the arrival
    // of that press and the device's own, so the two count as made at once.
    other.aheadMs = 60_000
    press(one.store)
    await settleLines()
    expect(both()).toEqual([true, true])
    press(other.store)
    await settleLines()
    expect(both()).toEqual([true, true])
    // Both had pressed, yet this one undo switches it off on both devices.
    other.store.undo()
    await settleLines()
    expect([both(), other.data.days[DAY]!.comment]).toEqual([[false, false], 'older'])
    other.store.redo()
    await settleLines()
    expect(both()).toEqual([true, true])
    // Now the mark has been in view for a minute by this clock, so the same press means taking it
    // off.
    other.aheadMs += 60_000
    press(other.store)
    await settleLines()
    expect(both()).toEqual([false, false])
  })
