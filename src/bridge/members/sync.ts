// What synchronising keeps outside the planners.
import { matching, nullOr, record, textUpTo } from '../checks.ts'
import type { SyncCredentials, SyncCredentialsRead } from '../records.ts'
import { call, event, mayBeAbsent, value, write, type Listen, type RulesOf } from '../rule.ts'

export interface SyncService {
  /** Address of the sync server given from outside; empty when unset. */
  readonly envUrl: string
  /** Why this bridge cannot synchronise, as a sentence; absent where it can. */
  readonly unavailable?: string
  getCredentials(): Promise<SyncCredentialsRead>
  setCredentials(credentials: SyncCredentials | null): Promise<void>
  deviceInfo(): Promise<{ hostname: string; username: string }>
  readSettings(): Promise<string | null>
  writeSettings(text: string): Promise<void>
  onPower?: Listen<[what: 'sleep' | 'wake']>
}

const credential = matching(/^[A-Za-z0-9_.~-]{8,512}$/)

export const syncRules: RulesOf<SyncService> = {
  envUrl: value(),
  unavailable: mayBeAbsent(value()),
  getCredentials: call(['main'], [], undefined, { fails: true }),
  setCredentials: write(
    ['main'],
    nullOr(record({ gid: credential, deviceId: credential, token: credential, key: credential })),
  ),
  deviceInfo: call(['main'], [], { hostname: '', username: '' }),
  readSettings: call(['main'], [], null),
  writeSettings: write(['main'], textUpTo(65_536)),
  onPower: mayBeAbsent(event('main')),
}
