// The names in the data folder: the one place that makes a path from a name or an id, so that nothing from outside can lead
// elsewhere.
import { isUuid } from '../../core/base/ids.ts'

export const dataFiles = {
  library: 'library.json',
  shared: 'shared-settings.json',
  penSets: 'pen-sets-backup.json',
  settings: 'app-settings.json',
  windows: 'window-state.json',
  credentials: 'sync-credentials.json',
  syncSettings: 'sync-settings.json',
  deskDrafts: 'desk-drafts.json',
  lastExit: 'usage-last-exit.json',
} as const

export const dataFolders = { books: 'books', undo: 'Undo', backups: 'backups', deleted: 'backups/deleted' } as const

const dayForm = /^\d{4}-\d{2}-\d{2}$/
const secondForm = /^\d{4}-\d{2}-\d{2}_\d{6}$/

export const isDailyBackup = (name: string) => dayForm.test(name)
export const isTimedBackup = (name: string) => secondForm.test(name)

/** What a write leaves behind when it is killed; also in the forms of earlier versions. */
export const isTemporary = (name: string) => /\.tmp(-\d+(-\d+)?)?$|\.\d+\.tmp$/.test(name)

/** What the name of a deleted planner's file says: "<time>-<ID>.json", with a number where two had one name. */
export function deletedFile(name: string): { readonly id: string; readonly time: string } | null {
  const [, time, id = '', number = ''] = /^(\d{4}-\d{2}-\d{2}_\d{6})-([\da-f-]{36})(-\d+)?\.json$/i.exec(name) ?? []
  return time && isUuid(id) ? { id: id.toUpperCase(), time: time + number } : null
}

/** The planner of a file name such as "<ID>.json", in upper case; null for every other file. */
export function bookOfFile(name: string): string | null {
  const id = name.slice(0, -5)
  return name.toLowerCase().endsWith('.json') && isUuid(id) ? id.toUpperCase() : null
}

export const bookPath = (id: string) => `${dataFolders.books}/${upperId(id)}.json`
export const editsPath = (id: string) => `${dataFolders.books}/${upperId(id)}.last-edits.json`
export const journalPath = (id: string) => `${dataFolders.undo}/${upperId(id)}.json`

/** A planner in a backup, or, with "deleted/<time>", as it was deleted then. */
export function backupBookPath(name: string, id: string): string {
  const [, time, number = ''] = /^deleted\/(\d{4}-\d{2}-\d{2}_\d{6})(-\d+)?$/.exec(name) ?? []
  return time ? `${dataFolders.deleted}/${time}-${upperId(id)}${number}.json` : `${backupPath(name)}/${bookPath(id)}`
}

export function backupPath(name: string): string {
  if (!isDailyBackup(name) && !isTimedBackup(name)) throw new Error(`invalid backup name: ${name}`)
  return `${dataFolders.backups}/${name}`
}

function upperId(id: string): string {
  if (!isUuid(id)) throw new Error(`invalid book id: ${id}`)
  return id.toUpperCase()
}
