// The timetable inside a day's column. Its cells are too small to tell pens by their colours alone, so the bars carry names.

import { memo } from 'react'
import { PAPER_INK } from '../../core/page/colours.ts'
import { cutToPrintWidth } from '../../core/lettering/print-text.ts'
import { WEEKLY_GEOMETRY as G } from '../../core/weekly/layout.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey } from '../../core/records/types.ts'
import { freeStretches, markerEnds, type RowStretch } from '../../core/timetable/marker-shapes.ts'
import { markerKindOfNote, noteSpan } from '../../core/timetable/markers.ts'
import { type PaintedRun, paintedRuns } from '../../core/timetable/slots.ts'
import { penNames } from '../../core/weekly/pen-names.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { PaperText } from '../text/paper-text.tsx'
import { measureText } from '../text/role-text.ts'
import { useCellLook } from '../timetable/look.ts'
import { PlacedMarkers, type PlacedMarkersProps } from '../timetable/markers.tsx'
import { useShownSlots } from '../timetable/stroke-draft.ts'
import { Timetable } from '../timetable/timetable.tsx'

/**
 * `cellW` is the width of one cell; the height of a row is the same for the whole week.
 */
export interface WeeklyTimetableProps {
  readonly day: DayKey
  readonly cellW: number
  readonly accent: string
  readonly interactive: boolean
}

/**
 * Places the shared timetable in the column and hands it `NamedBars` to draw the markers, which is
 * how the names get in.
 */
export const WeeklyTimetable = memo(function WeeklyTimetable(props: WeeklyTimetableProps) {
  const { day, cellW, accent, interactive } = props
  useFontsVersion()
  const look = useCellLook(cellW, G.rowH, accent, G.pad - 2)
  return (
    <div style={{ position: 'absolute', left: G.cellsX, top: G.ttTop }}>
      <Timetable {...{ day, look, interactive, noteSize }} page="weekly" Markers={NamedBars} />
    </div>
  )
})

/**
 * 0.46 of a row's height, rounded to a tenth: a row of 17 would give 78.2, then 78, then 7.8.
 */
const nameSize = Math.round(G.rowH * 4.6) / 10
const noteSize = G.rowH * 0.74
/**
 * Free room on each side of a name, inside its stretch.
 */
const inset = 3
/** Between a note and a pen's name, which would else read as one word. */
const besideNote = 0.7 * noteSize

/** The names of the pens, and the markers around them. */
function NamedBars({ day, notes, look, words }: PlacedMarkersProps) {
  const { cellW, rowH, style, clock } = look
  const slots = useShownSlots(day)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const byId = new Map(pens.map(({ id, name }) => [id, name]))
  // Stretches that a name must keep clear of: the words of notes, widened on both sides, and the
  // ends of markers. A note that is no marker adds nothing here.
  const taken = [
    ...words.map(({ row, x, end }) => ({ row, x: x - besideNote, end: end + besideNote })),
    ...notes.flatMap((note) => {
      const marker = markerKindOfNote(note)
      return marker === null ? [] : markerEnds(noteSpan(note), marker === 'sleep', look, style, clock)
    }),
  ]

  /** In the first free part of the bar that holds the whole name. Only a bar of its own shows a name that is cut. */
  const place = ({ row, first, last, value }: PaintedRun) => {
    // `last` is the last painted cell itself, hence the 1. Cells 2 to 4 of width 10 with a pad of
    // 1 give a bar from 21 to 49.
    const bar = { row, x: first * cellW + style.pad, end: (last + 1) * cellW - style.pad }
    const name = byId.get(value) ?? ''
    const roomOf = ({ x, end }: RowStretch) => end - x - 2 * inset
    const textIn = (part: RowStretch) => cutToPrintWidth(name, roomOf(part), nameSize)
    const free = freeStretches(bar, taken)
    // Also true when nothing is free: `free[0]` is then undefined and differs from the bar's
    // start, so its end is not read.
    const isShared = free[0]?.x !== bar.x || free[0].end !== bar.end
    // With free parts of 20 and 60 and a name 40 wide, the second part is taken. If neither held
    // it, a shared bar would stay without a name, while an undivided one shows as much as fits.
    const part = free.find((each) => textIn(each) === name.trim()) ?? (isShared ? undefined : free[0])
    const text = part ? textIn(part) : null
    return text === null ? null : { row, x: part!.x + inset, text }
  }
  // Works on the slots as the clock displays them, so that rows and cells match the drawn ones.
  // Runs of pens that no longer exist are passed over.
  const names = penNames(
    paintedRuns(clock.toDisplay(slots), (pen) => byId.has(pen)),
    place,
  )
  // The names turned back into taken stretches, with the inset on both sides. They join the words
  // handed to the markers, which are thus laid out around both.
  const written = names.map(({ row, x, text }) => {
    return { row, x: x - inset, end: x + measureText(text, 'print', nameSize, 600) + inset }
  })
  return (
    <>
      {names.map(({ row, x, text }) => (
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
      ))}
      <PlacedMarkers notes={notes} look={look} words={[...words, ...written]} />
    </>
  )
}
