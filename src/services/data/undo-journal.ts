// The undo history of each planner, kept across restarts.
import { utf8Length } from '../../core/base/json.ts'
import type { TextCheck } from './faults.ts'
import { type FileApi, textOrNull } from './files.ts'
import { dataFolders, journalPath } from './names.ts'
import { type PendingWork, Queues } from './pending.ts'

const mostBytes = 16 * 1024 * 1024

export class UndoJournal {
  readonly #files: FileApi
  readonly #pending: PendingWork
  readonly #check: TextCheck
  readonly #queues = new Queues()

  constructor(files: FileApi, pending: PendingWork, check: TextCheck) {
    this.#files = files
    this.#pending = pending
    this.#check = check
  }

  /** Null when there is none, or none that can be used. */
  async read(id: string): Promise<string | null> {
    const path = journalPath(id)
    await this.#queues.after(path)
    const file = await this.#files.stat(path)
    return file && !file.dir && file.size <= mostBytes ? textOrNull(this.#files, path) : null
  }

  async write(id: string, text: string): Promise<void> {
    const path = journalPath(id)
    // No character takes more than three bytes, so most texts need not be counted.
    if (text.length * 3 > mostBytes && utf8Length(text) > mostBytes) throw new Error('undo record too big')
    await this.#pending.track(
      this.#queues.run(path, async () => {
        const fault = await this.#check('journal', text, id)
        if (fault !== null) throw new Error(fault)
        await this.#files.mkdirs(dataFolders.undo)
        await this.#files.writeAtomic(path, text)
      }),
    )
  }

  async remove(id: string): Promise<void> {
    const path = journalPath(id)
    await this.#pending.track(this.#queues.run(path, () => this.#files.remove(path)))
  }
}
