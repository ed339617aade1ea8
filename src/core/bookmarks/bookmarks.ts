// The bookmarks of a planner: which page each marks, its short name, colour and place in the order.
import { compareText, cutCharacters, trimSpaces } from '../base/text.ts'
import { addDaysToKey, civilOfKey, isDayKey, isoWeekdayOfKey, mondayOfKey } from '../calendar/day-key.ts'
import { findInsertPage } from '../inserts/pages.ts'
import { kindNames, shortKindNameId } from '../page-plan/kind-names.ts'
import { extEntries, extPatch, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, IsoTime, PageKey, PlannerDraft } from '../records/types.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'
import { bookmarkText } from './texts.ts'

const BOOKMARKS = 'bmk'

export const BOOKMARK_LIMITS = { name: 12, perBook: 30, colors: 6 } as const

/** By colour index: the tab, the strip on it that is glued to the page, and its outline. */
export const BOOKMARK_COLOURS = [
  { face: '#FFF1B8', paste: '#F9E9A8', edge: '#E3CF7A' },
  { face: '#FBDDE6', paste: '#F5D2DD', edge: '#E3A9BB' },
  { face: '#DCEBF9', paste: '#D0E2F3', edge: '#A3C3E6' },
  { face: '#D6F1EA', paste: '#CBE9E1', edge: '#97CDBE' },
  { face: '#E9E1F8', paste: '#DFD5F1', edge: '#B9A9E0' },
  { face: '#FCFBF7', paste: '#F2EFE8', edge: '#C9C6BF' },
] as const

export interface Bookmark {
  readonly id: string
  readonly at: PageKey | null
  /** The person's own name for the page. */
  readonly name: string | null
  readonly c: number
  readonly o: number
  readonly t: string
}

/** In the order of the tabs. */
export function readBookmarks(data: HasExt): readonly Bookmark[] {
  return extEntries(data, BOOKMARKS)
    .map(([id, { at, name, c, o, t }]): Bookmark => ({
      id,
      at: typeof at === 'string' ? at : null,
      name: typeof name === 'string' ? name : null,
      c: isColour(c) ? c : 0,
      o: Number.isInteger(o) ? (o as number) : 0,
      t: typeof t === 'string' ? t : '',
    }))
    .sort((a, b) => a.o - b.o || compareText(a.t, b.t) || compareText(a.id, b.id))
}

function isColour(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) < BOOKMARK_LIMITS.colors
}

// Pages

export type BookmarkPlace =
  | { readonly kind: 'home' | 'cover' | 'motto' | 'unknown' }
  /** `v` is a day, a week's Monday or the id of an inserted page. */
  | { readonly kind: 'day' | 'week' | 'insert'; readonly v: string }

/** Pages of later versions are kept, though this one does not know them. */
export function parseBookmarkAt(at: PageKey | null | undefined): BookmarkPlace {
  if (at === 'home' || at === 'cover' || at === 'motto') return { kind: at }
  const v = at?.slice(2) ?? ''
  if (at?.startsWith('d:') && isDayKey(v)) return { kind: 'day', v }
  if (at?.startsWith('w:') && isDayKey(v)) return { kind: 'week', v }
  return at?.startsWith('i:') && v ? { kind: 'insert', v } : { kind: 'unknown' }
}

/** What can be marked: a key, a day, an inserted page, or a week by its first day. */
export type MarkedPage = PageKey | { readonly day: DayKey } | { readonly insert: string } | { readonly week: DayKey }

export function bookmarkKeyOfPage(page: MarkedPage): PageKey {
  if (typeof page === 'string') return page
  if ('day' in page) return `d:${page.day}`
  if ('insert' in page) return `i:${page.insert}`
  // A week that starts on a Sunday is kept under the Monday after it, like its record.
  return `w:${isoWeekdayOfKey(page.week) === 7 ? addDaysToKey(page.week, 1) : mondayOfKey(page.week)}`
}

const KIND_NAMES = ['note', 'todo', 'diary', 'wplan', 'wsum', 'msum'] as const

/** The short name that a page has by itself. */
export function bookmarkPageName(data: HasExt, at: PageKey | null, language: Language = currentLanguage()): string {
  return cutCharacters(pageName(data, at, language), BOOKMARK_LIMITS.name)
}

function pageName(data: HasExt, at: PageKey | null, language: Language): string {
  const place = parseBookmarkAt(at)
  switch (place.kind) {
    case 'day':
      return monthSlashDay(place.v)
    case 'week':
      return bookmarkText.in(language, 'name.week', { date: monthSlashDay(mondayOfKey(place.v)) })
    case 'insert': {
      const page = findInsertPage(data, place.v)?.item
      const kind = KIND_NAMES.find((known) => known === page?.k)
      if (!page || !kind) return bookmarkText.in(language, 'name.insert')
      const anchor = insertAnchorLabel(page.at, language)
      const name = kindNames.in(language, shortKindNameId(kind) ?? 'unknown')
      return anchor === null ? name : `${name} ${anchor}`
    }
    case 'unknown':
      return bookmarkText.in(language, 'name.insert')
    default:
      return bookmarkText.in(language, `name.${place.kind}`)
  }
}

