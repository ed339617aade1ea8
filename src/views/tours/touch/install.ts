// What a launch of the touch forms decides about the tour, and the wait for a good moment to offer it. The tour is loaded then.
import { fingerTurn } from '../../../book/turn/finger-turn.ts'
import { guideTourDecision, launchFlags } from '../../../core/tours/touch/flags.ts'
import { tourForced, tourQaActive } from '../../../core/tours/touch/qa.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { lockedNow } from '../../../store/shared/lock.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import {
  deviceFlagsStore,
  holdDeviceFlagWrites,
  loadDeviceFlags,
  setDeviceFlags,
} from '../../../store/tours/device-flags.ts'
import { tourPresence } from '../../../store/tours/presence.ts'
import { guideTourDisabled, tourQaParams } from '../../../store/tours/qa.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { anyDialogOpen } from '../../../ui/state/dialog-open.ts'
import { editStore } from '../../../ui/state/editing.ts'
import { pause, waitUntil } from '../../../ui/state/waiting.ts'
import { followLayoutChanges, screenSettled } from '../screen.ts'
import { hasOwnPlanner, inTurn, plannerOpenReady } from '../way-back.ts'
import { NOT_TOURING, restoreRailFold, returnFromGuideTour } from './leaving.ts'

const TICK_MS = 500
/** Ten minutes in sight. */
const MOST_TICKS = 1200

/**
 * Called anew at each use, because the flags may have changed across an await.
 */
const flags = deviceFlagsStore.getState

/** For as long as the window lives. */
export async function installGuideTour(): Promise<void> {
  const qa = tourQaParams()
  followLayoutChanges()
  // Comes before `settleLaunch`, which is the first here to set flags.
  holdDeviceFlagWrites(tourQaActive(qa))
  await Promise.all([loadDeviceFlags(), waitUntil(() => plannerStore.getState().status === 'ready', Infinity)])
  await settleLaunch()
  // Subscribed only after the launch is settled, so that the changes made there start no offer of
  // their own. Only the step into `due` or into a finished onboarding counts, not each later
  // change while it stays so.
  deviceFlagsStore.subscribe((now, before) => {
    if ((now.status === 'due' && before.status !== 'due') || (now.onboardingDone && !before.onboardingDone))
      void offer()
  })
  // Not awaited, as it may wait without end for a weekly view and would hold up the offer.
  if (qa.weekSwipe) void holdWeekHalfTurned(qa.weekSwipe === 'up' ? 1 : -1)
  await offer()
}

async function settleLaunch(): Promise<void> {
  const { reset, killed, news } = tourQaParams()
  if (reset) void setDeviceFlags({ ...NOT_TOURING, status: null, ret: null, version: null, weeklyHint: false })
  if (killed) void setDeviceFlags({ onboardingDone: true, status: 'running', step: killed })
  if (news) void setDeviceFlags({ onboardingDone: true, status: 'done', version: 1 })
  // Null means that nothing has been decided yet. A stored true or false is left alone.
  if (flags().onboardingDone === null) void setDeviceFlags(launchFlags(hasOwnPlanner()))
  const { ret } = flags()
  // A way back still stored at launch belongs to a tour that never returned, so it is gone now.
  // With `killed` it is kept.
  if (ret && !killed) await inTurn(() => returnFromGuideTour(ret))
  restoreRailFold()
  deviceFlagsStore.setState({ settled: true })
}

/**
 * The number of the newest offer. An older one sees after its next pause that its own number no
 * longer matches and ends, so two triggers do not show the tour twice.
 */
let offers = 0

async function offer(): Promise<void> {
  const mine = ++offers
  // Time with the window hidden does not count towards the limit, though the loop keeps pausing
  // and asking.
  for (let ticks = 0; ticks < MOST_TICKS; ticks += document.hidden ? 0 : 1) {
    await pause(TICK_MS)
    // What is owed is worked out at each tick: null ends the offer for good, while `wait` or a bad
    // moment only goes round again.
    const action = mine === offers ? owedNow() : null
    if (action === null) return
    if (action === 'wait' || !canShowGuideNow()) continue
    const tour = await import('./run.ts')
    if (action === 'resume') return tour.askGuideResume()
    return action === 'intro' || action === 'news'
      ? tour.showGuideIntro(action === 'news')
      : tour.startGuideTour({ from: action })
  }
}

/**
 * The order matters: a forced tour passes over the stored flags, then come the reasons to stop,
 * and last those that may pass and so answer `wait`.
 */
function owedNow() {
  const qa = tourQaParams()
  if (tourForced(qa)) return qa.tour === 'force' ? 'intro' : qa.tour
  if (guideTourDisabled() || (qa.firstRunStep && !qa.news && !qa.killed) || !flags().onboardingDone) return null
  if (!hasOwnPlanner() || tourPresence.getState().guidePhase !== 'idle') return 'wait'
  const { action, status } = guideTourDecision(flags(), true)
  // Written only when it differs from what is stored, since this runs at each tick.
  if (status === 'skipped' && flags().status !== status) void setDeviceFlags({ ...NOT_TOURING, status })
  return tourPresence.getState().newsCardShown ? null : action
}

/**
 * `screenSettled` stands last so that the running animations are looked through only when all else
 * allows the tour.
 */
function canShowGuideNow(): boolean {
  const { guidePhase, partnerFlowBusy } = tourPresence.getState()
  const writing = editStore.getState().key !== null || deviceStore.getState().keyboard.visible
  const covered =
    document.hidden || lockedNow() || partnerFlowBusy || anyDialogOpen() || plannerStore.getState().notices.length > 0
  return guidePhase === 'idle' && !writing && !covered && plannerOpenReady() && screenSettled()
}

async function holdWeekHalfTurned(step: 1 | -1): Promise<void> {
  for (let tries = 0; tries < 20; tries++) {
    await waitUntil(() => sharedStore.getState().kind === 'weekly', Infinity)
    await pause(1200)
    // An unsettled screen or a missing finger turn counts as busy and is tried again, up to 20
    // times. After `ok` the page is moved to 0.4 and not released here, which leaves it partly
    // turned.
    const answer = (screenSettled() && fingerTurn()?.begin(step)) || 'busy'
    if (answer === 'ok') fingerTurn()!.move(0.4)
    if (answer !== 'busy') return
  }
}
