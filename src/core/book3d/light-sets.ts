// The light on the 3D book for a desk and a time of day: its key, its ambient light and where the soft shadow falls.
import { clamp, clamp01 } from '../base/numbers.ts'
import { eachChannel, mixColour, type Rgb } from '../desk/light/colour.ts'
import { lightRigFor } from '../desk/light/model.ts'
import { ALL_THEME_LIGHTS } from '../desk/light/rigs.ts'
import { unit } from '../desk/light/vector.ts'
import type { DeskTime } from '../desk/themes.ts'
import type { Vector3 } from '../desk/tilt-camera.ts'
import { bakedLightEntry } from './baked-values.ts'
import type { DeskBounds } from './bodies.ts'
import { BOOK3D_SPEC } from './measures.ts'

const { light, shadow } = BOOK3D_SPEC

export interface SoftShadow {
  readonly offset: readonly [x: number, y: number]
  readonly opacity: number
  readonly softCm: number
}

export interface LightSet {
  /** Two sets with one id are the same light. */
  readonly id: string
  readonly theme: string
  /** Towards the light, in the desk's frame. */
  readonly key: Vector3
  readonly keyE: number
  readonly keyColor: Rgb
  readonly ambE: number
  readonly ambColor: Rgb
  readonly shadow: SoftShadow
}

/** What the models' own pictures and the procedural book's vertices are lit with. */
export function bakedDefaultLightSet(): LightSet {
  const key = unit(light.key.dirToLightDesk)
  const { offsetAlongLightCm, opacity, radiusCm } = shadow.soft
  return {
    id: 'baked',
    theme: 'default',
    key,
    keyE: light.key.intensity,
    keyColor: [1, 1, 1],
    ambE: light.ambient.intensity,
    ambColor: [1, 1, 1],
    shadow: { offset: awayFrom(key, offsetAlongLightCm), opacity, softCm: radiusCm },
  }
}

export function lightSetFor(wanted: string, time: DeskTime): LightSet {
  const theme = Object.hasOwn(ALL_THEME_LIGHTS, wanted) ? wanted : 'default'
  const { rig, L, cKey, cAmb, directional } = lightRigFor(theme, time)
  const baked = bakedLightEntry(theme, time)
  const key = unit(baked?.key.dirToLight ?? [L[0], -L[1], L[2]])
  const keyE = baked?.key.E ?? rig.key.E
  // With less than a fifth of the light the book's shaded sides would be black.
  const ambE = Math.max(baked?.ambient.E ?? rig.ambient.E, 0.25 * keyE * Math.max(0, key[2]))

  const plain = bakedDefaultLightSet()
  const { offsetAlongLightCm } = shadow.soft
  const length = Math.min(3, (offsetAlongLightCm * slopeOf(key)) / slopeOf(plain.key))
  const keyShare = keyE / (keyE + ambE) / (plain.keyE / (plain.keyE + plain.ambE))
  return {
    id: `${theme}:${time}`,
    theme,
    key,
    keyE,
    keyColor: baked?.key.color ?? cKey,
    ambE,
    ambColor: baked?.ambient.color ?? cAmb,
    shadow: {
      offset: awayFrom(key, length),
      opacity: Math.min(0.45, plain.shadow.opacity * keyShare),
      softCm: plain.shadow.softCm * (directional ? 1 : 1.25) * clamp(length / offsetAlongLightCm, 0.8, 1.6),
    },
  }
}

export function mixLightSets(a: LightSet, b: LightSet, t: number, id = `${b.id}~${t.toFixed(2)}`): LightSet {
  if (t <= 0) return a
  if (t >= 1) return b
  const mix = (from: number, to: number) => from + (to - from) * t
  return {
    id,
    theme: b.theme,
    key: unit(mixColour(a.key, b.key, t)),
    keyE: mix(a.keyE, b.keyE),
    keyColor: mixColour(a.keyColor, b.keyColor, t),
    ambE: mix(a.ambE, b.ambE),
    ambColor: mixColour(a.ambColor, b.ambColor, t),
    shadow: {
      offset: [mix(a.shadow.offset[0], b.shadow.offset[0]), mix(a.shadow.offset[1], b.shadow.offset[1])],
      opacity: mix(a.shadow.opacity, b.shadow.opacity),
      softCm: mix(a.shadow.softCm, b.shadow.softCm),
    },
  }
}

/** The book's light goes from day to evening in fifty steps, so a slow dusk seldom causes work. */
export const eveningStep = (weight: number): number => Math.round(clamp01(weight) * 50) / 50

export function lightSetAtEvening(theme: string, weight: number): LightSet {
  const step = eveningStep(weight)
  const day = lightSetFor(theme, 'day')
  return mixLightSets(day, lightSetFor(theme, 'evening'), step, `${day.theme}:mix:${step.toFixed(2)}`)
}

/** Half way to white: in a lamp's full colour the silver rings would look like copper. */
export function keyLightColour({ keyColor }: LightSet): Rgb {
  const brightest = 1 + Math.max(...keyColor)
  return eachChannel((channel) => (1 + keyColor[channel]) / brightest)
}

/** Room for the longer shadow of a low light. */
export function lengthenedShadowBounds([x0, y0, x1, y1]: DeskBounds, key: Vector3): DeskBounds {
  const [x, y] = [(-1.9 * key[0]) / key[2], (-1.9 * key[1]) / key[2]]
  return [x0 + Math.min(0, x), y0 + Math.min(0, y), x1 + Math.max(0, x), y1 + Math.max(0, y)]
}

const slopeOf = ([x, y, z]: Vector3) => Math.hypot(x, y) / Math.max(0.05, z)

function awayFrom([x, y]: Vector3, length: number): [number, number] {
  const flat = Math.hypot(x, y) || 1
  return [(-x / flat) * length, (-y / flat) * length]
}
