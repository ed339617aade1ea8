// Placed markers: a round badge with an arrow to its end, and the frame around the cells of a sleep.

import { memo } from 'react'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import type { SlotRange } from '../../core/timetable/clock.ts'
import type { MarkerCatalog } from '../../core/timetable/marker-catalog.ts'
import {
  BUILT_IN_MARKER_PARTS,
  isMarkerIcon,
  MARKER_ICONS,
  PICTURE_SIZE,
  type PicturePart,
} from '../../core/timetable/marker-pictures.ts'
import {
  type GridPoint,
  markerSpanPath,
  type RowStretch,
  sleepFrameGeometry,
  sleepFramePaths,
} from '../../core/timetable/marker-shapes.ts'
import { isBuiltInMarker, markerKindOfNote, noteSpan } from '../../core/timetable/markers.ts'
import { SLOTS_PER_HOUR } from '../../core/timetable/slots.ts'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { usePaperColour } from '../frame/page-context.ts'
import type { CellLook } from './look.ts'

/** A marker that nobody knows any more looks like a meal. */
function pictureOf(catalog: MarkerCatalog, key: string): readonly PicturePart[] {
  // Built-in keys are looked up first, so an entry of the catalogue cannot change their picture.
  if (isBuiltInMarker(key)) return BUILT_IN_MARKER_PARTS[key]
  const icon = catalog.find((entry) => entry.key === key)?.icon
  return isMarkerIcon(icon) ? MARKER_ICONS[icon].parts : BUILT_IN_MARKER_PARTS.meal
}

interface MarkerGlyphProps {
  readonly marker: string
  readonly x: number
  readonly y: number
  readonly size: number
  readonly colour: string
}

/** The picture of a marker in a square; goes into a drawing. */
export function MarkerGlyph({ marker, x, y, size, colour }: MarkerGlyphProps) {
  // Read through a hook, so the picture is drawn again when the catalogue changes. The place is
  // applied before the scale, which leaves x and y in the units of the caller.
  const parts = pictureOf(useMarkerCatalog(), marker)
  return (
    <g transform={`translate(${x} ${y}) scale(${size / PICTURE_SIZE})`}>
      <MarkerParts parts={parts} colour={colour} />
    </g>
  )
}

/**
 * A part with a stroke width is drawn as a line, one without as a filled shape. The width is in
 * units of the picture and grows with it. The path serves as key, so no two parts of a picture may
 * share one.
 */
export const MarkerParts = ({ parts, colour }: { parts: readonly PicturePart[]; colour: string }) => (
  <g fill="none" strokeLinecap="round" strokeLinejoin="round">
    {parts.map(({ d, stroke }) =>
      stroke ? <path key={d} d={d} stroke={colour} strokeWidth={stroke} /> : <path key={d} d={d} fill={colour} />,
    )}
  </g>
)

/**
 * The disc is filled with the colour of the paper to cover the lines that pass beneath it. Its
 * outline lies half outside the radius, so the line width is taken off first: an icon of 20 with a
 * line of 2 has a radius of 9 and still measures 20 across.
 */
export function MarkerBadge({ marker, at: [x, y], look }: { marker: string; at: GridPoint; look: CellLook }) {
  const { icon, lineWidth } = look.style
  const glyph = icon * 0.56
  return (
    <>
      <circle
        cx={x}
        cy={y}
        r={(icon - lineWidth) / 2}
        fill={usePaperColour()}
        stroke={look.accent}
        strokeWidth={lineWidth}
      />
      <MarkerGlyph marker={marker} x={x - glyph / 2} y={y - glyph / 2} size={glyph} colour={look.accent} />
    </>
  )
}

interface SleepFrameProps {
  readonly span: SlotRange
  readonly look: CellLook
  /** While the span is still being dragged. */
  readonly preview?: boolean
}

/**
 * The geometry comes from the span as the clock shows it, in cells, and is scaled to the cell size
 * here. A finished frame has its solid parts drawn through and its open parts dashed. A preview is
 * dashed all round as one path, a little fainter and without a badge.
 */
