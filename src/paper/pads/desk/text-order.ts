// Texts typed in another window may overtake each other on their way; each carries a number that only grows.

let last = 0

/** It follows the clock, so that a window that was opened anew goes on above the numbers of the one before. */
export function nextTextSeq(now = Date.now()): number {
  return (last = Math.max(now * 1000, last + 1))
}

/** In the planner window: the number of the last text that was written, by the id of its pad. */
export const deskTextSeqs = new Map<string, number>()
