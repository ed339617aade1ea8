// Whoever needs a single page for a while, such as the shelf, holds the two pages back.
import { setSharedStore } from '../../../store/shared/view-state.ts'

const holders = new Set<object>()

/** The two pages come back by themselves when the last one has let go, by the answer. */
export function holdOnePage(): () => void {
  const holder = {}
  if (holders.add(holder).size === 1) setSharedStore({ spreadHold: true })
  return () => {
    if (holders.delete(holder) && holders.size === 0) setSharedStore({ spreadHold: false })
  }
}
