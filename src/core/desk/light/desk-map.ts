// The picture that is laid over a desk's tile in hard light. Under the paper's map it adds up to the whole light.
import { clamp } from '../../base/numbers.ts'
import { blankPixels, type Pixels, type Steps } from '../steps.ts'
import { type Rgb, softClip } from './colour.ts'
import { type DeskSurface, deskSurfaceOf } from './constants.ts'
import type { LightGrid } from './irradiance.ts'
import { fractalNoise } from './noise.ts'
import type { TonedLight } from './toned-light.ts'

/**
 * Keeps the desk from outshining the paper. A channel is bent half by itself and half by the brightest one: by the first alone a
 * lamp's pool turns yellow, by the second alone red.
 */
const bendOf = (brightness: number) => softClip(brightness / 0.78, 0.2)

/** `tileMean` is the tile's colour on the screen, from 0 to 1. */
export function* deskMap({ grid, colours }: TonedLight, paper: Pixels, theme: string, tileMean: Rgb): Steps<Pixels> {
  const stainAt = yield* stainField(grid, deskSurfaceOf(theme).stains)
  const base = tileMean.map((value) => clamp(value, 0.02, 0.97))
  const factors = new Float64Array(3)
  const map = blankPixels(grid.width, grid.height)
  yield
  for (let row = 0, cell = 0; row < grid.height; row++) {
    for (let column = 0; column < grid.width; column++, cell++) {
      const stain = stainAt(column, row)
      let peak = 0
      for (let c = 0; c < 3; c++) {
        factors[c] = (colours[3 * cell + c]! * stain) / Math.max(paper.data[4 * cell + c]! / 255, 1e-4)
        peak = Math.max(peak, factors[c]! * base[c]!)
      }
      for (let c = 0; c < 3; c++) {
        const bend = (bendOf(peak) + bendOf(factors[c]! * base[c]!)) / 2
        map.data[4 * cell + c] = encodeHardLight(factors[c]! * bend, base[c]!)
      }
    }
    yield
  }
  return map
}

/** The byte that makes the colour `base` so many times as bright. */
export function encodeHardLight(factor: number, base: number): number {
  if (factor <= 1) return Math.round(Math.max(0, factor / 2) * 255)
  return Math.round((0.5 + Math.min(0.9, (base * (factor - 1)) / (1 - base)) / 2) * 255)
}

const NODE_CM = 2

function* stainField(
  { x0, y0, step, width, height }: LightGrid,
  { amp, cm, seed }: DeskSurface['stains'],
): Steps<(column: number, row: number) => number> {
  const [across, down] = [width, height].map((cells) => Math.ceil((cells * step) / NODE_CM) + 2) as [number, number]
  const nodes = new Float32Array(across * down)
  for (let node = 0; node < nodes.length; node++) {
    if (node % across === 0) yield
    const [x, y] = [x0 + NODE_CM * (node % across), y0 + NODE_CM * Math.floor(node / across)]
    nodes[node] = 1 + amp * (2 * fractalNoise(x / cm, y / cm, 3, seed) - 1)
  }
  return (column, row) => {
    const u = ((column + 0.5) * step) / NODE_CM
    const v = ((row + 0.5) * step) / NODE_CM
    const right = u - Math.floor(u)
    const at = Math.floor(v) * across + Math.floor(u)
    const upper = nodes[at]! + (nodes[at + 1]! - nodes[at]!) * right
    const lower = nodes[at + across]! + (nodes[at + across + 1]! - nodes[at + across]!) * right
    return upper + (lower - upper) * (v - Math.floor(v))
  }
}
