// Bringing a step up to date when the planner changed outside of the history: undo and redo then move only what the person did.
import { editedKeys } from '../../core/base/tables.ts'
import { replacedTaskIds, trackMoves } from '../../core/merge/moves.ts'
import { mergeBookData } from '../../core/merge/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { repeatingTaskOfTask } from '../../core/repeats/repeating-tasks.ts'
import type { HistoryStep } from '../types.ts'

/**
 * The step now that its near end has become `now`: the other end takes the same change in, following what the step moved to another
 * day or replaced.
 */
export function rebaseStep(step: HistoryStep, near: 'before' | 'after', now: PlannerData): HistoryStep {
  const old = step[near]
  if (old === now) return step
  const far = near === 'after' ? 'before' : 'after'
  const days = editedKeys(old.days, now.days)
  const moves = trackMoves(step[far], old, now, days, (day) => new Set(idsReplacedBy(step, day)))
  const touched = moves.touched.length ? new Set([...days, ...moves.touched]) : days
  return { ...step, [near]: now, [far]: mergeBookData(step[far], moves.base, moves.theirs, touched) }
}

function idsReplacedBy({ before, after }: HistoryStep, day: string): readonly string[] {
  return replacedTaskIds(before, after, day, (data, id) => repeatingTaskOfTask(data, day, id) !== null)
}
