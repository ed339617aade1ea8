// What the sync server answers. An answer counts only with all its members: a hotel's login page says 200 too.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { isText, isWhole } from '../../core/records/reading.ts'

export interface Auth {
  readonly gid: string
  readonly token: string
}

export interface RecordWrite {
  readonly rid: string
  /** The version that it was merged with; the server refuses the write when it has a newer one. */
  readonly baseSeq: number
  readonly ct: string
  /** The write restores an earlier version. */
  readonly keep?: true
}

export interface ServerVersion {
  readonly rid: string
  readonly seq: number
  readonly ct: string
}

export type WriteResult =
  | { readonly kind: 'written'; readonly seq: number }
  | { readonly kind: 'conflict'; readonly seq: number; readonly ct: string | undefined }
  | { readonly kind: 'refused'; readonly detail: PlainRecord }

type Check<T> = (value: unknown) => value is T
export type Checked<C> = C extends Check<infer T> ? T : never

function shape<Members extends Record<string, Check<unknown>>>(members: Members) {
  return (value: unknown): value is { readonly [Name in keyof Members]: Checked<Members[Name]> } & PlainRecord =>
    isRecord(value) && Object.entries(members).every(([name, check]) => check(value[name]))
}

const listOf =
  <T>(check: Check<T>) =>
  (value: unknown): value is readonly T[] =>
    Array.isArray(value) && value.every(check)

const isId = (value: unknown): value is string => isText(value) && value !== ''
const isNumber = (value: unknown): value is number => typeof value === 'number'
export const isSeq = (value: unknown): value is number => isWhole(value) && value >= 0
export const isDeviceId = (value: unknown): value is string => isText(value) && /^[\w-]{22}$/.test(value)

const membership = { gid: isId, deviceId: isId, token: isId }

export const answers = {
  nothing: (value: unknown): value is unknown => value === undefined || isRecord(value),
  record: isRecord,
  membership: shape(membership),
  pairing: shape({ pairingId: isId, expiresAt: isNumber }),
  status: shape({ status: isText }),
  claim: shape({ ...membership, pairingId: isId, expiresAt: isNumber }),
  batch: shape({ results: listOf(shape({ rid: isId })) }),
  changes: shape({ head: isSeq, changes: listOf(shape({ rid: isId, seq: isSeq, ct: isText })) }),
  history: shape({ versions: listOf(shape({ seq: isSeq, at: isNumber, ct: isText })) }),
  devices: shape({ maxDevices: isWhole, devices: listOf(shape({ id: isId, name: isText })) }),
  recovery: shape({ gid: isId, wrappedKey: isId }),
}

export const WS_PROTOCOL = 'quillmoor.v1'
export const WS_LIVE_PROTOCOL = 'quillmoor.live.1'
export const WS_AUTH_PREFIX = 'quillmoor.auth.'
export const WS_CLOSE = { replaced: 4000, deviceRemoved: 4401, groupDeleted: 4404, lost: 1006 } as const

/** The group's other devices that are connected, and how many of them take drafts. */
export interface Presence {
  readonly peers: number
  readonly live: number
}
