// The twin wire rings of the binding, drawn stroke by stroke onto a canvas of device pixels.

import { RING_HOLES, RING_STYLE, ringWirePaths } from '../../core/page/rings.ts'
import { bindingEdgeOf } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'

/** All of a ring, only what lies beyond the bound edge, or only what lies over the paper. */
export type RingPart = 'all' | 'outside' | 'paper'

export interface RingDrawing {
  readonly kind: PageKind
  /** Screen pixels for each unit of the page. */
  readonly u: number
  /** Where the bound edge lies, across the binding, in screen pixels. */
  readonly outside: number
  readonly part?: RingPart
  /** Where the page begins, along the binding, in screen pixels. */
  readonly along?: number
}

/** So far beside the canvas is a stroke drawn of which only the shadow may be seen. */
const aside = 100_000
const unbounded = 1e7

export function drawBindingRings(surface: CanvasRenderingContext2D, drawing: RingDrawing, pixelRatio: number): void {
  const { kind, u, outside, part = 'all', along = 0 } = drawing
  const leading = bindingEdgeOf(kind) === 'leading'
  const scale = u * pixelRatio
  const x = (leading ? outside : along) * pixelRatio
  const y = (leading ? along : outside) * pixelRatio

  surface.save()
  if (part !== 'all') clipPart(surface, part, leading, Math.round(outside * pixelRatio))
  surface.lineCap = surface.lineJoin = 'round'

  const shadow = leading ? RING_STYLE.shadowLeading : RING_STYLE.shadowTop
  const { wire, dark, mid, light } = RING_STYLE
  for (const hole of RING_HOLES.holes(kind))
    for (const twin of [-1, 1] as const) {
      const paths = ringWirePaths(kind, hole, twin)
      const back = new Path2D(paths.back)
      const front = new Path2D(paths.front)
      const highlight = new Path2D(paths.highlight)
      const stroke = (path: Path2D, colour: string, width: number, alpha = 1) => {
        surface.globalAlpha = alpha
        surface.strokeStyle = colour
        surface.lineWidth = width
        surface.stroke(path)
      }

      surface.setTransform(scale, 0, 0, scale, x - aside, y)
      surface.shadowColor = `rgba(0,0,0,${RING_STYLE.shadowAlpha})`
      surface.shadowBlur = 2 * RING_STYLE.shadowBlur * scale
      surface.shadowOffsetX = aside + shadow.x * scale
      surface.shadowOffsetY = shadow.y * scale
      stroke(front, '#000', wire)

      surface.shadowColor = 'transparent'
      surface.setTransform(scale, 0, 0, scale, x, y)
      stroke(back, dark, wire)
      stroke(back, mid, 0.45 * wire, 0.9)
      stroke(front, dark, wire)
      stroke(front, mid, 0.7 * wire)
      stroke(highlight, light, 0.28 * wire, 0.9)
    }
  surface.restore()
  surface.resetTransform()
}

function clipPart(surface: CanvasRenderingContext2D, part: RingPart, leading: boolean, edge: number): void {
  const [from, to] = part === 'outside' ? [-unbounded, edge] : [edge, unbounded]
  surface.beginPath()
  if (leading) surface.rect(from, -unbounded, to - from, 2 * unbounded)
  else surface.rect(-unbounded, from, 2 * unbounded, to - from)
  surface.clip()
}
