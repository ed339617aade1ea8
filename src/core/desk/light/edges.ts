// The soft edges of shadows.
import { smoothstep } from '../../base/numbers.ts'
import { DESK_SCENE_CONSTANTS } from './constants.ts'

/** 0 well inside an edge and 1 well outside, over a band twice as wide as the penumbra. */
export const softStep = (outside: number, penumbra: number): number => smoothstep(-penumbra, penumbra, outside)

/** `spread` is the tangent of half the angle under which the light is seen. */
export const penumbraAt = (distance: number, spread: number): number =>
  Math.max(DESK_SCENE_CONSTANTS.field.minPenCm, distance * spread)
