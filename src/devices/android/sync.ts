// What synchronising keeps on a phone: its settings in the app's folder, its secrets with the shell.
import type { SyncService } from '../../bridge/members/sync.ts'
import { jsonOrNull } from '../../core/base/json.ts'
import { translate } from '../../core/texts/translate.ts'
import type { FileApi } from '../../services/data/files.ts'
import { type PendingWork, Queues } from '../../services/data/pending.ts'
import { pickCredentials, SyncSettingsFile } from '../../services/data/sync.ts'
import { answerOf, isMissing } from './calls.ts'
import type { NativeInfo } from './native.ts'
import { QuillmoorSync } from './plugins.ts'

/**
 * The secrets and the settings share one queue, named 'sync'. Writes of either kind line up in it,
 * and both reads first wait for it, so a read that follows a write sees what was written.
 */
export function phoneSync(files: FileApi, pending: PendingWork, info: NativeInfo): SyncService {
  const settings = new SyncSettingsFile(files, pending)
  const turns = new Queues()
  // Tracking covers the waiting time as well as the write, so a write that has not had its turn
  // yet already counts as pending.
  const inTurn = (write: () => Promise<void>) => pending.track(turns.run('sync', write))
  return {
    envUrl: '',
    async getCredentials() {
      await turns.after('sync')
      const read = await QuillmoorSync.readCredentials().catch((error: unknown) => {
        // A shell that cannot keep secrets has none.
        if (isMissing(error)) return { status: 'none', text: undefined, error: undefined }
        throw error
      })
      // Text that is no JSON, or JSON without the expected shape, ends as null here. Together with
      // the status 'ok' that means 'unreadable' below, and not "no secrets".
      const credentials = read.status === 'ok' ? pickCredentials(jsonOrNull(read.text ?? null)) : null
      // Having none is an ordinary answer without a problem; only secrets that exist and cannot be
      // used are reported.
      if (credentials || read.status === 'none') return { credentials, problem: null, secure: true }
      console.warn(`[sync] the secrets on this device cannot be opened: ${read.error || 'not the expected shape'}`)
      return { credentials: null, problem: 'unreadable', secure: true }
    },
    async setCredentials(credentials) {
      if (!credentials) return inTurn(() => QuillmoorSync.clearCredentials())
      // Checked before anything is queued, so a malformed key throws and leaves the stored one in
      // place. Only the picked form is written.
      const picked = pickCredentials(credentials)
      if (!picked) throw new Error(translate('동기화 열쇠의 형식이 맞지 않아요.'))
      return inTurn(() => QuillmoorSync.writeCredentials({ text: JSON.stringify(picked) }))
    },
    async deviceInfo() {
      const { name, model, manufacturer } = await answerOf(QuillmoorSync.deviceName())
      const made = modelName(model || info.model || '', manufacturer || info.manufacturer || '')
      // A device name of nothing but spaces counts as missing and gives way to the maker and
      // model.
      return { hostname: name?.trim() || made, username: '' }
    },
    readSettings: () => turns.after('sync').then(() => settings.read()),
    writeSettings: (text) => inTurn(() => settings.write(text)),
  }
}

/**
 * Puts the maker before the model unless the model already begins with it, in any case of letters:
 * "Acme" and "X1" give "Acme X1", while "Acme X1" stays as it is. An empty maker leaves the model
 * alone, because every text starts with the empty one, and an empty model leaves the maker.
 */
function modelName(model: string, maker: string): string {
  const plain = maker.toLowerCase() === 'google' || model.toLowerCase().startsWith(maker.toLowerCase())
  return (plain ? model : `${maker} ${model}`).trim()
}
