// A quick painting of what lies behind each desk, shown while the tilt waits for the real picture. Colours and opacities
// come as day and evening. `cx` is a share of the view's width; `v` (from the horizon) and sizes are shares of its short side.
import { DESK_VIEW } from './desk-view.ts'
import { type DeskColour, mixDeskColour } from './mix-colour.ts'

/**
 * Positions run from 0 to 1; in the bands of wall, sky, sea and sand that is from top to bottom.
 */
export type Stops = readonly (readonly [at: number, colour: DeskColour])[]
/**
 * A plain number holds all day, while a pair is blended by the weight of the evening. A lamp with
 * [0, 0.42] is absent by day, at 0.21 half way and at 0.42 in full evening.
 */
export type Opacity = number | readonly [day: number, evening: number]
/** `v` is its top. */
export type ShapeBox = readonly [cx: number, v: number, w: number, h: number]

/**
 * Colour and opacity belong to every shape, and `t` decides which measures go with them.
 * `shapeOps` takes bands out first and then splits the rest by whether they have a `box`, so a new
 * kind without one would be taken for a round shape unless it is handled before that.
 */
export type BackdropShape = { readonly color: DeskColour; readonly a: Opacity } & (
  | { readonly t: 'glow' | 'circle'; readonly cx: number; readonly v: number; readonly r: number }
  | { readonly t: 'band'; readonly v0: number; readonly v1: number }
  | {
      readonly t: 'rect'
      readonly box: ShapeBox
      /**
       * Half the width gives fully round ends: the library's window frame is 0.36 wide with a
       * radius of 0.18, which makes its top an arch.
       */
      readonly r: number
      /**
       * The thickness of the line as a share of the short side. With it only the outline is drawn,
       * in `color`, and the inside stays open. It has no effect together with `bottom`, which is
       * looked at first.
       */
      readonly stroke?: number
      /**
       * Turns the fill into a gradient that starts with `color` at the top and ends with this at
       * the bottom.
       */
      readonly bottom?: DeskColour
    }
  | { readonly t: 'grid'; readonly box: ShapeBox; readonly cols: number; readonly rows: number; readonly line: number }
  | { readonly t: 'spines'; readonly box: ShapeBox; readonly rows: number }
  | { readonly t: 'stars'; readonly box: ShapeBox; readonly r: number }
)

export type DeskBackdrop = {
  /** The desk's far edge: that of a table with `base` of shadow above it, or ground that runs on. */
  readonly edge:
    | { readonly kind: 'table'; readonly line: DeskColour; readonly base: number }
    | { readonly kind: 'blend'; readonly color: DeskColour }
  /**
   * The order is the order of painting. A window lists its frame, then the glass, then the bars;
   * in the night room the sun, stars and moon stand between glass and bars, so that the bars cross
   * in front of them. Moving an entry can hide another.
   */
  readonly shapes: readonly BackdropShape[]
} & (
  | { readonly kind: 'room'; readonly wall: Stops }
  | { readonly kind: 'sea'; readonly sky: Stops; readonly sea: Stops; readonly sand: Stops }
)

/**
 * Both colours are required here, whereas a `DeskColour` may also be a single string that serves
 * day and evening alike.
 */
type Day = readonly [day: string, evening: string]

/**
 * `r` is where the light has faded to nothing, so the bright part looks much smaller than the
 * radius suggests.
 */
const glow = (cx: number, v: number, r: number, color: DeskColour, a: Opacity = 1): BackdropShape => ({
  t: 'glow',
  cx,
  v,
  r,
  color,
  a,
})
/**
 * Filled evenly up to its radius, for things with a clear rim. The beach sets one on the same
 * centre as a wider glow to get a sun with a halo.
 */
const circle = (cx: number, v: number, r: number, color: DeskColour, a: Opacity = 1): BackdropShape => ({
  t: 'circle',
  cx,
  v,
  r,
  color,
  a,
})
const rect = (box: ShapeBox, r: number, color: DeskColour, a: Opacity = 1): BackdropShape => ({
  t: 'rect',
  box,
  r,
  color,
  a,
})
/**
 * Give it a box slightly smaller than the frame painted before it, as the frame shows only where
 * the glass leaves it free. In the school the frame is 0.56 wide and the glass 0.52 on the same
 * centre, which leaves 0.02 on either side.
 */
