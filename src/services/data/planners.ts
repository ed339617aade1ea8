// The library, the planners and the settings they share: checked reading, and writing that loses nothing.
import type { BookFileInfo, ReadResult, SharedReadResult, TextInPieces } from '../../bridge/contract.ts'
import { sha256Hex } from '../../core/base/digest.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { Backups } from './backups.ts'
import { entriesOf, keepDeleted } from './deleted.ts'
import { explainFailure } from './failures.ts'
import type { FileKind, TextCheck } from './faults.ts'
import { type DataFiles, findFile, namesIn, textOrNull } from './files.ts'
import { approach, type Landing } from './landing.ts'
import { LastEdits } from './last-edits.ts'
import { bookOfFile, bookPath, dataFiles, dataFolders } from './names.ts'
import { type PendingWork, Queues } from './pending.ts'
import { LockedFiles, readChecked, type Reading, setAside } from './read.ts'

export interface PlannerFilesOptions {
  files: DataFiles
  pending: PendingWork
  now: () => Date
  check: TextCheck
}

/**
 * Every call joins the queue of its file, and counts as pending, before it first waits: so calls take effect in the order in
 * which they were made, a window reads what it has just written, and a snapshot holds every write asked for before it.
 */
export class PlannerFiles {
  readonly backups: Backups
  readonly #files: DataFiles
  readonly #pending: PendingWork
  readonly #reading: Reading
  readonly #queues = new Queues()
  readonly #edits: LastEdits
  /** As the list had them before its last changes: other devices take a planner from the list before its file is deleted. */
  readonly #listed = new Map<string, BookEntry>()
  #ahead: { readonly path: string; readonly text: string; readonly landing: Landing } | null = null

  constructor({ files, pending, now, check }: PlannerFilesOptions) {
    this.#files = files
    this.#pending = pending
    this.#reading = { files, check, now, locked: new LockedFiles() }
    this.#edits = new LastEdits(this.#reading, pending)
    this.backups = new Backups({ files, pending, now, check })
  }

  readLibrary(): Promise<ReadResult> {
    return this.#read(dataFiles.library, 'library')
  }

  writeLibrary(text: string): Promise<void> {
    return this.#change(dataFiles.library, async () => {
      for (const [id, entry] of entriesOf(await textOrNull(this.#files, dataFiles.library))) this.#listed.set(id, entry)
      await this.#replace(dataFiles.library, 'library', text)
    })
  }

  async readBook(id: string): Promise<ReadResult> {
    const path = bookPath(id)
    return this.#queues.run(path, async () => {
      const read = await readChecked(await this.#wholeBook(id), 'book', this.#reading)
      return read.status === 'ok' ? { ...read, text: this.#edits.withLeft(id, read.text) } : read
    })
  }

  /**
   * Lets a window have the file as it is, which spares this end of it ten years of text. Whoever cannot read it asks for `readBook`,
   * and before anything replaces it, it is checked here as well. Null for a file that was found unreadable, where `readBook` alone tells
   * whether it may be written again, and for one that lacks something.
   */
  async passOn<T>(id: string, read: (path: string) => Promise<T>): Promise<T | null> {
    const path = bookPath(id)
    return this.#queues.run(path, async () => {
      const found = await this.#wholeBook(id)
      if (this.#reading.locked.has(found) || this.#edits.hasLeft(id)) return null
      const stamp = await this.#files.stat(found)
      const passed = await read(found)
      if (stamp) this.#reading.locked.seen(found, stamp)
      return passed
    })
  }

