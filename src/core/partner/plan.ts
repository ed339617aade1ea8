// The study plans and offers that partners publish, and what of them is believed. Every reader answers null for what it cannot use.
import { isRecord } from '../base/json.ts'
import { charCount } from '../base/text.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { KEEP_ID } from '../records/ext-bag.ts'
import type { DayKey } from '../records/types.ts'
import { isPlanCode } from './link.ts'
import { secureAddress } from './links.ts'

export interface PartnerPlanItem {
  readonly id: string
  /** "lecture", "quiz", "review" or any other word. */
  readonly type: string
  readonly title: string
  /**
   * From 0 to 1440, a whole day; other values are left out and the item stays.
   */
  readonly minutes?: number
  /** Of questions or pages. */
  readonly count?: number
  readonly url?: string
}

/**
 * A day whose items were all refused is still kept, with an empty list.
 */
export interface PartnerPlanDay {
  readonly date: DayKey
  readonly items: readonly PartnerPlanItem[]
  readonly theme?: string
  readonly memo?: string
}

interface PlanHeader {
  readonly program: string
  /**
   * An id in the wrong form is dropped and the plan stays readable; an offer, by contrast, is
   * refused without one.
   */
  readonly partner: { readonly id?: string; readonly name: string }
  readonly title: string
  readonly ddayTitle?: string
  readonly examDate: DayKey
  readonly startDate: DayKey
}

export interface PartnerPlan extends PlanHeader {
  readonly v: 1
  /** As they came: a date may stand twice, or outside the plan. */
  readonly days: readonly PartnerPlanDay[]
  /** Items that could not be read, such as those without a name. */
  readonly out?: number
}

/**
 * An offer as readPlanInfo gives it: the plan is set exactly when the status is "ready", and null
 * otherwise.
 */
export interface PartnerProgram extends PlanHeader {
  readonly partner: { readonly id: string; readonly name: string }
  readonly sticker: string
  readonly status: 'new' | 'linked' | 'ready'
  readonly plan: PartnerPlan | null
  readonly closed?: true
}

/**
 * Limits the entries that are read and also the days that pack.ts lays out, so a very distant exam
 * date cannot make the list grow without end.
 */
export const MOST_PLAN_DAYS = 400
/**
 * For each entry as it is read; pack.ts later keeps fewer of them.
 */
const MOST_ITEMS = 100
const STICKER_SHEET = 'partner-duvedizo'

export const isBoundedText = (value: unknown, most: number): value is string =>
  typeof value === 'string' && value.trim() !== '' && charCount(value) <= most

/** The planner's records cannot have these two as their ids. */
export const isRecordId = (value: unknown, form: RegExp): value is string =>
  typeof value === 'string' && form.test(value) && value !== '__proto__' && value !== KEEP_ID

export const isItemId = (value: unknown): value is string => isRecordId(value, /^[\w-]{1,32}$/)

/**
 * The form allows ASCII only, so the plain length is the number of characters.
 */
const isName = (value: unknown, most: number): value is string =>
  typeof value === 'string' && value.length <= most && /^[a-z0-9-]+$/.test(value)

const isWholeIn = (value: unknown, least: number, most: number): value is number =>
  Number.isInteger(value) && (value as number) >= least && (value as number) <= most

/**
 * Program, title, partner name and both dates are required, and one bad value refuses the whole
 * header. The partner's id and the D-day title are optional and merely left out.
 */
function readHeader(value: unknown): PlanHeader | null {
  if (!isRecord(value) || !isRecord(value.partner)) return null
  const { program, title, ddayTitle, examDate, startDate } = value
  const { id, name } = value.partner
  if (!isBoundedText(program, 64) || !isBoundedText(title, 80) || !isBoundedText(name, 24)) return null
  // Day keys are year first with fixed widths, so comparing them as strings compares the dates. A
  // start on the exam day itself is allowed.
  if (!isDayKey(examDate) || !isDayKey(startDate) || startDate > examDate) return null
  const partner = { ...(isName(id, 32) && { id }), name }
  const dday = typeof ddayTitle === 'string' && charCount(ddayTitle) <= 24 && { ddayTitle }
  return { program, partner, title, ...dday, examDate, startDate }
}

/**
 * Broken days and items are dropped one by one; only a bad header, another version or a missing
 * list of days refuses the plan.
 */
