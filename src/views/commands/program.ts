// Runs the commands that concern the program itself.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { programCommands } from '../../bridge/commands/program.ts'
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../../store/planner-store.ts'

/** The program ends on the way: nothing may be left unsaved. The notice of the planner window says why a save failed. */
const afterSaving = (end: () => Promise<void>) => async () =>
  (await plannerStore.saveNow()) ? end() : { ok: false, message: translate('저장하지 못했어요') }

export const programHandlers: Handlers<typeof programCommands> = {
  'app.restart': afterSaving(() => getBridge().language.restart()),
  'app.installUpdate': afterSaving(() => getBridge().updates.install()),
}
