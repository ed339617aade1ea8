// Where a task that is dragged over the week may be dropped, and what that does.

import type { PeriodSource } from '../calendar/period.ts'
import { carryRefusal, type MoveRefusal } from '../edits/move.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { nearestSlot, type TaskReorderPlan } from '../tasks/reorder.ts'

export interface DropTarget {
  readonly day: DayKey
  /** A line of the day's column, or -1 for its head and what lies below its lines; null for a day without a column. */
  readonly line: number | null
}

export type TaskDrop =
  | { readonly kind: 'none' }
  | { readonly kind: 'move'; readonly to: DayKey }
  | { readonly kind: 'blocked'; readonly to: DayKey; readonly why: Exclude<MoveRefusal, 'missing'> }
  | { readonly kind: 'reorder'; readonly slot: number; readonly line: number }

export const NO_DROP: TaskDrop = { kind: 'none' }

/** On another day the line does not matter: the task takes the place that a new one would. */
export function dropOnOtherDay(
  data: PlannerData,
  period: PeriodSource | null,
  from: DayKey,
  id: string,
  to: DayKey,
): TaskDrop {
  const why = carryRefusal(data, period, from, id, to)
  if (why === 'missing') return NO_DROP
  return why ? { kind: 'blocked', to, why } : { kind: 'move', to }
}

/** `lines` are the tasks on the lines of the day's column; free lines are null. */
export function dropOnOwnDay(plan: TaskReorderPlan, lines: readonly (string | null)[], line: number): TaskDrop {
  const row = plan.slots.length < 2 ? null : rowOfLine(plan, lines, line)
  if (row === null) return NO_DROP
  const slot = nearestSlot(plan, row)
  return slot === plan.original ? NO_DROP : { kind: 'reorder', slot, line }
}

/** The row of the daily page that a line of the column stands for. */
function rowOfLine(plan: TaskReorderPlan, lines: readonly (string | null)[], line: number): number | null {
  const there = lines[line]
  if (there === undefined || there === plan.subject.id) return null
  if (there !== null) return plan.cells.find((cell) => cell.task === there)?.row ?? null
  // Below everything: right after the last other task.
  if (lines.slice(line + 1).some((task) => task !== null)) return null
  const others = plan.cells.filter((cell) => cell.task !== null && !plan.ids.includes(cell.task))
  const end = Math.max(-1, ...others.map((cell) => cell.row + cell.height))
  return end < 0 || plan.startRow >= end ? null : end
}
