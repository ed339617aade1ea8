// Editing a planner from the shelf, which stays where it is meanwhile.
import { getBridge } from '../../bridge/current.ts'
import type { PopupMenuItem } from '../../bridge/records.ts'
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
import { openComposerEdit } from '../../ui/state/composer.ts'
import { activatePicked, holdPicker } from './planner-picker.ts'
import { activateBookById, sameBookId, withActiveBook } from './planners.ts'

const PlannerEditor = onFirstNeed(async () => (await import('./editor/planner-editor.tsx')).PlannerEditor)

interface ShelfEditorProps {
  readonly book: BookEntry
  readonly onClose: () => void
  /** Keeps the shelf up for so many milliseconds, where it is not the desktop's. */
  readonly hold?: (ms: number) => void
}

export function ShelfEditor({ book, onClose, hold = holdPicker }: ShelfEditorProps) {
  async function save(changed: Partial<PlannerValues>) {
    // A new period may move the page that lies under the shelf.
    hold(4000)
    const answer = await requestCommand('book.update', { id: book.id, ...changed })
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
  const { library, unreadableBooks } = plannerStore.getState()
  const { books, activeID } = library
  const { shell } = getBridge()
  const items: PopupMenuItem[] = [
    { id: 'open', label: shelfText(sameBookId(id, activeID) ? 'card.continue' : 'card.open') },
    { id: 'edit', label: `${shelfText('card.edit')}…` },
    { id: 'compose', label: `${shelfText('card.compose')}…` },
    { id: 'cover', label: `${shelfText('card.cover')}…` },
  ]
  if (mayDelete(books, id, unreadableBooks))
    items.push({ type: 'separator' }, { id: 'delete', label: translate('지우기…'), danger: true })
  const chosen = await shell.popupMenu(items, at)
  if (chosen === 'open') await activatePicked(id, activateBookById)
  else if (chosen === 'edit') edit()
  else if (chosen === 'compose') await withActiveBook(id, () => openComposerEdit())
  else if (chosen === 'cover') await withActiveBook(id, () => openComposerEdit('cover'))
  else if (chosen === 'delete') askToDelete(id)
}

export function askToDelete(id: string): void {
  askedDeletion.set(id)
  getBridge().shell.openSettings('books')
}
