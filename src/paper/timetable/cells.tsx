// The painted cells of a timetable. Each hour is drawn by itself, so a stroke draws only the hours that it changes.

import { memo, useMemo } from 'react'
import { twoDecimals } from '../../core/base/numbers.ts'
import { normaliseHex } from '../../core/page/colours.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { Rect } from '../../core/base/rect.ts'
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
  return runs.map(({ first, last, value }) => {
    const box = {
      x: twoDecimals(first * cellW + style.pad),
      y: twoDecimals((row + style.inset) * rowH),
      width: twoDecimals((last - first + 1) * cellW - 2 * style.pad),
      height: twoDecimals(rowH * (1 - 2 * style.inset)),
    }
    const ink = colours.get(value)!
    return (
      <g key={first} stroke={gatheredInk(ink)} strokeLinecap="round">
        <rect {...box} rx={twoDecimals(style.radius)} fill={ink} fillOpacity={0.86} stroke="none" />
        {penRests.map(({ width, opacity }) => (
          <path key={width} d={endsOf(box, width * rowH)} strokeWidth={width * rowH} strokeOpacity={opacity} />
        ))}
      </g>
    )
  })
})

/** A highlighter rests for a moment where it begins and ends, and leaves more ink there: widths in rows. */
const penRests = [
  { width: 0.13, opacity: 0.1 },
  { width: 0.07, opacity: 0.16 },
]

function endsOf({ x, y, width, height }: Rect, thick: number): string {
  const line = (at: number) => `M${twoDecimals(at)} ${twoDecimals(y + thick / 2)}v${twoDecimals(height - thick)}`
  return line(x + thick / 2) + line(x + width - thick / 2)
}

/** The colour of two layers of the same ink. */
function gatheredInk(hex: string): string {
  const parts = [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16) ** 2 / 255)
  return `rgb(${parts.map(Math.round).join(' ')})`
}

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
