/*
 * Checks where pads and stickers come to lie around the book: in the column beside the paper, on
 * the memo page and board of a tablet, and in the frames of touch devices. Small builders make
 * stored records and squares, which the tests feed to the layout and drop functions to compare the
 * coordinates that come out. Some send the place that a drop returned back through the layout,
 * which has to draw the pad where the drop put it. The column and tablet tests use paper 1000
 * pixels high, so that a stored thousandth is one pixel and results can be worked out by hand.
 */
import { describe, expect, test } from 'vitest'
import { type Rect, rectBottom, rectXYWH } from '../../base/rect.ts'
import type { PageView } from '../on-page.ts'
import { padGeometryOnPage, phoneBookFrame, tabletBookFrame } from './book-frame.ts'
import { boardDrop, layoutBoard, zoomStepForPads } from './desk-board.ts'
import { type MemoCarry, memoDrop, type MemoScene } from './memo-drop.ts'
import { layoutMemoFrame, memoFrame, memoLabel, memoSpreadPair } from './memo-page.ts'
import { tabletMemoFrame } from './memo-tab.ts'
import { layoutDesk } from './screen-layout.ts'
import { memoViewLayout } from './side-column.ts'
import { type SideCarry, sideDrop, type SideScene } from './side-drop.ts'
import { slotIn } from './squares.ts'
import { fittingPadSize, touchCamera, touchDeskFreeSpot, touchDeskSideLayout } from './touch-side.ts'

/**
 * A Thursday in the week that begins on Monday 2 March; the tags and labels expected below depend
 * on these dates.
 */
const today = '2026-03-05'
const daily: PageView = { kind: 'daily', day: today }
const weekly: PageView = { kind: 'weekly', monday: '2026-03-02', weekStart: 1 }
const at = `d:${today}`

/**
 * Without a spot the record has a side but no distances, so the layout has to find a place for it.
 */
const pad = (id: string, place: string, spot: object = {}, sz = 'xs') => ({
  id,
  item: { loc: { at: place, on: 'desk', side: 'l', ...spot }, sz, t: id },
})
const square = (x: number, y: number, side = 100) => rectXYWH(x, y, side, side)

