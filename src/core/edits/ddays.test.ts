/*
 * Runs the D-day edits on a small planner and compares the resulting days, saved list and ext bag.
 * Edits go through produce one after another, so each sees the finished record of the one before,
 * and an edit that changes nothing must hand back the very same object. Two shared planners, one
 * with a dated D-day and one with a repeating D-day, are starting points for most tests. The
 * recurring question is whether a copy's id follows from its day or was handed in, because
 * renaming, redating and removal depend on it.
 */
import { expect, test } from 'vitest'
import { ddayCopyId } from '../base/ids.ts'
import { produce, produceWith } from '../base/produce.ts'
import { dayOfStamp, stampOfDay } from '../calendar/local-dates.ts'
import { ddayOccurrenceKey } from '../ddays/ddays.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft, RepeatRule } from '../records/types.ts'
import {
  addDDayIn,
  applyDDayIn,
  copyPreviousDDaysIn,
  editDDayIn,
  editSavedDDayIn,
  removeDDayIn,
  removeSavedDDayIn,
  setDDayWorkdaysIn,
  setSavedDDayRepeatIn,
} from './ddays.ts'
import { placeDDaysOnDay } from './dday-stamps.ts'

const TODAY = '2026-03-02'
const TOMORROW = '2026-03-03'
/**
 * Has to pass isUuid: copyIdOn derives an id from the day just for such entries and otherwise
 * falls back to the id it was given.
 */
const SAVED = '0F0E0D0C-0B0A-4908-8706-050403020100'
const ids = { saved: SAVED, copy: 'COPY' }
/**
 * Seen from 2 March the next due day is 10 March, the date that the repeating D-day gets below.
 */
const monthly: RepeatRule = { freq: 'monthly', on: [10], start: '2026-01-01' }
const empty = emptyPlannerData() as PlannerData
const after = (data: PlannerData, ...edits: ((draft: PlannerDraft) => unknown)[]) => edits.reduce(produce, data)
/**
 * Stamps are turned back into days, so the expectations name dates instead of points in time. A
 * day without a record reads as an empty list.
 */
const on = (data: PlannerData, day = TODAY) =>
  (data.days[day]?.ddays ?? []).map(({ id, title, date, source }) => [id, title, dayOfStamp(date), source])

const exam = { title: '시험', date: '2026-03-20' }
/**
 * Neither save nor att is given, and both default to true, so this D-day enters the list and its
 * copy gets a derived id.
 */
const attached = after(empty, (data) => addDDayIn(data, TODAY, exam, TODAY, ids))
/**
 * A valid rule puts it in the list in spite of save: false, and the entered date gives way to the
 * next occurrence.
 */
const repeating = after(empty, (data) =>
  addDDayIn(data, TODAY, { title: '월급', date: TODAY, rep: monthly, save: false }, TODAY, ids),
)

test('a D-day that writes itself onto days has the same id on every device', () => {
  expect(on(attached)).toEqual([[ddayCopyId(SAVED, TODAY), '시험', '2026-03-20', SAVED]])
  expect(on(repeating)).toEqual([[ddayCopyId(SAVED, TODAY), '월급', '2026-03-10', SAVED]])
  // An entry with a rule is stored without att: addSavedDDayIn writes one or the other.
  expect(repeating.prefs.ddays).toEqual([{ id: SAVED, title: '월급', date: stampOfDay('2026-03-10'), rep: monthly }])
  // With neither save nor a rule there is no list entry, so the copy takes the handed-in id and
  // has no source.
  const once = after(empty, (data) => addDDayIn(data, TODAY, { ...exam, save: false }, TODAY, ids))
  expect([on(once), once.prefs.ddays]).toEqual([[['COPY', '시험', '2026-03-20', undefined]], []])
})

