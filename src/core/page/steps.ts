// Which keys, wheel turns and touches step through the pages of a kind, and which way.

import type { PageKind } from '../records/types.ts'

/** Daily pages are bound at the side and only step sideways; the others also step up and down. */
export const isSpreadKind = (kind: PageKind): boolean => kind !== 'daily'

/** Pages to turn for a key. */
export function pageStepOfKey(kind: PageKind, code: string): -1 | 0 | 1 {
  if (code === 'ArrowLeft') return -1
  if (code === 'ArrowRight') return 1
  if (!isSpreadKind(kind)) return 0
  if (code === 'ArrowUp' || code === 'PageUp') return -1
  return code === 'ArrowDown' || code === 'PageDown' ? 1 : 0
}

export type Axis = 'x' | 'y'

/** A movement counts as sideways or upright once one part outweighs the other by this much. */
export const AXIS_DOMINANCE = 1.2

/** The way in which a wheel or two fingers turn the pages of a kind; null when they don't. */
export function wheelAxis(kind: PageKind, dx: number, dy: number): Axis | null {
  if (dx !== 0 && Math.abs(dx) > AXIS_DOMINANCE * Math.abs(dy)) return 'x'
  return isSpreadKind(kind) && dy !== 0 && Math.abs(dy) > AXIS_DOMINANCE * Math.abs(dx) ? 'y' : null
}

/** The way in which a finger swipes the pages of a kind. */
export function swipeAxisOf(kind: PageKind): Axis | null {
  if (kind === 'monthly') return null
  return kind === 'daily' ? 'x' : 'y'
}

const SWIPE_START_PX = 10

/** What a touch that began on paper wants after moving by (dx, dy): a page step, nothing, or that it is too early to say. */
export function swipeIntent(kind: PageKind, dx: number, dy: number): 'wait' | 'none' | -1 | 1 {
  const axis = swipeAxisOf(kind)
  if (!axis) return 'none'
  if (Math.hypot(dx, dy) < SWIPE_START_PX) return 'wait'
  const [along, across] = axis === 'x' ? [dx, dy] : [dy, dx]
  if (Math.abs(along) <= AXIS_DOMINANCE * Math.abs(across)) return 'none'
  // The paper follows the finger: pushed away it shows the next page.
  return along < 0 ? 1 : -1
}
