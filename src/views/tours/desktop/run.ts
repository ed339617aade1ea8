// A tour of the desktop from its start to the person's return.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../../bridge/current.ts'
import { isSameMonth } from '../../../core/calendar/months.ts'
import { periodOf } from '../../../core/calendar/period.ts'
import { hasOldMemos } from '../../../core/links/day-links.ts'
import { listPads } from '../../../core/pads/records.ts'
import { sampleTourDays } from '../../../core/tours/days.ts'
import { tourKeyAction } from '../../../core/tours/desktop/keys.ts'
import {
  type PlannerTourStep,
  type TourContext,
  type TourScene,
  tourSceneKind,
  tutorialSteps,
} from '../../../core/tours/desktop/steps.ts'
import {
  PALETTE_FRAMES_MSG,
  type PaletteFrames,
  topicUsesSample,
  type TutorialTopic,
} from '../../../core/tours/desktop/topics.ts'
import { tourText } from '../../../core/tours/desktop/texts.ts'
import type { TourReturn } from '../../../core/tours/way-back.ts'
import { usageStage } from '../../../core/usage/usage.ts'
import { taskFitMode } from '../../../store/device/task-fit.ts'
import { weekStart } from '../../../store/device/week-start.ts'
import { clampPositionToBook, todayKey } from '../../../store/nav/moves.ts'
import { activePlanner, currentPos } from '../../../store/nav/nav-store.ts'
import { openDay, openMonth, openWeek, showFront } from '../../../store/nav/open.ts'
import { bookRange, clampWeekToBook } from '../../../store/nav/position.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { busListen } from '../../../store/shared/bus.ts'
import { lockedNow } from '../../../store/shared/lock.ts'
import { setSharedStore, sharedStore } from '../../../store/shared/view-state.ts'
import { paletteFramesStore } from '../../../store/tours/palette.ts'
import { tourPresence } from '../../../store/tours/presence.ts'
import { readTutorialFlags, writeTutorialFlags } from '../../../store/tours/tutorial-flags.ts'
import { isComposing } from '../../../ui/input/composition.ts'
import { isEditableTarget } from '../../../ui/input/focus.ts'
import { bringPages, yieldToWords } from '../../../ui/input/gate.ts'
import { coverPlaces, keepFromPage } from '../../../ui/input/still-writing.ts'
import { typesAhead } from '../../../ui/input/type-ahead.ts'
import { anyDialogOpen } from '../../../ui/state/dialog-open.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { getTimetableClock } from '../../../ui/state/timetable-clock.ts'
import { waitUntil } from '../../../ui/state/waiting.ts'
import { holdOnePage } from '../../main/spread/spread-hold.ts'
import { pagesAtRest, screenSettled } from '../screen.ts'
import {
  clearForTour,
  currentReturn,
  goBackTo,
  inTurn,
  isBackAt,
  onStrayPlanner,
  openBookId,
  openForTour,
  plannerOpenReady,
  sampleBook,
} from '../way-back.ts'

/**
 * The longest that a step waits for its page. After that it is shown anyway, with a warning in the
 * console.
 */
const ARRIVAL_MS = 8000

interface PlannerTourState {
  readonly topic: TutorialTopic
  /** None while the tour is being prepared, and on the way back. */
  readonly steps: readonly PlannerTourStep[]
  /**
   * Position in `steps`, counted from 0. It stays 0 while there are none.
   */
  readonly index: number
  /** The step's page is shown, and at rest. */
  readonly arrived: boolean
  /** The ids of the pads that were stuck on meanwhile, while the person is asked about them. */
  readonly practiceAsk: readonly string[] | null
}

/**
 * The store merges what it is given, so setting or spreading this whole object is what clears the
 * leftovers of an earlier step.
 */
const idle: PlannerTourState = { topic: 'full', steps: [], index: 0, arrived: false, practiceAsk: null }
export const plannerTourStore = createStore<PlannerTourState>(() => idle)

interface Run {
  readonly context: TourContext
  /**
   * Called together by `endPlannerTour`, before the next planner is opened for the return.
   */
  readonly stops: (() => void)[]
}

