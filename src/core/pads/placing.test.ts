/*
 * Checks where pads, stickers and memo boxes land, and that a stored place is drawn again where
 * the item was dropped. A drop becomes a loc through placeOnPage or pagePointToLoc; planner()
 * wraps such locs into records, and pageItems reads them back as the items that the searches for
 * free room and the stack functions take. The fixtures at the top are shared by the tests, which
 * can run in any order.
 */
import { describe, expect, test } from 'vitest'
import { type Rect, rectXYWH } from '../base/rect.ts'
import { produce } from '../base/produce.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { ExtRecord, PlannerData } from '../records/types.ts'
import { freeDeskSlot } from './desk-slot.ts'
import { placeMemoBoxOnPage, snapMemoBoxNear, snapMemoBoxTo } from './memo-box.ts'
import { backZ, frontZ, type PageItem, pageItems, stackOf } from './page-items.ts'
import { monthPaperPage, type PaperPage, samePaperPage, weeklyPaperPage } from './paper-page.ts'
import { freePadPlace, freeStickerSpot, pageCentre, pagePointToLoc, placeOnPage, stickerAngle } from './placing.ts'
import { padTextRegion } from './text-region.ts'

/**
 * A Wednesday, so it is the third column of a week that begins on Monday 2026-03-02.
 */
const day = '2026-03-04'
const daily: PaperPage = { kind: 'daily', day }
const weekly = weeklyPaperPage('2026-03-02')
/**
 * The flags run from Monday. With the last two off, Friday's column is wide enough to hold x 1800.
 */
const workdays = weeklyPaperPage('2026-03-02', 0, 1, [true, true, true, true, true, false, false])
const pad = { kind: 'pad', sz: 'xs', pr: 100 } as const
const sticker = { kind: 'deco', s: 100, pr: 100 } as const

const planner = (ext: Record<string, Record<string, ExtRecord>>): PlannerData => ({ ...emptyPlannerData(), ext })
const onDay = (x: number, y: number) => ({ at: `d:${day}`, on: 'page', pg: 'd', x, y })

// On a week, x counts from the day's column: Wednesday begins at 594, so 600 is stored as 6, and
// dx -124 is measured from the column's middle at 724. Friday keeps its full-week start of 1146
// with the weekend off, so 1800 becomes 654, while dx 27 counts from the middle of the widened
// column, 1773. The month pad is 178 wide, so a centre at 589 gives a corner at 500.
describe('a dropped item', () => {
  const cases: [string, ReturnType<typeof placeOnPage>, object | undefined][] = [
    ['pad stays on the page', placeOnPage(daily, pad, -135, 500), onDay(0, 500)],
    ['pad leaves the turning corner free', placeOnPage(daily, pad, 997, 1700), onDay(997, 1616)],
    ['pad stays below the top of the window', placeOnPage(daily, pad, 10, 0, 48), onDay(10, 48)],
    ['sticker may hang over the edge', placeOnPage(daily, sticker, 3, 500), { at: `d:${day}`, pg: 'd', x: 3, y: 500 }],
    ['sticker beside the page goes back', placeOnPage(daily, sticker, -1, 500), undefined],
    ['pad goes back from a point that is none', placeOnPage(daily, pad, Number.NaN, 5), undefined],
    ['memo box goes back from a week', placeOnPage(weekly, { ...pad, memoBox: 'daily' }, 5, 5), undefined],
    [
      'sticker belongs to the day of its column',
      placeOnPage(weekly, sticker, 600, 300),
      { at: 'd:2026-03-04', pg: 'w', x: 6, y: 300, spot: { x: 6, y: 300, dx: -124, dy: -339 } },
    ],
    [
      'sticker finds its day in a week that begins on Sunday',
      placeOnPage(weeklyPaperPage('2026-03-01'), sticker, 600, 300),
      { at: 'd:2026-03-03', pg: 'w', x: 6, y: 300, spot: { x: 6, y: 300, dx: -124, dy: -339 } },
    ],
    [
      'sticker on the wide Friday of a week without its weekend belongs to Friday',
      placeOnPage(workdays, sticker, 1800, 300),
      { at: 'd:2026-03-06', pg: 'w', x: 654, y: 300, spot: { x: 654, y: 300, dx: 27, dy: -339 } },
    ],
    [
      'pad stays on the second page of a month',
      pagePointToLoc(monthPaperPage('2026-03', 1, 2), { x: 589, y: 589 }, 'xs', 0, 100),
      { at: 'i:m:2026-03', on: 'page', pg: 'i', pk: 1, x: 500, y: 500 },
    ],
  ]
  // A refused placement is null, so its loc reads as undefined, which the cases that go back
  // expect.
  for (const [name, placed, loc] of cases) test(name, () => expect(placed?.loc).toEqual(loc))

  test('is drawn where it was dropped, also in a week with days turned off', () => {
    const { loc } = placeOnPage(workdays, pad, 1700, 300)!
    const data = planner({ 'pad-2026-03': { a: { loc, sz: 'xs', pr: 100 } } })
    // The loc holds x 554, counted from Friday's full-week start at 1146; reading it back has to
    // add the same 1146.
    expect(pageItems(data, workdays)).toMatchObject([{ x: 1700, y: 300, day: '2026-03-06' }])
  })
})

