// What is written on the timetable of a time log's day, in its week or under another form of the page, at its time in the strip. It is only
// read here: the strip is for painting.

import { memo } from 'react'
import { TIME_LOG_LAYOUT } from '../../../core/daily/layout.ts'
import { SLOT_COUNT } from '../../../core/records/day.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { markerKindOfNote, noteSpan } from '../../../core/timetable/markers.ts'
import { fitWords, noteLineFitter } from '../../../core/timetable/notes.ts'
import { SLOTS_PER_HOUR } from '../../../core/timetable/slots.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { useHand } from '../../text/use-hand-font.ts'
import { useCellLook } from '../look.ts'
import { MarkerBadge } from '../markers.tsx'
import { timetableNoteFontSize, useTimetableNoteSettings } from '../note-settings.ts'
import { wordsStyle } from '../notes.tsx'

/**
 * Everything below counts in the units of the page layout, not in screen pixels.
 */
const { x0, x1, y0, y1 } = TIME_LOG_LAYOUT.strip
const width = x1 - x0
const height = y1 - y0
/**
 * One slot of ten minutes. All heights here are multiples of it, so notes line up with the painted
 * bands.
 */
const cell = height / SLOT_COUNT
const badgeWidth = 34
const lineHeight = 4 * cell

export const StripNotes = memo(function StripNotes({ day, accent }: { day: DayKey; accent: string }) {
  const notes = usePlannerStore((planner) => planner.day(day).notes)
  const { size: chosen } = useTimetableNoteSettings()
  const hand = useHand()
  const look = useCellLook(badgeWidth, lineHeight, accent)
  useFontsVersion()
  const { clock, style } = look
  // The clock decides where a stored slot is shown, so the order has to come from the shown slot.
  // The pass over the starts below relies on it.
  const placed = notes
    .map((note) => ({
      ...note,
      pieces: clock.displayPieces(noteSpan(note)),
      from: clock.displaySlot(noteSpan(note)[0]),
    }))
    .toSorted((a, b) => a.from - b.from)
  const markers = placed.filter((note) => markerKindOfNote(note) !== null)
  const texts = placed.filter(({ kind, text }) => kind === 'text' && text)
  // Two may begin in one cell, on two devices.
  const starts = texts.reduce<number[]>((all, { from }) => {
    // Compares with the start given last, not with the note's own slot, so a push is handed on:
    // notes at 21, 21 and 22 stand at 21, 23 and 25. The -1 lets a first note stand at slot 0.
    const last = all.at(-1) ?? -1
    return [...all, from > last ? from : last + 2]
  }, [])
  // The end of the strip counts as a beginning too, so a note at 142 with nothing after it gets
  // two cells of room.
  const begins = [...starts, ...markers.map(({ from }) => from), SLOT_COUNT]
  // Lines and badges share this axis. A badge is also held back from the bottom edge, so one in
  // the last cells stays whole.
  const middle = badgeWidth / 2
  return (
    <div style={{ position: 'absolute', right: 0, top: 0, width, height }}>
      <svg width={width} height={height} style={{ position: 'absolute', inset: 0 }}>
        {markers.map((note) => (
          <g key={note.id}>
            {note.pieces.map(([first, last]) => (
              <path
                key={first}
                d={`M${middle} ${first * cell}V${(last + 1) * cell}`}
                stroke={accent}
                strokeWidth={style.lineWidth}
              />
            ))}
            <MarkerBadge
              marker={markerKindOfNote(note)!}
              at={[middle, Math.min(note.from * cell, height - style.icon) + style.icon / 2]}
              look={look}
            />
          </g>
        ))}
      </svg>
      {texts.map(({ id, text }, index) => {
        const start = starts[index]!
        // The room reaches to the next beginning, at most an hour: starts 18, 21 and 23 get 3, 2
        // and 6 cells. The strict comparison skips a marker in the same cell, which would
        // otherwise leave no room at all.
        const room =
          Math.min(...begins.filter((other) => other > start).map((other) => other - start), SLOTS_PER_HOUR) * cell
        const size = Math.min(timetableNoteFontSize(lineHeight, chosen), room)
        // Such words share their first cell with a marker's line, so they move right by the width
        // of the badge column.
        const isBeside = markers.some(({ pieces }) => pieces.some(([first, last]) => first <= start && start <= last))
        const left = style.noteX + (isBeside ? badgeWidth : 0)
        const words = fitWords(text, width - left - style.noteX / 2, noteLineFitter(size, hand.id, room, look.least))
        const letters = wordsStyle(words, size, hand)
        // The title keeps the whole text where the fitted words are shorter.
        return (
          <div key={id} title={text} style={{ position: 'absolute', left, top: start * cell, ...letters }}>
            {words.text}
          </div>
        )
      })}
    </div>
  )
})
