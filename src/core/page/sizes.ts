// How large the pages are, where they are bound, and how they fit into a room.

import type { PageKind } from '../records/types.ts'
import type { Rect, Size } from '../base/rect.ts'

/** In design units; everything on a page is placed in these. */
export const PAGE_DESIGN_SIZE: Readonly<Record<PageKind, Size>> = {
  daily: { width: 1277, height: 2000 },
  weekly: { width: 2000, height: 1277 },
  monthly: { width: 2000, height: 1277 },
}

/** The smallest planner window, in pixels. */
export const MIN_WINDOW_SIZE: Readonly<Record<PageKind, Size>> = {
  daily: { width: 358, height: 560 },
  weekly: { width: 860, height: 549 },
  monthly: { width: 860, height: 549 },
}

export type BindingEdge = 'leading' | 'top'

export function bindingEdgeOf(kind: PageKind): BindingEdge {
  return kind === 'daily' ? 'leading' : 'top'
}

/**
 * A browser counts every pixel that its window touches. Where those of the display are smaller it names up to two that are not there,
 * and a page in the middle of them would leave a white edge beside its rings.
 */
const ROUNDED_ROOM = 2

/** The page centred in a rectangle: as large as fits, or at a given scale. `scale` is pixels for each design unit. */
export function fitPage(kind: PageKind, room: Rect, scale?: number): Rect & { readonly scale: number } {
  const page = PAGE_DESIGN_SIZE[kind]
  const used = scale ?? Math.min(room.width / page.width, room.height / page.height)
  const width = page.width * used
  const height = page.height * used
  const margin = (spare: number) => (spare < ROUNDED_ROOM ? 0 : spare / 2)
  return {
    x: room.x + margin(room.width - width),
    y: room.y + margin(room.height - height),
    width,
    height,
    scale: used,
  }
}

/**
 * The fitted page on whole device pixels: hairlines stay sharp, and a picture of the page covers it exactly. Its sides
 * may differ from the scale by less than a pixel.
 */
export function fitPageRect(
  kind: PageKind,
  room: Rect,
  pixelRatio: number,
  scale?: number,
): ReturnType<typeof fitPage> {
  const { x, y, width, height, scale: used } = fitPage(kind, room, scale)
  const whole = (value: number) => Math.round(value * pixelRatio) / pixelRatio
  const smallest = 1 / pixelRatio
  return {
    x: whole(x),
    y: whole(y),
    width: Math.max(smallest, whole(width)),
    height: Math.max(smallest, whole(height)),
    scale: used,
  }
}

/** Whether the fitted page leaves a visible margin of its window empty. */
export function pageLetterboxed(room: Rect, kind: PageKind): boolean {
  const page = fitPage(kind, room)
  return room.width - page.width > 24 || room.height - page.height > 24
}
