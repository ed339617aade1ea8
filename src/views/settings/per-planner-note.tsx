// Says whose settings a pane shows.
import { settingsText } from '../../core/settings/texts.ts'
import { BookMiniature } from '../../paper/cover/book-miniature.tsx'
import { useMirror } from '../../store/shared/mirror.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import './settings.css'

/**
 * Names the open planner beside a small picture of its cover, so that it is clear whose settings
 * are shown; it draws nothing when no book has the active id, and the touch forms get a larger
 * cover and their own wording.
 */
export function PerPlannerNote() {
  const book = useMirror(({ books, activeId }) => books.find(({ id }) => id === activeId))
  if (!book) return null
  const touch = isTouchForm()
  return (
    <span className={`st-whose ${touch ? 'touch' : ''}`} title={settingsText('onlyOpenHelp')}>
      <BookMiniature cover={book.cover} width={touch ? 20 : 10} />
      <span>{settingsText(touch ? 'onlyOpenTouch' : 'onlyOpen', { name: book.name })}</span>
    </span>
  )
}
