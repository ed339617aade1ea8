// The open planner and the library as this window holds them.
//
// Reading: a component selects just what it shows, and is drawn again when that changes.
//   const comment = usePlannerStore((planner) => planner.day(day).comment)
//
// Acting: every edit is a named action of the store, one undo step that is saved by itself. A component takes the store that its
// page belongs to; that is another one than the window's in prints, previews and tours.
//   const planner = usePlanner()
//   <DayOffStamp onPress={() => planner.setDayOff(day, true)} />
//
// Code outside of components (services, shortcuts, commands of other windows) uses `plannerStore`, the window's own.
import { createContext, useContext } from 'react'
import { useStore } from 'zustand'
import { joinMembers } from '../core/base/members.ts'
import { openedDay } from '../core/edits/opened-days.ts'
import { emptiedPages, setEmptiedPages } from '../core/page-plan/emptied-pages.ts'
import { dayFaceOf } from '../core/page-plan/faces.ts'
import { pagesStay } from '../core/page-plan/sequence.ts'
import type { BookEntry, DayKey, Library, PlannerData } from '../core/records/types.ts'
import { pruneTimeLogs } from '../core/time-log/paint.ts'
import { asSeen, type Plain } from './as-seen.ts'
import { dayActions } from './actions/days.ts'
import { bookmarkActions } from './actions/bookmarks.ts'
import { boxInkActions } from './actions/boxes-ink.ts'
import { diaryActions } from './actions/diary.ts'
import { insertActions } from './actions/inserts.ts'
import { ddayActions } from './actions/ddays.ts'
import { linkActions } from './actions/links.ts'
import { markActions, type MarkContext } from './actions/marks.ts'
import { makePadActions } from './actions/pads.ts'
import { pageActions } from './actions/pages.ts'
import { penActions } from './actions/pens.ts'
import { repeatActions } from './actions/repeats.ts'
import { rowActions } from './actions/rows.ts'
import { taskActions } from './actions/tasks.ts'
import { timeLogActions } from './actions/time-log.ts'
import { timetableActions } from './actions/timetable.ts'
import { createCarrySteps } from './actions/carry-steps.ts'
import { createBooks } from './files/books.ts'
import { createEditing } from './edit.ts'
import { createUndoing } from './history/undo.ts'
import { createKernel, realSurroundings, writeDrafts } from './kernel.ts'
import { createLibraryActions } from './library/library.ts'
import { createLoading } from './files/load.ts'
import { migrateLoadedBook } from './files/migrate.ts'
import { monthEventActions } from './actions/month-events.ts'
import { monthPlanActions } from './actions/month-plan.ts'
import { createOperations } from './library/operations.ts'
import { createOtherPlanners } from './library/other-planners.ts'
import { createOutside } from './actions/outside.ts'
import { createSampleActions } from './library/samples.ts'
import { createSaving } from './files/save.ts'
import type { PlannerState, Surroundings } from './types.ts'

export type PlannerStore = ReturnType<typeof createPlannerStore>

