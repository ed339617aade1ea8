// The painted cells of a timetable. Each hour is drawn by itself, so a stroke draws only the hours that it changes.

import { memo, useMemo } from 'react'
import { normaliseHex } from '../../core/page/ink.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { Category, DayKey } from '../../core/records/types.ts'
import type { SlotRange } from '../../core/timetable/clock.ts'
import { pendingSpanPath } from '../../core/timetable/marker-shapes.ts'
import { paintedRuns, SLOTS_PER_HOUR } from '../../core/timetable/slots.ts'
import { markerStroke } from '../../core/timetable/strokes.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import type { CellLook } from './look.ts'
import { SleepFrame } from './markers.tsx'
import { useShownSlots, useStrokeOver } from './stroke-draft.ts'

/** The colours of everything that may be painted with, by pen. */
const colourMap = (pens: readonly Category[]): ReadonlyMap<number, string> =>
  new Map(pens.map((pen) => [pen.id, normaliseHex(pen.hex)]))

export function PaintedCells({ day, look }: { day: DayKey; look: CellLook }) {
  const slots = useShownSlots(day)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const colours = useMemo(() => colourMap(pens), [pens])
  const shown = look.clock.toDisplay(slots)
  return Array.from({ length: 24 }, (_, row) => (
    <CellRow
      key={row}
      row={row}
      cells={shown.slice(row * SLOTS_PER_HOUR, (row + 1) * SLOTS_PER_HOUR).join()}
      colours={colours}
      look={look}
    />
  ))
}

interface CellRowProps {
  readonly row: number
  /** The pens of its cells, joined: equal rows are not drawn again. */
  readonly cells: string
  readonly colours: ReadonlyMap<number, string>
  readonly look: CellLook
}

const CellRow = memo(function CellRow({ row, cells, colours, look: { cellW, rowH, style } }: CellRowProps) {
  const runs = paintedRuns(cells.split(',').map(Number), (pen) => colours.has(pen))
  return runs.map(({ first, last, value }) => (
    <rect
      key={first}
      x={twoDecimals(first * cellW + style.pad)}
      y={twoDecimals((row + style.inset) * rowH)}
      width={twoDecimals((last - first + 1) * cellW - 2 * style.pad)}
      height={twoDecimals(rowH * (1 - 2 * style.inset))}
      rx={twoDecimals(style.radius)}
      fill={colours.get(value)}
      fillOpacity={0.86}
    />
  ))
})

const twoDecimals = (value: number) => Math.round(value * 100) / 100

/** What a stroke of the text tool or of a marker will cover. */
export function PendingSpan({ day, look }: { day: DayKey; look: CellLook }) {
  const stroke = useStrokeOver(day)
  if (!stroke || (stroke.word !== 'note' && stroke.word !== 'meal')) return null
  const { span, carry } = markerStroke(stroke)
  const spans: SlotRange[] = carry && stroke.word === 'meal' ? [span, carry] : [span]
  const { style, accent, clock } = look
  return spans.map((range) =>
    stroke.word === 'meal' && stroke.marker === 'sleep' ? (
      <SleepFrame key={range[0]} span={range} look={look} preview />
    ) : (
      <path
        key={range[0]}
        d={pendingSpanPath(range, look, style, clock)}
        stroke={accent}
        strokeOpacity={0.8}
        strokeWidth={style.pendingWidth}
        strokeLinecap="round"
        strokeDasharray={`${style.pendingDash} ${style.pendingDash}`}
        fill="none"
      />
    ),
  )
}
