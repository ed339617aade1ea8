// Reading and changing planners that are not open.
import { produce } from '../../core/base/produce.ts'
import { bookToText, emptyPlannerData, parseBookText } from '../../core/records/planner.ts'
import type { BookEntry, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { findBook, type Kernel } from '../kernel.ts'
import { bookOfFile } from '../files/book-file.ts'
import { migrateLoadedBook } from '../files/migrate.ts'
import type { Operations } from './operations.ts'
import type { Books } from '../files/books.ts'
import type { BookListener, Writer } from '../files/save.ts'

/** An edit gives up when opening and deleting planners gets in its way so many times. */
const ATTEMPTS = 10
const BUSY = Symbol('busy')
/** Other devices write in a planner many times in a row. */
const KEEP_WRITTEN_MS = 10_000

export interface OtherPlannersParts {
  readonly writer: Writer
  readonly books: Books
  readonly operations: Operations
  applyLinked(edit: (data: PlannerDraft) => void): boolean
}

export function createOtherPlanners(kernel: Kernel, { writer, books, operations, applyLinked }: OtherPlannersParts) {
  const written = new Set<BookListener>()
  let stopKeeping = () => {}

  /** The entry of a planner that may be read from its file. */
  function closedBook(id: string): BookEntry | null {
    const state = kernel.get()
    const entry = findBook(state, id)
    return entry && kernel.adapter && !Object.hasOwn(state.unreadableBooks, entry.id) ? entry : null
  }

  const forgetWritten = () => void (kernel.written = null)

  function noteBookWritten(id: string, data: PlannerData): void {
    stopKeeping()
    kernel.written = { id: id.toUpperCase(), data }
    stopKeeping = kernel.env.after(KEEP_WRITTEN_MS, forgetWritten)
    kernel.notify(written, id, data)
  }

  function lastWritten(id: string): PlannerData | null {
    return kernel.written?.id === id.toUpperCase() ? kernel.written.data : null
  }

  // Once open, it is saved from there.
  kernel.api.subscribe(({ dataOf }) => void (dataOf !== null && lastWritten(dataOf) && forgetWritten()))

  const ready = () => kernel.get().status === 'ready' && kernel.get().blocked === null
  const isOpen = (id: string) => kernel.get().dataOf?.toUpperCase() === id.toUpperCase()

  async function textOf(entry: BookEntry): Promise<string | null> {
    const file = await writer.inOrder((adapter) => adapter.readBook(entry.id))
    if (file.status === 'ok') return file.text
    // Without a copy it may only be held by another program for a moment. One that was opened meanwhile would no longer be saved.
    if (file.status === 'unreadable' && file.quarantined !== null && !isOpen(entry.id)) {
      const { error, quarantined } = file
      books.noteFailure({ what: 'book', bookId: entry.id, name: entry.name, error, quarantined })
    }
    return null
  }

  const migrated = (data: PlannerData, entry: BookEntry) =>
    migrateLoadedBook(data, entry, new Date(kernel.env.now())).data

  /** At once: nothing may come between what was read and what is written. */
  function decoded(text: string, entry: BookEntry): PlannerData | null {
    try {
      return migrated(parseBookText(text), entry)
    } catch {
      return null
    }
  }

  async function editClosed(id: string, edit: (data: PlannerDraft) => void): Promise<PlannerData | null> {
    const entry = closedBook(id)
    const text = entry && (await textOf(entry))
    const before = text === null ? null : decoded(text, entry!)
    if (!entry || !before) return null
    const after = produce(before, (draft) => edit(draft as PlannerDraft))
    if (after === before) return before
    forgetWritten()
    await writer.inOrder((adapter) => adapter.writeBook(entry.id, bookToText(after)))
    noteBookWritten(entry.id, after)
    return after
  }

  return {
    /**
     * Edits any planner without an undo step: the open one in place, another one in its file. Null when it cannot be read or edited
     * now; a failed write fails.
     */
    async editBook(id: string, edit: (data: PlannerDraft) => void): Promise<PlannerData | null> {
      for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
        await operations.settled()
        // The lock is given back while an operation runs, as that may wait for the very same planner.
        const answer = await operations.withBookLock(id, async () => {
          if (operations.running) return BUSY
          if (!ready()) return null
          if (isOpen(id)) return applyLinked(edit) ? kernel.get().data : null
          return editClosed(id, edit)
        })
        if (answer !== BUSY) return answer
      }
      return null
    },
    /** Reads any planner. A file without the needle in its text is answered as an empty planner. */
    async peekBook(id: string, { needle }: { needle?: string } = {}): Promise<PlannerData | null> {
      if (!ready()) return null
      if (isOpen(id)) return kernel.get().data
      const entry = closedBook(id)
      const known = entry && lastWritten(id)
      if (known) return known
      const text = entry && (await textOf(entry))
      if (text === null) return null
      if (needle !== undefined && !text.includes(needle)) return emptyPlannerData()
      // Whoever heard of a later write must not take this text for the newer one.
      let newer: PlannerData | null = null
      const noteNewer: BookListener = (other, data) => {
        if (other.toUpperCase() === id.toUpperCase()) newer = data
      }
      written.add(noteNewer)
      const data = await bookOfFile(text)
        .then((read) => migrated(read, entry!))
        .catch(() => null)
      written.delete(noteNewer)
      if (isOpen(id)) return kernel.get().data
      return closedBook(id) && (newer ?? data)
    },
    settled: operations.settled,
    withBookLock: operations.withBookLock,
    /** The file of a planner that is not open was written. */
    subscribeBookWritten(listener: BookListener): () => void {
      written.add(listener)
      return () => void written.delete(listener)
    },
    noteBookWritten,
    /** What was written there a moment ago, in place of reading the file. It holds until the next write begins. */
    lastWritten,
    forgetWritten,
  }
}
