// The style variables from which pages, the open book and pads take their shadows.
import { clamp, clamp01, twoDecimals } from '../../base/numbers.ts'
import type { Size } from '../../base/rect.ts'
import { bytesOf } from '../../page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../page/sizes.ts'
import type { DeskBook } from '../layout.ts'
import { DESK_TIMES, deskThemeById, type DeskTime } from '../themes.ts'
import { eachChannel } from './colour.ts'
import { DESK_SCENE_CONSTANTS } from './constants.ts'
import { themeRigFor } from './rigs.ts'
import { objectShadows, type ShadowLayer } from './shadows.ts'

const { heights, frame, shadow } = DESK_SCENE_CONSTANTS

export const LIT_CSS_VARIABLES = [
  '--qm-lit-page',
  '--qm-lit-book',
  '--qm-lit-page-design',
  '--qm-lit-pad',
  '--qm-lit-pad-drop',
  '--qm-kx',
  '--qm-ky',
  '--qm-kl',
  '--qm-ks',
  '--qm-kc',
] as const

/**
 * Partial, because `keyLightVars` leaves its five out when the shadow has no clear direction.
 */
export type LitVariables = Partial<Record<(typeof LIT_CSS_VARIABLES)[number], string>>

/**
 * The weights of the sets in one list add up to 1, which lets `keyLightVars` take means without
 * dividing.
 */
interface ShadowSet {
  readonly weight: number
  readonly layers: readonly ShadowLayer[]
}

export function litVariablesOf(theme: string, w: number, { book, pageH }: DeskBook): LitVariables {
  // Pixels per centimetre: shadows are worked out in centimetres and scaled only when written as
  // text.
  const k = pageH / frame.pageCm
  const design = PAGE_DESIGN_SIZE.daily
  // The shadows of day and evening fade into each other; none wanders from the one to the other.
  const setsOf = (height: number, size: Size): ShadowSet[] =>
    DESK_TIMES.map((time) => ({ time, weight: time === 'day' ? 1 - w : w }))
      .filter(({ weight }) => weight > 0)
      .map(({ time, weight }) => ({ weight, layers: deskShadows(theme, time, height, size) }))
  // The page keeps the proportions of the design, so the same layers serve the page on the desk
  // and, at another scale, the page at its design size.
  const page = setsOf(heights.book, { width: (frame.pageCm * design.width) / design.height, height: frame.pageCm })
  const pad = shadowTexts(setsOf(heights.memoPad, { width: 7.5, height: 7.5 }), k)
  const list = (texts: readonly string[]) => texts.join(', ') || 'none'
  return {
    '--qm-lit-page': list(shadowTexts(page, k)),
    '--qm-lit-book': list(shadowTexts(setsOf(heights.bookEdge, { width: book.width / k, height: book.height / k }), k)),
    '--qm-lit-page-design': list(shadowTexts(page, design.height / frame.pageCm)),
    '--qm-lit-pad': list(pad),
    '--qm-lit-pad-drop': pad.map((text) => `drop-shadow(${text})`).join(' ') || 'none',
    ...keyLightVars(page),
  }
}

/** The model's colours are those of a shadow on white. On dark wood they would be a glow, so they take on the desk's colour. */
export function deskShadows(theme: string, time: DeskTime, height: number, size: Size): ShadowLayer[] {
  // Bytes from 0 to 255, hence the division below: a shadow channel of 0.5 on a desk channel of
  // 102 becomes 0.2.
  const desk = bytesOf(deskThemeById(theme)[time].tokens.desk)
  return objectShadows(themeRigFor(theme, time), height, size).map((layer) => ({
    ...layer,
    c: eachChannel((c) => (layer.c[c] * desk[c]) / 255),
  }))
}

const bytes = (colour: readonly number[]) => colour.map((value) => Math.round(255 * clamp01(value))).join(', ')

/**
 * Layers whose weighted opacity falls below `shadow.minA` are dropped, so the result may be empty;
 * the callers then write `none`.
 */
function shadowTexts(sets: readonly ShadowSet[], k: number): string[] {
  return sets.flatMap(({ weight, layers }) =>
    layers
      .filter(({ a }) => a * weight >= shadow.minA)
      .map(({ dx, dy, sigma, c, a }) => {
        // A CSS blur radius is twice the standard deviation of the blur. A sigma of 0.3 cm at 30
        // pixels per centimetre becomes 18px.
        const lengths = [dx, dy, 2 * sigma].map((cm) => `${twoDecimals(cm * k)}px`)
        return `${lengths.join(' ')} rgba(${bytes(c)}, ${twoDecimals(a * weight)})`
      }),
  )
}

/** The longest shadow in a few numbers, for what draws a shadow of its own shape. */
function keyLightVars(sets: readonly ShadowSet[]): LitVariables {
  const lengthOf = ({ dx, dy }: Pick<ShadowLayer, 'dx' | 'dy'>) => Math.hypot(dx, dy)
  // One layer for each set, in the same order, so that `mean` can find its weight by index. Of
  // equally long ones the first stays.
  const longest = sets.map(({ layers }) =>
    layers.reduce((best, layer) => (lengthOf(layer) > lengthOf(best) ? layer : best)),
  )
  const mean = (of: (layer: ShadowLayer) => number) =>
    longest.reduce((sum, layer, at) => sum + of(layer) * sets[at]!.weight, 0)
  // Averages the offsets as vectors, so shadows in opposite directions cancel: dx 1 by day and -1
  // in the evening meet at 0 when `w` is 0.5.
  const offset = { dx: mean(({ dx }) => dx), dy: mean(({ dy }) => dy) }
  const length = lengthOf(offset)
  // With hardly any offset there is no direction to speak of, and dividing by the length would
  // blow up noise or fail at 0.
  if (length < 0.05) return {}
  // The first two are a unit vector: an offset of (0.6, 0.8) has length 1 and gives 0.6 and 0.8.
  // The length is in centimetres, held between 0.3 and 2.2, and the softness reaches 1 at a mean
  // sigma of 1.5.
  return {
    '--qm-kx': String(twoDecimals(offset.dx / length)),
    '--qm-ky': String(twoDecimals(offset.dy / length)),
    '--qm-kl': String(twoDecimals(clamp(length, 0.3, 2.2))),
    '--qm-ks': String(twoDecimals(clamp01(mean(({ sigma }) => sigma) / 1.5))),
    '--qm-kc': bytes([0, 1, 2].map((channel) => mean(({ c }) => c[channel]!))),
  }
}
