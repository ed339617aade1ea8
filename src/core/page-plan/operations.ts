// Changing the composition of a planner that exists. New rules start today, so that past days keep their pages.
import { deepCopy } from '../base/json.ts'
import type { NoteLook } from '../inserts/kinds.ts'
import { extRecord, extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { DayKey, IsoTime, PlannerDraft } from '../records/types.ts'
import {
  appliesTo,
  BASE_FACES,
  BUNDLE_KINDS,
  bundleCount,
  compositionLimits,
  faceOfWeekday,
  isBundleRule,
  weekdaysOff,
} from './composition.ts'
import { mergePageLooks } from './looks.ts'
import { type BaseFace, insertCardToRule, type InsertPlacement, type PagePlan } from './page-plan.ts'
import { sameInsertPlacement } from './placements.ts'
import {
  ISO_WEEKDAYS,
  LAYOUT,
  listPagePlanRules,
  newPagePlanRule,
  nextRuleOrder,
  patchPagePlanRule,
  type PlanRule,
  setHiddenWeekdays,
  setPagePlanRule,
  tidyWeekdayList,
} from './rules.ts'

/** A limit, or a word that is not known. */
export type Refusal = 'rules' | 'bundle' | 'allOff' | 'face' | 'kind'
/** Only "done" has changed anything. */
export type CompositionResult = 'done' | 'same' | 'missing' | Refusal

/** What a new rule is stamped with. */
export interface RuleStamp {
  readonly id: string
  readonly now: IsoTime
  readonly today: DayKey
}

export interface BundleInsert {
  readonly k: string
  readonly look?: NoteLook | undefined
  readonly side: string
  /** Without one, every day. */
  readonly weekday?: number | undefined
}

export function addBundleInsert(data: PlannerDraft, insert: BundleInsert, stamp: RuleStamp): CompositionResult {
  const { k, look = 'line', side, weekday } = insert
  if (!isBundleKind(k) || (side !== 'before' && side !== 'after')) return 'kind'
  if (daysOf(weekday).some((day) => bundleCount(data, day) >= compositionLimits.bundlePerDay)) return 'bundle'
  const isAlike = (rule: PlanRule) =>
    isBundleRule(rule) && rule.at === side && rule.k === k && (k !== 'note' || rule.look === look)
  const wider = weekday && listPagePlanRules(data).find((rule) => isAlike(rule) && !appliesTo(rule, weekday))
  if (wider) return setWeekdays(data, wider, [...wider.wd!, weekday])
  if (isFull(data)) return 'rules'
  return addDayRule(data, { k, look, at: side, weekday }, stamp)
}

/** Pages that were written on stay. */
export function removeBundleInsert(data: PlannerDraft, id: string, weekday?: number): CompositionResult {
  const rule = listPagePlanRules(data).find((one) => one.id === id)
  if (!rule?.drawn || rule.every !== 'day') return 'missing'
  if (weekday && !appliesTo(rule, weekday)) return 'same'
  return setWeekdays(data, rule, daysLeft(rule, daysOf(weekday)))
}

/** Of one weekday, or of all. */
export function setBaseFace(
  data: PlannerDraft,
  { face, weekday }: { readonly face: string; readonly weekday?: number | undefined },
  stamp: RuleStamp,
): CompositionResult {
  if (!BASE_FACES.includes(face as BaseFace)) return 'face'
  const days = daysOf(weekday)
  const isOfToday = (rule: PlanRule) =>
    rule.on && rule.every === 'day' && rule.at === 'base' && rule.from === stamp.today && rule.to === null
  // Today's earlier choices give way, or every change of mind would use up a rule. A refusal must leave them as they are.
  const earlier = listPagePlanRules(data).filter((rule) => isOfToday(rule) && days.some((day) => appliesTo(rule, day)))
  const narrow = (target: PlannerDraft) => earlier.forEach((rule) => setWeekdays(target, rule, daysLeft(rule, days)))
  const trial = { ...emptyPlannerData(), ext: { [LAYOUT]: deepCopy(data.ext[LAYOUT] ?? {}) } }
  narrow(trial)

  const shows = days.every((day) => faceOfWeekday(trial, day, stamp.today).face === face)
  const wider = weekday && listPagePlanRules(trial).find((rule) => isOfToday(rule) && rule.k === face && rule.wd)
  if (!shows && !wider && isFull(trial)) return 'rules'
  narrow(data)
  if (shows) return earlier.length ? 'done' : 'same'
  return wider
    ? setWeekdays(data, wider, [...wider.wd!, weekday])
    : addDayRule(data, { k: face, at: 'base', weekday }, stamp)
}

export function setDaysOff(data: PlannerDraft, weekdays: readonly number[]): CompositionResult {
  if (!tidyWeekdayList(weekdays)) return 'allOff'
  return setHiddenWeekdays(data, weekdays) ? 'done' : 'same'
}

export interface PlanStamps extends Omit<RuleStamp, 'id'> {
  newId(): string
}

export interface AppliedPlan {
  readonly changed: boolean
  readonly refused: readonly Refusal[]
}

/** Applies what differs between two plans, as far as the limits allow. What the plans do not show stays as it is. */
export function applyPlanInserts(data: PlannerDraft, from: PagePlan, to: PagePlan, stamps: PlanStamps): AppliedPlan {
  const stamp = (): RuleStamp => ({ id: stamps.newId(), now: stamps.now, today: stamps.today })
  const isIn = (plan: PagePlan, { rule, ...place }: InsertPlacement) =>
    rule !== undefined && plan.inserts.some((other) => other.rule === rule && sameInsertPlacement(other, place))
  // What makes room comes first.
  const results = new Set([
    ...from.inserts.filter((insert) => !isIn(to, insert)).map(({ rule }) => removeRule(data, rule)),
    ...changeFaces(data, from, to, stamp),
    changeDaysOff(data, from, to),
    ...to.inserts.filter((insert) => !isIn(from, insert)).flatMap((insert) => addPlacement(data, insert, stamp())),
    changeLooks(data, from, to, stamps.now),
  ])
  const refusals: readonly Refusal[] = ['rules', 'bundle', 'allOff', 'face', 'kind']
  return { changed: results.has('done'), refused: refusals.filter((refusal) => results.has(refusal)) }
}

function removeRule(data: PlannerDraft, id: string | undefined): CompositionResult {
  const rule = listPagePlanRules(data).find((one) => one.id === id)
  return rule ? setWeekdays(data, rule, []) : 'missing'
}

function changeFaces(data: PlannerDraft, from: PagePlan, to: PagePlan, stamp: () => RuleStamp): CompositionResult[] {
  const days = ISO_WEEKDAYS.filter((weekday) => from.base[weekday - 1] !== to.base[weekday - 1])
  if (days.length === 7 && new Set(to.base).size === 1) return [setBaseFace(data, { face: to.base[0]! }, stamp())]
  return days.map((weekday) => setBaseFace(data, { face: to.base[weekday - 1]!, weekday }, stamp()))
}

/** All at once: one by one, moving the only day that shows would pass through a week without any. */
function changeDaysOff(data: PlannerDraft, from: PagePlan, to: PagePlan): CompositionResult {
  const changed = ISO_WEEKDAYS.filter((weekday) => from.off.includes(weekday) !== to.off.includes(weekday))
  if (!changed.length) return 'same'
  const present = tidyWeekdayList(weekdaysOff(data)) ?? []
  const isOff = (weekday: number) => (changed.includes(weekday) ? to.off : present).includes(weekday)
  return setDaysOff(data, ISO_WEEKDAYS.filter(isOff))
}

function addPlacement(data: PlannerDraft, placement: InsertPlacement, stamp: RuleStamp): CompositionResult[] {
  const rule = insertCardToRule(placement)
  if (!rule) return []
  const { k, look, place, wd } = rule
  // The first weekday makes the rule, and the others widen it.
  if (place.every === 'day' && isBundleKind(k))
    return (wd ?? [undefined]).map((weekday) => addBundleInsert(data, { k, look, side: place.at, weekday }, stamp))
  if (isFull(data)) return ['rules']
  setPagePlanRule(data, stamp.id, { ...rule, from: stamp.today, o: nextRuleOrder(data), t: stamp.now })
  return ['done']
}

/** A look that was left alone keeps what another device may have chosen meanwhile. */
function changeLooks(data: PlannerDraft, from: PagePlan, to: PagePlan, now: IsoTime): CompositionResult {
  // A budget month that is chosen anew is what the plan says, not what an earlier one left in the record.
  const wanted = to.m === 'ledger' && from.m !== 'ledger' ? ({ mv: 'two', mc: 'sched', ...to } as const) : to
  const changed = (['w', 'm', 'mv', 'mc'] as const).filter((name) => from[name] !== wanted[name])
  if (!changed.length) return 'same'
  const stored = extRecord(data, 'looks', 'pages')
  const merged = mergePageLooks(stored, Object.fromEntries(changed.map((name) => [name, wanted[name]])), now)
  if (!merged || merged === stored) return 'same'
  extSet(data, 'looks', 'pages', merged)
  return 'done'
}

const isBundleKind = (kind: string) => BUNDLE_KINDS.includes(kind)
const isFull = (data: PlannerDraft) => listPagePlanRules(data).length >= compositionLimits.rules
const daysOf = (weekday: number | undefined) => (weekday ? [weekday] : ISO_WEEKDAYS)
const daysLeft = (rule: PlanRule, gone: readonly number[]) =>
  (rule.wd ?? ISO_WEEKDAYS).filter((weekday) => !gone.includes(weekday))

/** A rule that is left without a day is removed. */
function setWeekdays(data: PlannerDraft, { id }: PlanRule, weekdays: readonly number[]): 'done' {
  if (weekdays.length) patchPagePlanRule(data, id, { wd: tidyWeekdayList(weekdays) })
  else setPagePlanRule(data, id, null)
  return 'done'
}

function addDayRule(
  data: PlannerDraft,
  { weekday, ...rule }: Omit<BundleInsert, 'side'> & { readonly at: 'before' | 'after' | 'base' },
  { id, now, today }: RuleStamp,
): 'done' {
  const made = newPagePlanRule({ ...rule, every: 'day', from: today }, nextRuleOrder(data), now)
  setPagePlanRule(data, id, { ...made, ...(weekday && { wd: [weekday] }) })
  return 'done'
}
