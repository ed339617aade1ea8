// How a drag looks: the lifted rows follow the pointer, the others make room.
import { type ComponentProps, memo } from 'react'
import { DailyPageGeometry as P } from '../../../core/daily/layout.ts'
import { hexWithAlpha, PAPER_INK } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { usePlanner, type PlannerStore } from '../../../store/planner-store.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { type TaskDrag, useTaskDrag } from './drag.ts'

/**
 * Draws a running drag from the shared drag store, and only once it is visible and belongs to this
 * day and planner. Each wrapped row is shifted from its resting place: dragged rows by the
 * pointer's distance, the others by whole rows to where the current slot puts them. A separate
 * drawing marks the target place and the slip under the dragged rows. The slip lies on layer 3 and
 * the lifted rows on layer 4, so their text stays above it.
 */
function shownDrag(drag: TaskDrag | null, planner: PlannerStore, day: DayKey): TaskDrag | null {
  return drag?.shown && drag.day === day && drag.planner === planner ? drag : null
}

/** How far a task's row is from its place. */
export function reorderOffset({ plan, slot, pitch, dy }: TaskDrag, id: string): number {
  // All dragged rows share one distance, so a group keeps its spacing.
  if (plan.ids.includes(id)) return dy
  const cell = plan.cells.find(({ task }) => task === id)
  const rows = plan.slots[slot]?.rows
  // With a pitch of 40, a task resting on row 3 that the slot puts on row 2 gets (2 - 3) * 40 =
  // -40 and slides up. A task that the slot does not list stays at 0.
  return cell && rows && Object.hasOwn(rows, id) ? (rows[id]! - cell.row) * pitch : 0
}

/**
 * `id` is the task's and is not passed on to the element; `style` is left out because the lift
 * sets it itself.
 */
interface TaskLiftProps extends Omit<ComponentProps<'div'>, 'id' | 'style'> {
  readonly day: DayKey
  readonly id: string
}

export function TaskLift({ day, id, ...rest }: TaskLiftProps) {
  const planner = usePlanner()
  // Null means no drag here, while 0 is a row that keeps its place during one and still gets the
  // positioned wrapper.
  const offset = useTaskDrag(({ active }) => {
    const drag = shownDrag(active, planner, day)
    return drag && reorderOffset(drag, id)
  })
  // Does not check day or planner itself; it is used only below the null check, where the drag is
  // known to be this page's.
  const lifted = useTaskDrag(({ active }) => active?.plan.ids.includes(id) ?? false)
  // At rest the wrapper makes no box of its own. It is a `div` in both cases, so the children stay
  // mounted when a drag starts or ends.
  if (offset === null) return <div style={{ display: 'contents' }} {...rest} />
  return (
    <div
      {...rest}
      style={{
        position: 'absolute',
        left: 0,
        top: 0,
        transform: `translateY(${offset}px)`,
        ...(lifted ? { zIndex: 4, pointerEvents: 'none' } : { transition: 'transform 0.16s ease-out' }),
      }}
    />
  )
}

/** The place that the dragged rows will take, and the slip of paper that they lie on. */
export const TaskReorderLift = memo(function TaskReorderLift({ day, accent }: { day: DayKey; accent: string }) {
  const planner = usePlanner()
  const drag = useTaskDrag(({ active }) => shownDrag(active, planner, day))
  if (!drag) return null
  const { plan, slot, pitch, dy } = drag
  // The target jumps from slot to slot with `slot`, whereas the slip below starts from `startRow`
  // and glides with `dy`.
  const top = P.gridTop + plan.slots[slot]!.row * pitch
  const height = plan.height * pitch
  const width = P.leftEnd - P.left
  return (
    <PageDrawing style={{ zIndex: 3 }}>
      <rect x={P.left} y={top} width={width} height={height} rx={8} fill={accent} fillOpacity={0.08} />
      <rect x={P.left - 4} y={top - 2.5} width={width + 8} height={5} rx={2.5} fill={accent} fillOpacity={0.85} />
      <circle cx={P.left - 4} cy={top} r={9} fill={PAPER_INK.paper} stroke={accent} strokeWidth={3} />
      <rect
        x={P.left - 8}
        y={P.gridTop + plan.startRow * pitch + dy}
        width={width + 16}
        height={height}
        rx={10}
        fill={hexWithAlpha(PAPER_INK.paper, 0.96)}
        stroke={accent}
        strokeOpacity={0.35}
        strokeWidth={1.5}
        style={{ filter: 'drop-shadow(0 6px 14px rgba(60, 51, 87, 0.18))' }}
      />
    </PageDrawing>
  )
})
