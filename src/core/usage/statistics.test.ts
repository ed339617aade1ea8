/*
 * Drives the usage statistics with fixed days and made-up input, from a raw name up to the batch
 * that is sent. The larger tests share one mutable state: the counting calls change it in place,
 * rollDay and rollWeek turn it into report texts in its queue, and takeBatch and noteSent empty
 * that queue. The order of calls is therefore part of what is tested. The days are passed in as
 * text, so no result depends on the clock.
 */
import { expect, test } from 'vitest'
import {
  closeSession,
  countUsage,
  isSilenced,
  noteSent,
  recordFirstUse,
  recordPageEdit,
  recordStage,
  rollDay,
  rollWeek,
  takeBatch,
} from './counting.ts'
import { usageGate } from './gate.ts'
import { buildStateMap, countName } from './names.ts'
import { buildDayReport, isoWeekOf, type ReportContext } from './reports.ts'
import { emptyUsageState, readUsageState, usageStateText } from './state.ts'

const ID = '3f2b8c1e-7a54-4d09-9c66-52e1b0a7d843'
/**
 * Only the day varies, so reports built for different days differ by date and content, not by
 * device.
 */
const on = (day: string): ReportContext => ({
  rid: ID,
  iid: ID,
  uid: null,
  firstDay: '2026-03-01',
  day,
  p: 'win',
  v: '1.4.7',
  lang: 'ko',
  dc: 'desktop',
})

// An unknown last part falls back to "other" where its name allows one, and the rest give null.
// "constructor" is there because plain objects inherit it: a lookup that followed the prototype
// would take it for a known name.
test.each([
  ['sticker.place/base/star', 'sticker.place/base/star'],
  ['sticker.place/base/my diary', 'sticker.place/base/other'],
  ['pad.create/shop/butter', 'pad.create/other/other'],
  ['input.any/stylus', null],
  ['app.open/x', null],
  ['constructor', null],
])('%s is counted as %s', (name, counted) => expect(countName(name)).toBe(counted))

test('amounts are added before they get their bucket, and a setting of the other kind of device is left out', () => {
  // x and y both become "other", and 3 + 4 = 7 falls in 6-20. Had each got its bucket first, two
  // times 2-5 could no longer be added up.
  const raw = {
    'pad.live/base/x': 3,
    'pad.live/base/y': 4,
    'pad.live/base/mint': 4,
    'set.pin_top': 'on',
    'set.font': 'mine',
    'sync.devices': 0,
  }
  expect(buildStateMap(true, raw)).toEqual({
    'pad.live/base/other': '6-20',
    'pad.live/base/mint': '2-5',
    'set.font': 'other',
  })
})

// Each row names only the facts that differ from the usual ones, and only the answers that matter
// to it. Korea is asked on the first day already; Germany, given here as a three-letter code, has
// to wait.
test.each([
  ['in Korea', { region: 'KR' }, { prompt: true, optIn: false }],
  ['in Germany on the first day', { region: 'deu' }, { prompt: false, optIn: true }],
  ['nowhere, a day later', { today: '2026-03-02' }, { prompt: true, optIn: true }],
  ['before the tour', { region: 'KR', tourDone: false }, { prompt: false }],
  ['with a yes', { consent: 'yes' }, { prompt: false, collect: true, send: true }],
  ['with a yes but no ping', { consent: 'yes', ping: false }, { ui: true, collect: false, send: false }],
  ['in a trial without a receiver', { consent: 'yes', flag: false, qa: true }, { collect: true, send: false }],
  ['without a receiver', { flag: false, region: 'KR' }, { ui: false, prompt: false }],
] as const)('the gate %s', (_, facts, gate) => {
  const usual = { flag: true, qa: false, region: null, ping: true, consent: 'unasked', tourDone: true } as const
  expect(usageGate({ ...usual, firstDay: '2026-03-01', today: '2026-03-01', ...facts })).toMatchObject(gate)
})

