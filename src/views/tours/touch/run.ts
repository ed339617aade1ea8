// The touch tour from its offer to the person's return.
import { getBridge } from '../../../bridge/current.ts'
import { activePaperCamera } from '../../../devices/phone/camera/paper-camera.ts'
import { GUIDE_TOUR_VERSION, guideEndSetsVersion, guideEndStatus } from '../../../core/tours/touch/flags.ts'
import { type GuidePart, isNewsStep, resumeIndex } from '../../../core/tours/touch/ids.ts'
import { guideTourSteps, paintPracticeRow } from '../../../core/tours/touch/steps.ts'
import { guideText } from '../../../core/tours/touch/texts.ts'
import type { TourReturn } from '../../../core/tours/way-back.ts'
import { activePlanner } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { setSharedStore, sharedStore } from '../../../store/shared/view-state.ts'
import { deviceFlagsStore, setDeviceFlags } from '../../../store/tours/device-flags.ts'
import { tourQaParams } from '../../../store/tours/qa.ts'
import { notifyBackTargets, registerBackTarget } from '../../../ui/input/back-targets.ts'
import { isEditableTarget } from '../../../ui/input/focus.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { showToast } from '../../../ui/overlays/toast.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { anyDialogOpen } from '../../../ui/state/dialog-open.ts'
import { editStore, endEdit } from '../../../ui/state/editing.ts'
import { overlayStore } from '../../../ui/state/overlay-requests.ts'
import { openSheet } from '../../../ui/state/phone-ui.ts'
import { pause } from '../../../ui/state/waiting.ts'
import {
  clearForTour,
  currentReturn,
  inTurn,
  isBackAt,
  onStrayPlanner,
  openForTour,
  plannerOpenReady,
  sampleBook,
} from '../way-back.ts'
import { NOT_TOURING, restoreRailFold, returnFromGuideTour } from './leaving.ts'
import { watchPractice } from './practice.ts'
import { type GuidePlaces, guidePlaces, prepareGuideScene } from './scenes.ts'
import { guideIdle, guideTourContext, guideTourForm, guideTourStore } from './state.ts'

const { getState: now, setState: set } = guideTourStore
const flags = deviceFlagsStore.getState

/**
 * Held from the start of a tour until endGuideTour. Its identity is the check: startGuideTour
 * compares `run` with its own object after its waits, so a start whose tour has ended in the
 * meantime writes nothing more.
 */
interface Run {
  readonly replay: boolean
  readonly stops: (() => void)[]
  back?: TourReturn
  /** Once the tour's planner is open. */
  places?: GuidePlaces
}

/**
 * Set in startGuideTour before its first wait, so a second start returns at once, and cleared
 * first of all in endGuideTour, so a second end does nothing.
 */
let run: Run | null = null
/** Rises whenever a step is left: what was being prepared or watched for it gives up. */
let token = 0
/**
 * Not reset after use: practiceDone and the goToGuideStep that follows both call the same
 * function, so it has to bear being called twice.
 */
let stopWatching = () => {}

/**
 * Callers that go on to wait keep the returned number and compare it afterwards. If a step is
 * being prepared under 5 and the tour is skipped, the token becomes 6, `5 === token` fails and the
 * preparation stops.
 */
function leaveStep(): number {
  stopWatching()
  return ++token
}

// The cards

export function showGuideIntro(news = false): void {
  if (now().phase === 'idle')
    set({ phase: 'intro', wish: { ...guideIdle.wish, news, sample: sampleBook() !== undefined } })
}

export function declineGuideIntro(): void {
  const { phase, wish } = now()
  if (phase !== 'intro') return
  set(guideIdle)
  tellSkipped()
  // Turning down the news only notes the version; the status from an earlier tour stays as it is.
  void setDeviceFlags({ version: GUIDE_TOUR_VERSION, ...(!wish.news && { ...NOT_TOURING, status: 'skipped' }) })
}

const tellSkipped = () => showToast(guideText('skipped'), { glyph: 'mapFill' })

export function askGuideResume(): void {
  // Counted when asked, whatever the answer; a counted start puts it back to 0.
  void setDeviceFlags({ resumeAsks: flags().resumeAsks + 1 })
  set({ ...guideIdle, phase: 'resume' })
}

export const continueGuideTour = (): Promise<void> => startGuideTour({ from: flags().step })

/** The question comes again at a later launch. */
export function dismissResume(): void {
  if (now().phase === 'resume') set(guideIdle)
}

export function stopGuideTour(): void {
  dismissResume()
  void setDeviceFlags({ ...NOT_TOURING, status: 'skipped' })
}

// The run

export async function replayGuideTour(part: GuidePart = 'full'): Promise<void> {
  if (run) return
  overlayStore.getState().closeSettings()
  await pause(450)
  // The check of `run` above is made before the wait; startGuideTour makes it again, since another
  // tour may have begun meanwhile.
  await startGuideTour({ part, replay: true })
}

