// Edits of repeating tasks. A rule writes its occurrences into the days as ordinary tasks; a change of the rule reaches
// those from today on that nobody has touched, and no others. What today shows already stays there when the rule leaves it.
import { movedTaskId, occurrenceTaskId } from '../base/ids.ts'
import { canonicalJson } from '../base/json.ts'
import { produce, settled } from '../base/produce.ts'
import { entriesOf, keysOf } from '../base/tables.ts'
import { addDaysToKey, isDayKey } from '../calendar/day-key.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { hasLiveLink } from '../calendar-link/links.ts'
import { dayFace, isDayPageKind } from '../page-plan/faces.ts'
import { isDayHidden, isSkipped } from '../page-plan/hidden-days.ts'
import { dailyPageWritten } from '../page-plan/sequence.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { extMove, extNamespace, extRecord, extRemove, extSet } from '../records/ext-bag.ts'
import type { DayKey, IsoTime, PlannerData, PlannerDraft, RepeatRule, Task } from '../records/types.ts'
import {
  followsRule,
  isStandIn,
  isUntouchedOccurrence,
  listRepeatingTasks,
  madeNamespaceOf,
  occurrenceIdOf,
  markOccurrenceMade,
  reachesDay,
  REPEATING_TASKS,
  repeatingTaskById,
  type RepeatingTask,
  repeatingTaskOfTask,
  taskOccurrenceKey,
  untouchedRuleOf,
  wasMade,
} from '../repeats/repeating-tasks.ts'
import { isValidRepeatRule, occurrencesBetween, repeatRuleHits, tidyRepeatRule } from '../repeats/rules.ts'
import { partnerItemOfTask } from '../tasks/partner-locks.ts'
import { partnerTaskIds, groupPensOn, placeNewTask, setTaskCategory } from '../tasks/rows.ts'
import { timeLogKey, timeLogNamespaceOf } from '../time-log/time-log.ts'
import type { CarryOptions } from './carry.ts'
import { placeDDaysOnDay, type StampOptions } from './dday-stamps.ts'
import { deleteTaskIn, editDayRecord, taskOn } from './day.ts'
import { type MarkResult, strikeTaskIn } from './marks.ts'
import { standsForDay } from './moved-repeats.ts'

type RuleContent = Pick<RepeatingTask, 'text' | 'cat' | 'rule'>

/** Members of later versions stay. */
function storeRule(data: PlannerDraft, id: string, { text, cat, rule }: RuleContent, created: IsoTime): void {
  const { cat: _cat, ...kept } = extRecord(data, REPEATING_TASKS, id) ?? {}
  extSet(data, REPEATING_TASKS, id, { ...kept, text, rule, created, ...(cat === undefined ? {} : { cat }) })
}

/** Makes a task repeat from its day on. Where the rule falls on that day, the task is its first occurrence. */
export function makeRepeatFromTask(
  data: PlannerDraft,
  day: DayKey,
  taskId: string,
  rule: RepeatRule,
  created: IsoTime,
  id: string,
): boolean {
  const task = taskOn(data, day, taskId)
  if (!task?.text.trim()) return false
  const tidy = tidyRepeatRule({ ...rule, start: day })
  storeRule(data, id, { text: task.text, cat: task.cat, rule: tidy }, created)
  if (repeatRuleHits(tidy, day) && !keepsItsId(data, task)) renameTask(data, day, taskId, occurrenceTaskId(id, day))
  // Should the rule come to fall on that day later, the task stands there already.
  markOccurrenceMade(data, id, day)
  return true
}

/** Other planners, a partner's plan or the device's calendar know the task by its id, and would take it for deleted. */
export function keepsItsId(data: PlannerData, { id, st }: Task): boolean {
  return !!st || partnerItemOfTask(data, id) !== null || hasLiveLink(data, id)
}

/** Gives a task another id; its copies on later days and its time go along. It is no copy itself any more, which would go with its source's mark. */
export function renameTask(data: PlannerDraft, day: DayKey, id: string, newId: string): void {
  editDayRecord(data, day, (record) => {
    const task = record.tasks.find((each) => each.id === id)!
    task.id = newId
    delete task.carriedFrom
  })
  for (const [later, record] of entriesOf(settled(data.days)))
    if (later > day && record.tasks.some((task) => task.carriedFrom === id))
      for (const copy of data.days[later]!.tasks) if (copy.carriedFrom === id) copy.carriedFrom = newId
  const ns = timeLogNamespaceOf(day)
  extMove(data, ns, timeLogKey(day, id), ns, timeLogKey(day, newId))
}

