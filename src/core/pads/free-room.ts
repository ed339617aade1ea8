// Where a new pad goes, on the paper and beside it.
import { type Point, type Rect, rectContains } from '../base/rect.ts'
import { rectsOverlap } from '../window/rects.ts'

/** Where a pad is looked for, in shares of its sides: most of all where its first words stand. */
export const WORDS_END = 0.32
const MARKS: readonly Point[] = [
  ...[0.14, 0.18, 0.22, 0.26, 0.3].flatMap((y) => [0.1, 0.15, 0.2, 0.26, 0.42, 0.58, 0.74, 0.9].map((x) => ({ x, y }))),
  ...[0.4, 0.65, 0.9].flatMap((y) => [0.1, 0.37, 0.63, 0.9].map((x) => ({ x, y }))),
]

/**
 * The first of the places that is free, else the one that hides the fewest words, leaves something to see of every pad, and costs those
 * least that are hidden already. The last of `pads` lies on top.
 */
export function roomFor<Place extends Rect>(
  places: readonly Place[],
  pads: readonly Rect[],
  words: readonly Rect[] = [],
): Place | undefined {
  const things = [...pads, ...words]
  const free = places.find((place) => !things.some((thing) => rectsOverlap(place, thing)))
  if (free) return free
  const seen = pads.map((pad, at) =>
    MARKS.map((mark) => ({ x: pad.x + mark.x * pad.width, y: pad.y + mark.y * pad.height })).filter(
      (mark) => !pads.slice(at + 1).some((above) => rectContains(above, mark)),
    ),
  )
  const lossAt = (place: Rect) =>
    words.filter((word) => rectsOverlap(place, word)).length +
    seen.reduce((loss, marks) => loss + 1 / (1 + marks.filter((mark) => !rectContains(place, mark)).length), 0)
  const losses = places.map(lossAt)
  return places[losses.indexOf(Math.min(...losses))]
}
