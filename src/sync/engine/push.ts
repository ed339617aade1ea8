// Sends the records that hold something the server lacks. A write names the version that it was merged with; when the server has a
// newer one, that is merged and the write made again.
import { recordKinds } from '../../core/sync/keys.ts'
import { merge, type RecordState } from '../../core/sync/state.ts'
import { tooLargeWarning } from '../../core/sync/warning-texts.ts'
import { slicer } from '../../store/slices.ts'
import type { EngineCore } from './core.ts'
import { pushable, type RecordEntry } from './entry.ts'
import { SyncHttpError } from './errors.ts'
import { bodyOf, RECORD_MAX_BYTES } from './group-keys.ts'
import type { RecordWrite, WriteResult } from './protocol.ts'
import { advanceHead, confirmLive, noteAnchor, openRecord, pull, startOver, takeVersion } from './pull.ts'

const PASSES = 12
const BATCH_WRITES = 100
/** The server takes six times as much, but the window stands still while a request is handed over. */
const BATCH_CHARACTERS = 2 ** 20

interface Sealed {
  readonly entry: RecordEntry
  readonly write: RecordWrite
  readonly ver: number
  /** What was sealed, where drafts of other devices are in it. */
  readonly state: RecordState | undefined
}

/** What the answers of one pass ask for before the next. */
interface Findings {
  /** The oldest version that the server named without showing it. */
  unseenSeq: number
  hasLostRecords: boolean
  full: SyncHttpError | null
}

export async function pushAll(core: EngineCore): Promise<void> {
  const { table, memory } = core
  memory.uncovered = memory.extDrafted = false
  for (let pass = 0; ; pass++) {
    const entries = table.where(pushable).sort((one, other) => orderOf(one) - orderOf(other))
    if (!entries.length) return
    if (pass === PASSES) throw new SyncHttpError(409, { code: 'conflict' })
    const findings: Findings = { unseenSeq: Infinity, hasLostRecords: false, full: null }
    await (entries.length > 1 && core.takesBatches ? pushBatches : pushEach)(core, entries, findings)
    if (findings.hasLostRecords) startOver(core)
    if (findings.full) throw findings.full
    if (findings.unseenSeq === Infinity) continue
    table.meta.head = Math.min(table.meta.head, findings.unseenSeq - 1)
    await pull(core)
  }
}

/** Deletions come first: they make room in a full group, and other devices keep a planner whole until they hear that it is gone. */
function orderOf({ pk, state }: RecordEntry): number {
  const { pushOrder } = recordKinds[pk.kind]
  return state.x ? -1 - pushOrder : pushOrder
}

async function pushBatches(core: EngineCore, entries: readonly RecordEntry[], findings: Findings): Promise<void> {
  let batch: Sealed[] = []
  let characters = 0
  /** The batch on its way: meanwhile the next one is sealed. */
  let sending = Promise.resolve(true)
  const send = (sealed: readonly Sealed[]) => {
    sending = sendBatch(core, sealed, findings)
    // It is passed on when the next batch is ready.
    sending.catch(() => {})
    ;[batch, characters] = [[], 0]
  }
  const slice = slicer()
  try {
    for (const entry of entries) {
      const sealed = sealEntry(core, entry)
      if (!sealed) continue
      const isFull = batch.length === BATCH_WRITES || characters + sealed.write.ct.length > BATCH_CHARACTERS
      if (batch.length && isFull) {
        if (!(await sending)) return
        send(batch)
      }
      batch.push(sealed)
      characters += sealed.write.ct.length
      if (slice.isUp()) await slice.next()
    }
    if ((await sending) && batch.length) send(batch)
  } finally {
    // No answer may change the table behind the next step's back.
    await sending
  }
}

/** Whether the next one may follow. */
async function sendBatch(core: EngineCore, batch: readonly Sealed[], findings: Findings): Promise<boolean> {
  const writes = batch.map(({ write }) => write)
  const results = await core.transport.putRecords(core.needGroup(), writes)
  core.takesBatches = results !== null
  results?.forEach((result, at) => takeResult(core, batch[at]!, result, findings))
  return core.takesBatches && !findings.full && !findings.hasLostRecords
}

async function pushEach(core: EngineCore, entries: readonly RecordEntry[], findings: Findings): Promise<void> {
  const queue = entries.values()
  const failures: unknown[] = []
  const work = async () => {
    for (const entry of queue) {
      if (failures.length) return
      const sealed = sealEntry(core, entry)
      if (sealed) takeResult(core, sealed, await core.transport.putRecord(core.needGroup(), sealed.write), findings)
    }
  }
  // All have stopped before the failure is passed on, so that no answer changes the table behind the next step's back.
  await Promise.all(
    Array.from({ length: core.timing.concurrency }, () => work().catch((error: unknown) => failures.push(error))),
  )
  if (failures.length) throw failures[0]
}

function sealEntry(core: EngineCore, entry: RecordEntry): Sealed | null {
  const { keys } = core.needGroup()
  const { key, pk, state, seq, ver, keep, live } = entry
  const rid = keys.rid(key)
  const ct = keys.encryptRecord(rid, bodyOf(key, state))
  if (Math.floor((ct.length * 3) / 4) <= RECORD_MAX_BYTES)
    return { entry, ver, state: live && merge(state), write: { rid, baseSeq: seq, ct, ...(keep && { keep }) } }
  entry.tooLarge = ver
  core.log('warn', `a record is too large (${pk.kind}, ${ct.length} characters)`)
  core.warn(tooLargeWarning(pk.kind === 'ext' ? pk.ns : ''))
  return null
}

function takeResult(
  core: EngineCore,
  { entry, write, ver, state }: Sealed,
  result: WriteResult,
  findings: Findings,
): void {
  const { table, memory } = core
  if (result.kind === 'refused') {
    if (result.detail.code === 'quota_exceeded') findings.full = new SyncHttpError(413, result.detail)
    return
  }
  // Sequence numbers only ever rise.
  findings.hasLostRecords ||= result.kind === 'written' ? result.seq <= table.meta.head : result.seq < write.baseSeq
  if (result.kind === 'written') {
    table.touch(entry, { seq: result.seq, dirty: entry.ver !== ver, keep: false })
    if (state) confirmLive(entry, state)
    memory.ownSeqs.add(result.seq)
    noteAnchor(core, result.seq, write.ct)
    advanceHead(core)
  } else if (result.ct !== undefined) {
    const body = openRecord(core, write.rid, result.ct)
    if (body) takeVersion(core, entry, result.seq, body)
  } else if (result.seq > 0) findings.unseenSeq = Math.min(findings.unseenSeq, result.seq)
}
