// A new installation has a planner in which nothing was ever written. It is let go before a merge, or every device would get it.
import { bookToText, isUntouchedPlanner } from '../../core/records/planner.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { findBook } from '../../store/kernel.ts'
import type { Session } from './session.ts'

interface Untouched {
  readonly entry: BookEntry
  readonly index: number
  readonly data: PlannerData
}

export interface Dropped {
  readonly books: readonly Untouched[]
  readonly activeID: string | undefined
}

export async function emptyBooks({ store }: Session): Promise<Untouched[]> {
  const { library, libraryUnreadable, missingFiles } = store.getState()
  const untouched: Untouched[] = []
  for (const [index, entry] of libraryUnreadable ? [] : library.books.entries()) {
    const data = entry.isSample || Object.hasOwn(missingFiles, entry.id) ? null : await store.peekBook(entry.id)
    if (data && isUntouchedPlanner(data)) untouched.push({ entry, index, data })
  }
  return untouched
}

/** One that has been written in since it was offered stays. */
export async function dropEmpty(session: Session, ids: readonly string[]): Promise<Dropped> {
  const { store } = session
  const { activeID } = store.getState().library
  const wanted = new Set(ids.map((id) => id.toUpperCase()))
  const books: Untouched[] = []
  for (const book of wanted.size ? await emptyBooks(session) : []) {
    const { id } = book.entry
    const now = wanted.has(id.toUpperCase()) && (await store.peekBook(id))
    if (now && isUntouchedPlanner(now) && (await store.deleteBook(id))) books.push(book)
  }
  // The store has opened a sample instead. With none open, the group's first planner is opened when it comes.
  if (books.some(({ entry }) => entry.id === activeID) && !store.getState().userBooks().length)
    await store.syncCloseBook()
  return { books, activeID }
}

export async function undrop({ store, deps, log }: Session, { books: dropped, activeID }: Dropped): Promise<void> {
  if (!dropped.length) return
  try {
    for (const { entry, data } of dropped) await deps.backend.writeBook(entry.id, bookToText(data))
    const state = store.getState()
    const books = [...state.library.books]
    for (const { entry, index } of dropped) if (!findBook(state, entry.id)) books.splice(index, 0, entry)
    store.syncSetLibrary({ ...state.library, books })
    const open = state.activeBook()
    if (activeID !== undefined && (!open || open.isSample)) await store.activate(activeID)
  } catch (error) {
    log('error', 'dropped planners were not put back', error)
  }
}
