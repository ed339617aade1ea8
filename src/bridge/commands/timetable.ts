// Commands about the timetable's markers and what stands under TOTAL TIME.
import { flag, list, oneOf, optional, text } from '../checks.ts'
import { command, free } from './command.ts'

/**
 * Seven operations share one payload in which `op` alone is required. What an operation needs
 * beside it is not checked here: a `rename` without `name` passes, so the handler must deal with
 * that.
 */
export const timetableCommands = {
  'markers.op': command(
    {
      op: oneOf('add', 'rename', 'icon', 'hide', 'total', 'reorder', 'remove'),
      key: optional(text),
      name: optional(text),
      icon: optional(text),
      on: optional(flag),
      keys: optional(list(text)),
    },
    free,
  ),
  'prefs.statsHeadline.set': command({ value: oneOf('time', 'tasks') }),
  'prefs.sleepNight.set': command({ on: flag }),
  'prefs.groupPens.set': command({ on: flag }),
}
