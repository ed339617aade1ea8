// What is written on each page of the gallery, and searching through it. Weekly diaries, events and the budget’s amounts are left out.

import { groupBy } from '../base/lists.ts'
import { remembered } from '../base/produce.ts'
import { dayOfStamp } from '../calendar/local-dates.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import type { PeriodSource } from '../calendar/period.ts'
import type { Steps } from '../desk/steps.ts'
import { isTwoPageDiary } from '../diary/layout.ts'
import { tasksToCome } from '../edits/repeats.ts'
import { insertTasksOf } from '../inserts/insert-tasks.ts'
import { type InsertEntry, listInsertPages } from '../inserts/pages.ts'
import { listTextBoxes } from '../inserts/text-boxes.ts'
import { storedDayLinks } from '../links/day-links.ts'
import { monthPlanOf } from '../month-plan/plan.ts'
import { monthOfAnchor } from '../pads/on-page.ts'
import { dayOfPlace } from '../pads/paper-page.ts'
import { listPads, normalizePad } from '../pads/records.ts'
import { pageKeyRange } from '../page-plan/page-keys.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import type { Day, DayKey, ExtRecord, PlannerData } from '../records/types.ts'
import { timeLogMemo } from '../time-log/time-log.ts'
import type { GalleryEntry } from './entries.ts'
import { searchText } from './texts.ts'
import { findWords, foldText, isFolded, normaliseText, searchSnippet, searchWords, type SnippetPart } from './words.ts'

export type SearchField =
  | 'motto'
  | 'dday'
  | 'comment'
  | 'task'
  | 'detail'
  | 'timetable'
  | 'link'
  | 'memo'
  | 'goal'
  | 'review'
  | 'monthPlan'
  | 'insert'
  | 'insertTask'
  | 'textBox'
  | 'pad'

interface SearchDoc {
  readonly field: SearchField
  /** The id of the item, or the name of the field of an inserted page. */
  readonly ref: string
  readonly text: string
  readonly fold: string
}

export interface WrittenPage {
  readonly entry: GalleryEntry
  readonly docs: readonly SearchDoc[]
  /** The folded texts, a line each: a planner of ten years is counted much faster in a few thousand long texts. */
  readonly lines: string
}

export interface SearchHit extends Pick<SearchDoc, 'field' | 'ref'> {
  readonly entry: GalleryEntry
  /** Where the first word stands in the text. */
  readonly offset: number
  readonly parts: readonly SnippetPart[]
}

export interface SearchResult {
  readonly hits: readonly SearchHit[]
  /** Those beyond the limit too. */
  readonly total: number
}

export const HIT_LIMIT = 300

/** A step for each page. Whoever wants to show hits before all pages are done hands in `found`, to which they are added. */
export function* searchWrittenText(
  pages: Iterable<WrittenPage | null>,
  query: string,
  keep: (entry: GalleryEntry) => boolean = () => true,
  found: { hits: SearchHit[]; total: number } = { hits: [], total: 0 },
): Steps<SearchResult> {
  const words = searchWords(query)
  for (const page of words.length ? pages : []) {
    yield
    if (!page || !keep(page.entry)) continue
    const { entry, docs, lines } = page
    if (found.total >= HIT_LIMIT) {
      found.total += countLines(lines, words)
      continue
    }
    for (const doc of holdsAll(lines, words) ? docs : []) {
      if (!holdsAll(doc.fold, words) || ++found.total > HIT_LIMIT) continue
      const { field, ref, text, fold } = doc
      const ranges = findWords(text, fold, words)
      found.hits.push({ entry, field, ref, offset: ranges[0]![0], parts: searchSnippet(text, ranges) })
    }
  }
  return found
}

function holdsAll(fold: string, words: readonly string[]): boolean {
  for (const word of words) if (!fold.includes(word)) return false
  return true
}

