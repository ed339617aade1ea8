/*
 * Runs the merge pass and its helpers on small hand-made links, tasks and events, with neither a
 * device nor a planner behind them. The builders at the top make a link, a task and an event that
 * agree, so a case states just what differs. `outcome` lays that difference over a full input,
 * runs one pass and flattens the result into a line of text, which the table of cases compares.
 * The tests after the table call the duplicate finder, the import preview and the event helpers
 * directly.
 */
import { expect, test } from 'vitest'
import {
  type CalendarEvent,
  calendarLinkId,
  calendarMarkOf,
  calendarSourceId,
  countNewEvents,
  eventTimeText,
} from './events.ts'
import type { CalendarLink } from './links.ts'
import { findCalendarDuplicates, mergeCalendarEvents, type MergeInput } from './merge.ts'

/**
 * `now` lies far above the edit times in the cases, which matters because an event without
 * `modifiedMs` counts as changed at `now`.
 */
const [day, nextDay, now] = ['2026-03-02', '2026-03-03', 1_000_000]
/**
 * `endDay` follows a changed `day`; otherwise an event moved to the next day would span two days
 * and get a date range as its label.
 */
const event = (change: Partial<CalendarEvent> = {}): CalendarEvent => ({
  eid: 'e1',
  uid: 'A',
  title: 'old',
  day,
  endDay: change.day ?? day,
  recurring: false,
  hasAlarm: false,
  src: 'home',
  via: 'cc',
  ...change,
})
/**
 * The key follows the id, so link B finds the event with uid B. The id itself is not the hash that
 * `calendarLinkId` would give.
 */
const link = (change: Partial<CalendarLink> = {}): CalendarLink => ({
  id: 'A',
  key: `u:${change.id ?? 'A'}`,
  own: false,
  src: 'home',
  via: 'cc',
  t: 'old',
  d: day,
  tm: null,
  ed: null,
  st: 'on',
  ...change,
})
/**
 * Text and day equal the link's `t` and `d`, so the pass sees no change. The 500 is what an
 * event's `modifiedMs` is weighed against: 500 is a tie and the task wins, 501 lets the event win.
 */
const plainTask = { day, text: 'old', touched: false, changedMs: 500 }
const task = (change = {}) => ({ tasks: new Map([['A', { ...plainTask, ...change }]]) })
const links = (...all: CalendarLink[]) => ({ links: new Map(all.map((one) => [one.id, one])) })
/**
 * Backdates the first miss: 60_000 reaches the limit exactly and counts as deleted, 59_999 does
 * not. Tasks are keyed with "t:" before the id, events by the bare id.
 */
const missing = (key: string, ms: number) => ({ missing: new Map([[key, now - ms]]) })
const noTask = { tasks: new Map() }
const own = links(link({ own: true }))
/**
 * No source yet, so the right to write comes from `writeTo` and not from a held lease.
 */
const sent = links(link({ own: true, st: 'new', src: '' }))
/**
 * The small "a" is deliberate: marks are read in upper case, so this one belongs to link A.
 */
const marked = (change: Partial<CalendarEvent> = {}) => event({ mark: 'quillmoorcal:a', ...change })

/** What is done, what is logged, and each link as state, source and title. */
function outcome(change: Partial<MergeInput>): string {
  const sources = ['home', 'work']
  // `change` is spread last and replaces whole fields: a case that gives `events` loses the
  // default event.
  const result = mergeCalendarEvents({
    ...links(link()),
    ...task(),
    events: [event()],
    from: '2026-02-01',
    to: '2026-08-01',
    now,
    readable: sources,
    confirmed: sources,
    held: sources,
    writeTo: 'home',
    missing: new Map(),
    ...change,
  })
  // The inner lists are joined by commas, device operations before planner operations and
  // questions last. The `missing` map and link fields such as `rep` or `tm` are not printed, so a
  // case can read as unchanged although those differ.
  return [
    [...result.deviceOps, ...result.plannerOps].map(({ op }): string => op).concat(result.questions.map(() => 'ask')),
    result.log.map(({ what, lost }) => (lost ? `${what}:${lost}` : what)),
    [...result.links.values()].map(({ st, src, t }) => `${st} ${src} ${t}`),
  ].join(' | ')
}

const unchanged = ' |  | on home old'
/**
 * In the mass vanish row only C still has its event: two of three are gone, 2 * 2 >= 3, and the
 * calendar is doubted even though A has been missing long enough. In the row with two made events,
 * sorting by `eid` keeps e1, although e2 is listed first. The ended link stops a new import
 * because its key still claims the event.
 */
