// The planner's window while it shows two pages: its outline, and the one half that is left of a closed book.
import type { SpreadSide } from '../../bridge/records.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { paperBox, usableArea } from '../../core/window/page-frames.ts'
import { clampRectInto, displayMostOverlapping } from '../../core/window/rects.ts'
import { WINDOW_CORNER_RADIUS } from '../../core/window/region.ts'
import { spreadWanted } from '../../core/window/spread-frames.ts'
import { cleanSpreadShape, regionRects, shapeInWindow, type SpreadShape } from '../../core/window/spread-region.ts'
import type { Paper } from './paper.ts'

/** Tells the views as well whether the screen is too narrow for it. */
export function wantsSpread({ shared, area }: Paper, kind: PageKind): boolean {
  const { spread, spreadNarrow } = spreadWanted({ ...shared.get(), kind }, area())
  if (spreadNarrow !== (shared.get().spreadNarrow ?? false)) shared.set({ spreadNarrow })
  return spread
}

/** For use within a change. The window keeps its frame: its companions go to that half, and the view cuts the other away. */
export async function setSolo(paper: Paper, side: SpreadSide | null): Promise<boolean> {
  if (paper.solo === side) return true
  await endSolo(paper, MORPH_TIMINGS.zoom)
  if (side === null) return true
  if (!paper.spread || paper.fold || paper.window.state().minimized) return false
  paper.solo = side
  paper.shared.set({ spreadSolo: { side } })
  return true
}

/** A closed book may have been moved so far that its other half would open beyond the screen. */
export async function endSolo(paper: Paper, ms = 0): Promise<void> {
  if (!paper.solo) return
  const frame = paper.frame()
  const { x } = clampRectInto(frame, usableArea(paper.area(), paper.edge(), 'daily', frame.width))
  if (x !== frame.x) await paper.changes.glide({ ...frame, x }, ms)
  paper.solo = null
  paper.shared.set({ spreadSolo: null })
}

export interface SpreadOutline {
  /** Takes what the view has measured, and answers whether the window is cut to it. */
  set(shape: SpreadShape | null): boolean
  /** Cuts the window for that frame, or makes it whole where it shows no two pages. */
  follow(frame: Rect): void
}

export function createSpreadOutline(paper: Paper): SpreadOutline {
  const { window, host } = paper
  let shape: SpreadShape | null = null
  /** What the window is cut to. */
  let cut: { readonly shape: SpreadShape; readonly size: string } | null = null

  function follow(frame: Rect): void {
    if (!paper.spread) shape = null
    if (window.state().minimized) return
    const box = paperBox(frame, paper.viewport)
    const scale = displayMostOverlapping(frame, host.desktop.screens())?.scale ?? 1
    const size = `${box.width} ${box.height} ${scale}`
    const wanted = paper.fold || paper.morphing || !host.desktop.can.shape ? null : shape
    if (wanted && cut?.shape === wanted && cut.size === size) return
    const fitted = wanted && shapeInWindow(wanted, box)
    if (!fitted && !cut) return
    cut = null
    try {
      // Wires are thinner than a pixel of the desktop on a fine screen.
      const parts = fitted && regionRects({ ...fitted, scale, outer: WINDOW_CORNER_RADIUS })
      window.setShape(
        parts &&
          parts.map(({ x, y, width, height }) => ({
            x: x / scale,
            y: y / scale,
            width: width / scale,
            height: height / scale,
          })),
      )
      if (fitted) cut = { shape: wanted, size }
    } catch (error) {
      console.warn(`[window] setShape failed: ${messageOf(error)}`)
    }
  }

  return {
    follow,
    set(sent) {
      const clean = cleanSpreadShape(sent)
      if (clean && (paper.fold || paper.morphing)) return false
      shape = clean
      follow(paper.frame())
      return cut !== null && cut.shape === clean
    },
  }
}
