/*
 * Runs DataFolder against real temporary folders, once for the rights of what it makes and once
 * for a folder that disappears and returns. Both tests depend on when a DataFolder is constructed:
 * its files are guarded only if the planners' subfolder exists at that moment. Each test removes
 * its own temporary place when it ends.
 */
import { chmodSync, existsSync, mkdirSync, mkdtempSync, renameSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { DataFolder } from './folder.ts'

// Windows gives each user a folder of their own.
test.skipIf(process.platform === 'win32')('only its owner reads the data folder, also one that was there', async () => {
  const place = mkdtempSync(join(tmpdir(), 'folder-'))
  onTestFinished(() => rmSync(place, { recursive: true }))
  const rights = (path: string) => (statSync(join(place, path)).mode & 0o777).toString(8)
  mkdirSync(join(place, 'old'))
  // Set apart from mkdirSync, whose mode the umask may narrow. 0o755 & 0o077 is 0o055, not zero,
  // so ensure has rights to take away.
  chmodSync(join(place, 'old'), 0o755)
  for (const name of ['old', 'new/planners']) {
    const folder = new DataFolder(join(place, name))
    folder.ensure()
    await folder.files.mkdirs('undo/deep')
  }
  expect(['old', 'old/books', 'old/undo', 'new', 'new/planners', 'new/planners/backups'].map(rights)).toEqual([
    '700',
    '700',
    '700',
    '700',
    '700',
    '700',
  ])
})

test('a folder that is moved while the program runs is not made anew, and takes what is written once it is back', async () => {
  const place = mkdtempSync(join(tmpdir(), 'folder-'))
  onTestFinished(() => rmSync(place, { recursive: true }))
  const [here, elsewhere] = [join(place, 'planners'), join(place, 'moved')]
  new DataFolder(here).ensure()
  // A second DataFolder, because the first was constructed before ensure had made the subfolder
  // and so has unguarded files.
  const { files } = new DataFolder(here)
  await files.writeAtomic('library.json', 'old')
  renameSync(here, elsewhere)
  // As the browser does.
  mkdirSync(join(here, 'session'), { recursive: true })
  await expect(files.mkdirs('books')).rejects.toThrow(here)
  await expect(files.writeAtomic('library.json', 'new')).rejects.toThrow(here)
  expect([await files.readText('library.json'), existsSync(join(here, 'library.json'))]).toMatchObject([
    { status: 'error' },
    false,
  ])
  // The browser's part must go first: a folder cannot be renamed onto one that is not empty.
  rmSync(here, { recursive: true })
  renameSync(elsewhere, here)
  // The same files object works again, as the guard looks at the disk on each call and remembers
  // nothing.
  expect(await files.readText('library.json')).toEqual({ status: 'ok', text: 'old' })
  await files.writeAtomic('library.json', 'new')
})
