// The host's own settings: one flat object in app-settings.json, read once at start.
import { readFileSync } from 'node:fs'
import { isRecord } from '../../core/base/json.ts'
import { type PendingWork, Queues } from './pending.ts'
import { messageOf } from './read.ts'
import { atomicWriteNow, errorCode } from './write.ts'

export class AppSettings {
  /** False when the file is there but cannot be read: it is left untouched, and changes last for this run only. */
  readonly canWrite: boolean
  readonly #path: string
  readonly #pending: PendingWork
  readonly #queues = new Queues()
  #record: Record<string, unknown> = {}

  constructor(path: string, pending: PendingWork, options: { readOnly?: boolean } = {}) {
    this.#path = path
    this.#pending = pending
    let sound = true
    try {
      const record: unknown = JSON.parse(readFileSync(path, 'utf8').replace(/^\uFEFF/, ''))
      if (!isRecord(record)) throw new Error('not an object')
      this.#record = record
    } catch (error) {
      sound = errorCode(error) === 'ENOENT'
      if (!sound) console.warn(`[settings] ${path} unreadable — leaving it untouched: ${messageOf(error)}`)
    }
    this.canWrite = sound && !options.readOnly
  }

  get(key: string): unknown {
    return this.#record[key]
  }

  /** Merges the patch; a key given as undefined goes. False when it holds for this run only, as it could not be written. */
  async set(patch: Readonly<Record<string, unknown>>): Promise<boolean> {
    this.#record = { ...this.#record, ...patch }
    if (!this.canWrite) return false
    return this.#pending.track(
      this.#queues.run('save', async () => {
        try {
          await atomicWriteNow(this.#path, JSON.stringify(this.#record, null, 2), { flush: true })
          return true
        } catch (error) {
          console.warn(`[settings] could not save: ${messageOf(error)}`)
          return false
        }
      }),
    )
  }
}
