// Reading a file of the data folder. One that cannot be read is copied aside and left alone for the rest of the run.
import { constants } from 'node:fs'
import { copyFile, readdir, readFile, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { ReadResult } from '../../bridge/contract.ts'
import type { TextCheck } from './check.ts'
import type { FileKind } from './faults.ts'
import { dayName, secondName } from './times.ts'
import { errorCode, patiently } from './write.ts'

/** Some file systems keep times in steps of two seconds. */
const sameTimeMs = 3000

interface Stamp {
  readonly size: number
  readonly mtimeMs: number
}

/** How a file stands on the disk; null while there is none. */
export async function stampOf(path: string): Promise<Stamp | null> {
  const found = await stat(path).catch(() => null)
  return found && { size: found.size, mtimeMs: found.mtimeMs }
}

/** Files that were found unreadable in this run: nothing overwrites or removes them. */
export class LockedFiles {
  readonly #locked = new Set<string>()
  readonly #known = new Map<string, Stamp | null>()

  lock(path: string): void {
    this.#locked.add(path.toLowerCase())
  }

  has(path: string): boolean {
    return this.#locked.has(path.toLowerCase())
  }

  /** The file was read whole, was missing, or is what this run wrote: replacing it loses nothing. */
  know(path: string, stamp: Stamp | null): void {
    this.#known.set(path.toLowerCase(), stamp)
    this.#locked.delete(path.toLowerCase())
  }

  isKnown(path: string): boolean {
    return this.#known.has(path.toLowerCase())
  }

  /** Another program, or another computer that shares the folder, has written the file since this run knew it. */
  async isReplaced(path: string): Promise<boolean> {
    const known = this.#known.get(path.toLowerCase())
    const now = await stampOf(path)
    if (known === undefined || now === null) return false
    return known === null || known.size !== now.size || Math.abs(known.mtimeMs - now.mtimeMs) > sameTimeMs
  }
}

export interface Reading {
  check: TextCheck
  locked: LockedFiles
  now: () => Date
}

export async function readChecked(path: string, kind: FileKind, { check, locked, now }: Reading): Promise<ReadResult> {
  let text: string
  const stamp = await stampOf(path)
  try {
    text = decode(await patiently(() => readFile(path)))
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') return giveUp(messageOf(error))
    locked.know(path, null)
    return { status: 'missing' }
  }
  const fault = await check(kind, text)
  if (fault !== null) return giveUp(fault)
  locked.know(path, stamp)
  return { status: 'ok', text }

  async function giveUp(error: string): Promise<ReadResult> {
    locked.lock(path)
    const quarantined = await quarantineCopy(path, now())
    console.warn(`[storage] unreadable ${path}: ${error}${quarantined ? ` → copy ${quarantined}` : ''}`)
    return { status: 'unreadable', error, quarantined }
  }
}

/** Copies the damaged file beside itself, once for each content; null when that fails. */
export async function quarantineCopy(path: string, time: Date): Promise<string | null> {
  const folder = dirname(path)
  const start = `${basename(path)}.unreadable-`
  try {
    const content = await readFile(path)
    for (const name of (await readdir(folder)).toSorted())
      if (name.startsWith(start) && name.endsWith('.json') && content.equals(await readFile(join(folder, name))))
        return join(folder, name)
    const stem = join(folder, `${start}${dayName(time).replaceAll('-', '')}-${secondName(time).slice(-6)}`)
    return await copyToFreeName(path, stem, 20)
  } catch (error) {
    console.warn(`[storage] could not copy ${path}: ${messageOf(error)}`)
    return null
  }
}

async function copyToFreeName(path: string, stem: string, most: number): Promise<string | null> {
  for (let count = 1; count <= most; count++) {
    const target = `${stem}${count > 1 ? `-${count}` : ''}.json`
    try {
      await copyFile(path, target, constants.COPYFILE_EXCL)
      return target
    } catch (error) {
      if (errorCode(error) !== 'EEXIST') throw error
    }
  }
  return null
}

/** Fails on bytes that are no UTF-8: read with replacement signs, they would be lost at the next save. */
export const decode = (bytes: Uint8Array) => new TextDecoder('utf-8', { fatal: true }).decode(bytes)

export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
