// The file calls of the phone's shell, on a folder of this computer.
import { open } from 'node:fs/promises'
import type { NativeFiles } from '../../src/devices/android/native.ts'
import { diskFiles } from '../../src/host/data/disk-files.ts'

/**
 * Carries out the shell's file calls through `diskFiles` on one root folder, taking apart the
 * options and wrapping bare results in named fields. Appending opens the file itself, on the path
 * `diskFiles` gives.
 */
export function shellFiles(root: string): NativeFiles {
  const disk = diskFiles(root)
  return {
    async readText({ path }) {
      const read = await disk.readText(path)
      // The code is taken from the front of the message: `EACCES: permission denied` gives
      // `EACCES`. Without such a front it is `EILSEQ`.
      return read.status === 'error' ? { ...read, code: /^E[A-Z]+(?=:)/.exec(read.error)?.[0] ?? 'EILSEQ' } : read
    },
    writeAtomic: ({ path, text }) => disk.writeAtomic(path, text),
    async appendText({ path, text, flush }) {
      const file = await open(disk.fullPath(path), 'a')
      try {
        await file.writeFile(text)
        if (flush) await file.sync()
      } finally {
        await file.close()
      }
    },
    copyNoReplace: async ({ from, to }) => ({ copied: await disk.copyNoReplace(from, to) }),
    sameBytes: async ({ a, b }) => ({ same: await disk.sameBytes(a, b) }),
    list: async ({ path }) => ({ names: await disk.list(path) }),
    async stat({ path }) {
      const found = await disk.stat(path)
      // Spreading null adds nothing, so a missing path gives just `exists: false`.
      return { exists: found !== null, ...found }
    },
    mkdirs: ({ path }) => disk.mkdirs(path),
    rename: ({ from, to }) => disk.rename(from, to),
    copyFile: ({ from, to }) => disk.copyFile(from, to),
    remove: ({ path, recursive }) => disk.remove(path, recursive),
  }
}
