// The planner and the page that a person had open when a tour began.
import { isRecord } from '../base/json.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { normalizePageKind } from '../records/planner.ts'
import type { DayKey, PageKind } from '../records/types.ts'

export interface TourReturn {
  readonly book: string | null
  readonly kind: PageKind
  readonly day: DayKey
  readonly week: DayKey
  readonly front: 'cover' | 'motto' | null
  readonly slot: number
}

/** From what was stored. With a day that is no date the planner is still gone back to, on the page of `today`. */
export function readTourReturn(stored: unknown, today: DayKey): TourReturn | null {
  if (!isRecord(stored)) return null
  const { book, day, week, front = null, slot } = stored
  const kind = typeof stored.kind === 'string' ? normalizePageKind(stored.kind) : null
  if (!kind || typeof day !== 'string' || typeof week !== 'string') return null
  if ((book !== null && typeof book !== 'string') || (front !== null && front !== 'cover' && front !== 'motto'))
    return null
  const dated = isDayKey(day) && isDayKey(week)
  return {
    book,
    kind,
    day: dated ? day : today,
    week: dated ? week : today,
    front,
    slot: dated && Number.isInteger(slot) ? (slot as number) : 0,
  }
}
