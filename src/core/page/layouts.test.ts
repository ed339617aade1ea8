/*
 * Holds the numbers that the layout functions give for weekly, front and inserted pages, memo
 * pads, titles and page names. Each test passes literal input and compares the result with literal
 * values, so a moved margin or pitch shows up here. `toEqual` pins a whole result, while
 * `toMatchObject` looks only at the fields it names.
 */
import { expect, test } from 'vitest'
import { insertPageForm } from '../inserts/forms.ts'
import { monthPlanCellRegion } from '../inserts/regions.ts'
import { coverFaceLayout, coverTitleBox, mottoFaceLayout } from '../front/layout.ts'
import { padMetrics, padRegions } from '../pads/paper-layout.ts'
import { pageLabel } from '../inserts/page-label.ts'
import { fitTitle, INSERT_GRID } from './regions.ts'
import { weekColumns, weekDiaryCell, weeklyColumn, WEEKLY_COLUMN } from '../weekly/layout.ts'

test('the days of a week share the page', () => {
  expect(weeklyColumn(260)).toMatchObject({ cellW: 35, hourSlot: { width: 99 }, minuteSlot: { x: 129, width: 102 } })
  expect(WEEKLY_COLUMN.box(0)).toEqual({ x: 224, y: 63.5, width: 20, height: 20 })

  const workweek = weekColumns([true, true, true, true, true, false, false])
  expect(workweek.x(4) + workweek.g.width).toBe(1958)
  // A place outside the columns counts to the nearest one: 1999 lies beyond the last edge at 1958
  // and still gives column 4.
  expect([workweek.colAt(0), workweek.colAt(1999), workweek.colAt(workweek.x(2))]).toEqual([0, 4, 2])
  expect(weekColumns([]).full).toBe(true)
  expect(weekDiaryCell(7)).toEqual({ x: 1491, y: 692, width: 467, height: 544 })
})

test('the front pages have an upright and a wide form', () => {
  expect(coverFaceLayout('daily')).toMatchObject({ periodBaseline: 1216, card: { y: 829, width: 820 } })
  expect(coverFaceLayout('weekly')).toMatchObject({ headY: 79, card: { x: 510, y: 502 }, wordmark: { y: 1207 } })
  expect(Math.round(mottoFaceLayout('daily').textRect.x * 1000)).toBe(274555)
})

test('the name card grows with its title', () => {
  // The card stands midway in the height of `artRect`: 59 units remain above it (829 − 770) and
  // below it (1100 − 1041).
  expect(coverTitleBox('daily', 'color', { size: 100, pos: 'mid', period: true })).toEqual({
    artRect: { x: 36, y: 770, width: 1241, height: 330 },
    card: { x: 231.3, y: 829, width: 820, height: 212 },
    nameBox: { x: 276.3, y: 845, width: 730, height: 176 },
    nameSize: 124,
    period: 1216,
  })
  const large = coverTitleBox('daily', 'photo', { size: 140, pos: 'mid', sub: 'Notes', period: true })
  expect(large.card).toMatchObject({ width: 1148, height: 386.4 })
  expect(coverTitleBox('daily', 'photo', { size: 140, pos: 'bottom', period: true }).period).toBeLessThanOrEqual(1880)
})

test('inserted pages are written in their regions', () => {
  const [line] = insertPageForm('note', 'dots').regions
  // The 1612 units from 268 to 1880 hold 21 whole rows of 76.12, and 0.66 × 76.12 rounds to size
  // 50.
  expect(line).toMatchObject({ mode: 'sit', top: 268, count: 21, left: 63.4, width: 1155.59, fs: 50 })
  expect(INSERT_GRID).toMatchObject({ cols: 23, rows: 32 })
  expect(insertPageForm('todo').regions[0]).toMatchObject({ pitch: 73.273, left: 125.4, width: 1089.59, fs: 48 })
  expect(insertPageForm('ledger').regions.map(({ left, width }) => [left, width])).toEqual([
    [177, 581],
    [782, 181],
    [987, 231.99],
    [668, 546.99],
  ])
  expect(monthPlanCellRegion(6, 41).cell).toMatchObject({ x: 1059.62, y: 1465 })
  // Plain objects inherit `constructor`, so a lookup by name must not take it for a form.
  expect(insertPageForm('constructor').regions).toEqual([])
})

test('a title shrinks on one line, then takes two', () => {
  // A width of 1021.59 is the most that fits at 80. At 1200 the size is 1021.59 × 80 / 1200 =
  // 68.1, cut to a half step. At 2000 that gives 40.5, below 60, so two lines are tried at 48,
  // 45.6 and 43.2. At 9000 no step down to 28.8 fits.
  const cases: [width: number, lines: (size: number) => number, fit: object][] = [
    [1021.59, () => 1, { mode: 'one', fs: 80 }],
    [1200, () => 1, { mode: 'one', fs: 68 }],
    [2000, (size) => (size > 44 ? 3 : 2), { mode: 'two', fs: 43.2 }],
    [9000, () => 3, { mode: 'two', fs: 28.8, ellipsis: true }],
  ]
  for (const [width, lines, fit] of cases) expect(fitTitle('A title', width, lines)).toEqual(fit)
})

test('memo pads are written on by their size and pattern', () => {
  const written = (pattern: string, size: string) => {
    const { top, pitch, count, width } = padRegions({ ref: 'base/butter', pattern }, size).r
    return [top, pitch, count, width]
  }
  expect(written('lined', 'm')).toEqual([85, 60, 7, 500])
  expect(written('lined', 'xs')).toEqual([55, 46, 4, 220])
  expect(written('grid', 'xl')).toEqual([60, 100, 5, 500])
  expect(padRegions({ ref: 'base/memobox' }, 's').end).toBeCloseTo(252.36)
  expect(padMetrics('m', 0.5)).toMatchObject({ w: 300, textTop: 42.5, folded: 85 })
})

test('a page is named after the time it belongs to', () => {
  // `map` also hands over an index, which `pageLabel` would take for its second argument, the
  // weekday that a week begins on; hence the arrow function.
  const labels = ['d:2026-05-03', 'w:2026-05-06', 'm:2026-05', 'y:2026', 'b:12', 'x'].map((key) => pageLabel(key))
  expect(labels).toEqual(['2026.05.03 SUN', '5.4 – 5.10', '2026.05', '2026', 'p. 12', ''])
  expect(pageLabel('w:2026-05-06', 7)).toBe('5.3 – 5.9')
})
