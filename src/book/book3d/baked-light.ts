// The light pictures that were baked for each layout, desk and time of day, and their blend between day and evening.
import { BAKED_LIGHT_SETS, type BakedPart, gammaCurves } from '../../core/book3d/baked-sets.ts'
import { boundsSize, boundsToRect, type DeskBounds, unionBounds } from '../../core/book3d/bodies.ts'
import type { BookLayout } from '../../core/book3d/layouts.ts'
import { eveningStep } from '../../core/book3d/light-sets.ts'
import { type Rgb, scaleColour } from '../../core/desk/light/colour.ts'
import type { DeskTime } from '../../core/desk/themes.ts'
import { bookAssetUrl, loadImage } from './assets.ts'
import { changedPicture, imageToCanvas, meanColour, paintedCanvas, type Picture } from './canvases.ts'

/**
 * `cover` and `edge` have the desk's tint taken out, while `shadow` is a plain copy of its
 * picture. `shadowRect` is the area of the desk, in centimetres, that the whole shadow canvas
 * covers.
 */
export interface BakedLight {
  readonly id: string
  readonly layout: BookLayout
  readonly cover: HTMLCanvasElement
  readonly edge: HTMLCanvasElement
  readonly shadow: HTMLCanvasElement
  readonly shadowRect: DeskBounds
}

const PARTS = ['cover', 'edge', 'top', 'shadow'] as const
/**
 * Bounds `sets` only; the loaded pictures in `images` stay until a load fails.
 */
const MOST_SETS = 8

const images = new Map<string, Promise<HTMLImageElement>>()
const sets = new Map<string, Promise<BakedLight>>()

/**
 * Null both when no set lists the part and when the listed file is not among the bundled assets.
 */
export function bakedLightFile(layout: BookLayout, scene: string, time: DeskTime, part: BakedPart): string | null {
  const path = BAKED_LIGHT_SETS[layout]?.[`${scene}-${time}`]?.files[part]
  return path ? bookAssetUrl(path) : null
}

export const hasBakedLights = (layout: BookLayout, scene: string): boolean =>
  PARTS.every((part) => bakedLightFile(layout, scene, 'day', part) && bakedLightFile(layout, scene, 'evening', part))

export const loadBakedLightImage = (address: string): Promise<HTMLImageElement> =>
  keptUnlessFailed(images, address, () => loadImage(address, 'the baked light'))

/**
 * Ask `hasBakedLights` first: the set's entry is read here without a check.
 */
export function bakedLightSetFor(layout: BookLayout, scene: string, time: DeskTime): Promise<BakedLight> {
  const id = `${layout}:${scene}:${time}`
  const set = keptUnlessFailed(sets, id, async () => {
    // Without a file the set's id serves as the address, so the load is expected to fail and its
    // error names the set.
    const load = (part: BakedPart) => loadBakedLightImage(bakedLightFile(layout, scene, time, part) ?? id)
    const [cover, edge, top, shadow] = await Promise.all([load('cover'), load('edge'), load('top'), load('shadow')])
    // The desk's own light lies over book and paper alike: left in the pictures, its tint would show twice.
    const tint = topLightTint(top)
    return {
      id,
      layout,
      cover: untintPicture(cover, tint),
      edge: untintPicture(edge, tint),
      shadow: imageToCanvas(shadow),
      shadowRect: BAKED_LIGHT_SETS[layout]![`${scene}-${time}`]!.shadowRectCm,
    }
  })
  // A Map keeps the order of insertion, so the ninth set pushes out the one added first, even if
  // that was used a moment ago. The new set is last in line and cannot push out itself.
  if (sets.size > MOST_SETS) sets.delete(sets.keys().next().value!)
  return set
}

/** Null for a desk without baked pictures. */
export async function blendBakedLight(layout: BookLayout, scene: string, weight: number): Promise<BakedLight | null> {
  if (!hasBakedLights(layout, scene)) return null
  const step = eveningStep(weight)
  const id = bakedLightId(layout, scene, weight)
  const load = (time: DeskTime) => bakedLightSetFor(layout, scene, time)
  // At either end one set is enough. The spread puts the blend's id on a new object, so the kept
  // set keeps its own, but both share the same canvases.
  if (step === 0 || step === 1) return { ...(await load(step ? 'evening' : 'day')), id }
  return crossFadeLightSets(...(await Promise.all([load('day'), load('evening')])), step, id)
}

