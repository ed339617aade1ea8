// Runs the commands about the planner's repeating tasks.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { repeatCommands } from '../../bridge/commands/repeats.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { repeatingTaskById } from '../../core/repeats/repeating-tasks.ts'
import { taskActionText } from '../../core/tasks/action-texts.ts'
import { repeatFillDays } from '../../store/actions/repeat-writer.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'

/**
 * The answer when the repeating task no longer exists.
 */
const gone = () => ({ ok: false, message: taskActionText('repeatGone') })

/**
 * Update looks the task up first and changes it only if it is found. Stop relies on the answer of
 * stopRepeat and hands it tomorrow: on 2026-03-03 it gets 2026-03-04. Its undefined on success
 * becomes ok in runCommand.
 */
export const repeatHandlers: Handlers<typeof repeatCommands> = {
  'repeat.update': ({ id, rule }) =>
    repeatingTaskById(plannerStore.getState().data, id)
      ? plannerStore.updateRepeat(id, { rule }, todayKey(), repeatFillDays())
      : gone(),
  'repeat.stop': ({ id }) => (plannerStore.stopRepeat(id, addDaysToKey(todayKey(), 1)) ? undefined : gone()),
}
