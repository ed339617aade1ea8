// The planners on the shelf: opening, making, changing and deleting them.
import { deepCopy } from '../../core/base/json.ts'
import { produce } from '../../core/base/produce.ts'
import { dayOfStamp, stampOfDay, startOfDay, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { isPaletteColour } from '../../core/page/colours.ts'
import { takeChosenPens } from '../../core/pens/pen-sets.ts'
import { bookToText, emptyPlannerData, newPlannerData } from '../../core/records/planner.ts'
import type { BookEntry, ExtBag, Library, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { type Books, isFailure } from '../files/books.ts'
import { findBook, type Kernel, openEntry } from '../kernel.ts'
import { migrateLoadedBook } from '../files/migrate.ts'
import { carryPrefsForNewBook } from './new-planner.ts'
import type { Operations } from './operations.ts'
import type { Saving, Writer } from '../files/save.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { FailureRecord } from '../types.ts'

export interface NewBook {
  readonly name: string
  readonly start: Date
  readonly end?: Date
  /** A cover colour, 0 to 8. */
  readonly cover?: number
  readonly ext?: ExtBag
  /** Of a planner that has the same id on every device. */
  readonly id?: string
  readonly created?: string
  /** Adjusts the new planner before it is first saved. */
  readonly prepare?: (data: PlannerDraft) => void
  /** For one that comes with content: whoever brought it must not believe it kept while it is only in memory. */
  readonly onlyIfWritten?: true
}

/** What may be changed about a planner on the shelf. */
export type BookChange = { -readonly [K in 'name' | 'start' | 'end' | 'cover']: BookEntry[K] }

export interface LibraryParts {
  readonly saving: Saving
  readonly writer: Writer
  readonly books: Books
  readonly operations: Operations
}

export function createLibraryActions(kernel: Kernel, { saving, writer, books, operations }: LibraryParts) {
  /** Until nothing is unsaved at the moment of the answer, so that the caller may replace the data right away. */
  async function allSaved(): Promise<boolean> {
    kernel.notify(kernel.leaving)
    do if (!(await saving.saveNow())) return false
    while (kernel.get().dirty && kernel.adapter)
    return true
  }

  /** The save that has just failed said why in its notice. */
  const notSaved = () =>
    new Error(
      kernel.get().notices.findLast(({ level }) => level === 'error')?.message ?? translate('저장하지 못했어요'),
    )

  async function reportUnreadable(failure: FailureRecord): Promise<void> {
    books.noteFailure(failure)
    const { openNotice } = await import('../files/load-notice.ts')
    kernel.pushNotice(openNotice(failure))
  }

  /** Opens another planner. When it cannot be read, or the open one cannot be saved, everything stays as it is. */
  async function activate(id: string): Promise<void> {
    await operations.run(() =>
      operations.withBookLock(id, async () => {
        const entry = findBook(kernel.get(), id)
        if (!entry || entry.id === kernel.get().dataOf) return
        const read = await books.read(entry)
        if (isFailure(read)) return reportUnreadable(read)
        if (!(await allSaved()) || !findBook(kernel.get(), id)) return
        books.open(read, kernel.get().library)
        void writer.libraryChanged()
      }),
    )
  }

  /** The data that a new planner takes its pens from: the open one, but never a sample. */
  async function sourceOfPrefs(): Promise<PlannerData | null> {
    const state = kernel.get()
    const open = openEntry(state)
    if (open && !open.isSample) return state.data
    const first = state.userBooks()[0]
    if (!first) return null
    const read = await books.read(first)
    return isFailure(read) ? null : read.data
  }

  /**
   * Adds a planner and opens it. Fails with nothing changed when the open planner cannot be saved first; a planner that is already
   * there under the given id is opened instead.
   */
  async function createBook(wish: NewBook): Promise<string> {
    const known = wish.id && findBook(kernel.get(), wish.id)
    if (known) {
      await activate(known.id)
      return known.id
    }
    return operations.run(async () => {
      const id = wish.id ?? kernel.env.newId()
      const found = wish.id && kernel.adapter ? await fileWithout(entryOf(wish, id)) : null
      const source = await sourceOfPrefs()
      if (!(await allSaved())) throw notSaved()
      // Another call may have made it while this one waited.
      if (findBook(kernel.get(), id)) return id
      const state = kernel.get()
      const entry = entryOf(wish, id)
      const open = openEntry(state) ? state.data : null
      const data = found ?? newBookData(wish, carryPrefsForNewBook(source, open))
      const { prepare } = wish
      const filled = prepare ? produce(data, (draft) => prepare(draft as PlannerDraft)) : data
      // What it was filled with may come from a backup of an earlier version.
      const { data: current } = migrateLoadedBook(filled, entry, new Date(kernel.env.now()))
      if (wish.onlyIfWritten && kernel.adapter) {
        await writer.inOrder((adapter) => adapter.writeBook(id, bookToText(current)))
        // The open planner may have been written in meanwhile.
        if (!(await allSaved())) throw notSaved()
      }
      // A new one has no file, or this in it: the edits beside that are those to come.
      const outdated = found ?? current
      books.open({ entry, data: current, missing: false, outdated }, withEntry(kernel.get().library, entry))
      await writer.libraryChanged()
      return id
    })
  }

  /** The content of a file that lies there although no planner of the shelf has its id: it is never overwritten. */
  async function fileWithout(entry: BookEntry): Promise<PlannerData | null> {
    const read = await books.read(entry)
    if (isFailure(read)) throw new Error(translate('그 플래너의 파일을 읽을 수 없어서 새로 만들지 않았어요.'))
    return read.missing ? null : read.data
  }

  function entryOf({ name, start, end, cover = 0, created }: NewBook, id: string): BookEntry {
    const first = startOfDay(start)
    const last = end && startOfDay(end)
    return {
      id,
      name,
      start: toIsoSeconds(first),
      ...(last && { end: toIsoSeconds(last < first ? first : last) }),
      created: created ?? toIsoSeconds(new Date(kernel.env.now())),
      // What is not readable here would make the whole list of planners unreadable.
      cover: isPaletteColour(cover) ? cover : 0,
    }
  }

  /** Changes a planner's name, period or cover. */
  function updateBook(id: string, change: (book: BookChange) => void): void {
    const before = findBook(kernel.get(), id)
    if (!before) return
    const after = produce(before, (draft) => {
      change(draft as BookChange)
      // A stamp whose day stayed the same is kept as it was written: elsewhere a new one could name another day.
      draft.start = tidyStamp(draft.start, before.start)!
      if (!isPaletteColour(draft.cover)) draft.cover = before.cover
      const end = draft.end === undefined ? undefined : tidyStamp(draft.end, before.end)
      if (end === undefined) delete draft.end
      else draft.end = later(end, draft.start)
    })
    if (after === before) return
    const { library } = kernel.get()
    kernel.commit({ library: { ...library, books: library.books.map((book) => (book === before ? after : book)) } })
    void writer.libraryChanged()
  }

  /** Deletes a planner; the host keeps its file among the backups. Answers false when that failed and the planner stays. */
  async function deleteBook(id: string): Promise<boolean> {
    return operations.run(async () => {
      const bookId = findBook(kernel.get(), id)?.id ?? id
      const isOpen = () => kernel.get().dataOf?.toUpperCase() === id.toUpperCase()
      // The kept copy has the last edits; from here on nothing writes this planner again.
      if (isOpen()) {
        kernel.notify(kernel.leaving)
        await saving.saveNow()
      }
      writer.giveUp(bookId)
      const deleted = await operations.withBookLock(bookId, () => deleteFile(bookId))
      if (!deleted) {
        writer.keep(bookId)
        return false
      }
      const { missingFiles, unreadableBooks } = kernel.get()
      kernel.set({ missingFiles: without(missingFiles, bookId), unreadableBooks: without(unreadableBooks, bookId) })
      const withoutBook = (library: Library): Library => ({
        ...library,
        books: library.books.filter((book) => book.id !== bookId),
      })
      if (!isOpen()) kernel.commit({ library: withoutBook(kernel.get().library) })
      else await openNext(withoutBook)
      writer.keep(bookId)
      await writer.libraryChanged()
      return true
    })
  }

  async function deleteFile(id: string): Promise<boolean> {
    const { blocked, unreadableBooks } = kernel.get()
    if (!kernel.adapter || blocked !== null) return true
    // A file that cannot be read stays where it is. The open planner is not given up for its file: its words are in memory.
    const entry = findBook(kernel.get(), id)
    const isDamaged = async () =>
      entry !== undefined && entry.id !== kernel.get().dataOf && isFailure(await books.read(entry))
    if (Object.hasOwn(unreadableBooks, id) && (await isDamaged())) return true
    try {
      await writer.inOrder((adapter) => adapter.deleteBook(id))
      kernel.written = null
      return true
    } catch (error) {
      if (await isDamaged()) return true
      kernel.pushNotice({
        level: 'error',
        message: translate('지우지 못했어요: {message}', { message: messageOf(error) }),
      })
      return false
    }
  }

  /** Shows the first planner that can be read, or an empty one when none is left. The shelf and the data change together. */
  async function openNext(change: (library: Library) => Library): Promise<void> {
    const tried = new Set<string>()
    for (;;) {
      const state = kernel.get()
      const left = change(state.library).books.filter(
        (book) => !tried.has(book.id) && !Object.hasOwn(state.unreadableBooks, book.id),
      )
      const next = left.find((book) => !book.isSample) ?? left[0]
      if (!next) break
      tried.add(next.id)
      const opened = await operations.withBookLock(next.id, async () => {
        const read = await books.read(next)
        if (isFailure(read)) await reportUnreadable(read)
        else books.open(read, change(kernel.get().library))
        return !isFailure(read)
      })
      if (opened) return
    }
    const { activeID: _, ...library } = change(kernel.get().library)
    writer.cancelTimer()
    kernel.commit({ library, data: newPlannerData(), dataOf: null })
    writer.bookOpened(null)
  }

  /** Another planner is about to be the open one, or not to be there any more. */
  const changesPlanner = (): boolean => operations.running

  return { activate, createBook, updateBook, deleteBook, changesPlanner }
}

/** New planners stand before the first sample. */
function withEntry(library: Library, entry: BookEntry): Library {
  const { books } = library
  const samples = books.findIndex((book) => book.isSample)
  const at = samples < 0 ? books.length : samples
  return { ...library, books: [...books.slice(0, at), entry, ...books.slice(at)] }
}

function newBookData({ ext }: NewBook, prefs: ReturnType<typeof carryPrefsForNewBook>): PlannerData {
  const data = emptyPlannerData()
  Object.assign(data.prefs, prefs)
  if (ext && Object.keys(ext).length) data.ext = deepCopy(ext) as PlannerDraft['ext']
  takeChosenPens(data)
  return data
}

/** The stamp of the day that was chosen; what names no day changes nothing. */
function tidyStamp(stamp: string, before: string | undefined): string | undefined {
  const day = dayOfStamp(stamp)
  return day === null ? before : stampOfDay(day, before)
}

const later = (one: string, other: string): string => (one < other ? other : one)

export function without<T>(table: Readonly<Record<string, T>>, id: string): Readonly<Record<string, T>> {
  const key = Object.keys(table).find((name) => name.toUpperCase() === id.toUpperCase())
  if (key === undefined) return table
  const { [key]: _, ...rest } = table
  return rest
}
