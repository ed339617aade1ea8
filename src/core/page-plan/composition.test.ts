/*
 * Builds small planners in memory and checks what the page plan makes of them: hidden days, the
 * face of a day, what pickers offer, the summary and the stored looks. A test starts from an empty
 * planner, edits it through a draft, and then puts questions to the finished data. The expected
 * values rest on real weekdays and holidays of March 2026, so moving a date means working out its
 * weekday again. Where a test goes through several states, each state is made from the one before,
 * and the order of the edits counts.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { INSERT_KINDS, isRetiredKind } from '../inserts/kinds.ts'
import { EVERYWHERE } from '../inserts/places.ts'
import { emptyDay } from '../records/day.ts'
import { extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { occurrenceTaskId } from '../base/ids.ts'
import { compositionSummary, faceOfWeekday, todayPage } from './composition.ts'
import { catalogPicker, dayFace, dayFaceOf, nextCarryTarget, swapPageCheck } from './faces.ts'
import {
  countHiddenWrittenDays,
  effectiveHiddenWeekdays,
  isDayHidden,
  nextVisibleDay,
  setDayShownIn,
  setSkippedIn,
  shownDayFor,
  shownWeekDays,
  writtenDaysOff,
} from './hidden-days.ts'
import { hiddenDayState, hiddenDayTags } from './hidden-day-texts.ts'
import { mergePageLooks } from './looks.ts'
import { newPagePlanRule, setHiddenWeekdays, setHidesHolidays, setPagePlanRule } from './rules.ts'

const ID = '0F8FAD5B-D9CB-469F-A165-70867728950E'
/**
 * 1 March 2026 is a Sunday, so the Saturdays (ISO 6) fall on 7, 14, 21 and 28, and the Sundays
 * (ISO 7) on 1, 8, 15, 22 and 29.
 */
const march = { start: '2026-03-01', end: '2026-03-31', id: ID }

function planner(edit: (data: PlannerDraft) => void): PlannerData {
  return produce(emptyPlannerData() as PlannerData, edit)
}

/**
 * Puts a fresh record in place of the whole day, so slots have to be set after this call, and a
 * second call for the same day drops them.
 */
function write(data: PlannerDraft, day: string, task: Partial<Task> = {}): void {
  const record = emptyDay()
  record.tasks.push({ id: 'a', text: '비', mark: 0, ...task })
  data.days[day] = record
}

test('weekdays off hide days without writing, and a person may use such a day again', () => {
  const data = planner((draft) => {
    setHiddenWeekdays(draft, [6, 7])
    write(draft, '2026-03-07')
    setDayShownIn(draft, '2026-03-08', true)
    setSkippedIn(draft, '2026-03-09', true)
  })
  // The 7th is a Saturday but has writing, and the 8th is a Sunday that was asked for, so both
  // stay. The 9th is a Monday that was skipped by itself, and the 14th a Saturday with nothing on
  // it.
  const hidden = ['2026-03-06', '2026-03-07', '2026-03-08', '2026-03-09', '2026-03-14'].map((day) =>
    isDayHidden(data, day, march),
  )
  expect(hidden).toEqual([false, false, false, true, true])
  // From Friday the 13th the search passes the weekend and stops at Monday the 16th. After the
  // 31st the book has no more days, hence null.
  expect([nextVisibleDay(data, march, '2026-03-13', 1), nextVisibleDay(data, march, '2026-03-31', 1)]).toEqual([
    '2026-03-16',
    null,
  ])
  // A date before the book leads to its first shown day: the 1st is a Sunday that is off, so the
  // 2nd. Saturday the 28th runs on past Sunday to the 30th.
  expect([shownDayFor(data, march, '2026-01-01'), shownDayFor(data, march, '2026-03-28')]).toEqual([
    '2026-03-02',
    '2026-03-30',
  ])
  expect(countHiddenWrittenDays(data, [6], march)).toBe(1)
})