  async writeBook(id: string, text: string | TextInPieces): Promise<void> {
    const path = bookPath(id)
    const settled = this.#edits.fileComes(id, text)
    return this.#change(path, async () => {
      let hasLanded = false
      try {
        await this.#replace(await findFile(this.#files, path), 'book', text)
        hasLanded = true
      } finally {
        settled(hasLanded)
      }
    })
  }

  /** What the open planner has beyond its file. Texts of it that are handed over from now on have it, too. */
  async keepEdits(id: string, text: string): Promise<void> {
    return this.#edits.keep(id, text)
  }

  /** Whoever reads a planner follows a run, or a window, that may have ended before it could write all of it. */
  async #wholeBook(id: string): Promise<string> {
    const found = await findFile(this.#files, bookPath(id))
    await this.#edits.putIn(id, found)
    return found
  }

  /**
   * For a planner that is about to be written for the first time: its text is checked, and lies on the disk beside its place, when
   * `writeBook` comes with it. If that never comes, the next start clears it away.
   */
  prepareBook(id: string, text: string): void {
    this.#ahead?.landing.giveUp()
    const path = bookPath(id)
    this.#ahead = { path, text, landing: approach(this.#reading, path, 'book', text) }
  }

  async deleteBook(id: string): Promise<void> {
    const path = bookPath(id)
    return this.#change(path, async () => {
      if (this.#reading.locked.has(path))
        throw new Error(`refusing to delete unreadable file: ${this.#files.fullPath(path)}`)
      await this.#wholeBook(id)
      await keepDeleted(this.#files, id, this.#reading.now(), this.#listed.get(id.toUpperCase())).catch(
        (error: unknown) => {
          throw explainFailure(error)
        },
      )
      await this.#edits.forget(id)
    })
  }

  async listBooks(): Promise<string[]> {
    const names = await namesIn(this.#files, dataFolders.books)
    return [...new Set(names.map(bookOfFile).filter((id) => id !== null))]
  }

  async bookInfo(id: string): Promise<BookFileInfo | null> {
    try {
      const found = await this.#files.stat(await findFile(this.#files, bookPath(id)))
      return found && !found.dir ? { size: found.size, mtime: found.mtime } : null
    } catch {
      return null
    }
  }

  async readShared(): Promise<SharedReadResult> {
    const read = await this.#read(dataFiles.shared, 'shared')
    return { ...read, revision: revisionOf(read) }
  }

  /** Refuses, with null, what was built on older settings than those in place. */
  writeShared(text: string, revision: string): Promise<string | null> {
    const path = dataFiles.shared
    return this.#change(path, async () => {
      const current = await readChecked(path, 'shared', this.#reading)
      if (current.status !== 'unreadable' && revisionOf(current) !== revision) return null
      await this.#replace(path, 'shared', text)
      return revisionOf({ status: 'ok', text })
    })
  }

  /** Makes room for a new file in place of a damaged one. Answers what the backups have of its content, if anything. */
  async setAside(file: 'library' | 'shared'): Promise<string | null> {
    const path = dataFiles[file]
    await this.#change(path, () => setAside(this.#reading, path))
    return file === 'shared' ? this.backups.readPenSets() : null
  }

  #read(path: string, kind: FileKind): Promise<ReadResult> {
    return this.#queues.run(path, () => readChecked(path, kind, this.#reading))
  }

  #change<T>(path: string, work: () => Promise<T>): Promise<T> {
    return this.#pending.track(this.#queues.run(path, work))
  }

  async #replace(path: string, kind: FileKind, text: string | TextInPieces): Promise<void> {
    const { files, locked } = this.#reading
    const begin = () => approach(this.#reading, path, kind, text)
    const landing = this.#takeAhead(path, text) ?? begin()
    try {
      await this.#beforeReplacing(path, kind)
    } catch (error) {
      landing.giveUp()
      throw error
    }
    // A text made ready may have been cleared away, and a backup that found no room has given back what it took.
    await landing.land().catch(() => begin().land())
    locked.know(path, await files.stat(path))
  }

  #takeAhead(path: string, text: string | TextInPieces): Landing | null {
    const ahead = this.#ahead
    if (ahead?.path !== path) return null
    this.#ahead = null
    if (ahead.text === text) return ahead.landing
    ahead.landing.giveUp()
    return null
  }

  async #beforeReplacing(path: string, kind: FileKind): Promise<void> {
    const { files, locked } = this.#reading
    // A planner that comes by import or sync may replace a file that nobody has read yet.
    const unread = locked.isChecked(path) ? null : await files.stat(path)
    if (unread && !locked.isReplaced(path, unread)) await readChecked(path, kind, this.#reading)
    if (locked.has(path)) throw new Error(`refusing to overwrite unreadable file: ${files.fullPath(path)}`)
    await this.backups.beforeWrite()
    if (locked.isReplaced(path, await files.stat(path))) await this.backups.keepReplaced(files.fullPath(path))
  }
}

function revisionOf(read: ReadResult): string {
  return read.status === 'ok' ? sha256Hex(read.text).slice(0, 16) : read.status
}
