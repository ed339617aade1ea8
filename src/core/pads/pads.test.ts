/*
 * Runs the rules for pads, stickers and inserted pages against small planner records written by
 * hand. Reading comes first: a stored placement is normalised, kept within its page, then sorted
 * into what a daily or weekly view shows. The text cases pass the value, base and fill of one step
 * on to the next. The last cases change records through produce and compare the resulting ext, so
 * they cover what is removed as well as what is written.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { deleteInsertPage, insertPageWritten } from '../inserts/pages.ts'
import { inkNamespaceOf } from '../inserts/attachments.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { ExtBag, PlannerData } from '../records/types.ts'
import { padSideFor, placePadDrop, stickerSide } from './geometry.ts'
import { viewPadsAndDecos } from './on-page.ts'
import { addPad, mergeLoc, normalizePad, type PadLoc, padEditTarget, patchPadRecord } from './records.ts'
import { addRowsBelow, keptWords, padTextRegion, withoutRowsBelow } from './text-region.ts'

const planner = (ext: ExtBag): PlannerData => ({ ...emptyPlannerData(), ext })
/**
 * Joins the normalised placement into one string. Parts that are unset or false drop out, so
 * "lost" appears only for a placement that could not be kept.
 */
const place = (loc: unknown) => {
  const { where, at, place: spot, lost } = normalizePad({ loc })
  return [where, at, spot, lost && 'lost'].filter(Boolean).join(' ')
}

test('a pad always shows somewhere, whatever its placement says', () => {
  const day = 'd:2026-03-01'
  // A usable page with an unfit surface or offset keeps its page key and falls back to a desk
  // slot, as with dx -1. When the page key itself cannot be read, as with 30 February, the pad
  // goes to the pin desk and is marked lost.
  const rows: [loc: unknown, shown: string][] = [
    [{ at: day, on: 'page', x: 1, y: 2 }, `page ${day}`],
    [{ at: day, on: 'page', pg: 'c', x: 1, y: 2 }, `desk ${day} slot`],
    [{ at: 'pin', on: 'page', x: 1, y: 2 }, 'desk pin slot'],
    [{ at: 'cover', on: 'page', pg: 'c', x: 1, y: 2 }, 'cover cover'],
    [{ at: day, on: 'desk', side: 'l', dx: 0, dy: -5 }, `desk ${day} loc`],
    [{ at: day, on: 'desk', side: 'l', dx: -1, dy: 0 }, `desk ${day} slot`],
    [{ at: 'i:page', on: 'page', pg: 'i2', x: 1, y: 2 }, 'page i:page'],
    [{ at: 'd:2026-02-30', on: 'page', x: 1, y: 2 }, 'desk pin slot lost'],
    ['here', 'desk pin slot lost'],
  ]
  expect(rows.map(([loc]) => place(loc))).toEqual(rows.map(([, shown]) => shown))
})

test('dropped pads stay on the page and out of the corners that turn it', () => {
  const drop = (x: number, y: number) => placePadDrop({ kind: 'pad', page: 'daily', side: 280, x, y, mode: 'drop' })
  expect(drop(-50, 300)).toEqual({ x: 0, y: 300, pushed: true, write: { x: 0, y: 300 } })
  // Both drops end in a corner, and each pad leaves it by the shorter way: here 34 up rather than
  // 53 to the left, in the next one 13 to the left rather than 104 up.
  expect(drop(900, 1650)).toMatchObject({ x: 900, y: 1616 })
  expect(drop(860, 1720)).toMatchObject({ x: 847, y: 1720 })
  expect(drop(400, 400)).toMatchObject({ pushed: false })
  const sticker = { kind: 'sticker', page: 'daily', mode: 'read' } as const
  // A sticker read this far out yields only `back`, without a point, so a caller must check for it
  // before using x and y.
  expect(placePadDrop({ ...sticker, x: 1300, y: 50 })).toEqual({ back: true })
  expect(placePadDrop({ ...sticker, x: 1270, y: 50 })).toEqual({ x: 1270, y: 50, pushed: false })
  expect([padSideFor('xs', 'weekly'), padSideFor('xs', 'daily', 75), stickerSide(75, 'daily')]).toEqual([178, 210, 135])
})

