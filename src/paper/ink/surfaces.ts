// The places that take ink just now, and the way from a point of the screen to a point of theirs.
import type { InkPoint } from '../../core/ink/codec.ts'
import type { PaintRows } from '../../core/ink/gathering.ts'
import type { StoredGroup } from '../../core/ink/groups.ts'
import { inkGroupsOn } from '../../core/ink/on-days.ts'
import type { PageKey } from '../../core/records/types.ts'
import type { InkRoom } from './paint.ts'
import type { InkHome } from './session-store.ts'

export interface InkSurface extends Required<InkRoom> {
  readonly home: InkHome
  /** Holds the three corner marks and the stroke being drawn. */
  readonly element: HTMLElement
  readonly resolution: number
  /** Only of a place on which the planner's highlighters paint. */
  readonly rows: PaintRows | null
}

export const inkLayers = new Map<PageKey, InkSurface>()

export const storedGroupsOf = ({ planner, at, days }: InkHome): readonly StoredGroup[] =>
  inkGroupsOn(planner.getState().data, at, days)

export interface ScreenPoint {
  readonly clientX: number
  readonly clientY: number
}

export interface InkMap {
  /** Screen pixels for each ink unit. */
  readonly k: number
  /** Null for a point that is not finite. */
  toUnits(point: ScreenPoint): InkPoint | null
}

/** From where three corners lie on the screen, so that it holds on a turned or tilted sheet too. It costs a layout: ask once for each event. */
export function inkCornerMap({ element, w, h, unit }: InkSurface): InkMap | null {
  const [origin, right, bottom] = Array.from(element.querySelectorAll(':scope > [data-ink-corner-mark]'), (mark) =>
    mark.getBoundingClientRect(),
  )
  if (!origin || !right || !bottom) return null
  const across = { x: ((right.x - origin.x) * unit) / w, y: ((right.y - origin.y) * unit) / w }
  const down = { x: ((bottom.x - origin.x) * unit) / h, y: ((bottom.y - origin.y) * unit) / h }
  const determinant = across.x * down.y - across.y * down.x
  if (!(Math.abs(determinant) >= 1e-9)) return null
  return {
    k: Math.hypot(across.x, across.y),
    toUnits({ clientX, clientY }) {
      const [dx, dy] = [clientX - origin.x, clientY - origin.y]
      const point = [(dx * down.y - dy * down.x) / determinant, (across.x * dy - across.y * dx) / determinant] as const
      return point.every(Number.isFinite) ? point : null
    },
  }
}
