/*
 * Checks what marks, strikes and progress do to a task and to the copy of it that is carried to a
 * later day. Most tests start from one planner with a single task on a Monday and apply edits in
 * turn, then look at the source task, its copy or the ext bag. Setting mark 4 makes the copy, and
 * taking that back withdraws it as long as nobody has worked on it. The later tests move the task
 * itself, along with its reminder, logged time and tie to a partner plan.
 */
import { expect, test } from 'vitest'
import { carryTaskId } from '../base/ids.ts'
import { produce } from '../base/produce.ts'
import { setSkippedIn } from '../page-plan/hidden-days.ts'
import { emptyPlannerData } from '../records/planner.ts'
import { extSet } from '../records/ext-bag.ts'
import type { PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { type CarryResult, carryToDayIn, taskCellRefused, withdrawPendingCopy } from './carry.ts'
import { editTask } from './day.ts'
import { chooseMarkIn, clearProgressIn, cycleMarkIn, setMarkIn, setProgressIn, strikeTaskIn } from './marks.ts'
import { carryRefusal, carryTaskTo } from './move.ts'
import { makeRepeatFromTask } from './repeats.ts'
import { skipDayIn } from './skip.ts'
import { addTaskIn, setDetailIn, setTaskTextIn } from './tasks.ts'

const MONDAY = '2026-03-02'
const TUESDAY = '2026-03-03'
const ID = '0F0E0D0C-0B0A-4908-8706-050403020100'
/**
 * The copy's id follows from the task's id, so the tests can name a copy before it exists.
 */
const COPY = carryTaskId(ID)
const period = { start: MONDAY, end: '2026-03-31' }
/**
 * With 'now' an unwanted copy goes in the same edit, while 'later' merely reports it as pending.
 * The spare id is for a derived id that is already taken.
 */
const now = { period, withdraw: 'now', spareId: 'SPARE' } as const
type Edit = (data: PlannerDraft) => unknown

/**
 * Doubles as the expected result when a full round of clicks has to leave no trace.
 */
const planner = produce(emptyPlannerData() as PlannerData, (data) => {
  addTaskIn(data, MONDAY, { id: ID, text: '편지', cat: 2 }, 0)
})
const after = (...edits: Edit[]) => edits.reduce((data, edit) => produce(data, edit), planner)
const mark =
  (to: Task['mark']): Edit =>
  (data) =>
    setMarkIn(data, MONDAY, ID, to, now)
/**
 * Searches by carriedFrom instead of by id, so it also finds a copy that got the spare id and
 * passes over a stranger that holds the derived one.
 */
const copyIn = (data: PlannerData, day = TUESDAY) => data.days[day]?.tasks.find((task) => task.carriedFrom === ID)
const source = (data: PlannerData) => data.days[MONDAY]!.tasks[0]!

test('a moved task stands on the next day, without its mark', () => {
  // The detail is entered with a trailing blank and line break, and reaches the copy without them.
  const moved = after((data) => setDetailIn(data, period, MONDAY, ID, '우표 \n'), mark(4))
  expect(copyIn(moved)).toEqual({ id: COPY, text: '편지', mark: 0, cat: 2, carriedFrom: ID, dt: '우표', row: 0 })
})

/**
 * Each row starts from the same planner and is judged by whether a copy stands on Tuesday at the
 * end. A copy with a new text or a reminder outlives the change of mark that would otherwise
 * withdraw it. Mark 2 carries just where carryPartial is set, and U+0085 counts as a blank like
 * the space before it.
 */
const carried: [name: string, stays: boolean, ...edits: Edit[]][] = [
  ['a partly done task', false, mark(2)],
  ['a partly done task where the planner carries those', true, (d) => (d.prefs.carryPartial = true), mark(2)],
  ['a task that is done after all', false, mark(4), mark(1)],
  ['a done task whose copy was edited', true, mark(4), (d) => setTaskTextIn(d, TUESDAY, COPY, '엽서'), mark(1)],
  [
    'a done task whose copy was given a reminder',
    true,
    mark(4),
    (d) => editTask(d, TUESDAY, COPY, (copy) => void (copy.rm = `${TUESDAY}T09:00`)),
    mark(1),
  ],
  ['a struck task', false, mark(4), (d) => strikeTaskIn(d, MONDAY, ID, true, now)],
  [
    'a task whose strike was cleared',
    true,
    (d) => strikeTaskIn(d, MONDAY, ID, true, now),
    mark(4),
    (d) => strikeTaskIn(d, MONDAY, ID, false, now),
  ],
  ['a task of blanks', false, (d) => setTaskTextIn(d, MONDAY, ID, ' \u0085'), mark(4)],
  ['a task that stays partly done at its new progress', false, (d) => setProgressIn(d, MONDAY, ID, 40, now)],
]
for (const [name, stays, ...edits] of carried)
  test(`${name} ${stays ? 'has' : 'has no'} copy on the next day`, () =>
    expect(copyIn(after(...edits)) !== undefined).toBe(stays))

test('a copy that was made to repeat stays when its task is not moved on after all', () => {
  const weekly = { freq: 'weekly', on: [2], start: TUESDAY } as const
  // The withdrawal by mark 0 has to spare the copy, because a repeat now rests on it. Comparing
  // the whole list of texts also rules out a second task from the new rule.
  const repeats = after(mark(4), (data) => makeRepeatFromTask(data, TUESDAY, COPY, weekly, 'now', ID), mark(0))
  expect(repeats.days[TUESDAY]!.tasks.map(({ text }) => text)).toEqual(['편지'])
})

test('on the last day a task stays open, however it is moved on', () => {
  // The period ends on the task's own day, so there is nowhere to carry it.
  const last = { ...now, period: { start: MONDAY, end: MONDAY } }
  const answers: unknown[] = []
  // Choosing mark 4 leaves mark 2 as it was. A click on mark 3, which would lead to 4, goes on to
  // 0 instead, so clicking does not get stuck.
  const move = (edit: (data: PlannerDraft) => CarryResult, from: Task['mark']) =>
    source(after(mark(from), (data) => void answers.push(edit(data).noLaterDay))).mark
  expect([
    move((data) => chooseMarkIn(data, MONDAY, ID, 4, last), 2),
    move((data) => cycleMarkIn(data, MONDAY, ID, last), 3),
  ]).toEqual([2, 0])
  // Filled while the moves above run, so this has to come after them.
  expect(answers).toEqual([true, true])
})

test('carrying leaves out days without a page and ends with the planner', () => {
  // With Tuesday skipped, the copy lands on Wednesday 4 March.
  const skip: Edit = (data) => setSkippedIn(data, TUESDAY, true)
  expect(copyIn(after(skip, mark(4)), '2026-03-04')).toBeDefined()
  const ended = { ...now, period: { start: MONDAY, end: MONDAY } }
  expect(after((data) => setMarkIn(data, MONDAY, ID, 4, ended)).days[TUESDAY]).toBeUndefined()
})

test('a copy whose derived id is taken gets the spare one', () => {
  // A different task holds the derived id on Tuesday; reusing it would put two tasks with one id
  // on the same day.
  expect(copyIn(after((data) => addTaskIn(data, TUESDAY, { id: COPY, text: 'x' }, 0), mark(4)))!.id).toBe('SPARE')
})

test('a copy that waits to be withdrawn goes only while nothing changed its mind', () => {
  const withdraw: Edit = (data) => withdrawPendingCopy(data, period, MONDAY, ID, COPY, 'mark')
  let pending: readonly string[] = []
  const waiting = after(mark(4), (data) => {
    // The ids are kept outside the edit because the withdrawal happens in a later one. Until then
    // the copy stays on its day although the mark is gone.
    pending = setMarkIn(data, MONDAY, ID, 0, { ...now, withdraw: 'later' }).pending
  })
  expect([pending, copyIn(waiting) !== undefined]).toEqual([[COPY], true])
  expect(copyIn(produce(waiting, withdraw))).toBeUndefined()
  // The task was marked moved again in the meantime, so the late withdrawal must leave the copy
  // alone.
  expect(copyIn(produce(produce(waiting, mark(4)), withdraw))).toBeDefined()
})

/**
 * Full progress turns mark 3 into 1, and zero takes mark 1 back to 0. Marks 3 and 4 can stay as
 * they are and still report a change, since the progress itself is written. 101 is out of range
 * and changes nothing.
 */
const progress: [before: Task['mark'], percent: number, mark: Task['mark'], changed: boolean][] = [
  [3, 100, 1, true],
  [3, 0, 3, true],
  [1, 0, 0, true],
  [4, 50, 4, true],
  [0, 101, 0, false],
]
for (const [before, percent, expected, changed] of progress)
  test(`progress ${percent} on mark ${before} gives mark ${expected}`, () => {
    // Carries the answer out of the edit, because after returns the planner alone.
    let result = false
    const data = after(
      (d) => editTask(d, MONDAY, ID, (task) => void (task.mark = before)),
      (d) => void (result = setProgressIn(d, MONDAY, ID, percent, now).changed),
    )
    expect([source(data).mark, result]).toEqual([expected, changed])
  })

test('progress reaches the untouched copy, and switching it off is remembered', () => {
  const half = after(mark(4), (data) => setProgressIn(data, MONDAY, ID, 50, now))
  expect(copyIn(half)!.pr).toBe(50)
  // Stored as -1 instead of being deleted, which keeps a progress that was switched off apart from
  // one never set.
  expect(source(after((data) => clearProgressIn(data, MONDAY, ID))).pr).toBe(-1)
})

test('a click goes through all marks and back to none', () => {
  const cycle: Edit = (data) => cycleMarkIn(data, MONDAY, ID, now)
  const all = after(cycle, cycle, cycle, cycle)
  expect(copyIn(all)).toBeDefined()
  // The fifth click has to remove the copy and Tuesday's record as well as the mark, or the
  // planner would not equal the first one.
  expect(produce(all, cycle)).toEqual(planner)
})

test('a task can be carried to a shown day within two weeks, once', () => {
  const carry =
    (to: string): Edit =>
    (data) =>
      carryToDayIn(data, period, MONDAY, ID, to, 'SPARE')
  // Mark 4 has already put the copy on Tuesday, so this moves that copy and keeps its id; 'SPARE'
  // is not needed.
  const there = after(mark(4), carry('2026-03-10'))
  expect([copyIn(there), copyIn(there, '2026-03-10')!.id, source(there).mark]).toEqual([undefined, COPY, 4])
  const refused = (data: PlannerData, to: string) => taskCellRefused(data, period, MONDAY, ID, to)
  expect(refused(there, '2026-03-10')).toBe('same')
  // 23 March is still inside the period, but 21 days after the task and so past the two weeks.
  expect(refused(there, '2026-03-23')).toBe('hidden')
  expect(refused(there, MONDAY)).toBe('hidden')
  expect(
    refused(
      after((data) => strikeTaskIn(data, MONDAY, ID, true, now)),
      TUESDAY,
    ),
  ).toBe('struck')
  const edited = produce(there, (data) => setTaskTextIn(data, '2026-03-10', COPY, '엽서'))
  // Text that was changed on the copy keeps it where it is.
  expect(refused(edited, TUESDAY)).toBe('touched')
})

test('a task that moves leaves its ties to the old day behind, and its reminder goes along', () => {
  const shared = after((data) =>
    editTask(data, MONDAY, ID, (task) => Object.assign(task, { st: '편지', sm: 0, sv: 2, rm: `${MONDAY}T02:45@pc` })),
  )
  // Just the date in the reminder is replaced; the time and the part after @ stay. Monday's record
  // disappears with its last task.
  const data = produce(shared, (draft) => void carryTaskTo(draft, period, MONDAY, ID, '2026-03-20'))
  const there = { id: ID, text: '편지', mark: 0, cat: 2, row: 0, rm: '2026-03-20T02:45@pc' }
  expect(data.days).toMatchObject({ '2026-03-20': { tasks: [there] } })
  expect(data.days[MONDAY]).toBeUndefined()
  expect(carryRefusal(after(mark(4)), period, MONDAY, ID, TUESDAY)).toBe('arrow')
  // The period ends on 31 March, so the next day is not shown.
  expect(carryRefusal(planner, period, MONDAY, ID, '2026-04-01')).toBe('hidden')
})

test('a partly done task that goes to another day takes back the copy that was carried there', () => {
  const partly = after((data) => void (data.prefs.carryPartial = true), mark(2))
  const moved = (data: PlannerData) => produce(data, (draft) => void carryTaskTo(draft, period, MONDAY, ID, TUESDAY))
  expect(copyIn(partly)).toBeDefined()
  // The task and its untouched copy would otherwise stand side by side on Tuesday. A copy with its
  // own mark, as below, stays, and the day then has two tasks.
  expect(moved(partly).days[TUESDAY]!.tasks.map(({ id }) => id)).toEqual([ID])
  const worked = produce(partly, (data) => editTask(data, TUESDAY, COPY, (task) => void (task.mark = 1)))
  expect(moved(worked).days[TUESDAY]!.tasks).toHaveLength(2)
})

test('the time of a task goes to its other day, and one that is written for a carried copy keeps it there', () => {
  // Logged time is filed by month, then by day and task id. A move from March to April therefore
  // has to change both the namespace and the key.
  const log = (day: string, id: string) => [`tlog-${day.slice(0, 7)}`, `${day}/${id}`] as const
  const time = { s: 850, e: 1010 }
  const timed = after((data) => extSet(data, ...log(MONDAY, ID), time))
  // The shared period ends in March and would not reach 6 April.
  const far = { start: MONDAY, end: '2026-04-30' }
  const moved = produce(timed, (data) => carryTaskTo(data, far, MONDAY, ID, '2026-04-06'))
  // The whole bag is compared, so an entry left behind under March would fail here.
  expect(moved.ext).toEqual({ 'tlog-2026-04': { [`2026-04-06/${ID}`]: time } })

  // The time logged for the copy counts as work on it, so mark 1 does not withdraw it.
  const worked = after(mark(4), (data) => extSet(data, ...log(TUESDAY, COPY), time), mark(1))
  expect(copyIn(worked)).toMatchObject({ id: COPY })
  // Skipping Tuesday pushes the copy on to 4 March, and its time has to follow under the new day.
  const skipped = after(mark(4), (data) => {
    extSet(data, ...log(TUESDAY, COPY), time)
    skipDayIn(data, period, TUESDAY)
  })
  expect(skipped.ext).toMatchObject({ 'tlog-2026-03': { [`2026-03-04/${COPY}`]: time } })
})

test('a full day takes no task from another day', () => {
  const full = after((data) => {
    // Rows 0 to 14 are all taken, which leaves no line for a sixteenth task.
    for (let row = 0; row < 15; row++) addTaskIn(data, TUESDAY, { id: `t${row}`, text: 'x' }, row)
  })
  expect(carryRefusal(full, period, MONDAY, ID, TUESDAY)).toBe('noRow')
})

test('a task of a partner plan that is marked moved goes itself, and finds its line and time again', () => {
  // Mark 3 is one click before the moved mark. Row 3 and the time from 540 to 600 are the values
  // that have to be found again at the end.
  const linked = after((data) => {
    addTaskIn(data, MONDAY, { id: 'other', text: 'x' }, 3)
    setMarkIn(data, MONDAY, 'other', 3, now)
    extSet(data, 'partner-items', 'item', { t: 'other', ty: 'quiz', d: MONDAY })
    extSet(data, 'tlog-2026-03', `${MONDAY}/other`, { s: 540, e: 600 })
  })
  const away = produce(linked, (data) => cycleMarkIn(data, MONDAY, 'other', now))
  // No copy is made here: the same id stands on Tuesday with mark 0 and in the first row, while
  // the partner item remembers the old day, row and time.
  expect(away.days[TUESDAY]!.tasks).toMatchObject([{ id: 'other', mark: 0, row: 0 }])
  expect(away.ext['partner-items']!.item).toMatchObject({ ld: MONDAY, lr: 3, ls: 540, le: 600 })
  // With the month's time log deleted, the way back can take the time from the partner item alone.
  const gone = produce(away, (data) => void delete data.ext['tlog-2026-03'])
  const back = produce(gone, (data) => carryTaskTo(data, period, TUESDAY, 'other', MONDAY))
  expect(back.days[MONDAY]!.tasks[1]).toMatchObject({ id: 'other', row: 3 })
  // Equality with the starting bag means that the time entry is rebuilt and the remembered day,
  // row and time are cleared from the item again.
  expect(back.ext).toEqual(linked.ext)
})
