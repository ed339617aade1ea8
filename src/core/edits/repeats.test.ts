/*
 * Checks what becomes of the lines of repeating tasks when a rule, a page or a line changes. Many
 * cases start from one shared planner with two rules and edit it through produce, so none sees the
 * changes of another. Occurrences are put on a day by placeRepeatsOnDay, so cases call it to set a
 * day up and again after a rule has changed, to see what the day then holds. Results are compared
 * as the texts of five days in order, or as the tasks of a single day.
 */
import { expect, test } from 'vitest'
import { occurrenceTaskId } from '../base/ids.ts'
import { produce } from '../base/produce.ts'
import { setHiddenWeekdays } from '../page-plan/rules.ts'
import { extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { DayKey, PlannerData, PlannerDraft, RepeatRule, Task } from '../records/types.ts'
import { followsRule, listRepeatingTasks, repeatingTaskOfTask } from '../repeats/repeating-tasks.ts'
import { timeLogKey, timeLogNamespaceOf } from '../time-log/time-log.ts'
import { carryToDayIn } from './carry.ts'
import { editDayRecord, taskOn } from './day.ts'
import { carryTaskTo } from './move.ts'
import { redateDay } from './redate.ts'
import {
  becomesOrdinary,
  deleteOccurrenceIn,
  editRepeatingTask,
  makeRepeatFromTask,
  occurrencesBefore,
  placeRepeatsOnDay,
  stopRepeatingTask,
  strikeOccurrences,
} from './repeats.ts'
import { swapDayPage } from './swap.ts'

const WATER = '11111111-D9CB-469F-A165-70867728950E'
const GROOMING = '22222222-D9CB-469F-A165-70867728950E'
const book = { start: '2026-03-02', end: '2026-03-31', id: '0F8FAD5B-D9CB-469F-A165-70867728950E' }
const [past, today, tomorrow] = ['2026-03-10', '2026-03-11', '2026-03-12']
/** Thursday with a line of its own, Friday that was only opened, and Saturday with a tick. */
const [own, opened, ticked] = ['2026-03-12', '2026-03-13', '2026-03-14']
/**
 * The order matters: every list of five lines below is read against these days, Tuesday to
 * Saturday.
 */
const days = [past, today, own, opened, ticked]

/**
 * Writes a line by hand and then makes the repeat from it, so the first line of a rule is one that
 * somebody wrote. The text doubles as the id of that line, while `id` becomes that of the rule.
 */
function repeatFrom(data: PlannerDraft, day: DayKey, text: string, id: string, on: number[]): void {
  editDayRecord(data, day, ({ tasks }) => void tasks.push({ id: text, text, mark: 0, row: 0 }))
  makeRepeatFromTask(data, day, text, { freq: 'weekly', on, start: day }, text, id)
}

/**
 * Gives "water", "water", "dog at 3", "water", "water". Water is due daily, but Thursday was not
 * opened for it, so only the dog stands there. Friday's water is the one later line that nobody
 * has touched, and so the one that a changed rule may take back.
 */
const planner = produce(emptyPlannerData() as PlannerData, (data) => {
  repeatFrom(data, past, 'water', WATER, [1, 2, 3, 4, 5, 6, 7])
  for (const day of [today, opened, ticked]) placeRepeatsOnDay(data, book, day, today)
  data.days[ticked]!.tasks[0]!.mark = 1
  repeatFrom(data, own, 'dog at 3', GROOMING, [4])
})
/**
 * A line that is struck through gets a minus in front, so a cancelled one cannot pass for one that
 * stayed. A day without a record reads as an empty text.
 */
const linesOf = (data: PlannerData) =>
  days.map((day) => data.days[day]?.tasks.map(({ text, cx }) => (cx ? `-${text}` : text)).join(', ') ?? '')
/**
 * Changes both rules alike, with effect from today; a case that sets `on` therefore moves water
 * and the dog to the same weekdays.
 */
const change = (part: Partial<RepeatRule>) => (data: PlannerDraft) => {
  for (const { id, text, rule } of listRepeatingTasks(data))
    editRepeatingTask(data, id, { text, rule: { ...rule, ...part } }, today)
}
const open = (data: PlannerDraft) => {
  for (const day of days) placeRepeatsOnDay(data, book, day, today)
}
/**
 * Only Friday is emptied: Tuesday's and Thursday's lines were written by hand, today's stays, and
 * Saturday's has a tick.
 */
const whatStays = ['water', 'water', 'dog at 3', '', 'water']
const options = { period: book, withdraw: 'now', spareId: 'spare' } as const

const changes: [what: string, edit: (data: PlannerDraft) => unknown, lines: string[]][] = [
  ['other weekdays', change({ on: [1] }), whatStays],
  ['another interval', change({ on: [1], every: 3 }), whatStays],
  ['days of the month', change({ freq: 'monthly', on: [1] }), whatStays],
  ['a later start', change({ start: '2026-03-16' }), whatStays],
  ['an end', change({ end: own }), whatStays],
  ['its end for good', (data) => [WATER, GROOMING].map((id) => stopRepeatingTask(data, id, tomorrow)), whatStays],
  [
    'all upcoming ones deleted, which counts from today',
    (data) => deleteOccurrenceIn(data, opened, occurrenceTaskId(WATER, opened), true, today),
    ['water', '', 'dog at 3', '', 'water'],
  ],
  [
    'all upcoming ones cancelled on a later day than that of its own line',
    (data) => {
      // The 19th is the next Thursday, and its occurrence has to be there before it can be struck.
      // The dog's own line on the 12th must come through without a minus, although it also lies
      // after today.
      placeRepeatsOnDay(data, book, '2026-03-19', today)
      strikeOccurrences(data, '2026-03-19', occurrenceTaskId(GROOMING, '2026-03-19'), 'all', today, options)
    },
    ['water', 'water', 'dog at 3', 'water', 'water'],
  ],
  [
    'its weekdays hidden',
    (data) => {
      // Hides Thursday to Saturday. Only Friday is placed anew, and that call is what takes its
      // untouched water away.
      setHiddenWeekdays(data, [4, 5, 6])
      placeRepeatsOnDay(data, book, opened, today)
    },
    whatStays,
  ],
  [
    'another page on its day, which keeps the written one behind it and so what is due there,',
    (data) => {
      // Both days get another page before the repeats are placed. Thursday has writing of its own
      // and still receives the water due there, whereas Friday held nothing but its promised line
      // and ends up empty.
      for (const day of [own, opened]) swapDayPage(data, book.id, day, 'note/grid', new Date(0))
      for (const day of [own, opened]) placeRepeatsOnDay(data, book, day, today)
    },
    ['water', 'water', 'dog at 3, water', '', 'water'],
  ],
  [
    'its page moved to the next day',
    (data) => redateDay(data, book, own, opened, () => 'made'),
    ['water', 'water', '', 'dog at 3, water', 'water'],
  ],
]
for (const [what, edit, lines] of changes)
  test(`a repeating task with ${what} leaves what somebody wrote, and takes back only what it promised`, () => {
    // The edits answer different things, so `void` drops the answer and only the changed draft
    // counts.
    expect(linesOf(produce(planner, (data) => void edit(data)))).toEqual(lines)
  })

test.each([true, false])(
  'a ticked one stands once on each day to which its page is moved (opened before: %s)',
  (isOpen) => {
    const days = [ticked, '2026-03-15', '2026-03-16']
    const moved = produce(planner, (data) => {
      // When opened first, the 15th and 16th already hold an untouched water of their own, which
      // has to give way to the ticked one of the same rule that arrives with the page.
      if (isOpen) for (const day of days) placeRepeatsOnDay(data, book, day, today)
      redateDay(data, book, days[0]!, days[1]!, () => 'made')
      redateDay(data, book, days[1]!, days[2]!, () => 'made')
      // Water is due on the 16th as well, so this call would show a second line if the moved one
      // were not recognised.
      placeRepeatsOnDay(data, book, days[2]!, today)
    })
    expect(moved.days[days[2]!]!.tasks.map(({ text, mark }) => [text, mark])).toEqual([['water', 1]])
  },
)

/**
 * Each journey takes an occurrence from a Wednesday to Saturday the 14th, before the rule itself
 * is changed to Saturdays.
 */
const journeys: [how: string, from: DayKey, go: (data: PlannerDraft, id: string) => unknown][] = [
  ['moved there', today, (data, id) => carryTaskTo(data, book, today, id, ticked)],
  [
    'moved twice',
    today,
    (data, id) => carryTaskTo(data, book, today, id, own) && carryTaskTo(data, book, own, id, ticked),
  ],
  ['moved back there', '2026-03-18', (data, id) => carryTaskTo(data, book, '2026-03-18', id, ticked)],
  ['carried there', today, (data, id) => carryToDayIn(data, book, today, id, ticked, 'spare')],
  [
    'carried on from day to day',
    today,
    (data, id) => {
      // The copy has an id of its own, so the second step must go on with the id that the first
      // one answers.
      const next = carryToDayIn(data, book, today, id, own, 'spare')!
      carryToDayIn(data, book, own, next.task.id, ticked, 'spare')
    },
  ],
  ['there with its page', today, (data) => redateDay(data, book, today, ticked, () => 'made')],
]
test.each(journeys)('a task %s stands once when its rule comes to fall on that day', (_how, from, go) => {
  const id = occurrenceTaskId(WATER, from)
  const left = produce(emptyPlannerData() as PlannerData, (data) => {
    repeatFrom(data, '2026-03-04', 'water', WATER, [3])
    placeRepeatsOnDay(data, book, from, today)
    data.days[from]!.comment = 'warm'
    go(data, id)
    change({ on: [6] })(data)
    // The 21st is a Saturday that no journey touches. It proves that the rule does write there, so
    // a single line on the 14th is not due to a rule that has stopped working.
    for (const day of [ticked, '2026-03-21']) placeRepeatsOnDay(data, book, day, today)
  })
  expect([ticked, '2026-03-21'].map((day) => left.days[day]?.tasks.map(({ text }) => text))).toEqual([
    ['water'],
    ['water'],
  ])
})

test('a task moved to a day that repeats it anyway stands there beside that one, and one moved away again hides nothing', () => {
  const [there, away] = [false, true].map((isAway) =>
    produce(planner, (data) => {
      carryTaskTo(data, book, today, occurrenceTaskId(WATER, today), '2026-03-16')
      // The moved task still goes by the id made from its first day, even on the 16th. Once it has
      // left, the 16th must get its ordinary water, which makes one line instead of two.
      if (isAway) carryTaskTo(data, book, '2026-03-16', occurrenceTaskId(WATER, today), '2026-03-17')
      placeRepeatsOnDay(data, book, '2026-03-16', today)
    }),
  )
  expect([there!, away!].map((data) => data.days['2026-03-16']?.tasks.length)).toEqual([2, 1])
})

test('other words for all upcoming days also reach the line from which the repeat was made, as the question says', () => {
  const [rule] = listRepeatingTasks(planner).filter(({ id }) => id === GROOMING)
  const later = '2026-03-19'
  // The line from which the repeat was made is found only with followsRule; without it the same
  // span, from today to before the 19th, gives nothing.
  expect(occurrencesBefore(planner, book, GROOMING, today, later, followsRule)).toEqual([own])
  expect(occurrencesBefore(planner, book, GROOMING, today, later)).toEqual([])
  const reworded = produce(
    planner,
    (data) => void editRepeatingTask(data, GROOMING, { ...rule!, text: 'dog at 4' }, today),
  )
  expect(linesOf(reworded)).toEqual(['water', 'water', 'dog at 4', 'water', 'water'])
})

test('a line that its rule leaves is an ordinary one, as the editor says, and the rule that comes back does not write it twice', () => {
  const rule: RepeatRule = { freq: 'weekly', on: [1], start: past }
  const left = produce(planner, change({ on: [1] }))
  const said = days.map((day) => becomesOrdinary(planner, day, planner.days[day]!.tasks[0]!, rule, today))
  // The editor's answer must be true exactly where a line is left: on four days, and not on
  // Friday, whose line goes.
  expect(said).toEqual(linesOf(left).map(Boolean))
  // Null means that the line stands there without a rule; the undefined is Friday, where no line
  // is left to ask about.
  expect(days.map((day) => left.days[day] && repeatingTaskOfTask(left, day, left.days[day].tasks[0]!))).toEqual([
    null,
    null,
    null,
    undefined,
    null,
  ])
  // Nothing would write it again, so a hidden weekday must not take it along.
  const hidden = produce(left, (data) => {
    setHiddenWeekdays(data, [3, 4])
    open(data)
  })
  expect(linesOf(hidden)).toEqual(whatStays)
  // Both rules now fall on Thursday. The dog's line is taken up again instead of being written
  // twice, while water, which had no line there, is added.
  const back = produce(left, (data) => {
    change({ on: [4] })(data)
    open(data)
  })
  expect(linesOf(back)).toEqual(['water', 'water', 'dog at 3, water', '', 'water'])
})

test('a task that began to repeat on other weekdays than its own stands once when its own is chosen, too', () => {
  // The line stands on a Thursday although its rule at first names Mondays only. None of the five
  // days is a Monday, so the other four stay empty.
  const made = produce(emptyPlannerData() as PlannerData, (data) => {
    repeatFrom(data, own, 'dog at 3', GROOMING, [1])
    change({ on: [1, 4] })(data)
    open(data)
  })
  expect(linesOf(made)).toEqual(['', '', 'dog at 3', '', ''])
})

/**
 * Each entry is one way of working on an occurrence that must be enough to keep it. The last
 * leaves the task itself alone and only logs time under its id, outside the day's record.
 */
const touches: Record<string, (task: { -readonly [K in keyof Task]: Task[K] }, data: PlannerDraft) => void> = {
  retyped: (task) => void (task.text = 'tea'),
  ticked: (task) => void (task.mark = 1),
  'in another pen': (task) => void (task.cat = 2),
  'struck through': (task) => void (task.cx = true),
  'under way': (task) => void (task.pr = 30),
  'with details': (task) => void (task.dt = 'two glasses'),
  'with a reminder': (task) => void (task.rm = `${opened}T09:00`),
  'with its hours': ({ id }, data) =>
    extSet(data, timeLogNamespaceOf(opened), timeLogKey(opened, id), { s: 540, e: 600 }),
}
for (const [what, touch] of Object.entries(touches))
  test(`an occurrence ${what} stays when its rule goes`, () => {
    const id = occurrenceTaskId(WATER, opened)
    const left = produce(planner, (data) => {
      touch(data.days[opened]!.tasks[0]!, data)
      stopRepeatingTask(data, WATER, today)
    })
    // Looks the line up by id, since one of the touches changes its text. Untouched, Friday's
    // water would have gone with the rule.
    expect(taskOn(left, opened, id)).toBeDefined()
  })
