// Asks the server again and again while two devices wait for each other, through a bad connection too.
import { engineErrorOf, isRefusal, isTransient } from './errors.ts'

/** How long past the deadline a server that cannot be reached is still tried. */
const POLL_GRACE_MS = 30_000
const LEAST_WAIT_MS = 10

export interface Polling<T> {
  readonly now: () => number
  readonly intervalMs: number
  readonly signal: AbortSignal
  readonly deadline: number
  /** A result ends the polling; else the answer may move the deadline. */
  ask(): Promise<{ readonly result: T } | { readonly deadline: unknown }>
  /** Gets a function that cuts the present wait short; answers what ends that. */
  onWake?(wake: () => void): () => void
}

export async function poll<T>(polling: Polling<T>): Promise<T | 'cancelled' | 'expired'> {
  const { now, intervalMs, signal } = polling
  let { deadline } = polling
  let woken = Promise.resolve()
  let wake = () => {}
  const stopWaking = polling.onWake?.(() => wake())
  const onAbort = () => wake()
  signal.addEventListener('abort', onAbort)
  try {
    while (!signal.aborted) {
      // Before the request, so that a notice that overtakes its answer is not missed.
      woken = new Promise((resolve) => (wake = resolve))
      let waitMs = intervalMs
      try {
        const answer = await polling.ask()
        if ('result' in answer) return signal.aborted ? 'cancelled' : answer.result
        if (typeof answer.deadline === 'number') deadline = answer.deadline
      } catch (error) {
        if (!isTransient(error)) throw engineErrorOf(error)
        if (now() > deadline + POLL_GRACE_MS) return 'expired'
        waitMs = pollDelay(error, intervalMs)
      }
      // Past the deadline only the server's clock can say that it is not over; it is then asked at the usual pace.
      const leftMs = deadline + POLL_GRACE_MS - now()
      const timer = setTimeout(wake, Math.max(LEAST_WAIT_MS, leftMs > 0 ? Math.min(waitMs, leftMs) : waitMs))
      await woken
      clearTimeout(timer)
    }
    return 'cancelled'
  } finally {
    stopWaking?.()
    signal.removeEventListener('abort', onAbort)
  }
}

function pollDelay(error: unknown, intervalMs: number): number {
  return isRefusal(error, 429) && error.retryAfter !== null
    ? Math.min(error.retryAfter * 1000, 60_000)
    : Math.min(intervalMs * 2, 10_000)
}