test('a view shows its own items from the bottom up, and names those on the other kind of page', () => {
  const pad = (at: string, pg: string, more: object = {}) => ({ loc: { at, on: 'page', pg, x: 0, y: 0 }, ...more })
  const desk = (at: string) => ({ loc: { at, on: 'desk', side: 'l', dx: 0, dy: 0 }, t: '' })
  // The `keep` entry has no placement and must not count as a pad, or it would turn up under pin
  // or lost. The sticker names no `pg`, and shows on the daily page.
  const data = planner({
    'pad-2026-03': {
      a: pad('d:2026-03-03', 'd', { z: 2 }),
      b: pad('d:2026-03-03', 'd', { z: 1 }),
      c: pad('d:2026-03-04', 'w'),
      d: desk('d:2026-03-03'),
      e: desk('d:2026-03-04'),
      keep: { k: 'keep' },
      p: desk('pin'),
    },
    'deco-2026-03': { s: { k: 'base/star', loc: { at: 'd:2026-03-03', x: 1, y: 1 } } },
  })
  // Today lies outside this view, so seenDay falls back to the day shown. Pad b comes before a
  // because z 1 lies below z 2, and c, on the weekly page of another day, adds nothing to the
  // marks.
  const daily = viewPadsAndDecos(data, { kind: 'daily', day: '2026-03-03' }, '2026-03-10')
  expect(daily).toEqual({
    pads: ['b', 'a'].map((id) => ({ ns: 'pad-2026-03', id })),
    decos: [{ ns: 'deco-2026-03', id: 's' }],
    seenDay: '2026-03-03',
    desk: { pin: ['p'], day: [{ id: 'd', tag: '3/3' }] },
    lost: [],
    marks: { weekly: 0 },
  })
  // With weekStart 7 the columns begin on Sunday 1 March, so 4 March has index 3. Today is in this
  // week and becomes seenDay. 3 March is marked once, though two pads and a sticker lie on its
  // daily page.
  const weekly = viewPadsAndDecos(data, { kind: 'weekly', monday: '2026-03-02', weekStart: 7 }, '2026-03-04')
  expect(weekly).toMatchObject({
    pads: [{ id: 'c', col: 3 }],
    seenDay: '2026-03-04',
    desk: {
      day: [
        { id: 'd', tag: '화 3/3' },
        { id: 'e', tag: '수 3/4' },
      ],
    },
    marks: { daily: ['2026-03-03'] },
  })
})

test('the end of the words lies before the empty lines that were added below them, until something is written there', () => {
  const pressed = addRowsBelow({ value: 'milk', base: '', fill: 0 }, 3)
  // The base keeps the words as they were and fill counts the added lines, so the caret stands at
  // 4 + 3 = 7.
  expect(pressed).toEqual({ value: 'milk\n\n\n', base: 'milk', fill: 3, caret: 7 })
  expect(withoutRowsBelow(pressed)).toEqual({ value: 'milk', base: 'milk', fill: 0, caret: 4 })
  // Words after the added lines make those lines part of the text, so there is nothing left to
  // take away.
  expect(withoutRowsBelow({ ...pressed, value: `${pressed.value}eggs` })).toBeNull()
})

test('lines that were left free above later words give way as far as these need the room', () => {
  const pad = { look: 'base/butter', sz: 's' } as const
  const { count } = padTextRegion(pad.look, pad.sz)
  // The first later word stands on line `count`, so one word just fits. Each further word uses up
  // one free line until none is left; after that the text outgrows the pad: milk and count + 3
  // words make count + 4 lines.
  const kept = (lines: number, base = 'milk') => {
    const words = Array.from({ length: lines }, (_, at) => `${at}`).join('\n')
    const free = '\n'.repeat(count - 1)
    return keptWords({ value: base + free + words, base, fill: count - 1 }, pad, 'classic').split('\n').length
  }
  expect([kept(1), kept(2), kept(count - 1), kept(count + 3)]).toEqual([count, count, count, count + 4])
  const words = `milk\n\neggs${'\njam'.repeat(count)}`
  // With fill 0 the empty line is the writer's own and stays, even though the text is longer than
  // the pad.
  expect(keptWords({ value: words, base: words, fill: 0 }, pad, 'classic')).toBe(words)
})

