// The quick painting behind a desk as a list of things to draw, for one view and one weight of the evening.
import { type Point, type Rect, rectRight, rectXYWH, type Size } from '../base/rect.ts'
import { type BackdropShape, deskBackdropOf, type Stops } from './backdrops.ts'
import { type DeskColour, mixDeskColour } from './mix-colour.ts'

/**
 * The colours are already mixed for one weight of the evening, unlike `Stops`, whose colours may
 * still be pairs of day and evening.
 */
type MixedStops = readonly (readonly [at: number, colour: string])[]

/**
 * Coordinates and radii are in pixels of the view and colours are final, so whoever draws these
 * needs neither the theme nor the weight. They must be drawn in list order, since later ones cover
 * earlier ones.
 */
export type BackdropOp =
  | { readonly op: 'linear'; readonly rect: Rect; readonly r?: number; readonly stops: MixedStops }
  | { readonly op: 'radial'; readonly c: Point; readonly r: number; readonly stops: MixedStops }
  | { readonly op: 'rect'; readonly rect: Rect; readonly r: number; readonly fill: string }
  | { readonly op: 'stroke'; readonly rect: Rect; readonly r: number; readonly line: number; readonly color: string }
  | { readonly op: 'circle'; readonly c: Point; readonly r: number; readonly fill: string }

export interface BackdropView {
  readonly theme: string
  /** The weight of the evening. */
  readonly w: number
  readonly view: Size
  readonly hzY: number
  readonly edgeY: number
}

export function deskBackdropOps(shown: BackdropView): BackdropOp[] {
  const { view, w, hzY, edgeY } = shown
  const backdrop = deskBackdropOf(shown.theme)
  // The short side is the unit for sizes, which keeps circles round and windows in proportion when
  // the view turns. In a view of 400 by 800, a radius of 0.03 becomes 12 pixels.
  const s = Math.min(view.width, view.height)
  const band = (top: number, bottom: number, stops: Stops): BackdropOp => ({
    op: 'linear',
    rect: rectXYWH(0, top, view.width, bottom - top),
    stops: stops.map(([at, colour]) => [at, mixDeskColour(colour, w)]),
  })
  const shapes = backdrop.shapes.flatMap((shape) => shapeOps(shape, shown, s))
  if (backdrop.kind === 'room') {
    // The shadow ends at the desk's edge and is drawn after the shapes, so it also darkens their
    // feet. With `base` 0.22, a short side of 400 and the edge at 500, it runs from 412 to 500.
    // Ground that blends gets none.
    const shadow = backdrop.edge.kind === 'table' ? [band(edgeY - backdrop.edge.base * s, edgeY, TABLE_SHADOW)] : []
    return [band(0, view.height, backdrop.wall), ...shapes, ...shadow]
  }
  // The shore lies a little above the desk's edge, but stays at least 0.06 of the short side below
  // the horizon so that the sea keeps some height. With a short side of 400, the horizon at 300
  // and the edge at 500, it is max(324, 480) = 480; with the edge at 330 it is 324.
  const shore = Math.max(hzY + 0.06 * s, edgeY - 0.05 * s)
  // The foam straddles the seam between sea and sand, so it has to come after both of them in the
  // list.
  const foam = band(shore - 0.012 * s, shore + 0.008 * s, FOAM)
  return [
    band(0, hzY, backdrop.sky),
    band(hzY, shore, backdrop.sea),
    band(shore, view.height, backdrop.sand),
    foam,
    ...shapes,
  ]
}

const TABLE_SHADOW: Stops = [
  [0, '#00000000'],
  [1, ['#0000002E', '#0000004D']],
]
const FOAM: Stops = [
  [0, ['#FFFFFF00', '#C9C8DA00']],
  [0.5, ['#F3F7F4BF', '#C9C8DA66']],
  [1, ['#EEDFC400', '#76615A00']],
]

