/*
 * Checks that pads keep their places on the memo page and when their stored places are used beside
 * a single page instead. The tests drop a pad with memoFrameDrop, feed the loc it returns back
 * into a layout, and compare the squares drawn. They share one daily spread and its empty layout,
 * which they only read.
 */
import { expect, test } from 'vitest'
import { rectXYWH } from '../../base/rect.ts'
import { rectsOverlap } from '../../window/rects.ts'
import type { PadLoc } from '../records.ts'
import { memoViewLayout } from './side-column.ts'
import { layoutMemoPage, memoFrameDrop, memoFrameSlotFor } from './spread-memo.ts'
import { rectOfSquare, type Square } from './squares.ts'

const day = '2026-03-11'
const shown = {
  page: { kind: 'daily', day },
  verso: rectXYWH(0, 0, 638, 1000),
  recto: rectXYWH(652, 0, 638, 1000),
} as const
const empty = layoutMemoPage(shown, [], day)!

test('a pad comes to lie where it was dropped, and is gone while the page turns', () => {
  const { rect, loc } = memoFrameDrop(empty, { x: 200, y: 300 }, 'm')
  const pads = [{ id: 'a', item: { loc, sz: 'm', text: '', t: '' } }]
  expect(layoutMemoPage(shown, pads, day)!.pads).toMatchObject([{ id: 'a', x: rect.x, y: rect.y, s: 240, tag: null }])
  expect(layoutMemoPage({ ...shown, turning: true }, pads, day)).toMatchObject({ pads: [{ id: 'a' }], hidden: true })
  expect(memoFrameDrop(empty, { x: -50, y: -50 }, 'm').loc).toMatchObject({ dx: 314, dy: 532 })
  // The drawer's 112 pixels are counted from the bottom of the page, not of its writing area, so a
  // pad stored too low ends at 888.
  const [low] = layoutMemoPage(shown, [{ id: 'a', item: { loc: { ...loc, dy: 900 }, sz: 'm' } }], day, 112)!.pads
  expect(low!.y + low!.s).toBe(1000 - 112)
})

test('only the page of one day has one, and only where a pad fits a slot', () => {
  expect(layoutMemoPage({ ...shown, page: { kind: 'weekly', monday: '2026-03-09', weekStart: 1 } }, [], day)).toBeNull()
  expect(memoFrameSlotFor(empty, 'm')!.rect).toEqual(rectXYWH(374, 64, 240, 240))
  // The narrow page still has a layout; it is only the slot for the large pad that is null.
  expect(memoFrameSlotFor(layoutMemoPage({ ...shown, verso: rectXYWH(0, 0, 300, 1000) }, [], day)!, 'l')).toBeNull()
})

test('pads that were set apart on the memo page lie apart beside one page, and the other way round, while there is room', () => {
  const item = (loc: PadLoc | null) => ({ loc: { ...loc }, sz: 'm', text: '', t: '' })
  const high = memoFrameDrop(empty, { x: 300, y: 100 }, 'm').loc
  const low = memoFrameDrop(empty, { x: 300, y: 500 }, 'm').loc
  const room = { paper: rectXYWH(700, 0, 638, 1000), visible: rectXYWH(0, 0, 1900, 1000) }
  const overlapping = (drawn: readonly Square[]) => {
    const [a, b] = drawn.map(rectOfSquare)
    return rectsOverlap(a!, b!)
  }
  const besideOnePage = (...locs: (PadLoc | null)[]) => {
    const pads = locs.map((loc, n) => ({ id: `${n}`, item: item(loc) }))
    return memoViewLayout(room, { page: shown.page, today: day, pads })!.pads
  }
  expect(overlapping(besideOnePage(high, low))).toBe(false)
  // Without memo the loc reads as one that was put down in the column, so its spot there is kept
  // as it stands.
  const { memo, ...putInColumn } = low!
  expect(memo).toEqual({ dx: low!.dx, dy: low!.dy })
  expect(overlapping(besideOnePage(high, { ...putInColumn, dy: high!.dy! + 20 })), 'only one moves').toBe(false)
  // Neither spot comes from the memo page, so both stay 80 pixels apart as given, even though the
  // pads overlap.
  const byHand = besideOnePage({ ...putInColumn, dy: 560 }, { ...putInColumn, dy: 640 })
  expect(
    byHand.map(({ y }) => y),
    'laid on each other by hand',
  ).toEqual([560, 640])

  // The other way round: both dx are larger than 314, which the first test gets for a pad pushed
  // into the page's left edge, and dy is the same, yet the two must not end up on each other.
  const far = [330, 600].map((dx, n) => ({ id: `${n}`, item: item({ ...putInColumn, dx, dy: 600 }) }))
  expect(overlapping(layoutMemoPage(shown, far, day)!.pads)).toBe(false)
})
