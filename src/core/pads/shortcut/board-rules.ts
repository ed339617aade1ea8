// What the memo board's key does, and where the board comes up.
import { type Rect, rectXYWH } from '../../base/rect.ts'
import type { BoardModel } from '../desk/lists.ts'

export interface PressState {
  /** A tour or the welcome is running, or there is no planner window. */
  readonly busy: boolean
  readonly boardShown: boolean
  readonly locked: boolean
  /** "unknown" while the planner is still being opened. */
  readonly book: BoardModel['book'] | 'unknown'
  /** The planner is in front, with room for a pad beside it. */
  readonly atDesk: boolean
  readonly writingShortcutPad: boolean
}

export function quickMemoPressAction(state: PressState) {
  if (state.busy) return 'ignore'
  if (state.boardShown) return 'closeBoard'
  if (state.locked) return 'unlockThenBoard'
  if (state.book === 'unknown') return 'waitForBook'
  if (state.book !== 'ready') return state.book === 'none' ? 'ignore' : 'cantRead'
  if (!state.atDesk) return 'openBoard'
  return state.writingShortcutPad ? 'endDeskWriting' : 'newDeskPad'
}

const MARGIN = 16

export function boardBounds(area: Rect): Rect {
  const width = Math.min(300, Math.max(200, area.width - 2 * MARGIN))
  const height = Math.round(Math.min(area.height - 2 * MARGIN, Math.max(320, 0.8 * area.height)))
  return rectXYWH(area.x + MARGIN, Math.round(area.y + (area.height - height) / 2), width, height)
}
