// Planners that were deleted: their files are kept for a while among the backups.
import type { BackupBook, BackupEntry } from '../../bridge/records.ts'
import { messageOf } from '../../core/base/errors.ts'
import { libraryToText, parseLibraryText } from '../../core/records/library.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { type DataFiles, exists, type FileApi, findFile, freeName, namesIn, nameOf, textOrNull } from './files.ts'
import { bookPath, dataFiles, dataFolders, deletedFile } from './names.ts'
import { secondName } from './times.ts'

const deletedKept = 50

/** Moves the file of a planner, if it has one, to the deleted ones. `listed` is its row of the list where that has lost it already. */
export async function keepDeleted(files: FileApi, id: string, time: Date, listed?: BookEntry): Promise<void> {
  const { deleted } = dataFolders
  const path = await findFile(files, bookPath(id))
  if (await exists(files, path)) {
    await files.mkdirs(deleted)
    const target = await freeName(files, `${deleted}/${secondName(time)}-${id.toUpperCase()}`)
    await files.rename(path, target)
    await keepEntry(
      files,
      target,
      entriesOf(await textOrNull(files, dataFiles.library)).get(id.toUpperCase()) ?? listed,
    )
    const kept = (await files.list(deleted))
      .filter((name) => name.endsWith('.json') && name !== nameOf(target))
      .toSorted()
      .toReversed()
    for (const name of kept.slice(deletedKept - 1)) {
      await files.remove(`${deleted}/${name}`)
      await files.remove(entryPath(`${deleted}/${name}`))
    }
  }
  await files.remove(`${path}.before-per-day-dday.json`)
}

/** Its name, period and cover stand on the shelf alone, which is about to lose them. */
async function keepEntry(files: FileApi, target: string, entry: BookEntry | undefined): Promise<void> {
  if (!entry) return
  await files
    .writeAtomic(entryPath(target), libraryToText({ books: [entry], sampleSeeded: true }))
    .catch((error: unknown) => console.warn(`[backup] ${target} is kept without its name: ${messageOf(error)}`))
}

const entryPath = (path: string) => path.replace(/\.json$/, '.shelf')

/** The deleted planners, the latest first; null without any. Where a name was not kept, the newest backup that has it tells it. */
export async function listDeleted(files: DataFiles, backups: readonly BackupEntry[]): Promise<BackupEntry | null> {
  const { deleted } = dataFolders
  const known = backups.flatMap(({ books }) => books).filter(({ entry }) => entry)
  const names = (await namesIn(files, deleted)).toSorted().toReversed()
  const books = await Promise.all(
    names.map(async (name): Promise<BackupBook | null> => {
      const file = deletedFile(name)
      const facts = file && (await files.stat(`${deleted}/${name}`))
      if (!facts) return null
      const own = entriesOf(await textOrNull(files, entryPath(`${deleted}/${name}`)))
      return {
        ...bookOf(file.id, facts.size, own.get(file.id) ?? known.find(({ id }) => id === file.id)?.entry),
        deleted: file.time,
      }
    }),
  )
  const found = books.filter((book) => book !== null)
  return found.length ? { day: 'deleted', path: files.fullPath(deleted), books: found } : null
}

export const bookOf = (id: string, size: number, entry: BookEntry | undefined): BackupBook => ({
  id,
  name: entry?.name ?? translate('이름 모를 플래너'),
  size,
  ...(entry && { entry }),
})

/** The planners of a list by their ids in upper case; none where it cannot be read. */
export function entriesOf(library: string | null): Map<string, BookEntry> {
  try {
    return new Map(parseLibraryText(library ?? '').books.map((book) => [book.id.toUpperCase(), book]))
  } catch {
    return new Map()
  }
}
