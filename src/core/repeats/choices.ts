// The repeat of a task while it is being chosen. The days of every kind stay when another kind is tried.
import { addDaysToKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import type { DayKey, RepeatRule } from '../records/types.ts'
import { isValidRepeatRule, tidyRepeatRule, WORKDAY_SHIFT } from './rules.ts'

const FIRST_END_DAYS = 30

export interface RepeatChoices {
  readonly freq: RepeatRule['freq']
  readonly weekly: readonly number[]
  /** -1 is the last day of the month. */
  readonly monthly: readonly number[]
  /** "MM-DD". */
  readonly yearly: readonly string[]
  readonly start: DayKey
  /** Stays while the end is switched off. */
  readonly end: DayKey
  readonly ends: boolean
  readonly every: number
  readonly shift: boolean
  /** What the editor knows nothing of is taken over from it. */
  readonly original: RepeatRule | null
}

/** Whatever a stored rule does not say begins with the task's day; so does everything when it cannot be read. */
export function taskRepeatChoices(day: DayKey, stored?: unknown): RepeatChoices {
  const rule = isValidRepeatRule(stored) ? tidyRepeatRule(stored) : null
  return {
    freq: rule?.freq ?? 'weekly',
    weekly: [isoWeekdayOfKey(day)],
    monthly: [Number(day.slice(8))],
    yearly: [day.slice(5)],
    ...(rule && { [rule.freq]: rule.on }),
    start: rule?.start ?? day,
    end: rule?.end ?? addDaysToKey(day, FIRST_END_DAYS),
    ends: Boolean(rule?.end),
    every: rule?.every ?? 1,
    shift: rule?.shift === WORKDAY_SHIFT,
    original: rule,
  }
}

/** Null while the chosen kind has no days. */
export function ruleOfChoices(choices: RepeatChoices): RepeatRule | null {
  const { freq, start, end, ends, every, original } = choices
  const { end: _end, every: _every, shift: storedShift, ...kept } = original ?? {}
  const unknownShift = storedShift === WORKDAY_SHIFT ? undefined : storedShift
  const shift = freq !== 'weekly' && choices.shift ? WORKDAY_SHIFT : unknownShift
  const rule = tidyRepeatRule({
    ...kept,
    freq,
    on: choices[freq],
    start,
    ...(ends && { end: end < start ? start : end }),
    ...(freq === 'weekly' && { every }),
    ...(shift !== undefined && { shift }),
  })
  return isValidRepeatRule(rule) ? rule : null
}
