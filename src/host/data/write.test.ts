// Disks that fail. The functions of the file system are replaced for a moment, since no test can count on filling a disk.
import promises, { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { syncBuiltinESMExports } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { diskFiles } from './disk-files.ts'
import { atomicWriteNow, removeStaleTemporaries } from './write.ts'

/**
 * Taken before any test replaces them. The replacements call through these, since calling
 * `promises.open` from its own replacement would never end.
 */
const real = { open: promises.open, rename: promises.rename }
let folder: string
let path: string

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'write-'))
  path = join(folder, 'library.json')
  await writeFile(path, 'old')
})
afterEach(async () => {
  // Runs after a failed test too, so the next one does not begin with a broken disk.
  replace(real)
  await rm(folder, { recursive: true, force: true })
})

function replace(functions: Partial<typeof real>): void {
  Object.assign(promises, functions)
  // `write.ts` imports `open` and `rename` by name. Changing the default export alone does not
  // reach such imports; this call carries the change over to them.
  syncBuiltinESMExports()
}
const failure = (code: string) => Object.assign(new Error(`${code}: failed`), { code })

/** What stands in the folder after an attempt to write "new". */
async function attempt(): Promise<[error: string, text: string, files: string[]]> {
  // A failure becomes its message and success an empty string, so one comparison covers the error,
  // the text and the files left in the folder.
  const error = await atomicWriteNow(path, 'new', { flush: true }).then(
    () => '',
    (reason: Error) => reason.message,
  )
  return [error, await readFile(path, 'utf8'), await readdir(folder)]
}

test('on a full disk the old text stays, without half a file beside it', async () => {
  replace({
    open: async (...args: Parameters<typeof real.open>) => {
      const file = await real.open(...args)
      const write = file.writeFile.bind(file)
      // One letter does reach the temporary file before the error. Thus there is half a file,
      // which `atomicWriteNow` has to close and remove.
      file.writeFile = async () => {
        await write('n')
        throw failure('ENOSPC')
      }
      return file
    },
  })
  expect(await attempt()).toEqual(['ENOSPC: failed', 'old', ['library.json']])
})

test('the new text is on the disk before it takes the place of the old, and its folder right after', async () => {
  const steps: string[] = []
  replace({
    open: async (...args: Parameters<typeof real.open>) => {
      const file = await real.open(...args)
      // Notes the flush instead of doing it. Reading the file by the name it was opened with shows
      // what it held at that moment: "new" in the temporary file proves that the whole text was
      // written before the flush.
      file.sync = async () => {
        const name = String(args[0])
        steps.push(name === folder ? 'flush the folder' : `flush "${await readFile(name, 'utf8')}"`)
      }
      return file
    },
    rename: (...args) => {
      steps.push('replace')
      return real.rename(...args)
    },
  })
  const files = diskFiles(folder)
  await files.writeAtomic('library.json', 'new')
  // Windows cannot open a folder.
  expect(steps.splice(0)).toEqual([
    'flush "new"',
    'replace',
    ...(process.platform === 'win32' ? [] : ['flush the folder']),
  ])
  await files.copyFile('library.json', 'backup.json')
  expect(steps).toEqual(['flush "new"'])
})

test('in a folder without rights the old text stays', async () => {
  // This fails before a temporary file exists, so the cleanup has nothing to close and its `rm`
  // finds nothing.
  replace({ open: () => Promise.reject(failure('EACCES')) })
  expect(await attempt()).toEqual(['EACCES: failed', 'old', ['library.json']])
})

const held: [name: string, times: number, result: Awaited<ReturnType<typeof attempt>>][] = [
  ['held for a moment is replaced once it is free', 5, ['', 'new', ['library.json']]],
  ['held for good stays as it was', 99, ['EBUSY: failed', 'old', ['library.json']]],
]
for (const [name, times, result] of held)
  test(`a file ${name}`, async () => {
    let tries = 0
    // With 5 refusals the sixth call reaches the real `rename`; with 99 the sixth is refused as
    // well and `patiently` gives up. Hence 6 tries in both cases, with waits of 40, 80, 120, 160
    // and 200 ms between them, 600 ms in all.
    replace({ rename: (...args) => (++tries <= times ? Promise.reject(failure('EBUSY')) : real.rename(...args)) })
    expect(await attempt()).toEqual(result)
    expect(tries).toBe(6)
  })

test('what a killed run left behind is removed, and nothing else', async () => {
  const left = ['a.json.tmp-12-3', 'a.json.tmp-12', 'desk-drafts.json.tmp', '.b.json.12.tmp']
  const own = ['a.json', 'a.json.unreadable-20260301-090000.json', 'library.json', 'tmp-notes.txt']
  for (const name of [...left, ...own]) await writeFile(join(folder, name), '')
  // The folder that does not exist must count as an empty one instead of failing the call.
  await removeStaleTemporaries(folder, join(folder, 'missing'))
  // Only the names read are sorted, so `own` has to be written in sorted order. It includes
  // `library.json`, which `beforeEach` has already made.
  expect((await readdir(folder)).toSorted()).toEqual(own)
})
