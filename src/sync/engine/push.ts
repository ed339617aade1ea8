// Sends the records that hold something the server lacks. A write names the version that it was merged with; when the server has a
// newer one, that is merged and the write made again.
import { recordKinds } from '../../core/sync/keys.ts'
import { merge, type RecordState } from '../../core/sync/state.ts'
import { tooLargeWarning } from '../../core/sync/warning-texts.ts'
import { slicer } from '../../store/slices.ts'
import type { EngineCore } from './core.ts'
import { pushable, type RecordEntry } from './entry.ts'
import { SyncHttpError } from './errors.ts'
import { hasUnseen } from './left-items.ts'
import { bodyOf, RECORD_MAX_BYTES } from './group-keys.ts'
import type { RecordWrite, WriteResult } from './protocol.ts'
import { advanceHead, checkServer, confirmLive, noteAnchor, openRecord, pull, startOver, takeVersion } from './pull.ts'
import type { RecordText } from './tasks.ts'

const PASSES = 12
const BATCH_WRITES = 100
/** The server takes six times as much, but the window stands still while a request is handed over. */
const BATCH_CHARACTERS = 2 ** 20
/** So much is written out before it is sealed, most of it in slices of the window's time. */
const SEALED_AT_ONCE = { records: 100, characters: 2 ** 19 }

/** A record as it was when its body was written out. What changes it later raises its `ver`. */
interface Taken {
  readonly entry: RecordEntry
  readonly ver: number
  readonly rev: number
  /** Its state, where drafts of other devices are in it. */
  readonly state: RecordState | undefined
  readonly write: Omit<RecordWrite, 'ct'>
}

/** With its body, or with what was asked for ahead. */
type ToSeal = readonly [record: Taken, body: string, ahead?: SealedAhead['texts']]

export interface SealedAhead {
  /** Of the entry that it is made of. */
  readonly rev: number
  /** The ciphertexts of all that are sealed with it. Those that are too large are missing. */
  readonly texts: Promise<ReadonlyMap<RecordEntry, string>>
}

interface Sealed extends Taken {
  readonly write: RecordWrite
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
    if (!entries.length) return memory.sealed.clear()
    if (pass === PASSES) throw new SyncHttpError(409, { code: 'conflict' })
    await checkServer(core)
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
  /** The batches on their way: meanwhile the next one is sealed. */
  let sending: { readonly order: number; readonly mayGoOn: Promise<boolean> }[] = []
  /** Sends the batch behind a few others at most, and only where their order does not matter. */
  async function send(): Promise<boolean> {
    const [first, last] = [orderOf(batch[0]!.entry), orderOf(batch.at(-1)!.entry)]
    while (sending.length >= core.timing.concurrency || sending.some(({ order }) => order !== first || first !== last))
      if (!(await sending.shift()!.mayGoOn)) return false
    const mayGoOn = sendBatch(core, batch, findings)
    // It is passed on when its turn comes.
    mayGoOn.catch(() => {})
    sending.push({ order: first, mayGoOn })
    ;[batch, characters] = [[], 0]
    return true
  }
  try {
    for await (const sealed of sealAll(core, entries)) {
      const isFull = batch.length === BATCH_WRITES || characters + sealed.write.ct.length > BATCH_CHARACTERS
      // What may not go with those on their way would have the whole batch wait for them.
      const mustWait = sending.length > 0 && batch.length > 0 && orderOf(batch[0]!.entry) !== orderOf(sealed.entry)
      if (batch.length && (isFull || mustWait) && !(await send())) return
      batch.push(sealed)
      characters += sealed.write.ct.length
    }
    if (batch.length) await send()
  } finally {
    // All have ended before a failure is passed on, so that no answer changes the table behind the next step's back.
    await Promise.allSettled(sending.map(({ mayGoOn }) => mayGoOn))
  }
  for (const { mayGoOn } of sending) await mayGoOn
}

/** Whether the next one may follow. */
async function sendBatch(core: EngineCore, batch: readonly Sealed[], findings: Findings): Promise<boolean> {
  const writes = batch.map(({ write }) => write)
  const results = await core.transport.putRecords(core.needGroup(), writes)
  core.takesBatches = results !== null
  results?.forEach((result, at) => takeResult(core, batch[at]!, result, findings))
  return core.takesBatches && !findings.full && !findings.hasLostRecords
}

/** For a first import, whose records are sent when all of them are found. What is still being sealed by then is not waited for. */
export async function sealAhead(core: EngineCore, isOver: () => boolean): Promise<void> {
  const { sealed } = core.memory
  const found = core.table.where((entry) => pushable(entry) && !entry.live && sealed.get(entry)?.rev !== entry.rev)
  let before: Promise<unknown> | undefined
  for await (const taken of takeInTurn(core, found)) {
    if (isOver()) return
    const texts = seal(core, taken).then((those) => new Map(those.map(({ entry, write }) => [entry, write.ct])))
    for (const [{ entry, rev }] of taken) sealed.set(entry, { rev, texts })
    texts.catch(() => taken.forEach(([{ entry }]) => sealed.delete(entry)))
    await before
    before = texts
  }
  await before
}

