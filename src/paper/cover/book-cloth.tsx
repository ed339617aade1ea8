// The cloth that covers are bound in: a plain weave of uneven threads, drawn once per window and tiled over the cover's colour.

/** The weave over its parent. */
export function ClothWeave({ opacity = 1 }: { opacity?: number }) {
  return (
    <div
      style={{
        position: 'absolute',
        inset: 0,
        pointerEvents: 'none',
        backgroundImage: `url(${clothTexture()})`,
        backgroundSize: CLOTH_TILE,
        opacity,
      }}
    />
  )
}

/** In page units; a whole number of threads. */
const CLOTH_TILE = 240
const thread = 5

/** A repeatable sequence: the cloth is the same in every window and picture. */
function random(seed: number): () => number {
  let state = seed
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return state / 4294967296
  }
}

/** RGBA pixels: light where a thread lies on top, dark where it dips. */
function clothPixels(): Uint8ClampedArray<ArrayBuffer> {
  const next = random(20260301)
  const count = CLOTH_TILE / thread
  const strengths = () => Array.from({ length: count }, () => 0.55 + 0.9 * next() ** 2)
  const [warp, weft] = [strengths(), strengths()]
  const pixels = new Uint8ClampedArray(CLOTH_TILE * CLOTH_TILE * 4)
  for (let y = 0; y < CLOTH_TILE; y++)
    for (let x = 0; x < CLOTH_TILE; x++) {
      const [column, row] = [Math.floor(x / thread), Math.floor(y / thread)]
      const over = (column + row) % 2 === 0
      const along = over ? (y % thread) / thread : (x % thread) / thread
      const across = over ? (x % thread) / thread : (y % thread) / thread
      // Round threads: bright along their ridge, dark in the gaps between them.
      const ridge = Math.sin(Math.PI * (across + 0.5 / thread)) * (0.6 + 0.4 * Math.sin(Math.PI * (along + 0.1)))
      const light = (ridge - 0.52) * (over ? warp[column]! : weft[row]!) + (next() - 0.5) * 0.16
      const at = (y * CLOTH_TILE + x) * 4
      pixels.fill(light > 0 ? 255 : 0, at, at + 3)
      pixels[at + 3] = Math.min(1, Math.abs(light)) * (light > 0 ? 74 : 92)
    }
  return pixels
}

let texture = ''

/** The weave as a data address; empty where nothing can be drawn. */
function clothTexture(): string {
  if (texture) return texture
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = CLOTH_TILE
  const surface = canvas.getContext('2d')
  if (!surface) return ''
  surface.putImageData(new ImageData(clothPixels(), CLOTH_TILE, CLOTH_TILE), 0, 0)
  texture = canvas.toDataURL('image/png')
  return texture
}
