// One task of a day: its highlighter, its text and its mark.

import { memo, useMemo } from 'react'
import { DailyPageGeometry as P, type DailyFace } from '../../core/page/daily.ts'
import { taskMarkPath } from '../../core/page/hand-shapes.ts'
import { PAPER_INK } from '../../core/page/ink.ts'
import type { Rect } from '../../core/page/rect.ts'
import type { Category, DayKey, Task } from '../../core/records/types.ts'
import { currentHandFont } from '../../core/text/current-font.ts'
import { TextFit, type RowItem } from '../../core/text/text-fit.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { taskEditKey } from '../../ui/state/edit-keys.ts'
import { useIsEditing } from '../../ui/state/editing.ts'
import type { TaskKeyOptions } from '../fields/key-machine.ts'
import { handStyle, PageDrawing } from '../frame/page-drawing.tsx'
import { caretAtRowEdge, enterNextTaskRow, moveEditToRow } from './row-editing.ts'
import { TaskLine } from './task-line.tsx'

export interface DailyTaskRowProps {
  readonly day: DayKey
  readonly face: DailyFace
  readonly task: Task
  readonly item: RowItem
  readonly scale: number
  readonly rows: number
  /** Empty rows right below the task. */
  readonly freeRows: number
  readonly pen: Category | undefined
  /** Whether the name of the highlighter stands beside the task: once for each group. */
  readonly named: boolean
  readonly accent: string
  readonly boxShift: number
  readonly interactive: boolean
}

export const DailyTaskRow = memo(function DailyTaskRow(props: DailyTaskRowProps) {
  const { day, face, task, item, scale, rows, freeRows, pen, named, accent, boxShift, interactive } = props
  const { id } = task
  const planner = usePlanner()
  const fieldKey = taskEditKey(day, id)
  const editing = useIsEditing(fieldKey) && interactive
  const keys = useMemo(
    (): TaskKeyOptions => ({
      onSubmit: () => enterNextTaskRow(planner, day, id),
      canMove: (down, field) => caretAtRowEdge(planner, day, id, down, field),
      move: (down) => moveEditToRow(planner, day, id, down),
    }),
    [planner, day, id],
  )

  const pitch = P.taskPitch(rows)
  const top = P.gridTop + item.row * pitch
  const box = { ...P.box(item.row, rows), x: P.box(item.row, rows).x + boxShift }
  const number = task.pr !== undefined && task.pr >= 0 && (task.mark === 0 || task.mark === 2) ? task.pr : null
  return (
    <>
      {pen && named && <CategoryTag name={pen.name} top={top + 3 * scale} height={pitch - 6 * scale} scale={scale} />}
      <TaskLine
        value={task.text}
        onChange={(text) => planner.setTaskText(day, id, text)}
        lines={item.lines}
        fieldKey={fieldKey}
        x={P.taskTextX}
        y={top}
        width={P.taskTextWidthFor(face)}
        wrapWidth={P.taskWrapWidthFor(face)}
        fontSize={P.taskFont * scale * item.fit}
        pitch={pitch}
        freeRows={freeRows}
        oneLine={item.oneLine ?? false}
        highlight={task.mark === 1 ? pen?.hex : undefined}
        strike={task.cx}
        fullText={item.truncated ? task.text : undefined}
        interactive={interactive}
        editing={editing}
        keys={keys}
      />
      {number === null && task.mark !== 0 && (
        <PageDrawing>
          <path
            d={taskMarkPath(task.mark, box)}
            fill="none"
            stroke={accent}
            strokeWidth={5.6 * scale}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </PageDrawing>
      )}
      {number !== null && <ProgressNumber percent={number} box={box} accent={accent} />}
    </>
  )
}, sameRow)

/** The layout is made anew with every character; most rows of it come out as they were. */
function sameRow(a: DailyTaskRowProps, b: DailyTaskRowProps): boolean {
  return (Object.keys(a) as (keyof DailyTaskRowProps)[]).every((name) =>
    name === 'item' ? sameItem(a.item, b.item) : a[name] === b[name],
  )
}

function sameItem(a: RowItem, b: RowItem): boolean {
  return (
    a === b ||
    (a.row === b.row &&
      a.fit === b.fit &&
      a.span === b.span &&
      a.oneLine === b.oneLine &&
      a.truncated === b.truncated &&
      a.lines.length === b.lines.length &&
      a.lines.every((line, index) => line === b.lines[index]))
  )
}

/** How far a task got, in place of its mark. */
function ProgressNumber({ percent, box, accent }: { percent: number; box: Rect; accent: string }) {
  const font = currentHandFont()
  const [whole, part] = font.id === 'clean' ? [0.49, 0.62] : [0.55, 0.7]
  const px = box.width * (percent >= 100 ? whole : part) * font.scale
  return (
    <PageDrawing>
      <text
        data-progress-number={percent}
        x={box.x + box.width / 2}
        y={box.y + box.height / 2 + ((font.ascender + font.descender) / 2) * px}
        textAnchor="middle"
        fontFamily={font.stack}
        fontSize={px}
        fill={percent === 0 ? PAPER_INK.faint : accent}
      >
        {percent}
        <tspan fontSize={0.74 * px}>%</tspan>
      </text>
    </PageDrawing>
  )
}

function CategoryTag({ name, top, height, scale }: { name: string; top: number; height: number; scale: number }) {
  const width = P.categoryX - P.left - 12
  const size = 37 * scale
  const px = size * TextFit.oneLineScale(name, size, width, 0.6) * currentHandFont().scale
  return (
    <div
      style={{
        position: 'absolute',
        left: P.left + 6,
        top,
        width,
        ...handStyle(px),
        lineHeight: `${height}px`,
        textAlign: 'center',
        pointerEvents: 'none',
      }}
    >
      {name}
    </div>
  )
}