/**
 * Weights that `eveningStep` maps to the same step share an id, as they give the same blend.
 */
export const bakedLightId = (layout: BookLayout, scene: string, weight: number): string =>
  `${layout}:${scene}:${eveningStep(weight).toFixed(2)}`

export function crossFadeLightSets(
  a: BakedLight,
  b: BakedLight,
  t: number,
  id = `${b.id}~${t.toFixed(2)}`,
): BakedLight {
  // At the ends the set itself comes back, with its own id and not the `id` that was passed.
  if (t <= 0) return a
  if (t >= 1) return b
  // `b` is stretched to the size of `a` and laid over it with alpha `t`: where both are opaque,
  // 100 and 200 at 0.25 give 125.
  const blend = (part: 'cover' | 'edge') =>
    paintedCanvas(a[part].width, a[part].height, (surface, { width, height }) => {
      surface.drawImage(a[part], 0, 0)
      surface.globalAlpha = t
      surface.drawImage(b[part], 0, 0, width, height)
    })
  // The two shadows may cover different areas, so the result spans both and neither is cropped.
  // Each is then placed by its own rectangle within that span.
  const shadowRect = unionBounds(a.shadowRect, b.shadowRect)
  const span = boundsSize(shadowRect)
  const pixels = Math.max(a.shadow.width, b.shadow.width)
  const shadow = paintedCanvas(pixels, (pixels * span.height) / span.width, (surface, canvas) => {
    // Laid over each other, two half shadows would be paler than either whole one.
    surface.globalCompositeOperation = 'lighter'
    for (const set of [a, b]) {
      const { x, y, width, height } = boundsToRect(set.shadowRect, shadowRect, canvas)
      // The weights add up to 1, so equal shadows keep their strength: alpha 0.8 at `t` 0.5 gives
      // 0.4 + 0.4 = 0.8, where plain overlaying would give 0.64.
      surface.globalAlpha = set === a ? 1 - t : t
      surface.drawImage(set.shadow, x, y, width, height)
    }
  })
  return { id, layout: b.layout, cover: blend('cover'), edge: blend('edge'), shadow, shadowRect }
}

/**
 * Averages a square in the middle of the picture, 6% of the shorter side: 1000 by 800 gives 48
 * pixels, shrunk to 8 by 8 before the mean is taken. The result runs from 0 to 1.
 */
export function topLightTint(picture: Picture): Rgb {
  const side = Math.max(4, Math.round(0.06 * Math.min(picture.width, picture.height)))
  let tint: Rgb = [1, 1, 1]
  paintedCanvas(8, 8, (surface) => {
    surface.drawImage(picture, (picture.width - side) / 2, (picture.height - side) / 2, side, side, 0, 0, 8, 8)
    tint = scaleColour(meanColour([surface.getImageData(0, 0, 8, 8)]), 1 / 255)
  })
  return tint
}

/**
 * Each curve is a table from old byte to new byte for one channel; steps of 4 stay within that
 * channel.
 */
export function untintPicture(picture: Picture, tint: Rgb): HTMLCanvasElement {
  const curves = gammaCurves(tint)
  return changedPicture(picture, ({ data }) => {
    for (const [channel, curve] of curves.entries())
      for (let at = channel; at < data.length; at += 4) data[at] = curve[data[at]!]!
  })
}

/**
 * The promise is stored before it settles, so callers that come meanwhile share one load. A failed
 * load is forgotten and the next call tries again, though its own callers still see the error. The
 * comparison matters when a key was dropped and loaded anew: the old failure must not remove the
 * newer promise.
 */
function keptUnlessFailed<T>(kept: Map<string, Promise<T>>, key: string, load: () => Promise<T>): Promise<T> {
  const known = kept.get(key)
  if (known) return known
  const loading = load()
  kept.set(key, loading)
  loading.catch(() => kept.get(key) === loading && kept.delete(key))
  return loading
}
