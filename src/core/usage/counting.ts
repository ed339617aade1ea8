// How the state of the usage statistics changes: with what the person does, and as days and weeks pass. It is changed in place,
// since a key press is counted.
import { utf8Bytes } from '../base/digest.ts'
import { type PlainRecord, utf8Length } from '../base/json.ts'
import type { DayKey } from '../records/types.ts'
import { USAGE_LIMITS } from './limits.ts'
import {
  addCount,
  countName,
  type Counts,
  DAY_SECONDS,
  funnelSteps,
  isListed,
  listValue,
  usageBucket,
} from './names.ts'
import { buildDayReport, buildWeekReport, isoWeekOf, type ReportContext, usageDaysBetween } from './reports.ts'
import type { UsageLocalState } from './state.ts'

/**
 * Tested against names that countName has already put in order, and the first match wins. Each
 * step is taken once: `state.as` remembers it, and rollDay doesn't clear that list.
 */
const ACTIVATION: readonly (readonly [names: RegExp, step: string])[] = [
  [/^app\.open$/, 'first_open'],
  [/^flow\.tour\/done$/, 'tour_done'],
  [/^book\.create\//, 'book'],
  [/^task\.add$|^insert\.edit\//, 'first_write'],
  [/^sticker\.place\/|^pad\.create\//, 'first_deco'],
  [/^flow\.sync_link\/joined$/, 'sync'],
]

export function countUsage(state: UsageLocalState, given: string): void {
  const name = countName(given)
  if (name === null) return
  addCount(state.c, name)
  const { so } = state
  // A session keeps each name once, in the order of first use, up to `sessionNames`. The count
  // above goes on regardless.
  if (so && so.length < USAGE_LIMITS.sessionNames && !so.includes(name) && !name.startsWith('flow.activation/'))
    so.push(name)
  const step = ACTIVATION.find(([names]) => names.test(name))?.[1]
  if (step === undefined || state.as.includes(step)) return
  // Noted before recordStage, which calls countUsage again. Finishing the tour counts
  // `flow.tour/done`, which leads here to `flow.activation/tour_done`; no expression in ACTIVATION
  // matches that name, so it ends there.
  state.as.push(step)
  recordStage(state, 'activation', step)
}

export function recordStage(state: UsageLocalState, funnel: string, step: string): void {
  const steps = funnelSteps(funnel)
  if (!steps.includes(step)) return
  // Only the furthest step is kept, while each call is counted below. With nothing stored,
  // `indexOf('')` is -1, so even the first step is ahead. After 'done' (2) in the tour, 'start'
  // (0) changes nothing here.
  if (steps.indexOf(step) > steps.indexOf(state.f[funnel] ?? '')) state.f[funnel] = step
  countUsage(state, `flow.${funnel}/${step}`)
}

export function recordFirstUse(state: UsageLocalState, feature: string, installDays: number): void {
  const age = usageBucket('ia', installDays)
  // An age below 0 has no bucket, and the feature is then not marked as used, so a later call can
  // still record it. `fs` outlasts the day, `fu` is emptied with it.
  if (age === null || !isListed('feature', feature) || state.fs.includes(feature)) return
  state.fs = [...state.fs, feature].sort()
  state.fu[feature] = age
}

export const recordError = (state: UsageLocalState, code: string): void =>
  addCount(state.e, listValue('errcode', code) ?? 'other')

export function closeSession(state: UsageLocalState, seconds: number): void {
  if (!state.so) return
  // Seconds that are NaN or negative become 0. `sn` counts every session closed here, but only the
  // first `sessionMax` are kept with their names.
  const l = seconds > 0 ? Math.min(Math.floor(seconds), DAY_SECONDS) : 0
  state.fg = Math.min(state.fg + l, DAY_SECONDS)
  state.sn++
  if (state.ss.length < USAGE_LIMITS.sessionMax) state.ss.push({ l, o: state.so })
  state.so = null
}

/** The page is known by a hash of its id, and only on this device. */
export function recordPageEdit(state: UsageLocalState, kind: string, pageId: string): void {
  const name = countName(`insert.edit/${kind}`)
  if (name === null) return
  countUsage(state, name)
  const key = `${name.split('/')[1]}:${fnv1aHex(pageId)}`
  // `rt` holds the pages edited today and is emptied by rollDay, so `re` counts days and not
  // edits. When `re` is full, pages already in it go on counting and new ones are ignored.
  if (state.rt.includes(key) || (!state.re[key] && Object.keys(state.re).length >= USAGE_LIMITS.reuseMax)) return
  state.rt.push(key)
  state.re[key] = (state.re[key] ?? 0) + 1
}

function fnv1aHex(text: string): string {
  const hash = utf8Bytes(text).reduce((sum, byte) => Math.imul(sum ^ byte, 16_777_619), 2_166_136_261)
  // `Math.imul` leaves a signed 32-bit number; the shift makes it unsigned, so that the hex text
  // has no minus sign.
  return (hash >>> 0).toString(16).padStart(8, '0')
}

/** How many inserted pages of each kind were edited on how many days. */
export function reuseState({ re }: UsageLocalState): Counts {
  const pages: Counts = {}
  for (const [key, days] of Object.entries(re))
    addCount(pages, `insert.reuse/${key.split(':')[0]}/${usageBucket('reuse', days)}`)
  return pages
}

/** Closes the day that is being counted; its report, if it has one. */
export function closeDay(state: UsageLocalState, context: ReportContext): string | null {
  if (state.fg > 0) countUsage(state, `app.minutes/${usageBucket('minutes', Math.floor(state.fg / 60))}`)
  // A session still open goes into this day's report with its names and 0 seconds.
  closeSession(state, 0)
  return buildDayReport({ ...context, day: state.cd ?? context.day }, state)
}

/** The day of the context is today. */
export function rollDay(state: UsageLocalState, context: ReportContext): void {
  // Taken before closeDay, which sets `state.so` to null. If a session was open, the new day
  // starts with an empty one.
  const { cd, so } = state
  if (cd !== null && cd !== context.day) {
    const report = closeDay(state, context)
    if (report !== null) state.q.push({ d: cd, r: report })
    const sum = (start: string) =>
      Object.entries(state.c).reduce((all, [name, n]) => all + (name.startsWith(start) ? n : 0), 0)
    // Worked out before the counts are emptied and recorded after, so 'kept' belongs to the new
    // day.
    const kept = sum('sticker.place/') > sum('sticker.remove/')
    Object.assign(state, { c: {}, f: {}, fu: {}, e: {}, ss: [], sn: 0, fg: 0, rt: [], so: so && [] })
    if (kept) recordStage(state, 'sticker', 'kept')
  }
  state.cd = context.day
  pruneQueue(state, context.day)
}

export function rollWeek(state: UsageLocalState, context: ReportContext, install: PlainRecord): void {
  const report = buildWeekReport(context, { ...install, ...reuseState(state) })
  // `lw` stays as it was, so the week isn't marked as reported.
  if (report === null) return
  state.q.push({ d: context.day, r: report })
  state.lw = isoWeekOf(context.day)
  pruneQueue(state, context.day)
}

function pruneQueue(state: UsageLocalState, today: DayKey): void {
  const { queueDays, queueMax, maxBytes } = USAGE_LIMITS
  // A date that can't be read gives NaN and falls out, as does one after today. A report exactly
  // `queueDays` old stays.
  const fresh = state.q.filter(
    ({ d, r }) => d <= today && usageDaysBetween(d, today) <= queueDays && utf8Length(r) <= maxBytes,
  )
  state.q = fresh.slice(-queueMax)
}

export interface UsageBatch {
  readonly body: string
  readonly reports: number
  /** What the month has sent with it. */
  readonly monthBytes: number
}

/** Null when nothing waits, or the month has sent its share. */
export function takeBatch({ q, sm, sb }: UsageLocalState, today: DayKey): UsageBatch | null {
  // The oldest come first. noteSent later removes as many from the front, so the front of the
  // queue must not change between the two calls.
  const texts = q.slice(0, USAGE_LIMITS.batchMax).map(({ r }) => r)
  const body = `[${texts.join(',')}]`
  const monthBytes = (sm === today.slice(0, 7) ? sb : 0) + utf8Length(body)
  return texts.length && monthBytes <= USAGE_LIMITS.monthBytes ? { body, reports: texts.length, monthBytes } : null
}

export function noteSent(state: UsageLocalState, { reports, monthBytes }: UsageBatch, today: DayKey): void {
  Object.assign(state, { q: state.q.slice(reports), sm: today.slice(0, 7), sb: monthBytes })
}

/**
 * The day in `off` counts as the first, so the silence covers differences 0 to 29. An `off` that
 * lies after today doesn't silence.
 */
export const isSilenced = ({ off }: UsageLocalState, today: DayKey): boolean =>
  off !== null && off <= today && usageDaysBetween(off, today) < USAGE_LIMITS.killDays