test('what another version wrote into a placement survives a move on the same surface', () => {
  const before = { at: 'pin', on: 'desk', side: 'l', dx: 1, dy: 1, later: true }
  const desk: PadLoc = { at: 'd:2026-03-01', on: 'desk', side: 'r', dx: 2, dy: 2 }
  // The unknown key `later` stays from desk to desk, even when the pad moves to another day. From
  // desk to page it goes, along with the old side and offsets.
  expect(mergeLoc(before, desk)).toEqual({ ...desk, later: true })
  const page: PadLoc = { at: 'd:2026-03-01', on: 'page', pg: 'd', x: 1, y: 1 }
  expect(mergeLoc(before, page)).toEqual(page)
})

test('a pad that was deleted while its text was typed comes back with the text', () => {
  const loc: PadLoc = { at: 'pin', on: 'desk' }
  const data = produce(planner({}), (draft) => {
    expect(addPad(draft, 'pad-2026-03', 'a', { loc, sz: 's', look: 'base/sky', text: '', t: 'x', z: 3 })).toMatchObject(
      { ok: true },
    )
    expect(addPad(draft, 'pad-march', 'a', { loc, sz: 's', look: '', text: '', t: '' })).toMatchObject({
      refused: 'badName',
    })
    // A null in a patch removes the field, so z is absent from the record below, while al is
    // added.
    patchPadRecord(draft, 'pad-2026-03', 'a', { z: null, al: 'c' })
  })
  const last = data.ext['pad-2026-03']!.a!
  expect(last).toEqual({ loc, sz: 's', look: 'base/sky', text: '', t: 'x', al: 'c' })
  const draft = { ns: 'pad-2026-03', id: 'a', text: '비', last }
  const now = new Date('2026-04-02T00:00:00Z')
  expect(padEditTarget(data, draft, now, 'new', 'UTC')).toMatchObject({ kind: 'patch', patch: { text: '비' } })
  // With the record gone, the draft's last known copy is made anew under the given id, in the
  // namespace of the current month, April, not the March one it came from. Only the text and the
  // time differ from that copy.
  expect(padEditTarget(planner({}), draft, now, 'new', 'UTC')).toEqual({
    kind: 'make',
    ns: 'pad-2026-04',
    id: 'new',
    record: { ...last, text: '비', t: '2026-04-02T00:00:00Z' },
    notice: 'keptDraft',
  })
})

test('an inserted page goes with all that hangs on it', () => {
  const page = { k: 'diary', at: 'd:2026-03-01', pos: 'after', t: '' }
  const on = (at: string) => ({ loc: { at, pg: 'i', x: 1, y: 1 } })
  const [a, b] = ['a'.repeat(27), 'b'.repeat(27)]
  const photo = (at: string, img: string) => ({ ...on(at), w: 300, h: 200, img })
  // The things on page one are spread over several namespaces, one of another month, and the ink
  // on its pad hangs on it only through that pad. Image b is also used by a photo on page two.
  const data = planner({
    'ins-2026-03': { one: page, two: page, task: { k: 'task', in: 'one', text: 'x', row: 0 } },
    'pad-2026-03': { pad: { loc: { at: 'i:one', on: 'page', pg: 'i', x: 1, y: 1 } } },
    [inkNamespaceOf('p:pad')]: { g: { ...on('p:pad'), st: 'AQ' }, keep: { k: 'keep' } },
    [inkNamespaceOf('i:one')]: { g: { ...on('i:one'), st: 'AQ' } },
    'wbox-2026-02': { box: { ...on('i:one'), text: 'x' }, other: { ...on('i:two'), text: '' } },
    'dpic-2026-03': { mine: photo('i:one', a), both: photo('i:one', b), its: photo('i:two', b) },
    [`dimg-${a}`]: { i: { b64: '' } },
    [`dimg-${b}`]: { i: { b64: '' } },
    bmk: { mark: { at: 'i:one', name: '' } },
  })
  expect(['one', 'two'].map((id) => insertPageWritten(data, id))).toEqual([true, true])
  // Namespaces left without entries vanish entirely, while the pad's ink namespace stays for its
  // `keep` entry. Image a goes with its only photo; image b stays because page two still shows it.
  expect(produce(data, (draft) => void deleteInsertPage(draft, 'one')).ext).toEqual({
    'ins-2026-03': { two: page },
    [inkNamespaceOf('p:pad')]: { keep: { k: 'keep' } },
    'wbox-2026-02': { other: data.ext['wbox-2026-02']!.other },
    'dpic-2026-03': { its: data.ext['dpic-2026-03']!.its },
    [`dimg-${b}`]: data.ext[`dimg-${b}`],
  })
})
