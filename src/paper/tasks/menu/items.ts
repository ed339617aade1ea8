// The rows of a task's menus, each built for one task. A row that makes no sense for the task is left out.
import { trimSpaces } from '../../../core/base/text.ts'
import { effectivePens, usablePens } from '../../../core/pens/pens.ts'
import { hasReminder } from '../../../core/reminders/reminders.ts'
import type { Mark, Task } from '../../../core/records/types.ts'
import { isStruck } from '../../../core/tasks/carry.ts'
import { markLabels, MARK, progressMenu, taskHasContent } from '../../../core/tasks/marks.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { detailText, progressText } from '../../../core/tasks/menu-texts.ts'
import { reminderMenuTitle } from '../../../core/reminders/picker-texts.ts'
import { partnerLinkOfTask } from '../../../core/tasks/partner-locks.ts'
import { LongTaskTexts } from '../../../core/tasks/row-texts.ts'
import { LONG_TASK_MODES, type LongTaskMode } from '../../../core/tasks/rows.ts'
import { sharedTaskText } from '../../../core/tasks/shared-texts.ts'
import { carryText } from '../../../core/tasks/carry-texts.ts'
import { taskMenuText } from '../../../core/tasks/texts.ts'
import { featureOn } from '../../../store/shared/features.ts'
import { taskFitMode } from '../../../store/device/task-fit.ts'
import type { MenuAction, MenuItem } from '../../../ui/overlays/menus.tsx'
import { endEdit } from '../../../ui/state/editing.ts'
import { hasCalendarLink } from '../../calendar-link/state.ts'
import { reminderNow, reminderStore } from '../../reminders/state.ts'
import { openTaskDetails } from '../details.ts'
import { askMoveTask } from '../move/requests.ts'
import { taskMoveInfo } from '../row-editing.ts'
import { sharedTasks } from '../sharing/running.ts'
import { openShareTask } from '../sharing/requests.ts'
import { postponeTask, setTaskMark, setTaskProgress, strikeTask, type TaskMenuRef, type TaskRef } from '../task-ref.ts'

/**
 * Builds menu rows from a task and the planner it lives in. State is read when a row is built, and
 * changes happen later, in `onSelect`. A builder of a single optional row returns null where the
 * row does not apply, so callers have to drop nulls. Rows that apply but cannot be used at the
 * moment are disabled instead. The changes go through the planner, the helpers shared by task
 * menus, or requests that open a dialog.
 */
type MaybeItem = MenuAction | null

/**
 * Text made only of spaces counts as blank, as an empty one does.
 */
export const isBlank = (task: Task) => trimSpaces(task.text) === ''
const isPartners = ({ planner, task }: TaskRef) => partnerLinkOfTask(planner.getState().data, task.id) !== null

/** The highlighters, and none: a little apart where they are a menu of their own. */
export function penItems({ planner, day, task }: TaskRef, apart = true): MenuItem[] {
  const pens = effectivePens(planner.getState().data)
  // A `cat` that matches no pen counts as none, so the last row is ticked instead of no row at
  // all.
  const current = pens.some((pen) => pen.id === task.cat) ? task.cat : undefined
  // Returns the handler; calling `choose` while the rows are built changes nothing yet. Null takes
  // the highlighter off.
  const choose = (pen: number | null) => () => planner.setCategory(day, task.id, pen)
  // The colour may come with or without its hash: '#f00' and 'f00' both end up as '#f00'.
  return [
    ...usablePens(pens).map(({ id, name, hex }) => ({
      label: name,
      swatch: `#${hex.replace('#', '')}`,
      checked: id === current,
      onSelect: choose(id),
    })),
    ...(apart ? [{ kind: 'separator' as const }] : []),
    { label: taskActionText('penNone'), checked: current === undefined, onSelect: choose(null) },
  ]
}

const MENU_MARKS = [MARK.none, MARK.done, MARK.partial, MARK.missed, MARK.moved]
/** Beside the mark box itself the marks come first. */
export const BOX_MARKS = [MARK.done, MARK.partial, MARK.missed, MARK.moved, MARK.none]

/**
 * With `checks` off the `checked` property is left out altogether, which is not the same as a row
 * that is unticked.
 */
export function markItems(ref: TaskRef, order: readonly Mark[] = MENU_MARKS, checks = true): MenuAction[] {
  const labels = markLabels()
  return order.map((mark) => ({
    label: labels[mark]!,
    ...(checks && { checked: ref.task.mark === mark }),
    onSelect: () => setTaskMark(ref, mark),
  }))
}

/**
 * Takes callbacks instead of a `TaskRef`, so the rows are not tied to one way of storing the
 * progress. The row that turns progress off, with its separator, appears only if `progressMenu`
 * reports `off`.
 */
export function progressMenuItems(task: Task, set: (percent: number) => void, clear: () => void): MenuItem[] {
  const { items, checked, off } = progressMenu(task)
  return [
    ...items.map((step) => ({ label: `${step}%`, checked: step === checked, onSelect: () => set(step) })),
    ...(off ? [{ kind: 'separator' as const }, { label: progressText('off'), onSelect: clear }] : []),
  ]
}

export function progressSubmenu(ref: TaskRef): MenuItem {
  return { kind: 'submenu', label: progressText('menu'), nest: true, items: progressItems(ref) }
}

/**
 * Null removes the progress, whereas 0 would be a percentage like the others.
 */
export const progressItems = (ref: TaskRef): MenuItem[] =>
  progressMenuItems(
    ref.task,
    (percent) => setTaskProgress(ref, percent),
    () => setTaskProgress(ref, null),
  )

