// The undo history of each planner, kept across restarts.
import { mkdir, readFile, rm, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { checkText, type TextCheck } from './check.ts'
import type { DataFolder } from './folder.ts'
import { type PendingWork, Queues } from './pending.ts'
import { atomicWriteNow } from './write.ts'

/**
 * Both directions keep this bound: `write` throws above it, while `read` answers null for a larger
 * file. Exactly 16 MiB passes in both.
 */
const mostBytes = 16 * 1024 * 1024

export class UndoJournal {
  readonly #folder: DataFolder
  readonly #pending: PendingWork
  readonly #check: TextCheck
  readonly #queues = new Queues()

  constructor(folder: DataFolder, pending: PendingWork, check: TextCheck = checkText) {
    this.#folder = folder
    this.#pending = pending
    this.#check = check
  }

  /** Null when there is none, or none that can be used. */
  async read(id: string): Promise<string | null> {
    // Waiting on the queue of this path first keeps a read from overtaking a write or removal that
    // was asked for earlier.
    const path = this.#folder.journal(id)
    await this.#queues.after(path)
    try {
      const file = await stat(path)
      return file.isFile() && file.size <= mostBytes ? await readFile(path, 'utf8') : null
    } catch {
      return null
    }
  }

  async write(id: string, text: string): Promise<void> {
    const path = this.#folder.journal(id)
    // Counted in UTF-8 bytes, not in characters: six million Korean syllables take 18,000,000
    // bytes and are refused, since the limit is 16,777,216. This happens before anything is
    // queued.
    if (Buffer.byteLength(text) > mostBytes) throw new Error('undo record too big')
    await this.#pending.track(
      this.#queues.run(path, async () => {
        // Inside the queued work and ahead of any change to the disk, so a text that is refused
        // leaves the earlier journal as it was.
        const fault = await this.#check('journal', text, id)
        if (fault !== null) throw new Error(fault)
        await mkdir(dirname(path), { recursive: true })
        await atomicWriteNow(path, text, { flush: true })
      }),
    )
  }

  async remove(id: string): Promise<void> {
    const path = this.#folder.journal(id)
    // With `force` a journal that does not exist counts as removed.
    await this.#pending.track(this.#queues.run(path, () => rm(path, { force: true })))
  }
}
