// Finds local edits by comparing planners with their records. What looks like a loss rather than an edit (a file that is gone, many
// days or planners at once) is never sent on as a deletion: it is brought back, and the person is told.
import { MASS_DELETE } from '../../core/records/ext-bag.ts'
import type { Library, PlannerData } from '../../core/records/types.ts'
import { ZeroClock } from '../../core/sync/clock.ts'
import { extItemCount, flatDayIsBlank, flattenBook, flattenLib } from '../../core/sync/flatten.ts'
import { bookKey, LIB_KEY } from '../../core/sync/keys.ts'
import { partOf, recordKeysOf, syncedBooks } from '../../core/sync/planner-parts.ts'
import { EMPTY_FLAT, type FlatValue, sameFlat } from '../../core/sync/schema.ts'
import { emptyState } from '../../core/sync/state.ts'
import { deletedElsewhereWarning, vanishedWarning } from '../../core/sync/warning-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { slicer } from '../../store/slices.ts'
import { chooseShadow, compare, comparePart, type Comparing } from './compare.ts'
import type { EngineCore, ScanHints } from './core.ts'
import { isPartEntry, type RecordEntry } from './entry.ts'
import { SyncEngineError } from './errors.ts'
import { sealAhead } from './push.ts'
import { kick } from './schedule.ts'
import type { Found } from './types.ts'

const READS = 3
const RESCAN_MS = 500
/** While a first import finds more. The workers are never done for long; the storage has the window's own time. */
const SEAL_AFTER_MS = 25
const STORE_AFTER_MS = 100

type Importing = Comparing['importing']

export async function scan(core: EngineCore, hints: ScanHints, importing?: Importing): Promise<void> {
  const { host, table } = core
  const shelf = host.readLibrary()
  if (!shelf) return core.warn({ code: 'library-unreadable' })
  const isHinted = (name: string) => hints === 'all' || hints.has(name)
  if (isHinted(LIB_KEY)) await scanLibrary(core, shelf, importing)
  for (const { id, name } of syncedBooks(shelf.value)) {
    const bookId = id.toUpperCase()
    const own = table.get(bookKey(id))
    if (!isHinted(bookId)) continue
    if (!own?.state.x) await scanBook(core, bookId, importing)
    else if (!own.apply) core.warn(deletedElsewhereWarning(name), bookId)
  }
  const settings = isHinted(LIB_KEY) && (await host.readSharedSettings())
  if (settings) compare(core, LIB_KEY, flattenLib(settings), { onDisk: true, importing })
}

/** The first scan in a group. */
export async function importAll(core: EngineCore): Promise<void> {
  const { host, table } = core
  if (!host.readLibrary())
    throw new SyncEngineError(
      'library-unavailable',
      undefined,
      translate('책장을 읽을 수 없어 동기화를 시작하지 못했어요.'),
    )
  if (table.meta.importMode === 'real') {
    const scanning = scan(core, 'all', 'real')
    // The push seals what is not sealed by then.
    void meanwhile(scanning, SEAL_AFTER_MS, (isOver) => sealAhead(core, isOver).catch(() => {}))
    // After a kill the next import finds these records as they are, and goes on. The flush that follows tells of a failure.
    await meanwhile(scanning, STORE_AFTER_MS, () => table.flush().catch(() => {}))
    await scanning
  } else await importYielding(core)
  table.meta.imported = true
  await table.flush()
}

/** After a join, also one that was cut off, and when the engine's records were lost. */
async function importYielding(core: EngineCore): Promise<void> {
  const { host, table } = core
  // Of an import that failed. Stamps that yield would not outdo their like, so what was written in between would be lost.
  if (table.where().length) await table.reset({ ...table.meta, importMode: 'zero' })
  await scan(core, 'all', new ZeroClock(table.clock.node))
  // Everything that was found now lies in a backup, unless the person has written over it since; and that is an edit.
  await host.backUp().catch((error: unknown) => {
    if (!table.meta.withoutBackup) throw new SyncEngineError('save-failed', error)
  })
  table.meta.importMode = 'zero'
}

/** Again and again until the work has ended, well or not. */
async function meanwhile(
  work: Promise<unknown>,
  pauseMs: number,
  step: (isOver: () => boolean) => Promise<void>,
): Promise<void> {
  let isOver = false
  const over = () => void (isOver = true)
  const ended = work.then(over, over)
  while (!isOver) {
    await step(() => isOver)
    await Promise.race([ended, new Promise((next) => setTimeout(next, pauseMs))])
  }
}

export async function scanLibrary(core: EngineCore, shelf: Found<Library>, importing?: Importing): Promise<void> {
  const { host, table, memory } = core
  const listed = new Set(shelf.value.books.map(({ id }) => id.toUpperCase()))
  if (host.libraryRecreated() && !memory.tookRecreated) {
    memory.tookRecreated = true
    // Put together from backups and guesses, it only fills in what the group lacks.
    for (const own of [...listed].map((id) => table.get(bookKey(id)))) if (own?.shadow) table.forgetShadow(own, true)
  }
  for (const book of syncedBooks(shelf.value))
    compare(core, bookKey(book.id), flattenBook(book), { onDisk: shelf.onDisk, importing })

  const gone: string[] = []
  const lost: string[] = []
  for (const bookId of table.bookIds()) {
    const own = table.get(bookKey(bookId))
    if (listed.has(bookId) || !own || own.state.x) continue
    if (memory.deletedHints.has(bookId)) deleteBookLocal(core, bookId)
    else if (!own.shadow) continue
    // The program ended before the library was written with it.
    else if (own.unsure && own.pend?.some((flat) => !hasContent(flat))) restoreBook(core, bookId)
    else if (host.libraryRecreated() && memory.knownAtStart.has(bookId)) lost.push(bookId)
    else {
      const read = await host.readBook(bookId).catch(() => null)
      // A damaged one was taken off the shelf, where its file keeps it from coming back.
      if (read === null) restoreBook(core, bookId)
      else (read === 'missing' ? gone : lost).push(bookId)
    }
  }
  for (const bookId of memory.deletedHints) if (!listed.has(bookId)) memory.deletedHints.delete(bookId)
  if (gone.length > 1) lost.push(...gone.splice(0))
  if (lost.length) core.warn({ code: lost.length > 1 ? 'mass-delete-books' : 'book-unlisted' })
  for (const bookId of lost) restoreBook(core, bookId)
  for (const bookId of gone) deleteBookLocal(core, bookId)
}

