// Hands the commands about sync to its controller.
import type { Handlers } from '../../bridge/commands/command.ts'
import { type SyncCommandName, syncCommands } from '../../bridge/commands/sync.ts'
import { runSyncCommand } from '../../sync/hooks.ts'

/**
 * Built from the declared names, so a new sync command gets its handler without a change here. The
 * cast restores the types that Object.fromEntries loses.
 */
export const syncHandlers = Object.fromEntries(
  (Object.keys(syncCommands) as SyncCommandName[]).map((name) => [
    name,
    (payload: never) => runSyncCommand(name, payload),
  ]),
) as Handlers<typeof syncCommands>
