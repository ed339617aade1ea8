// Canvases of the desk, and the way between them and plain pixels.
import type { Rect } from '../../core/base/rect.ts'
import type { Pixels, Steps } from '../../core/desk/steps.ts'

export type Picture = ImageBitmap | HTMLCanvasElement

export function newSurface(
  width: number,
  height: number,
  options?: CanvasRenderingContext2DSettings,
): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width))
  canvas.height = Math.max(1, Math.round(height))
  canvas.setAttribute('aria-hidden', 'true')
  const surface = canvas.getContext('2d', options)
  if (!surface) throw new Error('no 2d context')
  surface.imageSmoothingQuality = 'high'
  return surface
}

export const OPAQUE = { alpha: false } as const

/** Gives the memory back at once; a phone allows only so much of it to canvases. */
export function releaseCanvas(canvas: HTMLCanvasElement): void {
  canvas.width = canvas.height = 0
}

export function drawInto(surface: CanvasRenderingContext2D, picture: Picture, { x, y, width, height }: Rect): void {
  surface.drawImage(picture, x, y, width, height)
}

export function copyOf(picture: Picture): HTMLCanvasElement {
  const surface = newSurface(picture.width, picture.height, OPAQUE)
  surface.drawImage(picture, 0, 0)
  return surface.canvas
}

const STRIP_ROWS = 64

export function* canvasOfPixels({ width, height, data }: Pixels): Steps<HTMLCanvasElement> {
  const surface = newSurface(width, height, OPAQUE)
  const image = new ImageData(data, width, height)
  for (let top = 0; top < height; top += STRIP_ROWS) {
    surface.putImageData(image, 0, 0, 0, top, width, STRIP_ROWS)
    yield
  }
  return surface.canvas
}

export function* pixelsOf(picture: Picture, width = picture.width, height = picture.height): Steps<Pixels> {
  const data = new Uint8ClampedArray(width * height * 4)
  const surface = newSurface(width, Math.min(height, STRIP_ROWS), { willReadFrequently: true })
  surface.globalCompositeOperation = 'copy'
  surface.imageSmoothingQuality = 'medium'
  for (let top = 0; top < height; top += STRIP_ROWS) {
    surface.drawImage(picture, 0, -top, width, height)
    data.set(surface.getImageData(0, 0, width, Math.min(STRIP_ROWS, height - top)).data, top * width * 4)
    yield
  }
  releaseCanvas(surface.canvas)
  return { width, height, data }
}

export const blobOf = (canvas: HTMLCanvasElement, type: string, quality?: number): Promise<Blob | null> =>
  new Promise((resolve) => canvas.toBlob(resolve, type, quality))

const BAND_PIXELS = 60_000

/**
 * Paints the whole surface, a band of rows in each step. A canvas only notes what is drawn and does it all when it is next used,
 * which without a GPU would hold up the view: so each band is used at once.
 */
export function* inBands(surface: CanvasRenderingContext2D, paint: () => void): Steps<void> {
  const { width, height } = surface.canvas
  const rows = Math.ceil(BAND_PIXELS / width)
  const units = surface.getTransform()
  const sink = newSurface(1, 1)
  // The browser gets the memory of a canvas when it is first touched, which for a large one takes longer than a band.
  surface.save()
  surface.restore()
  yield
  for (let top = 0; top < height; top += rows) {
    surface.save()
    surface.resetTransform()
    surface.beginPath()
    surface.rect(0, top, width, rows)
    surface.clip()
    surface.setTransform(units)
    paint()
    surface.restore()
    sink.drawImage(surface.canvas, 0, 0, 1, 1, 0, 0, 1, 1)
    sink.reset()
    yield
  }
}
