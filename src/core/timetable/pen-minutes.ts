// How long each pen was used on painted timetables.

import { remembered } from '../base/produce.ts'

const SLOT_MINUTES = 10

/** Only pens that painted something. */
export const minutesByPen = remembered((slots: readonly number[]): ReadonlyMap<number, number> => {
  const minutes = new Map<number, number>()
  for (const pen of slots) if (pen >= 0) minutes.set(pen, (minutes.get(pen) ?? 0) + SLOT_MINUTES)
  return minutes
})

/** The pens that painted on these days, whether they count or not: the most used first, equal ones in their own order. */
export function penMinutesRanking<Pen extends { readonly id: number }>(
  days: readonly (readonly number[])[],
  pens: readonly Pen[],
): { readonly pen: Pen; readonly minutes: number }[] {
  const painted = days.map((slots) => minutesByPen(slots))
  return pens
    .map((pen) => ({ pen, minutes: painted.reduce((sum, day) => sum + (day.get(pen.id) ?? 0), 0) }))
    .filter(({ minutes }) => minutes > 0)
    .sort((a, b) => b.minutes - a.minutes)
}
