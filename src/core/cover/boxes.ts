// The boxes of a cover's layers: where their corners lie, and how a hand resizes, turns and moves them.
import { clamp } from '../base/numbers.ts'
import type { Point, Size } from '../base/rect.ts'
import { roundHalfAway as round } from '../base/text.ts'
import { thousandths } from '../page/regions.ts'
import { COVER_SIZE, coverLimits } from './tables.ts'

/** The point is the centre; `r` is in degrees, clockwise. */
export interface LayerBox extends Point {
  readonly w: number
  readonly h: number
  readonly r: number
}

export type Corner = 'tl' | 'tr' | 'br' | 'bl'
export type Edge = 't' | 'r' | 'b' | 'l'

/** The way from the centre to each handle. */
const ways: Readonly<Record<Corner | Edge, readonly [x: number, y: number]>> = {
  tl: [-1, -1],
  tr: [1, -1],
  br: [1, 1],
  bl: [-1, 1],
  t: [0, -1],
  r: [1, 0],
  b: [0, 1],
  l: [-1, 0],
}

export const radians = (degrees: number): number => (degrees * Math.PI) / 180

/** Whole degrees above -180, up to 180. */
export function normAngle(degrees: number): number {
  const turn = ((round(degrees) % 360) + 360) % 360
  return turn > 180 ? turn - 360 : turn
}

export const roundWithin = (value: number, [least, most]: readonly [number, number]): number =>
  clamp(round(value), least, most)

export const clampToCover = ({ x, y }: Point): Point => ({
  x: roundWithin(x, [0, COVER_SIZE.width]),
  y: roundWithin(y, [0, COVER_SIZE.height]),
})

export const isOnCover = ({ x, y }: Point): boolean =>
  x >= 0 && y >= 0 && x <= COVER_SIZE.width && y <= COVER_SIZE.height

export function turnedBy({ x, y }: Point, degrees: number): Point {
  const [cos, sin] = [Math.cos(radians(degrees)), Math.sin(radians(degrees))]
  return { x: x * cos - y * sin, y: x * sin + y * cos }
}

export const toBoxFrame = (box: LayerBox, { x, y }: Point): Point => turnedBy({ x: x - box.x, y: y - box.y }, -box.r)

function fromBoxFrame(box: LayerBox, point: Point): Point {
  const { x, y } = turnedBy(point, box.r)
  return { x: box.x + x, y: box.y + y }
}

export function handlePoint(box: LayerBox, handle: Corner | Edge): Point {
  const [x, y] = ways[handle]
  return fromBoxFrame(box, { x: (x * box.w) / 2, y: (y * box.h) / 2 })
}

export function boxBounds({ x, y, w, h, r }: LayerBox) {
  const [cos, sin] = [Math.abs(Math.cos(radians(r))), Math.abs(Math.sin(radians(r)))]
  const [across, down] = [(w * cos + h * sin) / 2, (w * sin + h * cos) / 2]
  return { x0: x - across, y0: y - down, x1: x + across, y1: y + down }
}

export function boxHolds(box: LayerBox, point: Point, slop = 0): boolean {
  const { x, y } = toBoxFrame(box, point)
  return Math.abs(x) <= box.w / 2 + slop && Math.abs(y) <= box.h / 2 + slop
}

/** Both sides by one factor; where they cannot both be within the limits, the lower limit wins. */
function sidesInRatio(w: number, h: number): Pick<LayerBox, 'w' | 'h'> {
  const [least, most] = coverLimits.box
  const up = least / Math.min(w, h)
  const factor = up > 1 ? up : Math.min(most / Math.max(w, h), 1)
  return { w: round(w * factor), h: round(h * factor) }
}

export function scaleBox(box: LayerBox, factor: number): LayerBox {
  const { w, h } = sidesInRatio(box.w * factor, box.h * factor)
  return { ...box, w: Math.max(w, coverLimits.box[0]), h: Math.max(h, coverLimits.box[0]) }
}