export function taskFitMenuItems({ planner, day, task }: TaskRef): MenuAction[] {
  // Null stands for a task without a known mode of its own, which ticks the row that follows the
  // default.
  const own = LONG_TASK_MODES.find((mode) => mode === task.fit) ?? null
  const choose = (mode: LongTaskMode | null) => () => planner.setTaskFit(day, task.id, mode)
  // The first row names the mode this device uses now. `toReversed` copies the list, so the shared
  // `LONG_TASK_MODES` keeps its order.
  return [
    { label: LongTaskTexts.followDefault(taskFitMode()), checked: own === null, onSelect: choose(null) },
    ...LONG_TASK_MODES.toReversed().map((mode) => ({
      label: LongTaskTexts.modeName(mode),
      checked: own === mode,
      onSelect: choose(mode),
    })),
  ]
}

/** Up and down on the page, for the task and for the group of its highlighter. */
export function taskStepMenuItems({ planner, day, task: { id } }: TaskRef): MenuAction[] {
  const info = taskMoveInfo(planner, day, id)
  // Without move information there are no rows at all, not disabled ones.
  if (!info) return []
  // A step that is not possible keeps its row but disables it, so the menu does not change shape
  // at either end of the page. Steps move the single task unless `group` is set.
  const step = (label: string, down: boolean, possible: boolean, group = false): MenuAction => ({
    label,
    disabled: !possible,
    // The fit mode is read on selection, so a change made since the menu was built counts.
    onSelect: () => void planner.stepTask(day, id, down, taskFitMode(), group),
  })
  return [
    step(taskActionText('up'), false, info.up),
    step(taskActionText('down'), true, info.down),
    ...(info.grouped
      ? [
          step(taskActionText('groupUp'), false, info.groupUp, true),
          step(taskActionText('groupDown'), true, info.groupDown, true),
        ]
      : []),
  ]
}

export function duplicateTaskMenuItem(ref: TaskRef): MaybeItem {
  if (isBlank(ref.task) || isPartners(ref)) return null
  const { planner, day, task } = ref
  return {
    label: taskActionText('duplicate'),
    onSelect: () => {
      // The edit is ended before the copy is made, so the planner duplicates the task with no
      // field still open on it.
      endEdit()
      planner.duplicateTask(day, task.id)
    },
  }
}

/**
 * Unlike the carry row this one is never null: blank tasks get it too, and a struck one gets it
 * disabled.
 */
export const postponeMenuItem = (ref: TaskRef): MenuAction => ({
  label: taskActionText('postpone'),
  hint: carryText('mark'),
  disabled: isStruck(ref.task),
  onSelect: () => postponeTask(ref),
})

export function carryMenuItem(ref: TaskRef): MaybeItem {
  if (isBlank(ref.task) || isPartners(ref)) return null
  return {
    label: carryText('menu'),
    // The task stays here, too: moving it leaves none.
    hint: carryText('mark'),
    disabled: isStruck(ref.task),
    // Carrying and moving open the same request; only this second argument tells them apart.
    onSelect: () => askMoveTask(ref, 'carry'),
  }
}

export function strikeMenuItem(ref: TaskMenuRef): MaybeItem {
  if (isBlank(ref.task)) return null
  // Label and action both come from this one value, so the row does what it says even if the task
  // changes while the menu is open.
  const struck = isStruck(ref.task)
  return { label: taskMenuText(struck ? 'unstrike' : 'strike'), onSelect: () => strikeTask(ref, !struck) }
}

export function moveTaskMenuItem(ref: TaskRef): MaybeItem {
  if (isBlank(ref.task)) return null
  // A task already marked as moved cannot be moved again from here; the row stays and gives the
  // reason in brackets.
  const marked = ref.task.mark === MARK.moved
  const label = taskActionText('moveToDay')
  return {
    label: marked ? `${label} (${taskActionText('refused.arrow')})` : label,
    disabled: marked,
    onSelect: () => askMoveTask(ref, 'move'),
  }
}

export function detailMenuItem({ planner, day, task }: TaskRef): MaybeItem {
  // Needs both the feature switched on and a task with content.
  if (!featureOn('taskDetail') || !taskHasContent(task)) return null
  return { label: detailText('title'), onSelect: () => openTaskDetails(planner, day, task.id) }
}

export function reminderMenuItem({ planner, day, task }: TaskRef): MaybeItem {
  if (!reminderStore.getState().available || !hasReminder(task)) return null
  // With a calendar link the row only informs: it is disabled, and its handler is empty.
  if (hasCalendarLink(planner.getState().data, task.id))
    return { label: taskActionText('calendarAlert'), disabled: true, onSelect() {} }
  // The title is worked out for the moment the menu is built and does not count on while it is
  // open.
  return {
    label: reminderMenuTitle(task, reminderNow()),
    onSelect: () => {
      endEdit()
      reminderStore.setState({ ask: { day, id: task.id } })
    },
  }
}

/** Where there is another planner to write the task into. */
export function shareTaskMenuItem({ planner, day, task }: TaskRef): MaybeItem {
  const { library } = planner.getState()
  const open = planner.getState().activeBook()
  // The open book and samples do not count, so a library with just those two offers no row. Books
  // are compared by identity, so `activeBook` has to return the very object held in
  // `library.books`.
  const others = library.books.some((book) => book !== open && !book.isSample)
  if (!sharedTasks() || !open || open.isSample || !others || isBlank(task)) return null
  return { label: sharedTaskText('menu'), onSelect: () => openShareTask(day, task.id) }
}
