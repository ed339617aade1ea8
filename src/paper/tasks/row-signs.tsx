// Small signs beside a task's text: it repeats, it has details, it will ring. Only the first is part of every picture of the page.
import { memo } from 'react'
import { type DailyFace, DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { DayKey, Task } from '../../core/records/types.ts'
import { detailText, taskText } from '../../core/tasks/menu-texts.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { featureOn } from '../../store/shared/features.ts'
import { CalendarTaskLabel } from '../calendar-link/label.tsx'
import { ReminderBell } from '../reminders/bell.tsx'
import { BEGINS_WRITING } from '../../ui/input/press.ts'
import { openTaskDetails } from './details.ts'
import { useBellPlace } from './sharing/link-dots.tsx'

/**
 * Left, top and side length of a square sign, written straight into CSS positions.
 */
interface SignPlace {
  readonly x: number
  readonly y: number
  readonly size: number
}

/**
 * `top` is where the task's first row begins and `pitch` the height of a row. Offsets in the
 * corner are multiplied by `scale`, so the signs keep their proportions when the letters shrink.
 */
interface RowSignsProps {
  readonly day: DayKey
  readonly task: Task
  readonly top: number
  readonly pitch: number
  readonly scale: number
  readonly face: DailyFace
  readonly repeats: boolean
}

/** Below the name of the highlighter, where the icon of a repeating task stands. */
export const rowCorner = (top: number, pitch: number, scale: number): SignPlace => ({
  x: P.categoryX - 18 * scale,
  y: top + pitch - 17 * scale,
  size: 14 * scale,
})

/**
 * Memoised: it is drawn again when a prop changes identity, or a hook inside it reports a change.
 * A changed task therefore has to arrive as a new object.
 */
export const RowSigns = memo(function RowSigns({ day, task, top, pitch, scale, face, repeats }: RowSignsProps) {
  // With `top` 100, `pitch` 40 and `scale` 1 the sign's top is 123 and its foot 137, three above
  // the row's end at 140.
  const place = rowCorner(top, pitch, scale)
  // Called even for a task without a reminder, because a hook must not depend on a condition.
  const bell = useBellPlace(day, task.id, { pitch, dot: 9 * scale, size: 20 * scale })
  // The detail mark gives its own `x` after the spread, which overrides the corner's. Beside a
  // repeat icon it moves 17 to the left at scale 1: 14 for the icon and 3 for the gap. The bell is
  // placed from its right edge, so a smaller one still ends at the same point.
  return (
    <>
      {task.dt && <TaskDetailMark {...place} x={repeats ? place.x - 17 * scale : place.x} day={day} id={task.id} />}
      {task.cl && (
        <CalendarTaskLabel
          task={task}
          x={P.left + 6}
          y={top + 3 * scale}
          width={P.categoryX - P.left - 12}
          fontSize={15 * scale}
          align="left"
        />
      )}
      {task.rm && (
        <ReminderBell
          task={task}
          x={P.taskTextX + P.taskTextWidthFor(face) + 11 - bell.size}
          y={top + bell.top}
          size={bell.size}
        />
      )}
    </>
  )
})

/**
 * Shared by both drawings below; stroke width and opacity are added where it is spread.
 */
const pen = { fill: 'none', stroke: PAPER_INK.text, strokeLinecap: 'round', strokeLinejoin: 'round' } as const

/** Of the task with that edit key. */
export function RepeatIcon({ x, y, size, of }: SignPlace & { of: string }) {
  // One text serves both the label and the tooltip. The picture ignores the pointer, so a press on
  // it reaches what lies beneath.
  const label = taskText('repeating')
  return (
    <svg
      viewBox="0 0 20 20"
      width={size}
      height={size}
      role="img"
      aria-label={label}
      data-repeat-for={of}
      style={{ position: 'absolute', left: x, top: y, pointerEvents: 'none' }}
    >
      <title>{label}</title>
      <path d="M16.5 10A6.5 6.5 0 1 1 10 3.5M7.4 1.1L10 3.5L7.4 5.9" {...pen} strokeWidth={1.7} opacity={0.4} />
    </svg>
  )
}

export function TaskDetailMark({ x, y, size, day, id }: SignPlace & { day: DayKey; id: string }) {
  const planner = usePlanner()
  // Stands after the hook, so that the hook is called whether the feature is on or off.
  if (!featureOn('taskDetail')) return null
  const name = detailText('mark')
  // Left out of the Tab order. The pointer press stops here, so handlers further up do not take it
  // as a press on the row. The drawing is a fifth larger than the button: at size 14 it measures
  // 16.8, spread evenly over the edges.
  return (
    <button
      type="button"
      className="tk-detail"
      title={name}
      aria-label={name}
      data-task-detail-mark=""
      tabIndex={-1}
      onPointerDown={(event) => event.stopPropagation()}
      {...BEGINS_WRITING}
      onClick={() => openTaskDetails(planner, day, id)}
      style={{ left: x, top: y, width: size, height: size }}
    >
      <svg viewBox="0 0 20 20" style={{ position: 'absolute', inset: '-10%', width: '120%', height: '120%' }}>
        <path d="M2.5 4.5H17.5M2.5 10H17.5M2.5 15.5H12.5" {...pen} strokeWidth={2.6} opacity={0.6} />
      </svg>
    </button>
  )
}
