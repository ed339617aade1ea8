import { chmodSync, mkdirSync, mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { DataFolder } from './folder.ts'

// Windows gives each user a folder of their own.
test.skipIf(process.platform === 'win32')(
  'only its owner reads a folder that the program makes; one that was there keeps its rights',
  async () => {
    const place = mkdtempSync(join(tmpdir(), 'folder-'))
    onTestFinished(() => rmSync(place, { recursive: true }))
    const rights = (path: string) => (statSync(join(place, path)).mode & 0o777).toString(8)
    mkdirSync(join(place, 'old'))
    chmodSync(join(place, 'old'), 0o755)
    for (const name of ['old', 'new/planners']) {
      const folder = new DataFolder(join(place, name))
      folder.ensure()
      await folder.files.mkdirs('undo/deep')
    }
    expect(['old', 'old/books', 'old/undo', 'new', 'new/planners', 'new/planners/backups'].map(rights)).toEqual([
      '755',
      '700',
      '700',
      '700',
      '700',
      '700',
    ])
  },
)
