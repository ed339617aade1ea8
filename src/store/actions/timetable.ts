// Notes and markers on a day's timetable.
import {
  addNoteIn,
  cleanupNotesIn,
  commitMarkerStroke,
  markerOfNote,
  type MarkerStroke,
  moveNoteIn,
  removeNoteIn,
  removeNotesIn,
  type SlotRange,
  updateNoteIn,
} from '../../core/dayedits/notes.ts'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { undoLabel } from '../labels.ts'
import type { ActionContext } from './context.ts'

const BUILT_IN_MARKERS = ['meal', 'exercise', 'sleep', 'move']
const countMarker = (what: 'add' | 'remove', marker: string) =>
  usageCount(`marker.${what}/${BUILT_IN_MARKERS.includes(marker) ? marker : 'other'}`)

export function timetableActions({ edit, stepEdit, newId, kernel }: ActionContext) {
  return {
    /** Answers the id of the new note. */
    addNote(day: DayKey, kind: DayNote['kind'], start: number, end: number, text = ''): string {
      const id = newId()
      edit((data) => addNoteIn(data, day, { id, kind, start, end, text }), {
        label: undoLabel(kind === 'meal' ? 'meal' : 'note'),
        scope: () => (kind === 'meal' ? null : `tn|${day}|${id}`),
      })
      return id
    },
    updateNoteText(day: DayKey, note: string, text: string): void {
      stepEdit(undoLabel('note'), (data) => void updateNoteIn(data, day, note, text), true)
    },
    moveNote(day: DayKey, note: string, start: number, end: number): void {
      stepEdit(undoLabel('moveNote'), (data) => void moveNoteIn(data, day, note, { start, end }))
    },
    /** False when the note is gone. */
    cutNote(day: DayKey, note: string): boolean {
      return stepEdit(undoLabel('cutNote'), (data) => removeNoteIn(data, day, note))
    },
    pasteNote(day: DayKey, start: number, end: number, text: string): string {
      const id = newId()
      stepEdit(undoLabel('pasteNote'), (data) => addNoteIn(data, day, { id, kind: 'text', start, end, text }))
      return id
    },
    /** Places a marker, or stretches the one that the stroke began on; the label is the marker's name. Answers its note's id. */
    commitMealStroke(day: DayKey, stroke: MarkerStroke, label = undoLabel('meal')): string {
      countMarker('add', stroke.marker)
      usageFirstUse('marker')
      const ids = [newId(), newId()] as const
      return stepEdit(label, (data) => commitMarkerStroke(data, day, stroke, ids))
    },
    /** Removes a note, or a marker under the label that the marker has for it. */
    removeNote(day: DayKey, id: string, label?: string): void {
      const note = kernel
        .get()
        .day(day)
        .notes.find((other) => other.id === id)
      const marker = note ? markerOfNote(note) : null
      if (marker !== null) countMarker('remove', marker)
      const name = label ?? undoLabel(marker === null ? 'removeNote' : 'removeMeal')
      stepEdit(name, (data) => void removeNoteIn(data, day, id))
    },
    /** Erases every note and marker that touches these cells. */
    removeNotes(day: DayKey, ...ranges: readonly SlotRange[]): void {
      stepEdit(undoLabel('eraseNotes'), (data) => void removeNotesIn(data, day, ranges))
    },
    cleanupNotes(day: DayKey): void {
      edit((data) => void cleanupNotesIn(data, day), { label: undoLabel('tidy'), merge: 'previous' })
    },
  }
}
