// The card of the picked planner, on glass.
import { type CSSProperties, type MouseEvent, useCallback, useMemo, useState } from 'react'
import { createPortal } from 'react-dom'
import { CardCoverView } from '../../../book/shelf/card-cover.tsx'
import { Composition, useCardSummary, WrittenDays } from '../../../book/shelf/card-parts.tsx'
import { readForwardOpened } from '../../../book/shelf/last-opened.ts'
import { distinctBookName } from '../../../book/shelf/planners.ts'
import { getBridge } from '../../../bridge/current.ts'
import { periodOf } from '../../../core/calendar/period.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { openedCaption, periodCaption } from '../../../core/shelf/card-facts.ts'
import { shelfText } from '../../../core/shelf/texts.ts'
import type { TouchShelfLayout } from '../../../core/shelf/touch-layout.ts'
import type { SyncTone } from '../../../core/sync/status-texts.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { translate } from '../../../core/texts/translate.ts'
import { openBookmarkList } from '../../../paper/bookmarks/state.ts'
import { askCoverEditor } from '../../../paper/cover/open-editor.ts'
import { PlannerMiniature } from '../../../paper/cover/planner-miniature.tsx'
import { openAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { Boundary } from '../../../ui/boundary.tsx'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { overlayPlace } from '../../../ui/overlays/floating.tsx'
import { openComposerEdit } from '../../../ui/state/composer.ts'
import { useSyncStatus } from '../../../ui/state/sync-status.ts'
import { useScrollEdges } from '../../../ui/lists/scroll-edges.ts'
import { activateBookThen, pickShelfBook, type ShelfTilt } from './actions.ts'

/**
 * Shows what is known of the picked planner and offers the ways into it. The summary arrives as an
 * object, or as a word for a state without data, and that decides between the full content and a
 * note. Actions that need the planner open first pass through activateBookThen, and those that
 * belong on the paper also wait for the tilt to leave the shelf. Statistics are the exception:
 * their sheet is loaded on first need and lies over the shelf without opening the planner.
 */
const TouchStatsSheet = onFirstNeed(async () => (await import('./stats-sheet.tsx')).TouchStatsSheet)

/**
 * Card width in pixels from which the written days stand beside the title. At 520 they join the
 * top block; at 519 they follow the composition below.
 */
const WIDE_FROM = 520

interface CardProps {
  readonly entry: BookEntry
  readonly books: readonly BookEntry[]
  /**
   * Whether this is the planner now open. Its pads and PDF links appear only then, since they act
   * on the open planner without switching first.
   */
  readonly open: boolean
  readonly layout: TouchShelfLayout
  readonly tilt: ShelfTilt
  readonly onEdit: () => void
}

/**
 * Keeps just one state of its own, whether the statistics are up. The rest follows from the entry,
 * its summary and the layout, so another picked planner needs no reset here beyond what the
 * summary hook does.
 */
export function TouchBookCard({ entry, books, open, layout, tilt, onEdit }: CardProps) {
  const summary = useCardSummary(entry, open)
  // Anything but an object becomes null, so the code below needs one check for "nothing to show
  // yet". The cover then falls back to the miniature drawn from the entry alone.
  const read = typeof summary === 'object' ? summary : null
  // Told apart from loading, because it disables the buttons that need the planner's data. While
  // loading they stay usable. Editing stays possible in both cases.
  const unreadable = summary === 'unreadable'
  const [stats, setStats] = useState(false)
  const closeStats = useCallback(() => setStats(false), [])
  const body = useScrollEdges('y')
  const today = todayKey()
  const name = distinctBookName(entry, books)
  // The record is keyed by upper-case ids, so the id is raised before the lookup. It is read again
  // only when the card turns to another planner, not on each render.
  const opened = useMemo(() => readForwardOpened()[entry.id.toUpperCase()], [entry.id])
  const wide = layout.card.width >= WIDE_FROM
  // Made once and placed in one of two spots depending on the width. It is null until the summary
  // is read, which React renders as nothing.
  const written = read && <WrittenDays summary={read} entry={entry} today={today} cell={layout.cell} />
  const { print, shell } = getBridge()

  // The action is dropped when the planner does not open, so nothing ever runs against the wrong
  // one.
  const through = (action: () => void) => void activateBookThen(tilt, entry.id, action)
  // Two steps in a fixed order: the planner opens, then the tilt exits and runs the action as its
  // follow-up. An editor asked for any earlier would start while the paper still lies tilted.
  const onPaper = (action: () => void) => through(() => tilt.exit('fit', action))
  function listBookmarks({ currentTarget }: MouseEvent): void {
    // Measured during the click, because opening another planner is asynchronous and the button
    // may have moved or gone by the time the list wants its anchor.
    const anchor = currentTarget.getBoundingClientRect()
    through(() => openBookmarkList(anchor))
  }
  return (
    <article
      className="fw-card"
      aria-label={name}
      data-wide={wide || undefined}
      style={{ '--dh-accent': paletteColour(entry.cover).accent } as CSSProperties}
    >
      <div ref={body} className="fw-card-body qm-scroll-y">
        <div className="fw-card-top">
          <div className="fw-card-cover">
            {read ? (
              <CardCoverView entry={entry} cover={read.cover} size={layout.cover} />
            ) : (
              <PlannerMiniature book={entry} width={layout.cover.width} />
            )}
          </div>
          <div className="fw-card-title">
            <h2>
              {name} {entry.isSample && <span className="fw-tag">{shelfText('shelf.sample')}</span>}
            </h2>
            <p>
              {plannerPeriodLabel(entry)} <span className="fw-tag">{periodCaption(periodOf(entry), today)}</span>
            </p>
            <p>{openedCaption(opened, today, open)}</p>
            <SyncLine isSample={entry.isSample === true} />
          </div>
          {wide && written}
        </div>
        {read ? (
          <>
            <Composition summary={read} entry={entry} />
            {!wide && written}
          </>
        ) : (
          <p className="fw-note">{shelfText(unreadable ? 'card.unreadable' : 'card.loading')}</p>
        )}
        <div className="fw-links">
          <button type="button" className="qm-ui" disabled={unreadable} onClick={listBookmarks}>
            {shelfText('card.bookmarks', { n: read?.bookmarks ?? 0 })} ›
          </button>
          {open && (
            <button type="button" className="qm-ui" onClick={openAllPadsSheet}>
              {shelfText('card.allPads')} ›
            </button>
          )}
          {open && print && (
            <button type="button" className="qm-ui" onClick={() => shell.openSettings('pdf')}>
              {shelfText('card.pdf')} ›
            </button>
          )}
          {!open && <span className="fw-note">{shelfText('card.otherBook')}</span>}
        </div>
      </div>
      <div className="fw-card-foot">
        <button
          type="button"
          className="qm-ui fw-primary"
          disabled={unreadable}
          onClick={() => {
            hapticFeedback.tap()
            pickShelfBook(tilt, entry.id)
          }}
        >
          {shelfText(open ? 'card.continue' : 'card.open')}
        </button>
        <button
          type="button"
          className="qm-ui fw-stats"
          disabled={unreadable}
          onClick={() => {
            // Goes neither through the activation nor the tilt: the sheet is given the entry and
            // can show a planner that is not open.
            hapticFeedback.tap()
            setStats(true)
          }}
        >
          <Icon name="chart" font={13} />
          {translate('통계 보기')}
        </button>
        <div className="fw-card-more">
          <button type="button" className="qm-ui" onClick={onEdit}>
            {shelfText('card.edit')}
          </button>
          <button
            type="button"
            className="qm-ui"
            disabled={unreadable}
            onClick={() => through(() => openComposerEdit('days'))}
          >
            {shelfText('card.compose')}
          </button>
          <button
            type="button"
            className="qm-ui"
            disabled={unreadable}
            onClick={() => onPaper(() => void askCoverEditor(entry.id))}
          >
            {shelfText('card.cover')}
          </button>
        </div>
      </div>
      {stats &&
        createPortal(
          <Boundary name="statistics">
            <TouchStatsSheet book={entry} name={name} onClose={closeStats} onPress={({ run }) => onPaper(run)} />
          </Boundary>,
          overlayPlace(),
        )}
    </article>
  )
}

/** Samples never leave their device. */
function SyncLine({ isSample }: { isSample: boolean }) {
  // The hook stands before the early return, so it runs for samples too and the order of hooks
  // stays the same between renders. A missing status and an empty line both end in the "sync off"
  // text.
  const status = useSyncStatus()
  if (isSample || !status?.line) return <p>{shelfText('card.syncOff')}</p>
  return (
    <p>
      <SyncDot tone={status.tone} /> {status.line}
    </p>
  )
}

/**
 * The satisfies clause makes the compiler demand a token for each SyncTone, so a new tone cannot
 * slip through without a colour.
 */
const toneTokens = {
  off: 'gray-3',
  ok: 'green',
  busy: 'blue',
  offline: 'ink-soft',
  warn: 'orange',
  error: 'red',
} satisfies Record<SyncTone, string>

/**
 * The token completes the name of a CSS variable: "offline" gives var(--qm-ink-soft).
 */
export const SyncDot = ({ tone }: { tone: SyncTone }) => (
  <i className="fw-sync-dot" style={{ background: `var(--qm-${toneTokens[tone]})` }} />
)
