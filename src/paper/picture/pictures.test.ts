/*
 * Checks when a stored picture of a page has to be drawn anew, and how a finished one is judged.
 * Most tests build two versions of the planner data, or change a setting, and compare the render
 * keys before and after: a different key means a new picture. Settings, markers and the clock are
 * shared by the whole module, so tests that touch them put them back when they finish. The last
 * test feeds fixed sizes and pixels to the probe functions.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { produce, type Draft } from '../../core/base/produce.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { addNoteIn } from '../../core/edits/notes.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { writeSleepNight } from '../../core/timetable/day-options.ts'
import { setBridgeHolidays } from '../../store/device/options.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { setMarkerItems } from '../../store/shared/markers.ts'
import { samplePlanner, sampleDay } from '../sample-planner.ts'
import { setTimetableNoteSize, setTimetableNoteWrap } from '../timetable/note-settings.ts'
import { bookRenderKey, coverContentKey } from './content-key.ts'
import { blankProbeRects, pixelProbe } from './probe.ts'

/**
 * Each test derives its own version from this data, which has to stay unchanged for the
 * comparisons to mean anything.
 */
const { entry, data } = samplePlanner('ko')
const daily: PagePosition = { kind: 'daily', day: sampleDay, week: sampleDay, front: null }
const weekly: PagePosition = { ...daily, kind: 'weekly' }

/**
 * The two flags say whether the key of the daily and of the weekly page must change. Rows with
 * false matter as much as the others, since they keep pages from being redrawn for nothing. An
 * unknown entry in ext is expected to change both keys: what nobody has ruled out counts as
 * visible.
 */
const edits: [name: string, edit: (draft: Draft<PlannerData>) => void, onDay: boolean, onWeek: boolean][] = [
  ['a task of the day', (draft) => void (draft.days[sampleDay]!.tasks[0]!.text = '우유'), true, true],
  ['a link of the day', (draft) => void (draft.ext.links = { [sampleDay]: { u: ['a'] } }), true, true],
  ['a link of another day', (draft) => void (draft.ext.links = { '2026-05-05': { u: ['a'] } }), false, false],
  ['the habits of the month', (draft) => void (draft.ext['month-2026-03'] = { habits: {} }), true, true],
  ['the time log of another month', (draft) => void (draft.ext['tlog-2026-07'] = { a: {} }), false, false],
  ['the date style', (draft) => void (draft.ext.prefs = { dateStyle: { v: 'dots' } }), true, true],
  ['a bookmark', (draft) => void (draft.ext.bmk = { a: { at: 'd:2026-05-05' } }), true, true],
  ['something new that nobody has thought of', (draft) => void (draft.ext.glitter = { a: {} }), true, true],
  ['a sticker', (draft) => void (draft.ext['deco-2025-01'] = { A: { loc: { at: `d:${sampleDay}` } } }), true, true],
  [
    'a sticker on the day before the week',
    (draft) => void (draft.ext['deco-2025-01'] = { A: { loc: { at: 'd:2026-03-08' } } }),
    false,
    true,
  ],
  [
    'a pad beside the book',
    (draft) => void (draft.ext['pad-2025-01'] = { A: { loc: { at: `d:${sampleDay}`, on: 'desk' } } }),
    false,
    false,
  ],
  ['a repeat that was written', (draft) => void (draft.ext['made-2026-03'] = { a: {} }), false, false],
]

test.each(edits)('%s is pictured anew exactly where it shows', (_, edit, onDay, onWeek) => {
  const edited = produce(data, edit)
  // True if the edit gives this page another key; the unedited data serves as the reference.
  const changes = (page: PagePosition) => bookRenderKey(entry, data, page) !== bookRenderKey(entry, edited, page)
  expect([changes(daily), changes(weekly)]).toEqual([onDay, onWeek])
})

