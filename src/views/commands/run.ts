// The table of what other windows may ask of the planner window. Each subject brings its own rows.
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../../store/planner-store.ts'
import type { CommandPayload, CommandResult } from '../../ui/commands.ts'
import type { Command } from './command.ts'
import { dataCommands } from './data.ts'
import { ddayCommands } from './ddays.ts'
import { navigationCommands } from './navigation.ts'
import { overlayCommands } from './overlays.ts'
import { penCommands } from './pens.ts'
import { plannerCommands } from './planners.ts'
import { programCommands } from './program.ts'
import { timetableCommands } from './timetable.ts'

const commands: ReadonlyMap<string, Command> = new Map(
  Object.entries({
    ...programCommands,
    ...navigationCommands,
    ...overlayCommands,
    ...plannerCommands,
    ...dataCommands,
    ...penCommands,
    ...ddayCommands,
    ...timetableCommands,
  }),
)

export const isCommand = (name: string) => commands.has(name)

function canEdit(): boolean {
  const { status, blocked, dataOf } = plannerStore.getState()
  return status === 'ready' && blocked === null && dataOf !== null
}

/** Runs one command. It never fails: what goes wrong comes back as a result with a message. */
export async function runCommand(name: string, payload: CommandPayload = {}): Promise<CommandResult> {
  const command = commands.get(name)
  if (!command) return { ok: false }
  if (command.needsPlanner && !canEdit())
    return { ok: false, message: translate('지금은 플래너를 고칠 수 없어요 (파일을 읽지 못했어요).') }
  try {
    const run = command.start(payload ?? {})
    return run ? ((await run()) ?? { ok: true }) : { ok: false }
  } catch (error) {
    console.error(`[command] ${name} failed`, error)
    return { ok: false, message: error instanceof Error ? error.message : String(error) }
  }
}