/** What lies opposite the handle stays where it is. Only a corner can keep the ratio. */
export function resizeByHandle(box: LayerBox, handle: Corner | Edge, pointer: Point, keepRatio = false): LayerBox {
  const [sx, sy] = ways[handle]
  const own = toBoxFrame(box, pointer)
  const asked = { w: Math.max(1, own.x * sx + box.w / 2), h: Math.max(1, own.y * sy + box.h / 2) }
  const factor = Math.max(asked.w / box.w, asked.h / box.h)
  const { w, h } =
    keepRatio && sx && sy
      ? sidesInRatio(box.w * factor, box.h * factor)
      : { w: sx ? roundWithin(asked.w, coverLimits.box) : box.w, h: sy ? roundWithin(asked.h, coverLimits.box) : box.h }
  const centre = fromBoxFrame(box, { x: (sx * (w - box.w)) / 2, y: (sy * (h - box.h)) / 2 })
  return { ...clampToCover(centre), w, h, r: box.r }
}

export const ANGLE_STEP = 15
const SQUARE_WITHIN = 4

/** 0 is straight above the centre. */
export function angleFromPointer(centre: Point, pointer: Point, inSteps: boolean): number {
  const angle = (Math.atan2(pointer.x - centre.x, centre.y - pointer.y) * 180) / Math.PI
  if (inSteps) return normAngle(round(angle / ANGLE_STEP) * ANGLE_STEP)
  const square = round(angle / 90) * 90
  return normAngle(Math.abs(angle - square) <= SQUARE_WITHIN ? square : angle)
}

export interface SnappedPoint extends Point {
  /** The lines that it was drawn to. */
  readonly gx: number | null
  readonly gy: number | null
}

const pageLines = { x: [COVER_SIZE.width / 2, 101, 1181], y: [COVER_SIZE.height / 2, 200, 1780] }

/** The lines of the page and of the other boxes. They hold for a whole drag. */
export function snapLines(others: readonly LayerBox[]): Record<'x' | 'y', readonly number[]> {
  const all = others.map((box) => ({ ...box, ...boxBounds(box) }))
  return {
    x: [...pageLines.x, ...all.flatMap(({ x0, x, x1 }) => [x0, x, x1])],
    y: [...pageLines.y, ...all.flatMap(({ y0, y, y1 }) => [y0, y, y1])],
  }
}

export function snapBoxMove(box: LayerBox, lines: ReturnType<typeof snapLines>, within: number): SnappedPoint {
  const { x0, x1, y0, y1 } = boxBounds(box)
  const across = nearestLine([box.x, x0, x1], lines.x, within)
  const down = nearestLine([box.y, y0, y1], lines.y, within)
  return { x: round(box.x + across.by), y: round(box.y + down.by), gx: across.line, gy: down.line }
}

/** The first point wins a tie: it is the centre. */
function nearestLine(points: readonly number[], lines: readonly number[], within: number) {
  let best: { by: number; line: number | null } = { by: 0, line: null }
  for (const point of points)
    for (const line of lines) {
      const distance = Math.abs(line - point)
      if (distance <= within && (best.line === null || distance < Math.abs(best.by) - 1e-9))
        best = { by: line - point, line: thousandths(line) }
    }
  return best
}

const handleAngles = { r: 0, l: 0, tl: 45, br: 45, t: 90, b: 90, tr: 135, bl: 135 }

export function resizeCursor(handle: Corner | Edge, degrees: number): string {
  const eighth = Math.floor(((((handleAngles[handle] + degrees + 22.5) % 180) + 180) % 180) / 45)
  return `${['ew', 'nwse', 'ns', 'nesw'][eighth]}-resize`
}

/** The upright design in the middle of a page. */
export function fitPortrait({ width, height }: Size): { s: number; dx: number; dy: number } {
  const s = Math.min(width / COVER_SIZE.width, height / COVER_SIZE.height)
  return { s, dx: (width - COVER_SIZE.width * s) / 2, dy: (height - COVER_SIZE.height * s) / 2 }
}
