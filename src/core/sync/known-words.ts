// Whoever removes an item tells beside it which writes they knew there. So only words that none of them had seen bring it back, though the
// answer to the write of others was lost, as when a phone falls asleep.
import { isRecord, type PlainRecord } from '../base/json.ts'
import { DEFAULT_STAMP, type HlcStamp, isForAll, stampForAll } from './clock.ts'
import type { ParsedKey } from './keys.ts'
import { bareTable, BESIDE, type Field, type Fields, isAlive, type Item, itemsOf, type RecordState } from './state.ts'
import { wordsAt } from './text-places.ts'

const KNOWN = '-'
export const KNOWN_WORDS = `/${KNOWN}`
const pathOf = (coll: string, id: string) => `${coll}/${id}${KNOWN_WORDS}`
const deviceOf = (stamp: HlcStamp) => stamp.slice(16)

/** The removal is in `delta`. Words that had come, but did not show yet, were not known. */
export function tellWhatWasKnown(
  state: RecordState,
  delta: RecordState,
  { coll, id }: { readonly coll: string; readonly id: string },
  { hasShown, isMoved }: { readonly hasShown: (field: string) => boolean; readonly isMoved: boolean },
): void {
  /** The last stamp of each device. */
  const known = bareTable<HlcStamp>()
  const see = (fields: Fields) => {
    for (const name in fields) {
      const stamp = fields[name]![1]
      if (stamp > (known[deviceOf(stamp)] ?? DEFAULT_STAMP)) known[deviceOf(stamp)] = stamp
    }
  }
  const { a, f: fields } = state.c[coll]![id]!
  see(Object.fromEntries(Object.entries(fields).filter(([field]) => hasShown(field))))
  const start = `${coll}/${id}/`
  for (const path in state.c[BESIDE])
    if (path.startsWith(start) && hasShown(path.slice(start.length))) see(state.c[BESIDE][path]!.f)
  const stamp = stampForAll(delta.c[coll]![id]!.d!)
  const f = bareTable<Field>()
  f[KNOWN] = [known, stamp]
  // Somebody who did not know them may delete it, too, and later. Whoever moves it wants to keep them.
  if (!isMoved) f[KNOWN + deviceOf(delta.c[coll]![id]!.d!)] = [[a, known], stamp]
  ;(delta.c[BESIDE] ??= bareTable<Item>())[pathOf(coll, id)] = { a: DEFAULT_STAMP, f }
}

/** What is brought back keeps the time of its writing in place of its device. */
const isAmong = (known: readonly unknown[], stamp: HlcStamp): boolean =>
  known.some((each) => String(each).startsWith(deviceOf(stamp)))

/**
 * What each device knew that deleted the item since then. What came back after a deletion, and was deleted again, may hold words that were known
 * the first time only.
 */
function knownToDeleters({ c }: RecordState, coll: string, id: string, since: HlcStamp): PlainRecord[] {
  const told = Object.values(c[BESIDE]?.[pathOf(coll, id)]?.f ?? {})
  return told.flatMap(([value]) => (Array.isArray(value) && value[0] >= since && isRecord(value[1]) ? [value[1]] : []))
}

/**
 * Whether a device that removed the item knew what was written there under that stamp; undefined when the last one did not tell, as an
 * earlier version of the program.
 */
export function wasKnown(state: RecordState, coll: string, id: string, stamp: HlcStamp): boolean | undefined {
  const { a = '', d } = state.c[coll]?.[id] ?? {}
  const [last, at] = state.c[BESIDE]?.[pathOf(coll, id)]?.f[KNOWN] ?? []
  if (!isRecord(last) || !d || at !== stampForAll(d)) return undefined
  return [last, ...knownToDeleters(state, coll, id, a)].some(
    (known) => String(known[deviceOf(stamp)] ?? '') >= stamp || isAmong(Object.values(known), stamp),
  )
}

/**
 * To be asked before two states are merged. One may bring back an item for words that another one knew who had deleted it, too, and has not
 * been heard of yet. The answer removes it again, on whichever device the two meet.
 */
export function removalsToKeep(key: ParsedKey, state: RecordState, incoming: RecordState): () => boolean {
  const items = Array.from(itemsOf(incoming)).flatMap(([coll, id]) => {
    const sides = [state, incoming].map(({ c }) => c[coll]?.[id])
    // Somebody may have taken back a deletion. What comes back by itself was not put there by anybody.
    const since = sides.reduce((latest, item) => (item && !isForAll(item.a) && item.a > latest ? item.a : latest), '')
    const known = [state, incoming].flatMap((each) => {
      const told = knownToDeleters(each, coll, id, since)
      return told.length ? [told.flatMap((one) => Object.values(one))] : []
    })
    return coll !== BESIDE && known.length > 1 ? [{ coll, id, known: known.flat() }] : []
  })
  return () => {
    let hasChanged = false
    for (const { coll, id, known } of items) {
      const item = state.c[coll]?.[id]
      if (!item || !isAlive(item) || !isForAll(item.a)) continue
      const isNews = (_: string, stamp: HlcStamp) => !isAmong(known, stamp)
      const place = { coll, item: id, state }
      if (!wordsAt(key, place, item.f) || wordsAt(key, place, item.f, isNews)) continue
      item.d = stampForAll(item.a)
      for (const name in item.f) if (item.f[name]![1] <= item.d) delete item.f[name]
      hasChanged = true
    }
    return hasChanged
  }
}
