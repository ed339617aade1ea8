// A planner's cover as a picture for the 3D books, with a strip in the colour of the board's sides at its right.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { BOOK3D_SPEC } from '../../core/book3d/measures.ts'
import { type CoverBook, readCoverModel } from '../../core/cover/model.ts'
import type { CoverFaceKind } from '../../core/cover/places.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { paintCover } from '../../paper/cover/face/painter.ts'
import { CoverMiniature } from '../../paper/cover/face/still-cover.tsx'
import { coverYearsText } from '../../paper/front/period-text.ts'
import { pagesDrawn } from '../../paper/picture/drawn.ts'
import { renderPagePicture } from '../../paper/picture/page-picture.ts'
import { newSurface, releaseCanvas } from '../desk/canvas.ts'
import { letterboxPicture, meanColour } from './canvases.ts'
import { coverPictureKey, drawCoverPicture } from './cover-key.ts'

/**
 * `canvas` is wider than the width asked for, by the strip that `drawCoverPicture` adds in the
 * colour `edge`.
 */
export interface CoverPicture {
  readonly key: string
  readonly canvas: HTMLCanvasElement
  /** "#" and six digits. */
  readonly edge: string
}

type CoverData = Pick<PlannerData, 'ext'>
type Face = Omit<CoverPicture, 'key'>

/**
 * Used where a picture's pixels cannot be read for want of a 2D context.
 */
export const PLAIN_COVER_EDGE = `#${BOOK3D_SPEC.cover.default.color}`

/**
 * Free designs are painted straight on a canvas, the others are rendered by React and then
 * pictured. Failures end as null with a warning, so callers need no catch but must handle null.
 */
export async function captureCoverPicture(
  entry: BookEntry,
  data: CoverData,
  width = 640,
): Promise<CoverPicture | null> {
  try {
    const book = bookOf(entry, data)
    const face = await (isFree(book) ? freeFace(book, width) : standardFace(entry, book, 'daily', width))
    return face && withStrip(coverPictureKey(entry, data), face)
  } catch (error) {
    console.warn('[book3d] the cover picture failed:', error)
    return null
  }
}

export async function weeklyCoverPicture(entry: BookEntry, data: CoverData, width = 480): Promise<CoverPicture | null> {
  try {
    const book = bookOf(entry, data)
    const face = await (isFree(book) ? uprightOnWeekly(book, width) : standardFace(entry, book, 'weekly', width))
    // The suffix keeps this picture apart from the upright one, whose key is otherwise the same.
    return face && withStrip(`${coverPictureKey(entry, data)}:weekly`, face)
  } catch (error) {
    console.warn('[book3d] the weekly cover picture failed:', error)
    return null
  }
}

/** The mean of a band along the picture's four edges. */
export function coverEdgeColour(picture: HTMLCanvasElement): string {
  const surface = picture.getContext('2d')
  if (!surface) return PLAIN_COVER_EDGE
  const { width, height } = picture
  const band = Math.max(1, Math.round(0.04 * Math.min(width, height)))
  // The side bands leave out the top and bottom ones, so no corner is counted twice. At 640 by 900
  // the band is 26 pixels and the sides are 848 high.
  const between = height - 2 * band
  const mean = meanColour([
    surface.getImageData(0, 0, width, band),
    surface.getImageData(0, height - band, width, band),
    surface.getImageData(0, band, band, between),
    surface.getImageData(width - band, band, band, between),
  ])
  // Each channel needs two digits: a mean of 7.6 is rounded to 8 and written as 08.
  return `#${mean.map((value) => Math.round(value).toString(16).padStart(2, '0')).join('')}`.toUpperCase()
}

const bookOf = ({ name, cover }: BookEntry, { ext }: CoverData): CoverBook => ({ name, cover, ext })
const isFree = (book: CoverBook) => readCoverModel(book).mode === 'free'
const withStrip = (key: string, { canvas, edge }: Face): CoverPicture => ({
  key,
  canvas: drawCoverPicture(canvas, edge),
  edge,
})

/**
 * Keeps the proportions of the design page, rounded to whole pixels.
 */
function heightFor(kind: CoverFaceKind, width: number): number {
  return Math.round((width * PAGE_DESIGN_SIZE[kind].height) / PAGE_DESIGN_SIZE[kind].width)
}

async function freeFace(book: CoverBook, width: number): Promise<Face> {
  // The pixels are read back for the edge colour, which `willReadFrequently` prepares the canvas
  // for.
  const surface = newSurface(width, heightFor('daily', width), { willReadFrequently: true })
  const { canvas } = surface
  // The scale turns design units into pixels. The wait matters, as the edge colour is measured
  // from the finished painting.
  await paintCover(surface, book, width / PAGE_DESIGN_SIZE.daily.width)
  return { canvas, edge: coverEdgeColour(canvas) }
}

/** A free design has no landscape form. */
async function uprightOnWeekly(book: CoverBook, width: number): Promise<Face> {
  const height = heightFor('weekly', width)
  // With a height of 300 the upright cover is painted 192 wide. The letterbox then fits it into
  // the landscape face and fills the rest with the cover's own edge colour.
  const upright = await freeFace(book, Math.round(height * 0.64))
  const canvas = letterboxPicture(upright.canvas, width, height, upright.edge)
  // By now the letterbox holds its own copy of the pixels.
  releaseCanvas(upright.canvas)
  return { canvas, edge: upright.edge }
}

/**
 * Mounts the cover in the page for a moment and takes a picture of it. The edge is the accent of
 * the cover's palette, not a mean of pixels as for a free design. Null when the picture could not
 * be made.
 */
async function standardFace(
  entry: BookEntry,
  book: CoverBook,
  kind: CoverFaceKind,
  width: number,
): Promise<Face | null> {
  const size = PAGE_DESIGN_SIZE[kind]
  const holder = Object.assign(document.createElement('div'), { ariaHidden: 'true', inert: true })
  holder.dataset.curlMounts = ''
  // The holder has to stay laid out to be pictured, so it is made transparent rather than hidden
  // with `display: none`. Its fixed position keeps it from moving the page's content.
  holder.style.cssText = 'position: fixed; left: 0; top: 0; z-index: -9; opacity: 0; pointer-events: none'
  const root = createRoot(document.body.appendChild(holder))
  try {
    // The caller may be an effect, where React refuses to draw at once.
    await Promise.resolve()
    const [years, period] = [coverYearsText(entry), plannerPeriodLabel(entry)]
    // `flushSync` puts the cover in the holder before the next line, which waits for its drawing;
    // an ordinary render could leave the holder empty. It is laid out at design size, and only the
    // picture is scaled to `width`.
    flushSync(() => root.render(<CoverMiniature {...{ book, kind, years, period }} width={size.width} />))
    await pagesDrawn(holder)
    const pixels = { pixelWidth: width, pixelHeight: heightFor(kind, width) }
    const picture = await renderPagePicture(holder.firstElementChild as HTMLElement, { ...size, ...pixels })
    return picture.ok ? { canvas: picture.canvas, edge: paletteColour(entry.cover).accent.toUpperCase() } : null
  } finally {
    // Runs after the picture is finished, and also when a step throws, so no holder is left in the
    // page.
    root.unmount()
    holder.remove()
  }
}
