// The data folder on this computer, with the full paths of what the host opens by itself.
import { accessSync, chmodSync, constants, existsSync, mkdirSync, statSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { errorCode } from '../../services/data/failures.ts'
import { exists } from '../../services/data/files.ts'
import { dataFiles, dataFolders } from '../../services/data/names.ts'
import { translate } from '../../core/texts/translate.ts'
import { StartFailure } from '../start/start-failure.ts'
import { type DiskFiles, diskFiles, ownFolder } from './disk-files.ts'

export class DataFolder {
  readonly root: string
  /** For the services. */
  readonly files: DiskFiles
  readonly books: string
  readonly undo: string
  readonly backups: string
  /** What belongs to this computer and may be lost: the browser's profile, caches. */
  readonly session: string

  constructor(root: string) {
    this.root = root
    this.books = join(root, dataFolders.books)
    // Only the start makes it.
    this.files = existsSync(this.books) ? whileThere(diskFiles(root)) : diskFiles(root)
    this.undo = join(root, dataFolders.undo)
    this.backups = join(root, dataFolders.backups)
    this.session = join(root, 'session')
  }

  /** The first thing of a start, with nothing beside it: waiting for each answer would take longer than the answers. */
  ensure(): void {
    try {
      for (const folder of [this.books, this.backups, this.session]) mkdirSync(folder, ownFolder)
      accessSync(this.root, constants.W_OK)
      this.#keepOthersOut()
    } catch (error) {
      const advice = 'Name another folder in QUILLMOOR_DATA_DIR.'
      throw new StartFailure(`The planners cannot be kept in ${this.root} (${errorCode(error)}). ${advice}`)
    }
  }

  /** Also out of a folder that was there: the names of planners and half-written words lie open in it. */
  #keepOthersOut(): void {
    if (process.platform === 'win32') return
    const { mode } = statSync(this.root)
    try {
      if (mode & 0o077) chmodSync(this.root, mode & 0o700)
    } catch {
      // It belongs to somebody else, or its disk knows no rights.
    }
  }

  file(name: keyof typeof dataFiles): string {
    return join(this.root, dataFiles[name])
  }

  cachedPicture(id: string): string {
    if (!/^[0-9a-f]{32}$/.test(id)) throw new Error(`invalid picture id: ${id}`)
    return join(this.session, 'link-cache', `${id}.jpg`)
  }

  /** Whether a real path lies in the folder. */
  contains(path: string): boolean {
    const way = relative(this.root, path)
    return way === '' || (way !== '..' && !way.startsWith(`..${sep}`) && !/^([a-z]:|[\\/])/i.test(way))
  }
}

/**
 * A folder that has gone is not made anew. It was moved, or its disk is away: the browser soon begins its own part of it again, and a
 * planner that was written beside that would be cut off from all others.
 */
function whileThere(files: DiskFiles): DiskFiles {
  const hasGone = async () => !(await exists(files, dataFolders.books))
  const gone = () =>
    translate('플래너 폴더가 없어졌어요. 원래 자리({folder})로 되돌려 놓으면 다시 저장돼요.', {
      folder: files.fullPath(''),
    })
  const check = async () => {
    if (await hasGone()) throw new Error(gone())
  }
  return {
    ...files,
    async readText(path) {
      const read = await files.readText(path)
      return read.status === 'missing' && (await hasGone()) ? { status: 'error', error: gone() } : read
    },
    mkdirs: (path) => check().then(() => files.mkdirs(path)),
    writeAtomic: (path, ...text) => check().then(() => files.writeAtomic(path, ...text)),
  }
}
