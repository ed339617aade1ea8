// Planners that were deleted: their files are kept for a while among the backups.
import { existsSync } from 'node:fs'
import { mkdir, readdir, rename, rm } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { DataFolder } from './folder.ts'
import { secondName } from './times.ts'
import { patiently } from './write.ts'

const deletedKept = 50

/** Moves the file of a planner to the deleted ones. The place it has now, or null when there was no file. */
export async function keepDeleted(folder: DataFolder, id: string, time: Date): Promise<string | null> {
  const path = await folder.book(id)
  let target: string | null = null
  if (existsSync(path)) {
    await mkdir(folder.deleted, { recursive: true })
    target = freeName(join(folder.deleted, `${secondName(time)}-${id.toUpperCase()}`))
    await patiently(() => rename(path, target!))
    const kept = (await readdir(folder.deleted))
      .filter((name) => name.endsWith('.json') && name !== basename(target!))
      .toSorted()
      .toReversed()
    for (const name of kept.slice(deletedKept - 1)) await rm(join(folder.deleted, name), { force: true })
  }
  await rm(`${path}.before-per-day-dday.json`, { force: true })
  return target
}

function freeName(stem: string): string {
  for (let count = 1; count < 100; count++) {
    const name = `${stem}${count > 1 ? `-${count}` : ''}.json`
    if (!existsSync(name)) return name
  }
  throw new Error(`no free name for ${basename(stem)}`)
}