test('a day takes two D-days, and the same one once', () => {
  const trip = { title: '여행', date: '2026-05-01', save: false }
  const second = after(attached, (data) => addDDayIn(data, TODAY, trip, TODAY, ids))
  // The full day is noticed before the list is touched. Otherwise a second saved entry would
  // remain without a copy.
  const third = produceWith(second, (data) => addDDayIn(data, TODAY, exam, TODAY, ids))
  expect([third.result, third.record === second]).toEqual([null, true])
  // There is still room on this day; the refusal comes from the copy whose source is already
  // SAVED.
  expect(produce(attached, (data) => applyDDayIn(data, SAVED, TODAY, 'X'))).toBe(attached)
  // New ids are matched by position. The first copy derives its own and leaves 'X' unused; the
  // second has no saved entry and takes 'Y'.
  const copied = after(second, (data) => copyPreviousDDaysIn(data, TOMORROW, ['X', 'Y']))
  expect(on(copied, TOMORROW).map(([id]) => id)).toEqual([ddayCopyId(SAVED, TOMORROW), 'Y'])
  expect(produce(copied, (data) => copyPreviousDDaysIn(data, TOMORROW, ['X', 'Y']))).toBe(copied)
})

test('a copy that is taken off does not come back to that day', () => {
  const removed = after(repeating, (data) => removeDDayIn(data, ddayCopyId(SAVED, TODAY), TODAY))
  expect(removed.days).toEqual({})
  // The mark outlives the copy and the emptied day record, and tells later stamping that this day
  // has had its copy.
  expect(removed.ext).toEqual({ 'made-2026-03': { [ddayOccurrenceKey(SAVED, TODAY)]: {} } })
})

test('a saved D-day leaves with its copies from today on', () => {
  // All three days lie before 20 March, so each copy has an id derived from its own day and the
  // repeated 'X' is never used.
  const onDays = after(attached, (data) => {
    applyDDayIn(data, SAVED, '2026-03-01', 'X')
    applyDDayIn(data, SAVED, TOMORROW, 'X')
  })
  const removed = after(onDays, (data) => removeSavedDDayIn(data, SAVED, TODAY))
  expect([Object.keys(removed.days), removed.prefs.ddays]).toEqual([['2026-03-01'], []])
})

test('a new name of a copy reaches the list when the copy writes itself', () => {
  const rename = (data: PlannerData, id: string) =>
    after(data, (draft) => editDDayIn(draft, id, TODAY, { title: '중간고사' })).prefs.ddays[0]!.title
  expect(rename(attached, ddayCopyId(SAVED, TODAY))).toBe('중간고사')
  // Neither condition for passing the name on holds now: the entry does not attach itself, and the
  // id is not the derived one.
  const plain = after(attached, (data) => {
    data.prefs.ddays[0]!.att = false
    data.days[TODAY]!.ddays[0]!.id = 'HAND'
  })
  expect(rename(plain, 'HAND')).toBe('시험')
})

test('a new date in the list reaches copies that were attached by hand before the D-day began to attach itself', () => {
  // With att: false the handed-in ids are kept. The result is a past copy, one from today that
  // counts to the old date, and one whose date was changed on its own page.
  const byHand = after(
    empty,
    (data) => addDDayIn(data, '2026-03-01', { ...exam, att: false }, TODAY, { saved: SAVED, copy: 'PAST' }),
    (data) => applyDDayIn(data, SAVED, TODAY, 'HAND'),
    (data) => applyDDayIn(data, SAVED, TOMORROW, 'OWN'),
    (data) => editDDayIn(data, 'OWN', TOMORROW, { date: '2026-03-25' }),
  )
  const dates = (att: boolean) => {
    // Flag and date change in one edit, and att is written before the copies are looked up. With
    // true, 'HAND' moves to 1 April, 'PAST' lies before today and 'OWN' no longer counts to 20
    // March. With false no day is listed, so nothing moves.
    const moved = after(byHand, (data) => editSavedDDayIn(data, SAVED, { att, date: '2026-04-01' }, TODAY))
    return ['2026-03-01', TODAY, TOMORROW].map((day) => dayOfStamp(moved.days[day]!.ddays[0]!.date))
  }
  expect(dates(true)).toEqual(['2026-03-20', '2026-04-01', '2026-03-25'])
  expect(dates(false)).toEqual(['2026-03-20', '2026-03-20', '2026-03-25'])
})

