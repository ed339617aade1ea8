// Strokes on a canvas.
import { remembered } from '../../core/base/produce.ts'
import type { InkStroke } from '../../core/ink/codec.ts'
import { drawableOf, type InkDrawable, piecesOf } from '../../core/ink/drawables.ts'
import type { InkPlacement } from '../../core/ink/frames.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import { usePageScale } from '../frame/page-context.ts'
import { usePixelRatio } from '../frame/rings.tsx'

/** A place in the units of its own layout, and how many of those an ink unit takes. */
export interface InkRoom {
  readonly w: number
  readonly h: number
  readonly unit?: number
}

export const LONGEST_CANVAS_SIDE = 4096

/** Pixels of a canvas for each unit of the layout. */
export function useInkResolution({ w, h }: InkRoom): number {
  const ratio = Math.min(3, Math.max(1, usePixelRatio()))
  const wanted = Math.max(0.25, usePageScale()) * ratio * 1.25
  return Math.min(LONGEST_CANVAS_SIDE / w, LONGEST_CANVAS_SIDE / h, wanted)
}

/** `opaque` leaves the see-through look of a marker to the canvas itself. */
export function paintInkStroke(surface: CanvasRenderingContext2D, drawable: InkDrawable, opaque = false): void {
  surface.globalAlpha = drawable.tool === 'marker' && !opaque ? InkLimits.markerAlpha : 1
  surface.fillStyle = surface.strokeStyle = `#${drawable.color}`
  if ('dot' in drawable) {
    const [x, y, diameter] = drawable.dot
    surface.beginPath()
    surface.arc(x, y, Math.max(0.1, diameter / 2), 0, 2 * Math.PI)
    return surface.fill()
  }
  surface.lineCap = surface.lineJoin = 'round'
  for (const { width, path } of pathsOf(drawable)) {
    surface.lineWidth = width
    surface.stroke(path)
  }
}

/** A stroke of a group, on a surface whose unit is the ink unit. */
export function paintPlaced(
  surface: CanvasRenderingContext2D,
  stroke: InkStroke,
  at: InkPlacement,
  opaque: boolean,
): void {
  const factor = at.s / InkLimits.scale.usual
  surface.save()
  surface.transform(factor, 0, 0, factor, at.x, at.y)
  paintInkStroke(surface, drawableOf(stroke), opaque)
  surface.restore()
}

/** Widths within this share of each other look the same. */
const WIDTH_STEP = 0.04

/** Pieces of one width are one path. Painted one by one they take far longer, and their soft edges add up to a bolder, ragged line. */
export function runsOfOneWidth<Path extends Pick<Path2D, 'moveTo' | 'lineTo'>>(
  drawable: InkDrawable,
  newPath: () => Path,
) {
  const paths = new Map<number, { readonly width: number; readonly path: Path }>()
  let last: number | undefined
  for (const [x0, y0, x1, y1, width] of piecesOf(drawable)) {
    const step = Math.round(Math.log(width) / WIDTH_STEP)
    let run = paths.get(step)
    if (!run) paths.set(step, (run = { width, path: newPath() }))
    if (step !== last) run.path.moveTo(x0, y0)
    run.path.lineTo(x1, y1)
    last = step
  }
  return [...paths.values()]
}

const pathsOf = remembered((drawable: InkDrawable) => runsOfOneWidth(drawable, () => new Path2D()))
