/*
 * Tests timetable markers from stored settings to what is shown: raw items are parsed into a
 * catalog, and labels, hints and totals are read from that, while frames and arrows are worked out
 * from slot spans alone. Spans include both ends and count cells of ten minutes, 144 to a day. The
 * functions get all their data as arguments, so the tests share only constants and may run in any
 * order. The wordings expected from the label and hint functions are Korean, and nothing here sets
 * the language.
 */
import { expect, test } from 'vitest'
import type { DayNote } from '../records/types.ts'
import { TimetableClock } from './clock.ts'
import {
  applyMarkerOp,
  applyMarkerOpToSettings,
  BUILT_IN_MARKER_CATALOG,
  type MarkerItems,
  type MarkerOp,
  markerTotalsText,
  parseMarkerCatalog,
  sanitizeMarkerName,
  visibleMarkers,
} from './marker-catalog.ts'
import { cellLoops, markerSpanPath, sleepFrameGeometry } from './marker-shapes.ts'
import { markerLabel, markerRemoveHint } from './marker-texts.ts'
import { markerToolHint } from './marker-tool-texts.ts'
import { countSleepMinutes, markerMinutes, noteSpan } from './markers.ts'
import { slotCellStyle } from './slots.ts'

/**
 * Without mk the note has no such key at all, and it then counts as a meal.
 */
const marker = (start: number, end: number, mk?: string): DayNote => ({
  id: `${mk}${start}`,
  kind: 'meal',
  start,
  end,
  text: '',
  ...(mk && { mk }),
})
const rest = 'c-0000000a'
const withRest: MarkerItems = { [rest]: { n: '휴식', i: 'cup', o: 4 } }

test('a damaged marker covers no more than its day', () => {
  // 143 is the last of the day's 144 cells.
  expect(noteSpan(marker(0, 1e9))).toEqual([0, 143])
  expect(noteSpan(marker(Number.NaN, -4))).toEqual([0, 0])
  expect(markerMinutes([marker(0, 1e9)]).get('meal')).toBe(1440)
})

test('the line under TOTAL TIME names the markers that count, each cell once', () => {
  // The two exercise spans overlap in cells 15 to 17. Together they cover 12 to 20, which is 9
  // cells or 1h 30m, and not the 12 cells that adding their lengths would give.
  const notes = [marker(12, 17, 'exercise'), marker(15, 20, 'exercise'), marker(100, 102, 'sleep'), marker(40, 44)]
  const minutes = markerMinutes([...notes, marker(50, 51, rest)])
  expect(markerTotalsText(parseMarkerCatalog(withRest), minutes, 'ko')).toBe('잠 30m · 운동 1h 30m · 휴식 20m')
  // x marks the marker as deleted, so its 20 minutes leave the line although its note remains. t
  // switches the total on for meal, whose 5 cells then appear as 50m.
  const gone = { ...withRest, [rest]: { ...withRest[rest], x: 1 }, meal: { t: 1 } }
  expect(markerTotalsText(parseMarkerCatalog(gone), minutes, 'en')).toBe('Sleep 30m · Exercise 1h 30m · Meal 50m')
})

test('sleep counts from last night to this morning, by the hours of the page', () => {
  const notes = (days: Record<string, DayNote[]>) => (day: string) => days[day]
  const nights = { '2026-03-01': [marker(102, 143, 'sleep')], '2026-03-02': [marker(0, 5, 'sleep')] }
  // 42 cells of the night before and 6 of this morning: 420 + 60 minutes.
  expect(countSleepMinutes('2026-03-02', 6, notes(nights))).toBe(480)
  // The last argument picks out days to be skipped; without the first day only the morning's 60
  // minutes are left.
  expect(countSleepMinutes('2026-03-02', 6, notes(nights), (day) => day === '2026-03-01')).toBe(60)
  const early = [marker(108, 143, 'sleep'), marker(0, 5, 'sleep')]
  // Both days hold the same 36 + 6 cells, yet a page that starts at midnight counts them once: 360
  // + 60.
  expect(countSleepMinutes('2026-03-02', 0, notes({ '2026-03-02': early, '2026-03-01': early }))).toBe(420)
})

/**
 * Eight markers besides the four built-in ones make twelve. The key of rest is not among them, so
 * only the count can cause the refusal.
 */
const full: MarkerItems = Object.fromEntries(Array.from({ length: 8 }, (_, n) => [`c-0000000${n}`, { n: `${n}` }]))
/**
 * Items of null mean that nothing has been stored, which leaves the built-in markers as they are.
 */
const refused: [name: string, items: MarkerItems | null, op: MarkerOp][] = [
  ['a thirteenth marker', full, { op: 'add', key: rest, name: '휴식', icon: 'cup' }],
  ['a name of spaces', null, { op: 'add', key: rest, name: ' \n', icon: 'cup' }],
  ['a key that was given away', withRest, { op: 'add', key: rest, name: '산책', icon: 'cup' }],
  ['an icon for a marker of the program', null, { op: 'icon', key: 'meal', icon: 'cup' }],
  [
    'hiding the last one',
    { exercise: { h: 1 }, sleep: { h: 1 }, move: { h: 1 } },
    { op: 'hide', key: 'meal', on: true },
  ],
  ['deleting a marker of the program', null, { op: 'remove', key: 'meal' }],
]
for (const [name, items, op] of refused)
  test(`the marker list refuses ${name}`, () => expect(applyMarkerOp(items, op)).toBeNull())