const glass = (box: ShapeBox, r: number, color: Day, bottom: Day): BackdropShape => ({
  t: 'rect',
  box,
  r,
  color,
  bottom,
  a: 1,
})
/**
 * The colour is that of the boards alone; the books take theirs from a fixed list in `shapeOps`.
 * `box` covers all four rows together.
 */
const spines = (box: ShapeBox): BackdropShape => ({ t: 'spines', box, rows: 4, color: ['#6B4A33', '#3A2A1F'], a: 1 })

/**
 * Counts are of panes, not of bars: 2 by 2 draws one upright and one crossbar, and the school's 1
 * by 9 draws eight crossbars and no upright. Each bar is centred on its division.
 */
function grid(box: ShapeBox, cols: number, rows: number, line: number, color: Day, a: Opacity = 1): BackdropShape {
  return { t: 'grid', box, cols, rows, line, color, a }
}

const gradient = (top: Day, bottom: Day): Stops => [
  [0, top],
  [1, bottom],
]

/**
 * `base` is the height of the shadow above the table's edge as a share of the short side: 0.2 in a
 * view 400 wide and 800 high gives 80 pixels. `line` colours the edge itself, and the two wall
 * colours run over the full height of the view, behind the desk too.
 */
function room(line: Day, base: number, top: Day, bottom: Day, shapes: readonly BackdropShape[]): DeskBackdrop {
  return { kind: 'room', edge: { kind: 'table', line, base }, wall: gradient(top, bottom), shapes }
}

/**
 * The one pair of colours serves twice, as the foot of the wall and as the edge to blend into, so
 * the distance runs into the ground without a visible seam. The rest parameter is typed as a pair,
 * so a call must give exactly a day and an evening colour.
 */
function ground(...color: Day): DeskBackdrop {
  // The kind is `room` although no table stands in it: that selects the single full-height
  // gradient, and the `blend` edge keeps `deskBackdropOps` from adding a table shadow.
  return { kind: 'room', edge: { kind: 'blend', color }, wall: gradient(['#C9D4DC', '#07080A'], color), shapes: [] }
}

