// A desk's tile: its mean colour, its grain under the light, and laying it over an area.
import { remembered } from '../../core/base/produce.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { TileLayer } from '../../core/desk/layers.ts'
import { eachChannel, type Rgb } from '../../core/desk/light/colour.ts'
import { deskSurfaceOf } from '../../core/desk/light/constants.ts'
import { RELIEF_PX, reliefMap } from '../../core/desk/light/relief.ts'
import { runAtOnce, type Steps } from '../../core/desk/steps.ts'
import { BLEND_MODES } from '../../core/desk/themes.ts'
import { canvasOfPixels, inBands, newSurface, OPAQUE, type Picture, pixelsOf, releaseCanvas } from './canvas.ts'
import { runIdleJob } from './idle.ts'

export const tileMeanColour = remembered((tile: Picture): Rgb => {
  const { data } = runAtOnce(pixelsOf(tile, 8, 8))
  return eachChannel((c) => data.reduce((sum, byte, at) => sum + (at % 4 === c ? byte : 0), 0) / (64 * 255))
})

/** The newest alone, and only as long as the tile itself is kept. */
const litTiles = new WeakMap<Picture, { readonly key: string; readonly lit: Promise<Picture> }>()

/** The tile with its grain brought out by the desk's light. */
export function litColour(tile: Picture, theme: string, w: number): Promise<Picture> {
  if (deskSurfaceOf(theme).relief === 0) return Promise.resolve(tile)
  const key = `${theme}/${w}`
  if (litTiles.get(tile)?.key !== key)
    litTiles.set(tile, { key, lit: runIdleJob(lightTile(tile, theme, w)).then((lit) => lit!) })
  return litTiles.get(tile)!.lit
}

function* lightTile(tile: Picture, theme: string, w: number): Steps<Picture> {
  const relief = yield* canvasOfPixels(yield* reliefMap(yield* pixelsOf(tile, RELIEF_PX, RELIEF_PX), theme, w))
  const surface = newSurface(tile.width, tile.height, OPAQUE)
  surface.imageSmoothingQuality = 'low'
  yield* inBands(surface, () => {
    surface.drawImage(tile, 0, 0)
    surface.globalCompositeOperation = 'soft-light'
    surface.drawImage(relief, 0, 0, tile.width, tile.height)
  })
  releaseCanvas(relief)
  return surface.canvas
}

/** The repeats begin at the origin of the surface's units, so that areas which are painted apart fit together. */
export function paintTile(
  surface: CanvasRenderingContext2D,
  picture: Picture,
  { period, blend, opacity }: TileLayer,
  area: Rect,
): void {
  const pattern = surface.createPattern(picture, 'repeat')!
  pattern.setTransform(new DOMMatrix().scale(period / picture.width))
  surface.save()
  surface.imageSmoothingQuality = 'medium'
  surface.globalCompositeOperation = BLEND_MODES[blend]
  surface.globalAlpha = opacity
  surface.fillStyle = pattern
  surface.fillRect(area.x, area.y, area.width, area.height)
  surface.restore()
}
