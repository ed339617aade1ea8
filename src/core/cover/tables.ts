// The fixed vocabulary of a freely designed cover. Colours are six upper-case digits, as they are stored.
import { CATEGORY_PALETTE, paletteColour } from '../page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import { COVER_DESIGN_LIMITS, COVER_PATTERNS } from './design.ts'
import type { CoverFrame } from './materials.ts'

/** Every design is laid out upright; a landscape cover shows it scaled. */
export const COVER_SIZE = PAGE_DESIGN_SIZE.daily

/**
 * FCFBF7 is written out again in the swatches, the title palette and the frame colours, so a
 * change here does not reach those lists.
 */
export const COVER_PAPER = 'FCFBF7'
export const COVER_INK = '34333A'

/**
 * The shared design limits are spread in first, so a key of the same name written here takes
 * precedence. Through `as const`, a pair such as [24, 400] keeps its two exact numbers in its
 * type.
 */
export const coverLimits = {
  ...COVER_DESIGN_LIMITS,
  photos: 8,
  texts: 6,
  /** Records of the cover's namespace, whether they can be read or not. */
  coverItems: 19,
  text: 200,
  textLines: 6,
  caption: 24,
  name: 60,
  titleSize: [40, 300],
  fs: [24, 400],
  box: [60, 3000],
  zoom: [1000, 8000],
  stickerScale: [50, 200],
} as const

export const TEXT_SIZE = 72
export const TITLE_Z = -500
/**
 * Eight photos, the limit above, numbered one by one from here would end at -993 and stay clear of
 * the title at -500.
 */
export const FIRST_PHOTO_Z = -1000

export const COVER_TABS = ['photo', 'bg', 'title', 'text', 'sticker', 'layout'] as const
export const BACKGROUND_KINDS = ['classic', 'solid', 'grad', 'tex', 'pattern', 'image'] as const
export const coverPatterns = [...COVER_PATTERNS, 'base/check', 'base/stripe', 'base/gingham', 'base/heart'] as const
export const layerFonts = ['clean', 'classic', 'cute', 'sans', 'serif'] as const
export const textCards = ['none', 'label', 'tape', 'mark'] as const
export const alignments = ['l', 'c', 'r'] as const

/**
 * These unions follow from the lists above, whose `as const` keeps the exact names; a name added
 * to a list widens its type as well.
 */
export type CoverTab = (typeof COVER_TABS)[number]
export type BackgroundPattern = (typeof coverPatterns)[number]
export type LayerFont = (typeof layerFonts)[number]
export type TextCard = (typeof textCards)[number]
export type Alignment = (typeof alignments)[number]

/**
 * Drops the first character without looking at it: '#ffe0ea' becomes 'FFE0EA', but a colour
 * without its leading sign would lose a digit.
 */
const digits = (colour: string) => colour.slice(1).toUpperCase()

export function coverColours(concept: number): { accent: string; tint: string } {
  const { accent, tint } = paletteColour(concept)
  return { accent: digits(accent), tint: digits(tint) }
}

const accents = CATEGORY_PALETTE.map(({ accent }) => digits(accent))
const tints = CATEGORY_PALETTE.map(({ tint }) => digits(tint))
/**
 * Splits at single spaces; a doubled space in a list would leave an empty colour in it.
 */
const colours = (list: string) => list.split(' ')

export const coverSwatches = [
  ...accents,
  ...tints,
  ...colours('FFF6E5 FFE8A3 FFD3B4 F4C2C2 D9C8F0 CDEBDD CFE5F7 B8C9A9 A58D7F 7A2E3A 1F2A44 FCFBF7'),
]
export const TITLE_PALETTE = [...colours('34333A FCFBF7 1F2A44 7A2E3A A58D7F'), ...accents]
export const FRAME_COLOURS = colours(
  'FCFBF7 FFFFFF FFF6E5 F4C2C2 CFE5F7 CDEBDD D9C8F0 FFE8A3 3A3940 1F2A44 A58D7F 7A2E3A',
)