/** Changes a rule and the untouched tasks that it wrote from today on. Tells whether it changed anything. */
export function editRepeatingTask(data: PlannerDraft, id: string, changes: RuleContent, today: DayKey): boolean {
  const before = repeatingTaskById(data, id)
  if (!before) return false
  const rule = isValidRepeatRule(changes.rule) ? tidyRepeatRule(changes.rule) : changes.rule
  const next: RepeatingTask = { ...before, text: changes.text, cat: changes.cat, rule }
  if (canonicalJson(next) === canonicalJson(before)) return false
  storeRule(data, id, next, before.created)
  rewriteOccurrences(data, before, next, today, {
    forget: true,
    stays: (day) => day === today && !reachesDay(next, day),
  })
  return true
}

/** Whether a task that takes this rule stays on its day as an ordinary one, as the rule does not fall there. */
export const becomesOrdinary = (data: PlannerData, day: DayKey, task: Task, rule: RepeatRule, today: DayKey): boolean =>
  !repeatRuleHits(rule, day) && (day <= today || untouchedRuleOf(data, day, task) === null)

/** Removes a rule and the untouched tasks that it wrote from a day on, but for the one to keep. */
export function stopRepeatingTask(data: PlannerDraft, id: string, from: DayKey, keptTask?: string): boolean {
  const rule = repeatingTaskById(data, id)
  if (!rule) return false
  rewriteOccurrences(data, rule, null, from, { forget: false, stays: (_, { id: task }) => task === keptTask })
  extRemove(data, REPEATING_TASKS, id)
  return true
}

interface RewriteOptions {
  /** Removed occurrences may be written again. */
  readonly forget: boolean
  /** The untouched ones that are left as they stand. */
  readonly stays?: (day: DayKey, task: Task) => boolean
}

/** Makes the untouched occurrences of a rule those of another, and removes them where that does not fall. */
function rewriteOccurrences(
  data: PlannerDraft,
  before: RepeatingTask,
  next: RepeatingTask | null,
  from: DayKey,
  { forget, stays }: RewriteOptions,
): void {
  for (const [day, record] of entriesOf(settled(data.days))) {
    if (day < from) continue
    const task = record.tasks.find((one) => followsRule(data, day, one, before))
    if (!task || stays?.(day, task)) continue
    if (next && reachesDay(next, day)) {
      editDayRecord(data, day, (draft) => {
        draft.tasks.find((one) => one.id === task.id)!.text = next.text
        setTaskCategory(draft, task.id, next.cat, groupPensOn(data.prefs), partnerTaskIds(data.ext))
      })
    } else if (isUntouchedOccurrence(data, day, task, before)) {
      deleteTaskIn(data, day, task.id)
      if (forget) extRemove(data, madeNamespaceOf(day), taskOccurrenceKey(before.id, day))
    }
  }
}

/** Makes an occurrence a task of its own. Answers its id, which a task that is known elsewhere keeps. */
export function detachOccurrence(data: PlannerDraft, day: DayKey, taskId: string, newId: string): string {
  const rule = repeatingTaskOfTask(data, day, taskId)
  const task = taskOn(data, day, taskId)
  if (!rule || !task) return taskId
  markOccurrenceMade(data, rule.id, day, keepsItsId(data, task) ? undefined : newId)
  if (keepsItsId(data, task)) return taskId
  renameTask(data, day, taskId, newId)
  return newId
}

/** Strikes an occurrence, for this day alone or together with stopping its rule. */
export function strikeOccurrences(
  data: PlannerDraft,
  day: DayKey,
  taskId: string,
  mode: 'day' | 'all',
  today: DayKey,
  options: CarryOptions,
): MarkResult {
  const rule = repeatingTaskOfTask(data, day, taskId)
  const result = strikeTaskIn(data, day, taskId, true, options)
  if (rule && mode === 'all') stopRepeatingTask(data, rule.id, today, taskId)
  else if (rule) markOccurrenceMade(data, rule.id, day)
  return result
}

/**
 * Writes what falls due on a day that was never written there, with the day's D-days. A day without a daily page loses what
 * nobody touched, and gets it back when its page returns. Tells whether it changed anything.
 */
export function placeRepeatsOnDay(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  today: DayKey,
  options: StampOptions = {},
): boolean {
  if (!isDayKey(day) || day < today || !bookHasDay(period, day)) return false
  const changed = takesRepeats(data, period, day) ? writeOccurrences(data, day) : dropOccurrences(data, day)
  return placeDDaysOnDay(data, period, day, today, options) || changed
}

