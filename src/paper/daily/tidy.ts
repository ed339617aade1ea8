// When a field on a day is left, what stayed empty in it goes: tasks without text and details, notes without text.

import { isDayKey } from '../../core/calendar/day-key.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editedTaskId } from '../../ui/state/edit-keys.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'

let installed = false

/** Listens once for the life of the window. */
export function installFieldTidying(): void {
  if (installed) return
  installed = true
  onEditKeyChange((left, next) => {
    const [field, day] = left?.split('|') ?? []
    if (!isDayKey(day)) return
    if (field === 't') plannerStore.cleanupTasks(day, editedTaskId(day, next))
    if (field === 'tn') plannerStore.cleanupNotes(day)
  })
}
