// A drag writes while it goes on, so that other windows and devices follow it; all of that is one undo step.
import type { ExtRecord } from '../../../core/records/types.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { nowMs } from '../../../ui/input/motion.ts'
import { dragOrigin, restoreDrag } from '../moving.ts'
import type { PaperItemRef } from '../selection.ts'

const PAUSE_MS = 100

export class LiveWrites {
  private readonly item: PaperItemRef
  private origin: ExtRecord | null = null
  private lastAt = -Infinity
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(item: PaperItemRef) {
    this.item = item
  }

  /** Only the newest of those that wait is run. */
  soon(write: () => unknown): void {
    clearTimeout(this.timer)
    const wait = this.lastAt + PAUSE_MS - nowMs()
    if (wait > 0) this.timer = setTimeout(() => this.now(write), wait)
    else this.now(write)
  }

  now<Result>(write: () => Result): Result {
    clearTimeout(this.timer)
    if (!this.origin) {
      this.origin = dragOrigin(this.item)
      if (this.origin) plannerStore.beginHistoryGroup()
    }
    this.lastAt = nowMs()
    return write()
  }

  /** Puts the item back as it was before the first write. */
  restore(): void {
    clearTimeout(this.timer)
    if (this.origin) restoreDrag(this.item, this.origin)
  }

  close(): void {
    clearTimeout(this.timer)
    if (this.origin) plannerStore.endHistoryGroup()
    this.origin = null
  }
}
