// The room that strokes take, and how a group is moved and scaled inside its place. All in ink units.
import { remembered } from '../base/produce.ts'
import { thousandths } from '../page/regions.ts'
import type { InkPoint, InkStroke } from './codec.ts'
import { InkLimits } from './limits.ts'

export interface InkFrame {
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
}

/** The origin of a group and its scale in thousandths. */
export interface InkPlacement {
  readonly x: number
  readonly y: number
  readonly s: number
}

const { quarter, scale: SCALE } = InkLimits

export function frameAround(points: readonly InkPoint[], margin = 0): InkFrame {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const [x, y] of points) {
    left = Math.min(left, x)
    top = Math.min(top, y)
    right = Math.max(right, x)
    bottom = Math.max(bottom, y)
  }
  return points.length ? grownFrame({ x: left, y: top, w: right - left, h: bottom - top }, margin) : NO_FRAME
}

const NO_FRAME: InkFrame = { x: 0, y: 0, w: 0, h: 0 }

export const grownFrame = ({ x, y, w, h }: InkFrame, by: number): InkFrame => ({
  x: x - by,
  y: y - by,
  w: w + 2 * by,
  h: h + 2 * by,
})

export const framesOverlap = (a: InkFrame, b: InkFrame): boolean =>
  a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h

export function joinedFrames(frames: readonly InkFrame[]): InkFrame {
  return frameAround(
    frames.flatMap(({ x, y, w, h }): InkPoint[] => [
      [x, y],
      [x + w, y + h],
    ]),
  )
}

export const strokeFrame = remembered(({ points, w: width }: InkStroke): InkFrame => {
  const { x, y, w, h } = frameAround(points, width / 2)
  return { x: x / quarter, y: y / quarter, w: w / quarter, h: h / quarter }
})

/** From the origin of their group, at the usual scale. */
export const inkBounds = remembered((strokes: readonly InkStroke[]): InkFrame => {
  const { x, y, w, h } = joinedFrames(strokes.map((stroke) => strokeFrame(stroke)))
  return { x: thousandths(x), y: thousandths(y), w: thousandths(w), h: thousandths(h) }
})

export function placedFrame({ x, y, w, h }: InkFrame, at: InkPlacement): InkFrame {
  const factor = at.s / SCALE.usual
  return { x: at.x + x * factor, y: at.y + y * factor, w: w * factor, h: h * factor }
}

/** Keeps a group inside its place; one that is larger keeps its left and top edges there. */
export function clampInkMove(bounds: InkFrame, wanted: InkPlacement, room: Pick<InkFrame, 'w' | 'h'>): InkPlacement {
  const { x, y, w, h } = placedFrame(bounds, { x: 0, y: 0, s: wanted.s })
  const inside = (origin: number, start: number, free: number) =>
    Math.round(Math.max(-start, Math.min(origin, free - start))) + 0
  return { x: inside(wanted.x, x, room.w - w), y: inside(wanted.y, y, room.h - h), s: wanted.s }
}

/** The group grown by a factor, with the anchor where it was. */
export function scaledAround(from: InkPlacement, factor: number, anchor: InkPoint = [from.x, from.y]): InkPlacement {
  const s = Math.min(SCALE.max, Math.max(SCALE.min, Math.round(from.s * factor)))
  const origin = (fixed: number, old: number) => Math.round(fixed + ((old - fixed) * s) / from.s)
  return { x: origin(anchor[0], from.x), y: origin(anchor[1], from.y), s }
}