const cases: [name: string, input: Partial<MergeInput>, outcome: string][] = [
  ['both agree', {}, unchanged],
  ['the task was retyped', task({ text: 'mine' }), 'update |  | on home mine'],
  ['the task is being rubbed out', task({ text: ' ' }), unchanged],
  ['another device holds the lease', { ...task({ text: 'mine' }), held: [] }, unchanged],
  ['the event got a time', { events: [event({ time: '9:00' })] }, 'setTask |  | on home old'],
  ['both came to the same', { ...task({ text: 'same' }), events: [event({ title: 'same' })] }, ' |  | on home same'],
  [
    'both changed at one instant',
    { ...task({ day: nextDay }), events: [event({ title: 'theirs', modifiedMs: 500 })] },
    'update | taskWon:theirs | on home old',
  ],
  [
    'the event changed later',
    { ...task({ text: 'mine' }), events: [event({ title: 'theirs', modifiedMs: 501 })] },
    'setTask | eventWon:mine | on home theirs',
  ],
  ['the task of a series was retyped', { ...task({ text: 'mine' }), events: [event({ recurring: true })] }, unchanged],
  [
    'the series changed as well',
    { ...task({ text: 'mine' }), events: [event({ recurring: true, title: 'theirs', modifiedMs: 1 })] },
    'setTask | eventWon:mine | on home theirs',
  ],

  ['the task has been gone for 59 s', { ...noTask, ...missing('t:A', 59_999) }, unchanged],
  ['the task is gone for good', { ...noTask, ...missing('t:A', 60_000) }, 'ask | taskDeleted:old | ask home old'],
  [
    'a sent task is gone for good',
    { ...own, ...noTask, ...missing('t:A', 60_000), events: [marked()] },
    'remove | taskDeleted:old | dropped home old',
  ],
  ['the event has just gone', { events: [] }, unchanged],
  [
    'the event is gone for good',
    { events: [], ...missing('A', 60_000) },
    'removeTask | calendarDeleted:old | dropped home old',
  ],
  [
    'the event of a touched task is gone',
    { events: [], ...task({ touched: true }), ...missing('A', 60_000) },
    'markUnlinked | calendarDeleted:old | unlinked home old',
  ],
  ['its calendar was not read', { events: [], readable: [], ...missing('A', 60_000) }, unchanged],
  ['its day was not read', { events: [], from: nextDay, ...missing('A', 60_000) }, unchanged],
  [
    'most events of a calendar vanish',
    { ...links(link(), link({ id: 'B' }), link({ id: 'C' })), events: [event({ uid: 'C' })], ...missing('A', 60_000) },
    ' | massVanishSkipped | on home old,on home old,on home old',
  ],

  ['a task was sent', { ...sent, events: [] }, 'create |  | on home old'],
  ['there is nowhere to send it', { ...sent, events: [], writeTo: null }, ' |  | new  old'],
  ['its event is there already', { ...sent, events: [marked({ src: 'work' })] }, ' |  | on work old'],
  [
    'it is sent again, under a new text',
    { ...sent, events: [marked({ title: 'first', modifiedMs: 1 })] },
    'update | taskWon:first | on home old',
  ],
  [
    'its event was made twice, with an alarm',
    { ...own, events: [marked({ eid: 'e2' }), marked({ hasAlarm: true })] },
    'remove,stripAlarm | duplicateRemoved | on home old',
  ],
  [
    'its event was made to repeat',
    { ...own, events: [marked({ recurring: true }), marked({ eid: 'e2', day: nextDay, recurring: true })] },
    unchanged,
  ],

  [
    'an event is new',
    { ...links(), events: [event(), event({ eid: 'e2', src: 'work' })] },
    'importTask |  | on home old',
  ],
  [
    'it has a twin in another calendar',
    { events: [event(), event({ eid: 'e2', uid: 'B', src: 'work' })] },
    ' | twinMerged | on home old',
  ],
  [
    'two equal ones have no uid',
    { ...links(), events: [event({ uid: '' }), event({ eid: 'e2', uid: '' })] },
    'importTask |  | on home old',
  ],
  ['its calendar was not confirmed', { ...links(), confirmed: [] }, ' |  | '],
  ['another planner made it', { ...links(), events: [marked()] }, ' |  | '],
  ['its link has ended', { ...links(link({ st: 'off' })), ...noTask }, ' |  | off home old'],
]
for (const [name, input, expected] of cases) test(`a pass when ${name}`, () => expect(outcome(input)).toBe(expected))

test('of tasks that came in through two calendars the touched ones stay, or else the first', () => {
  // Ids go by position, A, B, C, and `touched` lists the ids whose tasks were edited.
  const find = (sources: string[], touched: string) => {
    const all = sources.map((src, at) => link({ id: 'ABC'[at]!, src }))
    const tasks = new Map(all.map(({ id }) => [id, { ...plainTask, touched: touched.includes(id) }]))
    return findCalendarDuplicates(links(...all).links, tasks).join('')
  }
  const three = ['home', 'work', 'work']
  // With none touched the first id stays and BC go; with B touched, both others go. Two links from
  // one calendar are no duplicates, however equal.
  expect([find(three, ''), find(three, 'B'), find(three, 'ABC'), find(['home', 'home'], '')]).toEqual([
    'BC',
    'AC',
    '',
    '',
  ])
})

test('the preview counts what will come in', () => {
  const ended = new Map([[calendarLinkId('u:B'), link({ st: 'off' })]])
  const events = [event(), event({ uid: 'twin' }), event({ uid: 'B', title: 'b' }), marked({ uid: 'C', title: 'c' })]
  // Only the first event counts. The second has a new uid but the same title and day, B has an
  // ended link under its hashed id, and C carries a mark.
  expect(countNewEvents(events, ended, day, day)).toBe(1)
})

test('sources, marks and labels read the same on every device', () => {
  const id = '5c9a7d8e-3b1f-5f2a-9c44-6e0b7a1d2f30'
  // Pins the hash to a literal: another separator, or no lower-casing, would give the same
  // calendar a different id.
  expect(calendarSourceId('Me', 'HOME')).toBe('sc226b68f6df73c22')
  expect(calendarMarkOf(event({ notes: `hello\r\nquillmoor:${id}\r\n\n` }))).toBe(id.toUpperCase())
  // Only the last line that is not blank is looked at, so an id with text below it is no mark.
  expect(calendarMarkOf(event({ notes: `quillmoor:${id}\nhello` }))).toBeNull()
  // An event that ends on another day shows its dates, and its time is left out.
  expect(eventTimeText(event({ time: '9:00', endDay: '2026-04-01' }))).toBe('3/2–4/1')
})
