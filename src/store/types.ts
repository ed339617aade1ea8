// What the planner store holds and what it is given.
import type { DamagedFile } from '../bridge/members/storage.ts'
import type { ReadResult, TextInPieces } from '../bridge/records.ts'
import type { BookEntry, Day, DayKey, Library, PlannerData, Week } from '../core/records/types.ts'
import type { StepLabel } from './history/step-label.ts'

/** Everything that views may read. Each change replaces the changed members; `data` and `library` are never changed in place. */
export interface PlannerState {
  readonly status: 'idle' | 'loading' | 'ready'
  /**
   * A reason to write nothing: saving, undo and guarded actions stop while it is set, but a plain edit still changes `data`. Nothing
   * sets one so far; having no open planner shows in `dataOf`.
   */
  readonly blocked: string | null
  readonly libraryUnreadable: boolean
  /** The list of planners was lost: a new one is being started, or the one put together from the planner files is kept. */
  readonly libraryCreated: boolean
  /** Planners whose file could not be read. Nothing is written to them. */
  readonly unreadableBooks: Readonly<Record<string, FailureRecord>>
  /** Planners that were opened although their file was missing. */
  readonly missingFiles: Readonly<Record<string, true>>
  readonly notices: readonly Notice[]
  readonly library: Library
  /** The open planner. */
  readonly data: PlannerData
  /** The planner that `data` belongs to; set in the same update, so that no planner is ever saved under another's name. */
  readonly dataOf: string | null
  /** Grows with every change of `data` and `library`. */
  readonly version: number
  /** Their last change took a step back or did it again. */
  readonly isRestored: boolean
  /** There are unsaved changes. */
  readonly dirty: boolean
  readonly canUndo: boolean
  readonly canRedo: boolean
  readonly undoLabel: string | null
  readonly redoLabel: string | null
  /** The saved D-day whose title is being typed; repeats leave it alone meanwhile. */
  readonly editingDDay: string | null

  /** The day's record, or one shared empty day. */
  day(day: DayKey): Day
  /** The record of the week that holds the day, or one shared empty week. */
  week(day: DayKey): Week
  activeBook(): BookEntry | undefined
  /** The planners that are no samples. */
  userBooks(): readonly BookEntry[]
  hasSampleBook(): boolean
  hasDemoBook(kind: string): boolean
}

export interface Notice {
  readonly id: string
  readonly level: 'info' | 'warning' | 'error'
  readonly title?: string
  readonly message: string
  /**
   * Its button leads to the automatic backups, goes on without what a damaged file held, or does what it says and closes the notice.
   */
  readonly action?:
    | 'showBackups'
    | { readonly goOnWithout: DamagedFile }
    | { readonly label: string; readonly run: () => void }
  /** It is there until the person closes it, though it is only told. */
  readonly stays?: true
  /** So long it can be seen, unless its person reads on; usually a little longer. */
  readonly ms?: number
}

/** A file that could not be read. */
export interface FailureRecord {
  readonly what: 'library' | 'book'
  readonly bookId?: string
  readonly name?: string
  readonly error: string
  /** Path of the byte copy that the host made. */
  readonly quarantined: string | null
}

/** What the store loads and saves through. Reads never fail; writes and deletions fail with an error. */
export interface StorageAdapter {
  readLibrary(): Promise<ReadResult>
  writeLibrary(text: string): Promise<void>
  readBook(id: string): Promise<ReadResult>
  writeBook(id: string, text: string | TextInPieces): Promise<void>
  /** What the open planner has beyond its file, until that is written. */
  keepEdits(id: string, edits: string): Promise<void>
  deleteBook(id: string): Promise<void>
  listBooks?(): Promise<readonly string[]>
}

/** What the list of planners is read from. */
export type Shelf = Pick<StorageAdapter, 'readLibrary' | 'listBooks'>

/** A change in another planner that belongs to an undo step. */
export interface CrossEffect {
  undo(): void | Promise<void>
  redo(): void | Promise<void>
}

export interface HistoryStep {
  readonly before: PlannerData
  readonly after: PlannerData
  /** Steps with the same scope become one. */
  readonly scope: string | null
  readonly label: StepLabel
  /** Written words, or a line that was begun for them. */
  readonly typed?: true
  /** The field that was written when the step was begun. */
  readonly place?: string | null
  /** The last one that it went on in, as a pasted list does from line to line. */
  readonly end?: string | null
  /** What a notice of it knows it by, whatever joins the step. */
  readonly told?: symbol
  /** When the step last changed, in milliseconds. */
  readonly at: number
  readonly cross?: readonly CrossEffect[]
}

export interface UndoHistory {
  /** Oldest first. */
  readonly undo: readonly HistoryStep[]
  /** The step that is redone next stands last. */
  readonly redo: readonly HistoryStep[]
}

/** Time, ids and timers, so that a test can set them by hand. */
export interface Surroundings {
  now(): number
  newId(): string
  /** Runs once after the time; the answer cancels it. */
  after(milliseconds: number, run: () => void): () => void
}
