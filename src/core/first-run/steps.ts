// The way of a new owner through the welcome: which page may be entered, and what its buttons say and do. Times are milliseconds.
import type { BookEntry } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import { draftValid, type FirstRunDraft, firstRunDraft } from './draft.ts'

/**
 * The order is the route itself: next and back move by one index, and each page up to "planner"
 * counts as open before a planner exists. A page inserted before "planner" would therefore be open
 * from the start.
 */
export const FIRST_RUN_STEPS = ['welcome', 'planner', 'turn', 'highlight', 'tasks', 'views', 'ready'] as const
export type FirstRunStep = (typeof FIRST_RUN_STEPS)[number]

/** The labels read the same in every language. */
export const FIRST_RUN_STEP_INFO: Readonly<Record<FirstRunStep, { label: string; tint: string }>> = {
  welcome: { label: 'WELCOME', tint: '#F7C3C5' },
  planner: { label: 'MY PLANNER', tint: '#F5E2A0' },
  turn: { label: 'PAGE TURN', tint: '#C6DCF5' },
  highlight: { label: 'TIMETABLE', tint: '#BDE8DD' },
  tasks: { label: 'TASKS', tint: '#F5E2A0' },
  views: { label: 'VIEWS', tint: '#DCD1F4' },
  ready: { label: 'READY', tint: '#F8CADB' },
}

/**
 * Besides naming the pages, the titles of "planner" and "ready" serve as the labels of the next
 * button on those pages, so they must also read as commands.
 */
export const firstRunStepTitle = textTable({
  welcome: ['환영해요', 'Welcome'],
  planner: ['플래너 만들기', 'Create Planner'],
  turn: ['넘기기', 'Turning Pages'],
  highlight: ['형광펜 · 타임테이블', 'Highlighter · Timetable'],
  tasks: ['할 일', 'Tasks'],
  views: ['월간 · 주간 · 일간', 'Monthly · Weekly · Daily'],
  ready: ['시작하기', 'Get Started'],
})

const buttonText = textTable({
  newPlanner: ['새 플래너 만들기', 'Make a New Planner'],
  next: ['다음', 'Next'],
  back: ['이전', 'Back'],
  cancel: ['취소', 'Cancel'],
})

/** So long the planner of a group is waited for, before making one's own is offered. */
export const PLANNER_ARRIVAL_WAIT_MS = 30_000

/**
 * What the welcome needs to know of the planners. It is passed into each decision and not kept in
 * the state, so a planner that arrives by sync counts from the next call on.
 */
export interface FirstRunShelf {
  readonly books: readonly BookEntry[]
  /**
   * May be null, or point at the sample; firstRunCurrentBook then falls back to the first own
   * planner.
   */
  readonly activeId: string | null
}

export type JoinWay = 'join' | 'restore'

/**
 * An immutable snapshot: the moves below return a changed copy, or the same object or null when
 * nothing is to change.
 */
export interface FirstRunState {
  readonly step: FirstRunStep
  /** The way of the last move. */
  readonly forward: boolean
  /**
   * What the planner page shows. It is set afresh from the shelf when firstRunGoTo enters that
   * page, so a form left earlier does not come back.
   */
  readonly plannerMode: 'create' | 'existing' | 'join'
  readonly draft: FirstRunDraft
  /**
   * Set by firstRunCreated and carried along by the other moves; null until a planner was made
   * here.
   */
  readonly createdId: string | null
  /** Which last page is shown. */
  readonly ready: 'created' | 'joined' | 'restored' | 'waiting'
  /**
   * Milliseconds at which waiting began, or null when nothing is awaited. It starts at the join,
   * so time spent on the lessons counts towards the limit.
   */
  readonly waitingSince: number | null
}

// The shelf

export const userBooksOf = ({ books }: FirstRunShelf): BookEntry[] => books.filter((book) => !book.isSample)
export const hasSample = ({ books }: FirstRunShelf): boolean => books.some((book) => book.isSample)
export const noUserBooks = (shelf: FirstRunShelf): boolean => !userBooksOf(shelf).length

