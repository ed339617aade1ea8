// The way of the usage reports out of the device.
import type { UsageHostInfo } from '../../bridge/members/usage.ts'
import { isRecord, jsonOrNull, utf8Length } from '../../core/base/json.ts'
import { addresses } from '../../core/program/addresses.ts'
import { USAGE_LIMITS } from '../../core/usage/limits.ts'
import { type Line, localReceiver, postJson } from '../publisher.ts'
import type { DailyPing } from './daily-ping.ts'

interface ReportParts extends Line {
  readonly ping: DailyPing
  /** A published build in a run that may report. */
  readonly release: boolean
  readonly qa: boolean
  /** A receiver on this computer takes the published one's place. */
  readonly trialAddress: string | undefined
  readonly region: string | null
}

/**
 * The receiver is settled once, when this is called, while `ping.allowed` is asked again at each
 * post, so switching reports off takes effect at once. A post that sends nothing answers 0.
 */
export function usageReports(parts: ReportParts): { info: UsageHostInfo; post(batch: string): Promise<number> } {
  const { ping, release, qa, region } = parts
  const trial = localReceiver(parts.trialAddress)
  // A local receiver wins even in a QA run. Without one, `release` and `qa` both true give a null
  // address, so `flag` is false and `target` is null.
  const address = trial ?? (release && !qa ? addresses.usage : null)
  const target = address === null ? null : trial ? 'mock' : 'production'
  return {
    info: { flag: address !== null, qa, target, region },
    post: async (batch) => (address !== null && ping.allowed && isBatch(batch) ? postJson(parts, address, batch) : 0),
  }
}

function isBatch(text: string): boolean {
  const { batchMax, maxBytes } = USAGE_LIMITS
  const reports = text.length <= batchMax * maxBytes + 16 ? jsonOrNull(text) : null
  if (!Array.isArray(reports) || reports.length < 1 || reports.length > batchMax) return false
  // Reports are measured after being written out again, so spaces between the values of the batch
  // do not count towards `maxBytes`.
  return reports.every((report) => isRecord(report) && utf8Length(JSON.stringify(report)) <= maxBytes)
}
