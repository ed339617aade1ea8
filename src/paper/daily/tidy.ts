// When a field on a day is left, what stayed empty in it goes: tasks without text and details, notes without text.

import { isDayKey } from '../../core/calendar/day-key.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editedTaskId, isNoteEditKey, isTaskEditKey, parseFieldKey, placeOfEditKey } from '../../store/edit-keys.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'

let installed = false

/** Listens once for the life of the window. */
export function installFieldTidying(): void {
  if (installed) return
  installed = true
  onEditKeyChange((left, next) => {
    const day = placeOfEditKey(left)
    if (!isDayKey(day)) return
    if (isTaskEditKey(left)) plannerStore.cleanupTasks(day, editedTaskId(day, next))
    const written = parseFieldKey(next)
    if (isNoteEditKey(left)) plannerStore.cleanupNotes(day, written?.kind === 'note' ? written.id : null)
  })
}
