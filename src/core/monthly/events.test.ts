/*
 * Checks month events from the stored record to the drawn bar: how an edit changes the ext bag,
 * how stored records are read back, and how events and due tasks share the lanes of a week or the
 * list of a day. The helpers build a planner around a bare ext bag and turn bars into short
 * strings, so that the expectations can be read as a picture of the month. Most dates lie in or
 * near March 2026, whose grid has six weeks from Monday.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { monthTaskDues } from '../inserts/month-tasks.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { ExtBag, ExtRecord, PlannerData } from '../records/types.ts'
import { eventRepeatKind, type MonthEventEdit, monthEventsAround, readMonthEvent, writeMonthEvent } from './events.ts'
import { eventsOnDay, monthEventLanes } from './lanes.ts'
import { monthGrid } from './layout.ts'

const now = '2026-03-01T09:30:00Z'
const plannerWith = (ext: ExtBag): PlannerData => ({ ...emptyPlannerData(), ext })
const written = (ext: ExtBag, edit: Omit<MonthEventEdit, 'id'>) =>
  produce(plannerWith(ext), (draft) => void writeMonthEvent(draft, { id: 'A', ...edit }, now)).ext

/** Each in the month of its first day, with its name as its title. */
function bagOf(events: Record<string, ExtRecord & { s: string }>): Record<string, Record<string, ExtRecord>> {
  // An event may bring its own `text`, since its fields are spread after the name.
  const bag: Record<string, Record<string, ExtRecord>> = {}
  for (const [id, event] of Object.entries(events))
    (bag[`mev-${event.s.slice(0, 7)}`] ??= {})[id] = { text: id, ...event }
  return bag
}

/** March 2026 begins its grid on Monday, February 23. */
function lanesOf(ext: ExtBag) {
  const grid = monthGrid('2026-03')!
  const { first, last } = grid
  const { bars, more } = monthEventLanes(
    monthEventsAround({ ext }, first, last),
    monthTaskDues({ ext }, first, last),
    grid,
  )
  // A round bracket marks an end that lies in this week, an angle bracket one where the bar runs
  // on into another week.
  const lines = bars.map(
    ({ item, row, col, span, lane, head, tail }) =>
      `${head ? '(' : '<'}${item.text}${tail ? ')' : '>'} row ${row} col ${col}+${span} lane ${lane}`,
  )
  return { lines, more }
}

test('an event is tidied as it is written, and moves to its new month with all that this version does not know', () => {
  // The edit leaves out `tm` and `rp`, so both stay, even a rule that would not be valid. 61 days
  // after April 2 is June 2, which cuts the end, and colour 9 is outside the six and becomes 0.
  const stored = bagOf({ A: { s: '2026-03-30', tm: '09:00', rp: { freq: 'lunar' }, place: 'Seoul' } })
  expect(written(stored, { text: ` ${'😀'.repeat(41)} `, s: '2026-04-02', e: '2026-12-01', c: 9 })).toEqual({
    'mev-2026-04': {
      A: {
        text: '😀'.repeat(40),
        s: '2026-04-02',
        e: '2026-06-02',
        c: 0,
        t: now,
        tm: '09:00',
        rp: { freq: 'lunar' },
        place: 'Seoul',
      },
    },
  })
  // Here the end lies before the start and is dropped, null removes the time, and the new rule
  // gets the event's first day as its `start`.
  expect(
    written(stored, { text: 'A', s: '2026-03-30', e: '2026-03-29', c: 2, tm: null, rp: { freq: 'weekly', on: [1] } }),
  ).toEqual({
    'mev-2026-03': {
      A: {
        text: 'A',
        s: '2026-03-30',
        c: 2,
        t: now,
        rp: { freq: 'weekly', on: [1], start: '2026-03-30' },
        place: 'Seoul',
      },
    },
  })
})

test('a blank title deletes the event from every month that holds it', () => {
  // The same id in two months is what remains after two devices have moved the event differently;
  // the emptied months must go as well.
  const twice = { ...bagOf({ A: { s: '2026-03-30' } }), ...bagOf({ A: { s: '2026-04-02' } }) }
  expect(written(twice, { text: ' ', s: '2026-04-02' })).toEqual({})
})

