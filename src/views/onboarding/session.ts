// One run of the welcome: the page it is on, and what its buttons and the sync group make of that.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import { draftFields, type FirstRunDraft, firstRunDefaultDraft } from '../../core/first-run/draft.ts'
import * as steps from '../../core/first-run/steps.ts'
import type { FirstRunShelf, FirstRunState, FirstRunStep } from '../../core/first-run/steps.ts'
import type { SyncView } from '../../core/sync/view.ts'
import { isSyncOffered, syncViewStore } from '../../store/shared/sync-view.ts'
import { finishFirstRun } from '../../store/tours/tutorial-flags.ts'
import { requestCommand, sendCommand } from '../../ui/commands.ts'
import { openComposerSheet, type PlannerOrder } from '../../ui/state/composer.ts'
import type { WelcomeShelf } from './shelf.ts'

/**
 * How long a window that does not own the planners holds back its first step while the sync view
 * cannot yet tell about a group.
 */
const SYNC_KNOWN_WAIT_MS = 2500
/**
 * The longest that finishing is held up by a merge alone.
 */
const MERGE_WAIT_MS = 3500

export interface WelcomeActions {
  primary(): void
  back(): void
  skip(): void
  go(step: FirstRunStep | null): void
  close(): void
  setDraft(draft: FirstRunDraft): void
  composeAnother(): void
  /** Absent where nothing can be synced. */
  readonly join?: (() => void) | undefined
  leaveJoin(): void
  keepWaiting(): void
}

export type WelcomeSession = ReturnType<typeof createWelcome>

/**
 * Nothing runs until start is called: it subscribes to the planners and the sync view, and each
 * change goes through follow, which first sets the opening state and later notices a completed
 * join. Buttons change the state through move, so while the state is still null they have no step
 * to change.
 */