/** From the request for a tour to its end. */
let wanted: object | null = null
/**
 * Set while steps are shown, and null during the preparation, the question and the return.
 * `endPlannerTour` tells by it whether there is something to close or merely a request to
 * withdraw.
 */
let run: Run | null = null
/** Rises with each step and at the end: a wait for an earlier one gives up. */
let generation = 0
/**
 * Set while the question about the pads is open. Until it is answered, no tour can start and the
 * tour's own keys are off.
 */
let answerAsk: ((keep: boolean) => void) | null = null

/** One that was only `offered` gives way to whoever writes on the page that it covers. */
export async function startPlannerTour(topic: TutorialTopic, offered = false): Promise<void> {
  // A tour on its way back does not stand in the way: `wanted` is null by then, and `inTurn` lets
  // the new one wait until the old one has finished.
  if (wanted || answerAsk || lockedNow()) return
  // A fresh object serves as a token. Ending the tour clears `wanted` and a later request replaces
  // it, so after each wait a comparison with `mine` shows whether this tour is still meant.
  const mine = (wanted = {})
  let isSeen = false
  await inTurn(async () => {
    let letGo = () => {}
    let isOver = false
    // The page looks as if one could write on it: a press there, and the words after it, wait until the person's own is back.
    const stops = [
      plannerTourStore.subscribe(({ arrived }) => void (isSeen ||= arrived)),
      bringPages({
        // True once the tour is over, and for an offered tour also until its first step has been
        // seen. A tour that the person asked for does not count as giving the page back before its
        // end.
        isComing: () => isOver || (offered && !isSeen),
        hurry: () => isOver || endPlannerTour(),
        givesWay: true,
      }),
      offered ? yieldToWords(() => void (isSeen = false)) : () => {},
    ]
    // Null means that there is nothing to return to: either the tour gave up before it changed
    // anything, or another planner is to stay open.
    let back: TourReturn | null = null
    try {
      letGo = holdWindow()
      // Ends early when the request is withdrawn. The result is not used, so a window that has not
      // settled after 4 seconds gets its tour all the same.
      await waitUntil(() => wanted !== mine || screenSettled(), 4000)
      if (wanted !== mine || anyDialogOpen() || !(plannerOpenReady() || sampleBook())) return
      // Has to be read before `openSample`, which changes the very position it describes.
      back = currentReturn()
      // Asked of the person's own planner while it is still open, and added to the context below,
      // which by then may describe the sample.
      const oldMemos = !activePlanner()?.isSample && hasOldMemos(plannerStore.getState().data)
      if (topicUsesSample(topic)) await openSample(back)
      if (wanted !== mine || !plannerOpenReady()) return
      const context = { ...(await contextFor(topic, back)), hasOldMemos: oldMemos }
      // 'stayed' drops the way back, so that the planner which ended the tour is not replaced in
      // turn.
      if (wanted === mine && (await walk(topic, context)) === 'stayed') back = null
    } catch (error) {
      console.error('[tour] it could not go on', error)
    } finally {
      // From here on a press waits for the own page. The request is freed before the return, which
      // lets another tour queue up meanwhile. If one already has, `wanted` is no longer `mine` and
      // must be left alone.
      isOver = true
      if (wanted === mine) wanted = null
      try {
        if (back) await goBackTo(back)
        // The note is cleared once the person is back at their planner, or, without a way back,
        // when the open planner is not the sample. In other cases it stays on the disk.
        if (back ? isBackAt(back.book) : !activePlanner()?.isSample) writeTutorialFlags({ returnBook: null })
      } finally {
        // Let go last, even if the return fails, so that the window stays held while the planners
        // change.
        letGo()
        for (const stop of stops) stop()
      }
    }
  }).catch((error: unknown) => console.error('[tour] the way back failed', error))
}