/** Also where another page stands in the day's place, as long as the one with its tasks stays behind that. */
const takesRepeats = (data: PlannerData, period: PeriodSource | null, day: DayKey): boolean =>
  !isSkipped(data, day) &&
  !isDayHidden(data, day, period) &&
  (isDayPageKind(dayFace(data, day)?.k ?? 'daily') || dailyPageWritten(data, day))

/** Whether the planner has a page for what repeats on a day. */
export const hasPageForRepeats = (data: PlannerData, period: PeriodSource | null, day: DayKey): boolean =>
  bookHasDay(period, day) && takesRepeats(data, period, day)

const dueOn = (data: PlannerData, day: DayKey): readonly RepeatingTask[] =>
  listRepeatingTasks(data).filter(
    (rule) => repeatRuleHits(rule.rule, day) && !wasMade(data, day, taskOccurrenceKey(rule.id, day)),
  )

/** Where a change of the whole rule, or its end, also reaches before the day on which it is asked for: it counts from today on. */
export function occurrencesBefore(
  data: PlannerData,
  period: PeriodSource | null,
  id: string,
  today: DayKey,
  day: DayKey,
  reaches: typeof followsRule = isUntouchedOccurrence,
): DayKey[] {
  const rule = repeatingTaskById(data, id)
  if (!rule || day <= today) return []
  return occurrencesBetween(rule.rule, today, addDaysToKey(day, -1)).filter((other) => {
    const task = taskOn(data, other, occurrenceIdOf(rule, other))
    if (task) return reaches(data, other, task, rule)
    return !wasMade(data, other, taskOccurrenceKey(id, other)) && hasPageForRepeats(data, period, other)
  })
}

/** The tasks that opening a day will write there, for whoever reads a whole planner and does not ask on which lines they come. */
export function tasksToCome(
  data: PlannerData,
  period: PeriodSource | null,
  day: DayKey,
  today: DayKey,
): (Pick<Task, 'id' | 'text'> & { rule: string })[] {
  if (day < today || !listRepeatingTasks(data).length || !bookHasDay(period, day)) return []
  const due = dueOn(data, day).filter((rule) => !hasTaskOfRule(data, day, rule))
  return due.length && takesRepeats(data, period, day)
    ? due.map((rule) => ({ id: occurrenceIdOf(rule, day), text: rule.text, rule: rule.id }))
    : []
}

const hasTaskOfRule = (data: PlannerData, day: DayKey, rule: RepeatingTask): boolean =>
  !!dayRecordOf(data, day)?.tasks.some((task) => standsForDay(data, day, task, rule))

/** Whether the task was taken from a day of its rule, to another one or altogether: it does not come back there. */
export const isOccurrenceGone = (data: PlannerData, rule: RepeatingTask, day: DayKey): boolean =>
  wasMade(data, day, taskOccurrenceKey(rule.id, day)) && !hasTaskOfRule(data, day, rule)

const WEEKS_AHEAD = 13

/** Such days soon to come, by the ids of the rules. Null when there are none. */
export function daysWithoutOccurrence(data: PlannerData, today: DayKey): Readonly<Record<string, DayKey[]>> | null {
  const weeks = Array.from({ length: WEEKS_AHEAD + 1 }, (_, week) => addDaysToKey(today, 7 * week))
  const gone: Record<string, DayKey[]> = {}
  // Few of their days are written yet. To go through those of each rule, also of past years, would hold up every key.
  for (const month of new Set(weeks.map(madeNamespaceOf)))
    for (const key of keysOf(extNamespace(data, month))) {
      const [kind, id, day] = key.split('/')
      if (kind !== 't' || !isDayKey(day) || day < today || day > weeks.at(-1)!) continue
      const rule = repeatingTaskById(data, id!)
      if (rule && repeatRuleHits(rule.rule, day) && isOccurrenceGone(data, rule, day)) (gone[rule.id] ??= []).push(day)
    }
  return Object.keys(gone).length ? gone : null
}

/** Another device may have opened the day before it heard of the task that is there in place of the occurrence. */
function dropReplacedOccurrences(data: PlannerDraft, day: DayKey): boolean {
  const tasks = dayRecordOf(data, day)?.tasks ?? []
  const replaced = tasks.filter((task) => {
    const rule = untouchedRuleOf(data, day, task)
    return rule && tasks.some(({ id }) => isStandIn(data, rule.id, day, id))
  })
  for (const { id } of replaced) deleteTaskIn(data, day, id)
  return replaced.length > 0
}

