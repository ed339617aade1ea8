// Dragging a task, or the group of its highlighter, to another row of its page. A press must be held before it drags: a short one
// writes in the task.
import type { PointerEvent as ReactPointerEvent } from 'react'
import { createStore } from 'zustand/vanilla'
import { DailyPageGeometry as P } from '../../../core/page/daily.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { nearestSlot, type ReorderSubject, type TaskReorderPlan } from '../../../core/tasks/reorder.ts'
import { sameRowPlan } from '../../../core/tasks/row-plan.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { taskFitMode } from '../../../store/task-fit.ts'
import { longPressEvents } from '../../../ui/input/events.ts'
import { isEscapeKey } from '../../../ui/input/composition.ts'
import { editStore, endEdit } from '../../../ui/state/editing.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'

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

export function beginTaskReorder(planner: PlannerStore, day: DayKey, subject: ReorderSubject): boolean {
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
export function dragTaskTo(distance: number, unit: number, threshold = 9): void {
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
  const { plan, pitch, moved, shown } = drag
  const shift = (slot: number) => (plan.slots.at(slot)!.row - plan.startRow) * pitch
  const kept = Math.min(Math.max(dy, shift(0) - 0.35 * pitch), shift(-1) + 0.35 * pitch)
  set({
    ...drag,
    dy: kept,
    slot: moved ? nearestSlot(plan, plan.startRow + kept / pitch) : plan.original,
    shown: moved || shown || Math.abs(distance) >= threshold,
  })
}

/** Answers whether a task moved. */
export function finishTaskReorder(): boolean {
  const before = current()
  set(null)
  const drag = before && refreshed(before)
  if (!drag?.moved || drag.slot === drag.plan.original) return false
  return drag.planner.moveTasks(drag.day, drag.plan, drag.slot, taskFitMode())
}

/** Answers whether the drag could be seen. */
export function cancelTaskReorder(): boolean {
  const shown = current()?.shown ?? false
  set(null)
  return shown
}

const HOLD_MS = 350
const MOUSE_SLOP = 8
const TOUCH_SLOP = 10
const TOUCH_TRAVEL = 16

export interface DragSource {
  readonly planner: PlannerStore
  readonly day: DayKey
  readonly subject: () => ReorderSubject
  /** Height of the pressed element in page units. */
  readonly height: number
}

let dropPress = () => {}

/** The press handler of what a task can be dragged by. */
export function startTaskDrag(event: ReactPointerEvent<HTMLElement>, source: DragSource): void {
  const { pointerId, pointerType, clientX, clientY, button, currentTarget } = event
  const mouse = pointerType === 'mouse'
  if (mouse && button !== 0) return
  dropPress()
  cancelTaskReorder()
  const unit = currentTarget.getBoundingClientRect().height / source.height || 1
  let armedAt: number | null = null
  let lastY = clientY
  let travelled = mouse

  const arm = () => {
    if (beginTaskReorder(source.planner, source.day, source.subject())) armedAt = lastY
    else drop()
  }
  const timer = mouse ? setTimeout(arm, HOLD_MS) : undefined
  const stopListening = mouse
    ? () => {}
    : longPressEvents.on((press) => {
        if (press.pointerType === pointerType && armedAt === null) arm()
      })

  const listeners: { [Type in keyof WindowEventMap]?: (event: WindowEventMap[Type]) => void } = {
    pointermove(move) {
      if (move.pointerId !== pointerId) return
      lastY = move.clientY
      if (armedAt === null) {
        const slop = mouse ? MOUSE_SLOP : TOUCH_SLOP
        if (Math.hypot(move.clientX - clientX, move.clientY - clientY) > slop) drop()
        return
      }
      travelled ||= Math.abs(move.clientY - armedAt) >= TOUCH_TRAVEL
      if (!travelled) return
      const wasShown = current()?.shown ?? false
      dragTaskTo(move.clientY - clientY, unit, mouse ? 9 : 0)
      if (!current()) return drop()
      if (!current()?.shown) return
      move.stopImmediatePropagation()
      if (wasShown) return
      getSelection()?.removeAllRanges()
      // Whoever else follows this press, such as a page that is about to turn, lets go of it.
      if (!mouse) document.dispatchEvent(new PointerEvent('pointercancel', { pointerId, pointerType, bubbles: true }))
    },
    pointerup(up) {
      if (up.pointerId !== pointerId) return
      const drag = current()
      drop()
      if (!drag) return
      if (drag.moved) swallowNextClick()
      finishTaskReorder()
      if (drag.shown) up.stopImmediatePropagation()
    },
    pointercancel(cancel) {
      if (cancel.pointerId !== pointerId || !cancel.isTrusted) return
      drop()
      cancelTaskReorder()
    },
    keydown(key) {
      if (!isEscapeKey(key) || !current()) return
      drop()
      if (!cancelTaskReorder()) return
      key.preventDefault()
      key.stopImmediatePropagation()
      swallowNextClick()
    },
    blur({ target }) {
      // Fields that lose the focus are heard here too.
      if (target !== window) return
      drop()
      cancelTaskReorder()
    },
  }
  const all = Object.entries(listeners) as [string, EventListener][]
  for (const [type, listener] of all) addEventListener(type, listener, true)
  function drop() {
    clearTimeout(timer)
    stopListening()
    for (const [type, listener] of all) removeEventListener(type, listener, true)
    dropPress = () => {}
  }
  dropPress = drop
}

const CLICK_MS = 600

/** The click that ends a drag presses nothing. */
function swallowNextClick(): void {
  const stop = () => {
    clearTimeout(timer)
    removeEventListener('click', swallow, true)
    removeEventListener('pointerdown', stop, true)
  }
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    stop()
  }
  const timer = setTimeout(stop, CLICK_MS)
  addEventListener('click', swallow, true)
  addEventListener('pointerdown', stop, true)
}
