// Writing a file whole: at every moment the old text or the new one is there, never a part of either.
import { copyFile, type FileHandle, open, readdir, rename, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { messageOf } from '../../core/base/errors.ts'
import { errorCode } from '../../services/data/failures.ts'
import { isTemporary } from '../../services/data/names.ts'

const tries = 6
const waitMs = 40
let count = 0

export interface WriteOptions {
  /** Reaches the disk before the old file is replaced. On for everything a person wrote. */
  flush?: boolean
  /** Readable by its owner only. */
  secret?: boolean
  /** The old file stays until this is fulfilled. */
  mayLand?: Promise<unknown>
}

/** Content that comes in pieces is never held whole; when they break off, the old file stays. */
export async function atomicWriteNow(
  path: string,
  content: string | Uint8Array | AsyncIterable<Uint8Array>,
  options: WriteOptions = {},
) {
  const temporary = `${path}.tmp-${process.pid}-${++count}`
  let file: FileHandle | undefined
  try {
    file = await open(temporary, 'wx', options.secret ? 0o600 : 0o666)
    const pieces = typeof content === 'string' || content instanceof Uint8Array ? [content] : content
    for await (const piece of pieces) await file.writeFile(piece)
    if (options.flush) await file.sync()
    await file.close()
    file = undefined
    await options.mayLand
    await patiently(() => rename(temporary, path)).catch(nameHeldFile)
    if (options.flush) await flushFolder(dirname(path))
  } catch (error) {
    await file?.close().catch(() => {})
    await rm(temporary, { force: true }).catch(() => {})
    throw error
  }
}

/** Windows refuses to replace a file that another program holds with the code of a missing right. The folder took the new file. */
function nameHeldFile(error: unknown): never {
  if (process.platform !== 'win32' || errorCode(error) !== 'EPERM') throw error
  throw Object.assign(new Error(messageOf(error), { cause: error }), { code: 'EBUSY' })
}

/** Until its folder is on the disk as well, a power cut may bring the old file back. Not every system can flush folders. */
async function flushFolder(path: string): Promise<void> {
  const folder = await open(path, 'r').catch(() => null)
  await folder?.sync().catch(() => {})
  await folder?.close().catch(() => {})
}

/** Copies a file and waits until the copy is on the disk. */
export async function copyWhole(from: string, to: string): Promise<void> {
  await copyFile(from, to)
  // The copy of a write-protected file is one too, and cannot be flushed everywhere.
  const copy = await open(to, 'r+').catch(() => null)
  try {
    await copy?.sync()
  } finally {
    await copy?.close()
  }
}

/** Repeats what fails because another program, often a virus scanner, holds the file for a moment. */
export async function patiently<T>(work: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++)
    try {
      return await work()
    } catch (error) {
      if (attempt === tries || !isHeld(error)) throw error
      await new Promise((done) => setTimeout(done, waitMs * attempt))
    }
}

function isHeld(error: unknown): boolean {
  return ['EBUSY', 'EACCES', 'EPERM'].includes(errorCode(error))
}

/** What an earlier run left behind when it was killed in the middle of a write. */
export async function removeStaleTemporaries(...folders: readonly string[]): Promise<void> {
  for (const folder of folders)
    for (const name of await readdir(folder).catch(() => []))
      if (isTemporary(name)) await rm(join(folder, name), { force: true }).catch(() => {})
}
