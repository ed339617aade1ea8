// The planner files of a plain browser, in its own database under the names that they have in a data folder.
import { openObjectStore } from './object-store.ts'

export interface StoredFile {
  readonly text: string
  /** Milliseconds since the epoch. */
  readonly changed: number
}

export interface BrowserFiles {
  read(name: string): Promise<StoredFile | null>
  /** Ends once the text is safely stored. */
  write(name: string, text: string, changed?: number): Promise<void>
  remove(name: string): Promise<void>
  names(): Promise<string[]>
}

export function openBrowserFiles(database = 'quillmoor:files'): BrowserFiles {
  const inStore = openObjectStore(database, 'files')
  return {
    read: async (name) => (await inStore<StoredFile | undefined>('readonly', (files) => files.get(name))) ?? null,
    async write(name, text, changed = Date.now()) {
      await inStore('readwrite', (files) => files.put({ text, changed } satisfies StoredFile, name))
    },
    async remove(name) {
      await inStore('readwrite', (files) => files.delete(name))
    },
    names: async () => (await inStore('readonly', (files) => files.getAllKeys())).map(String),
  }
}
