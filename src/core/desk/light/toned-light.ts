// The light of one moment as a screen shows it: day and evening mixed, the brightest bent, the colours calmed.
import type { Steps } from '../steps.ts'
import { GAMMA, luminanceOf, softClip } from './colour.ts'
import { cellX, cellY, type LightGrid } from './irradiance.ts'

export interface TonedLight {
  readonly grid: LightGrid
  /** Three numbers for each cell, and its luminance. */
  readonly colours: Float32Array
  readonly levels: Float32Array
}

const HEADROOM = 0.6
const SATURATION = 0.72

/** Where only one time of day shows, both may be its irradiance. */
export function* tonedLight(grid: LightGrid, day: Float32Array, evening: Float32Array, w: number): Steps<TonedLight> {
  const colours = new Float32Array(day.length)
  const levels = new Float32Array(day.length / 3)
  for (let row = 0, cell = 0; row < grid.height; row++) {
    for (const end = cell + grid.width; cell < end; cell++) {
      const at = 3 * cell
      for (let c = at; c < at + 3; c++) colours[c] = day[c]! + (evening[c]! - day[c]!) * w
      const level = luminanceOf(colours[at]!, colours[at + 1]!, colours[at + 2]!)
      const bend = softClip(level, HEADROOM)
      for (let c = at; c < at + 3; c++)
        colours[c] = Math.max(0, bend * (level + (colours[c]! - level) * SATURATION)) ** (1 / GAMMA)
      levels[cell] = luminanceOf(colours[at]!, colours[at + 1]!, colours[at + 2]!)
    }
    yield
  }
  return { grid, colours, levels }
}

/** A lantern that stands on the ground only grazes the paper: its light is spread more evenly, by `amount`. */
export function* evenOut({ grid, colours, levels }: TonedLight, amount: number): Steps<void> {
  const sums = new Float64Array(3)
  let [total, count] = [0, 0]
  for (let row = 0; row < grid.height; row++) {
    for (let column = 0; column < grid.width; column++) {
      if (Math.abs(cellX(grid, column)) > 40 || Math.abs(cellY(grid, row)) > 35) continue
      const cell = row * grid.width + column
      for (let c = 0; c < 3; c++) sums[c]! += colours[3 * cell + c]!
      total += levels[cell]!
      count++
    }
    yield
  }
  if (total <= 1e-6) return
  for (let cell = 0; cell < levels.length; cell++) {
    const level = levels[cell]!
    const gain = level > 1e-5 ? (total / count / level) ** (0.5 * amount) : 1
    for (let c = 0, at = 3 * cell; c < 3; c++, at++)
      colours[at] = (colours[at]! + ((level * sums[c]!) / total - colours[at]!) * 0.9 * amount) * gain
    levels[cell] = level * gain
    if (cell % grid.width === 0) yield
  }
}
