// Where a window that has the shape of its page may lie, and how large it is. Frames and areas are in pixels of the desktop; an
// area is the part of a screen that windows may use. `edge` is the side of the page that the palette stands on.
import { padScaleOfUnit } from '../pads/geometry.ts'
import { EDGE_HANDLE, isSideEdge, type PaletteSide, paletteRoomOnEdge } from './palette-edge.ts'
import { type Point, rectBottom, rectMidX, rectMidY, rectRight, rectXYWH, type Rect, type Size } from '../base/rect.ts'
import { ringSideOf, ringStripWidths } from '../page/rings.ts'
import { fitPage, MIN_WINDOW_SIZE, PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import type { PageKind } from '../records/types.ts'
import { roundedRect, sameFrame } from './rects.ts'

/** Width divided by height. */
export const pageAspect = (kind: PageKind) => PAGE_DESIGN_SIZE[kind].width / PAGE_DESIGN_SIZE[kind].height

const MARGIN = 8

const without = (area: Rect, side: PaletteSide, room: number): Rect => {
  if (side === 'left') return { ...area, x: area.x + room, width: area.width - room }
  if (side === 'top') return { ...area, y: area.y + room, height: area.height - room }
  return side === 'right' ? { ...area, width: area.width - room } : { ...area, height: area.height - room }
}

/** The area less the palette and the rings of a page `width` pixels wide. */
function besideCompanions(area: Rect, edge: PaletteSide, kind: PageKind, width: number): Rect {
  const free = without(area, edge, paletteRoomOnEdge(edge, kind, width))
  const bound = ringSideOf(kind)
  return edge === bound ? free : without(free, bound, ringStripWidths(kind, width).outside)
}

/** The part of the area in which a page `width` pixels wide may lie. */
export function usableArea(area: Rect, edge: PaletteSide, kind: PageKind, width: number): Rect {
  const free = besideCompanions(area, edge, kind, width)
  // The room of palette and rings counts as margin.
  const left = Math.max(free.x, edge === 'left' ? free.x : area.x + MARGIN)
  const right = Math.min(rectRight(free), edge === 'right' ? rectRight(free) : rectRight(area) - MARGIN)
  return rectXYWH(left, free.y, Math.max(100, right - left), Math.max(100, free.height))
}

/** The largest page that the area has room for beside its rings and its palette, in the middle of that room. */
function largestPage(area: Rect, kind: PageKind, edge: PaletteSide): { readonly page: Rect; readonly free: Rect } {
  // How much room the rings take depends on the page's own size.
  const { width } = fitPage(kind, besideCompanions(area, edge, kind, 0))
  const free = besideCompanions(area, edge, kind, width)
  return { page: fitPage(kind, free), free }
}

/** The frame of a page that fills the screen: at the top, where its window is dragged by. */
export function fittedFrame(area: Rect, kind: PageKind, edge: PaletteSide): Rect {
  const { page, free } = largestPage(area, kind, edge)
  return roundedRect({ ...page, y: free.y })
}

/** The page in a larger window, which is the desk that it lies on with its rings and its palette. */
export function pageOnDesk({ width, height }: Size, kind: PageKind, edge: PaletteSide): Rect {
  const margin = Math.round(Math.min(28, width * 0.03, height * 0.03))
  const desk = rectXYWH(margin, margin, width - 2 * margin, height - 2 * margin)
  return roundedRect(largestPage(desk, kind, edge).page)
}

/** The smallest planner window. On a screen without room for the usual one, the largest that fits. */
export function leastPageSize(kind: PageKind, area: Rect, edge: PaletteSide): Size {
  const usual = MIN_WINDOW_SIZE[kind]
  const fitted = fittedFrame(area, kind, edge)
  return fitted.width < usual.width ? { width: fitted.width, height: fitted.height } : usual
}

/** Brings a frame into the area, smaller where it must be. Its shape stays. */
export function clampFrameToArea(frame: Rect, kind: PageKind, edge: PaletteSide, area: Rect): Rect {
  let { x, y, width, height } = frame
  let usable = usableArea(area, edge, kind, width)
  if (width > usable.width + 0.5 || height > usable.height + 0.5) {
    const aspect = width / Math.max(height, 1)
    const scale = Math.min(usable.width / width, usable.height / height)
    const middle = rectMidX(frame)
    width = Math.max(Math.floor(width * scale), leastPageSize(kind, area, edge).width)
    height = Math.round(width / aspect)
    x = Math.round(middle - width / 2)
    usable = usableArea(area, edge, kind, width)
  }
  if (x + width > rectRight(usable)) x = rectRight(usable) - width
  x = Math.max(x, usable.x)
  y = Math.max(y, usable.y)
  if (y + height > rectBottom(usable)) y = rectBottom(usable) - height
  return roundedRect({ x, y, width, height })
}

/** The largest page that opens by itself has rings of this thickness. */
const defaultRingsRoom = (kind: PageKind) =>
  ringStripWidths(kind, kind === 'daily' ? LARGEST_DAILY * pageAspect('daily') : LARGEST_WIDE).outside

const LARGEST_DAILY = 1180
const LARGEST_WIDE = 1760

/** How large a page opens that nobody has sized yet. */
export function defaultPageSize(kind: PageKind, area: Rect, edge: PaletteSide): Size {
  const aspect = pageAspect(kind)
  const rings = edge === ringSideOf(kind) ? defaultRingsRoom(kind) : 0
  const palette = EDGE_HANDLE.gap + EDGE_HANDLE.thickness + rings
  const [across, down] = isSideEdge(edge) ? [palette + 40, 0] : [0, palette + 20]
  const [mostWidth, mostHeight] = [area.width - across, area.height - down]
  let width: number
  if (kind === 'daily') {
    width = Math.min(mostWidth, Math.min(0.9 * area.height, LARGEST_DAILY, mostHeight) * aspect)
  } else {
    width = Math.min(0.92 * mostWidth, LARGEST_WIDE, Math.min(0.9 * area.height, mostHeight) * aspect)
  }
  return { width: Math.round(width), height: Math.round(width / aspect) }
}

/** The size that a person gave the page last, else the one it opens with. */
export function pageSizeFor(kind: PageKind, area: Rect, edge: PaletteSide, remembered?: number): Size {
  const least = leastPageSize(kind, area, edge)
  if (remembered !== undefined && remembered > 100) {
    const width = Math.max(Math.round(remembered), least.width)
    return { width, height: Math.round(width / pageAspect(kind)) }
  }
  const size = defaultPageSize(kind, area, edge)
  return size.width < least.width ? least : size
}

/** In whole pixels, or the planner would wander over the screen from one kind of page to the next. */
const halfOf = (width: number) => Math.floor(width / 2)
/** The middle and the top of a page: other kinds of page lie round the same one. */
export const spotOf = ({ x, y, width }: Rect): Point => ({ x: x + halfOf(width), y })
export const pageAtSpot = ({ x, y }: Point, size: Size): Rect => ({ ...size, x: x - halfOf(size.width), y })

/** Where a fitted window goes back to. */
export function unfitFrame(
  before: Rect | null,
  fitted: Rect,
  kind: PageKind,
  edge: PaletteSide,
  area: Rect,
  remembered?: number,
): Rect {
  if (before && !sameFrame(before, fitted)) return before
  const known = remembered !== undefined && Math.abs(remembered - fitted.width) > 2 ? remembered : undefined
  let size = pageSizeFor(kind, area, edge, known)
  if (size.width >= fitted.width - 2) {
    const width = Math.max(Math.round(0.85 * fitted.width), leastPageSize(kind, area, edge).width)
    size = { width, height: Math.round(width / pageAspect(kind)) }
  }
  const usable = usableArea(area, edge, kind, size.width)
  const x = rectMidX(fitted) - size.width / 2
  const y = Math.max(usable.y, rectMidY(usable) - size.height / 2)
  return clampFrameToArea({ ...size, x, y }, kind, edge, area)
}

/** The largest error of height that is corrected when a person has resized the window. */
const SETTLE_MOST = 24

/** The frame in the exact shape of its page; null when it needs no correction or was not meant to have that shape. */
export function settledPageShape(
  bounds: Rect,
  kind: PageKind,
  least: Size = MIN_WINDOW_SIZE[kind],
  aspect = pageAspect(kind),
): Rect | null {
  const height = Math.round(bounds.width / aspect)
  const error = Math.abs(bounds.height - height)
  return error <= 1 || error > SETTLE_MOST || height < least.height - 1 ? null : { ...bounds, height }
}

/** The part of the window that its view draws in, where the view's own report agrees with the window. */
export function paperBox(content: Rect, viewport: Size | null): Rect {
  const agrees =
    viewport !== null &&
    viewport.width > 0 &&
    viewport.height > 0 &&
    Math.abs(viewport.width - content.width) <= 2 &&
    Math.abs(viewport.height - content.height) <= 2
  return agrees ? { ...content, width: viewport.width, height: viewport.height } : content
}

/** How much larger memo pads are drawn so that they stay readable on a page shown that small; null for monthly pages. */
export function padFitOf(kind: PageKind, bounds: Rect): number | null {
  if (kind === 'monthly' || bounds.width <= 0 || bounds.height <= 0) return null
  return padScaleOfUnit(fitPage(kind, bounds).scale)
}
