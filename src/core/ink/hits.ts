// Which strokes lie under a pointer.
import type { InkPoint } from './codec.ts'
import { drawableOf, sweepHitsStroke } from './drawables.ts'
import { frameAround, framesOverlap, inkBounds, strokeFrame } from './frames.ts'
import type { ShownGroup } from './groups.ts'
import { InkLimits } from './limits.ts'

/** The indexes of the strokes that a circle touches on its way between two points of the place. */
export function strokesAlong(group: ShownGroup, from: InkPoint, to: InkPoint, radius: number): number[] {
  const factor = group.s / InkLimits.scale.usual
  const inGroup = ([x, y]: InkPoint): InkPoint => [(x - group.x) / factor, (y - group.y) / factor]
  const [a, b, reach] = [inGroup(from), inGroup(to), radius / factor]
  const way = frameAround([a, b], reach)
  if (!framesOverlap(way, inkBounds(group.strokes))) return []
  return group.strokes.flatMap((stroke, index) =>
    framesOverlap(way, strokeFrame(stroke)) && sweepHitsStroke(drawableOf(stroke), a, b, reach) ? [index] : [],
  )
}

/** The topmost group with a stroke near the point. */
export function inkGroupAt<Group extends ShownGroup>(
  groups: readonly Group[],
  point: InkPoint,
  radius: number,
): Group | undefined {
  return groups.findLast((group) => strokesAlong(group, point, point, radius).length > 0)
}
