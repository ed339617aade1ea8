// The planners that come with the program: the sample, which it puts on the shelf by itself, and the demos.
import { bookToText } from '../../core/records/planner.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import type { DemoPlannerKind } from '../../core/samples/demos/catalogue.ts'
import type { DemoPhotos } from '../../core/samples/demos/photos.ts'
import type { Kernel } from '../kernel.ts'
import type { Writer } from '../files/save.ts'

type BuiltInKind = 'sample' | DemoPlannerKind

interface BuiltPlanner {
  readonly book: BookEntry
  readonly data: PlannerData
}

export function createSampleActions(kernel: Kernel, writer: Writer) {
  let seeding: Promise<void> | null = null
  const adding = new Set<BuiltInKind>()

  function mayAdd(kind: BuiltInKind): boolean {
    const state = kernel.get()
    const isThere = kind === 'sample' ? state.hasSampleBook() : state.hasDemoBook(kind)
    return state.status === 'ready' && state.blocked === null && !state.libraryUnreadable && !isThere
  }

  /** Its id, or null when there is one already or it could not be written. It is not opened. */
  async function addBuiltIn(kind: BuiltInKind, build: () => Promise<BuiltPlanner>): Promise<string | null> {
    // A demo has one id all day: a second one on its way would write over the file of the first.
    if (!mayAdd(kind) || adding.has(kind)) return null
    adding.add(kind)
    try {
      const { book, data } = await build()
      if (!mayAdd(kind)) return null
      if (kernel.adapter) await writer.inOrder((adapter) => adapter.writeBook(book.id, bookToText(data)))
      return (await shelve(kind, book)) ? book.id : null
    } catch (error) {
      console.warn(`[sample] ${kind} not written:`, error)
      return null
    } finally {
      adding.delete(kind)
    }
  }

  async function shelve(kind: BuiltInKind, book: BookEntry): Promise<boolean> {
    const { library } = kernel.get()
    if (!mayAdd(kind)) {
      // Another one came onto the shelf meanwhile.
      if (!library.books.some(({ id }) => id === book.id))
        await writer.inOrder((adapter) => adapter.deleteBook(book.id))
      return false
    }
    const sampleSeeded = library.sampleSeeded || kind === 'sample'
    kernel.commit({ library: { ...library, books: [...library.books, book], sampleSeeded } })
    void writer.libraryChanged()
    return true
  }

  // Their texts are only there when a planner is made from them.
  const addSampleBook = (today = new Date(kernel.env.now())) =>
    addBuiltIn('sample', async () => {
      const id = kernel.env.newId()
      const { buildSamplePlanner } = await import('../../core/samples/sample-planner.ts')
      return buildSamplePlanner(today, id, new Date(kernel.env.now()))
    })

  const addDemoBook = (kind: DemoPlannerKind, photos?: DemoPhotos) =>
    addBuiltIn(kind, async () => {
      const { buildDemoPlanner } = await import('../../core/samples/demos/build.ts')
      return buildDemoPlanner(kind, new Date(kernel.env.now()), { photos })
    })

  async function seed(today?: Date): Promise<void> {
    const { blocked, libraryUnreadable, library } = kernel.get()
    if (!kernel.adapter || blocked !== null || libraryUnreadable || library.sampleSeeded) return
    if (!kernel.get().hasSampleBook()) return void (await addSampleBook(today))
    kernel.commit({ library: { ...library, sampleSeeded: true } })
    void writer.libraryChanged()
  }

  return {
    addSampleBook,
    addDemoBook,
    /** Once for each shelf: a sample that its owner deleted does not come back by itself. */
    seedSampleBookIfNeeded: (today?: Date): Promise<void> =>
      (seeding ??= seed(today).finally(() => {
        seeding = null
      })),
  }
}
