// A flat turn that follows a finger: how far the sheet is, whether it lands when the finger lifts, and who turns it.

import { clamp, clamp01 } from '../../core/base/numbers.ts'
import { attachedCurl } from './attached-curl.ts'
import type { TurnStep } from './flat-flip.ts'

/** How far a turn is after the finger moved by `offset` pixels of a way of `span`. */
export function turnProgress(offset: number, step: TurnStep, span: number): number {
  return clamp01((-step * offset) / Math.max(80, span))
}

const THROW_PX_PER_MS = 0.3

/** Whether a released sheet lands. A throw decides by itself, else a third of the way. */
export function turnCommits(progress: number, velocity: number, step: TurnStep): boolean {
  const speed = -step * velocity
  if (speed <= -THROW_PX_PER_MS) return false
  return (speed >= THROW_PX_PER_MS && progress > 0.04) || progress >= 1 / 3
}

/** The angle of the sheet in degrees: forward it lifts from the page, backward it comes down onto it. */
export function turnAngle(progress: number, step: TurnStep): number {
  const p = clamp(progress, 0, 1)
  return (Math.acos(step > 0 ? 1 - p : p) * 180) / Math.PI
}

export interface FingerTurn {
  readonly active: boolean
  /** "end" when there is no page that way. */
  begin(step: TurnStep): 'ok' | 'busy' | 'end'
  move(progress: number): void
  end(commit: boolean): void
}

let current: FingerTurn | null = null

export const flatFingerTurn = (): FingerTurn | null => current
export const fingerTurn = (): FingerTurn | null => attachedCurl()?.finger ?? current

/** Returns a function that takes this handle away, and no other. */
export function setFingerTurn(handle: FingerTurn): () => void {
  current = handle
  return () => {
    if (current === handle) current = null
  }
}
