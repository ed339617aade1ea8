// Devices for tests of sync: each a real store, controller and engine over a disk in memory, and a line to a server in this process.
import { Line } from '../../tests/sync-server/line.ts'
import { SyncService } from '../../tests/sync-server/service.ts'
import type { SyncCredentials } from '../bridge/records.ts'
import { isUuid } from '../core/base/ids.ts'
import { libraryToText, parseLibraryText } from '../core/records/library.ts'
import { bookToText, emptyPlannerData, parseBookText } from '../core/records/planner.ts'
import type { PageKey, PlannerData, PlannerDraft } from '../core/records/types.ts'
import type { SyncView } from '../core/sync/view.ts'
import { undoLabel } from '../store/history/labels.ts'
import { createPlannerStore, type PlannerStore } from '../store/planner-store.ts'
import { CatchUpGate } from '../store/shared/catch-up-gate.ts'
import { bookEntry, bookId } from '../store/testing.ts'
import type { SyncBackend } from './controller/adapter.ts'
import { SyncController } from './controller/controller.ts'
import { GroupKeys } from './engine/group-keys.ts'
import { MemorySyncStorage, type SyncStorage } from './engine/storage.ts'
import { HttpTransport } from './engine/transport.ts'
import type { EngineOptions } from './engine/types.ts'
import { reportingBackend } from './hooks.ts'

/**
 * Runs whole devices in one process and lets a test decide when their disk, line or program fails.
 * The fields of a TestDevice hold what outlives a run, such as files, database, credentials and
 * line, while start() builds a new store, gate, backend and controller around them. Reads, writes
 * and fetches pass through closures bound to one run, so kill() only has to mark that run as over
 * and whatever is under way stays pending. groupOf() leads devices through founding and joining
 * until they are in step, and endDevices() ends all that were started.
 */
export { SyncService }
export const TEST_SERVER = 'http://localhost:1'

/** What a write is to: a planner's id, "library", "shared", "database", "credentials", "settings", "prepared" or "backup". */
export type Fate = (what: string) => 'lands' | 'fails' | 'fails after landing' | 'dies before' | 'dies after'

/**
 * Shared by all groups of the process. A device that starts again is still in it once.
 */
const started = new Set<TestDevice>()

/** After each test, so that no timer of its devices is left. */
export function endDevices(): void {
  for (const device of started) device.kill()
  started.clear()
}

export class TestDevice {
  /**
   * Keyed by planner id, or by "library" and "shared", which listBooks leaves out because they are
   * no UUIDs.
   */
  readonly files = new Map<string, string>()
  readonly database = new MemorySyncStorage()
  /** The files as each backup kept them, and the deleted planners. */
  readonly backups: Map<string, string>[] = []
  readonly deleted = new Map<string, string>()
  /**
   * What has landed, in order; a write that failed or died after landing is here too.
   */
  readonly writes: string[] = []
  readonly logged: string[] = []
  readonly line: Line
  credentials: SyncCredentials | null = null
  settings: string | null = null
  envUrl = TEST_SERVER
  /**
   * Added at each look at the clock, so a test can move a device's time while it runs.
   */
  aheadMs = 0
  /** What the lock says when it is asked who is there. */
  isConfirmed = true
  /**
   * Asked anew at each write, so it can be changed in the middle of a run.
   */
  fate: Fate = () => 'lands'
  /** Every read and write waits for this. */
  delay: () => Promise<unknown> = () => new Promise(setImmediate)
  /** With `auto` the engine runs its own timers. */
  options: Partial<EngineOptions> = { auto: false, socket: true }

  store!: PlannerStore
  backend!: SyncBackend
  controller!: SyncController
  gate!: CatchUpGate
  readonly published: SyncView[] = []
  /** The pages that its person looks at. */
  open: readonly PageKey[] = []
  /**
   * Each run has its own object. It begins as over, so the first start() has nothing to kill.
   */
  #life: { isOver: boolean } = { isOver: true }
  #editKey: string | null = null
  readonly #editListeners = new Set<() => void>()

