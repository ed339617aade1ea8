/*
 * Follows a widget from its stored settings to what it shows and sends back: configs are read,
 * pages are planned and described, the index and pads are listed, and ticks and links are
 * resolved. Most cases read one shared planner, built once below and never changed by them, so a
 * new record there can alter the expected lists of several tests. The last case stands apart and
 * checks the runner that merges repeated wishes for a refresh.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { serialRunner } from '../base/serial-runner.ts'
import { extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { BookEntry, Mark, PlannerDraft } from '../records/types.ts'
import { standardClock } from '../timetable/clock.ts'
import { widgetBookIndex } from './book-index.ts'
import { readWidgetConfigs, widgetBookChoice } from './configs.ts'
import { resolveWidgetItem, type WidgetInboxItem } from './inbox.ts'
import { parseDeepLink } from './links.ts'
import { padsOfWidget, widgetPads } from './pads.ts'
import { widgetPageMeta } from './pictures.ts'
import { planWidgetPages, widgetSlotWindow } from './plan.ts'

/**
 * A Wednesday, in the week of Monday 9 March.
 */
const today = '2026-03-11'
const t = '2026-03-01T00:00:00Z'
const book: BookEntry = { id: '5A3B1E00-0000-4000-8000-000000000001', name: 'A', start: t, created: t, cover: 0 }

/**
 * Holds pages of this month beside a list of February that the index must leave out, a month plan
 * with only its second line written, and a pad whose `loc` is no record, so that it counts as
 * lost.
 */
const data = produce(emptyPlannerData(), (draft) => {
  const put = (ns: string, id: string, record: object) => extSet(draft as PlannerDraft, ns, id, { t, ...record })
  put('ins-2026-03', 'grid', { k: 'note', look: 'grid', at: `d:${today}`, pos: 'after', body: 'x' })
  put('ins-2026-03', 'week', { k: 'wplan', at: 'w:2026-03-09', pos: 'before', d2: 'Swim' })
  put('ins-2026-03', 'list', { k: 'mtask', at: 'm:2026-03', pos: 'before' })
  put('ins-2026-03', 'rent', { k: 'task', in: 'list', text: 'Rent', mark: 1, row: 0, due: '2026-03-25' })
  put('ins-2026-02', 'old', { k: 'mtask', at: 'm:2026-02', pos: 'before' })
  put('ins-2026-02', 'tax', { k: 'task', in: 'old', text: 'Tax', row: 0 })
  put('month-2026-03', 'todo', { t2: 'Sow' })
  put('pad-2026-03', 'pinned', { loc: { at: 'pin', on: 'desk' }, text: ' a \n\n b ', look: 'base/butter' })
  put('pad-2026-03', 'daily', { loc: { at: `d:${today}`, on: 'desk' } })
  put('pad-2026-03', 'lost', { loc: 7 })
})

const plan = (...configs: object[]) =>
  planWidgetPages({
    configs: readWidgetConfigs(configs),
    book,
    data,
    today,
    weekStart: 1,
    clock: standardClock,
    // Every day is taken as inside the planner, so the day asked for and the day pictured are the
    // same.
    pagesOn: (day) => ({ day, week: day }),
  })
/**
 * Cuts off the book's id and the nine characters of "_2026-03-", so a key starts with the day of
 * the month.
 */
const keysOf = (...configs: object[]) => plan(...configs).map(({ key }) => key.slice(book.id.length + 9))

test('widgets share their pictures, and the chosen pages come before their neighbours', () => {
  // Two equal configs give the same keys and so one set of jobs. The time widget ignores its
  // choice, takes the base page with pads and gets no neighbours; the memo widget gets no page.
  // Only the 11th has a second page: slot 0, one step before the chosen slot 1, and it sorts last.
  expect(keysOf({ choice: 'grid' }, { choice: 'grid' }, { kind: 'time', choice: 'weekly' }, { kind: 'memo' })).toEqual([
    '11_grid_n',
    '12_grid_n',
    '11_base_p',
    '12_base_p',
    '11_grid_n_s-1',
  ])
})

test('a day without the chosen page shows its own, and says so', () => {
  // The chosen pages of both days sort before any neighbour, so the first two jobs are the 11th,
  // which has the grid page, and the 12th, which does not.
  const [found, missing] = plan({ choice: 'grid' }).map((job) => widgetPageMeta(job, new Date()))
  expect(found).toMatchObject({ slot: 1, face: 'note', fallback: false, canPrev: true, canNext: false, nowLine: null })
  expect(missing).toMatchObject({ slot: 0, face: 'daily', fallback: true, nowLine: { kind: 'timetable' } })
  // The weekly page is bound at its top edge, so the margin of 28 is added to the height: 28 + 766
  // = 794.
  expect(widgetPageMeta(plan({ choice: 'weekly' })[0]!, new Date())).toMatchObject({
    page: 'weekly',
    size: { w: 1200, h: 794 },
    paper: { x: 0, y: 28, w: 1200, h: 766 },
  })
})

