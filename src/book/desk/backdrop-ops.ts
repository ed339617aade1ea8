// Draws the quick painting behind a desk.
import { clamp } from '../../core/base/numbers.ts'
import { insetRect, type Rect, rectBottom } from '../../core/base/rect.ts'
import type { BackdropOp } from '../../core/desk/backdrop-ops.ts'

export function drawBackdropOp(surface: CanvasRenderingContext2D, op: BackdropOp): void {
  surface.beginPath()
  if ('c' in op) surface.arc(op.c.x, op.c.y, op.r, 0, 2 * Math.PI)
  else if (op.op !== 'stroke') roundedRectPath(surface, op.rect, op.r ?? 0)
  else {
    // A canvas stroke lies half on each side of its path. With a line of 4 the path moves in by 2,
    // so the stroke ends at the edge of the rect, and its radius shrinks by the same 2.
    const half = op.line / 2
    roundedRectPath(surface, insetRect(op.rect, half, half, half, half), op.r - half)
    return Object.assign(surface, { strokeStyle: op.color, lineWidth: op.line }).stroke()
  }
  if ('fill' in op) surface.fillStyle = op.fill
  else {
    const gradient =
      op.op === 'linear'
        ? surface.createLinearGradient(0, op.rect.y, 0, rectBottom(op.rect))
        : surface.createRadialGradient(op.c.x, op.c.y, 0, op.c.x, op.c.y, op.r)
    for (const [at, colour] of op.stops) gradient.addColorStop(at, colour)
    surface.fillStyle = gradient
  }
  surface.fill()
}

function roundedRectPath(surface: CanvasRenderingContext2D, { x, y, width, height }: Rect, radius: number): void {
  // `roundRect` throws on a negative radius, which a thick line can cause: radius 1 less half of 4
  // is -1, drawn as 0. At the other end, 30 on a rect of 40 by 100 becomes 20.
  surface.roundRect(x, y, width, height, clamp(radius, 0, Math.min(width, height) / 2))
}
