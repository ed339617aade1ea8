// The lights of each desk by day and in the evening. `K` is a colour temperature, `E` a strength; in centimetres and degrees.
import type { DeskTime } from '../themes.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { DESK_SCENE_CONSTANTS, type PaperLight } from './constants.ts'

type Pair = readonly [number, number]

/**
 * Has a direction but no position, unlike a `Lamp`.
 */
export interface DistantLight {
  readonly kind: 'sun' | 'window'
  readonly K: number
  readonly E: number
  readonly az: number
  readonly el: number
  /** How wide it looks, which is how soft its shadows are. */
  readonly angle: number
}

export interface Lamp {
  readonly kind: 'lamp' | 'lantern' | 'pendant' | 'candle'
  readonly K: number
  /** At the distance of the origin. */
  readonly E: number
  /**
   * Centimetres from the origin, with z as the height above the desk.
   */
  readonly pos: Vector3
  readonly radius: number
  /** A shade throws the light as a cone at `aim`, wider along x by `stretch`. */
  readonly aim?: Pair
  /**
   * In degrees, and set together with `aim`: `lamp`, the pendant and the library lamp have both,
   * while lanterns and the candle have neither.
   */
  readonly cone?: number
  readonly stretch?: number
}

/**
 * Both kinds carry `K` and `E`, so code such as `fallingLight` can read the key's temperature
 * without asking which it is.
 */
export type LightSource = DistantLight | Lamp

/** A hole in a wall, which stands at x = `plane`, or ahead at y = `plane`. */
export interface Opening {
  readonly wall: 'left' | 'right' | 'ahead'
  /**
   * Signed: walls on the left have a negative x, those on the right a positive one, and those
   * ahead a negative y.
   */
  readonly plane: number
  /**
   * Where the hole begins and ends along the wall, the lower number first throughout `GOBOS`.
   */
  readonly span: Pair
  readonly sill: number
  readonly head: number
}

export interface BlindsGobo extends Opening {
  readonly kind: 'blinds'
  readonly bays: number
  readonly mullion: number
  /** The height of the lowest slat. */
  readonly drop: number
  readonly pitch: number
  readonly open: number
  /** From one tape to the next. */
  readonly ladder: number
  readonly sag: number
  readonly spill: number
  readonly seed: number
}

export interface WindowGobo extends Opening {
  readonly kind: 'window'
  readonly cols: number
  readonly rows: number
  readonly frame: number
  readonly arched?: boolean
}

export interface CurtainGobo extends Opening {
  readonly kind: 'curtain'
  readonly folds: number
  readonly transmit: number
  readonly depth: number
}

export interface LeavesGobo {
  readonly kind: 'leaves'
  readonly at: Pair
  readonly crown: Pair
  readonly radius: number
  readonly twigs: number
  readonly seed: number
  readonly leaf: Pair
  readonly opacity: number
}

export interface ParasolGobo {
  readonly kind: 'parasol'
  /** The middle of the rim. */
  readonly canopy: Vector3
  readonly radius: number
  /**
   * Also the number of cloth panels. An even number lets the two fabrics alternate all the way
   * round; with an odd one the last panel would match the first.
   */
  readonly ribs: number
  /**
   * Measured from the middle of the rim along the tilted axis, not straight up.
   */
  readonly rise: number
  /**
   * From level: at 0 the rim is horizontal and the tip stands right above its middle.
   */
  readonly tilt: number
  /**
   * The side to which the tip leans and on which the rim hangs lower, counted from -y towards +x.
   */
  readonly tiltAz: number
  /**
   * Turns the ribs about the axis. With 8 ribs, 45 degrees puts them back in the same places but
   * swaps the two fabrics.
   */
  readonly phase: number
  /**
   * The full width; the shade reaches half of it to either side of the pole's line.
   */
  readonly pole: number
  readonly foot: Pair
  /**
   * The share of the cloth's colour that comes through in full shade, before the ribs and the pole
   * dim it.
   */
  readonly transmit: number
  readonly seam: number
  /**
   * How much of the cloth's light is lost right along a rib: 0.6 leaves 0.4 of it. The key light
   * itself is not affected.
   */
  readonly ribShade: number
  /**
   * The first is for panels 0, 2, 4 and so on, the second for those between.
   */
  readonly fabric: readonly [string, string]
}

/** What stands between the sun and the desk. */
export type Gobo = BlindsGobo | WindowGobo | CurtainGobo | LeavesGobo | ParasolGobo

export interface RigSpec {
  /** The temperature that looks white. */
  readonly wbK: number
  readonly key: LightSource
  /**
   * Lamps only, so a light from far away has to be a lantern at a great distance, like the one on
   * the beach in the evening.
   */
  readonly fills?: readonly Lamp[]
  readonly gobos?: readonly Gobo[]
  /**
   * `slantOf` weighs this `E` against the key's, so a stronger ambient light flattens the grain of
   * the desk.
   */
  readonly ambient: { readonly K: number; readonly E: number; readonly az: number; readonly el: number }
  readonly bounce: { readonly hex: string; readonly k: number }
  /**
   * Only what differs from the general values for that time of day; `paperLightFor` fills in the
   * rest.
   */
  readonly paper?: Partial<PaperLight>
}

