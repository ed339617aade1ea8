// The light on the desk at one time of day, for each cell of a grid round the book.
import type { Steps } from '../steps.ts'
import type { DeskTime } from '../themes.ts'
import { type Rgb, scaleColour } from './colour.ts'
import { goboVisibility } from './gobos.ts'
import { irradianceAt, lightRigFor } from './model.ts'

/** In centimetres; a cell stands for its middle. */
export interface LightGrid {
  readonly x0: number
  readonly y0: number
  readonly step: number
  readonly width: number
  readonly height: number
}

export const LIGHT_GRID: LightGrid = { x0: -96, y0: -50, step: 0.2, width: 960, height: 500 }

export const cellX = ({ x0, step }: LightGrid, column: number): number => x0 + (column + 0.5) * step
export const cellY = ({ y0, step }: LightGrid, row: number): number => y0 + (row + 0.5) * step

export type LightSampler = (x: number, y: number) => Rgb

export function rigSampler(theme: string, time: DeskTime): LightSampler {
  const light = lightRigFor(theme, time)
  return (x, y) => {
    const { v, fab } = goboVisibility(light.rig, [x, y, 0])
    return scaleColour(irradianceAt(light, [x, y, 0], v, fab), light.expo)
  }
}

/** The first cells run before their code is compiled: a whole row of them would hold up the view. */
const CELLS_IN_A_STEP = 96

/** Three numbers for each cell. */
export function* irradianceGrid(sample: LightSampler, grid: LightGrid): Steps<Float32Array> {
  const cells = new Float32Array(grid.width * grid.height * 3)
  for (let row = 0, at = 0; row < grid.height; row++) {
    for (let column = 0; column < grid.width; column++) {
      const light = sample(cellX(grid, column), cellY(grid, row))
      cells[at++] = light[0]
      cells[at++] = light[1]
      cells[at++] = light[2]
      if (column % CELLS_IN_A_STEP === 0) yield
    }
  }
  return cells
}
