// Pictures of the open page and its neighbours, taken while nothing happens, so that the next turn begins at once.

import type { PagePosition } from '../../store/nav/position.ts'
import type { PictureCache } from '../snapshots/picture-cache.ts'

/** How long everything has to be quiet, in milliseconds. */
export const PREWARM_MS = {
  /** After a turn, another page or another place in the window. */
  moved: 450,
  /** After an edit or another handwriting. */
  edited: 600,
  /** After the start, or when the window comes back. */
  started: 800,
}

/** The open page first, then where people turn to most. */
const offsets = [0, 1, -1] as const
/** What a person does between two pictures comes first. */
const PAUSE_MS = 30

export class Prewarm {
  private readonly snapshots: PictureCache
  private readonly mayRun: () => boolean
  /** The page so many steps on, or null. */
  private readonly pageAt: (offset: number) => PagePosition | null
  private timer: ReturnType<typeof setTimeout> | undefined
  private run = 0

  constructor(snapshots: PictureCache, mayRun: () => boolean, pageAt: Prewarm['pageAt']) {
    this.snapshots = snapshots
    this.mayRun = mayRun
    this.pageAt = pageAt
  }

  /** Begins anew after the time; what is under way ends with its picture. */
  schedule(ms: number): void {
    const run = this.stop()
    this.timer = setTimeout(() => void this.capture(run), ms)
  }

  stop(): number {
    clearTimeout(this.timer)
    return ++this.run
  }

  private async capture(run: number): Promise<void> {
    for (const offset of offsets) {
      if (run !== this.run || !this.mayRun()) return
      const page = this.pageAt(offset)
      if (!page || this.snapshots.has(page)) continue
      await this.snapshots.capture([page])
      await new Promise((done) => setTimeout(done, PAUSE_MS))
    }
  }
}