/** One page, unfolded, with nothing over it and no key or wheel reaching it. Answers what lets go. */
function holdWindow(): () => void {
  const { shell, window: own } = getBridge()
  shell.focusMain()
  if (sharedStore.getState().folded) own.toggleFold?.()
  clearForTour()
  const letTwoPages = holdOnePage()
  const listening = new AbortController()
  const early = { capture: true, signal: listening.signal }
  // Early means in the capture phase on the window. Both listeners hang on one signal, and a
  // single abort takes them off.
  addEventListener('keydown', onKey, early)
  addEventListener('wheel', (event) => event.stopImmediatePropagation(), early)
  // Whoever ends the tour may write next.
  const uncover = coverPlaces(() => tourText('endToWrite'))
  tourPresence.setState({ plannerTour: true })
  return () => {
    listening.abort()
    uncover()
    letTwoPages()
    tourPresence.setState({ plannerTour: false })
  }
}

async function openSample({ book }: TourReturn): Promise<void> {
  const sample = sampleBook()
  // No sample, or already in it: nothing is opened and no way back is noted, and the tour runs
  // over what is there.
  if (!sample || sample.id === book) return
  writeTutorialFlags({ returnBook: book })
  // Answered once the way back is on the disk.
  await readTutorialFlags()
  await openForTour(sample.id)
}

async function contextFor(topic: TutorialTopic, back: TourReturn): Promise<TourContext> {
  const board = await getBridge()
    .deskpads?.settingsGet()
    .catch(() => null)
  // The caller has checked that a planner is open before it asks for the context.
  const book = activePlanner()!
  // Goes by the planner that is really open. If the sample could not be opened, the tour describes
  // the person's own pages.
  const usesSample = topicUsesSample(topic) && book.isSample === true
  // The page that the person was on, if it belongs to this planner and was not a front page. From
  // a weekly page the tour keeps that week but shows today as its day; from a daily page it takes
  // that day for both.
  const shown = back.front === null && back.book === book.id ? back.kind : null
  const ownDay = shown === 'daily' ? back.day : todayKey()
  const { day, week } = usesSample
    ? sampleTourDays(periodOf(book), todayKey(), weekStart(), plannerStore.getState().data.days)
    : { day: ownDay, week: shown === 'weekly' ? back.week : ownDay }
  return {
    // A hidden day has no page: its neighbour is shown.
    day: clampPositionToBook({ kind: 'daily', day, week, front: null }, book).day,
    week: clampWeekToBook(week, bookRange(book)),
    weekStart: weekStart(),
    usesSample,
    planner: { data: plannerStore.getState().data, book, taskFit: taskFitMode() },
    clock: getTimetableClock(),
    ...(board && { padKey: board.shortcut }),
  }
}

/**
 * Resolves the promise in `walk`. `endPlannerTour` calls it with the way in which the tour ended.
 */
let finishWalk: ((how: 'back' | 'stayed') => void) | null = null

/** Ends with the tour and its question. "stayed": something else has opened a planner, which is to stay open. */
async function walk(topic: TutorialTopic, context: TourContext): Promise<'back' | 'stayed'> {
  const steps = tutorialSteps(topic, context)
  // Left before `run` is set and anything is reported, so there is nothing to close.
  if (!steps.length) return 'back'
  const practice = new Set<string>()
  const stops = [onStrayPlanner(() => endPlannerTour('skip', 'stayed')), busListen(hear), notePracticePads(practice)]
  run = { context, stops }
  usageStage('tour', 'start')
  // The steps go into the store first, because `goToStep` reads them there, and it needs `run` as
  // well. If the first step throws, the promise rejects with `run` still set, and the closing call
  // cleans up. After an ordinary end `run` is null and that call is skipped.
  const how = await new Promise<'back' | 'stayed'>((ended) => {
    finishWalk = ended
    plannerTourStore.setState({ ...idle, topic, steps })
    goToStep(0)
  }).finally(() => run && endPlannerTour())
  // The pads lie in the planner that is open now, so they are asked about before the return. After
  // 'stayed' another planner is open and the question is left out.
  if (how === 'back') await askAboutPractice(practice)
  return how
}

