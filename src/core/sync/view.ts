// The state of sync as every window knows it. The planner window publishes it; it never holds a key, a token or a recovery code.
import type { DayKey } from '../records/types.ts'
import type { SyncPlatform } from './device-names.ts'
import { isStandInServer, type ServerChoice } from './server-choice.ts'

export type EngineState = 'off' | 'idle' | 'syncing' | 'offline' | 'error' | 'quota' | 'removed' | 'group-gone'

export interface SyncView {
  /** The planner window has published one. */
  readonly ready: boolean
  readonly available: boolean
  readonly unavailableReason?: string
  readonly state: EngineState | 'loading'
  /** Records that were changed here and are not sent yet. */
  readonly pending: number
  readonly lastSyncAt: number | null
  readonly error: string | null
  /** The socket to the server is open. */
  readonly live: boolean
  readonly inGroup: boolean
  readonly deviceId: string | null
  readonly deviceName: string
  readonly suggestedName: string
  readonly server: ServerChoice & { readonly override: string }
  /** The credentials are stored with the system's own encryption. */
  readonly secure: boolean
  readonly credsProblem: 'unreadable' | null
  /** Nobody has confirmed that the group's newest recovery code was written down. */
  readonly recoveryPending: boolean
  readonly flow: SyncFlow | null
  /** Newest first. */
  readonly warnings: readonly SyncWarning[]
  /** Grows whenever the group's list of devices may have changed. */
  readonly devicesRev: number
  /** The names of the planners here that are no samples. */
  readonly localBooks: readonly string[]
  /** Asks the sync pane to open the earlier versions of a page; `id` grows with each request. */
  readonly historyRequest: (HistoryPage & { readonly id: number }) | null
  /** The credentials have been read. */
  readonly known: boolean
  readonly merging: boolean
}

export interface HistoryPage {
  readonly bookId: string
  readonly kind: 'day' | 'week'
  readonly date: DayKey
}

export const MAX_SYNC_WARNINGS = 6

export type WarningCode =
  | 'library-unreadable'
  | 'book-deleted-elsewhere'
  | 'mass-delete-books'
  | 'book-unlisted'
  | 'book-missing'
  | 'mass-delete-days'
  | 'ext-vanished'
  | 'record-too-large'
  | 'update-required'
  | 'undecryptable'
  | 'clock-skew'

export type WarningKind = 'pads' | 'stickers' | 'inserts' | 'photo'

export interface EngineWarning {
  readonly code: WarningCode
  /** What a lost or oversized namespace holds. */
  readonly kind?: WarningKind
  /** Where the warning has more to say than its code: a name, a count. */
  readonly message?: string
}

export interface SyncWarning extends EngineWarning {
  readonly id: string
  readonly at: number
}

/** What takes longer than the answer to one command. Deadlines are in this device's time. */
export type SyncFlow = RecoveryFlow | PairFlow | JoinFlow | RestoreFlow

export interface RecoveryFlow {
  readonly kind: 'recovery'
  readonly stage: 'working' | 'show' | 'failed'
  readonly reason: 'create' | 'rotate'
  readonly error?: string
}

/** This device lets a new one in. */
export interface PairFlow {
  readonly kind: 'pair'
  readonly stage:
    | 'opening'
    | 'waiting'
    | 'request'
    | 'approving'
    | 'approved'
    | 'denied'
    | 'withdrawn'
    | 'expired'
    | 'error'
  readonly mode: 'qr' | 'code'
  readonly qrText?: string | null
  readonly code?: string | null
  readonly deadline?: number
  readonly request?: {
    readonly platform: SyncPlatform | null
    readonly deadline: number
    readonly triesLeft: number
    readonly wrong?: boolean
  }
  readonly error?: string
}

/** This device asks to be let in. */
export interface JoinFlow {
  readonly kind: 'join'
  readonly stage: 'waiting' | 'approved' | 'accepting' | 'done' | 'denied' | 'expired' | 'error'
  readonly localBooks: readonly string[]
  /** To be typed on the other device. */
  readonly digits?: string
  readonly deadline?: number
  readonly groupDevices?: readonly DeviceLabel[]
  readonly backupDir?: string | null
  readonly error?: string
}

export interface RestoreFlow {
  readonly kind: 'restore'
  readonly stage: 'done' | 'failed'
  /** The group was full, and lost its longest unused device. */
  readonly evicted?: boolean
  readonly backupDir?: string | null
  readonly error?: string
}

export interface DeviceLabel {
  readonly name: string | null
  readonly platform: SyncPlatform | null
}

export interface SyncDevice extends DeviceLabel {
  readonly id: string
  /** The device that asked. */
  readonly current: boolean
  readonly lastSeen: number
  readonly created: number
}

export interface SyncDeviceList {
  readonly maxDevices: number
  readonly devices: readonly SyncDevice[]
}

export interface SyncVersion<Value = unknown> {
  readonly seq: number
  readonly at: number
  readonly current: boolean
  /** Null when the page was empty then. */
  readonly value: Value | null
}

export const INITIAL_SYNC_VIEW: SyncView = {
  ready: false,
  available: true,
  state: 'loading',
  pending: 0,
  lastSyncAt: null,
  error: null,
  live: false,
  inGroup: false,
  deviceId: null,
  deviceName: '',
  suggestedName: '',
  server: { url: '', source: 'build', ignored: null, override: '' },
  secure: true,
  credsProblem: null,
  recoveryPending: false,
  flow: null,
  warnings: [],
  devicesRev: 0,
  localBooks: [],
  historyRequest: null,
  known: false,
  merging: false,
}

/** A group can be made or joined here. */
export const canBeginSync = ({ available, server }: SyncView): boolean => available && !isStandInServer(server.url)

/** The server has said that this device is out. It keeps its credentials until the person lets them go. */
export const isShutOut = (state: SyncView['state']): boolean => state === 'removed' || state === 'group-gone'

export const isSyncing = (view: Pick<SyncView, 'inGroup' | 'state'>): boolean => view.inGroup && !isShutOut(view.state)

export const isRecoveryCodeShown = ({ flow }: SyncView): boolean => flow?.kind === 'recovery' && flow.stage === 'show'

export const hasFailedToRestore = (flow: SyncFlow | null): boolean =>
  flow?.kind === 'restore' && flow.stage === 'failed'

/** While a flow is busy, no group is made, joined or restored. */
export function isFlowBusy(flow: SyncFlow | null): boolean {
  return (
    flow !== null &&
    [
      'working',
      'opening',
      'waiting',
      'request',
      'approving',
      'accepting',
      ...(flow.kind === 'join' ? ['approved'] : []),
    ].includes(flow.stage)
  )
}
