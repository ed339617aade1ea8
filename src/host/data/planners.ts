// The library, the planners and the settings they share: checked reading, and writing that loses nothing.
import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readdir, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { BookFileInfo, ReadResult, SharedReadResult } from '../../bridge/contract.ts'
import { Backups } from './backups.ts'
import { checkText, type TextCheck } from './check.ts'
import { keepDeleted } from './deleted.ts'
import type { FileKind } from './faults.ts'
import { bookOfFile, type DataFolder } from './folder.ts'
import { type PendingWork, Queues } from './pending.ts'
import { LockedFiles, readChecked, type Reading, stampOf } from './read.ts'
import { atomicWriteNow, explainFailure } from './write.ts'

export interface PlannerFilesOptions {
  folder: DataFolder
  pending: PendingWork
  now: () => Date
  check?: TextCheck
}

/**
 * Writes and deletions are queued by path, and reads wait for that queue. What a read finds out
 * about a file is kept in one shared record, which later decides whether the file may be replaced
 * or deleted.
 */
export class PlannerFiles {
  readonly backups: Backups
  readonly #folder: DataFolder
  readonly #pending: PendingWork
  readonly #reading: Reading
  readonly #queues = new Queues()

  constructor({ folder, pending, now, check = checkText }: PlannerFilesOptions) {
    this.#folder = folder
    this.#pending = pending
    // One object for all kinds of file: a path that readChecked locks here is the one that
    // deleteBook and #replace refuse.
    this.#reading = { check, now, locked: new LockedFiles() }
    this.backups = new Backups({ folder, pending, now, check })
  }

  readLibrary(): Promise<ReadResult> {
    return this.#read(this.#folder.file('library'), 'library')
  }

  writeLibrary(text: string): Promise<void> {
    return this.#write(this.#folder.file('library'), 'library', text)
  }

  async readBook(id: string): Promise<ReadResult> {
    return this.#read(await this.#folder.book(id), 'book')
  }

  async writeBook(id: string, text: string): Promise<void> {
    return this.#write(await this.#folder.book(id), 'book', text)
  }

  deleteBook(id: string): Promise<void> {
    return this.#pending.track(
      this.#folder.book(id).then((path) =>
        this.#queues.run(path, async () => {
          // Asked inside the queue, so that a lock set by work queued earlier counts. Only a file
          // that was already found unreadable in this run is refused; nothing is read here to find
          // out.
          if (this.#reading.locked.has(path)) throw new Error(`refusing to delete unreadable file: ${path}`)
          await keepDeleted(this.#folder, id, this.#reading.now())
        }),
      ),
    )
  }

  async listBooks(): Promise<string[]> {
    const names = await readdir(this.#folder.books).catch(() => [])
    // Names that belong to no planner give null and drop out; the set leaves one id where several
    // files lead to the same planner.
    return [...new Set(names.map(bookOfFile).filter((id) => id !== null))]
  }

  async bookInfo(id: string): Promise<BookFileInfo | null> {
    // Finding the path is inside the try as well, so an id that has no path also gives null.
    try {
      const { size, mtimeMs } = await stat(await this.#folder.book(id))
      return { size, mtime: Math.round(mtimeMs) }
    } catch {
      return null
    }
  }

  async readShared(): Promise<SharedReadResult> {
    const read = await this.#read(this.#folder.file('shared'), 'shared')
    return { ...read, revision: revisionOf(read) }
  }

  /** Refuses, with null, what was built on older settings than those in place. */
  async writeShared(text: string, revision: string): Promise<string | null> {
    const path = this.#folder.file('shared')
    return this.#pending.track(
      this.#queues.run(path, async () => {
        // Read again within the queue, so that no other write of this object comes between
        // comparing and replacing. It calls readChecked directly, since #read waits for the queue
        // that this job is part of.
        const current = await readChecked(path, 'shared', this.#reading)
        // A first save passes with 'missing' on both sides. An unreadable file goes on to
        // #replace, whose lock makes it throw: the caller then gets an error, not the null that
        // means older settings.
        if (current.status !== 'unreadable' && revisionOf(current) !== revision) return null
        await this.#replace(path, 'shared', text)
        // Made from the text just written, so the caller can save again without reading first.
        return revisionOf({ status: 'ok', text })
      }),
    )
  }

  /** Waits for the writes before it, so that a window reads what it has just written. */
  async #read(path: string, kind: FileKind): Promise<ReadResult> {
    await this.#queues.after(path)
    return readChecked(path, kind, this.#reading)
  }

  #write(path: string, kind: FileKind, text: string): Promise<void> {
    return this.#pending.track(this.#queues.run(path, () => this.#replace(path, kind, text)))
  }

  /**
   * The order matters: a faulty text is refused before the disk is touched, the lock is asked
   * after the read that may set it, and both backup steps run while the old file is still in
   * place.
   */
  async #replace(path: string, kind: FileKind, text: string): Promise<void> {
    const { locked, check } = this.#reading
    const fault = await check(kind, text)
    if (fault !== null) throw new Error(fault)
    // A planner that comes by import or sync may replace a file that nobody has read yet.
    if (!locked.isKnown(path) && existsSync(path)) await readChecked(path, kind, this.#reading)
    if (locked.has(path)) throw new Error(`refusing to overwrite unreadable file: ${path}`)
    await this.backups.beforeWrite()
    // Known with 120 bytes and now 121, the file counts as replaced. With the same size and a time
    // two seconds later it does not, as up to 3000 ms are allowed.
    if (await locked.isReplaced(path)) await this.backups.keepReplaced(path)
    try {
      await mkdir(dirname(path), { recursive: true })
      await atomicWriteNow(path, text, { flush: true })
    } catch (error) {
      throw explainFailure(error)
    }
    // Without the new stamp, the next write would take this one for the work of another program.
    locked.know(path, await stampOf(path))
  }
}

/**
 * Text gives the first 16 hex digits of its hash, any other state its own word. 'missing' has
 * other letters and another length, so it never equals a hash.
 */
function revisionOf(read: ReadResult): string {
  return read.status === 'ok' ? createHash('sha256').update(read.text).digest('hex').slice(0, 16) : read.status
}
