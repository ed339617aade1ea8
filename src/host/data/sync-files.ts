// The secrets of the group that this computer synchronises with.
import { readFile, rm } from 'node:fs/promises'
import type { SyncCredentials, SyncCredentialsRead } from '../../bridge/contract.ts'
import { isRecord } from '../../core/base/json.ts'
import { errorCode } from '../../services/data/failures.ts'
import { type PendingWork, Queues } from '../../services/data/pending.ts'
import { pickCredentials } from '../../services/data/sync.ts'
import type { Secrets } from '../desktop/contract.ts'
import type { DataFolder } from './folder.ts'
import { atomicWriteNow } from './write.ts'

/**
 * Keeps one file in one of two forms: { v: 1, sealed } where the system can seal, else { v: 1,
 * plain }. Reading goes by the form it finds, not by what the system can do now.
 */
export class SyncFiles {
  readonly #folder: DataFolder
  readonly #pending: PendingWork
  readonly #sealing: Secrets
  readonly #queues = new Queues()

  constructor(folder: DataFolder, pending: PendingWork, sealing: Secrets) {
    this.#folder = folder
    this.#pending = pending
    this.#sealing = sealing
  }

  async getCredentials(): Promise<SyncCredentialsRead> {
    const path = this.#folder.file('credentials')
    // Lets a change that is still queued finish, so that a read after setCredentials does not see
    // the old file.
    await this.#queues.after(path)
    try {
      const stored: unknown = JSON.parse(await readFile(path, 'utf8'))
      if (!isRecord(stored) || stored.v !== 1) throw new Error('unknown form')
      const sealed = typeof stored.sealed === 'string'
      const credentials = pickCredentials(sealed ? await this.#unseal(String(stored.sealed)) : stored.plain)
      // Reached when the seal cannot be opened and when fields do not pass. Both end below as
      // 'unreadable'.
      if (!credentials) throw new Error('bad fields')
      return { credentials, problem: null, secure: sealed }
    } catch (error) {
      // The file stays until the user joins or leaves a group: a later start may be able to open it.
      const problem = errorCode(error) === 'ENOENT' ? null : 'unreadable'
      // A trial seal: without usable credentials, secure tells whether new ones would be sealed.
      // Above, it tells how the stored ones are kept.
      return { credentials: null, problem, secure: (await this.#sealing.seal('')) !== null }
    }
  }

  async setCredentials(credentials: SyncCredentials | null): Promise<void> {
    const path = this.#folder.file('credentials')
    const picked = credentials && pickCredentials(credentials)
    // Thrown before anything is queued, so bad credentials leave the present file as it was.
    if (credentials && !picked) throw new Error('잘못된 동기화 자격이에요.')
    await this.#pending.track(
      this.#queues.run(path, async () => {
        // Null means leaving the group. With force this also works when there is no file.
        if (!picked) return rm(path, { force: true })
        const sealed = await this.#sealing.seal(JSON.stringify(picked))
        // Null from seal means that the system cannot do it. The fields are then written readable,
        // and the secret option below keeps the file to its owner.
        const stored = sealed === null ? { v: 1, plain: picked } : { v: 1, sealed }
        await atomicWriteNow(path, JSON.stringify(stored), { flush: true, secret: true })
      }),
    )
  }

  /**
   * Null when the seal cannot be opened. Opened text that is no JSON throws, which getCredentials
   * catches.
   */
  async #unseal(sealed: string): Promise<unknown> {
    const text = await this.#sealing.unseal(sealed)
    return text === null ? null : JSON.parse(text)
  }
}
