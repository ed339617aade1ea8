// Records of a group that a device is new to. A worker checks each and makes what the planner is going to show; the window stores the
// texts that come of it, and reads a state or a flat value only when it has to compare or merge it.
import { readLater } from '../../core/base/unread.ts'
import { materialize } from '../../core/sync/build.ts'
import type { HlcStamp } from '../../core/sync/clock.ts'
import { parseKey, type PartKey, type RecordKey } from '../../core/sync/keys.ts'
import { flattenPart, knowFlat, type Part } from '../../core/sync/planner-parts.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import { latestStamp, merge, validateState, wireState } from '../../core/sync/state.ts'
import { bodyOfText, bodyVersion, type RecordBody } from './records.ts'

export interface TextsOfRecord {
  readonly k: RecordKey
  readonly latest: HlcStamp
  /** Its state, its flat value and the planner's part, each as one line of JSON. */
  readonly lines: string
}

/** Nothing for a record that the window reads itself: it is damaged, deleted, of an earlier form, or no part of a planner's pages. */
export function textsOfRecord(text: string): TextsOfRecord | null {
  try {
    const { v, k, s } = bodyOfText(text)
    const key = parseKey(k)
    if (v !== bodyVersion(k) || !(key?.kind === 'day' || key?.kind === 'week' || key?.kind === 'ext')) return null
    // As a table that is empty would take it in.
    const state = merge(s)
    const part = state.x ? undefined : (materialize(key, state) as Part)
    if (part === undefined) return null
    const lines = [wireState(state), flattenPart(key, part), part].map((value) => JSON.stringify(value)).join('\n')
    return { k, latest: latestStamp(state)!, lines: inAscii(lines) }
  } catch {
    return null
  }
}

export function bodyOfTexts({ k, latest, lines }: TextsOfRecord): RecordBody {
  const [state, flat, part] = lines.split('\n') as [string, string, string]
  const built = JSON.parse(part) as Part & object
  knowFlat(
    parseKey(k) as PartKey,
    built,
    readLater(flat, ['s', 'c'], (value) => value as FlatValue),
  )
  return { v: bodyVersion(k), k, s: readLater(state, ['f', 'c'], validateState), made: { latest, part: built } }
}

const encoder = new TextEncoder()
const decoder = new TextDecoder()
/** One place serves all records: to take new memory for each costs more than the rest. */
const place = new Uint8Array(2 ** 16)

/** JSON with each letter beyond ASCII written by its number: the browser keeps and copies such a text in half the memory. */
function inAscii(json: string): string {
  const text = json.replace(/[^\0-\x7f]/g, (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`)
  // What comes of a replacement is as wide as the text that it was made in.
  const { read, written } = encoder.encodeInto(text, place)
  return decoder.decode(read === text.length ? place.subarray(0, written) : encoder.encode(text))
}
