// What a planner writes by itself on the days that are opened. Each device does so for itself, and maybe long after a person has
// written there on another one: it is no later writing.
import { ddayCopyId, isUuid } from '../base/ids.ts'
import type { PlainRecord } from '../base/json.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { ruleOfOccurrence } from '../repeats/repeating-tasks.ts'
import { DEFAULT_STAMP, type HlcStamp, stampForAll, stampOfFirst } from './clock.ts'
import type { FlatItem } from './schema.ts'
import type { Fields } from './state.ts'

/** Before everything that a person writes. */
export const BY_ITSELF = stampForAll(DEFAULT_STAMP)

/**
 * The first amount of a ledger also stores its currency: that of the device, which nobody has chosen. Where several have begun apart, the
 * earliest one counts, and any that is chosen afterwards.
 */
export const firstCurrency = ({ id, f }: FlatItem, now: HlcStamp): Fields | undefined =>
  id === 'cfg' && typeof f.cur === 'string' ? { cur: [f.cur, stampOfFirst(now)] } : undefined

/** The item as it was when it was written; undefined for one that a person made. */
export function selfWritten(
  data: PlannerData,
  day: DayKey,
  collection: string,
  { id, f }: FlatItem,
): PlainRecord | undefined {
  if (collection === 'tasks') {
    const rule = ruleOfOccurrence(data, day, id)
    return rule ? { text: rule.text, mark: 0, cat: rule.cat ?? null, carriedFrom: null, row: f.row } : undefined
  }
  const saved = collection === 'ddays' && data.prefs.ddays.find((each) => each.id === f.source && isUuid(each.id))
  return saved && ddayCopyId(saved.id, day) === id ? { ...f, title: saved.title } : undefined
}
