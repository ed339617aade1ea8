// Runs what other windows ask of the planner window. Each subject brings the handlers of the commands that it declares.
import type { Command, CommandResult, Handlers } from '../../bridge/commands/command.ts'
import { type CommandName, commands, type Commands } from '../../bridge/commands/table.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { PlainRecord } from '../../core/base/json.ts'
import { translate } from '../../core/texts/translate.ts'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { composeHandlers } from './compose.ts'
import { coverHandlers } from './cover.ts'
import { dataHandlers } from './data.ts'
import { ddayHandlers } from './ddays.ts'
import { inkHandlers } from './ink.ts'
import { ledgerHandlers } from './ledger.ts'
import { navigationHandlers } from './navigation.ts'
import { overlayHandlers } from './overlays.ts'
import { padHandlers } from './pads.ts'
import { penHandlers } from './pens.ts'
import { plannerHandlers } from './planners.ts'
import { printHandlers } from './print.ts'
import { programHandlers } from './program.ts'
import { repeatHandlers } from './repeats.ts'
import { syncHandlers } from './sync.ts'
import { timetableHandlers } from './timetable.ts'
import { usageHandlers } from './usage.ts'

/**
 * The type demands a handler for each declared command. When two groups hold the same name, the
 * later spread wins silently, so names must differ between groups.
 */
const handlers: Handlers<Commands> = {
  ...composeHandlers,
  ...coverHandlers,
  ...dataHandlers,
  ...ddayHandlers,
  ...inkHandlers,
  ...ledgerHandlers,
  ...navigationHandlers,
  ...overlayHandlers,
  ...padHandlers,
  ...penHandlers,
  ...plannerHandlers,
  ...printHandlers,
  ...programHandlers,
  ...repeatHandlers,
  ...syncHandlers,
  ...timetableHandlers,
  ...usageHandlers,
}

/**
 * Looks at own members only, so an inherited name such as 'toString' is not taken for a command.
 */
export const isCommand = (name: string): name is CommandName => Object.hasOwn(commands, name)

/** Runs one command. It never fails: what goes wrong comes back as a result with a message. */
export async function runCommand(name: string, payload: PlainRecord = {}): Promise<CommandResult> {
  if (!isCommand(name)) return { ok: false }
  const command: Command = commands[name]
  // Checked before the payload is read, so a command that needs the planner never reaches its
  // handler while the planner cannot be edited.
  if (command.needsPlanner && !isEditable(plannerStore.getState()))
    return { ok: false, message: translate('지금은 플래너를 고칠 수 없어요 (파일을 읽지 못했어요).') }
  try {
    // Reading happens inside the try, so an error thrown by a reader also becomes a result. Null
    // means that the payload does not fit, and the handler is then not called.
    const given = command.read(payload)
    if (given === null) {
      console.warn(`[command] ${name} was given a payload that does not fit`)
      return { ok: false }
    }
    // The await must stay inside the try: without it, a rejected promise would leave this function
    // and miss the catch. A handler that returns nothing counts as success. The cast is needed
    // because the compiler cannot tie the payload to this one name.
    return (await handlers[name](given as never)) ?? { ok: true }
  } catch (error) {
    console.error(`[command] ${name} failed`, error)
    return { ok: false, message: messageOf(error) }
  }
}
