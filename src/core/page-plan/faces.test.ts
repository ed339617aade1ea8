// What is written on a day's page stays in sight, whatever would give the page another form.
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { carryTaskTo } from '../edits/move.ts'
import { redateDay } from '../edits/redate.ts'
import { swapDayPage } from '../edits/swap.ts'
import { writeDayLinks } from '../links/day-links.ts'
import { mergeBookData } from '../merge/planner.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import { extSet } from '../records/ext-bag.ts'
import type { DayDraft, DayKey, PlannerData, PlannerDraft } from '../records/types.ts'
import { setTimeLogMemo } from '../time-log/time-log.ts'
import { setTaskTimeIn } from '../time-log/paint.ts'
import { DAY_PAGE_KINDS, dayFaceOf, type DayPageKind, swapPageCheck } from './faces.ts'
import { setBaseFace } from './operations.ts'
import type { WeeklyLook } from './looks.ts'
import { unseenDayWriting } from './unseen.ts'

const book = { start: '2026-03-01', end: '2026-03-31', id: '0F8FAD5B-D9CB-469F-A165-70867728950E' }
/**
 * The two days need different weekdays, so that a rule for Saturdays alone can give them different
 * forms.
 */
const [MONDAY, SATURDAY] = ['2026-03-02', '2026-03-07']

function onDay(data: PlannerDraft, day: DayKey): DayDraft {
  data.days[day] ??= emptyDay() as DayDraft
  return data.days[day]
}

/** How it is written, and where it can be read. */
const things = {
  memo: [(data, day) => setTimeLogMemo(data, day, '토너'), 'tlog'],
  time: [writeTime, 'tlog'],
  links: [(data, day) => writeDayLinks(data, day, [{ u: '서점', at: 1 }]), 'daily tasks'],
  'old memo': [(data, day) => void (onDay(data, day).memos[1] = '서점'), 'daily tasks'],
  'old tag': [(data, day) => void (onDay(data, day).memoTags[0] = '책'), 'daily tasks'],
  note: [
    (data, day) => void onDay(data, day).notes.push({ id: 'n', kind: 'text', start: 20, end: 20, text: '치과' }),
    'daily tlog week',
  ],
  paint: [(data, day) => void (onDay(data, day).slots[30] = 1), 'daily tlog week'],
} satisfies Record<string, [write: (data: PlannerDraft, day: DayKey) => void, shownOn: string]>
type Thing = keyof typeof things

/**
 * The task has to be in the record before its time is set, as the time is given by the task's id.
 */
function writeTime(data: PlannerDraft, day: DayKey, id = 'a'): void {
  onDay(data, day).tasks.push({ id, text: '비', mark: 0, row: 0 })
  setTaskTimeIn(data, day, id, '9-10', 0)
}

/**
 * Each edit is a step of its own, so a later one sees the planner as the earlier ones left it.
 */
const edited = (data: PlannerData, ...edits: ((data: PlannerDraft) => void)[]) =>
  edits.reduce(produce, data) as PlannerData
const stamp = (id: string) => ({ id, now: '2026-03-01T00:00:00Z', today: '2026-03-01' }) as const
/**
 * The id is made of the face and the weekday, so a rule for Saturdays such as "daily6" doesn't
 * share its id with one for all days.
 */
const giveDays = (face: string, weekday?: number) => (data: PlannerDraft) =>
  void setBaseFace(data, { face, weekday }, stamp(`${face}${weekday}`))
const write =
  (...names: Thing[]) =>
  (data: PlannerDraft) =>
    names.forEach((name) => things[name][0](data, MONDAY))

/** Each answers the day on which the thing is now. */
const ways: Record<string, (data: PlannerData, other: DayPageKind) => readonly [PlannerData, DayKey]> = {
  'all days get another form': (data, other) => [edited(data, giveDays(other)), MONDAY],
  'another device gives them one': (data, other) => {
    // The common start of both devices: the planner without Monday's record, and with nothing but
    // the layout in its ext. Compared with it, one side has the new form and the other the
    // writing.
    const before = edited(
      data,
      (draft) => (delete draft.days[MONDAY], (draft.ext = draft.ext.layout ? { layout: draft.ext.layout } : {})),
    )
    return [mergeBookData(edited(before, giveDays(other)), before, data), MONDAY]
  },
  'the page moves to a day of another form': (data, other) => {
    // Just Saturdays get the other form, so Monday's page keeps its own until it is moved there.
    const mixed = edited(data, giveDays(other, 6))
    return [edited(mixed, (draft) => void redateDay(draft, book, MONDAY, SATURDAY, () => 'made')), SATURDAY]
  },
  'a task brings its time there': (data) => {
    const timed = edited(data, (draft) => writeTime(draft, SATURDAY, 'b'))
    // The check inside the edit makes sure that the task was really carried; otherwise Monday
    // would be unchanged and the test would pass for nothing. The id "b" keeps it apart from a
    // task "a" that may be on Monday already.
    return [edited(timed, (draft) => void expect(carryTaskTo(draft, book, SATURDAY, 'b', MONDAY)).toBeTruthy()), MONDAY]
  },
  'something is written and painted in the week': (data) => [edited(data, write('note', 'paint')), MONDAY],
}

