// Fewer points for a finished stroke, without changing how it looks.
import type { InkPoint } from './codec.ts'
import { curveAround, type CurvePoint, curveThrough, distanceToSegment, shareAlong } from './curve.ts'
import { InkLimits } from './limits.ts'

/** How far the stored line may lie from the one that was seen under the pen: in quarter units and in steps of pressure. */
const UNSEEN = { distance: 3, pressure: 24 }

/**
 * The points to store. A line is rounded over half of each leg, so the long legs that simplifying leaves would cut every corner off
 * and smear the pressure: such legs are halved until the line is again the one that was drawn.
 */
export function pointsToStore(points: readonly InkPoint[]): InkPoint[] {
  let kept = cornersOf(points, InkLimits.simplifyTol)
  const checked = new Set<string>()
  for (;;) {
    const line = kept.map((index) => points[index]!)
    const more = new Set<number>()
    for (let leg = 0; leg < kept.length - 1; leg++) {
      // The line along a leg rests on its two ends and on their neighbours.
      const around = kept.slice(Math.max(0, leg - 1), leg + 3)
      const name = `${kept[leg]}:${around.join()}`
      if (checked.has(name)) continue
      checked.add(name)
      if (followsDrawn(points, kept[leg]!, kept[leg + 1]!, line, leg)) continue
      for (let at = 1; at < around.length; at++)
        if (around[at]! - around[at - 1]! > 1) more.add(Math.floor((around[at]! + around[at - 1]!) / 2))
    }
    if (!more.size) return line
    kept = [...kept, ...more].sort((a, b) => a - b)
  }
}

function followsDrawn(drawn: readonly InkPoint[], from: number, to: number, line: readonly InkPoint[], leg: number) {
  const stored = curveThrough(line, Math.max(1, leg), leg + 1)
  for (let index = Math.max(1, from); index <= to; index++) {
    const curve = curveAround(drawn, index)
    // The bend around an end of the leg is shared with the next leg.
    const own = curve.slice(index === from ? 2 : 0, index === to ? 3 : undefined)
    if (!own.every((point) => liesOn(stored, point))) return false
  }
  return true
}

function liesOn(line: readonly CurvePoint[], [x, y, pressure]: CurvePoint): boolean {
  for (let at = 1; at < line.length; at++) {
    const [a, b] = [line[at - 1]!, line[at]!]
    if (distanceToSegment(x, y, a, b) > UNSEEN.distance) continue
    // A piece is drawn at one width, that of its middle.
    const pressures = [(a[2] + b[2]) / 2, a[2] + shareAlong(x, y, a, b) * (b[2] - a[2])]
    if (pressures.every((drawn) => Math.abs(drawn - pressure) <= UNSEEN.pressure)) return true
  }
  return false
}

/** Distances count to the segment and not to its endless line: a stroke that goes out and comes back keeps its far end. */
function cornersOf(points: readonly InkPoint[], tolerance: number): number[] {
  if (points.length <= 2) return [...points.keys()]
  const kept = [0, points.length - 1]
  const open: [first: number, last: number][] = [[0, points.length - 1]]
  for (let range = open.pop(); range; range = open.pop()) {
    const [first, last] = range
    let [farthest, distance] = [-1, tolerance]
    for (let index = first + 1; index < last; index++) {
      const own = distanceToSegment(points[index]![0], points[index]![1], points[first]!, points[last]!)
      if (own > distance) [farthest, distance] = [index, own]
    }
    if (farthest < 0) continue
    kept.push(farthest)
    open.push([first, farthest], [farthest, last])
  }
  return kept.sort((a, b) => a - b)
}
