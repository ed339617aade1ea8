// The engine's table of records and its meta record. Whoever changes an entry touches it; a flush writes what was touched.
import { hex } from '../../core/base/digest.ts'
import { clockToStore, type Hlc, type HlcStamp } from '../../core/sync/clock.ts'
import { parseKey, type RecordKey } from '../../core/sync/keys.ts'
import { type FlatValue, sameFlat } from '../../core/sync/schema.ts'
import { type KnownText, mergeJoining, textAtPath, textsBefore } from '../../core/sync/joint-fields.ts'
import { linesShown, settleRows } from '../../core/sync/joint-rows.ts'
import { mergeInto, type RecordState } from '../../core/sync/state.ts'
import { entryText, newEntry, noteOf, type RecordEntry } from './entry.ts'
import { SyncEngineError } from './errors.ts'
import { randomBytes } from './sealing.ts'
import type { StoredRecord, SyncStorage } from './storage.ts'

/** Of the stored records. */
export const PROTOCOL_VERSION = 2

export interface Anchor {
  readonly seq: number
  readonly nonce: string
  /** The record's id there. Absent when an earlier version of the program noted it. */
  readonly rid?: string
}

export interface SyncMeta {
  readonly v: 1
  /** Names this installation in stamps, whatever group it is in. */
  readonly nodeId: string
  hlc: HlcStamp | null
  /** Every change of the server up to this one is known. */
  head: number
  /** A version that the server had lately, by the nonce that its ciphertext begins with. A server that was filled anew lacks it. */
  anchor?: Anchor
  /** That of what the database refused before this start. The server must have both: it may have been filled anew in between. */
  spareAnchor?: Anchor
  /** What was here before the group has been taken in. */
  imported: boolean
  /** With "zero" it yields to the group's values. Absent when the engine's records were lost. */
  importMode?: 'real' | 'zero'
  /** That import goes on when no backup can be made. */
  readonly withoutBackup?: boolean
  lastSyncAt: number | null
  pv: number
  /** A record of a later version was skipped under this protocol version: the next one pulls everything again. */
  skippedBelow?: number
  /** The head counts namespaces too. */
  readonly ek: 1
  /** The host's model at the last run, and whether it left the namespaces out. */
  am?: number
  xo?: 1
  recovery?: { readonly recoveryId: string; readonly at: number }
  /** This device's name, until the server has it. */
  rename?: string
  /** The stamp of the newest draft taken from each device. */
  liveSeen?: Record<string, HlcStamp>
}

/** A disk that refuses every save must not make an entry grow without end. */
const MOST_PENDING = 8

/** Notes are stored beside the records, under the record's key with this before it. Earlier versions pass them over. */
export const NOTE = '~'
const NOTES_TOGETHER = { least: 50, most: 500 }

interface TakenEntry {
  readonly entry: RecordEntry
  /** Its `rev` when its text was made. */
  readonly at: number
}

export class RecordTable {
  meta: SyncMeta
  /** The last write failed. */
  failing = false
  /** The clock as it was last stored. */
  storedClock: HlcStamp | null
  readonly clock: Hlc
  /** The entries that have `pend`. */
  readonly ahead = new Set<RecordEntry>()
  readonly #storage: SyncStorage
  readonly #entries = new Map<RecordKey, RecordEntry>()
  readonly #byBook = new Map<string, RecordEntry[]>()
  readonly #touched = new Set<RecordEntry>()
  /** Their stored texts hold but for what a note can say. */
  readonly #settled = new Set<RecordEntry>()
  /** What could not be written. The next write takes it along. */
  readonly #refused = new Set<RecordEntry>()
  /** What the write under way has taken. */
  #taken: TakenEntry[] = []
  /** It takes longer than a save waits for it. */
  #isLate = false
  /** No two texts of a record get the same name, in this run or another. */
  readonly #run = hex(randomBytes(6))
  #texts = 0
  #storedMeta: string | null = null
  #writing: Promise<unknown> = Promise.resolve()
  #flushes = 0

  constructor(storage: SyncStorage, meta: SyncMeta, clock: Hlc) {
    this.#storage = storage
    this.meta = meta
    this.storedClock = meta.hlc
    this.clock = clock
  }

  get(key: RecordKey): RecordEntry | undefined {
    return this.#entries.get(key)
  }

