// The catalogue of desks: what each is painted from, and its two moods. Their words are in `theme-texts.ts`.
import type { ViewShape } from '../shelf/touch-layout.ts'
import { DESK_THEME_IDS, type DeskThemeId, normaliseDeskTheme } from './theme-ids.ts'
import { DAY_TOKENS, type DeskTokens, EVENING_TOKENS } from './theme-tokens.ts'

/**
 * These strings are also the mood keys of `DeskTheme`, the values matched by `data-desk-time` and
 * parts of asset names, so a rename reaches all three.
 */
export const DESK_TIMES = ['day', 'evening'] as const
export type DeskTime = (typeof DESK_TIMES)[number]

/**
 * The values are canvas compositing names, where plain painting is called 'source-over'.
 */
export const BLEND_MODES = {
  normal: 'source-over',
  multiply: 'multiply',
  screen: 'screen',
  softLight: 'soft-light',
} as const
export type Blend = keyof typeof BLEND_MODES

export interface DeskOverlay {
  readonly asset: string
  readonly blend: Blend
  readonly opacity: number
  readonly periodPt: number
}

export interface DeskProp {
  readonly id: string
  readonly asset: string
  /** In pixels, at full size. */
  readonly footprint: readonly [width: number, height: number]
  /** It is left out rather than shown with a shorter long side. */
  readonly minPt: number
  /** Where it would like to lie, as shares of the view. */
  readonly anchor: readonly [x: number, y: number]
  readonly group: string
  readonly maxCount: number
  readonly blend: Blend
}

/** The desk's light as a picture, for painting without a computed field. */
export interface DeskLightMap {
  readonly desk: string
  readonly px: readonly [width: number, height: number]
}

export interface DeskMood {
  readonly preview: string
  /**
   * Null leaves the desk without light pictures, and `themeStatusBar` then returns null, so the
   * icons follow the appearance.
   */
  readonly maps: Readonly<Record<ViewShape, DeskLightMap>> | null
  readonly tokens: DeskTokens
}

export interface DeskTheme extends Readonly<Record<DeskTime, DeskMood>> {
  readonly id: DeskThemeId
  readonly tile: string | null
  /** Without it the tile repeats every 512 pixels. */
  readonly tileCm?: number
  readonly tileEvening?: string
  readonly overlays: readonly DeskOverlay[]
  readonly props: readonly DeskProp[]
}

/**
 * Must stay the id that `normaliseDeskTheme` falls back to; `deskThemeCss` writes no rules for it.
 */
export const DEFAULT_DESK_THEME = 'default'

/**
 * The desks with colour rows of their own; the other ids borrow from one of these through `scene`.
 */
type BaseId = keyof typeof DAY_TOKENS
type PropRow = readonly [id: string, width: number, height: number, minPt: number, x: number, y: number]

/**
 * A desk missing here gets an empty list of props from `desk`.
 */
const PROPS: Partial<Record<BaseId, readonly PropRow[]>> = {
  school: [
    ['pencil', 158.7, 73.3, 110, 0.97, 0.94],
    ['eraser', 51, 47, 44, 0.03, 0.97],
    ['doodle-tally', 45, 31, 22, 0.96, 0.1],
    ['doodle-heart', 38.7, 36.3, 18, 0.06, 0.12],
    ['doodle-star', 28, 28.7, 18, 0.5, 0.06],
    ['doodle-smile', 29.3, 30, 18, 0.03, 0.55],
  ],
  cafe: [
    ['coffee-cup', 138, 136.3, 84, 0.97, 0.96],
    ['ring-stain', 83, 83.3, 60, 0.03, 0.06],
    ['beans', 35.7, 21.3, 20, 0.95, 0.1],
  ],
  library: [
    ['ginkgo', 61, 50, 36, 0.96, 0.95],
    ['paper-clip', 52.3, 21, 34, 0.95, 0.12],
  ],
  linen: [
    ['lavender', 94.3, 106.3, 70, 0.97, 0.95],
    ['button', 34, 33, 18, 0.05, 0.1],
  ],
}

