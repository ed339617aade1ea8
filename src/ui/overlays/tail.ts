// How a panel of the tool bars turns towards what it belongs to: the point it may have, and the spot from which it grows.
import { clamp } from '../../core/base/numbers.ts'
import type { Point, Rect, Size } from '../../core/base/rect.ts'
import type { Placement } from './place.ts'

/** How far the tail stands out of its panel, and how wide it is there. */
export const TAIL = { length: 12, base: 26 } as const
const CORNER = { least: 4, most: 24 }

export type PlacedPanel = Point & { readonly placement: Placement }

const isUpright = ({ placement }: PlacedPanel) => placement === 'above' || placement === 'below'

/** The edge of the screen may have pushed the panel away from under its anchor; the tail stays on the panel. */
export function tailOf(anchor: Rect, at: PlacedPanel, size: Size) {
  const half = TAIL.base / 2
  const [wanted, length] = isUpright(at)
    ? [anchor.x + anchor.width / 2 - at.x, size.width]
    : [anchor.y + anchor.height / 2 - at.y, size.height]
  const clear = half + CORNER.least
  const along = length < 2 * clear ? length / 2 : clamp(wanted, clear, length - clear)
  const corner = (room: number) => clamp(room - half, CORNER.least, CORNER.most)
  return { along, start: corner(along), end: corner(length - along) }
}

/** The corners beside the tail are less round where they would cut into it. */
export function cornersBeside({ placement }: PlacedPanel, { start, end }: { start: number; end: number }) {
  const [topLeft, topRight, bottomRight, bottomLeft] = {
    above: [null, null, end, start],
    below: [start, end, null, null],
    left: [null, start, end, null],
    right: [start, null, null, end],
  }[placement].map((radius) => radius ?? undefined)
  return {
    borderTopLeftRadius: topLeft,
    borderTopRightRadius: topRight,
    borderBottomRightRadius: bottomRight,
    borderBottomLeftRadius: bottomLeft,
  }
}

export function originTowards(anchor: Rect, at: PlacedPanel, align: 'start' | 'center' | 'end'): string {
  if (isUpright(at))
    return `${Math.round(anchor.x + anchor.width / 2 - at.x)}px ${at.placement === 'above' ? 'bottom' : 'top'}`
  const down = align === 'start' ? `${Math.max(0, Math.round(anchor.y + anchor.height / 2 - at.y))}px` : 'center'
  return `${at.placement === 'left' ? 'right' : 'left'} ${down}`
}