test('the written days among those that are off follow each edit of a long planner', () => {
  let data = planner((draft) => {
    // The hundred records are empty, so having a record must not count as having writing.
    for (let n = 0; n < 100; n++) draft.days[addDaysToKey('2026-03-01', n)] = emptyDay()
  })
  // Keeps the edited planner in `data`, so each expectation below builds on all the edits above
  // it.
  const after = (edit: (draft: PlannerDraft) => unknown, list = [6]) =>
    writtenDaysOff((data = produce(data, edit)), list)
  expect(after((draft) => write(draft, '2026-03-06'))).toEqual([])
  expect(after((draft) => write(draft, '2026-03-14'))).toEqual(['2026-03-14'])
  expect(after((draft) => write(draft, '2026-03-14', { text: '눈' }))).toEqual(['2026-03-14'])
  // The memo lies in the ext bag while the day's own record is still empty; it counts as writing
  // all the same.
  expect(after((draft) => extSet(draft, 'tlog-2026-03', '2026-03-07', { memo: '비' }))).toEqual([
    '2026-03-07',
    '2026-03-14',
  ])
  expect(after((draft) => delete draft.days['2026-03-14'])).toEqual(['2026-03-07'])
  // Nothing is edited here, just another weekday asked for: the Friday written on first turns up
  // now.
  expect(after(() => {}, [5])).toEqual(['2026-03-06'])
})

test('a planner is never left without a day', () => {
  const weekend = { start: '2026-03-14', end: '2026-03-15' }
  const data = planner((draft) => setHiddenWeekdays(draft, [6, 7]))
  // The book has just a Saturday and a Sunday, so hiding both would leave no page. The setting is
  // ignored for this book, yet holds for the whole of March.
  expect(effectiveHiddenWeekdays(data, weekend)).toEqual([])
  expect(effectiveHiddenWeekdays(data, march)).toEqual([6, 7])
  expect(isDayHidden(data, '2026-03-14', weekend)).toBe(false)
  const all = planner((draft) => (setHiddenWeekdays(draft, [1, 2, 3, 4, 5, 6, 7]), setHidesHolidays(draft, true)))
  expect(effectiveHiddenWeekdays(all, march)).toEqual([])
  expect(shownWeekDays(data, ['2026-03-13', '2026-03-14'], march)).toEqual([true, false])
})

test('holidays off hide only the holidays', () => {
  const data = planner((draft) => setHidesHolidays(draft, true))
  // No weekday is off here. The 1st is a public holiday in Korea that falls on a Sunday, and
  // Monday the 2nd is its substitute, so two days in a row are hidden.
  expect(['2026-03-01', '2026-03-02', '2026-03-03'].map((day) => isDayHidden(data, day, march))).toEqual([
    true,
    true,
    false,
  ])
})

test('a day with nothing but untouched repeats holds no writing', () => {
  const data = planner((draft) => {
    setSkippedIn(draft, '2026-03-10', true)
    setSkippedIn(draft, '2026-03-11', true)
    extSet(draft, 'rtask', ID, { text: '물', rule: {}, created: '' })
    extSet(draft, 'rtask', 'keep', { k: 'keep' })
    // The id belongs to the repeat and the text is the one of its rule, so the task is as the
    // repeat made it and the skipped day stays hidden. The same task with mark 1 on the 11th is
    // something a person did, and brings that day back.
    write(draft, '2026-03-10', { id: occurrenceTaskId(ID, '2026-03-10'), text: '물' })
    write(draft, '2026-03-11', { id: occurrenceTaskId(ID, '2026-03-11'), text: '물', mark: 1 })
  })
  expect([isDayHidden(data, '2026-03-10'), isDayHidden(data, '2026-03-11')]).toEqual([true, false])
})

