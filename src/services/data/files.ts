// All that the services ask of a host's file system. Paths are relative to the data folder and separated by "/"; the folder
// itself is the empty path.
import type { TextInPieces } from '../../bridge/records.ts'

export type TextRead =
  | { readonly status: 'ok'; readonly text: string }
  | { readonly status: 'missing' }
  | { readonly status: 'error'; readonly error: string }

export interface FileFacts {
  readonly dir: boolean
  readonly size: number
  /** Milliseconds since the epoch. */
  readonly mtime: number
}

export interface FileApi {
  /** Never rejects. Bytes that are no UTF-8 are an error: read with replacement signs, they would be lost at the next save. */
  readText(path: string): Promise<TextRead>
  /**
   * The old text or the new one is there at every moment, and the new one is on the disk when this ends. The old one stays until
   * `mayLand` is fulfilled, and for good when that fails.
   */
  writeAtomic(path: string, text: string | TextInPieces, mayLand?: Promise<unknown>): Promise<void>
  /** False when `to` exists. */
  copyNoReplace(from: string, to: string): Promise<boolean>
  sameBytes(one: string, other: string): Promise<boolean>
  /** Rejects for a folder that is missing. */
  list(path: string): Promise<string[]>
  /** Null when nothing is there. */
  stat(path: string): Promise<FileFacts | null>
  mkdirs(path: string): Promise<void>
  rename(from: string, to: string): Promise<void>
  copyFile(from: string, to: string): Promise<void>
  /** What is not there is no error. */
  remove(path: string, recursive?: boolean): Promise<void>
}

export interface DataFiles extends FileApi {
  /** The path as the system writes it: for people and logs, never for the calls above. */
  fullPath(path: string): string
}

export const exists = async (files: FileApi, path: string) => (await files.stat(path)) !== null

/** A folder that cannot be listed counts as empty. */
export const namesIn = (files: FileApi, path: string): Promise<string[]> => files.list(path).catch(() => [])

/** Null for a file that is missing or cannot be read. */
export async function textOrNull(files: FileApi, path: string): Promise<string | null> {
  const read = await files.readText(path)
  return read.status === 'ok' ? read.text : null
}

/** A file that another program named in other letters is found under its own name. */
export async function findFile(files: FileApi, path: string): Promise<string> {
  if (await exists(files, path)) return path
  const folder = folderOf(path)
  const found = (await namesIn(files, folder)).find((name) => name.toLowerCase() === nameOf(path).toLowerCase())
  return found === undefined ? path : inFolder(folder, found)
}

/** The stem as a JSON file, with a number when there is one. */
export async function freeName(files: FileApi, stem: string): Promise<string> {
  for (let count = 1; count < 100; count++) {
    const path = `${stem}${count > 1 ? `-${count}` : ''}.json`
    if (!(await exists(files, path))) return path
  }
  throw new Error(`no free name for ${nameOf(stem)}`)
}

export const folderOf = (path: string) => path.slice(0, Math.max(0, path.lastIndexOf('/')))
export const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1)
export const inFolder = (folder: string, name: string) => (folder === '' ? name : `${folder}/${name}`)
