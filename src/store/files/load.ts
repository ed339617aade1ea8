// Loading the library and the open planner. A file that cannot be read is reported and left alone.
import { emptyLibrary, parseLibraryText } from '../../core/records/library.ts'
import { newPlannerData } from '../../core/records/planner.ts'
import type { BookEntry, Library } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageError } from '../../core/usage/usage.ts'
import { type Books, isFailure, type ReadBook } from './books.ts'
import { type Kernel, openEntry } from '../kernel.ts'
import type { NewBook } from '../library/library.ts'
import { fallbackPlannerName, firstFreeCover } from '../library/new-planner.ts'
import type { Saving, Writer } from './save.ts'
import { messageOf } from '../../core/base/errors.ts'
import { findBooks, type FoundBook, shelfOf } from '../library/shelf.ts'
import type { FailureRecord, Shelf, StorageAdapter } from '../types.ts'

export interface LoadOptions {
  /** Other devices have the list of planners too and bring back what is missing here. */
  readonly inSyncGroup?: boolean
  /** Planners as the newest backup lists them, by id in upper case. */
  readonly backupEntries?: () => Promise<ReadonlyMap<string, BookEntry>>
  /** The list of planners, when it is on its way already. */
  readonly shelfAhead?: Shelf | undefined
  /** The content of a planner's file, when it has come already; nobody has checked it. */
  readonly readAhead?: (id: string) => Promise<unknown>
}

interface LibraryRead {
  readonly library: Library
  readonly failure?: FailureRecord
  /** Planners on it whose files were found damaged. */
  readonly damaged?: readonly FailureRecord[]
  readonly missing?: boolean
  /** Planners that were on no shelf. */
  readonly found?: number
}

export interface LoadParts {
  readonly saving: Saving
  readonly writer: Writer
  readonly books: Books
  clearHistory(): void
  createBook(book: NewBook): Promise<string>
}

