// The records of a group: ciphertexts under ids, each write with the next sequence number.
import { type Group, type Json, Refusal, textIn } from './group.ts'

/**
 * Held against the decoded size, not against the length of the text.
 */
const RECORD_BYTES = 1_048_576
const BATCH = { writes: 100, characters: 6_291_456 }
const PAGE = 500
const VERSIONS_KEPT_MS = 30 * 86_400_000

/**
 * Base64url carries three bytes in four characters, so 43 characters give floor(32.25) = 32 bytes.
 * The default lets a record without a version count as 0.
 */
const bytesOf = (ct = '') => Math.floor((ct.length * 3) / 4)

/**
 * Every check comes before the first change, so a refused write leaves head, usage and versions as
 * they were.
 */
export function putRecord(group: Group, write: Json, now: number, quotaBytes: number): Json {
  const [rid, ct] = [textIn(write, 'rid'), textIn(write, 'ct')]
  if (!/^[\w-]{43}$/.test(rid) || !/^[\w-]+$/.test(ct)) throw new Refusal(400, 'bad_request')
  if (bytesOf(ct) > RECORD_BYTES) throw new Refusal(413, 'record_too_large')
  const versions = group.records.get(rid) ?? []
  const current = versions.at(-1)
  // The writer must name the version it built on, or 0 for a new record. The refusal carries the
  // current one, so that the writer can merge and try again.
  if (write.baseSeq !== (current?.seq ?? 0))
    throw new Refusal(409, 'conflict', { seq: current?.seq ?? 0, ct: current?.ct })
  // Only the newest version of a record counts as used. A write that shrinks its record or keeps
  // its size passes even when the quota is exceeded.
  const growth = bytesOf(ct) - bytesOf(current?.ct)
  if (growth > 0 && group.usedBytes + growth > quotaBytes)
    throw new Refusal(413, 'quota_exceeded', {
      usage: { used: group.usedBytes, limit: quotaBytes },
      provisional: false,
    })
  group.usedBytes += growth
  // A new array, not a push: `backUpRecords` holds on to the old arrays, and a push would change
  // the backup too.
  group.records.set(rid, [...versions, { seq: ++group.head, at: now, ct }])
  return { seq: group.head }
}

export function putRecords(group: Group, { writes }: Json, now: number, quotaBytes: number): Json {
  if (!Array.isArray(writes)) throw new Refusal(400, 'bad_request')
  const characters = (writes as Json[]).reduce((sum, write) => sum + textIn(write, 'ct').length, 0)
  // A single write is exempt from the limit on characters and meets only the limit on a record.
  if (writes.length > BATCH.writes || (writes.length > 1 && characters > BATCH.characters))
    throw new Refusal(413, 'batch_too_large')
  // Carried out in order, each on what the last one left. If the first write to a new record gets
  // sequence number 8, a second one to it in the same batch must name 8 as its base.
  const results = (writes as Json[]).map((write) => {
    try {
      return { rid: write.rid, ...putRecord(group, write, now, quotaBytes) }
    } catch (error) {
      // A refusal becomes the result of that one write and the rest go on. Any other error ends
      // the batch.
      if (!(error instanceof Refusal)) throw error
      const { code, message: _, ...more } = error.body
      return { rid: write.rid, ...(code === 'conflict' ? { conflict: true } : { error: code }), ...more }
    }
  })
  return { results }
}

export function changes(group: Group, query: URLSearchParams): Json {
  const since = Number(query.get('since'))
  const limit = Math.min(Number(query.get('limit')) || PAGE, PAGE)
  // A record appears once, with its newest version, however often it was written. The order by seq
  // lets a reader take the last seq of a page as the next `since` without skipping any.
  const newer = [...group.records]
    .map(([rid, versions]) => ({ rid, seq: versions.at(-1)!.seq, ct: versions.at(-1)!.ct }))
    .filter(({ seq }) => seq > since)
    .sort((one, other) => one.seq - other.seq)
  return { head: group.head, changes: newer.slice(0, limit), more: newer.length > limit }
}

export function history(group: Group, rid: string, now: number): Json {
  const newestFirst = (group.records.get(rid) ?? [])
    .toReversed()
    .map((version, at) => ({ ...version, current: at === 0 }))
  // The newest version stays whatever its age. Older ones are only left out of the answer here,
  // not deleted.
  return { versions: newestFirst.filter(({ current, at }) => current || now - at <= VERSIONS_KEPT_MS) }
}