export type ThemeLight = Readonly<Record<DeskTime, RigSpec>>

// prettier-ignore
export const GOBOS = {
  school: { kind: 'blinds', wall: 'left', plane: -150, span: [-540, 150], sill: 18, head: 152, bays: 5, mullion: 7, drop: 47, pitch: 2.5, open: 0.55, ladder: 46, sag: 0.35, spill: 0.16, seed: 3 },
  white: { kind: 'window', wall: 'right', plane: 140, span: [-240, 20], sill: 18, head: 182, cols: 2, rows: 2, frame: 5 },
  olive: { kind: 'leaves', at: [110, -72], crown: [34, 116], radius: 36, twigs: 16, seed: 7, leaf: [5.6, 1.15], opacity: 0.82 },
  beach: { kind: 'parasol', canopy: [2, 80, 150], radius: 32, ribs: 8, rise: 22, tilt: 8, tiltAz: 166, phase: 39, pole: 3, foot: [2, 80], transmit: 0.12, seam: 1.2, ribShade: 0.6, fabric: ['#F6F2EA', '#A9C3B0'] },
  cafe: { kind: 'window', wall: 'right', plane: 120, span: [-345, -15], sill: 6, head: 176, cols: 3, rows: 2, frame: 6 },
  library: { kind: 'window', wall: 'ahead', plane: -600, span: [-300, 0], sill: 150, head: 900, cols: 3, rows: 4, frame: 8, arched: true },
  linen: { kind: 'curtain', wall: 'left', plane: -130, span: [-215, 55], sill: 8, head: 172, folds: 9, transmit: 0.8, depth: 0.5 },
  night: { kind: 'window', wall: 'ahead', plane: -220, span: [20, 140], sill: 4, head: 128, cols: 2, rows: 2, frame: 6 },
} as const satisfies Record<string, Gobo>

export const CAFE_PENDANT: Lamp = {
  kind: 'pendant',
  pos: [0, -34, 66],
  aim: [0, -8],
  cone: 40,
  radius: 6,
  K: 2700,
  E: 1,
}
/**
 * Serves twice: as the library's key in the evening and, at 0.15 of the strength, as a fill by
 * day. Moving it changes both.
 */
export const LIBRARY_LAMP: Lamp = {
  kind: 'lamp',
  pos: [0, -52, 36],
  aim: [0, -12],
  cone: 52,
  stretch: 1.9,
  radius: 10,
  K: 2900,
  E: 1,
}

/**
 * The default angle is about the width of the real sun in the sky, in degrees. A larger one, such
 * as the beach's 1, softens the shadows.
 */
const sun = (az: number, el: number, K: number, E: number, angle = 0.53): DistantLight => ({
  kind: 'sun',
  az,
  el,
  angle,
  K,
  E,
})
/**
 * The angle has no default here, as a window looks far wider than the sun: 20 or 30 degrees in
 * these rigs.
 */
const daylight = (az: number, el: number, K: number, E: number, angle: number): DistantLight => ({
  kind: 'window',
  az,
  el,
  angle,
  K,
  E,
})
const lamp = (pos: Vector3, aim: Pair, cone: number, radius: number, K: number, E: number): Lamp => ({
  kind: 'lamp',
  pos,
  aim,
  cone,
  radius,
  K,
  E,
})
const lantern = (pos: Vector3, radius: number, K: number, E: number): Lamp => ({ kind: 'lantern', pos, radius, K, E })

/**
 * The ambient tuple begins with `K` and `E`, whereas `sun` and `daylight` take the angles first.
 * All are plain numbers, so the compiler will not notice a mix-up.
 */
function rig(
  wbK: number,
  key: LightSource,
  [K, E, az, el]: readonly [K: number, E: number, az: number, el: number],
  [hex, k]: readonly [bounce: string, k: number],
  more: Pick<RigSpec, 'fills' | 'gobos' | 'paper'> = {},
): RigSpec {
  return { wbK, key, ambient: { K, E, az, el }, bounce: { hex, k }, ...more }
}