export function readPartnerPlan(value: unknown): PartnerPlan | null {
  const header = readHeader(value)
  if (!header || !isRecord(value) || value.v !== 1 || !Array.isArray(value.days)) return null
  // Shared by all days, so an id counts once in the whole plan and the first item to use it wins.
  // Events name items by id alone and could not tell two apart.
  const taken = new Set<string>()
  const days = value.days.slice(0, MOST_PLAN_DAYS).flatMap((day: unknown): PartnerPlanDay[] => {
    if (!isRecord(day) || !isDayKey(day.date) || !Array.isArray(day.items)) return []
    const { date, theme, memo } = day
    const items = day.items.slice(0, MOST_ITEMS).flatMap((item) => readItem(item, taken) ?? [])
    return [{ date, items, ...(isBoundedText(theme, 60) && { theme }), ...(isBoundedText(memo, 300) && { memo }) }]
  })
  const count = (of: readonly unknown[]) =>
    of.reduce<number>((items, day) => items + (isRecord(day) && Array.isArray(day.items) ? day.items.length : 0), 0)
  // Counted over the full list as it came, so items beyond the limits are included: a day of 120
  // good items gives 100 read and 20 out.
  const out = count(value.days) - count(days)
  return { v: 1, ...header, days, ...(out > 0 && { out }) }
}

function readItem(value: unknown, taken: Set<string>): PartnerPlanItem | null {
  if (!isRecord(value)) return null
  const { id, type, title, minutes, count, url } = value
  // The id is only marked as taken after every check has passed, so a refused item does not block
  // a later good one with the same id.
  if (!isItemId(id) || taken.has(id) || !isBoundedText(title, 200)) return null
  taken.add(id)
  // The object is built field by field, so unknown fields do not get through. A long type is cut
  // to 32, while a bad number or address is left out.
  return {
    id,
    type: typeof type === 'string' ? type.slice(0, 32) : 'other',
    title,
    ...(isWholeIn(minutes, 0, 1440) && { minutes }),
    ...(isWholeIn(count, 1, 10_000) && { count }),
    ...(typeof url === 'string' && url.length <= 2048 && secureAddress(url) && { url }),
  }
}

/** A plan that was sent without its header takes that of its offer. */
export function readSetupPlan(value: unknown, info: PlanHeader): PartnerPlan | null {
  // The plan's own fields are spread last and win over those of the offer. Since the result goes
  // through readPartnerPlan again, a field that the plan sets to an unusable value refuses it,
  // even if the offer's was good.
  const plan = isRecord(value) ? readPartnerPlan({ v: 1, ...readHeader(info), ...value }) : null
  // A plan may bring its own partner without an id, which would replace the offer's whole partner
  // object; the id is put back here.
  return plan && { ...plan, partner: { ...(info.partner.id && { id: info.partner.id }), ...plan.partner } }
}

export function readPlanInfo(value: unknown): PartnerProgram | null {
  const header = readHeader(value)
  const id = header?.partner.id
  if (!header || !id || !isRecord(value)) return null
  const { status, sticker } = value
  if (status !== 'new' && status !== 'linked' && status !== 'ready') return null
  const plan = status === 'ready' ? readSetupPlan(value.plan, header) : null
  // A ready offer whose plan cannot be read is refused as a whole, so callers never see "ready"
  // with a null plan.
  if (status === 'ready' && !plan) return null
  const partner = { id, name: header.partner.name }
  return { ...header, partner, sticker: isName(sticker, 64) ? sticker : STICKER_SHEET, status, plan }
}

export function readProgramInfo(value: unknown): PartnerProgram | null {
  if (!isRecord(value)) return null
  // Forcing the status to "new" means that no plan is read, whatever was sent.
  const info = readPlanInfo({ ...value, status: 'new' })
  return info && value.closed === true ? { ...info, closed: true } : info
}

export function readClaimAnswer(value: unknown): { code: string; info: PartnerProgram } | null {
  // Somebody has just claimed the code, so an answer that still says "new" is not accepted.
  if (!isRecord(value) || !isPlanCode(value.code) || value.status === 'new') return null
  const info = readPlanInfo(value)
  return info && { code: value.code, info }
}

/** Which plan went into which, as an answer about the plan `polled` tells it. */
export function mergesTold(answer: unknown, polled: string): [from: string, into: string][] {
  if (!isRecord(answer)) return []
  const [into, now, from] = [answer.mergedInto, answer.code, answer.mergedFrom].map((code) =>
    isPlanCode(code) ? code : undefined,
  )
  // The polled plan went into mergedInto, or else into the code that the answer now bears. The
  // second pair tells what went into the current one. Asked about A, an answer with code A and
  // mergedFrom B gives A to A, which is dropped below, and B to A, which stays.
  const pairs = [
    [polled, into !== undefined && into !== polled ? into : now],
    [from, now ?? polled],
  ]
  return pairs.filter((pair): pair is [string, string] => pair.every(isPlanCode) && pair[0] !== pair[1])
}

/** In the order in which they first come; none while the plan is not known. */
export const partnerItemTypes = (plan: PartnerPlan | null): string[] => [
  ...new Set(plan?.days.flatMap(({ items }) => items.map(({ type }) => type))),
]
