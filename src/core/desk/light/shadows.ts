// The shadows that things lying on the desk throw in its light. In centimetres; colours are those of the screen.
import { clamp } from '../../base/numbers.ts'
import type { Size } from '../../base/rect.ts'
import type { Vector3 } from '../tilt-camera.ts'
import {
  addColour,
  displayTint,
  eachChannel,
  gammaEncode,
  luminance,
  type Rgb,
  scaleColour,
  whiteBalanced,
} from './colour.ts'
import { DESK_SCENE_CONSTANTS } from './constants.ts'
import { goboVisibility } from './gobos.ts'
import { lightAt } from './model.ts'
import type { RigSpec } from './rigs.ts'
import { directionFromAzEl } from './vector.ts'

/**
 * Turns a height above the desk and a rig of lights into the offset, blur, colour and alpha of
 * soft shadow layers. objectShadow works out one layer for the key light and one for the contact
 * with the desk; objectShadows reworks these two into the layers for a flat thing of a given size.
 * It needs objectShadow twice: first with the key at full strength, to learn where the shadow
 * falls, then with the share of key light that the gobo lets through there. Nothing is kept
 * between calls.
 */
const { shadow } = DESK_SCENE_CONSTANTS

export interface ShadowLayer {
  readonly dx: number
  readonly dy: number
  readonly sigma: number
  readonly c: Rgb
  readonly a: number
}

/** `key` is thrown by the key light, of which `keyScale` arrives; `contact` is where the sky cannot reach. */
export function objectShadow(rig: RigSpec, point: Vector3, height: number, keyScale = 1, onPaper = false) {
  const balanced = ({ K }: { K: number }) => whiteBalanced(K, rig.wbK)
  const { L, Eh, tan } = lightAt(rig.key, point)
  const direct = Eh * keyScale
  // Fills join the ambient light here because the object blocks the key alone; more fill makes a
  // paler shadow.
  const rest = (rig.fills ?? []).reduce(
    (sum, fill) => addColour(sum, balanced(fill), lightAt(fill, point).Eh),
    scaleColour(balanced(rig.ambient), rig.ambient.E),
  )
  const all = addColour(rest, balanced(rig.key), direct)
  // The part of the light still there once the key is blocked, per channel. A channel with no
  // light at all gives 1, so it is not darkened and nothing is divided by zero.
  const left = gammaEncode(eachChannel((c) => (all[c] > 0 ? rest[c] / all[c] : 1)))
  const target = eachChannel((c) => 1 - shadow.dark * (1 - left[c]))
  const c = scaleColour(target, shadow.overK)
  // Solves for the alpha at which `c` laid over white has the luminance of `target`. With 0.7
  // wanted and 0.4 for `c`, 0.3 / 0.6 gives 0.5.
  const a = clamp((1 - luminance(target)) / (1 - luminance(c)), 0, onPaper ? shadow.paperMaxA : shadow.maxA)
  // Follows L back down by `height`. The last term holds the throw to height times maxLen when the
  // light is low, and 1e-6 keeps the divisor above zero. For L = (0.6, 0, 0.8) and height 2, reach
  // is -2.5 and dx is -1.5, if maxLen allows it.
  const reach = -height / Math.max(L[2], 1e-6, Math.hypot(L[0], L[1]) / shadow.maxLen)
  const key: ShadowLayer = { dx: reach * L[0], dy: reach * L[1], sigma: Math.max(shadow.minBlurCm, height * tan), c, a }

  const share = direct / (direct + luminance(rest))
  const [skyX, skyY] = directionFromAzEl(rig.ambient.az, 0)
  const { shiftK, blurK, blurMinCm, tone, aKey } = shadow.contact
  const contact: ShadowLayer = {
    dx: -shiftK * height * skyX,
    dy: -shiftK * height * skyY,
    sigma: blurK * height + blurMinCm,
    c: scaleColour(displayTint(balanced(rig.ambient)), tone),
    a: shadow.contact.a * (1 - aKey * share),
  }
  return { share, key, contact }
}

/** For a flat thing of this size at the origin, from the tightest shadow to the longest. */
export function objectShadows(rig: RigSpec, height: number, size: Size): ShadowLayer[] {
  const { key, contact } = objectShadow(rig, [0, 0, height], height, shadowVisibility(rig, height, size))
  const length = Math.hypot(key.dx, key.dy)
  // Without a throw there is no direction to normalise, so the layer moves towards the viewer
  // instead.
  const away = (distance: number) =>
    length > 1e-6 ? { dx: (key.dx / length) * distance, dy: (key.dy / length) * distance } : { dx: 0, dy: distance }
  const layers = [
    { ...away(0.05 * height), sigma: 0.07 * height + 0.03, c: contact.c, a: Math.min(0.3, 0.14 + 0.5 * contact.a) },
    { ...contact, sigma: Math.max(contact.sigma, 0.45 * height) },
  ]
  const [far, a] = [Math.min(length, 1.6 * height), Math.min(key.a, 0.46)]
  const sigma = Math.max(key.sigma, 0.12 * height + 0.32 * far)
  if (far > 0.001)
    layers.push(
      { ...away(far / 2), sigma: 0.55 * sigma, c: key.c, a: 0.58 * a },
      { ...away(far), sigma, c: key.c, a: 0.62 * a },
    )
  // Faint layers go, so callers can't count on a fixed number or on the first one being the tight
  // one.
  return layers.filter((layer) => layer.a >= shadow.minA)
}

/** How much sun falls where the shadow would lie: in the shade of blinds there is little to throw. */
function shadowVisibility(rig: RigSpec, height: number, size: Size): number {
  // The offset does not depend on keyScale, so the default will do here and the visibility need
  // not be known yet.
  const { dx, dy } = objectShadow(rig, [0, 0, height], height).key
  const shares = Array.from({ length: 7 }, (_, index) => (index + 0.5) / 7 - 0.5)
  // Samples the edges on the side the shadow falls to: a positive dx takes the right edge, a
  // positive dy the one nearest the viewer.
  const spots = [
    ...(Math.abs(dy) > 1e-6 ? shares.map((share) => [share, Math.sign(dy) / 2] as const) : []),
    ...(Math.abs(dx) > 1e-6 ? shares.map((share) => [Math.sign(dx) / 2, share] as const) : []),
  ]
  // Half the offset puts each spot midway along the visible strip of shadow, not under the thing
  // itself.
  const lit = spots.map(([u, v]) => goboVisibility(rig, [u * size.width + dx / 2, v * size.height + dy / 2, 0]).v)
  return lit.length ? lit.reduce((sum, value) => sum + value) / lit.length : 1
}