// prettier-ignore
export const DESK_BACKDROPS: Readonly<Record<string, DeskBackdrop>> & { readonly default: DeskBackdrop } = {
  beach: {
    kind: 'sea',
    edge: { kind: 'blend', color: ['#E6D5B8', '#6A5650'] },
    sky: [[0, ['#7FB8EA', '#27346E']], [0.7, ['#B9DDF6', '#6C5E98']], [1, ['#E2F1FA', '#E3A39C']]],
    sea: [[0, ['#2E86B2', '#2E3F78']], [0.55, ['#4FA8C8', '#45568E']], [1, ['#7CCBD6', '#7C80AE']]],
    sand: gradient(['#EEDFC4', '#76615A'], ['#E2CFAE', '#5E4B45']),
    shapes: [
      glow(0.78, -0.34, 0.2, '#FFF6D8', [0.6, 0]),
      circle(0.78, -0.34, 0.035, '#FFFBEA', [0.95, 0]),
      glow(0.3, -0.04, 0.36, ['#FFC9A0', '#FFB48A'], [0, 0.5]),
      glow(0.2, -0.46, 0.12, '#FFFFFF', [0.45, 0.06]),
      glow(0.36, -0.5, 0.09, '#FFFFFF', [0.4, 0.05]),
      glow(0.62, -0.58, 0.1, '#FFFFFF', [0.3, 0.04]),
      { t: 'band', v0: -0.004, v1: 0.004, color: ['#FFFFFF', '#F4C1B0'], a: [0.5, 0.4] },
      glow(0.78, 0.06, 0.16, ['#FFFFFF', '#E9B8B0'], [0.28, 0.12]),
    ],
  },
  school: room(['#E9D3AE', '#8E7458'], 0.16, ['#E9E1D3', '#4E453E'], ['#D6C9B4', '#3A332D'], [
    rect([0.14, -0.36, 0.5, 0.3], 0.01, ['#38614F', '#22372D']),
    { t: 'rect', box: [0.14, -0.36, 0.5, 0.3], r: 0.01, stroke: 0.012, color: ['#B99C76', '#4E3F33'], a: 1 },
    rect([0.66, -0.5, 0.56, 0.42], 0.008, ['#B99C76', '#4E3F33']),
    glass([0.66, -0.49, 0.52, 0.4], 0.004, ['#CFE6F7', '#36507A'], ['#EEF6FA', '#6B6F9A']),
    grid([0.66, -0.49, 0.52, 0.4], 1, 9, 0.012, ['#F6EEE0', '#8D8295'], [0.75, 0.5]),
    grid([0.66, -0.49, 0.52, 0.4], 2, 1, 0.014, ['#B99C76', '#4E3F33']),
    glow(0.64, -0.1, 0.5, '#FFE0AE', [0.3, 0]),
    glow(0.84, 0.04, 0.32, '#FFD9A6', [0, 0.42]),
  ]),
  white: room(['#FFFFFF', '#9C8E80'], 0.12, ['#F4F2ED', '#4A5162'], ['#E6E3DC', '#383D4B'], [
    rect([0.7, -0.52, 0.52, 0.54], 0.006, ['#FFFFFF', '#6D7384']),
    glass([0.7, -0.51, 0.48, 0.52], 0.003, ['#DCEBF5', '#2D3D63'], ['#F5F9FB', '#556A93']),
    grid([0.7, -0.51, 0.48, 0.52], 2, 2, 0.012, ['#FFFFFF', '#6D7384']),
    rect([0.2, -0.08, 0.1, 0.09], 0.012, ['#D8CFC4', '#5B5550']),
    glow(0.17, -0.16, 0.05, ['#8A9B6E', '#3E4A3A'], 0.9),
    glow(0.23, -0.2, 0.045, ['#7E9163', '#384334'], 0.9),
    glow(0.2, -0.25, 0.04, ['#93A577', '#40503D'], 0.85),
    glow(0.7, -0.25, 0.55, '#FFFFFF', [0.35, 0]),
    glow(0.16, -0.06, 0.34, '#FFD6A0', [0, 0.45]),
  ]),
  cafe: room(['#B88A62', '#6E4B33'], 0.2, ['#CDB79F', '#46322A'], ['#A8896B', '#2C2019'], [
    rect([0.8, -0.56, 0.58, 0.5], 0.008, ['#5C3B26', '#2E1D13']),
    glass([0.8, -0.55, 0.54, 0.48], 0.004, ['#F6E2BC', '#252A46'], ['#FCF1DB', '#45405C']),
    grid([0.8, -0.55, 0.54, 0.48], 3, 2, 0.012, ['#5C3B26', '#2E1D13']),
    rect([0.28, -0.2, 0.62, 0.012], 0, ['#6B4630', '#33221A']),
    rect([0.12, -0.25, 0.06, 0.05], 0.01, ['#EFE5D6', '#8F8478']),
    rect([0.22, -0.24, 0.05, 0.04], 0.008, ['#E3D3BE', '#857766']),
    rect([0.34, -0.26, 0.07, 0.06], 0.012, ['#D9C2A6', '#7A6957']),
    rect([0.3, -0.9, 0.004, 0.3], 0, ['#3A2A20', '#1E1510']),
    circle(0.3, -0.58, 0.035, ['#E9C38F', '#FFD9A0']),
    glow(0.3, -0.5, 0.26, '#FFD9A0', [0.25, 0.55]),
    rect([0.52, -0.9, 0.004, 0.24], 0, ['#3A2A20', '#1E1510']),
    circle(0.52, -0.64, 0.028, ['#E9C38F', '#FFD9A0']),
    glow(0.52, -0.57, 0.2, '#FFD9A0', [0.2, 0.5]),
    glow(0.8, -0.2, 0.5, '#FFE1B0', [0.32, 0]),
  ]),
  library: room(['#8DA694', '#56644F'], 0.2, ['#CFC6B2', '#2D3128'], ['#B6AC96', '#22251E'], [
    spines([0.1, -0.95, 0.46, 0.9]),
    spines([0.9, -0.95, 0.46, 0.9]),
    rect([0.5, -0.68, 0.36, 0.62], 0.18, ['#7A5A40', '#3A2A1F']),
    glass([0.5, -0.665, 0.33, 0.6], 0.165, ['#E8EEE6', '#1E2A3A'], ['#F6F8F2', '#33405A']),
    grid([0.5, -0.665, 0.33, 0.6], 2, 3, 0.008, ['#7A5A40', '#3A2A1F']),
    glow(0.5, -0.3, 0.5, '#F4F6EE', [0.3, 0]),
    glow(0.5, 0.04, 0.36, '#F6E3A0', [0.12, 0.42]),
  ]),
  linen: room(['#F2EADC', '#8C7A68'], 0.12, ['#EEE7DB', '#493D3A'], ['#DDD3C4', '#372E2C'], [
    rect([0.26, -0.52, 0.46, 0.52], 0.006, ['#CFC2AE', '#5C4F4A']),
    glass([0.26, -0.51, 0.43, 0.5], 0.003, ['#F4F2EA', '#2E3352'], ['#FBFAF5', '#4A4E6E']),
    rect([0.1, -0.56, 0.16, 0.6], 0.02, ['#F7F2E8', '#7A6A70'], [0.9, 0.75]),
    rect([0.42, -0.56, 0.16, 0.6], 0.02, ['#F7F2E8', '#7A6A70'], [0.9, 0.75]),
    grid([0.1, -0.56, 0.16, 0.6], 4, 1, 0.006, ['#E4DACA', '#665860'], 0.6),
    grid([0.42, -0.56, 0.16, 0.6], 4, 1, 0.006, ['#E4DACA', '#665860'], 0.6),
    glow(0.26, -0.25, 0.5, '#FFFFFF', [0.3, 0]),
    glow(0.82, 0.04, 0.28, '#FFBE73', [0, 0.45]),
  ]),
  night: room(['#C27A55', '#6B4A3B'], 0.22, ['#4E4A7A', '#1F1B2B'], ['#3A3260', '#17131F'], [
    rect([0.7, -0.5, 0.52, 0.48], 0.008, ['#2B2036', '#2A1F1A']),
    glass([0.7, -0.49, 0.48, 0.46], 0.004, ['#FF9A66', '#0E1A33'], ['#FFD2A0', '#22305A']),
    circle(0.62, -0.12, 0.06, '#FFE4B8', [0.95, 0]),
    { t: 'stars', box: [0.7, -0.49, 0.48, 0.46], r: 0.004, color: '#FFFFFF', a: [0, 0.85] },
    circle(0.82, -0.62, 0.03, '#F1EBD0', [0, 1]),
    grid([0.7, -0.49, 0.48, 0.46], 2, 2, 0.012, ['#2B2036', '#2A1F1A']),
    glow(0.66, -0.15, 0.55, '#FFA66E', [0.35, 0]),
    glow(0.2, -0.06, 0.36, '#FFC27A', [0, 0.42]),
  ]),
  default: room(['#FFFFFF', '#3A383F'], 0.12, ['#EEEAE3', '#26252B'], ['#DED9D0', '#1C1B20'], [
    glow(0.7, -0.35, 0.55, ['#FFFFFF', '#B3A4F2'], [0.3, 0.08]),
  ]),
  pool: ground('#7B6847', '#926331'),
  camp: ground('#6E6051', '#865732'),
  picnic: ground('#9B8872', '#B7824F'),
  space: ground('#787A96', '#7C7783'),
}

