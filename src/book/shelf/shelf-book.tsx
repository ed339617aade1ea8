// One planner as a closed book on the shelf.
import type { CSSProperties } from 'react'
import { DESK_HOME } from '../../core/shelf/desk-home.ts'
import { shelfText } from '../../core/shelf/texts.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { translate } from '../../core/texts/translate.ts'
import { PlannerMiniature } from '../../paper/cover/planner-miniature.tsx'
import { openBookMenu } from './editing.tsx'
import { activatePicked, closePicker, pickPlanner } from './planner-picker.ts'
import { activateBookById, distinctBookName } from './planners.ts'

/**
 * A single press picks the book and a double press opens its planner, so these two flags are
 * separate: a book can be picked without being open, and open without being picked.
 */
interface ShelfBookProps {
  readonly entry: BookEntry
  readonly books: readonly BookEntry[]
  readonly open: boolean
  readonly picked: boolean
  readonly onEdit: () => void
}

export function ShelfBook({ entry, books, open, picked, onEdit }: ShelfBookProps) {
  // The cover label and the spoken text use this name, worked out from the entry and the whole
  // shelf, while the tooltip keeps the plain entry.name.
  const name = distinctBookName(entry, books)
  const period = plannerPeriodLabel(entry)
  const spoken = shelfText(open ? 'a11y.bookOpen' : 'a11y.book', { name, period })
  // The sample tag wins over the open one, so an open sample is still marked as a sample; the
  // ribbon and the spoken text tell that it is open. Null leaves the band out altogether.
  const tag = entry.isSample ? shelfText('shelf.sample') : open ? shelfText('shelf.open') : null
  return (
    <button
      type="button"
      className="qm-ui dh-book"
      data-shelf-book={entry.id}
      data-open={open || undefined}
      data-picked={picked || undefined}
      data-twice=""
      aria-label={picked ? spoken + translate(', 선택됨') : spoken}
      title={`${entry.name} · ${period}`}
      style={{ '--dh-accent': paletteColour(entry.cover).accent } as CSSProperties}
      onClick={() => (picked && open ? closePicker() : pickPlanner(entry.id))}
      onDoubleClick={() => void activatePicked(entry.id, activateBookById)}
      onContextMenu={(event) => {
        // Keeps the browser's own context menu from appearing over the book's.
        event.preventDefault()
        // The book is picked before its menu opens, so the card beside it tells of the book that
        // the menu acts on.
        pickPlanner(entry.id)
        void openBookMenu(entry, { x: event.clientX, y: event.clientY }, onEdit)
      }}
    >
      <span className="dh-cover">
        <PlannerMiniature book={entry} width={DESK_HOME.book.width} ribbon={open} />
        {tag && <span className="dh-band">{tag}</span>}
      </span>
      <span className="dh-name">{name}</span>
    </button>
  )
}
