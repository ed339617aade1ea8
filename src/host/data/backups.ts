// Copies of the planners: one folder for each day, and one for each moment before a risky step.
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import type { BackupEntry } from '../../bridge/contract.ts'
import { parseLibraryText } from '../../core/records/library.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import type { TextCheck } from './check.ts'
import { penSetsOnly } from './faults.ts'
import { bookOfFile, type DataFolder, isDailyBackup, isTimedBackup } from './folder.ts'
import { type PendingWork, Queues } from './pending.ts'
import { decode, messageOf } from './read.ts'
import { dayName, secondName } from './times.ts'
import { atomicWriteNow, copyWhole, patiently } from './write.ts'

const dailyKept = 14
const timedKept = 10

interface Parts {
  folder: DataFolder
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
      return await readFile(await this.#parts.folder.backupBook(name, id), 'utf8')
    } catch {
      return null
    }
  }

  /** One named by its second, or by the next that is free: clocks are set back. */
  #further(): Promise<string | null> {
    return this.#runs.run('backup', () => {
      const time = this.#parts.now()
      while (existsSync(this.#parts.folder.backup(secondName(time)))) time.setSeconds(time.getSeconds() + 1)
      return this.#make(secondName(time))
    })
  }

  #names(): Promise<string[]> {
    return readdir(this.#parts.folder.backups).catch(() => [])
  }

  async #make(name: string): Promise<string | null> {
    const { folder } = this.#parts
    const target = folder.backup(name)
    const books = (await readdir(folder.books).catch(() => [])).filter(bookOfFile)
    const hasLibrary = existsSync(folder.file('library'))
    if (!hasLibrary && books.length === 0) return null
    if (existsSync(target)) return target

    // A run that was killed may have left a part of one.
    for (const left of (await this.#names()).filter((other) => other.endsWith('.partial')))
      await rm(join(folder.backups, left), { recursive: true, force: true })
    const partial = `${target}.partial`
    await mkdir(join(partial, 'books'), { recursive: true })
    try {
      if (hasLibrary) await copyWhole(folder.file('library'), join(partial, 'library.json'))
      for (const file of books) await copyWhole(join(folder.books, file), join(partial, 'books', file))
      const penSets = penSetsOnly(await readFile(folder.file('shared'), 'utf8').catch(() => ''))
      if (penSets) await atomicWriteNow(join(partial, 'pen-sets-backup.json'), penSets, { flush: true })
      await patiently(() => rename(partial, target))
    } catch (error) {
      // On a full disk a half copy would only take more room.
      await rm(partial, { recursive: true, force: true }).catch(() => {})
      throw error
    }
    await this.#prune(name, books)
    return target
  }

  /**
   * Removes the oldest folders, never the one just made: after a time with a wrong clock, later dates may fill all places.
   * While a file in it is damaged, or the file of a planner on the shelf is missing, nothing is removed: after some days no
   * good copy would be left.
   */
  async #prune(made: string, books: readonly string[]): Promise<void> {
    const { folder, check } = this.#parts
    const target = folder.backup(made)
    const soundText = async (kind: 'library' | 'book', path: string) => {
      const text = decode(await readFile(join(target, path)))
      const fault = await check(kind, text)
      if (fault !== null) throw new Error(`${path}: ${fault}`)
      return text
    }
    try {
      for (const file of books) await soundText('book', join('books', file))
      if (existsSync(join(target, 'library.json'))) {
        const there = new Set(books.map(bookOfFile))
        const listed = parseLibraryText(await soundText('library', 'library.json')).books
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
      await rm(folder.backup(name), { recursive: true, force: true }).catch((error: unknown) =>
        console.warn(`[backup] could not remove ${name}: ${messageOf(error)}`),
      )
  }

  async #describe(name: string): Promise<BackupEntry> {
    const path = this.#parts.folder.backup(name)
    const entries = new Map<string, BookEntry>()
    try {
      const library = parseLibraryText(await readFile(join(path, 'library.json'), 'utf8'))
      for (const book of library.books) entries.set(book.id.toUpperCase(), book)
    } catch {
      // The planners are listed without their names.
    }
    const books = []
    for (const file of await readdir(join(path, 'books')).catch(() => [])) {
      const id = bookOfFile(file)
      if (id === null) continue
      const size = await stat(join(path, 'books', file)).then(
        (found) => found.size,
        () => 0,
      )
      const entry = entries.get(id)
      books.push({ id, name: entry?.name ?? translate('이름 모를 플래너'), size, ...(entry && { entry }) })
    }
    return { day: name, path, books }
  }
}
