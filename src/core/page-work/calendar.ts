// What the pages calendar knows of a day, what it offers there and how it explains that.

import { isoWeekdayOfKey } from '../calendar/day-key.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { hasDayBetween, redateForwardLimit, redateRefusal, type RedateRefusal, writtenBeside } from '../edits/redate.ts'
import { canSkipDay } from '../edits/skip.ts'
import { hiddenDayState, hiddenDayTags } from '../page-plan/hidden-day-texts.ts'
import { isSkipped } from '../page-plan/hidden-days.ts'
import { dayHasWriting } from '../page-plan/written-days.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { dayLabel } from '../texts/dates.ts'
import { redateText as text } from './redate-texts.ts'
import { dayLabelWithWeekday } from './date-texts.ts'
import { datePageText } from './texts.ts'

/**
 * Works out, for one page, what the calendar shows, offers and says on each day. `redateCells`
 * gathers the facts of a day into a cell; the other exported functions read just that cell, some
 * with the picker's mode too, and do not go back to the planner. A cell therefore keeps the state
 * of the moment it was made, and an edit calls for new ones. Days are compared with < and > as
 * keys, which holds as long as keys sort like dates.
 */
export interface RedateCell {
  readonly day: DayKey
  /** The day whose page is worked on. */
  readonly page: DayKey
  readonly pageWritten: boolean
  /**
   * False leaves no action in either mode and adds "Not available" to the label.
   */
  readonly inBook: boolean
  readonly isPage: boolean
  readonly isToday: boolean
  readonly skipped: boolean
  /**
   * Never true together with `carried`; both are false on a day that has nothing on it.
   */
  readonly written: boolean
  /** Nothing stands there but what was carried over from the page, and goes on when that comes. */
  readonly carried: boolean
  /** Other pages stand between the two days. */
  readonly daysBetween: boolean
  /** Null when the page can move here. */
  readonly refusal: RedateRefusal | null
  /**
   * When this is false for the page's own day, the explanation says that it is the last page left.
   */
  readonly canSkip: boolean
  /** Why the weekday rule hides the day; null when it does not. */
  readonly hiddenHelp: string | null
}

/**
 * 'writeDay', 'restore' and 'skip' are also keys of `datePageText`, and `redateActionName` looks
 * them up unchanged: rename them in both places.
 */
export type RedateAction = 'writeDay' | 'restore' | 'move' | 'open' | 'skip'
export type PickerMode = 'calendar' | 'move'

/**
 * Returns a function to be called once for each day shown. What depends on the page alone, the
 * limit forward and whether the page is written, is worked out here once instead of for each cell.
 */
export function redateCells(data: PlannerData, period: PeriodSource | null, page: DayKey, today: DayKey) {
  const limit = redateForwardLimit(data, period, page)
  const pageWritten = dayHasWriting(data, page)
  return (day: DayKey): RedateCell => ({
    ...writingOn(data, page, day),
    day,
    page,
    pageWritten,
    inBook: bookHasDay(period, day),
    isPage: day === page,
    isToday: day === today,
    skipped: isSkipped(data, day),
    daysBetween: hasDayBetween(data, period, page, day),
    refusal: redateRefusal(data, period, page, day, limit),
    canSkip: canSkipDay(data, period, day),
    hiddenHelp: hiddenDayState(data, day, period) === 'off' ? hiddenDayTags(data, day).calendarHelp : null,
  })
}

/**
 * On the page's own day and before it, any writing counts as written. On a later day
 * `writtenBeside` decides, and writing that it does not count makes the day `carried`.
 */
function writingOn(data: PlannerData, page: DayKey, day: DayKey): Pick<RedateCell, 'written' | 'carried'> {
  const hasAny = dayHasWriting(data, day)
  const written = hasAny && (day <= page || writtenBeside(data, page, day))
  return { written, carried: hasAny && !written }
}

/**
 * The order matters: `defaultRedateAction` takes the first entry. A skipped day that the page can
 * move to gives 'restore', 'move', so Enter restores it; an ordinary free day gives 'move', 'open'
 * and perhaps 'skip', so Enter moves the page.
 */
