// Which pages of the paper the 3D book shows, and how finely it takes their picture.
import type { Size } from '../../core/base/rect.ts'
import { BOOK3D_TUNING } from '../../core/book3d/decide.ts'
import type { OpenBookSides } from '../../core/book3d/layouts.ts'
import { BOOK3D_SPEC } from '../../core/book3d/measures.ts'

export const liveTextureScale = ({ width, height }: Size, pixelRatio: number): number =>
  Math.min(
    BOOK3D_SPEC.liveTexture.maxLongEdgePx / Math.max(width, height, 1),
    Math.max(1, pixelRatio) * BOOK3D_TUNING.textureScale,
  )

/** Null where a single page shows. */
export function openBookSides(root: ParentNode): OpenBookSides | null {
  const book = root.querySelector('.tb-openbook:not(.tb-slot[inert] *)')
  if (!book) return null
  const isLive = (slot: keyof OpenBookSides) => book.querySelector(`.tb-page.live[data-qm-slot="${slot}"]`) !== null
  return { verso: isLive('verso') || book.querySelector('[data-memo-page]') !== null, recto: isLive('recto') }
}
