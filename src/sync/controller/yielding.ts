// What is on a device when it comes into a group gives way where both have written the same field, so all of it lies in a backup first.
// What the person writes from then on is an edit like any other, however long the server takes.
import type { PlannerData } from '../../core/records/types.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import { changedRecordKeys } from '../../core/sync/planner-parts.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import type { SyncBackend } from './adapter.ts'

export class Yielding {
  readonly #store: PlannerStore
  readonly #backend: SyncBackend
  /** For each record that was edited since, the planner as it was before. */
  readonly #before = new Map<RecordKey, PlannerData>()
  #stop: (() => void) | null = null
  /** Of all that is on the disk; null once something has been written since. */
  #backup: Promise<string | null> | null = null

  constructor(store: PlannerStore, backend: SyncBackend) {
    this.#store = store
    this.#backend = backend
  }

  /** What is written from now on does not give way. */
  begin(): void {
    this.end()
    this.#stop = this.#store.subscribeLocalEdits((before, after) => {
      const { dataOf } = this.#store.getState()
      for (const key of dataOf === null ? [] : changedRecordKeys(dataOf, before, after))
        if (!this.#before.has(key)) this.#before.set(key, before)
    })
  }

  end(): void {
    this.#stop?.()
    this.#stop = null
    this.#before.clear()
  }

  before(key: RecordKey): PlannerData | undefined {
    return this.#before.get(key)
  }

  noteWrite(): void {
    this.#backup = null
  }

  /** Answers its folder. An import that is tried again and again must not push the older backups out. */
  async backUp(): Promise<string | null> {
    // The backup would lack the last edits. The store's notice says why they were not saved.
    if (!(await this.#store.saveNow())) throw new Error(this.#store.getState().notices.at(-1)?.message)
    const backup = (this.#backup ??= this.#backend.snapshotNow())
    try {
      return await backup
    } catch (error) {
      if (this.#backup === backup) this.#backup = null
      throw error
    }
  }
}
