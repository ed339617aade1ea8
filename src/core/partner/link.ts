// What ties a planner to the study plan of a partner that it was made from.

import { charCount } from '../base/text.ts'
import { extRecord, type HasExt } from '../records/ext-bag.ts'

export interface PartnerPlanLink {
  /** The plan's code, the program, and the partner's name and id. */
  readonly c: string
  readonly p: string
  readonly n: string
  readonly pi: string
  /** The plan came from the partner's trial service. */
  readonly sb: boolean
}

export const isPlanCode = (value: unknown): value is string => typeof value === 'string' && /^[\w-]{22}$/.test(value)

/** Null for every planner that is not a partner's. */
export function partnerLinkOf(data: HasExt): PartnerPlanLink | null {
  const link = extRecord(data, 'partner', 'link')
  if (!link || !isPlanCode(link.c)) return null
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  return { c: link.c, p: text(link.p), n: text(link.n), pi: text(link.pi), sb: link.sb === true }
}

/** The two lines of a comment that is a saying in quotation marks with its source below. */
export function proverbLines(comment: string): readonly [saying: string, source: string] | null {
  const [saying = '', source, ...more] = comment.split(/\r\n|\r|\n/)
  const quoted = saying.startsWith('“') && saying.endsWith('”') && charCount(saying) > 2
  return quoted && source && !more.length ? [saying, source] : null
}