test('new pads and stickers leave those before them to be read, and pads what is written', () => {
  const placeAmong = (items: PageItem[], words?: Rect[], page: PaperPage = daily) =>
    freePadPlace(page, pad, { items, words }, pageCentre(page, day))!.loc
  // The pad measures 280, so on the empty page it takes 499, 860 around the centre 639, 1000. The
  // sticker lies on that same centre.
  const data = planner({
    'pad-2026-03': { a: { loc: placeAmong([]), sz: 'xs', pr: 100 } },
    'deco-2026-03': { b: { loc: onDay(639, 1000), k: 'base/star' } },
  })
  const items = pageItems(data, daily)
  // Left, right, above and below are all 280 away. The sort prefers no vertical shift, then the
  // larger x, so the right side wins: 499 + 280 = 779.
  expect(placeAmong(items)).toEqual(onDay(779, 860))
  // Steps of 40 both ways: the first try lies on the sticker and the second is about 57 away,
  // still too near; the third, about 113 away, is clear.
  expect(freeStickerSpot(daily, pageCentre(daily, day), items, 100, 100)).toEqual({ x: 719, y: 1080 })
  const tasks = [rectXYWH(800, 900, 300, 60), rectXYWH(200, 900, 250, 60)]
  // The words block the places right and left. Above and below tie, and the stable sort keeps the
  // upper one, 860 - 280 = 580.
  expect(placeAmong(items, tasks)).toEqual(onDay(499, 580))

  const lineAt = (y: number) => rectXYWH(0, y, 1277, 40)
  // Lines stand 60 apart down to 1140 and 140 apart from 1200 on, so no place is free: a pad
  // crosses at least five lines above but at most three below.
  const full = [...Array(28).keys()].map((line) => lineAt(line < 20 ? 60 * line : 140 * line - 1600))
  expect(placeAmong([], full).y, 'where there are fewer lines').toBeGreaterThan(1140)
  const wednesday = rectXYWH(594, 100, 260, 700)
  // On a week only y may change, so that the pad keeps its day. The words end at 800, which makes
  // 830 the first step below them; 790 would still overlap.
  expect(placeAmong([], [wednesday], weekly)).toMatchObject({ at: `d:${day}`, y: 830 })
})

// 'lost' has no readable loc and 'torn' has no x and y, so neither can be placed. The memo box
// names a weekly page and appears on neither page.
test('a page lists its items by their stack, skips what it cannot place, and keeps the unchanged ones', () => {
  const data = planner({
    'pad-2026-03': {
      toast: { loc: onDay(10, 10), sz: 'm', look: 'base/toast', fold: true, pr: 100, z: 2 },
      plain: { loc: onDay(10, 10), sz: 'm', look: 'later/look', fold: true, pr: 100, z: 3 },
      lost: { loc: 'nowhere' },
      box: { loc: { ...onDay(43, 1638), pg: 'w' }, look: 'base/memobox' },
    },
    'deco-2026-02': { star: { loc: onDay(5, 5), k: 'base/star', z: 1 }, torn: { loc: { at: `d:${day}` } } },
  })
  const items = pageItems(data, daily)
  expect(items.map(({ id }) => id)).toEqual(['star', 'toast', 'plain'])
  expect(items[2]).toMatchObject({ w: 600, h: 170 })
  expect(items[1]).not.toMatchObject({ h: 170 })
  expect(pageItems(data, weekly)).toEqual([])

  const edited = produce(data, (draft) => void (draft.ext['pad-2026-03']!.plain!.text = 'x'))
  // Items are reused record by record: 'toast' stays the same object although 'plain' in its
  // namespace was edited.
  expect(pageItems(edited, daily).map((item, at) => item === items[at])).toEqual([true, true, false])
})

