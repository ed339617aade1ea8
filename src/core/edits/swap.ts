// Gives one day alone another page than the days around it.
import { isUuid, uuidV5 } from '../base/ids.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
import { periodOf, type PeriodSource } from '../calendar/period.ts'
import { kindOfChoice } from '../inserts/kinds.ts'
import { baseFaceOfDay, type DayPageKind, isDayPageKind, losesSight, shownChoice } from '../page-plan/faces.ts'
import { daySwapRules, type PagePlanRule, setPagePlanRule } from '../page-plan/rules.ts'
import type { DayKey, PlannerDraft } from '../records/types.ts'

/** Shows another page on one day. What was written on the present one stays behind it. */
export function swapDayPage(data: PlannerDraft, plannerId: string, day: DayKey, choice: string, now: Date): boolean {
  if (!isDayKey(day) || shownChoice(data, day) === choice) return false
  for (const rule of daySwapRules(data)) if (rule.from === day) setPagePlanRule(data, rule.id, null)
  const base = baseFaceOfDay(data, day)?.choice ?? 'daily'
  if (choice !== base || shownChoice(data, day) !== choice)
    setPagePlanRule(data, swapRuleId(plannerId, day), swapRule(day, choice, toIsoSeconds(now)))
  return true
}

/**
 * Leaves a day's page the form that shows what is written there, when what came to the day would give it another. A form that a person
 * chose is newer, and wins.
 */
export function keepDayForm(data: PlannerDraft, period: PeriodSource | null, day: DayKey, form: DayPageKind): void {
  const shown = shownChoice(data, day)
  if (isDayPageKind(shown) && losesSight(data, day, form, shown))
    swapDayPage(data, (period && periodOf(period).id) ?? '', day, form, new Date(0))
}

/** The same on every device, so that two that change the same day leave one rule. */
export function swapRuleId(plannerId: string, day: DayKey): string {
  return isUuid(plannerId) ? uuidV5(plannerId, `swap/${day}`) : `swap/${day}`
}

function swapRule(day: DayKey, choice: string, t: string): PagePlanRule {
  const { k, look } = kindOfChoice(choice)
  return {
    k,
    place: { every: 'day', at: 'before' },
    on: true,
    from: day,
    to: day,
    swap: true,
    o: 0,
    t,
    ...(look && look !== 'line' ? { look } : {}),
  }
}
