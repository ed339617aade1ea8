// The document of news that the publisher serves, and what of it is believed.
import { isRecord, type PlainRecord } from '../base/json.ts'
import { charCount } from '../base/text.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { addresses } from '../program/addresses.ts'
import type { DayKey } from '../records/types.ts'
import { parseVersion } from './versions.ts'

/**
 * Declares just the shape used here. With fatal set, malformed bytes throw; without it they would
 * turn into replacement characters and pass as text.
 */
declare const TextDecoder: new (label: string, options: { fatal: true }) => { decode(bytes: Uint8Array): string }

/**
 * The units differ: maxBytes measures the raw body, titleMax and bodyMax go through charCount, and
 * linkMax is a plain string length.
 */
export const NEWS_LIMITS = {
  maxBytes: 65_536,
  maxItems: 50,
  maxDepth: 16,
  idMax: 64,
  titleMax: 80,
  bodyMax: 600,
  linkMax: 200,
  seenMax: 200,
} as const

/** The ids of release notes begin with this, so no item of the feed can take a note's place. */
export const NOTE_PREFIX = 'app-'

/**
 * Without en, readers of English get the Korean text.
 */
export interface TextPair {
  readonly ko: string
  readonly en?: string
}

/** By platform. */
export type VersionMap = Readonly<Record<string, string>>

export interface NewsItem {
  readonly id: string
  readonly date: DayKey
  readonly kind: 'notice' | 'update'
  readonly importance: 'normal' | 'important'
  readonly title: TextPair
  readonly body: TextPair
  /**
   * Null means every platform. An empty list is refused on reading, so it can't stand for “none”.
   */
  readonly platforms: readonly string[] | null
  readonly minVersion: VersionMap | null
  readonly maxVersion: VersionMap | null
  readonly syncOnly: boolean
  /** The last day on which it shows. */
  readonly expires: DayKey | null
  readonly link: string | null
}

/**
 * The id is kept as it came, unchecked, to help find the item; index is its place in the feed.
 */
interface Dropped {
  readonly index: number
  readonly id?: unknown
  readonly reason: string
}

export type NewsFeedParse =
  | { readonly ok: false; readonly reason: string }
  | { readonly ok: true; readonly items: NewsItem[]; readonly dropped: Dropped[]; readonly linkRemoved: string[] }

/**
 * Refuses in two steps: a fault in the body as a whole gives ok false, while a fault in one item
 * costs that item alone and is noted in dropped.
 */
export function parseNewsFeed(bytes: Uint8Array): NewsFeedParse {
  const elements = elementsOf(bytes)
  if (typeof elements === 'string') return { ok: false, reason: elements }
  const items: NewsItem[] = []
  const dropped: Dropped[] = []
  const linkRemoved: string[] = []
  for (const [index, element] of elements.slice(0, NEWS_LIMITS.maxItems).entries()) {
    const drop = (reason: string) => dropped.push({ index, ...(isRecord(element) && { id: element.id }), reason })
    const checked = validateNewsItem(element)
    if (typeof checked === 'string') drop(checked)
    else if (items.some(({ id }) => id === checked.item.id)) drop('duplicate id')
    else {
      // The first item with an id wins. Items dropped earlier don't reserve theirs, because the
      // comparison runs over accepted items.
      items.push(checked.item)
      if (checked.linkRemoved) linkRemoved.push(checked.item.id)
    }
  }
  // One entry, at index 50, stands for the whole remainder, however long.
  if (elements.length > NEWS_LIMITS.maxItems)
    dropped.push({ index: NEWS_LIMITS.maxItems, reason: 'items after the first 50 are not read' })
  return { ok: true, items, dropped, linkRemoved }
}

/** The list of items as it came, or why the body is refused. */
function elementsOf(bytes: Uint8Array): unknown[] | string {
  // Checked before decoding, so the scan and the parser work on a bounded text. Exactly 65,536
  // bytes still pass.
  if (bytes.length > NEWS_LIMITS.maxBytes) return 'too big'
  let text: string
  let feed: unknown
  try {
    // The decoder drops a byte-order mark.
    text = new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return 'not UTF-8'
  }
  // Must precede JSON.parse, which keeps the last of two equal keys and would hide what the first
  // one held.
  if (!scanJsonDepth(text)) return 'too deep or lone surrogate (an overwritten duplicate key counts too)'
  try {
    feed = JSON.parse(text)
  } catch {
    return 'not JSON'
  }
  if (!isRecord(feed)) return 'not an object'
  if (feed.version !== 1) return 'version'
  return Array.isArray(feed.items) ? feed.items : 'items'
}

const HIGH_ESCAPE = /^\\ud[89ab][0-9a-f]{2}/i
const LOW_ESCAPE = /^\\ud[c-f][0-9a-f]{2}/i

