// The open book on whole device pixels, and the canvas of its curl.

import { type Point, type Rect, rectBottom, rectRight, type Size, unionOfRects } from '../../core/base/rect.ts'
import { coilRadius } from '../../core/page/coil.ts'
import type { SpreadHalves } from '../../core/page/spread.ts'
import type { CurlSpreadGeometry } from '../curl/spread-leaf.ts'
import type { OpenBookGeometry } from './leaf-turn.ts'

const moved = (rect: Rect, x: number, y: number): Rect => ({ ...rect, x: rect.x + x, y: rect.y + y })

/** Two days side by side, with their corner at `at`. */
export function spreadGeometry({ verso, recto, hinge, gutter }: SpreadHalves, at: Point): OpenBookGeometry {
  return { axis: 'h', verso: moved(verso, at.x, at.y), recto: moved(recto, at.x, at.y), hinge: hinge + at.x, gutter }
}

/**
 * A picture covers its page exactly only there. Sizes are rounded up, so that no line of the desk shows at the edge of a window
 * that the book fills; the hinge stays in the middle, or a leaf would land beside its page.
 */
export function onDevicePixels(geo: OpenBookGeometry, ratio: number): OpenBookGeometry {
  const place = (value: number) => Math.round(value * ratio) / ratio
  const size = (value: number) => Math.ceil(value * ratio - 0.01) / ratio
  const page = ({ x, y }: Rect) => ({
    x: place(x),
    y: place(y),
    width: size(geo.recto.width),
    height: size(geo.recto.height),
  })
  const [verso, recto] = [page(geo.verso), page(geo.recto)]
  const [from, to] = geo.axis === 'h' ? [rectRight(verso), recto.x] : [rectBottom(verso), recto.y]
  return { axis: geo.axis, verso, recto, hinge: (from + to) / 2, gutter: to - from }
}

export interface CurlOverlayPlace {
  readonly origin: Point
  readonly spread: CurlSpreadGeometry
}

/** A leaf that leans reaches beyond the book along its binding, unless the window ends there. */
export function bookGeometry(geo: OpenBookGeometry, u: number, ratio: number, mostMargin = Infinity): CurlOverlayPlace {
  const { axis, verso, recto, hinge, gutter } = geo
  const bounds = unionOfRects([verso, recto])
  const margin = Math.round(Math.min(0.12 * (axis === 'h' ? recto.height : recto.width), mostMargin) * ratio) / ratio
  const [dx, dy] = axis === 'h' ? [0, margin] : [margin, 0]
  const origin = { x: bounds.x - dx, y: bounds.y - dy }
  const overlaySize: Size = { width: bounds.width + 2 * dx, height: bounds.height + 2 * dy }
  return {
    origin,
    spread: {
      axis: axis === 'h' ? 'vertical' : 'horizontal',
      overlaySize,
      hinge: hinge - (axis === 'h' ? origin.x : origin.y),
      halfGutter: gutter / 2,
      coil: coilRadius(gutter, u),
      versoRect: moved(verso, -origin.x, -origin.y),
      rectoRect: moved(recto, -origin.x, -origin.y),
    },
  }
}
