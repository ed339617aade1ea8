// Runs the commands about the planner's list of saved D-days.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { ddayCommands } from '../../bridge/commands/ddays.ts'
import { fullDayText, removeSavedDDay } from '../../paper/ddays/ahead.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { undoAction } from '../../ui/overlays/toast.ts'

/**
 * Puts back the D-day removed last. It does nothing before the first removal, and a later removal
 * replaces it.
 */
let restoreRemoved = () => {}

/** It has no name yet, and stands on no day until its person has written one. */
let unnamed: string | null = null

function answerFullDay(id: string) {
  const message = fullDayText(id)
  return message ? { ok: true, message } : undefined
}

export const ddayHandlers: Handlers<typeof ddayCommands> = {
  'dday.lib.add': ({ title, date, att }) => {
    const id = plannerStore.addLibraryDDay(title, date ?? todayKey(), null, att !== false)
    // Remembered so that the word about a full day can wait until the editing of this entry is
    // done.
    unnamed = id
    return { ok: true, value: id }
  },
  'dday.lib.edit': ({ id, ...change }) => {
    plannerStore.editLibraryDDay(id, change)
    // A change that carries a title gets no answer; others, such as a new date, may report a full
    // day.
    return change.title === undefined ? answerFullDay(id) : undefined
  },
  'dday.lib.remove': ({ id }) => {
    // Taken right after the removal, while the undo at hand is still the one for it.
    if (removeSavedDDay(id)) restoreRemoved = undoAction().run
  },
  'dday.lib.restore': () => restoreRemoved(),
  'dday.lib.editing': ({ id, done }) => {
    // A late `done` for one entry must not end the editing of another begun since. Without `done`
    // the editing ends in any case.
    if (id) plannerStore.setEditingDDay(id)
    else if (done === undefined || plannerStore.getState().editingDDay === done) plannerStore.setEditingDDay(null)
    if (!done || done !== unnamed) return
    unnamed = null
    return answerFullDay(done)
  },
}