/** In their order. The next ones are sealed while these are sent. */
async function* sealAll(core: EngineCore, entries: readonly RecordEntry[]): AsyncGenerator<Sealed> {
  let ahead: Promise<Sealed[]> = Promise.resolve([])
  for await (const taken of takeInTurn(core, entries)) {
    const sealing = seal(core, taken)
    // It is passed on when its turn comes.
    sealing.catch(() => {})
    yield* await ahead
    ahead = sealing
  }
  yield* await ahead
}

/** As many at a time as are sealed at once. */
async function* takeInTurn(core: EngineCore, entries: readonly RecordEntry[]): AsyncGenerator<ToSeal[]> {
  const slice = slicer()
  let [taken, characters]: [ToSeal[], number] = [[], 0]
  for (const [at, entry] of entries.entries()) {
    const next = take(core, entry)
    taken.push(next)
    characters += next[1].length
    if (slice.isUp()) await slice.next()
    const isFull = taken.length === SEALED_AT_ONCE.records || characters >= SEALED_AT_ONCE.characters
    if (!isFull && at < entries.length - 1) continue
    yield taken
    ;[taken, characters] = [[], 0]
  }
}

async function pushEach(core: EngineCore, entries: readonly RecordEntry[], findings: Findings): Promise<void> {
  const queue = entries.values()
  const failures: unknown[] = []
  const work = async () => {
    for (const entry of queue) {
      if (failures.length) return
      for (const sealed of await seal(core, [take(core, entry)]))
        takeResult(core, sealed, await core.transport.putRecord(core.needGroup(), sealed.write), findings)
    }
  }
  // All have stopped before the failure is passed on, so that no answer changes the table behind the next step's back.
  await Promise.all(
    Array.from({ length: core.timing.concurrency }, () => work().catch((error: unknown) => failures.push(error))),
  )
  if (failures.length) throw failures[0]
}

function take(core: EngineCore, entry: RecordEntry): ToSeal {
  const { key, state, seq, ver, rev, keep, live } = entry
  const write = { rid: core.needGroup().keys.rid(key), baseSeq: seq, ...(keep && { keep }) }
  const record = { entry, ver, rev, state: live && merge(state), write }
  const ahead = core.memory.sealed.get(entry)
  return ahead?.rev === rev ? [record, '', ahead.texts] : [record, JSON.stringify(bodyOf(key, state))]
}

/** Leaves out what is too large to send. */
async function seal(core: EngineCore, taken: readonly ToSeal[]): Promise<Sealed[]> {
  const bodies = taken.flatMap(([{ write }, body, ahead]): RecordText[] => (ahead ? [] : [[write.rid, body]]))
  const sealed = (await core.needGroup().keys.encryptRecords(bodies)).values()
  const result: Sealed[] = []
  for (const [record, , ahead] of taken) {
    const { entry, ver, write } = record
    const ct = ahead ? (await ahead).get(entry) : sealed.next().value!
    if (ct === undefined) continue
    if (Math.floor((ct.length * 3) / 4) <= RECORD_MAX_BYTES) {
      result.push({ ...record, write: { ...write, ct } })
      continue
    }
    entry.tooLarge = ver
    core.log('warn', `a record is too large (${entry.pk.kind}, ${ct.length} characters)`)
    core.warn(tooLargeWarning(entry.pk.kind === 'ext' ? entry.pk.ns : ''))
  }
  return result
}

function takeResult(
  core: EngineCore,
  { entry, write, ver, state }: Sealed,
  result: WriteResult,
  findings: Findings,
): void {
  const { table, memory } = core
  // It went out of sight meanwhile, and may have lost this. The record is sent once more.
  if (!memory.isServerKnown) return
  if (result.kind === 'refused') {
    if (result.detail.code === 'quota_exceeded') findings.full = new SyncHttpError(413, result.detail)
    return
  }
  // Sequence numbers only ever rise.
  findings.hasLostRecords ||= result.kind === 'written' ? result.seq <= table.meta.head : result.seq < write.baseSeq
  if (result.kind === 'written') {
    const dirty = entry.ver !== ver
    table.settle(entry, {
      seq: result.seq,
      dirty,
      keep: false,
      ...(!dirty && { unheard: undefined, removed: undefined }),
    })
    if (state) {
      confirmLive(entry, state)
      table.touch(entry)
    }
    memory.ownSeqs.add(result.seq)
    noteAnchor(core, { seq: result.seq, rid: write.rid, ct: write.ct })
    advanceHead(core)
  } else if (result.ct !== undefined) {
    const body = openRecord(core, write.rid, () => core.needGroup().keys.decryptRecord(write.rid, result.ct!))
    if (body) takeVersion(core, entry, result.seq, body)
    // Whether it stands elsewhere is known once all is read.
    if (hasUnseen(core)) findings.unseenSeq = Math.min(findings.unseenSeq, result.seq)
    noteAnchor(core, { seq: result.seq, rid: write.rid, ct: result.ct })
  } else if (result.seq > 0) findings.unseenSeq = Math.min(findings.unseenSeq, result.seq)
}
