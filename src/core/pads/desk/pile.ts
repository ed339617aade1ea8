// Which of the pads beside the planner lies on which.
import { insetRect, rectHolds, rectXYWH } from '../../base/rect.ts'
import type { DrawnPad } from './records.ts'

type Lying = Pick<DrawnPad, 'id' | 'x' | 'y' | 's' | 'h'>

/** No more of a pad than this can be found or pressed. */
const SLIVER = 12

const boxOf = ({ x, y, s, h }: Lying) => rectXYWH(x, y, s, h)

const hides = (upper: Lying, lower: Lying): boolean =>
  upper.s * upper.h > lower.s * lower.h &&
  rectHolds(insetRect(boxOf(upper), -SLIVER, -SLIVER, -SLIVER, -SLIVER), boxOf(lower))

/**
 * The ids from the lowest to the topmost. `pressed` are those that were in somebody's hand, the last one at the end. A smaller pad lies on a
 * larger one that would hide it, as a folded one would be, but for the one that is being written.
 */
export function pileOf(pads: readonly Lying[], pressed: readonly string[], written?: string): string[] {
  let pile: Lying[] = []
  for (const pad of pads.toSorted((a, b) => pressed.indexOf(a.id) - pressed.indexOf(b.id))) {
    // What comes up on top of it must not hide a still smaller one in its turn.
    const raised = new Set([pad])
    for (const upper of raised) for (const lower of pile) if (hides(upper, lower)) raised.add(lower)
    pile = [...pile.filter((other) => !raised.has(other)), pad, ...pile.filter((other) => raised.has(other))]
  }
  const ids = pile.map(({ id }) => id)
  return written === undefined ? ids : [...ids.filter((id) => id !== written), written]
}