test('a day with too many D-days shows its own first, and the others again as soon as there is room', () => {
  // Replacing the last digit gives three different ids that keep the form isUuid asks for.
  const [exam, trip, wedding] = ['1', '2', '3'].map((digit) => SAVED.slice(0, -1) + digit)
  const dates: [id: string, title: string, date: string][] = [
    [exam!, '시험', '2026-03-20'],
    [trip!, '여행', '2026-03-25'],
    [wedding!, '결혼식', '2026-03-28'],
  ]
  const open = (data: PlannerDraft) => placeDDaysOnDay(data, null, TOMORROW, TODAY)
  const date = (id: string, to: string) => (data: PlannerDraft) => editSavedDDayIn(data, id, { date: to }, TODAY)
  let data = after(empty, (draft) => {
    for (const [id, title, to] of dates) draft.prefs.ddays.push({ id, title, date: stampOfDay(to), att: true })
  })
  // The planner is carried from one call to the next, so the expectations below build on each
  // other and their order matters. Opening the page a second time must change nothing.
  const titlesAfter = (...edits: ((draft: PlannerDraft) => unknown)[]) => {
    data = after(data, ...edits, open)
    expect(after(data, open)).toBe(data)
    return on(data, TOMORROW).map(([, title]) => title)
  }
  expect(titlesAfter()).toEqual(['시험', '여행'])
  expect(titlesAfter(date(wedding!, TOMORROW))).toEqual(['결혼식', '시험'])
  // Seen from tomorrow the wedding is now over, so its copy goes and the trip returns to the free
  // place.
  expect(titlesAfter(date(wedding!, TODAY))).toEqual(['시험', '여행'])
  expect(titlesAfter(date(trip!, TODAY), date(wedding!, '2026-03-28'))).toEqual(['시험', '결혼식'])
  const byHand = { title: '치과', date: '2026-04-01', save: false }
  // Taking off the wedding makes room for a D-day written by hand. When the trip then falls on
  // this very day, it displaces the exam, not the handwritten one.
  const full = (draft: PlannerDraft) => {
    removeDDayIn(draft, ddayCopyId(wedding!, TOMORROW), TOMORROW)
    addDDayIn(draft, TOMORROW, byHand, TODAY, ids)
  }
  expect(titlesAfter(full, date(trip!, TOMORROW))).toEqual(['여행', '치과'])
})

test('working days count on every day that shows the D-day', () => {
  const both = after(attached, (data) => applyDDayIn(data, SAVED, TOMORROW, 'X'))
  // The switch is set through today's copy and has to reach the list entry and tomorrow's copy by
  // their shared source.
  const work = after(both, (data) => setDDayWorkdaysIn(data, ddayCopyId(SAVED, TODAY), TODAY, true))
  expect([work.prefs.ddays, work.days[TODAY]!.ddays, work.days[TOMORROW]!.ddays].map(([dday]) => dday!.wd)).toEqual([
    true,
    true,
    true,
  ])
})

test('a repeat that is switched off leaves a D-day on every day, unless it kept off them', () => {
  // For the plain monthly rule the first edit is a no-op, since the same rule is stored already.
  // The entry has no att to begin with, so its presence afterwards comes from switching the repeat
  // off.
  const off = (rule: RepeatRule) =>
    after(
      repeating,
      (data) => setSavedDDayRepeatIn(data, SAVED, rule, TODAY),
      (data) => setSavedDDayRepeatIn(data, SAVED, null, TODAY),
    ).prefs.ddays[0]!
  expect(off(monthly)).toMatchObject({ rep: null, att: true })
  expect(off({ ...monthly, auto: false })).not.toHaveProperty('att')
})