function monthSlashDay(day: DayKey): string {
  const [, month, date] = civilOfKey(day)!
  return `${month}/${date}`
}

/** Where an inserted page stands, in a word; null when that says nothing. */
export function insertAnchorLabel(at: PageKey, language: Language = currentLanguage()): string | null {
  const value = at.slice(2)
  if (/^[dw]:/.test(at)) return isDayKey(value) ? monthSlashDay(value) : null
  if (/^m:\d{4}-(0[1-9]|1[0-2])$/.test(at))
    return bookmarkText.in(language, 'name.month', { m: Number(value.slice(5)) })
  return /^y:\d{4}$/.test(at) || /^b:[1-9]\d*$/.test(at) ? value : null
}

/** The person's name for the page, else its own. */
export function bookmarkNameOf(
  data: HasExt,
  bookmark: Pick<Bookmark, 'at' | 'name'>,
  language: Language = currentLanguage(),
): string {
  return tidyName(bookmark.name ?? '') || bookmarkPageName(data, bookmark.at, language)
}

function tidyName(name: string): string {
  return cutCharacters(trimSpaces(name), BOOKMARK_LIMITS.name)
}

// Edits

export interface NewBookmark {
  readonly id: string
  readonly language: Language
  readonly now: IsoTime
}

/** Marks a page, or takes its bookmark out; two that a page got on two devices go together. */
export function toggleBookmarkIn(data: PlannerDraft, at: PageKey, { id, language, now }: NewBookmark) {
  const bookmarks = readBookmarks(data)
  const there = bookmarks.filter((bookmark) => bookmark.at === at)
  if (there.length) {
    for (const bookmark of there) extRemove(data, BOOKMARKS, bookmark.id)
    return 'removed'
  }
  if (bookmarks.length >= BOOKMARK_LIMITS.perBook) return 'full'
  const o = bookmarks.length ? Math.max(...bookmarks.map((bookmark) => bookmark.o)) + 1 : 0
  extSet(data, BOOKMARKS, id, {
    at,
    name: bookmarkPageName(data, at, language),
    c: leastUsedColour(bookmarks),
    o,
    t: now,
  })
  return 'added'
}

function leastUsedColour(bookmarks: readonly Bookmark[]): number {
  const uses = BOOKMARK_COLOURS.map((_, c) => bookmarks.filter((bookmark) => bookmark.c === c).length)
  return uses.indexOf(Math.min(...uses))
}

/** A blank name gives the page its own again. */
export function renameBookmarkIn(data: PlannerDraft, id: string, name: string, language: Language): void {
  const bookmark = readBookmarks(data).find((other) => other.id === id)
  if (bookmark) extPatch(data, BOOKMARKS, id, { name: tidyName(name) || bookmarkPageName(data, bookmark.at, language) })
}

/** A bookmark that was never named takes the name of its new day. */
export function moveBookmarksIn(data: PlannerDraft, from: PageKey, at: PageKey): void {
  for (const { id, name } of readBookmarks(data).filter((bookmark) => bookmark.at === from))
    extPatch(
      data,
      BOOKMARKS,
      id,
      name === bookmarkPageName(data, from) ? { at, name: bookmarkPageName(data, at) } : { at },
    )
}

export function recolorBookmarkIn(data: PlannerDraft, id: string, colour: number): void {
  if (isColour(colour) && extRecord(data, BOOKMARKS, id)) extPatch(data, BOOKMARKS, id, { c: colour })
}

export function removeBookmarkIn(data: PlannerDraft, id: string): void {
  extRemove(data, BOOKMARKS, id)
}

/** Trades places with the bookmark `steps` further on. */
export function stepBookmarkIn(data: PlannerDraft, id: string, steps: number): void {
  const bookmarks = readBookmarks(data)
  const from = bookmarks.findIndex((bookmark) => bookmark.id === id)
  const [one, other] = [bookmarks[from], bookmarks[from + steps]]
  if (!one || !other) return
  // After a merge several may have the same place.
  const shared = new Set(bookmarks.map((bookmark) => bookmark.o)).size < bookmarks.length
  if (shared) bookmarks.forEach((bookmark, at) => extPatch(data, BOOKMARKS, bookmark.id, { o: at }))
  extPatch(data, BOOKMARKS, one.id, { o: shared ? from + steps : other.o })
  extPatch(data, BOOKMARKS, other.id, { o: shared ? from : one.o })
}

export function reorderBookmarkIn(data: PlannerDraft, from: number, to: number): void {
  const bookmarks = readBookmarks(data)
  const moved = bookmarks[from]
  if (!moved || !bookmarks[to]) return
  const order = bookmarks.toSpliced(from, 1).toSpliced(to, 0, moved)
  order.forEach((bookmark, at) => {
    if (bookmark.o !== at) extPatch(data, BOOKMARKS, bookmark.id, { o: at })
  })
}