/** Those that hold all words. */
function countLines(lines: string, [first = '', ...others]: readonly string[]): number {
  let count = 0
  for (let at = lines.indexOf(first); at >= 0; at = lines.indexOf(first, at)) {
    const next = lines.indexOf('\n', at)
    const end = next < 0 ? lines.length : next
    if (!others.length || holdsAll(lines.slice(lines.lastIndexOf('\n', at) + 1, end), others)) count++
    at = end
  }
  return count
}

export function searchFieldLabel({ field, ref }: SearchHit): string {
  if (field !== 'insert') return searchText(field)
  return searchText(ref === 'title' ? 'insertTitle' : /^li\d/.test(ref) ? 'ledgerRow' : field)
}

/**
 * A step for each page, null for an empty one. Of the tasks that opening the days to come will write, each repeat stands once, on its next day: one
 * for every day would hide all else that is looked for.
 */
export function* writtenPages(
  data: PlannerData,
  entries: readonly GalleryEntry[],
  weekStart: WeekStartNumber,
  today: DayKey,
  period: PeriodSource | null,
): Generator<WrittenPage | null, void> {
  // A day's writing is shown by its own page, also where that is kept behind one of another type.
  const ofDay = new Map<DayKey, GalleryEntry>()
  for (const entry of entries)
    if (entry.type === 'daily' || (entry.type === 'insert' && entry.day && entry.k === 0)) ofDay.set(entry.day!, entry)
  const pads = groupBy(listPads(data), ({ item }) => placeOfPad(item, weekStart))
  // Pads that are always shown lie beside every page: today's leads to them, or the one nearest before it.
  const besideAll =
    entries.findLast(({ day, k, kept }) => day && day <= today && k === 0 && !kept) ??
    entries.find(({ day }) => day) ??
    entries[0]
  const padsAt = (place: string) => pads.get(place)?.map(({ id, item }) => doc('pad', id, item.text)) ?? []
  const inserts = groupBy(listInsertPages(data), ({ id }) => id)
  const ddays = groupBy(data.prefs.ddays, ({ id, date }) => {
    const day = dayOfStamp(date) ?? ''
    const hasCopy = (one: DayKey) => dayRecordOf(data, one)?.ddays.some(({ source }) => source === id)
    return ofDay.has(day) ? day : [...ofDay.keys()].find(hasCopy)
  })

  const named = new Set<string>()
  const nextRepeats = (day: DayKey) =>
    tasksToCome(data, period, day, today).flatMap(({ id, text, rule }) => {
      const isNamed = named.has(rule)
      named.add(rule)
      return isNamed ? [] : doc('task', id, text)
    })

  for (const entry of entries) {
    const { type, id, day = '', page, part = 1 } = entry
    const docs = [
      ...(type === 'cover' ? padsAt('cover') : []),
      ...(entry === besideAll ? padsAt('pin') : []),
      ...(type === 'motto' ? [doc('motto', 'motto', data.prefs.mottoText)] : []),
      ...(type === 'weekly' || type === 'monthly' ? [...spanDocs(data, entry), ...padsAt(id)] : []),
      ...(page ? [...insertDocs(data, inserts.get(page)?.[0], part), ...padsAt(`i:${page} ${part}`)] : []),
      ...(ofDay.get(day) === entry
        ? [
            ...dayDocs(data, day, dayRecordOf(data, day)),
            ...nextRepeats(day),
            ...(ddays.get(day)?.map((dday) => doc('dday', dday.id, dday.title)) ?? []),
            ...padsAt(`d:${day}`),
          ]
        : []),
    ].filter((one) => one !== null)
    yield docs.length ? { entry, docs, lines: docs.map(({ fold }) => fold).join('\n') } : null
  }
}

function doc(field: SearchField, ref: string, written: unknown): SearchDoc | null {
  if (typeof written !== 'string' || !written.trim()) return null
  if (isFolded(written)) return { field, ref, text: written, fold: written }
  const text = normaliseText(written)
  return { field, ref, text, fold: foldText(text) }
}

