// The small pictures of the books that need no file: page edges, linen, a blank page, the shadow on the desk.
import { clamp } from '../../../core/base/numbers.ts'
import { xorshift32 } from '../../../core/base/random.ts'
import { boundsSize, boundsToRect, type DeskBounds, hingeStrip, shadowBoundsOf } from '../../../core/book3d/bodies.ts'
import { BOOK3D_TUNING } from '../../../core/book3d/decide.ts'
import { type BookLayout, holePositionsCm, layoutParts } from '../../../core/book3d/layouts.ts'
import { bakedDefaultLightSet, type SoftShadow } from '../../../core/book3d/light-sets.ts'
import { BOOK3D_SPEC, parseHex } from '../../../core/book3d/measures.ts'
import { changedPicture, paintedCanvas, type Picture } from '../canvases.ts'

/**
 * Paints the books' small pictures with canvas calls, lengths mostly taken from the book's
 * measures in centimetres and turned into pixels. The drawing functions hand their strokes to
 * `paintedCanvas`, while `capGutterShadow` edits the alpha of a picture that exists already. Both
 * desk shadows end in `deskShadow`, which lays a soft and a contact shadow over each other. The
 * random grain and page lines come from fixed seeds, so a picture of the same size comes out alike
 * each time.
 */
const { paper, book, shadow, textures } = BOOK3D_SPEC

/**
 * The shifts pick red, green and blue out of one number: #804020 at factor 0.5 gives rgb(64 32
 * 16).
 */
export function shadedColour(hex: string, factor = 1): string {
  const channels = [16, 8, 0].map((shift) => Math.round(((parseHex(hex) >> shift) & 255) * factor))
  return `rgb(${channels.join(' ')})`
}

/** Repeats once in a centimetre along a wall; its height is a whole block's. */
export function pageEdgeTexture(): HTMLCanvasElement {
  const { pageEdgeLines: lines, pageEdgeShade: shade, pageEdgeUnevenCm } = book
  // At least four pixels go to each line, or the dark gaps would run together.
  return paintedCanvas(16, Math.max(textures.bakedPx.pageEdge[1], lines * 4), (surface, { width, height }) => {
    const band = (y: number, thick: number, factor: number) => {
      surface.fillStyle = shadedColour(paper.color, factor)
      surface.fillRect(0, y, width, thick)
    }
    const random = xorshift32(24301)
    const pitch = height / lines
    // With a pitch of 4 pixels the gap is 1.12; it never falls below one pixel.
    const gap = Math.max(1, 0.28 * pitch)
    // The ground comes first: bands start at fractions of a pixel, and their soft edges would
    // otherwise let transparency through.
    band(0, height, shade.edge)
    for (let line = 0; line < lines; line++) {
      // The random part reaches two times `pageEdgeUnevenCm` either way; the cap keeps a line from
      // outshining the paper.
      band(line * pitch, pitch, Math.min(1, shade.edge + (random() - 0.5) * 4 * pageEdgeUnevenCm))
      band((line + 1) * pitch - gap, gap, shade.edge * shade.lineDark)
    }
    // Painted last, since it covers the upper part of the first line.
    band(0, Math.max(1, 0.6 * pitch), shade.top)
  })
}

export function coverGrainTexture(size = 256): HTMLCanvasElement {
  const random = xorshift32(4583)
  // One offset between -11 and 11 for each thread.
  const threads = () => Array.from({ length: size }, () => (random() - 0.5) * 22)
  const [rows, columns] = [threads(), threads()]
  return paintedCanvas(size, size, (surface) => {
    const pixels = surface.createImageData(size, size)
    for (let at = 0; at < size * size; at++) {
      // Row, column and speckle together range from 209 to 263; the pixel array clamps what
      // exceeds 255.
      const grey = 236 + rows[Math.floor(at / size)]! + columns[at % size]! + (random() - 0.5) * 10
      pixels.data.fill(grey, 4 * at, 4 * at + 3)[4 * at + 3] = 255
    }
    surface.putImageData(pixels, 0, 0)
  })
}

export function plainPageTexture(layout: BookLayout, pxPerCm = 48): HTMLCanvasElement {
  const { pageCm, holes, bindingEdge } = layoutParts(layout).page
  const [width, height] = pageCm
  return paintedCanvas(width * pxPerCm, height * pxPerCm, (surface, canvas) => {
    surface.fillStyle = shadedColour(paper.color)
    surface.fillRect(0, 0, canvas.width, canvas.height)
    // From here on the drawing is in centimetres; the ground above was filled in pixels.
    surface.scale(pxPerCm, pxPerCm)
    // A rule is never thinner than one pixel: at 16 pixels per centimetre it is 0.0625 cm instead
    // of 0.02.
    const rule = Math.max(1 / pxPerCm, 0.02)
    surface.fillStyle = shadedColour(paper.rule)
    for (let y = 2.4; y < height - 0.8; y += 0.7) surface.fillRect(1.2, y - rule / 2, width - 2, rule)
    surface.fillStyle = 'rgb(60 50 40 / 0.55)'
    const [w, h] = holes.sizeCm
    for (const along of holePositionsCm(holes)) {
      // `along` runs down the page when it is bound on the left, and across it otherwise.
      const [x, y] = bindingEdge === 'left' ? [holes.insetCm, along] : [along, holes.insetCm]
      surface.fillRect(x - w / 2, y - h / 2, w, h)
    }
  })
}

