// The light on the desk in use, by day and in the evening. It depends neither on the layout nor on the minute, so it is kept.
import { irradianceGrid, LIGHT_GRID, type LightSampler, rigSampler } from '../../core/desk/light/irradiance.ts'
import { isImageScene } from '../../core/desk/light/rigs.ts'
import { FIELD_PARTS, readSceneMeta, sampleSceneLight } from '../../core/desk/light/scene-fields.ts'
import type { DeskTime } from '../../core/desk/themes.ts'
import { sceneFileUrl } from './assets.ts'
import { pixelsOf } from './canvas.ts'
import { runIdleJob, type Stale } from './idle.ts'
import { fetchAsset, fetchPicture } from './pictures.ts'
import { deskWork } from './scene-store.ts'

let kept: { readonly theme: string; readonly grids: Partial<Record<DeskTime, Float32Array>> } = { theme: '', grids: {} }

export function forgetIrradiance(except = ''): void {
  if (kept.theme !== except) kept = { theme: except, grids: {} }
}

/** Null when stale. Fails when a scene's light cannot be loaded. */
export async function irradianceOf(theme: string, time: DeskTime, stale: Stale): Promise<Float32Array | null> {
  forgetIrradiance(theme)
  const { grids } = kept
  if (grids[time]) return grids[time]
  const sample = isImageScene(theme) ? await sceneSampler(theme, time) : rigSampler(theme, time)
  deskWork.irradiances++
  const grid = await runIdleJob(irradianceGrid(sample, LIGHT_GRID), stale)
  if (grid) grids[time] = grid
  return grid
}

/** The fields belong to the one job that reads them. */
async function sceneSampler(scene: string, time: DeskTime): Promise<LightSampler> {
  const meta = readSceneMeta(await (await fetchAsset(sceneFileUrl(scene, 'meta.json'))).json())
  const fields = await Promise.all(
    FIELD_PARTS.map(async (part) => {
      const picture = await fetchPicture(sceneFileUrl(scene, `field_${part}_${time}.webp`))
      const pixels = (await runIdleJob(pixelsOf(picture)))!
      picture.close()
      return { bounds: meta[part], pixels, tmax: meta.tmax[time] }
    }),
  )
  return (x, y) => sampleSceneLight(fields, x, y)
}
