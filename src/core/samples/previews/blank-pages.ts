// Unwritten pages, to show a face of a day or a kind of insert.
import { addDaysToKey } from '../../calendar/day-key.ts'
import { dayPageOrder } from '../../page-plan/page-order.ts'
import { type BaseFace, INSERT_CARDS, type InsertCard } from '../../page-plan/page-plan.ts'
import { defaultPagePlan } from '../../page-plan/templates.ts'
import { previewBook, type PreviewClock, type ShownPlanner, todayOf, unwrittenPlanner } from './planners.ts'

export function facePreview(face: BaseFace, clock: PreviewClock): ShownPlanner {
  const day = todayOf(clock)
  return {
    book: previewBook(`face-${face}`, addDaysToKey(day, -7), clock),
    data: unwrittenPlanner({ ...defaultPagePlan, base: defaultPagePlan.base.map(() => face) }),
    pages: [{ kind: 'daily', day, slot: 0 }],
  }
}

/** The first days of a month hold the start of a month and of a week. */
export function cardPreview(card: InsertCard, clock: PreviewClock): ShownPlanner {
  const first = `${todayOf(clock).slice(0, 8)}01`
  const { place: usual } = INSERT_CARDS[card].usual
  const place = usual === 'wdAfter' || usual === 'bookEnd' ? 'dayAfter' : usual
  const book = previewBook(`card-${card}`, addDaysToKey(first, -40), clock)
  const data = unwrittenPlanner({ ...defaultPagePlan, inserts: [{ card, place }] })
  const order = dayPageOrder(data, book, { first, days: 8, weekStart: clock.weekStart })
  const { day, slot } = order.find(({ kind }) => kind !== 'daily') ?? order[0]!
  return { book, data, pages: [{ kind: 'daily', day, slot }] }
}
