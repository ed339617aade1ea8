// Commands about the planner's list of saved D-days.
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { isValidRepeatRule } from '../../core/repeats/rules.ts'
import { type Command, command, flag, text } from './command.ts'

export const ddayCommands: Record<string, Command> = {
  'dday.lib.add': command({ title: text }, ({ title, date, att }) => {
    const id = plannerStore.addLibraryDDay(title, isDayKey(date) ? date : todayKey(), null, att !== false)
    return { ok: true, value: id }
  }),
  // Members that do not fit are left as they are.
  'dday.lib.edit': command({ id: text }, ({ id, title, date, att, rep }) => {
    plannerStore.editLibraryDDay(id, {
      ...(text(title) && { title }),
      ...(isDayKey(date) && { date }),
      ...(flag(att) && { att }),
      ...((rep === null || isValidRepeatRule(rep)) && { rep }),
    })
  }),
  'dday.lib.remove': command({ id: text }, ({ id }) => plannerStore.removeLibraryDDay(id)),
  'dday.lib.editing': command({}, ({ id, done }) => {
    if (text(id) && id) plannerStore.setEditingDDay(id)
    else if (!text(done) || plannerStore.getState().editingDDay === done) plannerStore.setEditingDDay(null)
  }),
}
