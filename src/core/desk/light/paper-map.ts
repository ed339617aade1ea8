// The picture that is multiplied over the paper: the light of the desk, kept so gentle that writing stays easy to read.
import { smoothstep } from '../../base/numbers.ts'
import type { Size } from '../../base/rect.ts'
import { sceneMetaOf } from '../scene-pictures.ts'
import { blankPixels, type Pixels, type Steps } from '../steps.ts'
import { displayTint, eachChannel, type Rgb, whiteBalanced } from './colour.ts'
import type { PaperFall } from './constants.ts'
import { cellX, cellY } from './irradiance.ts'
import { monotoneCurve } from './monotone-curve.ts'
import { paperLightFor, type RigSpec, themeRigFor } from './rigs.ts'
import type { TonedLight } from './toned-light.ts'

/** One writes within this much of the ellipse that fills the paper. */
const WRITING_ZONE = 0.8
/** A scene's pictures carry their own light, so the paper's runs out beside the book. */
const SCENE_FADE_CM = 3

/** `paper` is in centimetres, round the origin. */
export function* paperMap(light: TonedLight, theme: string, w: number, paper: Size): Steps<Pixels> {
  const { grid } = light
  // The survey has to be complete before the first cell is coloured, because both colour functions
  // judge a cell against the levels of the whole paper.
  const survey = yield* surveyPaper(light, paper)
  const isScene = sceneMetaOf(theme) !== null
  // Until `w` reaches 1, a scene goes through `gentleLight`; the fall applies only in full
  // evening, and only where the theme's rig sets one.
  const fall = isScene && w >= 1 ? paperLightFor(theme, 'evening').fall : undefined
  const colourAt = fall
    ? fallingLight(light, survey, fall, themeRigFor(theme, 'evening'))
    : gentleLight(light, survey, theme, w)
  const map = blankPixels(grid.width, grid.height)
  for (let row = 0; row < grid.height; row++) {
    const below = Math.max(0, Math.abs(cellY(grid, row)) - paper.height / 2)
    for (let column = 0; column < grid.width; column++) {
      const beside = Math.max(0, Math.abs(cellX(grid, column)) - paper.width / 2)
      // By day the paper of a scene stays white.
      const strength = isScene ? w * smoothstep(SCENE_FADE_CM, 0, Math.sqrt(beside * beside + below * below)) : 1
      if (strength === 0) continue
      const cell = row * grid.width + column
      const colour = colourAt(cell)
      // Capped at 1, a colour can only darken the paper. A channel of 0.8 at strength 0.5 gives
      // 255 * 0.9 = 229.5.
      for (let c = 0; c < 3; c++) map.data[4 * cell + c] = 255 * (1 + (Math.min(1, colour[c]!) - 1) * strength)
    }
    yield
  }
  return map
}

interface Survey {
  /** The luminances on the paper, the darkest first. */
  readonly sorted: Float32Array
  readonly brightest: number
  readonly darkest: number
  /**
   * Stays Infinity if no cell lies in the writing zone; `shadeOf` then turns it into a shade of 0.
   * `brightest` and `darkest` cover the whole grid, beyond the paper too.
   */
  readonly darkestWritten: number
}

function* surveyPaper({ grid, levels }: TonedLight, paper: Size): Steps<Survey> {
  const onPaper: number[] = []
  let [brightest, darkest, darkestWritten] = [0, Infinity, Infinity]
  for (let row = 0; row < grid.height; row++) {
    const v = (2 * cellY(grid, row)) / paper.height
    for (let column = 0; column < grid.width; column++) {
      const u = (2 * cellX(grid, column)) / paper.width
      const level = levels[row * grid.width + column]!
      brightest = Math.max(brightest, level)
      darkest = Math.min(darkest, level)
      if (Math.abs(u) <= 1 && Math.abs(v) <= 1) onPaper.push(level)
      // Here `u` and `v` are -1 and 1 at the paper's edges. (0.5, 0.6) gives 0.61, below 0.64, and
      // counts as written; (0.6, 0.6) gives 0.72 and does not.
      if (u * u + v * v < WRITING_ZONE ** 2) darkestWritten = Math.min(darkestWritten, level)
    }
    yield
  }
  return { sorted: Float32Array.from(onPaper).sort(), brightest, darkest, darkestWritten }
}