interface StartOptions {
  readonly news?: boolean
  readonly part?: GuidePart
  /** The id of a step. */
  readonly from?: string | null
  readonly replay?: boolean
}

export async function startGuideTour({
  news = false,
  part = 'full',
  from,
  replay = false,
}: StartOptions = {}): Promise<void> {
  if (run || !plannerOpenReady()) return
  // The run is claimed and the state set to settling before the queue is joined, so touches are
  // held off even while an earlier return is still under way.
  const mine: Run = (run = { replay, stops: [] })
  clearForTour()
  openSheet(null)
  set({ ...guideIdle, phase: 'running', settling: true, wish: { ...guideIdle.wish, news, part } })
  await inTurn(async () => {
    if (run !== mine) return
    // Read only when its turn has come: earlier in the queue the sample could still be open and
    // would be noted as the person's own planner.
    const back = (mine.back = currentReturn())
    const counted = !replay && {
      version: GUIDE_TOUR_VERSION,
      resumeAsks: 0,
      ...(!news && { status: 'running' as const }),
    }
    // Waited for before the sample opens, so the way back is handed to the device flags while the
    // person's planner is still the open one. A replay stores nothing else, and a news tour leaves
    // the status alone.
    await setDeviceFlags({ ret: back, ...counted })
    const sample = news ? undefined : sampleBook()
    // False when there is no sample or it did not open; the tour then runs in the planner that is
    // open.
    const usesSample = sample !== undefined && run === mine && (await openForTour(sample.id))
    const screenReader =
      (await getBridge()
        .accessibility?.screenReader()
        .catch(() => false)) ?? false
    // An end during the waits has already called the stops it found, so one added after it would
    // never be called.
    if (run !== mine) return
    if (guideTourForm() === 'tabletRail' && sharedStore.getState().paletteCollapsed) {
      void setDeviceFlags({ railFolded: true })
      setSharedStore({ paletteCollapsed: false })
    }
    mine.places = guidePlaces(back, usesSample)
    // Subscribed only after the sample has opened. A planner opened by something else ends the
    // tour without a return, so that it stays in view.
    mine.stops.push(
      onStrayPlanner(() => void endGuideTour('skipped', false)),
      followForm(),
      ...followApp(back),
    )
    const wish = { part, news, screenReader, sample: usesSample }
    const steps = guideTourSteps(guideTourContext(wish))
    set({ wish, steps, paintRow: paintPracticeRow(plannerStore.getState().day(mine.places.practice).slots) })
    // Not awaited: preparing a scene queues its own change of planner in inTurn, and waiting for
    // it here would hold up the very queue it needs.
    void goToGuideStep(resumeIndex(steps, from))
  }).catch(giveUp)
}

export function giveUp(error: unknown): void {
  console.error('[tour] it could not go on', error)
  void endGuideTour('skipped')
}

/** For the device and the planner as they are now, at the same step or the next that there is. */
function rebuildSteps(index: number): void {
  const { wish, steps } = now()
  const step = steps[index]
  // Where the sample did not open again nobody is asked to paint or write.
  const sample = wish.sample && (now().settling || step?.scene === 'mine' || activePlanner()?.isSample === true)
  // Only this list is built with the narrowed `sample`; the stored wish keeps its value, so a
  // later rebuild decides afresh.
  const rebuilt = guideTourSteps({ ...guideTourContext(wish), sample })
  // Found again by id, since steps that come or go earlier in the list would shift a bare index.
  set({ steps: rebuilt, index: resumeIndex(rebuilt, step?.id) })
}

async function goToGuideStep(index: number): Promise<void> {
  const mine = leaveStep()
  set({ phase: 'running', settling: true, done: false })
  rebuildSteps(index)
  // A function, not a value: the list is rebuilt once more after the scene is ready, and the step
  // may then be another one.
  const current = () => now().steps[now().index]!
  if (!current()) return endGuideTour('finished')
  // The stored id is what continueGuideTour starts from; replays and news tours leave it
  // untouched. Reaching `weekly.flip` also marks the hint of WeekSwipeHint as given.
  void setDeviceFlags({
    ...(!run!.replay && !now().wish.news && { step: current().id }),
    ...(current().id === 'weekly.flip' && { weeklyHint: true }),
  })
  try {
    await prepareGuideScene(current(), run!.places!, now().paintRow, () => mine === token)
    if (mine !== token) return
    set({ settling: false })
    // With settling now false, the sample's steps stay only if the sample is really open or the
    // step plays in the person's own planner.
    rebuildSteps(now().index)
    stopWatching = watchPractice(current(), () => mine === token && practiceDone())
  } catch (error) {
    giveUp(error)
  }
}

function practiceDone(): void {
  // Ends the watching first, so one practice is not counted twice. The new token also guards the
  // timer: pressing on before it fires makes it do nothing.
  const mine = leaveStep()
  hapticFeedback.success()
  set({ done: true })
  setTimeout(() => mine === token && nextGuideStep(), tourQaParams().still ? 120 : 700)
}

