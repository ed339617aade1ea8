// The engine's timers by name, so that a stop ends them all.

type Name = 'scan' | 'cycle' | 'poll' | 'push' | 'reconnect' | 'tick' | 'send' | 'flush' | 'adopt' | 'release' | 'lost'

interface Armed {
  readonly dueAt: number
  /** As `performance` counts. */
  readonly endsAt: number
  readonly timer?: ReturnType<typeof setTimeout>
}

export class Timers {
  readonly #now: () => number
  readonly #armed = new Map<Name, Armed>()

  constructor(now: () => number) {
    this.#now = now
  }

  dueAt(name: Name): number | undefined {
    return this.#armed.get(name)?.dueAt
  }

  /** How long it waits yet, also when the clock was set since, or went on while the device slept. */
  leftMs(name: Name): number {
    return (this.#armed.get(name)?.endsAt ?? Infinity) - performance.now()
  }

  has(name: Name): boolean {
    return this.#armed.has(name)
  }

  /** Replaces the timer of that name. */
  set(name: Name, delayMs: number, run: () => void): void {
    this.clear(name)
    const timer = setTimeout(
      () => {
        this.#armed.delete(name)
        run()
      },
      Math.max(0, delayMs),
    )
    this.#armed.set(name, { dueAt: this.#now() + delayMs, endsAt: performance.now() + delayMs, timer })
  }

  /** Leaves one that is armed as it is. Without time left to wait, it runs right after the current step. */
  throttle(name: Name, delayMs: number, run: () => void): void {
    if (this.has(name)) return
    if (delayMs > 0) return this.set(name, delayMs, run)
    const armed = { dueAt: this.#now(), endsAt: performance.now() }
    this.#armed.set(name, armed)
    queueMicrotask(() => {
      if (this.#armed.get(name) !== armed) return
      this.#armed.delete(name)
      run()
    })
  }

  clear(...names: Name[]): void {
    for (const name of names) {
      clearTimeout(this.#armed.get(name)?.timer)
      this.#armed.delete(name)
    }
  }

  clearAll(): void {
    this.clear(...this.#armed.keys())
  }
}
