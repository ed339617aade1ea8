/*
 * Checks what the shelf shows of a planner: the places on the desktop sheet, the heat strip, the
 * count of written days, the captions and the lines on its composition. The expected words are
 * Korean unless a test switches the language, which is state shared by the whole module. Today's
 * day is handed in wherever it matters, so the results do not hang on the clock.
 */
import { afterEach, expect, test } from 'vitest'
import { setLanguage } from '../texts/translate.ts'
import {
  type CardPattern,
  cardCompositionText,
  heatCells,
  openedCaption,
  periodCaption,
  writtenDaysSummary,
  writtenSpanText,
} from './card-facts.ts'
import { deskHomeLayout } from './desk-home.ts'
import { shelfText } from './texts.ts'

// One test below switches to English. Without this reset the Korean words expected after it would
// not match.
afterEach(() => setLanguage('ko'))

test('books and card have their places on the sheet', () => {
  // 600 less two margins of 40 leaves 520, and (520 + 20) / (76 + 20) gives 5 books a row. One row
  // is 8 + 102 + 10 + 22 = 142 high, so the card begins at 72 + 142 + 24 = 238.
  expect(deskHomeLayout({ x: 0, y: 0, width: 600, height: 900 }, 3)).toEqual({
    perRow: 5,
    rows: 1,
    scrolls: false,
    shelf: { x: 40, y: 72, width: 520, height: 142 },
    card: { x: 40, y: 238, width: 520, height: 330 },
    rules: { first: 88, count: 29 },
  })
  // The book for a new planner needs a place as well.
  const rows = [4, 5, 14, 15].map((books) => deskHomeLayout({ x: 0, y: 0, width: 600, height: 900 }, books))
  // With five to a row, 14 books and the new one fill three rows exactly. One more needs a fourth,
  // which is past the limit, so the shelf scrolls.
  expect(rows.map(({ rows: shown, scrolls }) => [shown, scrolls])).toEqual([
    [1, false],
    [2, false],
    [3, false],
    [3, true],
  ])
  // Three rows would put the card at 522, below the 520 where it has to end. With two it begins at
  // 380 and keeps 140, more than the least height of 100.
  expect(deskHomeLayout({ x: 0, y: 0, width: 358, height: 560 }, 12)).toMatchObject({ rows: 2, card: { height: 140 } })
})

/**
 * Makes one string of each week, a letter a day, so that a whole strip can be compared at a
 * glance.
 */
const states = (...arguments_: Parameters<typeof heatCells>) =>
  heatCells(...arguments_).map((week) => week.map(({ state }) => state).join(''))

// The last week holds today, a Thursday, and the strip begins eleven weeks before its Monday. In
// 'wewefff' the 2nd and 4th are written, the 3rd and 5th are empty and the last three are still to
// come; 'o' stands for days outside the period.
test('the heat strip shows twelve weeks', () => {
  const period = { start: '2026-03-02' }
  const grid = heatCells(['2026-03-02', '2026-03-04'], period, '2026-03-05')
  expect([grid[0]![0]!.day, grid[11]![6]!.day, grid[11]![3]]).toEqual([
    '2025-12-15',
    '2026-03-08',
    { day: '2026-03-05', state: 'e', today: true },
  ])
  expect(states(['2026-03-02', '2026-03-04'], period, '2026-03-05')).toEqual([
    ...Array.from({ length: 11 }, () => 'ooooooo'),
    'wewefff',
  ])
  // One that has ended shows its last weeks, one to come its first.
  expect(states([], { start: '2026-01-01', end: '2026-03-03' }, '2026-05-05')[11]).toBe('eeooooo')
  expect(heatCells([], { start: '2026-06-03' }, '2026-05-05')[0]![2]!.day).toBe('2026-06-03')
  expect(heatCells([], period, '2026-03-05', 7)[11]![0]!.day).toBe('2026-03-01')
})

test('days written before the start or after the end do not count, those to come do', () => {
  // Out of order and with the 5th twice on purpose: the 1st and 9th fall outside, and the 2nd, 5th
  // and 7th are left, each counted once.
  const written = ['2026-03-09', '2026-03-01', '2026-03-02', '2026-03-05', '2026-03-05', '2026-03-07']
  const period = { start: '2026-03-02', end: '2026-03-08' }
  expect(writtenDaysSummary(written, period)).toEqual({
    count: 3,
    first: '2026-03-02',
    last: '2026-03-07',
  })
  expect(writtenDaysSummary([], period)).toEqual({ count: 0, first: undefined, last: undefined })
})