describe('the side column', () => {
  const room = { paper: rectXYWH(400, 0, 640, 1000), visible: rectXYWH(0, 0, 1200, 1000) }

  test('without room for a week’s pads has a tab that counts those on the memo board', () => {
    const pads = [pad('a', 'pin'), pad('b', `d:${today}`), pad('c', 'd:2026-03-03'), pad('d', 'd:2026-03-04')]
    const snapshot = { bookId: '', ready: true, hidden: false, page: weekly, today, pads: [] }
    // The view begins at 340 and the paper at 400, which leaves 60 pixels for the column. The
    // reason changes the number too: a collapsed column counts all four pads, one without room
    // counts two.
    const tabIn = (collapsed: boolean) =>
      layoutDesk(snapshot, pads, {
        ...room,
        visible: rectXYWH(340, 0, 860, 1000),
        scale: 1,
        corner: { x: 400, y: 0 },
        attachments: [],
        palettes: [],
        pinOnly: false,
        collapsed,
      }).tab
    expect([tabIn(false), tabIn(true)]).toMatchObject([
      { count: 2, why: 'noRoom' },
      { count: 4, why: 'collapsed' },
    ])
  })

  test('keeps stored spots, stacks equal ones, gives the rest what is free, and hides what is too wide', () => {
    const pads = [
      pad('a', 'pin'),
      pad('b', 'pin', { dx: 24, dy: 0 }),
      pad('c', 'd:2026-03-03', { dx: 30, dy: 2000 }),
      pad('d', at, { dx: 30, dy: 2000 }),
      pad('e', at, { dx: 30, dy: 500 }, 'l'),
      pad('elsewhere', 'd:2026-04-01', { dx: 30, dy: 500 }),
    ]
    // The paper begins at 400 and a pad is 112 wide, so a dx of 24 gives x 264 and one of 30 gives
    // 258. The dy of 2000 is held at 888, where the pad ends at 1000, and the second pad stored
    // there moves up by 24 to 864. Pad a gets the slot under b, at 112 + 16 = 128.
    const layout = memoViewLayout({ ...room, visible: rectXYWH(100, 0, 1100, 1000) }, { page: weekly, today, pads })
    expect(layout?.pads).toEqual([
      { id: 'a', tag: null, zone: 'top', x: 264, y: 128, s: 112, slot: true },
      { id: 'b', tag: null, zone: 'top', x: 264, y: 0, s: 112 },
      { id: 'c', tag: '화 3/3', zone: 'bottom', x: 258, y: 888, s: 112, pushed: true },
      { id: 'd', tag: '목 3/5', zone: 'bottom', x: 258, y: 864, s: 112, pushed: true },
    ])
    // Pad e is too wide for the 300 pixels in view beside the paper. The pad of 1 April belongs to
    // another week and appears in neither list.
    expect(layout?.tab).toEqual({ count: 1, ids: ['e'] })
  })

  test('never puts two pads without a spot on the same place, however full it is', () => {
    const pads = Array.from({ length: 16 }, (_, n) => pad(`p${n}`, 'pin'))
    const placed = memoViewLayout(room, { page: daily, today, pads })!.pads
    // Compares exact corners: pads may overlap here, but no two of the sixteen may share a corner.
    expect(new Set(placed.map(({ x, y }) => `${x} ${y}`)).size).toBe(16)
  })

  test('never draws a pad right on top of another, though both are stored there or pushed there', () => {
    const spots = [
      { dx: 30, dy: 100 },
      { dx: 30, dy: 101 },
      { dx: 30, dy: 100 },
      { dx: 30, dy: 900 },
      { dx: 30, dy: 950 },
    ]
    const pads = [
      ...spots.map((spot, n) => pad(`p${n}`, 'pin', spot)),
      pad('d', at, { dx: 30, dy: 950 }),
      pad('e', at, { dx: 30, dy: 990 }),
    ]
    const tops = memoViewLayout(room, { page: daily, today, pads })!.pads.map(({ y }) => y)
    // Pads step by 24 from their own spot: 101 becomes 125, and the third pad passes over 124, one
    // pixel from its neighbour, to 148. Pins stored too low end at 500, which gives 388 for a side
    // of 112 and then 364. The day's pads do the same at 1000.
    expect(tops).toEqual([100, 125, 148, 388, 364, 888, 864])
  })

  test('leaves most pads their first words where they have to lie on each other', () => {
    // The area is 452 high and a pad 237, so not even two fit below each other and the five have
    // to overlap.
    const area = rectXYWH(0, 500, 300, 452)
    const pads: Rect[] = []
    for (let n = 0; n < 5; n++)
      pads.push(slotIn(area, 237, pads, { margin: 16, gap: 16, cascade: 24, bottom: rectBottom(area) })!.rect)
    // Later pads are taken to lie on top. A pad is readable if each of them starts at least 60
    // below its top or ends within its first 20, which leaves the band between free. Comparing
    // heights is enough, as the area is too narrow for two pads side by side.
    const isRead = (one: Rect, n: number) =>
      pads.slice(n + 1).every(({ y }) => y >= one.y + 60 || y + 237 <= one.y + 20)
    expect(pads.filter(isRead)).toHaveLength(4)
  })

  test('lies on the ends of lines sooner than on where they begin, wherever rounding has put the others', () => {
    const area = rectXYWH(0, 500, 418, 450)
    const rules = { margin: 16, gap: 16, cascade: 24, bottom: rectBottom(area) }
    // One pad stands at the upper right and one at the lower left, shifted by up to a pixel, for
    // four sides: twelve cases. Two pads fit neither beside nor below each other, so the third has
    // to cover something.
    const thirds = [-1, 0, 1].flatMap((off) =>
      [238, 240, 242, 244].map((side) => {
        const first = rectXYWH(418 - 16 - side + off, 500, side, side)
        const second = rectXYWH(0, 950 - side + off, side, side)
        return slotIn(area, side, [first, second], rules)!.rect.x
      }),
    )
    // Beyond 150 the third pad leaves the beginning of the one at x 0 free. Taking the smallest x
    // makes all twelve cases count.
    expect(Math.min(...thirds)).toBeGreaterThan(150)
  })

  test('finds the free room beside a pad that stands across the columns', () => {
    const [area, across] = [rectXYWH(0, 500, 600, 452), square(250, 520, 237)]
    const rules = { margin: 16, gap: 16, cascade: 24, bottom: rectBottom(area) }
    // The pad across covers 250 to 487, which leaves 250 pixels on its left and 113 on its right.
    // At x 0 the two are 13 pixels apart, less than the gap of 16 in the rules, and that has to be
    // accepted.
    expect(slotIn(area, 237, [across], rules)!.rect.x).toBe(0)
  })

  // Matches the default square of the drops below: x is 400 - 100 - 100 = 200 and y is 600. The
  // extra member shows whether a rewritten loc keeps what it does not know.
  const stored = pad('a', 'd:2026-03-03', { dx: 100, dy: 600, later: 1 }).item
  const drops: [name: string, scene: Partial<SideScene>, carry: Partial<SideCarry>, answer: object][] = [
    ['is a click after three pixels', {}, { travel: 3 }, { act: 'click' }],
    ['from the drawer sticks all the same', {}, { from: 'drawer', travel: 3 }, { act: 'stick', at, kindChanged: true }],
    ['in its old place writes nothing', { page: weekly }, { old: stored }, { at: 'd:2026-03-03', loc: null }],
    [
      'in the upper zone pins, and keeps unknown members',
      {},
      { old: stored, rect: square(200, 90) },
      { kindChanged: true, loc: { at: 'pin', dx: 100, dy: 90, later: 1 } },
    ],
    ['finds no day where only pins show', { pinOnly: true }, {}, { at: 'pin' }],
    ['goes back from a narrow column', { visible: rectXYWH(320, 0, 900, 1000) }, {}, { why: 'noRoom' }],
    ['goes back from the right', {}, { rect: square(1080, 0) }, { why: 'outside' }],
    [
      'on a week without its weekend belongs to Friday',
      { page: { ...weekly, shown: [true, true, true, true, true, false, false] } },
      { rect: square(960, 300) },
      { act: 'paper', at: 'd:2026-03-06' },
    ],
  ]
  // Each row overrides the defaults below and names just the members of the answer that matter to
  // it. In the row without a weekend the square's middle is at 1010, near the paper's right edge
  // at 1040, and so in the last of five columns.
  test.each(drops)('a drop %s', (_, scene, carry, answer) => {
    expect(
      sideDrop(
        { ...room, page: daily, today, ...scene },
        { from: 'bottom', rect: square(200, 600), travel: 50, ...carry },
      ),
    ).toMatchObject(answer)
  })
})

