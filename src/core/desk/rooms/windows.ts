// A wall with a window, and the sky and the trees that are seen through it.
import { clamp, smoothstep } from '../../base/numbers.ts'
import { hexToLinear, mixColour, type Rgb, scaleColour } from '../light/colour.ts'
import { fractalNoise, valueNoise, wrap } from '../light/noise.ts'
import type { Opening } from '../light/rigs.ts'
import { dot } from '../light/vector.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { between, paint, toEdge, tone } from './materials.ts'
import type { Material } from './shapes.ts'

/**
 * The colour depends on the direction alone and not on where the ray meets the window, so the view
 * behaves as if it were endlessly far away.
 */
export type Outside = (direction: Vector3) => Rgb

export interface WindowLook {
  readonly wall: Material
  readonly frame: string
  readonly bar: number
  readonly cols: number
  readonly rows?: number
  readonly arched?: boolean
  readonly outside: Outside
  /** Blinds or a curtain: what shows of the view at a place along the wall and a height. */
  readonly covering?: (view: Rgb, along: number, z: number) => Rgb
}

/**
 * The tests run from the outside in: wall, arch, bars, then the view. `wall` gets the untouched
 * hit, so its pattern runs on around the opening.
 */
export function windowWallMaterial({ wall: side, span, sill, head }: Opening, look: WindowLook): Material {
  const { wall, bar, cols, rows = 1, covering } = look
  const radius = (span[1] - span[0]) / 2
  const frame = paint(look.frame)
  return (hit) => {
    // Places are taken from the room's own coordinates and not from the face's u and v, as `span`,
    // `sill` and `head` are given in those.
    const along = hit.p[side === 'ahead' ? 0 : 1]
    const z = hit.p[2]
    if (along < span[0] || along > span[1] || z < sill || z > head) return wall(hit)
    // The arch is a half circle as wide as the opening. For a span of 0 to 100 and a head of 200
    // its middle is (50, 150); the point (10, 190) is 56.6 away, more than the radius of 50, and
    // so is wall.
    if (look.arched && z > head - radius && Math.hypot(along - span[0] - radius, z - head + radius) > radius)
      return wall(hit)
    if (Math.min(toEdge(along - span[0], (2 * radius) / cols), toEdge(z - sill, (head - sill) / rows)) < bar / 2)
      return frame
    const view = look.outside(hit.d)
    // The view is given as emitted light, and a covering may change it but not the bars.
    return { emit: covering ? covering(view, along, z) : view }
  }
}

/**
 * `drop` is the height of the blind's lower edge, not its length; below it the view is untouched.
 * `open` is the share of each pitch that is gap: with a pitch of 5 and 0.4 open, z = 101 looks
 * through and z = 103 meets a slat.
 */
export function blindsCovering(
  pitch: number,
  open: number,
  drop: number,
  slat: string,
  evening: boolean,
): NonNullable<WindowLook['covering']> {
  const lit = tone(slat, evening ? 0.45 * 0.3 : 0.8)
  return (view, _, z) => (z < drop ? view : wrap(z, pitch) / pitch > open ? lit : scaleColour(view, 0.85))
}

export function curtainCovering(
  { span }: Opening,
  folds: number,
  colour: string,
  evening: boolean,
): NonNullable<WindowLook['covering']> {
  return (view, along, z) => {
    // `folds` full waves fit across the span. The noise shifts their phase with the height too, so
    // the folds don't hang dead straight.
    const turns = ((along - span[0]) / (span[1] - span[0])) * folds
    const fold = 0.5 + 0.5 * Math.sin(2 * Math.PI * turns + 1.3 * fractalNoise(along / 30, z / 60, 2, 9))
    return mixColour(tone(colour, (0.85 + 0.5 * fold) * (evening ? 0.4 : 1.6)), view, 0.18)
  }
}

/**
 * `k` scales the finished colour, sun glow included. `hazeK` is the largest share of haze, reached
 * at the horizon.
 */
export interface Sky {
  readonly zenith: string
  readonly horizon: string
  readonly k: number
  readonly haze: string
  readonly hazeK: number
  readonly sun?: { readonly towards: Vector3; readonly glow: string }
}

export function skyGradient(direction: Vector3, { zenith, horizon, k, haze, hazeK, sun }: Sky): Rgb {
  // At and below the horizon this is 1. The higher power keeps the haze close to it: at a height
  // of 0.2, `low` is 0.8, and its powers are 0.51 for the gradient but 0.07 for the haze.
  const low = 1 - Math.max(0, direction[2])
  const colour = mixColour(between(zenith, horizon, low ** 3), hexToLinear(haze), hazeK * low ** 12)
  // Both directions need the length 1. Without the floor at 0 the even power would light up the
  // sky opposite the sun as well. At 30 degrees from the sun the glow's share is about 0.19.
  return scaleColour(
    sun ? mixColour(colour, hexToLinear(sun.glow), 0.6 * Math.max(0, dot(direction, sun.towards)) ** 8) : colour,
    k,
  )
}

/** In radians: to the right of straight ahead, and up. */
export const anglesOf = ([x, y, z]: Vector3): [azimuth: number, elevation: number] => [
  Math.atan2(x, -y),
  Math.asin(clamp(z, -1, 1)),
]

const DAY_SKY: Sky = { zenith: '#7FB0E6', horizon: '#DCEBF7', k: 2.6, haze: '#F2F4F2', hazeK: 0.6 }
const EVENING_SKY: Sky = { zenith: '#16234A', horizon: '#5D6CA6', k: 0.6, haze: '#D69A8E', hazeK: 0.7 }

/**
 * The same seed gives the same view each time. The offsets 2, 5 and 8 keep roofs, leaves and lit
 * windows from sharing one pattern.
 */
export function outdoorView(
  evening: boolean,
  { seed = 4, buildings = false, trees = '#7E9A6E', ground = '#9C9A8C' } = {},
): Outside {
  return (direction) => {
    const [azimuth, elevation] = anglesOf(direction)
    const roofs = buildings && valueNoise(9 * azimuth, 0.3, seed + 2) > 0.62
    const skyline = 0.035 + 0.05 * fractalNoise(3 * azimuth, 0.5, 4, seed) + (roofs ? 0.04 : 0)
    const sky = skyGradient(direction, evening ? EVENING_SKY : DAY_SKY)
    if (elevation >= skyline) return sky
    const litWindow = evening && roofs && valueNoise(120 * azimuth, 160 * elevation, seed + 8) > 0.82
    const leaves = (evening ? 0.08 : 2.1) * (0.85 + 0.3 * fractalNoise(20 * azimuth, 40 * elevation, 3, seed + 5))
    // The last 0.02 radians below the skyline melt into the sky, which softens the edge.
    const far = mixColour(
      litWindow ? tone('#FFC984', 0.9) : tone(trees, leaves),
      sky,
      smoothstep(skyline - 0.02, skyline, elevation),
    )
    // The limits run downwards: no ground at -0.01 radians, half at -0.03, nothing but ground from
    // -0.05 on.
    return mixColour(far, tone(ground, evening ? 0.1 : 1.8), smoothstep(-0.01, -0.05, elevation))
  }
}
