// Where the cards of a plan are placed: making a placement, comparing two, and reading one from a rule.
import { clamp } from '../base/numbers.ts'
import { INSERT_PLACES } from '../inserts/places.ts'
import {
  INSERT_CARDS,
  type InsertCard,
  insertKindAt,
  type InsertPlacement,
  PAGES_AT_THE_END,
  type PagePlan,
} from './page-plan.ts'
import { ISO_WEEKDAYS, MAX_BOOK_PAGES, type PlanRule, tidyWeekdayList } from './rules.ts'

export const INSERT_CARD_IDS = Object.keys(INSERT_CARDS) as InsertCard[]

/** What is not given is as the card usually has it. */
export const planInsertFromCard = (card: InsertCard, given: Partial<InsertPlacement> = {}): InsertPlacement =>
  normalizeInsertPick({ card, ...INSERT_CARDS[card].usual, ...given })

/** With just the members that its place needs. */
export function normalizeInsertPick({ card, place, wd = [], n, rule }: InsertPlacement): InsertPlacement {
  const days = ISO_WEEKDAYS.filter((weekday) => wd.includes(weekday))
  return {
    card,
    place,
    ...(place === 'wdAfter' && { wd: days.length ? days : [1] }),
    ...(place === 'bookEnd' && { n: clamp(Math.round(n ?? PAGES_AT_THE_END), 1, MAX_BOOK_PAGES) }),
    ...(rule !== undefined && { rule }),
  }
}

/** Whichever rules they were read from. */
export function sameInsertPlacement(a: InsertPlacement, b: InsertPlacement): boolean {
  if (a.card !== b.card || a.place !== b.place) return false
  if (a.place === 'wdAfter') return String(tidyWeekdayList(a.wd) ?? []) === String(tidyWeekdayList(b.wd) ?? [])
  return a.place !== 'bookEnd' || (a.n ?? PAGES_AT_THE_END) === (b.n ?? PAGES_AT_THE_END)
}

/** Null for a rule that no card can show. */
export function ruleToInsertCard(rule: PlanRule): InsertPlacement | null {
  if (!rule.on || rule.swap || rule.wd?.length === 0) return null
  for (const card of INSERT_CARD_IDS) {
    const { look = 'line', places } = INSERT_CARDS[card]
    if (rule.k === 'note' && rule.look !== look) continue
    for (const place of places) {
      const { every, at } = INSERT_PLACES[place]
      if (every !== rule.every || at !== rule.at || insertKindAt(card, place) !== rule.k) continue
      if (place !== 'dayAfter' || !rule.wd) return normalizeInsertPick({ card, place, wd: rule.wd ?? [], n: rule.n })
    }
  }
  return null
}

/** The pick takes the place of the one at `index`, or comes last. A day has one ledger at most, and so have a week and a month. */
export function withInsertPick(plan: PagePlan, pick: InsertPlacement, index: number | null): PagePlan {
  const placed = normalizeInsertPick(pick)
  const isRival = (other: InsertPlacement) =>
    pick.card === 'ledger' &&
    other.card === 'ledger' &&
    INSERT_PLACES[other.place].every === INSERT_PLACES[pick.place].every
  const inserts = index === null ? [...plan.inserts, placed] : plan.inserts.with(index, placed)
  return { ...plan, inserts: inserts.filter((other) => other === placed || !isRival(other)) }
}
