// Notes and markers written across the cells of a day's timetable.
import type { DayKey, DayNote, PlannerDraft } from '../records/types.ts'
import { editDayRecord, removeWhere } from './day.ts'
import { isBlankLine } from './tasks.ts'

/** Cells from one to another, in either order, both included. */
export interface SlotRange {
  readonly start: number
  readonly end: number
}

/** The marker that needs no name of its own in a note. */
const MEAL = 'meal'

export function rangesOverlap(a: SlotRange, b: SlotRange): boolean {
  return Math.min(a.start, a.end) <= Math.max(b.start, b.end) && Math.min(b.start, b.end) <= Math.max(a.start, a.end)
}

/** Which marker a note shows; null for a written note. */
export function markerOfNote(note: DayNote): string | null {
  return note.kind === 'meal' ? (note.mk ?? MEAL) : null
}

export function addNoteIn(data: PlannerDraft, day: DayKey, note: DayNote): void {
  editDayRecord(data, day, (record) => record.notes.push({ ...note }))
}

export function updateNoteIn(data: PlannerDraft, day: DayKey, id: string, text: string): boolean {
  return changeNote(data, day, id, { text })
}

export function moveNoteIn(data: PlannerDraft, day: DayKey, id: string, { start, end }: SlotRange): boolean {
  return changeNote(data, day, id, { start, end })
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

/** What an eraser stroke over these cells takes away. */
export function removeNotesIn(data: PlannerDraft, day: DayKey, ranges: readonly SlotRange[]): boolean {
  return removeNotesWhere(data, day, (note) => ranges.some((range) => rangesOverlap(note, range)))
}

/** Removes written notes without a text. */
export function cleanupNotesIn(data: PlannerDraft, day: DayKey): boolean {
  return removeNotesWhere(data, day, (note) => note.kind === 'text' && isBlankLine(note.text))
}

function removeNotesWhere(data: PlannerDraft, day: DayKey, test: (note: DayNote) => boolean): boolean {
  return editDayRecord(data, day, (record) => removeWhere(record.notes, test))
}

export interface MarkerStroke extends SlotRange {
  readonly marker: string
  /** Where the stroke began: a marker that starts there is stretched instead of doubled. */
  readonly anchor: number
  /** What the stroke covered before; when it has left that behind, a marker of its own stays there. */
  readonly before?: SlotRange
}

/** Places a stroke of a timetable marker and answers the id of its note. `ids` are for the notes that it may make. */
export function commitMarkerStroke(
  data: PlannerDraft,
  day: DayKey,
  { marker, anchor, before, start, end }: MarkerStroke,
  ids: readonly [string, string],
): string {
  const placed = placeMarker(data, day, marker, anchor, { start, end }, ids[0])
  if (before && !rangesOverlap(before, { start, end })) placeMarker(data, day, marker, before.start, before, ids[1])
  return placed
}

function placeMarker(
  data: PlannerDraft,
  day: DayKey,
  marker: string,
  anchor: number,
  { start, end }: SlotRange,
  newId: string,
): string {
  return editDayRecord(data, day, ({ notes }) => {
    const startsThere = (note: DayNote) => markerOfNote(note) === marker && Math.min(note.start, note.end) === anchor
    const first = notes.find(startsThere)
    if (!first) {
      notes.push({ id: newId, kind: 'meal', start, end, text: '', ...(marker === MEAL ? {} : { mk: marker }) })
      return newId
    }
    removeWhere(notes, (note) => note !== first && startsThere(note))
    Object.assign(first, { start, end })
    return first.id
  })
}
