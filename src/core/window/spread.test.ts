/*
 * Checks how the window of two daily pages is cut out, when two pages are shown at all, and how
 * large they become. The region cases lay a small change over one shared shape, turn it into
 * rectangles and ask whether a single pixel is kept. The others compare exact results of cleaning,
 * scaling, placing and reading back.
 */
import { expect, test } from 'vitest'
import { type Rect, rectContains, rectXYWH } from '../base/rect.ts'
import { deskSpreadDragBands } from './leaf-spans.ts'
import { MIN_SPREAD_SIZE, spreadTarget, spreadWanted } from './spread-frames.ts'
import { cleanSpreadShape, type RegionInput, regionRects, shapeInWindow } from './spread-region.ts'
import { readWindowMemory } from './state.ts'

const open = { width: 1000, height: 775, left: true, right: true, covered: [], spans: [], coilOnEmpty: true }
/**
 * The half moves the question to the middle of a pixel, off the whole-numbered edges of the
 * rectangles.
 */
const holds = (rects: Rect[], x: number, y: number) =>
  rects.some((rect) => rectContains(rect, { x: x + 0.5, y: y + 0.5 }))

test('two pages are cut apart but for the wires of the coil', () => {
  // A band lasts until its runs change: the gutter from 494 to 506 stays open down to row 41,
  // where the first wire enters it.
  expect(regionRects(open).slice(0, 2)).toEqual([rectXYWH(0, 0, 494, 41), rectXYWH(506, 0, 494, 41)])
  const rounded = regionRects({ ...open, outer: 8 })
  expect([0, 1, 2, 3, 4, 5, 6].map((y) => rounded.find((rect) => rect.y + rect.height > y)!.x)).toEqual([
    5, 3, 2, 2, 1, 1, 0,
  ])
  expect(regionRects({ ...open, width: 0.4 })).toEqual([])
})

/**
 * Coordinates are pixels of the answer: at scale 1.5 the band from 100 to 200 ends before row 300,
 * so 299 is its last. Column 511 lies past 506, on the missing page, where wires are kept only
 * while `coilOnEmpty` is true.
 */
const points: [name: string, shape: Partial<RegionInput>, x: number, y: number, there: boolean][] = [
  ['the gutter is open', {}, 500, 65, false],
  ['a wire crosses it', {}, 500, 41, true],
  ['a menu covers it', { covered: [[60, 70]] }, 500, 65, true],
  ['a band is scaled', { covered: [[100, 200]], scale: 1.5 }, 750, 299, true],
  ['a missing page is cut away', { right: false }, 700, 300, false],
  ['the coil hangs over it', { right: false }, 511, 44, true],
  ['but not while the cover closes', { right: false, coilOnEmpty: false }, 511, 44, false],
  ['a leaf hangs over it', { right: false, spans: [[290, 310, 600, 5000]] }, 700, 300, true],
]
test.each(points)('%s', (_, shape, x, y, there) => expect(holds(regionRects({ ...open, ...shape }), x, y)).toBe(there))

test('a shape that makes no sense is refused, and so are its rows', () => {
  for (const width of [0, 20_000, Number.NaN, '9']) expect(cleanSpreadShape({ ...open, width })).toBeNull()
  // Three broken rows come before 250 good ones. Filtering precedes the limit of 200, so entries 3
  // to 202 remain.
  const covered = [[1, 2, 3], [1, Infinity], 'x', ...Array.from({ length: 250 }, () => [1, 2])]
  expect(cleanSpreadShape({ width: 1000, height: 775, covered, spans: 7 })).toEqual({
    ...open,
    covered: covered.slice(3, 203),
  })
  // The factor follows the height, here 775, which makes the shape far wider than 1000.
  expect(shapeInWindow({ ...open, width: 19_999, height: 1 }, open)).toBeNull()
})

test('a leaf adds to the window only what it has covered and will cover', () => {
  // The first two corners are the top edge and the last two the bottom; only the left side moves.
  const leaf = (left: number) => [left, 500, 500, left].map((x, corner) => ({ x, y: corner < 2 ? 0 : 3 }))
  expect(deskSpreadDragBands([leaf(100), leaf(120), leaf(150)], 6, [[0, 400]])).toEqual([[0, 3, 179, 400]])
  expect(deskSpreadDragBands([leaf(100), []], 6, [[0, 400]])).toEqual([])
})

test('two pages need a daily page, no hold and room; a remembered size stays on the screen', () => {
  const wish = { kind: 'daily', spreadOn: true, paletteEdge: 'right' } as const
  const [wide, narrow] = [rectXYWH(0, 0, 1280, 720), rectXYWH(0, 0, 800, 1200)]
  const asked = [wish, { ...wish, spreadHold: true }, { ...wish, kind: 'weekly' as const }]
  expect(asked.map((each) => spreadWanted(each, wide).spread)).toEqual([true, false, false])
  expect(spreadWanted(wish, narrow)).toEqual({ spread: false, spreadNarrow: true })
  // Height is the limit here: 720 rows allow a width of 929, and a full-height frame must start at
  // 0 instead of 300.
  expect(spreadTarget(rectXYWH(900, 300, 400, 626), wide, 'right', 1e9)).toMatchObject({
    y: 0,
    width: 929,
    height: 720,
  })
  expect(spreadTarget(wide, wide, 'right', 101)).toMatchObject({ ...MIN_SPREAD_SIZE, width: 724, height: 561 })
  expect(readWindowMemory({ spreadSize: { width: 'wide' } })).toEqual({ sizes: {} })
})
