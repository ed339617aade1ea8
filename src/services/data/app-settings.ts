// The settings of this device: one flat object in app-settings.json, read once at start.
import { isRecord } from '../../core/base/json.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { DataFiles } from './files.ts'
import { dataFiles } from './names.ts'
import { type PendingWork, Queues } from './pending.ts'
import { LockedFiles, setAside } from './read.ts'

export class AppSettings {
  #canWrite: boolean
  readonly #files: DataFiles
  readonly #pending: PendingWork
  readonly #queues = new Queues()
  #record: Readonly<Record<string, unknown>>

  static async load(files: DataFiles, pending: PendingWork, { readOnly = false } = {}): Promise<AppSettings> {
    let text = ''
    try {
      const read = await files.readText(dataFiles.settings)
      if (read.status === 'error') throw new Error(read.error)
      if (read.status === 'ok') text = read.text.replace(/^\uFEFF/, '')
      const record: unknown = read.status === 'ok' ? JSON.parse(text) : {}
      if (!isRecord(record)) throw new Error('not an object')
      return new AppSettings(files, pending, record, !readOnly)
    } catch (error) {
      const path = files.fullPath(dataFiles.settings)
      console.warn(`[settings] ${path} unreadable — leaving it untouched: ${messageOf(error)}`)
      return new AppSettings(files, pending, wholeLines(text), false)
    }
  }

  private constructor(
    files: DataFiles,
    pending: PendingWork,
    record: Readonly<Record<string, unknown>>,
    canWrite: boolean,
  ) {
    this.#files = files
    this.#pending = pending
    this.#record = record
    this.#canWrite = canWrite
  }

  /** False when the file is there but cannot be read: it is left untouched, and changes last for this run only. */
  get canWrite(): boolean {
    return this.#canWrite
  }

  /** From now on settings are kept again, those of this run too; the damaged file stays under another name. */
  async startAnew(now: () => Date): Promise<void> {
    if (this.#canWrite) return
    await this.#pending.track(
      this.#queues.run('save', () =>
        setAside({ files: this.#files, locked: new LockedFiles(), now }, dataFiles.settings),
      ),
    )
    this.#canWrite = true
    await this.set({})
  }

  get(key: string): unknown {
    return this.#record[key]
  }

  /** Merges the patch; a key given as undefined goes. False when it holds for this run only, as it could not be written. */
  async set(patch: Readonly<Record<string, unknown>>): Promise<boolean> {
    this.#record = { ...this.#record, ...patch }
    if (!this.#canWrite) return false
    return this.#pending.track(
      this.#queues.run('save', async () => {
        try {
          await this.#files.writeAtomic(dataFiles.settings, JSON.stringify(this.#record, null, 2))
          return true
        } catch (error) {
          console.warn(`[settings] could not save: ${messageOf(error)}`)
          return false
        }
      }),
    )
  }
}

/** Each setting is written on a line of its own: of a file that was cut off, those that are whole still hold. */
function wholeLines(text: string): Record<string, unknown> {
  const settings = text.split('\n').map((line) => {
    try {
      return /^ {2}"/.test(line) ? (JSON.parse(`{${line.replace(/,\s*$/, '')}}`) as object) : {}
    } catch {
      return {}
    }
  })
  return Object.assign({}, ...settings)
}
