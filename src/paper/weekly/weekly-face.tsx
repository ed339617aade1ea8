// The face of a weekly page.

import { weeklyLookOfSlot } from '../../core/page-plan/looks.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { WeekSpread } from './week-spread.tsx'

export interface WeeklyPageFaceProps {
  readonly week: DayKey
  readonly slot?: number
  readonly interactive?: boolean
}

export function WeeklyPageFace({ week, slot = 0, interactive = true }: WeeklyPageFaceProps) {
  const look = usePlannerStore((planner) => weeklyLookOfSlot(planner.data.ext, slot))
  return look === 'todo' && <WeekSpread week={week} interactive={interactive} />
}
