// The outlines that both tours draw: a bubble with its pointer, and a curtain with holes.
import { clamp } from '../base/numbers.ts'
import { type Rect, rectBottom, rectRight, rectXYWH, type Size } from '../base/rect.ts'

export type BubbleEdge = 'top' | 'bottom' | 'leading' | 'trailing'

/** `pos` counts from the bubble's left edge, or at a side from its middle. */
export interface BubbleArrow {
  readonly edge: BubbleEdge
  readonly pos: number
}

export interface BubblePlace extends Rect {
  readonly arrow: BubbleArrow | null
}

const ARROW = 9
export const HOLE_RADIUS = 10

const path = (parts: TemplateStringsArray, ...numbers: number[]) =>
  String.raw(parts, ...numbers.map((number) => Math.round(number * 100) / 100))

export function coachMarkPath(w: number, h: number, arrow: BubbleArrow | null, radius = 14): string {
  const r = Math.min(radius, w / 2, h / 2)
  const inset = r + ARROW
  const sideways = arrow?.edge === 'leading' || arrow?.edge === 'trailing'
  const length = sideways ? h : w
  const edge = length > 2 * inset ? arrow?.edge : undefined
  const at = clamp((arrow?.pos ?? 0) + (sideways ? h / 2 : 0), inset, length - inset)
  const [from, to] = [at - ARROW, at + ARROW]
  const corner = (x: number, y: number) => path`A${r} ${r} 0 0 1 ${x} ${y}`
  return [
    path`M${r} 0`,
    edge === 'top' && path`H${from}L${at} ${-ARROW}L${to} 0`,
    path`H${w - r}` + corner(w, r),
    edge === 'trailing' && path`V${from}L${w + ARROW} ${at}L${w} ${to}`,
    path`V${h - r}` + corner(w - r, h),
    edge === 'bottom' && path`H${to}L${at} ${h + ARROW}L${from} ${h}`,
    path`H${r}` + corner(0, h - r),
    edge === 'leading' && path`V${to}L${-ARROW} ${at}L0 ${from}`,
    path`V${r}` + corner(r, 0) + 'Z',
  ]
    .filter(Boolean)
    .join('')
}

/** Filled by the even-odd rule it covers all but the holes, which must not overlap. */
export function spotlightPath({ width, height }: Size, holes: readonly Rect[]): string {
  const rounded = ({ x, y, width: w, height: h }: Rect) => {
    const r = Math.min(HOLE_RADIUS, w / 2, h / 2)
    const corner = (dx: number, dy: number) => path`a${r} ${r} 0 0 1 ${dx * r} ${dy * r}`
    const [across, down] = [w - 2 * r, h - 2 * r]
    return (
      path`M${x + r} ${y}h${across}` +
      corner(1, 1) +
      path`v${down}` +
      corner(-1, 1) +
      path`h${-across}` +
      corner(-1, -1) +
      path`v${-down}` +
      corner(1, -1) +
      'Z'
    )
  }
  return path`M0 0H${width}V${height}H0Z` + holes.map(rounded).join('')
}

export const grownRect = ({ x, y, width, height }: Rect, by: number): Rect =>
  rectXYWH(x - by, y - by, width + 2 * by, height + 2 * by)

/** Null unless they share more than `least` in both directions. */
export function overlapOf(a: Rect, b: Rect, least = 0): Rect | null {
  const [x, y] = [Math.max(a.x, b.x), Math.max(a.y, b.y)]
  const both = rectXYWH(x, y, Math.min(rectRight(a), rectRight(b)) - x, Math.min(rectBottom(a), rectBottom(b)) - y)
  return both.width > least && both.height > least ? both : null
}

/** Each grown by `pad` and kept a little inside the screen; what is all but gone then is left out. */
export function padHoles(rects: readonly Rect[], pad: number, screen: Size): Rect[] {
  const inside = grownRect({ x: 0, y: 0, ...screen }, -3)
  return rects.flatMap(
    (rect) => (rect.width > 0 && rect.height > 0 && overlapOf(grownRect(rect, pad), inside, 4)) || [],
  )
}

/** A page as it lies on the screen, with `u` pixels for each of its units. */
export interface PageBox {
  readonly box: Rect
  readonly u: number
}

export const onScreen = ({ box, u }: PageBox, { x, y, width, height }: Rect): Rect =>
  rectXYWH(box.x + x * u, box.y + y * u, width * u, height * u)
