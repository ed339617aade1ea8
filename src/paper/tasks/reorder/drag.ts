// Dragging a task, or the group of its highlighter, to another row of its page. A press must be held before it drags: a short one
// writes in the task.
import type { PointerEvent as ReactPointerEvent } from 'react'
import { createStore } from 'zustand/vanilla'
import { DailyPageGeometry as P } from '../../../core/daily/layout.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { nearestSlot, type ReorderSubject, type TaskReorderPlan } from '../../../core/tasks/reorder.ts'
import { sameRowPlan } from '../../../core/tasks/row-plan.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { taskFitMode } from '../../../store/device/task-fit.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { editStore, endEdit } from '../../../ui/state/editing.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { startHeldDrag } from '../../gestures/held-drag.ts'

export interface TaskDrag {
  readonly planner: PlannerStore
  readonly day: DayKey
  readonly plan: TaskReorderPlan
  /** The planner that the plan was made for. */
  readonly version: number
  readonly pitch: number
  /** In page units. */
  readonly dy: number
  readonly slot: number
  readonly shown: boolean
  /** It has left its place. */
  readonly moved: boolean
}

export const taskDragStore = createStore<{ readonly active: TaskDrag | null }>(() => ({ active: null }))
export const useTaskDrag = storeHook(taskDragStore)

const current = () => taskDragStore.getState().active
const set = (active: TaskDrag | null) => taskDragStore.setState({ active })

const pitchOf = (plan: TaskReorderPlan) => P.taskPitch(plan.cells.reduce((rows, cell) => rows + cell.height, 0))

function planFor(planner: PlannerStore, day: DayKey, subject: ReorderSubject): TaskReorderPlan | null {
  const plan = planner.taskReorderPlan(day, subject, taskFitMode())
  return plan && plan.slots.length > 1 ? plan : null
}

function beginTaskReorder(planner: PlannerStore, day: DayKey, subject: ReorderSubject): boolean {
  const plan = current() ? null : planFor(planner, day, subject)
  if (!plan) return false
  const { version } = planner.getState()
  set({ planner, day, plan, version, pitch: pitchOf(plan), dy: 0, slot: plan.original, shown: false, moved: false })
  return true
}

/** The drag for the day as it is now; null when what is dragged is no longer there as it was. */
function refreshed(drag: TaskDrag): TaskDrag | null {
  const { version } = drag.planner.getState()
  if (version === drag.version) return drag
  const plan = planFor(drag.planner, drag.day, drag.plan.subject)
  if (!plan || plan.ids.join() !== drag.plan.ids.join()) return null
  if (sameRowPlan(plan.cells, drag.plan.cells)) return { ...drag, version }
  const pitch = pitchOf(plan)
  return { ...drag, plan, pitch, version, slot: nearestSlot(plan, plan.startRow + drag.dy / pitch) }
}

/** `distance` in screen pixels, of which `unit` make one unit of the page. */
function dragTaskTo(distance: number, unit: number): void {
  const before = current()
  if (!before || unit <= 0) return
  let drag = refreshed(before)
  const dy = distance / unit
  if (drag && !drag.moved) {
    const { plan, pitch } = drag
    const moved = nearestSlot(plan, plan.startRow + dy / pitch) !== plan.original || Math.abs(dy) >= 0.5 * pitch
    if (moved) {
      if (editStore.getState().key !== null) endEdit()
      drag = refreshed(drag)
      if (drag) drag = { ...drag, moved }
    }
  }
  if (!drag) return set(null)
  const { plan, pitch, moved } = drag
  const shift = (slot: number) => (plan.slots.at(slot)!.row - plan.startRow) * pitch
  const kept = Math.min(Math.max(dy, shift(0) - 0.35 * pitch), shift(-1) + 0.35 * pitch)
  set({
    ...drag,
    dy: kept,
    slot: moved ? nearestSlot(plan, plan.startRow + kept / pitch) : plan.original,
    shown: true,
  })
}

/** Answers whether a task moved. */
function finishTaskReorder(): boolean {
  const before = current()
  set(null)
  const drag = before && refreshed(before)
  if (!drag?.moved || drag.slot === drag.plan.original) return false
  return drag.planner.moveTasks(drag.day, drag.plan, drag.slot, taskFitMode())
}

const cancelTaskReorder = () => set(null)

export interface DragSource {
  readonly planner: PlannerStore
  readonly day: DayKey
  readonly subject: () => ReorderSubject
  /** Height of the pressed element in page units. */
  readonly height: number
}

/** The press handler of what a task can be dragged by. */
export function startTaskDrag(press: ReactPointerEvent<HTMLElement>, source: DragSource): void {
  const { currentTarget } = press
  const unit = currentTarget.getBoundingClientRect().height / source.height || 1
  // The paper may move meanwhile, as when the keyboard goes that it had made way for.
  const page = currentTarget.closest('[data-page-kind]') ?? document.documentElement
  const onPage = ({ clientY }: { readonly clientY: number }) => clientY - page.getBoundingClientRect().top
  const from = onPage(press)
  const follow = (event: PointerEvent) => dragTaskTo(onPage(event) - from, unit)
  startHeldDrag(press, {
    upright: true,
    arm: () => beginTaskReorder(source.planner, source.day, source.subject()),
    move: follow,
    drop(event) {
      follow(event)
      if (finishTaskReorder() && event.pointerType !== 'mouse') hapticFeedback.tick()
    },
    cancel: cancelTaskReorder,
  })
}