test('a damaged event reads as its defaults, or not at all', () => {
  // Each field fails for a reason of its own: 24:00 is past the last clock time, the colour is a
  // string, and the rule is refused as a whole.
  const damaged = {
    text: 5,
    s: '2026-03-05',
    e: 'soon',
    c: '2',
    tm: '24:00',
    rp: { freq: 'monthly', on: [5], every: 2 },
  }
  expect(readMonthEvent('A', damaged)).toEqual({ id: 'A', text: '', s: '2026-03-05', e: '2026-03-05', c: 0, t: '' })
  expect([readMonthEvent('A', { s: '2026-02-30' }), readMonthEvent('A', 'text')]).toEqual([null, null])
})

test('only plain rules have a kind', () => {
  // A Wednesday, weekday 3, so `on: [3]` alone is what the weekly kind would make.
  const start = '2026-03-04'
  const rules = [{}, { every: 2 }, { end: '2026-05-01' }, { on: [3, 4] }]
  expect(rules.map((more) => eventRepeatKind({ freq: 'weekly', on: [3], start, ...more }, start))).toEqual([
    'weekly',
    null,
    null,
    null,
  ])
})

test('bars run over weeks and from earlier months; the longer takes the first lane and what finds none is counted', () => {
  // Day 17 of the grid, counted from 0, hence row 2 and column 3. `show` takes lane 0 as the
  // longest, then `t` puts b before a, and c and d are left for `more`.
  const day = { s: '2026-03-12' }
  expect(
    lanesOf(
      bagOf({
        winter: { s: '2026-01-02', e: '2026-02-24' },
        show: { ...day, e: '2026-03-17' },
        a: { ...day, t: '2' },
        b: { ...day, t: '1' },
        c: { ...day, t: '3' },
        d: { ...day, t: '4' },
      }),
    ),
  ).toEqual({
    lines: [
      '<winter) row 0 col 0+2 lane 0',
      '(show> row 2 col 3+4 lane 0',
      '(b) row 2 col 3+1 lane 1',
      '(a) row 2 col 3+1 lane 2',
      '<show) row 3 col 0+2 lane 0',
    ],
    more: { '2026-03-12': 2 },
  })
})

test('repeats reach into the grid, end short months on their last day and move off days off', () => {
  // The day of the month is taken from the start date, so each rule repeats on the day its event
  // begins.
  const monthly = (s: string, more: object = {}) => ({ s, rp: { freq: 'monthly', on: [Number(s.slice(8))], ...more } })
  const events = {
    rent: monthly('0100-01-31'),
    trip: { ...monthly('2025-01-22'), e: '2025-01-24' },
    pay: monthly('2026-03-08', { shift: 'workday' }),
  }
  // February 28 and March 31 stand in for the 31st. The trip that begins on February 22 still
  // covers the first two days of the grid, and Sunday, March 8 gives way to Monday.
  expect(lanesOf(bagOf(events)).lines).toEqual([
    '<trip) row 0 col 0+2 lane 0',
    '(rent) row 0 col 5+1 lane 0',
    '(pay) row 2 col 0+1 lane 0',
    '(trip> row 3 col 6+1 lane 0',
    '<trip) row 4 col 0+2 lane 0',
    '(rent) row 5 col 1+1 lane 0',
  ])
})

test('a day lists whole days, then times, then the due tasks that a monthly list shows', () => {
  const s = '2026-03-12'
  const task = (text: string, row: number, page = 'list') => ({ k: 'task', in: page, text, row, due: s })
  // The evening comes before the morning in the bag, so only sorting by time can give the expected
  // order. The tasks lie in a list of an earlier month and are found by their due day.
  const ext = {
    ...bagOf({ evening: { s, tm: '18:30' }, morning: { s, tm: '09:00' }, whole: { s } }),
    'ins-2025-11': {
      list: { k: 'mtask', at: 'm:2025-11', pos: 'before' },
      todo: { k: 'todo', at: 'm:2025-11', pos: 'before' },
      t1: { ...task('due ', 0), pr: 100 },
      t2: task('on the same line', 0),
      t3: task('below the last row', 16),
      t4: task('of a to-do list', 0, 'todo'),
    },
  }
  const items = eventsOnDay(monthEventsAround({ ext }, s, s), monthTaskDues({ ext }, s, s), s)
  expect(items.map(({ text }) => text)).toEqual(['whole', 'morning', 'evening', 'due', 'on the same line'])
  expect(items[3]).toMatchObject({ kind: 'due', done: true })
})
