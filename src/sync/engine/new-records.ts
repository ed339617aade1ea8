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
import { bytesOf, textOf } from './sealing.ts'

/** Its texts are JSON. */
export interface TextsOfRecord {
  readonly k: RecordKey
  readonly latest: HlcStamp
  readonly state: string
  readonly flat: string
  readonly part: string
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
    const [latest, flat] = [latestStamp(state)!, flattenPart(key, part)]
    return { k, latest, state: asciiJson(wireState(state)), flat: asciiJson(flat), part: asciiJson(part) }
  } catch {
    return null
  }
}

export function bodyOfTexts({ k, latest, state, flat, part }: TextsOfRecord): RecordBody {
  const built = JSON.parse(part) as Part & object
  knowFlat(
    parseKey(k) as PartKey,
    built,
    readLater(flat, ['s', 'c'], (value) => value as FlatValue),
  )
  return { v: bodyVersion(k), k, s: readLater(state, ['f', 'c'], validateState), made: { latest, part: built } }
}

/** With each letter beyond ASCII written by its number: where there is none, the browser keeps and copies a text in half the memory. */
function asciiJson(value: unknown): string {
  const numbered = (letter: string) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`
  const text = JSON.stringify(value).replace(/[^\0-\x7f]/g, numbered)
  // What comes of a replacement is as wide as the text that it was made in.
  return textOf(bytesOf(text))
}
