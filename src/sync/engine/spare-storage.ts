// What the engine's database refuses is kept in a short text beside it. Without that, words that are saved meanwhile would pass for new
// ones at the next start, and replace what other devices have written since.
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
    const taken = new Map<RecordKey, string>()
    let room = CHARACTERS.together
    const source = inTurn(this.#lacking, changes.put ?? [])
    function* take(): Generator<StoredRecord> {
      // A loop over the source itself would end it when the database breaks off.
      for (let next = source.next(); !next.done; next = source.next()) {
        const [key, text] = next.value
        if (room > 0 && text.length <= CHARACTERS.each) {
          taken.set(key, text)
          room -= text.length
        }
        yield next.value
      }
    }
    let meta: string | undefined
    const takeMeta = () => (meta = changes.meta)
    try {
      await this.#database.write({
        put: take(),
        get meta() {
          return takeMeta()
        },
      })
    } catch (error) {
      for (const _ of take()) if (room <= 0) break
      await this.#keep(meta ?? takeMeta(), [...taken])
      throw error
    }
    this.#held = meta ?? this.#held
    this.#refused = []
    this.#lacking = []
    await this.#drop()
  }

  async clear(): Promise<void> {
    await this.#database.clear()
    this.#held = null
    this.#refused = []
    this.#lacking = []
    await this.#drop()
  }

  async #keep(meta: string | undefined, records: StoredRecords): Promise<void> {
    if (meta === undefined || this.#held === null) return
    this.#refused = [...this.#refused, meta].slice(-METAS_REMEMBERED)
    const { hlc, anchor, spareAnchor = anchor } = JSON.parse(meta) as PlainRecord
    const spare: Spare = { over: [this.#held, ...this.#refused], hlc, anchor: spareAnchor, records }
    const text = toBase64Url(pack(JSON.stringify(spare)))
    if (text.length <= CHARACTERS.packed) await this.#spare.write(text)
  }

  async #drop(): Promise<void> {
    if (this.#spare.read() !== undefined) await this.#spare.write(undefined)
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