export function nextGuideStep(): void {
  const { phase, index, steps } = now()
  if (phase === 'outro') return void endGuideTour('finished')
  // Until the start has filled in the places there is nothing to move on to, so an early press is
  // ignored.
  if (!run?.places) return
  // With five steps, index 3 leads on to 4, and index 4 leads to the outro, as 4 + 1 is not below
  // 5.
  if (index + 1 < steps.length) return void goToGuideStep(index + 1)
  leaveStep()
  set({ phase: 'outro', done: false, settling: false })
}

export function backGuideStep(): void {
  if (now().phase === 'running' && now().index > 0) void goToGuideStep(now().index - 1)
}

export const skipGuideTour = (): void => void endGuideTour('skipped')

export function openStepPane(): void {
  const { steps, index, settling } = now()
  const pane = steps[index]?.opens
  if (!pane || settling) return
  endEdit()
  hapticFeedback.tap()
  getBridge().shell.openSettings(pane)
}

/** Without `goBack` something else has opened a planner, which is to stay open. */
async function endGuideTour(how: 'finished' | 'skipped', goBack = true): Promise<void> {
  const ended = run
  if (!ended) return
  // Read before the state is reset below; the outcome depends on the phase and index at which the
  // tour was left.
  const { phase, wish, steps, index } = now()
  const { replay, stops } = ended
  run = null
  leaveStep()
  for (const stop of stops) stop()
  const firstNew = steps.findIndex(({ id }) => isNewsStep(id))
  // If the first news step is at index 4, leaving at 3 has not reached it, while leaving at 4 or
  // in the outro has. Without news steps findIndex gives -1 and the answer is false.
  const end = { how, replay, news: wish.news, reachedNew: firstNew >= 0 && (phase === 'outro' || index >= firstNew) }
  const { status } = flags()
  const tells = how === 'skipped' && !replay && !wish.news && status !== 'skipped'
  void setDeviceFlags({
    ...NOT_TOURING,
    status: guideEndStatus(end, status),
    ...(wish.part === 'full' && guideEndSetsVersion(end) && { version: GUIDE_TOUR_VERSION }),
  })
  // Until the person's page is back no touch may land on another.
  set({ ...guideIdle, phase: 'running', settling: true })
  // Queued behind any change of planner still under way, so the return is the last to decide which
  // one is open.
  await inTurn(async () => {
    activePaperCamera()?.go('page', { animate: false })
    await (goBack && ended.back ? returnFromGuideTour(ended.back) : setDeviceFlags({ ret: null }))
  }).finally(() => {
    // Runs even if the return failed, so the window does not stay blocked. A new tour may have
    // begun by then, and its state must not be set back to idle.
    restoreRailFold()
    if (run) return
    set(guideIdle)
    if (tells) tellSkipped()
  })
}

// The device

const followForm = () =>
  deviceStore.subscribe((device, before) => {
    // The same step is prepared again, since another form can have other steps and places; a
    // change of size within one form is left alone.
    if (now().phase === 'running' && guideTourForm(device) !== guideTourForm(before)) void goToGuideStep(now().index)
  })

/** A phone may end a program that is out of sight: the person's own planner is the one to be found then. */
function followApp({ book }: TourReturn): (() => void)[] {
  const { app } = getBridge()
  if (!app) return []
  let paused = false
  return [
    app.onPause(() => {
      // Nothing is borrowed then, so the step goes on undisturbed and `paused` stays false. Past
      // this line `book` is on the shelf and therefore not null.
      if (isBackAt(book)) return
      paused = true
      leaveStep()
      set({ settling: now().phase === 'running' })
      inTurn(() => openForTour(book!).then(plannerStore.saveNow)).catch(giveUp)
    }),
    app.onResume(() => {
      // Preparing the step opens the tour's planner again, queued behind the change made on
      // pausing. The outro needs no page and just stays.
      if (paused && now().phase === 'running') void goToGuideStep(now().index)
      paused = false
    }),
  ]
}

function onBack(): boolean {
  const { phase } = now()
  // The order counts: one press ends the writing and only the next one ends the tour. With a
  // dialog open the press is not taken here.
  if (editStore.getState().key !== null || isEditableTarget(document.activeElement)) endEdit()
  else if (anyDialogOpen()) return false
  else if (phase === 'intro') declineGuideIntro()
  else if (phase === 'resume') dismissResume()
  else skipGuideTour()
  return true
}

let stopBack: (() => void) | undefined
registerBackTarget(() => now().phase !== 'idle')
guideTourStore.subscribe(({ phase }, before) => {
  // Only crossing into or out of idle matters; going from intro to running keeps the handler that
  // is there.
  if ((phase === 'idle') === (before.phase === 'idle')) return
  stopBack?.()
  stopBack = phase === 'idle' ? undefined : getBridge().app?.onBack(onBack)
  notifyBackTargets()
})