  /** Made when there is none. */
  entry(key: RecordKey): RecordEntry {
    const known = this.#entries.get(key)
    if (known) return known
    const pk = parseKey(key)
    if (!pk) throw new Error(`not a record key: ${key}`)
    const entry = newEntry(key, pk)
    this.#entries.set(key, entry)
    if (pk.kind !== 'lib') {
      if (!this.#byBook.has(pk.bookId)) this.#byBook.set(pk.bookId, [])
      this.#byBook.get(pk.bookId)!.push(entry)
    }
    return entry
  }

  where(test: (entry: RecordEntry) => unknown = () => true): RecordEntry[] {
    return [...this.#entries.values()].filter(test)
  }

  bookIds(): string[] {
    return [...this.#byBook.keys()]
  }

  ofBook(bookId: string): readonly RecordEntry[] {
    return this.#byBook.get(bookId) ?? []
  }

  touch(entry: RecordEntry, changes?: Partial<RecordEntry>): void {
    Object.assign(entry, changes)
    if (entry.pend) this.ahead.add(entry)
    else this.ahead.delete(entry)
    this.#touched.add(entry)
  }

  /** For what a note can say of the text that is stored. */
  settle(
    entry: RecordEntry,
    changes: Partial<Pick<RecordEntry, 'seq' | 'dirty' | 'apply' | 'keep' | 'landed' | 'unsure' | 'shadow' | 'pend'>>,
  ): void {
    Object.assign(entry, changes)
    if (!entry.pend) this.ahead.delete(entry)
    if (entry.textId === undefined) this.#touched.add(entry)
    else this.#settled.add(entry)
  }

  /** What another device has written. Whether the state changed. */
  merge(entry: RecordEntry, incoming: RecordState): boolean {
    this.noteTexts(entry, textsBefore(entry.pk, entry.state, incoming), entry.texts)
    if (entry.shadow)
      entry.lines = linesShown(entry.pk, entry.state, incoming, { flat: entry.shadow, known: entry.lines })
    if (!mergeJoining(entry.pk, entry.state, incoming)) return false
    this.touch(entry, { rev: entry.rev + 1 })
    return true
  }

  /** An edit made here, which holds what others have in its texts. */
  take(entry: RecordEntry, delta: RecordState): void {
    this.noteTexts(entry, textsBefore(entry.pk, entry.state, delta), entry.texts)
    if (mergeInto(entry.state, delta)) {
      settleRows(entry.pk, entry.state, delta)
      this.touch(entry, { rev: entry.rev + 1 })
    }
  }

  markDirty(entry: RecordEntry): void {
    this.touch(entry, { dirty: true, ver: entry.ver + 1 })
  }

  /** The planner shows this value now. */
  moveShadow(entry: RecordEntry, shadow: FlatValue, onDisk: boolean): void {
    // Nobody is told when the list of planners is written, so it may hold whatever it has shown since.
    if (!onDisk && entry.pk.kind === 'book' && entry.shadow) this.expect(entry, entry.shadow)
    const landed = onDisk ? this.#landedOf(entry, shadow) : undefined
    if (landed) this.settle(entry, { shadow, unsure: false, pend: undefined, landed })
    else this.touch(entry, { shadow, unsure: false, pend: onDisk ? undefined : (entry.pend ?? [entry.shadow ?? null]) })
  }

  /** Of texts that the planner or its file may still show: an edit goes on from the version that it was made on. */
  noteTexts(entry: RecordEntry, texts: readonly KnownText[] = [], shown: readonly KnownText[] = []): void {
    const { shadow, pend = [] } = entry
    if (!texts.length && !shown.length) return
    const isSame = (one: KnownText) => (other: KnownText) => one.path === other.path && one.text === other.text
    const all = [...texts.filter((text) => !shown.some(isSame(text))), ...shown]
    const values = [shadow, ...pend].filter((flat) => !!flat)
    entry.texts = all.filter(({ path, text }) => values.some((flat) => textAtPath(flat, path) === text))
  }

  /** Which of the stored values this is; none while the entry has changed since it was stored. */
  #landedOf(entry: RecordEntry, flat: FlatValue): RecordEntry['landed'] {
    const { shadow, pend, pk } = entry
    if (this.#touched.has(entry) || this.#refused.has(entry)) return undefined
    if (shadow && sameFlat(pk.kind, shadow, flat)) return entry.landed ?? 'shadow'
    const last = pend?.at(-1)
    return last && sameFlat(pk.kind, last, flat) ? 'pend' : undefined
  }

  /** This value is about to be written to the file. */
  expect(entry: RecordEntry, flat: FlatValue): void {
    const pend = entry.pend ?? [entry.shadow ?? null]
    if (pend.some((known) => known && sameFlat(entry.pk.kind, known, flat))) return
    this.touch(entry, { pend: [pend[0]!, ...pend.slice(1).slice(2 - MOST_PENDING), flat] })
  }

  /** What the planner holds of this record is not known any more. */
  forgetShadow(entry: RecordEntry, apply: boolean): void {
    this.touch(entry, { shadow: undefined, pend: undefined, unsure: false, held: false, apply })
  }

  get isBehind(): boolean {
    return this.hasNews || this.#refused.size > 0
  }

  /** Something has come since the last write that ended, whether that failed or not. */
  get hasNews(): boolean {
    return this.#touched.size > 0 || this.#settled.size > 0 || this.#flushes > 0
  }

  async flush(): Promise<void> {
    this.#flushes++
    try {
      await this.#inTurn(() => this.#write())
    } finally {
      this.#flushes--
    }
  }

  /** A save does not wait any longer for the storage. After a kill, what the file holds by then must not pass for an edit. */
  async keepMeanwhile(): Promise<void> {
    this.#isLate = true
    const { meta, clock } = this
    await this.#storage.keepMeanwhile?.({
      put: this.#unstored(),
      meta: JSON.stringify({ ...meta, hlc: clockToStore(clock.last, meta.hlc) }),
    })
  }

  *#unstored(): Generator<StoredRecord> {
    for (const entry of new Set([...this.#taken.map(({ entry }) => entry), ...this.#refused, ...this.#touched])) {
      // It is another text than the one that a note may name.
      if (this.#touched.has(entry)) entry.textId = this.#newTextId()
      yield [entry.key, entryText(entry)]
    }
  }

  #newTextId = (): string => `${this.#run}${++this.#texts}`

  /** Drops every record, here and in the storage. */
  reset(meta: SyncMeta): Promise<void> {
    return this.#inTurn(async () => {
      await this.#storage.clear()
      for (const part of [this.#entries, this.#byBook, this.#touched, this.#settled, this.#refused, this.ahead])
        part.clear()
      this.meta = meta
      this.#storedMeta = null
      await this.#write()
    })
  }

  #inTurn(write: () => Promise<void>): Promise<void> {
    const written = this.#writing.then(write)
    this.#writing = written.catch(() => {})
    return written.catch((error: unknown) => Promise.reject(new SyncEngineError('save-failed', error)))
  }

  async #write(): Promise<void> {
    const metaText = () => {
      this.meta.hlc = clockToStore(this.clock.last, this.meta.hlc)
      return JSON.stringify(this.meta)
    }
    for (const entry of this.#refused) this.#touched.add(entry)
    this.#refused.clear()
    if (!this.#touched.size && !this.#settled.size && metaText() === this.#storedMeta) return
    const taken: TakenEntry[] = (this.#taken = [])
    let stored = this.#storedMeta
    try {
      await this.#storage.write({
        put: this.#takeTouched(taken),
        get meta() {
          return (stored = metaText())
        },
      })
    } catch (error) {
      for (const { entry } of taken) this.#refused.add(entry)
      this.failing = true
      // So that the next meta record differs from the last one that was stored.
      this.clock.next()
      this.meta.hlc = null
      throw error
    } finally {
      this.#taken = []
    }
    for (const { entry, at } of taken) {
      entry.beforeDrafts &&= entry.beforeDrafts.filter(({ rev }) => rev >= at)
      if (at >= (entry.foundAt ?? 0)) delete entry.foundAt
    }
    this.#storedMeta = stored
    this.storedClock = this.meta.hlc
    this.failing = false
    this.#isLate &&= this.#touched.size > 0
    if (this.#isLate) await this.keepMeanwhile()
  }

  /** Also what is touched while the others are written. */
  *#takeTouched(taken: TakenEntry[]): Generator<StoredRecord> {
    while (this.#touched.size || this.#settled.size) {
      for (const entry of this.#touched) {
        this.#touched.delete(entry)
        this.#settled.delete(entry)
        taken.push({ entry, at: entry.rev })
        entry.textId = this.#newTextId()
        entry.landed = undefined
        entry.noted = false
        yield [entry.key, entryText(entry)]
      }
      yield* this.#takeNotes(taken)
    }
  }

  /** Each put takes its time, however short its text is. After a first sync a few of them hold the notes on all records. */
  *#takeNotes(taken: TakenEntry[]): Generator<StoredRecord> {
    const take = (entry: RecordEntry): boolean => {
      if (!this.#settled.delete(entry) || this.#touched.has(entry)) return false
      taken.push({ entry, at: entry.rev })
      return (entry.noted = true)
    }
    // Of two notes on one text the record's own is the later one.
    const first = [...this.#settled].filter(({ noted }) => !noted)
    for (let at = 0; first.length >= NOTES_TOGETHER.least && at < first.length; at += NOTES_TOGETHER.most) {
      const notes = first.slice(at, at + NOTES_TOGETHER.most).filter(take)
      const text = JSON.stringify(Object.fromEntries(notes.map((entry) => [entry.key, noteOf(entry)])))
      yield [NOTE + this.#newTextId(), text]
    }
    for (const entry of this.#settled) if (take(entry)) yield [NOTE + entry.key, JSON.stringify(noteOf(entry))]
  }
}
