// The planner files of a plain browser, in its own database under the names that they have in a data folder.

export interface StoredFile {
  readonly text: string
  /** Milliseconds since the epoch. */
  readonly changed: number
}

export interface BrowserFiles {
  read(name: string): Promise<StoredFile | null>
  /** Ends once the text is safely stored. */
  write(name: string, text: string): Promise<void>
  remove(name: string): Promise<void>
  names(): Promise<string[]>
}

const storeName = 'files'

export function openBrowserFiles(database = 'quillmoor:files'): BrowserFiles {
  let opened: Promise<IDBDatabase> | null = null

  function open(): Promise<IDBDatabase> {
    opened ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(database, 1)
      request.onupgradeneeded = () => request.result.createObjectStore(storeName)
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    })
    // A failed try must not stand in the way of the next.
    opened.catch(() => (opened = null))
    return opened
  }

  async function inStore<T>(mode: IDBTransactionMode, work: (files: IDBObjectStore) => IDBRequest<T>): Promise<T> {
    const transaction = (await open()).transaction(storeName, mode, { durability: 'strict' })
    const request = work(transaction.objectStore(storeName))
    // Nothing follows: a page that is being closed could not say so later.
    transaction.commit()
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error ?? new Error('The browser stopped storing.'))
    })
    return request.result
  }

  return {
    read: async (name) => (await inStore<StoredFile | undefined>('readonly', (files) => files.get(name))) ?? null,
    async write(name, text) {
      await inStore('readwrite', (files) => files.put({ text, changed: Date.now() } satisfies StoredFile, name))
    },
    async remove(name) {
      await inStore('readwrite', (files) => files.delete(name))
    },
    names: async () => (await inStore('readonly', (files) => files.getAllKeys())).map(String),
  }
}
