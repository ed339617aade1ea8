// Whether the planner window has come to rest, so that a tour may point at things in it.
import { fingerTurn } from '../../book/turn/finger-turn.ts'
import { isMorphing, isTurning, navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { TOUR_LAYER } from '../../ui/state/dialog-open.ts'

const QUIET_MS = 480

let changedAt = -Infinity

/** Answers what ends it. */
export function followLayoutChanges(): () => void {
  const note = () => void (changedAt = nowMs())
  addEventListener('resize', note)
  const stops = [
    () => removeEventListener('resize', note),
    navStore.subscribe(note),
    sharedStore.subscribe((now, before) => (now.kind !== before.kind || now.spread !== before.spread) && note()),
    plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && note()),
  ]
  return () => stops.forEach((stop) => stop())
}

export const pagesAtRest = (): boolean => !isMorphing() && !isTurning() && !fingerTurn()?.active

export function screenSettled(): boolean {
  if (nowMs() - changedAt < QUIET_MS || !pagesAtRest()) return false
  return !document.getAnimations().some(({ playState, effect }) => {
    // A turn is paused for as long as the code of its page takes to come.
    if (playState === 'finished' || !Number.isFinite(effect?.getComputedTiming().endTime)) return false
    return !(effect as KeyframeEffect).target?.closest(TOUR_LAYER)
  })
}
