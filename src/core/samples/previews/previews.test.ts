/*
 * Checks that each preview opens on pages of the intended kind. Every clock runs through all
 * templates and cards; `kindsOf` turns the chosen pages into short names by looking them up in the
 * planner's own page order, and those names are compared with a table or with the card's
 * definition.
 */
import { expect, test } from 'vitest'
import { dayPageOrder } from '../../page-plan/page-order.ts'
import { INSERT_CARDS } from '../../page-plan/page-plan.ts'
import { INSERT_CARD_IDS } from '../../page-plan/placements.ts'
import { TEMPLATE_IDS } from '../../page-plan/templates.ts'
import { cardPreview } from './blank-pages.ts'
import type { PreviewClock, ShownPlanner } from './planners.ts'
import { templatePreview } from './templates.ts'

/**
 * Minutes after midnight on 1 June and minutes before midnight on 1 February, since months count
 * from 0 here. The two also differ in the start of the week.
 */
const clocks: PreviewClock[] = [
  { now: new Date(2026, 5, 1, 0, 10), weekStart: 1 },
  { now: new Date(2026, 1, 1, 23, 50), weekStart: 7 },
]

const kindsOf = ({ book, data, pages }: ShownPlanner, { weekStart }: PreviewClock) =>
  pages.map(({ kind, day, slot }) => {
    // A daily preview may point at an insert, so the slot decides which page of the day is meant;
    // its look, if it has one, says more than its kind.
    const page = dayPageOrder(data, book, { first: day, days: 1, weekStart }).find((one) => one.slot === slot)
    return kind === 'daily' ? (page?.look ?? page?.kind) : kind
  })

test.each(clocks)('on $now every template and every card shows the pages that it stands for', (clock) => {
  expect(Object.fromEntries(TEMPLATE_IDS.map((id) => [id, kindsOf(templatePreview(id, clock), clock)]))).toEqual({
    basic: ['daily', 'weekly'],
    diary: ['diary', 'weekly'],
    work: ['daily', 'wplan'],
    tlog: ['daily', 'wplan'],
    ledger: ['ledger', 'weekly'],
    notes: ['line', 'grid'],
  })
  for (const card of INSERT_CARD_IDS) {
    // A note card without a look counts as lined.
    const { k, look = 'line' } = INSERT_CARDS[card]
    expect(kindsOf(cardPreview(card, clock), clock)).toEqual([k === 'note' ? look : k])
  }
})
