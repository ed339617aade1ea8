// Turning pages one after the other.
import { usagePerf } from '../../core/usage/usage.ts'
import { plannerStore } from '../planner-store.ts'
import { canMovePosition, movePosition } from './moves.ts'
import { activePlanner, applyPosition, currentPos, hooks, isMorphing, mustWait } from './nav-store.ts'

const bumps = new Set<(n: number) => void>()
/** When the animated turn began, on the window's clock. */
let turnStart: number | null = null

/** Told when there is no further page in that direction. */
export function onBump(listener: (n: number) => void): () => void {
  bumps.add(listener)
  return () => void bumps.delete(listener)
}

export function canFlip(n: number): boolean {
  return hooks.pager?.canFlip(n) ?? canMovePosition(currentPos(), n, activePlanner())
}

/** Turns `n` pages forward, or back when it is below 0. */
export function flip(n: number): void {
  plannerStore.writeDrafts()
  if (isMorphing() || mustWait(() => flip(n)) || hooks.pager?.flip(n)) return
  const from = currentPos()
  const to = movePosition(from, n, activePlanner())
  if (to === from) {
    for (const listener of bumps) listener(n)
    return
  }
  turnStart = performance.now()
  if (hooks.turn?.(n, false)) return
  turnStart = null
  applyPosition(to)
}

/** The animated turn has ended: the new page is the current one now. */
export function commitTurn(n: number): void {
  if (turnStart !== null) usagePerf('turn', performance.now() - turnStart)
  turnStart = null
  const from = currentPos()
  const to = movePosition(from, n, activePlanner())
  if (to !== from) applyPosition(to)
}
