// Strokes that are drawn close together in place and time are gathered into one group before they are written.
import type { WritingRegion } from '../page/regions.ts'
import { thousandths } from '../page/regions.ts'
import { encodedLength, type InkPoint, type InkStroke } from './codec.ts'
import { frameAround, framesOverlap, grownFrame, inkBounds, type InkFrame, placedFrame } from './frames.ts'
import type { InkGroupEntry, ShownGroup } from './groups.ts'
import { DIARY_PAINT, InkLimits } from './limits.ts'
import { pointsToStore } from './simplify.ts'

export interface StrokeStyle extends Omit<InkStroke, 'points'> {
  /** Painted with one of the planner's highlighters. */
  readonly pa: boolean
}

export interface OpenGroup extends ShownGroup {
  /** When its last stroke ended, on a clock that never jumps. */
  readonly lastUp: number
  /** Its text as it was last written, and how many strokes that held. */
  readonly baseSt: string | null
  readonly baseN: number
}

export const isDirty = (group: OpenGroup): boolean => group.strokes.length > group.baseN

/** Whether what the group was last written as is still what is stored. Otherwise somebody erased, moved or undid it meanwhile. */
export function inkSessionCurrent(group: OpenGroup, stored: readonly InkGroupEntry[]): boolean {
  const entry = stored.find(({ id }) => id === group.id)
  if (!entry || group.baseSt === null) return !entry && group.baseSt === null
  const { x, y, s } = entry.location
  return entry.item.st === group.baseSt && x === group.x && y === group.y && s === group.s
}

/** The strokes that were not written yet, as a group of their own. */
export function unwrittenPart<Group extends OpenGroup>(group: Group, id: string): Group {
  return { ...group, id, strokes: group.strokes.slice(group.baseN), baseSt: null, baseN: 0 }
}

/**
 * The groups that a finished line goes into: `open` first when the line joins it, and as many new ones as a very long line needs. Its
 * points are quarter units of the place.
 */
export function gatherLine(
  open: OpenGroup | null,
  { pa, ...style }: StrokeStyle,
  line: readonly InkPoint[],
  nowMs: number,
  newId: () => string,
): OpenGroup[] {
  const groups: OpenGroup[] = []
  for (const points of cutIntoPieces(pointsToStore(line))) {
    const drawn = { ...style, points }
    const frame = inkBounds([drawn])
    const last = groups.at(-1) ?? open
    const joins = last?.pa === pa && joinsInkGroup(last, placedIn(last, drawn), frame, nowMs)
    const origin = { x: Math.floor(frame.x), y: Math.floor(frame.y), s: InkLimits.scale.usual }
    const group = joins ? last : { id: newId(), ...origin, pa, strokes: [], baseSt: null, baseN: 0 }
    const stroke = placedIn(group, drawn)
    // It would not be read again, and take its whole group with it.
    if (stroke.points.some(([x, y]) => Math.max(Math.abs(x), Math.abs(y)) > InkLimits.maxCoord)) continue
    if (joins) groups.pop()
    groups.push({ ...group, strokes: [...group.strokes, stroke], lastUp: nowMs })
  }
  return groups
}

function joinsInkGroup(group: OpenGroup, stroke: InkStroke, frame: InkFrame, nowMs: number): boolean {
  const { joinIdleMs, joinInflate, maxGroupChars, maxStrokesPerGroup } = InkLimits
  return (
    nowMs - group.lastUp <= joinIdleMs &&
    group.strokes.length < maxStrokesPerGroup &&
    encodedLength([...group.strokes, stroke]) <= maxGroupChars &&
    framesOverlap(frame, grownFrame(placedFrame(inkBounds(group.strokes), group), joinInflate))
  )
}

/** A group that is open has the usual scale: scaling one closes it. */
function placedIn(origin: { readonly x: number; readonly y: number }, stroke: InkStroke): InkStroke {
  const [dx, dy] = [origin.x * InkLimits.quarter, origin.y * InkLimits.quarter]
  const moved = ([x, y, pressure]: InkPoint): InkPoint =>
    pressure === undefined ? [x - dx, y - dy] : [x - dx, y - dy, pressure]
  return { ...stroke, points: stroke.points.map(moved) }
}

/** Each piece begins with the last point of the one before, so that no gap shows. */
function cutIntoPieces(points: readonly InkPoint[]): InkPoint[][] {
  const most = InkLimits.maxPointsPerStroke
  const pieces = points.length ? [points.slice(0, most)] : []
  for (let start = most - 1; start < points.length - 1; start += most - 1)
    pieces.push(points.slice(start, start + most))
  return pieces
}

export type PaintRows = Pick<WritingRegion, 'top' | 'pitch' | 'count'>

/** The level stripe that stands for a line: over the words of the row it began on, or at its first height outside the rows. */
export function inkRowRuns({ top, pitch, count }: PaintRows, points: readonly InkPoint[]) {
  const { x, w } = frameAround(points)
  const first = points[0]![1]
  const index = Math.floor((first - top) / pitch)
  const row = index >= 0 && index < count ? index : null
  const y = row === null ? first : top + pitch * (row + 1 - DIARY_PAINT.straightAt)
  return { x0: thousandths(x), x1: thousandths(x + w), y: thousandths(y), row }
}
