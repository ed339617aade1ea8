// Runs the commands that write a planner into a file of its own, and take one in again.
import type { CommandResult, Handlers } from '../../bridge/commands/command.ts'
import type { dataCommands } from '../../bridge/commands/data.ts'
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { backupFileName, backupLabel, importBackupBook, openBookJson } from '../../store/files/backups.ts'
import { plannerStore } from '../../store/planner-store.ts'

/** What went wrong with a file that a person chose; nothing is said about one that they did not choose after all. */
const failed = (file: { readonly error?: string }, message: (error: string) => string): CommandResult<never> => ({
  ok: false,
  message: file.error ? message(file.error) : '',
})

async function imported(planner: () => Promise<string>, refusal: string): Promise<CommandResult<never>> {
  try {
    return { ok: true, value: await planner() }
  } catch (error) {
    console.warn('[backup] not imported:', error)
    return { ok: false, message: refusal }
  }
}

export const dataHandlers: Handlers<typeof dataCommands> = {
  'data.export': async () => {
    await plannerStore.saveNow()
    const book = plannerStore.getState().activeBook()
    if (!book) return { ok: false, message: translate('펼친 플래너가 없어요.') }
    const file = await getBridge().shell.saveTextFile(backupFileName(book.name, new Date()), openBookJson())
    if (file.ok) return { ok: true, value: file.path, message: file.name }
    return failed(file, (message) => translate('저장하지 못했어요: {message}', { message }))
  },
  'data.import': async () => {
    const file = await getBridge().shell.openTextFile()
    if (!file.ok) return failed(file, (message) => translate('열지 못했어요: {message}', { message }))
    return imported(
      () => importBackupBook(file.text, file.name),
      translate('Quillmoor 백업 파일이 아니라서 가져오지 못했어요.'),
    )
  },
  'data.importBackup': async ({ day, id, name }) => {
    const planner = await getBridge().shell.readBackupBook(day, id)
    if (planner === null) return { ok: false, message: translate('백업 파일을 찾지 못했어요.') }
    const shown = translate('{name} ({backupLabel} 백업)', {
      name: name || translate('플래너'),
      backupLabel: backupLabel(day),
    })
    return imported(() => importBackupBook(planner, '', shown), translate('그 백업 파일은 읽을 수 없어요.'))
  },
}
