// A planner's composition as it is chosen before there is a planner: a face for every weekday, the days off, and cards for the
// pages that come in between. Here it becomes the rules of a new planner.
import { isRecord } from '../base/json.ts'
import type { NoteLook } from '../inserts/kinds.ts'
import { INSERT_PLACES, type InsertPlaceName } from '../inserts/places.ts'
import { INSERT_ROWS, type InsertWith } from '../inserts/table.ts'
import type { ExtBag, ExtRecord, IsoTime } from '../records/types.ts'
import { compositionLimits } from './composition.ts'
import { PAGE_FACE_KINDS } from './faces.ts'
import { mergePageLooks, type PageLooks } from './looks.ts'
import { LAYOUT, newPagePlanRule, type PagePlanRule, tidyWeekdayList, WEEKEND } from './rules.ts'

export type BaseFace = (typeof PAGE_FACE_KINDS)[number]

export type InsertCard = InsertWith<'card'>
interface CardRow {
  readonly k: string
  readonly look: NoteLook | undefined
  /** Where it goes unless another place is chosen. */
  readonly usual: Omit<InsertPlacement, 'card'>
  readonly places: readonly InsertPlaceName[]
}

const cards = INSERT_ROWS.flatMap((row) => (row.card ? [{ ...row, ...row.card }] : [])).sort(
  (a, b) => a.order - b.order,
)

/** What may be added to a planner, as the cards to choose from. */
export const INSERT_CARDS = Object.fromEntries(
  cards.map(({ id, k, look, usual, places }) => [id, { k, look, usual, places }]),
) as Readonly<Record<InsertCard, CardRow>>

export interface InsertPlacement {
  readonly card: InsertCard
  readonly place: InsertPlaceName
  /** ISO weekdays, for "wdAfter". */
  readonly wd?: readonly number[]
  /** Pages, for "bookEnd". */
  readonly n?: number
  /** The rule of an existing planner that it was read from. */
  readonly rule?: string
}

export interface PagePlan extends Pick<PageLooks, 'w' | 'm'>, Partial<Pick<PageLooks, 'mv' | 'mc'>> {
  /** The face of the day's own page, Monday first. */
  readonly base: readonly BaseFace[]
  /** ISO weekdays off. */
  readonly off: readonly number[]
  readonly inserts: readonly InsertPlacement[]
}

export const PAGES_AT_THE_END = 10

/** Whether a message of another window holds a plan. Single cards in it may still be unknown here. */
export function isPagePlan(value: unknown): value is PagePlan {
  if (!isRecord(value)) return false
  const { base, off, inserts, w, m } = value
  return (
    Array.isArray(base) &&
    base.length === 7 &&
    base.every((face) => (PAGE_FACE_KINDS as readonly unknown[]).includes(face)) &&
    Array.isArray(off) &&
    Array.isArray(inserts) &&
    inserts.every(isRecord) &&
    typeof w === 'string' &&
    typeof m === 'string'
  )
}

type RuleContent = Omit<PagePlanRule, 'o' | 't'>

/** The ledger has a kind of its own for weeks and for months. */
export function insertKindAt(card: InsertCard, place: InsertPlaceName): string {
  const ledger = { week: 'ledgerw', month: 'ledgerm' }[INSERT_PLACES[place].every as string]
  return (card === 'ledger' && ledger) || INSERT_CARDS[card].k
}

/** Null for a card or a place that is not known, and for chosen days of which none is chosen. */
export function insertCardToRule(placement: InsertPlacement): RuleContent | null {
  const { card, place: name, wd, n = PAGES_AT_THE_END } = placement
  if (!Object.hasOwn(INSERT_CARDS, card) || !Object.hasOwn(INSERT_PLACES, name)) return null
  const pages = Number.isFinite(n) ? Math.max(1, n) : PAGES_AT_THE_END
  const { look } = INSERT_CARDS[card]
  const rule = newPagePlanRule({ k: insertKindAt(card, name), ...INSERT_PLACES[name], look, n: pages }, 0, '')
  const weekdays = name === 'wdAfter' ? tidyWeekdayList(wd ?? []) : null
  if (weekdays?.length === 0) return null
  return { ...rule, ...(weekdays && { wd: weekdays }) }
}

/** The rules and page looks of a new planner; `dropped` counts those beyond the limit. */
export function layoutFromPlan(
  plan: PagePlan,
  { ids, now }: { readonly ids: readonly string[]; readonly now: IsoTime },
): { readonly ext: ExtBag; readonly dropped: number } {
  const faces = PAGE_FACE_KINDS.filter((face) => face !== 'daily').flatMap((face): RuleContent[] => {
    const days = [1, 2, 3, 4, 5, 6, 7].filter((weekday) => plan.base[weekday - 1] === face)
    if (!days.length) return []
    const wd = tidyWeekdayList(days)
    return [{ k: face, place: { every: 'day', at: 'base' }, on: true, ...(wd && { wd }) }]
  })
  const rules = [...faces, ...plan.inserts.flatMap((insert) => insertCardToRule(insert) ?? [])]
  const layout: Record<string, ExtRecord> = {}
  for (const [o, rule] of rules.slice(0, compositionLimits.rules).entries()) layout[ids[o]!] = { ...rule, o, t: now }
  const hide = tidyWeekdayList(plan.off)
  if (hide?.length) layout[WEEKEND] = { hide }
  const pages = mergePageLooks(null, plan, now)
  return {
    ext: { ...(Object.keys(layout).length && { [LAYOUT]: layout }), ...(pages && { looks: { pages } }) },
    dropped: Math.max(0, rules.length - compositionLimits.rules),
  }
}
