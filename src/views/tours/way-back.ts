// Lending the window to the sample planner, and giving the person their own planner and page back.
import { closePicker } from '../../book/shelf/planner-picker.ts'
import type { TourReturn } from '../../core/tours/way-back.ts'
import { closePadDrawer } from '../../paper/pads/drawer/drawer-store.ts'
import { clampPositionToBook } from '../../store/nav/moves.ts'
import { activePlanner, applyPosition, changeKind, currentPos, hasWeeklyPages } from '../../store/nav/nav-store.ts'
import { effectiveSlot, withSlot } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { closeGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { waitUntil } from '../../ui/state/waiting.ts'
import { pagesAtRest } from './screen.ts'

export const openBookId = (): string | null => plannerStore.getState().dataOf
export const shelfBooks = () => plannerStore.getState().library.books
export const sampleBook = () => shelfBooks().find((book) => book.isSample)
export const hasOwnPlanner = (): boolean => shelfBooks().some((book) => !book.isSample)
export const isOnShelf = (id: string | null): id is string => shelfBooks().some((book) => book.id === id)
export const plannerOpenReady = (): boolean =>
  plannerStore.getState().status === 'ready' && activePlanner() !== undefined

/** Nothing is left to go back to: that planner is open, or gone. */
export const isBackAt = (id: string | null): boolean => openBookId() === id || !isOnShelf(id)

export const currentReturn = (): TourReturn => ({ slot: 0, ...currentPos(), book: openBookId() })

/** What is being written is kept. */
export function clearForTour(): void {
  endEdit()
  plannerStore.writeDrafts()
  closePicker({ back: true })
  closeGalleryList()
  closePadDrawer()
  overlayStore.getState().close()
  overlayStore.getState().closePage()
}

let queue: Promise<unknown> = Promise.resolve()

/** Starts, changes of planner and returns come one after the other: none may take the sample for the person's planner. */
export function inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
  const result = queue.then(job)
  queue = result.catch(() => {})
  return result
}

let opening: string | null = null

/** A planner that does not open says so in a notice; the answer tells whether it is open now. */
export async function openForTour(id: string): Promise<boolean> {
  opening = id
  await plannerStore.activate(id).finally(() => (opening = null))
  return openBookId() === id
}

/** Tells when something other than the tour opens a planner, such as a reminder or a link. */
export const onStrayPlanner = (told: () => void): (() => void) =>
  plannerStore.subscribe(({ dataOf }, before) => dataOf !== before.dataOf && dataOf !== opening && told())

export async function goBackTo({ book, ...page }: TourReturn): Promise<void> {
  endEdit()
  await waitUntil(pagesAtRest, 6000)
  // While the sample is open: a planner remembers the kind of page that it is turned to, and the person's is to stay as it was.
  if (currentPos().kind !== page.kind && (page.kind !== 'weekly' || hasWeeklyPages() || !isBackAt(book))) {
    applyPosition(clampPositionToBook({ ...page, slot: 0 }, activePlanner()))
    await changeKind(page.kind)
  }
  if (!isBackAt(book) && !(await openForTour(book!))) return
  const at = clampPositionToBook(page, activePlanner())
  applyPosition(withSlot(at, effectiveSlot({ ...at, slot: page.slot })))
}
