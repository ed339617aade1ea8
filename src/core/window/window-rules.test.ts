/*
 * Pins the arithmetic that places the planner's window and what belongs to it: page frames, rings,
 * the folded strip, two pages and the companions that follow a drag. The cases are plain
 * rectangles passed to functions without a real window, nearly all on one shared screen. Expected
 * values are exact pixels, so a change in rounding or in a margin shows up here. The test of the
 * cut-out rings instead sweeps sizes and scales and collects the failures.
 */
import { expect, test } from 'vitest'
import type { PaletteSide } from './palette-edge.ts'
import type { Rect } from '../base/rect.ts'
import { RING_HOLES, RING_STYLE } from '../page/rings.ts'
import { spreadFits, spreadHalves, spreadSizeOf } from '../page/spread.ts'
import type { PageKind, Task } from '../records/types.ts'
import { glueDecision, type GlueMargin, glueMargins } from './companions.ts'
import { foldFrame, foldHeight, foldTaskOrder, nextFoldMark, unfoldFrame } from './fold.ts'
import { MORPH_EASING } from './motion.ts'
import {
  clampFrameToArea,
  defaultPageSize,
  fittedFrame,
  leastPageSize,
  pageAtSpot,
  pageSizeFor,
  settledPageShape,
  spotOf,
  unfitFrame,
} from './page-frames.ts'
import { clampRectInto, scaledRect } from './rects.ts'
import { ringsRegion } from './region.ts'
import { ringsFrame, ringsWanted } from './rings.ts'

const rect = (x: number, y: number, width: number, height: number): Rect => ({ x, y, width, height })
const screen = rect(0, 0, 1920, 1040)

/**
 * The palette's side moves the daily page by 112 pixels, from 582 to 694, but leaves its size
 * alone. In the last row the fitted frame comes from `fittedFrame` itself, so that row pins only
 * the default size.
 */
const frames: [kind: PageKind, edge: PaletteSide, fitted: Rect, opens: [number, number]][] = [
  ['daily', 'right', rect(582, 0, 664, 1040), [598, 936]],
  ['daily', 'left', rect(694, 0, 664, 1040), [598, 936]],
  ['weekly', 'right', rect(114, 31, 1580, 1009), [1466, 936]],
  ['weekly', 'top', fittedFrame(screen, 'weekly', 'top'), [1400, 894]],
]
for (const [kind, edge, fitted, [width, height]] of frames)
  test(`a ${kind} page leaves room for its rings and a palette at the ${edge}`, () => {
    expect([fittedFrame(screen, kind, edge), defaultPageSize(kind, screen, edge)]).toEqual([fitted, { width, height }])
  })

test('a frame comes back into the area, smaller where it must be', () => {
  const inside = (frame: Rect) => clampFrameToArea(frame, 'daily', 'right', screen)
  // The 18 pixels left of the page are just what the rings of a page 598 wide take up.
  expect(inside(rect(-300, 20, 598, 936))).toEqual(rect(18, 20, 598, 936))
  // Pushed back to 1210, the page ends at 1808 and leaves 112 pixels for the palette; 104 + 936 is
  // the bottom, 1040.
  expect(inside(rect(1500, 300, 598, 936))).toEqual(rect(1210, 104, 598, 936))
  // Too tall for the screen, it shrinks to 664 by 1040 round its old middle: 200 + 450 and 318 +
  // 332 are both 650.
  expect(inside(rect(200, 10, 900, 1409))).toEqual(rect(318, 0, 664, 1040))
})

test('on a small screen the whole page stays within reach', () => {
  const small = rect(0, 0, 911, 472)
  // The least size gives way to the screen: 560 rows are asked for on a large one, but only 472
  // exist here.
  const least = leastPageSize('daily', small, 'right')
  expect(least).toEqual({ width: 301, height: 472 })
  expect(pageSizeFor('daily', small, 'right')).toEqual(least)
  const { y, height } = clampFrameToArea(rect(100, 0, 358, 561), 'daily', 'right', small)
  expect([y, y + height <= 472]).toEqual([expect.toSatisfy((top: number) => top >= 0), true])
  expect(leastPageSize('daily', screen, 'right')).toEqual({ width: 358, height: 560 })
})

