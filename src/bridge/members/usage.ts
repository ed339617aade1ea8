// The members of the shell for the daily ping and the usage reports. A plain browser has none of them.
import { flag, record, text } from '../checks.ts'
import { call, mayBeAbsent, type RulesOf } from '../rule.ts'

export interface PingRecord {
  readonly enabled: boolean
  readonly installId: string
  /** Empty before the first one arrived. */
  readonly lastPingDay: string
  /** False in a build whose publisher has named none. */
  readonly hasReceiver: boolean
}

export interface UsageHostInfo {
  /** Reports have somewhere to go. */
  readonly flag: boolean
  readonly qa: boolean
  readonly target: 'production' | 'mock' | null
  /** The country that the system's locale names. */
  readonly region: string | null
}

/** What happened while no window could count it. */
export interface UsageEvents {
  readonly crash: readonly string[]
  readonly hang: number
  readonly oom: number
  /** On widgets of the home screen. */
  readonly taps: readonly string[]
}

export const NO_USAGE_EVENTS: UsageEvents = { crash: [], hang: 0, oom: 0, taps: [] }

export interface UsageMembers {
  telemetry?(): Promise<PingRecord | null>
  setTelemetryEnabled?(on: boolean): Promise<PingRecord | null>
  /** The ping as it is sent. */
  telemetryPreview?(): Promise<string>
  usage?(): Promise<UsageHostInfo | null>
  /** The receiver's status; 0 when nothing was sent. */
  usagePost?(batch: string): Promise<number>
  /** Takes them away; further ones are noted only with `watch`. */
  usageEvents?(how: { watch: boolean }): Promise<UsageEvents>
  /** Further names for the week's report. */
  usageFacts?(): Promise<Record<string, unknown>>
}

const readers = ['main', 'settings'] as const

export const usageRules: RulesOf<UsageMembers> = {
  telemetry: mayBeAbsent(call(readers, [], null)),
  setTelemetryEnabled: mayBeAbsent(call(readers, [flag], null)),
  telemetryPreview: mayBeAbsent(call(readers, [], '')),
  usage: mayBeAbsent(call(readers, [], null)),
  usagePost: mayBeAbsent(call(['main'], [text], 0)),
  usageEvents: mayBeAbsent(call(['main'], [record({ watch: flag })], NO_USAGE_EVENTS)),
  usageFacts: mayBeAbsent(call(['main'], [], {})),
}
