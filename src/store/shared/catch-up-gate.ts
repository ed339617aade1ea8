// A device that has just started or woken may lack what the others wrote meanwhile. What writes itself into the planner (repeats,
// copies of D-days) waits behind this gate until the first pull, or it would write again what another device has already changed.

const LAUNCH_WAIT_MS = 30_000

export class CatchUpGate {
  #caughtUp = true
  #launch: { readonly at: number; readonly failsafe: ReturnType<typeof setTimeout> } | null = null
  #probe: (() => void) | null = null
  readonly #listeners = new Set<() => void>()

  get caughtUp(): boolean {
    return this.#caughtUp
  }

  /** The probe may notice a wake that no event told of, and close the gate. */
  check(): boolean {
    this.#probe?.()
    return this.#caughtUp
  }

  setProbe(probe: (() => void) | null): void {
    this.#probe = probe
  }

  close(): void {
    this.#caughtUp = false
  }

  open(): void {
    this.takeLaunchHold()
    if (this.#caughtUp) return
    this.#caughtUp = true
    for (const listener of this.#listeners) listener()
  }

  /** It opens by itself when sync never comes to take over. */
  holdForLaunch(waitMs = LAUNCH_WAIT_MS): void {
    this.#launch ??= { at: Date.now(), failsafe: setTimeout(() => this.open(), waitMs) }
    this.close()
  }

  /** When the hold of the launch began; from now on it is the caller's to open. */
  takeLaunchHold(): number | null {
    const launch = this.#launch
    clearTimeout(launch?.failsafe)
    this.#launch = null
    return launch?.at ?? null
  }

  onOpen(listener: () => void): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }
}

export const catchUpGate = new CatchUpGate()
export const checkCaughtUp = (): boolean => catchUpGate.check()
