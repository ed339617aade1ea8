// Runs the commands that give a planner out as the text of a file, and take one in again.
import type { CommandResult, Handlers } from '../../bridge/commands/command.ts'
import type { dataCommands, Imported } from '../../bridge/commands/data.ts'
import { getBridge } from '../../bridge/current.ts'
import { messageOf } from '../../core/base/errors.ts'
import { backupLabel } from '../../core/settings/file-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import {
  backupFileName,
  type BackupFile,
  backupText,
  importBackupBook,
  readBackupText,
} from '../../store/files/backups.ts'
import { plannerStore } from '../../store/planner-store.ts'

async function imported(backup: BackupFile, file: string, name?: string): Promise<CommandResult<Imported>> {
  try {
    const value = await importBackupBook(backup, file, name)
    return { ok: true, value, data: { keptPeriod: backup.entry !== undefined } }
  } catch (error) {
    return { ok: false, message: translate('가져오지 못했어요: {message}', { message: messageOf(error) }) }
  }
}

export const dataHandlers: Handlers<typeof dataCommands> = {
  'data.backUp': async () => {
    // A notice in the planner's window says why.
    if (!(await plannerStore.saveNow())) return { ok: false, message: translate('저장하지 못했어요') }
    try {
      const folder = await getBridge().storage.snapshotNow()
      return folder === null ? { ok: false, message: translate('백업할 플래너가 아직 없어요.') } : { ok: true }
    } catch (error) {
      return { ok: false, message: translate('백업하지 못했어요: {message}', { message: messageOf(error) }) }
    }
  },
  'data.export': async () => {
    // Also when this fails: the file is then the only place for what was written last.
    await plannerStore.saveNow()
    const { activeBook, data } = plannerStore.getState()
    const book = activeBook()
    if (!book) return { ok: false, message: translate('펼친 플래너가 없어요.') }
    return {
      ok: true,
      private: true,
      data: { name: backupFileName(book.name, new Date()), text: backupText(data, book) },
    }
  },
  'data.import': ({ name, text }) => {
    const backup = readBackupText(text)
    return backup
      ? imported(backup, name)
      : { ok: false, message: translate('Quillmoor 백업 파일이 아니라서 가져오지 못했어요.') }
  },
  'data.importBackup': async ({ day, id, name }) => {
    const { shell } = getBridge()
    const text = await shell.readBackupBook(day, id)
    if (text === null) return { ok: false, message: translate('백업 파일을 찾지 못했어요.') }
    const backup = readBackupText(text)
    if (!backup)
      return { ok: false, message: translate('그 백업 파일은 읽을 수 없어요. 더 앞선 날의 백업을 골라 보세요.') }
    const [folder, deleted] = day.split('/')
    const books = (await shell.listBackups()).find((backup) => backup.day === folder)?.books
    const entry = books?.find((book) => book.id === id && book.deleted === deleted)?.entry
    const plain = name || translate('플래너')
    // A deleted one comes back as what it was, the others stand beside the planner of today.
    const shown = deleted
      ? plain
      : translate('{name} ({backupLabel} 백업)', { name: plain, backupLabel: backupLabel(day) })
    return imported({ ...backup, entry }, '', shown)
  },
}