export function createLoading(kernel: Kernel, { saving, writer, books, clearHistory, createBook }: LoadParts) {
  /** Ends when the store is ready and what went wrong is reported. What was shown before stays until the new data is complete. */
  async function load(adapter: StorageAdapter, options: LoadOptions = {}): Promise<void> {
    // What cannot be saved is not thrown away for what is on the disk.
    if (!(await saving.saveNow())) return
    writer.cancelTimer()
    kernel.adapter = adapter
    kernel.inSyncGroup = options.inSyncGroup === true
    clearHistory()
    kernel.set({ status: 'loading' })

    const read = await readLibrary(adapter, options)
    const failures: FailureRecord[] = [...(read.damaged ?? []), ...(read.failure ? [read.failure] : [])]
    const shelf = { ...read.library, ...withActive(read.library, firstChoice(read.library.books)) }
    kernel.set({
      libraryUnreadable: read.failure !== undefined,
      libraryCreated: read.missing === true,
      missingFiles: {},
    })
    const opened = await readFirst(shelf, failures, options)
    const unreadableBooks = Object.fromEntries(
      failures.flatMap((failure) => (failure.bookId ? [[failure.bookId, failure] as const] : [])),
    )
    kernel.set({ unreadableBooks, blocked: null })
    if (opened) books.open(opened, shelf)
    else {
      const { activeID: _, ...library } = shelf
      kernel.commit({ status: 'ready', library, data: newPlannerData(), dataOf: null })
      writer.bookOpened(null)
    }
    clearHistory()

    const fresh = !opened && Object.keys(unreadableBooks).length ? await createFresh() : null
    if (failures.length > 0) {
      const { loadNotices } = await import('./load-notice.ts')
      const opened = openEntry(kernel.get())?.name ?? null
      for (const notice of loadNotices(failures, { fresh, opened })) kernel.pushNotice(notice)
    }
    if (read.found) {
      kernel.pushNotice({
        level: 'info',
        message: translate('책장에 없던 플래너 {n}개를 되찾았어요', { n: read.found }),
        stays: true,
      })
      void writer.libraryChanged()
    }
    if (opened?.outdated) saving.scheduleSave()
  }

  async function readLibrary(adapter: StorageAdapter, options: LoadOptions): Promise<LibraryRead> {
    const file = await (options.shelfAhead ?? adapter).readLibrary()
    if (file.status === 'ok') {
      try {
        const library = parseLibraryText(file.text)
        return options.inSyncGroup ? { library } : await withUnlisted(adapter, library, options)
      } catch (error) {
        return rebuilt({ what: 'library', error: messageOf(error), quarantined: null })
      }
    }
    if (file.status === 'unreadable')
      return rebuilt({ what: 'library', error: file.error, quarantined: file.quarantined })
    return options.inSyncGroup
      ? { library: emptyLibrary(), missing: true }
      : { ...(await withUnlisted(adapter, emptyLibrary(), options)), missing: true }

    /** For this run only: the list is not written while its file cannot be read. */
    async function rebuilt(failure: FailureRecord): Promise<LibraryRead> {
      return { ...anew(await foundBooks(adapter, await listed(adapter), options, true)), failure }
    }
  }

  async function foundBooks(
    adapter: StorageAdapter,
    ids: readonly string[],
    { backupEntries }: LoadOptions,
    lost: boolean,
  ) {
    const entries = await backupEntries?.().catch(() => undefined)
    return findBooks(adapter, ids, new Date(kernel.env.now()), entries, lost)
  }

  /** Planner files that no shelf knows: the list was lost, or could not be read while they were made. */
  async function withUnlisted(adapter: StorageAdapter, library: Library, options: LoadOptions): Promise<LibraryRead> {
    const known = new Set(library.books.map((book) => book.id.toUpperCase()))
    const ids = (await listed(options.shelfAhead ?? adapter)).filter((id) => !known.has(id.toUpperCase()))
    if (!ids.length) return { library }
    const found = await foundBooks(adapter, ids, options, library.books.length === 0)
    if (!found.length) return { library }
    if (!library.books.length) return { ...anew(found), found: found.filter((book) => !book.failure).length }
    return {
      library: { ...library, books: [...library.books, ...found.map((book) => book.entry)] },
      found: found.length,
    }
  }

  /** The planner to show: the open one, else the next that can be read. */
  async function readFirst(
    library: Library,
    failures: FailureRecord[],
    { readAhead }: LoadOptions,
  ): Promise<ReadBook | null> {
    const left = library.books.filter((book) => !failures.some(({ bookId }) => bookId === book.id))
    let next = left.find((book) => book.id === library.activeID)
    while (next) {
      const read = await books.read(next, readAhead)
      if (!isFailure(read)) return read
      usageError('load_fail')
      failures.push(read)
      left.splice(left.indexOf(next), 1)
      next = firstChoice(left) ?? left[0]
    }
    return null
  }

  async function createFresh(): Promise<string | null> {
    const { books: all } = kernel.get().library
    const name = fallbackPlannerName(all.map((book) => book.name))
    try {
      const cover = firstFreeCover(all.map((book) => book.cover))
      await createBook({ name, start: new Date(kernel.env.now()), cover })
      return name
    } catch {
      // The notice then tells of the failures alone.
      return null
    }
  }

  /** The list as it was put together is written from now on: its damaged file was set aside. */
  function keepRebuiltList(): Promise<boolean> {
    kernel.set({ libraryUnreadable: false, libraryCreated: true })
    return writer.libraryChanged()
  }

  return { load, keepRebuiltList }
}

const firstChoice = (books: readonly BookEntry[]): BookEntry | undefined => books.find((book) => !book.isSample)

/** A library that names no planner of its own as the open one takes the given one. */
function withActive({ books, activeID }: Library, fallback: BookEntry | undefined): Pick<Library, 'activeID'> {
  const open = books.find((book) => book.id === activeID) ?? fallback
  return { activeID: open?.id }
}

const anew = (found: readonly FoundBook[]): LibraryRead => ({
  library: shelfOf(found),
  damaged: found.flatMap(({ failure }) => failure ?? []),
})

async function listed(adapter: Shelf): Promise<readonly string[]> {
  return (await adapter.listBooks?.()) ?? []
}
