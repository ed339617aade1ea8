// Whether a screen reader runs. It has gestures of its own, and may be switched on while the planner is out of sight.
import { getBridge } from '../../bridge/current.ts'

/** Without an answer of the system nothing is told. Returns a function that ends it. */
export function followScreenReader(hear: (runs: boolean) => void): () => void {
  const asking = new AbortController()
  const ask = () => {
    if (document.hidden) return
    getBridge()
      .accessibility?.screenReader()
      .then(
        (runs) => asking.signal.aborted || hear(runs),
        (error: unknown) => console.warn('[touch] no word on the screen reader', error),
      )
  }
  ask()
  document.addEventListener('visibilitychange', ask, { signal: asking.signal })
  return () => asking.abort()
}
