// Exporting and importing, one at a time. The files are asked for in this window: a dialog of the planner window would lie under it,
// and a browser shows one only after a click in the same page.
import { useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { Imported } from '../../../../bridge/commands/data.ts'
import type { BackupBook } from '../../../../bridge/records.ts'
import { messageOf } from '../../../../core/base/errors.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { type CommandResult, requestCommand } from '../../../../ui/commands.ts'
import { throughWindow } from '../../../../ui/input/coming-window.ts'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'

export type DataResult =
  | { readonly kind: 'exported'; readonly path: string; readonly name: string }
  | { readonly kind: 'imported'; readonly name: string; readonly keptPeriod: boolean }
  | { readonly kind: 'failed'; readonly message: string }

/** A result is told beside the button that asked for it. */
type Place = 'files' | 'backups'

export type DataWork = ReturnType<typeof useDataWork>

export function useDataWork() {
  const [busy, setBusy] = useState(false)
  const [last, setLast] = useState<{ readonly place: Place; readonly result: DataResult | null } | null>(null)
  async function run(place: Place, work: () => Promise<DataResult | null>): Promise<void> {
    setBusy(true)
    setLast(null)
    const result = await work().catch((error: unknown) => failed(messageOf(error)))
    if (result?.kind === 'exported' || result?.kind === 'imported') hapticFeedback.success()
    setLast({ place, result })
    setBusy(false)
  }
  return {
    busy,
    resultAt: (place: Place) => (last?.place === place ? last.result : null),
    exportPlanner: () => void run('files', exportPlanner),
    importFile: () => void run('files', importFile),
    importBackup: (folder: string, { id, name, deleted }: BackupBook) =>
      run('backups', async () => {
        const day = deleted ? `${folder}/${deleted}` : folder
        return importResult(await requestCommand('data.importBackup', { day, id, name }))
      }),
    backupNow: () => run('backups', backupNow),
  }
}

/** Null where there is nothing to say, as after a dialog that was cancelled. */
const failed = (message: string | undefined): DataResult | null => (message ? { kind: 'failed', message } : null)

const importResult = ({ ok, value = '', data, message }: CommandResult<Imported>): DataResult | null =>
  ok ? { kind: 'imported', name: value, keptPeriod: data?.keptPeriod ?? false } : failed(message)

async function exportPlanner(): Promise<DataResult | null> {
  const { data, message } = await requestCommand('data.export')
  if (!data) return failed(message)
  const file = await getBridge().shell.saveTextFile(data.name, data.text)
  if (file.ok) return { kind: 'exported', path: file.path, name: file.name }
  return failed(file.error && translate('저장하지 못했어요: {message}', { message: file.error }))
}

async function importFile(): Promise<DataResult | null> {
  const file = await throughWindow(() => getBridge().shell.openTextFile())
  if (!file.ok) return failed(file.error && translate('열지 못했어요: {message}', { message: file.error }))
  return importResult(await requestCommand('data.import', { name: file.name, text: file.text }))
}

async function backupNow(): Promise<DataResult | null> {
  const { ok, message } = await requestCommand('data.backUp')
  // A new one is seen in the list.
  return ok ? null : failed(message)
}
