// Where a bubble of the desktop's tour lies.
import { clamp } from '../../base/numbers.ts'
import { type Rect, rectBottom, rectCentre, rectMidY, rectRight, unionOfRects } from '../../base/rect.ts'
import { isSideEdge, type PaletteSide } from '../../window/palette-edge.ts'
import { type BubblePlace, overlapOf } from '../shapes.ts'
import type { BubbleSide } from './steps.ts'

/**
 * Works out the place, width, height and arrow of one bubble inside the room. A palette step is
 * settled first, at the palette's edge, and a step with no holes goes to the middle. Otherwise the
 * sides of the holes are tried in order and the first that fits wins; if none does, the bubble
 * goes where it hides the least of the holes. Heights come from heightAt, because a narrower
 * bubble may need to be taller.
 */
const MARGIN = 12
/** The window's own buttons lie there. */
const TOP_MARGIN = 34
/**
 * Distance kept between a bubble and the box around all holes.
 */
const GAP = 16
/**
 * An arrow on the top or bottom edge stays at least this far from both ends of that edge.
 */
const ARROW_INSET = 26
/**
 * A bubble beside the holes may shrink from its full width down to this, but no further.
 */
const NARROWEST_BESIDE = 232

/**
 * Holes, room and the palette's middle must share one coordinate system, since they are compared
 * and subtracted directly.
 */
export interface CoachMarkInput {
  /**
   * The order counts: the arrow aims at the last hole, while the bubble keeps clear of the box
   * around all of them.
   */
  readonly holes: readonly Rect[]
  /** The window, less a palette that lies in it. */
  readonly room: Rect
  /** For a step about a button of the palette. `along` is its middle along the edge, where that is known. */
  readonly palette: { readonly side: PaletteSide; readonly along: number | null } | null
  /**
   * These sides are tried before the fixed order of below, above, trailing, leading.
   */
  readonly prefer?: readonly BubbleSide[] | undefined
  /**
   * Asked several times for one placement and with different widths, so it must answer for a width
   * that is not on show yet.
   */
  heightAt(width: number): number
}

/**
 * The palette wins over the holes: with a palette given, neither holes nor prefer are looked at.
 * The arrow is null when the bubble points at nothing or had to be put over the holes.
 */
