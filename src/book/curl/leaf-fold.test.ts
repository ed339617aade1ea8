/*
 * Checks how a leaf of the open book folds, first as bare geometry in page space, then as the
 * outline of a whole turn. Both tests share one book, whose pages lie 6 to each side of a hinge at
 * 506.
 */
import { expect, test } from 'vitest'
import { rectXYWH } from '../../core/base/rect.ts'
import { foldGeometryAt } from './leaf-fold.ts'
import { type CurlSpreadGeometry, spreadHalfFrame, SpreadLeaf } from './spread-leaf.ts'

const geometry: CurlSpreadGeometry = {
  axis: 'vertical',
  overlaySize: { width: 1012, height: 800 },
  hinge: 506,
  halfGutter: 6,
  coil: 12,
  versoRect: rectXYWH(0, 10, 500, 780),
  rectoRect: rectXYWH(512, 10, 500, 780),
}

test.each([1, 2.4])(
  'the corner of a leaf of stiffness %s stays under the finger, and its fold out of the coil',
  (stiffness) => {
    const frame = spreadHalfFrame(geometry, 'forward', stiffness)
    for (let x = 200; x > -506; x -= 35) {
      expect(foldGeometryAt(frame, { x, y: 780 }).position(frame.K).x).toBeCloseTo(x, 3)
      const { axisPoint, normal } = foldGeometryAt(frame, { x, y: 300 }).fold
      // Solves for x where the fold line crosses height y. The line is straight, so its two ends
      // bound it, and 11.999 leaves the coil at 12 a little room for rounding.
      const foldAt = (y: number) => axisPoint.x - (normal.y / normal.x) * (y - axisPoint.y)
      expect(Math.min(foldAt(0), foldAt(780))).toBeGreaterThan(11.999)
    }
  },
)

test('a leaf covers its own page at rest and the other one when it has landed, whichever way the book lies', () => {
  const flipped = ({ x, y, width, height }: typeof geometry.versoRect) => rectXYWH(y, x, height, width)
  const lying: CurlSpreadGeometry = {
    ...geometry,
    axis: 'horizontal',
    overlaySize: { width: 800, height: 1012 },
    versoRect: flipped(geometry.versoRect),
    rectoRect: flipped(geometry.rectoRect),
  }
  for (const book of [geometry, lying]) {
    const covered = (progress: number) => {
      const { outline } = SpreadLeaf.turn({ geometry: book, direction: 'backward', holdTop: true }, progress).lifted()
      const [xs, ys] = [outline.map(({ x }) => Math.round(x)), outline.map(({ y }) => Math.round(y))]
      // Math.round can give -0, which toEqual tells apart from 0, so Math.abs drops the sign.
      const [x, y] = [Math.abs(Math.min(...xs)), Math.abs(Math.min(...ys))]
      return rectXYWH(x, y, Math.max(...xs) - x, Math.max(...ys) - y)
    }
    // Turning backward, the leaf starts on the verso and lands on the recto.
    expect([covered(0), covered(1)]).toEqual([book.versoRect, book.rectoRect])
  }
})
