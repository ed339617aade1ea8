// Which pads and stickers a view of the planner shows: on its paper and on the desk beside it.

import { isDayKey } from '../calendar/day-key.ts'
import { weekDays, type WeekStartNumber } from '../calendar/weeks.ts'
import type { InsertDays } from '../inserts/day-boxes.ts'
import { type HasExt } from '../records/ext-bag.ts'
import { namespaceIndex, perNamespace } from '../records/per-namespace.ts'
import type { DayKey, PageKey } from '../records/types.ts'
import type { ShownDays } from '../weekly/layout.ts'
import { dayPadsOf, pinsOf } from './desk/order.ts'
import {
  byStackOrder,
  type DecoView,
  DECO_NS_RE,
  normalizeDeco,
  normalizePad,
  PAD_NS_RE,
  type PadView,
} from './records.ts'

export interface WeeklyPaperPage {
  readonly kind: 'weekly'
  /** Of a week that begins on Sunday, the day after that Sunday. */
  readonly monday: DayKey
  readonly weekStart: WeekStartNumber
  readonly pages?: number
  /** The page of the week, when it is not the first. */
  readonly pk?: number
  /** The days that have a column, when some have none. */
  readonly shown?: ShownDays
  /** The days stand in the cells of the weekly diary, not in columns. */
  readonly cells?: true
  /** The first day of the week for what was stuck on before its spot in its day was kept, where that is another. */
  readonly unnoted?: WeekStartNumber
}

export interface MonthPaperPage extends Pick<WeeklyPaperPage, 'unnoted'> {
  readonly kind: 'month'
  readonly month: string
  readonly pages?: number
  readonly pk?: number
  readonly weekStart?: WeekStartNumber
  /** Whose calendar the page shows, if it has one. */
  readonly calendar?: 'month' | 'ledger'
}

export type PageView =
  | { readonly kind: 'daily'; readonly day: DayKey }
  | { readonly kind: 'dailyBook'; readonly days: readonly DayKey[] }
  | WeeklyPaperPage
  | { readonly kind: 'weeklyBook'; readonly mondays: readonly DayKey[]; readonly weekStart: WeekStartNumber }
  | {
      readonly kind: 'insert'
      readonly id: string
      readonly anchor?: PageKey
      readonly part?: 1 | 2
      readonly days?: InsertDays
    }
  | MonthPaperPage
  | { readonly kind: 'home' | 'cover' | 'other' }

export interface ShownItem {
  readonly ns: string
  readonly id: string
  /** The day's column on a weekly page. */
  readonly col?: number
}

export interface DeskRecord {
  readonly id: string
  /** "3/5", on weekly views with the weekday before it. */
  readonly tag: string
}

export interface ShownItems {
  readonly pads: readonly ShownItem[]
  readonly decos: readonly ShownItem[]
  readonly seenDay: DayKey
  readonly desk: { readonly pin: readonly string[]; readonly day: readonly DeskRecord[] } | null
  readonly lost: readonly string[]
  /** Items of the shown days that lie on the other kind of page. */
  readonly marks: { readonly weekly?: number; readonly daily?: readonly DayKey[] }
}

export function clampPageIndex(index: number | undefined, pages: number | undefined): number {
  return Math.min(Math.max(index ?? 0, 0), Math.max(pages ?? 1, 1) - 1)
}

/** The key of a monthly page: "i:m:2026-03". */
export function monthPageAnchor(month: string): PageKey {
  return `i:m:${month}`
}

export function monthOfAnchor(at: PageKey): string | null {
  return /^i:m:\d{4}-(?:0[1-9]|1[0-2])$/.test(at) ? at.slice(4) : null
}

export function daysOfView(view: PageView, today: DayKey): readonly DayKey[] {
  switch (view.kind) {
    case 'daily':
      return [view.day]
    case 'dailyBook':
      return view.days
    case 'weekly':
      return weekDays(view.monday, view.weekStart)
    case 'weeklyBook':
      return view.mondays.flatMap((monday) => weekDays(monday, view.weekStart))
    case 'insert':
      return dayOfAnchor(view.anchor) ?? []
    default:
      return [today]
  }
}

/** The day that a new pad on the desk belongs to. */
export function seenDayOfView(view: PageView, today: DayKey): DayKey {
  const days = daysOfView(view, today)
  return days.includes(today) ? today : (days[0] ?? today)
}

function dayOfAnchor(at: PageKey | undefined): [DayKey] | null {
  const day = at?.startsWith('d:') ? at.slice(2) : ''
  return isDayKey(day) ? [day] : null
}

interface Placed<View> {
  readonly ns: string
  readonly id: string
  readonly view: View
}

// Both by the key of their page, so that a view asks only for its own.
const placedPads = namespaceIndex(
  PAD_NS_RE,
  ({ ns, id, item }): Placed<PadView> => ({ ns, id, view: normalizePad(item) }),
  ({ view }) => view.at,
)

/** The pads of a place that lie beside its page, as they are stored. */
export const deskPadsAt = namespaceIndex(
  PAD_NS_RE,
  (entry) => (normalizePad(entry.item).where === 'desk' ? entry : null),
  ({ item }) => normalizePad(item).at,
).at

const placedDecos = namespaceIndex(
  DECO_NS_RE,
  ({ ns, id, item }): Placed<DecoView> => ({ ns, id, view: normalizeDeco(item) }),
  ({ view }) => view.at,
)
const lostPads = perNamespace(PAD_NS_RE, (pads) =>
  pads.filter(({ item }) => normalizePad(item).lost).map(({ id }) => id),
)