test('captions tell how far a planner has come and when it was open', () => {
  const period = { start: '2026-03-02', end: '2026-03-08' }
  // A function and not a list, because the words are chosen at the call: the same captions are
  // asked for again after the language has changed.
  const said = () => [
    ...['2026-03-01', '2026-03-02', '2026-03-08', '2026-03-09'].map((today) => periodCaption(period, today)),
    openedCaption(undefined, '2026-03-05', true),
    openedCaption('2026-03-05T00:10:00+09:00', '2026-03-05', false),
    openedCaption('2026-03-04T23:50:00+09:00', '2026-03-05', false),
    openedCaption('2026-03-01T12:00:00+09:00', '2026-03-05', false),
    openedCaption('2025-12-31T12:00:00+09:00', '2026-03-05', false),
    openedCaption(undefined, '2026-03-05', false),
  ]
  expect(said()).toEqual([
    '시작 전 · 3/2 (월) 부터',
    '1일째',
    '7일째',
    '끝남 · 3/8 (일) 까지',
    '지금 펼쳐 있어요',
    '오늘 폈어요',
    '어제 폈어요',
    '3/1 (일) 에 폈어요',
    '2025. 12/31 (수) 에 폈어요',
    null,
  ])
  setLanguage('en')
  expect(said()).toEqual([
    'Starts Mon, 3/2',
    'Day 1',
    'Day 7',
    'Ended Sun, 3/8',
    'Open now',
    'Opened today',
    'Opened yesterday',
    'Opened Sun, 3/1',
    'Opened Wed, 12/31, 2025',
    null,
  ])
  expect([shelfText('card.written', { n: 1 }), shelfText('card.written', { n: 2 })]).toEqual([
    '1 day written',
    '2 days written',
  ])
})

// The year is told as soon as the planner began in another year than today's, even where both days
// of the span lie in this one.
test('days of a planner that has come through several years are told with their year', () => {
  const [start, end] = ['2022-12-30', '2025-12-31']
  expect([
    periodCaption({ start, end }, '2026-03-05'),
    periodCaption({ start: '2027-01-01' }, '2026-03-05'),
    writtenSpanText('2026-01-02', '2026-03-05', { start }, '2026-03-05'),
    writtenSpanText('2026-01-02', '2026-03-05', { start: '2026-01-01' }, '2026-03-05'),
  ]).toEqual([
    '끝남 · 2025. 12/31 (수) 까지',
    '시작 전 · 2027. 1/1 (금) 부터',
    '2026. 1/2 부터 2026. 3/5 까지',
    '1/2 부터 3/5 까지',
  ])
})

test('a composition is told in a few lines', () => {
  const none = { before: [], after: [] }
  const plain: CardPattern = { mode: 'same', hide: [], day: none, week: none, month: none, year: none, book: none }
  const told = (pattern: Partial<CardPattern>, hasEnd = true) =>
    cardCompositionText({ ...plain, ...pattern }, hasEnd).lines.map(({ head, text }) => `${head}: ${text}`)
  expect(told({ face: 'daily' })).toEqual(['구성: 기본 (일간 · 주간)'])
  expect(told({ hide: [7, 6] })).toEqual(['주말: 쉬어요 (토 · 일)'])
  // The kind 'unheard' is not known and is told by the general word for an insert. Without an end
  // the line on the book is dropped, as the assertion after the list shows.
  const rich: Partial<CardPattern> = {
    hide: [3],
    day: { before: [], after: [{ k: 'diary' }] },
    week: { before: [{ k: 'wplan' }], after: [{ k: 'unheard' }] },
    book: { before: [], after: [{ k: 'note', n: 20 }] },
  }
  expect(told(rich)).toEqual([
    '하루: 일간 + 일기',
    '주마다: 주간 계획 (앞) · 속지 (뒤)',
    '책: 노트 20장 (뒤)',
    '쉬는 요일: 수',
  ])
  expect(told(rich, false)).not.toContain('책: 노트 20장 (뒤)')
  expect(cardCompositionText({ ...plain, ...rich }, true).kinds).toEqual(['일기', '주간 계획', '속지', '노트'])
  expect(told({ ...rich, mode: 'perDay' })[0]).toBe('하루: 요일마다 달라요')
})
