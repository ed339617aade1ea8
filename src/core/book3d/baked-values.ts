// The key and ambient light with which the book's light pictures are baked, for each desk and time of day.
import type { Rgb } from '../desk/light/colour.ts'
import type { Vector3 } from '../desk/tilt-camera.ts'

/**
 * `setsOf` in baked-sets.ts spreads each entry into a `BakedSet`, then works out the shadow's
 * reach from `key.dirToLight`. A field added here goes along into each set, unless it is called
 * `files` or `shadowRectCm`, which are written after the spread.
 */
export interface BakedLightEntry {
  /** `dirToLight` is in the desk's frame; colours are linear. */
  readonly key: { readonly dirToLight: Vector3; readonly E: number; readonly color: Rgb }
  /**
   * Light without a direction, so only its strength and colour are kept.
   */
  readonly ambient: { readonly E: number; readonly color: Rgb }
}

/**
 * Takes the key's direction, strength and colour, then the ambient strength and colour. Both
 * strengths are plain numbers and both colours are `Rgb`, so the compiler doesn't notice a swapped
 * pair. Each direction in the table has length 1 and a positive z, and each key colour has 1 as
 * its largest channel, so `E` alone carries the key's strength.
 */
const entry = (dirToLight: Vector3, E: number, color: Rgb, ambientE: number, ambient: Rgb): BakedLightEntry => ({
  key: { dirToLight, E, color },
  ambient: { E: ambientE, color: ambient },
})

/** By the desk and the time, joined by "-". */
export const BAKED_LIGHT_VALUES: Readonly<Record<string, BakedLightEntry>> = {
  'default-day': entry([-0.5417, 0.5417, 0.6428], 0.55, [0.8958, 0.9533, 1], 0.45, [0.81, 0.8561, 0.9659]),
  'default-evening': entry([0.8451, 0.1798, 0.5035], 0.5, [1, 0.6551, 0.3102], 0.1, [0.3402, 0.5227, 1]),
  'school-day': entry([-0.7647, 0.4415, 0.4695], 1, [1, 0.926, 0.8622], 0.32, [0.6504, 0.7116, 0.8767]),
  'school-evening': entry([0.8547, 0.0534, 0.5164], 1, [1, 0.7194, 0.4033], 0.14, [0.3254, 0.4482, 0.9041]),
  'white-day': entry([0.6947, 0.4864, 0.5299], 0.9, [1, 0.967, 0.9409], 0.55, [0.8643, 0.8916, 0.9588]),
  'white-evening': entry([-0.8673, 0.2074, 0.4525], 1, [1, 0.6266, 0.2627], 0.13, [0.3423, 0.4917, 0.9474]),
  'beach-day': entry([0.687, 0.481, 0.5446], 1, [1, 0.9503, 0.911], 0.3, [0.6411, 0.6864, 0.8397]),
  'beach-evening': entry([-0.3113, -0.6421, 0.7005], 0.8, [1, 0.4076, 0.0043], 0.1, [1, 0.5242, 0.3474]),
  'cafe-day': entry([0.596, 0.7103, 0.3746], 1, [1, 0.8609, 0.7372], 0.3, [1, 0.8621, 0.7856]),
  'cafe-evening': entry([0, 0.458, 0.889], 1, [1, 0.7058, 0.3222], 0.1, [1, 0.8051, 0.6162]),
  'library-day': entry([-0.1664, 0.6209, 0.766], 0.5, [1, 1, 1], 0.4, [0.7641, 0.9214, 0.9578]),
  'library-evening': entry([0, 0.8222, 0.5692], 1, [1, 0.7288, 0.3967], 0.1, [0.2919, 0.5014, 0.944]),
  'linen-day': entry([-0.9029, -0.079, 0.4226], 0.6, [0.9021, 0.9572, 1], 0.45, [0.8896, 0.9067, 0.8964]),
  'linen-evening': entry([0.5035, -0.7553, 0.4196], 0.9, [1, 0.3962, 0], 0.12, [1, 0.5038, 0.3068]),
  'night-day': entry([0.4203, 0.9013, 0.1045], 0.9, [1, 0.4451, 0.073], 0.1, [0.4392, 0.5481, 0.9125]),
  'night-evening': entry([-0.8182, 0.3273, 0.4727], 1, [1, 0.7058, 0.3222], 0.08, [0.2404, 0.3621, 0.9362]),
}

/**
 * Null for a pair without a row: "sakura" and "day" look for 'sakura-day', which the table lacks.
 * As the hyphen is part of the key, a theme named like an inherited object member, such as
 * "constructor", finds nothing either.
 */
export const bakedLightEntry = (theme: string, time: string): BakedLightEntry | null =>
  BAKED_LIGHT_VALUES[`${theme}-${time}`] ?? null
