// A potted tree, grown from a seed, and the shade of its leaves.
import { clamp } from '../../base/numbers.ts'
import { mulberry32 } from '../../base/random.ts'
import { remembered } from '../../base/produce.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { penumbraAt, softStep } from './edges.ts'
import type { LeavesGobo } from './rigs.ts'

/** A leaf or a piece of twig, lying level: its middle, half its length and width, and its heading in radians. */
export interface LeafEllipse {
  readonly x: number
  readonly y: number
  readonly z: number
  readonly l: number
  readonly b: number
  readonly a: number
}

/** The order of the draws is the shape of the tree. */
export const leafEllipses = remembered(
  ({ at, crown, radius, twigs, seed, leaf }: LeavesGobo): readonly LeafEllipse[] => {
    const random = mulberry32(seed)
    const around = (span: number) => (random() - 0.5) * span
    const parts: LeafEllipse[] = []
    for (let twig = 0; twig < twigs; twig++) {
      const heading = 2 * Math.PI * random()
      const slope = around(0.9)
      const length = radius * (0.7 + 0.5 * random())
      const base = {
        x: at[0] + Math.cos(heading) * radius * 0.25 * random(),
        y: at[1] + Math.sin(heading) * radius * 0.25 * random(),
        z: (crown[0] + crown[1]) / 2 + (crown[1] - crown[0]) * around(0.6),
      }
      const segments = 7 + Math.floor(7 * random())
      const curl = around(0.9)
      for (let segment = 1, last = base; segment <= segments; segment++) {
        const grown = segment / segments
        const turn = heading + curl * grown ** 2
        const x = base.x + Math.cos(turn) * length * grown
        const y = base.y + Math.sin(turn) * length * grown
        const z = clamp(base.z + slope * length * grown, ...crown)
        parts.push({
          x: (x + last.x) / 2,
          y: (y + last.y) / 2,
          z: (z + last.z) / 2,
          l: Math.hypot(x - last.x, y - last.y) / 2 + 0.2,
          b: 0.22 * (1 - 0.6 * grown) + 0.06,
          a: Math.atan2(y - last.y, x - last.x),
        })
        for (let left = 1 + Math.floor(random() * (2 + 3 * grown)); left > 0; left--) {
          const a = turn + around(2.6)
          const l = (leaf[0] / 2) * (0.7 + 0.55 * random())
          const b = (leaf[1] / 2) * (0.8 + 0.4 * random()) * (0.65 + 0.35 * random())
          const jitter = around(2.5)
          parts.push({
            x: x + Math.cos(a) * l * 0.9 + jitter,
            y: y + Math.sin(a) * l * 0.9 - jitter,
            z: z + around(6),
            l,
            b,
            a,
          })
        }
        last = { x, y, z }
      }
    }
    return parts
  },
)

const CELL_CM = 4
/** No penumbra reaches further beyond a leaf. */
const REACH_CM = 3
const cellOf = (column: number, row: number) => column * 0x1000 + row

/** The share of the light from `toLight` that passes the tree at a point. */
export function leavesShade(gobo: LeavesGobo, toLight: Vector3, spread: number): (point: Vector3) => number {
  // Slid along the light, all points under a leaf meet the desk in one spot. Sorted by that spot, a point asks few leaves.
  const [slideX, slideY] = [toLight[0] / toLight[2], toLight[1] / toLight[2]]
  const cells = new Map<number, (LeafEllipse & { cos: number; sin: number })[]>()
  for (const leaf of leafEllipses(gobo)) {
    const shadow = {
      ...leaf,
      x: leaf.x - leaf.z * slideX,
      y: leaf.y - leaf.z * slideY,
      cos: Math.cos(leaf.a),
      sin: Math.sin(leaf.a),
    }
    const reach = leaf.l + REACH_CM
    for (let column = Math.floor((shadow.x - reach) / CELL_CM); column * CELL_CM <= shadow.x + reach; column++)
      for (let row = Math.floor((shadow.y - reach) / CELL_CM); row * CELL_CM <= shadow.y + reach; row++)
        cells.set(cellOf(column, row), [...(cells.get(cellOf(column, row)) ?? []), shadow])
  }
  return (point) => {
    const x = point[0] - point[2] * slideX
    const y = point[1] - point[2] * slideY
    let passes = 1
    for (const leaf of cells.get(cellOf(Math.floor(x / CELL_CM), Math.floor(y / CELL_CM))) ?? []) {
      if (leaf.z <= point[2]) continue
      const lengthwise = ((x - leaf.x) * leaf.cos + (y - leaf.y) * leaf.sin) / leaf.l
      const across = ((y - leaf.y) * leaf.cos - (x - leaf.x) * leaf.sin) / leaf.b
      const outside = (Math.sqrt(lengthwise * lengthwise + across * across) - 1) * leaf.b
      passes *= 1 - gobo.opacity * (1 - softStep(outside, penumbraAt((leaf.z - point[2]) / toLight[2], spread)))
    }
    return passes
  }
}
