// What interrupts sync: the window loses and gets the focus, the network goes and comes, the device sleeps, the window closes.
import type { SyncEngine } from '../engine/engine.ts'
import type { CatchUp } from './catch-up.ts'
import type { Session } from './session.ts'

const NUDGE_EVERY_MS = 20_000
const FOCUS_EVERY_MS = 15_000
const HEARTBEAT_MS = 5000
/** A sleep that was announced is over when timers run this long after it; one that was not shows as this gap between two beats. */
const SLEPT_MS = 60_000
const FROZEN_MS = 120_000

export class Waking {
  readonly #session: Session
  readonly #catchUp: CatchUp
  readonly #startEngine: () => Promise<unknown>
  #lastNudge = -Infinity
  #lastFocus = -Infinity
  #asleepAt: number | null = null
  #beatAt: number | null = null
  #isSuspended = false
  #isBooting = false

  constructor(session: Session, catchUp: CatchUp, startEngine: () => Promise<unknown>) {
    this.#session = session
    this.#catchUp = catchUp
    this.#startEngine = startEngine
  }

  get isPaused(): boolean {
    return this.#isSuspended || this.#asleepAt !== null
  }

  /** An engine pulls when it starts, so the focus that follows needs no pull of its own. */
  engineStarted(): void {
    this.#lastFocus = Date.now()
  }

  startHeartbeat(): void {
    this.#beatAt = Date.now()
    this.#session.later(HEARTBEAT_MS, () => {
      this.noticeFrozenClock()
      this.startHeartbeat()
    })
  }

  noticeFrozenClock(): void {
    if (this.#beatAt === null) return
    const now = Date.now()
    const hasSlept = this.#asleepAt === null ? now - this.#beatAt >= FROZEN_MS : !isWithin(this.#asleepAt, SLEPT_MS)
    if (hasSlept && (this.#asleepAt !== null || this.#session.engine?.inGroup)) this.didWake()
  }

  nudge(): void {
    const { engine, view } = this.#session
    if (isWithin(this.#lastNudge, NUDGE_EVERY_MS)) return
    this.#lastNudge = Date.now()
    if (engine) void engine.pullNow()
    else if (view.inGroup && this.#catchUp.startDone && !this.#isBooting) void this.#bootLate()
  }

  foreground(): void {
    const engine = this.#session.syncing
    if (this.#asleepAt !== null) return
    if (!engine) return this.nudge()
    if (isWithin(this.#lastFocus, FOCUS_EVERY_MS)) return
    this.#lastFocus = this.#lastNudge = Date.now()
    this.#catchUp.begin()
    void engine.pullNow()
  }

  networkChanged(connected: boolean): void {
    if (!connected || this.isPaused) return
    this.#catchUp.networkBack()
    const engine = this.#session.syncing
    if (engine) this.#restart(engine)
    else this.nudge()
  }

  /** The phone's app goes to the background. */
  suspend(): void {
    const engine = this.#session.syncing
    if (this.#isSuspended) return
    this.#isSuspended = true
    if (!engine) return
    this.#catchUp.hold()
    void this.sendNow(engine).then(() => this.#isSuspended && engine.stop())
  }

  resume(): void {
    if (!this.#isSuspended) return this.nudge()
    this.#isSuspended = false
    this.#comeBack()
  }

  willSleep(): void {
    const { engine } = this.#session
    if (!engine?.inGroup) return
    this.#asleepAt = Date.now()
    this.#catchUp.hold()
    void this.sendNow(engine)
  }

  didWake(): void {
    this.#asleepAt = null
    if (this.#beatAt !== null) this.#beatAt = Date.now()
    if (!this.#isSuspended) this.#comeBack()
  }

  sendPendingSoon(): void {
    const { engine, log } = this.#session
    if (engine?.hasUnsent)
      engine.sendPending().catch((error: unknown) => log('warn', 'waiting changes were not sent', error))
  }

  /** Never fails: what was not sent goes out with the next cycle. */
  async sendNow(engine: SyncEngine): Promise<void> {
    const { store, log } = this.#session
    await engine.flushLive().catch((error: unknown) => log('warn', 'live edits were not stored', error))
    await store.saveNow()
    await engine.sendPending().catch((error: unknown) => log('warn', 'waiting changes were not sent', error))
  }

  #comeBack(): void {
    const engine = this.#session.syncing
    if (!engine) {
      this.#catchUp.settle()
      return this.nudge()
    }
    this.#lastFocus = Date.now()
    this.#catchUp.begin()
    this.#restart(engine)
  }

  /** The socket may be dead without knowing it. A start pulls at once, whatever failed before. */
  #restart(engine: SyncEngine): void {
    this.#lastNudge = Date.now()
    engine.stop()
    engine.start()
  }

  async #bootLate(): Promise<void> {
    this.#isBooting = true
    this.#catchUp.begin()
    await this.#startEngine()
    this.#isBooting = false
    this.#catchUp.settle(this)
  }
}

/** A clock that was set back lifts the limit. */
function isWithin(since: number, spanMs: number): boolean {
  const passed = Date.now() - since
  return passed >= 0 && passed < spanMs
}
