// The pages calendar: a month in which a day is picked to move the page there, to skip it, to restore it or to open it.

import { type KeyboardEvent, type Ref, useEffect, useMemo, useRef, useState } from 'react'
import { weekdayShortNames } from '../../core/calendar/date-texts.ts'
import { addDaysToKey, civilOfKey, isDayKey } from '../../core/calendar/day-key.ts'
import { addMonthsToKey, isSameMonth, monthWeeks } from '../../core/calendar/months.ts'
import { weekdayOrder } from '../../core/calendar/weeks.ts'
import {
  defaultRedateAction,
  explainRedateCell,
  type PickerMode,
  type RedateAction,
  redateActionName,
  type RedateCell,
  redateCellActions,
  redateCellLabel,
  redateCells,
  redateCellStatus,
} from '../../core/page-work/calendar.ts'
import { redateText as text } from '../../core/page-work/redate-texts.ts'
import { sharedTasksWarning } from '../../core/page-work/sentences.ts'
import type { DayKey } from '../../core/records/types.ts'
import { monthLabel } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { askBeforeRedate } from '../../store/device/options.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { openDay } from '../../store/nav/open.ts'
import { bookRange, clampDayToBook } from '../../store/nav/position.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { calendarKeySteps } from '../../ui/controls/month-calendar.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { isComposing } from '../../ui/input/composition.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { useToday } from '../../ui/state/today.ts'
import { useSharedOthers } from '../tasks/sharing/running.ts'
import { skipWouldErase } from './date-actions.ts'
import { redatePage, restoreDayWithJournal, skipDayWithJournal } from './page-work.ts'
import { InlineQuestion, type PageQuestion, ToolButton } from './questions.tsx'
import { RecentPageWork } from './recent-work.tsx'

interface RedatePickerProps {
  /**
   * The day whose page is being worked on. It stays the same while other days are picked.
   */
  readonly page: DayKey
  readonly mode: PickerMode
  /** The view goes along with the page, and on when that is skipped. */
  readonly follow: boolean
  /** The one that stands under the calendar. */
  readonly question: PageQuestion | null
  /**
   * Null takes the question away. The owner holds it, so the calendar can only ask for a change.
   */
  readonly onAsk: (question: PageQuestion | null) => void
  readonly onClose: () => void
}

/**
 * Picking a day sets `picked`, which fills the panel below; its buttons, a double click and Enter
 * all end in `run`. That either hands a question to the owner or closes the picker and does the
 * work. The month in view is kept apart from the picked day, so leafing through months doesn't
 * lose the choice.
 */
