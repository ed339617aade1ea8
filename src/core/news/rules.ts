// Which news an install lists, which of them are new to it, and the one card that it may show unasked.
import { compareText } from '../base/text.ts'
import type { DayKey } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'
import { NEWS_LIMITS, type NewsItem, NOTE_PREFIX, type TextPair, type VersionMap } from './feed.ts'
import type { ReleaseNote } from './release-notes.ts'
import { newsText } from './texts.ts'
import { compareVersions, parseVersion } from './versions.ts'

export interface NewsEnv {
  readonly platform: string
  readonly appVersion: string
  readonly today: DayKey
  readonly lang: Language
  readonly syncOn: boolean
  readonly firstRun: boolean
}

export interface NewsState {
  /** The version whose changes have been told. */
  readonly lastSeenAppVersion: string | null
  /** Ordinary items from before this day never count as new. */
  readonly since: DayKey | null
  /** Oldest first. */
  readonly seen: readonly string[]
}

/** The items of the feed, and the notes that the program carries. */
export interface NewsSources {
  readonly items: readonly NewsItem[]
  readonly notes: readonly ReleaseNote[]
}

interface ShownItem extends Pick<NewsItem, 'id' | 'date' | 'link'> {
  readonly title: string
  readonly body: string
}

export interface NewsRow extends ShownItem, Pick<NewsItem, 'kind' | 'importance'> {
  readonly unseen: boolean
}

export interface NewsCard extends ShownItem {
  readonly type: 'notice' | 'whatsNew'
}

export const pickNewsText = (pair: TextPair, lang: Language): string => (lang === 'ko' ? pair.ko : (pair.en ?? pair.ko))

export function isNewsVisible(item: NewsItem, { platform, appVersion, today, syncOn }: NewsEnv): boolean {
  if (item.date > today || (item.expires !== null && today > item.expires)) return false
  if (item.platforms?.includes(platform) === false || (item.syncOnly && !syncOn)) return false
  const beyond = (bounds: VersionMap | null, side: number) => {
    const bound = bounds?.[platform] ?? (platform === 'ipados' ? bounds?.ios : undefined)
    return bound !== undefined && (!parseVersion(appVersion) || compareVersions(appVersion, bound) === side)
  }
  return !beyond(item.minVersion, -1) && !beyond(item.maxVersion, 1)
}

const FOR_EVERYBODY = { platforms: null, minVersion: null, maxVersion: null, syncOnly: false, expires: null }

export function releaseNoteItem({ appVersion }: NewsEnv, notes: readonly ReleaseNote[]): NewsItem | null {
  const note = parseVersion(appVersion) && notes.find(({ app }) => compareVersions(app, appVersion) === 0)
  if (!note) return null
  const { app, date, body } = note
  const title = { ko: newsText.in('ko', 'noteTitle', { app }), en: newsText.in('en', 'noteTitle', { app }) }
  return {
    id: NOTE_PREFIX + app,
    date,
    kind: 'update',
    importance: 'normal',
    title,
    body,
    link: null,
    ...FOR_EVERYBODY,
  }
}

/** Newest first; on one day the release note leads, and the feed keeps its order. */
export function newsItemsSorted(env: NewsEnv, { items, notes }: NewsSources): NewsItem[] {
  const note = releaseNoteItem(env, notes)
  const listed = [...(note ? [note] : []), ...items.filter((item) => isNewsVisible(item, env))]
  return listed.toSorted((a, b) => compareText(b.date, a.date))
}

function withSeen(state: NewsState, ids: readonly string[]): NewsState {
  return { ...state, seen: [...new Set([...state.seen, ...ids])].slice(-NEWS_LIMITS.seenMax) }
}

/** A card counts as seen once it is chosen, so each comes once. */
export function pickLaunchCard(
  env: NewsEnv,
  state: NewsState,
  sources: NewsSources,
): { card: NewsCard | null; save: NewsState } {
  const { appVersion, lang } = env
  const last = state.lastSeenAppVersion
  const upgraded = parseVersion(appVersion) && (!parseVersion(last) || compareVersions(last!, appVersion) < 0)
  const told = upgraded ? { ...state, lastSeenAppVersion: appVersion } : state
  const note = releaseNoteItem(env, sources.notes)
  if (env.firstRun)
    return { card: null, save: withSeen({ ...told, since: state.since ?? env.today }, note ? [note.id] : []) }

  const whatsNew = upgraded && note && !state.seen.includes(note.id) ? note : null
  const notice = newsItemsSorted(env, sources).find(
    ({ id, importance }) => importance === 'important' && !state.seen.includes(id),
  )
  // Changes that lose to a notice stay untold until the next time.
  if (notice)
    return { card: { type: 'notice', ...shown(notice, lang) }, save: withSeen(whatsNew ? state : told, [notice.id]) }
  if (!whatsNew) return { card: null, save: told }
  const title = newsText.in(lang, 'whatsNewTitle', { appVersion })
  return { card: { type: 'whatsNew', ...shown(whatsNew, lang), title }, save: withSeen(told, [whatsNew.id]) }
}

export function newsListState(env: NewsEnv, state: NewsState, sources: NewsSources): { rows: NewsRow[]; dot: boolean } {
  const rows = newsItemsSorted(env, sources).map((item) => {
    const { id, date, kind, importance } = item
    const unseen = !state.seen.includes(id) && (importance === 'important' || date >= (state.since ?? ''))
    return { ...shown(item, env.lang), kind, importance, unseen }
  })
  return { rows, dot: rows.some(({ unseen }) => unseen) }
}

/** With `among` only those: an item may have come since the person was shown the list. */
export function markAllSeen(
  env: NewsEnv,
  state: NewsState,
  sources: NewsSources,
  among?: readonly string[],
): NewsState {
  const listed = newsItemsSorted(env, sources).map(({ id }) => id)
  return withSeen(state, among ? listed.filter((id) => among.includes(id)) : listed)
}

function shown({ id, date, title, body, link }: NewsItem, lang: Language): ShownItem {
  return { id, date, title: pickNewsText(title, lang), body: pickNewsText(body, lang), link }
}
