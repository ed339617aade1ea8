/*
 * Runs the gallery from the list of pages through filtering and search to the grid, mostly against
 * one small planner of six days in March 2026. Entries are listed first, then filtered or handed
 * to the search, and the results are compared by id, label or field. Today is a fixed day that is
 * passed in, so the lists do not depend on the clock. The last tests need no planner: they check
 * snippets of plain strings and the arithmetic of the grid.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { runAtOnce } from '../desk/steps.ts'
import { layoutFromPlan } from '../page-plan/page-plan.ts'
import { templatePlan } from '../page-plan/templates.ts'
import { editDayRecord, setCommentIn } from '../edits/day.ts'
import { swapDayPage } from '../edits/swap.ts'
import { extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { filterGallery, galleryEntries, galleryEntryIndex, galleryEntryLabel } from './entries.ts'
import { galleryColumns, galleryGridMove, galleryLayout, releaseColumns, visibleCells } from './grid.ts'
import { searchFieldLabel, searchWrittenText, writtenPages } from './search.ts'
import { findWords, foldText, searchSnippet, searchWords } from './words.ts'

const book = { start: '2026-03-04', end: '2026-03-09', id: '0F8FAD5B-D9CB-469F-A165-70867728950E' }
const TODAY = '2026-03-05'
/**
 * Ids for layoutFromPlan; they are random, so no expectation may name one.
 */
const idsForRules = Array.from({ length: 16 }, () => crypto.randomUUID())
const planner = (edit: (data: PlannerDraft) => unknown) => produce(emptyPlannerData() as PlannerData, edit)
/**
 * The number of tasks already there serves as id and row, which keeps both unique within a day.
 */
const addTask = (data: PlannerDraft, day: string, text: string) =>
  editDayRecord(data, day, ({ tasks }) => tasks.push({ id: `T${tasks.length}`, text, mark: 0, row: tasks.length }))

/**
 * Shared by several tests, so a new record here can change the lists and hits they expect. Among
 * good records it holds a null link and a pad whose place is a number, which must not make the
 * listing or the search throw.
 */
const data = planner((draft) => {
  addTask(draft, TODAY, 'Team meeting notes')
  swapDayPage(draft, book.id, TODAY, 'note/grid', new Date(0))
  extSet(draft, 'links', '2026-03-07', { links: [{ u: 'example.com/notes' }, null] })
  const diary = {
    k: 'diary',
    at: 'd:2026-03-08',
    pos: 'after',
    t: '1',
    pp: 2,
    title: 'Notes',
    line: 'last notes',
    by: 7,
  }
  extSet(draft, 'ins-2026-03', 'DIARY', diary)
  extSet(draft, 'pad-2026-03', 'PAD', { loc: { at: `d:${TODAY}`, on: 'page', pg: 'w', x: 1, y: 1 }, text: 'pad notes' })
  extSet(draft, 'pad-2026-03', 'BROKEN', { loc: 4, text: 'lost notes' })
  extSet(draft, 'pad-2025-11', 'PIN', { loc: { at: 'pin', on: 'desk' }, text: 'water' })
  extSet(draft, 'pad-2025-11', 'COVER', { loc: { at: 'cover', on: 'page', pg: 'c', x: 1, y: 1 }, text: 'water' })
})

test('the pages stand in the order of the book, and the written ones can be picked out', () => {
  const entries = galleryEntries(data, book, TODAY, 7)
  expect(entries.map(galleryEntryLabel).join()).toBe(
    '표지,첫 장,3월 월간,주간 3/1–3/7,3/4 수,3/5 목 · 노트,3/5 목,3/6 금,3/7 토,주간 3/8–3/14,3/8 일,일기,일기 2,3/9 월',
  )
  // The note swapped in at :0 passes the daily filter because it stands for the day, but has no
  // stored page and so is not written. The day's own page behind it, :1, is.
  const written = filterGallery(data, entries, 'daily', true)
  expect(written.map(({ id }) => id)).toEqual([`d:${TODAY}:1`, 'd:2026-03-07:0', 'd:2026-03-08:0'])
  // 5 and 7 March are equally near to the 6th; a tie at a distance above 0 keeps the earlier
  // entry.
  expect(galleryEntryIndex(written, 'd:2026-03-06:0', '2026-03-06')).toBe(0)
  // The id names the Monday even where weeks begin on Sunday, here 1 March.
  expect(entries[3]!.id).toBe('w:2026-03-02')
})

test.each<[string, string, string, object]>([
  ['an event', 'm:2026-03', 'mev-2026-03', { s: '2026-03-05', text: 'x' }],
  ['a pad on the month', 'm:2026-03', 'pad-2026-03', { loc: { at: 'i:m:2026-03', on: 'page', pg: 'i', x: 1, y: 1 } }],
  ['a line of the weekly diary', 'w:2026-03-02', 'wdia-2026-03', { text: 'x' }],
])('%s alone makes its page a written one', (_, page, ns, record) => {
  const written = planner((draft) => extSet(draft, ns, '2026-03-05', { ...record }))
  const pages = filterGallery(written, galleryEntries(written, book, TODAY, 7), 'all', true)
  // The cover and the motto always count as written. The record is stored under 5 March, yet the
  // page of that day must stay out.
  expect(pages.map(({ id }) => id)).toEqual(['cover', 'motto', page])
})

