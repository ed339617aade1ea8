// Reads the table at a start, and brings up to date what an earlier version of the program left in it.
import { hex } from '../../core/base/digest.ts'
import { isRecord, jsonOrNull, type PlainRecord } from '../../core/base/json.ts'
import { isText, isWhole } from '../../core/records/reading.ts'
import { Hlc, isNodeId, isStamp } from '../../core/sync/clock.ts'
import { parseKey, type RecordKey } from '../../core/sync/keys.ts'
import { emptyState, hasExtras, isEmptyState } from '../../core/sync/state.ts'
import { slicer } from '../../store/slices.ts'
import { readEntry } from './entry.ts'
import { isDeviceId, isSeq } from './protocol.ts'
import { randomBytes } from './sealing.ts'
import type { StoredRecords, SyncStorage } from './storage.ts'
import { type Anchor, NOTE, PROTOCOL_VERSION, RecordTable, type SyncMeta } from './table.ts'
import type { SyncHost, SyncLog } from './types.ts'

/**
 * Also the ground that readMeta builds on: `v`, `pv`, `ek`, `am` and `xo` in a loaded table's meta
 * come from here, never from what was stored.
 */
export function newMeta(nodeId: string, { appModel, supportsExt }: SyncHost): SyncMeta {
  const begun = { hlc: null, head: 0, imported: false, lastSyncAt: null }
  // `xo` stays behind only where the host has no place for ext records. catchUpModel looks for it
  // once a host does.
  return { v: 1, nodeId, ...begun, pv: PROTOCOL_VERSION, ek: 1, am: appModel, ...(!supportsExt && { xo: 1 }) }
}

/**
 * The order matters: the clock needs the node id and stamp from the meta, readEntry needs the
 * notes, and the catch-ups go through entries that must all be read by then.
 */
export async function loadTable(
  storage: SyncStorage,
  loaded: Awaited<ReturnType<SyncStorage['load']>>,
  host: SyncHost,
  now: () => number,
  log: SyncLog,
): Promise<RecordTable> {
  const stored = parsedMeta(loaded.meta)
  const meta = readMeta(stored ?? {}, host)
  const table = new RecordTable(storage, meta, new Hlc(meta.nodeId, meta.hlc, now))
  const slice = slicer()
  const notes = readNotes(loaded.records)
  for (const [key, text] of loaded.records) {
    if (!parseKey(key)) continue
    const entry = table.entry(key)
    try {
      readEntry(entry, text, notes.get(key))
      // Values still pending put the entry back among those that noteSaving and noteSaved go
      // through.
      if (entry.pend) table.ahead.add(entry)
    } catch {
      // It is pulled again. With its number it would be written over the server's version without ever meeting it.
      log('warn', `a stored record cannot be read: ${key}`)
      meta.head = 0
      table.touch(entry)
    }
    // Other work gets its turn between records. Nobody can meet a half-read table meanwhile, as it
    // is handed out only at the end.
    if (slice.isUp()) await slice.next()
  }
  // The stored meta is compared, as the table's own already bears this version's numbers. Without
  // a readable one `head` is 0 anyway.
  if (stored) {
    catchUpProtocol(table, stored)
    catchUpModel(table, stored, host, log)
  }
  return table
}

/** By the key of the record, its own note first. A record whose note is lost is only sent or applied once more. */
function readNotes(records: StoredRecords): Map<RecordKey, PlainRecord[]> {
  const notes = new Map<RecordKey, PlainRecord[]>()
  const add = (key: RecordKey, note: unknown) => isRecord(note) && notes.set(key, [...(notes.get(key) ?? []), note])
  // Cutting off one character takes NOTE to be exactly that long.
  const stored = records.filter(([key]) => key.startsWith(NOTE)).map(([key, text]) => [key.slice(1), text] as const)
  // What follows the mark is either the key of one record or the name of a note shared by several,
  // whose keys are inside it. With an own note A and a shared one holding B for the same record,
  // the list becomes [A, B].
  const [alone, together] = [true, false].map((isOwn) => stored.filter(([key]) => (parseKey(key) !== null) === isOwn))
  for (const [key, text] of alone!) add(key, jsonOrNull(text))
  for (const [, text] of together!) {
    const those = jsonOrNull(text)
    for (const [key, note] of isRecord(those) ? Object.entries(those) : []) add(key, note)
  }
  return notes
}

