// Where the engine keeps its records between two starts, so that it neither loses what was not sent nor pulls everything again.
import { type IDBPDatabase, openDB, unwrap, wrap } from 'idb'
import { isRecord } from '../../core/base/json.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import { slicer } from '../../store/slices.ts'

/** Records are JSON texts, so that what is handed over can no longer change. */
export type StoredRecord = readonly [key: RecordKey, text: string]
export type StoredRecords = readonly StoredRecord[]

export interface ChangeSet {
  /** Each text is made only when it is taken. */
  readonly put?: Iterable<StoredRecord>
  /** Read when all records are taken. */
  readonly meta?: string
}

export interface SyncStorage {
  load(): Promise<{ meta: string | null; records: StoredRecords }>
  /** All of it or nothing, and in the order of the calls. */
  write(changes: ChangeSet): Promise<void>
  /** What waits for a write that takes long. */
  keepMeanwhile?(changes: ChangeSet): Promise<void>
  clear(): Promise<void>
}

const STORES = ['meta', 'records']
/** Each read is one block of the window. */
const RECORDS_AT_ONCE = 500
/** As much is written before the window has its turn. A month of ink or a photo is as long as hundreds of days. */
const WRITE_AT_ONCE = { records: 50, characters: 2 ** 18 }

/**
 * The browser puts a longer value into a file of its own, and the window stands still for as long as that takes. What is longer is
 * kept in pieces. The first has their number before it, the others follow under the record's key.
 */
const PIECE_CHARACTERS = 30_000
const NUMBERED = /^(\d+)\n/
const pieceKey = (key: RecordKey, at: number) => `${key}\n${String(at).padStart(6, '0')}`

/** In the browser's profile. The planner's file is written only after this, so a write must be on the disk when it says so. */
export class DatabaseSyncStorage implements SyncStorage {
  readonly #name: string
  #opening: Promise<IDBPDatabase> | null = null
  /** Of the records that have more than one. */
  readonly #pieces = new Map<RecordKey, number>()

  constructor(name = 'quillmoor-sync') {
    this.#name = name
  }

  async load() {
    const reading = (await this.#open()).transaction(STORES)
    const meta = ((await reading.objectStore('meta').get('meta')) as string | undefined) ?? null
    const store = reading.objectStore('records')
    const records: [RecordKey, string][] = []
    for (;;) {
      const rest = IDBKeyRange.lowerBound(records.at(-1)?.[0] ?? '', true)
      const [keys, texts] = await Promise.all([
        store.getAllKeys(rest, RECORDS_AT_ONCE),
        store.getAll(rest, RECORDS_AT_ONCE),
      ])
      keys.forEach((key, at) => records.push([key as RecordKey, texts[at] as string]))
      if (keys.length < RECORDS_AT_ONCE) return { meta, records: this.#whole(records) }
    }
  }

  #whole(stored: StoredRecords): StoredRecords {
    const pieces = new Map(stored.filter(([key]) => key.includes('\n')))
    return stored.flatMap(([key, text]): StoredRecord[] => {
      if (pieces.has(key)) return []
      const [before, count] = NUMBERED.exec(text) ?? []
      if (before === undefined) return [[key, text]]
      this.#pieces.set(key, Number(count))
      const rest = Array.from({ length: Number(count) - 1 }, (_, at) => pieces.get(pieceKey(key, at + 1)))
      return [[key, [text.slice(before.length), ...rest].join('')]]
    })
  }

  /** As they are stored. */
  *#inPieces(records: Iterable<StoredRecord>, store: IDBObjectStore): Generator<StoredRecord> {
    for (const [key, text] of records) {
      const count = Math.ceil(text.length / PIECE_CHARACTERS)
      if (count < (this.#pieces.get(key) ?? 1))
        store.delete(IDBKeyRange.bound(pieceKey(key, Math.max(1, count)), pieceKey(key, 999_999)))
      if (count > 1) this.#pieces.set(key, count)
      else this.#pieces.delete(key)
      for (let at = 0; at < Math.max(1, count); at++) {
        const piece = text.slice(at * PIECE_CHARACTERS).slice(0, PIECE_CHARACTERS)
        yield at ? [pieceKey(key, at), piece] : [key, count > 1 ? `${count}\n${piece}` : piece]
      }
    }
  }

  /** One transaction, however many records there are: the disk takes its time for each. It lasts as long as requests follow each other. */
  async write(changes: ChangeSet): Promise<void> {
    const writing = await this.#begin()
    const putAll = async () => {
      // Requests of its own kind: to hear of each would take the window as long as to write it. A failure ends the transaction.
      const records = unwrap(writing.objectStore('records'))
      let [count, characters] = [0, 0]
      /** While the disk has one group, the next is written out. */
      let before: Promise<unknown> | undefined
      let slice = slicer()
      for (const [key, text] of this.#inPieces(changes.put ?? [], records)) {
        const request = records.put(text, key)
        characters += text.length
        if (++count < WRITE_AT_ONCE.records && characters < WRITE_AT_ONCE.characters && !slice.isUp()) continue
        ;[count, characters] = [0, 0]
        const group: Promise<unknown> = wrap(request)
        group.catch(() => {})
        await before
        before = group
        // The transaction lives on requests: it would end while the slicer gives way.
        slice = slicer()
      }
      const { meta } = changes
      await Promise.all([before, meta !== undefined && writing.objectStore('meta').put(meta, 'meta')])
    }
    await Promise.all([putAll(), writing.done])
  }

  async clear(): Promise<void> {
    const writing = await this.#begin()
    await Promise.all([...STORES.map((name) => writing.objectStore(name).clear()), writing.done])
  }

  async #begin() {
    return (await this.#open()).transaction(STORES, 'readwrite', { durability: 'strict' })
  }

  #open(): Promise<IDBPDatabase> {
    return (this.#opening ??= openDB(this.#name, 1, {
      upgrade: (database) => STORES.forEach((name) => database.createObjectStore(name)),
    }))
  }
}

