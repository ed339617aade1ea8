// The end of the program: what is still being written is finished first, but nothing holds it up for long.
import { messageOf } from '../../core/base/errors.ts'
import type { Clock } from '../../services/clock.ts'
import type { PendingWork } from '../../services/data/pending.ts'

const writesMs = 5000

/** Ends when nothing is left to write, or after a few seconds; tells which. */
export async function pendingWrites(pending: PendingWork, clock: Clock): Promise<boolean> {
  let stop = () => {}
  const late = new Promise<false>((done) => (stop = clock.after(writesMs, () => done(false))))
  const done = await Promise.race([pending.idle().then(() => true), late])
  stop()
  return done
}

/** Runs the steps once, in their order, however often it is asked to; one that fails does not keep the program open. */
export function quitInOrder(steps: readonly (() => unknown)[]): () => Promise<void> {
  let running: Promise<void> | null = null
  const run = async () => {
    for (const step of steps)
      try {
        await step()
      } catch (error) {
        console.error(`[quit] ${messageOf(error)}`)
      }
  }
  return () => (running ??= run())
}