test('a day is reported under its own date once it is over, and pages that are come back to show in the week', () => {
  const state = emptyUsageState()
  rollDay(state, on('2026-03-02'))
  // An empty list opens the session; null would mean that none is open.
  state.so = []
  for (const name of ['app.open', 'app.open', 'sticker.place/base/star']) countUsage(state, name)
  for (const step of ['done', 'start']) recordStage(state, 'tour', step)
  recordFirstUse(state, 'pad', 9)
  recordPageEdit(state, 'note', 'page')
  closeSession(state, 300.9)
  rollDay(state, on('2026-03-04'))
  // The report bears 2 March although the next roll comes on the 4th. The funnel stays at "done"
  // when "start" arrives later, the session lists app.open once though it was counted twice, and
  // 300.9 seconds are cut to 300, which makes 5 minutes.
  expect(JSON.parse(state.q[0]!.r)).toMatchObject({
    d: '2026-03-02',
    c: { 'app.open': 2, 'flow.activation/first_open': 1, 'app.minutes/5-15': 1 },
    f: { tour: 'done', activation: 'first_deco' },
    fu: { pad: 'd8-30' },
    ss: [
      { l: 300, o: ['app.open', 'sticker.place/base/star', 'flow.tour/done', 'flow.tour/start', 'insert.edit/note'] },
    ],
    m: 5,
  })
  expect(state.c).toEqual({ 'flow.sticker/kept': 1 })
  // The same page is edited on a second day, which puts one note into the 2-3 days bucket of the
  // week.
  recordPageEdit(state, 'note', 'page')
  rollWeek(state, on('2026-03-04'), {})
  expect(JSON.parse(state.q[1]!.r)).toMatchObject({ w: '2026-W10', st: { 'insert.reuse/note/2-3': '1' } })
  // Reading drops what does not fit its lists and patterns, so a difference here would mean that
  // something counted is lost when the state is stored and read again.
  expect(readUsageState(usageStateText(state))).toEqual(state)
  // An ISO week belongs to the year of its Thursday: 2 January 2025 for the first day, 31 December
  // 2020 for the second.
  expect(['2024-12-30', '2021-01-03'].map(isoWeekOf)).toEqual(['2025-W01', '2020-W53'])
})

test('a report that is too long loses its sessions, then its rarest counts', () => {
  const day = {
    ...emptyUsageState(),
    c: { 'app.open': 9, 'task.add': 1, 'pad.pin': 5 },
    ss: [{ l: 1, o: ['task.add'] }],
  }
  // The limit is the length of the same report without sessions. Leaving out the sessions is still
  // not enough for the cut report, so task.add, the lowest count with 1, goes as well.
  const whole = buildDayReport(on('2026-03-02'), { ...day, ss: [] })!
  const cut = JSON.parse(buildDayReport(on('2026-03-02'), day, whole.length)!)
  expect([cut.trunc, cut.ss, cut.c]).toEqual([1, [], { 'app.open': 9, 'pad.pin': 5 }])
})

test('the queue goes in batches within the month’s share, without what is old or damaged', () => {
  // Of the eleven entries, the one with "{" is dropped on reading because it is no JSON, and the
  // one of 1 March is too old by the 20th. Nine remain.
  const q = [{ d: '2026-03-01', r: '{}' }, { d: '2026-03-20', r: '{' }, ...Array(9).fill({ d: '2026-03-20', r: '{}' })]
  const state = readUsageState(
    JSON.stringify({ q, c: { secret: 1 }, re: 7, sm: '2026-03', sb: 102_378, off: '2026-03-01' }),
  )
  rollDay(state, on('2026-03-20'))
  // Seven reports go out as a body of 22 bytes, and 102,378 + 22 = 102,400 uses up March. The two
  // that are left must wait for April, when the month's sum starts again.
  noteSent(state, takeBatch(state, '2026-03-20')!, '2026-03-20')
  expect([state.c, takeBatch(state, '2026-03-31'), takeBatch(state, '2026-04-01')?.body]).toEqual([{}, null, '[{},{}]'])
  // Silence asked for on 1 March still holds 29 days later and ends on the 30th day.
  expect(['2026-03-30', '2026-03-31'].map((today) => isSilenced(state, today))).toEqual([true, false])
})
