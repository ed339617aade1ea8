import { expect, test } from 'vitest'
import { rectXYWH } from '../../base/rect.ts'
import { layoutMemoPage, memoFrameDrop, memoFrameSlotFor } from './spread-memo.ts'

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
  const [low] = layoutMemoPage(shown, [{ id: 'a', item: { loc: { ...loc, dy: 900 }, sz: 'm' } }], day, 112)!.pads
  expect(low!.y + low!.s).toBe(1000 - 112)
})

test('only the page of one day has one, and only where a pad fits a slot', () => {
  expect(layoutMemoPage({ ...shown, page: { kind: 'weekly', monday: '2026-03-09', weekStart: 1 } }, [], day)).toBeNull()
  expect(memoFrameSlotFor(empty, 'm')!.rect).toEqual(rectXYWH(374, 64, 240, 240))
  expect(memoFrameSlotFor(layoutMemoPage({ ...shown, verso: rectXYWH(0, 0, 300, 1000) }, [], day)!, 'l')).toBeNull()
})