describe('the desk of a tablet', () => {
  const page = rectXYWH(1000, 300, 640, 1000)
  const book = { layout: 'single', axis: 'h', kind: 'daily', page } as const
  // The same daily page with the memo page open and closed. When open, the book reaches further
  // left than the page's edge at 1000.
  const [open, closed] = [memoFrame({ ...book, memo: true }), memoFrame({ ...book, memo: false })]
  const visible = rectXYWH(0, 0, 2000, 1400)
  const scene: MemoScene = { frame: open, page: daily, today, papers: [{ rect: page, page: daily }], visible }
  const drop = (carry: Partial<MemoCarry>, changes: Partial<MemoScene> = {}) =>
    memoDrop({ ...scene, ...changes }, { from: 'desk', kind: 'pad', rect: square(500, 600, 140), travel: 99, ...carry })

  test('a pad on the memo page is laid out where it was let go', () => {
    const dropped = drop({})
    // Reports the actual answer on failure, and narrows the type so that loc can be read below.
    if (dropped.act !== 'memo') throw new Error(dropped.act)
    const layout = layoutMemoFrame([{ id: 'a', item: { loc: { ...dropped.loc }, sz: 'xs' } }], daily, today, open)
    expect(layout?.pads).toEqual([{ id: 'a', tag: null, x: 500, y: 600, s: 140 }])
    // Let go with its top above the page's top at 300, the pad is moved down to 364.
    expect(drop({ rect: square(500, 290, 140) })).toMatchObject({ rect: { y: 364 }, loc: { dy: 532 } })
    expect([memoLabel(daily, today), memoLabel(daily, today, 'en'), memoLabel(weekly, today)]).toEqual([
      '3/5 (목) 메모',
      'Thu 3/5 Memo',
      '3/2 – 3/8 메모',
    ])
  })

  // In the gutter row the square's middle is at 993, just left of the page, and still counts as
  // the book.
  test.each<[string, Partial<MemoCarry>, Partial<MemoScene>, object]>([
    ['a sticker on the memo page', { kind: 'sticker' }, {}, { act: 'back', why: 'stickerOnlyPaper' }],
    ['a pad from the sheet in the gutter', { from: 'menu', rect: square(943, 600) }, {}, { act: 'menu', why: 'book' }],
    ['a pad beside a page without a day', {}, { page: { kind: 'cover' } }, { act: 'back', why: 'noDay' }],
    [
      'a pad on the cover',
      { rect: square(1200, 600) },
      { papers: [{ rect: page, page: { kind: 'cover' } }] },
      { act: 'paper', at: 'cover' },
    ],
  ])('%s', (_, carry, changes, answer) => expect(drop(carry, changes)).toEqual(answer))

  test('a pin that overlaps the book moves to the nearest side in view, and stays there', () => {
    const dropped = boardDrop(square(1200, 200, 140), closed, visible)
    expect(dropped).toMatchObject({ rect: { x: 1200, y: 144 }, loc: { side: 'l', dx: -340, dy: -156 } })
    const pins = [
      pad('above', 'pin', { dx: -340, dy: -156 }),
      pad('far', 'pin', { side: 'r', dx: 1200, dy: 0 }),
      pad('new', 'pin'),
    ]
    // The first pin stores the loc that the drop returned and has to come back to the same place.
    // The far one is held to 600 of its 1200, at 1640 + 600 = 2240; its middle, 2310, is past the
    // view's edge at 2000, hence the pill. The third takes the nearest column on the left, 1000 -
    // 156 = 844.
    expect(layoutBoard(pins, closed, visible)).toMatchObject({
      pads: [
        { x: 1200, y: 144 },
        { x: 2240, y: 300 },
        { x: 844, y: 300, slot: true },
      ],
      pills: { right: 1 },
    })
    // With nothing but the page in view, all four places off the book are out of sight.
    expect(boardDrop(square(1200, 200, 140), closed, page)).toEqual({ act: 'back', why: 'noRoom' })
  })

  test('pins under an opened memo page step aside without covering each other', () => {
    const pins = [pad('a', 'pin', { dx: 30, dy: 0 }), pad('b', 'pin', { dx: 200, dy: 0 })]
    // Both stored places lie under the opened memo page. The second pad goes one stride further
    // out than the first, 140 + 16, so 34 follows 190.
    expect(layoutBoard(pins, open, visible).pads.map(({ x }) => x)).toEqual([190, 34])
  })

  test('the memo tab counts the pads and belongs to the bounds of the book', () => {
    const desk = { ...book, memo: false, today, visible }
    const { frame, tab } = tabletMemoFrame({ ...desk, memoPage: daily }, 2)
    // X begins at 272 and not at the page's 300, so pads that keep off the book keep off its tab
    // as well.
    expect([tab?.label, frame.X.y]).toEqual(['메모 2', 272])
    expect(tabletMemoFrame({ ...desk, memoPage: weekly }).tab).toBeNull()
  })

  test('the first leaf of a day faces the memo page, and zooming out makes room for a pad', () => {
    // Leaf 0 belongs to day a, 1 to 4 to b, and 5 to c. Leaf 1 opens its day beside the memo page,
    // 2 and 3 face each other, and 4 stays alone because the next leaf is another day's.
    const dayOfLeaf = (leaf: number) => ['a', 'b', 'b', 'b', 'b', 'c'][leaf] ?? null
    expect([1, 2, 3, 4, 6].map((leaf) => memoSpreadPair(leaf, dayOfLeaf))).toMatchObject([
      { memo: 1 },
      { left: 2, right: 3 },
      { left: 2, right: 3 },
      { left: 4, right: null, last: 4 },
      null,
    ])
    // At 1400 the side margin is 380, which is enough. At 1100 it is 230, and 294 at zoom 0.8,
    // where the pad is smaller too. At 300 even 0.5 does not fit, as (300 - 320) / 2 is negative,
    // so the smallest step is returned.
    const zoom = (width: number) => zoomStepForPads(page, 1000, rectXYWH(0, 0, width, 1000))
    expect([zoom(1400), zoom(1100), zoom(300)]).toEqual([null, 0.8, 0.5])
  })
})

