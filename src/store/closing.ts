// The planner window saves before it closes. The host keeps it open meanwhile, for a few seconds at most.
import { getBridge } from '../bridge/current.ts'
import { plannerStore } from './planner-store.ts'
import { busListen } from './shared/bus.ts'

export function saveBeforeClosing(planner = plannerStore): () => void {
  const stop = busListen(async ({ type, from }) => {
    if (type !== 'window.closing' || from !== 'host') return
    // A field hands over what is being written, a half-composed syllable too, when it is left.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    if (await planner.saveNow()) getBridge().window.close?.()
  })
  // In a browser, or when the computer shuts down, nobody waits.
  const save = () => planner.saveWithoutWaiting()
  addEventListener('pagehide', save)
  return () => {
    stop()
    removeEventListener('pagehide', save)
  }
}
