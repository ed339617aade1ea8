// Dragging a task over the week: to another day, or to another line of its own.

import type { PointerEvent as ReactPointerEvent } from 'react'
import { createStore } from 'zustand/vanilla'
import { WEEKLY_GEOMETRY as G } from '../../core/weekly/layout.ts'
import type { DayKey } from '../../core/records/types.ts'
import { taskActionText } from '../../core/tasks/action-texts.ts'
import { withNormalisedRows } from '../../core/tasks/rows.ts'
import { weekLines } from '../../core/weekly/days.ts'
import { dropOnOtherDay, dropOnOwnDay, NO_DROP, type DropTarget, type TaskDrop } from '../../core/weekly/drop.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { startHeldDrag } from '../gestures/held-drag.ts'
import { moveTaskToDay } from '../tasks/move/move.ts'
import { taskToast } from '../tasks/task-toast.ts'

/**
 * Carries a task drag over the week from the held press to the change in the planner.
 * `startWeekTaskDrag` hands callbacks to the held drag: arming puts a drag that is not yet shown
 * into the store, moving aims it, and a drop or a cancel clears it. Aiming takes two steps:
 * `hitTestWeek` finds the day and line under the pointer, and `dropFor` turns them into an action,
 * which `applyDrop` carries out on release. The store holds one drag at most.
 */
export interface WeekTaskDrag {
  readonly day: DayKey
  readonly id: string
  readonly text: string
  /** The pointer, in screen pixels. */
  readonly x: number
  readonly y: number
  /** False while the press is held but has not moved. */
  readonly shown: boolean
  readonly target: DropTarget | null
  readonly drop: TaskDrop
}

/** Read by the chip, by every column, and by whoever shows days beside the week. */
const weekTaskDragStore = createStore<{ readonly active: WeekTaskDrag | null }>(() => ({ active: null }))
export const useWeekTaskDrag = storeHook(weekTaskDragStore)

const current = () => weekTaskDragStore.getState().active
const set = (active: WeekTaskDrag | null) => weekTaskDragStore.setState({ active })

export function startWeekTaskDrag(
  press: ReactPointerEvent<HTMLElement>,
  planner: PlannerStore,
  day: DayKey,
  id: string,
): void {
  // `last` is given only on release, where it stands in if that point hits no day. While moving
  // there is no such fallback, so leaving the week clears the target.
  const aim = ({ clientX: x, clientY: y }: PointerEvent, last: DropTarget | null = null) => {
    const target = hitTestWeek(x, y) ?? last
    return { x, y, target, drop: dropFor(planner, day, id, target) }
  }
  startHeldDrag(press, {
    arm() {
      const { tasks } = planner.getState().day(day)
      const text = tasks.find((task) => task.id === id)?.text ?? ''
      // A task that is gone or blank puts no drag into the store; `move` and `drop` do nothing
      // without one.
      if (!text.trim()) return false
      set({ day, id, text, x: press.clientX, y: press.clientY, shown: false, target: null, drop: NO_DROP })
      return true
    },
    move(event) {
      const drag = current()
      if (!drag) return
      // Runs on the first move only, because `shown` is set below. A press that is held but never
      // moved leaves the running edit alone.
      if (!drag.shown) endEdit()
      const aimed = aim(event)
      // Compared with the day aimed at before, or with the task's own day if there was none. Going
      // from Monday to Tuesday ticks once, and moving on within Tuesday does not tick again.
      const toAnotherDay = aimed.target && aimed.target.day !== (drag.target?.day ?? day)
      if (toAnotherDay && event.pointerType !== 'mouse') hapticFeedback.tick()
      set({ ...drag, ...aimed, shown: true })
    },
    drop(event) {
      const drag = current()
      // Cleared before the drop is applied, so the chip and the marks are gone by the time the
      // planner changes or a toast appears.
      set(null)
      if (!drag) return
      const { drop } = aim(event, drag.target)
      const done = applyDrop(planner, day, id, drop)
      if (event.pointerType === 'mouse') return
      if (done) hapticFeedback.tick()
      else if (drop.kind === 'blocked') hapticFeedback.bump()
    },
    cancel: () => set(null),
  })
}

/** The day, and the line of its column, under a point of the screen. */
export function hitTestWeek(x: number, y: number): DropTarget | null {
  // Strips of days are tried before the columns, so a strip lying over the week wins. It knows no
  // lines, hence the null.
  const strip = document.elementsFromPoint(x, y).map((element) => element.closest<HTMLElement>('[data-strip-day]'))
  const stripDay = strip.find((element) => element !== null)?.dataset.stripDay
  if (stripDay !== undefined) return { day: stripDay, line: null }

  for (const column of document.querySelectorAll<HTMLElement>('[data-week-day]')) {
    const { left, top, right, bottom, height } = column.getBoundingClientRect()
    // The right and bottom edges belong to the neighbour, so a point on a shared border hits one
    // column only. Hidden and inert columns are passed over.
    if (x < left || x >= right || y < top || y >= bottom || column.closest('[aria-hidden="true"], [inert]')) continue
    // Screen pixels per unit of the layout, taken from the drawn height. At half size it is 0.5,
    // so a point 100 pixels below the top is 200 units down, from which the height of the head is
    // then taken off.
    const unit = height / (G.footRule + 2)
    const line = Math.floor(((y - top) / unit - G.dayHeadH) / G.taskH)
    const lines = linesOf(column)
    // -1 stands for the column's head or the space below its lines, as opposed to null, which
    // means that there are no lines at all.
    return { day: column.dataset.weekDay!, line: line >= 0 && line < lines ? line : -1 }
  }
  return null
}

/**
 * A missing, unreadable or zero count falls back to the usual number of lines.
 */
const linesOf = (column: HTMLElement | null) => Number(column?.dataset.weekLines) || G.taskLines

/** The tasks on the lines of a day's column; free lines are null. */
function lineIds(planner: PlannerStore, day: DayKey): (string | null)[] {
  const count = linesOf(document.querySelector(`[data-week-day="${day}"]:not([inert] *)`))
  const { shown } = weekLines(withNormalisedRows(planner.getState().day(day)).tasks, count)
  return Array.from({ length: count }, (_, line) => shown[line]?.id ?? null)
}

export function dropFor(planner: PlannerStore, from: DayKey, id: string, target: DropTarget | null): TaskDrop {
  if (!target) return NO_DROP
  const { data, activeBook } = planner.getState()
  // On another day the line under the pointer plays no part; only the day is passed on.
  if (target.day !== from) return dropOnOtherDay(data, activeBook() ?? null, from, id, target.day)
  // A null line gives no plan, which is what lets the next line rely on `target.line` being there.
  const plan = target.line === null ? null : planner.taskReorderPlan(from, { kind: 'task', id }, taskFitMode())
  return plan ? dropOnOwnDay(plan, lineIds(planner, from), target.line!) : NO_DROP
}

/** Answers whether the planner changed. */
export function applyDrop(planner: PlannerStore, from: DayKey, id: string, drop: TaskDrop): boolean {
  if (drop.kind === 'move') return moveTaskToDay(planner, from, id, drop.to)
  // Tells the reason for the refusal, then falls through to the next line, which answers false.
  if (drop.kind === 'blocked') taskToast(planner, taskActionText(`refused.${drop.why}`))
  if (drop.kind !== 'reorder') return false
  // The drop keeps only the slot, so the plan is made again from the planner as it stands on
  // release. Without a plan nothing moves.
  const plan = planner.taskReorderPlan(from, { kind: 'task', id }, taskFitMode())
  return plan !== null && planner.moveTasks(from, plan, drop.slot, taskFitMode())
}
