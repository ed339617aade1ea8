// The tasks of a day as they stand on their lines, and the free lines between them.

import { memo, useMemo } from 'react'
import { dailyFaceKind, DailyPageGeometry as P, type DailyFace } from '../../core/page/daily.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayTaskLayout, withNormalisedRows } from '../../core/tasks/rows.ts'
import { freeRows, type RowLayout } from '../../core/text/text-fit.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { useTaskFitMode } from '../../store/task-fit.ts'
import { keepFocusPress } from '../../ui/input/press.ts'
import { editTaskRow } from './row-editing.ts'
import { DailyTaskRow } from './task-row.tsx'

export interface DailyTaskLinesProps {
  readonly day: DayKey
  readonly face: DailyFace
  readonly accent: string
  /** How far right of the daily face the check boxes stand. */
  readonly boxShift?: number
  /** False for a page that is only looked at. */
  readonly interactive: boolean
}

export const DailyTaskLines = memo(function DailyTaskLines(props: DailyTaskLinesProps) {
  const { day, face, accent, boxShift = 0, interactive } = props
  const stored = usePlannerStore((planner) => planner.day(day))
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const mode = useTaskFitMode()
  const { tasks } = useMemo(() => withNormalisedRows(stored), [stored])
  const layout = dayTaskLayout(tasks, mode, dailyFaceKind(face))
  return (
    <>
      {interactive && (
        <FreeRows day={day} face={face} rows={freeRows(layout).join()} pitch={P.taskPitch(layout.rows)} />
      )}
      {tasks.map((task, index) => {
        const item = layout.items[index]
        if (!item) return null
        const pen = pens.find(({ id }) => id === task.cat)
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
            named={!!pen && above?.cat !== task.cat}
            accent={accent}
            boxShift={boxShift}
            interactive={interactive}
          />
        )
      })}
    </>
  )
})

/** How many rows in one go are free from this one on. */
function freeRowsFrom({ owners, rows }: RowLayout, row: number): number {
  let end = row
  while (end < rows && owners[end] === null) end++
  return end - row
}

interface FreeRowsProps {
  readonly day: DayKey
  readonly face: DailyFace
  /** Their numbers as a text, which is the same text as long as the rows are. */
  readonly rows: string
  readonly pitch: number
}

/** A press on a free line starts a task there. */
const FreeRows = memo(function FreeRows({ day, face, rows, pitch }: FreeRowsProps) {
  const planner = usePlanner()
  if (!rows) return null
  return rows.split(',').map((row) => (
    <div
      key={row}
      data-free-row={row}
      onMouseDown={(event) => keepFocusPress(event, () => editTaskRow(planner, day, Number(row), 'press'))}
      style={{
        position: 'absolute',
        left: P.taskTextX,
        top: P.gridTop + Number(row) * pitch,
        width: P.taskTextWidthFor(face),
        height: pitch,
        cursor: 'text',
      }}
    />
  ))
})
