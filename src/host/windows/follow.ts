// Rings and palette while the planner is dragged: they go along in the same moment, as far from it as they lie.
import { sameRect, type Rect } from '../../core/base/rect.ts'
import { type GlueBase, type GluedCompanion, glueDecision } from '../../core/window/companions.ts'
import { displayMostOverlapping } from '../../core/window/rects.ts'
import type { Desktop, DesktopWindow } from '../desktop/contract.ts'

export interface Glued extends GluedCompanion {
  readonly window: DesktopWindow
}

export interface Follower {
  /** Everything lies where it belongs: from here they go along. Null while one of them has to be placed anew at each step. */
  capture(main: Rect, workArea: Rect, glued: readonly Glued[] | null): void
  /** Moves them for the planner at `to`. False when they have to be placed anew. */
  to(to: Rect): boolean
}

export function createFollower({ screens, windows }: Pick<Desktop, 'screens' | 'windows'>): Follower {
  let base: GlueBase | null = null
  let followers: DesktopWindow[] = []
  let movedFor: Rect | null = null
  return {
    capture(main, workArea, glued) {
      movedFor = null
      if (!glued) return void (base = null)
      const displays = screens()
      const display = displays.indexOf(displayMostOverlapping(main, displays)!)
      base = { main, companions: glued, workArea, displays, display }
      followers = glued.map(({ window }) => window)
    },
    to(to) {
      if (!base) return false
      if (movedFor && sameRect(movedFor, to)) return true
      const decision = glueDecision(base, to)
      movedFor = decision.glue ? to : null
      if (!decision.glue || followers.some((window) => window.destroyed())) return false
      windows.moveTogether(followers.map((window, index) => ({ window, bounds: decision.rects[index]! })))
      return true
    },
  }
}