test('the days of a diary planner have their dates, and count as days', () => {
  const base = { k: 'diary', place: { every: 'day', at: 'base' }, on: true }
  const diary = planner((draft) => extSet(draft, 'layout', 'base', base))
  const days = filterGallery(diary, galleryEntries(diary, { ...book, end: '2026-03-05' }, TODAY, 7), 'daily', false)
  // The diaries are inserts in the day's place, not swaps, so the label is the date without the
  // name of the kind.
  expect(days.map(galleryEntryLabel)).toEqual(['3/4 수', '3/5 목'])
})

test('among weeks or months alone the one that holds the day is meant, not the next that begins', () => {
  const { ext } = layoutFromPlan(templatePlan('work'), { ids: idsForRules, now: '2026-02-20T00:00:00Z' })
  const planned = { ...data, ext: { ...data.ext, ...ext } }
  const entries = galleryEntries(planned, { start: '2026-02-20', end: '2026-06-30' }, TODAY, 1)
  const found = (filter: 'monthly' | 'weekly' | 'inserts') => {
    const shown = filterGallery(planned, entries, filter, false)
    // The id asked for is not in these lists, so the day decides. 29 March is one day from the
    // week of the 30th and six from the start of its own, so measuring from first days alone would
    // pick the wrong page.
    return shown[galleryEntryIndex(shown, 'd:2026-03-29:0', '2026-03-29')]!
  }
  expect([found('monthly').id, found('weekly').id]).toEqual(['m:2026-03', 'w:2026-03-23'])
  expect(found('inserts')).toMatchObject({ kind: 'wplan', day: '2026-03-23' })
})

test.each<[string, string, string[], string, string]>([
  ['a planner without an end goes on for a year', '2026-03-04', [], '2026-03', '2027-03'],
  ['or to its last written month', '2026-03-04', ['2027-06-02'], '2026-03', '2027-06'],
  ['a far day adds only its month', '2026-03-04', ['9999-12-31'], '2026-03', '9999-12'],
  ['and so does a far start', '0001-01-01', ['0001-01-01'], '0001-01', '2027-03'],
])('%s', (_, start, days, first, last) => {
  const far = planner((draft) => days.forEach((day) => setCommentIn(draft, day, '!')))
  const entries = galleryEntries(far, { start }, TODAY, 7).slice(2)
  const ids = new Set(entries.map(({ id }) => id))
  // As many ids as entries means that no page is listed twice, even where a far month is added as
  // a span of its own.
  expect([entries[0]!.section, entries.at(-1)!.section, ids.size]).toEqual([first, last, entries.length])
  // The far start is the largest case: about 31 years around today, some 11,350 days with their
  // weeks and months, instead of every day since year 1.
  expect([ids.has(`d:${TODAY}:0`), ids.size < 14_000]).toEqual([true, true])
  expect(filterGallery(far, entries, 'daily', true).map(({ day }) => day)).toEqual(days)
  // Labels must also work at the ends of the calendar: the week from Sunday 9999-12-26 ends in the
  // year 10000.
  expect(() => filterGallery(far, entries, 'all', true).map(galleryEntryLabel)).not.toThrow()
})