test('another kind of page opens round the same middle; a fitted one goes back to its frame', () => {
  // Both frames have their middle at 899 (600 + 299 and 166 + 733) and their top at 50.
  const daily = rect(600, 50, 598, 936)
  const weekly = rect(166, 50, 1466, 936)
  expect(pageAtSpot(spotOf(daily), weekly)).toEqual(weekly)
  // An odd width puts the middle on half a pixel; going there and back must not let the weekly
  // page drift.
  const odd = pageAtSpot(spotOf(weekly), { width: 597, height: 935 })
  expect(pageAtSpot(spotOf(odd), weekly)).toEqual(weekly)
  const fitted = fittedFrame(screen, 'daily', 'right')
  // `toBe` asks for the remembered frame itself, not an equal copy. Without one, the page must
  // still become narrower than the fitted frame.
  expect(unfitFrame(daily, fitted, 'daily', 'right', screen)).toBe(daily)
  expect(unfitFrame(null, fitted, 'daily', 'right', screen).width).toBeLessThan(fitted.width)
  // The width is kept and the height follows it. One pixel off, as with 936, yields null, and so
  // does a height as far off as 700.
  expect(settledPageShape(rect(0, 0, 598, 950), 'daily')).toEqual(rect(0, 0, 598, 937))
  expect([settledPageShape(rect(0, 0, 598, 936), 'daily'), settledPageShape(rect(0, 0, 598, 700), 'daily')]).toEqual([
    null,
    null,
  ])
})

test('the rings grow outward from the page and are cut where the screen ends', () => {
  const page = rect(600, 50, 598, 936)
  // The rings need 18 pixels but the window is 40 thick, so its outer 22 are clipped. The limit is
  // in device pixels: at scale 1.5, 40 / 1.5 rounds up to 27.
  expect(ringsFrame(page, 'daily', screen)).toEqual({ frame: rect(560, 50, 40, 936), clip: 22, cut: false })
  expect(ringsFrame(page, 'daily', screen, 1.5)!.frame.width).toBe(27)
  // Only 10 of the 18 pixels are on the screen, hence `cut`. The frame still reaches out to -30,
  // because its inner edge has to stay at the page.
  expect(ringsFrame({ ...page, x: 10 }, 'daily', screen)).toEqual({
    frame: rect(-30, 50, 40, 936),
    clip: 30,
    cut: true,
  })
  expect(ringsFrame({ ...page, x: 0 }, 'daily', screen)).toBeNull()
  const placement = { page, kind: 'daily', workArea: screen } as const
  expect([placement, { ...placement, covered: true }, { ...placement, morphing: true }].map(ringsWanted)).toEqual([
    true,
    false,
    false,
  ])
})

test('a folded planner stays on the screen and unfolds where its strip was taken', () => {
  // The strip never gets lower than its own 40 pixels nor, here, higher than 352. It moves left
  // and up until it ends at 1920 and 1040: 898 + 142, then 688 + 352.
  expect([10, 142, 1000].map((height) => foldFrame(rect(1800, 900, 300, 40), height, screen))).toEqual([
    rect(1620, 900, 300, 40),
    rect(1620, 898, 300, 142),
    rect(1620, 688, 300, 352),
  ])
  expect([0, 1, 12].map(foldHeight)).toEqual([82, 82, 352])
  const from = rect(-200, 50, 598, 936)
  const at = rect(0, 50, 300, 40)
  // A strip moved by 2 pixels counts as left in place, and the old frame comes back even though it
  // hangs off the screen. A move by 500 and 40 is added to it: -200 + 500 and 50 + 40.
  expect(unfoldFrame(from, at, rect(2, 50, 300, 40), [screen])).toBe(from)
  expect(unfoldFrame(from, at, rect(500, 90, 300, 40), [screen])).toEqual(rect(300, 90, 598, 936))
  // Something wider than the area keeps its width and starts at the area's left edge.
  expect(clampRectInto(rect(-5, 900, 3000, 300), screen)).toEqual(rect(0, 740, 3000, 300))
})

test('the strip lists written tasks by row and steps through the marks', () => {
  // The blank task is dropped, and the one without a row sorts ahead of row 2.
  const tasks = [{ text: 'b', row: 2 }, { text: ' ' }, { text: 'a' }] as Task[]
  expect(foldTaskOrder(tasks).map((task) => task.text)).toEqual(['a', 'b'])
  expect(([0, 1, 2, 3, 4] as const).map(nextFoldMark)).toEqual([1, 2, 3, 0, 0])
})