test('the newest rule for a weekday gives the face, a swap of the day wins, and writing keeps its page', () => {
  const data = planner((draft) => {
    const face = (k: string, from?: string) => newPagePlanRule({ k, every: 'day', at: 'base', from }, 0, 't')
    setPagePlanRule(draft, 'january', face('tasks', '2026-01-01'))
    setPagePlanRule(draft, 'march', { ...face('diary', '2026-03-10'), wd: [3] })
    // Both swaps are for the 18th and differ in their time: "b" sorts after "a", so the grid note
    // wins although the quote is added later.
    const swap = { k: 'note', place: { every: 'day', at: 'before' }, look: 'grid', swap: true, o: 0 } as const
    setPagePlanRule(draft, 'swap', { ...swap, from: '2026-03-18', to: '2026-03-18', t: 'b' })
    setPagePlanRule(draft, 'older', { ...swap, k: 'quote', from: '2026-03-18', to: '2026-03-18', t: 'a' })
    write(draft, '2026-03-05')
    // A painted slot is what the tasks face cannot show, so this day falls back to the daily page
    // in the checks below.
    draft.days['2026-03-05']!.slots[3] = 1
    write(draft, '2025-12-31')
    draft.days['2025-12-31']!.slots[3] = 1
  })
  const choice = (day: string) => dayFace(data, day)?.choice ?? null
  // The last day of 2025 comes before any rule. The 4th, 11th and 18th are Wednesdays: the diary
  // rule starts on the 10th, so it takes the 11th but not the 4th, and on the 18th the swap goes
  // before it. The 12th is a Thursday and keeps the tasks.
  expect(['2025-12-31', '2026-03-04', '2026-03-11', '2026-03-12', '2026-03-18'].map(choice)).toEqual([
    null,
    'tasks',
    'diary',
    'tasks',
    'note/grid',
  ])
  expect([dayFaceOf(data, '2026-03-04'), dayFaceOf(data, '2026-03-05'), dayFaceOf(data, '2026-03-11')]).toEqual([
    'tasks',
    'daily',
    'daily',
  ])
  // The 11th shows a diary, which has no tasks of the day on it, so the search goes one day
  // further.
  expect(nextCarryTarget(data, march, '2026-03-10')).toBe('2026-03-12')
  const check = (day: string, words: string) => words.split(' ').map((word) => swapPageCheck(data, day, word))
  // The daily page is present because of the paint, so "tasks" would give way to it again. A diary
  // in its place would hide that paint, hence the question.
  expect(check('2026-03-05', 'tasks daily diary')).toEqual(['cannot', 'same', 'ask'])
  // A face that would give way to the daily page at once is no choice.
  expect(check('2025-12-31', 'tasks tlog')).toEqual(['cannot', 'go'])
})

const offered = (context: string) => catalogPicker(context).groups.flatMap(({ items }) => items)

test('pickers offer what fits their place', () => {
  const ids = (context: string) => offered(context).map(({ id }) => id)
  expect(ids('date:add')).toEqual('mtask ledgerm diary ledger blank grid quote lined cornell'.split(' '))
  expect(ids('date:page')).toEqual('daily tasks tlog diary ledger blank grid quote lined cornell'.split(' '))
  expect(ids('slot:month.after')).toEqual('mtask ledgerm blank grid quote lined cornell'.split(' '))
  // Plain objects inherit a property of this name, so looking it up without a check for own keys
  // would find something and not throw this error.
  expect(() => ids('constructor')).toThrow('unknown picker: constructor')
})

test('every kind of inserted page that is not retired is offered, and has a place', () => {
  // Entries for the day's own faces have no `k`, and the empty list drops them. The set makes one
  // kind of the several looks of a note.
  const kinds = (contexts: readonly string[]) => new Set(contexts.flatMap(offered).flatMap(({ k }) => k ?? []))
  const wanted = new Set(INSERT_KINDS.filter((kind) => !isRetiredKind(kind)))
  expect(kinds(['kinds'])).toEqual(wanted)
  expect(kinds(EVERYWHERE.map((slot) => `slot:${slot}`))).toEqual(wanted)
})

