// The picture that is shared: the page with its rings on a backdrop of paper, and a caption below.
import { getBridge } from '../../bridge/current.ts'
import type { Rect } from '../../core/base/rect.ts'
import { INTERFACE_FONT } from '../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { shareLayout, sharePictureSize, type ShareRatio } from '../../core/share/layout.ts'
import { shareText } from '../../core/share/texts.ts'
import { shareFileName } from '../../core/share/words.ts'
import { paperNoiseTexture } from '../../paper/frame/paper-noise.ts'
import { ringBindingDataUrl } from '../../paper/frame/ring-art.ts'
import { renderPagePicture } from '../../paper/picture/page-picture.ts'
import { withStillPage } from '../../paper/picture/still-page.tsx'
import { loadStampWeights } from '../../paper/text/font-waits.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { hideableParts, hideParts, type PrivatePart } from './private-parts.ts'

/**
 * `pos` says which page is drawn, `words` is the caption below it.
 */
export interface ShareTarget {
  readonly pos: PagePosition
  readonly words: string
}

export interface SharePicture {
  /** A PNG as a data address. */
  readonly url: string
  /** What could be hidden on its page. */
  readonly parts: readonly PrivatePart[]
}

/**
 * Both strings are used twice, to load the font and to draw with it. They have to be the same in
 * both places, or the canvas may draw in a face that has not been loaded.
 */
const CAPTION_FONT = `600 31.5px Nunito, ${INTERFACE_FONT}, sans-serif`
const WORDMARK_FONT = `700 34.5px ${INTERFACE_FONT}, 'Nunito Sans', sans-serif`
const WORDMARK = 'quillmoor'

/**
 * Mounts a still copy of the page, turns it into a canvas, and paints from back to front:
 * backdrop, shadows, page, rings, caption. Each layer covers the one before, so the order counts.
 * Rejects when the page or the rings cannot be drawn.
 */
export async function makeSharePicture(
  { pos, words }: ShareTarget,
  hide: readonly PrivatePart[],
  ratio: ShareRatio,
): Promise<SharePicture> {
  // An edit still open is ended and the drafts are written first, so that the page is drawn with
  // the latest words.
  endEdit()
  plannerStore.writeDrafts()
  await loadStampWeights()
  // A canvas does not wait for fonts but falls back to another. A font that fails to load does not
  // stop the picture, hence allSettled.
  await Promise.allSettled([document.fonts.load(CAPTION_FONT, words), document.fonts.load(WORDMARK_FONT, WORDMARK)])

  const { k, x, y, caption, captionLeft } = shareLayout(ratio, pos.kind)
  const design = PAGE_DESIGN_SIZE[pos.kind]
  // On whole pixels, so that its rules stay sharp.
  const place = { x: Math.round(x), y, width: Math.round(design.width * k), height: Math.round(design.height * k) }
  // `k` is in pixels of the picture per unit of the design, the still page in CSS pixels. With a
  // `k` of 1.5 on a screen of 3 device pixels it stands at 0.5.
  const { paper, parts } = await withStillPage(pos, k / devicePixelRatio, async (page) => {
    // The parts returned include those just hidden, so that their switches stay in the sheet and
    // can be turned off again.
    const hideable = hideableParts(page)
    hideParts(
      page,
      hideable.filter((part) => hide.includes(part)),
    )
    return {
      parts: hideable,
      paper: await renderPagePicture(page, { ...design, pixelWidth: place.width, pixelHeight: place.height }),
    }
  })
  if (!paper.ok) throw new Error(paper.error)

  // The size is set before anything is painted, since setting it clears a canvas.
  const surface = Object.assign(document.createElement('canvas'), sharePictureSize(ratio)).getContext('2d')
  if (!surface) throw new Error('no canvas')
  await paintShareBackground(surface)
  paintShadows(surface, place)
  surface.drawImage(paper.canvas, place.x, place.y)
  const { src, box } = ringBindingDataUrl(pos.kind)
  // The box of the rings is in units of the design, measured from the corner of the page, so it is
  // scaled by `k` and moved along with the page.
  surface.drawImage(await imageOf(src), place.x + box.x * k, place.y + box.y * k, box.width * k, box.height * k)
  drawShareCaption(surface, words, captionLeft, place.x + place.width, caption)
  return { url: surface.canvas.toDataURL('image/png'), parts }
}

