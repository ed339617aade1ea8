// Paints a scene from its pictures: flat under the paper, and in perspective for the tilt.
import { type Rect, rectContains, rectXYWH, type Size } from '../../core/base/rect.ts'
import { baseTileOf } from '../../core/desk/layers.ts'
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
import { type DeskTheme, deskThemeById, type DeskTime } from '../../core/desk/themes.ts'
import { hexWithAlpha } from '../../core/page/colours.ts'
import { deskAssetUrl } from './assets.ts'
import { canvasOfPixels, drawInto, inBands, newSurface, OPAQUE, pixelsOf, releaseCanvas } from './canvas.ts'
import { runIdleJob, type Stale } from './idle.ts'
import { fetchPicture, loadDeskPicture, loadScenePictures } from './pictures.ts'
import { paintTile } from './tiles.ts'

/** The names of the pictures that the flat scene shows at this weight of the evening. */
export function flatSceneFiles(theme: string, w: number, parts?: readonly PlatePart[]): string[] {
  // Between day and evening the list holds the plates of each time that `timeLayers` names. A
  // theme without pictures gives an empty list.
  const pictures = sceneMetaOf(theme)
  return pictures ? timeLayers(w).flatMap(({ time }) => scenePlates(pictures[time], parts).map(({ file }) => file)) : []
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
  // Remembers the caller's transform, so that the plates of the evening's own canvas land on the
  // same pixels as those of the day.
  const units = surface.getTransform()
  const paintPlates = (sheet: CanvasRenderingContext2D, time: DeskTime) =>
    inBands(sheet, () => {
      sheet.setTransform(units)
      sheet.imageSmoothingQuality = 'medium'
      for (const plate of scenePlates(pictures[time], parts))
        drawInto(sheet, loaded.get(plate.file)!, sceneRectToView(plate, place))
    })
  // The lower layer is painted at full strength: the day for any `w` below 1, otherwise the
  // evening. At 0 and 1 it is the whole picture, and no second canvas is needed.
  await runIdleJob(paintPlates(surface, w < 1 ? 'day' : 'evening'))
  if (w <= 0 || w >= 1) return true
  // Laid on one by one at less than full strength, the plates would add up where they overlap.
  const evening = newSurface(surface.canvas.width, surface.canvas.height)
  // The evening is put together at full strength first and then laid on once with `w`. At 0.5, two
  // overlapping plates laid on singly would cover 0.75 of the day instead of half.
  await runIdleJob(paintPlates(evening, 'evening'))
  await runIdleJob(
    inBands(surface, () => {
      // The evening canvas is already in the surface's own pixels; with the transform still in
      // force it would be scaled a second time.
      surface.resetTransform()
      surface.globalAlpha = w
      surface.drawImage(evening.canvas, 0, 0)
    }),
  )
  releaseCanvas(evening.canvas)
  return true
}

export async function sceneBackdropCanvas(theme: string, w: number, size: Size, scale: number, place: DeskPlace) {
  const view = rectXYWH(0, 0, size.width, size.height)
  const surface = newSurface(view.width * scale, view.height * scale, OPAQUE)
  // Uses the canvas's real size, which is in whole pixels, so that the view reaches its edges even
  // where `width * scale` is a fraction.
  surface.scale(surface.canvas.width / view.width, surface.canvas.height / view.height)
  const wide = sceneRectToView(sceneMetaOf(theme)!.day.wide, place)
  // Two opposite corners of the view are enough, since a rectangle that holds both holds all
  // between them.
  const covered = rectContains(wide, view) && rectContains(wide, { x: view.width, y: view.height })
  // The ground has to be down before the plates, which are then painted over it.
  if (!covered) await paintGroundTile(surface, deskThemeById(theme), w, view, place)
  await loadScenePlates(surface, theme, w, place)
  return surface.canvas
}

/** Only a very small page in a very large view shows the ground beyond the plates. */
async function paintGroundTile(
  surface: CanvasRenderingContext2D,
  theme: DeskTheme,
  w: number,
  view: Rect,
  { k }: DeskPlace,
) {
  const tile = baseTileOf(theme, w, k)!
  paintTile(surface, await loadDeskPicture(tile.asset), tile, view)
  // Tints the tile towards the evening's desk colour: not at all at `w` 0, with 0.425 at 0.5 and
  // 0.85 at 1.
  surface.fillStyle = hexWithAlpha(theme.evening.tokens.desk, 0.85 * w)
  surface.fillRect(0, 0, view.width, view.height)
}

const SMALL_PX = 512

/**
 * Pixels read for the tilted view, for one theme at a time. Later renderings of that theme, with
 * another camera or weight, load only the files that are not in here yet.
 */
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
  // A coarse picture gets a map of its own. Its reduced pixels must not enter the shared one,
  // where a full rendering would take them for the real files.
  const pixels = small ? new Map<string, Pixels>() : sources.pixels
  const layers = timeLayers(w).map(({ time, alpha }) => ({ pictures: scene[time], alpha }))
  const missing = layers.flatMap(({ pictures }) => tiltedFiles(pictures)).filter((file) => !pixels.has(file))
  const loaded = await Promise.all(
    missing.map((file) => (small ? smallPicture(file) : fetchPicture(deskAssetUrl(file)))),
  )
  try {
    for (const [index, picture] of loaded.entries()) {
      // Each source is stored as soon as it is read, so a full rendering that goes stale here
      // still leaves its finished files for the next one.
      const source = await runIdleJob(pixelsOf(picture), stale)
      if (!source) return null
      pixels.set(missing[index]!, source)
    }
  } finally {
    // Closes the bitmaps on each way out, also when the job is stale or fails; by then the pixels
    // have been copied.
    for (const picture of loaded) picture.close()
  }
  const picture = await runIdleJob(scenePlateSteps(layers, pixels, camera, scale), stale)
  return picture && runIdleJob(canvasOfPixels(picture), stale)
}

function smallPicture(file: string): Promise<ImageBitmap> {
  const load = (name: string) => fetchPicture(deskAssetUrl(name), SMALL_PX)
  // For a `_pano` file the ready-made `_s` version is tried first, and if that fails the full file
  // is loaded. Either is limited to 512 pixels a side.
  return file.endsWith('_pano') ? load(`${file}_s`).catch(() => load(file)) : load(file)
}
