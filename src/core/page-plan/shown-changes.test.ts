/*
 * Checks pageShowsChange by building a planner, changing it with produce, and asking two pages:
 * one that must report the change and one that must not. The small functions at the top write one
 * kind of record into a draft, and the table pairs them with the looks under which the pages are
 * asked. The dates sit around the turn of 2026 to 2027, so that a week and a month grid run over
 * the end of a month.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { emptyDay } from '../records/day.ts'
import { newPlannerData } from '../records/planner.ts'
import type { PageKind, PlannerDraft } from '../records/types.ts'
import { pageShowsChange } from './shown-changes.ts'

/**
 * 28 December 2026 is a Monday, so with weekStart 1 the first week runs up to 3 January.
 */
const calendar = {
  period: { id: 'book', start: stampOfDay('2026-12-28') },
  weekStart: 1,
  today: '2026-12-31',
} as const

/**
 * 2 January 2027 is a Saturday, weekday 6, so the rule hits on its own start. 1 February is a
 * Monday: its daily page stays the same, but its week holds Saturday the 6th and changes.
 */
const weekly = { freq: 'weekly', on: [6], start: '2027-01-02' }
const look = (m: string, w = 'todo') => ({ looks: { pages: { m, w } } })
const event = (data: PlannerDraft) =>
  void (data.ext['mev-2027-01'] = { e: { s: '2027-01-02', rp: weekly, text: 'match' } })
const budget = (data: PlannerDraft) => void (data.ext.lgr = { 'm-2027-01': { k: 'lm', mb: 5000 } })
const task = (data: PlannerDraft) => {
  const id = 'A0000000-0000-4000-8000-000000000001'
  data.ext.rtask = { [id]: { text: 'water', rule: weekly, created: '2026-12-31T09:00:00Z' } }
}
const dday = ({ prefs }: PlannerDraft) =>
  void prefs.ddays.push({ id: 'D', title: 'exam', date: stampOfDay('2027-03-05') })
const habit = (data: PlannerDraft) => void (data.ext['month-2027-01'] = { h1: { name: 'run', d4: 1 } })
const ticked = (data: PlannerDraft) => {
  data.ext['month-2027-01'] = { h1: { name: 'run' } }
}
const comment = (data: PlannerDraft) => void (data.days['2027-01-04'] = { ...emptyDay(), comment: 'x' })
const amount = (data: PlannerDraft) => {
  data.ext['ins-2026-12'] = { s: { k: 'ledger', at: 'd:2026-12-31', li0: 'tea', la0: '3' } }
}

test.each<[what: string, change: (data: PlannerDraft) => void, ext: object, seen: string, unseen: string]>([
  ['a weekly event', event, look('events'), 'monthly 2027-02-01', 'monthly 2026-11-01'],
  ['an event, in the cells of the next month', event, look('events'), 'monthly 2026-12-01', 'daily 2027-01-02'],
  ['a repeating task', task, look('todo'), 'monthly 2027-02-01', 'monthly 2026-11-01'],
  ['a repeating task, by the week', task, look('todo'), 'weekly 2027-02-01', 'daily 2027-02-01'],
  ['a D-day of the list', dday, look('events'), 'monthly 2027-03-01', 'monthly 2027-02-01'],
  ['the budget of a month', budget, look('ledger'), 'monthly 2027-01-01', 'monthly 2027-02-01'],
  ['an amount', amount, look('ledger', 'ledger'), 'weekly 2026-12-28', 'weekly 2027-01-04'],
  ['a habit', habit, look('todo'), 'daily 2027-01-07', 'daily 2027-02-07'],
  ['a comment', comment, look('todo'), 'daily 2027-01-04', 'monthly 2027-01-01'],
])('%s is seen on each of its pages, and on no other', (_, change, ext, seen, unseen) => {
  const before = { ...newPlannerData(), ext } as ReturnType<typeof newPlannerData>
  const after = produce(before, change)
  const shows = (page: string) => {
    const [kind, day] = page.split(' ') as [PageKind, string]
    return pageShowsChange({ kind, day }, before, after, calendar)
  }
  expect([shows(seen), shows(unseen)]).toEqual([true, false])
})

// The habit is there on both sides and only d4 differs. Were it missing before, any day of January
// would report the change, as in the table above.
test('a tick for a habit is seen on its day alone', () => {
  const [before, after] = [ticked, habit].map((change) => produce(newPlannerData(), change))
  const shows = (day: string) => pageShowsChange({ kind: 'daily', day }, before!, after!, calendar)
  expect([shows('2027-01-04'), shows('2027-01-05')]).toEqual([true, false])
})