/**
 * A theme without a painting of its own gets the plain room, so neither `deskBackdropOps` nor
 * `deskEdgeStyle` has to deal with a missing one.
 */
export const deskBackdropOf = (theme: string): DeskBackdrop => DESK_BACKDROPS[theme] ?? DESK_BACKDROPS.default

export type DeskEdgeStyle =
  | { readonly kind: 'blend'; readonly fade: number; readonly color: string }
  | { readonly kind: 'table'; readonly line: number; readonly color: string }

/**
 * Reads the edge from the same entry as the painting, so both change together when a theme is
 * edited. `w` is the weight of the evening and `pageH` the height of a page in pixels.
 */
export function deskEdgeStyle({ theme, w, pageH }: { theme: string; w: number; pageH: number }): DeskEdgeStyle {
  const { edge } = deskBackdropOf(theme)
  // The line keeps its thickness of 1.5 at any zoom; `pageH` plays no part for a table.
  if (edge.kind === 'table') return { kind: 'table', line: 1.5, color: mixDeskColour(edge.line, w) }
  // The fade grows with the page, so it keeps its proportion to the paper: at a page height of 380
  // it is 0.25 × 380 = 95 pixels.
  return { kind: 'blend', fade: DESK_VIEW.desk.fade * pageH, color: mixDeskColour(edge.color, w) }
}