test('a page that a rule puts in the day’s place follows its writing; it and a month follow today, a month its switch too', () => {
  onTestFinished(() => {
    vi.useRealTimers()
    setBridgeHolidays(false)
  })
  // The new ext replaces that of the sample, so the layout rule is the only thing in it.
  const ruled = { ...data, ext: { layout: { rule: { k: 'diary', place: { every: 'day', at: 'base' }, on: true } } } }
  const written = { ...ruled, ext: { ...ruled.ext, 'ins-2026-03': { page: { k: 'diary', text: 'a' } } } }
  // Gives the key of the day first and that of the month second, the order of the expected pairs
  // below.
  const keys = (shown: typeof data) =>
    [daily, { ...daily, kind: 'monthly' as const }].map((page) => bookRenderKey(entry, shown, page))
  // Measures from the state at the time of the call, so changes add up: the second call already
  // starts with the bridge holidays switched on and sees the new date alone.
  const changedBy = (change: () => void) => {
    const before = keys(ruled)
    change()
    return keys(ruled).map((key, at) => key !== before[at])
  }
  expect(keys(written)[0]).not.toBe(keys(ruled)[0])
  expect(changedBy(() => setBridgeHolidays(true))).toEqual([false, true])
  // 86,400,000 milliseconds are one day, so today becomes tomorrow for both pages.
  expect(changedBy(() => vi.setSystemTime(Date.now() + 86_400_000))).toEqual([true, true])
})

test.each<[string, () => void]>([
  ['larger notes', () => setTimetableNoteSize('large')],
  ['notes that go on below', () => setTimetableNoteWrap(true)],
  ['a renamed marker', () => setMarkerItems({ meal: { name: '간식' } })],
])('a timetable is pictured anew for %s', (_, change) => {
  // Resets all three settings whichever one the row has changed; otherwise the next row would
  // start from a changed key.
  onTestFinished(() => {
    setTimetableNoteSize('normal')
    setTimetableNoteWrap(false)
    setMarkerItems(null)
  })
  const before = bookRenderKey(entry, data, daily)
  change()
  expect(bookRenderKey(entry, data, daily)).not.toBe(before)
})

test.each([true, false])('the sleep of the evening before changes a day if the night counts there: %s', (counts) => {
  // The option is written into the reference too, so the sleep entry is the only difference
  // between the two versions.
  const before = produce(data, (draft) => writeSleepNight(draft, counts))
  const sleep = { id: 'S', kind: 'meal', mk: 'sleep', start: 102, end: 143, text: '' } as const
  // The entry is stored under the day before, yet the key of sampleDay must notice it when the
  // night counts there.
  const slept = produce(before, (draft) => addNoteIn(draft, addDaysToKey(sampleDay, -1), sleep))
  expect(bookRenderKey(entry, slept, daily) !== bookRenderKey(entry, before, daily)).toBe(counts)
})

test('handwriting on a pad belongs to the page that it lies on', () => {
  const stuck = produce(data, (draft) => {
    draft.ext['pad-2026-03'] = { A: { loc: { at: 'cover', on: 'page', pg: 'c' } } }
  })
  // A cover with nothing on it has an empty key, and a pad lying on it must make the key
  // non-empty.
  expect([coverContentKey(data), coverContentKey(stuck) === '']).toEqual(['', false])
})

test('a picture counts when it shows the holes of the binding', () => {
  // The height of 2000 is above 12, so 3 pixels are left out at both ends: 2000 - 6 = 1994, and
  // likewise 1277 - 6 = 1271. The row lies at 2000 / 2 = 1000.
  expect(blankProbeRects('daily', 1277, 2000)).toEqual([
    { x: 15, y: 3, width: 1, height: 1994 },
    { x: 3, y: 1000, width: 1271, height: 1 },
  ])
  // With 10 pixels nothing is left out at the ends, or hardly any line would remain. The weekly
  // page has its row through the holes first.
  expect(blankProbeRects('weekly', 10, 10)[0]).toEqual({ x: 0, y: 0, width: 10, height: 1 })
  // Builds opaque grey pixels. The weights of the three channels add up to 1, so a grey of 250 has
  // the lightness 250: 250 and 251 differ by 1, below the limit of 40, while 250 and 80 differ by
  // 170.
  const pixels = (...grey: number[]) => grey.flatMap((light) => [light, light, light, 255])
  expect([
    pixelProbe(null),
    pixelProbe([0, 0, 0, 0]),
    pixelProbe(pixels(250, 251)),
    pixelProbe(pixels(250, 80)),
  ]).toEqual(['empty', 'empty', 'blank', 'page'])
})
