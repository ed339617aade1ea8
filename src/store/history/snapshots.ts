// Where a snapshot of the planner went. When the planner changes outside of the undo history, the steps keep the snapshots that they
// have; what the change means for one of them is worked out when it is needed.
import type { PlannerData } from '../../core/records/types.ts'

export class Snapshots {
  readonly #next = new WeakMap<PlannerData, PlannerData>()

  /** Something that is no step turned one into the other. */
  move(from: PlannerData, to: PlannerData): void {
    const end = this.latest(from)
    if (end === to) return
    this.#next.set(end, to)
    // The planner may be back at a snapshot that it once left.
    this.#next.delete(to)
  }

  /** What the snapshot is by now. */
  latest(data: PlannerData): PlannerData {
    let end = data
    for (let next = this.#next.get(end); next; next = this.#next.get(end)) end = next
    // The next search is short, however often the planner changed.
    for (let at = data; at !== end;) {
      const next = this.#next.get(at)!
      this.#next.set(at, end)
      at = next
    }
    return end
  }
}
