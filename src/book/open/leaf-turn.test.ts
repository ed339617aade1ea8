/*
 * Checks the arithmetic of a turning leaf with round numbers worked out by hand, then the springs
 * of a page slot and the mapping between window positions and leaves. The cases share one drag and
 * vary single fields of it; nothing is rendered.
 */
import { expect, test } from 'vitest'
import { leafToPos, posToLeaf } from './leaf-position.ts'
import {
  angleFromProgress,
  dragProgress,
  dragTravel,
  type LeafDrag,
  leafTransforms,
  offsetClipPath,
  progressFromAngle,
  projectLeafOutline,
  releaseCommits,
  settleSeconds,
  turnEase,
  turnShading,
} from './leaf-turn.ts'
import { springKeyframes, springSlotFrames, SPRING_SOFT } from './slot-springs.ts'

const drag: LeafDrag = { book: 'h', axis: 'x', start: 600, now: 600, hinge: 500, leaf: 600, across: 900 }

test('a leaf follows the drag, over the hinge or along it', () => {
  // Over the hinge the travel is twice the way from start to hinge, but at least the leaf: 2 * 100
  // gives way to 600, 2 * 400 stays 800. Along it, it is 0.9 * 900 = 810.
  expect([dragTravel(drag), dragTravel({ ...drag, start: 900 }), dragTravel({ ...drag, axis: 'y' })]).toEqual([
    600, 800, 810,
  ])
  // Moving 300 of 600 to the left is half a forward turn; for a backward one it counts as -0.5 and
  // is clamped to 0.
  expect([dragProgress({ ...drag, now: 300 }, 1), dragProgress({ ...drag, now: 300 }, -1)]).toEqual([0.5, 0])
})

test.each([
  [0.3, 0, false],
  [0.3, 0.3, true],
  [0.4, 0.1, true],
  [0.9, -0.2, false],
])('let go at %s with a fling of %s it lands: %s', (progress, fling, lands) => {
  // The velocity is built so that releaseCommits gets the row's fling back. 0.4 + 0.5 * 0.1 just
  // reaches 0.45, while -0.2 passes 0.14 and decides against 0.9.
  expect(releaseCommits(progress, (-fling * 600) / 120, 600, 1)).toBe(lands)
})

test('progress and angle are two ways to say the same', () => {
  expect([-1, 0.5, 2].map((progress) => Math.round(angleFromProgress(progress)))).toEqual([0, 90, 180])
  for (const progress of [0.1, 0.5, 0.8])
    expect(progressFromAngle(angleFromProgress(progress))).toBeCloseTo(progress, 9)
  // The bare formula would give about 0.004 s for the last thousandth, so the floor of 0.14 s
  // holds.
  expect([turnEase(-1), turnEase(2), settleSeconds(0.999, 1)]).toEqual([0, 1, 0.14])
})

test('both sides of a leaf meet, and it lies flat at its ends', () => {
  expect(leafTransforms('h', 1, 30, 2760)).toEqual({
    front: 'perspective(2760.0px) rotateY(-30.000deg)',
    back: 'perspective(2760.0px) rotateY(150.000deg)',
  })
  const page = { x: 500, y: 0, width: 600, height: 900 }
  // At 180 degrees a corner 20 right of the hinge is seen 20 left of it. The sine of pi is not
  // exactly 0 in floating point, hence closeTo.
  const [corner] = projectLeafOutline('h', 180, 2760, { x: 500, y: 450 }, { ...page, x: 520 })
  expect(corner).toEqual({ x: expect.closeTo(480, 6), y: expect.closeTo(0, 6) })
  expect([0, 180].map((angle) => turnShading(angle).cast)).toEqual([0, expect.closeTo(0, 9)])
  expect(offsetClipPath([], { x: 0, y: 0 })).toBe('')
})

test('a page springs to its new place and rests there', () => {
  const { values, duration } = springKeyframes(SPRING_SOFT)
  expect([values[0], values.at(-1), duration <= 1600]).toEqual([1, 0, true])
  const [from, to] = [
    { x: 0, y: 0, width: 100, height: 200 },
    { x: 50, y: 10, width: 200, height: 400 },
  ]
  const { frames } = springSlotFrames(from, to, SPRING_SOFT, 0)
  // The first frame has scale 0.5 because the old slot is 100 wide and the new one 200.
  expect([frames[0], frames.at(-1)]).toEqual([
    { offset: 0, transform: 'translate(-25px, -5px) scale(0.5)', opacity: 0 },
    { offset: 1, transform: 'translate(0px, 0px) scale(1)', opacity: 1 },
  ])
})

test('pages of the window stand on leaves of the book', () => {
  const book = { id: 'B', start: '2026-01-01T00:00:00Z', end: '2026-12-31T00:00:00Z' }
  const day = { kind: 'daily', day: '2026-01-05', week: '2026-01-05', front: null } as const
  const leaf = posToLeaf(day, book)!
  expect([leaf, leafToPos(leaf, day, book)]).toEqual([{ type: 'dated', index: 4 }, day])
  expect(posToLeaf({ ...day, front: 'cover' }, book)).toEqual({ type: 'cover' })
  // A leaf without a page hands back the very object it was given, which toBe checks by identity.
  expect(leafToPos({ type: 'insideBack' }, day, book)).toBe(day)
})
