// The files of a folder on this computer's disk, as the services ask for them.
import { isUtf8 } from 'node:buffer'
import { constants } from 'node:fs'
import { copyFile, mkdir, readdir, readFile, rename, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { wholeText } from '../../bridge/records.ts'
import { errorCode } from '../../services/data/failures.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { DataFiles } from '../../services/data/files.ts'
import { atomicWriteNow, copyWhole, patiently } from './write.ts'

/** How folders are made among the planners: nobody else who uses this computer can look into them. */
export const ownFolder = { recursive: true, mode: 0o700 } as const

export interface DiskFiles extends DataFiles {
  /** Null for a file that is missing, cannot be read or is no text. */
  readBytes(path: string): Promise<Buffer | null>
}

/**
 * Each path that comes in is relative to root. A failure becomes an answer only in readText,
 * readBytes, stat and, for a taken name, copyNoReplace; the other calls pass it on to the caller.
 */
export function diskFiles(root: string): DiskFiles {
  const fullPath = (path: string) => join(root, path)
  const read = (path: string) => patiently(() => readFile(fullPath(path)))
  return {
    fullPath,
    async readText(path) {
      try {
        // With fatal, bytes that are no UTF-8 throw and end as 'error'. Without it they would turn
        // into replacement signs, which a later save would write back.
        return { status: 'ok', text: new TextDecoder('utf-8', { fatal: true }).decode(await read(path)) }
      } catch (error) {
        // Only ENOENT counts as missing: a file that is there but cannot be read must not look
        // like one that was never written.
        return errorCode(error) === 'ENOENT' ? { status: 'missing' } : { status: 'error', error: messageOf(error) }
      }
    },
    async readBytes(path) {
      const bytes = await read(path).catch(() => null)
      // An empty file gives an empty buffer, not null.
      return bytes && isUtf8(bytes) ? bytes : null
    },
    writeAtomic: (path, text, mayLand) => atomicWriteNow(fullPath(path), wholeText(text), { flush: true, mayLand }),
    async copyNoReplace(from, to) {
      try {
        // The flag makes looking and copying one step, so a file that appears in between is not
        // overwritten.
        await copyFile(fullPath(from), fullPath(to), constants.COPYFILE_EXCL)
        return true
      } catch (error) {
        if (errorCode(error) === 'EEXIST') return false
        throw error
      }
    },
    sameBytes: async (one, other) => (await readFile(fullPath(one))).equals(await readFile(fullPath(other))),
    list: (path) => readdir(fullPath(path)),
    async stat(path) {
      const found = await stat(fullPath(path)).catch(() => null)
      // Null after any failure, not just for a missing file. Times become whole milliseconds:
      // 1700.6 gives 1701.
      return found && { dir: found.isDirectory(), size: found.size, mtime: Math.round(found.mtimeMs) }
    },
    mkdirs: async (path) => void (await mkdir(fullPath(path), ownFolder)),
    rename: (from, to) => patiently(() => rename(fullPath(from), fullPath(to))),
    copyFile: (from, to) => copyWhole(fullPath(from), fullPath(to)),
    // With force a missing path is no error; a folder without recursive still is.
    remove: (path, recursive = false) => rm(fullPath(path), { recursive, force: true }),
  }
}
