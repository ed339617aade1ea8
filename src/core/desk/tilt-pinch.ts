// Where a pinch between the paper and the tilted desk ends, and how long the rest of the way takes.
import { clamp01 } from '../base/numbers.ts'
import { roundHalfAway } from '../base/text.ts'
import { DESK_VIEW } from './desk-view.ts'

const { pinch, timing } = DESK_VIEW

/** "desk" is the paper lying flat, "forward" the tilted view. */
export type TiltEnd = 'desk' | 'forward'

/** Two fingers spread in the tilted view: first the paper comes back, then it grows. */
export function pinchBack({ scale, zMin }: { scale: number; zMin: number }): { p: number; z: number } {
  return { p: clamp01(1 - (scale - 1) / (pinch.backFull - 1)), z: zMin * Math.max(1, scale / pinch.backFull) }
}

/** `rate` is below 0 while the fingers close. */
export function pinchDecision({ from, p, rate = 0 }: { from: TiltEnd; p: number; rate?: number }): TiltEnd {
  if (from === 'desk')
    return p >= pinch.commit || (p >= pinch.flingMin && rate <= -pinch.flingRate) ? 'forward' : 'desk'
  return p <= pinch.keep || (p <= 1 - pinch.flingMin && rate >= pinch.flingRate) ? 'desk' : 'forward'
}

export const tiltDuration = (from: number, to: number): number =>
  roundHalfAway(Math.max(timing.minTilt, timing.tilt * Math.abs(to - from)))

export const easeOutQuad = (t: number): number => 1 - (1 - t) ** 2
