/*
 * Checks that the tilt's camera, its matrices and its pinch gestures agree with each other, mostly
 * for one upright phone view with one paper on it. Poses come from the camera at a given progress,
 * from 0 for flat to 1 for the full tilt, and are then compared with the matrix, the projected
 * corners and the rays. The bottom reserve is state shared through the camera module, so it is set
 * before a pose is taken and cleared after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { rectXYWH } from '../base/rect.ts'
import { shelfLayoutTouch } from '../shelf/touch-layout.ts'
import { mixDeskColour } from './mix-colour.ts'
import {
  deskLightDirection,
  deskPointCm,
  deskWorldRect,
  insideQuad,
  setDeskBottomReserve,
  tiltCamera,
} from './tilt-camera.ts'
import { pinchBack, pinchDecision, type TiltEnd, tiltDuration } from './tilt-pinch.ts'
import { cssTransform3d, invertMatrix4, matrix3dOf, multiplyMatrix4, poseMatrix } from './tilt-transform.ts'

const view = { width: 390, height: 844 }
const paper = rectXYWH(20, 100, 350, 548)
const poseAt = (p: number) => tiltCamera({ view, paper, p })

afterEach(() => setDeskBottomReserve(0))

test('the tilted paper lands on its line, or above the band at the bottom', () => {
  expect(poseAt(1).quad.map(({ y }) => Math.round(y * 10) / 10)).toEqual([675.2, 675.2, 838.4, 838.4])
  setDeskBottomReserve(62)
  // The reserve of 62 lifts the lower edge from 838.4 to 782.
  expect(poseAt(1).quad[2].y).toBeCloseTo(844 - 62)
  expect(poseAt(1).sceneDy).toBeCloseTo(0)
})

test('a day on a lying phone leaves the shelf room for a row of books', () => {
  const lying = { width: 844, height: 390 }
  setDeskBottomReserve(49)
  const { quad } = tiltCamera({ view: lying, paper: rectXYWH(0, 0, 305, 478), p: 1 })
  const insets = { top: 0, right: 47, bottom: 21, left: 47 }
  const { shelf, pad, header, rowH } = shelfLayoutTouch({ view: lying, insets, books: 2, paperTop: quad[0].y })
  expect(shelf.height).toBeGreaterThanOrEqual(2 * pad + header + rowH)
})

test('a flat paper has no transform, and neither has the backdrop at full tilt or without a size', () => {
  expect(cssTransform3d(poseAt(0), view)).toBe('')
  expect(poseAt(0).horizonY).toBeUndefined()
  expect(matrix3dOf({ view, paper, p: 1 })).toBe('')
  // Without a size the result has to be an empty string, not a matrix with NaN in it.
  expect(matrix3dOf({ view: { width: 0, height: 0 }, paper: rectXYWH(0, 0, 0, 0), p: 0.5 })).toBe('')
  expect(matrix3dOf({ view, paper, p: 0.5 })).toMatch(/^matrix3d\(/)
})

test.each([0.2, 0.7, 1])('at progress %d the matrix, the corners and the rays tell of the same camera', (p) => {
  const pose = poseAt(p)
  const matrix = poseMatrix(pose, view)
  // The corner has z = 0 and w = 1, so the third column drops out and the fourth is added as it
  // is. Dividing by w then gives the place on the screen.
  const [x, y, , w] = [0, 1, 2, 3].map((row) => matrix[row]! * paper.x + matrix[4 + row]! * paper.y + matrix[12 + row]!)
  expect(x! / w!).toBeCloseTo(pose.quad[0].x)
  expect(y! / w!).toBeCloseTo(pose.quad[0].y)
  // Of sixteen entries, those at 0, 5, 10 and 15 are the diagonal, which is 1 in an identity.
  multiplyMatrix4(matrix, invertMatrix4(matrix)!).forEach((value, at) => expect(value).toBeCloseTo(at % 5 ? 0 : 1))

  const eye = deskPointCm(pose, view, paper)
  const ray = deskLightDirection(pose, view, pose.quad[0].x, pose.quad[0].y)
  // Follows the ray from the eye to where its third coordinate is zero, the plane of the desk;
  // there the corner lies 10.5 above the paper's centre.
  expect(eye[1] - (eye[2] / ray[2]) * ray[1]).toBeCloseTo(-10.5)
  expect([insideQuad(pose.quad[0], pose.quad), insideQuad({ x: 0, y: 0 }, pose.quad)]).toEqual([true, false])
})

test('the desk reaches beyond the view at the smallest zoom', () => {
  // The paper's centre is (195, 374). At zoom 0.5 half the view covers 195 / 0.5 = 390 across and
  // 422 / 0.5 = 844 down, and the desk must reach past both.
  const world = deskWorldRect({ view, paper, zMin: 0.5 })
  expect(world.x).toBeLessThan(195 - 390)
  expect(world.y + world.height).toBeGreaterThan(374 + 844)
})

const releases: [from: TiltEnd, p: number, rate: number, to: TiltEnd][] = [
  ['desk', 0.35, 0, 'forward'],
  ['desk', 0.2, -2, 'forward'],
  ['desk', 0.05, -5, 'desk'],
  ['forward', 0.65, 0, 'desk'],
  ['forward', 0.8, 2, 'desk'],
  ['forward', 0.95, 5, 'forward'],
]
test.each(releases)('a pinch from %s let go at %d with the speed %d ends in %s', (from, p, rate, to) =>
  expect(pinchDecision({ from, p, rate })).toBe(to),
)

test('spreading brings the paper back before it zooms, and the rest of a tilt takes its share of the time', () => {
  // Spreading by 1.5 uses up the tilt; at 3 the remaining factor of 2 doubles the zoom from 0.5 to
  // 1.
  expect([1, 1.5, 3].map((scale) => pinchBack({ scale, zMin: 0.5 }))).toEqual([
    { p: 1, z: 0.5 },
    { p: 0, z: 0.5 },
    { p: 0, z: 1 },
  ])
  expect([tiltDuration(0.9, 1), tiltDuration(0.5, 0)]).toEqual([200, 300])
})

test('colours mix with their alpha', () => {
  expect(mixDeskColour('#C9C6BF', 0, 0.45)).toBe('#C9C6BF73')
  // Each channel mixes by itself, alpha included: halfway from 0 to FF is 80, and a colour without
  // alpha digits counts as opaque.
  expect(mixDeskColour(['#000000', '#FF204000'], 0.5)).toBe('#80102080')
})
