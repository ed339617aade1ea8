// Work on the data folder that has begun and not ended, and queues that keep the work on one file in order.

export class PendingWork {
  readonly #running = new Set<Promise<unknown>>()

  /** Counts the work until it settles, and gives it back. */
  track<T>(work: Promise<T>): Promise<T> {
    const settled = work.then(
      () => {},
      () => {},
    )
    this.#running.add(settled)
    void settled.then(() => this.#running.delete(settled))
    return work
  }

  get busy(): boolean {
    return this.#running.size > 0
  }

  /** Ends when what runs now has ended. */
  async soFar(): Promise<void> {
    await Promise.all(this.#running)
  }

  /** Ends when nothing is left, what began meanwhile included. */
  async idle(): Promise<void> {
    while (this.busy) await this.soFar()
  }
}

/** Runs the work given under one name strictly one after the other; a failure does not stop the next. */
export class Queues {
  readonly #last = new Map<string, Promise<unknown>>()

  run<T>(name: string, work: () => Promise<T>): Promise<T> {
    const next = this.after(name).then(work)
    const settled = next.then(
      () => {},
      () => {},
    )
    this.#last.set(name, settled)
    void settled.then(() => this.#last.get(name) === settled && this.#last.delete(name))
    return next
  }

  /** Ends when the work queued so far under this name has ended. */
  async after(name: string): Promise<void> {
    await this.#last.get(name)
  }
}
