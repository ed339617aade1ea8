// A data folder in which one planner waits to be opened.
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { libraryToText } from '../../src/core/records/library.ts'
import { newDataFolder } from '../program.ts'
import type { FullPlanner } from './full-planner.ts'

/**
 * The id names the planner's file and is also the library's active one, so both must come from the
 * same entry. The caller has to remove the folder when it is done with it.
 */
export async function folderWith({ entry, text }: Pick<FullPlanner, 'entry' | 'text'>) {
  const folder = newDataFolder()
  await mkdir(join(folder.path, 'books'))
  await writeFile(join(folder.path, 'books', `${entry.id}.json`), text)
  const library = libraryToText({ books: [entry], activeID: entry.id, sampleSeeded: true })
  await writeFile(join(folder.path, 'library.json'), library)
  return folder
}
