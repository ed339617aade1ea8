// What the engine is given, and what it tells.
import type { SyncCredentials } from '../../bridge/records.ts'
import type { PlainRecord } from '../../core/base/json.ts'
import type { Library, PlannerData } from '../../core/records/types.ts'
import type { SyncPlatform } from '../../core/sync/device-names.ts'
import type { EditTarget } from '../../core/sync/edit-targets.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import type { EngineState, EngineWarning } from '../../core/sync/view.ts'
import type { Presence } from './protocol.ts'
import type { SyncStorage } from './storage.ts'
import type { LeavingLines } from './leaving-lines.ts'
import type { HttpTransport } from './transport.ts'

export interface Found<T> {
  readonly value: T
  /** False while the window holds edits that its file may lack. */
  readonly onDisk: boolean
}

/** "skipped": it cannot be read or changed now, and nothing was written. After "failed" the file may be the old or the new one. */
export type UpdateOutcome = 'saved' | 'failed' | 'skipped'

/**
 * Gets the planner, or null when its file is missing, and answers what is to be written; null writes nothing. With `inMemory` it is
 * the open one, which shows the answer at once, however its saving goes.
 */
export type BookChange = (found: Found<PlannerData | null> & { readonly inMemory: boolean }) => PlannerData | null

/** The engine's only way to planner data. Reads answer null for what cannot be read now. */
export interface SyncHost {
  readonly supportsExt: boolean
  /** Grows when the program's records get new members: what was received for those is then applied again. */
  readonly appModel: number
  /** The library's file was lost, and begun anew in this run. */
  libraryRecreated(): boolean
  readLibrary(): Found<Library> | null
  readBook(id: string): Promise<Found<PlannerData> | 'missing' | null>
  /** Whether a syllable is half made. */
  isComposing(): boolean
  /** At once, and only for the open planner. */
  readOpenBook(id: string): Found<PlannerData> | null
  /** Changes the open planner, which is saved as after an edit. For any other one: false, and `change` is not called. */
  applyLive(id: string, change: (found: Found<PlannerData>) => PlannerData): boolean
  updateBook(id: string, change: BookChange): Promise<UpdateOutcome>
  /** A planner without a file is about to get this one. It is made ready, so that `updateBook` takes less time; this never fails. */
  prepareBook(id: string, data: PlannerData): Promise<void>
  /** Deletes the file of a planner that has left the library. */
  deleteBook(id: string): Promise<UpdateOutcome>
  /** The window shows the answer at once, however its saving goes. */
  updateLibrary(change: (found: Found<Library>) => Library): Promise<UpdateOutcome>
  readSharedSettings(): Promise<PlainRecord | null>
  /** `change` is called again when another window wrote in between. */
  updateSharedSettings(change: (settings: PlainRecord) => PlainRecord): Promise<UpdateOutcome>
  /** There is nothing to bring back for a missing file: what is written into that planner counts from now on. */
  missingNoted(id: string): void
  /** Saves, and keeps a copy of all data files. */
  backUp(): Promise<unknown>
  /** The planner as it was before the person wrote in this record, when that was after the merge or the program began. */
  beforeEdits(key: RecordKey): PlannerData | undefined
}

export interface CredentialStore {
  get(): Promise<SyncCredentials | null>
  set(credentials: SyncCredentials | null): Promise<void>
}

export type SyncLog = (level: 'debug' | 'info' | 'warn' | 'error', message: string, detail?: unknown) => void

export const defaultTiming = {
  scanDelayMs: 150,
  /** Waits before a push; which one holds depends on who is connected. */
  pushDelayMs: 400,
  coveredPushDelayMs: 2000,
  oldPeerPushDelayMs: 1000,
  oldPeerMaxWaitMs: 2000,
  unknownPushDelayMs: 1500,
  unknownMaxWaitMs: 4000,
  alonePushDelayMs: 2000,
  aloneMaxWaitMs: 5000,
  /** How long after the last keystroke a field keeps its text. */
  editingGraceMs: 5000,
  headPullDelayMs: 0,
  minPullIntervalMs: 150,
  liveThrottleMs: 50,
  liveFlushMs: 100,
  /** A change known only from a draft is pushed from here when its sender has not done so by then. */
  liveAdoptMs: 30_000,
  pollMs: 30_000,
  /** Polling while the socket tells of changes. */
  safetyPollMs: 300_000,
  concurrency: 4,
  massDeleteDays: 20,
}

export type Timing = Readonly<typeof defaultTiming>

export interface EngineOptions extends Partial<Timing> {
  readonly host: SyncHost
  readonly transport: HttpTransport
  readonly storage: SyncStorage
  readonly credentials: CredentialStore
  readonly platform: SyncPlatform
  readonly now?: () => number
  /** False leaves it to the caller to run cycles. */
  readonly auto?: boolean
  /** Takes part in drafts. */
  readonly live?: boolean
  readonly socket?: boolean
  readonly log?: SyncLog
}

export interface SyncEngineStatus {
  readonly state: EngineState
  readonly pending: number
  readonly lastSyncAt: number | null
  readonly error: string | null
  readonly group: { readonly gid: string; readonly deviceId: string } | null
  readonly live: boolean
  readonly presence: Presence | null
  /** When the last pull began that reached the server's head. */
  readonly pulledAt: number | null
}

export type SyncEngineEvent =
  | { readonly type: 'status'; readonly status: SyncEngineStatus }
  | { readonly type: 'warning'; readonly warning: EngineWarning }
  | { readonly type: 'devices' }
  | { readonly type: 'pairing'; readonly pairingId: string; readonly status: string }
  | { readonly type: 'presence'; readonly presence: Presence | null }
  /** `editing`: the draft touches the field that is being typed in here. */
  | {
      readonly type: 'remote-typing'
      readonly from: string
      readonly at: readonly EditTarget[]
      readonly editing: boolean
    }
  | { readonly type: 'held'; readonly at: EditTarget | null }
  /** Somebody else stays where these lines were. */
  | { readonly type: 'makes-way'; readonly from: LeavingLines }
  /** What was written here, with the words of its line, or painted, with its time: others have done so there, too, and theirs counts. */
  | { readonly type: 'lost'; readonly lost: LostHere }
  | { readonly type: 'applied'; readonly books: readonly string[]; readonly library: boolean; readonly live?: true }

export interface LostHere {
  readonly texts: readonly string[]
  readonly painted: readonly string[]
  /** What this device had when it came into the group, where the group has something else. */
  readonly brought: readonly string[]
}

/** Without a planner and without the library, anything may have changed. */
export interface ChangeHint {
  readonly bookId?: string
  readonly library?: boolean
  /** Planners that the person deleted. */
  readonly deletedBooks?: readonly string[]
}
