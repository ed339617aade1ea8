// What the two reviews share.

import { useMemo } from 'react'
import { type Review, reviewOfDays } from '../../core/inserts/summaries.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { measureText } from '../text/role-text.ts'

export function useReview(days: readonly DayKey[]): Review {
  const data = usePlannerStore((planner) => planner.data)
  const book = usePlannerStore((planner) => planner.activeBook())
  return useMemo(() => reviewOfDays(data, book ?? null, days), [data, book, days])
}

/** Where each of several printed texts begins when they stand `gap` apart; one more number says where a next one would. */
export function startsInRow(
  left: number,
  texts: readonly string[],
  size: number,
  weight: number,
  gap: number,
): number[] {
  const starts = [left]
  for (const text of texts) starts.push(starts.at(-1)! + measureText(text, 'print', size, weight) + gap)
  return starts
}
