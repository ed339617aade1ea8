// The planner window saves before it closes, whichever way it is closed. The host keeps it open meanwhile, for a few seconds at
// most.
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../planner-store.ts'
import { busListen } from '../shared/bus.ts'
import { sharedStore } from '../shared/view-state.ts'

/** While a large planner is written on a slow disk, the host hears this often that its window is not hanging. */
const STILL_SAVING_MS = 1000

const LAST_WORK_MS = 3000

let beforeClose: (() => Promise<unknown> | null) | null = null

/** Work that the window stays a moment for once everything is saved. */
export function setBeforeClose(hook: typeof beforeClose): void {
  beforeClose = hook
}

let lettersArrive: () => Promise<unknown> | null = () => null

/** Letters that are still on their way to a field, which the window waits for. Null when there are none. */
export function setLettersArrive(hook: typeof lettersArrive): void {
  lettersArrive = hook
}

/** The notice that said why the window did not close. */
let refusedBy: string | undefined

/** Closes when everything is saved. Else the notice says why not; whoever closes again while it shows means it. */
export async function closePlannerWindow(planner = plannerStore): Promise<void> {
  const { window, deskpads } = getBridge()
  const atWork = setInterval(() => window.saving?.(), STILL_SAVING_MS)
  const arriving = lettersArrive()
  if (arriving) await arriving
  // A field hands over what is being written, a half-composed syllable too, when it is left.
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  planner.leave()
  const isWarned = planner.getState().notices.some(({ id }) => id === refusedBy)
  // Should that fail, the words are in the drafts of the desk.
  if (deskpads) await deskpads.finishWriting().catch(() => {})
  let isSaved = await planner.saveNow()
  const lastWork = (isSaved || isWarned) && beforeClose?.()
  if (lastWork) {
    await Promise.race([lastWork.catch(() => {}), new Promise((done) => setTimeout(done, LAST_WORK_MS))])
    // The window could be written in meanwhile.
    isSaved = await planner.saveNow()
  }
  clearInterval(atWork)
  if (isSaved || isWarned) return window.close?.()
  refusedBy = planner.getState().notices.at(-1)?.id
  if (refusedBy) planner.addToNotice(refusedBy, translate('한 번 더 닫으면 저장하지 못한 것은 사라져요.'))
  window.stay?.()
  // A folded planner has no room for the notice.
  if (sharedStore.getState().folded) window.toggleFold?.()
}

export function saveBeforeClosing(planner = plannerStore): () => void {
  const stop = busListen(({ type, from }) => {
    if (type === 'window.closing' && from === 'host') void closePlannerWindow(planner)
  })
  // In a browser, or when the computer shuts down, nobody waits.
  const save = () => planner.saveWithoutWaiting()
  addEventListener('pagehide', save)
  // What could not be saved is tried again when the person turns to something else.
  const retry = () => void planner.saveNow()
  addEventListener('blur', retry)
  return () => {
    stop()
    removeEventListener('pagehide', save)
    removeEventListener('blur', retry)
  }
}
