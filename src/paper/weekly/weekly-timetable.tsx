// The timetable inside a day's column. Its cells are too small to tell pens by their colours alone, so the bars carry names.

import { memo } from 'react'
import { PAPER_INK } from '../../core/page/colours.ts'
import { cutToPrintWidth } from '../../core/lettering/print-text.ts'
import { WEEKLY_GEOMETRY as G } from '../../core/weekly/layout.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey } from '../../core/records/types.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { noteSpan } from '../../core/timetable/markers.ts'
import { type PaintedRun, paintedRuns, SLOTS_PER_HOUR } from '../../core/timetable/slots.ts'
import { penNames } from '../../core/weekly/pen-names.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { PaperText } from '../text/paper-text.tsx'
import { useHand } from '../text/use-hand-font.ts'
import { type CellLook, useCellLook } from '../timetable/look.ts'
import { useShownSlots } from '../timetable/stroke-draft.ts'
import { Timetable } from '../timetable/timetable.tsx'

export interface WeeklyTimetableProps {
  readonly day: DayKey
  readonly cellW: number
  readonly accent: string
  readonly interactive: boolean
}

export const WeeklyTimetable = memo(function WeeklyTimetable(props: WeeklyTimetableProps) {
  const { day, cellW, accent, interactive } = props
  useFontsVersion()
  const look = useCellLook(cellW, G.rowH, accent)
  return (
    <div style={{ position: 'absolute', left: G.cellsX, top: G.ttTop }}>
      <Timetable day={day} page="weekly" look={look} interactive={interactive} noteSize={noteSize}>
        <PenNames day={day} look={look} />
      </Timetable>
    </div>
  )
})

const nameSize = Math.round(G.rowH * 4.6) / 10
const noteSize = G.rowH * 0.74
const inset = 3
/** Between a note and the pen's name behind it, which would else read as one word. */
const afterNote = 0.7 * noteSize

function PenNames({ day, look: { cellW, rowH, style, clock } }: { day: DayKey; look: CellLook }) {
  const hand = useHand()
  const slots = useShownSlots(day)
  const notes = usePlannerStore((planner) => planner.day(day).notes)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const names = new Map(pens.map(({ id, name }) => [id, name]))
  const written = notes.flatMap((note) => {
    if (note.kind !== 'text' || !note.text) return []
    const slot = clock.displaySlot(noteSpan(note)[0])
    const x = (slot % SLOTS_PER_HOUR) * cellW + style.noteX
    return [{ row: Math.floor(slot / SLOTS_PER_HOUR), x, end: x + TextFit.width(note.text, noteSize, hand.id) }]
  })

  const place = ({ row, first, last, value }: PaintedRun) => {
    const end = (last + 1) * cellW - style.pad
    const left = first * cellW + style.pad
    // A note may lie over the bar: the name follows it.
    const covered = written.filter((note) => note.row === row && note.x < end && note.end > left)
    const x = Math.max(left, ...covered.map((note) => note.end + afterNote)) + inset
    const text = cutToPrintWidth(names.get(value) ?? '', end - inset - x, nameSize)
    return text === null ? null : { row, x, text }
  }
  return penNames(
    paintedRuns(clock.toDisplay(slots), (pen) => names.has(pen)),
    place,
  ).map(({ row, x, text }) => (
    <PaperText
      key={`${row} ${x}`}
      x={x}
      y={(row + 0.5) * rowH}
      role="print"
      size={nameSize}
      weight={600}
      fill={PAPER_INK.text}
      opacity={0.78}
    >
      {text}
    </PaperText>
  ))
}
