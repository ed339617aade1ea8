// What the planner remembers of each event of its plan, so that only what the partner set is ever taken back.
import { remembered } from '../base/produce.ts'
import { extEntries, extNamespace, type ExtNamespace, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, IsoTime, Mark } from '../records/types.ts'
import type { TimeLogEntry } from '../time-log/time-log.ts'

export const PARTNER_MARKS = 'partner-marks'

export type PartnerMark = {
  /** The last status, and its time. */
  s: string
  at: IsoTime
  /** The partner set the task's mark, to `mk`; with `pr` its progress too. */
  pm: boolean
  mk?: Mark
  pr?: true
  /** The task. */
  t?: string
  done?: true
  /** Questions solved and planned. */
  sv?: number
  pl?: number
  /** The cells that it painted, each as "day/slot", and their pen. */
  c?: readonly string[]
  cat?: number
  /** The spans of study, and the range of time that was written for them. */
  ss?: readonly (readonly [IsoTime, IsoTime])[]
  tm?: TimeLogEntry
}

export const isPartnerMark = (record: ExtRecord | null): record is PartnerMark =>
  typeof record?.s === 'string' && typeof record.at === 'string'

const markedIn = remembered((marks: ExtNamespace): ReadonlySet<string> => {
  const set = extEntries({ ext: { marks } }, 'marks').filter(
    ([, { pm, s, t }]) => pm === true && (s === 'completed' || s === 'progress') && typeof t === 'string',
  )
  return new Set(set.map(([, { t }]) => (t as string).toUpperCase()))
})

export const partnerMarkedTaskIds = (data: HasExt): ReadonlySet<string> => markedIn(extNamespace(data, PARTNER_MARKS))
