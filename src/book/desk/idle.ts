// Runs long work, such as the desk's pictures, in the pauses of the view, so that writing and turning never wait for it.
import { clamp } from '../../core/base/numbers.ts'
import type { Steps } from '../../core/desk/steps.ts'
import { slicer } from '../../store/slices.ts'

/** True once nobody wants the result any more. */
export type Stale = () => boolean

export function nextIdle(timeout = 120): Promise<IdleDeadline | null> {
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(resolve, { timeout })
    else setTimeout(resolve, 0, null)
  })
}

const SLICE_MS = { least: 4, usual: 8, most: 10 }

export async function runIdleJob<Result>(steps: Steps<Result>, stale: Stale = () => false): Promise<Result | null> {
  const tasks = slicer()
  for (let pause = await nextIdle(); !stale();) {
    const end = performance.now() + clamp(pause?.timeRemaining() ?? SLICE_MS.usual, SLICE_MS.least, SLICE_MS.most)
    do {
      const step = steps.next()
      if (step.done) {
        // What follows, such as the first touch of a large canvas, is long enough for a task of its own.
        await tasks.next()
        return step.value
      }
    } while (performance.now() < end)
    // A view at rest announces a pause only every 50 ms: one slice in each would make a desk take five times as long.
    if (pause && pause.timeRemaining() >= SLICE_MS.least) await tasks.next()
    else pause = await nextIdle()
  }
  return null
}
