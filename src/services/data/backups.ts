// Copies of the planners: one folder for each day, and one for each moment before a risky step.
import type { BackupEntry } from '../../bridge/contract.ts'
import { messageOf } from '../../core/base/errors.ts'
import { bookOf, entriesOf, listDeleted } from './deleted.ts'
import { explainFailure } from './failures.ts'
import { penSetsOnly, type TextCheck } from './faults.ts'
import { type DataFiles, exists, findFile, namesIn, textOrNull } from './files.ts'
import {
  backupBookPath,
  backupPath,
  bookOfFile,
  dataFiles,
  dataFolders,
  isDailyBackup,
  isTimedBackup,
} from './names.ts'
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

  /** Newest first, before all the deleted planners: no other copy has their last words. */
  async list(): Promise<BackupEntry[]> {
    const names = (await this.#names()).filter((name) => isDailyBackup(name) || isTimedBackup(name))
    const backups = await Promise.all(
      names
        .toSorted()
        .toReversed()
        .map((name) => this.#describe(name)),
    )
    const deleted = await listDeleted(this.#parts.files, backups)
    return deleted ? [deleted, ...backups] : backups
  }

  async readBook(name: string, id: string): Promise<string | null> {
    try {
      const { files } = this.#parts
      return await textOrNull(files, await findFile(files, backupBookPath(name, id)))
    } catch {
      return null
    }
  }

  /** As the newest backup has them that has any. */
  async readPenSets(): Promise<string | null> {
    for (const name of (await this.#names()).toSorted().toReversed()) {
      const text = await textOrNull(this.#parts.files, `${dataFolders.backups}/${name}/${dataFiles.penSets}`)
      const sets = text && penSetsOnly(text)
      if (sets) return sets
    }
    return null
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
    try {
      await files.mkdirs(`${partial}/${dataFolders.books}`)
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
      throw explainFailure(error)
    }
    await this.#prune(name)
    return files.fullPath(target)
  }

  /**
   * Removes the oldest folders, never the one just made: after a time with a wrong clock, later dates may fill all places. The last
   * good copy of a damaged or missing file stays as well.
   */
  async #prune(made: string): Promise<void> {
    const { files } = this.#parts
    const names = (await this.#names()).toSorted().toReversed()
    const rest = (kind: (name: string) => boolean, kept: number) =>
      names.filter((name) => kind(name) && name !== made).slice(kind(made) ? kept - 1 : kept)
    const old = [...rest(isDailyBackup, dailyKept), ...rest(isTimedBackup, timedKept)]
    if (old.length === 0) return
    try {
      const needed = await this.#lastGood([made, ...names.filter((name) => name !== made)])
      for (const name of old.filter((each) => !needed.has(each)))
        await files
          .remove(backupPath(name), true)
          .catch((error: unknown) => console.warn(`[backup] could not remove ${name}: ${messageOf(error)}`))
    } catch (error) {
      console.warn(`[backup] older ones stay: ${messageOf(error)}`)
    }
  }

  /**
   * The first of these backups that has a sound list of planners, and for each planner of that list the first that has it whole. A file
   * that no shelf has keeps no backup, since its planner was deleted; while the newest list is damaged, nobody can tell.
   */
  async #lastGood(names: readonly string[]): Promise<Set<string>> {
    const { files, check } = this.#parts
    const needed = new Set<string>()
    const find = async (kind: 'library' | 'book', read: (name: string) => Promise<string | null>) => {
      for (const name of names) {
        const text = await read(name)
        if (text === null || (await check(kind, text)) !== null) continue
        needed.add(name)
        return { name, text }
      }
      return null
    }
    const list = await find('library', (name) => textOrNull(files, `${backupPath(name)}/${dataFiles.library}`))
    const listed = entriesOf(list && list.text).keys()
    const shelf = new Set([...listed, ...(list?.name === names[0] ? [] : await this.#booksIn(names[0]!))])
    for (const id of shelf) await find('book', (name) => this.readBook(name, id))
    return needed
  }

  async #booksIn(name: string): Promise<string[]> {
    const found = await namesIn(this.#parts.files, `${backupPath(name)}/${dataFolders.books}`)
    return found.map(bookOfFile).filter((id) => id !== null)
  }

  async #describe(name: string): Promise<BackupEntry> {
    const { files } = this.#parts
    const path = backupPath(name)
    const entries = entriesOf(await textOrNull(files, `${path}/${dataFiles.library}`))
    const books = []
    for (const file of await namesIn(files, `${path}/${dataFolders.books}`)) {
      const id = bookOfFile(file)
      if (id === null) continue
      const size = (await files.stat(`${path}/${dataFolders.books}/${file}`))?.size ?? 0
      books.push(bookOf(id, size, entries.get(id)))
    }
    return { day: name, path: files.fullPath(path), books }
  }
}