test('a hit belongs to the page that shows its text', () => {
  const search = (planner: PlannerData, query: string, today = TODAY) =>
    runAtOnce(searchWrittenText(writtenPages(planner, galleryEntries(planner, book, today, 1), 1, today, book), query))
  const found = (query: string) => search(data, query).hits.map(({ entry, field }) => `${entry.id} ${field}`)
  expect(found('NOTES')).toEqual([
    'w:2026-03-02 pad',
    `d:${TODAY}:0 pad`,
    `d:${TODAY}:1 task`,
    'd:2026-03-07:0 link',
    'd:2026-03-08:1 insert',
    'd:2026-03-08:2 insert',
  ])
  // What is always shown is found once: on today's page, or on the nearest one that the planner has.
  expect(found('water')).toEqual(['cover pad', `d:${TODAY}:0 pad`])
  const nearest = ['2026-03-01', '2026-04-01'].map((today) => search(data, 'water', today).hits.at(-1)!.entry.day)
  // Before the planner begins, the nearest entry is the month page, whose first day is 1 March,
  // not the first listed day, the 4th.
  expect(nearest).toEqual(['2026-03-01', '2026-03-09'])
  // Words may come in any order with any spacing, a dot is no wildcard, and a blank query finds
  // nothing.
  expect([found('notes  Meeting'), found('n.tes'), found(' ')]).toEqual([[`d:${TODAY}:1 task`], [], []])

  // What an amount was spent on.
  const spent = { k: 'ledger', at: `d:${TODAY}`, pos: 'after', t: '1', li3: 'Rennet 5 l', la3: '38' }
  const { hits } = search(
    planner((draft) => extSet(draft, 'ins-2026-03', 'SPENT', spent)),
    'rennet',
  )
  expect(hits.map(searchFieldLabel)).toEqual(['가계부 줄'])

  // Copied from a paper, and looked for with a keyboard.
  const paper =
    'the com\u00admit\u200btee\u2019s \ufb01rst\u2010order e\ufb00ect (\u{1d6fd} = \u22120.37) con\u00ad\ntrolled \u201cＡ１\u201d'
  // Soft hyphens, a zero width space, ligatures, curly quotes, a mathematical beta, a true minus
  // and full-width characters all have to match plain typing.
  const copied = planner((draft) => addTask(draft, TODAY, paper))
  const typed = [
    "committee's",
    'com\u00admittee',
    'first-order effect',
    'β = -0.37',
    'controlled',
    '"A1"',
    'e\ufb00ect',
  ]
  // Collects the queries that fail, so that a failure names them.
  expect(typed.filter((query) => search(copied, query).total !== 1)).toEqual([])

  const many = planner((draft) => {
    for (let task = 0; task < 301; task++) addTask(draft, TODAY, 'a b')
    for (const text of ['b a b a', 'a', 'b', 'a']) addTask(draft, '2026-03-07', text)
  })
  const counted = ['a', 'a b'].map((query) => search(many, query))
  // Hits stop at 300 while the total counts on. 'a' is in 301 + 3 tasks and 'a b' in 301 + 1; the
  // task 'b a b a' counts once despite its repeats.
  expect(counted.map(({ hits, total }) => [hits.length, total])).toEqual([
    [300, 304],
    [300, 302],
  ])
})

const family = '👩‍👩‍👧'
// Marks have to land on the original text although folding can change its length, as with ß to ss.
// Overlapping finds join into one mark, and an emoji of several code points is neither split nor
// counted as more than one character.
test.each([
  [`${'a'.repeat(150)}b${'c'.repeat(49)}`, 'b', `…${'a'.repeat(10)}[b]${'c'.repeat(37)}…`],
  [`${'a'.repeat(99)}b`, 'b', `…${'a'.repeat(23)}[b]`],
  ['회의록 정리', '의록 회의', '[회의록] 정리'],
  ['İ ΟΔΟΣ X', 'οσ x', 'İ ΟΔ[ΟΣ] [X]'],
  [
    `Cash 12,500 for tickets and ${'x'.repeat(22)} 010-1234`,
    'tickets',
    `… 12,500 for [tickets] and ${'x'.repeat(22)} 010-1234`,
  ],
  ['Dvořák, Faure', 'dvorak fauré', '[Dvořák], [Faure]'],
  ['Żółć, Ødegård, Đức, Yılmaz', 'zolc odegard duc yilmaz', '[Żółć], [Ødegård], [Đức], [Yılmaz]'],
  ['Große Æsir, Hauptstrasse', 'grosse aesir straße', '[Große] [Æsir], Haupt[strasse]'],
  [family.repeat(60), '👧', `[${family}]${family.repeat(47)}…`],
])('the snippet of %s', (text, query, expected) => {
  const parts = searchSnippet(text, findWords(text, foldText(text), searchWords(query)))
  expect(parts.map((part) => (part.hit ? `[${part.text}]` : part.text)).join('')).toBe(expected)
})

test('the grid keeps its column across months, shows a band of rows, and zooms in steps', () => {
  const runs = [
    { id: 'a', start: 0, count: 5 },
    { id: 'b', start: 5, count: 7 },
  ]
  const layout = galleryLayout(400, 3, 'phone', runs)
  const moved = ([index, step]: readonly [number, 1 | -1]) => galleryGridMove(layout, index, step)
  // With three columns, 'a' has rows of 3 and 2. From 2 down, the third column is absent, so the
  // last entry, 4, is taken; from 7 up the same happens across the heading. At either end the
  // index stays.
  expect(
    (
      [
        [2, 1],
        [4, 1],
        [7, -1],
        [1, -1],
        [11, 1],
      ] as const
    ).map(moved),
  ).toEqual([4, 6, 4, 1, 11])
  const { itemsY } = layout.sections[1]!
  // The band begins in the second row of 'a', at entry 3, and ends in the first row of 'b', whose
  // last entry is 7; `to` is one past it.
  expect(visibleCells(layout, itemsY - 90, itemsY + 10)).toEqual({ from: 3, to: 8 })
  expect(galleryColumns(400, 'phone')).toEqual([1, 2, 3, 4, 6])
  // From 4 columns, 1.1 is too small a pinch. 1.2 asks for 3.33, nearest to 3. 0.85 asks for 4.7,
  // still nearest to 4, but it is beyond the commit factor and so moves one step to 6.
  expect([1.1, 1.2, 0.85].map((scale) => releaseColumns([2, 3, 4, 6, 9], 4, scale))).toEqual([4, 3, 6])
})
