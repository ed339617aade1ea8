// Tells a host whether the next back gesture has something to close, so that the system may show its own preview when not.
import { isBackBlocked } from '../../ui/input/back-step.ts'
import { trackBackTargets } from '../../ui/input/back-targets.ts'
import { noteSelectionStore } from '../../ui/state/selected-note.ts'

/** Answers the function that stops it. */
export function watchBackTarget(tell: (wanted: boolean) => void): () => void {
  let told: boolean | null = null
  let frame = 0
  const check = () => {
    frame = 0
    const wanted = isBackBlocked()
    if (wanted !== told) tell(wanted)
    told = wanted
  }
  // The document changes with every key; once for a frame is enough.
  const recheck = () => void (frame ||= requestAnimationFrame(check))
  const changes = new MutationObserver(recheck)
  changes.observe(document.body, { childList: true, subtree: true })
  addEventListener('focusin', recheck)
  addEventListener('focusout', recheck)
  const stops = [trackBackTargets(recheck), noteSelectionStore.subscribe(recheck)]
  check()
  return () => {
    cancelAnimationFrame(frame)
    changes.disconnect()
    removeEventListener('focusin', recheck)
    removeEventListener('focusout', recheck)
    for (const stop of stops) stop()
  }
}
