// Time as a host sees it. Services take a clock instead of asking the system, so that tests can set it by hand.

export interface Clock {
  now(): Date
  /** Runs once after so many milliseconds; the answer calls it off. Neither timer keeps the program alive. */
  after(ms: number, work: () => void): () => void
  every(ms: number, work: () => void): () => void
}

export interface HandClock extends Clock {
  set(time: string | number): void
  /** Moves the time on and runs what falls due on the way, in order. */
  pass(ms: number): void
  /** Moves the time on without running anything, as when the computer sleeps. */
  sleep(ms: number): void
}

/** A clock for tests; it stands still until it is moved. */
export function createHandClock(start: string | number): HandClock {
  let time = new Date(start).getTime()
  // Sleeping moves the time of day but not the timers, as with a real computer.
  let slept = 0
  let timers: { due: number; every: number; work: () => void }[] = []
  const add = (ms: number, every: number, work: () => void) => {
    const timer = { due: time - slept + ms, every, work }
    timers.push(timer)
    return () => void (timers = timers.filter((other) => other !== timer))
  }
  return {
    now: () => new Date(time),
    set: (next) => void (time = new Date(next).getTime()),
    after: (ms, work) => add(ms, 0, work),
    every: (ms, work) => add(ms, ms, work),
    sleep(ms) {
      time += ms
      slept += ms
    },
    pass(ms) {
      const end = time + ms
      for (;;) {
        const next = timers.filter((timer) => timer.due + slept <= end).toSorted((a, b) => a.due - b.due)[0]
        if (!next) break
        time = Math.max(time, next.due + slept)
        if (next.every > 0) next.due += next.every
        else timers = timers.filter((other) => other !== next)
        next.work()
      }
      time = end
    },
  }
}