export type ItemOnPaper<View> = Placed<View> & Pick<ShownItem, 'col'>

type ByPage<View> = (at: PageKey) => readonly Placed<View>[]

interface Placement {
  readonly pads: ByPage<PadView>
  readonly decos: ByPage<DecoView>
}

function placementOf(data: HasExt): Placement {
  return { pads: (at) => placedPads.at(data, at), decos: (at) => placedDecos.at(data, at) }
}

/** Whether a pad on paper or beside it, or a sticker, belongs to the page key. */
export function hasItemsAt(data: HasExt, at: PageKey): boolean {
  const { pads, decos } = placementOf(data)
  return pads(at).length > 0 || decos(at).length > 0
}

/** The pads and stickers whose placement names the page key. */
export function itemsAt(data: HasExt, at: PageKey) {
  const { pads, decos } = placementOf(data)
  return { pads: pads(at), decos: decos(at) }
}

/** Every page key that carries a pad or a sticker. */
export function keysWithItems(data: HasExt): Iterable<PageKey> {
  return new Set([...placedPads.keys(data), ...placedDecos.keys(data)])
}

/** What lies on the paper of a view, each kind from the bottom to the top. */
export function itemsOfView(data: HasExt, view: PageView) {
  const { pads, decos } = placementOf(data)
  return { pads: shownOf(pads, view), decos: shownOf(decos, view) }
}

/** The page's own, and that of the week beside it which may keep what lies on this one's Sunday. */
const insertKeysOf = ({ id, days }: Extract<PageView, { kind: 'insert' }>): PageKey[] => [
  `i:${id}`,
  ...(days?.beside ? [`i:${days.beside.id}`] : []),
]

/** Whether a page has anything to show of pads and stickers: on its paper, or on the other page of its days. */
export function hasItemsOnView(data: HasExt, view: PageView): boolean {
  if (view.kind === 'insert') return insertKeysOf(view).some((at) => hasItemsAt(data, at))
  if (view.kind === 'month') return hasItemsAt(data, monthPageAnchor(view.month))
  return daysOfView(view, '').some((day) => hasItemsAt(data, `d:${day}`))
}

export function viewPadsAndDecos(
  data: HasExt,
  view: PageView,
  today: DayKey,
  { phone = false }: { phone?: boolean } = {},
): ShownItems {
  const placement = placementOf(data)
  const { pads, decos } = itemsOfView(data, view)
  const named = ({ ns, id, col }: ShownItem): ShownItem => (col === undefined ? { ns, id } : { ns, id, col })
  return {
    pads: pads.map(named),
    decos: decos.map(named),
    seenDay: seenDayOfView(view, today),
    desk: phone && (view.kind === 'month' || view.kind === 'home') ? null : deskOf(placement, view, today),
    lost: lostPads(data).flat(),
    marks: marksOf(data, view),
  }
}

type OnPaper = Pick<DecoView, 'pg' | 'pk' | 'z' | 't'>

function shownOf<View extends OnPaper>(items: ByPage<View>, view: PageView): ItemOnPaper<View>[] {
  const found: ItemOnPaper<View>[] = []
  const take = (at: PageKey, fits: (view: View) => boolean, col?: number) => {
    for (const item of items(at)) if (fits(item.view)) found.push({ ...item, col })
  }
  const onPage = (pages: number | undefined, pk: number | undefined) => (item: View) =>
    clampPageIndex(item.pk, pages) === clampPageIndex(pk, pages)
  switch (view.kind) {
    case 'daily':
    case 'dailyBook':
      for (const day of daysOfView(view, '')) take(`d:${day}`, (item) => item.pg === 'd')
      break
    case 'weekly':
    case 'weeklyBook': {
      const here = view.kind === 'weekly' ? onPage(view.pages, view.pk) : () => true
      for (const [i, day] of daysOfView(view, '').entries())
        take(`d:${day}`, (item) => item.pg === 'w' && here(item), i % 7)
      break
    }
    case 'insert':
      for (const at of insertKeysOf(view)) take(at, (item) => item.pg === (view.part === 2 ? 'i2' : 'i'))
      break
    case 'month': {
      const here = onPage(view.pages, view.pk)
      take(monthPageAnchor(view.month), (item) => item.pg === 'i' && here(item))
    }
  }
  return found.sort((a, b) => byStackOrder({ ...a.view, id: a.id }, { ...b.view, id: b.id }))
}

function deskOf({ pads }: Placement, view: PageView, today: DayKey): NonNullable<ShownItems['desk']> {
  const days = daysOfView(view, today)
  const ofDays = [...new Set(days)].flatMap((day) => pads(`d:${day}`))
  const day = dayPadsOf(ofDays, days, view.kind === 'weekly' || view.kind === 'weeklyBook')
  return {
    pin: pinsOf(pads('pin')).map(({ id }) => id),
    day: day.map(({ id, tag }) => ({ id, tag })),
  }
}

export function marksOf(data: HasExt, view: PageView): ShownItems['marks'] {
  const { pads, decos } = placementOf(data)
  const count = (day: DayKey, pg: 'd' | 'w') =>
    [...pads(`d:${day}`), ...decos(`d:${day}`)].filter((item) => item.view.pg === pg).length
  if (view.kind === 'daily') return { weekly: count(view.day, 'w') }
  if (view.kind === 'weekly') return { daily: daysOfView(view, '').filter((day) => count(day, 'd') > 0) }
  return {}
}
