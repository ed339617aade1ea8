// A debounce with a longest wait: work that waits until the person pauses, but not for ever. Who writes without a pause would otherwise
// never be saved.
import { realSurroundings } from './kernel.ts'
import type { Surroundings } from './types.ts'

/** What was written three seconds ago is on the disk, also where writing it takes a slow computer a while. */
export const LONGEST_WAIT_MS = 2000

export interface PauseWork {
  /** Puts the work off for another pause. */
  putOff(): void
  cancel(): void
}

export function afterPause(
  pauseMs: number,
  work: () => void,
  { after }: Pick<Surroundings, 'after'> = realSurroundings,
): PauseWork {
  let stops: { pause(): void; longest(): void } | null = null
  const cancel = () => {
    stops?.pause()
    stops?.longest()
    stops = null
  }
  const run = () => {
    cancel()
    work()
  }
  return {
    cancel,
    putOff() {
      stops?.pause()
      const longest = stops?.longest ?? after(LONGEST_WAIT_MS, run)
      stops = { pause: after(pauseMs, run), longest }
    },
  }
}