test('windows glide along one curve', () => {
  expect([0, 0.1, 0.25, 0.5, 0.75, 1].map((at) => Math.round(MORPH_EASING(at) * 100) / 100)).toEqual([
    0, 0.05, 0.39, 0.82, 0.97, 1,
  ])
})

test('two pages share the width; the odd pixel goes to the gutter', () => {
  // Two pages of 1277 and a gutter of 28 make 2582. At 725 the pages stay 358 wide, and the gutter
  // takes the ninth pixel.
  expect(spreadHalves({ width: 2582, height: 2000 })).toMatchObject({
    recto: { x: 1305 },
    gutter: 28,
    hinge: 1291,
    u: 1,
  })
  expect(spreadHalves({ width: 725, height: 561 })).toMatchObject({ gutter: 9, hinge: 362.5 })
  expect(spreadSizeOf({ width: 358, height: 560.69 })).toEqual({ width: 724, height: 561 })
  // A width of 723 passes although the smallest spread is 724; one pixel less does not.
  const areas = [rect(0, 0, 722, 1000), rect(0, 0, 723, 1000), rect(0, 0, 1000, 559)]
  expect(areas.map(spreadFits)).toEqual([false, true, false])
})

test('where the rings are cut out of their window, both strands of each wire reach the page at every size and scale', () => {
  const torn: string[] = []
  for (const scale of [1, 1.25, 1.5, 1.75, 2])
    for (const width of [380, 415, 498, 621]) {
      const u = width / 1277
      // The strip is as wide as its window, so the page begins at the window's right edge, `40 *
      // scale` in device pixels.
      const outline = { kind: 'daily', u, outside: 40, along: 0 } as const
      const parts = ringsRegion(outline, { width: 40, height: 2000 * u }, scale).map((part) => scaledRect(part, scale))
      const besidePage = parts.filter((part) => part.x + part.width >= 40 * scale)
      for (const { y, height } of RING_HOLES.holes('daily'))
        for (const wire of [-1, 1])
          for (const strand of [-1, 1]) {
            // Mirrors the sum in `ringsRegion`, with `along` at 0: the middle of the hole, shifted
            // to one of the twin loops and then to one of its two strands. A strand thinner than a
            // row must still own the row its middle falls in.
            const middle = (y + height / 2 + wire * RING_STYLE.twin + strand * RING_STYLE.rr) * u * scale
            if (!besidePage.some((part) => part.y <= middle && middle < part.y + part.height))
              torn.push(`${scale} ${width}`)
          }
    }
  expect(torn).toEqual([])
})

/**
 * `room` is the space a companion needs, which may be larger than the window it shows.
 */
const glued = (rect: Rect, margin: GlueMargin, room = rect) => ({ rect, room, margin })
const base = {
  main: rect(600, 50, 598, 936),
  companions: [
    glued(rect(560, 50, 40, 936), glueMargins.rings('daily')),
    glued(rect(1212, 460, 38, 128), glueMargins.palette('right'), rect(1212, 240, 90, 560)),
  ],
  workArea: screen,
  displays: [{ bounds: rect(0, 0, 1920, 1080) }, { bounds: rect(1920, 0, 1920, 1080) }],
  display: 0,
}
/**
 * In the last case the handle would end at 1212 + 620 + 38 = 1870, still on the screen, but its
 * room of 90 would end at 1922, past 1920. In the third, the planner's middle passes 1920 onto the
 * second display.
 */
const drags: [name: string, to: Rect, expected: Rect[] | string][] = [
  ['goes along', rect(500, 60, 598, 936), [rect(460, 60, 40, 936), rect(1112, 470, 38, 128)]],
  ['is placed anew when the planner changes its size', rect(600, 50, 600, 939), 'resized'],
  ['is placed anew on another screen', rect(1700, 50, 598, 936), 'other screen'],
  // Only its handle shows, but the whole palette must have room.
  ['is placed anew where the screen ends', rect(1220, 50, 598, 936), 'screen edge'],
]
for (const [name, to, expected] of drags)
  test(`a companion ${name}`, () => {
    const decision = glueDecision(base, to)
    expect(decision.glue ? decision.rects : decision.why).toEqual(expected)
  })
