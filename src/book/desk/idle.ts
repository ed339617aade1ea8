// Runs long work on the desk's pictures in the pauses of the view, so that writing and turning never wait for it.
import { clamp } from '../../core/base/numbers.ts'
import type { Steps } from '../../core/desk/steps.ts'

/** True once nobody wants the result any more. */
export type Stale = () => boolean

export function nextIdle(timeout = 120): Promise<IdleDeadline | null> {
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(resolve, { timeout })
    else setTimeout(resolve, 0, null)
  })
}

export async function runIdleJob<Result>(steps: Steps<Result>, stale: Stale = () => false): Promise<Result | null> {
  for (;;) {
    const pause = await nextIdle()
    if (stale()) return null
    const end = performance.now() + clamp(pause?.timeRemaining() ?? 8, 4, 10)
    do {
      const step = steps.next()
      if (step.done) return step.value
    } while (performance.now() < end)
  }
}
