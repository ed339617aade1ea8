// Sizes of pads and stickers, and the places on a page where they may lie. Page units unless named otherwise.

import { clamp } from '../base/numbers.ts'
import type { Rect } from '../base/rect.ts'
import { roundHalfAway } from '../base/text.ts'

/** The kinds of paper that take pads. */
export type PadPage = 'daily' | 'insert' | 'weekly' | 'month'

export const PAD_SIZES = ['xs', 's', 'm', 'l'] as const
export type PadSize = (typeof PAD_SIZES)[number]

export const PAD_SIDE: Readonly<Record<PadSize, number>> = { xs: 280, s: 400, m: 600, l: 800 }
/** Pixels on the desk, at its usual scale of 0.4. */
export const DESK_PAD_SIDE: Readonly<Record<PadSize, number>> = { xs: 112, s: 160, m: 240, l: 320 }
export const STICKER_SIDE = 180

export const PAGE_SIZE: Readonly<Record<PadPage, { readonly width: number; readonly height: number }>> = {
  daily: { width: 1277, height: 2000 },
  insert: { width: 1277, height: 2000 },
  weekly: { width: 2000, height: 1277 },
  month: { width: 2000, height: 1277 },
}

/** Things look as large on a wide page as on a tall one when the pages are shown at the same height. */
const WIDE_PAGE_SCALE = 1277 / 2000

export interface PadScales {
  readonly daily?: number
  readonly weekly?: number
}

let deviceScales: PadScales = {}

/** How large this device shows pads that have no size of their own. Tells whether that changed anything. */
export function setPadScales(scales: PadScales): boolean {
  const next: PadScales = {
    ...(isPadScale(scales.daily) ? { daily: scales.daily } : {}),
    ...(isPadScale(scales.weekly) ? { weekly: scales.weekly } : {}),
  }
  const changed = next.daily !== deviceScales.daily || next.weekly !== deviceScales.weekly
  deviceScales = next
  return changed
}

/** The scale at which pads stay readable on a page shown with so many pixels for each unit. */
export function padScaleOfUnit(pixels: number): number {
  return Math.min(4, Math.max(0.1, 0.4 / pixels))
}

export function padScales(): PadScales {
  return { ...deviceScales }
}

function isPadScale(value: unknown): value is number {
  return typeof value === 'number' && value >= 0.1 && value <= 4
}

function paperScale(page: PadPage, percent?: number | null): number {
  const wide = page === 'weekly' || page === 'month'
  const usual = wide ? WIDE_PAGE_SCALE : 1
  if (typeof percent === 'number') return (percent / 100) * usual
  return (wide ? deviceScales.weekly : deviceScales.daily) ?? usual
}

/** The drawn side of a pad, always even. */
export function padSideFor(size: PadSize, page: PadPage, percent?: number | null): number {
  return 2 * roundHalfAway((PAD_SIDE[size] * paperScale(page, percent)) / 2)
}

export function stickerBaseSide(page: PadPage, percent?: number | null): number {
  return STICKER_SIDE * paperScale(page, percent)
}

/** The drawn side of a sticker of a scale in percent. */
export function stickerSide(scale: number, page: PadPage, percent?: number | null): number {
  return roundHalfAway((stickerBaseSide(page, percent) * scale) / 100)
}

// Weekly pages

export const WEEK_COLUMNS = { margin: 42, gap: 16, colW: 260, colTop: 116 } as const
const COLUMN_STEP = WEEK_COLUMNS.colW + WEEK_COLUMNS.gap

export function weekColumnX(column: number): number {
  return WEEK_COLUMNS.margin + column * COLUMN_STEP
}

// Dropping

interface TurnCorner {
  readonly dir: 'backward' | 'forward'
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
}

const tallCorners: readonly TurnCorner[] = [
  { dir: 'backward', x: 28, y: 1896, w: 150, h: 104 },
  { dir: 'forward', x: 1127, y: 1896, w: 150, h: 104 },
]
const wideCorners: readonly TurnCorner[] = [
  { dir: 'backward', x: 0, y: 1219, w: 150, h: 58 },
  { dir: 'forward', x: 1850, y: 1219, w: 150, h: 58 },
]

/** Where a press turns the page; nothing may cover them. */
export const TURN_CORNERS: Readonly<Record<PadPage, readonly TurnCorner[]>> = {
  daily: tallCorners,
  insert: tallCorners,
  weekly: wideCorners,
  month: wideCorners,
}

export interface PadDrop {
  readonly kind: 'pad' | 'sticker'
  readonly page: PadPage
  /** The top left corner of a pad, the centre of a sticker. */
  readonly x: number
  readonly y: number
  /** A pad's side, or the size it follows from. */
  readonly side?: number
  readonly sz?: PadSize
  /** A sticker's side at 100 percent, and its scale in percent. */
  readonly size?: number
  readonly s?: number
  /** What a header covers at the top of the page. */
  readonly topBand?: number
  /** "read" places for drawing, "drop" also answers what to store. */
  readonly mode: 'read' | 'drop'
}

export type PlacedDrop =
  | { readonly back: true }
  | {
      readonly back?: undefined
      readonly x: number
      readonly y: number
      readonly pushed: boolean
      readonly write?: { readonly x: number; readonly y: number }
    }

/** Keeps a dropped item on the page and out of the corners. A sticker whose centre lies beside the page goes back. */
export function placePadDrop(drop: PadDrop): PlacedDrop {
  const { page, x, y, topBand = 0 } = drop
  const { width, height } = PAGE_SIZE[page]
  if (drop.kind === 'pad') {
    const side = drop.side ?? padSideFor(drop.sz ?? 'm', page)
    const clear = keepOnPage(page, { x, y, width: side, height: side }, topBand)
    return placed(drop, clear.x, clear.y)
  }
  if (x < 0 || y < 0 || x > width || y > height) return { back: true }
  const half = Math.ceil(roundHalfAway(((drop.size ?? stickerBaseSide(page)) * (drop.s ?? 100)) / 100) / 2)
  const top = topBand > 0 ? Math.max(y - half, topBand) : y - half
  const clear = pushOut(page, { x: x - half, y: top, width: half * 2, height: half * 2 })
  return placed(drop, clear.x + half, clear.y + half)
}

/** The corner of a box that lies whole on the page and leaves its corners free. */
export function keepOnPage(page: PadPage, box: Rect, topBand = 0): { x: number; y: number } {
  const [right, bottom] = [PAGE_SIZE[page].width - box.width, PAGE_SIZE[page].height - box.height]
  const clear = pushOut(page, { ...box, x: clamp(box.x, 0, right), y: clamp(box.y, topBand, bottom) })
  return { x: clamp(clear.x, 0, right), y: clear.y }
}

function placed(drop: PadDrop, x: number, y: number): PlacedDrop {
  const pushed = x !== drop.x || y !== drop.y
  return { x, y, pushed, ...(drop.mode === 'drop' ? { write: { x, y } } : {}) }
}

/** Up when that is the shorter way, else sideways toward the middle of the page. */
function pushOut(page: PadPage, { x, y, width, height }: Rect): { x: number; y: number } {
  for (const corner of TURN_CORNERS[page]) {
    if (x + width <= corner.x || x >= corner.x + corner.w || y + height <= corner.y || y >= corner.y + corner.h)
      continue
    const up = y + height - corner.y
    const aside = corner.dir === 'forward' ? x + width - corner.x : corner.x + corner.w - x
    if (up <= aside) y = corner.y - height
    else x = corner.dir === 'forward' ? corner.x - width : corner.x + corner.w
  }
  return { x, y }
}
