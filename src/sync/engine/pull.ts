// Reads what the server recorded after the engine's head, and merges it into the table.
import { isForAll } from '../../core/sync/clock.ts'
import { dropCovered, stampPaths } from '../../core/sync/deltas.ts'
import { parseKey, type PartKey } from '../../core/sync/keys.ts'
import { writePart } from '../../core/sync/planner-parts.ts'
import { emptyState, hasNews, isEmptyState, merge, type RecordState, stateEq } from '../../core/sync/state.ts'
import { slicer } from '../../store/slices.ts'
import { buildPart, isShown } from './building.ts'
import { noteCarried } from './carried-tasks.ts'
import { entryOf, keepWritten, takeLateLetters } from './compare.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'
import { isRefusal, RecordVersionError, SyncHttpError, TOO_LONG } from './errors.ts'
import type { GroupKeys } from './group-keys.ts'
import type { Auth, ServerVersion } from './protocol.ts'
import { bodyVersion, type RecordBody } from './records.ts'
import { noteWritten } from './left-items.ts'
import { noteLost } from './lost-values.ts'
import { notePlaced } from './moved-lines.ts'
import { requestPush } from './schedule.ts'
import { writtenHere } from './written-on.ts'
import { type Anchor, PROTOCOL_VERSION } from './table.ts'

const PAGE = 500
/** When that many are too long for one answer. */
const SHORT_PAGE = 25
const MOST_PAGES = 10_000
/** With more changes than these an answer is long. */
const FEW_CHANGES = 50

/** Of ciphertext, before a device comes into the group. It waits in memory, several times as large, until the person has decided. */
const MOST_AHEAD = 2 ** 21

const OPENED_AT_ONCE = 100

/** Whoever may read the group's records. */
type Member = Auth & { readonly keys: GroupKeys }
type Opener = () => RecordBody

interface Page {
  readonly answer: Awaited<ReturnType<EngineCore['transport']['changes']>>
  /** The most that it could hold. */
  readonly limit: number
  /** What other devices wrote. */
  readonly others: readonly ServerVersion[]
  /** So many at a time: the first are read while the others are opened. */
  readonly opened: readonly Promise<Opener[]>[]
  /** It was read some time ago: more may have come since. */
  readonly isOld?: boolean
}

/** What a group had when this device came into it. */
export interface ReadAhead {
  /** By what they follow. */
  readonly pages: Map<number, Promise<Page>>
  /** The last page that has come and was opened. */
  latest?: Page
  rest?: Rest
}

/** What the server has by now. */
interface Rest {
  /** Whether it still has what it told of before this device came into the group. */
  readonly isStillThere: Promise<boolean>
  readonly page: Promise<Page>
}