export const defaultDeskShadow = (footprint: DeskBounds): HTMLCanvasElement =>
  deskShadow(footprint, bakedDefaultLightSet().shadow)

/** Blur and offset are held back, so that the shadow ends inside its picture. */
export function lightSetDeskShadow(footprint: DeskBounds, { offset, opacity, softCm }: SoftShadow): HTMLCanvasElement {
  // With a margin of 4, say, a softness of 3 becomes 2.5 and leaves an offset of at most 0.875
  // either way.
  const radius = Math.min(softCm, BOOK3D_TUNING.shadowMarginCm / 1.6)
  const room = Math.max(0, BOOK3D_TUNING.shadowMarginCm - 1.25 * radius)
  const [x, y] = offset
  return deskShadow(footprint, { offset: [clamp(x, -room, room), clamp(y, -room, room)], opacity, softCm: radius })
}

/** Only the alpha counts. */
function deskShadow(footprint: DeskBounds, soft: SoftShadow): HTMLCanvasElement {
  const span = boundsSize(shadowBoundsOf(footprint))
  const { width, height } = boundsSize(footprint)
  // Pixels per centimetre: at most 24, and fewer where the longer side would exceed the picture's
  // limit.
  const k = Math.min(24, textures.bakedPx.deskShadow / Math.max(span.width, span.height))
  const contact: SoftShadow = { offset: [0, 0], opacity: shadow.contact.opacity, softCm: shadow.contact.radiusCm }
  return paintedCanvas(span.width * k, span.height * k, (surface, canvas) => {
    for (const { offset, opacity, softCm } of [soft, contact]) {
      // The shape lies beside the canvas and casts its shadow onto it: not every browser has filters there.
      surface.shadowColor = `rgb(255 255 255 / ${opacity})`
      // Canvas shadows ignore the transform, so blur and offset are given in pixels.
      surface.shadowBlur = softCm * k
      surface.shadowOffsetX = 2 * canvas.width
      // The offset's y is subtracted because the desk's y runs up and the canvas's down.
      const [x, y] = [BOOK3D_TUNING.shadowMarginCm + offset[0], BOOK3D_TUNING.shadowMarginCm - offset[1]]
      surface.beginPath()
      surface.roundRect(x * k - 2 * canvas.width, y * k, width * k, height * k, book.coverCornerRadiusCm * k)
      surface.fill()
    }
  })
}

/** Under a spread's gutter only the soft shadow remains. `bounds` is what the picture covers. */
export function capGutterShadow(picture: Picture, bounds: DeskBounds, layout: BookLayout): Picture {
  const strip = hingeStrip(layout)
  if (!strip) return picture
  const most = Math.round(shadow.soft.opacity * 255)
  const { x, y, width, height } = boundsToRect(strip, bounds, picture)
  // Held to the picture's edges, so that a strip reaching beyond them neither wraps into the next
  // row nor leaves the data.
  const pixel = (at: number, end: number) => clamp(Math.round(at), 0, end)
  return changedPicture(picture, ({ data, width: columns, height: rows }) => {
    for (let row = pixel(y, rows); row < pixel(y + height, rows); row++)
      for (let column = pixel(x, columns); column < pixel(x + width, columns); column++) {
        const at = 4 * (row * columns + column) + 3
        // Taking the lesser value only ever thins the shadow; weaker pixels stay as they are.
        data[at] = Math.min(data[at]!, most)
      }
  })
}

/**
 * Positions run from 0 at the top to 1 at the bottom; the canvas rejects others.
 */
export type SkyColours = readonly (readonly [at: number, colour: string])[]

/** What the rings mirror: a bright sky over a warm floor. */
export const ringEnvironmentCanvas = (colours: SkyColours): HTMLCanvasElement =>
  paintedCanvas(64, 32, (surface, { width, height }) => {
    const sky = surface.createLinearGradient(0, 0, 0, height)
    for (const [at, colour] of colours) sky.addColorStop(at, colour)
    surface.fillStyle = sky
    surface.fillRect(0, 0, width, height)
  })

export const contactBlobCanvas = (): HTMLCanvasElement =>
  paintedCanvas(128, 64, (surface) => {
    const spot = surface.createRadialGradient(64, 32, 4, 64, 32, 62)
    spot.addColorStop(0, 'rgb(255 255 255 / 0.55)')
    spot.addColorStop(1, 'rgb(255 255 255 / 0)')
    // Heights are halved about the middle: y = 32 stays at 32, and the square from -32 to 96 lands
    // on 0 to 64. The round spot becomes an ellipse that fits the canvas.
    surface.setTransform(1, 0, 0, 0.5, 0, 16)
    surface.fillStyle = spot
    surface.fillRect(0, -32, 128, 128)
  })