export class MemorySyncStorage implements SyncStorage {
  meta: string | null = null
  readonly records = new Map<RecordKey, string>()
  writes = 0

  async load() {
    return { meta: this.meta, records: [...this.records] as StoredRecords }
  }

  async write(changes: ChangeSet): Promise<void> {
    this.writes++
    for (const [key, text] of changes.put ?? []) this.records.set(key, text)
    this.meta = changes.meta ?? this.meta
  }

  async clear(): Promise<void> {
    this.meta = null
    this.records.clear()
  }
}

/** Everything in one text, for a surrounding without a database. */
export class TextFileSyncStorage implements SyncStorage {
  readonly #file: { read(): Promise<string | null>; write(text: string): Promise<void> }
  #content: MemorySyncStorage | null = null
  #last: Promise<unknown> = Promise.resolve()

  constructor(file: { read(): Promise<string | null>; write(text: string): Promise<void> }) {
    this.#file = file
  }

  async load() {
    const { meta, records } = JSON.parse((await this.#file.read()) ?? '{}') as { meta?: unknown; records?: unknown }
    this.#content = new MemorySyncStorage()
    await this.#content.write({
      ...(isRecord(meta) && { meta: JSON.stringify(meta) }),
      put: Object.entries(isRecord(records) ? records : {}).map(([key, record]) => [key, JSON.stringify(record)]),
    })
    return this.#content.load()
  }

  write = (changes: ChangeSet): Promise<void> => this.#change((content) => content.write(changes))
  clear = (): Promise<void> => this.#change((content) => content.clear())

  #change(change: (content: MemorySyncStorage) => Promise<void>): Promise<void> {
    const content = this.#content
    if (!content) return Promise.reject(new Error('TextFileSyncStorage: load() comes first'))
    const written = this.#last.then(async () => {
      await change(content)
      const records = [...content.records].map(([key, text]) => `${JSON.stringify(key)}:${text}`)
      await this.#file.write(`{"meta":${content.meta ?? 'null'},"records":{${records.join(',')}}}`)
    })
    this.#last = written.catch(() => {})
    return written
  }
}
