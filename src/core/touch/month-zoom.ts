// The zoom of the touch forms' month, which scrolls like any long sheet.
import { clamp } from '../base/numbers.ts'
import type { Point } from '../base/rect.ts'

export const MONTH_ZOOM_LIMITS = { min: 1, max: 3, doubleTap: 2.2, snap: 1.06 } as const
const { min, max, snap } = MONTH_ZOOM_LIMITS

export const snapMonthZoom = (zoom: number): number => (zoom < snap ? 1 : clamp(zoom, min, max))

/** While fingers hold it, it gives way a little. */
export const heldMonthZoom = (zoom: number): number => clamp(zoom, 0.85 * min, 1.15 * max)

/** The scroll that keeps a point of the sheet under the fingers' centre when the sheet grows by `factor`. */
export const scrollAfterZoom = (pad: Point, local: Point, factor: number, centre: Point): Point => ({
  x: Math.max(0, pad.x + local.x * factor - centre.x),
  y: Math.max(0, pad.y + local.y * factor - centre.y),
})
