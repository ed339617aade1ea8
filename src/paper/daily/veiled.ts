// Whether a skipped day lies under its veil, where nobody writes. Another device may skip or move a day on which somebody writes here:
// the veil waits until they have ended, as no word may go nowhere.
import { isSkippedButWritten } from '../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useIsWritingOn } from '../../ui/state/editing.ts'

export function useVeiled(day: DayKey | null): boolean {
  const isVeiled = usePlannerStore(({ data }) => day !== null && isSkippedButWritten(data, day))
  return !useIsWritingOn(day) && isVeiled
}
