// Two have moved the same thing at the same time, each to another day or month. It stays where it was put last, the same on every device,
// with the words of all.
import { isForAll, stampForAll } from '../../core/sync/clock.ts'
import { bareTable, BESIDE, emptyState, isAlive, type Item, itemsOf, type RecordState } from '../../core/sync/state.ts'
import { type ItemPlace, takenIn, writtenPart } from '../../core/sync/written-part.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type PartEntry } from './entry.ts'
import { mayMoveOut, nameOf, partFor } from './moved-lines.ts'

/** Once all is read: the edits that leave such a thing in one place. Each is to be made before the next one is asked for. */
export function* inOneHome({ memory, table }: EngineCore): Generator<[PartEntry, RecordState]> {
  const homes = new Map<string, (ItemPlace & { readonly entry: PartEntry })[]>()
  for (const entry of memory.placed.size ? table.where(mayMoveOut).filter(isPartEntry) : [])
    for (const [coll, id, item] of itemsOf(entry.state)) {
      if (!memory.placed.has(id) || coll === BESIDE || !isAlive(item)) continue
      const name = nameOf(entry, { coll, id })
      homes.set(name, [...(homes.get(name) ?? []), { entry, coll, id }])
    }
  memory.placed.clear()
  for (const places of homes.values()) {
    const [home, ...others] = places.toSorted((one, other) => (rankOf(one) > rankOf(other) ? -1 : 1))
    for (const { entry, coll, id } of others) {
      const { pk, state } = home!.entry
      const part = partFor(home!.entry, entry, writtenPart(entry.state, { coll, id }), { coll, id })
      yield [home!.entry, takenIn(pk, state, part, { coll, id })]
      const removal = emptyState()
      const d = stampForAll(entry.state.c[coll]![id]!.a)
      removal.c[coll] = Object.assign(bareTable<Item>(), { [id]: { a: '', d, f: bareTable() } })
      yield [entry, removal]
    }
  }
}

/** What came back by itself for the words in it was put there by nobody. */
function rankOf({ entry, coll, id }: ItemPlace & { readonly entry: PartEntry }): string {
  const { a } = entry.state.c[coll]![id]!
  return `${isForAll(a) ? 0 : 1}${a}${entry.key}`
}