export async function pull(core: EngineCore): Promise<void> {
  const { table, memory } = core
  memory.lastPullAt = core.now()
  memory.pulledToHead = false
  const slice = slicer()
  /** The next page, which comes and is opened while this one is read, and the one after it, as soon as the server is free. */
  let [ahead, beyond]: Promise<Page>[] = []
  let isStillThere: Promise<boolean> | undefined
  let storing: Promise<void> | undefined
  /** A long pull that breaks off goes on from here. The flush that follows tells of a failure. */
  const storeMeanwhile = () => {
    storing ??= table
      .flush()
      .catch(() => {})
      .finally(() => (storing = undefined))
  }
  for (let pages = 0; pages < MOST_PAGES; pages++) {
    if (isStillThere && !(await isStillThere)) {
      startOver(core)
      ahead = beyond = undefined
    }
    isStillThere = undefined
    if (!memory.isServerKnown) ahead = beyond = undefined
    await checkServer(core)
    const since = table.meta.head
    const isLong = since === 0 || memory.highestHead - since > FEW_CHANGES
    const highest = table.where().reduce((most, { seq }) => Math.max(most, seq), 0)
    const page: Page = await (ahead ?? pageAfter(core, since, isLong))
    const { answer, limit, others, opened, isOld } = page
    const { head, changes, more } = answer
    const following = beyond
    ahead = beyond = undefined
    // It went out of sight meanwhile, and may have lost what this tells.
    if (!memory.isServerKnown) continue
    if (head < Math.max(since, highest)) {
      startOver(core)
      continue
    }
    const last: number = changes.at(-1)?.seq ?? head
    if (changes.length && (last <= since || last > head)) throw new SyncHttpError(502, { code: 'bad_page' })
    const hasMore = isOld || (typeof more === 'boolean' ? more : changes.length >= limit && last < head)
    const isLast = !hasMore || !changes.length
    if (!isLast) {
      // The server was out of sight since it told of old ones.
      const { pages: read, rest: asked } = memory.readAhead
      const rest: Rest | undefined =
        isOld && !read.has(last) ? (asked ?? askForRest(core, core.needGroup(), changes)) : undefined
      isStillThere = rest?.isStillThere
      const next: Promise<Page> = (ahead = following ?? rest?.page ?? pageAfter(core, last, true))
      next.then(
        (page) => {
          if (ahead !== next || !mayReadBeyond(page)) return
          beyond = pageAfter(core, page.answer.changes.at(-1)!.seq, true)
          beyond.catch(() => {})
        },
        () => {},
      )
    }
    // Before any of them is stored: their numbers hold only for a server that has these versions.
    for (const change of changes) noteAnchor(core, change)
    const versions = others.values()
    for (const some of opened) {
      for (const open of await some) {
        const { rid, seq } = versions.next().value!
        const entry = ingest(core, rid, seq, open)
        // What follows a short pull builds its records, and stores them with that.
        if (entry?.apply && (!isLast || pages > 0) && isShown(core, entry)) buildPart(core, entry)
        if (slice.isUp()) await slice.next()
      }
      if (!isLast) storeMeanwhile()
    }
    if (isLast) {
      table.meta.head = head
      advanceHead(core)
      if (takeLateLetters(core, true).length) requestPush(core)
      memory.pulledToHead = true
      return
    }
    table.meta.head = last
    storeMeanwhile()
  }
}

async function pageAfter(core: EngineCore, since: number, isLong: boolean): Promise<Page> {
  const { pages } = core.memory.readAhead
  const asked = pages.get(since)
  pages.delete(since)
  const read = await asked?.catch(() => null)
  if (read?.answer.changes.length) return read
  if (asked) core.memory.isServerKnown = false
  return askForPage(core, core.needGroup(), since, isLong)
}

/** What was read some time ago is looked into first, and what is long waits in memory. */
const mayReadBeyond = (page: Page) =>
  !page.isOld && page.answer.more === true && page.answer.changes.length > 0 && charactersIn(page) <= MOST_AHEAD

const charactersIn = ({ answer }: Page) => answer.changes.reduce((sum, { ct }) => sum + ct.length, 0)

async function askForPage(core: EngineCore, group: Member, since: number, isLong: boolean): Promise<Page> {
  const areNew = core.memory.isMeeting || !core.group
  let limit = PAGE
  const ask = () => core.transport.changes(group, since, limit, { isLong })
  const answer = await ask().catch((error: unknown) => {
    if (!isRefusal(error, 502, TOO_LONG)) throw error
    limit = SHORT_PAGE
    return ask()
  })
  const others = answer.changes.filter(({ seq }) => !core.memory.ownSeqs.has(seq))
  const opened: Promise<Opener[]>[] = []
  do {
    const some = others.slice(opened.length * OPENED_AT_ONCE).slice(0, OPENED_AT_ONCE)
    opened.push(
      group.keys.decryptRecords(
        some.map(({ rid, ct }) => [rid, ct]),
        { areNew },
      ),
    )
    // It is passed on when its turn comes.
    opened.at(-1)!.catch(() => {})
  } while (opened.length * OPENED_AT_ONCE < others.length)
  return { answer, limit, others, opened }
}