export function RedatePicker({ page, mode, follow, question, onAsk, onClose }: RedatePickerProps) {
  const data = usePlannerStore((planner) => planner.data)
  const book = usePlannerStore((planner) => planner.activeBook()) ?? null
  const shared = useSharedOthers((others) => others)
  const today = useToday()
  const weekStart = useWeekStart()
  // Kept between renders, so that picking a day or turning the month reuses it; a change of
  // planner data, book, page or today builds it anew.
  const cellOf = useMemo(() => redateCells(data, book, page, today), [data, book, page, today])
  // A move starts with no day picked and shows the hint, as the page's own day is no target. The
  // calendar starts on the page.
  const [picked, setPicked] = useState(mode === 'move' ? null : page)
  const range = bookRange(book)
  // On the last day of a month there is nothing ahead to move to in it.
  const [month, setMonth] = useState(() => (mode === 'move' ? clampDayToBook(addDaysToKey(page, 1), range) : page))
  const grid = useRef<HTMLDivElement>(null)
  const dayPanel = useRef<HTMLDivElement>(null)
  // On a small phone what can be done with the picked day lies below the edge.
  useEffect(() => {
    // Nothing scrolls when the calendar opens, since the picked day is then the page. In a move
    // nothing is picked at first, and there is no panel yet to scroll to.
    if (picked !== page) dayPanel.current?.scrollIntoView({ block: 'nearest' })
  }, [picked, page])
  const asking = question !== null
  // Runs on opening and again when a question goes away. The focused button vanishes with the
  // question, and without this the arrow keys would reach nothing.
  useEffect(() => {
    if (!asking) grid.current?.focus({ preventScroll: true })
  }, [asking])

  // An open question was about the earlier choice, so it goes. The month follows the day: stepping
  // from 31 January to 1 February also turns the page to February.
  const pick = (day: DayKey) => {
    onAsk(null)
    setPicked(day)
    setMonth(day)
  }

  // Questions return before `onClose`, because they are shown inside the picker. The work itself
  // starts after closing. The last branch opens a day directly, or for the remaining action shows
  // it first and opens it only if that succeeded.
  function run(action: RedateAction | null, day: DayKey): void {
    if (!action) return
    // A skip can concern any picked day, and the view goes along only if it is the page's own. A
    // move is about the page in any case and uses `follow` as it is.
    const follows = follow && day === page
    if (action === 'move' && askBeforeRedate()) return onAsk({ about: 'move', day: page, to: day, follow })
    if (action === 'skip' && skipWouldErase(day)) return onAsk({ about: 'skip', day, follow: follows })
    onClose()
    if (action === 'move') redatePage(page, day, follow)
    else if (action === 'skip') skipDayWithJournal(day, follows)
    else if (action === 'restore') restoreDayWithJournal(day, follow)
    else if (action === 'open' || plannerStore.setDayShown(day, true)) openDay(day)
  }

  function onKeyDown(event: KeyboardEvent): void {
    // While a question stands, keys pressed in the grid must not change the day it asks about.
    if (asking || isComposing(event)) return
    // Steps start from the picked day, or from the page while none is picked. Keys that aren't in
    // the table give undefined and are left to the browser, except Enter.
    const next = calendarKeySteps[event.key]?.(picked ?? page)
    if (next === undefined && event.key !== 'Enter') return
    event.preventDefault()
    // A step past the planner's first or last day stops at that day. Undefined can only mean Enter
    // here, which runs the default action of the picked day; holding it down doesn't run it again.
    if (isDayKey(next)) pick(clampDayToBook(next, range))
    else if (next === undefined && picked && !event.repeat) run(defaultRedateAction(cellOf(picked), mode), picked)
  }

  // Months are compared by the first seven characters of the key, year and month, so the day
  // within the month plays no part. If the planner starts on 2025-03-10, going back from April is
  // allowed, as 2025-03 is not before 2025-03. Going on to 2025-02 is not, unless the page lies in
  // that month or earlier.
  const turn = (by: -1 | 1) => {
    const next = addMonthsToKey(month, by)
    // A page that lies outside its planner's days can still be reached.
    const towardsPage = by < 0 ? page.slice(0, 7) <= next.slice(0, 7) : page.slice(0, 7) >= next.slice(0, 7)
    // Only the end that lies in the direction of the turn matters. Without a range there is no
    // edge, and the button stays usable as long as the key is valid.
    const edge = by < 0 ? range?.start : range?.end
    const inside = !edge || (by < 0 ? edge.slice(0, 7) <= next.slice(0, 7) : edge.slice(0, 7) >= next.slice(0, 7))
    return (
      <button
        type="button"
        className="qm-ui"
        aria-label={by < 0 ? translate('이전 달') : translate('다음 달')}
        disabled={!isDayKey(next) || !(inside || towardsPage)}
        onClick={() => setMonth(next)}
      >
        <KitIcon name={by < 0 ? 'chevronLeft' : 'chevronRight'} size={isTouchForm() ? 20 : 14} />
      </button>
    )
  }

  // The `!` relies on `month` holding nothing but valid day keys. That is why the turning buttons
  // are disabled when `isDayKey` rejects the next one.
  const [year, monthNumber] = civilOfKey(month)!
  const days = monthWeeks(month, weekStart, isTouchForm() ? 6 : undefined)
  // Cuts the flat list into rows of seven: 35 days give five rows and 42 give six. A row without a
  // day of this month keeps its place but is hidden from screen readers.
  const weeks = Array.from({ length: Math.ceil(days.length / 7) }, (_, week) => days.slice(week * 7, week * 7 + 7))
  // Looked up by weekday number and not by column, so the names stay right whichever day the week
  // starts on.
  const names = weekdayShortNames()
  return (
    <>
      <div className="pt-month">
        <strong aria-live="polite">{monthLabel(year, monthNumber)}</strong>
        {turn(-1)}
        {turn(1)}
      </div>
      <div
        ref={grid}
        className={`pt-days ${mode}`}
        role="grid"
        tabIndex={0}
        aria-label={monthLabel(year, monthNumber)}
        aria-activedescendant={picked && isSameMonth(picked, month) ? `redate-${picked}` : undefined}
        onKeyDown={onKeyDown}
      >
        <div role="row">
          {weekdayOrder(weekStart).map((weekday) => (
            <span key={weekday} role="columnheader" data-weekday={weekday}>
              {names[weekday]}
            </span>
          ))}
        </div>
        {weeks.map((week) => (
          <div key={week[0]} role="row" aria-hidden={!week.some((day) => isSameMonth(day, month))}>
            {week.map((day) => {
              // An empty element holds the column, so the days after it stay under their weekday.
              if (!isSameMonth(day, month)) return <i key={day} />
              const cell = cellOf(day)
              return (
                <DayCell
                  key={day}
                  cell={cell}
                  picked={day === picked}
                  onPick={() => {
                    pick(day)
                    // The cells can't be reached with Tab, and the grid announces the picked one
                    // through `aria-activedescendant`, which works only while the grid itself has
                    // the focus.
                    grid.current?.focus({ preventScroll: true })
                  }}
                  onRun={() => run(defaultRedateAction(cell, mode), day)}
                />
              )
            })}
          </div>
        ))}
      </div>
      <PickerLegend />
      {question ? (
        <InlineQuestion key={question.about} question={question} onCancel={() => onAsk(null)} onClose={onClose} />
      ) : picked ? (
        <DayPanel
          ref={dayPanel}
          cell={cellOf(picked)}
          mode={mode}
          shared={sharedTasksWarning(data, page, shared)}
          run={run}
        />
      ) : (
        <div className="pt-day">
          <p className="pt-note">{text('moveHint')}</p>
        </div>
      )}
      {mode === 'calendar' && <RecentPageWork onClose={onClose} />}
    </>
  )
}

