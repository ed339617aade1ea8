/*
 * Checks pads on the touch desks from the drop to the list. Small builders make a tablet or phone
 * model from plain records, and the tests hand that model to the functions that judge drops, find
 * free spots and count hidden pads. Where a place is computed, it is usually stored in a new
 * record and laid out again, so that the answer is compared with what would be drawn. The models
 * are built anew for each set of records and share just the constants at the top.
 */
import { expect, test } from 'vitest'
import { type Point, type Rect, rectCentre, rectXYWH } from '../../base/rect.ts'
import { weekDays } from '../../calendar/weeks.ts'
import { phoneBookFrame } from '../../pads/desk/book-frame.ts'
import { placeUnder } from '../../pads/desk/drop-places.ts'
import { listedPads } from '../../pads/desk/lists.ts'
import { rectOfSquare } from '../../pads/desk/squares.ts'
import type { PageView } from '../../pads/on-page.ts'
import { type PaperPage, weeklyPaperPage } from '../../pads/paper-page.ts'
import type { PadLoc } from '../../pads/records.ts'
import type { ExtEntry } from '../../records/ext-bag.ts'
import type { DayKey } from '../../records/types.ts'
import { weekDiaryCell } from '../../weekly/layout.ts'
import { rectsOverlap } from '../../window/rects.ts'
import { type DeskCarry, judgeDrop } from './drops.ts'
import { padGroupLabel, padGroups } from './groups.ts'
import {
  deskPadSide,
  deskSideModel,
  squareAround,
  type TabletDeskModel,
  type TabletDeskScene,
  type TouchDeskModel,
} from './model.ts'
import { offScreenPills, tuckedAt } from './pills.ts'
import { memoPageSpot, padSpotOnPage, unseenDeskLoc } from './spots.ts'

/**
 * A Wednesday, in the week that begins on Monday 2026-03-09 below. The fixed day keeps the tests
 * free of the clock.
 */
const today = '2026-03-11'
const day: PageView = { kind: 'daily', day: today }
const week = weeklyPaperPage('2026-03-09', 1, 2)
const visible = rectXYWH(0, 0, 1200, 900)
/**
 * The sheet spans x from 600 to 919.25, which leaves desk on both sides of it within the view of
 * 1200.
 */
const sheet = rectXYWH(600, 200, 319.25, 500)

/**
 * `loc` is typed loosely so that a test can also store a place that cannot be read, as the list
 * test does with `{ at: 7 }`.
 */
const stored = (id: string, loc: object, t = ''): ExtEntry => ({
  ns: 'pad-2026-03',
  id,
  item: { sz: 'm', text: id, t, loc },
})
const pinned = (id: string, side: string, dx: number) => stored(id, { at: 'pin', on: 'desk', side, dx, dy: 100 })

/**
 * `changes` is spread last and wins over the defaults. The cast hides missing or mismatched fields
 * from the compiler, so a new field of the scene has to be added here by hand.
 */
function tablet(changes: Partial<TabletDeskScene> = {}, records: ExtEntry[] = []) {
  const scene = {
    device: 'tablet',
    layout: 'single',
    page: sheet,
    axis: 'h',
    kind: 'daily',
    memo: true,
    papers: [sheet],
  }
  const shown = { inFront: day, memoPage: day, today, visible, z: 0.5, menu: rectXYWH(0, 800, 1200, 100), bars: [] }
  return deskSideModel({ ...scene, ...shown, ...changes } as TabletDeskScene, records) as TabletDeskModel
}

/**
 * `x` is where the page begins on the screen, and so sets how much desk is free at its left: 20
 * leaves almost none, 200 leaves room for small pads.
 */
function phone(inFront: PageView, x = 200, records: ExtEntry[] = []) {
  const frame = phoneBookFrame('daily', { x, y: 200, u: 0.25 }, 0.5, { view: visible })
  return deskSideModel({ device: 'phone', frame, inFront, today, visible, z: frame.z }, records)
}

const weekly = tablet({ kind: 'weekly', memo: false, inFront: week, memoPage: week })
/**
 * With the sheet from 600 to 919.25, x 750 is on the paper, 430 on the memo page at its left and
 * 1080 on the free desk at its right.
 */
const [onPaper, onMemo, outside] = [
  { x: 750, y: 400 },
  { x: 430, y: 400 },
  { x: 1080, y: 400 },
]

/**
 * Each answer names only the fields that matter to its row. `carry` overrides the defaults of the
 * loop below, which are a pad taken from the desk and moved by 100.
 */