test('photos count in the stack of an inserted page', () => {
  const page: PaperPage = { kind: 'insert', id: 'P', anchor: `d:${day}` }
  const loc = { at: 'i:P', on: 'page', pg: 'i', x: 5, y: 5 }
  const data = planner({
    'pad-2026-03': { a: { loc, z: 1 } },
    'dpic-2026-03': { photo: { loc, z: 4, w: 400, h: 300, img: 'a'.repeat(27) } },
  })
  const stack = stackOf(data, page, pageItems(data, page))
  // The photo at z 4 is the top, so 'a' needs 5 to come to the front. Null means nothing to
  // change: 'a' is already at the back, the photo already in front, and 'x' is not in the stack.
  expect([frontZ(stack, 'a'), backZ(stack, 'a'), frontZ(stack, 'photo'), frontZ(stack, 'x')]).toEqual([
    5,
    null,
    null,
    null,
  ])
})

test('the two pages of a week or month are not the same page', () => {
  // Turned-off days are not part of a page's name, so hiding the weekend leaves it the same page.
  expect(samePaperPage(weekly, workdays)).toBe(true)
  expect(samePaperPage(weeklyPaperPage('2026-03-02', 1, 2), weekly)).toBe(false)
  expect(samePaperPage(monthPaperPage('2026-03', 1, 2), monthPaperPage('2026-03', 0, 2))).toBe(false)
})

test('the memo box snaps onto its rows, and a second one there picks the first', () => {
  expect(snapMemoBoxTo('daily', 44, 1638)).toEqual({ x: 43.4, y: 1638.42, width: 762.5, height: 254.36, snapped: true })
  expect(snapMemoBoxTo('tasks', 46, 1638)).toMatchObject({ x: 46, width: 1195.59, snapped: false })
  // The near variant gives whole units, 43 and 1638 for 43.4 and 1638.42, as pagePlaceOf reads
  // only integers.
  expect(snapMemoBoxNear('daily', 150, 1700)).toEqual({ x: 43, y: 1638, snapped: true })
  expect(snapMemoBoxNear('daily', -50, 1900)).toEqual({ x: 0, y: 1642, snapped: false })
  const pads = ['b', 'a'].map((id) => ({ id, look: 'base/memobox', loc: { at: `d:${day}`, x: 43, y: 1638 } }))
  // 'b' is listed first, yet 'a' is picked, so the choice does not follow the order of the list.
  expect(placeMemoBoxOnPage({ page: 'daily', day, pads })).toEqual({ result: 'select', id: 'a' })
  expect(placeMemoBoxOnPage({ page: 'daily', day, pads, at: { x: 300, y: 300 } })).toMatchObject({ result: 'create' })
})

// Half a turn is always written as 180: -180 + 360 = 180 is not above 180 and stays, while 190
// becomes 190 - 360 = -170.
test('angles wrap round', () => expect([190, -180, 360, -185].map(stickerAngle)).toEqual([-170, 180, 0, 175]))

test('larger writing takes fewer rows, but keeps to printed lines', () => {
  expect(padTextRegion('base/butter', 'm', 'daily', 'l')).toMatchObject({ fs: 52.5, pitch: 75, count: 6 })
  expect(padTextRegion('base/lined', 'm', 'daily', 'l')).toMatchObject({ pitch: 60, count: 7 })
  // Printed lines stand 60 apart, so the largest writing takes every second one: 120 apart, and 3
  // rows where 7 fitted.
  expect(padTextRegion('base/lined', 'm', 'daily', 'xl')).toMatchObject({ pitch: 120, count: 3 })
})

test('a pad beside the book takes the first free place, then the other side, then lies over the others', () => {
  const column = (side: 'l' | 'r') => [0, 400, 800].map((dy) => ({ loc: { side, dx: 30, dy }, sz: 'l' as const }))
  const slot = (memos: ReturnType<typeof column>) => freeDeskSlot({ at: 'pin', sz: 'm', memos })
  expect(slot(column('l').slice(0, 1))).toMatchObject({ loc: { side: 'l', dx: 30, dy: 632 } })
  expect(slot(column('l'))).toMatchObject({ loc: { side: 'r', dy: 0 }, otherSide: true })
  // With both sides full, the pad returns to the first side, moved down by 24 so that it does not
  // hide the one at dy 0 exactly.
  expect(slot([...column('l'), ...column('r')])).toMatchObject({ loc: { side: 'l', dy: 24 }, shifted: 1 })
})
