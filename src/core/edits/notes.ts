// Notes and markers written across the cells of a day's timetable.

import type { DayKey, DayNote, PlannerDraft } from '../records/types.ts'
import type { SlotRange } from '../timetable/clock.ts'
import { makeMarkerNote, placeMarkerSpan } from '../timetable/markers.ts'
import { ownCells } from '../timetable/notes.ts'
import { rangesOverlap } from '../timetable/slots.ts'
import { editDayRecord, removeWhere } from './day.ts'
import { isBlankLine } from './tasks.ts'

/** A note on half a cell could not be read again, and the planner with it. */
const areCells = (...cells: readonly number[]): boolean => cells.every(Number.isInteger)

export function addNoteIn(data: PlannerDraft, day: DayKey, note: DayNote): void {
  if (!areCells(note.start, note.end)) return
  editDayRecord(data, day, (record) => record.notes.push({ ...note }))
}

export function updateNoteIn(data: PlannerDraft, day: DayKey, id: string, text: string): boolean {
  return changeNote(data, day, id, { text })
}

export function moveNoteIn(data: PlannerDraft, day: DayKey, id: string, [start, end]: SlotRange): boolean {
  return areCells(start, end) && changeNote(data, day, id, { start, end })
}

function changeNote(data: PlannerDraft, day: DayKey, id: string, change: Partial<DayNote>): boolean {
  return editDayRecord(data, day, (record) => {
    const note = record.notes.find((other) => other.id === id)
    const changes = Object.entries(change).some(([name, value]) => note?.[name as keyof DayNote] !== value)
    if (note) Object.assign(note, change)
    return note !== undefined && changes
  })
}

export function removeNoteIn(data: PlannerDraft, day: DayKey, id: string): boolean {
  return removeNotesWhere(data, day, (note) => note.id === id)
}

/** What an eraser stroke over these cells takes away. Words stay where only the empty hours behind them are rubbed. */
export function removeNotesIn(data: PlannerDraft, day: DayKey, ranges: readonly SlotRange[]): boolean {
  return removeNotesWhere(data, day, (note) => ranges.some((range) => rangesOverlap(ownCells(note), range)))
}

/** Removes written notes without a text, but for the one that is being written. */
export function cleanupNotesIn(data: PlannerDraft, day: DayKey, editedId: string | null): boolean {
  return removeNotesWhere(data, day, ({ id, kind, text }) => id !== editedId && kind === 'text' && isBlankLine(text))
}

function removeNotesWhere(data: PlannerDraft, day: DayKey, test: (note: DayNote) => boolean): boolean {
  return editDayRecord(data, day, (record) => removeWhere(record.notes, test))
}

export interface PlacedMarker {
  readonly marker: string
  /** Where the stroke began: a marker that starts there is stretched instead of doubled. */
  readonly anchor: number
  /** The stroke went on from there to where the marker ends. */
  readonly setsEnd: boolean
  readonly span: SlotRange
  /** The piece on the other side of 06:00, which gets a marker of its own. */
  readonly carry: SlotRange | null
}

/** Places a marker and answers the id of its note. `ids` are for the notes that it may make. */
export function commitMarkerStroke(
  data: PlannerDraft,
  day: DayKey,
  stroke: PlacedMarker,
  ids: readonly [string, string],
): string {
  const { span, carry } = stroke
  const placed = placeMarker(data, day, stroke, ids[0])
  if (carry && !rangesOverlap(carry, span)) placeMarker(data, day, { ...stroke, anchor: carry[0], span: carry }, ids[1])
  return placed
}

function placeMarker(
  data: PlannerDraft,
  day: DayKey,
  { marker, anchor, span, setsEnd }: PlacedMarker,
  newId: string,
): string {
  return editDayRecord(data, day, ({ notes }) => {
    const place = placeMarkerSpan(notes, marker, anchor, span, setsEnd)
    if (place === 'add') {
      notes.push({ id: newId, ...makeMarkerNote(marker, span) })
      return newId
    }
    removeWhere(notes, (note) => place.drop.includes(note.id))
    Object.assign(
      notes.find((note) => note.id === place.adjust)!,
      { start: place.span[0], end: place.span[1] },
    )
    return place.adjust
  })
}
