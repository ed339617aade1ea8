// Surfaces that several rooms have. A shape's u and v are centimetres on its face.
import { clamp01 } from '../../base/numbers.ts'
import { hexToLinear, mixColour, type Rgb, scaleColour } from '../light/colour.ts'
import { fractalNoise, latticeHash, valueNoise, wrap } from '../light/noise.ts'
import type { Material, SurfaceMaterial } from './shapes.ts'

/**
 * Provides colours and materials for the rooms: helpers that turn screen colours into linear
 * light, and functions that return a material for given colours and seeds. The returned materials
 * compute their surface from u and v at each hit and keep no state, so the same spot gives the
 * same result every time. Mixing and brightening happen after the conversion to linear light, not
 * on the hexadecimal values.
 */
export const tone = (hex: string, brightness: number): Rgb => scaleColour(hexToLinear(hex), brightness)
export const between = (from: string, to: string, t: number): Rgb => mixColour(hexToLinear(from), hexToLinear(to), t)
export const paint = (hex: string, gloss = 0): SurfaceMaterial => ({ albedo: hexToLinear(hex), gloss })

/**
 * The surface is made once and the same object is returned for every hit, so whoever receives it
 * must not change it.
 */
export function flatMaterial(hex: string, gloss = 0): Material {
  const surface = paint(hex, gloss)
  return () => surface
}

/** One colour whose brightness varies. */
export function mottled(hex: string, brightness: (u: number, v: number) => number, gloss = 0): Material {
  return ({ u, v }) => ({ albedo: tone(hex, brightness(u, v)), gloss })
}

export function plasterMaterial(hex: string, mottle: number, grain: number, seed: number, scale = 1): Material {
  // A relief in noise whose seed differs from that of the mottling, so bumps and blotches don't
  // coincide.
  const height = (u: number, v: number) => -6 * grain * fractalNoise((u * scale) / 6, (v * scale) / 6, 2, seed + 9)
  return ({ u, v }) => {
    // The slope is the difference in height 1.5 further along u and along v, which is why the
    // relief is sampled three times for each hit.
    const here = height(u, v)
    return {
      albedo: tone(hex, 1 + mottle * (2 * fractalNoise((u * scale) / 60, (v * scale) / 60, 3, seed) - 1)),
      bump: [height(u + 1.5, v) - here, height(u, v + 1.5) - here],
    }
  }
}

/** The colour of wood, by the way along its grain and across it. */
export function woodGrain(pale: string, dark: string, ring: number, seed: number) {
  return (along: number, across: number): Rgb => {
    // Noise bends the lines, which would otherwise be dead straight. A full turn of the sine takes
    // twice `ring`, so 1.6 gives a dark line about every 3.2.
    const rings = 0.5 + 0.5 * Math.sin(((across + 12 * fractalNoise(along / 40, across / 8, 3, seed)) / ring) * Math.PI)
    const streaks = valueNoise(along / 0.6, across / 14, seed + 3)
    return between(
      pale,
      dark,
      clamp01(0.35 * rings ** 2 + 0.35 * streaks + 0.3 * fractalNoise(along / 25, across / 5, 2, seed + 7)),
    )
  }
}

/** The grain runs along u. */
export function woodMaterial(pale: string, dark: string, ring: number, seed: number, gloss = 0): Material {
  const grain = woodGrain(pale, dark, ring, seed)
  return ({ u, v }) => ({ albedo: grain(u, v), gloss })
}

/**
 * Distance to the nearest multiple of `period`: with 60, both 3 and 57 give 3, and 30 is the
 * furthest possible.
 */
export const toEdge = (at: number, period: number): number => Math.min(wrap(at, period), period - wrap(at, period))

export function floorboardMaterial(pale: string, dark: string, width: number, gloss: number, seed: number): Material {
  const grain = woodGrain(pale, dark, 2.4, seed)
  return ({ u, v }) => {
    const board = Math.floor(u / width)
    // Each board is shifted and cut to a length of its own, from 120 to 180, so the end joints of
    // neighbours don't form a line.
    const along = v + latticeHash(board, seed) * 140
    const length = 120 + 60 * latticeHash(board, seed + 1)
    const joint = toEdge(u, width) < 0.3 || wrap(along, length) < 0.35 ? 0.78 : 1
    const own = 0.9 + 0.2 * latticeHash(board, Math.floor(along / length) + 7)
    // The shift of 41 for each board takes its grain from another part of the pattern, so that it
    // doesn't run on across the joint.
    return { albedo: scaleColour(grain(along, u + 41 * board), joint * own), gloss }
  }
}

/** Where `fill` gives nothing, the mount shows. */
export function framedPictureMaterial(
  width: number,
  height: number,
  frame: string,
  mount: string,
  fill: (x: number, y: number) => Rgb | null,
): Material {
  return ({ u, v }) => {
    // Distance to the nearest edge: frame below 1.6, mount below 7, picture inside. `fill` counts
    // from the picture's own corner, so a width of 50 gives it x from 0 to 36.
    const inset = Math.min(u, v, width - u, height - v)
    if (inset < 1.6) return paint(frame, 0.15)
    return inset < 7 ? paint(mount) : { albedo: fill(u - 7, v - 7) ?? hexToLinear(mount), gloss: 0.05 }
  }
}
