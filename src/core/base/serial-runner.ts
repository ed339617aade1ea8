// Work that is asked for more often than it has to be done.

export interface SerialRunner {
  /** Starts the work, or has it done once more after the run that is under way. */
  notify(): void
  /** Another run is waiting. */
  isAsked(): boolean
  idle(): Promise<void>
}

export function serialRunner(work: () => Promise<unknown>, onError: (error: unknown) => void): SerialRunner {
  let running: Promise<void> | null = null
  let asked = false
  async function loop(): Promise<void> {
    while (asked) {
      asked = false
      await work().catch(onError)
    }
    running = null
  }
  return {
    notify() {
      asked = true
      running ??= loop()
    },
    isAsked: () => asked,
    idle: async () => void (await running),
  }
}
