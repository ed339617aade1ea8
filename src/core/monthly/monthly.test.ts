/*
 * Checks the facts and layout of a month's page against small planners built by hand. A planner
 * starts empty, takes the few days, extras and D-days a case needs, and goes through monthFacts
 * with a fixed period; a cell is then picked out by its day key. The grid and phone box are tested
 * directly from plain values. The last case compares object identity, so it depends on monthFacts
 * handing back the same objects for unchanged input.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { Day, ExtBag, PlannerData, Task } from '../records/types.ts'
import { monthFacts } from './facts.ts'
import { monthGrid, phoneMonthGridBox } from './layout.ts'

/**
 * Starts on Monday 2 March, so Sunday 1 March and the February days in March's grid lie outside
 * the planner. The veil case relies on that.
 */
const period = { id: 'book', start: stampOfDay('2026-03-02'), end: stampOfDay('2026-12-31') }
const pens = [
  { id: 0, name: 'work', hex: '8EDCD2', counts: true },
  { id: 1, name: 'rest', hex: 'CFCFD4', counts: false },
]

/**
 * Each partial day is laid over an empty one, so a case names just the fields it tests. The ddays
 * argument lands in prefs, apart from the ddays a day holds itself.
 */
function plannerWith(days: Record<string, Partial<Day>>, ext: ExtBag = {}, ddays: Day['ddays'] = []): PlannerData {
  const data = emptyPlannerData()
  const whole = Object.entries(days).map(([key, day]) => [key, { ...emptyDay(), ...day }])
  return { ...data, days: Object.fromEntries(whole), ext, prefs: { ...data.prefs, categories: pens, ddays } }
}

const factsOf = (data: PlannerData, month = '2026-03') => monthFacts(data, month, 1, '2026-03-11', period)!
/**
 * The month comes from the day's first seven characters, so a day in April is looked up in April's
 * grid and not among March's trailing cells.
 */
const cellOf = (data: PlannerData, day: string) => factsOf(data, day.slice(0, 7)).cells.find(({ key }) => key === day)!
const tasks = (count: number): Task[] =>
  Array.from({ length: count }, (_, row) => ({ id: `${row}`, text: `task ${row}`, mark: 0, row }))
/**
 * Six slots make an hour: [1, 1], [0, 4] gives 6 slots of pen 1, then 24 of pen 0.
 */
const painted = (...runs: [pen: number, hours: number][]) =>
  runs.flatMap(([pen, hours]) => Array<number>(6 * hours).fill(pen))

// Rows cover the days before the 1st as well: March 2026 opens on a Sunday, so weeks from Monday
// need 6 + 31 = 37 places, hence six rows.
test.each([
  ['2027-02', 1, '2027-02-01', 4],
  ['2027-02', 7, '2027-01-31', 5],
  ['2026-02', 7, '2026-02-01', 4],
  ['2026-03', 1, '2026-02-23', 6],
] as const)('the grid of %s in weeks from day %i begins on %s and has %i rows', (month, start, first, rows) => {
  expect(monthGrid(month, start)).toMatchObject({ first, rows })
})

test('a text that names no month has no grid; a phone’s month grows by its rows and its card', () => {
  expect([monthGrid('2025-13'), monthGrid('2025-1')]).toEqual([null, null])
  expect(phoneMonthGridBox({ rows: 5 })).toMatchObject({ gridBottom: 1272, todayCard: { y: 1312 }, planY: 1662 })
  expect(phoneMonthGridBox({ rows: 5 }, false).planY).toBe(1322)
})

// Taller cells hold more. In six-row March two tasks fit, but a third costs a line to the count: 1
// shown, 2 more. The blank task is neither shown nor counted.
test.each([
  ['2026-03-10', 2, 2, 0],
  ['2026-03-10', 3, 1, 2],
  ['2026-04-10', 4, 2, 2],
  ['2027-02-10', 7, 4, 3],
])('the cell of %s with %i tasks shows %i and counts %i more', (day, count, shown, more) => {
  const { layout } = cellOf(
    plannerWith({ [day]: { tasks: [...tasks(count), { id: 'blank', text: ' ', mark: 0 }] } }),
    day,
  )
  expect([layout.lines.length, layout.more]).toEqual([shown, more])
})

