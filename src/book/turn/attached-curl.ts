// The one page curl of the window, for everything that turns pages.

import type { TurnDirection } from '../../core/page/corners.ts'
import type { Point } from '../../core/base/rect.ts'
import type { FingerTurn } from './finger-turn.ts'

export interface AttachedCurl {
  /** Whether page turns are shown by the curl now; otherwise they are flat. */
  takesTurns(): boolean
  /** Whether the page that has just come needs no flat turn. */
  showedTurn(): boolean
  /** The new page is in its place. */
  pageShown(): void
  /** A corner is pointed at. Points are in pixels of the page. */
  hover(direction: TurnDirection, on: boolean): void
  dragBegan(direction: TurnDirection, point: Point): void
  dragChanged(point: Point): void
  dragEnded(point: Point, predicted?: Point): void
  /** Two fingers on a trackpad; false when the event is not for the curl. */
  wheel(event: WheelEvent): boolean
  /** A swipe on a touch screen; `delta` is a step in pixels, negative toward the next page, and `speed` at its end that for each ms. */
  touchSwipe(phase: 'began' | 'changed' | 'ended' | 'cancelled', delta: number, speed?: number): boolean
  /** Where the curl takes the turns that would else follow a finger flat. */
  readonly finger?: FingerTurn
}

let attached: AttachedCurl | null = null

export const attachedCurl = (): AttachedCurl | null => attached

export function attachCurl(curl: AttachedCurl): () => void {
  attached = curl
  return () => {
    if (attached === curl) attached = null
  }
}
