// Sync on one device, as its callers see it. It loads on first need, and the crypto library with it.
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import type { EditTarget } from '../../core/sync/edit-targets.ts'
import { LIB_KEY, type RecordKey } from '../../core/sync/keys.ts'
import type { PairingMode } from './code-keys.ts'
import { EngineCore } from './core.ts'
import { cycle } from './cycle.ts'
import { pushable } from './entry.ts'
import { serverCall } from './errors.ts'
import { GroupKeys } from './group-keys.ts'
import * as group from './group.ts'
import type { EnterWishes } from './group.ts'
import { history, restoreVersion } from './history.ts'
import { joinGroup } from './joining.ts'
import * as live from './live.ts'
import { followsPage } from './left-days.ts'
import { loadTable } from './load.ts'
import { othersWords } from './others-lines.ts'
import type { LeavingLines } from './leaving-lines.ts'
import { startPairing } from './pairing.ts'
import { type NewRecovery, newRecovery, restoreFromRecovery, setupRecovery } from './recovery.ts'
import { disarmPush, hintScan, kick } from './schedule.ts'
import { cryptoReady } from './sealing.ts'
import type { ChangeHint, EngineOptions, SyncEngineEvent } from './types.ts'

/**
 * A thin front: its only field of state is the core, which it hands to the functions of the steps.
 * Scans, pulls and pushes go through `runCycle` and take turns, while live calls go straight
 * through. Ids that callers give for planners are put in upper case here.
 */
export class SyncEngine {
  readonly #core: EngineCore

  /** Reads what the engine has stored. It does nothing by itself until it is started. */
  static async open(options: EngineOptions): Promise<SyncEngine> {
    const { storage, host, now = Date.now, log = () => {} } = options
    // The read begins before the crypto library is waited for, so the two waits overlap.
    const stored = storage.load()
    // It is passed on when its turn comes.
    stored.catch(() => {})
    await cryptoReady()
    const table = await loadTable(storage, await stored, host, now, log)
    // This names `core` before it exists, which works because it is first called after the
    // constructor is done. A function of wishes is called inside the turn, so it sees what
    // gathered while the cycle waited.
    const runCycle: EngineCore['runCycle'] = (wishes) =>
      core.run(() => cycle(core, typeof wishes === 'function' ? wishes() : wishes))
    const core: EngineCore = new EngineCore(options, { table, now, log, runCycle })
    const credentials = await options.credentials.get()
    // Without credentials `group` stays empty, and each cycle then returns at once.
    core.group = credentials && { ...credentials, keys: GroupKeys.fromBase64(credentials.key) }
    // Only a planner whose own record has a shadow counts as known.
    for (const { pk, shadow } of table.where())
      if (pk.kind === 'book' && shadow) core.memory.knownAtStart.add(pk.bookId)
    return new SyncEngine(core)
  }

  private constructor(core: EngineCore) {
    this.#core = core
  }

  /**
   * Listeners are a set: a function added twice is called once per event, and the first undo
   * removes it.
   */
  on(listener: (event: SyncEngineEvent) => void): () => void {
    this.#core.listeners.add(listener)
    return () => void this.#core.listeners.delete(listener)
  }

