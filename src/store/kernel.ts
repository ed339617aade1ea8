// What the parts of one planner store share: the state that views see, and what only the store knows. Every part gets the kernel
// and adds its operations; no part keeps planner data of its own.
import { createStore, type StoreApi } from 'zustand/vanilla'
import { randomUuid } from '../core/base/ids.ts'
import { weekKeyOf } from '../core/calendar/weeks.ts'
import { emptyDay } from '../core/records/day.ts'
import { emptyLibrary } from '../core/records/library.ts'
import { emptyPlannerData, emptyWeek } from '../core/records/planner.ts'
import type { BookEntry, Day, DayKey, PlannerData, Week } from '../core/records/types.ts'
import type { Arrival } from './as-seen.ts'
import { LeftPlanners } from './history/left.ts'
import { Snapshots } from './history/snapshots.ts'
import type { StepLabel } from './history/step-label.ts'
import { emptyHistory, nextToUndo, redoable } from './history/steps.ts'
import type { Notice, PlannerState, StorageAdapter, Surroundings, UndoHistory } from './types.ts'
import { weekStart } from './device/week-start.ts'

export interface Kernel {
  readonly api: StoreApi<PlannerState>
  readonly env: Surroundings
  /** None before loading and for a planner held in memory. */
  adapter: StorageAdapter | null
  /** Other devices have the planners too, and bring back what is missing here. */
  inSyncGroup: boolean
  history: UndoHistory
  /** The open planner as it was when it was opened. */
  opened: PlannerData
  /** What the file holds that was written last for a planner that is not open; until another write of it begins. */
  written: { readonly id: string; readonly data: PlannerData } | null
  /** Edits join one step while a group is open. */
  group: { readonly scope: string; readonly label: StepLabel | null } | null
  /** The field being written: edits of its text become one step. */
  typingScope: string | null
  /** What a field hands over at this moment; see `inRun`. */
  run: string | null
  /** The newest last. */
  arrivals: readonly Arrival[]
  readonly snapshots: Snapshots
  readonly left: LeftPlanners
  /** What views have taken in but not made an edit yet; each writes its own when it is called. */
  readonly drafts: Set<() => void>
  /** Told of every change of the open planner before anybody sees it. */
  readonly arriving: Set<(before: PlannerData, after: PlannerData) => void>
  /** Who is told before the open planner is saved for the last time and another takes its place. */
  readonly leaving: Set<(closes?: boolean) => void>
  get(): PlannerState
  /** Changes flags and notices. */
  set(patch: Partial<PlannerState>): void
  /** Replaces data or library. */
  commit(patch: Partial<PlannerState>): void
  setHistory(history: UndoHistory): void
  notify<Args extends unknown[]>(listeners: Iterable<(...args: Args) => void>, ...args: Args): void
  pushNotice(notice: Omit<Notice, 'id'>): string
  dismissNotice(id: string): void
  /** Its time begins anew, also without a sentence. */
  addToNotice(id: string, sentence?: string): void
}

export const realSurroundings: Surroundings = {
  now: () => Date.now(),
  newId: randomUuid,
  after(milliseconds, run) {
    const timer = setTimeout(run, milliseconds)
    return () => clearTimeout(timer)
  },
}

const noDay: Day = Object.freeze(emptyDay())
const noWeek: Week = Object.freeze(emptyWeek())

