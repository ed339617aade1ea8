// Whether two daily pages are shown side by side, and where their window lies. Pixels of the desktop.
import { type Rect, rectMidX, rectXYWH, type Size } from '../base/rect.ts'
import { MIN_WINDOW_SIZE } from '../page/sizes.ts'
import { SPREAD_ASPECT, spreadFits, spreadHalves, spreadSizeOf } from '../page/spread.ts'
import type { PageKind } from '../records/types.ts'
import { usableArea } from './page-frames.ts'
import type { PaletteSide } from './palette-edge.ts'
import { clampRectInto, roundedRect } from './rects.ts'

const sizeOf = (width: number): Size => ({ width, height: Math.round(width / SPREAD_ASPECT) })
const widestIn = ({ width, height }: Size) => Math.floor(Math.min(width, height * SPREAD_ASPECT))

export const MIN_SPREAD_SIZE: Size = sizeOf(spreadSizeOf(MIN_WINDOW_SIZE.daily).width)

export interface SpreadWish {
  readonly kind: PageKind
  readonly spreadOn?: boolean
  /** A view needs one page for now, such as the shelf. */
  readonly spreadHold?: boolean
  readonly paletteEdge: PaletteSide
}

/** `area` is the work area of the screen, or the inside of a window that is the desk. */
export function spreadWanted({ kind, spreadOn = false, spreadHold = false, paletteEdge }: SpreadWish, area: Rect) {
  const fits = spreadFits(usableArea(area, paletteEdge, 'daily', MIN_WINDOW_SIZE.daily.width))
  return { spread: spreadOn && fits && kind === 'daily' && !spreadHold, spreadNarrow: spreadOn && !fits }
}

/** What has to change in the shared state where the window is the desk; null when nothing does. */
export function spreadChangeOnDesk(now: SpreadWish & Partial<ReturnType<typeof spreadWanted>>, window: Size | null) {
  const wanted = window && spreadWanted(now, { x: 0, y: 0, ...window })
  const { spread = false, spreadNarrow = false } = now
  return wanted && (wanted.spread !== spread || wanted.spreadNarrow !== spreadNarrow) ? wanted : null
}

/** Two pages of that width or less, with their corner as near to the frame's as the area lets them. */
export function spreadTarget({ x, y }: Rect, area: Rect, edge: PaletteSide, width: number): Rect {
  const usable = usableArea(area, edge, 'daily', Math.min(width, area.width))
  const size = sizeOf(Math.max(MIN_SPREAD_SIZE.width, Math.min(Math.round(width), widestIn(usable))))
  return clampRectInto({ x, y, ...size }, usable)
}

export function centredSpread(frame: Rect, width: number): Rect {
  const size = sizeOf(Math.max(MIN_SPREAD_SIZE.width, Math.round(width)))
  return roundedRect({ ...size, x: rectMidX(frame) - size.width / 2, y: frame.y })
}

export function fittedSpread(area: Rect, edge: PaletteSide): Rect {
  const usable = usableArea(area, edge, 'daily', area.width)
  return centredSpread(usable, widestIn(usable))
}

export function spreadHalfOf(frame: Rect, side: 'verso' | 'recto'): Rect {
  const half = spreadHalves(frame)[side]
  return { ...frame, x: frame.x + half.x, width: half.width }
}

/** As large as fits, in the middle. */
function spreadWithin(room: Rect): Rect {
  const { width, height } = sizeOf(widestIn(room))
  return roundedRect({ x: rectMidX(room) - width / 2, y: room.y + (room.height - height) / 2, width, height })
}

/** The window itself, unless the window system has given it another shape than that of two pages. */
export function spreadInWindow(window: Rect): Rect {
  const fitted = spreadWithin(window)
  return window.width - fitted.width > 24 || window.height - fitted.height > 24 ? fitted : window
}

/** The book in a larger window, with the palette beside it. */
export function spreadOnDesk({ width, height }: Size, edge: PaletteSide): Rect {
  const margin = Math.round(Math.min(28, width * 0.03, height * 0.03))
  return spreadWithin(usableArea(rectXYWH(margin, margin, width - 2 * margin, height - 2 * margin), edge, 'daily', 0))
}
