// The planner's pads as lists: all of them, and those of the memo board.
import { compareText } from '../../base/text.ts'
import { weekdayShortNamesMondayFirst } from '../../calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../calendar/day-key.ts'
import { padInkOf } from '../../ink/on-pad.ts'
import type { HasExt } from '../../records/ext-bag.ts'
import { namespaceIndex } from '../../records/per-namespace.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import { monthDaySlash } from '../../texts/dates.ts'
import { translate } from '../../texts/translate.ts'
import { monthOfAnchor, itemsAt } from '../on-page.ts'
import { dayOfPlace } from '../paper-page.ts'
import { paperPadText } from '../paper-texts.ts'
import { normalizePad, PAD_NS_RE, type PadView } from '../records.ts'
import { sideText } from '../side-texts.ts'
import { padText } from '../texts.ts'
import { padListText } from './list-texts.ts'
import { lostStickersOf } from './put-back.ts'

/**
 * Descending by `t`, with the id as tie-break, so that pads of the same `t` keep a fixed order.
 */
const newestFirst = (a: { id: string; t: string }, b: { id: string; t: string }) =>
  compareText(b.t, a.t) || compareText(a.id, b.id)

/**
 * A flat copy of the normalized view with what the lists need worked out once, so that sorting and
 * labelling don't read the stored record again.
 */
export interface PadEntry extends Pick<PadView, 'look' | 'text' | 'lost' | 'at' | 'pg' | 'pk' | 't'> {
  readonly id: string
  readonly ns: string
  /** The first line that has words. */
  readonly first: string
  readonly kind: 'paper' | 'pinned' | 'day'
  /**
   * Null for a place that names no day, such as the pinned zone, the cover or a month page.
   */
  readonly day: DayKey | null
  readonly where: string
}

export interface AllPads extends Record<PadEntry['kind'], readonly PadEntry[]> {
  readonly lostStickers: readonly string[]
}

/**
 * Each stored item in a namespace that matches `PAD_NS_RE` becomes one entry. The resulting list
 * is shared between callers, so it must not be sorted in place.
 */
const entries = namespaceIndex(
  PAD_NS_RE,
  ({ ns, id, item }): PadEntry => {
    const view = normalizePad(item)
    const { look, text, lost, at, pg, pk, t } = view
    // Whatever is not on the desk counts as paper, the cover included. On the desk only the place
    // `pin` is pinned; the rest goes by day.
    const kind = view.where !== 'desk' ? 'paper' : at === 'pin' ? 'pinned' : 'day'
    // Trimming first drops leading blank lines: "\n  milk \neggs" gives "milk". A pad without
    // words gives an empty string.
    const first = text.trim().split('\n', 1)[0]!.trim()
    return {
      id,
      ns,
      look,
      text,
      lost,
      at,
      pg,
      pk,
      t,
      first,
      kind,
      day: dayOfPlace(at),
      where: placeLabel(view),
    }
  },
  () => null,
)

/** The same list for as long as no pad changes. */
export const listedPads = (data: HasExt): readonly PadEntry[] => entries.all(data)

function placeLabel({ where, at }: PadView): string {
  if (where === 'cover') return translate('표지')
  // The day is tried before the month, and what has neither falls through to the general label of
  // the desk or the paper. A month such as 2026-05 is cut after its fifth character and read as a
  // number, which gives 5.
  const [day, month] = [dayOfPlace(at), monthOfAnchor(at)]
  if (day) return padText(where === 'desk' ? 'list.deskTag' : 'list.paperTag', { md: monthDaySlash(day) })
  if (month) return paperPadText('monthPage', { m: Number(month.slice(5)) })
  return where === 'desk' ? padText('list.pinned') : translate('종이')
}

/** The pads of the shown `days` lead those of the other days. */
export function allPadsList(data: HasExt, days: readonly DayKey[]): AllPads {
  const all = entries.all(data)
  // Day keys sort as text, so the newest day comes first. An entry without a day counts as an
  // empty string and goes last.
  const byDay = (a: PadEntry, b: PadEntry) => compareText(b.day ?? '', a.day ?? '') || newestFirst(a, b)
  // With the days 5/2 and 5/1 shown, their pads rank 0 and 1 and all other pads rank 2, the length
  // of the list. A null day is never found among them, so it takes that last rank too.
  const rank = ({ day }: PadEntry) => (days.includes(day!) ? days.indexOf(day!) : days.length)
  // `filter` makes a new array, which is why the sorts below leave the shared list as it was.
  const of = (kind: PadEntry['kind']) => all.filter((entry) => entry.kind === kind)
  return {
    pinned: of('pinned').sort(newestFirst),
    day: of('day').sort((a, b) => rank(a) - rank(b) || byDay(a, b)),
    paper: of('paper').sort(byDay),
    lostStickers: lostStickersOf(data).map(({ id }) => id),
  }
}

/**
 * A pinned pad qualifies whatever days are shown, a day's pad only while its day is among them,
 * and one on paper never does.
 */
export function offersPutBack({ kind, day }: PadEntry, days: readonly DayKey[]): boolean {
  return kind === 'pinned' || (kind === 'day' && days.includes(day!))
}

export function deskZoneLabel({ kind, day, where }: PadEntry): string {
  if (kind === 'pinned') return sideText('zone.top')
  // Cutting 2026-05-02 and reading the parts as numbers drops the leading zeros: `m` is 5 and `d`
  // is 2. Pads on paper keep the label from `placeLabel`.
  return kind === 'day' && day ? padListText('dayZone', { m: Number(day.slice(5, 7)), d: Number(day.slice(8)) }) : where
}

export interface BoardEntry extends Pick<PadView, 'at' | 'sz' | 'look' | 'lookKnown' | 'text' | 'fold'> {
  readonly id: string
  readonly ns: string
  readonly hasInk: boolean
  /** The number of the last text that came from another window. */
  readonly seq?: number
}

export interface BoardModel {
  readonly book: 'ready' | 'unreadable' | 'none'
  readonly bookId: string | null
  readonly planner: string
  readonly today: DayKey
  readonly todayHead: string
  readonly pinned: readonly BoardEntry[]
  readonly day: readonly BoardEntry[]
}

/**
 * The facts are passed through unchanged. Both lists stay empty unless the book is `ready`, even
 * when `data` holds pads.
 */
export function boardModelOf(
  data: HasExt,
  facts: Pick<BoardModel, 'book' | 'bookId' | 'planner' | 'today'>,
): BoardModel {
  const { book, today } = facts
  // A day's place can hold pads on its paper as well, so `flatMap` keeps those on the desk.
  // Sorting has to come before the `map`, which drops the `t` that the order needs.
  const deskPads = (place: PageKey) =>
    (book === 'ready' ? itemsAt(data, place).pads : [])
      .flatMap(({ ns, id, view }) => (view.where === 'desk' ? { ...view, ns, id } : []))
      .sort(newestFirst)
      .map(({ id, ns, at, sz, look, lookKnown, text, fold }) => {
        const hasInk = padInkOf(data, id).ink !== undefined
        return { id, ns, at, sz, look, lookKnown, text, fold, hasInk }
      })
  // ISO weekdays run from 1 for Monday to 7, the names from index 0. 2026-05-02 is a Saturday, so
  // 6 becomes index 5.
  const wdOf = weekdayShortNamesMondayFirst()[isoWeekdayOfKey(today) - 1]!
  const todayHead = padListText('todayHead', { md: monthDaySlash(today), wdOf })
  return { ...facts, todayHead, pinned: deskPads('pin'), day: deskPads(`d:${today}`) }
}