export function createKernel(env: Surroundings): Kernel {
  const api = createStore<PlannerState>()((_, get) => ({
    status: 'idle',
    blocked: null,
    libraryUnreadable: false,
    libraryCreated: false,
    unreadableBooks: {},
    missingFiles: {},
    notices: [],
    library: emptyLibrary(),
    data: emptyPlannerData(),
    dataOf: null,
    version: 0,
    isRestored: false,
    dirty: false,
    canUndo: false,
    canRedo: false,
    undoLabel: null,
    redoLabel: null,
    editingDDay: null,
    day: (day: DayKey) => ownOr(get().data.days, day, noDay),
    week: (day: DayKey) => ownOr(get().data.weeks, weekKeyOf(day, weekStart()), noWeek),
    activeBook: () => openEntry(get()),
    userBooks: () => get().library.books.filter((book) => !book.isSample),
    hasSampleBook: () => get().library.books.some((book) => book.isSample && !book.sampleKind),
    hasDemoBook: (kind: string) => get().library.books.some((book) => book.isSample && book.sampleKind === kind),
  }))

  const snapshots = new Snapshots()
  const left = new LeftPlanners()
  const kernel: Kernel = {
    api,
    env,
    adapter: null,
    inSyncGroup: false,
    history: emptyHistory,
    opened: api.getState().data,
    written: null,
    group: null,
    typingScope: null,
    run: null,
    arrivals: [],
    snapshots,
    left,
    drafts: new Set(),
    arriving: new Set(),
    leaving: new Set(),
    get: api.getState,
    set(patch) {
      const state = api.getState()
      const next = { ...state, ...patch }
      if (next.dataOf !== state.dataOf || next.library.activeID !== state.library.activeID) {
        // Another planner is open: it goes on with its own history, and a group that was left open ends.
        if (state.dataOf !== null) left.leave(state.dataOf, kernel.history, state.data)
        kernel.history = next.dataOf === null ? emptyHistory : left.comeBack(next.dataOf, next.data, snapshots)
        kernel.group = null
        kernel.arrivals = []
      } else if (next.data !== state.data) kernel.notify(kernel.arriving, state.data, next.data)
      api.setState({ ...patch, ...historyFlags(kernel, next.data) })
    },
    commit(patch) {
      kernel.set({ isRestored: false, ...patch, version: api.getState().version + 1 })
    },
    setHistory(history) {
      kernel.history = history
      const state = api.getState()
      const flags = historyFlags(kernel, state.data)
      if ((Object.keys(flags) as (keyof typeof flags)[]).some((key) => flags[key] !== state[key])) api.setState(flags)
    },
    notify(listeners, ...args) {
      for (const listener of listeners) {
        try {
          listener(...args)
        } catch (error) {
          console.error('store listener failed', error)
        }
      }
    },
    pushNotice(notice) {
      const id = env.newId()
      api.setState({ notices: [...api.getState().notices, { ...notice, id }] })
      return id
    },
    addToNotice(id, sentence) {
      const withMore = (notice: Notice) =>
        notice.id === id ? { ...notice, message: sentence ? `${notice.message}\n${sentence}` : notice.message } : notice
      kernel.set({ notices: kernel.get().notices.map(withMore) })
    },
    dismissNotice(id) {
      const { notices } = api.getState()
      const left = notices.filter((notice) => notice.id !== id)
      if (left.length < notices.length) api.setState({ notices: left })
    },
  }
  return kernel
}

export const writeDrafts = (kernel: Kernel): void => kernel.notify([...kernel.drafts])

function historyFlags(kernel: Kernel, data: PlannerData) {
  const { history, snapshots } = kernel
  const undo = history.undo[nextToUndo(kernel, data)]
  const redo = redoable(history, data, snapshots)
  return {
    canUndo: undo !== undefined,
    canRedo: redo !== undefined,
    undoLabel: undo?.label.text ?? null,
    redoLabel: redo?.label.text ?? null,
  }
}

function ownOr<T>(records: Readonly<Record<string, T>>, key: string, fallback: T): T {
  return Object.hasOwn(records, key) ? records[key]! : fallback
}

export function openEntry(state: PlannerState): BookEntry | undefined {
  const { books, activeID } = state.library
  return activeID === undefined ? undefined : books.find((book) => book.id === activeID)
}

/** The entry of a planner; ids are the same in either case. */
export function findBook(state: PlannerState, id: string): BookEntry | undefined {
  const wanted = id.toUpperCase()
  return state.library.books.find((book) => book.id.toUpperCase() === wanted)
}

/** Whether edits that reach beyond the open data may run: it is loaded, readable and not refused. */
export function isEditable(state: PlannerState): boolean {
  const { activeID } = state.library
  return (
    state.status === 'ready' &&
    state.blocked === null &&
    activeID !== undefined &&
    state.dataOf === activeID &&
    !Object.hasOwn(state.unreadableBooks, activeID)
  )
}
