// Editing a planner from the shelf, which stays where it is meanwhile.
import { getBridge } from '../../bridge/current.ts'
import type { Point } from '../../core/base/rect.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { mayDelete } from '../../core/shelf/may-delete.ts'
import type { PlannerValues } from '../../core/shelf/planner-form.ts'
import { shelfText } from '../../core/shelf/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { askedDeletion } from '../../store/device/asked-deletion.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { requestCommand } from '../../ui/commands.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { openWindowMenu, type WindowMenuRow } from '../../ui/overlays/window-menu.ts'
import { openComposerEdit } from '../../ui/state/composer.ts'
import { activatePicked, holdPicker } from './planner-picker.ts'
import { activateBookById, sameBookId, withActiveBook } from './planners.ts'

/**
 * Lets a planner be changed, opened or marked for deletion without leaving the shelf. The editor's
 * code is loaded by a dynamic import, and its changes go out as a command whose answer returns to
 * the editor. The menu of a book reads the store when it is opened and offers the same ways in as
 * the card. Deletion is only prepared here: the id is noted and the settings are opened.
 */
const PlannerEditor = onFirstNeed(async () => (await import('./editor/planner-editor.tsx')).PlannerEditor)

interface ShelfEditorProps {
  readonly book: BookEntry
  readonly onClose: () => void
  /** Keeps the shelf up for so many milliseconds, where it is not the desktop's. */
  readonly hold?: (ms: number) => void
}

export function ShelfEditor({ book, onClose, hold = holdPicker }: ShelfEditorProps) {
  // `changed` holds only some of the values, and the id tells the command which planner they
  // belong to.
  async function save(changed: Partial<PlannerValues>) {
    // A new period may move the page that lies under the shelf.
    hold(4000)
    // The long hold must be asked for before this, since the shelf has to stay up while the
    // command runs.
    const answer = await requestCommand('book.update', { id: book.id, ...changed })
    // Asked for after a refusal as well, as the answer is not looked at here. It covers the moment
    // after the command.
    hold(400)
    return answer
  }
  return (
    <Boundary name="planner editor">
      <PlannerEditor book={book} onSave={save} onClose={onClose} />
    </Boundary>
  )
}

/** The menu of a book. Deleting is asked about in the settings. */
export async function openBookMenu({ id }: BookEntry, at: Point, edit: () => void): Promise<void> {
  // A single reading, not a subscription: an open menu keeps the rows it was built with.
  const { library, unreadableBooks } = plannerStore.getState()
  const { books, activeID } = library
  const rows: WindowMenuRow[] = [
    {
      label: shelfText(sameBookId(id, activeID) ? 'card.continue' : 'card.open'),
      run: () => activatePicked(id, activateBookById),
    },
    { label: `${shelfText('card.edit')}…`, run: edit },
    { label: `${shelfText('card.compose')}…`, run: () => withActiveBook(id, () => openComposerEdit()) },
    { label: `${shelfText('card.cover')}…`, run: () => withActiveBook(id, () => openComposerEdit('cover')) },
  ]
  // Deleting is offered only if mayDelete agrees, which is also told of the books that could not
  // be read. The separator comes with it, so the menu never ends in a bare line.
  if (mayDelete(books, id, unreadableBooks))
    rows.push({ type: 'separator' }, { label: translate('지우기…'), danger: true, run: () => askToDelete(id) })
  await openWindowMenu(rows, at)
}

export function askToDelete(id: string): void {
  // Noted before the settings open, so that the question is already waiting when they look for it.
  askedDeletion.set(id)
  getBridge().shell.openSettings('books')
}
