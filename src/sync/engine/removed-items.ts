// What was removed here with words in it, as others may have gone on from these. Until the server has the removal, that outlasts a start.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { type Fields, validateState } from '../../core/sync/state.ts'
import type { RecordEntry } from './entry.ts'

export interface RemovedItem {
  readonly entry: RecordEntry
  readonly coll: string
  readonly id: string
  readonly at: number
  /** Nobody else heard of it at once: what they wrote is known once all is read that the server has. */
  readonly isApart: boolean
  /** What it held here, and what has come of it since. */
  fields: Fields
  /** That is words. */
  isLate: boolean
}

export const storedRemovals = (removed: readonly RemovedItem[]): PlainRecord[] =>
  removed.map(({ coll, id, at, fields, isLate }) => ({
    coll,
    id,
    at,
    f: fields,
    ...(isLate && { isLate }),
  }))

export function readRemovals(entry: RecordEntry, stored: unknown): RemovedItem[] | undefined {
  if (!Array.isArray(stored)) return undefined
  return stored
    .filter((each) => isRecord(each) && each.row === undefined)
    .map(({ coll, id, at, f, isLate }) => {
      const { f: fields } = validateState({ f, c: {} })
      return { entry, coll: `${coll}`, id: `${id}`, at: Number(at), isApart: true, fields, isLate: isLate === true }
    })
}
