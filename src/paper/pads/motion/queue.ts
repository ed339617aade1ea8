// Whoever moves an item says here how it should arrive. The view that draws the item next plays that.
import type { FxMove } from '../../../core/pads/motion.ts'
import type { Point } from '../../../core/base/rect.ts'
import { nowMs } from '../../../ui/input/motion.ts'

export interface FxAsk {
  readonly move: FxMove
  /** Where a pad's corner or a sticker's centre was in the window. */
  readonly from?: Point | undefined
  readonly lean?: number | undefined
  readonly grab?: Point | undefined
}

const KEPT_MS = 1500
const asks = new Map<string, { readonly ask: FxAsk; readonly until: number }>()

export function queuePadFx(id: string, ask: FxAsk): void {
  const now = nowMs()
  for (const [other, { until }] of asks) if (until < now) asks.delete(other)
  asks.set(id, { ask, until: now + KEPT_MS })
}

export function takeQueuedPadFx(id: string): FxAsk | null {
  const queued = asks.get(id)
  asks.delete(id)
  return queued && nowMs() <= queued.until ? queued.ask : null
}
