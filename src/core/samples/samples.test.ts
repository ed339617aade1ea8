/*
 * Checks the fortnight's scripts and the planner built from them. The scripts are compared with a
 * table of counts and tested for spans that collide; the builds are made for fixed days in March
 * 2026 and examined for dates, open and moved tasks, line layout and ids. The language is shared
 * state that one test changes, so it is set back after each.
 */
import { afterEach, expect, test } from 'vitest'
import { bookToText, parseBookText } from '../records/planner.ts'
import { dayTaskLayout } from '../tasks/rows.ts'
import { setLanguage } from '../texts/translate.ts'
import { slotOfClockText } from '../timetable/slots.ts'
import { SAMPLE_DAYS } from './fortnight.ts'
import { SAMPLE_MARKS, SAMPLE_PEN_KEYS, type SampleMark } from './sample-text.ts'
import { buildSamplePlanner } from './sample-planner.ts'
import { SeededIdGenerator } from './seeded-ids.ts'

// Later tests expect Korean texts, which they would not get if English were left on.
afterEach(() => setLanguage('ko'))

const id = 'A0000000-0000-4000-8000-000000000001'
/**
 * Takes the month as people count it and builds at three in the afternoon; the time of creation is
 * fixed.
 */
const build = (year: number, month: number, day: number) =>
  buildSamplePlanner(new Date(year, month - 1, day, 15), id, new Date(2026, 0, 1))

// Fixes the exact output for one seed: a change in the generator would give every sample planner
// new ids.
test('ids follow from their seed', () => {
  const ids = new SeededIdGenerator('abc')
  expect([ids.next(), ids.next()]).toEqual([
    '309C3FEC-042C-4329-AD9F-7111B0C97749',
    '1833226B-E333-4002-A20C-CE49E36D39A1',
  ])
})

// Tasks, late ones, done/partial/missed/moved, painted spans, meals, notes, memos, colour, D-days.
const form = `
0 0 0/0/0/0 0 0 0 0 -
6 2 6/0/0/0 8 2 1 2 1
5 1 4/1/0/0 7 2 0 1 - exam
5 2 5/0/0/0 8 2 1 2 5 exam
5 2 5/0/0/0 7 2 0 2 2
4 1 3/1/0/0 4 1 2 1 4
4 2 4/0/0/0 3 2 0 1 6 exam
6 2 5/0/1/0 9 2 0 2 - exam
6 2 4/1/0/1 10 2 1 1 3 exam
5 1 5/0/0/0 9 2 0 0 4
7 3 5/1/0/1 9 2 1 2 - exam
6 2 4/1/1/0 7 2 1 2 7 exam
4 0 3/1/0/0 4 1 1 1 2 trip
2 0 2/0/0/0 1 2 1 0 6
6 2 6/0/0/0 10 2 1 1 5 deadline exam
6 2 4/0/1/1 8 2 1 2 - deadline exam
6 2 5/1/0/0 9 2 1 1 1 deadline
6 2 5/1/0/0 8 2 1 2 3 deadline exam
7 2 5/1/1/0 8 2 0 1 4 deadline trip
4 2 3/1/0/0 4 2 0 1 2 exam trip
5 2 5/0/0/0 4 1 0 1 8 exam trip`

test('the three weeks have their form', () => {
  const written = SAMPLE_DAYS.map(({ tasks, paint, meals, notes = [], memos = [], theme = '-', ddays = [] }) => {
    // Place 3 of a task is its mark; place 4 is filled for late tasks only.
    const marked = (mark: SampleMark) => tasks.filter((task) => task[3] === mark).length
    const marks = (Object.keys(SAMPLE_MARKS) as SampleMark[]).map(marked).join('/')
    const late = tasks.filter((task) => task[4]).length
    const counts = [tasks, paint, meals, notes, memos].map((list) => list.length)
    // Follows the columns of `form`. The row `6 2 6/0/0/0 8 2 1 2 1` reads: six tasks, two of them
    // late, all six done; eight painted spans, two meals, one note, two memos, theme 1 and no
    // D-days.
    return [counts[0], late, marks, ...counts.slice(1), theme, ...ddays].join(' ')
  })
  expect(written.join('\n')).toBe(form.trim())
  const pens = new Set(SAMPLE_DAYS.flatMap(({ paint }) => paint.map((span) => span[2])))
  // Every highlighter has to be painted somewhere in the three weeks.
  expect(pens.size).toBe(Object.keys(SAMPLE_PEN_KEYS).length)
  for (const { paint, meals, notes = [], comment, tasks } of SAMPLE_DAYS) {
    // A day has a comment exactly when it has tasks; the empty first script has neither.
    expect(comment !== undefined).toBe(tasks.length > 0)
    // The default sort compares the pairs as text. That puts them in order of time because clock
    // texts have two digits for the hour.
    const spans = [...paint, ...meals].map(([start, end]) => [start, end] as const).sort()
    for (const [index, [start, end]] of spans.entries()) {
      expect(start < end && start >= '08:10' && end <= '22:40').toBe(true)
      // Nobody eats and works at once.
      if (index > 0) expect([spans[index - 1]![1], '<=', start]).toSatisfy(([before, , now]) => before! <= now!)
    }
    // A note is written to the right of its cell: the next ones of the hour are free.
    for (const [time] of notes) {
      const slot = slotOfClockText(time)
      const covered = spans.some(([start, end]) => slotOfClockText(start) < slot + 3 && slotOfClockText(end) > slot)
      // A note needs three free slots within its own hour, so it may begin in the first four of
      // six at most. Slot 21 is just right: 21 % 6 is 3, and it takes 21, 22 and 23. The time is
      // part of the comparison so that a failure names the note.
      expect([time, covered, slot % 6 <= 3]).toEqual([time, false, true])
    }
  }
})

