// The card of the picked planner: what it is, how far it has come, and the way into it.
import { type CSSProperties, useEffect, useMemo, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { bookmarkText } from '../../core/bookmarks/texts.ts'
import { periodOf } from '../../core/calendar/period.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { BookEntry, DayKey } from '../../core/records/types.ts'
import {
  cardCompositionText,
  heatCells,
  openedCaption,
  periodCaption,
  writtenDaysSummary,
} from '../../core/shelf/card-facts.ts'
import { DESK_HOME } from '../../core/shelf/desk-home.ts'
import { shelfText } from '../../core/shelf/texts.ts'
import { monthDaySlash } from '../../core/texts/dates.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { translate } from '../../core/texts/translate.ts'
import { askCoverEditor } from '../../paper/cover/open-editor.ts'
import { openBookmarkList } from '../../paper/bookmarks/state.ts'
import { PlannerMiniature } from '../../paper/cover/planner-miniature.tsx'
import { openAllPadsSheet } from '../../paper/pads/desk/all-pads-store.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { DeskCardCover } from './card-cover.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { openComposerEdit } from '../../ui/state/composer.ts'
import { readForwardOpened } from './last-opened.ts'
import { activatePicked, pickerStats } from './planner-picker.ts'
import {
  activateBookById,
  type BookCardSummary,
  cachedCardSummary,
  distinctBookName,
  withActiveBook,
} from './planners.ts'
import { CardSyncLine } from './sync-signs.tsx'

interface BookCardProps {
  readonly entry: BookEntry
  readonly books: readonly BookEntry[]
  readonly open: boolean
  readonly onEdit: () => void
}

export function BookCard({ entry, books, open, onEdit }: BookCardProps) {
  const summary = useCardSummary(entry, open)
  const today = todayKey()
  const name = distinctBookName(entry, books)
  const opened = useMemo(() => readForwardOpened()[entry.id.toUpperCase()], [entry.id])
  const lastOpened = openedCaption(opened, today, open)
  const { print } = getBridge()
  const unreadable = summary === 'unreadable'
  return (
    <article
      className="dh-card-in"
      aria-label={name}
      style={{ '--dh-accent': paletteColour(entry.cover).accent } as CSSProperties}
    >
      <div className="dh-top">
        {typeof summary === 'object' ? (
          <DeskCardCover entry={entry} cover={summary.cover} />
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
            <Composition summary={summary} />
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
          {shelfText('card.settings')}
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
        {open && print && (
          <button type="button" className="qm-ui dh-link" onClick={() => print.openForm()}>
            {shelfText('card.pdf')} ›
          </button>
        )}
      </div>
    </article>
  )
}

type CardState = BookCardSummary | 'loading' | 'unreadable'

/** Of the open planner it follows every edit. */
function useCardSummary(entry: BookEntry, open: boolean): CardState {
  const version = usePlannerStore((planner) => (open ? planner.version : 0))
  const [state, setState] = useState<CardState>('loading')
  useEffect(() => {
    let current = true
    void cachedCardSummary(entry).then((summary) => current && setState(summary ?? 'unreadable'))
    return () => void (current = false)
  }, [entry, open, version])
  return state
}

function Composition({ summary }: { summary: BookCardSummary }) {
  const { lines, kinds } = cardCompositionText(summary.pattern)
  return (
    <div className="dh-composition">
      <dl>
        {lines.map(({ head, text }) => (
          <div key={head}>
            <dt>{head}</dt>
            <dd>{text}</dd>
          </div>
        ))}
      </dl>
      {kinds.length > 0 && (
        <ul>
          {kinds.map((kind) => (
            <li key={kind}>{kind}</li>
          ))}
        </ul>
      )}
    </div>
  )
}

function WrittenDays({ summary, entry, today }: { summary: BookCardSummary; entry: BookEntry; today: DayKey }) {
  const { count, first, last } = writtenDaysSummary(summary.written, periodOf(entry), today)
  return (
    <div className="dh-written">
      <p>
        <b>{count ? shelfText('card.written', { n: count }) : shelfText('card.writtenNone')}</b>
        {first && last && (
          <span>{shelfText('card.writtenSpan', { first: monthDaySlash(first), last: monthDaySlash(last) })}</span>
        )}
      </p>
      <HeatStrip written={summary.written} entry={entry} today={today} />
    </div>
  )
}

const { cell, gap } = DESK_HOME.heat
const heatSizes = { gridTemplateRows: `repeat(7, ${cell}px)`, gridAutoColumns: cell, gap }

function HeatStrip({ written, entry, today }: { written: readonly DayKey[]; entry: BookEntry; today: DayKey }) {
  const cells = useMemo(
    () => heatCells(written, periodOf(entry), today, weekStartDay()).flat(),
    [written, entry, today],
  )
  const n = cells.filter(({ state }) => state === 'w').length
  return (
    <div className="dh-heat" role="img" aria-label={shelfText('a11y.heat', { n })} style={heatSizes}>
      {cells.map(({ day, state, today: isToday }) => (
        <i key={day} className={isToday ? `${state} today` : state} />
      ))}
    </div>
  )
}