function propOf(theme: BaseId, [id, width, height, minPt, x, y]: PropRow): DeskProp {
  // 'doodle-star' on the school desk becomes `desk_school_doodle_star`: hyphens in ids turn into
  // underscores in asset names.
  const asset = `desk_${theme}_${id.replaceAll('-', '_')}`
  // Multiply can only darken, so the wood shows through a doodle as it would through pencil.
  const blend = id.startsWith('doodle') ? 'multiply' : 'normal'
  return { id, asset, footprint: [width, height], minPt, anchor: [x, y], group: id, maxCount: 1, blend }
}

/**
 * The sizes come in turned pairs: phone 201 by 437 against wide 437 by 201, and tablet against
 * landscape likewise.
 */
function lightMaps(id: BaseId, time: DeskTime): DeskMood['maps'] {
  const map = (shape: ViewShape, ...px: [number, number]) => ({ desk: `desk_${id}_${time}_${shape}_desk`, px })
  return {
    phone: map('phone', 201, 437),
    tablet: map('tablet', 417, 597),
    landscape: map('landscape', 597, 417),
    wide: map('wide', 437, 201),
  }
}

/** A mood of `id` with the bars' colours of `from`. */
function mood(id: DeskThemeId, time: DeskTime, from: BaseId, own: { desk?: string; maps: boolean }): DeskMood {
  // The row is shared between desks, so the returned mood spreads it into a new object before
  // replacing the desk colour. The maps are named after `from` too, while the preview keeps `id`.
  const tokens = (time === 'day' ? DAY_TOKENS : EVENING_TOKENS)[from]
  return {
    preview: `desk_${id}_${time}_preview`,
    maps: own.maps ? lightMaps(from, time) : null,
    tokens: { ...tokens, desk: own.desk ?? tokens.desk },
  }
}

function desk(id: BaseId, overlays: readonly DeskOverlay[] = []): DeskTheme {
  // Only the default desk has neither tile nor maps.
  const maps = id !== DEFAULT_DESK_THEME
  return {
    id,
    tile: maps ? `desk_${id}_tile` : null,
    overlays,
    props: (PROPS[id] ?? []).map((row) => propOf(id, row)),
    day: mood(id, 'day', id, { maps }),
    evening: mood(id, 'evening', id, { maps }),
  }
}

/**
 * Evenings borrow the night desk's bars whatever `dayFrom` is. With `maps` on, sakura uses the
 * light maps of white by day and of night in the evening.
 */
function scene(id: DeskThemeId, dayFrom: BaseId, day: string, evening: string, maps = false): DeskTheme {
  return {
    id,
    tile: `desk_${id}_tile`,
    overlays: [],
    props: [],
    day: mood(id, 'day', dayFrom, { desk: day, maps }),
    evening: mood(id, 'evening', 'night', { desk: evening, maps }),
  }
}

const themes: Readonly<Record<DeskThemeId, DeskTheme>> = {
  default: desk('default'),
  school: desk('school'),
  white: desk('white'),
  beach: desk('beach'),
  cafe: desk('cafe'),
  library: desk('library'),
  linen: desk('linen', [{ asset: 'desk_linen_folds', blend: 'softLight', opacity: 0.45, periodPt: 1024 }]),
  night: desk('night'),
  sakura: scene('sakura', 'white', '#BFC49B', '#2A2E24', true),
  pool: { ...scene('pool', 'beach', '#B89A76', '#2A2420'), tileCm: 64 },
  camp: { ...scene('camp', 'library', '#9C8466', '#201C16'), tileCm: 64 },
  picnic: { ...scene('picnic', 'linen', '#C9B48C', '#24221A'), tileCm: 64 },
  space: { ...scene('space', 'white', '#5A6C88', '#0E1018'), tileCm: 240, tileEvening: 'desk_space_evening_tile' },
}

/**
 * The order comes from `DESK_THEME_IDS`, not from the keys above.
 */
export const DESK_THEMES: readonly DeskTheme[] = DESK_THEME_IDS.map((id) => themes[id])

/**
 * An unknown id yields the default desk, so callers need no check for undefined.
 */
export const deskThemeById = (id: unknown): DeskTheme => themes[normaliseDeskTheme(id)]