function writeOccurrences(data: PlannerDraft, day: DayKey): boolean {
  const dropped = dropReplacedOccurrences(data, day)
  const due = dueOn(data, day)
  for (const rule of due) {
    if (!hasTaskOfRule(data, day, rule)) {
      const id = occurrenceIdOf(rule, day)
      const task: Task = { id, text: rule.text, mark: 0, ...(rule.cat === undefined ? {} : { cat: rule.cat }) }
      editDayRecord(data, day, (record) =>
        placeNewTask(record, task, groupPensOn(data.prefs), partnerTaskIds(data.ext)),
      )
    }
    markOccurrenceMade(data, rule.id, day)
  }
  return dropped || due.length > 0
}

/** Removes the untouched occurrences of a day, so that they can be written again. */
export function dropOccurrences(data: PlannerDraft, day: DayKey): boolean {
  const written = (dayRecordOf(data, day)?.tasks ?? []).flatMap((task) => {
    const rule = untouchedRuleOf(data, day, task)
    return rule ? [{ task, rule }] : []
  })
  for (const { task, rule } of written) {
    deleteTaskIn(data, day, task.id)
    extRemove(data, madeNamespaceOf(day), taskOccurrenceKey(rule.id, day))
  }
  return written.length > 0
}

interface Occurrence {
  readonly rule: RepeatingTask
  readonly task: Task
}

/**
 * A page leaves its day with what stands there for a rule, as it was done or reworded: the day may have that written again. What nobody touched
 * goes at once, and what was deleted there stays so, as that belongs to the day.
 */
export function releaseOccurrences(data: PlannerDraft, day: DayKey): readonly Occurrence[] {
  dropOccurrences(data, day)
  const tasks = dayRecordOf(data, day)?.tasks ?? []
  const released = listRepeatingTasks(data).flatMap((rule) => {
    const task = tasks.find((one) => standsForDay(data, day, one, rule))
    return task ? [{ rule, task }] : []
  })
  for (const { rule } of released) extRemove(data, madeNamespaceOf(day), taskOccurrenceKey(rule.id, day))
  return released
}

/** Makes what stands on a day for its rules that of the day to which its page is about to move. Answers these rules. */
export function redateOccurrences(data: PlannerDraft, from: DayKey, to: DayKey): readonly RepeatingTask[] {
  const released = releaseOccurrences(data, from)
  for (const { rule, task } of released) {
    let { id } = task
    if (occurrenceIdOf(rule, from) === id.toUpperCase()) {
      // Its id is that of its old day, which is about to have another one.
      if (keepsItsId(data, task)) markOccurrenceMade(data, rule.id, from)
      else renameTask(data, from, task.id, (id = movedIdOf(data, task.id, to)))
    }
    markOccurrenceMade(data, rule.id, to, id)
  }
  return released.map(({ rule }) => rule)
}

/** The same on all devices that move the page there. */
function movedIdOf(data: PlannerDraft, task: string, to: DayKey): string {
  const id = movedTaskId(task, to)
  const isTaken = entriesOf(settled(data.days)).some(([, { tasks }]) => tasks.some((one) => one.id === id))
  return isTaken ? movedIdOf(data, id, to) : id
}

/**
 * The planner that undo or redo goes to, with its occurrences made those of its own rules: what the present rules wrote
 * meanwhile stands in it too. After an undo a rule that comes back with redo may write its days again.
 */
export function mergeRepeatingTasks(
  current: PlannerData,
  target: PlannerData,
  today: DayKey,
  isUndo: boolean,
): PlannerData {
  if (extNamespace(current, REPEATING_TASKS) === extNamespace(target, REPEATING_TASKS)) return target
  return produce(target, (data) => {
    for (const rule of listRepeatingTasks(current)) {
      const own = repeatingTaskById(target, rule.id)
      const stored = extRecord(target, REPEATING_TASKS, rule.id)
      if (stored !== extRecord(current, REPEATING_TASKS, rule.id))
        rewriteOccurrences(data, rule, own, today, { forget: own !== null || isUndo })
    }
  })
}

/** On this day, so that it is not written there again, or with its whole rule from today on. */
export function deleteOccurrenceIn(data: PlannerDraft, day: DayKey, task: string, all: boolean, today: DayKey): void {
  const rule = repeatingTaskOfTask(data, day, task)
  if (rule && all) stopRepeatingTask(data, rule.id, today)
  else if (rule) markOccurrenceMade(data, rule.id, day)
  deleteTaskIn(data, day, task)
}