  /** With these planners on its shelf, by their number; the first is open. */
  constructor(service: SyncService, planners: Readonly<Record<number, PlannerData>> = {}) {
    this.line = new Line(service)
    // Whole-number keys come in ascending order, however they were written: of planners 7 and 2,
    // number 2 is open.
    const books = Object.keys(planners).map((n) => bookEntry(Number(n)))
    for (const [n, data] of Object.entries(planners)) this.files.set(bookId(Number(n)), bookToText(data))
    this.files.set('library', libraryToText({ books, activeID: books[0]?.id, sampleSeeded: true }))
  }

  get isRunning(): boolean {
    return !this.#life.isOver
  }
  get data(): PlannerData {
    return this.store.getState().data
  }
  get view(): SyncView {
    return this.controller.view
  }
  /**
   * Throws while the device has no credentials.
   */
  get keys(): GroupKeys {
    return GroupKeys.fromBase64(this.credentials!.key)
  }
  get shelf(): string[] {
    return parseLibraryText(this.files.get('library')!).books.map(({ id }) => id)
  }

  /**
   * Reads the disk, while `data` reads the store: an edit is in `data` at once and here only after
   * a save.
   */
  file(n: number): PlannerData | null {
    const text = this.files.get(bookId(n))
    return text === undefined ? null : parseBookText(text)
  }

  edit(change: (data: PlannerDraft) => unknown): void {
    this.store.stepEdit(undoLabel('edit'), change)
  }

