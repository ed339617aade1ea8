// Paints a scene from its pictures: flat under the paper, and in perspective for the tilt.
import type { Size } from '../../core/base/rect.ts'
import {
  type DeskPlace,
  type PlatePart,
  sceneMetaOf,
  scenePlates,
  sceneRectToView,
  timeLayers,
} from '../../core/desk/scene-pictures.ts'
import { type SceneCamera, scenePlateSteps, tiltedFiles } from '../../core/desk/scene-plate.ts'
import type { Pixels } from '../../core/desk/steps.ts'
import { deskThemeById, type DeskTime } from '../../core/desk/themes.ts'
import { deskAssetUrl } from './assets.ts'
import { canvasOfPixels, drawInto, newSurface, OPAQUE, pixelsOf, releaseCanvas } from './canvas.ts'
import { runIdleJob, type Stale } from './idle.ts'
import { fetchPicture, loadDeskPicture, loadScenePictures } from './pictures.ts'

/** The names of the pictures that the flat scene shows at this weight of the evening. */
export function flatSceneFiles(theme: string, w: number, parts?: readonly PlatePart[]): string[] {
  const pictures = sceneMetaOf(theme)
  if (!pictures) return []
  return timeLayers(w).flatMap(({ time }) => [
    groundTileOf(theme, time),
    ...scenePlates(pictures[time], parts).map(({ file }) => file),
  ])
}

/** Draws in the units of the surface's transform. False for a desk without pictures. */
export async function loadScenePlates(
  surface: CanvasRenderingContext2D,
  theme: string,
  w: number,
  place: DeskPlace,
  parts?: readonly PlatePart[],
): Promise<boolean> {
  const pictures = sceneMetaOf(theme)
  if (!pictures) return false
  const loaded = await loadScenePictures(flatSceneFiles(theme, w, parts))
  for (const { time, alpha } of timeLayers(w)) {
    // Laid on one by one at less than full strength, the plates would add up where they overlap.
    const sheet = alpha < 1 ? newSurface(surface.canvas.width, surface.canvas.height) : surface
    sheet.setTransform(surface.getTransform())
    for (const plate of scenePlates(pictures[time], parts))
      drawInto(sheet, loaded.get(plate.file)!, sceneRectToView(plate, place))
    if (sheet === surface) continue
    surface.save()
    surface.resetTransform()
    surface.globalAlpha = alpha
    surface.drawImage(sheet.canvas, 0, 0)
    surface.restore()
    releaseCanvas(sheet.canvas)
  }
  return true
}

export async function sceneBackdropCanvas(theme: string, w: number, size: Size, scale: number, place: DeskPlace) {
  const surface = newSurface(size.width * scale, size.height * scale, OPAQUE)
  surface.scale(scale, scale)
  const wide = sceneRectToView(sceneMetaOf(theme)!.day.wide, place)
  const covered = wide.x <= 0 && wide.y <= 0 && wide.x + wide.width >= size.width && wide.y + wide.height >= size.height
  if (!covered) await paintGroundTile(surface, theme, w, size, place)
  await loadScenePlates(surface, theme, w, place)
  return surface.canvas
}

function groundTileOf(id: string, time: DeskTime): string {
  const { tile, tileEvening } = deskThemeById(id)
  return (time === 'evening' && tileEvening) || tile!
}

/** Only a very small page in a very large view shows the ground beyond the plates. */
async function paintGroundTile(surface: CanvasRenderingContext2D, id: string, w: number, size: Size, { k }: DeskPlace) {
  const theme = deskThemeById(id)
  const tile = await loadDeskPicture(groundTileOf(id, w >= 0.5 ? 'evening' : 'day'))
  const pattern = surface.createPattern(tile, 'repeat')!
  pattern.setTransform(new DOMMatrix().scale((theme.tileCm ? theme.tileCm * k : 512) / tile.width))
  surface.save()
  surface.fillStyle = pattern
  surface.fillRect(0, 0, size.width, size.height)
  surface.globalAlpha = 0.85 * w
  surface.fillStyle = theme.evening.tokens.desk
  surface.fillRect(0, 0, size.width, size.height)
  surface.restore()
}

const SMALL_PX = 512

let sources = { theme: '', pixels: new Map<string, Pixels>() }

export function forgetSceneSources(except = ''): void {
  if (sources.theme !== except) sources = { theme: except, pixels: new Map() }
}

/** `small` is a first, coarse picture from reduced sources. Null for a desk without pictures, and when stale. */
export async function renderScenePlate(
  theme: string,
  w: number,
  camera: SceneCamera,
  scale: number,
  stale: Stale = () => false,
  small = false,
): Promise<HTMLCanvasElement | null> {
  const scene = sceneMetaOf(theme)
  if (!scene) return null
  forgetSceneSources(theme)
  const pixels = small ? new Map<string, Pixels>() : sources.pixels
  const layers = timeLayers(w).map(({ time, alpha }) => ({ pictures: scene[time], alpha }))
  const missing = layers.flatMap(({ pictures }) => tiltedFiles(pictures)).filter((file) => !pixels.has(file))
  const loaded = await Promise.all(
    missing.map((file) => (small ? smallPicture(file) : fetchPicture(deskAssetUrl(file)))),
  )
  try {
    for (const [index, picture] of loaded.entries()) {
      const shrink = small ? Math.min(1, SMALL_PX / Math.max(picture.width, picture.height)) : 1
      const [width, height] = [picture.width, picture.height].map((side) => Math.max(2, Math.round(side * shrink)))
      const source = await runIdleJob(pixelsOf(picture, width, height), stale)
      if (!source) return null
      pixels.set(missing[index]!, source)
    }
  } finally {
    for (const picture of loaded) picture.close()
  }
  const picture = await runIdleJob(scenePlateSteps(layers, pixels, camera, scale), stale)
  return picture && canvasOfPixels(picture)
}

function smallPicture(file: string): Promise<ImageBitmap> {
  const full = () => fetchPicture(deskAssetUrl(file))
  return file.endsWith('_pano') ? fetchPicture(deskAssetUrl(`${file}_s`)).catch(full) : full()
}
