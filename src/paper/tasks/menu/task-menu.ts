// The menu of a task: one list on the desktop, groups of their own on the touch forms.
import { padText } from '../../../core/pads/texts.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { taskText } from '../../../core/tasks/menu-texts.ts'
import { LongTaskTexts } from '../../../core/tasks/row-texts.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { submenu } from '../../../ui/overlays/submenu.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { versionHistoryMenuItem } from '../../tools/version-history.ts'
import { calendarMenuItem } from '../../calendar-link/state.ts'
import { deskLink } from '../../pads/desk-link.ts'
import { repeatMenuItems } from '../../repeats/flow.ts'
import { partnerMenuItems } from '../partner-tasks.ts'
import { startMultiSelect } from '../select/selection.ts'
import type { TaskMenuRef } from '../task-ref.ts'
import { deleteTaskAsking, isPartnerLocked } from './delete.ts'
import {
  carryMenuItem,
  detailMenuItem,
  duplicateTaskMenuItem,
  markItems,
  moveTaskMenuItem,
  penItems,
  postponeMenuItem,
  progressSubmenu,
  reminderMenuItem,
  shareTaskMenuItem,
  strikeMenuItem,
  taskFitMenuItems,
  taskStepMenuItems,
} from './items.ts'

/**
 * Puts together the menu of one task from groups that the forms share: choices, actions and an
 * ending. The desktop shows the choices flat under headers, while the touch forms fold them into
 * submenus. The week list takes the same choices and actions but no steps, no row fitting and no
 * picking of several tasks. Builders answer null for an item that does not apply, and such gaps
 * are dropped before the list is returned.
 */
const separator = { kind: 'separator' } as const
const present = (items: readonly (MenuItem | null)[]) => items.filter((item) => item !== null)

export function taskMenuItems(ref: TaskMenuRef): MenuItem[] {
  return isTouchForm() ? touchMenu(ref) : desktopMenu(ref)
}

/** What can be done with a task as a whole. */
function actions(ref: TaskMenuRef): MenuItem[] {
  // The order here is the order on the screen. The partner and repeat builders answer lists, which
  // may be empty, so they are spread. The version history is asked for the whole day, not for this
  // task.
  return present([
    duplicateTaskMenuItem(ref),
    postponeMenuItem(ref),
    carryMenuItem(ref),
    strikeMenuItem(ref),
    moveTaskMenuItem(ref),
    taskToPadMenuItem(ref),
    detailMenuItem(ref),
    reminderMenuItem(ref),
    calendarMenuItem(ref),
    ...partnerMenuItems(ref),
    separator,
    ...repeatMenuItems(ref),
    shareTaskMenuItem(ref),
    separator,
    versionHistoryMenuItem('day', ref.day, ref.planner),
  ])
}

/** Only where something beside the paper would show the pad. */
function taskToPadMenuItem(ref: TaskMenuRef): MenuItem | null {
  // The pad item exists only for the app's own `plannerStore`; with any other planner it is left
  // out. A touch form needs nothing more, while the desktop also needs a desk link.
  if (ref.planner !== plannerStore || !(deskLink() || isTouchForm())) return null
  if (isPartnerLocked(ref.planner, ref.day, ref.task.id)) return null
  return {
    label: padText('task.toPad'),
    disabled: !ref.task.text.trim(),
    // The module is loaded only when the item is chosen. It gets the `ref` from when the menu was
    // built, so its task is the one of that moment.
    onSelect: () => void import('../../pads/desktop/from-task.ts').then(({ askTaskToPad }) => askTaskToPad(ref)),
  }
}

const removal = (ref: TaskMenuRef): MenuItem => ({
  label: taskText('remove'),
  danger: true,
  onSelect: () => deleteTaskAsking(ref),
})

/**
 * Brings its own leading separator, so callers must not add one before it.
 */
function ending(ref: TaskMenuRef): MenuItem[] {
  const { planner, day, task } = ref
  const selectMany = { label: taskActionText('selectMany'), onSelect: () => startMultiSelect(planner, day, task.id) }
  return [separator, selectMany, removal(ref)]
}

/** The highlighter, the mark and the progress. */
function choices(ref: TaskMenuRef): MenuItem[] {
  // On touch, `undefined` keeps the default set of marks while the third argument can still be
  // given.
  if (isTouchForm())
    return [
      submenu(taskActionText('pen'), penItems(ref)),
      submenu(taskText('marks'), markItems(ref, undefined, false)),
      progressSubmenu(ref),
    ]
  return [
    { kind: 'header', label: taskActionText('pen') },
    ...penItems(ref, false),
    separator,
    { kind: 'header', label: taskText('marks') },
    ...markItems(ref),
    progressSubmenu(ref),
  ]
}

/** On a week a task has one line, and its place there is changed by dragging. */
export function weekTaskMenuItems(ref: TaskMenuRef): MenuItem[] {
  // Uses `removal` directly instead of `ending`, which would bring in the picking of several
  // tasks; hence the separator written out here.
  return [...choices(ref), separator, ...actions(ref), separator, removal(ref)]
}

function desktopMenu(ref: TaskMenuRef): MenuItem[] {
  return [
    ...taskStepMenuItems(ref),
    separator,
    ...choices(ref),
    { kind: 'submenu', label: LongTaskTexts.menu(), items: taskFitMenuItems(ref) },
    separator,
    ...actions(ref),
    ...ending(ref),
  ]
}

function touchMenu(ref: TaskMenuRef): MenuItem[] {
  // Worked out first, because a task with no step to take should get no "move" submenu at all
  // rather than an empty one.
  const steps = taskStepMenuItems(ref)
  return [
    ...choices(ref),
    submenu(LongTaskTexts.menu(), taskFitMenuItems(ref)),
    ...(steps.length ? [submenu(taskActionText('move'), steps)] : []),
    separator,
    ...actions(ref),
    ...ending(ref),
  ]
}