export function createWelcome(planners: WelcomeShelf, query: URLSearchParams) {
  const { tutorial } = getBridge()
  const store = createStore<{ state: FirstRunState | null; shelf: FirstRunShelf }>(() => ({
    state: null,
    shelf: { books: [], activeId: null },
  }))
  const view = syncViewStore.getState
  // What the window was told when it was opened. It stands in for the sync view for as long as
  // that does not know.
  const credentialsOnDisk = query.get('inGroup') === '1'
  /** A planner is being made, or the window handed over. */
  let busy = false
  // Kept apart from busy because finish itself waits for busy to clear.
  let finishing = false
  // An owner does not wait for sync: it begins as soon as its planners are read. The other kind of
  // window waits for the view or for the timer in start.
  let syncWaited = planners.owner

  // The one way to change a state that exists. A step that answers null or the very same object
  // leaves the store untouched, so subscribers are not told of nothing.
  function move(to: (state: FirstRunState, shelf: FirstRunShelf, now: number) => FirstRunState | null): void {
    const { state, shelf } = store.getState()
    const next = state && to(state, shelf, Date.now())
    if (next && next !== state) store.setState({ state: next })
  }

  function follow(): void {
    const shelf = planners.read()
    if (!shelf) return
    // The shelf is stored before any step runs, since move hands the steps the shelf it finds in
    // the store.
    store.setState({ shelf })
    if (!store.getState().state) return begin(shelf)
    const how = joinedBy(view())
    if (how && steps.firstRunJoining(store.getState().state!)) {
      // The state moves on before the command goes out, so that whatever the command changes in
      // the sync view meets a join already recorded.
      move((state, _, now) => steps.firstRunJoined(state, shelf, how, now))
      if (view().flow) sendCommand('sync.flow.close')
    }
    move(steps.firstRunStopWaiting)
  }

  function begin(shelf: FirstRunShelf): void {
    const { ready, available, known, inGroup, merging } = view()
    // Where sync is not available there is nothing more to learn, so that counts as known too.
    const isKnown = ready && (known || inGroup || merging || !available)
    // Leaves the state null; the next change, or the timer, comes back here through follow.
    if (!isKnown && !syncWaited) return
    const flags = {
      join: query.get('step') === 'join',
      first: query.get('first') === '1',
      inGroup: isKnown ? inGroup || merging : credentialsOnDisk,
    }
    store.setState({ state: steps.onboardingInitialState(shelf, flags, Date.now()) })
  }

  // Handed to the composer as its way to create. A second order during the first gets null, the
  // same answer as a failed one, and the state takes up a planner only when there is an id.
  async function make(order: PlannerOrder): Promise<string | null> {
    if (busy) return null
    busy = true
    const id = await planners.create(order).finally(() => (busy = false))
    if (id !== null) move((state) => steps.firstRunCreated(state, id))
    return id
  }

  async function compose(draft: FirstRunDraft): Promise<void> {
    if (busy || finishing) return
    busy = true
    // busy must be cleared before the sheet opens, because make refuses every order while it is
    // set.
    await planners.prepare().finally(() => (busy = false))
    openComposerSheet({ mode: 'create', firstRun: true, draft: draftFields(draft), make })
  }

  /** Syncing is the planner window's: the host opens one, and loads this window anew. */
  async function handOver(): Promise<void> {
    busy = true
    await planners.prepare()
    // After a successful handover busy stays set, so that this window makes no further planner. If
    // saving or the handover fails it is cleared, and the buttons work again.
    busy = (await planners.save()) && (await tutorial!.handOver().catch(() => false))
  }

  async function finish(forPartnerLink = false): Promise<void> {
    if (finishing) return
    finishing = true
    // An owner's planners have to be loaded before the shelf is read below, or read would answer
    // null.
    if (planners.owner) await planners.prepare()
    const until = Date.now() + MERGE_WAIT_MS
    // Looks again every 50 ms. A planner in the making is waited for without a limit, a merge only
    // until 3.5 seconds have passed.
    while (busy || (steps.firstRunMerging(view()) && Date.now() < until))
      await new Promise((later) => setTimeout(later, 50))
    // Read after the wait, so that a planner made or merged in meanwhile counts.
    const shelf = planners.read()
    const { inGroup, known, flow } = view()
    const group = {
      inGroup: inGroup || (!known && credentialsOnDisk),
      merging: steps.firstRunMerging(view()) || joinedBy(view()) === 'join',
    }
    const mode = shelf ? steps.firstRunFinishMode(shelf, group) : 'finish'
    // Makes a default planner where the mode asks for one, unless the window closes for a partner
    // link. An open sync flow is closed first, and that is awaited.
    if (mode === 'default' && !forPartnerLink) {
      if (flow) await requestCommand('sync.flow.close')
      await planners.create(firstRunDefaultDraft(new Date()))
    }
    // If saving fails, finishFirstRun is not called. finishing stays set only when both succeed;
    // otherwise it is released, so that finishing can be tried again.
    finishing = (await planners.save()) && (await finishFirstRun({ open: mode !== 'wait' }))
  }

  // Whether join exists is settled once, when the session is created. In an owner's window it
  // hands over; elsewhere it only moves to the join step.
  const actions: WelcomeActions = {
    primary() {
      const { state } = store.getState()
      const action = state && steps.firstRunNextAction(state, Date.now())
      if (action?.type === 'go') actions.go(action.to)
      else if (action?.type === 'create') void compose(state!.draft)
      else if (action?.type === 'newPlanner') move(steps.firstRunNewDraft)
      else if (action) void finish()
    },
    back() {
      const { state, shelf } = store.getState()
      const action = state && steps.firstRunBackAction(state, shelf, steps.firstRunMerging(view()))
      if (action?.type === 'go') actions.go(action.to)
      else if (action?.type === 'leaveJoin') actions.leaveJoin()
      else if (action) move((before) => ({ ...before, plannerMode: 'existing' }))
    },
    go: (step) => move((state, shelf) => steps.firstRunGoTo(state, shelf, step)),
    skip: () => actions.go('ready'),
    close: () => void finish(),
    setDraft: (draft) => move((state) => ({ ...state, draft })),
    composeAnother: () => move(steps.firstRunCreateAnother),
    keepWaiting: () => move((state, _, now) => steps.firstRunStartWaiting(state, now)),
    join:
      tutorial && isSyncOffered()
        ? () => void (busy || (planners.owner ? handOver() : move(steps.firstRunJoin)))
        : undefined,
    leaveJoin() {
      const { flow } = view()
      // A merge under way cannot be left. Otherwise a join flow is closed if it is unfinished, and
      // one that is done is left alone.
      if (steps.firstRunMerging(view())) return
      if (flow?.kind === 'join' && flow.stage !== 'done') sendCommand('sync.flow.close')
      move(steps.firstRunPlannerStep)
    },
  }

  /** Answers what ends it. */
  function start(): () => void {
    const timer = setTimeout(() => {
      // From now on begin no longer insists on the sync view and falls back on what the query
      // said.
      syncWaited = true
      follow()
    }, SYNC_KNOWN_WAIT_MS)
    // Without a tutorial bridge the last entry is undefined, hence the optional call when
    // stopping.
    const stops = [
      () => clearTimeout(timer),
      planners.follow(follow),
      syncViewStore.subscribe(follow),
      tutorial?.onCloseRequest((why) => void finish(why?.partner)),
    ]
    return () => stops.forEach((stop) => stop?.())
  }

  return { store, actions, start }
}

/**
 * An open flow outweighs membership: a restore counts at any stage, a join only once done, and any
 * other flow gives null even with inGroup set. With no flow, being in a group is enough to count
 * as joined.
 */
function joinedBy({ flow, inGroup }: SyncView): steps.JoinWay | null {
  if (flow?.kind === 'restore') return 'restore'
  return (flow ? flow.kind === 'join' && flow.stage === 'done' : inGroup) ? 'join' : null
}
