// Keeps the gate closed from a start or a wake until a pull that began after it has reached the server's head, or it is clear that
// none will soon.
import type { CatchUpGate } from '../../store/shared/catch-up-gate.ts'
import type { SyncEngineStatus } from '../engine/types.ts'
import type { Session } from './session.ts'

const WAIT_MS = 10_000
/** While the engine is at work the wait goes on in steps, up to a limit. */
const STEP_MS = 5000
const LONGEST_WAIT_MS = 30_000
const UNTIL_STARTED_MS = 1000

export class CatchUp {
  /** The controller's start has ended. */
  startDone = false
  readonly #session: Session
  readonly #gate: CatchUpGate
  /** A pull counts from this moment; null while the gate is open, or closed for a sleep. */
  #since: number | null = null
  #startedAt = 0
  #cancel = () => {}

  constructor(session: Session) {
    this.#session = session
    this.#gate = session.deps.gate
  }

  takeLaunchHold(): void {
    this.#since = this.#gate.takeLaunchHold()
  }

  /** Closes the gate for as long as it takes. */
  hold(): void {
    this.#end()
    this.#gate.close()
  }

  begin(): void {
    this.hold()
    this.#since = this.#startedAt = Date.now()
    this.#arm(WAIT_MS)
  }

  release(): void {
    this.#end()
    this.#gate.open()
  }

  /** After a start of the engine, or a pause of the device: the gate must not stay closed with nothing to open it. */
  settle({ isPaused = false } = {}): void {
    if (this.#gate.caughtUp || this.#session.disposed) return
    if (!this.#session.syncing) {
      if (this.startDone) this.release()
    } else if (this.#since !== null) {
      this.#startedAt = Date.now()
      this.#arm(WAIT_MS)
    } else if (!isPaused) this.begin()
  }

  networkBack(): void {
    if (this.#since !== null && Date.now() - this.#startedAt < LONGEST_WAIT_MS) this.#arm(WAIT_MS)
  }

  note({ state, pulledAt }: SyncEngineStatus): void {
    if (this.#since === null) return
    // A computer that has just woken finds its network within seconds; a phone may have none for hours.
    const isHopeless =
      state === 'offline' ? this.#session.platform === 'Android' : state !== 'idle' && state !== 'syncing'
    if (isHopeless || (pulledAt !== null && pulledAt >= this.#since)) this.release()
  }

  #end(): void {
    this.#cancel()
    this.#since = null
  }

  #arm(waitMs: number): void {
    this.#cancel()
    this.#cancel = this.#session.later(waitMs, () => {
      const isAtWork =
        this.#session.engine?.status.state === 'syncing' && Date.now() - this.#startedAt < LONGEST_WAIT_MS
      if (!this.startDone) this.#arm(UNTIL_STARTED_MS)
      else if (isAtWork) this.#arm(STEP_MS)
      else this.release()
    })
  }
}