test('every task of the sample stands on one line in both languages', () => {
  for (const language of ['ko', 'en'] as const) {
    setLanguage(language)
    // Seven days in a row make each weekday the last day once, which covers every offset into the
    // scripts.
    for (const day of [1, 2, 3, 4, 5, 6, 7]) {
      const { data } = build(2026, 3, day)
      // Collects the texts that take more than one line or have to be shrunk, so a failure shows
      // which words are too long.
      const broken = Object.values(data.days).flatMap(({ tasks }) =>
        dayTaskLayout(tasks).items.flatMap(({ span, fit }, index) => (span > 1 || fit < 1 ? [tasks[index]!.text] : [])),
      )
      expect(broken).toEqual([])
    }
  }
})

test('the planner ends today, in the early evening', () => {
  // A Wednesday: the moved task of the day before has its copy today.
  const { book, data } = build(2026, 3, 11)
  const days = Object.keys(data.days).sort()
  expect([days.length, days[0], days.at(-1)]).toEqual([14, '2026-02-26', '2026-03-11'])
  // The fourteen days start on a Thursday, so they touch three weeks, and the first has a Monday
  // before the start.
  expect(Object.keys(data.weeks).sort()).toEqual(['2026-02-23', '2026-03-02', '2026-03-09'])
  const today = data.days['2026-03-11']!
  expect(today.comment).toBe('여기까지 왔다. 저녁은 천천히!')
  // Nothing is painted from slot 72 on, where the sample's present begins.
  expect(today.slots.slice(72).every((slot) => slot === -1) && today.slots[71] !== undefined).toBe(true)
  expect(today.notes.every(({ start }) => start < 72)).toBe(true)
  expect(today.tasks.filter(({ mark }) => mark === 0).map(({ text }) => text)).toEqual(['쓰기 연습 한 장', '빨래 개기'])
  const moved = data.days['2026-03-10']!.tasks.find(({ mark }) => mark === 4)!
  // The copy is found by the id of its original and is done, although yesterday's task stays
  // marked as moved.
  expect(today.tasks.find(({ carriedFrom }) => carriedFrom === moved.id)).toMatchObject({ mark: 1, text: moved.text })
  // The plain distances of 4, 15 and 28 days would give 15 March, 26 March and 8 April; each is
  // moved on to its weekday.
  expect(data.prefs.ddays.map(({ date }) => new Date(date).toDateString())).toEqual([
    'Mon Mar 16 2026',
    'Sun Mar 29 2026',
    'Fri Apr 10 2026',
  ])
  // Row 4 is free although the Sunday before moves no task on, so the gap comes from
  // `blankBefore`.
  expect(data.days['2026-03-02']!.tasks.map(({ row }) => row)).toEqual([0, 1, 2, 3, 5, 6])
  expect(book).toMatchObject({ isSample: true, cover: 3, name: '예시 플래너' })
  // Its file is read back as it is.
  expect(parseBookText(bookToText(data))).toEqual(data)
})

test('it is the same all day, and another one the next day', () => {
  // The hour and the time of creation differ, but neither enters the data; `created` is kept in
  // the book.
  expect(build(2026, 3, 15).data).toEqual(buildSamplePlanner(new Date(2026, 2, 15, 1), id, new Date()).data)
  const idsOf = ({ data }: ReturnType<typeof build>) => JSON.stringify(data).match(/[0-9A-F-]{36}/g)!
  const first = new Set(idsOf(build(2026, 3, 15)))
  // The seed is the day, so two days in a row must not share a single id.
  expect(idsOf(build(2026, 3, 16)).filter((each) => first.has(each))).toEqual([])
  // On a Sunday the fourteen days are two whole weeks.
  expect(Object.keys(build(2026, 3, 15).data.weeks)).toEqual(['2026-03-02', '2026-03-09'])
})