test('edits of the marker list touch nothing else in the settings', () => {
  const settings = { 'penset.A': { n: 1 }, 'tmark.meal': { n: '식사' } }
  // Meal is the built-in English name, so no name is stored and the marker returns to the
  // program's wording.
  const back = applyMarkerOpToSettings(settings, { op: 'rename', key: 'meal', name: 'Meal' })
  expect(back).toEqual({ 'penset.A': { n: 1 }, 'tmark.meal': {} })
  // The repeated key and the unknown one are dropped, and markers that the list leaves out follow
  // in their former order.
  const ordered = applyMarkerOp(withRest, { op: 'reorder', keys: [rest, 'sleep', 'sleep', 'c-99999999'] })
  expect(parseMarkerCatalog(ordered).map((entry) => entry.key)).toEqual([rest, 'sleep', 'meal', 'exercise', 'move'])
  const hidden = Object.fromEntries(['meal', 'exercise', 'sleep', 'move'].map((key) => [key, { h: 1 }]))
  // With everything hidden the first marker is still offered, so the tool is never without one.
  expect(visibleMarkers(parseMarkerCatalog(hidden)).map((entry) => entry.key)).toEqual(['meal'])
  // The line break becomes a space and the ends are trimmed before the cut at ten characters. The
  // family emoji counts as one of them, though it is several code points joined together.
  expect(sanitizeMarkerName('  긴\n이름👨‍👩‍👧‍👦1234567 ')).toBe('긴 이름👨‍👩‍👧‍👦12345')
})

test('markers keep their wording until they are named anew', () => {
  const named = parseMarkerCatalog({ ...withRest, sleep: { n: '낮잠' }, meal: { n: '식사' } })
  expect(markerLabel(BUILT_IN_MARKER_CATALOG, 'meal')).toBe('밥시간')
  // This catalog does not know the key, so the hint falls back to the meal wording.
  expect(markerRemoveHint(BUILT_IN_MARKER_CATALOG, rest, false)).toBe('밥시간 — 오른쪽 클릭으로 지우기')
  expect(markerRemoveHint(named, rest, true)).toBe('휴식 — 길게 누르면 지우기')
  expect(markerToolHint(named, 'sleep')).toMatch(/^낮잠 — 잔 칸을/)
  expect(markerLabel(named, 'meal')).toBe('식사')
})

test('the frame of a sleep opens where it goes on in another day', () => {
  const night = sleepFrameGeometry([102, 143])
  // Cell 143 is the day's last, so the bottom edge is open; the span does not start at cell 0, so
  // the top stays solid.
  expect(night.loops.map((loop) => loop.open.filter(Boolean).length)).toEqual([1])
  // On a page that starts at midnight the same cells fall into two runs, one at the foot and one
  // at the top. The pillow goes to the longer, rows 0 to 5 in full, whose middle is 3, 3.
  const turned = sleepFrameGeometry([102, 143], new TimetableClock(0))
  expect(turned.loops).toHaveLength(2)
  expect(turned.pillow).toEqual([3, 3])
  // Cells 28 to 31 are columns 4 and 5 of one row and 0 and 1 of the next, which do not touch.
  // Cells 26 to 33 overlap in columns 2 and 3, so they share one outline with eight corners.
  expect(cellLoops(28, 31)).toHaveLength(2)
  expect(cellLoops(26, 33)[0]).toHaveLength(8)
  // Two cells that lie apart: the pillow goes to the first of them.
  expect(sleepFrameGeometry([28, 31]).pillow).toEqual([4.5, 4.5])
})

test('a marker of one cell has no arrow, one of two hours turns down between them', () => {
  const size = { cellW: 10, rowH: 10 }
  const style = slotCellStyle(10, 10, 1)
  expect(markerSpanPath([5, 5], size, style)).toEqual({ line: '', hooks: '' })
  const { line, hooks } = markerSpanPath([3, 8], size, style)
  // One line for each of the two rows; the hooks are the turn down, the way into the second row
  // and the arrowhead.
  expect([line.match(/M/g)?.length, hooks.match(/M/g)?.length]).toEqual([2, 3])
})

test('the arrow of a marker is broken off where words stand', () => {
  const size = { cellW: 10, rowH: 10 }
  const style = slotCellStyle(10, 10, 1)
  const drawn = (...words: readonly [x: number, end: number][]) => {
    const stretches = words.map(([x, end]) => ({ row: 0, x, end }))
    const { line, hooks } = markerSpanPath([0, 5], size, style, undefined, stretches)
    // The row's middle lies at y = 5, so this strips every y along with the decimals of x and
    // leaves whole x positions to compare.
    return { line: line.replaceAll(/(\.\d+)? 5/g, ''), hasHead: hooks !== '' }
  }
  expect(drawn()).toEqual({ line: 'M9L58', hasHead: true })
  // The gap from 30 to 35 is still wider than an arrowhead, so it is drawn.
  expect(drawn([20, 30], [35, 40])).toEqual({ line: 'M9L20M30L35M40L58', hasHead: true })
  // The words reach past the line's end near 58, so nothing is left there to carry the head.
  expect(drawn([20, 60])).toEqual({ line: 'M9L20', hasHead: false })
})
