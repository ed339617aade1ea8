// How a drag over the week looks: a chip at the pointer, and marks on the day that it would land on.

import { createPortal } from 'react-dom'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import { WEEKLY_GEOMETRY as G } from '../../core/weekly/layout.ts'
import type { DayKey } from '../../core/records/types.ts'
import { currentHandFont, handFontSize } from '../../core/lettering/current-font.ts'
import { useWeekTaskDrag, type WeekTaskDrag } from './drag.ts'

/**
 * Draws a running drag in two places: marks inside the columns concerned, and a chip that follows
 * the pointer. `DropMarks` and `DragChip` both read the one drag behind `useWeekTaskDrag` and draw
 * nothing until it is `shown`. The kind of its `drop` then decides the look: a tint on the target
 * day, a paler one if the drop is blocked, and an insertion mark for a new line within the same
 * day.
 */
export interface DropMarksProps {
  readonly day: DayKey
  readonly lines: number
  /** Of the column. */
  readonly width: number
  readonly accent: string
}

export function DropMarks({ day, lines, width, accent }: DropMarksProps) {
  // A column that is neither the origin nor the target gets null, so it has nothing to draw
  // however the pointer moves.
  const drag = useWeekTaskDrag(({ active }) =>
    active?.shown && (active.day === day || active.target?.day === day) ? active : null,
  )
  if (!drag) return null
  const { drop } = drag
  const tinted = drag.target?.day === day && drop.kind !== 'none'
  const blocked = drop.kind === 'blocked'
  // Only the column that the task comes from has a lifted line. The insertion mark needs it as
  // well, to tell on which side of the aimed line the task goes.
  const lifted = drag.day === day ? liftedLine(drag) : null
  return (
    <div
      data-week-drop={tinted ? 'on' : undefined}
      style={{ position: 'absolute', inset: 0, height: G.taskY(lines) + 4, pointerEvents: 'none' }}
    >
      {tinted && (
        <div
          style={{
            position: 'absolute',
            inset: '2px -6px 4px',
            mixBlendMode: 'multiply',
            borderRadius: 12,
            background: hexWithAlpha(accent, blocked ? 0.05 : 0.11),
            boxShadow: `inset 0 0 0 2px ${hexWithAlpha(accent, blocked ? 0.15 : 0.4)}`,
          }}
        />
      )}
      {lifted !== null && (
        <div
          style={{
            position: 'absolute',
            left: 4,
            right: 4,
            top: G.taskY(lifted) + 2,
            height: 31,
            borderRadius: 6,
            background: hexWithAlpha(PAPER_INK.paper, 0.72),
          }}
        />
      )}
      {drop.kind === 'reorder' && lifted !== null && (
        <InsertionMark line={drop.line} below={drop.line > lifted} width={width} accent={accent} />
      )}
    </div>
  )
}

/** The line on which the dragged task stands. */
function liftedLine({ day, id }: WeekTaskDrag): number | null {
  // The line is read from the drawn row, leaving out copies inside inert parts. If no such row is
  // on the page the answer is null, and both the pale cover and the insertion mark are left out.
  const row = document.querySelector<HTMLElement>(`[data-week-day="${day}"] [data-week-task="${id}"]:not([inert] *)`)
  return row ? Number(row.dataset.weekLine) : null
}

interface InsertionMarkProps {
  readonly line: number
  /** The task goes under that line. */
  readonly below: boolean
  readonly width: number
  readonly accent: string
}

function InsertionMark({ line, below, width, accent }: InsertionMarkProps) {
  const top = G.taskY(line)
  const edge = below ? top + G.taskH : top
  return (
    <svg width={width} height={1} style={{ position: 'absolute', left: 0, top: 0, overflow: 'visible' }}>
      <rect x={6} y={top} width={width - 12} height={G.taskH} rx={6} fill={accent} fillOpacity={0.1} />
      <rect y={edge - 2.5} width={width} height={5} rx={2.5} fill={accent} fillOpacity={0.85} />
      <circle cy={edge} r={5.5} fill={PAPER_INK.paper} stroke={accent} strokeWidth={3} />
    </svg>
  )
}

/**
 * The chip's place is in screen pixels, so it is hung on the body instead of inside the page,
 * whose columns may be drawn at another scale.
 */
export function DragChip() {
  const drag = useWeekTaskDrag(({ active }) => (active?.shown ? active : null))
  if (!drag) return null
  const blocked = drag.drop.kind === 'blocked'
  return createPortal(
    <div
      className="wk-chip"
      data-week-drag-chip=""
      aria-hidden
      style={{
        translate: `${drag.x}px ${drag.y - 18}px`,
        borderColor: blocked ? hexWithAlpha('#8F8B93', 0.5) : hexWithAlpha(PAPER_INK.pen, 0.55),
        opacity: blocked ? 0.75 : 1,
        fontFamily: FONT_STACKS.hand,
        fontSize: handFontSize(19, currentHandFont()),
        color: PAPER_INK.text,
      }}
    >
      {drag.text}
    </div>,
    document.body,
  )
}
