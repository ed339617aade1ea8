// The card of the picked planner: what it is, how far it has come, and the way into it.
import { type CSSProperties, useMemo } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { bookmarkText } from '../../core/bookmarks/texts.ts'
import { periodOf } from '../../core/calendar/period.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { openedCaption, periodCaption } from '../../core/shelf/card-facts.ts'
import { DESK_HOME } from '../../core/shelf/desk-home.ts'
import { shelfText } from '../../core/shelf/texts.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { translate } from '../../core/texts/translate.ts'
import { askCoverEditor } from '../../paper/cover/open-editor.ts'
import { openBookmarkList } from '../../paper/bookmarks/state.ts'
import { PlannerMiniature } from '../../paper/cover/planner-miniature.tsx'
import { openAllPadsSheet } from '../../paper/pads/desk/all-pads-store.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { CardCoverView } from './card-cover.tsx'
import { Composition, useCardSummary, WrittenDays } from './card-parts.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { openComposerEdit } from '../../ui/state/composer.ts'
import { readForwardOpened } from './last-opened.ts'
import { activatePicked, pickerStats } from './planner-picker.ts'
import { activateBookById, distinctBookName, withActiveBook } from './planners.ts'
import { CardSyncLine } from './sync-signs.tsx'

/**
 * Draws one planner's facts and the buttons that act on it. What it shows hangs on the summary,
 * which is 'loading', 'unreadable' or an object: the cover, the body and the bookmark count each
 * test for the object or handle the other two. The name, period and last opening come from the
 * entry and the reading record, so they stand there before the summary arrives. The buttons that
 * need the planner's contents go through activatePicked or withActiveBook with the entry's id,
 * while editing is handed back to the shelf.
 */
interface BookCardProps {
  readonly entry: BookEntry
  /**
   * The whole library is passed along because the name on the card is made by comparing the entry
   * with the others.
   */
  readonly books: readonly BookEntry[]
  /**
   * True for the active planner. It turns "open" into "continue", puts the ribbon on the miniature
   * and decides which links stand at the end of the row.
   */
  readonly open: boolean
  readonly onEdit: () => void
}

/**
 * The shelf gives this component the planner's id as its key, so picking another planner mounts a
 * new card and no summary of the previous one can show through.
 */
export function BookCard({ entry, books, open, onEdit }: BookCardProps) {
  // While this is 'loading' the buttons can already be pressed and the bookmark count reads 0.
  // Only 'unreadable' disables them.
  const summary = useCardSummary(entry, open)
  const today = todayKey()
  const name = distinctBookName(entry, books)
  // The record is looked up by the id in capitals, so an id in small letters must be raised first
  // or it would find nothing. It is read once per id: an opening noted while the card stays up
  // does not change the caption.
  const opened = useMemo(() => readForwardOpened()[entry.id.toUpperCase()], [entry.id])
  const lastOpened = openedCaption(opened, today, open)
  // A bridge may come without `print`. The PDF link therefore needs both this and an open planner,
  // as the form is opened without naming a book.
  const { print } = getBridge()
  // Disables what needs the planner's contents. Editing stays possible, since it works on the
  // entry, and so do the links that appear for the open planner.
  const unreadable = summary === 'unreadable'
  return (
    <article
      className="dh-card-in"
      aria-label={name}
      style={{ '--dh-accent': paletteColour(entry.cover).accent } as CSSProperties}
    >
      <div className="dh-top">
        {typeof summary === 'object' ? (
          <CardCoverView entry={entry} cover={summary.cover} size={DESK_HOME.card.cover} />
        ) : (
          <PlannerMiniature book={entry} width={DESK_HOME.card.cover.width} ribbon={open} />
        )}
        <div className="dh-title">
          <h2>
            {name}
            {entry.isSample && <span className="dh-tag">{shelfText('shelf.sample')}</span>}
          </h2>
          <p>{plannerPeriodLabel(entry)}</p>
          <p className="dh-when">
            <span className="dh-pill">{periodCaption(periodOf(entry), today)}</span>
            {lastOpened}
          </p>
          <CardSyncLine isSample={entry.isSample === true} />
        </div>
      </div>
      <div className="dh-body">
        {summary === 'loading' ? (
          <p className="dh-note">{shelfText('card.loading')}</p>
        ) : unreadable ? (
          <p className="dh-note warning">{shelfText('card.unreadable')}</p>
        ) : (
          <>
            <Composition summary={summary} entry={entry} />
            <WrittenDays summary={summary} entry={entry} today={today} />
          </>
        )}
      </div>
      <div className="dh-actions">
        <button
          type="button"
          className="qm-ui dh-primary"
          disabled={unreadable}
          onClick={() => void activatePicked(entry.id, activateBookById)}
        >
          {shelfText(open ? 'card.continue' : 'card.open')}
        </button>
        <button
          type="button"
          className="qm-ui dh-action"
          title={translate('지난 12주 · 35일 · 형광펜 · 요일 · 할 일 표시를 한 장으로 봐요')}
          disabled={unreadable}
          onClick={() => pickerStats(entry.id)}
        >
          <KitIcon name="chart" size={14} />
          {translate('통계 보기')}
        </button>
        <button type="button" className="qm-ui dh-action" onClick={onEdit}>
          {shelfText('card.edit')}
        </button>
        <button
          type="button"
          className="qm-ui dh-action"
          disabled={unreadable}
          onClick={() => void withActiveBook(entry.id, () => openComposerEdit())}
        >
          {shelfText('card.compose')}
        </button>
        <button
          type="button"
          className="qm-ui dh-action"
          disabled={unreadable}
          onClick={() => void askCoverEditor(entry.id)}
        >
          {shelfText('card.cover')}
        </button>
        <button
          type="button"
          className="qm-ui dh-link"
          title={bookmarkText('listHint')}
          disabled={unreadable}
          onClick={({ currentTarget }) => {
            // Measured during the press itself, because the callback below may run after the
            // planner has been switched, when the button may have moved or gone. The list gets
            // this rectangle and not the element.
            const anchor = currentTarget.getBoundingClientRect()
            void withActiveBook(entry.id, () => openBookmarkList(anchor))
          }}
        >
          {shelfText('card.bookmarks', { n: typeof summary === 'object' ? summary.bookmarks : 0 })} ›
        </button>
        {open && (
          <button type="button" className="qm-ui dh-link" onClick={openAllPadsSheet}>
            {shelfText('card.allPads')} ›
          </button>
        )}
        {!open && <span className="dh-note">{shelfText('card.otherBook')}</span>}
        {open && print && (
          <button type="button" className="qm-ui dh-link" onClick={() => print.openForm()}>
            {shelfText('card.pdf')} ›
          </button>
        )}
      </div>
    </article>
  )
}
