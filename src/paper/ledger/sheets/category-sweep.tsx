// With a category in hand, a press or a sweep down the category column files rows under it.
import { type PointerEvent, useState } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import { categoryColourOf, penHex } from '../../../core/ledger/categories.ts'
import { LEDGER_COLUMNS, LEDGER_LAYOUT } from '../../../core/ledger/layout.ts'
import { SHEET_ROWS } from '../../../core/ledger/rows.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { useLedgerTools } from '../../../ui/state/ledger-tools.ts'
import { rectStyle } from '../../frame/page-drawing.tsx'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { tellIfMonthFull } from '../../inserts/writing.ts'
import { useLedgerMoney } from '../use-ledger.ts'
import { countTo } from '../writing.tsx'

/**
 * Lays a transparent strip over the category column and turns pointer positions on it into a span
 * of row numbers. Pressing starts the span, moving widens it and tints the rows it covers, and
 * releasing hands all its rows to the planner in one call. Until then the span lives only in
 * component state, so a cancelled pointer leaves the ledger untouched.
 */
const { top, close, pitch } = LEDGER_LAYOUT.day.table
const column = rectXYWH(LEDGER_COLUMNS.cat, top, LEDGER_COLUMNS.amount - LEDGER_COLUMNS.cat, close - top)

export function CategorySweep({ page }: InsertProps) {
  // Picking up another category changes the key as well, so a span begun for one name is never
  // filed under the next.
  const name = useLedgerTools(({ tool }) => (tool?.kind === 'cat' ? tool.name : null))
  // Putting the category away drops a sweep that is under way.
  return name !== null && <Sweep key={name} page={page} name={name} />
}

function Sweep({ page, name }: InsertProps & { readonly name: string }) {
  const { categories } = useLedgerMoney()
  /** A quick pointer skips rows, so a sweep is all that lies between its ends. */
  const [span, setSpan] = useState<readonly [first: number, last: number] | null>(null)
  const spanWith = (event: PointerEvent) => {
    // A pointer above or below the table counts as the first or last row.
    const row = clamp(Math.floor((page.pointOf(event).y - top) / pitch), 0, SHEET_ROWS - 1)
    // The span only grows: from row 4 down to 7 and back to 5 it stays 4 to 7.
    return [Math.min(row, span?.[0] ?? row), Math.max(row, span?.[1] ?? row)] as const
  }
  // Both ends are included: [2, 4] counts 0 to 4 and drops the first two, leaving 2, 3 and 4.
  const rowsOf = ([first, last]: readonly [number, number]) => countTo(last + 1).slice(first)
  const reach = (event: PointerEvent) => {
    const next = spanWith(event)
    // Moves within the same span stop here, so the tick is felt only when the span changes.
    if (next[0] === span?.[0] && next[1] === span[1]) return
    hapticFeedback.tick()
    setSpan(next)
  }
  return (
    <div
      data-ledger-paint={`cat:${name}`}
      data-no-camera=""
      // Over the field of a cell that is being written.
      style={{ ...rectStyle(column), zIndex: 6, cursor: 'crosshair', touchAction: 'none' }}
      onPointerDown={(event) => {
        if (event.button !== 0) return
        event.stopPropagation()
        // Captured, the pointer keeps reporting here after it leaves the column.
        event.currentTarget.setPointerCapture(event.pointerId)
        endEdit()
        reach(event)
      }}
      onPointerMove={(event) => span && reach(event)}
      onPointerUp={(event) => {
        // A button that began no sweep also ends here, with no span.
        if (!span) return
        const { planner, bookId, pageId, where } = page
        // The release point is counted too, as the last move may have fallen short of it.
        const rows = rowsOf(spanWith(event))
        setSpan(null)
        tellIfMonthFull(planner.inserts.paintLedgerRows(bookId, where().ref, rows, 'cat', name, { id: pageId }))
      }}
      onPointerCancel={() => setSpan(null)}
    >
      {span &&
        rowsOf(span).map((row) => (
          <div
            key={row}
            style={{
              ...rectStyle(rectXYWH(0, row * pitch + 2, column.width, pitch - 4)),
              borderRadius: 8,
              background: `${penHex(categoryColourOf(categories, name))}22`,
            }}
          />
        ))}
    </div>
  )
}
