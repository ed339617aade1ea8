// The tasks of a day as they stand on their lines, and the free lines between them.

import { useHandFontId } from '../text/use-hand-font.ts'
import { memo, useCallback, useEffect, useMemo, useState } from 'react'
import { dailyFaceKind, DailyPageGeometry as P, type DailyFace } from '../../core/daily/layout.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey, PlannerData, Task } from '../../core/records/types.ts'
import { listRepeatingTasks, repeatingTaskOfTask } from '../../core/repeats/repeating-tasks.ts'
import { tasksOnPage } from '../../core/tasks/on-page.ts'
import { partnerTaskIds, dayTaskLayout, withNormalisedRows } from '../../core/tasks/rows.ts'
import { freeRows, type RowLayout } from '../../core/lettering/text-fit.ts'
import { type PlannerStore, usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { useTaskFitMode } from '../../store/device/task-fit.ts'
import { beforeFirstNeed } from '../../ui/after-start.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { keepFocusPress } from '../../ui/input/press.ts'
import { useEditedTask } from '../../ui/state/editing.ts'
import { dailyPageTasks } from '../calendar-link/state.ts'
import { usePaperView } from '../frame/page-context.ts'
import { acquirePageLongPress } from '../gestures/long-press.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import type { RowMenuAsk, TaskMenuAsk } from './menu/popup.tsx'
import { TaskReorderLift } from './reorder/lift.tsx'
import { deleteTogether } from './select/selection.ts'
import { TaskSelectVeil, usePickedTasks } from './select/veil.tsx'
import { editTaskRow, taskRowsPlace } from './row-editing.ts'
import { DailyTaskRow } from './task-row.tsx'
import { useSteadyRows } from './steady-rows.ts'

/**
 * Lays out a day's tasks and draws them with the free rows between. The stored day gets normalised
 * rows, is split into tasks that are shown and tasks that are not, and the shown ones go through
 * the layout, whose items stand in the same order as those tasks. Its owners tell which task holds
 * a row, and from them come the free rows, the room below a task and the names of the
 * highlighters. Task rows and free rows open the one menu whose state is kept here; tasks without
 * a place go to the overflow list.
 */
const TaskPopup = beforeFirstNeed(async () => (await import('./menu/popup.tsx')).TaskPopup)

export interface DailyTaskLinesProps {
  readonly day: DayKey
  readonly face: DailyFace
  readonly accent: string
  /** How far right of the daily face the check boxes stand. */
  readonly boxShift?: number
  /** False for a page that is only looked at. */
  readonly interactive: boolean
}

const CalendarOverflowList = onFirstNeed(
  async () => (await import('../calendar-link/overflow.tsx')).CalendarOverflowList,
)

export const DailyTaskLines = memo(function DailyTaskLines(props: DailyTaskLinesProps) {
  const { day, face, accent, boxShift = 0, interactive } = props
  const planner = usePlanner()
  // Called for the render that a new version brings: the layout below is not memoised, so its
  // texts are then measured again.
  useFontsVersion()
  const stored = usePlannerStore((planner) => planner.day(day))
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const rules = usePlannerStore((planner) => listRepeatingTasks(planner.data))
  const mode = useTaskFitMode()
  // Keeps its identity as long as the stored day does, which the memo of the repeating tasks
  // relies on.
  const ordered = useMemo(() => withNormalisedRows(stored), [stored])
  const { shown: tasks, hidden, beyond } = dailyPageTasks(ordered.tasks, usePaperView().mode !== 'live')
  // Without rules the tasks are not gone through. The data is read at that moment and not
  // subscribed to; changed rules or a changed day bring a new run.
  const repeating = useMemo(
    () => (rules.length ? repeatingTasksOn(planner.getState().data, day, tasksOnPage(ordered.tasks).shown) : ''),
    [planner, day, ordered, rules],
  )
  const partner = usePlannerStore((planner) => partnerTaskIds(planner.data.ext))
  const layout = dayTaskLayout(tasks, mode, dailyFaceKind(face), partner, useHandFontId())
  const [menu, openMenu] = useState<TaskMenuAsk | RowMenuAsk | null>(null)
  // One function for the whole life of the page, so the popup does not get a new one with each
  // render.
  const closeMenu = useCallback(() => openMenu(null), [])
  // What the call answers is handed to React as the cleanup, so the hold ends when the page goes
  // or is no longer interactive.
  useEffect(() => (interactive ? acquirePageLongPress() : undefined), [interactive])
  const picked = usePickedTasks(day)
  // With no tasks this is -1, so every free row lies behind it and none opens the row menu.
  const lastRow = tasks.at(-1)?.row ?? -1
  const rows = tasks.map((task, index) => {
    const item = layout.items[index]
    if (!item) return null
    // Undefined for a task without a highlighter, and for one whose highlighter is not among the
    // pens; the row then has neither name nor colour.
    const pen = pens.find(({ id }) => id === task.cat)
    // The task on the row right above, by its index among the owners. With owners 0, 0, null, 1
    // the second task starts on row 3 and finds null above, so -1 and no task: a free row makes
    // the name appear again even in the same highlighter.
    const above = tasks[layout.owners[item.row - 1] ?? -1]
    return (
      <DailyTaskRow
        key={task.id}
        day={day}
        face={face}
        task={task}
        item={item}
        scale={layout.scale}
        rows={layout.rows}
        freeRows={freeRowsFrom(layout, item.row + item.span)}
        pen={pen}
        // The check boxes of the selection stand where the names are.
        named={!!pen && !picked && above?.cat !== task.cat}
        repeats={repeating.includes(task.id)}
        accent={accent}
        boxShift={boxShift}
        interactive={interactive}
        openMenu={openMenu}
      />
    )
  })
  // The elements may now stand in another order than the tasks. Each is placed by its own row
  // number, so nothing moves on paper.
  const steady = useSteadyRows(rows, useEditedTask(day))
  return (
    <>
      {menu && <TaskPopup key={Object.values(menu).join()} day={day} ask={menu} onClose={closeMenu} />}
      {interactive && <TaskReorderLift day={day} accent={accent} />}
      <div {...(interactive && taskRowsPlace(planner, day))} style={{ display: 'contents' }}>
        {interactive && (
          <FreeRows
            day={day}
            rows={freeRows(layout).join()}
            lastRow={lastRow}
            pitch={P.taskPitch(layout.rows)}
            right={P.leftEnd + boxShift}
            openMenu={openMenu}
          />
        )}
        {steady}
      </div>
      {hidden.length + beyond.length > 0 && (
        <CalendarOverflowList
          tasks={[...hidden, ...beyond]}
          interactive={interactive}
          right={P.leftEnd + boxShift}
          onDelete={beyond.length ? () => deleteBeyond(planner, day, beyond) : undefined}
        />
      )}
      {interactive && picked && (
        <TaskSelectVeil ids={picked} face={face} tasks={tasks} layout={layout} accent={accent} boxShift={boxShift} />
      )}
    </>
  )
})

/**
 * Takes the tasks beyond the page in one go; the hidden ones, which stand in the same list, stay.
 */
const deleteBeyond = (planner: PlannerStore, day: DayKey, tasks: readonly Task[]) =>
  deleteTogether(
    planner,
    day,
    tasks.map(({ id }) => id),
  )

/** The ids of the day's tasks that a rule wrote, as one text. */
function repeatingTasksOn(data: PlannerData, day: DayKey, tasks: readonly Task[]): string {
  const repeating = tasks.filter((task) => repeatingTaskOfTask(data, day, task))
  return repeating.map(({ id }) => id).join()
}

/** How many rows in one go are free from this one on. */
function freeRowsFrom({ owners, rows }: RowLayout, row: number): number {
  // With owners 0, null, null, 1 and a start at row 1 the end stops at 3, which gives 2. A start
  // on a held row, or behind the last one, gives 0.
  let end = row
  while (end < rows && owners[end] === null) end++
  return end - row
}

/**
 * Numbers, texts and functions that stay the same let the memo skip these rows while a task is
 * written and its rows do not change.
 */
interface FreeRowsProps {
  readonly day: DayKey
  /** Their numbers as a text, which is the same text as long as the rows are. */
  readonly rows: string
  /** The last one that a task starts on. */
  readonly lastRow: number
  /**
   * The height of one row, which also gives the distance from the top of the grid.
   */
  readonly pitch: number
  readonly right: number
  readonly openMenu: (ask: RowMenuAsk) => void
}

/** A press anywhere on a free line, also where its highlighter or its mark will be, starts a task there. One between tasks can be taken out. */
const FreeRows = memo(function FreeRows({ day, rows, lastRow, pitch, right, openMenu }: FreeRowsProps) {
  const planner = usePlanner()
  // Splitting an empty text gives one empty part, which would turn into a press area on row 0 of a
  // full page.
  if (!rows) return null
  return rows.split(',').map((row) => (
    <div
      key={row}
      data-free-row={row}
      onMouseDown={(event) => keepFocusPress(event, () => editTaskRow(planner, day, Number(row), 'press'))}
      onContextMenu={(event) => {
        // Below the last task there is nothing to close up, so the event goes on untouched. With a
        // last row of 4, row 2 opens the menu and row 6 does not.
        if (Number(row) > lastRow) return
        event.preventDefault()
        openMenu({ kind: 'row', row: Number(row), x: event.clientX, y: event.clientY })
      }}
      style={{
        position: 'absolute',
        left: P.left,
        top: P.gridTop + Number(row) * pitch,
        width: right - P.left,
        height: pitch,
        cursor: 'text',
      }}
    />
  ))
})
