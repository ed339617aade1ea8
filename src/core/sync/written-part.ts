// What is written in one item of a record, with all that lies beside its texts. Whoever removed the item may not have known some of it.
// Then it counts as written right after the removal, and joins what others have brought back by then.
import { isWriter } from '../joint-text/logs.ts'
import { DEFAULT_STAMP, type HlcStamp, stampPast, writtenAt } from './clock.ts'
import { isWhole, mergeJoining, sinceOf } from './joint-fields.ts'
import { nameEdits } from './joint-lines.ts'
import { isInNamedLine, NAMES } from './joint-rows.ts'
import type { ParsedKey } from './keys.ts'
import { KNOWN_WORDS } from './known-words.ts'
import {
  bareTable,
  BESIDE,
  emptyState,
  type Fields,
  hasAny,
  isAlive,
  type Item,
  itemsOf,
  merge,
  type RecordState,
} from './state.ts'
import { jsonEqual } from './schema.ts'
import { placeOf } from './text-places.ts'

export interface ItemPlace {
  readonly coll: string
  readonly id: string
}

/** The lines of a list and the words that were known stay where they are when their item goes. */
const isWrittenIn = ({ coll, id }: ItemPlace, path: string) =>
  path.startsWith(`${coll}/${id}/`) && !path.endsWith(NAMES) && !path.endsWith(KNOWN_WORDS)

/** As it stands in that state, whether it is removed there or not. */
export function writtenPart({ c }: RecordState, place: ItemPlace): RecordState {
  const { coll, id } = place
  const part = emptyState()
  const put = (collection: string, name: string, a: HlcStamp, f: Fields) =>
    ((part.c[collection] ??= bareTable<Item>())[name] = { a, f: asWritten(f) })
  put(coll, id, '', c[coll]?.[id]?.f ?? {})
  for (const path in c[BESIDE]) if (isWrittenIn(place, path)) put(BESIDE, path, DEFAULT_STAMP, c[BESIDE][path]!.f)
  return part
}

/** Each field with the time of its writing: what has come back after a removal and what never left are compared by that. */
function asWritten(fields: Fields): Fields {
  const f: Fields = bareTable()
  for (const name in fields) f[name] = [fields[name]![0], writtenAt(fields[name]![1])]
  return f
}

/** Adds what another state has of it. Of a text that is not whole there, whoever wrote it sees to that. */
export function addWritten(key: ParsedKey, part: RecordState, state: RecordState, place: ItemPlace): void {
  const more = writtenPart(state, place)
  const beside = more.c[BESIDE] ?? {}
  for (const path in beside) {
    const { field } = placeOf(path)
    const known = part.c[BESIDE]?.[path]
    if (!isWhole({ ...known?.f, ...beside[path]!.f })) {
      delete beside[path]
      delete fieldsOf(more, place)[field]
    } else if (known && isWrittenAnew(known.f, beside[path]!.f) && hasSameText(part, more, place, field)) {
      delete part.c[BESIDE]![path]
      delete fieldsOf(part, place)[field]
    }
  }
  const { [place.id]: item } = state.c[place.coll] ?? {}
  const apart = item && !isAlive(item) ? takeTextsApart(more, place) : emptyState()
  mergeJoining(key, part, more)
  mergeJoining(key, part, apart)
}

/** As by somebody who brings back what they deleted before their program last began: it stands there once. */
const isWrittenAnew = (known: Fields, fields: Fields) =>
  !Object.keys(fields).some((name) => isWriter(name) && known[name])

const hasSameText = (one: RecordState, other: RecordState, place: ItemPlace, field: string) =>
  jsonEqual(fieldsOf(one, place)[field]?.[0], fieldsOf(other, place)[field]?.[0])

/** In a removed item nothing is joined: a text there may be by somebody who knew nothing of what lies beside it. */
function takeTextsApart(part: RecordState, place: ItemPlace): RecordState {
  const apart = writtenPart(emptyState(), place)
  const fields = fieldsOf(part, place)
  for (const path in part.c[BESIDE]) {
    if (!isWrittenIn(place, path)) continue
    const { field } = placeOf(path)
    const since = sinceOf(part.c[BESIDE][path]!.f)
    if (!since || !fields[field] || fields[field][1] === since) continue
    fieldsOf(apart, place)[field] = fields[field]
    delete fields[field]
  }
  return apart
}

export const fieldsOf = ({ c }: RecordState, { coll, id }: ItemPlace): Fields => c[coll]?.[id]?.f ?? {}

/** Also what lies beside a text may have been removed, later than the item. */
function removalOf({ c }: RecordState, place: ItemPlace): HlcStamp {
  const beside = Object.entries(c[BESIDE] ?? {}).filter(([path]) => isWrittenIn(place, path))
  const removals = [c[place.coll]?.[place.id], ...beside.map(([, item]) => item)].map((item) => item?.d ?? '')
  return removals.reduce((latest, d) => (d > latest ? d : latest))
}

/** The change that takes such a part into the state. With `a` the item comes back. The same on every device that makes it. */
export function takenIn(
  key: ParsedKey,
  state: RecordState,
  part: RecordState,
  { coll, id, a = '' }: ItemPlace & { readonly a?: HlcStamp },
): RecordState {
  const removedAt = removalOf(state, { coll, id })
  const incoming = merge(part)
  for (const [collection, , { f }] of itemsOf(incoming)) {
    if (collection === BESIDE) nameEdits(f, removedAt)
    for (const name in f) f[name] = [f[name]![0], stampPast(removedAt, f[name]![1])]
  }
  ;((incoming.c[coll] ??= bareTable<Item>())[id] ??= { a, f: bareTable() }).a = a
  const { f } = incoming.c[coll][id]
  for (const name in f) if (isInNamedLine(key, state, id, name)) delete f[name]
  const next = merge(state)
  const apart = a ? takeTextsApart(next, { coll, id }) : emptyState()
  mergeJoining(key, next, incoming)
  mergeJoining(key, next, apart)
  // Whoever gets only this may not have what lies beside its texts here.
  const changes = changesIn(next, state, (path) => a !== '' && isWrittenIn({ coll, id }, path))
  // Whoever answered every word with a new time for it would be answered for ever.
  const isNew = ([collection, item, { f }]: [string, string, Item]) =>
    Object.keys(f).some((name) => !jsonEqual(f[name]![0], state.c[collection]?.[item]?.f[name]?.[0]))
  return a || [...itemsOf(changes)].some(isNew) ? changes : emptyState()
}

function changesIn(next: RecordState, before: RecordState, isWhole: (path: string) => boolean): RecordState {
  const delta = emptyState()
  for (const [coll, id, { a, f }] of itemsOf(next)) {
    const known = coll === BESIDE && isWhole(id) ? undefined : before.c[coll]?.[id]
    const changed: Item = { a: a === known?.a ? '' : a, f: bareTable() }
    for (const name in f) if (f[name] !== known?.f[name]) changed.f[name] = f[name]!
    if (changed.a || hasAny(changed.f)) (delta.c[coll] ??= bareTable<Item>())[id] = changed
  }
  return delta
}
