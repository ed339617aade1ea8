// The rows of the menu that the date of a page opens, and which of them can be used.
import { dayIndexOf, dayKeyOfIndex, isDayKey } from '../calendar/day-key.ts'
import { bookHasDay, periodOf, type PeriodSource } from '../calendar/period.ts'
import { insertPageWritten } from '../inserts/pages.ts'
import { itemsAt } from '../pads/on-page.ts'
import { catalogPicker, dayFace, isDayPageKind, shownChoice } from '../page-plan/faces.ts'
import { isDayHidden, isSkipped } from '../page-plan/hidden-days.ts'
import { pageInPlaceOfDay } from '../page-plan/sequence.ts'
import { dayHasWriting, dayRecordOf } from '../page-plan/written-days.ts'
import { dayHasRecord } from '../records/day.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { hasTimeLog } from '../time-log/time-log.ts'
import { canRedateBack, redateForwardLimit } from './redate.ts'
import { canSkipDay } from './skip.ts'

/** The page whose date was pressed. */
export type DateMenuPlace = 'page' | 'kept' | 'weekHead' | 'insertDay' | 'insertSpan'

/**
 * No list in rowsOf holds 'restore' or 'writeDay'; dayMenuRows puts one of them in when the day is
 * skipped or hidden.
 */
export type DateMenuRow =
  | 'useThis'
  | 'openDay'
  | 'move'
  | 'moveDay'
  | 'skip'
  | 'skipDay'
  | 'swap'
  | 'calendar'
  | 'pageDelete'
  | 'addOne'
  | 'arrange'
  | 'restore'
  | 'writeDay'

export interface DateMenuItem {
  /** "—" separates. */
  readonly row: DateMenuRow | '—'
  /**
   * False for a separator as well as for a refused row; only a refused row carries `why`.
   */
  readonly on: boolean
  /** The text that says why the row cannot be used. */
  readonly why?: 'noMoveDay' | 'pastWritten' | 'lastPage'
}

export interface SwapChoice {
  readonly choice: string
  readonly current: boolean
  readonly written: boolean
  /**
   * Set only on the present choice, when the catalogue does not list it and dayFace does not
   * report it as known.
   */
  readonly unknownKind?: true
}

export interface DateMenu {
  readonly rows: readonly DateMenuItem[]
  readonly swap?: readonly SwapChoice[]
}

/**
 * The most days that whyStaying walks back; a longer unbroken run of written days ends there with
 * a refusal.
 */
const MAX_LOOK_BACK = 3660

const rowsOf: Record<DateMenuPlace, readonly (DateMenuRow | '—')[]> = {
  page: ['move', 'skip', 'swap', '—', 'calendar', 'addOne', 'arrange'],
  kept: ['useThis', 'move', 'skip', 'swap', '—', 'calendar', 'addOne', 'arrange'],
  weekHead: ['openDay', 'move', 'skipDay', 'swap'],
  insertDay: ['openDay', 'moveDay', 'skipDay', '—', 'calendar', 'pageDelete', 'addOne', 'arrange'],
  insertSpan: ['pageDelete', 'addOne', 'arrange'],
}

/**
 * Starts from the fixed list of the place, drops or replaces rows by the state of the day, then
 * lets itemOf decide which can be used. On a skipped day, 'insertDay' without a written page gives
 * openDay, restore, separator, calendar, addOne, arrange.
 */
