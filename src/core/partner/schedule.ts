// When a plan's events are asked for next. Times are milliseconds since 1970.
import { clamp } from '../base/numbers.ts'

const POLL_MS = 300_000
/** For a while after one of the partner's pages was opened. */
export const FAST_POLL_MS = 30_000
const FAST_FOR_MS = 900_000

export interface PollSchedule {
  /** When the last poll began. */
  readonly last?: number
  readonly due?: number
  /** The partner has asked for quiet until then. */
  readonly floor?: number
  readonly fastUntil?: number
}

/** Asked for by the person, by the clock, or because the window came to the front. */
export type PollMode = 'force' | 'due' | 'front'

const isFast = ({ fastUntil = 0 }: PollSchedule, now: number): boolean => fastUntil > now

export function mayPoll(schedule: PollSchedule, now: number, mode: PollMode): boolean {
  const { last = -Infinity, due = -Infinity, floor = -Infinity } = schedule
  if (floor - now > 1000) return false
  // A little early, or a timer that just misses would wait a whole round.
  if (mode === 'due') return now + (isFast(schedule, now) ? 3000 : 15_000) >= due
  return mode === 'force' || now - last >= 10_000
}

/** Seconds that the partner named come with the outcome. */
export type PollOutcome =
  | { readonly pollAfter: number | null }
  | { readonly status: number; readonly retryAfter?: number }

export function afterPoll(schedule: PollSchedule, start: number, end: number, outcome: PollOutcome): PollSchedule {
  const usual = start + (isFast(schedule, start) ? FAST_POLL_MS : POLL_MS)
  const quietUntil = (floor: number) => ({ ...schedule, floor, due: floor })
  if ('pollAfter' in outcome) {
    const wishedMs = (outcome.pollAfter ?? 0) * 1000
    return wishedMs > POLL_MS ? quietUntil(start + wishedMs) : { ...schedule, floor: -Infinity, due: usual }
  }
  if (outcome.status === 429) return quietUntil(end + clamp(outcome.retryAfter ?? 300, 30, 3600) * 1000)
  return { ...schedule, due: outcome.status === 0 ? usual : start + POLL_MS }
}

export function whileStudying(schedule: PollSchedule, now: number): PollSchedule {
  return { ...schedule, fastUntil: now + FAST_FOR_MS, due: Math.min(schedule.due ?? Infinity, now + FAST_POLL_MS) }
}