/** A device that was let in reads the first pages while the person is still asked whether to merge. */
export async function readAhead(core: EngineCore, group: Member, ahead: ReadAhead, signal: AbortSignal): Promise<void> {
  const slice = slicer()
  for (let [since, characters] = [0, 0]; characters < MOST_AHEAD;) {
    const asked = askForPage(core, group, since, true).then((page) => ({ ...page, isOld: true }))
    ahead.pages.set(since, asked)
    const page = await asked
    const { answer } = page
    for (const opened of page.opened) {
      const openers = await opened
      for (const [at, open] of openers.entries()) {
        if (signal.aborted) return
        openers[at] = openedNow(open)
        if (slice.isUp()) await slice.next()
      }
    }
    ahead.latest = page
    const last = answer.changes.at(-1)
    if (!last || !answer.more || signal.aborted) return
    since = last.seq
    characters += charactersIn(page)
  }
}

/** The person has decided. The server answers while this device is made ready for the group. */
export function readRest(core: EngineCore, group: Member, ahead: ReadAhead): void {
  const changes = ahead.latest?.answer.changes ?? []
  if (changes.length && !ahead.pages.has(changes.at(-1)!.seq)) ahead.rest = askForRest(core, group, changes)
}

function askForRest(core: EngineCore, group: Member, changes: readonly ServerVersion[]): Rest {
  const rest = {
    isStillThere: holds(core, group, anchorOf(changes.findLast(isShort) ?? changes[0]!)),
    page: askForPage(core, group, changes.at(-1)!.seq, true),
  }
  // A failure of either is passed on when its turn comes.
  for (const asked of Object.values(rest)) asked.catch(() => {})
  return rest
}

function openedNow(open: Opener): Opener {
  try {
    const body = open()
    if (body.made?.part) writePart(parseKey(body.k) as PartKey, body.made.part)
    return () => body
  } catch (error) {
    return () => {
      throw error
    }
  }
}

/** After a loss, another device may have filled the server past this one's head again before this one looked. */
export async function checkServer(core: EngineCore): Promise<void> {
  const { memory, table } = core
  if (memory.isServerKnown) return
  const { anchor, spareAnchor } = table.meta
  const isThere = (known: Anchor | undefined) => !known || holds(core, core.needGroup(), known)
  if (!(await isThere(anchor)) || !(await isThere(spareAnchor))) startOver(core)
  else if (spareAnchor) table.meta.anchor = spareAnchor
  delete table.meta.spareAnchor
  memory.isServerKnown = true
}

async function holds(core: EngineCore, group: Auth, { seq, nonce, rid }: Anchor): Promise<boolean> {
  const isIt = (version: Omit<ServerVersion, 'rid'> | undefined) => version?.seq === seq && version.ct.startsWith(nonce)
  const [next] = (await core.transport.changes(group, seq - 1, 1)).changes
  if (next?.seq === seq || rid === undefined) return next?.seq !== seq || isIt(next)
  // It was written over since, if it was ever there.
  try {
    return (await core.transport.history(group, rid)).versions.some(isIt)
  } catch (error) {
    if (!isRefusal(error, 404) || error.code === 'group_not_found') throw error
    // It knows no such record; or no such request, and then it cannot tell.
    return error.code === 'not_found'
  }
}

/** Its history may be asked for at every start, with all versions in it: that of handwriting or a photo is long. */
const ANCHOR_CHARACTERS = 2 ** 14

const isShort = ({ ct }: ServerVersion) => ct.length <= ANCHOR_CHARACTERS
const anchorOf = ({ seq, rid, ct }: ServerVersion): Anchor => ({ seq, nonce: ct.slice(0, 24), rid })

export function noteAnchor({ table: { meta } }: EngineCore, version: ServerVersion): void {
  const { anchor } = meta
  if (!anchor || (version.seq > anchor.seq && isShort(version))) meta.anchor = anchorOf(version)
}

/** The server has lost records. Nothing is lost here for that: it gets everything again. */
export function startOver(core: EngineCore): void {
  const { table, memory } = core
  core.log('warn', 'the server has lost changes that were seen here; starting over')
  for (const entry of table.where()) {
    table.touch(entry, { seq: 0, blocked: false })
    if (!isEmptyState(entry.state)) table.markDirty(entry)
  }
  memory.ownSeqs.clear()
  memory.readAhead = { pages: new Map() }
  delete table.meta.anchor
  table.meta.head = memory.highestHead = 0
}