/**
 * No text, broken JSON and JSON that is no object all come out as null, which loadTable takes for
 * a first start.
 */
function parsedMeta(text: string | null): PlainRecord | null {
  try {
    const meta: unknown = JSON.parse(text ?? 'null')
    return isRecord(meta) ? meta : null
  } catch {
    return null
  }
}

/**
 * Each field is checked by itself, so a damaged one falls back or is left out without costing the
 * others.
 */
function readMeta(stored: PlainRecord, host: SyncHost): SyncMeta {
  const { nodeId, hlc, head, ek, lastSyncAt, importMode, rename, recovery, skippedBelow, liveSeen } = stored
  const seen = Object.entries(isRecord(liveSeen) ? liveSeen : {}).filter(([id, q]) => isDeviceId(id) && isStamp(q))
  // A `head` counts only together with `ek` 1, otherwise pulling starts over. `skippedBelow` is
  // dropped once it is under PROTOCOL_VERSION, since catchUpProtocol acts on the stored one during
  // this same load.
  return {
    ...newMeta(isNodeId(nodeId) ? nodeId : hex(randomBytes(8)), host),
    hlc: isStamp(hlc) ? hlc : null,
    head: isSeq(head) && ek === 1 ? head : 0,
    imported: stored.imported === true,
    lastSyncAt: typeof lastSyncAt === 'number' ? lastSyncAt : null,
    liveSeen: Object.fromEntries(seen) as SyncMeta['liveSeen'],
    ...((importMode === 'real' || importMode === 'zero') && { importMode }),
    ...(stored.withoutBackup === true && { withoutBackup: true }),
    ...(isAnchor(stored.anchor) && { anchor: stored.anchor }),
    ...(isAnchor(stored.spareAnchor) && { spareAnchor: stored.spareAnchor }),
    ...(isText(rename) && { rename }),
    ...(isRecord(recovery) && { recovery: recovery as SyncMeta['recovery'] }),
    ...(isWhole(skippedBelow) && skippedBelow >= PROTOCOL_VERSION && { skippedBelow }),
  }
}

const isAnchor = (value: unknown): value is Anchor =>
  isRecord(value) && isSeq(value.seq) && isText(value.nonce) && (value.rid === undefined || isText(value.rid))

/** An earlier engine skipped records that this one can read, and wrote preferences in their first form. */
function catchUpProtocol(table: RecordTable, { pv, skippedBelow }: PlainRecord): void {
  // A missing `pv` counts as older. Either reason is enough: with PROTOCOL_VERSION at 3, say, both
  // a `pv` of 2 and a `skippedBelow` of 2 lead on.
  const isOlder = !isWhole(pv) || pv < PROTOCOL_VERSION
  if (!isOlder && !(isWhole(skippedBelow) && skippedBelow < PROTOCOL_VERSION)) return
  table.meta.head = 0
  for (const entry of table.where()) {
    table.touch(entry, { seq: 0 })
    if (entry.pk.kind !== 'prefs' || entry.state.x) continue
    // Unsent preferences are emptied, not sent. The shadow goes with them, or a comparison with
    // the planner could find nothing changed. Others are sent again, but only if an older version
    // wrote them.
    if (entry.dirty) {
      table.touch(entry, { state: emptyState(), live: undefined, dirty: false })
      table.forgetShadow(entry, true)
    } else if (isOlder && !isEmptyState(entry.state)) table.markDirty(entry)
  }
}

/** What was received while the planner had no place for it is applied now. */
function catchUpModel(table: RecordTable, { am, xo }: PlainRecord, host: SyncHost, log: SyncLog): void {
  // A stored `am` of 4 and a host at 5 bring back records with extras. Ext records wait for
  // `takesBag` instead, whatever the model.
  const hasGrown = host.appModel > (isWhole(am) ? am : 0)
  const takesBag = host.supportsExt && xo === 1
  if (!hasGrown && !takesBag) return
  const again = table.where(({ pk: { kind }, state }) => {
    if (state.x || kind === 'book' || kind === 'lib') return false
    return kind === 'ext' ? takesBag && !isEmptyState(state) : hasGrown && hasExtras(state)
  })
  for (const entry of again) {
    if (entry.pk.kind === 'ext') table.forgetShadow(entry, true)
    else table.touch(entry, { apply: true })
  }
  if (again.length) log('info', `${again.length} records of an earlier version are applied again`)
}
