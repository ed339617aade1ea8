// Keeping the undo history usable when the planner changed outside of it. Every stored snapshot takes the change in, so that undo
// and redo go on to move only what the person did.
import { mergeBookData, mergeDays, changedKeys } from '../../core/merge/planner.ts'
import { replacedTaskIds, trackMoves } from '../../core/merge/moves.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { repeatingTaskOfTask } from '../../core/repeats/repeatingtasks.ts'
import type { HistoryStep, UndoHistory } from '../types.ts'

export interface Rebased {
  readonly history: UndoHistory
  /** Every snapshot with what became of it. */
  readonly moved: ReadonlyMap<PlannerData, PlannerData>
}

/** The history after the planner changed from `before` to `after` by anything but an edit of the person. */
export function rebaseHistory(history: UndoHistory, before: PlannerData, after: PlannerData): Rebased {
  const moved = new Map([[before, after]])
  if (before === after || (!history.undo.length && !history.redo.length)) return { history, moved }

  const days = changedKeys(before.days, after.days)
  /** Snapshots in which something stood on another day than in the planner. */
  const shifted = new Set<PlannerData>()

  /** Steps are taken from the present outwards, so that the later ones are known. */
  function rebaseSteps(steps: readonly HistoryStep[], near: 'before' | 'after'): HistoryStep[] {
    const far = near === 'after' ? 'before' : 'after'
    const replaced = new Map<DayKey, Set<string>>()
    const idsOn = (day: DayKey) => replaced.get(day) ?? NO_IDS
    return [...steps]
      .reverse()
      .map((step) => {
        const nearNow = rebaseSnapshot(step[near], idsOn)
        for (const day of days) addAll(replaced, day, idsReplacedBy(step, day))
        const farNow = rebaseSnapshot(step[far], idsOn, step, step[near])
        return nearNow === step[near] && farNow === step[far] ? step : { ...step, [near]: nearNow, [far]: farNow }
      })
      .reverse()
  }

  function rebaseSnapshot(
    snapshot: PlannerData,
    replaced: (day: DayKey) => ReadonlySet<string>,
    step?: HistoryStep,
    partner?: PlannerData,
  ): PlannerData {
    const known = moved.get(snapshot)
    if (known) return known
    const tracked = trackMoves(snapshot, before, after, days, replaced)
    if (tracked.touched.length) shifted.add(snapshot)
    let result = mergeBookData(
      snapshot,
      tracked.base,
      tracked.theirs,
      tracked.touched.length ? new Set([...days, ...tracked.touched]) : days,
    )
    if (step && partner) result = followPartner(result, snapshot, step, partner)
    moved.set(snapshot, result)
    return result
  }

  /** What the other side of a step took in on the days where it holds things, this side takes in where it holds them. */
  function followPartner(
    result: PlannerData,
    snapshot: PlannerData,
    step: HistoryStep,
    partner: PlannerData,
  ): PlannerData {
    const partnerNow = moved.get(partner)!
    if (!shifted.has(partner) || partnerNow === partner) return result
    const tracked = trackMoves(
      snapshot,
      partner,
      partnerNow,
      changedKeys(partner.days, partnerNow.days),
      (day) => new Set(idsReplacedBy(step, day)),
    )
    if (!tracked.touched.length) return result
    shifted.add(snapshot)
    return mergeDays(result, tracked.base, tracked.theirs, tracked.touched)
  }

  return {
    history: { undo: rebaseSteps(history.undo, 'after'), redo: rebaseSteps(history.redo, 'before') },
    moved,
  }
}

const NO_IDS: ReadonlySet<string> = new Set()

function idsReplacedBy({ before, after }: HistoryStep, day: DayKey): readonly string[] {
  if (before.days[day] === after.days[day]) return []
  return replacedTaskIds(before, after, day, (data, id) => repeatingTaskOfTask(data, day, id) !== null)
}

function addAll(table: Map<DayKey, Set<string>>, day: DayKey, ids: readonly string[]): void {
  if (!ids.length) return
  const known = table.get(day)
  if (known) for (const id of ids) known.add(id)
  else table.set(day, new Set(ids))
}
