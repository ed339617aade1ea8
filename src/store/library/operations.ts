// Operations on the library that take their time: opening, making and deleting planners. They are counted, so that edits of other
// planners can wait for them, and what happens to one planner happens one after the other.

/** Waiting for operations gives up after so many turns. */
const TURNS = 20

export interface Operations {
  /** Runs an operation; it counts as running until it has ended, however it ends. */
  run<T>(operation: () => Promise<T>): Promise<T>
  readonly running: boolean
  /** Ends when no operation runs. */
  settled(): Promise<void>
  /** Jobs for one planner run one after the other. */
  withBookLock<T>(id: string, job: () => Promise<T>): Promise<T>
}

/** `begin` comes before each: what views have not made an edit yet would be refused while one runs. */
export function createOperations(begin: () => void = () => {}): Operations {
  let count = 0
  let waiting: (() => void)[] = []
  const locks = new Map<string, Promise<unknown>>()

  return {
    get running() {
      return count > 0
    },
    async run(operation) {
      begin()
      count++
      try {
        return await operation()
      } finally {
        if (--count === 0) {
          const released = waiting
          waiting = []
          for (const release of released) release()
        }
      }
    },
    async settled() {
      for (let turn = 0; turn < TURNS && count > 0; turn++) await new Promise<void>((release) => waiting.push(release))
    },
    withBookLock(id, job) {
      const key = id.toUpperCase()
      const result = (locks.get(key) ?? Promise.resolve()).then(job)
      const last = result.then(
        () => {},
        () => {},
      )
      locks.set(key, last)
      void last.then(() => {
        if (locks.get(key) === last) locks.delete(key)
      })
      return result
    },
  }
}
