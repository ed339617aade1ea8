// Commands that concern the program itself.
import { getBridge } from '../../bridge/current.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { type Command, command, free } from './command.ts'

export const programCommands: Record<string, Command> = {
  'app.installUpdate': command(
    {},
    async () => {
      // The program ends on the way: nothing may be left unsaved.
      if (!(await plannerStore.saveNow())) return { ok: false }
      await getBridge().updates.install()
    },
    free,
  ),
}
