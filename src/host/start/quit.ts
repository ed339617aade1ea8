// The end of the program: what is still being written is finished first, but nothing holds it up for long.
import { messageOf } from '../../core/base/errors.ts'
import type { Clock } from '../../services/clock.ts'

const workMs = 5000
const lookMs = 50

/** Ends with the work, or after a few seconds; tells which. */
export async function inTime(work: Promise<unknown>, clock: Clock): Promise<boolean> {
  let stop = () => {}
  const late = new Promise<false>((done) => (stop = clock.after(workMs, () => done(false))))
  const done = await Promise.race([work.then(() => true), late])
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

/**
 * The last thing of all. A network drive that never answers would keep Node alive for ever, and `process.exit` waits for it as well:
 * then the system ends the program.
 */
export async function leaveSilentDrives(): Promise<void> {
  const isWaiting = () => process.getActiveResourcesInfo().some((name) => name.startsWith('FSReq'))
  for (let waited = 0; isWaiting(); waited += lookMs) {
    if (waited >= workMs) process.kill(process.pid, 'SIGKILL')
    await new Promise((done) => setTimeout(done, lookMs))
  }
}