/** A cover stores the colours and the angle, not the name. */
export const coverGradients = [
  { id: 'sunset', a: 'FFC3A0', b: 'FF7EA8', ang: 180 },
  { id: 'peach', a: 'FFE5D0', b: 'FFB79A', ang: 160 },
  { id: 'lavender', a: 'EDE4FF', b: 'B9A6F0', ang: 180 },
  { id: 'mint', a: 'E6FAF2', b: '9EDCC5', ang: 200 },
  { id: 'sky', a: 'E3F1FF', b: '8FC1F0', ang: 180 },
  { id: 'sea', a: 'A8E6E1', b: '2E7FA8', ang: 180 },
  { id: 'lemon', a: 'FFFBE0', b: 'FFE27A', ang: 135 },
  { id: 'cherry', a: 'FFE0EA', b: 'F48FB1', ang: 135 },
  { id: 'dawn', a: '2E3D7C', b: 'C9B8F0', ang: 0 },
  { id: 'forest', a: 'DDEBD5', b: '6E9C78', ang: 180 },
  { id: 'sand', a: 'F7EEDD', b: 'D9BF94', ang: 180 },
  { id: 'night', a: '1F2A44', b: '4B3B7A', ang: 160 },
] as const

/**
 * The table of layouts is a Record over these ids, so an id added here without a layout there does
 * not compile.
 */
export const coverLayoutIds = ['one', 'two-v', 'two-h', 'three', 'grid4', 'scatter', 'strip'] as const
export type CoverLayoutId = (typeof coverLayoutIds)[number]

/**
 * The point is the middle of the slot, not its corner: slot(641, 820, 1080, 1080) reaches from 101
 * to 1181 across and from 280 to 1360 down.
 */
const slot = (x: number, y: number, w: number, h: number, r = 0) => ({ x, y, w, h, r })
const square = (x: number, y: number) => slot(x, y, 526, 526)

interface CoverLayout {
  readonly frame: CoverFrame
  readonly title: { readonly x: number; readonly y: number; readonly vt?: true }
  readonly slots: readonly ReturnType<typeof slot>[]
}

/**
 * Neighbouring photos in the straight layouts stand 28 apart: squares centred at 364 and 918 fill
 * 101 to 627 and 655 to 1181. The strip keeps the same gap, with heights of 380 at steps of 408,
 * and its vertical title stands at 1012, halfway between the first and last photo. Move a slot and
 * its neighbours have to follow.
 */
export const coverLayouts: Readonly<Record<CoverLayoutId, CoverLayout>> = {
  one: { frame: 'none', title: { x: 641, y: 1560 }, slots: [slot(641, 820, 1080, 1080)] },
  'two-v': { frame: 'border', title: { x: 641, y: 1640 }, slots: [540, 1168].map((y) => slot(641, y, 1080, 600)) },
  'two-h': { frame: 'border', title: { x: 641, y: 1480 }, slots: [364, 918].map((x) => slot(x, 760, 526, 760)) },
  three: {
    frame: 'border',
    title: { x: 641, y: 1640 },
    slots: [slot(641, 560, 1080, 680), square(364, 1191), square(918, 1191)],
  },
  grid4: {
    frame: 'border',
    title: { x: 641, y: 1560 },
    slots: [square(364, 503), square(918, 503), square(364, 1057), square(918, 1057)],
  },
  scatter: {
    frame: 'instant',
    title: { x: 641, y: 1700 },
    slots: [
      slot(390, 560, 500, 600, -6),
      slot(900, 620, 500, 600, 5),
      slot(620, 1120, 500, 600, 2),
      slot(990, 1290, 460, 552, -4),
      slot(330, 1350, 460, 552, 7),
    ],
  },
  strip: {
    frame: 'border',
    title: { x: 960, y: 1012, vt: true },
    slots: [400, 808, 1216, 1624].map((y) => slot(400, y, 560, 380)),
  },
}
