/*
 * Builds planners in memory, runs the day-page edits on them and compares the resulting data. Each
 * scenario starts from an empty planner or from the result of an earlier step, so one state
 * branches into several outcomes without the branches touching one another. Dates are fixed in
 * March 2026, and Monday the 2nd is passed as today wherever an edit asks for it. Several checks
 * compare object identity instead of content: an edit that changes nothing must hand back the very
 * planner it was given.
 */
import { expect, test } from 'vitest'
import { ddayCopyId, occurrenceTaskId } from '../base/ids.ts'
import { produce } from '../base/produce.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { addPad } from '../pads/records.ts'
import { dayFace } from '../page-plan/faces.ts'
import { isSkipped } from '../page-plan/hidden-days.ts'
import { setHiddenWeekdays } from '../page-plan/rules.ts'
import { emptyDay } from '../records/day.ts'
import { extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft, RepeatRule, Task } from '../records/types.ts'
import { setMarkIn } from './marks.ts'
import { removeSavedDDayIn } from './ddays.ts'
import { migrateDDaysPerDay } from './dday-stamps.ts'
import { dayMenuRows } from './date-menu.ts'
import { redateDay, redateForwardLimit } from './redate.ts'
import {
  detachOccurrence,
  editRepeatingTask,
  makeRepeatFromTask,
  mergeRepeatingTasks,
  placeRepeatsOnDay,
  stopRepeatingTask,
} from './repeats.ts'
import { daySummary, isDaySummaryEmpty, restoreDayIn, skipDayIn } from './skip.ts'
import { swapDayPage } from './swap.ts'

/**
 * The ids serve whichever record a test needs: this one names a repeating task in the first test
 * and a saved D-day in later ones.
 */
const RULE = '11111111-D9CB-469F-A165-70867728950E'
const TASK = '22222222-D9CB-469F-A165-70867728950E'
const SAVED = '33333333-D9CB-469F-A165-70867728950E'
const book = { start: '2026-03-02', end: '2026-03-31', id: '0F8FAD5B-D9CB-469F-A165-70867728950E' }
const MONDAY = '2026-03-02'
/**
 * Weekdays 1 to 5 are Monday to Friday, so in the first week of this book the 2nd to the 6th
 * repeat and Saturday the 7th does not.
 */
const daily: RepeatRule = { freq: 'weekly', on: [1, 2, 3, 4, 5], start: MONDAY }
const options = { period: book, withdraw: 'now', spareId: 'spare' } as const
const makeId = () => 'made'

/**
 * Passing an earlier result as `from` continues that planner; leaving it out starts with an empty
 * one.
 */
const planner = (edit: (data: PlannerDraft) => void, from = emptyPlannerData() as PlannerData) => produce(from, edit)
/**
 * Replaces the whole record of the day. Without tasks it still writes one, because the empty list
 * falls back to a single `{}` that takes the defaults. Rows count up from 0, and the given fields
 * are spread last, so they win over the defaults.
 */
function write(data: PlannerDraft, day: string, ...tasks: Partial<Task>[]): void {
  const record = emptyDay()
  record.tasks.push(
    ...(tasks.length ? tasks : [{}]).map((task, row) => ({ id: TASK, text: '비', mark: 0 as const, row, ...task })),
  )
  data.days[day] = record
}
/**
 * A day without a record and a day without tasks both give an empty string, so an expected '' does
 * not tell them apart.
 */
const texts = (data: PlannerData, day: string) => data.days[day]?.tasks.map((task) => task.text).join(' ') ?? ''

