// The white border of a sticker. A knife cannot turn sharply, so the cut sweeps over narrow gaps and takes loose sparkles along.
import type { PackPath } from '../pack.ts'
import { type Art, drawing, flat, layersOf, line, OUTLINE_WIDTH } from './paints.ts'
import { type Point, pointsAlong, polar } from './shapes.ts'

export const CUT_EDGE = 'E3DACF'
/** The radius of the tightest bend that the cut makes towards the art. */
const BEND = 52
const SIDES = 120
const BRIDGE = 10

/** The art on its border, which is one piece without holes. */
export function dieCut(...art: Art[]): PackPath[] {
  const outer = layersOf(art).filter((layer) => layer.outer)
  const widthOf = ({ w = 0 }: PackPath) => Math.max(w, OUTLINE_WIDTH)
  const sheet = wrapped(
    outer.flatMap((layer) => pointsAlong(layer.d).map(([x, y]) => ({ x, y, r: (widthOf(layer) - OUTLINE_WIDTH) / 2 }))),
  )
  const byWidth = new Map([[OUTLINE_WIDTH, sheet]])
  for (const layer of outer) byWidth.set(widthOf(layer), (byWidth.get(widthOf(layer)) ?? '') + layer.d)
  const border = (colour: string, wider: number) => [...byWidth].map(([w, d]) => line(d, w + wider, colour))
  return drawing(border(CUT_EDGE, 18), border('white', 15), flat(sheet, 'white'), art)
}

interface Spot {
  readonly x: number
  readonly y: number
  readonly r: number
}

/** A disc is pushed towards the middle from every side; where it touches are the corners, and its rim joins them. */
function wrapped(spots: readonly Spot[]): string {
  const middleOf = (values: number[]) => (Math.min(...values) + Math.max(...values)) / 2
  const middle: Point = [middleOf(spots.map(({ x }) => x)), middleOf(spots.map(({ y }) => y))]
  const touched = Array.from({ length: SIDES }, (_, side) => touch(spots, middle, polar(1, (360 * side) / SIDES)))
  // Where the disc only rolls along a shape, that shape's own border shows, and few corners are enough.
  const bridges = (at: number) => gapBetween(touched.at(at - 1)!, touched[at % SIDES]!) >= BRIDGE
  const corners = touched.filter((_, at) => at % 4 === 0 || bridges(at) || bridges(at + 1))
  const written = (...numbers: number[]) => numbers.map((value) => value.toFixed(1)).join(' ')
  const pieces = corners.map(([x, y], at) => {
    const [fromX, fromY] = corners.at(at - 1)!
    const [dx, dy] = [x - fromX, y - fromY]
    const gap = Math.hypot(dx, dy)
    if (gap < BRIDGE) return gap < 0.1 ? '' : `L${written(x, y)}`
    const angle = Math.asin(Math.min(0.9, gap / 2 / BEND))
    const handle = (2 / 3) * (Math.tan(angle / 2) / Math.sin(angle))
    const [along, inwards] = polar(handle, (angle * 180) / Math.PI)
    const first = written(fromX + dx * along - dy * inwards, fromY + dy * along + dx * inwards)
    return `C${first} ${written(x - dx * along - dy * inwards, y - dy * along + dx * inwards, x, y)}`
  })
  return `M${written(...corners.at(-1)!)}${pieces.join('')}Z`
}

const gapBetween = ([x, y]: Point, [toX, toY]: Point) => Math.hypot(toX - x, toY - y)

function touch(spots: readonly Spot[], [middleX, middleY]: Point, [outX, outY]: Point): Point {
  let farthest = -Infinity
  let touched = spots[0]!
  for (const spot of spots) {
    const aside = (spot.x - middleX) * outY - (spot.y - middleY) * outX
    const room = (BEND + spot.r) ** 2 - aside ** 2
    if (room < 0) continue
    const out = (spot.x - middleX) * outX + (spot.y - middleY) * outY + Math.sqrt(room)
    if (out <= farthest) continue
    farthest = out
    touched = spot
  }
  const { x, y, r } = touched
  const share = r / (BEND + r)
  return [x + (middleX + outX * farthest - x) * share, y + (middleY + outY * farthest - y) * share]
}
