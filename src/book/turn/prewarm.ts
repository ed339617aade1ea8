// Pictures of the open page and its neighbours, taken while nothing happens, so that the next turn begins at once.

import type { PictureCache, Pictured } from '../snapshots/picture-cache.ts'

/** How long everything has to be quiet, in milliseconds. */
export const PREWARM_MS = {
  landed: 450,
  /** After another page or another place in the window. */
  moved: 450,
  /** After an edit or another handwriting. */
  edited: 600,
  /** After the start, or when the window comes back. */
  started: 800,
}

/** What a person does between two pictures comes first. */
const PAUSE_MS = 30

export class Prewarm<Page extends Pictured> {
  private readonly snapshots: PictureCache<Page>
  private readonly mayRun: () => boolean
  /** What is open first, then where people turn to most. */
  private readonly wanted: () => readonly Page[]
  private timer: ReturnType<typeof setTimeout> | undefined
  private run = 0

  constructor(snapshots: PictureCache<Page>, mayRun: () => boolean, wanted: () => readonly Page[]) {
    this.snapshots = snapshots
    this.mayRun = mayRun
    this.wanted = wanted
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
    if (!this.mayRun()) return
    // Asking for those that are there makes them the last to be dropped for a new one.
    for (const page of this.wanted().filter((each) => !this.snapshots.get(each))) {
      if (run !== this.run || !this.mayRun()) return
      await this.snapshots.capture([page])
      await new Promise((done) => setTimeout(done, PAUSE_MS))
    }
  }
}
