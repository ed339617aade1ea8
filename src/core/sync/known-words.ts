// Whoever removes an item tells beside it which writes they knew there. So only words that they had not seen bring it back, though the
// answer to the write of others was lost, as when a phone falls asleep.
import { isRecord } from '../base/json.ts'
import { DEFAULT_STAMP, type HlcStamp, stampForAll } from './clock.ts'
import { bareTable, BESIDE, type Field, type Fields, type Item, type RecordState } from './state.ts'

const KNOWN = '-'
const pathOf = (coll: string, id: string) => `${coll}/${id}/${KNOWN}`
const deviceOf = (stamp: HlcStamp) => stamp.slice(16)

/** The removal is in `delta`. */
export function tellWhatWasKnown(state: RecordState, delta: RecordState, coll: string, id: string): void {
  /** The last stamp of each device. */
  const known = bareTable<HlcStamp>()
  const see = (fields: Fields) => {
    for (const name in fields) {
      const stamp = fields[name]![1]
      if (stamp > (known[deviceOf(stamp)] ?? DEFAULT_STAMP)) known[deviceOf(stamp)] = stamp
    }
  }
  see(state.c[coll]![id]!.f)
  for (const path in state.c[BESIDE]) if (path.startsWith(`${coll}/${id}/`)) see(state.c[BESIDE][path]!.f)
  const stamp = stampForAll(delta.c[coll]![id]!.d!)
  const f = bareTable<Field>()
  f[KNOWN] = [known, stamp]
  ;(delta.c[BESIDE] ??= bareTable<Item>())[pathOf(coll, id)] = { a: DEFAULT_STAMP, f }
}

/**
 * Whether the device that removed the item knew what was written there under that stamp; undefined when it did not tell, as an earlier
 * version of the program.
 */
export function wasKnown({ c }: RecordState, coll: string, id: string, stamp: HlcStamp): boolean | undefined {
  const { d } = c[coll]?.[id] ?? {}
  const [known, at] = c[BESIDE]?.[pathOf(coll, id)]?.f[KNOWN] ?? []
  return isRecord(known) && d && at === stampForAll(d) ? String(known[deviceOf(stamp)] ?? '') >= stamp : undefined
}