export function dayMenuRows(
  data: PlannerData,
  period: PeriodSource | null,
  day: DayKey,
  where: DateMenuPlace,
  { writtenPage = false }: { readonly writtenPage?: boolean } = {},
): DateMenu {
  // A day that is both skipped and hidden gets 'restore', because skipping is asked first.
  const back = isSkipped(data, day) ? 'restore' : isDayHidden(data, day, period) ? 'writeDay' : null
  if (back && where === 'weekHead') return { rows: [{ row: back, on: true }] }
  const rows = rowsOf[where].flatMap((row) => {
    if (row === 'pageDelete' && !writtenPage) return []
    // An inserted page may lie on a day that has none of its own.
    if (back && (row === 'skip' || row === 'skipDay')) return back
    return back && (row === 'move' || row === 'moveDay') ? [] : row
  })
  return {
    rows: rows.map((row) => itemOf(data, period, day, row)),
    ...(rows.includes('swap') ? { swap: swapChoices(data, period, day) } : {}),
  }
}

function itemOf(data: PlannerData, period: PeriodSource | null, day: DayKey, row: DateMenuRow | '—'): DateMenuItem {
  // `why` is false for rows that move nothing and null for a day that can move, so both fall
  // through to the checks below.
  const why = (row === 'move' || row === 'moveDay') && whyStaying(data, period, day)
  if (why) return { row, on: false, why }
  if ((row === 'skip' || row === 'skipDay') && !canSkipDay(data, period, day))
    return { row, on: false, why: 'lastPage' }
  return { row, on: row !== '—' }
}

/**
 * Null means that the day can move in at least one direction. Forward is asked first, and the walk
 * back runs only when that way is closed.
 */
function whyStaying(data: PlannerData, period: PeriodSource | null, day: DayKey): DateMenuItem['why'] | null {
  if (!isDayKey(day) || !bookHasDay(period, day)) return 'noMoveDay'
  const { max, open, next } = redateForwardLimit(data, period, day)
  if (open || max) return null
  // Chosen before the walk because every failing exit below answers with it: 'pastWritten' when
  // the planner has the `next` day, otherwise 'noMoveDay'.
  const why = next && bookHasDay(period, next) ? 'pastWritten' : 'noMoveDay'
  const index = dayIndexOf(day)!
  // Steps over written days, and the first unwritten one decides alone. With the two days before
  // written and the third empty, canRedateBack is asked about the third only; the edge of the
  // planner ends the walk.
  for (let back = 1; back <= MAX_LOOK_BACK; back++) {
    const earlier = dayKeyOfIndex(index - back)
    if (!bookHasDay(period, earlier)) return why
    if (!dayHasWriting(data, earlier)) return canRedateBack(data, period, day, earlier) ? null : why
  }
  return why
}

function swapChoices(data: PlannerData, period: PeriodSource | null, day: DayKey): readonly SwapChoice[] {
  const bookId = period ? periodOf(period).id : undefined
  const present = shownChoice(data, day)
  const known = catalogPicker('date:page').groups.flatMap((group) => group.items.flatMap((item) => item.choice ?? []))
  const choices = known.map((choice) => ({
    choice,
    current: choice === present,
    written: choiceWritten(data, bookId, day, choice),
  }))
  // A present choice outside the catalogue goes on top as a row of its own, so that the menu still
  // shows what is current.
  if (known.includes(present)) return choices
  const written = choiceWritten(data, bookId, day, present)
  return [
    { choice: present, current: true, written, ...(dayFace(data, day)?.known ? {} : { unknownKind: true }) },
    ...choices,
  ]
}

/** Something is written on the page that the day would show. */
function choiceWritten(data: PlannerData, bookId: string | undefined, day: DayKey, choice: string): boolean {
  // Day page kinds all show the same record of the day, so the answer does not depend on which of
  // them is asked about. Pads, decos and a time log count even when there is no record.
  if (isDayPageKind(choice)) {
    const record = dayRecordOf(data, day)
    const { pads, decos } = itemsAt(data, `d:${day}`)
    return (record && dayHasRecord(record)) || pads.length + decos.length > 0 || hasTimeLog(record, data, day)
  }
  // Any other choice stands for a page in place of the day; without such a page there is nothing
  // written.
  const page = pageInPlaceOfDay(data, bookId, day, choice)
  return page !== null && insertPageWritten(data, page)
}
