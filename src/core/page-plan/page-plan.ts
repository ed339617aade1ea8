// A planner's composition as it is chosen before there is a planner: a face for every weekday, the days off, and cards for the
// pages that come in between. Here it becomes the rules of a new planner.
import { isRecord } from '../base/json.ts'
import type { NoteLook, PlanLevel } from '../inserts/kinds.ts'
import type { ExtBag, ExtRecord, IsoTime } from '../records/types.ts'
import { compositionLimits } from './composition.ts'
import { PAGE_FACE_KINDS } from './faces.ts'
import { mergePageLooks, type PageLooks } from './looks.ts'
import { LAYOUT, newPagePlanRule, type PagePlanRule, tidyWeekdayList, WEEKEND } from './rules.ts'

type PageFace = (typeof PAGE_FACE_KINDS)[number]

/** What may be added to a planner, as the cards to choose from. */
const INSERT_CARDS = {
  mplan: { k: 'mplan' },
  mtask: { k: 'mtask' },
  wplan: { k: 'wplan' },
  diary: { k: 'diary' },
  ledger: { k: 'ledger' },
  cornell: { k: 'cornell' },
  lined: { k: 'note' },
  grid: { k: 'note', look: 'grid' },
  blank: { k: 'note', look: 'blank' },
  quote: { k: 'quote' },
} as const satisfies Record<string, { readonly k: string; readonly look?: NoteLook }>
export type InsertCard = keyof typeof INSERT_CARDS

const INSERT_PLACES = {
  dayAfter: { every: 'day', at: 'after' },
  /** After the days of some weekdays. */
  wdAfter: { every: 'day', at: 'after' },
  weekBefore: { every: 'week', at: 'before' },
  weekAfter: { every: 'week', at: 'after' },
  monthFirst: { every: 'month', at: 'before' },
  monthLast: { every: 'month', at: 'after' },
  bookEnd: { every: 'book', at: 'after' },
} as const satisfies Record<string, { readonly every: PlanLevel; readonly at: 'before' | 'after' }>
export type InsertPlaceName = keyof typeof INSERT_PLACES

export interface InsertPlacement {
  readonly card: InsertCard
  readonly place: InsertPlaceName
  /** ISO weekdays, for "wdAfter". */
  readonly wd?: readonly number[]
  /** Pages, for "bookEnd". */
  readonly n?: number
}

export interface PagePlan extends Pick<PageLooks, 'w' | 'm'>, Partial<Pick<PageLooks, 'mv' | 'mc'>> {
  /** The face of the day's own page, Monday first. */
  readonly base: readonly PageFace[]
  /** ISO weekdays off. */
  readonly off: readonly number[]
  readonly inserts: readonly InsertPlacement[]
}

const PAGES_AT_THE_END = 10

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

/** Null for a card or a place that is not known, and for chosen days of which none is chosen. */
function insertCardToRule({ card: id, place: name, wd, n = PAGES_AT_THE_END }: InsertPlacement): RuleContent | null {
  if (!Object.hasOwn(INSERT_CARDS, id) || !Object.hasOwn(INSERT_PLACES, name)) return null
  const card: { readonly k: string; readonly look?: NoteLook } = INSERT_CARDS[id]
  const { every, at } = INSERT_PLACES[name]
  const ledger = { week: 'ledgerw', month: 'ledgerm' }[every as string] ?? card.k
  const pages = Number.isFinite(n) ? Math.max(1, n) : PAGES_AT_THE_END
  const rule = newPagePlanRule({ k: id === 'ledger' ? ledger : card.k, every, at, look: card.look, n: pages }, 0, '')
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
