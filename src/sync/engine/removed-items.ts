// What was removed here with words in it, as others may have gone on from these. Until the server has the removal, that outlasts a start.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { BESIDE, type RecordState, validateState } from '../../core/sync/state.ts'
import { fieldsOf } from '../../core/sync/written-part.ts'
import type { RecordEntry } from './entry.ts'

export interface RemovedItem {
  readonly entry: RecordEntry
  readonly coll: string
  readonly id: string
  readonly at: number
  /** Nobody else heard of it at once: what they wrote is known once all is read that the server has. */
  readonly isApart: boolean
  /** What it held here, and what has come of it since. */
  readonly part: RecordState
  /** That is words. */
  isLate: boolean
}

export const storedRemovals = (removed: readonly RemovedItem[]): PlainRecord[] =>
  removed.map(({ coll, id, at, part, isLate }) => ({
    coll,
    id,
    at,
    f: fieldsOf(part, { coll, id }),
    w: part.c[BESIDE],
    ...(isLate && { isLate }),
  }))

export function readRemovals(entry: RecordEntry, stored: unknown): RemovedItem[] | undefined {
  if (!Array.isArray(stored)) return undefined
  return stored
    .filter((each) => isRecord(each) && each.row === undefined)
    .map(({ coll, id, at, f, w, isLate }) => {
      const part = validateState({ c: { [`${coll}`]: { [`${id}`]: { f } }, [BESIDE]: w } })
      return { entry, coll: `${coll}`, id: `${id}`, at: Number(at), isApart: true, part, isLate: isLate === true }
    })
}