test('a repeat writes itself onto the days that are opened, once, and changes only what nobody touched', () => {
  const made = planner((data) => {
    write(data, MONDAY, { text: '물' })
    makeRepeatFromTask(data, MONDAY, TASK, daily, 'now', RULE)
    for (const day of ['2026-03-03', '2026-03-04', '2026-03-05']) placeRepeatsOnDay(data, book, day, MONDAY)
  })
  // The written task is taken into its own rule: its id changes from TASK to the one that rule and
  // day give. Opening Monday later therefore finds its occurrence already there.
  expect(made.days[MONDAY]!.tasks[0]!.id).toBe(occurrenceTaskId(RULE, MONDAY))
  expect(made.days['2026-03-04']!.tasks).toEqual([
    { id: occurrenceTaskId(RULE, '2026-03-04'), text: '물', mark: 0, row: 0 },
  ])
  // Opening a filled day again must leave the same object, not merely equal content.
  expect(produce(made, (data) => void placeRepeatsOnDay(data, book, '2026-03-04', MONDAY))).toBe(made)
  // Two ways of touching an occurrence: Tuesday's gets a mark, Wednesday's is deleted. The deleted
  // one must not come back when the day is opened again.
  const used = planner((data) => {
    data.days['2026-03-03']!.tasks[0]!.mark = 1
    data.days['2026-03-04']!.tasks = []
  }, made)
  expect(produce(used, (data) => void placeRepeatsOnDay(data, book, '2026-03-04', MONDAY))).toBe(used)

  // Thursday drops out of the rule, and the new text holds from Tuesday the 3rd. Monday lies
  // before that and keeps its words, Tuesday keeps them because its task is marked, and the
  // untouched task of Thursday the 5th goes.
  const rule: RepeatRule = { ...daily, on: [1, 2, 3] }
  const edited = planner((data) => void editRepeatingTask(data, RULE, { text: '차', rule }, '2026-03-03'), used)
  expect([MONDAY, '2026-03-03', '2026-03-05'].map((day) => texts(edited, day))).toEqual(['물', '물', ''])
  // Stopping removes the day records that held nothing but an untouched occurrence, not just their
  // tasks. Monday stays, and the emptied rule namespace is deleted as well.
  const stopped = planner((data) => void stopRepeatingTask(data, RULE, MONDAY), made)
  expect(Object.keys(stopped.days)).toEqual([MONDAY])
  expect(stopped.ext.rtask).toBeUndefined()
  // Undoing the rule takes away what it wrote meanwhile; redoing it writes that again.
  const before = planner((data) => void delete data.ext.rtask, made)
  const undone = mergeRepeatingTasks(made, before, MONDAY, true)
  expect(Object.keys(undone.days)).toEqual([MONDAY])
  // Mark 4 carries Tuesday's task to Wednesday as a copy. Detaching gives the original the id
  // 'own', and the copy's `carriedFrom` has to follow, or the two would lose each other.
  const detached = planner((data) => {
    setMarkIn(data, '2026-03-03', occurrenceTaskId(RULE, '2026-03-03'), 4, options)
    detachOccurrence(data, '2026-03-03', occurrenceTaskId(RULE, '2026-03-03'), 'own')
  }, made)
  expect(detached.days['2026-03-04']!.tasks.at(-1)!.carriedFrom).toBe('own')
})

test('saved D-days write copies with the same id on every device, at most two a day', () => {
  const start = planner((data) => {
    data.prefs.ddays.push(
      { id: SAVED, title: '시험', date: stampOfDay('2026-03-04'), att: true },
      {
        id: RULE,
        title: '생일',
        date: stampOfDay('2026-03-20'),
        rep: { freq: 'yearly', on: ['03-20'], start: MONDAY },
      },
      { id: TASK, title: '셋째', date: stampOfDay('2026-03-25'), att: true },
      { id: 'old', title: '옛날', date: stampOfDay('2026-03-25'), att: true },
    )
    // On the 3rd the first two saved D-days fill the page. On the 5th the exam of the 4th is over,
    // so the second moves up and the third gets a place.
    placeRepeatsOnDay(data, book, '2026-03-03', MONDAY)
    placeRepeatsOnDay(data, book, '2026-03-05', MONDAY)
  })
  const titles = (data: PlannerData, day: string) => data.days[day]?.ddays.map((dday) => dday.title) ?? []
  // The copy keeps the date of the D-day itself, not that of the page, and `source` leads back to
  // the saved one.
  expect(start.days['2026-03-03']!.ddays[0]).toEqual({
    id: ddayCopyId(SAVED, '2026-03-03'),
    title: '시험',
    date: stampOfDay('2026-03-04'),
    source: SAVED,
  })
  expect([titles(start, '2026-03-03'), titles(start, '2026-03-05')]).toEqual([
    ['시험', '생일'],
    ['생일', '셋째'],
  ])
  // Opening the day again brings the existing copy up to the new title and date. Removing the
  // other saved D-day then takes its copy off the page too, which leaves one.
  const later = planner((data) => {
    data.prefs.ddays[0]!.title = '중간고사'
    data.prefs.ddays[0]!.date = stampOfDay('2026-03-10')
    placeRepeatsOnDay(data, book, '2026-03-03', MONDAY)
    removeSavedDDayIn(data, RULE, MONDAY)
  }, start)
  expect(titles(later, '2026-03-03')).toEqual(['중간고사'])
  // Continues from `start`, where the first D-day still has the date of the 4th. The migration
  // writes it on the 10th all the same, unlike the opening of the 5th above, which passed it over.
  const old = planner((data) => {
    write(data, '2026-03-10')
    data.prefs.ddaysPerDay = false
    migrateDDaysPerDay(data, MONDAY, book)
  }, start)
  expect(old.days['2026-03-10']!.ddays.map((dday) => dday.id)).toEqual([
    ddayCopyId(SAVED, '2026-03-10'),
    ddayCopyId(RULE, '2026-03-10'),
  ])
})