/** A store of its own, empty and without storage. */
export function createPlannerStore(surroundings: Partial<Surroundings> = {}) {
  const kernel = createKernel({ ...realSurroundings, ...surroundings })
  const { saving, writer } = createSaving(kernel)
  const { scheduleSave } = saving
  const operations = createOperations(() => writeDrafts(kernel))
  const books = createBooks(kernel, writer)
  const library = createLibraryActions(kernel, { saving, writer, books, operations })
  const { editing, notifyEdits } = createEditing(kernel, {
    followUps: [(before, data) => pruneTimeLogs(before, data, dayFaceOf)],
    scheduleSave,
    onEdit: (before, after) => carrying.dropChangedWithdrawals(before, after),
  })
  const carrying = createCarrySteps(kernel, { editing, scheduleSave, notifyEdits })
  const undoing = createUndoing(kernel, { editing, scheduleSave, notifyEdits })
  const { outside } = createOutside(kernel, { saving, writer, operations, forgetOwners: carrying.forgetOwners })
  const otherPlanners = createOtherPlanners(kernel, { writer, books, operations, applyLinked: outside.applyLinked })
  const { load, keepRebuiltList } = createLoading(kernel, {
    saving,
    writer,
    books,
    clearHistory: undoing.clearHistory,
    createBook: library.createBook,
  })
  const context: MarkContext = {
    ...editing,
    kernel,
    newId: kernel.env.newId,
    scheduleSave,
    carryStep: carrying.carryStep,
  }

  /** A subject with actions of its own is one more line here. */
  const groups = {
    /** What is written on inserted pages. */
    inserts: insertActions(context),
    diary: diaryActions(context),
    bookmarks: bookmarkActions(context),
    monthEvents: monthEventActions(context),
    /** Text boxes and handwriting. */
    boxesAndInk: boxInkActions(context),
    /** Memo pads and stickers. */
    pads: makePadActions(context),
  }

  const own = {
    getState: kernel.api.getState,
    getInitialState: kernel.api.getInitialState,
    subscribe: kernel.api.subscribe,
    pushNotice: kernel.pushNotice,
    dismissNotice: kernel.dismissNotice,
    addToNotice: kernel.addToNotice,
    load,
    keepRebuiltList,

    /** For a press that changes what it finds, such as a tick: the value that its person saw there. */
    asSeen: <Value extends Plain>(read: (data: PlannerData) => Value) => asSeen(kernel, read),

    /**
     * For what a view gathers before it makes one edit of it, such as strokes. `write` runs before the planner is closed, locked or
     * left, before undo and before a page turns. Returns a function that ends it.
     */
    holdDraft(write: () => void): () => void {
      kernel.drafts.add(write)
      return () => void kernel.drafts.delete(write)
    },
    writeDrafts: () => writeDrafts(kernel),
    /**
     * What the listener writes still goes into the planner that is left: for another one, or because the window `closes`. Returns a function
     * that ends it.
     */
    beforeLeaving(listener: (closes?: boolean) => void): () => void {
      kernel.leaving.add(listener)
      return () => void kernel.leaving.delete(listener)
    },
    /** What the listener decides about the new data holds from the moment that it is seen. Returns a function that ends it. */
    onArriving(listener: (before: PlannerData, after: PlannerData) => void): () => void {
      kernel.arriving.add(listener)
      return () => void kernel.arriving.delete(listener)
    },
    /** Pages that stayed only because they lay open are gone from now on, but for those of some days. */
    forgetEmptiedPages(stays: (day: DayKey) => boolean): void {
      const { data } = kernel.get()
      const emptied = emptiedPages(data)
      const left = new Map([...emptied].filter(([, day]) => stays(day)))
      if (left.size === emptied.size) return
      // Whoever keeps what they know of the planner goes by its record.
      const without = { ...data }
      setEmptiedPages(without, left)
      kernel.snapshots.move(data, without)
      kernel.api.setState({ data: without })
    },
    /** For whoever closes the window. */
    leave: () => kernel.notify(kernel.leaving, true),

    /** Shows one planner from memory: nothing is written from now on. */
    useMemoryBook(entry: BookEntry, data: PlannerData): void {
      saving.saveWithoutWaiting()
      writer.cancelTimer()
      kernel.adapter = null
      undoing.clearHistory()
      carrying.forgetAll()
      kernel.set({ blocked: null, libraryUnreadable: false, unreadableBooks: {}, missingFiles: {}, editingDDay: null })
      const shown = migrateLoadedBook(data, entry, new Date(kernel.env.now())).data
      books.open(
        { entry, data: shown, missing: false, outdated: null },
        { books: [entry], activeID: entry.id, sampleSeeded: false },
      )
    },
    /** For a store without storage: shows a copy of what another store holds, as it is. */
    showCopy(library: Library, data: PlannerData): void {
      if (kernel.adapter) throw new Error('A store that saves cannot show a copy')
      kernel.commit({ status: 'ready', library, data, dataOf: library.activeID ?? null })
    },
    /** The saved D-day whose title is being typed, so that repeats leave it alone. */
    setEditingDDay(id: string | null): void {
      if (kernel.get().editingDDay !== id) kernel.set({ editingDDay: id })
    },
  }

  return joinMembers(
    own,
    groups,
    saving,
    library,
    createSampleActions(kernel, writer),
    otherPlanners,
    outside,
    editing,
    undoing,
    dayActions(context),
    taskActions(context),
    markActions(context),
    carrying.latePulls,
    timetableActions(context),
    timeLogActions(context),
    ddayActions(context),
    penActions(context),
    rowActions(context),
    repeatActions(context),
    pageActions(context),
    monthPlanActions(context),
    linkActions(context),
  )
}

/** The store of this window. */
export const plannerStore: PlannerStore = createPlannerStore()

export const PlannerStoreContext = createContext<PlannerStore | null>(null)

/** The store that the surrounding page belongs to. */
export function usePlanner(): PlannerStore {
  return useContext(PlannerStoreContext) ?? plannerStore
}

/** Today, on a page that is only looked at and shows days that nobody has opened: it has what opening writes into them. */
export const UnopenedDaysContext = createContext<DayKey | null>(null)

/** Something of the state; select values, or records as they are stored, but build nothing new. */
export function usePlannerStore<T>(selector: (planner: PlannerState) => T): T {
  const store = usePlanner()
  const today = useContext(UnopenedDaysContext)
  return useStore(store, today === null ? selector : (planner) => selector(withOpenedDays(planner, today)))
}

/** For what only the planner's pages decide, and what lies on them: it is not asked for again with every key that is typed in a day. */
export const usePagesOfPlanner = <T>(selector: (planner: PlannerState) => T): T =>
  usePlannerStore(whilePagesStay(selector))

function whilePagesStay<T>(selector: (planner: PlannerState) => T): (planner: PlannerState) => T {
  let known: { readonly data: PlannerData; readonly book: BookEntry | undefined; readonly value: T } | undefined
  return (planner) => {
    const { data } = planner
    const book = planner.activeBook()
    const isSame = known && known.book === book && (known.data === data || pagesStay(known.data, data))
    known = { data, book, value: known && isSame ? known.value : selector(planner) }
    return known.value
  }
}

const withDays = new WeakMap<PlannerState, { readonly today: DayKey; readonly planner: PlannerState }>()

function withOpenedDays(planner: PlannerState, today: DayKey): PlannerState {
  let known = withDays.get(planner)
  if (known?.today !== today) {
    const day = (key: DayKey) => openedDayOf(planner, key, today) ?? planner.day(key)
    withDays.set(planner, (known = { today, planner: { ...planner, day } }))
  }
  return known.planner
}

/** A day of the planner as it will stand once it is opened. */
export const openedDayOf = ({ data, activeBook, editingDDay }: PlannerState, day: DayKey, today: DayKey) =>
  openedDay(data, activeBook() ?? null, day, today, { editing: editingDDay })