describe('the book of a touch form', () => {
  const view = rectXYWH(0, 0, 4000, 1200)

  test('a pair of pages is one paper, with the gap between them', () => {
    const pages = [rectXYWH(0, 0, 1277, 2000), rectXYWH(1297, 0, 1277, 2000)] as const
    const frame = tabletBookFrame({ page: 'daily', u: 1, pages, zoom: { x: 2000, y: 0, z: 0.5 } }, { view })
    // The pages and their gap are 1277 + 20 + 1277 = 2574 wide, which the zoom of 0.5 makes 1287.
    expect(padGeometryOnPage(frame)).toMatchObject({ paper: rectXYWH(2000, 0, 1287, 1000), unitH: 1000 })
  })

  test('the column of a phone ends at its bars, and takes the size that fits', () => {
    const bars = [rectXYWH(0, 0, 4000, 50), rectXYWH(0, 1100, 4000, 100)]
    const frame = phoneBookFrame('daily', { x: 250, y: 0, u: 0.5 }, 1, { view, bars })
    // The bars cover 0 to 50 and 1100 to 1200, which leaves a height of 1050 from y 50.
    expect(padGeometryOnPage(frame).visible).toEqual(rectXYWH(0, 50, 4000, 1050))
    expect(fittingPadSize(frame, 'l')).toBe('s')
    const layout = touchDeskSideLayout(frame, [pad('a', 'pin'), pad('b', at, {}, 'l')], daily, today)
    expect(layout).toMatchObject({ pads: [{ tap: 'approachWrite', pin: true }], hidden: ['b'] })
    expect(touchDeskFreeSpot(frame, layout, 'pin', 'xs')).toMatchObject({ seen: true, loc: { dy: 206 } })
    // The large size gets a loc all the same, but is reported as not seen.
    expect(touchDeskFreeSpot(frame, layout, at, 'l', 9)).toMatchObject({ seen: false, loc: { dx: 54, dy: 524 } })
  })

  test('the camera goes to the nearest pad when it cannot show them all', () => {
    const pads = [square(-5000, 0), square(-300, 0)]
    // At the smallest zoom, 0.5, the view spans 800 pixels of the desk. The paper and the near pad
    // need 700, from -300 to 400, while the far pad begins at -5000 and is given up.
    expect(touchCamera({ paper: square(0, 0, 400), pads, view: square(0, 0, 400), z: 1, minZ: 0.5, maxZ: 1 })).toEqual({
      z: 0.5,
      box: pads[1],
    })
  })
})
