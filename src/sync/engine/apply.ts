// Writes merged records into the planners, the library and the shared settings.
//
// The order matters everywhere here. A value is stored as one that the file may hold before it is written; what the planner holds is
// taken in before it is written over; and a record counts as applied only when the host says that it is on the disk.
import { groupBy } from '../../core/base/lists.ts'
import { emptyPlannerData } from '../../core/records/planner.ts'
import type { BookEntry, Library, PlannerData } from '../../core/records/types.ts'
import { buildBook, buildLib } from '../../core/sync/build.ts'
import { flattenBook, flattenLib } from '../../core/sync/flatten.ts'
import { bookKey, LIB_KEY, type PartKey } from '../../core/sync/keys.ts'
import { flattenPart, type Part, partOf, withParts } from '../../core/sync/planner-parts.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import { isEmptyState } from '../../core/sync/state.ts'
import { slicer } from '../../store/slices.ts'
import { absorb, flatToShow, partToShow } from './compare.ts'
import { type Built, buildPart, isShown } from './building.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'
import { deleteRecord, restoreIfLost, scanLibrary } from './scan.ts'
import { kick } from './schedule.ts'
import type { Found, UpdateOutcome } from './types.ts'

/** False when something could not be written; the rest has been, and that is tried again. */
export async function applyPending(core: EngineCore): Promise<boolean> {
  const { host, table, memory } = core
  const waits = (entry: RecordEntry) => entry.apply
  const shelf = table.where(waits).length > 0 && host.readLibrary()
  if (!shelf) return true
  // What became of planners that left the library is decided before any of them is written again.
  await scanLibrary(core, shelf)

  const outcomes: UpdateOutcome[] = []
  const written: string[] = []
  const shelved: string[] = []
  const removed: string[] = []
  for (const [bookId, entries] of groupBy(table.where(waits), ({ pk }) => (pk.kind === 'lib' ? null : pk.bookId))) {
    if (bookId === null) continue
    const listed = findIn(shelf.value, bookId)
    const own = table.get(bookKey(bookId))
    const parts = entries.filter((entry) => isShown(core, entry))
    const needless = listed?.isSample ? entries : entries.filter((entry) => isPartEntry(entry) && !isShown(core, entry))
    for (const entry of needless) table.touch(entry, { apply: false })
    if (listed?.isSample) continue
    if (own?.state.x) {
      retire(core, bookId)
      if (own.apply) removed.push(bookId)
      continue
    }
    const canBeShelved = own !== undefined && flatToShow(own) !== undefined
    // A planner that is new here appears whole or not at all.
    if (!listed && !(canBeShelved && (memory.pulledToHead || memory.restoring.has(bookId)))) continue
    const outcome = parts.length || !listed ? await applyToBook(core, bookId, parts, !listed) : null
    if (outcome) outcomes.push(outcome)
    if (outcome === 'saved') written.push(bookId)
    if (canBeShelved && (listed ? own.apply : outcome === 'saved')) shelved.push(bookId)
  }
  const library = shelved.length + removed.length > 0
  if (library) outcomes.push(...(await applyToLibrary(core, shelved, removed)))
  const settings = table.get(LIB_KEY)
  if (settings?.apply) outcomes.push(await applyToSettings(core, settings))
  await table.flush()
  if (written.length || library) core.emit({ type: 'applied', books: [...written, ...removed], library })
  return !outcomes.includes('failed')
}

/** The planner was deleted. Its file is not emptied, as it goes among the backups. */
function retire(core: EngineCore, bookId: string): void {
  for (const entry of core.table.ofBook(bookId).filter(isPartEntry)) {
    if (entry.pk.kind === 'ext' && !entry.state.x && !isEmptyState(entry.state)) deleteRecord(core, entry)
    if (entry.apply || entry.shadow || entry.pend) core.table.forgetShadow(entry, false)
  }
}

/** Built ahead, in slices: the host takes the planner's new data in one go. */
type Prepared = ReadonlyMap<PartEntry, Built>

async function applyToBook(
  core: EngineCore,
  bookId: string,
  entries: readonly PartEntry[],
  isNew: boolean,
): Promise<UpdateOutcome> {
  const { host, table, memory } = core
  const prepared = new Map<PartEntry, Built>()
  const slice = slicer()
  let storing: Promise<void> | undefined
  for (const [at, entry] of entries.entries()) {
    prepared.set(entry, buildPart(core, entry))
    memory.built.delete(entry)
    if (!slice.isUp()) continue
    // It goes on as long as there is more; the flush below tells of a failure. With half of them ready it does not overtake, and
    // stores none twice.
    if (at * 2 > entries.length) storing ??= table.flush().catch(() => {})
    await slice.next()
  }
  if (isNew) {
    const parts = Array.from(prepared, ([{ pk }, { part }]): [PartKey, Part] => [pk, part])
    // The host sees to it while the records are stored.
    await host.prepareBook(bookId, withParts(emptyPlannerData(), parts))
  }
  await table.flush()

  const handed: [entry: PartEntry, flat: FlatValue, rev: number][] = []
  const outcome = await host.updateBook(bookId, ({ value, onDisk, inMemory }) => {
    if (memory.deletedHints.has(bookId)) return null
    if (value === null && restoreIfLost(core, bookId)) {
      // With only these records in it, the new file would look as if the others had been deleted.
      kick(core, {})
      return null
    }
    const waiting = entries.filter(({ apply }) => apply)
    if (inMemory) return showInMemory(core, waiting, value && { value, onDisk }, prepared)
    const parts = waiting.flatMap((entry): [PartKey, Part][] => {
      const built = prepared.get(entry)!
      // A draft came meanwhile and is not stored yet; it has asked for another cycle.
      if (value && entry.rev !== built.rev) return []
      const part = value ? mergedPart(core, entry, { value, onDisk }, prepared) : built.part
      const flat = flattenPart(entry.pk, part)
      table.expect(entry, flat)
      entry.unsure = true
      handed.push([entry, flat, value ? entry.rev : built.rev])
      return [[entry.pk, part]]
    })
    return withParts(value ?? emptyPlannerData(), parts)
  })
  if (outcome === 'failed') {
    core.log('error', `a planner was not written (${bookId.slice(0, 8)}…)`)
    for (const entry of entries) table.touch(entry, { apply: true })
  }
  if (outcome !== 'saved') return outcome
  for (const [entry, flat, rev] of handed) {
    // It was opened and looked at already.
    if (!entry.unsure) continue
    table.moveShadow(entry, flat, true)
    entry.apply = entry.rev !== rev
  }
  if (handed.length) core.bumpBook(bookId)
  return outcome
}