/** Only its place on the shelf: the apply sees to a file that is missing, and one that is there may hold edits not yet seen. */
function restoreBook({ table, memory }: EngineCore, bookId: string): void {
  memory.restoring.add(bookId)
  table.forgetShadow(table.entry(bookKey(bookId)), true)
}

function deleteBookLocal(core: EngineCore, bookId: string): void {
  // Its own record waits to be applied until the library is known to be written without it.
  const own = core.table.entry(bookKey(bookId))
  for (const entry of [own, ...core.table.ofBook(bookId).filter(isPartEntry)]) {
    deleteRecord(core, entry)
    core.table.forgetShadow(entry, entry === own)
  }
}

export function deleteRecord({ table, memory }: EngineCore, entry: RecordEntry): void {
  table.take(entry, { ...emptyState(), x: table.clock.next() })
  table.markDirty(entry)
  memory.uncovered = memory.localChange = true
}

/** When a missing file had content, all of it is marked to be written again. */
export function restoreIfLost(core: EngineCore, bookId: string): boolean {
  const parts = core.table.ofBook(bookId).filter(isPartEntry)
  if (!parts.some(({ shadow }) => hasContent(shadow))) return false
  if (!core.memory.restoring.has(bookId)) core.warn({ code: 'book-missing' })
  for (const entry of parts) core.table.forgetShadow(entry, true)
  return true
}

const hasContent = (flat: FlatValue | null | undefined): boolean =>
  !!flat && (Object.keys(flat.s).length > 0 || Object.values(flat.c).some((items) => items.length > 0))

async function scanBook(core: EngineCore, bookId: string, importing: Importing): Promise<void> {
  const { host, table, memory } = core
  const revOf = () => memory.bookRevs.get(bookId)
  for (let reads = 0; reads < READS; reads++) {
    let rev = revOf()
    const read = await host.readBook(bookId)
    if (rev !== revOf()) continue
    if (read === null || (read === 'missing' && memory.deletedHints.has(bookId))) return
    if (read === 'missing') {
      if (restoreIfLost(core, bookId) || table.ofBook(bookId).some((entry) => isPartEntry(entry) && entry.apply)) return
      host.missingNoted(bookId)
      // It may have been opened since, and something written into it.
      if (reads === 0) continue
      return
    }
    let found: Found<PlannerData> | null = read
    const slice = slicer()
    for (const key of keysToCompare(core, bookId, read.value)) {
      const before = importing instanceof ZeroClock ? host.beforeEdits(key) : undefined
      // What was written since differs from that, and the next scan finds it.
      comparePart(core, key, before ? { value: before, onDisk: true } : found, { importing })
      if (!slice.isUp()) continue
      await slice.next()
      // Live steps happen only in the open planner, so that is where the newer data is.
      if (rev !== revOf()) [found, rev] = [host.readOpenBook(bookId), revOf()]
      if (!found) break
    }
    if (found) return
  }
  kick(core, { scan: new Set([bookId]) }, RESCAN_MS)
}

/** Everything that the data or the table has, but for what a guard brings back. */
function keysToCompare(core: EngineCore, bookId: string, data: PlannerData): string[] {
  const { table, host } = core
  const absent = table
    .ofBook(bookId)
    .filter(isPartEntry)
    .filter(({ pk, state }) => !state.x && partOf(data, pk) === undefined)
  // One whose write never landed has not vanished.
  for (const entry of absent) {
    if (!entry.unsure) continue
    chooseShadow(core, entry, EMPTY_FLAT)
    table.touch(entry, { apply: true })
  }
  const days = absent.filter(({ pk, shadow }) => pk.kind === 'day' && shadow && !flatDayIsBlank(shadow))
  if (days.length >= core.timing.massDeleteDays) {
    core.warn({ code: 'mass-delete-days' })
    for (const entry of days) table.forgetShadow(entry, true)
  }
  for (const entry of absent) {
    if (entry.pk.kind !== 'ext' || !host.supportsExt || !wouldVanish(entry, EMPTY_FLAT)) continue
    core.warn(vanishedWarning(entry.pk.ns, extItemCount(entry.shadow!)))
    table.forgetShadow(entry, true)
  }
  const keys = [...recordKeysOf(bookId, data), ...absent.map(({ key }) => key)]
  return host.supportsExt ? keys : keys.filter((key) => core.takesDrafts(key))
}

/** Skipped days come back all at once by design. */
export function wouldVanish({ pk, shadow }: RecordEntry, flat: FlatValue): boolean {
  const wasLarge = shadow !== undefined && extItemCount(shadow) >= MASS_DELETE
  return pk.kind === 'ext' && pk.ns !== 'skip' && wasLarge && sameFlat('ext', flat, EMPTY_FLAT)
}
