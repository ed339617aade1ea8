// The tablet's rail of tools: which form of it fits the screen, and where it stands.
import type { Point } from '../base/rect.ts'
import type { PageKind } from '../records/types.ts'
import type { TabletScreen } from './tablet-layout.ts'

export type RailSide = 'left' | 'right'
export type ResizeEffect = 'keeps' | 'shrinks' | 'changes'

const widths = { collapsed: 36, single: 64, two: 136 }
const EDGE = 10
const PADDING = 12
const FINGER = 48
const LEAST_PENS = 3

export const RAIL_HANDLE = { width: 30, height: 120, hit: FINGER, box: 136 } as const

export const railReserve = (mode: keyof typeof widths): number => widths[mode] + 2 * EDGE

/** Heights, from which both the plan and the drawn rail are made. */
export const railSizes = (compact: boolean) =>
  compact
    ? { planner: 40, item: 36, pen: 28, gap: 6, divider: 8 }
    : { planner: 44, item: 40, pen: 36, gap: 9, divider: 13 }

/** How far a button takes presses above and below itself. */
export const railHitInset = (size: number): number => Math.max(0, (FINGER - size) / 2)

export interface RailLayout {
  readonly mode: 'single' | 'two'
  readonly compact: boolean
  /** The height in which the pens scroll, when not all of them fit. */
  readonly pensViewport: number | null
  readonly tools: number
  readonly width: number
  readonly height: number
  /** The height that two columns fill. */
  readonly fill: number | null
}

interface RailWish {
  readonly available: number
  readonly pens: number
  readonly kind: PageKind
  /** What it does to the paper when the rail takes that much room. */
  readonly wide: (reserve: number) => ResizeEffect
}

export function toolRailLayout({ available, pens, kind, wide }: RailWish): RailLayout {
  const room = Math.max(1, available - 2 * EDGE)
  const count = Math.max(1, pens)
  const form = (mode: RailLayout['mode'], compact: boolean, pensViewport: number | null = null): RailLayout => {
    const { planner, item, pen, gap, divider } = railSizes(compact)
    const navigation = planner + gap + (compact ? 1 : 3) * item + gap + 4 * item
    const footer = gap + (compact ? 1 : 2) * item
    const tools =
      kind === 'monthly' ? 2 * item : (kind === 'weekly' ? 7 : 6) * item + 3 * gap + (pensViewport ?? count * pen)
    const two = mode === 'two'
    const height = PADDING + (two ? Math.max(navigation + footer, tools) : navigation + divider + tools + footer)
    return {
      mode,
      compact,
      pensViewport,
      tools,
      width: widths[mode],
      height,
      fill: two ? Math.max(height, room) : null,
    }
  }
  const mayWiden = wide(railReserve('two')) === 'keeps'
  const forms = [form('single', false), ...(mayWiden ? [form('two', false)] : []), form('single', true)]
  const fitting = forms.find(({ height }) => height <= room)
  if (fitting) return fitting
  const last = form(mayWiden ? 'two' : 'single', true)
  if (last.height <= room || kind === 'monthly' || count <= LEAST_PENS) return last
  const { pen } = railSizes(true)
  return form(last.mode, true, Math.max(LEAST_PENS * pen, count * pen - (last.height - room)))
}

/** With the button for decorating, which comes on top of what is planned: where it does not fit, the pens make room for it by scrolling. */
export function withDecorating(rail: RailLayout, available: number, pens: number): RailLayout {
  const { mode, compact, fill, tools, height } = rail
  const { item, pen } = railSizes(compact)
  const missing = item - (mode === 'two' ? (fill ?? available) - PADDING - tools : available - 2 * EDGE - height)
  if (missing <= 0) return rail
  const shown = rail.pensViewport ?? Math.max(1, pens) * pen
  const pensViewport = Math.min(shown, Math.max(LEAST_PENS * pen, shown - missing))
  const over = missing - (shown - pensViewport)
  return { ...rail, pensViewport, tools: tools + item, height: height + over, fill: fill && fill + over }
}

interface RailRoom {
  readonly top: number
  readonly bottom: number
  readonly cardH: number
  readonly kbTop: number | null
}

/** In the middle of the height, and above the keyboard. With a `maxHeight` it does not fit, and scrolls. */
export function placeToolRail({ top, bottom, cardH, kbTop }: RailRoom): { y: number; maxHeight: number | null } {
  const centred = top + Math.max(EDGE, (bottom - top - cardH) / 2)
  const limit = Math.min(bottom, kbTop ?? bottom) - EDGE
  const y = Math.max(top + EDGE, Math.min(centred, limit - cardH))
  return { y, maxHeight: y + cardH <= limit + 0.5 ? null : Math.max(60, limit - y) }
}

export interface RailPlace extends Point {
  readonly maxHeight: number | null
  /** It has made way for the keyboard. */
  readonly keyboard: boolean
  readonly handleAt: Point
}

/** A rail that does not fit above the keyboard stays where it is: cut short it would be of less use than half hidden. */
export function railPlace(screen: TabletScreen, rail: RailLayout, side: RailSide, kbTop: number | null): RailPlace {
  const { insets } = screen
  const [top, bottom] = [insets.top, screen.height - insets.bottom]
  const above = kbTop === null ? null : placeToolRail({ top, bottom, cardH: rail.height, kbTop })
  const keyboard = above !== null && above.maxHeight === null
  const place = keyboard ? above : placeToolRail({ top, bottom, cardH: rail.fill ?? rail.height, kbTop: null })
  const xOf = (width: number) => (side === 'left' ? insets.left + EDGE : screen.width - insets.right - EDGE - width)
  const handleAt = {
    x: xOf(widths.collapsed) + (widths.collapsed - RAIL_HANDLE.hit) / 2,
    y: top + Math.max(EDGE, (bottom - top - RAIL_HANDLE.box) / 2),
  }
  return { x: xOf(rail.width), ...place, keyboard, handleAt }
}