/**
 * The id is built just as the grid's `aria-activedescendant` builds it, and the two must stay
 * alike. A double click sends its clicks first, so the day is already picked when `onRun` is
 * called.
 */
function DayCell(props: { cell: RedateCell; picked: boolean; onPick: () => void; onRun: () => void }) {
  const { cell, picked, onPick, onRun } = props
  const label = redateCellLabel(cell)
  // The keys are used as class names, and several can apply at once, as for a written page that is
  // today. `target` marks the days without a refusal.
  const marks = {
    page: cell.isPage,
    today: cell.isToday,
    skipped: cell.skipped || cell.hiddenHelp !== null,
    written: cell.written,
    target: !cell.refusal,
  }
  return (
    <button
      type="button"
      id={`redate-${cell.day}`}
      role="gridcell"
      tabIndex={-1}
      className={['qm-ui pt-cell', ...Object.entries(marks).flatMap(([name, on]) => (on ? name : []))].join(' ')}
      title={label}
      aria-label={label}
      aria-selected={picked}
      disabled={!cell.inBook}
      data-twice=""
      onClick={onPick}
      onDoubleClick={onRun}
    >
      <span>{Number(cell.day.slice(8))}</span>
    </button>
  )
}

function PickerLegend() {
  // The keys repeat class names from `marks` in `DayCell`, so a renamed mark has to be renamed
  // here too. The values are the names of the texts.
  const signs = { written: 'legendWritten', page: 'legendPage', skipped: 'legendSkipped', today: 'today' } as const
  return (
    <div className="pt-legend" aria-hidden>
      {Object.entries(signs).map(([sign, name]) => (
        <span key={sign}>
          <i className={sign} />
          {text(name)}
        </span>
      ))}
    </div>
  )
}

interface DayPanelProps {
  readonly ref: Ref<HTMLDivElement>
  readonly cell: RedateCell
  readonly mode: PickerMode
  /**
   * Null when there is nothing to warn of.
   */
  readonly shared: string | null
  readonly run: (action: RedateAction, day: DayKey) => void
}

/**
 * Shows what the picked day is and what can be done with it. The warning about shared tasks is
 * left out when the day is refused.
 */
function DayPanel({ ref, cell, mode, shared, run }: DayPanelProps) {
  // May be null, and then no button gets the primary look.
  const primary = defaultRedateAction(cell, mode)
  // The primary action is taken out here and put back at the end of the row, so it appears once
  // and last. With actions a, b and c and b as primary, the buttons read a, c, b.
  const others = redateCellActions(cell, mode).filter((action) => action !== primary)
  return (
    <div ref={ref} className="pt-day">
      <h3 aria-live="polite">{redateCellStatus(cell)}</h3>
      <p className="pt-note">{explainRedateCell(cell, mode)}</p>
      {!cell.refusal && shared && <p className="pt-note">{shared}</p>}
      <div className="pt-buttons">
        {[...others, ...(primary ? [primary] : [])].map((action) => (
          <ToolButton
            key={action}
            look={action === primary ? 'primary' : 'plain'}
            onPress={() => run(action, cell.day)}
          >
            {redateActionName(action, cell)}
          </ToolButton>
        ))}
      </div>
    </div>
  )
}
