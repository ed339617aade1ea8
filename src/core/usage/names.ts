// Applies the allowlist. Whatever is kept or sent has been through here; nothing here fails, whatever it is given.
import { isRecord } from '../base/json.ts'
import { compareText } from '../base/text.ts'
import {
  COUNT_PATTERNS,
  STATE_PATTERNS,
  USAGE_BUCKETS,
  USAGE_LISTS,
  type UsageList,
  type UsageScale,
} from './allowlist.ts'
import { USAGE_LIMITS } from './limits.ts'

export type Counts = Record<string, number>

export interface UsageSession {
  /** Seconds, and the names that were counted in it. */
  readonly l: number
  readonly o: readonly string[]
}

export const DAY_SECONDS = 86_400

/**
 * Refuses fractions, NaN, negative numbers and numbers given as text.
 */
export const isAmount = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0
export const isListed = (list: UsageList, value: unknown): value is string =>
  USAGE_LISTS[list].includes(value as string)

export function listValue(list: UsageList, value: unknown): string | null {
  // Null for anything that isn't text, even where the list has 'other'.
  return isListed(list, value) ? value : typeof value === 'string' && isListed(list, 'other') ? 'other' : null
}

export function usageBucket(scale: UsageScale, amount: unknown): string | null {
  const reached =
    isAmount(amount) && Object.entries(USAGE_BUCKETS[scale]).findLast(([least]) => Number(least) <= amount)
  return reached ? reached[1] : null
}

function namesOf(patterns: readonly string[]) {
  // Patterns are found by what stands before the first slash, so that head must be unique within a
  // table: of two patterns with the same head, only the later would be found.
  const byHead = new Map(patterns.map((pattern) => [pattern.split('/')[0], pattern]))
  return (name: unknown): { name: string; pattern: string } | null => {
    // Without text, or with more than 200 characters, `head` is undefined and the lookup ends in
    // null.
    const [head, ...parts] = typeof name === 'string' && name.length <= 200 ? name.split('/') : []
    const pattern = byHead.get(head)
    const lists = pattern?.split('/').slice(1)
    if (pattern === undefined || lists?.length !== parts.length) return null
    // What follows an unknown value belongs to it, even where it reads like a known one.
    let unknown = false
    const values = lists.map((place, at) => {
      const list = place.slice(1, -1) as UsageList
      // Once set it stays set for the places that follow: `sticker.place/foo/star` becomes
      // `sticker.place/other/other`, though 'star' is listed.
      unknown ||= !isListed(list, parts[at])
      return listValue(list, unknown ? '' : parts[at])
    })
    return values.includes(null) ? null : { name: [head, ...values].join('/'), pattern }
  }
}

const countNames = namesOf(COUNT_PATTERNS)
const stateNames = namesOf(Object.keys(STATE_PATTERNS))

export const countName = (name: unknown): string | null => countNames(name)?.name ?? null

/** Empty for a name that is no funnel's. */
export const funnelSteps = (funnel: string): readonly string[] => USAGE_LISTS[`f_${funnel}` as UsageList] ?? []

/**
 * Sorted, so that the order in which a record was filled doesn't affect the result.
 */
export const entriesOf = (value: unknown): [string, unknown][] =>
  isRecord(value) ? Object.entries(value).sort(([a], [b]) => compareText(a, b)) : []

export function addCount(counts: Counts, name: string, more = 1): void {
  counts[name] = Math.min((counts[name] ?? 0) + more, USAGE_LIMITS.countCap)
}

function summed(raw: unknown, nameOf: (name: string) => string | null): Counts {
  const counts: Counts = {}
  for (const [given, amount] of entriesOf(raw)) {
    // Several given names can become one here, such as two unknown error codes that both end as
    // 'other'; their amounts are added, up to `countCap`.
    const name = nameOf(given)
    if (name !== null && isAmount(amount) && amount > 0) addCount(counts, name, amount)
  }
  return counts
}

/**
 * The cast proves nothing about the value. It is `fits` that keeps out what isn't text, by looking
 * for it in a list of texts.
 */
const those = (raw: unknown, fits: (name: string, value: string) => boolean) =>
  Object.fromEntries(entriesOf(raw).filter(([name, value]) => fits(name, value as string))) as Record<string, string>

export const normaliseCounts = (raw: unknown) => summed(raw, countName)
export const normaliseErrors = (raw: unknown) => summed(raw, (code) => listValue('errcode', code))
export const normaliseFunnels = (raw: unknown) => those(raw, (funnel, step) => funnelSteps(funnel).includes(step))
export const normaliseFirstUses = (raw: unknown) =>
  those(raw, (feature, age) => isListed('feature', feature) && Object.values(USAGE_BUCKETS.ia).includes(age))

export const sessionNames = (names: readonly unknown[]): string[] =>
  [...new Set(names.flatMap((name) => countName(name) ?? []))].slice(0, USAGE_LIMITS.sessionNames)

export function normaliseSessions(raw: unknown): UsageSession[] {
  return (Array.isArray(raw) ? raw.filter(isRecord) : [])
    .flatMap(({ l, o }) =>
      isAmount(l) && Array.isArray(o) ? [{ l: Math.min(l, DAY_SECONDS), o: sessionNames(o) }] : [],
    )
    .slice(0, USAGE_LIMITS.sessionMax)
}

/** Amounts whose names become the same are added before they get their bucket. */
export function buildStateMap(mobile: boolean, raw: unknown): Record<string, string> {
  const state: Record<string, string> = {}
  const sums: Counts = {}
  for (const [given, value] of entriesOf(raw)) {
    const allowed = stateNames(given)
    const rule = allowed && STATE_PATTERNS[allowed.pattern]!
    if (!allowed || !rule || (rule.only && (rule.only === 'mobile') !== mobile)) continue
    const { name } = allowed
    let said: string | null = null
    if ('list' in rule) said = listValue(rule.list, value)
    else if (isAmount(value)) said = usageBucket(rule.scale, (sums[name] = (sums[name] ?? 0) + value))
    if (said !== null) state[name] = said
  }
  return state
}
