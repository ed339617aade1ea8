// Lays a desk's small things where paper and bars leave room, each as near to its own place as it can.
import { insetRect, type Point, type Rect, rectBottom, rectRight, type Size } from '../base/rect.ts'
import type { DeskLayout } from './layout.ts'
import type { DeskProp } from './themes.ts'

/**
 * Chooses places for a few props among the paper and the bars. placeDeskProps takes the props in
 * their given order, so earlier ones win the room, and shrinks each until nearestFreeSpot finds a
 * gap or the prop would be too small, in which case it is left out. Every prop placed joins the
 * taken rectangles, which is how later ones keep clear of it.
 */
export interface PlacedProp extends Rect {
  readonly prop: DeskProp
}

const GAP = 6
const RINGS = 18
const STEP = 2
const MARGIN = 8
const MOST_PROPS = 3
/** On a phone anything larger would crowd the page. */
const SMALL_VIEW = { below: 500, longest: 36 }
const SHRINK = 0.85
/**
 * Rounding in the repeated multiplication must not rule out a size or a position exactly on its
 * limit.
 */
const EPSILON = 1e-6

export function placeDeskProps(props: readonly DeskProp[], layout: DeskLayout): PlacedProp[] {
  const grown = (rect: Rect, left = 0) => insetRect(rect, -GAP, -GAP - left, -GAP, -GAP)
  const taken = [...layout.paper.map((paper) => grown(paper, RINGS)), ...layout.bars.map((bar) => grown(bar))]
  const cap = Math.min(layout.width, layout.height) < SMALL_VIEW.below ? SMALL_VIEW.longest : Infinity
  const placed: PlacedProp[] = []
  for (const prop of props) {
    if (placed.length === MOST_PROPS) break
    // The whole group is counted against this prop's own maxCount, so props that share a group use
    // up each other's places.
    if (placed.filter((other) => other.prop.group === prop.group).length >= prop.maxCount) continue
    const longest = Math.max(...prop.footprint)
    // Starts at full size or at the cap, never enlarged. A longest side of 60 under a cap of 36 is
    // tried at 36, 30.6, 26.01 and so on down to minPt.
    for (let scale = Math.min(1, cap / longest); scale * longest >= prop.minPt - EPSILON; scale *= SHRINK) {
      const size = { width: prop.footprint[0] * scale, height: prop.footprint[1] * scale }
      const spot = nearestFreeSpot(size, prop.anchor, layout, taken)
      if (!spot) continue
      placed.push({ prop, ...spot, ...size })
      taken.push(grown(placed.at(-1)!))
      break
    }
  }
  return placed
}

function nearestFreeSpot(
  { width, height }: Size,
  anchor: DeskProp['anchor'],
  layout: DeskLayout,
  taken: readonly Rect[],
) {
  const { insets } = layout
  const [roomX, roomY] = [layout.width - width, layout.height - height]
  // The anchor is a share of the free room, not of the view: 0 touches the left or top edge, 0.5
  // centres the prop and 1 touches the opposite edge.
  const [wantedX, wantedY] = [anchor[0] * roomX, anchor[1] * roomY]
  let best: Point | null = null
  let least = Infinity
  for (let y = insets.top + MARGIN; y <= roomY - insets.bottom - MARGIN + EPSILON; y += STEP) {
    // The vertical distance alone is already no better than the best spot, so no x in this row can
    // win.
    if ((y - wantedY) ** 2 >= least) continue
    const inRow = taken.filter((rect) => y < rectBottom(rect) && y + height > rect.y)
    for (let x = insets.left + MARGIN; x <= roomX - insets.right - MARGIN + EPSILON; x += STEP) {
      const distance = (x - wantedX) ** 2 + (y - wantedY) ** 2
      // Ties keep the earlier find, the upper and then the left one. The strict comparisons let a
      // prop touch a taken rectangle, whose margin is already included.
      if (distance >= least || inRow.some((rect) => x < rectRight(rect) && x + width > rect.x)) continue
      least = distance
      best = { x, y }
    }
  }
  return best
}
