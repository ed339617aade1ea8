// What the steps of the engine share. Each step is a file of functions that get this; none keeps state of its own.
import { hex } from '../../core/base/digest.ts'
import type { SyncCredentials } from '../../bridge/records.ts'
import { latestStamp, type RecordState } from '../../core/sync/state.ts'
import { type EditTarget, sameEditTarget } from '../../core/sync/edit-targets.ts'
import { bookKey, isPartKey, parseKey, type RecordKey } from '../../core/sync/keys.ts'
import { type EngineState, type EngineWarning, isShutOut } from '../../core/sync/view.ts'
import type { Built } from './building.ts'
import type { CarriedTask } from './carried-tasks.ts'
import type { LeftItem, PartEntry, RecordEntry } from './entry.ts'
import type { LeavingLines } from './leaving-lines.ts'
import type { Lost } from './lost-values.ts'
import { SyncEngineError } from './errors.ts'
import type { GroupKeys } from './group-keys.ts'
import type { GroupSocket } from './group-socket.ts'
import type { Presence } from './protocol.ts'
import type { ReadAhead } from './pull.ts'
import type { SealedAhead } from './push.ts'
import { randomBytes } from './sealing.ts'
import type { RecordTable } from './table.ts'
import { Timers } from './timers.ts'
import type { OthersLine } from './others-lines.ts'
import {
  defaultTiming,
  type EngineOptions,
  type SyncEngineEvent,
  type SyncEngineStatus,
  type SyncLog,
  type Timing,
} from './types.ts'

export interface Group extends SyncCredentials {
  readonly keys: GroupKeys
}

/** Planner ids, and `LIB_KEY` for the library with the shared settings. */
export type ScanHints = 'all' | ReadonlySet<string>

export interface Wishes {
  scan?: ScanHints
  pull?: boolean
  push?: boolean
  /** Pull, if the head that the socket told of is still ahead by then. */
  headPull?: boolean
}

/** Holds for one group: it is made anew on entering and leaving. */
export class GroupMemory {
  /** Sequence numbers of this device's writes above the head. */
  readonly ownSeqs = new Set<number>()
  highestHead = 0
  /** The last pull reached the server's head, so a planner that is new here is whole. */
  pulledToHead = false
  pulledAt: number | null = null
  /** The first pull of a device that came into the group is under way. */
  isMeeting = false
  /** The server has not been out of sight since it was found to hold what it held. */
  isServerKnown = false
  lastPullAt = -Infinity
  /** What was read of the group before this device came into it. */
  readAhead: ReadAhead = { pages: new Map() }
  /** Of a first import: what is sealed while more is found. */
  readonly sealed = new Map<RecordEntry, SealedAhead>()
  /** Parts that wait to be written into their planners. */
  readonly built = new Map<PartEntry, Built>()
  /** Planners that the person deleted, until a scan has acted on it. */
  readonly deletedHints = new Set<string>()
  /** Planners that left the library without being deleted. */
  readonly restoring = new Set<string>()
  readonly knownAtStart = new Set<string>()
  /** A list of planners that was begun anew has been looked at. */
  tookRecreated = false
  /** Grows when a live step changes a planner's shadows: what a scan read before that is too old to compare. */
  readonly bookRevs = new Map<string, number>()
  /** Keys that were edited since the last tick. */
  readonly liveKeys = new Set<RecordKey>()
  readonly drafts = new Map<RecordKey, RecordState>()
  /** Names what is written here until the program ends. A name is never used again: drafts leave before they are stored. */
  readonly run = hex(randomBytes(4))
  target: EditTarget | null = null
  keystroke: { readonly target: EditTarget; readonly at: number } | null = null
  heldTarget: EditTarget | null = null
  leaving: LeavingLines | null = null
  othersLines: OthersLine[] = []
  /** What was written here and has given way, by its place, until that is told. */
  readonly lost: Lost = {
    values: new Map(),
    words: new Map(),
    entered: new Map(),
    brought: new Set(),
    painted: new Map(),
  }
  /** What has left its record lately, by name. */
  readonly left = new Map<string, LeftItem>()
  /** Days from which a text was taken out lately, as they were before. */
  readonly emptied = new Map<RecordKey, RecordState>()
  /** The ids of what has come to stand somewhere since all was read last. */
  readonly placed = new Set<string>()
  /** When each task was marked here. */
  readonly marked = new Map<string, number>()
  carried: CarriedTask[] = []
  /** Something was edited since a push was last asked for. */
  localChange = false
  /** The first and the last change that wait for a push. */
  waiting: { readonly first: number; readonly last: number } | null = null
  /** Some change did not go out as a draft; some change of a namespace did. */
  uncovered = false
  extDrafted = false
}

export class EngineCore {
  readonly host: EngineOptions['host']
  readonly transport: EngineOptions['transport']
  readonly options: Required<Pick<EngineOptions, 'auto' | 'live' | 'socket' | 'platform' | 'credentials'>>
  readonly timing: Timing
  readonly now: () => number
  readonly log: SyncLog
  readonly table: RecordTable
  /**
   * Queues a cycle. Wishes that come as a function are asked for when it begins. It is handed in because the cycle uses every step,
   * and most steps ask for one.
   */
  readonly runCycle: (wishes: Wishes | (() => Wishes)) => Promise<void>

