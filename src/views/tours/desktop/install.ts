// The ways into the desktop's tour. The tour itself is loaded when one is taken.
import { getBridge } from '../../../bridge/current.ts'
import { THOUGHT_MS } from '../../../core/base/waits.ts'
import { tutorialTopicOr, type TutorialTopic } from '../../../core/tours/desktop/topics.ts'
import { clampPositionToBook, todayKey } from '../../../store/nav/moves.ts'
import { activePlanner, applyPosition, currentPos } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { busListen } from '../../../store/shared/bus.ts'
import { lockedNow } from '../../../store/shared/lock.ts'
import { tourPresence } from '../../../store/tours/presence.ts'
import { readTutorialFlags, tutorialsOff, writeTutorialFlags } from '../../../store/tours/tutorial-flags.ts'
import { isEditableTarget } from '../../../ui/input/focus.ts'
import { hasPressed } from '../../../ui/input/gate.ts'
import { isStillWriting } from '../../../ui/input/still-writing.ts'
import { isNobodys } from '../../../ui/input/type-ahead.ts'
import { anyDialogOpen } from '../../../ui/state/dialog-open.ts'
import { editStore, endEdit, goOnWriting, interruptedWriting } from '../../../ui/state/editing.ts'
import { pause, waitUntil } from '../../../ui/state/waiting.ts'
import { followLayoutChanges } from '../screen.ts'
import { hasOwnPlanner, inTurn, isBackAt, isOnShelf, openForTour, plannerOpenReady } from '../way-back.ts'

const HOLD_MS = 500
const MOST_HOLDS = 1200

const loaded = () => plannerStore.getState().status === 'ready'

/** For as long as the window lives. */
export function installPlannerTour(): void {
  followLayoutChanges()
  busListen(({ type, payload }) => {
    // The settings window is on its way out, and takes the focus with it.
    if (type === 'tour.start') setTimeout(start, 150, tutorialTopicOr((payload as { kind?: unknown } | null)?.kind))
    if (type === 'tour.openTutorials' && !tourPresence.getState().plannerTour)
      getBridge().shell.openSettings('tutorials')
  })
  addEventListener(
    'keydown',
    (event) => {
      if (event.key === 'Escape') asked = null
      if (event.key !== 'F1' || event.ctrlKey || event.altKey || event.metaKey) return
      event.preventDefault()
      if (!event.repeat && !lockedNow()) void start(event.shiftKey ? 'daily' : 'full')
    },
    // Fields on the paper keep their keys to themselves.
    { capture: true },
  )
  if (!getBridge().snap.active && !tutorialsOff()) void atLaunch()
}

/** The tour that still loads. Whoever presses Esc by then goes on with the page. */
let asked: object | null = null

async function start(topic: TutorialTopic): Promise<void> {
  const mine = (asked = {})
  const left = interruptedWriting()
  endEdit()
  if (!(await waitUntil(loaded, 15_000))) return
  const { startPlannerTour } = await import('./run.ts')
  if (asked === mine) await startPlannerTour(topic)
  if (left && isNobodys()) goOnWriting(left)
}

async function atLaunch(): Promise<void> {
  const { returnBook, tourDone } = await readTutorialFlags()
  if (returnBook !== null) await inTurn(() => returnAfterInterruption(returnBook))
  if (!tourDone) await offerOnce()
}

async function returnAfterInterruption(own: string): Promise<void> {
  await waitUntil(loaded, Infinity)
  const strandedInSample = () => activePlanner()?.isSample === true
  if (strandedInSample() && isOnShelf(own)) {
    // The tour's day is none that the person has asked for.
    const today = todayKey()
    const at = { ...currentPos(), day: today, week: today, front: null, slot: 0 }
    applyPosition(clampPositionToBook(at, activePlanner()))
    await openForTour(own)
  }
  if (isBackAt(own) || !strandedInSample()) writeTutorialFlags({ returnBook: null })
}

async function offerOnce(): Promise<void> {
  await waitUntil(loaded, Infinity)
  await pause(900)
  for (let holds = 0; holds < MOST_HOLDS; await pause(HOLD_MS)) {
    const { tourDone, onboardingOpen } = await readTutorialFlags()
    const { newsCardShown, partnerFlowBusy, plannerTour } = tourPresence.getState()
    if (tourDone || newsCardShown) return
    // The welcome may take as long as it likes.
    if (onboardingOpen) continue
    holds++
    const inTheWay = partnerFlowBusy || lockedNow() || anyDialogOpen() || plannerStore.getState().notices.length > 0
    if (inTheWay || !hasOwnPlanner() || !plannerOpenReady()) continue
    const [{ startPlannerTour }, { holdsWriting }] = await Promise.all([
      import('./run.ts'),
      import('../../../core/page-plan/written-planner.ts'),
    ])
    // It takes the page and the keys at once.
    if (hasPressed(THOUGHT_MS) || isStillWriting(THOUGHT_MS)) continue
    if (editStore.getState().key !== null || isEditableTarget(document.activeElement)) continue
    // At once: however it is left, it does not come back by itself.
    writeTutorialFlags({ tourDone: true })
    // Whoever has written in a planner of their own is at work there.
    const isAtWork = !activePlanner()?.isSample && holdsWriting(plannerStore.getState().data)
    if (!plannerTour && !isAtWork) await startPlannerTour('full', true)
    return
  }
}
