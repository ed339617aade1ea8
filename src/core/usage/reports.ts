// The reports as they leave the device: of a day, of a week, and the wish to be forgotten.
import { canonicalJson, type PlainRecord, utf8Length } from '../base/json.ts'
import { compareText, pad2 } from '../base/text.ts'
import { dayIndexOf, isDayKey } from '../calendar/day-key.ts'
import { weekOfYear } from '../calendar/weeks.ts'
import type { DayKey } from '../records/types.ts'
import { USAGE_SCHEMA } from './allowlist.ts'
import { USAGE_LIMITS } from './limits.ts'
import {
  buildStateMap,
  type Counts,
  normaliseCounts,
  normaliseErrors,
  normaliseFirstUses,
  normaliseFunnels,
  normaliseSessions,
  usageBucket,
  type UsageSession,
} from './names.ts'

export interface ReportContext {
  /** The ids of the report, of the install, and of the person whose devices sync. */
  readonly rid: string
  readonly iid: string
  readonly uid: string | null
  readonly firstDay: DayKey
  /** The day that is reported. */
  readonly day: DayKey
  readonly p: 'win' | 'android'
  readonly v: string
  readonly lang: 'ko' | 'en'
  readonly dc: 'desktop' | 'phone' | 'tablet'
}

/** What is counted in a day. */
export interface UsageDay {
  c: Counts
  /** How far each funnel got, and how old the install was when a feature was first used. */
  f: Record<string, string>
  fu: Record<string, string>
  /** Errors. */
  e: Counts
  /** The first sessions, the number of all, and their seconds. */
  ss: UsageSession[]
  sn: number
  fg: number
}

/** NaN when one of them is no day. */
export const usageDaysBetween = (from: DayKey, to: DayKey): number =>
  (dayIndexOf(to) ?? NaN) - (dayIndexOf(from) ?? NaN)

export function isoWeekOf(day: DayKey): string {
  const { year, week } = weekOfYear(day)
  return `${year}-W${pad2(week)}`
}

const isRandomId = (id: string) => /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/.test(id)
const withUid = (uid: string | null) => (/^[0-9a-f]{32}$/.test(uid ?? '') ? { uid } : {})

function reportHeader({ rid, iid, uid, firstDay, day, p, v, lang, dc }: ReportContext): PlainRecord | null {
  if (!/^\d{1,3}(?:\.\d{1,3}){2}$/.test(v) || ![rid, iid].every(isRandomId) || ![firstDay, day].every(isDayKey))
    return null
  const ia = usageBucket('ia', Math.max(0, usageDaysBetween(firstDay, day)))
  return { s: USAGE_SCHEMA, rid, iid, ...withUid(uid), fd: firstDay, p, v, lang, dc, ia }
}

/** The report's text, after as many of the cuts as it takes to fit; null when all are not enough. */
function fitted(report: PlainRecord, cuts: readonly (() => unknown)[], maxBytes: number): string | null {
  let text = canonicalJson(report)
  for (const cut of cuts) {
    if (utf8Length(text) <= maxBytes) break
    cut()
    text = canonicalJson({ ...report, trunc: 1 })
  }
  return utf8Length(text) <= maxBytes ? text : null
}

const cutsOf = (record: Record<string, unknown>, names = Object.keys(record).sort().toReversed()) =>
  names.map((name) => () => delete record[name])

export function buildWeekReport(context: ReportContext, raw: PlainRecord, maxBytes: number = USAGE_LIMITS.maxBytes) {
  const header = reportHeader(context)
  const st = buildStateMap(context.p === 'android', raw)
  return header && fitted({ ...header, k: 'week', w: isoWeekOf(context.day), st }, cutsOf(st), maxBytes)
}

/** Null for a day on which nothing was counted. */
export function buildDayReport(context: ReportContext, day: UsageDay, maxBytes: number = USAGE_LIMITS.maxBytes) {
  const header = reportHeader(context)
  const [c, e] = [normaliseCounts(day.c), normaliseErrors(day.e)]
  const [f, fu] = [normaliseFunnels(day.f), normaliseFirstUses(day.fu)]
  if (!header || [c, e, f, fu].every((group) => !Object.keys(group).length)) return null
  const ss = normaliseSessions(day.ss)
  const rarestFirst = Object.keys(c).sort((a, b) => c[a]! - c[b]! || compareText(a, b))
  const cuts = [...ss.map(() => () => ss.pop()), ...cutsOf(c, rarestFirst), ...cutsOf(e), ...cutsOf(fu), ...cutsOf(f)]
  const report = { ...header, k: 'day', d: context.day, c, f, fu, e, ss, sn: day.sn, m: Math.floor(day.fg / 60) }
  return fitted(report, cuts, maxBytes)
}

/** As a batch of one. */
export function deletionRequest(iid: string, uid: string | null): string | null {
  return isRandomId(iid) ? canonicalJson([{ s: USAGE_SCHEMA, k: 'delete', iid, ...withUid(uid) }]) : null
}