for (const [way, go] of Object.entries(ways))
  test(`what stands on a page can be read when ${way}`, () => {
    // Goes through three forms, seven things and three other forms, and collects what is lost as
    // text, so that a failure names its cases.
    const lost = DAY_PAGE_KINDS.flatMap((form) =>
      (Object.keys(things) as Thing[]).flatMap((thing) => {
        const data = edited(emptyPlannerData() as PlannerData, giveDays(form), write(thing))
        const isSeen = (face: string) => things[thing][1].split(' ').includes(face)
        // What the first form didn't show cannot be lost, such as times on the tasks face.
        if (!isSeen(dayFaceOf(data, MONDAY))) return []
        return DAY_PAGE_KINDS.flatMap((other) => {
          const [after, day] = go(data, other)
          // The week counts as a place to read just for the way that writes in the week.
          const isRead = isSeen(dayFaceOf(after, day)) || (way.includes('week') && isSeen('week'))
          return isRead ? [] : [`${thing}: ${form}, ${other}`]
        })
      }),
    )
    // The page with the timetable shows them in colour.
    const times = way.includes('all days') || way.includes('device') ? ['time: tlog, daily', 'time: tlog, tasks'] : []
    // A memo pulls the page back to the time log against a rule, but times alone don't. So a time
    // log with times turns into the daily or the tasks page when all days do. The other three ways
    // must lose nothing.
    expect(lost).toEqual(times)
  })

/**
 * A memo holds the time log even beside links, while times give way to links: tlog with time and
 * links is daily. A note alone on a tlog day also gives the daily page, as there is no time log
 * yet to keep.
 */
const faces: [form: string, written: Thing[], face: DayPageKind][] = [
  ['tlog', ['memo', 'note'], 'tlog'],
  ['tlog', ['time', 'note'], 'tlog'],
  ['tlog', ['note'], 'daily'],
  ['tlog', ['memo', 'links'], 'tlog'],
  ['tlog', ['time', 'links'], 'daily'],
  ['daily', ['memo', 'links'], 'daily'],
  // A task brings its time along from another day.
  ['daily', ['time'], 'daily'],
  ['tasks', ['memo', 'paint'], 'tlog'],
  ['tasks', ['links', 'paint'], 'daily'],
  ['diary', ['time'], 'tlog'],
  ['diary', ['time', 'links'], 'daily'],
]
test.each(faces)('with the form %s and %j the page is %s', (form, written, face) => {
  // No looks are stored, so the usual week with its list of tasks applies. It shows the notes,
  // which is why time and note together may stay on the time log.
  expect(dayFaceOf(edited(emptyPlannerData() as PlannerData, giveDays(form), write(...written)), MONDAY)).toBe(face)
})

test('the form of one day changes as it was asked, and back, also where the memo would keep it', () => {
  const swap = (choice: string) => (data: PlannerDraft) => void swapDayPage(data, book.id, MONDAY, choice, new Date(0))
  const log = edited(emptyPlannerData() as PlannerData, giveDays('tlog'), write('memo'), giveDays('daily'))
  // The rule says daily by now, yet the memo keeps the time log, so "tlog" is the same. Choosing
  // daily for this day alone is possible, but it hides the memo, so it asks first.
  expect([swapPageCheck(log, MONDAY, 'tlog'), swapPageCheck(log, MONDAY, 'daily')]).toEqual(['same', 'ask'])
  const daily = edited(log, swap('daily'), write('links'))
  // The swap is for this day alone, so the memo no longer decides. Going back would hide the links
  // written since, hence the question again.
  expect([dayFaceOf(daily, MONDAY), swapPageCheck(daily, MONDAY, 'tlog')]).toEqual(['daily', 'ask'])
  expect(dayFaceOf(edited(daily, swap('tlog')), MONDAY)).toBe('tlog')
})

/**
 * The last column names what goes out of sight, empty for nothing. With time and memo the page
 * stays a time log although the days turn daily. With memo and links it follows the rule, and the
 * memo is gone. In the last row the weeks stop showing notes, so the note forces the daily page,
 * and the times lose their place.
 */
const arranged: [form: string, written: Thing[], to: string, w: WeeklyLook, gone: string][] = [
  ['tlog', ['time'], 'daily', 'todo', 'times'],
  ['tlog', ['time', 'memo'], 'daily', 'todo', ''],
  ['tlog', ['memo', 'links'], 'daily', 'todo', 'memo'],
  ['daily', ['memo', 'links'], 'tlog', 'todo', 'links'],
  ['tlog', ['note'], 'daily', 'none', ''],
  ['tlog', ['memo', 'note'], 'tlog', 'todo', ''],
  ['tlog', ['memo', 'note'], 'tlog', 'diary', ''],
  // The words stay, and the times are seen in colour.
  ['tlog', ['time', 'note'], 'tlog', 'none', 'times'],
]
test.each(arranged)('with the form %s and %j, then %s and weeks of %s', (...row) => {
  const [form, written, to, w, gone] = row
  const data = edited(emptyPlannerData() as PlannerData, giveDays(form), write(...written))
  // When both forms are the same no new rule is given, so the look of the weeks is the one thing
  // that changes.
  const after = edited(data, form === to ? () => {} : giveDays(to), (draft) => extSet(draft, 'looks', 'pages', { w }))
  expect(unseenDayWriting(data, after).join(' ')).toBe(gone)
})