test('the summary says what stands around each weekday and what changes later', () => {
  const data = planner((draft) => {
    const diary = newPagePlanRule({ k: 'diary', every: 'day', at: 'after' }, 1, 't')
    setPagePlanRule(draft, 'diary', { ...diary, wd: [1] })
    setPagePlanRule(
      draft,
      'later',
      newPagePlanRule({ k: 'wplan', every: 'week', at: 'before', from: '2026-04-01' }, 0, 't'),
    )
    setPagePlanRule(draft, 'old', { ...newPagePlanRule({ k: 'wsum', every: 'week', at: 'after' }, 0, 't') })
    setPagePlanRule(
      draft,
      'tasks',
      newPagePlanRule({ k: 'tasks', every: 'day', at: 'base', from: '2026-04-01' }, 0, 't'),
    )
    setHiddenWeekdays(draft, [6, 7])
  })
  const today = '2026-03-01'
  // The week starts on Sunday, so weekday 7 comes first in `days`. The diary rule names its
  // weekdays, which makes the mode "perDay".
  const summary = compositionSummary(data, { weekStart: 7, today })
  expect(summary).toMatchObject({ mode: 'perDay', hide: [6, 7] })
  expect(summary.days.slice(0, 2)).toEqual([
    { wd: 7, off: true, before: [], after: [] },
    { wd: 1, off: false, before: [], after: [{ rule: 'diary', k: 'diary' }] },
  ])
  // The wplan rule starts after today and so carries its date. The wsum rule is filtered out,
  // which leaves the after side empty.
  expect(summary.slots.week).toEqual({ before: [{ rule: 'later', k: 'wplan', from: '2026-04-01' }], after: [] })
  expect(faceOfWeekday(data, 1, today)).toEqual({
    face: 'daily',
    later: { face: 'tasks', from: '2026-04-01', rule: 'tasks' },
  })
  // Saturday the 7th and the Sunday after it are off, so Monday the 9th opens. The notice speaks
  // of the weekend because today is past Friday and the page is a Monday.
  expect(todayPage(data, march, '2026-03-07')).toEqual({ page: '2026-03-09', notice: 'todayWeekend', weekday: 1 })
})

test('a day off can be written on and turned off again', () => {
  const data = planner((draft) => setHiddenWeekdays(draft, [3, 6]))
  const shown = produce(data, (draft) => void setDayShownIn(draft, '2026-03-07', true))
  const written = produce(shown, (draft) => write(draft, '2026-03-07'))
  // One Saturday in three states: off by its weekday, shown on request but still empty, and with
  // writing, where it no longer counts as a day off.
  expect([data, shown, written].map((state) => hiddenDayState(state, '2026-03-07', march))).toEqual([
    'off',
    'kept',
    'no',
  ])
  expect(['2026-03-04', '2026-03-07'].map((day) => hiddenDayTags(data, day).tag)).toEqual(['쉬는 요일', '주말'])
})

test('page looks are stored only where they differ from the usual ones', () => {
  expect(mergePageLooks(null, { w: 'todo', m: 'todo' }, 't')).toBeNull()
  const both = mergePageLooks(null, { w: 'both', m: 'ledger', mv: 'sum' }, 't')
  expect(both).toEqual({ w: 'todo', w2: 'diary', m: 'ledger', mv: 'sum', t: 't' })
  // Nothing differs from what is stored, so the same object has to come back with its old stamp,
  // and a missing `mv` leaves the stored one alone.
  expect(mergePageLooks(both, { w: 'both', m: 'ledger' }, 'u')).toBe(both)
  // Leaving "both" also takes `w2` away, while the month's looks stay.
  expect(mergePageLooks(both, { w: 'none' }, 'u')).toEqual({ w: 'none', m: 'ledger', mv: 'sum', t: 'u' })
})
