// The news of a device, for all its windows: what was fetched, what was seen, and when to ask again.
import type { NewsList } from '../../bridge/members/news.ts'
import { askPublisher } from '../../bridge/web/ask-publisher.ts'
import { base64Of, bytesOfBase64 } from '../../core/base/base64.ts'
import { sameJson } from '../../core/base/same.ts'
import { DAY_MS, HOUR_MS } from '../../core/base/waits.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { NEWS_LIMITS, type NewsItem, parseNewsFeed } from '../../core/news/feed.ts'
import { parseReleaseNotes, RELEASE_NOTES } from '../../core/news/release-notes.ts'
import {
  markAllSeen,
  type NewsCard,
  type NewsEnv,
  newsListState,
  type NewsState,
  pickLaunchCard,
} from '../../core/news/rules.ts'
import {
  EMPTY_NEWS_CACHE,
  newsRequestHeaders,
  newsStatePatch,
  readNewsCache,
  readNewsState,
} from '../../core/news/stored.ts'
import { version } from '../../core/program/version.ts'
import type { Language } from '../../core/texts/translate.ts'
import type { AppSettings } from '../data/app-settings.ts'
import { type FileApi, folderOf, textOrNull } from '../data/files.ts'
import type { Line } from '../publisher.ts'

/** The least time between two tries: when the program is opened or come back to, and while it stays open. */
const GAPS_MS = { open: HOUR_MS, daily: DAY_MS }
/** Who was away this long opens the program anew. */
export const AWAY_MS = HOUR_MS

const CACHE_FILE = 'session/news/news.json'

export interface NewsParts extends Line {
  readonly platform: 'win' | 'android'
  readonly lang: () => Language
  /** Without them what was seen lasts for this run. */
  readonly settings: AppSettings | null
  /** Without it only the release note is listed. */
  readonly feed: { readonly address: string; readonly files: FileApi } | null
  /** News to begin with. */
  readonly seed?: { readonly body: Uint8Array; readonly seen: readonly string[] }
}

interface Asker {
  readonly syncOn?: boolean
}

export class NewsService {
  readonly #parts: NewsParts
  readonly #notes = parseReleaseNotes(RELEASE_NOTES)
  readonly #listeners = new Set<() => void>()
  readonly #loaded: Promise<void>
  #state: NewsState
  #fetchEnabled: boolean
  #items: readonly NewsItem[] = []
  #cache = EMPTY_NEWS_CACHE
  #refreshing: Promise<void> | null = null

  constructor(parts: NewsParts) {
    this.#parts = parts
    const { state, fetchEnabled } = readNewsState((key) => parts.settings?.get(key))
    this.#state = { ...state, seen: parts.seed?.seen ?? state.seen }
    this.#fetchEnabled = fetchEnabled
    this.#loaded = this.#load()
  }

  subscribe(listener: () => void): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Asks for the feed if it is time to. While a request is under way, everybody waits for that one. */
  refresh(mode: keyof typeof GAPS_MS): Promise<void> {
    return (this.#refreshing ??= this.#fetch(GAPS_MS[mode]).finally(() => (this.#refreshing = null)))
  }

  /** For as long as the program runs. */
  refreshDaily(): void {
    if (this.#parts.feed) this.#parts.clock.every(HOUR_MS, () => void this.refresh('daily'))
  }

  /** The card to show now, which is seen from then on. One that could not be remembered would come at every start. */
  async open(asker: Asker & { readonly firstRun?: boolean }): Promise<NewsCard | null> {
    await this.#loaded
    if (this.#parts.settings?.canWrite === false) return null
    const { card, save } = pickLaunchCard(this.#env(asker), this.#state, this.#sources)
    await this.#keep(save)
    return card
  }

  async list(asker: Asker): Promise<NewsList> {
    await this.#loaded
    const { feed } = this.#parts
    const env = this.#env(asker)
    return {
      ...newsListState(env, this.#state, this.#sources),
      fetchEnabled: this.#fetchEnabled,
      today: env.today,
      feedHost: feed && new URL(feed.address).hostname,
    }
  }

  async markListSeen(asker: Asker & { readonly ids?: readonly string[] }): Promise<void> {
    await this.#loaded
    await this.#keep(markAllSeen(this.#env(asker), this.#state, this.#sources, asker.ids ?? undefined))
  }

  async setFetchEnabled(on: boolean): Promise<void> {
    await this.#keep(this.#state, on)
    if (on) void this.refresh('open')
  }

  get #sources() {
    return { items: this.#items, notes: this.#notes }
  }

  #env({ syncOn, firstRun }: { syncOn?: boolean; firstRun?: boolean }): NewsEnv {
    const { platform, clock, lang } = this.#parts
    const today = formatDayKey(clock.now())
    return { platform, appVersion: version, today, lang: lang(), syncOn: syncOn === true, firstRun: firstRun === true }
  }

  async #load(): Promise<void> {
    const { feed, seed } = this.#parts
    if (seed) this.#accept(seed.body)
    if (!feed) return
    const cache = readNewsCache(await textOrNull(feed.files, CACHE_FILE))
    const body = cache.body === null ? null : bytesOfBase64(cache.body)
    if (body && this.#accept(body)) this.#cache = cache
    else if (body || cache.body === null) this.#cache = { ...EMPTY_NEWS_CACHE, lastTry: cache.lastTry }
  }

  #accept(body: Uint8Array): boolean {
    const parsed = parseNewsFeed(body)
    if (parsed.ok) this.#items = parsed.items
    return parsed.ok
  }

  async #fetch(gapMs: number): Promise<void> {
    await this.#loaded
    const { feed, clock } = this.#parts
    const before = this.#cache
    const now = clock.now().getTime()
    // A clock that was set back must not hold the news up until it has caught up.
    const tooSoon = before.lastTry !== null && before.lastTry <= now && now - before.lastTry < gapMs
    if (!feed || !this.#fetchEnabled || tooSoon) return
    const { bytes, header } = await askPublisher(this.#parts, feed.address, {
      headers: newsRequestHeaders(before),
      mostBytes: NEWS_LIMITS.maxBytes,
      patienceMs: 5000,
      readsBody: (status) => status === 200,
    })
    const fresh = bytes &&
      this.#accept(bytes) && {
        body: base64Of(bytes),
        etag: header('etag') ?? null,
        lastModified: header('last-modified') ?? null,
      }
    this.#cache = { ...before, ...fresh, lastTry: now }
    try {
      await feed.files.mkdirs(folderOf(CACHE_FILE))
      await feed.files.writeAtomic(CACHE_FILE, JSON.stringify(this.#cache))
    } catch {
      // The next try writes all of it again.
    }
    if (this.#cache.body !== before.body) this.#tell()
  }

  async #keep(state: NewsState, fetchEnabled = this.#fetchEnabled): Promise<void> {
    if (fetchEnabled === this.#fetchEnabled && sameJson(state, this.#state)) return
    this.#state = state
    this.#fetchEnabled = fetchEnabled
    await this.#parts.settings?.set(newsStatePatch(state, fetchEnabled))
    this.#tell()
  }

  #tell(): void {
    for (const listener of Array.from(this.#listeners))
      try {
        listener()
      } catch (error) {
        console.error('[news] a listener failed', error)
      }
  }
}