function gentleLight({ colours, levels }: TonedLight, survey: Survey, theme: string, w: number): (cell: number) => Rgb {
  const [day, evening] = [paperLightFor(theme, 'day'), paperLightFor(theme, 'evening')]
  // Day's value at `w` 0, evening's at 1. `fall` is left out because it is an object and cannot be
  // blended this way.
  const tuned = (name: Exclude<keyof typeof day, 'fall'>) => day[name] + (evening[name] - day[name]) * w
  const [share, tint, spread, coolTint] = [tuned('share'), tuned('tint'), tuned('spread'), tuned('coolTint')]
  // Near the top of the sorted levels, not at it, so a few glaring cells don't make the rest look
  // dark: of 1000 cells it takes index 995. With no cell on the paper, the grid's brightest
  // serves, and 0.001 keeps the division in `shadeOf` finite.
  const white = Math.max(0.001, survey.sorted[Math.floor(0.995 * survey.sorted.length)] ?? survey.brightest)
  const shadeOf = (level: number) => share * (1 - Math.min(1, level / white))
  const [written, deepest] = [shadeOf(survey.darkestWritten), shadeOf(survey.darkest)]
  // Limits the shade at two points and bends the rest smoothly between them. With share 0.6 and
  // floorCenter 0.82, a darkest written level of half of white has shade 0.3 and is eased to 0.18,
  // so the writing zone keeps 0.82 of its brightness.
  const softened = monotoneCurve([
    [written, Math.min(written, 1 - tuned('floorCenter'))],
    [deepest, Math.min(deepest, 1 - tuned('floorEdge'))],
  ])
  return (cell) => {
    const level = Math.max(1e-4, levels[cell]!)
    const bright = 1 - softened(shadeOf(level))
    const red = colours[3 * cell]! / level - 1
    const green = colours[3 * cell + 1]! / level - 1
    const blue = colours[3 * cell + 2]! / level - 1
    const colourful = Math.max(red, green, blue) - Math.min(red, green, blue)
    const warm = smoothstep(-0.03, 0.03, Math.min(red - green, green - blue))
    // The second term caps the gap between the channels at `spread`. With spread 0.07, bright 0.9
    // and colourful 0.2 the strength is at most 0.39, and 0.9 * 0.39 * 0.2 is 0.07 again. Cool
    // light then keeps only the `coolTint` part.
    const strength = Math.min(tint, spread / Math.max(colourful * bright, 1e-6)) * (coolTint + (1 - coolTint) * warm)
    return [bright * (1 + strength * red), bright * (1 + strength * green), bright * (1 + strength * blue)]
  }
}

/** The darkest part of the paper falls off, however little the light differs. */
function fallingLight(
  { levels }: TonedLight,
  { sorted }: Survey,
  fall: PaperFall,
  rig: RigSpec,
): (cell: number) => Rgb {
  const [key, ambient] = [rig.key, rig.ambient].map(({ K }) => displayTint(whiteBalanced(K, rig.wbK))) as [Rgb, Rgb]
  return (cell) => {
    // Goes by rank, not by level, so even nearly uniform light gets a full fall: 1 at the darkest
    // cell, 0 once a share of `edge` of the paper is darker.
    const out = 1 - smoothstep(0, fall.edge, shareBelow(sorted, levels[cell]!))
    // The power holds the darkening back until near the end. With lit 1 and dark 0.82, halfway out
    // gives 1 - 0.18 * 0.33, about 0.94.
    const level = fall.lit - (fall.lit - fall.dark) * out ** 1.6
    const tint = fall.tint * (fall.coolTint + (1 - fall.coolTint) * (1 - out))
    return eachChannel((c) => level * (1 - tint * (1 - key[c] - (ambient[c] - key[c]) * 0.15 * out)))
  }
}

/**
 * A binary search for the first entry not below `level`, so equal levels share one rank. In [0.2,
 * 0.4, 0.4, 0.9] a level of 0.4 gives 1 / 4. With nothing on the paper the answer is 1, which
 * counts as lit.
 */
function shareBelow(sorted: Float32Array, level: number): number {
  let [low, high] = [0, sorted.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (sorted[middle]! < level) low = middle + 1
    else high = middle
  }
  return sorted.length ? low / sorted.length : 1
}
