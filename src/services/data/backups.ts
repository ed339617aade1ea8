// Copies of the planners: one folder for each day, and one for each moment before a risky step.
import type { BackupEntry } from '../../bridge/contract.ts'
import { parseLibraryText } from '../../core/records/library.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { messageOf } from '../../core/base/errors.ts'
import { penSetsOnly, type TextCheck } from './faults.ts'
import { type DataFiles, exists, findFile, namesIn, textOrNull } from './files.ts'
import { backupPath, bookOfFile, bookPath, dataFiles, dataFolders, isDailyBackup, isTimedBackup } from './names.ts'
import { type PendingWork, Queues } from './pending.ts'
import { dayName, secondName } from './times.ts'

const dailyKept = 14
const timedKept = 10

interface Parts {
  files: DataFiles
  check: TextCheck
  now: () => Date
  /** Writes under way; a snapshot waits for them. */
  pending: PendingWork
}

export class Backups {
  readonly #parts: Parts
  readonly #runs = new Queues()
  /** The day whose backup stands; a write of another day makes one first. */
  #savedDay = ''

  constructor(parts: Parts) {
    this.#parts = parts
  }

  /** Today's backup: made when there is none yet. The path of its folder, or null when there is nothing to copy. */
  backupNow(): Promise<string | null> {
    return this.#runs.run('backup', () => this.#make(dayName(this.#parts.now())))
  }

  async snapshotNow(): Promise<string | null> {
    await this.#parts.pending.soFar()
    return this.#further()
  }

  /** Before a file is written that somebody else has changed meanwhile: what they wrote can be brought back from there. */
  async keepReplaced(path: string): Promise<void> {
    console.warn(`[backup] ${path} was changed by another program: a backup keeps that`)
    await this.#further().catch((error: unknown) => console.warn(`[backup] failed: ${messageOf(error)}`))
  }

  /** Before the first write of a day. A backup that fails holds no write back; the next write tries again. */
  async beforeWrite(): Promise<void> {
    const day = dayName(this.#parts.now())
    if (day === this.#savedDay) return
    try {
      await this.backupNow()
      this.#savedDay = day
    } catch (error) {
      console.warn(`[backup] failed: ${messageOf(error)}`)
    }
  }

  /** Newest first. */
  async list(): Promise<BackupEntry[]> {
    const names = (await this.#names()).filter((name) => isDailyBackup(name) || isTimedBackup(name))
    return Promise.all(
      names
        .toSorted()
        .toReversed()
        .map((name) => this.#describe(name)),
    )
  }

  async readBook(name: string, id: string): Promise<string | null> {
    try {
      const { files } = this.#parts
      return await textOrNull(files, await findFile(files, `${backupPath(name)}/${bookPath(id)}`))
    } catch {
      return null
    }
  }

  /** One named by its second, or by the next that is free: clocks are set back. */
  #further(): Promise<string | null> {
    return this.#runs.run('backup', async () => {
      const time = this.#parts.now()
      while (await exists(this.#parts.files, backupPath(secondName(time)))) time.setSeconds(time.getSeconds() + 1)
      return this.#make(secondName(time))
    })
  }

  #names(): Promise<string[]> {
    return namesIn(this.#parts.files, dataFolders.backups)
  }

  async #make(name: string): Promise<string | null> {
    const { files } = this.#parts
    const target = backupPath(name)
    const books = (await namesIn(files, dataFolders.books)).filter(bookOfFile)
    const hasLibrary = await exists(files, dataFiles.library)
    if (!hasLibrary && books.length === 0) return null
    if (await exists(files, target)) return files.fullPath(target)

    // A run that was killed may have left a part of one.
    for (const left of (await this.#names()).filter((other) => other.endsWith('.partial')))
      await files.remove(`${dataFolders.backups}/${left}`, true)
    const partial = `${target}.partial`
    await files.mkdirs(`${partial}/${dataFolders.books}`)
    try {
      const copied = [
        ...(hasLibrary ? [dataFiles.library] : []),
        ...books.map((file) => `${dataFolders.books}/${file}`),
      ]
      for (const path of copied) await files.copyFile(path, `${partial}/${path}`)
      const penSets = penSetsOnly((await textOrNull(files, dataFiles.shared)) ?? '')
      if (penSets) await files.writeAtomic(`${partial}/${dataFiles.penSets}`, penSets)
      await files.rename(partial, target)
    } catch (error) {
      // On a full disk a half copy would only take more room.
      await files.remove(partial, true).catch(() => {})
      throw error
    }
    await this.#prune(name, books)
    return files.fullPath(target)
  }

  /**
   * Removes the oldest folders, never the one just made: after a time with a wrong clock, later dates may fill all places.
   * While a file in it is damaged, or the file of a planner on the shelf is missing, nothing is removed: after some days no
   * good copy would be left.
   */
  async #prune(made: string, books: readonly string[]): Promise<void> {
    const { files, check } = this.#parts
    const target = backupPath(made)
    const soundText = async (kind: 'library' | 'book', path: string) => {
      const text = await textOrNull(files, `${target}/${path}`)
      if (text === null) throw new Error(`${path} cannot be read`)
      const fault = await check(kind, text)
      if (fault !== null) throw new Error(`${path}: ${fault}`)
      return text
    }
    try {
      for (const file of books) await soundText('book', `${dataFolders.books}/${file}`)
      if (await exists(files, `${target}/${dataFiles.library}`)) {
        const there = new Set(books.map(bookOfFile))
        const listed = parseLibraryText(await soundText('library', dataFiles.library)).books
        const missing = listed.find(({ id }) => !there.has(id.toUpperCase()))
        if (missing) throw new Error(`books/${missing.id}.json is missing`)
      }
    } catch (error) {
      return console.warn(`[backup] older ones stay: ${messageOf(error)}`)
    }

    const names = (await this.#names()).toSorted().toReversed()
    const rest = (kind: (name: string) => boolean, kept: number) =>
      names.filter((name) => kind(name) && name !== made).slice(kind(made) ? kept - 1 : kept)
    for (const name of [...rest(isDailyBackup, dailyKept), ...rest(isTimedBackup, timedKept)])
      await files
        .remove(backupPath(name), true)
        .catch((error: unknown) => console.warn(`[backup] could not remove ${name}: ${messageOf(error)}`))
  }

  async #describe(name: string): Promise<BackupEntry> {
    const { files } = this.#parts
    const path = backupPath(name)
    const entries = new Map<string, BookEntry>()
    try {
      const library = parseLibraryText((await textOrNull(files, `${path}/${dataFiles.library}`)) ?? '')
      for (const book of library.books) entries.set(book.id.toUpperCase(), book)
    } catch {
      // The planners are listed without their names.
    }
    const books = []
    for (const file of await namesIn(files, `${path}/${dataFolders.books}`)) {
      const id = bookOfFile(file)
      if (id === null) continue
      const size = (await files.stat(`${path}/${dataFolders.books}/${file}`))?.size ?? 0
      const entry = entries.get(id)
      books.push({ id, name: entry?.name ?? translate('이름 모를 플래너'), size, ...(entry && { entry }) })
    }
    return { day: name, path: files.fullPath(path), books }
  }
}