/** Only what this device's own edits have made: a pad that arrives from another device meanwhile is no practice. */
const notePracticePads = (made: Set<string>) =>
  plannerStore.subscribeLocalEdits((before, after) => {
    if (listPads(before) === listPads(after)) return
    // Compared by id: a pad that was there before and is moved or rewritten is not taken for a new
    // one.
    const known = new Set(listPads(before).map(({ id }) => id))
    for (const { id } of listPads(after)) if (!known.has(id)) made.add(id)
  })

async function askAboutPractice(made: ReadonlySet<string>): Promise<void> {
  const book = openBookId()
  // Read anew at each call, so a pad that was deleted during the tour is neither counted nor
  // removed again.
  const pads = () => listPads(plannerStore.getState().data).filter(({ id }) => made.has(id))
  if (!book || !pads().length) return
  plannerTourStore.setState({ practiceAsk: pads().map(({ id }) => id) })
  const keep = await new Promise<boolean>((answered) => (answerAsk = answered))
  answerAsk = null
  plannerTourStore.setState(idle)
  // One group makes one step of undo for all the pads. The list is complete before the first
  // removal, so the loop does not run over a changing one.
  if (!keep)
    plannerStore.inHistoryGroup(null, () => pads().forEach(({ ns, id }) => plannerStore.pads.remove(book, ns, id)))
}

/**
 * Does nothing when no question is open, or when it has been answered and cleared.
 */
export const answerPracticeAsk = (keep: boolean): void => answerAsk?.(keep)

const currentStep = (): PlannerTourStep | undefined =>
  plannerTourStore.getState().steps[plannerTourStore.getState().index]

/**
 * Shows the step at once and marks it as arrived when its page is there and at rest. It changes
 * the store now and finishes later, so a quick second call must overrule the first.
 */
function goToStep(index: number): void {
  const step = plannerTourStore.getState().steps[index]!
  const { context } = run!
  // A newer step or the end raises `generation`. The older wait then answers true to stop itself,
  // and its result is thrown away below.
  const mine = ++generation
  const there = () => sceneShown(step.scene, context) && screenSettled()
  const show = (arrived: boolean) => {
    plannerTourStore.setState({ index, arrived })
    tellPalette(step)
  }
  endEdit()
  show(there())
  // Makes the first comparison infinite, so the page is asked for at the first check that finds
  // the pages at rest. That sets `askedAt` to 1, and it is asked for again when `tries` is 14, as
  // 14 - 1 is the first difference over 12. Checks during a movement are not counted.
  let askedAt = -Infinity
  let tries = 0
  const arrives = () => {
    if (mine !== generation || there()) return true
    if (pagesAtRest() && !sceneShown(step.scene, context) && ++tries - askedAt > 12) {
      askedAt = tries
      showScene(step.scene, context)
    }
    return false
  }
  waitUntil(arrives, ARRIVAL_MS).then(
    (inTime) => {
      // A page that never comes to rest does not stop the tour, whereas an error while it is being
      // opened ends it.
      if (!inTime) console.warn(`[tour] ${step.id} is shown without its page having come to rest`)
      if (mine === generation) show(true)
    },
    (error: unknown) => {
      console.error('[tour] a page could not be shown', error)
      endPlannerTour()
    },
  )
}

/**
 * Decides both whether a step has arrived and whether its page must be asked for again, so it has
 * to agree with what `showScene` opens.
 */
function sceneShown(scene: TourScene, { day, week }: TourContext): boolean {
  const at = currentPos()
  if (at.kind !== tourSceneKind(scene)) return false
  if (scene === 'cover' || scene === 'motto') return at.front === scene
  if (at.front !== null || at.slot) return false
  // A month matches by any day in it: with the tour's day on the 20th, a position on the 3rd of
  // that month will do. Day and week have to match exactly.
  return scene === 'day' ? at.day === day : scene === 'week' ? at.week === week : isSameMonth(at.day, day)
}

function showScene(scene: TourScene, { day, week }: TourContext): void {
  if (scene === 'day') openDay(day)
  else if (scene === 'week') openWeek(week)
  else if (scene === 'home') openMonth(day)
  else showFront(scene, 'daily')
}