/**
 * An active sample is never returned: the first own planner takes its place, and null means that
 * there is none.
 */
export function firstRunCurrentBook(shelf: FirstRunShelf): BookEntry | null {
  const own = userBooksOf(shelf)
  return own.find((book) => book.id === shelf.activeId) ?? own[0] ?? null
}

const plannerModeOf = (shelf: FirstRunShelf) => (noUserBooks(shelf) ? 'create' : 'existing')

// Where one is

export const firstRunStepIndex = (step: FirstRunStep): number => FIRST_RUN_STEPS.indexOf(step)
/**
 * Indexes outside the list give null. That is how a step back from "welcome" (-1) and a step on
 * from "ready" (7) end.
 */
export const firstRunStepAt = (index: number): FirstRunStep | null => FIRST_RUN_STEPS[index] ?? null

export const firstRunCreating = (state: FirstRunState) => state.step === 'planner' && state.plannerMode === 'create'
export const firstRunJoining = (state: FirstRunState) => state.step === 'planner' && state.plannerMode === 'join'
export const firstRunWaiting = (state: FirstRunState) => state.step === 'ready' && state.ready === 'waiting'

/**
 * Does not look at the page, so callers that mean the open form must check the step as well, as
 * cancelsExtra does.
 */
export const firstRunCreatingExtra = (state: FirstRunState, shelf: FirstRunShelf): boolean =>
  state.plannerMode === 'create' && !noUserBooks(shelf)

/**
 * True only on the last page, and from exactly 30 seconds on.
 */
export const firstRunWaitedOut = (state: FirstRunState, now: number): boolean =>
  firstRunWaiting(state) && state.waitingSince !== null && now - state.waitingSince >= PLANNER_ARRIVAL_WAIT_MS

/**
 * Holds on the lesson pages too, unlike firstRunWaiting. It turns false as soon as an own planner
 * is on the shelf, even while `ready` still says "waiting".
 */
export const firstRunWaitingWithoutPlanner = (state: FirstRunState, shelf: FirstRunShelf): boolean =>
  state.ready === 'waiting' && noUserBooks(shelf)

/** The pages that teach come after a planner was made, or a group was joined that will bring one. */
export function firstRunCanGo(state: FirstRunState, shelf: FirstRunShelf, target: FirstRunStep): boolean {
  // True for "welcome" and "planner", the two pages that need no planner.
  const early = firstRunStepIndex(target) <= firstRunStepIndex('planner')
  // Must come before the general rule, which would let one back to the form. While the group's
  // planner is awaited, the lessons and the last page are open and the early pages are closed.
  if (firstRunWaitingWithoutPlanner(state, shelf)) return !early
  return early || !noUserBooks(shelf) || state.ready !== 'created'
}

/**
 * Either sign is enough: the flag itself, or a join flow in its accepting stage. A missing or null
 * flow counts as not merging.
 */
export const firstRunMerging = (view: {
  readonly merging?: boolean
  readonly flow?: { readonly kind: string; readonly stage?: string } | null
}): boolean => view.merging === true || (view.flow?.kind === 'join' && view.flow.stage === 'accepting')

// The buttons

type Go = { readonly type: 'go'; readonly to: FirstRunStep }
/**
 * Plain data that says what a button would do; whoever calls carries it out. Null in place of an
 * action means that the button has nothing to do, which firstRunNextEnabled and firstRunHasBack
 * rely on.
 */
export type FirstRunNextAction = Go | { readonly type: 'create' | 'newPlanner' | 'finish' }
export type FirstRunBackAction = Go | { readonly type: 'leaveJoin' | 'cancelExtra' }

/** Where the right arrow key leads: never past a form. */
export const firstRunNextStep = (state: FirstRunState): FirstRunStep | null =>
  firstRunCreating(state) || firstRunJoining(state) ? null : firstRunStepAt(firstRunStepIndex(state.step) + 1)

