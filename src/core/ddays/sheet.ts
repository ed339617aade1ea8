// The rules of a day's D-day sheet: what it offers, and the new D-day that is being typed in it.
import { addDaysToKey } from '../calendar/day-key.ts'
import { dayOfStamp } from '../calendar/local-dates.ts'
import type { NewDDay } from '../edits/ddays.ts'
import type { DayKey, DDay } from '../records/types.ts'
import { nextOccurrence } from '../repeats/rules.ts'
import { ddayLabel, ddayRepeatRule, ddayTargetIso } from './ddays.ts'
import { type DDayRepeatDraft, draftFromRepeatRule, isDraftComplete, repeatRuleFromDraft } from './repeat-draft.ts'

/** How far ahead a new D-day lies until a date is picked. */
export const NEW_DDAY_DAYS = 30

/** Whether a saved D-day is still to come, seen from a day. */
export function ddayCounts(dday: DDay, day: DayKey): boolean {
  const rule = ddayRepeatRule(dday)
  return rule ? nextOccurrence(rule, day) !== null : (dayOfStamp(dday.date) ?? '') >= day
}

export const ddayDaysLeft = (dday: DDay, day: DayKey): string =>
  ddayLabel(ddayTargetIso(dday, day), day, dday.wd === true)

/** The saved D-days that a day does not carry yet. */
export const ddaysToOffer = (saved: readonly DDay[], attached: readonly DDay[]): DDay[] =>
  saved.filter(({ id }) => !attached.some(({ source }) => source === id))

export interface DDayForm {
  readonly title: string
  readonly date: DayKey
  /** A repeat then begins with the weekday of that date, and not with the sheet's. */
  readonly datePicked: boolean
  readonly save: boolean
  readonly att: boolean
  readonly wd: boolean
  readonly repeat: DDayRepeatDraft
  /** The day that a new rule counts from. */
  readonly base: DayKey
}

/** A D-day of a day that was pressed in a month counts to that day. */
export function newDDayForm(day: DayKey, today: DayKey, isInMonth = false): DDayForm {
  const base = day < today ? day : today
  const datePicked = isInMonth && day > today
  const date = datePicked ? day : addDaysToKey(day, NEW_DDAY_DAYS)
  const repeat = draftFromRepeatRule(null, base)
  return { title: '', date, datePicked, save: true, att: true, wd: false, repeat, base }
}

/** Ready for the next D-day, which is likely to want the same date and boxes. */
export const formAfterAttaching = (form: DDayForm): DDayForm => ({
  ...form,
  title: '',
  datePicked: false,
  repeat: draftFromRepeatRule(null, form.base),
})

/** Null while its repeat lacks its days. */
export function ddayOfForm({ title, date, save, att, wd, repeat, base }: DDayForm): NewDDay | null {
  if (!isDraftComplete(repeat)) return null
  return { title: title.trim(), date, save, att, wd, rep: repeatRuleFromDraft(repeat, base) }
}
