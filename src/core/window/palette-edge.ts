// What surrounds a page on the desktop: the palette beside it, the caption buttons on it and the band it is dragged by.
// Everything is in screen pixels.

import { clamp } from '../base/numbers.ts'
import type { PageKind } from '../records/types.ts'
import { rectBottom, rectMidX, rectMidY, rectRight, rectXYWH, type Rect, type Size } from '../base/rect.ts'
import { RING_HOLES, RING_STYLE, ringSideOf, ringStripWidths } from '../page/rings.ts'
import { bindingEdgeOf } from '../page/sizes.ts'

/** In the order in which they are offered. */
export const PALETTE_EDGES = ['right', 'left', 'top', 'bottom'] as const
export type PaletteSide = (typeof PALETTE_EDGES)[number]

export const isPaletteEdge = (value: unknown): value is PaletteSide => PALETTE_EDGES.some((edge) => edge === value)

/** A size made longer along the edge that the palette stands on. */
export function lengthened({ width, height }: Size, edge: PaletteSide, by: number): Size {
  return isSideEdge(edge) ? { width, height: height + by } : { width: width + by, height }
}

/** Beside the paper the palette stands upright; above and below it lies along it. */
export const isSideEdge = (edge: PaletteSide) => edge === 'left' || edge === 'right'

/** The palette's distance from the page and the handle that it collapses to; delays are in seconds. */
export const EDGE_HANDLE = {
  thickness: 78,
  margin: 6,
  radius: 20,
  handleThickness: 26,
  handleLength: 116,
  hoverDelay: 0.12,
  leaveDelay: 0.6,
  flashDuration: 1.2,
  gap: 14,
} as const

export const oppositeSide: Readonly<Record<PaletteSide, PaletteSide>> = {
  right: 'left',
  left: 'right',
  top: 'bottom',
  bottom: 'top',
}

/** The room that the rings take on a side of a page shown `width` pixels wide. */
export function ringsOnSide(side: PaletteSide, kind: PageKind, width: number): number {
  return side === ringSideOf(kind) ? ringStripWidths(kind, width).outside : 0
}

/** The room that a palette needs on its side of a page shown `width` pixels wide. */
export function paletteRoomOnEdge(edge: PaletteSide, kind: PageKind, width: number): number {
  return EDGE_HANDLE.gap + EDGE_HANDLE.thickness + 20 + ringsOnSide(edge, kind, width)
}

/** A palette beside the page, clear of the rings on the bound side. */
export function paletteBesidePage({ width, height }: Size, side: PaletteSide, page: Rect, kind: PageKind): Rect {
  const away = EDGE_HANDLE.gap + ringsOnSide(side, kind, page.width)
  const [middleX, middleY] = [rectMidX(page) - width / 2, rectMidY(page) - height / 2]
  const places: Record<PaletteSide, [x: number, y: number]> = {
    right: [rectRight(page) + away, middleY],
    left: [page.x - away - width, middleY],
    top: [middleX, page.y - away - height],
    bottom: [middleX, rectBottom(page) + away],
  }
  return rectXYWH(...places[side], width, height)
}

/** How far a rectangle reaches beyond the area on a side; it fits at 0 or less. */
export function overflowOn(side: PaletteSide, rect: Rect, area: Rect): number {
  if (side === 'right') return rectRight(rect) - rectRight(area)
  if (side === 'left') return area.x - rect.x
  return side === 'top' ? area.y - rect.y : rectBottom(rect) - rectBottom(area)
}

/** Whether there is room for a palette on the edge or on the opposite one. */
export function paletteFitsBeside(page: Rect, kind: PageKind, edge: PaletteSide, area: Rect): boolean {
  const across = EDGE_HANDLE.thickness + 2 * EDGE_HANDLE.margin
  const size = { width: across, height: across }
  return [edge, oppositeSide[edge]].some(
    (side) => overflowOn(side, paletteBesidePage(size, side, page, kind), area) <= 0,
  )
}

const acrossMargin = 8