// Eight slots at most, three of them before the base. For base 0 that is -3 to 4; base 6 would
// start at 3 but is pulled back to -1 to fill the window; with only four pages, -1 to 2, all are
// taken.
test.each([
  [0, -5, 6, -3, 4],
  [6, -5, 6, -1, 6],
  [-5, -5, 6, -5, 2],
  [1, -1, 2, -1, 2],
])('round slot %i of %i to %i, those from %i to %i are pictured', (base, lowest, highest, lo, hi) =>
  expect(widgetSlotWindow(base, lowest, highest)).toEqual({ lo, hi }),
)

test('a widget whose planner is gone shows the open one', () => {
  // The answer is in upper case whatever the case of the ids. "current" is no id in the list, so
  // it falls through to the active planner just as a missing one does.
  expect(['b', 'current', 'gone'].map((wish) => widgetBookChoice(['A', 'B'], 'a', wish))).toEqual(['B', 'A', 'A'])
})

test('the index lists what is written for this week and month', () => {
  // February's task is absent from `due`, and the lost pad from `pads`. The to-do keeps the id t2
  // though it is the only one, and `d2` lands at index 1, Tuesday.
  expect(widgetBookIndex(book.id, data, today, 1)).toMatchObject({
    kinds: ['base', 'first', 'grid', 'wplan', 'mtask', 'weekly', 'monthly'],
    pads: [{ id: 'daily' }, { id: 'pinned', text: 'a b', color: '#FFF1B8' }],
    due: [{ id: 'rent', mark: 1, due: '2026-03-25', pr: null }],
    month: { todo: [{ id: 't2', text: 'Sow', done: false }] },
    week: { monday: '2026-03-09', days: ['', 'Swim', '', '', '', '', ''] },
  })
})

test('on a Sunday the index has the plan of the week that ends or begins with it', () => {
  // 8 March is a Sunday: with weeks from Monday it closes the week of 2 March, with weeks from
  // Sunday it opens that of 9 March, which has the plan.
  const weekOn = (weekStart: 1 | 7) => widgetBookIndex(book.id, data, '2026-03-08', weekStart).week
  expect([weekOn(1), weekOn(7)]).toMatchObject([
    { monday: '2026-03-02' },
    { monday: '2026-03-09', days: { 1: 'Swim' } },
  ])
})

test('a memo widget falls back from its own pad to a pinned one', () => {
  const configs = readWidgetConfigs([
    { padSource: 'today' },
    { padSource: 'one', pad: 'daily' },
    { padSource: 'one', pad: 'lost' },
  ])
  // The second config finds its pad by id although it is not pinned; the third names the lost pad
  // and gets the pinned one.
  const shown = configs.map((config) => padsOfWidget(widgetPads(data), config, today).map(({ id }) => id))
  expect(shown).toEqual([['daily'], ['daily'], ['pinned']])
})

/**
 * `from` has to equal the mark that the planner holds now, or the tick is dropped: rent has mark
 * 1, so a tick from 0 gives null. Mark 4 is refused because up to three taps from 1 do not reach
 * it. A to-do counts as 0 or 1, and t1 has no text.
 */
const ticks: [
  name: string,
  source: WidgetInboxItem['source'],
  id: string,
  from: Mark,
  to: Mark,
  edit: object | null,
][] = [
  ['clears a listed task', 'due', 'rent', 1, 0, { source: 'due', ns: 'ins-2026-03', id: 'rent', mark: 0 }],
  ['gives no listed task a mark that it cannot have', 'due', 'rent', 1, 4, null],
  ['leaves a task alone that was changed since', 'due', 'rent', 0, 2, null],
  [
    'does a to-do of the month',
    'month',
    't2',
    0,
    1,
    { source: 'month', month: '2026-03', op: { k: 'todoDone', i: 2, on: true } },
  ],
  ['does no to-do that has been erased', 'month', 't1', 0, 1, null],
]
for (const [name, source, id, from, to, edit] of ticks)
  test(`a tick ${name}`, () =>
    expect(resolveWidgetItem(data, { book: book.id, day: today, source, id, from, to })).toEqual(edit))

// Case, outer slashes and whatever follows a question mark do not matter, and the two slashes
// after the scheme may be missing. "memo" alone is no target; only "memo/new" is.
test.each([
  ['quillmoor://TODAY/', 'today'],
  ['quillmoor:week', 'week'],
  ['quillmoor://home?from=widget', 'home'],
  ['quillmoor://memo/new/', 'quickPad'],
  ['quillmoor://memo', null],
  ['https://today', null],
])('%s opens %s', (link, target) => expect(parseDeepLink(link)).toBe(target))

test('ten wishes during a refresh make one more, also after a failure', async () => {
  const failures: unknown[] = []
  const runner = serialRunner(
    () => Promise.reject(new Error('busy')),
    (error) => failures.push(error),
  )
  // The first wish starts a run and the ten others come while it is under way, so they merge into
  // one more. Both runs reject, which makes two failures and shows that the first did not stop the
  // second.
  for (let wish = 0; wish < 11; wish++) runner.notify()
  await runner.idle()
  expect(failures).toHaveLength(2)
})
