// What the card of a planner states: the days written on, how far it has come, when it was open, what it is made of.
import { civilOfKey, dayIndexOf, dayKeyOfIndex, isoWeekdayOfIndex } from '../calendar/day-key.ts'
import { weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import { dayNeedsYear } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { comesWithEnd } from '../inserts/places.ts'
import type { CompositionSummary, weekBaseFaces } from '../page-plan/composition.ts'
import { kindNames, shortKindNameId } from '../page-plan/kind-names.ts'
import type { DayKey } from '../records/types.ts'
import { monthDaySlash } from '../texts/dates.ts'
import { captionText, compositionLineText, shelfText } from './texts.ts'
import { DESK_HOME } from './desk-home.ts'

interface Period {
  readonly start: DayKey
  readonly end?: DayKey | undefined
}

const indexOf = (day: DayKey): number => dayIndexOf(day) ?? 0
const lastOf = ({ end }: Period): number => (end === undefined ? Infinity : indexOf(end))

/** Written, empty, outside the planner's days, or still to come. */
export type HeatState = 'w' | 'e' | 'o' | 'f'
export interface HeatCell {
  readonly day: DayKey
  readonly state: HeatState
  readonly today?: true
}

/** Twelve weeks up to today; the last ones of a planner that has ended, the first ones of one that has not begun. */
export function heatCells(
  written: Iterable<DayKey>,
  period: Period,
  today: DayKey,
  weekStart: WeekStartNumber = 1,
): HeatCell[][] {
  const { weeks } = DESK_HOME.heat
  const [now, start, end] = [indexOf(today), indexOf(period.start), lastOf(period)]
  const anchor = start > now ? start + 7 * (weeks - 1) : Math.min(now, end)
  const first = anchor - ((isoWeekdayOfIndex(anchor) - weekStart + 7) % 7) - 7 * (weeks - 1)
  const days = new Set(written)
  const cell = (index: number): HeatCell => {
    const day = dayKeyOfIndex(index)
    const state = index > now ? 'f' : index < start || index > end ? 'o' : days.has(day) ? 'w' : 'e'
    return { day, state, ...(index === now && { today: true }) }
  }
  return Array.from({ length: weeks }, (_, week) =>
    Array.from({ length: 7 }, (_day, weekday) => cell(first + 7 * week + weekday)),
  )
}

/** The days of the planner that were written on, those ahead as well. */
export function writtenDaysSummary(written: Iterable<DayKey>, period: Period) {
  const days = [...new Set(written)]
    .filter((day) => indexOf(day) >= indexOf(period.start) && indexOf(day) <= lastOf(period))
    .sort()
  return { count: days.length, first: days[0], last: days.at(-1) }
}

/** "3/5 – 4/2", the first and the last day written on; with their years where they could be meant of several. */
export function writtenSpanText(first: DayKey, last: DayKey, period: Period, today: DayKey): string {
  const needsYear = [first, last].some((day) => dayNeedsYear(period, day, today))
  const words = (day: DayKey) => datedText(day, monthDaySlash(day), needsYear)
  return shelfText('card.writtenSpan', { first: words(first), last: words(last) })
}

/** "3/5 (목)" or "Thu, 3/5". */
export function shortDayText(day: DayKey): string {
  const [, m, d] = civilOfKey(day)!
  return captionText('day', { m, d, wd: weekdayShortNamesMondayFirst()[isoWeekdayOfIndex(indexOf(day)) - 1]! })
}

/** A day in its short form, after its year where one could take it for another. */
function datedText(day: DayKey, short: string, needsYear: boolean): string {
  return needsYear ? captionText('dayOfYear', { y: civilOfKey(day)![0], day: short }) : short
}

export function periodCaption(period: Period, today: DayKey): string {
  const words = (day: DayKey) => datedText(day, shortDayText(day), dayNeedsYear(period, day, today))
  if (today < period.start) return captionText('before', { day: words(period.start) })
  if (period.end !== undefined && today > period.end) return captionText('after', { day: words(period.end) })
  return captionText('during', { k: indexOf(today) - indexOf(period.start) + 1 })
}

/** `opened` is a local time stamp, whose first ten characters are its day. */
export function openedCaption(opened: string | undefined, today: DayKey, isOpen: boolean): string | null {
  if (isOpen) return captionText('open')
  const day = opened?.slice(0, 10)
  if (!day || !civilOfKey(day)) return null
  if (day === today) return captionText('today')
  if (indexOf(day) === indexOf(today) - 1) return captionText('yesterday')
  return captionText('earlier', { day: datedText(day, shortDayText(day), dayNeedsYear(null, day, today)) })
}

// Composition

interface PatternItem {
  readonly k: string
  readonly n?: number | undefined
}
interface PatternSides {
  readonly before: readonly PatternItem[]
  readonly after: readonly PatternItem[]
}

export interface CardPattern {
  readonly mode: 'same' | 'perDay'
  /** ISO weekdays without pages. */
  readonly hide: readonly number[]
  /** The page of every weekday, when it is the same. */
  readonly face?: string
  readonly day: PatternSides
  readonly week: PatternSides
  readonly month: PatternSides
  readonly year: PatternSides
  readonly book: PatternSides
}

export function cardPattern(summary: CompositionSummary, faces: ReturnType<typeof weekBaseFaces>): CardPattern {
  const face = faces.days[0]?.face
  const monday = summary.days.find(({ wd }) => wd === 1) ?? summary.days[0]
  const items = (list: readonly PatternItem[]) => list.map(({ k, n }) => (n === undefined ? { k } : { k, n }))
  const sides = (slot: PatternSides | undefined): PatternSides => ({
    before: items(slot?.before ?? []),
    after: items(slot?.after ?? []),
  })
  const { week, month, year, book } = summary.slots
  return {
    mode: summary.mode === 'perDay' || faces.mode === 'perDay' ? 'perDay' : 'same',
    hide: [...summary.hide],
    ...(face !== undefined && faces.days.every((day) => day.face === face) && { face }),
    day: sides(monday),
    week: sides(week),
    month: sides(month),
    year: sides(year),
    book: sides(book),
  }
}

function labelOf(kind: string): string {
  const id = shortKindNameId(kind)
  return id ? kindNames(id) : compositionLineText('insert')
}

export interface CompositionLine {
  readonly head: string
  readonly text: string
}

/** A line for each level that has pages of its own, and the names of all those pages. What the planner cannot show is not among them. */
export function cardCompositionText(
  pattern: CardPattern,
  hasEnd: boolean,
): { lines: CompositionLine[]; kinds: string[] } {
  const lines: CompositionLine[] = []
  const kinds = new Set<string>()
  const note = ({ k }: PatternItem) => {
    const label = labelOf(k)
    kinds.add(label)
    return label
  }
  const { before, after } = pattern.day
  const [first, last] = [before.map(note), after.map(note)]
  if (pattern.mode === 'perDay') lines.push({ head: compositionLineText('day'), text: compositionLineText('perDay') })
  else if (first.length || last.length || (pattern.face && pattern.face !== 'daily'))
    lines.push({
      head: compositionLineText('day'),
      text: [...first, pattern.face === 'diary' ? kindNames('diary') : labelOf(pattern.face ?? 'daily'), ...last].join(
        ' + ',
      ),
    })

  for (const level of ['week', 'month', 'year', 'book'] as const) {
    const say = (side: 'before' | 'after') =>
      (hasEnd || !comesWithEnd({ every: level, at: side }) ? pattern[level][side] : []).map((item) => {
        const label = note(item)
        return compositionLineText(side, {
          label: item.n === undefined ? label : compositionLineText('count', { label, n: item.n }),
        })
      })
    const text = [...say('before'), ...say('after')].join(' · ')
    if (text) lines.push({ head: compositionLineText(level), text })
  }

  if (pattern.hide.length) {
    const hide = pattern.hide.toSorted((a, b) => a - b)
    const names = hide.map((weekday) => weekdayShortNamesMondayFirst()[weekday - 1]).join(' · ')
    lines.push(
      hide.join() === '6,7'
        ? { head: compositionLineText('weekend'), text: compositionLineText('off', { names }) }
        : { head: compositionLineText('daysOff'), text: names },
    )
  }
  if (!lines.length) lines.push({ head: compositionLineText('layout'), text: compositionLineText('basic') })
  return { lines, kinds: [...kinds] }
}