/** False when the person has left the system's sheet. Where there is none, the picture is downloaded. */
export async function sendSharePicture(url: string, pageName: string, ratio: ShareRatio): Promise<boolean> {
  const name = shareFileName(pageName, ratio)
  const { share } = getBridge()
  // The bridge wants the bare base64, so all up to the first comma goes:
  // 'data:image/png;base64,iVBO' becomes 'iVBO'.
  if (share)
    return share.shareFile({
      name,
      mime: 'image/png',
      base64: url.slice(url.indexOf(',') + 1),
      title: shareText('system'),
    })
  // A download gives no answer, so it counts as shared.
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
  return true
}

async function paintShareBackground(surface: CanvasRenderingContext2D): Promise<void> {
  const { width, height } = surface.canvas
  const shade = surface.createLinearGradient(0, 0, 0, height)
  shade.addColorStop(0, '#EEEAE2')
  shade.addColorStop(1, '#E2DCD1')
  surface.fillStyle = shade
  surface.fillRect(0, 0, width, height)
  // The grain is an extra: without its texture the gradient alone is the backdrop.
  const texture = await imageOf(paperNoiseTexture()).catch(() => null)
  const grain = texture && surface.createPattern(texture, 'repeat')
  if (!grain) return
  grain.setTransform({ a: 1.5, d: 1.5 })
  // Opacity and blending would otherwise carry over to all that is painted later.
  surface.save()
  Object.assign(surface, { fillStyle: grain, globalAlpha: 0.35, globalCompositeOperation: 'multiply' })
  surface.fillRect(0, 0, width, height)
  surface.restore()
}

/**
 * A canvas casts a shadow only from something drawn, so the place of the page is filled twice with
 * paper colour, first with a wide soft shadow, then with a narrow one close to the edge. The page
 * then covers the fill.
 */
function paintShadows(surface: CanvasRenderingContext2D, { x, y, width, height }: Rect): void {
  surface.save()
  surface.fillStyle = PAPER_INK.paper
  for (const [shadowOffsetY, shadowBlur, alpha] of [
    [18, 36, 0.16],
    [1.8, 3, 0.1],
  ]) {
    Object.assign(surface, { shadowOffsetY, shadowBlur, shadowColor: `rgba(0, 0, 0, ${alpha})` })
    surface.fillRect(x, y, width, height)
  }
  // Without this the page and the rings would cast the last shadow too.
  surface.restore()
}

function drawShareCaption(
  surface: CanvasRenderingContext2D,
  words: string,
  left: number,
  right: number,
  baseline: number,
): void {
  surface.save()
  Object.assign(surface, { font: CAPTION_FONT, fillStyle: PAPER_INK.soft })
  surface.fillText(words, left, baseline)
  // Aligned to the right, the wordmark ends at the right edge of the page however wide it is, on
  // the same baseline as the words.
  Object.assign(surface, {
    font: WORDMARK_FONT,
    fillStyle: PAPER_INK.print,
    globalAlpha: 0.75,
    textAlign: 'right',
    letterSpacing: '1.2px',
  })
  surface.fillText(WORDMARK, right, baseline)
  surface.restore()
}

/**
 * Waits until the picture can be painted at once, and rejects if it cannot be decoded. The
 * backdrop goes on without it; for the rings it fails the whole picture.
 */
async function imageOf(src: string): Promise<HTMLImageElement> {
  const image = Object.assign(new Image(), { src })
  await image.decode()
  return image
}
