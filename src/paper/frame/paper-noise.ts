// The grain of all paper: one small picture of specks, made once per window and tiled.
import { congruentialDraws } from '../../core/base/random.ts'

const size = 180
const seed = 11400714819323198485n

/** The RGBA pixels of the grain. The sequence is fixed, so the paper is the same in every window. */
export function paperNoisePixels(): Uint8ClampedArray<ArrayBuffer> {
  const pixels = new Uint8ClampedArray(size * size * 4)
  const draw = congruentialDraws(seed)
  for (let at = 0; at < pixels.length; at += 4) {
    const t = draw(1000)
    pixels[at] = pixels[at + 1] = pixels[at + 2] = 200 + (t % 56)
    if (t < 160) pixels[at + 3] = 18 + (t % 40)
  }
  return pixels
}

let texture = ''

/**
 * The same grain as a thin black over the paper. It darkens what lies below exactly as if it were multiplied with the specks, and is
 * drawn in half the time: multiplying makes the browser draw the paper into a layer of its own.
 */
function darkeningPixels(): Uint8ClampedArray<ArrayBuffer> {
  const pixels = paperNoisePixels()
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at + 3] === 0) continue
    pixels[at + 3] = pixels[at + 3]! * (1 - pixels[at]! / 255)
    pixels[at] = pixels[at + 1] = pixels[at + 2] = 0
  }
  return pixels
}

/** The grain as a data address; empty where nothing can be drawn. */
export function paperNoiseTexture(): string {
  if (texture) return texture
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size
  const surface = canvas.getContext('2d')
  if (!surface) return ''
  surface.putImageData(new ImageData(darkeningPixels(), size, size), 0, 0)
  texture = canvas.toDataURL('image/png')
  return texture
}

/** The size of a tile in page units: one speck stays one screen pixel at every zoom. */
export function grainTileSize(scale: number): number {
  return size / (Number.isFinite(scale) && scale > 0 ? scale : 1)
}
