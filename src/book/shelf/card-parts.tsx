// What the card of a planner tells on every shelf: what it is made of, and the days that were written on.
import { useEffect, useMemo, useState } from 'react'
import { periodOf } from '../../core/calendar/period.ts'
import type { BookEntry, DayKey } from '../../core/records/types.ts'
import { cardCompositionText, heatCells, writtenDaysSummary, writtenSpanText } from '../../core/shelf/card-facts.ts'
import { DESK_HOME } from '../../core/shelf/desk-home.ts'
import { shelfText } from '../../core/shelf/texts.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { type BookCardSummary, cachedCardSummary } from './planners.ts'
import './card-parts.css'

/**
 * Loads the summary of a planner and turns it into the parts a card shows. The hook returns one of
 * the two words until or unless a summary is there, and a caller must rule both out before it
 * hands the summary to the parts. Composition reads the pattern, WrittenDays reads the written
 * days, and the strip of squares under it is drawn from those same days.
 */
type CardState = BookCardSummary | 'loading' | 'unreadable'

/** Of the open planner it follows every edit. */
export function useCardSummary(entry: BookEntry, open: boolean): CardState {
  // A closed planner selects the constant 0, so edits to the open one neither redraw its card nor
  // load its summary again.
  const version = usePlannerStore((planner) => (open ? planner.version : 0))
  // 'loading' is only the first state. When the version changes, the old summary stays up until
  // the new one arrives, so the card does not flicker at each edit.
  const [state, setState] = useState<CardState>('loading')
  useEffect(() => {
    // Each run of the effect has its own flag. If the entry or version changes before the answer
    // comes, the cleanup lowers it and the late answer is dropped instead of overwriting a newer
    // one.
    let current = true
    // An answer of null or undefined means the planner could not be summed up, and becomes
    // 'unreadable'.
    void cachedCardSummary(entry).then((summary) => current && setState(summary ?? 'unreadable'))
    return () => void (current = false)
  }, [entry, open, version])
  return state
}

export function Composition({ summary, entry }: { summary: BookCardSummary; entry: BookEntry }) {
  // The second argument says whether the planner has an end. The heads serve as keys below, as do
  // the kinds, so neither list may hold the same text twice.
  const { lines, kinds } = cardCompositionText(summary.pattern, periodOf(entry).end !== undefined)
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

interface WrittenDaysProps {
  readonly summary: BookCardSummary
  readonly entry: BookEntry
  readonly today: DayKey
  /** The side of a day's square, in pixels. */
  readonly cell?: number
}

export function WrittenDays(props: WrittenDaysProps) {
  const { summary, entry, today } = props
  const { count, first, last } = writtenDaysSummary(summary.written.days, periodOf(entry))
  // Shown when the count is 0. It keeps apart a planner with writing outside its days from one
  // with no writing.
  const withoutDays = shelfText(summary.holdsWriting ? 'card.writtenElsewhere' : 'card.writtenNone')
  return (
    <div className="dh-written">
      <p>
        <b>{count ? shelfText('card.written', { n: count }) : withoutDays}</b>
        {first && last && <span>{writtenSpanText(first, last, periodOf(entry), today)}</span>}
      </p>
      <HeatStrip {...props} />
    </div>
  )
}

/**
 * Takes the same props as WrittenDays, which passes them on whole. Without `cell` the size from
 * DESK_HOME applies.
 */
function HeatStrip({ summary: { written }, entry, today, cell = DESK_HOME.heat.cell }: WrittenDaysProps) {
  // Seven rows of fixed height, with columns added as the cells need them.
  const heatSizes = { gridTemplateRows: `repeat(7, ${cell}px)`, gridAutoColumns: cell, gap: DESK_HOME.heat.gap }
  const cells = useMemo(
    () => heatCells(written.days, periodOf(entry), today, weekStartDay()).flat(),
    [written, entry, today],
  )
  // The spoken label counts the squares in state 'w' of this strip, not the number written above
  // it.
  const n = cells.filter(({ state }) => state === 'w').length
  return (
    <div className="dh-heat" role="img" aria-label={shelfText('a11y.heat', { n })} style={heatSizes}>
      {cells.map(({ day, state, today: isToday }) => (
        <i key={day} className={isToday ? `${state} today` : state} />
      ))}
    </div>
  )
}
