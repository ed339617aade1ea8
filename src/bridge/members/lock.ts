// Locking the program behind the system's sign-in.
import { finite, flag, matching, oneOf } from '../checks.ts'
import type { LockStatus } from '../records.ts'
import { all, call, closedWhileLocked, event, mayBeAbsent, send, type Listen, type RulesOf } from '../rule.ts'

export interface LockService {
  /** The state at the start of the view. */
  initial(): LockStatus
  onChange: Listen<[status: LockStatus]>
  enable(): Promise<'on' | 'error' | 'needDeviceLock' | 'canceled'>
  disable(): Promise<'off' | 'canceled' | 'error'>
  /**
   * The rule takes 5, 10, 30 or 60 and nothing between, so 15 does not pass; it is also marked as
   * closed while locked.
   */
  setMinutes(minutes: number): Promise<void>
  setWidgets(on: boolean): Promise<void>
  lockNow(): void
  openDeviceSettings(): void
  unlock(): void
  /**
   * The neutral answer is false, which counts as not confirmed.
   */
  confirmSensitive(what: 'recovery' | 'link'): Promise<boolean>
  ackNotice(): void
  /**
   * Needs `#` and six hex digits in capitals: `#1A2B3C` passes, `#1a2b3c` and `#FFF` do not.
   */
  setCoverColor?(color: string): void
  /** The planner window has drawn the cover of this generation. */
  covered?(generation: number): void
}

/**
 * `initial` returns its status directly, not as a promise, so its rule is written out with a way
 * of its own instead of through `call`.
 */
export const lockRules: RulesOf<LockService> = {
  initial: { way: 'initial', callers: all, args: [], neutral: undefined },
  onChange: event(...all),
  enable: call(['main', 'settings'], [], 'error'),
  disable: call(['main', 'settings'], [], 'canceled'),
  setMinutes: call(['main', 'settings'], [oneOf(5, 10, 30, 60)], undefined, closedWhileLocked),
  setWidgets: call(['main', 'settings'], [flag], undefined),
  lockNow: send(['main', 'settings']),
  openDeviceSettings: send(['main', 'settings']),
  unlock: send(['main']),
  confirmSensitive: call(['main'], [oneOf('recovery', 'link')], false),
  ackNotice: send(['main']),
  setCoverColor: mayBeAbsent(send(['main'], [matching(/^#[0-9A-F]{6}$/)])),
  covered: mayBeAbsent(send(['main'], [finite])),
}