const drops: [name: string, model: TouchDeskModel, centre: Point, carry: Partial<DeskCarry>, answer: object][] = [
  ['goes to the day on the memo page', tablet(), onMemo, {}, { act: 'stick', at: `d:${today}` }],
  ['is pinned outside the book', tablet(), outside, { from: 'memo' }, { act: 'stick', at: 'pin' }],
  ['stays where it was after a short way', tablet(), outside, { travel: 16 }, { act: 'click' }],
  [
    'returns into the menu without a word',
    tablet(),
    { x: 300, y: 850 },
    { from: 'menu' },
    { act: 'back', why: undefined },
  ],
  ['goes onto the cover from the menu', tablet(), onPaper, { from: 'menu', over: { kind: 'cover' } }, { act: 'paper' }],
  ['does not go onto the cover from the desk', tablet(), onPaper, { over: { kind: 'cover' } }, { why: 'noPaperPads' }],
  ['is refused by a page that takes none', tablet(), onPaper, { over: null }, { why: 'noPaperPads' }],
  ['may be moved about beside a week', weekly, outside, {}, { act: 'stick' }],
  ['does not come to the desk beside a week', weekly, outside, { from: 'menu' }, { why: 'weeklyPageOnly' }],
  ["is refused by a phone's week", phone(week), { x: 300, y: 400 }, { over: week }, { why: 'weeklyNoStick' }],
  [
    "comes onto a phone's week from the panel",
    phone(week),
    { x: 300, y: 400 },
    { from: 'menu', over: week },
    { act: 'paper' },
  ],
  ['finds no room beside a phone that shows its whole page', phone(day, 20), { x: 5, y: 400 }, {}, { why: 'noRoom' }],
]

for (const [name, model, centre, carry, answer] of drops)
  test(`a carried pad ${name}`, () => {
    // The side is asked of the model, because the same size of pad is drawn differently on a phone
    // and on a tablet.
    const rect = squareAround(centre, deskPadSide(model, 'm'))
    expect(judgeDrop(model, { from: 'desk', kind: 'pad', travel: 100, rect, ...carry })).toMatchObject(answer)
  })

test('a pad lies where it landed, also once the memo page that was open only for the drag has closed', () => {
  const rect = squareAround({ x: 120, y: 120 }, 150)
  // `tempMemo` says that the memo page will close with the drop, so the place is worked out
  // against the frame without it. The next line draws with the page closed for the same reason.
  const drop = judgeDrop(tablet(), { from: 'menu', kind: 'pad', travel: 100, rect, tempMemo: true })
  const [drawn] = tablet({ memo: false }, [stored('new', (drop as { loc: PadLoc }).loc)]).drawn
  // Far out the pad is drawn nearer, as on a rubber band.
  expect(drawn).toMatchObject({ y: rect.y, s: 150 })
  // The pad was let go at x 45 to 195. Its x may change when it is drawn, so the test asks just
  // that it ends before the sheet at 600.
  expect(drawn!.x + drawn!.s).toBeLessThan(sheet.x)
})

test('pads that are made one after the other lie side by side while there is room, in view or out of it', () => {
  for (const [onTablet, sz, shown] of [
    [false, 's', (records: ExtEntry[]) => phone(day, 200, records)],
    [true, 'm', (records: ExtEntry[]) => tablet({}, records)],
  ] as const) {
    // The list grows with each pad made, and `unseenDeskLoc` is given it every time: that is how a
    // new pad learns which places are taken.
    const records: ExtEntry[] = []
    const make = () => {
      const one = stored(`${records.length}`, unseenDeskLoc(`d:${today}`, sz, records, onTablet))
      // `stored` writes size `m`, so the size under test has to replace it, or the pads would be
      // drawn in another size than their places were sought for.
      records.push({ ...one, item: { ...one.item, sz } })
    }
    const overlaps = () => {
      const squares = shown(records).drawn.map(rectOfSquare)
      // Slicing from `at + 1` compares each pair once and no pad with itself.
      return squares.flatMap((one, at) => squares.slice(at + 1).filter((other) => rectsOverlap(one, other)))
    }
    make()
    make()
    expect(overlaps(), `${onTablet}`).toEqual([])
    // Four more make six. By then they may overlap, but six different positions show that none
    // hides another exactly.
    for (let more = 0; more < 4; more++) make()
    expect(new Set(shown(records).drawn.map(({ x, y }) => `${x} ${y}`)).size).toBe(6)
  }
  const first = stored('first', memoPageSpot(tablet({ memo: false }), 'm')!)
  // The second spot is sought with the first pad on record while the memo page is closed. Both are
  // then drawn with it open, where they must not overlap.
  const second = stored('second', memoPageSpot(tablet({ memo: false }, [first]), 'm')!)
  const [a, b] = tablet({}, [first, second]).drawn.map(rectOfSquare)
  expect(rectsOverlap(a!, b!)).toBe(false)
  // A week in front has no memo page to offer a spot on, so the answer is null.
  expect(memoPageSpot(weekly, 'm')).toBeNull()
})