/** The id of a week's or month's entry, "d:" and a day, "i:", a page and its part, "cover", or "pin" for beside every page. */
function placeOfPad(record: ExtRecord, weekStart: WeekStartNumber): string {
  const { at, pg, pk, where } = normalizePad(record)
  const [day, month, further] = [dayOfPlace(at), monthOfAnchor(at), pk ? `:${pk}` : '']
  if (month) return `m:${month}${further}`
  if (at === 'pin' || at === 'cover') return at
  if (!day) return `${at} ${pg === 'i2' ? 2 : 1}`
  return where === 'page' && pg === 'w' ? pageKeyRange(day, 'week', weekStart).anchor + further : at
}

/** Kept with the record, so that only days that changed are folded again when the gallery next opens. */
const recordDocs = remembered(({ comment, tasks, notes, memos, memoTags }: Day) => ({
  own: [
    doc('comment', 'comment', comment),
    ...tasks.flatMap(({ id, text, dt }) => [doc('task', id, text), doc('detail', id, dt)]),
    ...notes.toSorted((a, b) => a.start - b.start).map(({ id, text }) => doc('timetable', id, text)),
  ].filter(Boolean),
  memos: [
    ...memoTags.map((tag, at) => doc('memo', `tag${at}`, tag)),
    ...memos.map((memo, at) => doc('memo', `memo${at}`, memo)),
  ].filter(Boolean),
}))

function dayDocs(data: PlannerData, day: DayKey, record: Day | undefined): (SearchDoc | null)[] {
  const { own = [], memos = [] } = record ? recordDocs(record) : {}
  const handmade = record?.ddays.filter(({ source }) => !data.prefs.ddays.some(({ id }) => id === source)) ?? []
  const links = storedDayLinks(data, day)
  return [
    ...handmade.map(({ id, title }) => doc('dday', id, title)),
    ...own,
    ...(links?.flatMap(({ u, t }, at) => [doc('link', `link${at}`, u), doc('link', `link${at}.t`, t)]) ?? memos),
    doc('memo', 'tlog', timeLogMemo(data, day)),
  ]
}

function spanDocs(data: PlannerData, { type, id, k }: GalleryEntry): (SearchDoc | null)[] {
  if (k > 0) return []
  if (type === 'weekly') {
    const week = data.weeks[id.slice(2)]
    return [doc('goal', 'goal', week?.goal), doc('review', 'review', week?.review)]
  }
  const { goals, todo, habits, memo } = monthPlanOf(data, id.slice(2))
  const texts = [...[...goals, ...todo].map(({ text }) => text), ...habits.map(({ name }) => name), memo]
  return texts.map((text, at) => doc('monthPlan', String(at), text))
}

/** `li` stands for what an amount was spent on. */
const TEXT_FIELD = /^(?:title|text|line|d[0-7]|c\d\d?|li\d\d?|by|cm|cue|sum)$/

const fieldDocs = remembered((page: ExtRecord) =>
  Object.keys(page)
    .filter((name) => TEXT_FIELD.test(name))
    .sort((a, b) => Number(b === 'title') - Number(a === 'title'))
    .map((name) => doc('insert', name, page[name])),
)

/** The text of a diary counts for its first page; where it runs on to the second depends on the handwriting. */
function insertDocs(data: PlannerData, insert: InsertEntry | undefined, part: 1 | 2): (SearchDoc | null)[] {
  if (!insert) return []
  const { id, item: page } = insert
  const last = page.k === 'diary' && isTwoPageDiary(page.pp) ? 2 : 1
  return [
    ...fieldDocs(page).filter((one) => (one?.ref === 'line' ? last : 1) === part),
    ...(part === 1 ? insertTasksOf(data, id).map((task) => doc('insertTask', task.id, task.text)) : []),
    ...listTextBoxes(data, id, part).map((box) => doc('textBox', box.id, box.read.text)),
  ]
}
