// Reading a file of the data folder. One that cannot be read is copied aside and left alone for the rest of the run.
import type { ReadResult } from '../../bridge/contract.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { FileKind, TextCheck } from './faults.ts'
import { type DataFiles, exists, type FileFacts, folderOf, freeName, inFolder, nameOf } from './files.ts'
import { dayName, secondName } from './times.ts'

/** Some file systems keep times in steps of two seconds. */
const sameTimeMs = 3000

/** Files that were found unreadable in this run: nothing overwrites or removes them. */
export class LockedFiles {
  readonly #locked = new Set<string>()
  readonly #known = new Map<string, FileFacts | null>()
  /** Those of the known files that nobody has checked. */
  readonly #unchecked = new Set<string>()

  lock(path: string): void {
    this.#locked.add(path.toLowerCase())
  }

  has(path: string): boolean {
    return this.#locked.has(path.toLowerCase())
  }

  /** The file was read whole, was missing, or is what this run wrote: replacing it loses nothing. */
  know(path: string, stamp: FileFacts | null): void {
    this.#known.set(path.toLowerCase(), stamp)
    this.#locked.delete(path.toLowerCase())
    this.#unchecked.delete(path.toLowerCase())
  }

  /** It was handed on as it is. */
  seen(path: string, stamp: FileFacts | null): void {
    if (this.isChecked(path)) return
    this.#known.set(path.toLowerCase(), stamp)
    this.#unchecked.add(path.toLowerCase())
  }

  isChecked(path: string): boolean {
    return this.#known.has(path.toLowerCase()) && !this.#unchecked.has(path.toLowerCase())
  }

  /** Another program, or another computer that shares the folder, has written the file since this run knew it. */
  isReplaced(path: string, now: FileFacts | null): boolean {
    const known = this.#known.get(path.toLowerCase())
    if (known === undefined || now === null) return false
    return known === null || known.size !== now.size || Math.abs(known.mtime - now.mtime) > sameTimeMs
  }
}

export interface Reading {
  files: DataFiles
  check: TextCheck
  locked: LockedFiles
  now: () => Date
}

export async function readChecked(path: string, kind: FileKind, reading: Reading): Promise<ReadResult> {
  const { files, check, locked, now } = reading
  const stamp = await files.stat(path)
  const read = await files.readText(path)
  if (read.status === 'error') return giveUp(read.error)
  const fault = read.status === 'ok' ? await check(kind, read.text) : null
  if (fault !== null) return giveUp(fault)
  locked.know(path, read.status === 'ok' ? stamp : null)
  return read

  async function giveUp(error: string): Promise<ReadResult> {
    locked.lock(path)
    const quarantined = await quarantineCopy(files, path, now())
    console.warn(`[storage] unreadable ${files.fullPath(path)}: ${error}${quarantined ? ` → copy ${quarantined}` : ''}`)
    return { status: 'unreadable', error, quarantined }
  }
}

/** A person goes on without what a file held: it stays beside the new one under another name. */
export async function setAside({ files, locked, now }: Omit<Reading, 'check'>, path: string): Promise<void> {
  if (await exists(files, path)) {
    // Bytes that the disk no longer gives can only be moved.
    if (await quarantineCopy(files, path, now())) await files.remove(path)
    else await files.rename(path, await freeName(files, unreadableStem(path, now())))
  }
  locked.know(path, null)
}

const unreadableStart = (path: string) => `${nameOf(path)}.unreadable-`
const unreadableStem = (path: string, time: Date) =>
  inFolder(folderOf(path), `${unreadableStart(path)}${dayName(time).replaceAll('-', '')}-${secondName(time).slice(-6)}`)

const mostCopiesInASecond = 20

/** Copies the damaged file beside itself, once for each content. The full path of the copy; null when that fails. */
async function quarantineCopy(files: DataFiles, path: string, time: Date): Promise<string | null> {
  const folder = folderOf(path)
  try {
    for (const name of (await files.list(folder)).toSorted()) {
      const copy = inFolder(folder, name)
      if (name.startsWith(unreadableStart(path)) && name.endsWith('.json') && (await files.sameBytes(path, copy)))
        return files.fullPath(copy)
    }
    const stem = unreadableStem(path, time)
    for (let count = 1; count <= mostCopiesInASecond; count++) {
      const copy = `${stem}${count > 1 ? `-${count}` : ''}.json`
      if (await files.copyNoReplace(path, copy)) return files.fullPath(copy)
    }
  } catch (error) {
    console.warn(`[storage] could not copy ${files.fullPath(path)}: ${messageOf(error)}`)
  }
  return null
}
