// Under a row that is being moved: its card, and the place where it would drop.
import { LEDGER_LAYOUT } from '../../../core/ledger/layout.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { useRowReorder } from '../../gestures/row-reorder.ts'
import type { InsertProps } from '../../inserts/shown-insert.ts'

const { left, right, day } = LEDGER_LAYOUT

/**
 * Draws only while a row of this very page is lifted; a drag on another page gives null. The
 * drawing holds a tinted target row, a bar at the edge where the row would go in, and the card,
 * which lies at the row's old place plus the distance dy it has been dragged.
 */
export function DragUnderlay({ page: { pageId, accent } }: InsertProps) {
  const lifted = useRowReorder()
  if (lifted?.page !== pageId) return null
  const { part, row, to, dy, pitch } = lifted
  // The regular payments start at their own top and end at their own right edge. Any other part is
  // taken to be the table, which reaches the right margin.
  const [top, width] = part === 'reg' ? [day.regular.top, day.regular.x1 - left] : [day.table.top, right - left]
  const target = top + to * pitch
  // A row moved down lands after the target, one moved up lands before it. With a pitch of 50,
  // moving row 2 to 4 puts the tint at top + 200 and the bar at top + 250, while moving it to 1
  // puts both at top + 50.
  const edge = to > row ? target + pitch : target
  return (
    <PageDrawing>
      <g data-ledger-drag={`${part}:${row}>${to}`} fill={accent}>
        <rect x={left} y={target} width={width} height={pitch} rx={8} opacity={0.08} />
        <rect x={left - 4} y={edge - 2.5} width={width + 8} height={5} rx={2.5} opacity={0.85} />
        <rect
          x={left - 8}
          y={top + row * pitch + dy}
          width={width + 16}
          height={pitch}
          rx={10}
          fill={PAPER_INK.paper}
          fillOpacity={0.96}
          stroke={accent}
          strokeOpacity={0.35}
          strokeWidth={1.5}
          style={{ filter: 'drop-shadow(0 6px 7px rgba(0, 0, 0, 0.18))' }}
        />
      </g>
    </PageDrawing>
  )
}
