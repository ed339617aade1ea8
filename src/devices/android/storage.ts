// The planners in the app's folder. The rules are those of every host; the phone adds a second file for the pen sets.
import type { StorageService } from '../../bridge/members/storage.ts'
import type { ReadResult } from '../../bridge/records.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { AppSettings } from '../../services/data/app-settings.ts'
import { penSetsOnly } from '../../services/data/faults.ts'
import { type DataFiles, inFolder, namesIn } from '../../services/data/files.ts'
import { dataFiles, dataFolders, isTemporary } from '../../services/data/names.ts'
import { Queues } from '../../services/data/pending.ts'
import type { PlannerFiles, PlannerFilesOptions } from '../../services/data/planners.ts'
import { LockedFiles, readChecked } from '../../services/data/read.ts'
import { logAs } from './calls.ts'
import { fileErrorText } from './file-errors.ts'

/** Also clears away what a run left behind that was ended in the middle of a write. */
export async function ensureFolders(files: DataFiles): Promise<void> {
  // A folder that cannot be made is only logged, so the clearing below still gets its turn.
  await files.mkdirs(dataFolders.books).catch(logAs('[storage] no folder'))
  await Promise.all(
    ['', dataFolders.books, dataFolders.undo].map(async (folder) => {
      // The empty name stands for the app's folder itself. Only names that isTemporary accepts are
      // taken, so finished files stay where they are.
      const left = (await namesIn(files, folder)).filter(isTemporary)
      // Settled rather than awaited together, so that one file that cannot be removed neither
      // rejects the start nor hides how the others went.
      await Promise.allSettled(left.map((name) => files.remove(inFolder(folder, name))))
    }),
  )
}

/**
 * Most calls go straight to the planners. What is added here is a readable error text for reads,
 * the second file for the pen sets, and the settings' own way of being set aside.
 */
export function phoneStorage(
  planners: PlannerFiles,
  parts: PlannerFilesOptions,
  settings: AppSettings,
): StorageService {
  const { files, pending } = parts
  const { penSets: penSetFile } = dataFiles
  // Handed to readChecked when the pen set file is read, and asked by keepPenSets before it
  // writes. Both must use this one object, or a file locked by a read would be written over.
  const locked = new LockedFiles()
  const queues = new Queues()

  // Gets the pen sets out of the shared text that was just written. Where none can be picked, the
  // file keeps its earlier sets. A failed write is logged and not thrown, since the shared file
  // itself is already written by then.
  async function keepPenSets(shared: string): Promise<void> {
    const sets = penSetsOnly(shared)
    if (sets === null || locked.has(penSetFile)) return
    await queues.run(penSetFile, () => files.writeAtomic(penSetFile, sets)).catch(logAs('[storage] pen sets'))
  }

  return {
    readLibrary: () => explained(planners.readLibrary()),
    readBook: (id) => explained(planners.readBook(id)),
    listBooks: () => planners.listBooks(),
    writeLibrary: (text) => planners.writeLibrary(text),
    writeBook: (id, text) => planners.writeBook(id, text),
    keepEdits: (id, edits) => planners.keepEdits(id, edits),
    deleteBook: (id) => planners.deleteBook(id),
    async readShared() {
      // The empty revision comes first so that a result with a revision of its own replaces it.
      // The result that explained() builds from a thrown error has none and keeps the empty one.
      const own = { revision: '', ...(await explained(planners.readShared())) }
      if (own.status !== 'missing') return own
      // The revision stays that of the missing file, which the next write is compared with.
      return { ...(await explained(readChecked(penSetFile, 'shared', { ...parts, locked }))), revision: own.revision }
    },
    // The whole chain is tracked, so the copy of the pen sets counts as pending work too, not only
    // the shared file.
    writeShared: (text, known) =>
      pending.track(
        planners.writeShared(text, known).then(async (revision) => {
          // A null revision leaves the pen set file untouched.
          if (revision !== null) await keepPenSets(text)
          return revision
        }),
      ),
    setAside: async (file) => {
      // The settings do not belong to the planners: they start anew through their own object, and
      // null is answered because no file name comes of it.
      if (file !== 'settings') return planners.setAside(file)
      await settings.startAnew(parts.now)
      return null
    },
    settingsDamaged: async () => !settings.canWrite,
    dataDir: async () => files.fullPath(''),
    revealDataDir: async () => {},
    snapshotNow: () => planners.backups.snapshotNow(),
  }
}

/**
 * Turns both ways of failing into one result. A read that reports 'unreadable' keeps its other
 * fields and gets a new text; a rejected one, say with the message "x", becomes 'unreadable' with
 * the text for "EIO: x". Callers therefore need no catch.
 */
async function explained<Result extends ReadResult>(reading: Promise<Result>): Promise<Result | ReadResult> {
  try {
    const read = await reading
    return read.status === 'unreadable' ? { ...read, error: fileErrorText(read.error) } : read
  } catch (error) {
    return { status: 'unreadable', error: fileErrorText(`EIO: ${messageOf(error)}`), quarantined: null }
  }
}
