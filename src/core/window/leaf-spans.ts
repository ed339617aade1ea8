// What a turning leaf adds to the outline of the window, where it hangs over the gutter or over a missing page.
import type { Point } from '../base/rect.ts'
import type { Run, Span } from './spread-region.ts'

/** Where the level line at `y` lies inside a closed outline. */
export function polygonSpans(points: readonly Point[], y: number): Run[] {
  const crossings: number[] = []
  for (const [index, a] of points.entries()) {
    const b = points[(index + 1) % points.length]!
    if (a.y <= y !== b.y <= y) crossings.push(a.x + ((b.x - a.x) * (y - a.y)) / (b.y - a.y))
  }
  crossings.sort((a, b) => a - b)
  return Array.from({ length: crossings.length >> 1 }, (_, pair) => [crossings[2 * pair]!, crossings[2 * pair + 1]!])
}

const common = (some: readonly Run[], others: readonly Run[]): Run[] =>
  some.flatMap(([a, b]) => others.map(([c, d]): Run => [Math.max(a, c), Math.min(b, d)])).filter(([a, b]) => b > a)

/**
 * The window's outline changes a little earlier or later than its drawing. So only that counts which the leaf covered in all of its
 * latest outlines and will cover in the next: the bare window never shows beside it.
 */
export function deskSpreadDragBands(
  outlines: readonly (readonly Point[])[],
  height: number,
  allowed: readonly Run[],
  band = 3,
  widen = 1,
): Span[] {
  if (outlines.length === 0 || outlines.some((outline) => outline.length < 3)) return []
  const spans: Span[] = []
  for (let y = 0; y < height; y += band) {
    const rows = outlines.map((outline) => polygonSpans(outline, y + band / 2))
    const [before, last] = rows.slice(-2)
    if (before && last?.length === before.length)
      rows.push(last.map(([a, b], at) => [2 * a - before[at]![0], 2 * b - before[at]![1]]))
    for (const [a, b] of rows.reduce(common))
      for (const [from, to] of allowed)
        if (Math.min(b, to) - Math.max(a, from) > 1)
          spans.push([y, Math.min(height, y + band), Math.max(from, a - widen), Math.min(to, b + widen)])
  }
  return spans
}
