// Paints a drawing's operations on a canvas, for covers that become pictures.
import type { ArtOp } from '../../../core/art/ops.ts'
import { compactJoin } from '../../../core/art/path.ts'

type Surface = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Leaves the surface as it found it, also when the clips of the list are not balanced. */
export function paintArtOps(surface: Surface, ops: readonly ArtOp[], dx = 0, dy = 0): void {
  let openClips = 0
  surface.save()
  surface.translate(dx, dy)
  for (const op of ops) {
    if (op.op === 'restore') {
      if (openClips === 0) continue
      openClips--
      surface.restore()
    } else if (op.op === 'clip') {
      openClips++
      surface.save()
      surface.clip(new Path2D(compactJoin(op.d)))
    } else paint(surface, op)
  }
  for (; openClips >= 0; openClips--) surface.restore()
}

function paint(surface: Surface, op: Exclude<ArtOp, { op: 'clip' | 'restore' }>): void {
  surface.globalAlpha = op.op === 'image' ? 1 : (op.a ?? 1)
  if (op.op === 'image') {
    const picture = cachedImage(op.url)
    if (picture) surface.drawImage(picture, op.x, op.y, op.w, op.h)
  } else if (op.op === 'fill') {
    surface.fillStyle = `#${op.color}`
    surface.fill(new Path2D(compactJoin(op.d)))
  } else {
    surface.strokeStyle = `#${op.color}`
    surface.lineWidth = op.w
    surface.lineCap = op.cap
    surface.lineJoin = op.join
    surface.setLineDash(op.dash ?? [])
    surface.stroke(new Path2D(compactJoin(op.d)))
  }
}

const pictures = new Map<string, HTMLImageElement>()

/** The first call starts loading. A picture that cannot be loaded is never given. */
export function cachedImage(url: string): HTMLImageElement | null {
  if (typeof Image === 'undefined') return null
  let picture = pictures.get(url)
  if (!picture) {
    pictures.set(url, (picture = new Image()))
    picture.src = url
  }
  return picture.complete && picture.naturalWidth > 0 ? picture : null
}
