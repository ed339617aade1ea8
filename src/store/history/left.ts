// What was done in planners that another one took the place of. It can be taken back when they are opened again.
import { sameJson } from '../../core/base/same.ts'
import { editedKeys, withMembers } from '../../core/base/tables.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { UndoHistory } from '../types.ts'
import type { Snapshots } from './snapshots.ts'
import { emptyHistory } from './steps.ts'

interface LeftPlanner {
  readonly history: UndoHistory
  readonly data: PlannerData
}

/** Each is held whole, with its photos. */
const MOST_LEFT = 3

export class LeftPlanners {
  /** By the planner's id; the one that was left last stands last. */
  readonly #left = new Map<string, LeftPlanner>()

  leave(id: string, { undo, redo }: UndoHistory, data: PlannerData): void {
    this.#left.delete(id)
    if (!undo.length && !redo.length) return
    this.#left.set(id, { history: { undo, redo }, data })
    for (const oldest of [...this.#left.keys()].slice(0, -MOST_LEFT)) this.#left.delete(oldest)
  }

  /** What was read from the planner's file, with the records that it was left with wherever they say the same. */
  asLeft(id: string, read: PlannerData): PlannerData {
    const left = this.#left.get(id)
    return left ? withRecordsOf(left.data, read) : read
  }

  /** The history to go on with. What has changed since the planner was left was done outside of it. */
  comeBack(id: string, data: PlannerData, snapshots: Snapshots): UndoHistory {
    const left = this.#left.get(id)
    if (!left) return emptyHistory
    this.#left.delete(id)
    snapshots.move(left.data, data)
    return left.history
  }

  forget(): void {
    this.#left.clear()
  }
}

function withRecordsOf(old: PlannerData, now: PlannerData): PlannerData {
  const table = <Name extends 'days' | 'weeks' | 'ext'>(name: Name): PlannerData[Name] => {
    const [one, other] = [old[name], now[name]] as const
    const changed = editedKeys(one, other).filter((key) => !sameJson(one[key], other[key]))
    return withMembers<unknown>(one, new Map(changed.map((key) => [key, other[key]]))) as PlannerData[Name]
  }
  const prefs = sameJson(old.prefs, now.prefs) ? old.prefs : now.prefs
  const [days, weeks, ext] = [table('days'), table('weeks'), table('ext')]
  const isSame = prefs === old.prefs && days === old.days && weeks === old.weeks && ext === old.ext
  return isSame ? old : { ...now, prefs, days, weeks, ext }
}
