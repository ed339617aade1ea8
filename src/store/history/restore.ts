// What must not be lost when a stored snapshot is shown again. Other devices take a member that is missing for one they should bring
// back, so a setting that is switched off by undo is written as off.
import { type Draft, produce, settled } from '../../core/base/produce.ts'
import { editedKeys, keysOf, withMembers } from '../../core/base/tables.ts'
import { isUntouched } from '../../core/edits/carry.ts'
import { removeCopiesOfUndone } from '../../core/edits/ddays.ts'
import { mergeRepeatingTasks } from '../../core/edits/repeats.ts'
import { isTwoPageDiary } from '../../core/diary/layout.ts'
import { INSERT_NS_RE } from '../../core/inserts/pages.ts'
import { thingsOnPart } from '../../core/inserts/things.ts'
import { extEntries, extPatch, extRecord, extSet } from '../../core/records/ext-bag.ts'
import type { DayKey, PlannerData, PlannerDraft, Task } from '../../core/records/types.ts'
import { isStruck, type TaskPlace } from '../../core/tasks/carry.ts'
import { progressOf } from '../../core/tasks/marks.ts'
import { hasOrderedRows, normaliseTaskRows } from '../../core/tasks/rows.ts'
import { type UndoLabel, undoLabel } from './labels.ts'
import type { StepLabel } from './step-label.ts'

/**
 * 'redo' skips the search for carried copies, and 'retract' leaves repeats of D-days without an
 * explicit off; the other adjustments run for all three.
 */
export type RestoreKind = 'undo' | 'redo' | 'retract'

/** Steps that may have written a copy of a task on a later day. */
const CARRYING: readonly UndoLabel[] = ['mark', 'postpone', 'unstrike', 'progress', 'carry']

/**
 * Fits the snapshot `target` to what is shown now, `current`, before it replaces it. Carried
 * copies are settled first, since the later steps compare with and write on that result. Neither
 * input is changed: the edits go to a draft.
 */
export function adjustRestored(
  current: PlannerData,
  target: PlannerData,
  label: StepLabel,
  kind: RestoreKind,
): PlannerData {
  // Settings are compared task by task, so a day counts only if both sides have it; a day that
  // exists on one side has no counterpart to look up.
  const days = editedKeys(current.days, target.days).filter(
    (day) => Object.hasOwn(current.days, day) && Object.hasOwn(target.days, day),
  )
  // The label is compared with those of the steps that can carry. A redo moves towards the state
  // that has the copies, so there is nothing to rescue.
  const carried = kind !== 'redo' && CARRYING.some((id) => undoLabel(id) === label)
  const kept = carried ? keepCarriedCopies(current, target) : target
  return produce(kept, (data) => {
    const draft = data as PlannerDraft
    if (kind !== 'retract') switchOffRepeats(current, draft)
    for (const day of days) switchOffTaskSettings(current.days[day]!.tasks, kept.days[day]!.tasks, draft, day)
    switchOffCarrying(current, draft)
    keepPagesInUse(current, kept, draft)
  })
}

/** The step that made a page, or its second part, may be older than what has been put on it since. */
function keepPagesInUse(current: PlannerData, target: PlannerData, draft: PlannerDraft): void {
  // The same object on both sides means that no page has changed.
  if (current.ext === target.ext) return
  for (const ns of editedKeys(current.ext, target.ext).filter((name) => INSERT_NS_RE.test(name)))
    for (const [id, page] of extEntries(current, ns)) {
      const then = extRecord(target, ns, id)
      const losesPart = isTwoPageDiary(page.pp) && !isTwoPageDiary(then?.pp)
      // Asks what lies on the page in the snapshot, not now. If things would be left there without
      // their page, the whole page is put back. If just the second part would vanish beneath them,
      // only pp is taken from now and the other fields follow the snapshot.
      if (!then && (thingsOnPart(target, id, 1) || thingsOnPart(target, id, 2))) extSet(draft, ns, id, page)
      else if (then && losesPart && thingsOnPart(target, id, 2)) extPatch(draft, ns, id, { pp: page.pp })
    }
}

/**
 * A D-day that repeats now but has no `rep` in the snapshot gets null, which can be told from a
 * missing member. A `rep` that the snapshot does hold is left as it is.
 */
function switchOffRepeats({ prefs }: PlannerData, target: PlannerDraft): void {
  const then = settled(target.prefs.ddays)
  if (prefs.ddays === then) return
  const repeating = new Set(prefs.ddays.filter((dday) => dday.rep).map((dday) => dday.id))
  for (const [at, { id, rep }] of then.entries())
    if (rep === undefined && repeating.has(id)) target.prefs.ddays[at]!.rep = null
}