export const SleepFrame = memo(function SleepFrame({ span, look, preview = false }: SleepFrameProps) {
  const { cellW, rowH, style, accent, clock } = look
  const geometry = sleepFrameGeometry(span, clock)
  const { solid, open } = sleepFramePaths(geometry, look, style)
  const { lineWidth, pad } = style
  // The round caps lengthen each dash by a line width and shorten the gap as much. With a pad of 1
  // and a line of 2, dashes of 3.2 and gaps of 4.4 look like 5.2 and 2.4, so the gaps stay open on
  // thick lines too.
  const dashes = `${Math.max(2 * pad, 1.6 * lineWidth)} ${Math.max(2.5 * pad, 2.2 * lineWidth)}`
  const [x, y] = geometry.pillow
  return (
    <>
      <g
        fill="none"
        stroke={accent}
        strokeWidth={lineWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
        opacity={preview ? 0.8 : undefined}
      >
        {solid && !preview && <path d={solid} />}
        {(open || preview) && <path d={preview ? solid + open : open} strokeDasharray={dashes} />}
      </g>
      {!preview && <MarkerBadge marker="sleep" at={[x * cellW, y * rowH]} look={look} />}
    </>
  )
})

/** Where the badge of a marker stands. */
export function markerCenter(note: DayNote, { cellW, rowH, clock }: CellLook): GridPoint {
  const span = noteSpan(note)
  if (markerKindOfNote(note) === 'sleep') {
    const [x, y] = sleepFrameGeometry(span, clock).pillow
    return [x * cellW, y * rowH]
  }
  // The middle of the first cell as it is shown: slot 21 is the fourth cell of the fourth row, so
  // 3.5 cells across and 3.5 rows down.
  const slot = clock.displaySlot(span[0])
  return [((slot % SLOTS_PER_HOUR) + 0.5) * cellW, (Math.trunc(slot / SLOTS_PER_HOUR) + 0.5) * rowH]
}

/** Where the badges stand: the line of another marker does not run through them. */
function badgeStretches(notes: readonly DayNote[], look: CellLook): RowStretch[] {
  // More than half the icon, so that a line stops a little before the badge: 12.4 units from the
  // centre of an icon of 20, whose edge is at 10.
  const reach = 0.62 * look.style.icon
  return notes
    .filter((note) => markerKindOfNote(note) !== null)
    .map((note) => markerCenter(note, look))
    .map(([x, y]) => ({ row: Math.floor(y / look.rowH), x: x - reach, end: x + reach }))
}

export interface PlacedMarkersProps {
  readonly day: DayKey
  readonly notes: readonly DayNote[]
  readonly look: CellLook
  /** Their lines are broken off there. */
  readonly words: readonly RowStretch[]
}

/**
 * Gathers the words and the badges of all markers first, those of sleeps included, and then draws
 * each line around them. The badges come from markerCenter both here and in the gaps, so the two
 * cannot drift apart. Being memoised, it is spared a new drawing only if notes, look and words are
 * the same objects as before.
 */
export const PlacedMarkers = memo(function PlacedMarkers({ notes, look, words }: Omit<PlacedMarkersProps, 'day'>) {
  const inTheWay = [...words, ...badgeStretches(notes, look)]
  return notes.map((note) => {
    const marker = markerKindOfNote(note)
    if (marker === null) return null
    if (marker === 'sleep') return <SleepFrame key={note.id} span={noteSpan(note)} look={look} />
    // A marker without a line is left with its badge alone, and its hooks are dropped as well.
    const { line, hooks } = markerSpanPath(noteSpan(note), look, look.style, look.clock, inTheWay)
    return (
      <g key={note.id} fill="none" strokeLinecap="round" strokeLinejoin="round">
        {line && <path d={line + hooks} stroke={look.accent} strokeWidth={look.style.lineWidth} />}
        <MarkerBadge marker={marker} at={markerCenter(note, look)} look={look} />
      </g>
    )
  })
})