  focus(editKey: string | null): void {
    // Set before the listeners hear of it, because editingKey answers from this field.
    this.#editKey = editKey
    for (const listener of this.#editListeners) listener()
  }

  /**
   * Looks the controller up at each call, so it also works after a restart has replaced it.
   */
  run: SyncController['run'] = (name, payload) => this.controller.run(name, payload)

  /** Saves, and makes one full round. */
  async sync(): Promise<void> {
    // The controller hears of changes through the reporting backend, so an edit has to be saved
    // before the round that is to send it.
    await this.store.saveNow()
    await this.run('sync.now', {})
  }

  /** Nothing of this run ever reaches the disk or the server again. */
  kill(): void {
    if (!this.isRunning) return
    // Marked before dispose(), so that nothing dispose() still tries to write can land. It is not
    // awaited, as it could wait for a step that never ends.
    this.#life.isOver = true
    void this.controller?.dispose()
    this.#editListeners.clear()
    this.#editKey = null
  }

  async start(): Promise<this> {
    this.kill()
    started.add(this)
    // The closures below keep this object and not the field, so steps of an old run still find it
    // over after the next start.
    const life = (this.#life = { isOver: false })
    const never = new Promise<never>(() => {})
    // A dead run's steps neither succeed nor fail. An error would set off its error handling,
    // which a program that is gone cannot do.
    const alive = async <T>(step: () => T | Promise<T>): Promise<T> => {
      await this.delay()
      // Looked at after the delay, in which a kill may have come; then the step is not even begun.
      const result = life.isOver ? await never : await step()
      // Looked at again, since the step itself may have killed the device, or a kill came
      // meanwhile. What landed stays, but the caller never learns of it.
      return life.isOver ? never : result
    }
    // With 'fails after landing' the file has changed and the caller still gets an error; with
    // 'dies after' it has changed and the caller waits forever. With 'fails' or 'dies before'
    // nothing changes.
    const write = (what: string, land: () => unknown) =>
      alive(async () => {
        const fate = this.fate(what)
        if (fate !== 'fails' && fate !== 'dies before') {
          this.writes.push(what)
          await land()
        }
        if (fate.startsWith('dies')) this.kill()
        if (fate.startsWith('fails')) throw new Error(`ENOSPC: no space left for ${what}`)
      })
    const now = () => Date.now() + this.aheadMs
    this.backend = this.#backend(alive, write)
    // With `auto` false the store's delayed work never comes due, so a test has to save by itself,
    // as sync() does.
    this.store = createPlannerStore({ now, ...(this.options.auto === false && { after: () => () => {} }) })
    this.gate = new CatchUpGate()
    if (this.credentials) this.gate.holdForLaunch()
    // The controller is made only after the load, so what the load itself writes is reported to
    // nobody.
    const reporting = reportingBackend(this.backend, (change) => this.controller?.saved(change))
    await this.store.load(reporting, { inSyncGroup: this.credentials !== null })

    // Writing and clearing share the name "database", so a fate cannot tell them apart.
    const storage: SyncStorage = {
      load: () => alive(() => this.database.load()),
      write: (changes) => write('database', () => this.database.write(changes)),
      clear: () => write('database', () => this.database.clear()),
    }
    // Taken off the line and called without it, so neither may depend on `this`.
    const { makeSocket, fetch } = this.line
    this.controller = new SyncController({
      store: this.store,
      backend: this.backend,
      shared: { publish: false },
      gate: this.gate,
      bridge: {
        kind: 'desktop',
        platform: 'win32',
        lock: { confirmSensitive: async () => this.isConfirmed },
        sync: {
          envUrl: this.envUrl,
          getCredentials: () => alive(() => ({ credentials: this.credentials, problem: null, secure: true })),
          setCredentials: (credentials) => write('credentials', () => (this.credentials = credentials)),
          deviceInfo: async () => ({ hostname: 'desk', username: 'user' }),
          readSettings: () => alive(() => this.settings),
          writeSettings: (text) => write('settings', () => (this.settings = text)),
        },
      },
      editingKey: () => this.#editKey,
      pagesInSight: () => this.open,
      showDay: (day) => void (this.open = [`d:${day}`]),
      onEditingChange: (listener) => (
        this.#editListeners.add(listener),
        () => void this.#editListeners.delete(listener)
      ),
      publish: (view) => void this.published.push(view),
      log: (level, message, detail) =>
        void this.logged.push(`${level} ${message} ${detail instanceof Error ? detail.stack : JSON.stringify(detail)}`),
      pollIntervalMs: 10,
      // The test's options come last and win over those given here.
      engineOptions: (baseUrl) => ({
        storage,
        now,
        transport: new HttpTransport({
          baseUrl,
          makeSocket,
          // A kill during a request can leave the server with what was sent and the device without
          // the answer.
          fetch: (url, request) => alive(() => fetch(url, request)),
        }),
        ...this.options,
      }),
    })
    // If a fate kills the device during its launch, start() can stay pending, so a test should not
    // simply await it then.
    await this.controller.started
    return this
  }

  #backend(
    alive: <T>(step: () => T) => Promise<T>,
    write: (what: string, land: () => unknown) => Promise<void>,
  ): SyncBackend {
    const { files } = this
    const read = (name: string) =>
      files.has(name) ? ({ status: 'ok', text: files.get(name)! } as const) : ({ status: 'missing' } as const)
    return {
      readLibrary: () => alive(() => read('library')),
      readBook: (id) => alive(() => read(id)),
      listBooks: () => alive(() => [...files.keys()].filter(isUuid)),
      writeLibrary: (text) => write('library', () => files.set('library', text)),
      writeBook: (id, text) => write(id, () => files.set(id, typeof text === 'string' ? text : text.pieces.join(''))),
      keepEdits: async () => {},
      // It lies beside its place until it is written.
      prepareBook: () => write('prepared', () => {}),
      // Kept among the deleted before it is removed, as its text is read from the same map. An
      // unknown id changes nothing, but is still listed in `writes`.
      deleteBook: (id) => write(id, () => files.has(id) && this.deleted.set(id, files.get(id)!) && files.delete(id)),
      // The text serves as its own revision, and a file that is not there has the revision ''.
      readShared: () => alive(() => ({ ...read('shared'), revision: files.get('shared') ?? '' })),
      async writeShared(text, revision) {
        // Compared as the write lands and not when it is asked for, so a change during the delay
        // counts. If the caller read 'a' and the file now holds 'b', nothing is written and the
        // answer is null.
        let isCurrent = false
        await write('shared', () => (isCurrent = (files.get('shared') ?? '') === revision) && files.set('shared', text))
        return isCurrent ? text : null
      },
      snapshotNow: () =>
        write('backup', () => this.backups.push(new Map(files))).then(() => `backup ${this.backups.length}`),
    }
  }
}

/** Waits for a state, however busy the machine is. */
export async function until<T>(look: () => T): Promise<NonNullable<T>> {
  for (const end = Date.now() + 30_000; Date.now() < end; await new Promise((next) => setTimeout(next, 2))) {
    // Asked once before any waiting. False, 0 and '' count as not yet there.
    const found = look()
    if (found) return found
  }
  throw new Error(`Never came true: ${String(look)}`)
}

/**
 * Undefined while there is no flow or one of another kind, so it can be polled with until().
 */
export const flowOf = <Kind extends string>(device: TestDevice, kind: Kind) =>
  device.view.flow?.kind === kind ? (device.view.flow as Extract<SyncView['flow'], { kind: Kind }>) : undefined

/** Up to the question whether to merge. */
export async function approve(member: TestDevice, newcomer: TestDevice, mode: 'qr' | 'code' = 'qr'): Promise<void> {
  await member.run('sync.pair.start', { mode })
  const { qrText, code } = flowOf(member, 'pair')!
  await newcomer.run('sync.join.start', { code: qrText ?? code!, deviceName: 'newcomer' })
  // The member can approve only once the newcomer's request has come; the digits are then read
  // from the newcomer's view and given to the member. Joining still needs sync.join.accept.
  await until(() => flowOf(member, 'pair')?.stage === 'request')
  await member.run('sync.pair.approve', { digits: flowOf(newcomer, 'join')!.digits! })
  await until(() => flowOf(newcomer, 'join')?.stage === 'approved')
}

/** Devices that are in one group and in step. The first founds it with these planners. */
export async function groupOf(
  count: number,
  planners: Readonly<Record<number, PlannerData>> = { 1: emptyPlannerData() },
  prepare: (device: TestDevice, at: number) => void = () => {},
) {
  const service = new SyncService()
  // Only the founder gets planners, so what the others have of them must come through the group.
  const devices = Array.from({ length: count }, (_, at) => new TestDevice(service, at ? {} : planners))
  // Before any start(), which reads options such as `auto` just once.
  devices.forEach(prepare)
  const [first, ...others] = (await Promise.all(devices.map((device) => device.start()))) as [
    TestDevice,
    ...TestDevice[],
  ]
  await first.run('sync.create', { deviceName: 'founder' })
  const recoveryCode = (await first.run('sync.recovery.reveal', {})).value!
  await first.run('sync.recovery.done', {})
  await first.sync()
  // One at a time, since each pairing uses the founder's single current flow.
  for (const other of others) {
    await approve(first, other)
    await other.run('sync.join.accept', {})
    await other.sync()
  }
  const group = [...service.groups.values()][0]!
  // Without sockets no member would ever be connected, and until() would throw after 30 seconds.
  if (first.options.socket) await until(() => group.members.every(({ connection }) => connection))
  await settleLines()
  // The type names three devices whatever the count, so take only as many as were asked for.
  return { service, group, recoveryCode, devices: devices as [TestDevice, TestDevice, TestDevice, ...TestDevice[]] }
}

/** Lets what is on the lines arrive. */
export async function settleLines(turns = 30): Promise<void> {
  // Counts turns and does not look at the lines: what is delayed by more turns than these is still
  // under way.
  for (let turn = 0; turn < turns; turn++) await new Promise(setImmediate)
}

/** Rounds in which everybody sends and gets everything. */
export async function syncAll(devices: readonly TestDevice[], rounds = 2): Promise<void> {
  // Devices take turns, so of three the first gets the third's edits only in the second round.
  for (let round = 0; round < rounds; round++) for (const device of devices) await device.sync()
}
