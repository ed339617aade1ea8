// The data folder: the one place that makes a path from a name or an id, so that nothing from outside can lead elsewhere.
import { constants, existsSync } from 'node:fs'
import { access, mkdir, readdir } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import { isUuid } from '../../core/base/ids.ts'
import { StartFailure } from '../start/start-failure.ts'
import { errorCode } from './write.ts'

const files = {
  library: 'library.json',
  shared: 'shared-settings.json',
  settings: 'app-settings.json',
  windows: 'window-state.json',
  credentials: 'sync-credentials.json',
  syncSettings: 'sync-settings.json',
  deskDrafts: 'desk-drafts.json',
  lastExit: 'usage-last-exit.json',
} as const

const dayForm = /^\d{4}-\d{2}-\d{2}$/
const secondForm = /^\d{4}-\d{2}-\d{2}_\d{6}$/

export const isDailyBackup = (name: string) => dayForm.test(name)
export const isTimedBackup = (name: string) => secondForm.test(name)

/** The planner of a file name such as "<ID>.json", in upper case; null for every other file. */
export function bookOfFile(name: string): string | null {
  const id = name.slice(0, -5)
  return name.toLowerCase().endsWith('.json') && isUuid(id) ? id.toUpperCase() : null
}

export class DataFolder {
  readonly root: string
  readonly books: string
  readonly undo: string
  readonly backups: string
  readonly deleted: string
  /** What belongs to this computer and may be lost: the browser's profile, caches. */
  readonly session: string

  constructor(root: string) {
    this.root = root
    this.books = join(root, 'books')
    this.undo = join(root, 'Undo')
    this.backups = join(root, 'backups')
    this.deleted = join(this.backups, 'deleted')
    this.session = join(root, 'session')
  }

  async ensure(): Promise<void> {
    try {
      for (const folder of [this.books, this.backups, this.session]) await mkdir(folder, { recursive: true })
      await access(this.root, constants.W_OK)
    } catch (error) {
      const advice = 'Name another folder in QUILLMOOR_DATA_DIR.'
      throw new StartFailure(`The planners cannot be kept in ${this.root} (${errorCode(error)}). ${advice}`)
    }
  }

  file(name: keyof typeof files): string {
    return join(this.root, files[name])
  }

  /** Where a planner lies. A file that another program named in lower case is found under its own name. */
  async book(id: string): Promise<string> {
    return findName(this.books, `${upperId(id)}.json`)
  }

  journal(id: string): string {
    return join(this.undo, `${upperId(id)}.json`)
  }

  backup(name: string): string {
    if (!isDailyBackup(name) && !isTimedBackup(name)) throw new Error(`invalid backup name: ${name}`)
    return join(this.backups, name)
  }

  async backupBook(name: string, id: string): Promise<string> {
    return findName(join(this.backup(name), 'books'), `${upperId(id)}.json`)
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

function upperId(id: string): string {
  if (!isUuid(id)) throw new Error(`invalid book id: ${id}`)
  return id.toUpperCase()
}

async function findName(folder: string, name: string): Promise<string> {
  if (existsSync(join(folder, name))) return join(folder, name)
  const names = await readdir(folder).catch(() => [])
  return join(folder, names.find((other) => other.toLowerCase() === name.toLowerCase()) ?? name)
}
