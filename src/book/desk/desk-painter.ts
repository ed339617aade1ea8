// Paints a desk from its tile, its props and its light.
import { rectXYWH } from '../../core/base/rect.ts'
import {
  type Backdrop,
  backdropAssets,
  type BackdropLayer,
  layerAssets,
  type LightLayer,
} from '../../core/desk/layers.ts'
import { BLEND_MODES } from '../../core/desk/themes.ts'
import { drawInto, inBands, newSurface, OPAQUE, type Picture, releaseCanvas } from './canvas.ts'
import { runIdleJob } from './idle.ts'
import { drawFieldRegion } from './lit-field.ts'
import { loadScenePictures } from './pictures.ts'
import type { DeskLitField } from './scene-store.ts'
import { litColour, paintTile } from './tiles.ts'

/** Without a field the light comes from the theme's baked maps. */
export async function paintBackdrop(
  backdrop: Backdrop,
  scale: number,
  field: DeskLitField | null,
): Promise<HTMLCanvasElement> {
  // With a field the light is computed, so the baked maps need not be loaded.
  const pictures = new Map<string, Picture>(
    await loadScenePictures(field ? layerAssets(backdrop) : backdropAssets(backdrop)),
  )
  const { asset: base } = backdrop.layers[0]
  // The lit tile takes the place of the plain one under the same name, so the tile layer draws it
  // without knowing.
  if (field) pictures.set(base, await litColour(pictures.get(base)!, field.theme, field.w))
  const view = rectXYWH(0, 0, backdrop.width, backdrop.height)
  const surface = newSurface(view.width * scale, view.height * scale, OPAQUE)
  // The canvas has whole pixels: 333 units at scale 1.5 give 499.5, made 500. Scaling by the real
  // size lets the view reach the last pixel.
  surface.scale(surface.canvas.width / view.width, surface.canvas.height / view.height)

  function paintLayer(layer: BackdropLayer): void {
    surface.globalCompositeOperation = layer.kind === 'light' ? 'hard-light' : BLEND_MODES[layer.blend]
    if (layer.kind === 'tile') paintTile(surface, pictures.get(layer.asset)!, layer, view)
    else if (layer.kind === 'prop') drawInto(surface, pictures.get(layer.asset)!, layer)
    else if (field?.D) drawFieldRegion(surface, field, field.D, view)
    else if (!field) {
      // This runs again for each band, so the mixed map is released as soon as it is drawn.
      const light = deskPlateCanvas(pictures.get(layer.day), pictures.get(layer.evening), layer.w, layer.px)
      drawInto(surface, light, view)
      releaseCanvas(light)
    }
  }
  // Each band gets all layers in their order before the next begins, as every blend needs what
  // lies beneath it.
  await runIdleJob(inBands(surface, () => backdrop.layers.forEach(paintLayer)))
  return surface.canvas
}

/** The baked maps of day and evening, mixed. */
export function deskPlateCanvas(
  day: Picture | undefined,
  evening: Picture | undefined,
  w: number,
  [width, height]: LightLayer['px'],
) {
  const surface = newSurface(width, height, OPAQUE)
  if (day && w < 1) {
    surface.drawImage(day, 0, 0, width, height)
    // Evening drawn at 0.25 over day leaves three quarters of the day. Without a day map the alpha
    // stays 1, and the evening shows in full.
    surface.globalAlpha = w
  }
  if (evening && w > 0) surface.drawImage(evening, 0, 0, width, height)
  return surface.canvas
}
