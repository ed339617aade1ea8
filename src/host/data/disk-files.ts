// The files of a folder on this computer's disk, as the services ask for them.
import { constants } from 'node:fs'
import { copyFile, mkdir, readdir, readFile, rename, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { wholeText } from '../../bridge/records.ts'
import { errorCode } from '../../services/data/failures.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { DataFiles, TextRead } from '../../services/data/files.ts'
import { atomicWriteNow, copyWhole, patiently } from './write.ts'

export interface DiskFiles extends DataFiles {
  /** The next reading hands out this very text if the file still has the same bytes: ten years take long to decode. */
  readAhead(path: string): Promise<TextRead>
}

export function diskFiles(root: string): DiskFiles {
  const fullPath = (path: string) => join(root, path)
  const ahead = new Map<string, { bytes: Buffer; text: string }>()
  async function read(path: string): Promise<{ bytes: Buffer; text: string }> {
    const bytes = await patiently(() => readFile(fullPath(path)))
    const known = ahead.get(path)
    ahead.delete(path)
    return known?.bytes.equals(bytes) ? known : { bytes, text: new TextDecoder('utf-8', { fatal: true }).decode(bytes) }
  }
  async function textOf(reading: Promise<{ text: string }>): Promise<TextRead> {
    try {
      return { status: 'ok', text: (await reading).text }
    } catch (error) {
      return errorCode(error) === 'ENOENT' ? { status: 'missing' } : { status: 'error', error: messageOf(error) }
    }
  }
  return {
    fullPath,
    readText: (path) => textOf(read(path)),
    readAhead(path) {
      const reading = read(path)
      reading.then(
        (known) => ahead.set(path, known),
        () => {},
      )
      return textOf(reading)
    },
    writeAtomic: (path, text) => atomicWriteNow(fullPath(path), wholeText(text), { flush: true }),
    async copyNoReplace(from, to) {
      try {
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
      return found && { dir: found.isDirectory(), size: found.size, mtime: Math.round(found.mtimeMs) }
    },
    mkdirs: async (path) => void (await mkdir(fullPath(path), { recursive: true })),
    rename: (from, to) => patiently(() => rename(fullPath(from), fullPath(to))),
    copyFile: (from, to) => copyWhole(fullPath(from), fullPath(to)),
    remove: (path, recursive = false) => rm(fullPath(path), { recursive, force: true }),
  }
}