/** When nobody else wrote in between, this device's own writes are not pulled back. */
export function advanceHead({ table: { meta }, memory: { ownSeqs } }: EngineCore): void {
  for (const seq of ownSeqs) if (seq <= meta.head) ownSeqs.delete(seq)
  while (ownSeqs.delete(meta.head + 1)) meta.head++
}

function ingest(core: EngineCore, rid: string, seq: number, open: () => RecordBody): RecordEntry | null {
  const body = openRecord(core, rid, open)
  if (!body || !parseKey(body.k)) return null
  const isNew = !core.table.get(body.k)
  const entry = entryOf(core, body.k)
  if (isNew && body.made) takeNew(core, entry, seq, body.s, body.made)
  else if (entry.seq < seq) takeVersion(core, entry, seq, body)
  return entry
}

/** There is nothing here that it could differ from. */
function takeNew(
  core: EngineCore,
  entry: RecordEntry,
  seq: number,
  state: RecordState,
  { latest, part }: NonNullable<RecordBody['made']>,
): void {
  core.observe(state, latest)
  core.table.touch(entry, { seq, state, apply: true, ver: 1, rev: 1 })
  notePlaced(core, entry, state)
  if (isShown(core, entry)) core.memory.built.set(entry, { part, rev: entry.rev })
}

/** Null when it cannot be read. The record is then left alone until a version comes that can. */
export function openRecord(core: EngineCore, rid: string, open: () => RecordBody): RecordBody | null {
  const { keys } = core.needGroup()
  try {
    return open()
  } catch (error) {
    for (const entry of core.table.where(({ key }) => keys.rid(key) === rid)) entry.blocked = true
    if (error instanceof RecordVersionError) core.table.meta.skippedBelow ??= PROTOCOL_VERSION
    else core.log('error', `a record does not open (${rid.slice(0, 8)}…)`, error)
    core.warn({ code: error instanceof RecordVersionError ? 'update-required' : 'undecryptable' })
    return null
  }
}

/** The only place where another device's sequence number is taken: a write on top of it holds all that it held. */
export function takeVersion(core: EngineCore, entry: RecordEntry, seq: number, { s: sent, v }: RecordBody): void {
  const { table } = core
  const s = sent.x && !core.mayBeDeleted(entry) ? emptyState() : sent
  core.observe(s)
  const wasEmpty = isEmptyState(entry.state) && !entry.live
  const isKnown = wasEmpty || isReadElsewhere(entry, s)
  const written = writtenHere(core, entry, s)
  noteWritten(core, entry, s)
  noteCarried(core, entry, s)
  noteLost(core, entry, s)
  const hasChanged = table.merge(entry, s)
  const { rev } = entry
  keepWritten(core, entry, s, written)
  if (takeLateLetters(core).length) requestPush(core)
  // What was empty now holds what came, and most records of a join are new here.
  const onServer = confirmLive(entry, s)
  const holdsMore = (!isKnown || entry.rev !== rev) && !stateEq(entry.state, onServer)
  const isOldForm = v < bodyVersion(entry.key) && !s.x && !isEmptyState(entry.state)
  table.touch(entry, {
    seq,
    blocked: false,
    dirty: holdsMore || isOldForm,
    ...(hasChanged && { apply: true, ver: entry.ver + 1 }),
  })
}

/**
 * Whether somebody who knows all that is written here has only worked out something else from it. Another version of the program may do so, and
 * two that corrected each other would never end: each shows what it makes of it, and sends that with the next write.
 */
const isReadElsewhere = ({ state }: RecordEntry, theirs: RecordState): boolean =>
  !hasNews(state, theirs) && !hasNews(theirs, state, (stamp) => !isForAll(stamp))

/** Forgets the drafts that a version of the server holds. Answers that version together with those that it does not. */
export function confirmLive(entry: RecordEntry, onServer: RecordState): RecordState {
  if (!entry.live) return onServer
  const { fragment, times } = entry.live
  dropCovered(fragment, onServer)
  const left = new Set(stampPaths(fragment))
  for (const path of times.keys()) if (!left.has(path)) times.delete(path)
  if (!left.size) entry.live = undefined
  return merge(onServer, fragment)
}
