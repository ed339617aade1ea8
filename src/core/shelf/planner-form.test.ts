/*
 * Checks what follows from editing a planner's name and period: where the end goes when the start
 * moves, what may be saved, and how much writing a new period puts out of sight. The first tests
 * judge a form on its own. The later ones give a book with an old period a new start and end, and
 * count what was shown before and would not be now.
 */
import { expect, test } from 'vitest'
import { pageKeyRange } from '../page-plan/page-keys.ts'
import type { BookEntry } from '../records/types.ts'
import {
  leftOutBy,
  daysOutsidePeriod,
  judgePlannerForm,
  movedStart,
  NOTHING_WRITTEN,
  type PlannerForm,
  plannerFormOf,
} from './planner-form.ts'

const march: PlannerForm = { name: '봄', cover: 0, start: '2026-03-01', endOn: true, end: '2026-03-31' }
const book = (name: string, start = '2026-01-15'): BookEntry => ({ id: name, name, start, created: start, cover: 0 })

/**
 * March spans 30 days from first to last, so a start on 10 April puts the end on 10 May. The year
 * 202 lies before the end and changes nothing, and a key that is no day has no index to move by.
 */
const starts: [name: string, before: PlannerForm, start: string, end: string][] = [
  ['within the period leaves the end', march, '2026-03-20', '2026-03-31'],
  ['past the end takes it along', march, '2026-04-10', '2026-05-10'],
  ['in a half-typed year leaves the end', march, '0202-03-01', '2026-03-31'],
  ['that is no day leaves the end', march, '20267-03-01', '2026-03-31'],
  ['past an end that is off proposes a new one', { ...march, endOn: false }, '2027-02-01', '2027-12-31'],
]
for (const [name, before, start, end] of starts)
  test(`a start ${name}`, () => expect(movedStart(before, start)).toEqual({ start, end }))

// From 1 December to the 31st is exactly 30 days and still counts as enough. From the 2nd it is
// 29, so the end goes on to 1 December of the next year.
test('the proposed end is that of the year, unless it is less than 30 days away', () => {
  const ends = ['2026-01-15', '2026-12-01', '2026-12-02'].map((start) => plannerFormOf(book('봄', start)).end)
  expect(ends).toEqual(['2026-12-31', '2026-12-31', '2027-12-01'])
})

/**
 * As a string '20267-03-01' sorts after the start, so it does not count as an end before it; only
 * the check for a real day stops the saving.
 */
const forms: [name: string, change: Partial<PlannerForm>, judged: object][] = [
  ['a taken name only warns', { name: ' 여름 ' }, { nameTaken: true, canSave: true, values: { name: '여름' } }],
  ['blanks are no name', { name: '  ' }, { nameMissing: true, canSave: false }],
  ['an end before the start', { end: '2025-02-28' }, { endBeforeStart: true, canSave: false, yearCaption: '2026' }],
  ['an end that is off is not judged', { end: '2025-02-28', endOn: false }, { canSave: true, values: { end: null } }],
  ['an end that is no day', { end: '20267-03-01' }, { canSave: false }],
  ['two years', { end: '2027-02-28' }, { canSave: true, yearCaption: '2026 – 2027' }],
]
for (const [name, change, judged] of forms)
  test(`the editor: ${name}`, () =>
    expect(judgePlannerForm({ ...march, ...change }, [book('여름')])).toMatchObject(judged))

test('the first and the last day are inside, and what is no day is not counted', () => {
  const days = ['2026-01-02', '2026-01-03', '2026-01-09', '2026-01-10', 'zzz', '']
  expect([daysOutsidePeriod(days, '2026-01-03', '2026-01-09'), daysOutsidePeriod(days, '2026-01-03', null)]).toEqual([
    2, 1,
  ])
})

// Pages at the back need an end to be shown. A planner that had none loses nothing by still having
// none.
test('written pages at the back go out of sight with the end of their planner', () => {
  const entry = { ...book('봄', '2026-01-03'), end: '2026-01-20' }
  const leftOut = (end: string | null, of = entry) =>
    leftOutBy({ ...NOTHING_WRITTEN, back: 2 }, of, { start: '2026-01-03', end })
  expect([leftOut(null), leftOut('2026-01-10'), leftOut(null, book('봄', '2026-01-03') as typeof entry)]).toEqual([
    { days: 0, spans: 0, back: 2 },
    null,
    null,
  ])
})

test('only days that the planner shows now can go out of sight', () => {
  // The 2nd and the 21st lie outside the old period already, so they are not counted as lost by
  // the new one.
  const entry = { ...book('봄', '2026-01-03'), end: '2026-01-20' }
  const days = ['2026-01-02', '2026-01-03', '2026-01-09', '2026-01-10', '2026-01-21']
  const leftOut = (start: string, end: string | null) =>
    leftOutBy({ ...NOTHING_WRITTEN, days }, entry, { start, end })?.days ?? 0
  expect([leftOut('2026-01-03', '2026-01-09'), leftOut('2026-01-04', null), leftOut('2026-01-03', null)]).toEqual([
    1, 1, 0,
  ])
})

test('a written week goes out of sight with its last day, not with its first', () => {
  const entry = { ...book('봄', '2026-03-04'), end: '2026-03-31' }
  // The weeks run from Monday: 23 February to 1 March, 2 to 8 March, 16 to 22 March. The first was
  // over before the planner began and is not counted in any case.
  const spans = ['2026-02-25', '2026-03-04', '2026-03-20'].map((day) => pageKeyRange(day, 'week', 1))
  const leftOut = (start: string, end: string | null) =>
    leftOutBy({ ...NOTHING_WRITTEN, spans }, entry, { start, end })?.spans ?? 0
  expect([leftOut('2026-03-08', null), leftOut('2026-03-09', null), leftOut('2026-03-09', '2026-03-15')]).toEqual([
    0, 1, 2,
  ])
})
