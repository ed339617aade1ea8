// The sample planner that the program puts on the shelf.
import { bookToText } from '../../core/records/planner.ts'
import type { Kernel } from '../kernel.ts'
import type { Writer } from '../files/save.ts'

export function createSampleActions(kernel: Kernel, writer: Writer) {
  let seeding: Promise<void> | null = null

  const mayAdd = (): boolean => {
    const state = kernel.get()
    return state.status === 'ready' && state.blocked === null && !state.libraryUnreadable && !state.hasSampleBook()
  }

  /** Its id, or null when there is one already or it could not be written. It is not opened. */
  async function addSampleBook(today = new Date(kernel.env.now())): Promise<string | null> {
    if (!mayAdd()) return null
    const id = kernel.env.newId()
    // Its texts are only there when a planner is made from them.
    const { buildSamplePlanner } = await import('../../core/samples/sample-planner.ts')
    const { book, data } = buildSamplePlanner(today, id, new Date(kernel.env.now()))
    if (kernel.adapter) {
      try {
        await writer.inOrder((adapter) => adapter.writeBook(id, bookToText(data)))
      } catch (error) {
        console.warn('[sample] not written:', error)
        return null
      }
    }
    if (!mayAdd()) {
      // Another one came onto the shelf meanwhile.
      await writer.inOrder((adapter) => adapter.deleteBook(id)).catch(() => {})
      return null
    }
    const { library } = kernel.get()
    kernel.commit({ library: { ...library, books: [...library.books, book], sampleSeeded: true } })
    void writer.libraryChanged()
    return id
  }

  async function seed(today?: Date): Promise<void> {
    const { blocked, libraryUnreadable, library } = kernel.get()
    if (!kernel.adapter || blocked !== null || libraryUnreadable || library.sampleSeeded) return
    if (!kernel.get().hasSampleBook()) return void (await addSampleBook(today))
    kernel.commit({ library: { ...library, sampleSeeded: true } })
    void writer.libraryChanged()
  }

  return {
    addSampleBook,
    /** Once for each shelf: a sample that its owner deleted does not come back by itself. */
    seedSampleBookIfNeeded: (today?: Date): Promise<void> =>
      (seeding ??= seed(today).finally(() => {
        seeding = null
      })),
  }
}