/** For the open planner, whose next keystroke is compared with what it shows, saved or not. `found` is null for a missing file. */
export function showInMemory(
  core: EngineCore,
  entries: readonly PartEntry[],
  found: Found<PlannerData> | null,
  prepared?: Prepared,
): PlannerData {
  const parts = entries.map((entry): [PartKey, Part] => {
    const part = mergedPart(core, entry, found, prepared)
    core.table.moveShadow(entry, flattenPart(entry.pk, part), false)
    entry.apply = false
    return [entry.pk, part]
  })
  if (entries[0]) core.bumpBook(entries[0].pk.bookId)
  return withParts(found?.value ?? emptyPlannerData(), parts)
}

/** An edit that no scan has seen yet is merged, not written over. */
function mergedPart(core: EngineCore, entry: PartEntry, found: Found<PlannerData> | null, prepared?: Prepared): Part {
  const current = found ? partOf(found.value, entry.pk) : undefined
  if (found) absorb(core, entry, flattenPart(entry.pk, current), found)
  const built = prepared?.get(entry)
  return partToShow(core, entry, current, built?.rev === entry.rev ? built : undefined)
}

async function applyToLibrary(core: EngineCore, shelved: string[], removed: string[]): Promise<UpdateOutcome[]> {
  const { host, table, memory } = core
  const ownRecord = (bookId: string) => table.entry(bookKey(bookId))
  for (const own of shelved.map(ownRecord)) table.expect(own, flatToShow(own)!)
  await table.flush()

  const placed: [bookId: string, flat: FlatValue][] = []
  const outcome = await host.updateLibrary(({ value: library, onDisk }) => {
    let books = library.books.filter(({ id }) => !removed.includes(id.toUpperCase()))
    for (const bookId of shelved.filter((id) => !memory.deletedHints.has(id))) {
      const own = ownRecord(bookId)
      const listed = findIn(library, bookId)
      if (listed) absorb(core, own, flattenBook(listed), { onDisk })
      const built = buildBook(bookId, own.state)
      if (typeof built !== 'object') continue
      books = listed ? books.with(books.indexOf(listed), built) : withBook(books, built)
      table.moveShadow(own, flattenBook(built), false)
      placed.push([bookId, flattenBook(built)])
    }
    return { ...library, books }
  })
  if (outcome !== 'saved') return [outcome]
  for (const [bookId, flat] of placed) {
    table.moveShadow(ownRecord(bookId), flat, true)
    ownRecord(bookId).apply = false
    // No scan has looked at its file while it was off the shelf.
    if (memory.restoring.delete(bookId)) kick(core, { scan: new Set([bookId]) })
  }
  const outcomes: UpdateOutcome[] = []
  for (const bookId of removed) {
    outcomes.push(await host.deleteBook(bookId))
    if (outcomes.at(-1) !== 'failed') table.forgetShadow(ownRecord(bookId), false)
  }
  return outcomes
}

const findIn = ({ books }: Library, bookId: string) => books.find(({ id }) => id.toUpperCase() === bookId)

/** By age and before the samples, so that the shelf reads the same on every device. */
function withBook(books: readonly BookEntry[], book: BookEntry): BookEntry[] {
  const orderOf = ({ created, id }: BookEntry) => `${created}\0${id.toUpperCase()}`
  const at = books.findIndex((other) => other.isSample || orderOf(other) > orderOf(book))
  return books.toSpliced(at < 0 ? books.length : at, 0, book)
}

async function applyToSettings(core: EngineCore, entry: RecordEntry): Promise<UpdateOutcome> {
  const { host, table } = core
  table.expect(entry, flatToShow(entry)!)
  await table.flush()
  const outcome = await host.updateSharedSettings((settings) => {
    absorb(core, entry, flattenLib(settings), { onDisk: true })
    table.expect(entry, flatToShow(entry)!)
    entry.unsure = true
    return buildLib(entry.state)
  })
  if (outcome !== 'saved') return outcome
  table.moveShadow(entry, flatToShow(entry)!, true)
  entry.apply = false
  return outcome
}
