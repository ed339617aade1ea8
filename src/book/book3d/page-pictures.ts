// The pages that lie on the paper, drawn into one picture of it.
import type { Rect } from '../../core/base/rect.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { renderPagePicture } from '../../paper/picture/page-picture.ts'
import { newSurface, OPAQUE, releaseCanvas } from '../desk/canvas.ts'
import { liveTextureScale } from './live-pages.ts'

/**
 * All or nothing: if one page fails the result is null, so no picture with a gap gets out. With no
 * pages it is plain paper.
 */
export async function capturePagePictures(
  paper: Rect,
  pages: readonly HTMLElement[],
  pixelRatio: number,
): Promise<HTMLCanvasElement | null> {
  const scale = liveTextureScale(paper, pixelRatio)
  const pixels = (length: number) => Math.round(length * scale)
  const surface = newSurface(paper.width * scale, paper.height * scale, OPAQUE)
  const { canvas } = surface
  surface.fillStyle = PAPER_INK.paper
  surface.fillRect(0, 0, canvas.width, canvas.height)
  // One canvas serves all the pages in turn, so each must be drawn onto the surface before the
  // next is rendered.
  const scratch = document.createElement('canvas')
  try {
    for (const page of pages) {
      const { x, y, width, height } = page.getBoundingClientRect()
      const size = { width, height, pixelWidth: pixels(width), pixelHeight: pixels(height) }
      const picture = await renderPagePicture(page, size, { canvas: scratch })
      if (!picture.ok) {
        console.warn('[book3d] page picture failed:', picture.error)
        return null
      }
      // Places are measured from the paper's corner: at scale 2, a page at x 210 on a paper at x
      // 10 lands at pixel 400.
      surface.drawImage(scratch, pixels(x - paper.x), pixels(y - paper.y))
    }
    return canvas
  } finally {
    releaseCanvas(scratch)
  }
}