/** Goes over the text itself: what a repeated key overwrites is gone once it is parsed. */
export function scanJsonDepth(text: string): boolean {
  let depth = 0
  let inString = false
  for (let at = 0; at < text.length; at++) {
    const sign = text[at]
    if (sign === '"') inString = !inString
    else if (!inString) {
      if ((sign === '{' || sign === '[') && ++depth > NEWS_LIMITS.maxDepth) return false
      if (sign === '}' || sign === ']') depth--
    } else if (sign === '\\') {
      const escape = text[at + 1] === 'u' ? text.slice(at, at + 12) : ''
      const high = HIGH_ESCAPE.test(escape)
      if (high ? !LOW_ESCAPE.test(escape.slice(6)) : LOW_ESCAPE.test(escape)) return false
      // The loop adds one more: 11 + 1 passes a whole pair, 1 + 1 passes the backslash and the
      // sign after it, so an escaped quote doesn't end the string.
      at += high ? 11 : 1
    }
  }
  // Says nothing about valid JSON: unbalanced brackets may get through here and are left to the
  // parser.
  return true
}

/**
 * One leading sign plus up to 63 more makes the limit of 64.
 */
const ITEM_ID = new RegExp(`^[a-z0-9][a-z0-9-]{0,${NEWS_LIMITS.idMax - 1}}$`)

const isPlatformList = (value: unknown): value is string[] =>
  Array.isArray(value) && value.length > 0 && value.every((name) => typeof name === 'string')

/** The item, or why it is dropped. */
export function validateNewsItem(element: unknown): { item: NewsItem; linkRemoved: boolean } | string {
  if (!isRecord(element)) return 'not an object'
  const { id, date, kind, importance } = element
  if (typeof id !== 'string' || !ITEM_ID.test(id)) return 'id'
  if (id.startsWith(NOTE_PREFIX)) return 'id app- is reserved'
  if (!isNewsDate(date)) return 'date'
  if (kind !== 'notice' && kind !== 'update') return 'kind'
  if (importance !== 'normal' && importance !== 'important') return 'importance'
  const title = readTextPair(element.title, NEWS_LIMITS.titleMax, false)
  if (!title) return 'title'
  const body = readTextPair(element.body, NEWS_LIMITS.bodyMax, true)
  if (!body) return 'body'
  // The defaults make a missing field equal to null, so both mean “no restriction”.
  const { platforms = null, minVersion = null, maxVersion = null, syncOnly = null, expires = null } = element
  if (platforms !== null && !isPlatformList(platforms)) return 'platforms'
  if (minVersion !== null && !isVersionMap(minVersion)) return 'minVersion'
  if (maxVersion !== null && !isVersionMap(maxVersion)) return 'maxVersion'
  if (syncOnly !== null && typeof syncOnly !== 'boolean') return 'syncOnly'
  if (expires !== null && !isNewsDate(expires)) return 'expires'
  // A link that fails is replaced by null and the item stays. linkRemoved is set only if there was
  // something to remove, not for a missing or null link.
  const link = isProductLink(element.link) ? element.link : null
  const audience = { platforms, minVersion, maxVersion, syncOnly: syncOnly === true, expires }
  return {
    item: { id, date, kind, importance, title, body, ...audience, link },
    linkRemoved: link !== (element.link ?? null),
  }
}

/**
 * An empty map passes and sets no bound; platform names are not checked.
 */
const isVersionMap = (value: unknown): value is PlainRecord & VersionMap =>
  isRecord(value) && Object.values(value).every((version) => parseVersion(version) !== null)

/** Control signs but the line feed, and those that turn the direction of writing: they could make a text read as another. */
const REFUSED_SIGNS = /(?!\n)\p{Cc}|[\u200e\u200f\u2028-\u202e\u2066-\u2069]/u

/**
 * Korean is required. A missing, null or empty en is left out, but an en that is present and
 * breaks a rule refuses the whole pair.
 */
export function readTextPair(value: unknown, most: number, severalLines: boolean): TextPair | null {
  const fits = (text: unknown): text is string =>
    typeof text === 'string' &&
    text !== '' &&
    charCount(text) <= most &&
    !REFUSED_SIGNS.test(text) &&
    (severalLines || !text.includes('\n'))
  if (!isRecord(value) || !fits(value.ko)) return null
  if ((value.en ?? '') === '') return { ko: value.ko }
  return fits(value.en) ? { ko: value.ko, en: value.en } : null
}

export const isNewsDate = (value: unknown): value is DayKey => isDayKey(value) && !value.startsWith('0000')

/**
 * The closing slash ends the host name; without it, a longer host that begins with the same
 * letters would match the prefix.
 */
export const PRODUCT_SITE = `https://${addresses.sites[0]}/`

export function isProductLink(value: unknown): value is string {
  if (typeof value !== 'string' || value.length > NEWS_LIMITS.linkMax || !value.startsWith(PRODUCT_SITE)) return false
  // Allows a plain path and one fragment: a#b passes, a?b doesn't, since the question mark is
  // outside the set.
  return /^[\w.~/-]*(?:#[\w.~-]*)?$/.test(value.slice(PRODUCT_SITE.length))
}
