// The composition of an existing planner as a plan, and what a person has changed in such a plan.
import { sameItems } from '../base/lists.ts'
import { isRetiredKind } from '../inserts/kinds.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { DayKey } from '../records/types.ts'
import { appliesTo, BASE_FACES, latestRule, weekdaysOff } from './composition.ts'
import { isPlanRuleOnDay } from './faces.ts'
import { pageLooks } from './looks.ts'
import type { BaseFace, InsertPlacement, PagePlan } from './page-plan.ts'
import { ruleToInsertCard, sameInsertPlacement } from './placements.ts'
import { ISO_WEEKDAYS, listPagePlanRules, type PlanRule, tidyWeekdayList } from './rules.ts'

/**
 * Reads a planner's stored rules into the plan that the cards show, then compares and merges such
 * plans. planFromLayout notes on each insert the id of its rule; samePagePlan and rebasePlan match
 * inserts by that id, so it has to survive editing. An insert without an id is one that a person
 * has just added. rebasePlan needs three plans: the one first read, the edited one, and one read
 * again from the current rules.
 */
export interface ReadPlan {
  readonly plan: PagePlan
  /** How many rules no card can show. */
  readonly advanced: number
}

const isBase = (rule: PlanRule) => rule.every === 'day' && rule.at === 'base'

export function planFromLayout(data: HasExt, today: DayKey): ReadPlan {
  const rules = listPagePlanRules(data)
  const faces = rules.filter(
    (rule) => isBase(rule) && rule.on && BASE_FACES.includes(rule.k as BaseFace) && isPlanRuleOnDay(rule, today),
  )
  // Ended rules are left out, while those that start later stay in. A rule that is switched off
  // stays too, but gets no card and so counts as advanced.
  const others = rules.filter(
    (rule) => !isBase(rule) && !isRetiredKind(rule.k) && (rule.to === null || rule.to >= today),
  )
  const inserts = others.flatMap((rule) => {
    const placement = ruleToInsertCard(rule)
    return placement ? { ...placement, rule: rule.id } : []
  })
  // A weekday that no current face rule covers falls back to the daily page.
  const faceOn = (weekday: number) => latestRule(faces.filter((rule) => appliesTo(rule, weekday)))?.k ?? 'daily'
  const { w, m, mv, mc } = pageLooks(data.ext)
  return {
    plan: {
      base: ISO_WEEKDAYS.map(faceOn) as BaseFace[],
      off: tidyWeekdayList(weekdaysOff(data)) ?? [],
      w,
      m,
      ...(m === 'ledger' && { mv, mc }),
      inserts,
    },
    advanced: others.length - inserts.length,
  }
}

/**
 * The defaults make a ledger month without mv and mc equal to one with "two" and "sched". For
 * other months both are ignored.
 */
const ledgerMonthOf = ({ m, mv = 'two', mc = 'sched' }: PagePlan) => (m === 'ledger' ? [mv, mc] : [])

export function samePagePlan(a: PagePlan, b: PagePlan): boolean {
  // Indexing b is sound because the lengths are compared before this runs. The order of inserts
  // counts.
  const sameInsert = (one: InsertPlacement, at: number) =>
    one.rule === b.inserts[at]!.rule && sameInsertPlacement(one, b.inserts[at]!)
  return (
    sameItems(a.base, b.base) &&
    ISO_WEEKDAYS.every((weekday) => a.off.includes(weekday) === b.off.includes(weekday)) &&
    sameItems([a.w, a.m, ...ledgerMonthOf(a)], [b.w, b.m, ...ledgerMonthOf(b)]) &&
    a.inserts.length === b.inserts.length &&
    a.inserts.every(sameInsert)
  )
}

/** The planner's rules changed from `from` to `fresh` while a person made `edited` of it: only their changes are laid over. */
export function rebasePlan(from: PagePlan, edited: PagePlan, fresh: PagePlan): PagePlan {
  // Compares with ===, so it suits single values but not lists; hence faces and days off are
  // merged weekday by weekday.
  const chosen = <Value>(read: (plan: PagePlan) => Value) => read(read(edited) === read(from) ? fresh : edited)
  const ofRule = (plan: PagePlan, rule: string | undefined) => plan.inserts.find((insert) => insert.rule === rule)
  // Follows the fresh order. A rule new in fresh stays, an untouched one takes its fresh form, and
  // a removed one drops out. A rule gone from fresh stays gone, even if it was edited.
  const kept = fresh.inserts.flatMap((insert) => {
    const [before, mine] = [ofRule(from, insert.rule), ofRule(edited, insert.rule)]
    return !before || (mine && sameInsertPlacement(before, mine)) ? insert : (mine ?? [])
  })
  // Merging can leave no day: from has none off, edited has 1 to 3, fresh has 4 to 7, which gives
  // all seven. The edited list is then taken whole.
  const off = ISO_WEEKDAYS.filter((weekday) => chosen((plan) => plan.off.includes(weekday)))
  const [mv, mc] = [chosen((plan) => plan.mv), chosen((plan) => plan.mc)]
  return {
    base: ISO_WEEKDAYS.map((weekday) => chosen((plan) => plan.base[weekday - 1]!)),
    off: off.length < 7 ? off : edited.off,
    w: chosen((plan) => plan.w),
    m: chosen((plan) => plan.m),
    ...(mv && { mv }),
    ...(mc && { mc }),
    inserts: [...kept, ...edited.inserts.filter((insert) => insert.rule === undefined)],
  }
}
