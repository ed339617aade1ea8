// A wash of watercolour as it dries: pale where the brush was full of water, and dark along every edge, where the pigment settles.
import type { Size } from '../base/rect.ts'
import { hexToHsv, hsvToHex } from './colours.ts'

type Next = () => number
type Point = readonly [x: number, y: number]

/** How far the wash keeps from the edge of the paper. */
const MARGIN = 34
const STEP = 26
const RIM = [5, 12, 20, 30, 42, 56, 74, 96]

/** The marks of one wash over a paper of that size. `next` answers numbers from 0 to 1, the same for every drawing. */
export function washMarks(dye: string, { width, height }: Size, next: Next): string {
  const [hue, saturation, value] = hexToHsv(dye)
  const deep = hsvToHex([hue, Math.min(1, saturation * 1.7), value * 0.8])
  const body = smooth(edgeOf(width, height, next))
  const strokes = Array.from({ length: 5 }, (_, at) => stroke((at + 0.2 + 0.5 * next()) / 5, { width, height }, next))
  const pools = Array.from({ length: 8 }, (_, at) => {
    const [x, y] = [next() * width, next() * height]
    const reach = 240 + next() * 420
    return `<ellipse cx="${x | 0}" cy="${y | 0}" rx="${reach | 0}" ry="${(reach * (0.35 + 0.4 * next())) | 0}" fill="url(#${at % 2 ? 'pool' : 'water'})"/>`
  })
  const blooms = [
    [0.9, 0.13, 0.26],
    [0.12, 0.78, 0.32],
  ].map(([x, y, reach]) => bloom([x! * width, y! * height], reach! * Math.min(width, height), next))
  const rims = RIM.map((wide, at) => `<path d="${body}" stroke-width="${wide}" stroke-opacity="${at ? 0.045 : 0.4}"/>`)
  return (
    `<clipPath id="wash"><path d="${body}"/></clipPath>` +
    fade('pool', deep, 0.26) +
    fade('water', 'FFFFFF', 0.36) +
    `<g clip-path="url(#wash)"><path d="${body}" fill="#${dye}" fill-opacity=".6"/>${pools.join('')}` +
    `<g fill="#${deep}" fill-opacity=".075" stroke="#${deep}" stroke-opacity=".1" stroke-width="2.4">${strokes.join('')}</g>` +
    `<g stroke="#${deep}" stroke-linejoin="round">${blooms.join('')}<g fill="none">${rims.join('')}</g></g></g>`
  )
}

const fade = (id: string, colour: string, opacity: number) =>
  `<radialGradient id="${id}"><stop stop-color="#${colour}" stop-opacity="${opacity}"/><stop offset=".5" stop-color="#${colour}" stop-opacity="${opacity * 0.55}"/><stop offset="1" stop-color="#${colour}" stop-opacity="0"/></radialGradient>`

/** One way of the brush across the paper. */
function stroke(middle: number, { width, height }: Size, next: Next): string {
  const [over, under] = [waves(next, [1, 2, 5, 11, 23], 0.6), waves(next, [1, 3, 6, 13, 29], 0.6)]
  const half = height * (0.07 + 0.06 * next())
  const count = Math.round(width / 34)
  const side = (wave: (angle: number) => number, y: number) =>
    Array.from({ length: count + 1 }, (_, at): Point => [
      -40 + ((width + 80) * at) / count,
      middle * height + y + 0.5 * half * wave((2.6 * at) / count),
    ])
  return `<path d="${smooth([...side(over, -half), ...side(under, half).toReversed()])}"/>`
}

/** Water that ran back into the drying paint: it pushed the pigment ahead of it into a ragged rim. */
function bloom([x, y]: Point, reach: number, next: Next): string {
  const [slow, ragged] = [waves(next, [2, 3, 5], 0.8), waves(next, [11, 17, 29, 47], 0.85)]
  const count = Math.round(reach / 2)
  const rim = (share: number) =>
    smooth(
      Array.from({ length: count }, (_, at): Point => {
        const angle = (2 * Math.PI * at) / count
        const radius = share * reach * (1 + 0.3 * slow(angle) + 0.07 * Math.abs(ragged(angle)))
        return [x + radius * Math.cos(angle), y + 0.8 * radius * Math.sin(angle)]
      }),
    )
  const outer = rim(1)
  return (
    `<path d="${outer}" fill="url(#water)" stroke-width="2.4" stroke-opacity=".15"/>` +
    `<path d="${outer}" fill="none" stroke-width="12" stroke-opacity=".05"/><path d="${outer}" fill="none" stroke-width="26" stroke-opacity=".035"/>` +
    `<path d="${rim(0.72)}" fill="#fff" fill-opacity=".1" stroke-width="2" stroke-opacity=".07"/>`
  )
}

/** Round the paper, with the unsteady hand of a large brush, which cuts the corners. */
function edgeOf(width: number, height: number, next: Next): Point[] {
  const slow = waves(next, [3, 5, 8, 13], 0.75)
  const quick = waves(next, [37, 61, 97], 0.8)
  const corners: Point[] = [
    [0, 0],
    [width, 0],
    [width, height],
    [0, height],
  ]
  return corners.flatMap(([x, y], side) => {
    const [toX, toY] = corners[(side + 1) % 4]!
    const length = Math.abs(toX - x) + Math.abs(toY - y)
    const [alongX, alongY] = [(toX - x) / length, (toY - y) / length]
    const count = Math.round((length - 4 * MARGIN) / STEP)
    return Array.from({ length: count + 1 }, (_, at): Point => {
      const way = 2 * MARGIN + ((length - 4 * MARGIN) * at) / count
      const angle = (Math.PI / 2) * (side + way / length)
      const inwards = MARGIN + 15 * slow(angle) + 5 * quick(angle)
      return [x + way * alongX - inwards * alongY, y + way * alongY + inwards * alongX]
    })
  })
}

/** A sum of waves round a circle, between -1 and 1; each next one is weaker by `fall`. */
function waves(next: Next, counts: readonly number[], fall: number): (angle: number) => number {
  const all = counts.map((count, at) => ({ count, phase: next() * 2 * Math.PI, weight: fall ** at }))
  const sum = all.reduce((total, { weight }) => total + weight, 0)
  return (angle) =>
    all.reduce((value, { count, phase, weight }) => value + weight * Math.sin(count * angle + phase), 0) / sum
}

/** A closed line that bends at each point, and passes between them. */
function smooth(points: readonly Point[]): string {
  const between = ([x, y]: Point, [toX, toY]: Point) => `${((x + toX) / 2).toFixed(1)} ${((y + toY) / 2).toFixed(1)}`
  const bends = points.map(
    (point, at) =>
      `Q${point[0].toFixed(1)} ${point[1].toFixed(1)} ${between(point, points[(at + 1) % points.length]!)}`,
  )
  return `M${between(points.at(-1)!, points[0]!)}${bends.join('')}Z`
}
