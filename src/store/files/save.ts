// Saving. One writer for each store: its writes follow one another, so an older text never lands on a newer one, and a planner is
// only ever written under its own name.
import type { TextInPieces } from '../../bridge/records.ts'
import { messageOf } from '../../core/base/errors.ts'
import { bookEdits } from '../../core/records/book-edits.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageError } from '../../core/usage/usage.ts'
import { bookFile } from './book-file.ts'
import { type Kernel, writeDrafts } from '../kernel.ts'
import { afterPause } from '../pause.ts'
import type { StorageAdapter } from '../types.ts'

const SAVE_DELAY_MS = 600
/** Whoever ends the program in the middle of a word loses no more than its last letters. A letter is on the screen by then. */
const EDITS_DELAY_MS = 100
/** A planner of many years is made into text for each trial. */
const RETRY_MS = 5000
const HOOK_WAIT_MS = 1000

export type BookListener = (id: string, data: PlannerData) => void

export interface Saving {
  /**
   * Saves once no edit has come for a while, and every few seconds while they go on. What could not be written is tried again until it
   * is: a disk that was full or away comes back without the person writing anything.
   */
  scheduleSave(): void
  /** Saves until nothing is unsaved; false when something could not be written. It never fails. */
  saveNow(): Promise<boolean>
  /** For a window that is going away: what is unsaved is handed over at once, and nobody hears how it went. */
  saveWithoutWaiting(): void
  /** Runs before every save, which waits for it a moment. */
  setBeforeSave(hook: (() => unknown) | null): void
  /** Nothing is unsaved, and no write is on its way. */
  isSaved(): boolean
  /** The open planner is about to be written as it is now. */
  subscribeSaving(listener: BookListener): () => void
  /** The open planner was written. */
  subscribeSaved(listener: BookListener): () => void
}

/** What the other parts of the store need of the writer. */
export interface Writer {
  /** The library changed: it is written at once, the open planner along with it when it has unsaved edits. */
  libraryChanged(): Promise<boolean>
  /** Another planner is open now, and everything of the last one was saved. `outdated` is what its file holds, if that is to be replaced. */
  bookOpened(outdated: PlannerData | null): void
  cancelTimer(): void
  /** This planner is being deleted: nothing writes its file again. */
  giveUp(id: string): void
  /** It was not deleted after all, or is gone. */
  keep(id: string): void
  /** Reads and writes of planner files wait their turn. */
  inOrder<T>(job: (adapter: StorageAdapter) => Promise<T>): Promise<T>
}

interface OpenBook {
  readonly id: string
  readonly data: PlannerData
}

