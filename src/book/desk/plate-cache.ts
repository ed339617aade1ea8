// Rooms that were traced once, kept on the device. Whatever goes wrong here only costs tracing them again.
import { type IDBPDatabase, openDB } from 'idb'

/**
 * Keeps traced pictures in IndexedDB, under a key that starts with the edition, so a new edition
 * no longer finds the old entries. Reads and writes share one opening of the database through
 * `opened`. Errors do not reach the caller: a read gives null and a write gives false.
 */
const STORE = 'plates'
/** Raised when rooms are drawn differently. */
const EDITION = 'v6-1227|'
const MOST_PLATES = 8

interface StoredPlate {
  readonly blob?: unknown
  readonly at?: number
}

let opened: Promise<IDBPDatabase | null> | null = null

function openPlateDatabase(): Promise<IDBPDatabase | null> {
  return (opened ??= new Promise<IDBPDatabase | null>((resolve, reject) => {
    openDB('quillmoor-plates', 1, {
      upgrade: (database) => void database.createObjectStore(STORE),
      blocked: () => resolve(null),
      blocking() {
        // Another connection wants to upgrade or delete the database and waits for this one to
        // close. Clearing `opened` lets the next call open it afresh.
        void opened?.then((database) => database?.close())
        opened = null
      },
    }).then(resolve, reject)
  }).catch(() => null))
}

export async function readScenePlate(key: string): Promise<Blob | null> {
  try {
    const stored: StoredPlate | undefined = await (await openPlateDatabase())?.get(STORE, EDITION + key)
    return stored?.blob instanceof Blob ? stored.blob : null
  } catch {
    return null
  }
}

/** False when it could not be kept. */
export async function storeScenePlate(key: string, blob: Blob): Promise<boolean> {
  try {
    const change = (await openPlateDatabase())?.transaction(STORE, 'readwrite')
    if (!change) return false
    const { store } = change
    const write = async () => {
      await store.put({ blob, at: Date.now() }, EDITION + key)
      // Both lists come in the order of the keys, so the same index means the same entry.
      const [keys, plates] = await Promise.all([store.getAllKeys(), store.getAll() as Promise<(StoredPlate | null)[]>])
      const oldestFirst = keys.map((name, index) => ({ name, at: plates[index]?.at ?? 0 })).sort((a, b) => a.at - b.at)
      // With nine entries `slice(0, -8)` leaves just the oldest to delete; with eight or fewer it
      // is empty. An entry without a time counts as 0 and goes first.
      await Promise.all(oldestFirst.slice(0, -MOST_PLATES).map(({ name }) => store.delete(name)))
    }
    // The write counts only once the transaction has completed, so `done` is awaited as well.
    await Promise.all([write(), change.done])
    return true
  } catch {
    return false
  }
}
