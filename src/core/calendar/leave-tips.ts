// Long weekends: how a few days of leave between public holidays give many days off in a row.

import type { DayKey } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'
import { dayIndexOf, dayKeyOfIndex, isoWeekdayOfIndex } from './day-key.ts'
import { HOLIDAYS } from './holiday-table.ts'
import { holidayOn, isOffDay } from './holidays.ts'

/**
 * Finds stretches where up to three days of leave join blocks of days off, and words them as tips.
 * `allRuns` groups the days of the table's years into blocks and connects neighbouring ones,
 * `runOf` drops those that give too little, and `bridgeTipsForMonth` picks up to two for a month.
 * The runs are worked out on the first request and then shared by later ones. The text functions
 * take a finished run and only put it into words.
 */
export interface BridgeHolidayRun {
  readonly from: DayKey
  readonly to: DayKey
  readonly days: number
  readonly leave: number
  readonly leaveDays: readonly DayKey[]
  /** Korean names, each once; substitutes are left out. */
  readonly holidays: readonly string[]
}

const MAX_LEAVE = 3

/**
 * Kept for good once filled, which holds because the holiday table does not change while the
 * program runs.
 */
let runs: readonly BridgeHolidayRun[] | null = null

/** At most two: the one that gives the most for a day of leave, then a longer one or another that does not overlap it. */
export function bridgeTipsForMonth(month: string): readonly BridgeHolidayRun[] {
  runs ??= allRuns()
  // A run belongs to the months of its leave days, not of its ends, so one with leave in two
  // months is offered in both.
  const inMonth = runs.filter((run) => run.leaveDays.some((day) => day.startsWith(month))).toSorted(byWorth)
  const [best] = inMonth
  if (!best) return []
  // On equal length the earlier one in order of worth stays.
  const longest = inMonth.reduce((long, run) => (run.days > long.days ? run : long))
  // If nothing is longer than the best, the next in worth that shares no day with it is taken.
  // Keys are zero-padded, so comparing them as text follows the calendar.
  const second = longest.days > best.days ? longest : inMonth.find((run) => run.from > best.to || run.to < best.from)
  return second ? [best, second] : [best]
}

function byWorth(a: BridgeHolidayRun, b: BridgeHolidayRun): number {
  // Compares days per leave day without dividing: 9 days for 2 against 4 for 1 gives 4 × 2 − 9 × 1
  // = −1, so the 9 days come first. Ties go to the longer run, then to the earlier.
  return b.days * a.leave - a.days * b.leave || b.days - a.days || (a.from < b.from ? -1 : 1)
}

/** Runs begin and end with a whole block of days off; every working day between is a day of leave. */
function allRuns(): BridgeHolidayRun[] {
  const first = dayIndexOf(`${HOLIDAYS[0]!.day.slice(0, 4)}-01-01`)!
  const last = dayIndexOf(`${HOLIDAYS.at(-1)!.day.slice(0, 4)}-12-31`)!
  const blocks: { from: number; to: number }[] = []
  for (let index = first; index <= last; index++) {
    if (!isOffDay(dayKeyOfIndex(index))) continue
    const block = blocks.at(-1)
    // A day off right after the last block lengthens it; with no block yet, the comparison fails
    // and the first is opened.
    if (block?.to === index - 1) block.to = index
    else blocks.push({ from: index, to: index })
  }
  return blocks.flatMap((start, i) => {
    const found: BridgeHolidayRun[] = []
    const leaveDays: DayKey[] = []
    for (let next = i + 1; next < blocks.length; next++) {
      // Adds only the gap before the next block, as earlier gaps are in the list already. From
      // 14–18 to 21–22 February that is the 19th and 20th.
      for (let day = blocks[next - 1]!.to + 1; day < blocks[next]!.from; day++) leaveDays.push(dayKeyOfIndex(day))
      // The list only grows, so no later block can fit once it is too long.
      if (leaveDays.length > MAX_LEAVE) break
      // The run gets its own copy, because `leaveDays` goes on growing in the next round.
      const run = runOf(start.from, blocks[next]!.to, [...leaveDays])
      if (run) found.push(run)
    }
    return found
  })
}

function runOf(from: number, to: number, leaveDays: readonly DayKey[]): BridgeHolidayRun | null {
  const days = to - from + 1
  const leave = leaveDays.length
  const holidays = Array.from({ length: days }, (_, i) => from + i).flatMap((index) => {
    const holiday = holidayOn(dayKeyOfIndex(index))
    return holiday ? [{ holiday, onWeekday: isoWeekdayOfIndex(index) <= 5 }] : []
  })
  // The days off must outnumber the leave by at least two: 2 days of leave need a run of 6. A
  // holiday on a weekend does not qualify a run, but a substitute on a weekday does.
  if (days < 2 * leave + 2 || !holidays.some(({ onWeekday }) => onWeekday)) return null
  const names = holidays.filter(({ holiday }) => !holiday.substitute).map(({ holiday }) => holiday.ko)
  return {
    from: dayKeyOfIndex(from),
    to: dayKeyOfIndex(to),
    days,
    leave,
    leaveDays,
    holidays: [...new Set(names)],
  }
}

/**
 * The words in braces must match the members of `valuesOf`, with `holidays` added for `a11y`. The
 * years in `note` are plain text and have to be kept in step with the holiday table.
 */
export const bridgeTipCopy = textTable({
  title: ['징검다리 휴일 추천', 'Bridge-holiday tips'],
  row: ['월간 장에 휴가 추천 보이기', 'Show leave tips on monthly pages'],
  note: [
    '한국 공휴일 (2026–2027, 대체공휴일 포함) 사이에 연차를 며칠 쓰면 며칠 이어서 쉬는지 월간 장 위에 작게 보여 줘요. 이 기기에서만 보이고 플래너에는 적지 않아요.',
    'Shows, small on the monthly page, how many days in a row you get off by taking a few days of leave between Korean public holidays (2026–2027, substitute holidays included). Only on this device; nothing is written into the planner.',
  ],
  leaveTag: ['연차', 'Leave'],
  chip: ['{range} · 연차 {leave}일 → {days}일 쉬어요', '{range} · {leave} day{leave|s} off → {days} days'],
  a11y: [
    '휴가 추천: {range}, 연차 {leave}일 쓰면 {days}일 쉬어요 ({holidays})',
    'Leave tip: {range}, take {leave} day{leave|s} off for {days} days off ({holidays})',
  ],
})

function valuesOf(run: BridgeHolidayRun) {
  // `Number` drops the leading zeros: "2026-03-02" becomes "3.2".
  const short = (day: DayKey) => `${Number(day.slice(5, 7))}.${Number(day.slice(8))}`
  return { range: `${short(run.from)}–${short(run.to)}`, leave: run.leave, days: run.days }
}

export function bridgeTipText(run: BridgeHolidayRun, language: Language = currentLanguage()): string {
  return bridgeTipCopy.in(language, 'chip', valuesOf(run))
}

export function bridgeTipA11y(run: BridgeHolidayRun, language: Language = currentLanguage()): string {
  // A run holds Korean names only, so English is looked up through them. The names come from the
  // same table, so each one is found.
  const english = new Map(HOLIDAYS.map((holiday) => [holiday.ko, holiday.en]))
  const names = run.holidays.map((name) => (language === 'ko' ? name : english.get(name)!))
  return bridgeTipCopy.in(language, 'a11y', { ...valuesOf(run), holidays: names.join(', ') })
}
