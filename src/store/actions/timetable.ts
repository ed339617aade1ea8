// Notes and markers on a day's timetable.
import {
  addNoteIn,
  cleanupNotesIn,
  moveNoteIn,
  removeNoteIn,
  removeNotesIn,
  type SlotRange,
  updateNoteIn,
} from '../../core/dayedits/notes.ts'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import { undoLabel } from '../labels.ts'
import type { ActionContext } from './context.ts'

export function timetableActions({ edit, stepEdit, newId }: ActionContext) {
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
    /** Erases every note and marker that touches these cells. */
    removeNotes(day: DayKey, ...ranges: readonly SlotRange[]): void {
      stepEdit(undoLabel('eraseNotes'), (data) => void removeNotesIn(data, day, ranges))
    },
    cleanupNotes(day: DayKey): void {
      edit((data) => void cleanupNotesIn(data, day), { label: undoLabel('tidy'), merge: 'previous' })
    },
  }
}
