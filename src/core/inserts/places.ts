// Where inserted pages can stand, as rules, menus and the wizard's cards name it.

export type PlanLevel = 'day' | 'week' | 'month' | 'year' | 'book'

export interface InsertPlace {
  readonly every: PlanLevel
  readonly at: 'before' | 'after'
  readonly n?: number
}

/** A planner without an end has no last page: nothing comes behind it until it gets one. */
export const comesWithEnd = ({ every, at }: { readonly every: string; readonly at: string }): boolean =>
  every === 'book' && at === 'after'

/** "base" is in place of a day's own page, "one" a single page that no rule repeats. */
export type SlotName = 'base' | 'one' | `${PlanLevel}.${'before' | 'after'}`

export const EVERYWHERE: readonly SlotName[] = [
  'base',
  'day.before',
  'day.after',
  'week.before',
  'week.after',
  'month.before',
  'month.after',
  'year.before',
  'year.after',
  'book.before',
  'book.after',
]

/** The headings of the menus that offer pages. */
export type CatalogLevel = 'year' | 'month' | 'week' | 'day' | 'other'

/** The places of a card in the wizard. */
export const INSERT_PLACES = {
  dayAfter: { every: 'day', at: 'after' },
  /** After the days of some weekdays. */
  wdAfter: { every: 'day', at: 'after' },
  weekBefore: { every: 'week', at: 'before' },
  weekAfter: { every: 'week', at: 'after' },
  monthFirst: { every: 'month', at: 'before' },
  monthLast: { every: 'month', at: 'after' },
  bookEnd: { every: 'book', at: 'after' },
} as const satisfies Record<string, InsertPlace>
export type InsertPlaceName = keyof typeof INSERT_PLACES