export function firstRunNextAction(state: FirstRunState, now: number): FirstRunNextAction | null {
  if (firstRunCreating(state)) return draftValid(state.draft) ? { type: 'create' } : null
  // Comes before the check for "ready", because waiting happens on that same page and would
  // otherwise yield "finish" with no planner there.
  if (firstRunWaiting(state)) return firstRunWaitedOut(state, now) ? { type: 'newPlanner' } : null
  if (state.step === 'ready') return { type: 'finish' }
  const to = firstRunNextStep(state)
  // Null on the join form, where firstRunNextStep gives no page.
  return to && { type: 'go', to }
}

export function firstRunBackAction(
  state: FirstRunState,
  shelf: FirstRunShelf,
  merging: boolean,
): FirstRunBackAction | null {
  // A merge that has begun cannot be left by the back button.
  if (firstRunJoining(state)) return merging ? null : { type: 'leaveJoin' }
  // Comes before the ordinary step back, which would lead from the extra form to "welcome" and not
  // to the planner at hand.
  if (cancelsExtra(state, shelf)) return { type: 'cancelExtra' }
  const to = firstRunStepAt(firstRunStepIndex(state.step) - 1)
  return to && firstRunCanGo(state, shelf, to) ? { type: 'go', to } : null
}

/**
 * Shared by the back action and its label, so that "cancel" is shown exactly when the button
 * cancels.
 */
const cancelsExtra = (state: FirstRunState, shelf: FirstRunShelf) =>
  state.step === 'planner' && firstRunCreatingExtra(state, shelf)

/**
 * Checks in the same order as firstRunNextAction, so the words match the action. A label is
 * returned even when the action is null, for a button that is shown but disabled.
 */
export function firstRunNextLabel(state: FirstRunState, now: number): string {
  if (firstRunCreating(state)) return firstRunStepTitle('planner')
  if (firstRunWaitedOut(state, now)) return buttonText('newPlanner')
  return state.step === 'ready' ? firstRunStepTitle('ready') : buttonText('next')
}

export const firstRunBackLabel = (state: FirstRunState, shelf: FirstRunShelf): string =>
  buttonText(cancelsExtra(state, shelf) ? 'cancel' : 'back')

export const firstRunNextEnabled = (state: FirstRunState, now: number) => firstRunNextAction(state, now) !== null
export const firstRunShowsNext = (state: FirstRunState): boolean => !firstRunJoining(state)

export const firstRunHasBack = (state: FirstRunState, shelf: FirstRunShelf, merging: boolean): boolean =>
  firstRunBackAction(state, shelf, merging) !== null

/**
 * Needs an own planner and a page to skip to, so it is off on both forms and on the last page.
 */
export const firstRunShowsSkip = (state: FirstRunState, shelf: FirstRunShelf): boolean =>
  !noUserBooks(shelf) && firstRunNextStep(state) !== null

/** "default" makes a planner first; "wait" leaves that to the group. */
export function firstRunFinishMode(
  shelf: FirstRunShelf,
  sync: { readonly inGroup: boolean; readonly merging: boolean },
): 'finish' | 'wait' | 'default' {
  // An own planner settles it, whatever the group is doing.
  if (!noUserBooks(shelf)) return 'finish'
  return sync.inGroup || sync.merging ? 'wait' : 'default'
}

// Moves

export const firstRunInitial = (shelf: FirstRunShelf, now: number, step: FirstRunStep = 'welcome'): FirstRunState => ({
  step,
  forward: true,
  plannerMode: plannerModeOf(shelf),
  draft: firstRunDraft(shelf.books, new Date(now)),
  createdId: null,
  ready: 'created',
  waitingSince: null,
})

/** The first page of a window that has a planner window behind it. `first`: that one was opened for this first start. */
export function onboardingInitialState(
  shelf: FirstRunShelf,
  { join, first, inGroup }: { readonly join: boolean; readonly first: boolean; readonly inGroup: boolean },
  now: number,
): FirstRunState {
  const state = firstRunInitial(shelf, now)
  if (!inGroup) return join ? firstRunJoin(state) : state
  // firstRunJoined leads to the first lesson, so the step is overridden to open on the last page.
  // With an empty shelf that page waits, counted from `now`; with a planner it says "joined".
  return first || join || noUserBooks(shelf) ? { ...firstRunJoined(state, shelf, 'join', now), step: 'ready' } : state
}

