// A change of the whole view as a short cross-fade, where motion is not wanted.
import { flushSync } from 'react-dom'

let running = 0

/** `change` runs a frame later where the view can fade, and at once where it cannot. */
export function crossFade(change: () => void): void {
  if (typeof document.startViewTransition !== 'function' || document.hidden) return change()
  const mark = (step: number) => document.documentElement.toggleAttribute('data-fw-fade', (running += step) > 0)
  mark(1)
  const { ready, finished } = document.startViewTransition(() => flushSync(change))
  // A newer fade skips this one; its change has run all the same.
  ready.catch(() => {})
  void finished.catch(console.error).finally(() => mark(-1))
}
