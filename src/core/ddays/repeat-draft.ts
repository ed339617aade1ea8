// The repeat of a D-day while it is being chosen. The days of every kind stay when another kind is tried.
import { isDayKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import type { DayKey, RepeatRule } from '../records/types.ts'
import { isValidRepeatRule, nextOccurrence, tidyRepeatRule } from '../repeats/rules.ts'

export const REPEAT_KINDS = ['none', 'weekly', 'biweekly', 'monthly', 'yearly'] as const
export type RepeatKind = (typeof REPEAT_KINDS)[number]

export interface DDayRepeatDraft {
  readonly kind: RepeatKind
  readonly weekdays: readonly number[]
  /** -1 is the last day of the month. */
  readonly monthDays: readonly number[]
  /** "MM-DD". */
  readonly yearDays: readonly string[]
  /** Decides which of two weeks is meant. */
  readonly start: DayKey
  /** Until then the start follows the weekdays. */
  readonly startPicked: boolean
  readonly auto: boolean
  /** What the editor knows nothing of is taken over from it. */
  readonly original: RepeatRule | null
}

export function draftFromRepeatRule(rule: unknown, start: DayKey): DDayRepeatDraft {
  const blank = { weekdays: [], monthDays: [], yearDays: [] }
  if (!isValidRepeatRule(rule)) return { kind: 'none', ...blank, start, startPicked: false, auto: true, original: null }
  const kind = rule.freq === 'weekly' && rule.every === 2 ? 'biweekly' : rule.freq
  const chosen = { [listOf[kind]]: tidyRepeatRule(rule).on }
  return { kind, ...blank, ...chosen, start: rule.start, startPicked: true, auto: rule.auto !== false, original: rule }
}

const listOf = { weekly: 'weekdays', biweekly: 'weekdays', monthly: 'monthDays', yearly: 'yearDays' } as const

export const isDraftComplete = (draft: DDayRepeatDraft): boolean =>
  draft.kind === 'none' || draft[listOf[draft.kind]].length > 0

/** Null for no repeat, and for one that lacks its days. A new rule counts from `base`. */
export function repeatRuleFromDraft(draft: DDayRepeatDraft, base: DayKey): RepeatRule | null {
  const { kind, original } = draft
  if (kind === 'none' || !isDraftComplete(draft)) return null
  const { every: _every, auto: _auto, ...kept } = original ?? {}
  const start = kind === 'biweekly' ? draft.start : (original?.start ?? base)
  return tidyRepeatRule({
    ...kept,
    freq: kind === 'biweekly' ? 'weekly' : kind,
    on: draft[listOf[kind]],
    start,
    // A start moved past the end would make a rule that nothing can read, and the save would be refused without a word.
    ...(original?.end && original.end < start && { end: start }),
    ...(kind === 'biweekly' && { every: 2 }),
    ...(!draft.auto && { auto: false }),
  })
}

/** A kind that has no days yet begins with that of `anchor`. */
export function setDraftKind(draft: DDayRepeatDraft, kind: RepeatKind, anchor: DayKey, base: DayKey): DDayRepeatDraft {
  const next = { ...draft, kind }
  if (kind === 'none' || isDraftComplete(next)) return alignBiweeklyStart(next, base)
  const seeds = { weekdays: isoWeekdayOfKey(anchor), monthDays: Number(anchor.slice(8)), yearDays: anchor.slice(5) }
  return alignBiweeklyStart({ ...next, [listOf[kind]]: [seeds[listOf[kind]]] }, base)
}

export const setDraftWeekdays = (draft: DDayRepeatDraft, weekdays: readonly number[], base: DayKey) =>
  alignBiweeklyStart({ ...draft, weekdays }, base)

export const setDraftStart = (draft: DDayRepeatDraft, start: string): DDayRepeatDraft =>
  isDayKey(start) ? { ...draft, start, startPicked: true } : draft

/** The first of the two weeks is the one in which the D-day is due next. */
function alignBiweeklyStart(draft: DDayRepeatDraft, base: DayKey): DDayRepeatDraft {
  if (draft.kind !== 'biweekly' || draft.startPicked) return draft
  return { ...draft, start: nextOccurrence({ freq: 'weekly', on: draft.weekdays, start: base }, base) ?? base }
}
