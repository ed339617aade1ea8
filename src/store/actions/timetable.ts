// Notes, markers and painted cells of a day's timetable.
import {
  addNoteIn,
  cleanupNotesIn,
  commitMarkerStroke,
  moveNoteIn,
  removeNoteIn,
  removeNotesIn,
  updateNoteIn,
} from '../../core/edits/notes.ts'
import { dayRecordOf } from '../../core/page-plan/written-days.ts'
import { emptyDay } from '../../core/records/day.ts'
import type { DayKey } from '../../core/records/types.ts'
import type { SlotRange } from '../../core/timetable/clock.ts'
import {
  headlineText,
  setStatsHeadlineIn,
  sleepNightOn,
  sleepNightText,
  type StatsHeadline,
  statsHeadlineOf,
  writeSleepNight,
} from '../../core/timetable/day-options.ts'
import { markerLabel, markerRemoveLabel } from '../../core/timetable/marker-texts.ts'
import { isBuiltInMarker, markerKindOfNote } from '../../core/timetable/markers.ts'
import {
  isEraseStroke,
  markerStroke,
  strokeAt,
  strokeRange,
  type TimetableStroke,
} from '../../core/timetable/strokes.ts'
import { slotsOfRange } from '../../core/timetable/slots.ts'
import { paintByHand } from '../../core/time-log/paint.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { noteEditKey } from '../edit-keys.ts'
import { isEditable } from '../kernel.ts'
import { undoLabel } from '../history/labels.ts'
import { currentMarkerCatalog } from '../shared/markers.ts'
import type { ActionContext } from './context.ts'

/**
 * Markers that are not built in share the name `other`, so their own ids never become part of a
 * counter's name.
 */
const countMarker = (what: 'add' | 'remove', marker: string) =>
  usageCount(`marker.${what}/${isBuiltInMarker(marker) ? marker : 'other'}`)

/**
 * The actions wrap functions of core in `edit` or `stepEdit`, which hand the draft to a callback
 * and answer what it returns. That is how `cutNote` and `placeMarker` get their results; where the
 * answer is of no use, `void` drops it. New ids are drawn before the edit starts, because the
 * caller, and in `addNote` the step's scope, need them as well.
 */
export function timetableActions({ edit, stepEdit, newId, kernel }: ActionContext) {
  const noteOn = (day: DayKey, id: string) =>
    kernel
      .get()
      .day(day)
      .notes.find((other) => other.id === id)

  return {
    /** Writes a finished stroke of a pen or the eraser. Erasing also takes the notes that it touched, where they are shown. */
    paintStroke(day: DayKey, stroke: TimetableStroke, notesShown = true): void {
      usageCount('timetable.paint')
      const erases = isEraseStroke(stroke)
      stepEdit(undoLabel(erases ? 'erase' : 'paint'), (data) => {
        // A day without a record is read as an empty one, so the stroke has cells to start from.
        const { slots } = dayRecordOf(data, day) ?? emptyDay()
        const painted = strokeAt(slots, stroke)
        // The stroke's clock can split one range into several stored pieces. Painting cells and
        // erasing notes go by the same pieces, so both cover the same time.
        const pieces = stroke.clock.storedPieces(strokeRange(stroke))
        // Compared by identity: getting the same `slots` back from `strokeAt` counts as no change,
        // and then nothing is painted.
        if (painted !== slots) paintByHand(data, day, painted, pieces.flatMap(slotsOfRange))
        // Kept apart from the check above, since an eraser that changes no cell can still touch a
        // note.
        if (erases && notesShown) removeNotesIn(data, day, pieces)
      })
    },
    /** Answers the id of the new note. */
    addNote(day: DayKey, [start, end]: SlotRange): string {
      const id = newId()
      // Its first letters join this step.
      edit((data) => addNoteIn(data, day, { id, kind: 'text', start, end, text: '' }), {
        label: undoLabel('note'),
        typing: true,
        scope: () => noteEditKey(day, id),
      })
      return id
    },
    updateNoteText(day: DayKey, note: string, text: string): void {
      stepEdit(undoLabel('note'), (data) => void updateNoteIn(data, day, note, text), true)
    },
    moveNote(day: DayKey, note: string, span: SlotRange): void {
      stepEdit(undoLabel('moveNote'), (data) => void moveNoteIn(data, day, note, span))
    },
    /** False when the note is gone. */
    cutNote(day: DayKey, note: string): boolean {
      return stepEdit(undoLabel('cutNote'), (data) => removeNoteIn(data, day, note))
    },
    pasteNote(day: DayKey, [start, end]: SlotRange, text: string): string {
      const id = newId()
      // The text is complete from the start, so unlike in `addNote` the step is not marked as
      // typing.
      stepEdit(undoLabel('pasteNote'), (data) => addNoteIn(data, day, { id, kind: 'text', start, end, text }))
      return id
    },
    /** Places the marker of a finished stroke, or stretches the one that it began on. Answers its note's id. */
    placeMarker(day: DayKey, stroke: TimetableStroke): string {
      const { marker } = stroke
      countMarker('add', marker)
      usageFirstUse('marker')
      // Two ids are drawn whatever the stroke turns out to need. The answer comes from
      // `commitMarkerStroke` and not from this pair, as a stretched marker already has a note.
      const ids = [newId(), newId()] as const
      return edit((data) => commitMarkerStroke(data, day, { marker, ...markerStroke(stroke) }, ids), {
        label: { text: markerLabel(currentMarkerCatalog(), marker) },
      })
    },
    /** Removes a note or a marker. */
    removeNote(day: DayKey, id: string): void {
      // Looked up before the edit, because the count and the label depend on the kind of note and
      // it is gone afterwards. If none is found, `marker` is null: nothing is counted and the
      // label is that of a plain note.
      const note = noteOn(day, id)
      const marker = note ? markerKindOfNote(note) : null
      if (marker !== null) countMarker('remove', marker)
      edit((data) => void removeNoteIn(data, day, id), {
        label: marker === null ? undoLabel('removeNote') : { text: markerRemoveLabel(currentMarkerCatalog(), marker) },
      })
    },
    /** Whether a day's sleep counts from the evening before. False when nothing changes. */
    setSleepNight(on: boolean): boolean {
      // Choosing what is already set stops here, so it leaves no undo step behind.
      if (!isEditable(kernel.get()) || sleepNightOn(kernel.get().data) === on) return false
      stepEdit({ text: sleepNightText('choice') }, (data) => writeSleepNight(data, on))
      return true
    },
    /** What stands under TOTAL TIME. */
    setStatsHeadline(value: StatsHeadline): void {
      if (statsHeadlineOf(kernel.get().data) === value) return
      stepEdit({ text: headlineText('title') }, (data) => setStatsHeadlineIn(data, value))
    },
    cleanupNotes(day: DayKey, keep: string | null = null): void {
      // Merged into the step before it, so that undo does not stop at the tidying alone.
      edit((data) => void cleanupNotesIn(data, day, keep), { label: undoLabel('tidy'), merge: 'previous' })
    },
  }
}