// prettier-ignore
export const THEME_LIGHTS = {
  default: {
    day: rig(5600, daylight(315, 40, 6000, 0.55, 20), [6800, 0.45, 315, 60], ['#E7E3DB', 0.12]),
    evening: rig(4200, lamp([94, -20, 56], [10, -8], 70, 6, 2900, 0.5), [9000, 0.1, 0, 60], ['#2A282E', 0.04]),
  },
  school: {
    day: rig(5200, sun(300, 28, 4800, 1), [7500, 0.32, 270, 30], ['#D9C2A0', 0.1], { gobos: [GOBOS.school], paper: { share: 0.22, floorCenter: 0.94 } }),
    evening: rig(4000, lamp([96, -6, 58], [14, -14], 42, 5, 3000, 1), [12000, 0.14, 270, 15], ['#8E7458', 0.06]),
  },
  white: {
    day: rig(5600, sun(55, 32, 5400, 0.9), [6800, 0.55, 55, 45], ['#F2EFE9', 0.2], { gobos: [GOBOS.white, GOBOS.olive] }),
    evening: rig(4200, lamp([-92, -22, 48], [-10, -10], 44, 4, 2800, 1), [12500, 0.13, 55, 20], ['#9C8E80', 0.06]),
  },
  beach: {
    day: rig(5600, sun(166, 54, 5400, 1, 1), [11000, 0.3, 0, 30], ['#E8D6B5', 0.15], {
      gobos: [GOBOS.beach],
      paper: { share: 0.6, floorCenter: 0.82, floorEdge: 0.8, spread: 0.07 },
    }),
    evening: rig(4200, lantern([-18, -75, 8], 4, 2100, 1), [12000, 0.12, 0, 25], ['#5A5660', 0.05], {
      fills: [lantern([408, -2937, 443], 50, 4300, 0.25)],
      paper: { fall: { lit: 1, edge: 0.55, dark: 0.82, tint: 0.07, coolTint: 0.8 } },
    }),
  },
  cafe: {
    day: rig(5000, sun(40, 22, 4300, 1), [4800, 0.3, 40, 30], ['#6B4A33', 0.08], { gobos: [GOBOS.cafe], paper: { share: 0.22 } }),
    evening: rig(3600, CAFE_PENDANT, [3200, 0.1, 0, 30], ['#59331F', 0.05], { fills: [{ kind: 'candle', pos: [12, 18, 7], radius: 1, K: 1850, E: 0.25 }] }),
  },
  library: {
    day: rig(5600, sun(345, 50, 5600, 0.5), [6500, 0.4, 345, 60], ['#43574A', 0.06], { gobos: [GOBOS.library], fills: [{ ...LIBRARY_LAMP, E: 0.15 }] }),
    evening: rig(3800, LIBRARY_LAMP, [9000, 0.1, 0, 60], ['#3C4432', 0.05]),
  },
  linen: {
    day: rig(5800, daylight(265, 25, 6200, 0.6, 30), [6600, 0.45, 265, 40], ['#D8CDBB', 0.15], { gobos: [GOBOS.linen], paper: { share: 0.22 } }),
    evening: rig(3800, lantern([12, 18, 10], 1.2, 1900, 0.9), [10000, 0.12, 265, 15], ['#644A34', 0.05]),
  },
  night: {
    day: rig(4800, sun(25, 6, 2400, 0.9), [9500, 0.1, 25, 20], ['#3E2A20', 0.05], { gobos: [GOBOS.night] }),
    evening: rig(3600, lamp([-90, -36, 52], [-10, -12], 46, 4, 2700, 1), [12000, 0.08, 25, 20], ['#291A16', 0.04]),
  },
} satisfies Record<string, ThemeLight>

/**
 * `camp` reuses the plain desk's rigs and replaces just the evening key, so a change to `default`
 * reaches it as well.
 */
export const ALL_THEME_LIGHTS: Readonly<Record<string, ThemeLight>> = {
  ...THEME_LIGHTS,
  sakura: {
    day: rig(5800, sun(300, 40, 5600, 0.75), [7500, 0.5, 0, 40], ['#C9CFA8', 0.12]),
    evening: rig(3400, lantern([-30, -62, 80], 6, 2300, 0.9), [12000, 0.06, 0, 25], ['#2E3326', 0.04], {
      paper: { fall: { lit: 0.98, edge: 0.27, dark: 0.84, tint: 0.14, coolTint: 0.5 } },
    }),
  },
  // Its lantern is in sight on the left, where the plain desk's lamp would throw the shadows towards it.
  camp: {
    day: THEME_LIGHTS.default.day,
    evening: { ...THEME_LIGHTS.default.evening, key: lantern([-20, -52, 36], 6, 2900, 0.5) },
  },
}

/** These bring their light as pictures; a rig gives them only their shadows, that of the plain desk where they have none. */
export const IMAGE_SCENES: readonly string[] = ['pool', 'camp', 'picnic', 'space']
export const isImageScene = (theme: string): boolean => IMAGE_SCENES.includes(theme)

/**
 * A name without an entry, such as `pool`, gets the plain desk's rig, so a lookup never comes back
 * empty.
 */
export const themeRigFor = (theme: string, time: DeskTime): RigSpec =>
  (ALL_THEME_LIGHTS[theme] ?? THEME_LIGHTS.default)[time]

/**
 * Lets the paper darken strongly at its edges but hardly where one writes: `gentleLight` may shade
 * the deepest cell by 0.24, yet the darkest written one by no more than 0.07.
 */
const IMAGE_SCENE_EVENING = { share: 0.7, floorCenter: 0.93, floorEdge: 0.76, tint: 0.7 }

/**
 * Later spreads win: the general values, then the theme's own, then those for picture scenes in
 * the evening. The merge is shallow, so a rig's `fall` replaces the whole object. For other times
 * or themes the last spread is false and adds nothing.
 */
export const paperLightFor = (theme: string, time: DeskTime): PaperLight => ({
  ...DESK_SCENE_CONSTANTS.paper[time],
  ...themeRigFor(theme, time).paper,
  ...(time === 'evening' && isImageScene(theme) && IMAGE_SCENE_EVENING),
})