export function redateCellActions(cell: RedateCell, mode: PickerMode): RedateAction[] {
  if (!cell.inBook) return []
  const move: RedateAction[] = cell.refusal ? [] : ['move']
  if (mode === 'move') return move
  if (cell.skipped) return ['restore', ...move]
  if (cell.hiddenHelp) return ['writeDay', ...move]
  return [...move, ...(cell.isPage ? [] : ['open' as const]), ...(cell.canSkip ? ['skip' as const] : [])]
}

/** What Enter and a double click do; they never skip. */
export function defaultRedateAction(cell: RedateCell, mode: PickerMode): RedateAction | null {
  const [first = null] = redateCellActions(cell, mode)
  // When the page's own day can't take the move, 'skip' may stand first and alone. Enter then does
  // nothing, and the skip has to be chosen by name.
  return first === 'skip' ? null : first
}

export function redateActionName(action: RedateAction, { isPage }: RedateCell): string {
  if (action === 'move' || action === 'open') return text(action === 'move' ? 'actionMove' : 'actionOpen')
  return datePageText(action === 'skip' && !isPage ? 'skipDay' : action)
}

/**
 * Entries that do not apply stay in the list as false or null; both callers filter them out before
 * joining.
 */
const facts = (cell: RedateCell) => [
  dayLabelWithWeekday(cell.day),
  cell.isToday && text('today'),
  cell.isPage && text('cellThisPage'),
  cell.skipped && text('stateSkipped'),
  cell.hiddenHelp,
]

/**
 * With English texts, a written page of today reads "Thursday, March 5, Today, This page, A day
 * with writing".
 */
export function redateCellLabel(cell: RedateCell): string {
  const writing = cell.written ? text('cellWritten') : cell.carried && text('stateCarried')
  return [...facts(cell), writing, !cell.inBook && text('cellUnavailable')].filter(Boolean).join(', ')
}

/**
 * "Empty day" is left out for a skipped day and for the page itself, where the other facts already
 * say what the day is.
 */
export function redateCellStatus(cell: RedateCell): string {
  const empty = cell.carried ? text('stateCarried') : !cell.skipped && !cell.isPage && text('stateEmpty')
  return [...facts(cell), cell.written ? text('stateWritten') : empty].filter(Boolean).join(' · ')
}

export function explainRedateCell(cell: RedateCell, mode: PickerMode): string {
  const { day, page, isPage, refusal, hiddenHelp: help } = cell
  const near = !cell.daysBetween
  // Going back has words of its own, because only the page's day leaves the daily pages then. It
  // stays false for a later day or a refused move, and `move` falls back to the general sentence.
  const back = day < page && !refusal && text(near ? 'backExplainNear' : 'backExplain', { page: dayLabel(page) })
  const move = back || text(near ? 'explainMoveNear' : 'explainMove')
  if (mode === 'move') {
    if (!refusal) return move
    if (isPage) return text('moveHint')
    // `whyNoMove` has no reason for an empty page going back, so that case is told apart here;
    // "cannotMove" is left for the rest.
    return whyNoMove(cell) ?? text(day < page && !cell.pageWritten ? 'emptyBack' : 'cannotMove')
  }
  if (help) {
    // ISO weekdays run from 1 for Monday, so 6 and 7 are Saturday and Sunday.
    const weekend = isoWeekdayOfKey(day) > 5
    return text(weekend ? 'explainWeekend' : 'explainDayOff', { help, write: datePageText('writeDay') })
  }
  if (!cell.skipped && !refusal) return move
  // A day that is not skipped gets here only with a refusal, since the line above has returned for
  // the others. Parts that do not apply are false or null and drop out in the join.
  const parts = cell.skipped
    ? [text(refusal ? 'explainRestore' : 'explainRestoreOrMove'), back, refusal === 'ddays' && text('explainDDays')]
    : [
        isPage ? text('pickHint') : whyNoMove(cell),
        cell.canSkip ? text(isPage ? 'explainSkipPage' : 'explainSkipDay') : isPage && datePageText('lastPage'),
      ]
  return parts.filter(Boolean).join(' ')
}

/**
 * Expects a refused cell that is not the page itself; null means that there is no particular
 * reason to tell. D-days come first, as their sentence also says how to make the move possible.
 */
function whyNoMove({ day, page, written, pageWritten, refusal }: RedateCell): string | null {
  if (refusal === 'ddays') return text('explainDDays')
  if (day > page) return written ? null : text('explainNoMove')
  return written && pageWritten ? text('backWritten') : null
}
