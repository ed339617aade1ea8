// The one menu that is open on a day's tasks.
import { useEffect, useState } from 'react'
import type { DayKey } from '../../../core/records/types.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { taskText } from '../../../core/tasks/menu-texts.ts'
import { usePlanner, usePlannerStore, type PlannerStore } from '../../../store/planner-store.ts'
import { taskFitMode } from '../../../store/device/task-fit.ts'
import { type MenuItem, PopupMenu } from '../../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { BOX_MARKS, markItems, penItems, progressItems, progressSubmenu } from './items.ts'
import { taskMenuItems, weekTaskMenuItems } from './task-menu.ts'
import { useTaskDrag } from '../reorder/drag.ts'
import { useMultiSelect } from '../select/selection.ts'
import type { TaskMenuRef } from '../task-ref.ts'

/**
 * Turns a request for a menu, on a task or on an empty row, into a popup at the given point. The
 * items are built once when the popup mounts, while the task itself stays watched in the store.
 * The popup therefore withdraws on its own when the task disappears, a drag becomes visible or
 * several tasks are being picked on the day. It only reports this through `onClose`; the owner
 * holds the request and has to drop it.
 */
export type TaskMenuKind = 'task' | 'pens' | 'progress' | 'marks'

export interface TaskMenuAsk {
  readonly kind: TaskMenuKind
  readonly id: string
  readonly x: number
  readonly y: number
  /** What was pressed. */
  readonly from?: Element
}

export interface RowMenuAsk {
  readonly kind: 'row'
  readonly row: number
  readonly x: number
  readonly y: number
}

const rows: Record<TaskMenuKind, (ref: TaskMenuRef) => MenuItem[]> = {
  task: taskMenuItems,
  pens: (ref) => [{ kind: 'header', label: taskActionText('pen') }, ...penItems(ref)],
  progress: progressItems,
  marks: (ref) => [
    { kind: 'header', label: taskText('marks') },
    ...markItems(ref, BOX_MARKS),
    { kind: 'separator' },
    progressSubmenu(ref),
  ],
}

function itemsFor(planner: PlannerStore, { day, ask, inWeek }: TaskPopupProps): MenuItem[] {
  if (ask.kind === 'row') {
    // The fit mode is read when the item is chosen, not when the menu opens.
    const remove = () => void planner.removeEmptyTaskRow(day, ask.row, taskFitMode())
    return [{ label: taskActionText('removeEmptyRow'), onSelect: remove }]
  }
  const task = planner
    .getState()
    .day(day)
    .tasks.find(({ id }) => id === ask.id)
  // Only the full task menu has a week form; pens, progress and marks come from the same builders
  // on a week as on a day.
  const build = inWeek && ask.kind === 'task' ? weekTaskMenuItems : rows[ask.kind]
  // A task that is no longer on the day gives an empty list, which is not seen because the popup
  // then counts as gone.
  return task ? build({ planner, day, task, at: { x: ask.x, y: ask.y } }) : []
}

interface TaskPopupProps {
  readonly day: DayKey
  readonly ask: TaskMenuAsk | RowMenuAsk
  /** A task has fewer things to choose on a week, however its menu is opened. */
  readonly inWeek?: boolean
  readonly onClose: () => void
}

export function TaskPopup(props: TaskPopupProps) {
  const { day, ask, onClose } = props
  const planner = usePlanner()
  // The initialiser runs on the first render only, so a different `ask` given to a mounted popup
  // would still show the old items.
  const [items] = useState(() => itemsFor(planner, props))
  const task = usePlannerStore((state) => state.day(day).tasks.find(({ id }) => 'id' in ask && id === ask.id))
  // A press that is merely held has `shown` false and leaves the menu open; the first movement
  // closes it, whichever day is dragged on.
  const dragging = useTaskDrag(({ active }) => active?.shown ?? false)
  const selecting = useMultiSelect(({ picked }) => picked?.day === day)
  // A row request has no task to lose, so a missing task must not close it.
  const gone = (ask.kind !== 'row' && !task) || dragging || selecting
  // The owner is told after rendering, since its state must not change during this render;
  // returning null below hides the menu at once.
  useEffect(() => {
    if (gone) onClose()
  }, [gone, onClose])
  if (gone) return null
  return (
    <PopupMenu
      x={ask.x}
      y={ask.y}
      items={items}
      label={task?.text.trim() || taskText('emptyTask')}
      onClose={onClose}
      dim={isTouchForm() && ask.kind !== 'pens'}
      keepFocus={ask.kind === 'pens'}
      echoFrom={('from' in ask && ask.from) || null}
      {...(ask.kind === 'marks' && { minWidth: 140 })}
    />
  )
}
