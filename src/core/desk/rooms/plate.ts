// The picture of a room behind the tilted desk: traced ray by ray, hazy with distance and out of focus.
import { smoothstep } from '../../base/numbers.ts'
import type { Size } from '../../base/rect.ts'
import type { BackdropView } from '../backdrop-ops.ts'
import { GAMMA, luminanceOf, softClip } from '../light/colour.ts'
import { DESK_SCENE_CONSTANTS, plateProjection } from '../light/constants.ts'
import { lightRigFor } from '../light/model.ts'
import { unit } from '../light/vector.ts'
import { blankPixels, type Pixels, type Steps } from '../steps.ts'
import { DESK_TIMES } from '../themes.ts'
import type { RoomBuilder } from './room.ts'
import { shadeRay } from './shade.ts'

const { plate, eye } = DESK_SCENE_CONSTANTS
/**
 * Pixels traced between two yields, so that whoever runs the steps gets control back in the middle
 * of a row too.
 */
const RAYS_IN_A_STEP = 128

/** A room is blurred anyway, so it is traced smaller than it is shown. */
export function sceneRenderScale({ width, height }: Size): number {
  // A view of 1180 by 820 has 967,600 pixels and is traced at 0.5, while 1920 by 1080 has over two
  // million and drops to 0.42.
  return width * height > 1_400_000 ? 0.42 : width * height > 600_000 ? 0.5 : 0.72
}

/**
 * Rays are first traced into linear light, then a blurred copy is mixed back in by depth, and only
 * the finished mixture is turned into bytes. Gamma has to come last, because blurring and blending
 * add up light.
 */
export function* renderPlate(
  build: RoomBuilder,
  shown: BackdropView,
  scale = sceneRenderScale(shown.view),
): Steps<Pixels> {
  const { theme, w, view } = shown
  const picture = blankPixels(Math.max(8, Math.round(view.width * scale)), Math.max(8, Math.round(view.height * scale)))
  const { width, height } = picture
  const fit = plateProjection(shown)
  // The shares add up to 1. At `w` 0 or 1 one time has no share and is dropped before its room is
  // built; in between, each ray is traced through both rooms, which costs twice as much.
  const scenes = DESK_TIMES.map((time) => ({ time, share: time === 'day' ? 1 - w : w }))
    .filter(({ share }) => share > 0)
    .map(({ time, share }) => ({ share, scene: build(time === 'evening'), light: lightRigFor(theme, time) }))

  const sharp = new Float32Array(width * height * 3)
  const depths = new Float32Array(width * height)
  for (let pixel = 0; pixel < depths.length; pixel++) {
    if (pixel % RAYS_IN_A_STEP === 0) yield
    // From the middle of the pixel to the view, and from there back through the fit to the plate.
    // The 0.5 keeps the samples centred at any scale.
    const x = ((((pixel % width) + 0.5) / width) * view.width - fit.x) / fit.s
    const y = (((Math.floor(pixel / width) + 0.5) / height) * view.height - fit.y) / fit.s
    // Rows count downwards but z points up, hence the swapped difference. A point at half the
    // plate's width on the horizon row looks level and straight ahead.
    const ray = unit([(x - plate.w / 2) / plate.f, -1, (plate.horizonRow - y) / plate.f])
    for (const { share, scene, light } of scenes) {
      const { c, dist } = shadeRay(scene, light, eye, ray)
      // Dividing by 1 - 1/e makes the haze exactly `at10m` at 1000 cm. It thickens beyond that,
      // but at least a tenth of the surface's own colour is kept.
      const haze = Math.min(0.9, (scene.haze.at10m * (1 - Math.exp(-dist / 1000))) / (1 - 1 / Math.E))
      for (let channel = 0; channel < 3; channel++)
        sharp[3 * pixel + channel]! += share * (c[channel]! * (1 - haze) + scene.haze.c[channel]! * haze)
      // With two scenes the later distance overwrites the earlier one. That serves both, since
      // furniture keeps its place between the times.
      depths[pixel] = dist
    }
  }

  // For a picture 590 pixels wide and 410 high the upper limit is 2.655, which gives a reach of 2.
  // The lower limits keep some blur in very small pictures.
  const blurPx = Math.max(
    0.6,
    Math.min((0.6 * plate.cocInfPx * fit.s * width) / view.width, 0.0045 * Math.max(width, height)),
  )
  const soft = yield* boxBlurRgb(sharp, picture, Math.max(1, Math.round(0.75 * blurPx)))
  for (let pixel = 0; pixel < depths.length; pixel++) {
    if (pixel % width === 0) yield
    // Nothing is blurred where the depth plus 30 equals the focus distance. At twice that distance
    // the term is 0.5 and half of the blur is mixed in; far away it nears 1 and the blur is full.
    const blur = smoothstep(0.15, 0.85, Math.abs(1 - plate.focusCm / (depths[pixel]! + 30)))
    const at = 3 * pixel
    for (let channel = at; channel < at + 3; channel++)
      soft[channel] = sharp[channel]! + (soft[channel]! - sharp[channel]!) * blur
    // One factor from the luminance scales all three channels, so a bright colour is dimmed
    // without shifting its hue.
    const bend = softClip(luminanceOf(soft[at]!, soft[at + 1]!, soft[at + 2]!), 0.9)
    for (let channel = 0; channel < 3; channel++)
      picture.data[4 * pixel + channel] = 255 * Math.max(0, soft[at + channel]! * bend) ** (1 / GAMMA)
  }
  return picture
}

/** Three passes each way come close to a Gaussian. */
function* boxBlurRgb(colours: Float32Array, { width, height }: Size, reach: number): Steps<Float32Array> {
  // Passes alternate between the two buffers, so none reads what it is writing, and `colours`
  // stays untouched. The caller depends on that, as it still needs the sharp picture afterwards.
  const buffers = [new Float32Array(colours.length), new Float32Array(colours.length)] as const
  let from = colours
  for (let pass = 0; pass < 6; pass++) {
    const to = buffers[pass % 2]!
    // Even passes run along rows, odd ones down columns. Steps are counted in floats, three to a
    // pixel.
    const [lines, length, lineStep, step] = pass % 2 ? [width, height, 3, 3 * width] : [height, width, 3 * width, 3]
    for (let line = 0; line < lines; line++) {
      for (let first = line * lineStep; first < line * lineStep + 3; first++) {
        // The window starts half outside the line, where the edge value is repeated. With a reach
        // of 2 that is two extra copies of the first sample plus samples 0 to 2, five in all,
        // matching the divisor.
        let sum = reach * from[first]!
        for (let at = 0; at <= reach; at++) sum += from[first + Math.min(at, length - 1) * step]!
        for (let at = 0; at < length; at++) {
          to[first + at * step] = sum / (2 * reach + 1)
          // Sliding the window takes one addition and one subtraction, so a wider reach costs no
          // more.
          sum +=
            from[first + Math.min(at + reach + 1, length - 1) * step]! - from[first + Math.max(at - reach, 0) * step]!
        }
      }
      yield
    }
    from = to
  }
  return from
}
