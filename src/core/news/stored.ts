// What the device keeps of the news: its state among the settings, and the last feed in a file.
import { isRecord, jsonOrNull, type PlainRecord } from '../base/json.ts'
import { isNewsDate, NEWS_LIMITS } from './feed.ts'
import type { NewsState } from './rules.ts'

const textUpTo = (value: unknown, most: number) => (typeof value === 'string' && value.length <= most ? value : null)

export function readNewsState(setting: (key: string) => unknown): { state: NewsState; fetchEnabled: boolean } {
  const [since, seen] = [setting('news.since'), setting('news.seen')]
  return {
    state: {
      lastSeenAppVersion: textUpTo(setting('news.lastSeenAppVersion'), 64) || null,
      since: isNewsDate(since) ? since : null,
      seen: Array.isArray(seen) ? seen.filter((id) => textUpTo(id, 80) !== null).slice(-NEWS_LIMITS.seenMax) : [],
    },
    fetchEnabled: setting('news.fetchEnabled') !== false,
  }
}

export const newsStatePatch = (state: NewsState, fetchEnabled: boolean): PlainRecord => ({
  'news.lastSeenAppVersion': state.lastSeenAppVersion ?? undefined,
  'news.since': state.since ?? undefined,
  'news.seen': state.seen,
  'news.fetchEnabled': fetchEnabled ? undefined : false,
})

export interface NewsCache {
  readonly v: 1
  /** The last feed that was accepted, byte for byte, in base64. */
  readonly body: string | null
  readonly etag: string | null
  readonly lastModified: string | null
  /** When it was last asked for, whatever came of it. */
  readonly lastTry: number | null
}

export const EMPTY_NEWS_CACHE: NewsCache = { v: 1, body: null, etag: null, lastModified: null, lastTry: null }

export function readNewsCache(text: string | null): NewsCache {
  const cache = jsonOrNull(text)
  if (!isRecord(cache) || cache.v !== 1) return EMPTY_NEWS_CACHE
  return {
    v: 1,
    body: textUpTo(cache.body, Math.ceil((NEWS_LIMITS.maxBytes * 4) / 3) + 8),
    etag: textUpTo(cache.etag, 512),
    lastModified: textUpTo(cache.lastModified, 128),
    lastTry: Number.isFinite(cache.lastTry) ? (cache.lastTry as number) : null,
  }
}

/** Nothing in them tells one install from another. */
export function newsRequestHeaders({ body, etag, lastModified }: NewsCache): Record<string, string> {
  const sendable = (value: string | null): value is string => body !== null && !!value && !/[\r\n\0]/.test(value)
  return {
    'User-Agent': 'Quillmoor',
    Accept: 'application/json',
    'Accept-Language': '*',
    ...(sendable(etag) && { 'If-None-Match': etag }),
    ...(sendable(lastModified) && { 'If-Modified-Since': lastModified }),
  }
}