  get status() {
    return this.#core.status
  }
  get inGroup(): boolean {
    return this.#core.group !== null
  }
  /** What was here before the group has been taken in. */
  get hasImported(): boolean {
    return this.inGroup && this.#core.table.meta.imported
  }
  get nodeId(): string {
    return this.#core.table.meta.nodeId
  }
  get hasRecovery(): boolean {
    return this.#core.table.meta.recovery !== undefined
  }
  /**
   * A copy, so a caller that keeps it sees no later counts and cannot change the real ones.
   */
  get liveCounters() {
    return { ...this.#core.counters }
  }
  get storageBehind(): boolean {
    return live.isStorageBehind(this.#core)
  }
  /**
   * Looks at each place where a change may wait: edited keys, a hinted scan, a waiting push and
   * records ready to go. While stopped it is false, even if some of these are filled.
   */
  get hasUnsent(): boolean {
    const { running, memory, wishes, table } = this.#core
    return (
      running && (memory.liveKeys.size > 0 || !!wishes.scan || !!memory.waiting || table.where(pushable).length > 0)
    )
  }
  statsUserId = (epoch: number): string | null => this.#core.group?.keys.statsUserId(epoch) ?? null

  start = (): void => group.start(this.#core)
  stop = (): void => group.stop(this.#core)

  async dispose(): Promise<void> {
    const core = this.#core
    core.disposed = true
    this.stop()
    // The flush queues behind a cycle that is under way, so what that cycle changed in the table
    // is written too.
    await core.run(() => core.table.flush())
  }

  // These run at once, also while the engine is stopped or waits after a failure. The status says how they went.

  syncNow(): Promise<void> {
    // The full scan covers the hints gathered so far. Hints that come after this line stay for a
    // scan of their own, and a failed cycle hints its scan again.
    delete this.#core.wishes.scan
    return this.#core.runCycle({ scan: 'all', pull: true, push: true })
  }
  /**
   * `scanNow('ab')` looks at `AB` alone, and no id means everything. Before the first import
   * `cycle` widens any wish to scan, pull and push.
   */
  scanNow = (bookId?: string) => this.#core.runCycle({ scan: bookId ? new Set([bookId.toUpperCase()]) : 'all' })
  /**
   * An exchange with the server ends in `pushAll` whatever was wished, so this sends waiting
   * records as well. `pushNow` differs in that it does not pull.
   */
  pullNow = () => this.#core.runCycle({ pull: true })
  pushNow = () => this.#core.runCycle({ push: true })

  /** Before sleep or closing. */
  async sendPending(): Promise<void> {
    const core = this.#core
    if (!core.running) return
    await live.flushLive(core)
    // Read after the live flush, so hints that came during that wait are taken along. They and the
    // timer are cleared together, or the same scan could run twice.
    const { scan } = core.wishes
    delete core.wishes.scan
    core.timers.clear('scan')
    // Also without hints: a scan that has just taken them is waited for.
    await core.runCycle({ scan })
    if (!core.table.where(pushable).length) return
    // The scan cycle may have asked for a push of its own, which the one below makes needless.
    disarmPush(core)
    await core.runCycle({ push: true })
  }

  /** Something was written to the disk. Hints that come close together share one scan. */
  localChanged({ bookId, library, deletedBooks = [] }: ChangeHint = {}): void {
    const core = this.#core
    if (!core.group) return
    // Deletions are remembered even while the engine is stopped, unlike the scan hints below.
    for (const id of deletedBooks) core.memory.deletedHints.add(id.toUpperCase())
    if (!core.running) return
    // Deleted planners are looked for through the library: `ab` changed and `cd` deleted gives
    // `AB` and `LIB_KEY`. A hint that names nothing scans all.
    const hints = [...(bookId ? [bookId.toUpperCase()] : []), ...(library || deletedBooks.length ? [LIB_KEY] : [])]
    hintScan(core, hints.length ? new Set(hints) : 'all')
    // A timer that is already set is not moved, so a steady stream of writes cannot put the scan
    // off forever.
    if (core.hasTimers && !core.timers.has('scan'))
      core.timers.set('scan', core.timing.scanDelayMs, () => core.wishes.scan && kick(core, {}))
  }

  noteSaving = (bookId: string, data: PlannerData) => live.noteSaving(this.#core, bookId.toUpperCase(), data)
  noteSaved = (bookId: string, data: PlannerData) => live.noteSaved(this.#core, bookId.toUpperCase(), data)
  liveEdit = (keys: readonly RecordKey[], before?: PlannerData) => live.liveEdit(this.#core, keys, before)
  setEditing = (target: EditTarget | null) => live.setEditing(this.#core, target)
  whereNow = (from: LeavingLines) => live.whereNow(this.#core, from)
  standAside = () => live.standAside(this.#core)
  followsPage = (bookId: string, day: DayKey) => followsPage(this.#core, bookId.toUpperCase(), day)
  othersWords = (target: EditTarget, text: string) => othersWords(this.#core, target, text)
  flushLive = () => live.flushLive(this.#core)

  createGroup = (name: string) => group.createGroup(this.#core, name)
  leaveGroup = () => group.leaveGroup(this.#core)
  wipeGroup = () => group.wipeGroup(this.#core)
  forgetGroup = () => group.forgetGroup(this.#core)
  recheck = () => group.recheck(this.#core)
  /**
   * Being `async` turns the error that `needGroup` throws outside a group into a rejected promise.
   */
  groupInfo = async () => serverCall(this.#core.transport.groupInfo(this.#core.needGroup()))
  listDevices = async () => group.listDevices(this.#core, this.#core.needGroup())
  renameThisDevice = (name: string) => group.renameThisDevice(this.#core, name)
  removeDevice = (deviceId: string) => group.removeDevice(this.#core, deviceId)

  history = (key: RecordKey) => history(this.#core, key)
  restoreVersion = (key: RecordKey, seq: number) => restoreVersion(this.#core, key, seq)

  startPairing = ({ mode = 'qr', ttlSec = 600 }: { mode?: PairingMode; ttlSec?: number } = {}) =>
    startPairing(this.#core, mode, ttlSec)
  joinGroup = (text: string, name: string) => joinGroup(this.#core, text, name)
  newRecovery = newRecovery
  setupRecovery = (recovery?: NewRecovery) => setupRecovery(this.#core, recovery)
  restoreFromRecovery = (code: string, name: string, wishes: EnterWishes = {}) =>
    restoreFromRecovery(this.#core, code, name, wishes)
}