test('on a day with room for two, the D-day whose day has come stands before those that were saved first', () => {
  const data = planner((draft) => {
    for (const [id, title, date] of [
      [SAVED, '시험', '2026-03-20'],
      [RULE, '여행', '2026-03-25'],
      [TASK, '결혼식', '2026-03-04'],
    ] as const)
      draft.prefs.ddays.push({ id, title, date: stampOfDay(date), att: true })
    // On the 3rd nothing is due, so the order of saving decides. On the 4th the third D-day is
    // due: it takes the first place, and the second one saved loses its own.
    for (const day of ['2026-03-03', '2026-03-04']) placeRepeatsOnDay(draft, book, day, MONDAY)
  })
  expect(['2026-03-03', '2026-03-04'].map((day) => data.days[day]!.ddays.map(({ title }) => title))).toEqual([
    ['시험', '여행'],
    ['결혼식', '시험'],
  ])
})

test('a moved page takes everything along and leaves no gap behind', () => {
  const data = planner((draft) => {
    write(draft, MONDAY, { st: '비', sm: 0, rm: `${MONDAY}T02:45` })
    write(draft, '2026-03-10', { id: 'other' })
    // Leaves an untouched copy on Tuesday the 3rd, which must travel with the page.
    setMarkIn(draft, MONDAY, TASK, 4, options)
    addPad(draft, 'pad-2026-03', 'pad', {
      loc: { at: `d:${MONDAY}`, on: 'page', pg: 'd', x: 1, y: 2 },
      sz: 'xs',
      look: '',
      text: '',
      t: '',
    })
    extSet(draft, 'looks', 'pages', { w: 'diary' })
    extSet(draft, 'deco-2026-03', 'sticker', { loc: { at: `d:${MONDAY}`, pg: 'w', x: 100, y: 300 } })
    extSet(draft, 'links', MONDAY, { links: [{ u: 'https://example.com' }] })
    swapDayPage(draft, book.id, MONDAY, 'tlog', new Date(0))
  })
  // The copy on the 3rd does not block the way; the first day that does is the 10th, so the 9th is
  // the last one free.
  expect(redateForwardLimit(data, book, MONDAY)).toEqual({ max: '2026-03-09', open: false, next: '2026-03-10' })
  const moved = planner((draft) => void expect(redateDay(draft, book, MONDAY, '2026-03-05', makeId)).toBe(true), data)
  expect(Object.keys(moved.days).sort()).toEqual(['2026-03-05', '2026-03-06', '2026-03-10'])
  // `st` and `sm` are dropped on the way, while the reminder keeps its time of 02:45 and takes the
  // new date.
  expect(moved.days['2026-03-05']!.tasks).toEqual([{ id: TASK, text: '비', mark: 4, row: 0, rm: '2026-03-05T02:45' }])
  // The copy keeps its distance of one day: from the 2nd and 3rd the pair comes to the 5th and
  // 6th.
  expect(moved.days['2026-03-06']!.tasks[0]).toMatchObject({ text: '비', carriedFrom: TASK })
  // The days left behind are skipped, which closes the gap in front of the moved page.
  expect([MONDAY, '2026-03-04', '2026-03-05'].map((day) => isSkipped(moved, day))).toEqual([true, true, false])
  expect(moved.ext['pad-2026-03']!.pad!.loc).toMatchObject({ at: 'd:2026-03-05', x: 1, y: 2 })
  const spot = { x: 100, y: 300, dx: -134, dy: -104 }
  expect(moved.ext['deco-2026-03']!.sticker!.loc).toEqual({ at: 'd:2026-03-05', pg: 'w', x: 100, y: 300, spot })
  // Links are stored under the day key itself, so the entry is renamed; pads and stickers keep
  // their key and change `at` instead.
  expect(moved.ext.links).toEqual({ '2026-03-05': { links: [{ u: 'https://example.com' }] } })
  expect([dayFace(moved, MONDAY), dayFace(moved, '2026-03-05')?.choice]).toEqual([null, 'tlog'])
  // The 10th is written on, so the move is refused, and a refusal must not have changed anything
  // before it answers false.
  expect(planner((draft) => void expect(redateDay(draft, book, MONDAY, '2026-03-10', makeId)).toBe(false), data)).toBe(
    data,
  )
})

