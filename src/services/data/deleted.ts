// Planners that were deleted: their files are kept for a while among the backups.
import { exists, type FileApi, findFile, freeName, nameOf } from './files.ts'
import { bookPath, dataFolders } from './names.ts'
import { secondName } from './times.ts'

const deletedKept = 50

/** Moves the file of a planner, if it has one, to the deleted ones. */
export async function keepDeleted(files: FileApi, id: string, time: Date): Promise<void> {
  const { deleted } = dataFolders
  const path = await findFile(files, bookPath(id))
  if (await exists(files, path)) {
    await files.mkdirs(deleted)
    const target = await freeName(files, `${deleted}/${secondName(time)}-${id.toUpperCase()}`)
    await files.rename(path, target)
    const kept = (await files.list(deleted))
      .filter((name) => name.endsWith('.json') && name !== nameOf(target))
      .toSorted()
      .toReversed()
    for (const name of kept.slice(deletedKept - 1)) await files.remove(`${deleted}/${name}`)
  }
  await files.remove(`${path}.before-per-day-dday.json`)
}
