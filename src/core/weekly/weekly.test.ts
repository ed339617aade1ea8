/*
 * Checks the rules of the weekly page on plain records: which days get a column, what state a day
 * is in, where a dragged task lands, and how pen names are placed and cut. The cases share one
 * period and one week, and `planner` builds the data for a case by changing an empty planner
 * through `produce`. The drop cases only ask what a drop would do and compare the answer; they
 * write nothing back.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { cutToPrintWidth } from '../lettering/print-text.ts'
import { weekColumns } from './layout.ts'
import { setDayShownIn, setSkippedIn, shownWeekDays } from '../page-plan/hidden-days.ts'
import { setHiddenWeekdays } from '../page-plan/rules.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { Mark, PlannerDraft, Task } from '../records/types.ts'
import { planTaskReorder } from '../tasks/reorder.ts'
import { paintedRuns } from '../timetable/slots.ts'
import { weekDayState } from './days.ts'
import { dropOnOtherDay, dropOnOwnDay } from './drop.ts'
import { penNames } from './pen-names.ts'

const period = { start: '2026-03-01T00:00:00Z', end: '2026-03-31T00:00:00Z' }
/**
 * Monday 9 to Sunday 15 March, so index 0 is weekday 1 and index 6 is weekday 7.
 */
const week = [9, 10, 11, 12, 13, 14, 15].map((day) => `2026-03-${String(day).padStart(2, '0')}`)
const planner = (change: (data: PlannerDraft) => void) => produce(emptyPlannerData(), change)
const task = (id: string, row: number, mark: Mark = 0): Task => ({ id, text: id, mark, row })
const dayWith = (...tasks: Task[]) => ({ ...emptyDay(), tasks })

test('days off leave their room to the others', () => {
  const data = planner((draft) => void setHiddenWeekdays(draft, [6, 7]))
  const columns = weekColumns(shownWeekDays(data, week, period))
  expect(columns.g.width).toBeCloseTo(370.4)
  // A gap belongs to the nearer column.
  const right = columns.x(1) + columns.g.width
  // Column 1 ends at `right` and the gap's middle lies 8 further, so 7.9 is still column 1 and 8.1
  // is column 2. A point far past the end counts as the last of the five columns, index 4.
  expect([columns.colAt(right + 7.9), columns.colAt(right + 8.1), columns.colAt(2000)]).toEqual([1, 2, 4])
  const none = planner((draft) => void setHiddenWeekdays(draft, [1, 2, 3, 4, 5, 6, 7]))
  // With all seven weekdays hidden there would be no column left, so the whole week is shown.
  expect(shownWeekDays(none, week, period)).toEqual(week.map(() => true))
})

test('each day of a week tells why it can or cannot be written on', () => {
  const data = planner((draft) => {
    setHiddenWeekdays(draft, [3, 6, 7])
    setSkippedIn(draft, week[0]!, true)
    setSkippedIn(draft, week[1]!, true)
    setDayShownIn(draft, week[5]!, true)
    draft.days[week[1]!] = dayWith(task('a', 0))
    draft.days[week[6]!] = dayWith(task('b', 0))
  })
  // A skipped day with a task is veiled, not skipped. Saturday is a hidden weekday but was shown
  // by hand, so it is kept; Sunday is hidden too, yet its task opens it. 2 April comes after the
  // period's end.
  const states = [...week, '2026-04-02'].map((day) => weekDayState(data, day, period))
  expect(states).toEqual(['skipped', 'veiled', 'off', 'open', 'open', 'kept', 'open', 'outside'])
})

test('a task is dropped on days that can take it', () => {
  const [from, full, skipped, free] = week as [string, string, string, string]
  const data = planner((draft) => {
    draft.days[from] = dayWith(task('a', 0), task('moved', 1, 4))
    // Fifteen tasks fill the rows 0 to 14, which leaves no row for another.
    draft.days[full] = dayWith(...Array.from({ length: 15 }, (_, row) => task(`t${row}`, row)))
    setSkippedIn(draft, skipped, true)
  })
  const drop = (id: string, to: string) => dropOnOtherDay(data, period, from, id, to)
  expect(drop('a', free)).toEqual({ kind: 'move', to: free })
  expect(drop('a', full)).toEqual({ kind: 'blocked', to: full, why: 'noRow' })
  expect(drop('a', skipped)).toEqual({ kind: 'blocked', to: skipped, why: 'hidden' })
  expect(drop('moved', free)).toEqual({ kind: 'blocked', to: free, why: 'arrow' })
  expect(drop('gone', free)).toEqual({ kind: 'none' })
})

test('on its own day a task goes where another one stands, or below all', () => {
  // The daily page leaves a free row that the week does not show.
  const day = dayWith(task('a', 0), task('b', 2), task('c', 3))
  const lines = ['a', 'b', 'c', null, null]
  const drop = (id: string, line: number) => {
    const plan = planTaskReorder(day, { kind: 'task', id }, 'wrap')!
    const found = dropOnOwnDay(plan, lines, line)
    // Gives the row of the slot, not the slot's own number, because the rows have a gap at 1.
    return found.kind === 'reorder' ? plan.slots[found.slot]!.row : found.kind
  }
  expect([0, 1, 2, 3, 4, -1].map((line) => drop('a', line))).toEqual(['none', 2, 3, 4, 4, 'none'])
  expect([0, 1, 2, 3].map((line) => drop('c', line))).toEqual([0, 2, 'none', 'none'])
})

test('a stretch of one pen is named once, where there is room', () => {
  // 24 hours of six cells; -1 is an unpainted cell.
  const slots = Array.from({ length: 144 }, () => -1)
  // The last cell of an hour and all of the next; then the same pen again after a pause.
  slots.fill(1, 5, 12).fill(2, 12, 14).fill(1, 20, 24)
  // Four runs come out: pen 1 at 0:5 and at 1:0 to 1:5, pen 2 at 2:0 to 2:1, and pen 1 at 3:2 to
  // 3:5.
  const runs = paintedRuns(slots, (pen) => pen >= 0)
  const place = (least: number) =>
    penNames(runs, ({ row, first, last, value }) => (last - first + 1 < least ? null : `${value} at ${row}:${first}`))
  expect(place(1)).toEqual(['1 at 0:5', '2 at 2:0', '1 at 3:2'])
  // The single cell at 0:5 is too short, so the same stretch is named in the next hour; pen 2 has
  // two cells and no further bar, so it gets no name.
  expect(place(3)).toEqual(['1 at 1:0', '1 at 3:2'])
})

test('a name that is too long is cut, but never to a single letter', () => {
  const cut = (width: number) => cutToPrintWidth(' Planning ', width, 12)
  expect([100, 40, 12, 0].map(cut)).toEqual(['Planning', 'Plan…', null, null])
  expect(cutToPrintWidth('Deep work', 45, 12)).toBe('Deep…')
})
