// The grain of a tile as slanting light brings it out: a grey picture to lay over the tile in soft light.
import { clamp } from '../../base/numbers.ts'
import { blankPixels, type Pixels, type Steps } from '../steps.ts'
import type { DeskTime } from '../themes.ts'
import { luminanceOf } from './colour.ts'
import { deskSurfaceOf } from './constants.ts'
import { lightAt } from './model.ts'
import { themeRigFor } from './rigs.ts'
import { ORIGIN } from './vector.ts'

export const RELIEF_PX = 512

/** What is light in the tile counts as high. */
export function* reliefMap({ width, height, data }: Pixels, theme: string, w: number): Steps<Pixels> {
  /** Calls with the cell and its neighbours, which go on at the tile's other side. */
  function* eachCell(
    visit: (cell: number, left: number, right: number, above: number, below: number) => void,
  ): Steps<void> {
    for (let row = 0; row < height; row++) {
      const [line, above, below] = [row * width, ((row + height - 1) % height) * width, ((row + 1) % height) * width]
      for (let x = 0; x < width; x++)
        visit(line + x, line + ((x + width - 1) % width), line + ((x + 1) % width), above + x, below + x)
      yield
    }
  }
  const level = (cell: number) => luminanceOf(data[4 * cell]!, data[4 * cell + 1]!, data[4 * cell + 2]!)
  const [blurred, heights] = [new Float32Array(width * height), new Float32Array(width * height)]
  yield* eachCell((cell, left, right) => (blurred[cell] = level(left) + level(cell) + level(right)))
  yield* eachCell((cell, _, __, above, below) => (heights[cell] = blurred[above]! + blurred[cell]! + blurred[below]!))

  const [day, evening] = [slantOf(theme, 'day'), slantOf(theme, 'evening')]
  const [towardsX, towardsY] = [day[0] + (evening[0] - day[0]) * w, day[1] + (evening[1] - day[1]) * w]
  const facing = blurred
  let steepness = 0
  yield* eachCell((cell, left, right, above, below) => {
    const across = heights[right]! - heights[left]!
    const down = heights[below]! - heights[above]!
    steepness += across * across + down * down
    facing[cell] = -(across * towardsX + down * towardsY)
  })

  const gain = (0.09 * deskSurfaceOf(theme).relief) / (Math.sqrt(steepness / heights.length) || 1)
  const map = blankPixels(width, height)
  yield* eachCell((cell) =>
    map.data.fill(255 * (0.5 + clamp(gain * facing[cell]!, -0.32, 0.32)), 4 * cell, 4 * cell + 3),
  )
  return map
}

/** Towards the key light: the longer, the lower and the stronger it is. */
function slantOf(theme: string, time: DeskTime): [x: number, y: number] {
  const { key, ambient } = themeRigFor(theme, time)
  const { L, Eh } = lightAt(key, ORIGIN)
  const level = Math.hypot(L[0], L[1]) || 1e-9
  const strength = (Eh / (Eh + ambient.E + 1e-6)) * Math.min(3, level / Math.max(0.25, L[2]))
  return [(L[0] / level) * strength, (L[1] / level) * strength]
}