/**
 * Positions in `then` are used to write into the draft, so nothing may reorder or remove tasks of
 * the day before this has run. Ids are matched without regard to case.
 */
function switchOffTaskSettings(now: readonly Task[], then: readonly Task[], target: PlannerDraft, day: DayKey): void {
  if (now === then) return
  const current = new Map(now.map((task) => [task.id.toUpperCase(), task]))
  then.forEach((task, at) => {
    const known = current.get(task.id.toUpperCase())
    // A task that is absent now has no setting to switch off, and a shared object cannot differ.
    if (!known || known === task) return
    const off: Partial<Draft<Task>> = {}
    // Each setting has its own value for off. A task with `fit` now and none in the snapshot, for
    // instance, is restored with fit 'auto' rather than without the member.
    if (known.fit !== undefined && task.fit === undefined) off.fit = 'auto'
    if (progressOf(known) !== null && task.pr === undefined) off.pr = -1
    if (isStruck(known) && task.cx === undefined) off.cx = false
    if (Object.keys(off).length) Object.assign(target.days[day]!.tasks[at]!, off)
  })
}

/**
 * Does for the two carrying preferences and for `att` of D-days what is done for repeats, but also
 * on 'retract'. Only a value of exactly true now, missing in the snapshot, becomes false.
 */
function switchOffCarrying({ prefs }: PlannerData, target: PlannerDraft): void {
  for (const name of ['carryPartial', 'carryMissed'] as const)
    if (prefs[name] === true && target.prefs[name] === undefined) target.prefs[name] = false
  const then = settled(target.prefs.ddays)
  if (prefs.ddays === then) return
  const attached = new Set(prefs.ddays.filter((dday) => dday.att === true).map((dday) => dday.id))
  for (const [at, { id, att }] of then.entries())
    if (att === undefined && attached.has(id)) target.prefs.ddays[at]!.att = false
}

/** A copy that the person has worked on stays, and with it everything else on its day. */
function keepCarriedCopies(current: PlannerData, target: PlannerData): PlannerData {
  // Say a mark on 2 March put a copy on 3 March and the copy was then edited. Undoing the mark
  // restores 2 March, while 3 March stays as it is now. If all copies that would go are untouched,
  // the day follows the snapshot.
  const kept = editedKeys(current.days, target.days).filter((day) => {
    const then = new Set((target.days[day]?.tasks ?? []).map((task) => task.id))
    const gone = (current.days[day]?.tasks ?? []).filter((task) => task.carriedFrom && !then.has(task.id))
    // One such copy is enough to keep the day. A copy whose source cannot be found counts as
    // worked on, since there is nothing to compare it with.
    return gone.some((copy) => {
      const source = sourceOf(current, day, copy.carriedFrom!)
      return !source || !isUntouched(current, { day, task: copy }, source)
    })
  })
  if (!kept.length) return target
  return { ...target, days: withMembers(target.days, new Map(kept.map((day) => [day, current.days[day]]))) }
}

/**
 * Looks only at days before the copy's own. Keys such as '2026-03-02' sort as text in the order of
 * their dates, so a plain comparison will do.
 */
function sourceOf({ days }: PlannerData, before: DayKey, id: string): TaskPlace | undefined {
  for (const day of keysOf(days)) {
    const task = day < before && days[day]!.tasks.find((other) => other.id === id)
    if (task) return { day, task }
  }
  return undefined
}

/** Makes what repeats and D-days wrote by themselves that of those that hold now, and puts tasks in order on the days that changed. */
export function reconcileRestored(
  current: PlannerData,
  restored: PlannerData,
  today: DayKey,
  kind: RestoreKind,
): PlannerData {
  // The merge comes before the D-day clean-up and the sorting of rows, as both work on its result.
  // Its last argument is true for undo and retract alike.
  const merged = mergeRepeatingTasks(current, restored, today, kind !== 'redo')
  const target =
    current.prefs.ddays === merged.prefs.ddays
      ? merged
      : produce(merged, (data) => removeCopiesOfUndone(current, data as PlannerDraft, today))
  // Runs last so that tasks added or removed above are in place. Days that the result no longer
  // has, or whose rows are already in order, are left out; with none remaining, the result is
  // returned without another draft.
  const days = editedKeys(current.days, target.days).filter(
    (day) => Object.hasOwn(target.days, day) && !hasOrderedRows(target.days[day]!),
  )
  if (!days.length) return target
  return produce(target, (data) => {
    for (const day of days) normaliseTaskRows((data as PlannerDraft).days[day]!)
  })
}
