// A pose of the tilt as the transforms of the paper and of the backdrop. Both turn about the view's top left corner.
import { degToRad } from '../base/numbers.ts'
import type { Size } from '../base/rect.ts'
import { DESK_VIEW } from './desk-view.ts'
import { deskAhead, tiltCamera, type TiltPose, type TiltStage } from './tilt-camera.ts'

/** Sixteen numbers, column by column. */
export type Matrix4 = readonly number[]

/** Goes in front of the paper's own transform. */
export function cssTransform3d({ theta, d, slide, dx, dy }: TiltPose, { width, height }: Size): string {
  // Offsets under 1e-9 count as none, so floating point noise does not give a flat paper a
  // transform.
  if (theta <= 0 && [slide, dx, dy].every((value) => Math.abs(value) < 1e-9)) return ''
  const n = (value: number) => Math.round(value * 1000) / 1000
  const move = (x: number, y: number) => `translate(${n(x)}px, ${n(y)}px)`
  const tilt = `perspective(${n(d)}px) rotateX(${n(theta)}deg)`
  // CSS applies these from right to left: the paper shifts by dx and dy, the middle of the view's
  // bottom edge goes to the origin, the tilt turns about it, then it goes back and slides. In a
  // view of 390 by 844 that pivot is (195, 844).
  return `translateY(${n(slide)}px) ${move(width / 2, height)} ${tilt} ${move(-width / 2, -height)} ${move(dx, dy)}`
}

/**
 * The chain of cssTransform3d without its rounding, with slide and dx, dy folded into the outer
 * translations. The perspective makes w = 1 - z / d, and a positive tilt gives points above the
 * pivot a negative z, so they shrink.
 */
export function poseMatrix({ theta, d, slide, dx, dy }: TiltPose, { width, height }: Size): Matrix4 {
  const [sin, cos] = [Math.sin(degToRad(theta)), Math.cos(degToRad(theta))]
  return [
    translation(width / 2, height + slide),
    [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, -1 / d, 0, 0, 0, 1],
    [1, 0, 0, 0, 0, cos, sin, 0, 0, -sin, cos, 0, 0, 0, 0, 1],
    translation(dx - width / 2, dy - height),
  ].reduce(multiplyMatrix4)
}

/** Makes the backdrop, which is painted for the full tilt, follow the desk on its way there. Empty where it cannot. */
export function matrix3dOf({ p, farCm, ...stage }: TiltStage & { p: number; farCm?: number | undefined }): string {
  if (p >= 1) return ''
  const { view, paper, pageH = paper.height } = stage
  const full = tiltCamera({ ...stage, p: 1 })
  const atFull = poseMatrix(full, view)
  const far =
    farCm === undefined ? deskAhead(view, paper, pageH) : (-farCm * pageH) / DESK_VIEW.pageCm - paper.height / 2
  const reference = multiplyMatrix4(atFull, translation(view.width / 2 - full.dx, paper.y - far))
  const back = invertMatrix4(atFull)
  // The negated comparison also catches NaN. A w at or below zero would put the reference point
  // level with the eye or behind it.
  if (!(reference[15]! > 1e-9) || !back) return ''
  const depth = translation(0, 0, reference[14]! / reference[15]!)
  // From right to left: the flat backdrop moves to the depth of the reference point, the full tilt
  // is undone, and the pose at p is applied. At p = 1 the last two would cancel out.
  const matrix = [poseMatrix(tiltCamera({ ...stage, p }), view), back, depth].reduce(multiplyMatrix4)
  if (!matrix.every(Number.isFinite)) return ''
  return `matrix3d(${matrix.map((value) => Number(value.toPrecision(9))).join(', ')})`
}

const translation = (x: number, y: number, z = 0): Matrix4 => [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1]
const FOUR = [0, 1, 2, 3]

export const multiplyMatrix4 = (a: Matrix4, b: Matrix4): Matrix4 =>
  FOUR.flatMap((column) => FOUR.map((row) => FOUR.reduce((sum, k) => sum + a[4 * k + row]! * b[4 * column + k]!, 0)))

/**
 * Gauss-Jordan elimination with the identity beside the matrix; null where the best pivot is below
 * 1e-12 or NaN.
 */
export function invertMatrix4(matrix: Matrix4): Matrix4 | null {
  const rows = FOUR.map((row) => [...FOUR.map((k) => matrix[4 * k + row]!), ...FOUR.map((k) => Number(k === row))])
  for (const column of FOUR) {
    const size = (row: number) => Math.abs(rows[row]![column]!)
    const best = FOUR.slice(column).reduce((a, b) => (size(b) > size(a) ? b : a))
    if (!(size(best) >= 1e-12)) return null
    const pivot = rows[best]!.map((value, _, row) => value / row[column]!)
    rows[best] = rows[column]!
    for (const row of FOUR)
      rows[row] = row === column ? pivot : rows[row]!.map((value, k, old) => value - old[column]! * pivot[k]!)
  }
  return FOUR.flatMap((column) => FOUR.map((row) => rows[row]![4 + column]!))
}
