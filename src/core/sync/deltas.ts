// Deltas are states that hold only what changed. These rules change one in place before it is merged.
import { DEFAULT_STAMP, type HlcStamp, stampAfter } from './clock.ts'
import { emptyState, type Fields, hasAny, type Item, itemsOf, type RecordState } from './state.ts'

/** An edit made now beats what this device holds, even when its clock is behind the stamps that it has seen. */
export function liftDelta(delta: RecordState, state: RecordState, node: string): void {
  const lift = (stamp: HlcStamp, above: HlcStamp | undefined) =>
    stamp !== DEFAULT_STAMP && above !== undefined && stamp <= above ? stampAfter(above, node) : stamp

  for (const [name, [value, stamp]] of Object.entries(delta.f)) delta.f[name] = [value, lift(stamp, state.f[name]?.[1])]
  for (const [collection, id, item] of itemsOf(delta)) {
    const held = state.c[collection]?.[id]
    if (!held) continue
    const isAdded = item.a !== '' && item.a !== DEFAULT_STAMP
    if (isAdded) item.a = lift(lift(item.a, held.a), held.d)
    for (const [name, [value, stamp]] of Object.entries(item.f)) {
      const least = isAdded && stamp < item.a ? item.a : stamp
      // An item that came back keeps its old delete stamp, which wipes out every field up to it.
      item.f[name] = [value, lift(lift(least, held.f[name]?.[1]), held.d)]
    }
    if (item.d === undefined) continue
    item.d = lift(item.d, held.a)
    for (const name in held.f) item.d = lift(item.d, held.f[name]![1])
  }
}

/** Takes out what the base already holds. */
export function dropCovered(delta: RecordState, base: RecordState): void {
  if (base.x) {
    delete Object.assign(delta, emptyState()).x
    return
  }
  dropFields(delta.f, base.f)
  dropItems(
    delta,
    (item, held) => {
      if (held) {
        dropFields(item.f, held.f, held.d)
        if (item.a <= held.a) item.a = ''
        if (item.d !== undefined && item.d <= (held.d ?? '')) delete item.d
      }
      return item.a === '' && item.d === undefined && !hasAny(item.f)
    },
    base,
  )
}

/** A change of an item that the receiver does not hold carries nothing that it can use. */
export function dropBlankUpdates(delta: RecordState, base: RecordState | undefined): void {
  dropItems(delta, (item, held) => item.a === '' && item.d === undefined && !held, base)
}

/** A name for every stamp of a state. */
export function stampPaths(state: RecordState): string[] {
  const paths = Object.keys(state.f).map((name) => `f:${name}`)
  for (const [collection, id, item] of itemsOf(state))
    for (const name of [...(item.a ? ['@a'] : []), ...(item.d ? ['@d'] : []), ...Object.keys(item.f)])
      paths.push(`c:${collection}/${id}/${name}`)
  return paths
}

function dropFields(fields: Fields, base: Fields, removedAt = ''): void {
  for (const [name, [, stamp]] of Object.entries(fields))
    if (stamp <= removedAt || stamp <= (base[name]?.[1] ?? '')) delete fields[name]
}

function dropItems(
  delta: RecordState,
  goes: (item: Item, held: Item | undefined) => boolean,
  base: RecordState | undefined,
): void {
  for (const [collection, items] of Object.entries(delta.c)) {
    for (const [id, item] of Object.entries(items)) if (goes(item, base?.c[collection]?.[id])) delete items[id]
    if (!hasAny(items)) delete delta.c[collection]
  }
}
