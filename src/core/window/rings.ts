// The rings beside the bound edge of a page, as a window of their own: where it lies, and when it shows.
import { rectBottom, rectRight, rectXYWH, type Rect } from '../base/rect.ts'
import { ringSideOf, ringStripWidths } from '../page/rings.ts'
import type { PageKind } from '../records/types.ts'

/** Window systems make no thinner windows, in pixels of the device. */
const LEAST_THICKNESS = 40

/** What decides whether rings are shown. */
export interface RingsPlacement {
  readonly page: Rect
  readonly kind: PageKind
  readonly workArea: Rect
  readonly minimized?: boolean
  readonly hidden?: boolean
  readonly fullScreen?: boolean
  readonly maximized?: boolean
  readonly morphing?: boolean
  /** The gallery or two pages are shown. */
  readonly covered?: boolean
}

function stripBeside(page: Rect, kind: PageKind, thickness: number): Rect {
  return ringSideOf(kind) === 'left'
    ? rectXYWH(page.x - thickness, page.y, thickness, page.height)
    : rectXYWH(page.x, page.y - thickness, page.width, thickness)
}

/** The strip outside of the bound edge that lies on the work area across the binding; null when none of it does. */
export function visibleRingsStrip(page: Rect, kind: PageKind, area: Rect): Rect | null {
  const strip = stripBeside(page, kind, ringStripWidths(kind, page.width).outside)
  if (ringSideOf(kind) === 'left') {
    const x = Math.max(strip.x, area.x)
    const width = rectRight(strip) - x
    return width < 1 || strip.x >= rectRight(area) ? null : { ...strip, x, width }
  }
  const y = Math.max(strip.y, area.y)
  const height = rectBottom(strip) - y
  return height < 1 || strip.y >= rectBottom(area) ? null : { ...strip, y, height }
}

/**
 * The frame of the rings' window, how many pixels at its outer side lie off the work area, and whether rings are lost there.
 * It grows outward where the window system wants more: its inner edge is the edge of the page.
 */
export function ringsFrame(
  page: Rect,
  kind: PageKind,
  area: Rect,
  scale = 1,
  leastAcross = 0,
): { readonly frame: Rect; readonly clip: number; readonly cut: boolean } | null {
  const visible = visibleRingsStrip(page, kind, area)
  if (!visible) return null
  const { outside } = ringStripWidths(kind, page.width)
  const thickness = Math.max(outside, Math.ceil(LEAST_THICKNESS / Math.max(0.5, scale)), Math.ceil(leastAcross))
  const frame = stripBeside(page, kind, thickness)
  const upright = ringSideOf(kind) === 'left'
  const clip = upright ? visible.x - frame.x : visible.y - frame.y
  return { frame, clip: Math.max(0, clip), cut: (upright ? visible.width : visible.height) < outside }
}

/** Whether the part of the rings that lies over the paper is drawn. */
export function paperStrandsWanted({ page, ...window }: RingsPlacement): boolean {
  const { minimized, hidden, fullScreen, maximized, morphing } = window
  const away = minimized || hidden || fullScreen || maximized || morphing
  return !away && page.width >= 1 && page.height >= 1
}

export function ringsWanted(placement: RingsPlacement): boolean {
  const { covered, page, kind, workArea } = placement
  return !covered && paperStrandsWanted(placement) && visibleRingsStrip(page, kind, workArea) !== null
}

/** What the rings' view draws from. */
interface RingsDrawn {
  readonly kind: PageKind
  readonly u: number
  readonly outside: number
  readonly along?: number
  readonly clip: number
  readonly visible: boolean
}

/** Whether the view would draw the same again. */
export function sameRingsLayout(a: RingsDrawn, b: RingsDrawn): boolean {
  return (
    a.kind === b.kind &&
    a.visible === b.visible &&
    a.clip === b.clip &&
    Math.abs(a.u - b.u) < 1e-6 &&
    Math.abs(a.outside - b.outside) < 1e-3 &&
    Math.abs((a.along ?? 0) - (b.along ?? 0)) < 1e-3
  )
}
