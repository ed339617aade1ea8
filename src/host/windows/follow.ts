// Rings and palette while the planner is dragged: they go along in the same moment, as far from it as they lie.
import { sameRect, type Rect } from '../../core/base/rect.ts'
import { type GlueBase, type GlueMargin, glueDecision } from '../../core/window/companions.ts'
import { displayMostOverlapping } from '../../core/window/rects.ts'
import type { Desktop, DesktopWindow, DevicePixels } from '../desktop/contract.ts'

export interface Glued {
  readonly window: DesktopWindow
  readonly rect: Rect
  /** What has to stay on the screen. */
  readonly room: Rect
  readonly margin: (scale: number) => GlueMargin
}

export interface Follower {
  /** Everything lies where it belongs: from here they go along. Null while one of them has to be placed anew at each step. */
  capture(workArea: Rect, glued: readonly Glued[] | null): void
  /** Moves them for the planner that is about to go there. False when they have to be placed anew. */
  to(to: Rect, onDevice?: Rect): boolean
  /** The same for where the planner lies now. */
  arrived(): boolean
}

/** Counts in the device's pixels where they are others: rounded to the desktop's, a window changes its size as it moves. */
export function createFollower(desktop: Pick<Desktop, 'screens' | 'windows'>, planner: DesktopWindow): Follower {
  const { device } = desktop.windows
  const pixels = device ?? desktopPixels(desktop)
  let base: GlueBase | null = null
  let followers: DesktopWindow[] = []
  let movedFor: Rect | null = null

  function glueTo(to: Rect | null | undefined): boolean {
    if (!base || !to) return false
    if (movedFor && sameRect(movedFor, to)) return true
    const decision = glueDecision(base, to)
    const moved =
      decision.glue &&
      !followers.some((window) => window.destroyed()) &&
      pixels.move(followers.map((window, index) => ({ window, bounds: decision.rects[index]! })))
    movedFor = moved ? to : null
    return moved
  }

  return {
    capture(workArea, glued) {
      base = movedFor = null
      const main = glued && pixels.rectOf(planner)
      if (!main) return
      const displays = pixels.screens()
      const own = displayMostOverlapping(main, displays)
      const companions = glued.flatMap(({ window, rect, room, margin }) => {
        const lies = pixels.rectOf(window)
        if (!lies || !own) return []
        return {
          rect: lies,
          room: sameRect(room, rect) ? lies : pixels.fromDesktop(room),
          margin: margin(device ? own.scale : 1),
        }
      })
      if (!own || companions.length < glued.length) return
      base = { main, companions, workArea: pixels.fromDesktop(workArea), displays, display: displays.indexOf(own) }
      followers = glued.map(({ window }) => window)
    },
    to: (to, onDevice) => glueTo(device ? onDevice : to),
    arrived: () => base !== null && glueTo(pixels.rectOf(planner)),
  }
}

function desktopPixels({ screens, windows }: Pick<Desktop, 'screens' | 'windows'>): Omit<DevicePixels, 'cornerOf'> {
  return {
    fromDesktop: (rect) => rect,
    rectOf: (window) => window.bounds(),
    screens,
    move(moves) {
      windows.moveTogether(moves)
      return true
    },
  }
}
