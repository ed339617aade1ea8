// The light that reaches a point of the desk.
import { clamp, degToRad, smoothstep } from '../../base/numbers.ts'
import { remembered } from '../../base/produce.ts'
import type { DeskTime } from '../themes.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { addColour, BLACK, hexToLinear, luminance, type Rgb, scaleColour, whiteBalanced } from './colour.ts'
import { DESK_SCENE_CONSTANTS } from './constants.ts'
import { type DistantLight, type Lamp, type LightSource, type RigSpec, themeRigFor } from './rigs.ts'
import { along, directionFromAzEl, dot, lengthOf, ORIGIN, unit } from './vector.ts'

const { lamp: shade, field } = DESK_SCENE_CONSTANTS

export interface LightSample {
  /** Towards the light. */
  readonly L: Vector3
  /** What falls on a surface that faces the light, and on the level desk. */
  readonly En: number
  readonly Eh: number
  /** The tangent of half the angle under which the light is seen. */
  readonly tan: number
}

export function lightAt(source: LightSource, point: Vector3): LightSample {
  if (!('pos' in source)) return distantLight(source)
  const toLamp = along(source.pos, point, -1)
  const distance = Math.max(lengthOf(toLamp), 1e-6)
  const L = unit(toLamp)
  // What stands right at a lamp sees only a part of it.
  const En = source.E * (lengthOf(source.pos) / Math.max(distance, 2 * source.radius)) ** 2 * spotlight(source, L)
  return { L, En, Eh: En * Math.max(0, L[2]), tan: source.radius / distance }
}

const distantLight = remembered(({ az, el, angle, E }: DistantLight): LightSample => {
  const L = directionFromAzEl(az, el)
  return { L, En: E, Eh: E * Math.max(0, L[2]), tan: Math.tan(degToRad(angle / 2)) }
})

function spotlight({ pos, aim, cone = 360, stretch = 1 }: Lamp, toLamp: Vector3): number {
  if (!aim || cone >= 360) return 1
  const axis = unit([(pos[0] - aim[0]) / stretch, pos[1] - aim[1], pos[2]])
  const cosine = dot(axis, unit([toLamp[0] / stretch, toLamp[1], toLamp[2]]))
  const off = (Math.acos(clamp(cosine, -1, 1)) * 180) / Math.PI
  return shade.spill + (1 - shade.spill) * (1 - smoothstep(cone / 2 - shade.softDeg, cone / 2, off))
}

/** A rig with all that depends on no point worked out. */
export interface LightRig {
  readonly theme: string
  readonly time: DeskTime
  readonly rig: RigSpec
  readonly directional: boolean
  /** Towards the key light, from the origin. */
  readonly L: Vector3
  readonly cKey: Rgb
  readonly cAmb: Rgb
  readonly cBounce: Rgb
  readonly fills: readonly { readonly light: Lamp; readonly c: Rgb }[]
  /** Towards the ambient light, level. */
  readonly ambDir: Vector3
  /** Brings the light at the origin to the exposure of its time of day. */
  readonly expo: number
}

export function lightRigFor(theme: string, time: DeskTime): LightRig {
  const rig = themeRigFor(theme, time)
  const unexposed: LightRig = {
    theme,
    time,
    rig,
    directional: !('pos' in rig.key),
    L: lightAt(rig.key, ORIGIN).L,
    cKey: whiteBalanced(rig.key.K, rig.wbK),
    cAmb: whiteBalanced(rig.ambient.K, rig.wbK),
    cBounce: hexToLinear(rig.bounce.hex),
    fills: (rig.fills ?? []).map((light) => ({ light, c: whiteBalanced(light.K, rig.wbK) })),
    ambDir: directionFromAzEl(rig.ambient.az, 0),
    expo: 1,
  }
  return { ...unexposed, expo: field.exposure[time] / Math.max(1e-6, luminance(irradianceAt(unexposed, ORIGIN))) }
}

/** Before the exposure. `keyScale` and `extra` are what the gobos leave of the key light and add to it. */
export function irradianceAt(light: LightRig, point: Vector3, keyScale = 1, extra: Rgb = BLACK): Rgb {
  const { ambient, key, bounce } = light.rig
  const towardsAmbient = clamp(dot(point, light.ambDir) / field.ambientTilt.reachCm, -1, 1)
  const { Eh } = lightAt(key, point)
  let colour = scaleColour(light.cAmb, ambient.E * (1 + field.ambientTilt.k * towardsAmbient))
  colour = addColour(addColour(colour, light.cKey, Eh * keyScale), extra, Eh)
  for (const fill of light.fills) colour = addColour(colour, fill.c, lightAt(fill.light, point).Eh)
  return addColour(colour, light.cBounce, bounce.k)
}

/** How far towards the key light one must go to be this high on a ray of it. */
export function castOffset(rig: RigSpec, height: number): [x: number, y: number] {
  const [x, y, z] = lightAt(rig.key, ORIGIN).L
  return [(height * x) / Math.max(z, 1e-6), (height * y) / Math.max(z, 1e-6)]
}
