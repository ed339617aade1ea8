// The earlier versions that the server keeps of a record. To restore one is an edit like any other.
import type { BookEntry, Day } from '../../core/records/types.ts'
import { type BuiltValue, materialize } from '../../core/sync/build.ts'
import { type ParsedKey, parseKey, type RecordKey } from '../../core/sync/keys.ts'
import { keepingNewTaskKeys, type Part, partOf, withOwnMembers, withParts } from '../../core/sync/planner-parts.ts'
import type { SyncVersion } from '../../core/sync/view.ts'
import type { EngineCore } from './core.ts'
import { serverCall, SyncEngineError } from './errors.ts'
import { kick } from './schedule.ts'
import type { UpdateOutcome } from './types.ts'

/**
 * Lists the versions of a record that the server holds, decrypted with the group's keys, and puts
 * a chosen one back as an edit made here. A restore looks its version up by `seq` in a freshly
 * fetched list, flushes the table, lets the host write the value, and then starts a cycle that
 * scans everything.
 */
export async function history(core: EngineCore, key: RecordKey): Promise<SyncVersion<BuiltValue>[]> {
  const pk = parseKey(key)
  if (!pk) throw new Error(`not a record key: ${key}`)
  const group = core.needGroup()
  const rid = group.keys.rid(key)
  const { versions } = await serverCall(core.transport.history(group, rid))
  // A version that fails to decrypt or to build yields an empty array, which `flatMap` drops: of
  // three versions with one broken, two are returned and the call still succeeds.
  return versions.flatMap(({ seq, at, current, ct }) => {
    try {
      return [
        { seq, at, current: current === true, value: materialize(pk, group.keys.decryptRecord(rid, ct).s) ?? null },
      ]
    } catch (error) {
      core.log('warn', 'an earlier version does not open', error)
      return []
    }
  })
}

export async function restoreVersion(core: EngineCore, key: RecordKey, seq: number): Promise<void> {
  const version = (await history(core, key)).find((known) => known.seq === seq)
  if (!version) throw new SyncEngineError('version-gone')
  const outcome = await core.run(async () => {
    const entry = core.table.entry(key)
    core.table.touch(entry, { keep: true })
    // The touched entry is stored before the host writes. If this flush fails, the planner is left
    // as it was.
    await core.table.flush()
    return writeVersion(core, entry.pk, version.value ?? undefined)
  })
  if (outcome !== 'saved') throw new SyncEngineError('save-failed')
  if (core.options.auto) kick(core, { scan: 'all' })
  else await core.runCycle({ scan: 'all', pull: true, push: true })
}

async function writeVersion({ host }: EngineCore, pk: ParsedKey, value: BuiltValue): Promise<UpdateOutcome> {
  if (pk.kind === 'lib' || pk.kind === 'ext' || value === 'deleted') return 'saved'
  // The version is spread over the book as it stands, so fields that the version lacks keep their
  // present values. A book that is no longer in the library is not added again.
  if (pk.kind === 'book')
    return host.updateLibrary(({ value: library }) => ({
      ...library,
      books: library.books.map((book) =>
        book.id.toUpperCase() === pk.bookId ? { ...book, ...(value as BookEntry) } : book,
      ),
    }))
  return host.updateBook(pk.bookId, ({ value: data }) => {
    // A new file with this page alone would stand for the whole planner.
    if (!data) return null
    // Read inside the updater, so that the restored part is fitted to the very data it goes into.
    const current = partOf(data, pk)
    const part =
      pk.kind === 'day' ? keepingNewTaskKeys(value as Day | undefined, current as Day | undefined) : (value as Part)
    return withParts(data, [[pk, withOwnMembers(pk, part, current)]])
  })
}
