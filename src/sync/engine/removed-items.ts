// What was removed here with words in it, as others may have gone on from these. Until the server has the removal, that outlasts a start.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { type Fields, validateState } from '../../core/sync/state.ts'
import type { RecordEntry } from './entry.ts'

export interface RemovedItem {
  readonly entry: RecordEntry
  readonly coll: string
  readonly id: string
  /** Of a ledger's page, if that row alone was cleared. */
  readonly row?: number | undefined
  readonly at: number
  /** Nobody else heard of it at once: what they wrote is known once all is read that the server has. */
  readonly isApart: boolean
  /** What it held here, and what has come of it since. */
  fields: Fields
  /** That is words. */
  isLate: boolean
}

export const storedRemovals = (removed: readonly RemovedItem[]): PlainRecord[] =>
  removed.map(({ coll, id, row, at, fields, isLate }) => ({
    coll,
    id,
    at,
    f: fields,
    ...(row !== undefined && { row }),
    ...(isLate && { isLate }),
  }))

export function readRemovals(entry: RecordEntry, stored: unknown): RemovedItem[] | undefined {
  if (!Array.isArray(stored)) return undefined
  return stored.filter(isRecord).map(({ coll, id, row, at, f, isLate }) => {
    const { f: fields } = validateState({ f, c: {} })
    const place = { coll: `${coll}`, id: `${id}`, row: typeof row === 'number' ? row : undefined }
    return { entry, ...place, at: Number(at), isApart: true, fields, isLate: isLate === true }
  })
}
