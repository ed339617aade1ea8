// What lies under a finger on the tablet's desk, and how a swipe over it becomes a turn. Points are in pixels of the layout.
import { clamp } from '../base/numbers.ts'
import {
  insetRect,
  type Point,
  type Rect,
  rectBottom,
  rectContains,
  rectRight,
  type Size,
  unionOfRects,
} from '../base/rect.ts'
import { cornerTurnZones } from '../page/corners.ts'
import type { PageKind } from '../records/types.ts'
import type { BindingAxis, EdgeRegion, SwipeTrack, TouchRegion } from './arbiter.ts'
import { bindingAxis, type PlacedPage, ringsStripThickness } from './tablet-layout.ts'
import { doubleTapAllowedAt, type GestureSpot } from './zoom.ts'

export interface TouchedPaper {
  readonly kind: PageKind
  /** Those that hold a page: a closed book has one. */
  readonly pages: readonly PlacedPage[]
  readonly u: number
  /** The memo page on show. */
  readonly memo: Rect | null
}

export const LEAST_CORNER: Size = { width: 56, height: 44 }
const CORNER_TAP_PX = 96
const SCREEN_EDGE_PX = 24

/** How deep the blank edges of the pages are, in design units. */
export const edgeDepths: Record<PageKind, readonly [left: number, right: number]> = {
  daily: [52, 48],
  weekly: [40, 40],
  monthly: [36, 36],
}
export const END_DEPTH = 56

export const edgeZoneWidth = (depth: number, u: number) => clamp(depth * u - 2, 22, 30)

const pageAt = ({ pages }: TouchedPaper, point: Point) => pages.find(({ rect }) => rectContains(rect, point))

/** There the system's own gestures begin. */
export const nearScreenEdge = (x: number, width: number) => x < SCREEN_EDGE_PX || x > width - SCREEN_EDGE_PX

function cornerZone(kind: PageKind, { slot, rect }: PlacedPage, point: Point): EdgeRegion | null {
  const daily = kind === 'daily'
  const [back, forward] = cornerTurnZones(daily ? kind : 'weekly', rect, LEAST_CORNER)
  if (!back || !forward) return null
  const holds = (zone: Rect) => rectContains(zone, { x: point.x - rect.x, y: point.y - rect.y })
  if (slot !== 'verso' && holds(forward)) return daily ? 'edge-next' : 'edge-bottom'
  if (slot === 'main') return holds(back) ? 'edge-prev' : null
  if (slot === 'recto') return null
  if (daily) return holds({ ...back, x: 0 }) ? 'edge-prev' : null
  return holds({ ...forward, y: 0 }) ? 'edge-top' : null
}

export function pageEdgeZone(paper: TouchedPaper, point: Point): TouchRegion {
  const { kind, pages, u } = paper
  const page = pageAt(paper, point)
  if (!page) return 'desk'
  const corner = cornerZone(kind, page, point)
  if (corner) return corner
  const { slot, rect } = page
  const all = unionOfRects(pages.map((one) => one.rect))
  const [left, right] = edgeDepths[kind]
  if (point.x - all.x <= edgeZoneWidth(left, u)) return 'edge-prev'
  if (rectRight(all) - point.x <= edgeZoneWidth(right, u)) return 'edge-next'
  const end = kind === 'daily' ? -1 : edgeZoneWidth(END_DEPTH, u)
  if (slot === 'verso' && point.y - rect.y <= end) return 'edge-top'
  return slot === 'recto' && rectBottom(rect) - point.y <= end ? 'edge-bottom' : 'paper'
}

/** The paper with what binds it: the gutter of a book, the rings of a single page. */
function hitMainRect({ kind, pages, u }: TouchedPaper): Rect | null {
  if (pages.length === 0) return null
  const all = unionOfRects(pages.map(({ rect }) => rect))
  const rings = pages[0]!.slot === 'main' ? ringsStripThickness(u) : 0
  return bindingAxis(kind) === 'v' ? insetRect(all, -rings, 0, 0, 0) : insetRect(all, 0, -rings, 0, 0)
}

export function touchRegionAndSpot(
  paper: TouchedPaper,
  region: TouchRegion,
  point: Point,
  onDeskPad: boolean,
): { readonly region: TouchRegion; readonly spot: GestureSpot } {
  if (paper.memo && rectContains(paper.memo, point))
    return { region: region === 'desk' ? 'paper' : region, spot: 'memo' }
  if (region !== 'desk') return { region, spot: region === 'paper' ? 'page' : region === 'timetable' ? region : 'zone' }
  const main = hitMainRect(paper)
  if (main && rectContains(main, point)) return { region: 'paper', spot: 'page' }
  return { region, spot: onDeskPad ? 'pad' : 'outside' }
}

/** A tap on an outer corner of the open book turns it. */
export function cornerTapTurn(paper: TouchedPaper, region: TouchRegion, point: Point): 1 | 0 | -1 {
  const page = pageAt(paper, point)
  if (!page || page.slot === 'main') return 0
  const low = point.y >= rectBottom(page.rect) - CORNER_TAP_PX
  const right = point.x >= rectRight(page.rect) - CORNER_TAP_PX
  if ((region === 'edge-next' && page.slot === 'recto' && low) || (region === 'edge-bottom' && right)) return 1
  return (region === 'edge-prev' && page.slot === 'verso' && low) || (region === 'edge-top' && right) ? -1 : 0
}

export function doubleTapZoomsAt(paper: TouchedPaper, point: Point, onEdge: boolean): boolean {
  const page = pageAt(paper, point)
  if (!page || paper.u <= 0) return true
  const onPage = { x: (point.x - page.rect.x) / paper.u, y: (point.y - page.rect.y) / paper.u }
  return doubleTapAllowedAt(onPage, paper.kind, onEdge)
}

export const isEdgeFling = (dx: number, dy: number) => Math.abs(dx) >= 64 && Math.abs(dx) > 2 * Math.abs(dy)

export const trackOffset = ({ axis, x0, y0, x, y }: SwipeTrack): number => (axis === 'x' ? x - x0 : y - y0)

/** The way of a finger for a whole flat turn. */
export function fingerTurnSpan(page: Rect, binding: BindingAxis, { axis }: SwipeTrack): number {
  if (axis === 'y') return page.height
  return binding === 'h' ? page.width : 0.9 * page.width
}

/** By how much the curl outruns the finger, so that the paper that was taken hold of stays under it. */
export function curlSwipeGain(page: Rect, binding: BindingAxis, track: SwipeTrack): number {
  const [fromBinding, along, across] =
    binding === 'h' ? [track.x0 - page.x, page.width, page.height] : [track.y0 - page.y, page.height, page.width]
  if (along <= 1) return 1
  const alongBinding = (binding === 'h') === (track.axis === 'x')
  const straight = trackOffset(track) < 0 ? Math.max(2 * fromBinding, along) : along
  const travel = alongBinding ? straight : 0.9 * Math.max(across, 1)
  return (2.08 * along) / (1.4 * Math.max(travel, 1))
}
