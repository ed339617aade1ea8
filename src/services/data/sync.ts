// What synchronising keeps on a device: its settings, and the form of the secrets that each host stores in its own way.
import type { SyncCredentials } from '../../bridge/contract.ts'
import { isRecord } from '../../core/base/json.ts'
import { findFault } from './faults.ts'
import { type FileApi, textOrNull } from './files.ts'
import { dataFiles } from './names.ts'
import { type PendingWork, Queues } from './pending.ts'

const path = dataFiles.syncSettings
const mostCharacters = 65_536

export class SyncSettingsFile {
  readonly #files: FileApi
  readonly #pending: PendingWork
  readonly #queues = new Queues()

  constructor(files: FileApi, pending: PendingWork) {
    this.#files = files
    this.#pending = pending
  }

  /** Null when there are none, or none that can be read. */
  async read(): Promise<string | null> {
    await this.#queues.after(path)
    const text = await textOrNull(this.#files, path)
    return text !== null && findFault('json', text) === null ? text : null
  }

  async write(text: string): Promise<void> {
    if (typeof text !== 'string' || text.length > mostCharacters) throw new Error('sync settings: too large')
    JSON.parse(text)
    await this.#pending.track(this.#queues.run(path, () => this.#files.writeAtomic(path, text)))
  }
}

const fields = ['gid', 'deviceId', 'token', 'key'] as const
const fieldForm = /^[A-Za-z0-9_.~-]{8,512}$/

/** The four fields and nothing else; null when one of them has not its form. */
export function pickCredentials(value: unknown): SyncCredentials | null {
  if (!isRecord(value)) return null
  const picked = Object.fromEntries(fields.map((field) => [field, value[field]]))
  const sound = fields.every((field) => typeof value[field] === 'string' && fieldForm.test(value[field]))
  return sound ? (picked as unknown as SyncCredentials) : null
}
