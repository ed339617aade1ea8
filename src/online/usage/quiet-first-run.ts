// Right after the first run the new planner's cover is to be enjoyed: the question waits until it has been left.
import { navStore } from '../../store/nav/nav-store.ts'
import { onFirstRunDone } from '../../store/tours/tutorial-flags.ts'
import { refreshUsageGate, usageConsentStore } from './consent.ts'

const AFTER_COVER_MS = 1200

/** Answers what ends it. */
export function holdPromptAfterFirstRun(): () => void {
  let stopFollowing = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined
  function stop() {
    stopFollowing()
    clearTimeout(timer)
  }
  function release() {
    usageConsentStore.setState({ held: false, tourDone: true })
    void refreshUsageGate()
  }
  const stopListening = onFirstRunDone(() => {
    stop()
    usageConsentStore.setState({ held: true })
    stopFollowing = navStore.subscribe((now, before) => {
      if (before.front !== 'cover' || now.front === 'cover') return
      stopFollowing()
      timer = setTimeout(release, AFTER_COVER_MS)
    })
  })
  return () => {
    stopListening()
    stop()
  }
}