/**
 * Passes the running step to the palette through the shared store, and null takes it back. It
 * reads `index` and `arrived` from the tour's store, so that has to be updated first.
 */
function tellPalette(step: PlannerTourStep | null): void {
  const { ext } = sharedStore.getState()
  const { index, arrived } = plannerTourStore.getState()
  // Until then whoever presses a button there means it.
  const tour = step && { running: arrived || index > 0, glow: step.glow ?? [] }
  // Sent only when something differs. At index 2, before and after the arrival, `running` is true
  // both times, and the second call writes nothing.
  if (JSON.stringify(tour) !== JSON.stringify(ext.tour))
    setSharedStore({ ext: { tour, paletteForceOpen: step !== null } })
}

function move(by: 1 | -1, byHotKey = false): void {
  const { steps, index } = plannerTourStore.getState()
  // Back from the first step does nothing, and neither does a call without a tour.
  if (!run || index + by < 0) return
  // The board asks the same when it closes.
  if (steps[index]!.aboutHotKey && !byHotKey) getBridge().deskpads?.askKeepAlive()
  // With 5 steps, going on from index 4 gives 5, the length, and ends the tour as done.
  if (index + by === steps.length) return endPlannerTour('done')
  if (by === 1) usageStage('tour', 'step')
  goToStep(index + by)
}

/**
 * Takes no argument, so a click event that is passed along cannot end up as `byHotKey`.
 */
export const nextTourStep = (): void => move(1)
export const backTourStep = (): void => move(-1)

export function endPlannerTour(counted: 'skip' | 'done' = 'skip', how: 'back' | 'stayed' = 'back'): void {
  // One that is still being prepared then goes no further.
  if (!run) return void (wanted = null)
  usageStage('tour', counted)
  // What could end or change the tour is silenced first. `run` is then null, so a second call
  // finds nothing to close, and raising `generation` stops a step that is still waiting.
  for (const stop of run.stops) stop()
  run = wanted = null
  generation++
  endEdit()
  tellPalette(null)
  paletteFramesStore.setState({ palette: null })
  plannerTourStore.setState(idle)
  // Comes last, so whoever waits for the tour goes on with the store already idle, and the
  // question can then be put into it.
  finishWalk?.(how)
}

function hear({ type, payload }: { type: string; payload?: unknown }): void {
  // Heeded only at a step that waits for the key. Moving on comes before the board opens, and
  // `byHotKey` keeps the question about staying alive from being asked here.
  if (type === 'tour.hotkey' && currentStep()?.waitsForHotKey) {
    move(1, true)
    getBridge().deskpads?.openBoard()
  }
  // Messages of other types pass through here too. The payload is used only when the type fits and
  // it carries frames.
  const palette = payload as PaletteFrames | null | undefined
  if (type === PALETTE_FRAMES_MSG && palette?.frames) paletteFramesStore.setState({ palette })
}

/**
 * Listens from the preparation to the end of the return. Outside the steps there is no current
 * step, so `interactive` is false then.
 */
function onKey(event: KeyboardEvent): void {
  // The lock and questions lie over the tour, and have keys of their own. So has a press that waits for its page.
  if (answerAsk || lockedNow() || anyDialogOpen() || typesAhead()) return
  const { key, ctrlKey, metaKey, altKey, repeat } = event
  const action = tourKeyAction({
    key,
    ctrlKey,
    metaKey,
    altKey,
    repeat,
    composing: isComposing(event),
    typing: isEditableTarget(document.activeElement),
    interactive: currentStep()?.interactive === true,
  })
  // 'pass' leaves the event to the page untouched. With any other answer the page does not get it,
  // whether or not a branch below acts on it.
  if (action === 'pass') return
  keepFromPage(event)
  if (action === 'next') nextTourStep()
  else if (action === 'back') backTourStep()
  else if (action === 'end') endPlannerTour()
  else if (action === 'blur') endEdit()
}
