// Every page of a planner as one list, in the order of the book. Whether a page is written and what it is called are worked out
// only when they are asked for.

import { weekdayShortNames } from '../calendar/date-texts.ts'
import { addDaysToKey, dayIndexOf, dayKeyOfIndex, isDayKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { addMonthsToKey } from '../calendar/months.ts'
import { periodOf, type PeriodSource, type PlannerPeriod } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { INSERT_ROWS } from '../inserts/table.ts'
import { kindNames, shortKindNameId } from '../page-plan/kind-names.ts'
import { monthPageCount, weeklyHasPage, weekPageCount } from '../page-plan/looks.ts'
import { pageKeyRange } from '../page-plan/page-keys.ts'
import { pagePositions, type PagePosition, pagesStay, type PlanPage } from '../page-plan/sequence.ts'
import { candidateDays, dayHasWriting } from '../page-plan/written-days.ts'
import { writtenWeeksAndMonths } from '../page-plan/written-planner.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { monthDaySlash, monthLabel } from '../texts/dates.ts'
import { galleryText } from './texts.ts'

export interface GalleryEntry {
  /** "cover", "motto", "f:0", "m:2026-03", "w:" and a Monday, "d:2026-03-04:0", "b:0"; further pages add ":1". */
  readonly id: string
  readonly type: 'cover' | 'motto' | 'daily' | 'weekly' | 'monthly' | 'insert'
  /** "front", "back" or a month. */
  readonly section: string
  /** The slot; of a sheet at the front or the back its number. */
  readonly k: number
  /** Of a week and a month their first day. */
  readonly day?: DayKey
  readonly kind?: string
  /** The id of an inserted page that is stored. */
  readonly page?: string | null | undefined
  readonly part?: 2 | undefined
  /** The day's own page, behind one of another type. */
  readonly kept?: boolean
  /** It stands in the place of the day's own page on that day alone. */
  readonly swap?: boolean
}

/** The page that a day has for its own in a planner of diaries or ledgers, or by a change of its type. */
export const isInPlaceOfDay = ({ type, day, k }: GalleryEntry): boolean =>
  type === 'insert' && day !== undefined && k === 0

export type GalleryFilter = 'all' | 'daily' | 'weekly' | 'monthly' | 'inserts' | 'diary'

type Span = readonly [first: DayKey, last: DayKey]

/** Further from today only months with writing are listed. */
const NEAR_DAYS = 10_957

let last: { readonly key: string; readonly data: PlannerData; readonly entries: readonly GalleryEntry[] } | undefined

/** The same list again while edits change no more than what stands on the pages. */
export function galleryEntries(
  data: PlannerData,
  book: PeriodSource,
  today: DayKey,
  weekStart: WeekStartNumber,
): readonly GalleryEntry[] {
  const period = periodOf(book)
  const key = [period.start, period.end, period.id, today, weekStart].join(' ')
  const entries =
    last?.key === key && pagesStay(last.data, data) ? last.entries : listEntries(data, period, today, weekStart)
  last = { key, data, entries }
  return entries
}

function listEntries(
  data: PlannerData,
  period: PlannerPeriod,
  today: DayKey,
  weekStart: WeekStartNumber,
): readonly GalleryEntry[] {
  const sequenceOf = ([from, to]: Span) => pagePositions(data, period, { from, to, weekStart })
  const { front, back } = sequenceOf([today, today])
  const sheets = (section: 'front' | 'back', pages: readonly PlanPage[]) =>
    pages.map(({ kind, page, part }, k): GalleryEntry => {
      return { id: `${section[0]}:${k}`, type: 'insert', section, k, kind, page, part }
    })

  const entries: GalleryEntry[] = [
    { id: 'cover', type: 'cover', section: 'front', k: 0 },
    { id: 'motto', type: 'motto', section: 'front', k: 0 },
    ...sheets('front', front),
  ]
  const listed = new Set<string>()
  for (const span of listedSpans(data, period, today)) {
    const waiting = weeksAndMonths(data, span, weekStart).filter(({ entry }) => !listed.has(entry.id))
    for (const { entry } of waiting) listed.add(entry.id)
    let next = 0
    for (const position of sequenceOf(span).positions) {
      while (next < waiting.length && waiting[next]!.at <= position.d) entries.push(waiting[next++]!.entry)
      entries.push(datedEntry(position))
    }
    for (const { entry } of waiting.slice(next)) entries.push(entry)
  }
  return [...entries, ...sheets('back', back)]
}

function listedSpans(data: PlannerData, { start, end }: PlannerPeriod, today: DayKey): Span[] {
  const month = (day: DayKey) => pageKeyRange(day, 'month', 1)
  const [earliest, latest] = [month(addDaysToKey(today, -NEAR_DAYS)).first, month(addDaysToKey(today, NEAR_DAYS)).last]
  const inAYear = month(addMonthsToKey(today > start ? today : start, 12)).last
  const near = end ?? (start > latest ? latest : inAYear)
  const beyond = candidateDays(data, (day) => day < earliest || day > (near < latest ? near : latest)).filter(
    (day) => isDayKey(day) && dayHasWriting(data, day),
  )
  const lastWritten = beyond.findLast((day) => day > near && day <= latest)
  const last = lastWritten ? month(lastWritten).last : near < latest ? near : latest
  const far = new Set(beyond.filter((day) => day < earliest || day > latest).map((day) => month(day).first))
  return [[earliest, last], ...[...far].map((day) => [day, month(day).last])]
    .map(([from = '', to = '']): Span => [from < start ? start : from, end && to > end ? end : to])
    .filter(([from, to]) => from <= to)
    .sort(([one], [other]) => (one < other ? -1 : 1))
}

/** Each with the day before which it stands; a month comes before a week that begins with it. */
function weeksAndMonths(data: PlannerData, [from, to]: Span, weekStart: WeekStartNumber) {
  const pages: { at: DayKey; entry: GalleryEntry }[] = []
  const add = (type: 'weekly' | 'monthly', id: string, day: DayKey, count: number) => {
    const at = day < from ? from : day
    for (let k = 0; k < count; k++)
      pages.push({ at, entry: { id: k ? `${id}:${k}` : id, type, section: at.slice(0, 7), k, day } })
  }
  const last = dayIndexOf(to)!
  for (let day = `${from.slice(0, 7)}-01`; isDayKey(day) && day <= to; day = addMonthsToKey(day, 1))
    add('monthly', `m:${day.slice(0, 7)}`, day, monthPageCount(data.ext))
  const first = dayIndexOf(from)! - ((isoWeekdayOfKey(from) - weekStart + 7) % 7)
  for (let index = first; weeklyHasPage(data.ext) && index <= last; index += 7) {
    const monday = dayKeyOfIndex(weekStart === 7 ? index + 1 : index)
    const day = dayKeyOfIndex(index)
    if (isDayKey(day) && isDayKey(monday)) add('weekly', `w:${monday}`, day, weekPageCount(data.ext))
  }
  return pages.sort((one, other) => (one.at < other.at ? -1 : one.at > other.at ? 1 : 0))
}

function datedEntry({ d: day, k, kind, daily, page, part, swap }: PagePosition): GalleryEntry {
  const [id, section] = [`d:${day}:${k}`, day.slice(0, 7)]
  return !kind || daily
    ? { id, type: 'daily', section, k, day, kept: daily === true }
    : { id, type: 'insert', section, k, day, kind, page, part, ...(swap && { swap }) }
}

export function isEntryWritten(data: PlannerData, { type, day = '', k, page, kept }: GalleryEntry): boolean {
  const anyDay = (count: number, isWritten: (day: DayKey) => boolean) =>
    Array.from({ length: count }, (_, at) => addDaysToKey(day, at)).some(isWritten)
  const hasWriting = (one: DayKey) => dayHasWriting(data, one)
  switch (type) {
    case 'insert':
      return Boolean(page)
    case 'daily':
      return kept === true || hasWriting(day)
    case 'monthly':
      return (
        writtenWeeksAndMonths(data).has(`m:${day.slice(0, 7)}`) || (k === 0 && anyDay(daysOfMonth(day), hasWriting))
      )
    case 'weekly':
      return anyDay(7, (one) => writtenWeeksAndMonths(data).has(`w:${one}`) || hasWriting(one))
    default:
      return true
  }
}

const daysOfMonth = (day: DayKey) => Number(pageKeyRange(day, 'month', 1).last.slice(8))

export const isDiaryEntry = ({ kind, part }: GalleryEntry): boolean => kind === 'diary' && part !== 2

/** The second page of a diary is in, so that the search finds what stands there. */
export function entryFits(entry: GalleryEntry, filter: GalleryFilter): boolean {
  const { type, kind } = entry
  if (filter === 'diary') return kind === 'diary'
  if (filter === 'daily' && isInPlaceOfDay(entry)) return true
  return filter === 'all' || type === (filter === 'inserts' ? 'insert' : filter)
}

export function filterGallery(
  data: PlannerData,
  entries: readonly GalleryEntry[],
  filter: GalleryFilter,
  writtenOnly: boolean,
): readonly GalleryEntry[] {
  if (filter === 'all' && !writtenOnly) return entries
  return entries.filter(
    (entry) =>
      (filter === 'diary' ? isDiaryEntry(entry) : entryFits(entry, filter)) &&
      (!writtenOnly || isEntryWritten(data, entry)),
  )
}

/** The entry with that id, else the one nearest to the day. Where no days are listed, a page for a week or a month holds all its days; -1 in an empty list. */
export function galleryEntryIndex(entries: readonly GalleryEntry[], id: string, day: DayKey | undefined): number {
  const own = entries.findIndex((entry) => entry.id === id)
  if (own >= 0 || !entries.length) return own
  if (id.startsWith('b:')) return entries.length - 1
  const wanted = dayIndexOf(day)
  if (wanted === null) return 0
  const main = entries.findIndex((entry) => entry.id === `d:${day}:0`)
  if (main >= 0) return main
  const withDays = entries.some(({ type }) => type === 'daily')
  let [nearest, least, latest] = [0, Infinity, -Infinity]
  entries.forEach((entry, at) => {
    const first = dayIndexOf(entry.day)
    if (first === null) return
    const last = first + (withDays ? 1 : daysHeld(entry)) - 1
    const distance = Math.max(first - wanted, wanted - last, 0)
    // The plan of a week says more of the day than that of its month.
    if (distance < least || (distance === least && distance === 0 && first > latest))
      [nearest, least, latest] = [at, distance, first]
  })
  return nearest
}

function daysHeld({ type, kind, day = '' }: GalleryEntry): number {
  const level = INSERT_ROWS.find(({ k }) => type === 'insert' && k === kind)?.level
  if (type === 'weekly' || level === 'week') return 7
  return type === 'monthly' || level === 'month' ? daysOfMonth(day) : 1
}

export const isWeekOrMonthPage = ({ type }: GalleryEntry): boolean => type === 'weekly' || type === 'monthly'

export function galleryEntryLabel(entry: GalleryEntry): string {
  const { type, day = '', kind = '', part, swap } = entry
  switch (type) {
    case 'monthly':
      return galleryText('monthLabel', { m: Number(day.slice(5, 7)) })
    case 'weekly':
      return galleryText('weekLabel', { a: monthDaySlash(day), b: monthDaySlash(addDaysToKey(day, 6)) })
    case 'daily':
      return galleryDayOrSectionLabel(entry)
    case 'insert': {
      const known = shortKindNameId(kind)
      const name = known ? kindNames(known) : galleryText('insert')
      if (isInPlaceOfDay(entry)) return `${galleryDayOrSectionLabel(entry)}${swap ? ` · ${name}` : ''}`
      return part ? `${name} ${part}` : name
    }
    default:
      return galleryText(type)
  }
}

export function galleryDayOrSectionLabel({ day, section }: GalleryEntry): string {
  return day ? `${monthDaySlash(day)} ${weekdayShortNames()[isoWeekdayOfKey(day) % 7]}` : sectionTitle(section)
}

export function sectionTitle(section: string): string {
  if (section === 'front' || section === 'back') return galleryText(section)
  return monthLabel(Number(section.slice(0, 4)), Number(section.slice(5)))
}
