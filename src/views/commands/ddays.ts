// Runs the commands about the planner's list of saved D-days.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { ddayCommands } from '../../bridge/commands/ddays.ts'
import { removeSavedDDay } from '../../paper/ddays/ahead.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { undoAction } from '../../ui/overlays/toast.ts'

let restoreRemoved = () => {}

export const ddayHandlers: Handlers<typeof ddayCommands> = {
  'dday.lib.add': ({ title, date, att }) => {
    const id = plannerStore.addLibraryDDay(title, date ?? todayKey(), null, att !== false)
    return { ok: true, value: id }
  },
  'dday.lib.edit': ({ id, ...change }) => void plannerStore.editLibraryDDay(id, change),
  'dday.lib.remove': ({ id }) => {
    if (removeSavedDDay(id)) restoreRemoved = undoAction().run
  },
  'dday.lib.restore': () => restoreRemoved(),
  'dday.lib.editing': ({ id, done }) => {
    if (id) plannerStore.setEditingDDay(id)
    else if (done === undefined || plannerStore.getState().editingDDay === done) plannerStore.setEditingDDay(null)
  },
}