  group: Group | null = null
  memory = new GroupMemory()
  state: EngineState = 'off'
  error: string | null = null
  running = false
  disposed = false
  takesBatches = true

  readonly timers: Timers
  wishes: Wishes = {}
  /** One that takes these wishes waits for its turn. */
  isCycleQueued = false
  backOffMs = 0
  retryAt = 0
  lastTickAt = -Infinity
  lastLiveFlushAt = -Infinity

  socket: GroupSocket | null = null
  isSocketOpen = false
  /** When the socket last brought anything. What was sent since may be lost. */
  heardAt = -Infinity
  reconnectMs = 0
  presence: Presence | null = null
  readonly bucket = { messages: 0, characters: 0, filledAt: -Infinity }
  readonly counters = { sent: 0, deferred: 0, tooLarge: 0, received: 0, dropped: 0, adopted: 0 }

  readonly listeners = new Set<(event: SyncEngineEvent) => void>()
  readonly #warned = new Set<string>()
  #chain: Promise<unknown> = Promise.resolve()

  constructor(options: EngineOptions, parts: Pick<EngineCore, 'table' | 'runCycle' | 'now' | 'log'>) {
    const { auto = true, live = true, socket = auto, platform, credentials } = options
    this.host = options.host
    this.transport = options.transport
    this.options = { auto, live, socket, platform, credentials }
    this.timing = timingOf(options)
    this.now = parts.now
    this.log = parts.log
    this.table = parts.table
    this.runCycle = parts.runCycle
    this.timers = new Timers(parts.now)
  }

  /** Tasks that read and change the table across waits run one after the other. Live steps never wait, and so need no turn. */
  run<T>(task: () => Promise<T>): Promise<T> {
    const result = this.#chain.then(task)
    this.#chain = result.catch(() => {})
    return result
  }

  needGroup(): Group {
    if (!this.group) throw new SyncEngineError('not-in-group')
    return this.group
  }

  get hasTimers(): boolean {
    return this.running && this.options.auto
  }

  get isLiveReady(): boolean {
    return this.running && this.table.meta.imported && !this.memory.isMeeting && !isShutOut(this.state)
  }

  /** It came into the group, and has read nothing there yet. */
  get isStranger(): boolean {
    const { importMode, head } = this.table.meta
    return importMode === 'zero' && head === 0
  }

  /** Whether some other device would get a draft. */
  get isListenedTo(): boolean {
    return this.options.live && (this.presence?.live ?? 0) > 0
  }

  /**
   * Only planners are deleted, each with all of its records and its own one first. A day that somebody marked as deleted in a planner
   * that is there would never be synced again.
   */
  mayBeDeleted({ pk }: RecordEntry): boolean {
    return pk.kind === 'book' || (pk.kind !== 'lib' && this.table.get(bookKey(pk.bookId))?.state.x !== undefined)
  }

  takesDrafts(key: RecordKey): boolean {
    const parsed = parseKey(key)
    return isPartKey(parsed) && (parsed.kind !== 'ext' || this.host.supportsExt)
  }

  /** How much longer the field that is being typed in keeps its text. A syllable in it may stay half made for a long while. */
  get protectedForMs(): number {
    const { target, keystroke } = this.memory
    if (target && this.host.isComposing()) return this.timing.editingGraceMs
    if (!keystroke || !sameEditTarget(target, keystroke.target)) return 0
    return Math.max(0, keystroke.at + this.timing.editingGraceMs - this.now())
  }

  bumpBook(bookId: string): void {
    this.memory.bookRevs.set(bookId, (this.memory.bookRevs.get(bookId) ?? 0) + 1)
  }

  observe(state: RecordState, latest = latestStamp(state)): void {
    if (this.table.clock.observe(latest)) this.warn({ code: 'clock-skew' }, 'clock-skew')
  }

  get status(): SyncEngineStatus {
    const { state, error, group, presence, table, memory } = this
    return {
      state,
      error,
      presence,
      pending: table.where((entry) => entry.dirty).length,
      lastSyncAt: table.meta.lastSyncAt,
      group: group && { gid: group.gid, deviceId: group.deviceId },
      live: this.isSocketOpen,
      pulledAt: memory.pulledAt,
    }
  }

  setState(state: EngineState, error: string | null = null): void {
    if (state === this.state && error === this.error) return
    this.state = state
    this.error = error
    this.tellStatus()
  }

  tellStatus(): void {
    this.emit({ type: 'status', status: this.status })
  }

  /** With `once`, a second warning under that name is not sent. */
  warn(warning: EngineWarning, once?: string): void {
    if (once !== undefined && this.#warned.has(once)) return
    if (once !== undefined) this.#warned.add(once)
    this.emit({ type: 'warning', warning })
  }

  emit(event: SyncEngineEvent): void {
    for (const listener of Array.from(this.listeners)) {
      try {
        listener(event)
      } catch (error) {
        this.log('error', 'a listener failed', error)
      }
    }
  }
}

/** A wait before a push that is given holds for every mode that has none of its own. */
function timingOf(options: Partial<Timing>): Timing {
  const names = Object.keys(defaultTiming) as (keyof Timing)[]
  const fallback = (name: string) => (/(PushDelay|MaxWait)Ms$/.test(name) ? options.pushDelayMs : undefined)
  return Object.fromEntries(
    names.map((name) => [name, options[name] ?? fallback(name) ?? defaultTiming[name]]),
  ) as Timing
}
