// Commands about the planner's list of saved D-days.
import { isValidRepeatRule } from '../../core/repeats/rules.ts'
import { day, flag, nullOr, text } from '../checks.ts'
import { answers, command, ifFits } from './command.ts'

export const ddayCommands = {
  'dday.lib.add': command({ title: text, date: ifFits(day), att: ifFits(flag) }, answers<string>()),
  'dday.lib.edit': command({
    id: text,
    title: ifFits(text),
    date: ifFits(day),
    att: ifFits(flag),
    rep: ifFits(nullOr(isValidRepeatRule)),
  }),
  'dday.lib.remove': command({ id: text }),
  /** Brings back the one that was removed last, unless something else was done since. */
  'dday.lib.restore': command({}),
  /** Names the D-day that is being edited; `done` names the one that no longer is. */
  'dday.lib.editing': command({ id: ifFits(nullOr(text)), done: ifFits(text) }),
}
