// One run of printing. Whatever it waits for is a step, which a cancel or a failure from outside ends at once.
import type { PrintProgress } from '../../bridge/members/print.ts'
import type { Clock } from '../clock.ts'

export class PrintCanceled extends Error {
  constructor() {
    super('canceled')
  }
}

/** Nothing went wrong; its message is all that the person is told. */
export class PrintRefused extends Error {}

export interface StepLimit {
  readonly ms: number
  readonly text: string
}

export class PrintJob {
  readonly output: PrintProgress['output']
  readonly #clock: Clock
  readonly #tell: (progress: PrintProgress) => void
  readonly #steps = new Set<(error: Error) => void>()
  readonly #cleanUps: (() => void)[] = []
  /** Kept, since it may come between two steps. */
  #failure: Error | null = null
  #finished = false

  constructor(output: PrintProgress['output'], clock: Clock, tell: (progress: PrintProgress) => void) {
    this.output = output
    this.#clock = clock
    this.#tell = tell
  }

  get canceled(): boolean {
    return this.#failure instanceof PrintCanceled
  }

  cancel(): void {
    this.fail(new PrintCanceled())
  }

  /** The first reason holds: a window that is closed for a cancel has not failed. */
  fail(error: Error): void {
    this.#failure ??= error
    for (const end of this.#steps) end(this.#failure)
  }

  throwIfEnded(): void {
    if (this.#failure) throw this.#failure
  }

  /** Without a limit it waits for a person. */
  async step<Result>(limit: StepLimit | null, start: () => Promise<Result>): Promise<Result> {
    this.throwIfEnded()
    let end!: (error: Error) => void
    const ended = new Promise<never>((_, reject) => this.#steps.add((end = reject)))
    const stopTimer = limit && this.#clock.after(limit.ms, () => end(new Error(limit.text)))
    try {
      return await Promise.race([ended, start()])
    } finally {
      stopTimer?.()
      this.#steps.delete(end)
    }
  }

  progress(phase: PrintProgress['phase'], done: number, total: number): void {
    this.#tell({ running: true, output: this.output, phase, done, total })
  }

  /** What arrives after the end, such as a window that was slow to open, is cleaned up at once. */
  atEnd(cleanUp: () => void): void {
    if (this.#finished) cleanUp()
    else this.#cleanUps.push(cleanUp)
  }

  finish(): void {
    this.cancel()
    this.#finished = true
    for (const cleanUp of this.#cleanUps.splice(0)) cleanUp()
    this.#tell({ running: false, output: this.output, phase: 'render', done: 0, total: 0 })
  }
}