// Ten hours span 110.571, so four take 44.228 and the next segment starts at 12 + 44.228 = 56.228.
// Eleven hours stop at the full width. A day with uncounted hours alone keeps its bar with an
// empty label; an unpainted day has none.
test('ten hours fill the time bar; pens that do not count are faded, and a retired pen keeps its colour', () => {
  const retired = { 'pens-retired': { 7: { name: 'old', hex: '112233', counts: true } } }
  const data = plannerWith(
    {
      '2026-03-10': { slots: painted([1, 1], [0, 4]) },
      '2026-03-11': { slots: painted([7, 11]), tasks: [{ ...tasks(1)[0]!, cat: 7 }] },
      '2026-03-12': { slots: painted([1, 2]) },
    },
    retired,
  )
  expect(cellOf(data, '2026-03-10').layout.bar).toMatchObject({
    label: '4H',
    segments: [
      { x: 12, w: 44.228, faded: false },
      { x: 56.228, w: 11.057, faded: true },
    ],
  })
  expect(cellOf(data, '2026-03-11').layout).toMatchObject({
    lines: [{ hex: '112233' }],
    bar: { segments: [{ hex: '112233', w: 110.571 }] },
  })
  expect([cellOf(data, '2026-03-12').layout.bar?.label, cellOf(data, '2026-03-13').layout.bar]).toEqual(['', null])
})

// The same show sits in prefs and on 3 March, yet is listed once, on its own date. The day off
// removes the sticker but not the list entry, and an empty title stays empty in the list while the
// sticker reads D-day.
test('D-days stand on their local day, each once, and give way to the stamp of a day off', () => {
  const show = { id: 'a', title: 'show', date: stampOfDay('2026-03-20') }
  const pay = {
    id: 'b',
    title: '',
    date: stampOfDay('2026-01-25'),
    rep: { freq: 'monthly', on: [25], start: '2026-01-25' },
  } as const
  const copies = [
    show,
    { ...show, title: 'copy', source: 'a' },
    { ...show, title: 'later', date: stampOfDay('2026-04-01') },
  ]
  const data = plannerWith({ '2026-03-03': { ddays: copies }, '2026-03-20': { dayOff: true } }, {}, [pay, show])
  expect(factsOf(data).ddays).toEqual([
    { date: '2026-03-20', title: 'show' },
    { date: '2026-03-25', title: '' },
  ])
  expect([cellOf(data, '2026-03-20').layout.sticker, cellOf(data, '2026-03-25').layout.sticker?.title]).toEqual([
    null,
    'D-day',
  ])
})

// Hidden weekday 7 is Sunday. 15 March is lifted by shown, 25 February and 1 March precede the
// period, and 5 April is veiled although it belongs to the next month.
test('veils lie on skipped days and days off inside the planner; only a written diary is marked', () => {
  const diary = (day: string, text: string) => ({ k: 'diary', at: `d:${day}`, pos: 'after', t: '', text })
  const data = plannerWith(
    {},
    {
      layout: { weekend: { hide: [7] } },
      skip: { '2026-02-25': {}, '2026-03-04': {} },
      shown: { '2026-03-15': {} },
      'ins-2026-03': { a: diary('2026-03-05', 'dear diary'), b: diary('2026-03-06', '') },
    },
  )
  const { cells } = factsOf(data)
  expect(cells.flatMap(({ key, veil }) => (veil === 'none' ? [] : `${key.slice(5)} ${veil}`))).toEqual([
    '03-04 skip',
    '03-08 off',
    '03-22 off',
    '03-29 off',
    '04-05 off',
  ])
  expect(cells.filter(({ layout }) => layout.diary).map(({ key }) => key)).toEqual(['2026-03-05'])
})

// toBe and includes compare references: a change to the month's goals must return the very same
// facts, and a changed task must leave the other cell objects in place.
test('an edit renews the cell of its own day and no other', () => {
  const data = plannerWith({ '2026-03-10': { tasks: tasks(1) } })
  const before = factsOf(data)
  expect(factsOf({ ...data, ext: { 'month-2026-03': { goals: { t1: 'a' } } } })).toBe(before)
  const after = factsOf(produce(data, (draft) => void (draft.days['2026-03-10']!.tasks[0]!.mark = 1)))
  expect(after.cells.filter((cell) => !before.cells.includes(cell)).map(({ key }) => key)).toEqual(['2026-03-10'])
})
