// The diary of a week: a few lines with weather and mood for each day, and one line with stars for the week.
import { cutAfter, cutCharacters } from '../base/text.ts'
import { addDaysToKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { extRecord, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, IsoTime } from '../records/types.ts'

export const WEATHERS = ['sun', 'cloud', 'rain', 'snow', 'wind'] as const
export const MOODS = ['happy', 'excited', 'calm', 'tired', 'sad', 'angry'] as const
export const DIARY_LENGTHS = { text: 300, line: 80 } as const
const MAX_STARS = 5

export type Weather = (typeof WEATHERS)[number]
export type Mood = (typeof MOODS)[number]

export interface DiaryDay {
  readonly day: DayKey
  readonly text: string
  readonly wx: Weather | null
  readonly mood: Mood | null
}

export interface DiaryWeek {
  /** "w:" and the week's Monday, whatever day weeks start on. */
  readonly key: string
  readonly ns: string
  readonly line: string
  readonly star: number
}

/** The seven days from the week's first day on, and the week itself. */
export function weekDiaryDays(data: HasExt, weekStart: DayKey): { days: DiaryDay[]; week: DiaryWeek } {
  const days = Array.from({ length: 7 }, (_, column): DiaryDay => {
    const day = addDaysToKey(weekStart, column)
    const { text, wx, mood } = extRecord(data, weekDiaryNamespace(day), day) ?? {}
    return { day, text: textOf(text), wx: oneOf(WEATHERS, wx), mood: oneOf(MOODS, mood) }
  })
  const monday = addDaysToKey(weekStart, (8 - isoWeekdayOfKey(weekStart)) % 7)
  const [key, ns] = [`w:${monday}`, weekDiaryNamespace(monday)]
  const { line, star } = extRecord(data, ns, key) ?? {}
  return { days, week: { key, ns, line: textOf(line), star: isStars(star) ? star : 0 } }
}

/** One changed field: of a day, or of the week when its key is given. */
export interface DiaryChange {
  readonly day?: DayKey
  readonly week?: string
  readonly field: 'text' | 'wx' | 'mood' | 'line' | 'star'
  readonly value: string | number | null
}

/** What lies there. */
export function weekDiaryValue(data: HasExt, { day, week, field }: Omit<DiaryChange, 'value'>): string | number | null {
  const id = week ?? day ?? ''
  const value = extRecord(data, namespaceOfEntry(id), id)?.[field]
  return typeof value === 'string' || typeof value === 'number' ? value : null
}

/**
 * The whole record to store; null when nothing changes. Choosing the chosen weather or mood again clears it: `seen` is what its person saw there.
 */
export function writeWeekDiary(
  data: HasExt,
  change: DiaryChange,
  now: IsoTime,
  seen = weekDiaryValue(data, change),
): { ns: string; id: string; f: ExtRecord } | null {
  const { day, week, field, value } = change
  const id = week ?? day
  if (id === undefined) return null
  const ns = namespaceOfEntry(id)
  const before = extRecord(data, ns, id) ?? {}
  const next = nextValue(field === 'wx' || field === 'mood' ? seen : before[field], field, value)
  if (next === undefined || (next ?? undefined) === before[field]) return null
  const { [field]: _, ...others } = before
  return { ns, id, f: { ...others, ...(next === null ? {} : { [field]: next }), t: now } }
}

/** Null clears the field; undefined leaves the record as it is. */
function nextValue(before: unknown, field: DiaryChange['field'], value: DiaryChange['value']) {
  if (field === 'star') return isStars(value) && value !== (before ?? 0) ? value : undefined
  if (field === 'text' || field === 'line') {
    const text = cutAfter(before, textOf(value), (words) => cutCharacters(words, DIARY_LENGTHS[field]))
    return text === textOf(before) ? undefined : text || null
  }
  const chosen = oneOf<string>(field === 'wx' ? WEATHERS : MOODS, value)
  if (chosen === null) return undefined
  return chosen === before ? null : chosen
}

const namespaceOfEntry = (id: string) => weekDiaryNamespace(id.replace(/^w:/, ''))

export function weekDiaryNamespace(day: DayKey): string {
  return `wdia-${day.slice(0, 7)}`
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

function oneOf<T extends string>(values: readonly T[], value: unknown): T | null {
  return values.find((known) => known === value) ?? null
}

function isStars(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) <= MAX_STARS
}