function shapeOps(shape: BackdropShape, { view, w, hzY }: BackdropView, s: number): BackdropOp[] {
  // A pair is blended in a straight line: [0, 0.85] at weight 0.5 gives 0.425.
  const opacity = typeof shape.a === 'number' ? shape.a : shape.a[0] + (shape.a[1] - shape.a[0]) * w
  // A shape that cannot be seen at this weight yields no operations, so a sun that is gone by
  // evening costs nothing to draw.
  if (opacity <= 0) return []
  const mixed = (colour: DeskColour, factor = 1) => mixDeskColour(colour, w, opacity * factor)
  const fill = mixed(shape.color)
  const bar = (x: number, y: number, width: number, height: number, colour = fill): BackdropOp => ({
    op: 'rect',
    rect: { x, y, width, height },
    r: 0,
    fill: colour,
  })
  if (shape.t === 'band') return [bar(0, hzY + shape.v0 * s, view.width, (shape.v1 - shape.v0) * s)]
  // Bands have returned above, so what has no box here is a glow or a circle, and below this block
  // each shape is known to have one.
  if (!('box' in shape)) {
    const round = { c: { x: shape.cx * view.width, y: hzY + shape.v * s }, r: shape.r * s }
    if (shape.t === 'circle') return [{ op: 'circle', ...round, fill }]
    // The factors of `GLOW` multiply the shape's own opacity: 0.5 stays 0.5 in the middle, falls
    // to 0.2 at 55% of the radius and reaches 0 at the rim.
    return [{ op: 'radial', ...round, stops: GLOW.map(([at, factor]) => [at, mixed(shape.color, factor)]) }]
  }
  const [cx, v, across, down] = shape.box
  // `cx` marks the middle of the box but `v` its top, so only x is moved back by half the width.
  // In a 400 by 800 view with the horizon at 300, the box [0.7, -0.49, 0.48, 0.46] starts at 184,
  // 104 and measures 192 by 184.
  const rect = rectXYWH(cx * view.width - (across * s) / 2, hzY + v * s, across * s, down * s)
  const { x, y, width, height } = rect
  switch (shape.t) {
    case 'rect': {
      const r = shape.r * s
      // The index doubles as the position of the stop, 0 for the top and 1 for the bottom, which
      // holds only while there are two colours.
      if (shape.bottom)
        return [{ op: 'linear', rect, r, stops: [shape.color, shape.bottom].map((colour, at) => [at, mixed(colour)]) }]
      return [
        shape.stroke ? { op: 'stroke', rect, r, line: shape.stroke * s, color: fill } : { op: 'rect', rect, r, fill },
      ]
    }
    case 'grid': {
      const line = shape.line * s
      // Gives the inner divisions only: a count of 3 yields 1/3 and 2/3, and a count of 1 yields
      // none. The outer frame has to come from another shape.
      const inner = (count: number) => Array.from({ length: count - 1 }, (_, index) => (index + 1) / count)
      return [
        ...inner(shape.cols).map((share) => bar(x + width * share - line / 2, y, line, height)),
        ...inner(shape.rows).map((share) => bar(x, y + height * share - line / 2, width, line)),
      ]
    }
    case 'stars':
      // The places are fixed rather than random, so the stars stay where they are each time the
      // list is built again.
      return STAR_POSITIONS.map(([u, t]) => ({
        op: 'circle',
        c: { x: x + u * width, y: y + t * height },
        r: shape.r * s,
        fill,
      }))
    case 'spines': {
      const ops: BackdropOp[] = []
      const board = 0.02 * s
      const rowHeight = height / shape.rows
      // `book` runs on across the rows instead of starting over, so the shelves do not simply
      // repeat each other.
      for (let row = 1, book = 0; row <= shape.rows; row++) {
        const foot = y + rowHeight * row - board
        // The small margin absorbs rounding in the summed widths; without it a row that is already
        // full could get one more sliver of a book.
        for (let left = x; left < rectRight(rect) - 1e-9; book++) {
          const thick = Math.min(SPINE_WIDTHS[book % 8]! * s, rectRight(rect) - left)
          const tall = SPINE_HEIGHTS[book % 8]! * (rowHeight - board)
          ops.push(bar(left, foot - tall, thick - 0.002 * s, tall, mixed(SPINE_COLOURS[book % 6]!)))
          left += thick
        }
        ops.push(bar(x, foot, width, board))
      }
      return ops
    }
  }
}

// prettier-ignore
const GLOW = [[0, 1], [0.55, 0.4], [1, 0]] as const
/**
 * Widths are shares of the view's short side, heights are shares of the free space above a board.
 * The loop reads both lists modulo 8 and the colours modulo 6, so a change in the length of a list
 * needs the same change there.
 */
const SPINE_WIDTHS = [0.045, 0.03, 0.055, 0.035, 0.05, 0.04, 0.06, 0.032]
const SPINE_HEIGHTS = [0.86, 0.74, 0.92, 0.78, 0.9, 0.7, 0.82, 0.88]
const SPINE_COLOURS: readonly DeskColour[] = [
  ['#7E3441', '#3B2027'],
  ['#3F5A4A', '#202C25'],
  ['#8C6A3E', '#43341F'],
  ['#2F4660', '#18222F'],
  ['#A0884F', '#4C4128'],
  ['#5C3B4E', '#2C1D26'],
]
// prettier-ignore
const STAR_POSITIONS = [
  [0.12, 0.18], [0.27, 0.42], [0.41, 0.12], [0.55, 0.33], [0.68, 0.2], [0.83, 0.48], [0.9, 0.1],
  [0.18, 0.66], [0.35, 0.78], [0.5, 0.58], [0.63, 0.7], [0.77, 0.83], [0.08, 0.9], [0.95, 0.62],
] as const
