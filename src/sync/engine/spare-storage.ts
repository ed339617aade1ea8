// What the engine's database refuses, or has not stored in time, is kept in a short text beside it. Without that, words that are saved
// meanwhile would pass for new ones at the next start, and replace what other devices have written since.
import { isRecord, jsonOrNull, type PlainRecord } from '../../core/base/json.ts'
import { fromBase64Url, toBase64Url } from '../../core/sync/base64url.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import { pack, unpack, utf8Of } from './records.ts'
import type { ChangeSet, StoredRecord, StoredRecords, SyncStorage } from './storage.ts'

export interface SpareText {
  read(): string | undefined
  /** Never fails. Undefined drops it. */
  write(text: string | undefined): Promise<unknown>
}

interface Spare {
  /** The meta records that the database may hold under it. Over any other it is out of date. */
  readonly over: readonly string[]
  /** The clock that was refused with the records. Their head was too, but some of them may be missing here. */
  readonly hlc: unknown
  /** Tells whether the server still has what the records say of it. */
  readonly anchor?: unknown
  readonly records: StoredRecords
}

/** Weeks of written days have room in it. Ink and photos are left out. */
const CHARACTERS = { together: 2 ** 19, each: 2 ** 15, packed: 49_152 }
const METAS_REMEMBERED = 16

export class SpareStorage implements SyncStorage {
  readonly #database: SyncStorage
  readonly #spare: SpareText
  /** The meta record that the database holds, and the latest that it refused: one of those may have landed all the same. */
  #held: string | null = null
  #refused: string[] = []
  /** That of the write under way. */
  #sent: string | undefined
  /** Came from the spare text, and is to be stored with the next records. */
  #lacking: StoredRecords = []

  constructor(database: SyncStorage, spare: SpareText) {
    this.#database = database
    this.#spare = spare
  }

  async load() {
    const { meta, records } = await this.#database.load()
    this.#held = meta
    const spare = readSpare(this.#spare.read())
    if (meta === null || !spare?.over.includes(meta)) return { meta, records }
    this.#refused = [...spare.over]
    this.#lacking = spare.records
    const known = JSON.parse(meta) as PlainRecord
    return {
      meta: JSON.stringify({ ...known, hlc: spare.hlc, spareAnchor: spare.anchor }),
      records: [...new Map([...records, ...spare.records])],
    }
  }

  async write(changes: ChangeSet): Promise<void> {
    const source = inTurn(this.#lacking, changes.put ?? [])
    const taken = new Taken()
    function* take(): Generator<StoredRecord> {
      // A loop over the source itself would end it when the database breaks off.
      for (let next = source.next(); !next.done; next = source.next()) {
        taken.add(next.value)
        yield next.value
      }
    }
    const takeMeta = () => (this.#sent = changes.meta)
    try {
      await this.#database.write({
        put: take(),
        get meta() {
          return takeMeta()
        },
      })
    } catch (error) {
      for (const _ of take()) if (taken.isFull) break
      const meta = this.#sent ?? takeMeta()
      if (meta !== undefined) this.#refused = [...this.#refused, meta].slice(-METAS_REMEMBERED)
      this.#sent = undefined
      await this.#keep(meta, taken)
      throw error
    }
    this.#held = this.#sent ?? this.#held
    this.#sent = undefined
    this.#refused = []
    this.#lacking = []
    await this.#drop()
  }

  async keepMeanwhile({ put = [], meta }: ChangeSet): Promise<void> {
    const taken = new Taken()
    for (const record of inTurn(this.#lacking, put)) {
      taken.add(record)
      if (taken.isFull) break
    }
    await this.#keep(meta, taken)
  }

  async clear(): Promise<void> {
    await this.#database.clear()
    this.#held = null
    this.#refused = []
    this.#lacking = []
    await this.#drop()
  }

  async #keep(meta: string | undefined, { records }: Taken): Promise<void> {
    if (meta === undefined || this.#held === null) return
    const { hlc, anchor, spareAnchor = anchor } = JSON.parse(meta) as PlainRecord
    const over = [this.#held, ...this.#refused, ...(this.#sent === undefined ? [] : [this.#sent])]
    const spare: Spare = { over, hlc, anchor: spareAnchor, records: [...records] }
    const text = toBase64Url(pack(JSON.stringify(spare)))
    if (text.length <= CHARACTERS.packed) await this.#spare.write(text)
  }

  async #drop(): Promise<void> {
    if (this.#spare.read() !== undefined) await this.#spare.write(undefined)
  }
}

/** The records that have room. */
class Taken {
  readonly records = new Map<RecordKey, string>()
  #room = CHARACTERS.together

  get isFull(): boolean {
    return this.#room <= 0
  }

  add([key, text]: StoredRecord): void {
    if (this.isFull) return
    if (text.length <= CHARACTERS.each) this.records.set(key, text)
    // To write out those that are left out takes its time, too.
    this.#room -= Math.min(text.length, CHARACTERS.each)
  }
}

function* inTurn(...lists: Iterable<StoredRecord>[]): Generator<StoredRecord> {
  for (const list of lists) yield* list
}

function readSpare(text: string | undefined): Spare | null {
  if (text === undefined) return null
  try {
    const spare = jsonOrNull(utf8Of(unpack(fromBase64Url(text))))
    return isRecord(spare) && Array.isArray(spare.over) && Array.isArray(spare.records)
      ? (spare as unknown as Spare)
      : null
  } catch {
    return null
  }
}
