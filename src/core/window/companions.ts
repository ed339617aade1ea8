// Whether the windows beside the planner may simply go along while it is dragged, or have to be placed anew.
import { isSideEdge, type PaletteSide } from './palette-edge.ts'
import type { Rect } from '../base/rect.ts'
import { ringSideOf } from '../page/rings.ts'
import type { PageKind } from '../records/types.ts'
import { displayMostOverlapping, overlapArea } from './rects.ts'

/** The least distance to the ends of the work area; null where there may be less than none. */
export interface GlueMargin {
  readonly x: number | null
  readonly y: number | null
}

export interface GluedCompanion {
  readonly rect: Rect
  /** What has to stay on the screen: more than the window itself while the palette shows only its handle. */
  readonly room: Rect
  readonly margin: GlueMargin
}

/** How everything lay when it was last placed. */
export interface GlueBase {
  readonly main: Rect
  readonly companions: readonly GluedCompanion[]
  readonly workArea: Rect
  readonly displays: readonly { readonly bounds: Rect }[]
  readonly display: number
}

export type GlueDecision =
  | { readonly glue: true; readonly rects: readonly Rect[] }
  | { readonly glue: false; readonly why: 'resized' | 'other screen' | 'screen edge' }

/** The companions with the planner at `to`, as far from it as before. */
export function glueDecision({ main, companions, workArea, displays, display }: GlueBase, to: Rect): GlueDecision {
  if (to.width !== main.width || to.height !== main.height) return { glue: false, why: 'resized' }
  const own = displays[display]
  if (!own || displayMostOverlapping(to, displays) !== own || overlapArea(to, own.bounds) === 0)
    return { glue: false, why: 'other screen' }
  const [dx, dy] = [to.x - main.x, to.y - main.y]
  const stays = ({ room, margin }: GluedCompanion) =>
    fitsInside(room.x + dx, room.width, workArea.x, workArea.width, margin.x) &&
    fitsInside(room.y + dy, room.height, workArea.y, workArea.height, margin.y)
  if (!companions.every(stays)) return { glue: false, why: 'screen edge' }
  return { glue: true, rects: companions.map(({ rect }) => ({ ...rect, x: rect.x + dx, y: rect.y + dy })) }
}

const fitsInside = (at: number, length: number, start: number, room: number, margin: number | null) =>
  margin === null || (at >= start + margin && at + length <= start + room - margin)

/** `scale` is how many pixels of the rectangles one of the desktop has. */
export const glueMargins = {
  rings(kind: PageKind, scale = 1): GlueMargin {
    const least = leastMargin(scale)
    return ringSideOf(kind) === 'left' ? { x: least, y: null } : { x: null, y: least }
  },
  /** Along the page the palette keeps a little away from the ends of the screen. */
  palette(side: PaletteSide, scale = 1): GlueMargin {
    const least = leastMargin(scale)
    const along = Math.ceil(8 * scale) + least
    return isSideEdge(side) ? { x: least, y: along } : { x: along, y: least }
  },
  column(scale = 1): GlueMargin {
    return { x: leastMargin(scale), y: leastMargin(scale) }
  },
}

const leastMargin = (scale: number) => Math.max(1, Math.ceil(scale))