/** Places the palette inside the work area: on its side, on the opposite one where there is more room, else pushed in. */
export function placePaletteBeside(
  size: Size,
  page: Rect,
  area: Rect,
  side: PaletteSide,
  kind: PageKind,
  flip = true,
): { readonly frame: Rect; readonly side: PaletteSide } {
  let chosen = side
  let frame = paletteBesidePage(size, side, page, kind)
  const overflow = overflowOn(side, frame, area)
  if (overflow > 0 && flip) {
    const other = paletteBesidePage(size, oppositeSide[side], page, kind)
    const otherOverflow = overflowOn(oppositeSide[side], other, area)
    if (otherOverflow <= 0 || otherOverflow < overflow) [chosen, frame] = [oppositeSide[side], other]
  }
  let { x, y } = frame
  const beyond = Math.max(0, overflowOn(chosen, frame, area))
  if (isSideEdge(chosen)) {
    x += chosen === 'right' ? -beyond : beyond
    y = Math.max(Math.min(y, rectBottom(area) - size.height - acrossMargin), area.y + acrossMargin)
  } else {
    y += chosen === 'bottom' ? -beyond : beyond
    x = Math.max(Math.min(x, rectRight(area) - size.width - acrossMargin), area.x + acrossMargin)
  }
  return { frame: rectXYWH(Math.round(x), Math.round(y), size.width, size.height), side: chosen }
}

/** The handle of a collapsed palette, on the edge of its frame that faces the page. */
export function paletteHandleRect(frame: Rect, side: PaletteSide): Rect {
  const across = EDGE_HANDLE.handleThickness + 2 * EDGE_HANDLE.margin
  const along = EDGE_HANDLE.handleLength + 2 * EDGE_HANDLE.margin
  const [width, height] = isSideEdge(side) ? [across, along] : [along, across]
  const [middleX, middleY] = [rectMidX(frame) - width / 2, rectMidY(frame) - height / 2]
  const places: Record<PaletteSide, [x: number, y: number]> = {
    right: [frame.x, middleY],
    left: [rectRight(frame) - width, middleY],
    top: [middleX, rectBottom(frame) - height],
    bottom: [middleX, frame.y],
  }
  const [x, y] = places[side]
  return rectXYWH(Math.round(x), Math.round(y), width, height)
}

export const CAPTION_LAYOUT = {
  left: 5,
  top: 5,
  gap: 2,
  groupGap: 6,
  maxButton: 30,
  minButton: 16,
  maxHeight: 24,
  minHeight: 13,
  air: 2,
} as const

/** Free paper at the top of a page, in design units: for the caption buttons and for the band the page is dragged by. */
export const CAPTION_ROOM: Readonly<Record<PageKind, number>> = { daily: 63, weekly: 58, monthly: 86 }
export const DRAG_BAND: Readonly<Record<PageKind, number>> = { daily: 70, weekly: 58, monthly: 86 }

export interface CaptionRow {
  readonly x: number
  readonly y: number
  /** Width of a button. */
  readonly button: number
  readonly height: number
  readonly gap: number
  readonly width: number
  readonly glyph: number
  readonly count: number
  /** Room between the page's own buttons and those of the window. */
  readonly groupGap: number
  readonly fits: boolean
}

/** The caption buttons of a page shown with `u` pixels for each design unit. On a top binding they end before the first ring. */
export function captionLayout(kind: PageKind, u: number, count = 3): CaptionRow {
  const { left, top, gap, maxButton, minButton, maxHeight, minHeight, air } = CAPTION_LAYOUT
  const groupGap = count > 3 ? CAPTION_LAYOUT.groupGap : 0
  const height = clamp(Math.floor(CAPTION_ROOM[kind] * u - air - top), minHeight, maxHeight)
  const spaces = (count - 1) * gap + groupGap
  const free =
    bindingEdgeOf(kind) === 'top' ? Math.floor((firstRingStart(kind) * u - air - left - spaces) / count) : maxButton
  const button = clamp(free, minButton, maxButton)
  const glyph = clamp(Math.min(height, button) - 6, 8, 10)
  const width = count * button + spaces
  return { x: left, y: top, button, height, gap, width, glyph, count, groupGap, fits: free >= minButton }
}

function firstRingStart(kind: PageKind): number {
  const { twin, rr, wire } = RING_STYLE
  return rectMidX(RING_HOLES.holes(kind)[0]!) - twin - rr - wire / 2
}

/** With the buttons for pinning and folding where there is room for them. */
export function captionLayoutFull(kind: PageKind, u: number): CaptionRow {
  const full = captionLayout(kind, u, 5)
  return full.fits ? full : captionLayout(kind, u)
}

export function dragBandHeight(kind: PageKind, u: number): number {
  return clamp(Math.floor(DRAG_BAND[kind] * u), 10, 24)
}
