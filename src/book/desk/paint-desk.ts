// Paints the desk under the paper for one theme, one weight of the evening and one layout.
import { rectXYWH } from '../../core/base/rect.ts'
import { backdropLayers, layerAssets } from '../../core/desk/layers.ts'
import { deskBookRect, type DeskLayout } from '../../core/desk/layout.ts'
import { sceneMetaOf } from '../../core/desk/scene-pictures.ts'
import type { DeskTheme } from '../../core/desk/themes.ts'
import { paintBackdrop } from './desk-painter.ts'
import { runIdleJob, type Stale } from './idle.ts'
import { forgetIrradiance } from './irradiance.ts'
import { keepLitFields, makeLitField, paperLightCanvas } from './lit-field.ts'
import { keepScenePictures, loadScenePictures } from './pictures.ts'
import { flatSceneFiles, forgetSceneSources, sceneBackdropCanvas } from './scene-painter.ts'
import { deskWork, type PaintedDesk } from './scene-store.ts'
import { tileMeanColour } from './tiles.ts'
import { veilOver } from './veil.ts'

/** For a theme with a tile. Null when stale; fails when a picture is missing. */
export async function paintDesk(
  theme: DeskTheme,
  w: number,
  layout: DeskLayout,
  scale: number,
  stale: Stale = () => false,
): Promise<PaintedDesk | null> {
  const { id } = theme
  deskWork.backdrops++
  // This choice splits the work: a theme with scene pictures has no layers, and everything below
  // takes a null `backdrop` to mean a scene.
  const backdrop = sceneMetaOf(id) ? null : backdropLayers(theme, layout, w)
  const files = backdrop ? layerAssets(backdrop) : flatSceneFiles(id, w)
  const pictures = await loadScenePictures(files)
  if (stale()) return null
  // The mean colour comes from the lowest layer's picture. A scene yields null here, so no desk
  // map is made for it.
  const tileMean = backdrop && tileMeanColour(pictures.get(backdrop.layers[0].asset)!)
  const light = await makeLitField({ theme: id, w, tileMean, ...deskBookRect(layout) }, stale)
  // Staleness is checked again after each long wait, so an outdated job stops before it makes the
  // next large canvas.
  if (!light || stale()) return null
  const canvas = await (backdrop
    ? paintBackdrop(backdrop, scale, light)
    : sceneBackdropCanvas(id, w, layout, scale, light))
  if (stale()) return null
  const paper = paperLightCanvas(light, rectXYWH(0, 0, layout.width, layout.height))
  // The veil is worked out from the finished canvas and the paper's light, so both have to be
  // complete by now.
  const veil = await runIdleJob(veilOver(canvas, paper, layout), stale)
  if (!veil) return null
  // Clearing out comes only after success. A job given up halfway thus leaves the kept pictures
  // alone, which a newer job may be using.
  keepScenePictures(files)
  forgetSceneSources(id)
  forgetIrradiance(id)
  return { canvas, paper, veil, light }
}

/**
 * Empties the caches of pictures, fields and sources; the maps of a field still on show are not
 * released.
 */
export function forgetPaintings(): void {
  keepScenePictures([])
  keepLitFields(0)
  forgetSceneSources()
  forgetIrradiance()
}
