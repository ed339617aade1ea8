// What the usage statistics keep on the device, and how it is read and written.
import { canonicalJson, isRecord, jsonOrNull, listOf, utf8Length } from '../base/json.ts'
import { isDayKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import type { UsageList } from './allowlist.ts'
import { USAGE_LIMITS } from './limits.ts'
import {
  type Counts,
  entriesOf,
  isAmount,
  isListed,
  normaliseCounts,
  normaliseErrors,
  normaliseFirstUses,
  normaliseFunnels,
  normaliseSessions,
  sessionNames,
} from './names.ts'
import type { UsageDay } from './reports.ts'

export interface UsageQueueEntry {
  /** The day of the report, and its text. */
  readonly d: DayKey
  readonly r: string
}

export interface UsageLocalState extends UsageDay {
  v: 3
  /** The day that is being counted. */
  cd: DayKey | null
  /** The features that were ever used, and the steps of activation that were ever reached. */
  fs: string[]
  as: string[]
  /** What the open session has counted. */
  so: string[] | null
  /** On how many days each inserted page was edited, and which of them today. */
  re: Counts
  rt: string[]
  /** Oldest first. */
  q: UsageQueueEntry[]
  /** The week of the last week's report. */
  lw: string | null
  /** The bytes that were sent in that month. */
  sm: string | null
  sb: number
  /** The day on which the receiver asked for silence. */
  off: DayKey | null
}

export const emptyUsageState = (): UsageLocalState => readUsageState(null)

const listed = (list: UsageList, value: unknown) => listOf(value).filter((each) => isListed(list, each))
const amount = (value: unknown) => (isAmount(value) ? value : 0)
const shaped = (value: unknown, form: RegExp) => (typeof value === 'string' && form.test(value) ? value : null)
const isReuseKey = (key: unknown): key is string =>
  isListed('insert', shaped(key, /^[a-z]+:[0-9a-f]{8}$/)?.split(':')[0])

/** A report that is no JSON would have its whole batch refused, time after time. */
const isQueued = (entry: unknown): entry is UsageQueueEntry =>
  isRecord(entry) && typeof entry.d === 'string' && typeof entry.r === 'string' && isRecord(jsonOrNull(entry.r))

export function readUsageState(text: string | null): UsageLocalState {
  const parsed = jsonOrNull(text)
  const stored = isRecord(parsed) ? parsed : {}
  return {
    v: 3,
    c: normaliseCounts(stored.c),
    cd: isDayKey(stored.cd) ? stored.cd : null,
    f: normaliseFunnels(stored.f),
    fu: normaliseFirstUses(stored.fu),
    fs: listed('feature', stored.fs).sort(),
    ss: normaliseSessions(stored.ss),
    sn: amount(stored.sn),
    so: Array.isArray(stored.so) ? sessionNames(stored.so) : null,
    as: listed('f_activation', stored.as),
    e: normaliseErrors(stored.e),
    fg: amount(stored.fg),
    re: Object.fromEntries(entriesOf(stored.re).filter(([key, days]) => isReuseKey(key) && amount(days) > 0)) as Counts,
    rt: listOf(stored.rt).filter(isReuseKey),
    q: listOf(stored.q).filter(isQueued),
    lw: shaped(stored.lw, /^\d{4}-W\d{2}$/),
    sm: shaped(stored.sm, /^\d{4}-\d{2}$/),
    sb: amount(stored.sb),
    off: isDayKey(stored.off) ? stored.off : null,
  }
}

/** Where it would be too long, the oldest reports are left out. */
export function usageStateText(state: UsageLocalState): string {
  const text = canonicalJson(state)
  if (utf8Length(text) <= USAGE_LIMITS.stateBytes || !state.q.length) return text
  return usageStateText({ ...state, q: state.q.slice(1) })
}