test('a skipped day hands on what was carried to it, and gets it back', () => {
  const data = planner((draft) => {
    write(draft, MONDAY)
    setMarkIn(draft, MONDAY, TASK, 4, options)
  })
  // A copy that was merely carried here does not count as content of the day, nor does the task on
  // Monday that has moved on.
  expect(isDaySummaryEmpty(daySummary(data, book, '2026-03-03'))).toBe(true)
  expect(daySummary(data, book, MONDAY).tasks).toEqual([])
  const skipped = planner((draft) => void skipDayIn(draft, book, '2026-03-03'), data)
  expect([texts(skipped, '2026-03-03'), texts(skipped, '2026-03-04')]).toEqual(['', '비'])
  // Equality with the whole starting planner also proves that no skip entry or second copy stays
  // behind.
  const restored = planner((draft) => void restoreDayIn(draft, '2026-03-03', { book }), skipped)
  expect(restored).toEqual(data)
  // A task that belongs to the skipped day itself is lost and does not return. Saturday is still
  // hidden by the weekday rule, so restoring has to note the day under `shown` as an exception.
  const weekend = planner((draft) => {
    write(draft, '2026-03-07', { text: '놀이' })
    setHiddenWeekdays(draft, [6])
    skipDayIn(draft, book, '2026-03-07')
    restoreDayIn(draft, '2026-03-07', { book })
  })
  expect([weekend.days, weekend.ext.shown]).toEqual([{}, { '2026-03-07': {} }])
})

test('changing a day back to its own kind leaves no rule', () => {
  const data = planner((draft) => void swapDayPage(draft, book.id, MONDAY, 'note/grid', new Date(0)))
  expect(dayFace(data, MONDAY)).toMatchObject({ choice: 'note/grid', known: true })
  // An empty `ext` shows that the choice was removed, not overwritten with 'daily'.
  expect(planner((draft) => void swapDayPage(draft, book.id, MONDAY, 'daily', new Date(0)), data).ext).toEqual({})
})

test('the date menu says which rows can be used', () => {
  // A book of a single day has nowhere to move its page to, and skipping that page would leave
  // none.
  const oneDay = { start: MONDAY, end: MONDAY }
  const data = planner((draft) => write(draft, MONDAY))
  const menu = dayMenuRows(data, oneDay, MONDAY, 'page')
  expect(menu.rows.map(({ row, why }) => (why ? `${row}: ${why}` : row))).toEqual([
    'move: noMoveDay',
    'skip: lastPage',
    'swap',
    '—',
    'calendar',
    'addOne',
    'arrange',
  ])
  expect(menu.swap!.filter((item) => item.current || item.written).map((item) => item.choice)).toEqual([
    'daily',
    'tasks',
    'tlog',
  ])
  // Tuesday has written days directly before and after it, so there is no free day to move to.
  const among = planner((draft) => [MONDAY, '2026-03-03', '2026-03-04'].forEach((day) => write(draft, day)))
  expect(dayMenuRows(among, book, '2026-03-03', 'page').rows[0]).toEqual({ row: 'move', on: false, why: 'pastWritten' })
  // One more page of that kind is another page than the one that would come to the front.
  const note = { k: 'note', at: `d:${MONDAY}`, t: '', text: '비' }
  const marked = (page: object) => {
    const withNote = planner((draft) => void extSet(draft, 'ins-2026-03', 'NOTE', { ...note, ...page }), data)
    return dayMenuRows(withNote, book, MONDAY, 'page').swap!.find(({ choice }) => choice === 'note')!.written
  }
  expect([marked({ pos: 'after' }), marked({ pos: 'before', swap: true })]).toEqual([false, true])
  // From the head of a week, a skipped day offers nothing but its return.
  const skipped = planner((draft) => void extSet(draft, 'skip', MONDAY, {}), data)
  expect(dayMenuRows(skipped, book, MONDAY, 'weekHead').rows).toEqual([{ row: 'restore', on: true }])
  // The page of a skipped day that was written on again, and an inserted page that came back there.
  const rowsOn = (place: 'page' | 'insertDay') => dayMenuRows(skipped, book, MONDAY, place).rows.map(({ row }) => row)
  expect(rowsOn('page').slice(0, 3)).toEqual(['restore', 'swap', '—'])
  expect(rowsOn('insertDay').slice(0, 3)).toEqual(['openDay', 'restore', '—'])
  // Saturday is hidden by the weekday rule here, not skipped, and an inserted page there offers to
  // write on the day.
  const off = planner((draft) => setHiddenWeekdays(draft, [6]), data)
  expect(dayMenuRows(off, book, '2026-03-07', 'insertDay').rows[1]).toEqual({ row: 'writeDay', on: true })
})