test('pads that are stuck to a page lie low on its right where there is room, and keep the page of a week and the cell of its day', () => {
  const spotBeside = (words: Rect[]) => padSpotOnPage(day as PaperPage, today, { sz: 's' }, { items: [], words })
  expect(spotBeside([])).toMatchObject({ x: 837, y: 1480 })
  // The words fill y 1500 to 1900 across the spot found before, so the pad moves up by 400, from
  // 1480 to 1080.
  expect(spotBeside([rectXYWH(100, 1500, 1000, 400)])).toMatchObject({ x: 837, y: 1080 })
  // The same week is tried as a to-do sheet and as a diary with cells. The day asked for is a
  // Saturday and not today, so `at` must come from the argument.
  for (const page of [week, { ...week, cells: true } as const])
    expect(padSpotOnPage(page, '2026-03-14', { sz: 'm' }, { items: [] })).toMatchObject({
      at: 'd:2026-03-14',
      pg: 'w',
      pk: 1,
    })
})

test('a weekly diary tells its days by their cells', () => {
  const [diary, paper] = [{ ...week, cells: true } as const, rectXYWH(0, 0, 1000, 638.5)]
  for (const [cell, shown] of weekDays(week.monday, 1).entries()) {
    const { x, y } = rectCentre(weekDiaryCell(cell))
    // The paper is shown at half the size of the design, so the centre of a cell is halved as
    // well.
    const centre = { x: x / 2, y: y / 2 }
    expect(placeUnder(centre, diary, paper, today)).toBe(`d:${shown}`)
  }
})

test('pills count the pads beyond each edge and the memo page, but not while the paper is zoomed in', () => {
  const records = [pinned('a', 'r', 300), pinned('b', 'r', 380), pinned('c', 'l', 20)]
  const narrow = { visible: rectXYWH(580, 0, 400, 900) }
  const pills = (model: TouchDeskModel) => offScreenPills(model).map(({ key, shows }) => `${key} ${shows.length}`)
  // Sorted, because the memo pill is put before the others. The view from 580 to 980 cuts off the
  // pads on both sides and the memo page.
  expect(pills(tablet(narrow, records)).sort()).toEqual(['left 1', 'memo 1', 'right 2'])
  expect(pills(tablet({ ...narrow, z: 2 }, records))).toEqual([])
  expect([20, 200].map((x) => pills(phone(day, x, records)))).toEqual([['left 1'], []])
})

test('a pill over the paper has a place on the edge of the view, one beside the book needs none', () => {
  const tucks = (model: TouchDeskModel) => offScreenPills(model).map((pill) => tuckedAt(pill, model)?.x)
  expect(tucks(phone(day, 20, [pinned('a', 'l', 20)]))).toEqual([0])
  // The answer `[undefined]` means that there is one pill and that it has no tucked place. An
  // empty list would mean no pill at all. The large pad is needed, as it does not fit beside a
  // page at 140.
  expect(
    tucks(phone(day, 140, [{ ...pinned('a', 'l', 20), item: { ...pinned('a', 'l', 20).item, sz: 'l' } }])),
  ).toEqual([undefined])
})

test('the list has the shown day first, and names every place', () => {
  // `on` makes a place on a page and `beside` one on the desk left of the book. The records below
  // are stored out of order on purpose, so that the sorting shows.
  const on = (at: string, pg: string) => ({ at, on: 'page', pg, x: 0, y: 0 })
  const beside = (shown: DayKey) => ({ at: `d:${shown}`, on: 'desk', side: 'l', dx: 0, dy: 500 })
  const pads = [
    stored('lost', { at: 7 }),
    stored('yesterday', beside('2026-03-10')),
    stored('later', beside(today), '2'),
    stored('earlier', beside(today), '1'),
    stored('insert', on('i:0F8FAD5B-D9CB-469F-A165-70867728950E', 'i'), '1'),
    stored('month', on('i:m:2026-03', 'i'), '2'),
    pinned('pin', 'l', 0),
  ]
  const ext = { 'pad-2026-03': Object.fromEntries(pads.map(({ id, item }) => [id, item])) }
  // Group, id and label are joined into one string, so that one comparison covers both the order
  // and the names.
  const listed = padGroups(listedPads({ ext }), today).flatMap(({ group, pads: own }) =>
    own.map((pad) => `${group} ${pad.id} ${padGroupLabel(pad)}`),
  )
  // The shown day leads its group although 3/10 is the earlier date, and within that day `t`
  // decides: '1' before '2'.
  expect(listed).toEqual([
    'pin pin 항상 보기',
    'day earlier 3/11 왼쪽',
    'day later 3/11 왼쪽',
    'day yesterday 3/10 왼쪽',
    'paper insert 종이',
    'paper month 3월 월간',
    'lost lost 자리 없음',
  ])
})
