// The repeating tasks of a planner. Their occurrences are ordinary tasks of the days; the id of each follows from the rule
// and the day, and a record tells that it was written once, so that a deleted one does not come back.

import { isUuid, occurrenceTaskId } from '../base/ids.ts'
import { remembered } from '../base/produce.ts'
import { rememberedFor } from '../base/remember.ts'
import { compareText } from '../base/text.ts'
import { addDaysToKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { extEntries, extNamespace, extPatch, extRecord, extSet, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, IsoTime, PlannerDraft, RepeatRule, Task } from '../records/types.ts'
import { MARK, progressOf } from '../tasks/marks.ts'
import { timeLogEntryOf } from '../time-log/time-log.ts'
import { isValidRepeatRule, occurrencesBetween, repeatRuleHits } from './rules.ts'

export const REPEATING_TASKS = 'rtask'

export interface RepeatingTask {
  readonly id: string
  readonly text: string
  /** Possibly of a later version and unreadable here. */
  readonly rule: RepeatRule
  readonly cat?: number
  readonly created: IsoTime
}

/** In the order they were made. A record whose id is no UUID has no occurrences and is left out. */
export const listRepeatingTasks = rememberedFor(
  (data: HasExt) => [extNamespace(data, REPEATING_TASKS)],
  (data): readonly RepeatingTask[] =>
    extEntries(data, REPEATING_TASKS)
      .filter(([id]) => isUuid(id))
      .map(([id, record]) => readRepeatingTask(id, record))
      .sort((a, b) => compareText(a.created, b.created) || compareText(a.id, b.id)),
)

function readRepeatingTask(id: string, record: ExtRecord): RepeatingTask {
  return {
    id,
    text: typeof record.text === 'string' ? record.text : '',
    rule: record.rule as RepeatRule,
    ...(Number.isInteger(record.cat) ? { cat: record.cat as number } : {}),
    created: typeof record.created === 'string' ? record.created : '',
  }
}

export function repeatingTaskById(data: HasExt, id: string): RepeatingTask | null {
  return listRepeatingTasks(data).find((rule) => rule.id === id) ?? null
}

/** The tasks that fall on one of these weekdays within a year. */
export function repeatingTasksOn(data: HasExt, weekdays: readonly number[], today: DayKey): RepeatingTask[] {
  const isOn = (day: DayKey) => weekdays.includes(isoWeekdayOfKey(day))
  return listRepeatingTasks(data).filter(({ rule }) =>
    occurrencesBetween(rule, today, addDaysToKey(today, 365)).some(isOn),
  )
}

/** The rule that the task repeats by. One on a day that its rule has left since is an ordinary task. */
export function repeatingTaskOfTask(data: HasExt, day: DayKey, task: string | Pick<Task, 'id'>): RepeatingTask | null {
  const rule = ruleOfOccurrence(data, day, task)
  return rule && reachesDay(rule, day) ? rule : null
}

/** A rule that cannot be read here may fall on any day. */
export const reachesDay = ({ rule }: RepeatingTask, day: DayKey): boolean =>
  !isValidRepeatRule(rule) || repeatRuleHits(rule, day)

/** The rule whose occurrence on that day has this id, whether or not it still falls there. */
export function ruleOfOccurrence(data: HasExt, day: DayKey, task: string | Pick<Task, 'id'>): RepeatingTask | null {
  const rules = listRepeatingTasks(data)
  if (!rules.length) return null
  const days = rulesByOccurrence(rules)
  if (!days.has(day)) days.set(day, new Map(rules.map((rule) => [occurrenceIdOf(rule, day), rule])))
  return days.get(day)!.get((typeof task === 'string' ? task : task.id).toUpperCase()) ?? null
}

/** Every task on a page asks with every key that is typed there. */
const rulesByOccurrence = remembered(
  (_rules: readonly RepeatingTask[]) => new Map<DayKey, Map<string, RepeatingTask>>(),
)

/** Kept, as pages and searches ask for the same ones again and again. */
const occurrenceIds = new WeakMap<RepeatingTask, Map<DayKey, string>>()

export function occurrenceIdOf(rule: RepeatingTask, day: DayKey): string {
  let days = occurrenceIds.get(rule)
  if (!days) occurrenceIds.set(rule, (days = new Map()))
  let id = days.get(day)
  if (!id) days.set(day, (id = occurrenceTaskId(rule.id, day)))
  return id
}

/** Nobody has touched the task since the rule wrote it, or was made from it: only such a task changes with its rule. */
export function followsRule(data: HasExt, day: DayKey, task: Task, rule: RepeatingTask): boolean {
  return (
    task.mark === MARK.none &&
    task.text === rule.text &&
    task.cat === rule.cat &&
    !task.st &&
    task.cx !== true &&
    !task.dt &&
    !task.rm &&
    progressOf(task) === null &&
    occurrenceIdOf(rule, day) === task.id.toUpperCase() &&
    timeLogEntryOf(data, day, task.id) === null
  )
}

/**
 * The rule alone wrote the task: only such a one is ever removed with it. On the rule's first day stands the line that a person wrote and made
 * it from.
 */
export const isUntouchedOccurrence: typeof followsRule = (data, day, task, rule) =>
  rule.rule?.start !== day && followsRule(data, day, task, rule)

/** The rule that wrote the task and would write it again, while nobody has touched it. */
export function untouchedRuleOf(data: HasExt, day: DayKey, task: Task): RepeatingTask | null {
  return (
    listRepeatingTasks(data).find((rule) => isUntouchedOccurrence(data, day, task, rule) && reachesDay(rule, day)) ??
    null
  )
}

// What was written once

export function madeNamespaceOf(day: DayKey): string {
  return `made-${day.slice(0, 7)}`
}

export function taskOccurrenceKey(ruleId: string, day: DayKey): string {
  return `t/${ruleId}/${day}`
}

/** The occurrence of that day counts as written and is never written again. `standIn` is the task of another id that is there in its place. */
export function markOccurrenceMade(data: PlannerDraft, ruleId: string, day: DayKey, standIn?: string): void {
  const key = taskOccurrenceKey(ruleId, day)
  markMade(data, day, key)
  if (standIn) extPatch(data, madeNamespaceOf(day), key, { task: standIn })
}

export const isStandIn = (data: HasExt, ruleId: string, day: DayKey, taskId: string): boolean =>
  extRecord(data, madeNamespaceOf(day), taskOccurrenceKey(ruleId, day))?.task === taskId

export function markMade(data: PlannerDraft, day: DayKey, key: string): void {
  if (!wasMade(data, day, key)) extSet(data, madeNamespaceOf(day), key, {})
}

export function wasMade(data: HasExt, day: DayKey, key: string): boolean {
  return extRecord(data, madeNamespaceOf(day), key) !== null
}
