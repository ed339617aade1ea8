// Runs the commands that concern the program itself.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { programCommands } from '../../bridge/commands/program.ts'
import { getBridge } from '../../bridge/current.ts'
import { plannerStore } from '../../store/planner-store.ts'

export const programHandlers: Handlers<typeof programCommands> = {
  'app.installUpdate': async () => {
    // The program ends on the way: nothing may be left unsaved.
    if (!(await plannerStore.saveNow())) return { ok: false }
    await getBridge().updates.install()
  },
}
