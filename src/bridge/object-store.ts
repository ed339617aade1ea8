// A database of the browser with one store in it, opened on first need.

/** Answers the function that runs one request in it, and ends once that is safely done. */
export function openObjectStore(database: string, storeName: string) {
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

  return async function inStore<T>(
    mode: IDBTransactionMode,
    work: (store: IDBObjectStore) => IDBRequest<T>,
  ): Promise<T> {
    const transaction = (await open()).transaction(storeName, mode, { durability: 'strict' })
    const request = work(transaction.objectStore(storeName))
    // Nothing follows: a page that is being closed could not say so later. What is read must come first, and a large text comes late.
    if (mode !== 'readonly') transaction.commit()
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error ?? new Error('The browser stopped storing.'))
    })
    return request.result
  }
}