export function placeCoachMark({ holes, room, palette, prefer = [], heightAt }: CoachMarkInput): BubblePlace {
  const [left, right] = [room.x + MARGIN, rectRight(room) - MARGIN]
  // A room that starts at 0 gives a top of 34, not 12; one that starts at 40 gives 52.
  const [top, bottom] = [Math.max(TOP_MARGIN, room.y + MARGIN), rectBottom(room) - MARGIN]
  // A room 1000 wide leaves 976 and gets a bubble of 292. A room 150 wide leaves 126 but still
  // gets 160, so the bubble can be wider than the space between the margins.
  const width = clamp(right - left, 160, 292)
  const height = heightAt(width)
  const leftFor = (middle: number) => clamp(middle - width / 2, left, right - width)
  // Callers with a narrowed bubble pass its own height, as the default belongs to the full width.
  const topFor = (middle: number, tall = height) => clamp(middle - tall / 2, top, bottom - tall)

  // For a bubble whose arrow is on its left or right edge. Here pos counts from the middle of that
  // edge, unlike in across. With aim 300 and height 200 the bubble starts at 200 and pos is 0;
  // with aim 100 it is held at a top of 34, and pos becomes 100 - 34 - 100 = -34.
  function beside(x: number, aim: number, edge: 'leading' | 'trailing', wide = width): BubblePlace {
    const tall = heightAt(wide)
    const y = topFor(aim, tall)
    return { x, y, width: wide, height: tall, arrow: { edge, pos: aim - y - tall / 2 } }
  }
  // For a bubble whose arrow is on its top or bottom edge. Here pos counts from the left end. At a
  // width of 292 it stays between 26 and 266, even where the aim lies nearer a corner.
  function across(y: number, aim: number, edge: 'top' | 'bottom'): BubblePlace {
    const x = leftFor(aim)
    return { x, y, width, height, arrow: { edge, pos: clamp(aim - x, ARROW_INSET, width - ARROW_INSET) } }
  }

  const middle = rectCentre(room)
  if (palette) {
    const { side } = palette
    // Without a known middle the arrow aims at the middle of the room. A middle of 0 is a real
    // value and is kept, which || would lose.
    const aim = palette.along ?? (isSideEdge(side) ? middle.y : middle.x)
    // The bubble lies against the margin on the palette's side, at full width, and its arrow is on
    // the edge that faces the palette.
    if (isSideEdge(side)) return side === 'left' ? beside(left, aim, 'leading') : beside(right - width, aim, 'trailing')
    return side === 'top' ? across(top, aim, 'top') : across(bottom - 9 - height, aim, 'bottom')
  }
  // Past this line there is at least one hole, which the union and holes.at(-1) below rely on.
  if (!holes.length) return { x: leftFor(middle.x), y: topFor(middle.y), width, height, arrow: null }

  const all = unionOfRects(holes)
  const aim = rectCentre(holes.at(-1)!)
  // Both are top edges. With the holes ending at 500, under is 516; a bubble 180 high would end at
  // 696 and is refused if bottom is 688.
  const [under, over] = [rectBottom(all) + GAP, all.y - GAP - height]
  // The free space on the right starts at after, and that on the left ends at before.
  const [after, before] = [rectRight(all) + GAP, all.x - GAP]
  // Gives false when the side has no room. At a full width of 292, a free space of 250.7 yields a
  // bubble 250 wide, while 220 fails against 232. If the full width is itself below 232, the
  // bubble may not shrink at all.
  function narrowed(free: number, place: (wide: number) => BubblePlace) {
    const wide = Math.min(width, Math.floor(free))
    // The height is measured again at the narrowed width, since a bubble that fits sideways may
    // have grown too tall.
    return wide >= Math.min(NARROWEST_BESIDE, width) && heightAt(wide) <= bottom - top && place(wide)
  }
  // Each side is a function, so a side is worked out only when its turn comes. A place is an
  // object and thus truthy, which lets false stand for "does not fit".
  const tries = {
    below: () => under + height <= bottom && across(under, aim.x, 'top'),
    above: () => over >= top && across(over, aim.x, 'bottom'),
    trailing: () => narrowed(right - after, (wide) => beside(after, aim.y, 'leading', wide)),
    // The left edge is before - wide, so a narrowed bubble still ends exactly one gap from the
    // holes.
    leading: () => narrowed(before - left, (wide) => beside(before - wide, aim.y, 'trailing', wide)),
  }
  // A preferred side turns up again in the fixed order; that only repeats a try that has already
  // failed.
  for (const side of [...prefer, 'below', 'above', 'trailing', 'leading'] as const) {
    const place = tries[side]()
    if (place) return place
  }

  // No side has room, so the bubble will have to overlap the holes or squeeze past the limits
  // above. It is lined up with the last hole across, but with the middle of all holes down.
  const [x, y] = [leftFor(aim.x), topFor(rectMidY(all))]
  // The area of the holes' common box that a place would hide; 0 when they do not meet.
  const covered = (place: Rect) => {
    const both = overlapOf(place, all)
    return both ? both.width * both.height : 0
  }
  // The four sides again, at full width, each pushed back within the margin it would cross. The
  // comparison is strict, so on a tie the earlier one stays: below, above, right, left.
  return [
    { x, y: Math.min(under, bottom - height) },
    { x, y: Math.max(over, top) },
    { x: Math.min(after, right - width), y },
    { x: Math.max(before - width, left), y },
  ]
    .map((at) => ({ ...at, width, height, arrow: null }))
    .reduce((best, place) => (covered(place) < covered(best) ? place : best))
}
