// Where a floating panel goes so that it stays inside the window.
import type { Rect, Size } from '../../core/base/rect.ts'
import type { Edges } from '../state/device.ts'

export type Placement = 'above' | 'below' | 'left' | 'right'

const MARGIN = 8

/**
 * The lower bound wins if the two ever cross, because the outer call is the maximum.
 */
const between = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high))

const noInsets: Edges = { top: 0, right: 0, bottom: 0, left: 0 }

/** A menu opens to the right of and below the pointer, and to the other side where there is no room. */
export function placeAtPoint(point: { x: number; y: number }, size: Size, room: Size, insets = noInsets) {
  const right = room.width - insets.right - MARGIN
  const bottom = room.height - insets.bottom - MARGIN
  // With a room 400 wide and no insets, `right` is 392: a menu 120 wide at x 300 would end at 420,
  // so it starts at 180 instead.
  const x = point.x + size.width > right ? point.x - size.width : point.x
  const y = point.y + size.height > bottom ? point.y - size.height : point.y
  // The flipped position can lie past the near edge, so both axes are clamped. A menu larger than
  // the room keeps its top left corner at the margin and overflows at the far end.
  return {
    x: between(x, insets.left + MARGIN, Math.max(insets.left + MARGIN, right - size.width)),
    y: between(y, insets.top + MARGIN, Math.max(insets.top + MARGIN, bottom - size.height)),
  }
}

const opposite = { above: 'below', below: 'above', left: 'right', right: 'left' } as const

/** A panel beside its anchor: on the wanted side, on the opposite one when only that has the room. */
export function placeBeside(
  anchor: Rect,
  size: Size,
  wanted: { placement: Placement; align?: 'start' | 'center' | 'end'; gap?: number; margin?: number },
  room: Size,
  insets = noInsets,
): { x: number; y: number; placement: Placement } {
  const { align = 'center', gap = 10, margin = MARGIN } = wanted
  // Raw distances from the anchor to the inset edges; gap and margin are counted in `needed`
  // instead.
  const free = {
    above: anchor.y - insets.top,
    below: room.height - insets.bottom - anchor.y - anchor.height,
    left: anchor.x - insets.left,
    right: room.width - insets.right - anchor.x - anchor.width,
  }
  const upright = wanted.placement === 'above' || wanted.placement === 'below'
  const needed = (upright ? size.height : size.width) + gap + margin
  const other = opposite[wanted.placement]
  // The other side needs only more space, not enough: with 218 needed, 150 free below and 180
  // above, a panel wanted below goes above. A tie keeps the wanted side.
  const placement = free[wanted.placement] < needed && free[other] > free[wanted.placement] ? other : wanted.placement

  const along = (start: number, length: number, own: number) =>
    align === 'start' ? start : align === 'end' ? start + length - own : start + (length - own) / 2
  const x =
    placement === 'left'
      ? anchor.x - gap - size.width
      : placement === 'right'
        ? anchor.x + anchor.width + gap
        : along(anchor.x, anchor.width, size.width)
  const y =
    placement === 'above'
      ? anchor.y - gap - size.height
      : placement === 'below'
        ? anchor.y + anchor.height + gap
        : along(anchor.y, anchor.height, size.height)
  const left = insets.left + margin
  const top = insets.top + margin
  // Clamping may push the panel over its anchor, but `placement` still names the chosen side,
  // which the tail and the next measurement rely on.
  return {
    placement,
    x: between(x, left, Math.max(left, room.width - insets.right - margin - size.width)),
    y: between(y, top, Math.max(top, room.height - insets.bottom - margin - size.height)),
  }
}
