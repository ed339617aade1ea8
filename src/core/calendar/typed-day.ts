// A day as a person types it, in either language: "2027-03-26", "0326", "26.3.", "26 March", "3월 26일". Every field that takes a day reads it here:
// the browser's own takes the numbers in the order of its language, which need not be the planner's.

import { pad4 } from '../base/text.ts'
import type { DayKey } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'
import { MONTHS_LONG, WEEKDAYS_LONG } from './date-texts.ts'
import { addDaysToKey, isDayKey } from './day-key.ts'
import { plainTimeText } from './typed-time.ts'

type Part = 'y' | 'm' | 'd'

/** How digits without anything between them fall apart. */
const RUNS: readonly RegExp[] = [
  /^(\d{4})(\d\d)(\d\d)$/,
  /^(\d\d)(\d\d)(\d{4})$/,
  /^(\d\d)(\d\d)(\d\d)$/,
  /^(\d\d)(\d\d)$/,
]

/** Words around a date that name no part of it. */
const BESIDE_DATE = /\([월화수목금토일]\)|[월화수목금토일]요일| [월화수목금토일]$|까지$|\b(?:of|the)\b/g

/** Days that have a name of their own, by how far they are from today. */
const NEAR_TODAY: readonly (readonly [name: RegExp, days: number])[] = [
  [/^(어제|yesterday)$/, -1],
  [/^(오늘|today)$/, 0],
  [/^(내일|tomorrow)$/, 1],
  [/^모레$/, 2],
]

/** Until 29 February is there again, at the end of a century too. */
const LEAP_YEARS = 8

const namedIn = (names: readonly string[], word: string): number =>
  word.length < 3 ? -1 : names.findIndex((name) => name.toLowerCase().startsWith(word))

/** One without its year is the next such day from that one on. What could be two days is none. */
export function parseDayText(
  typed: string,
  from: DayKey,
  today: DayKey,
  language: Language = currentLanguage(),
): DayKey | null {
  const words = plainTimeText(typed).replace(BESIDE_DATE, ' ')
  const near = NEAR_TODAY.find(([name]) => name.test(words.trim()))
  if (near) return addDaysToKey(today, near[1])
  const named = new Map<Part, string>()
  const take = (part: Part) => (_: string, number: string) => {
    named.set(part, number)
    return ' '
  }
  const rest = words
    .replace(/(\d+) ?년/, take('y'))
    .replace(/(\d+) ?월/, take('m'))
    .replace(/(\d+) ?(?:일|st|nd|rd|th)(?!\p{L})/u, take('d'))
    .replace(/[a-z]+/g, (word) => {
      const month = named.has('m') ? -1 : namedIn(MONTHS_LONG, word)
      if (month >= 0) named.set('m', `${month + 1}`)
      return month >= 0 || namedIn(WEEKDAYS_LONG, word) >= 0 ? ' ' : word
    })
  if (!/^[\d\s.,/-]*$/.test(rest)) return null
  const numbers = rest.match(/\d+/g) ?? []
  const runs = RUNS.map((run) => run.exec(rest.trim())?.slice(1)).filter((parts) => parts !== undefined)
  for (const each of [numbers, ...runs]) {
    const day = dayOf(each, named, from, usualOrder(each, language))
    if (day) return day
  }
  // There is no month 29. With a short year it could still be either end of the date.
  const isDayFirst = numbers.length < 3 || numbers.at(-1)!.length === 4
  return isDayFirst ? dayOf(numbers, named, from, ['d', 'm', 'y']) : null
}

function usualOrder(numbers: readonly string[], language: Language): readonly Part[] {
  const [first, last] = [numbers[0]?.length, numbers.at(-1)?.length]
  return first === 4 || (language === 'ko' && last !== 4) ? ['y', 'm', 'd'] : ['m', 'd', 'y']
}

function dayOf(
  numbers: readonly string[],
  named: ReadonlyMap<Part, string>,
  from: DayKey,
  order: readonly Part[],
): DayKey | null {
  const open = order.filter((part) => !named.has(part))
  const filled = open.length > numbers.length ? open.filter((part) => part !== 'y') : open
  if (filled.length !== numbers.length) return null
  const { y, m = '', d = '' } = Object.fromEntries([...named, ...filled.map((part, at) => [part, numbers[at]!])])
  const dayIn = (year: string) => `${year}-${m.padStart(2, '0')}-${d.padStart(2, '0')}`
  if (y === undefined) {
    const year = Number(from.slice(0, 4))
    const years = Array.from({ length: LEAP_YEARS + 1 }, (_, n) => pad4(year + n))
    return years.map(dayIn).find((key) => isDayKey(key) && key >= from) ?? null
  }
  // "26 Mar 27" may begin with its year.
  const isShort = y.length === 2 && (named.has('y') || !named.size)
  const key = dayIn(isShort ? `20${y}` : y)
  return isDayKey(key) ? key : null
}

export const dayFieldText = textTable({
  unread: ['날짜를 읽지 못했어요 (예: 2027. 3. 26.)', 'Couldn’t read that date (e.g. Mar 26, 2027)'],
  outside: ['여기서는 고를 수 없는 날이에요', 'That day can’t be chosen here'],
})