export function createSaving(kernel: Kernel): { saving: Saving; writer: Writer } {
  const beginning = new Set<BookListener>()
  const saved = new Set<BookListener>()
  const unsaved = { book: false, library: false }
  const pause = afterPause(SAVE_DELAY_MS, () => void saveAfterPause(), kernel.env)
  let beforeSave: (() => unknown) | null = null
  let running: Promise<boolean> | null = null
  let queue: Promise<unknown> = Promise.resolve()
  let keepsSoon = false
  let told: { notice: string; message: string } | null = null
  let stopRetry = () => {}
  const doomed = new Set<string>()
  /** Taken for saving but not known to be written yet. */
  let taken: OpenBook | null = null
  /** What the open planner's file holds, and after it what is on its way there. */
  let inFile: readonly OpenBook[] = []

  function mark(changes: Partial<typeof unsaved>): void {
    Object.assign(unsaved, changes)
    const dirty = unsaved.book || unsaved.library
    if (kernel.get().dirty !== dirty) kernel.api.setState({ dirty })
  }

  /** Whether anything can be written now. */
  function writable(): boolean {
    const { blocked, status } = kernel.get()
    return kernel.adapter !== null && blocked === null && status === 'ready'
  }

  function inOrder<T>(job: (adapter: StorageAdapter) => Promise<T>): Promise<T> {
    const { adapter } = kernel
    if (!adapter) return Promise.reject(new Error('No storage is attached'))
    const result = queue.then(() => job(adapter))
    queue = result.catch(() => {})
    return result
  }

  /** The planner to write, when it has unsaved edits and its file may be written. */
  function bookToSave(): OpenBook | null {
    const { data, dataOf: id, library, unreadableBooks } = kernel.get()
    if (!unsaved.book || id === null || id !== library.activeID) return null
    return Object.hasOwn(unreadableBooks, id) || doomed.has(id) ? null : { id, data }
  }

  function cancelTimer(): void {
    pause.cancel()
    stopRetry()
  }

  function writeOnce(isRetry = false): Promise<boolean> {
    stopRetry()
    running ??= write(isRetry).finally(() => {
      running = null
    })
    return running
  }

  async function write(isRetry: boolean): Promise<boolean> {
    await hookSettled()
    if (!writable() || !kernel.get().dirty) return !kernel.get().dirty
    const book = bookToSave()
    taken = book
    mark({ book: false })
    if (book) kernel.notify(beginning, book.id, book.data)
    try {
      if (book && (await writeBook(book))) kernel.notify(saved, book.id, book.data)
    } catch (error) {
      mark({ book: true })
      return failed(error, isRetry)
    } finally {
      taken = null
    }
    try {
      await inOrder(async (adapter) => {
        // Taken here, so that a change made while the planner was being written is in it.
        const { library, libraryUnreadable } = kernel.get()
        mark({ library: false })
        if (!libraryUnreadable) await adapter.writeLibrary(libraryToText(library))
      })
    } catch (error) {
      mark({ library: true })
      return failed(error, isRetry)
    }
    if (told) kernel.dismissNotice(told.notice)
    told = null
    return true
  }

  /** They are on the disk long before the file of a large planner. Should they fail, that follows, and tells of it. */
  async function keepEdits(): Promise<void> {
    const book = writable() ? bookToSave() : null
    if (!book || book.id !== inFile[0]?.id) return
    const earlier = inFile.map(({ data }) => data)
    await kernel.adapter!.keepEdits(book.id, bookEdits(earlier, book.data)).catch(() => {})
  }

  /** One text follows another: a slow disk is not flooded. */
  function keepSoon(): void {
    if (keepsSoon) return
    keepsSoon = true
    kernel.env.after(EDITS_DELAY_MS, async () => {
      const { data } = kernel.get()
      await keepEdits()
      keepsSoon = false
      if (kernel.get().data !== data) keepSoon()
    })
  }

  async function send(adapter: StorageAdapter, book: OpenBook, file: string | TextInPieces): Promise<void> {
    const sent = { ...book }
    inFile = [...inFile, sent]
    try {
      await adapter.writeBook(book.id, file)
    } catch (error) {
      inFile = inFile.filter((other) => other !== sent)
      throw error
    }
    // Another planner may be open by now.
    inFile = inFile.slice(Math.max(0, inFile.indexOf(sent)))
  }

  /** False when the planner was deleted while its text was being made. */
  async function writeBook(book: OpenBook): Promise<boolean> {
    const file = await bookFile(book.data)
    return inOrder(async (adapter) => {
      if (doomed.has(book.id) || kernel.get().dataOf !== book.id) return false
      const landed = send(adapter, book, file)
      // What came while its text was being made is not in it.
      void keepEdits()
      await landed
      return true
    })
  }

  function failed(error: unknown, isRetry: boolean): false {
    stopRetry = kernel.env.after(RETRY_MS, () => void saveAfterPause(true))
    const message = translate('저장하지 못했어요: {message}', { message: messageOf(error) })
    const isKnown = told?.message === message
    // It has been read, and perhaps put away.
    if (isRetry && isKnown) return false
    usageError('save_fail')
    const { notices } = kernel.get()
    const standing = notices.find(({ id }) => id === told?.notice)
    if (isKnown && standing) {
      // The same notice, with what was added to it: closing remembers that it said what will be lost.
      kernel.set({ notices: [...notices.filter((other) => other !== standing), standing] })
      return false
    }
    if (standing) kernel.dismissNotice(standing.id)
    told = { notice: kernel.pushNotice({ level: 'error', message }), message }
    return false
  }

  async function hookSettled(): Promise<void> {
    if (!beforeSave) return
    try {
      const answer = beforeSave()
      if (!(answer instanceof Promise)) return
      let stop = () => {}
      const late = new Promise<void>((resolve) => {
        stop = kernel.env.after(HOOK_WAIT_MS, resolve)
      })
      await Promise.race([answer, late]).finally(stop)
    } catch (error) {
      console.error('beforeSave failed', error)
    }
  }

  async function saveAfterPause(isRetry = false): Promise<void> {
    void keepEdits()
    if (running) await running
    // An edit made meanwhile has a pause of its own before it.
    if (writable() && kernel.get().dirty) await writeOnce(isRetry)
  }

  const saving: Saving = {
    scheduleSave() {
      mark({ book: true })
      pause.putOff()
      keepSoon()
    },
    async saveNow() {
      writeDrafts(kernel)
      pause.cancel()
      void keepEdits()
      for (;;) {
        // A planner in memory has nothing to save.
        if (!kernel.adapter) return true
        if (running) await running
        else if (!kernel.get().dirty) return true
        else if (!writable() || !(await writeOnce())) return false
      }
    },
    saveWithoutWaiting() {
      writeDrafts(kernel)
      pause.cancel()
      const { adapter } = kernel
      // What is on its way in pieces may not arrive any more.
      const book = bookToSave() ?? (taken && doomed.has(taken.id) ? null : taken)
      if (!adapter || !writable() || !(kernel.get().dirty || book)) return
      // A computer that shuts down may not wait for a large planner.
      void keepEdits()
      const { library, libraryUnreadable } = kernel.get()
      // Both are on their way before the window ends; nobody can wait for them.
      const writes = [
        book && send(adapter, book, bookToText(book.data)),
        !libraryUnreadable && adapter.writeLibrary(libraryToText(library)),
      ]
      void Promise.allSettled(writes)
    },
    setBeforeSave(hook) {
      beforeSave = hook
    },
    isSaved: () => !running && !kernel.get().dirty,
    subscribeSaving(listener) {
      beginning.add(listener)
      return () => void beginning.delete(listener)
    },
    subscribeSaved(listener) {
      saved.add(listener)
      return () => void saved.delete(listener)
    },
  }
  const writer: Writer = {
    libraryChanged() {
      mark({ library: true })
      return saving.saveNow()
    },
    bookOpened(outdated) {
      const { data, dataOf: id } = kernel.get()
      inFile = id === null ? [] : [{ id, data: outdated ?? data }]
      mark({ book: outdated !== null })
    },
    cancelTimer,
    giveUp: (id) => void doomed.add(id),
    keep(id) {
      // What was written meanwhile was held back.
      if (doomed.delete(id) && kernel.get().dataOf === id) saving.scheduleSave()
    },
    inOrder,
  }
  return { saving, writer }
}