/** Null when there is no way there. */
export function firstRunGoTo(
  state: FirstRunState,
  shelf: FirstRunShelf,
  step: FirstRunStep | null,
): FirstRunState | null {
  // The join form is left only through firstRunPlannerStep or firstRunJoined, not by walking to
  // another page.
  if (!step || step === state.step || firstRunJoining(state) || !firstRunCanGo(state, shelf, step)) return null
  const forward = firstRunStepIndex(step) > firstRunStepIndex(state.step)
  // Spreading `false` adds nothing, so the mode is touched only on entering the planner page.
  return { ...state, step, forward, ...(step === 'planner' && { plannerMode: plannerModeOf(shelf) }) }
}

/**
 * Coming from another page counts as forward; from the planner page itself the last direction is
 * kept.
 */
export const firstRunJoin = (state: FirstRunState): FirstRunState => ({
  ...state,
  step: 'planner',
  plannerMode: 'join',
  forward: state.step !== 'planner' || state.forward,
})

/** Back from joining. */
export const firstRunPlannerStep = (state: FirstRunState, shelf: FirstRunShelf): FirstRunState => ({
  ...state,
  step: 'planner',
  plannerMode: plannerModeOf(shelf),
  forward: false,
})

/** The last page after a join: the group's planner may still be on its way. */
export const joinOutcome = (how: JoinWay, userBook: boolean): Exclude<FirstRunState['ready'], 'created'> =>
  !userBook ? 'waiting' : how === 'restore' ? 'restored' : 'joined'

/**
 * Leads to the lessons even when no planner has come yet, so they fill the wait. Only the last
 * page then holds the owner up.
 */
export function firstRunJoined(state: FirstRunState, shelf: FirstRunShelf, how: JoinWay, now: number): FirstRunState {
  const ready = joinOutcome(how, !noUserBooks(shelf))
  const waitingSince = ready === 'waiting' ? now : null
  return { ...state, ready, step: 'turn', forward: true, waitingSince, plannerMode: plannerModeOf(shelf) }
}

/**
 * Does nothing until an own planner is on the shelf, and returns the same object then, so it can
 * be called on each change of the shelf.
 */
export const firstRunStopWaiting = (state: FirstRunState, shelf: FirstRunShelf): FirstRunState =>
  state.ready === 'waiting' && !noUserBooks(shelf)
    ? { ...state, ready: 'joined', waitingSince: null, plannerMode: 'existing' }
    : state

/**
 * Grants another full 30 seconds, but only on the waiting page.
 */
export const firstRunStartWaiting = (state: FirstRunState, now: number): FirstRunState =>
  firstRunWaiting(state) ? { ...state, waitingSince: now } : state

/**
 * Replaces the draft, so what was typed before is lost and the suggested name and colour are
 * chosen against the shelf as it is now. The step stays as it was; firstRunNewDraft adds the move
 * to the form.
 */
export const firstRunCreateAnother = (state: FirstRunState, shelf: FirstRunShelf, now: number): FirstRunState => ({
  ...state,
  plannerMode: 'create',
  draft: firstRunDraft(shelf.books, new Date(now)),
})

/** Gives up waiting. */
export const firstRunNewDraft = (state: FirstRunState, shelf: FirstRunShelf, now: number): FirstRunState => ({
  ...firstRunCreateAnother(state, shelf, now),
  step: 'planner',
  forward: false,
  ready: 'created',
  waitingSince: null,
})

/**
 * Sets the mode without asking the shelf, which may not list the new planner at that moment.
 * Further lessons open through firstRunCanGo only once the shelf passed in holds it, unless a join
 * had changed `ready`.
 */
export const firstRunCreated = (state: FirstRunState, createdId: string): FirstRunState => ({
  ...state,
  createdId,
  plannerMode: 'existing',
  step: 'turn',
  forward: true,
})
