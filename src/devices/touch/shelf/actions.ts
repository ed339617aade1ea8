// What the books and the card of the touch shelf do. The paper lies tilted meanwhile, and most ways lead back to it.
import { askToDelete } from '../../../book/shelf/editing.tsx'
import { activateBookById, sameBookId } from '../../../book/shelf/planners.ts'
import type { Point } from '../../../core/base/rect.ts'
import { composeEntryText } from '../../../core/page-plan/entry-texts.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { mayDelete } from '../../../core/shelf/may-delete.ts'
import { shelfText } from '../../../core/shelf/texts.ts'
import { translate } from '../../../core/texts/translate.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { openWindowMenu, type WindowMenuRow } from '../../../ui/overlays/window-menu.ts'
import { openComposerEdit } from '../../../ui/state/composer.ts'

/** What the shelf needs of the tilt that carries it. */
export interface ShelfTilt {
  bindGlass(element: HTMLElement | null): void
  exit(to: 'fit', then?: () => void): void
  select(id: string, cardOpen?: boolean): void
  holdNav(ms: number): void
}

/** Draws solid books over the flat ones. */
export interface SolidShelf {
  attach(shelf: HTMLElement, books: readonly BookEntry[]): void
  detach(shelf: HTMLElement): void
}

const isOpen = (id: string) => sameBookId(plannerStore.getState().library.activeID, id)

/** Does what only the open planner can, after opening this one where it is another. One that will not open leaves the shelf as it is. */
export async function activateBookThen(tilt: ShelfTilt, id: string, then: () => void): Promise<void> {
  if (!isOpen(id)) {
    tilt.holdNav(4000)
    const opened = await activateBookById(id)
    tilt.holdNav(0)
    if (!opened) return
  }
  then()
}

export const pickShelfBook = (tilt: ShelfTilt, id: string): void =>
  void activateBookThen(tilt, id, () => tilt.exit('fit'))

export async function openShelfBookMenu(tilt: ShelfTilt, id: string, at: Point, edit: () => void): Promise<void> {
  hapticFeedback.tap()
  const compose = (part: 'days' | 'cover') => activateBookThen(tilt, id, () => openComposerEdit(part))
  const rows: WindowMenuRow[] = [
    { label: shelfText(isOpen(id) ? 'card.continue' : 'card.open'), run: () => pickShelfBook(tilt, id) },
    { label: shelfText('card.edit'), run: edit },
    { label: composeEntryText('menu'), run: () => compose('days') },
    { label: shelfText('card.cover'), run: () => compose('cover') },
  ]
  const { library, unreadableBooks } = plannerStore.getState()
  if (mayDelete(library.books, id, unreadableBooks))
    rows.push({ type: 'separator' }, { label: translate('지우기…'), danger: true, run: () => askToDelete(id) })
  await openWindowMenu(rows, at)
}
