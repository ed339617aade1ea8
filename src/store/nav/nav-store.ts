// Where the planner window is, and what other parts install to take a move over.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import { weeklyHasPage } from '../../core/page-plan/looks.ts'
import type { BookEntry, DayKey, PageKind } from '../../core/records/types.ts'
import { plannerStore } from '../planner-store.ts'
import { sharedStore } from '../shared/view-state.ts'
import { movePosition, todayKey } from './moves.ts'
import { bookRange, type FrontPage, pageIndexOf, type PagePosition, positionKey, weekOf, withSlot } from './position.ts'

export interface NavState {
  readonly day: DayKey
  /** The first day of the week. */
  readonly week: DayKey
  readonly front: FrontPage | null
  readonly slot: number
  /** Another day, week or front page begins at its own page unless a slot is given. */
  set(patch: Partial<Pick<NavState, 'day' | 'week' | 'front' | 'slot'>>): void
}

export const navStore = createStore<NavState>()((set, get) => ({
  day: todayKey(),
  week: weekOf(todayKey()),
  front: null,
  slot: 0,
  set(patch) {
    const now = get()
    const moves = (['day', 'week', 'front'] as const).some((name) => name in patch && patch[name] !== now[name])
    set(moves && !('slot' in patch) ? { ...patch, slot: 0 } : patch)
  },
}))

export function useNav<T>(selector: (nav: NavState) => T): T {
  return useStore(navStore, selector)
}

export function currentPos(): PagePosition {
  const { day, week, front, slot } = navStore.getState()
  return withSlot({ kind: sharedStore.getState().kind, day, week, front }, slot)
}

/** The open planner; none while edits are refused. */
export function activePlanner(): BookEntry | undefined {
  const state = plannerStore.getState()
  return state.blocked === null ? state.activeBook() : undefined
}

export const hasWeeklyPages = (): boolean => weeklyHasPage(plannerStore.getState().data.ext)

export function applyPosition({ day, week, front, slot = 0 }: PagePosition): void {
  const now = navStore.getState()
  if (now.day !== day || now.week !== week || now.front !== front || now.slot !== slot)
    now.set({ day, week, front, slot })
}

/** Why a page is turned to: one after the other, or as a jump. */
export type TurnReason = false | 'today' | 'front' | 'day'

/** The turning of pages: answers true when it animates a turn of `n` pages and commits it at its end. */
export type TurnHook = (n: number, reason: TurnReason) => boolean

/** The open 3D book, which turns its own pages. */
export interface BookPager {
  busy(): boolean
  canFlip(n: number): boolean | null
  flip(n: number): boolean
  go(position: PagePosition, reason: TurnReason): boolean
}

/** At most one turn waits behind the one that runs by itself. */
export interface TurnQueue {
  readonly hasWaiting: boolean
  dropWaiting(): void
}

/** Answers true when the move has to wait until the whole page is in view; it then calls `retry` itself. */
export type FitGate = (retry: () => void, strict: boolean) => boolean

/** Runs around a change of the page kind. */
export interface KindMorph {
  out(): Promise<void>
  in(): void
}

interface Hooks {
  turn: TurnHook | null
  turning: (() => boolean) | null
  queue: TurnQueue | null
  pager: BookPager | null
  gate: FitGate | null
  morph: KindMorph | null
  todayNotice: ((target: PagePosition) => void) | null
  /** Told when another day is shown than the one that was asked for. */
  otherDay: ((asked: DayKey, shown: DayKey) => void) | null
  /** Told when the open planner was over before today. */
  ended: (() => void) | null
}

export const hooks: Hooks = {
  turn: null,
  turning: null,
  queue: null,
  pager: null,
  gate: null,
  morph: null,
  todayNotice: null,
  otherDay: null,
  ended: null,
}

/** Installs a hook; the answer takes it away again unless another one came in its place. */
function install<Name extends keyof Hooks>(name: Name, hook: Hooks[Name]): () => void {
  hooks[name] = hook
  return () => {
    if (hooks[name] === hook) hooks[name] = null as Hooks[Name]
  }
}

export function setTurnHook(hook: TurnHook | null, turning: (() => boolean) | null): void {
  hooks.turn = hook
  hooks.turning = turning
}
/** For a jump that nobody sees, because something lies over the pages. */
export function withoutTurning(jump: () => void): void {
  const { turn, pager } = hooks
  hooks.turn = null
  // A book that is turning has to end its turn itself.
  if (!pager?.busy()) hooks.pager = null
  try {
    jump()
  } finally {
    Object.assign(hooks, { turn, pager })
  }
}

export const setBookPager = (pager: BookPager | null) => install('pager', pager)
export const setTurnQueue = (queue: TurnQueue) => install('queue', queue)
export const setFitGate = (gate: FitGate) => install('gate', gate)
export const setKindMorph = (morph: KindMorph) => install('morph', morph)
export const setPlannerEnded = (tell: () => void) => install('ended', tell)
export const setOtherDay = (tell: Hooks['otherDay']) => install('otherDay', tell)
export const setTodayNotice = (consider: Hooks['todayNotice']) => install('todayNotice', consider)

export const mustWait = (retry: () => void, strict = false): boolean => hooks.gate?.(retry, strict) ?? false
export const isTurning = (): boolean => (hooks.turning?.() ?? false) || (hooks.pager?.busy() ?? false)
export const isTurnWaiting = (): boolean => hooks.queue?.hasWaiting ?? false
export const dropWaitingTurn = (): void => hooks.queue?.dropWaiting()

let morphing = false
export const isMorphing = (): boolean => morphing

/** The kind to go back to from the monthly pages. */
let lastPageKind: 'daily' | 'weekly' = 'daily'
export const kindBeforeMonth = (): 'daily' | 'weekly' => lastPageKind

export function rememberPageKind(): void {
  const { kind } = sharedStore.getState()
  if (kind !== 'monthly') lastPageKind = kind
}

/** Reshapes the window for another kind of page; the position was set before. */
export async function changeKind(kind: PageKind): Promise<void> {
  morphing = true
  try {
    const { morph } = hooks
    await morph?.out()
    await getBridge().window.setKind(kind)
    morph?.in()
  } finally {
    morphing = false
  }
  const state = plannerStore.getState()
  if (activePlanner() && state.data.prefs.lastKind !== kind)
    plannerStore.editPrefs((prefs) => void (prefs.lastKind = kind))
}

/** Changes the kind when the window shows another. A host that fails to is reported, and the position stays. */
export function showKind(kind: PageKind): void {
  if (sharedStore.getState().kind === kind) return
  changeKind(kind).catch((error: unknown) => console.error('page kind', error))
}

/** Lets the page turning animate a jump within one kind. */
export function turnTo(from: PagePosition, to: PagePosition, reason: TurnReason): boolean {
  if (!hooks.turn || from.kind !== to.kind) return false
  const book = activePlanner()
  const range = bookRange(book)
  const distance = pageIndexOf(to, range, todayKey()) - pageIndexOf(from, range, todayKey())
  return (
    distance !== 0 &&
    positionKey(movePosition(from, distance, book)) === positionKey(to) &&
    hooks.turn(distance, reason)
  )
}
