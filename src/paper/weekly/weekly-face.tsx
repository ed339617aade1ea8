// The face of a weekly page.

import type { ComponentType } from 'react'
import { weeklyLookOfSlot } from '../../core/page-plan/looks.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { WeekSpread, type WeekSpreadProps } from './week-spread.tsx'

/**
 * `week` is a day key that stands for the week.
 */
export interface WeeklyPageFaceProps {
  readonly week: DayKey
  readonly slot?: number
  readonly interactive?: boolean
}

/**
 * Built once for the module: a component made anew at each draw would be mounted afresh and lose
 * its state. The record's type asks for an entry for each look.
 */
const spreads: Record<ReturnType<typeof weeklyLookOfSlot>, ComponentType<WeekSpreadProps>> = {
  todo: WeekSpread,
  diary: onFirstNeed(async () => (await import('../diary/week-diary.tsx')).WeekDiarySpread),
  ledger: onFirstNeed(async () => (await import('../ledger/spreads/week-spread.tsx')).WeekLedgerSpread),
}

/**
 * A page without a slot takes the look of slot 0.
 */
export function WeeklyPageFace({ week, slot = 0, interactive = true }: WeeklyPageFaceProps) {
  // Selects just the look, so other edits do not redraw the face from here.
  const look = usePlannerStore((planner) => weeklyLookOfSlot(planner.data.ext, slot))
  const Spread = spreads[look]
  return <Spread week={week} interactive={interactive} />
}
