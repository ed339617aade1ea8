// A planner in which every day of many years was written on, and one week of each month holds every kind of record. It is the
// same at each run of a day.
import { isoWeekdayOfKey } from '../../src/core/calendar/day-key.ts'
import { formatDayKey } from '../../src/core/calendar/local-dates.ts'
import { emptyDay } from '../../src/core/records/day.ts'
import { emptyPlannerData, bookToText } from '../../src/core/records/planner.ts'
import type { BookEntry, DayKey, ExtRecord, Mark, PlannerData } from '../../src/core/records/types.ts'
import { withEveryKind } from '../every-kind.ts'

export interface FullPlanner {
  readonly years: number
  readonly entry: BookEntry
  readonly data: PlannerData
  /** The planner's file. */
  readonly text: string
  /** A day in the middle. A month to either side there are only daily pages: a row lays there what it measures. */
  readonly day: DayKey
}

const words =
  '수학 문제집 영어 단어 복습 발표 준비 회의 자료 정리 운동 독서 산책 장보기 전화 빨래 보고서 초안 교정 일기'.split(' ')
const dayMs = 86_400_000

/** So many days before and after the middle are the same ones in each planner: a fuller page takes longer whatever else it holds. */
const SAME_DAYS = 150

export function fullPlanner(years: number): FullPlanner {
  const { pick, phrase, writtenDay } = writer(years)
  const same = writer(0)
  const first = Date.UTC(2025, 0, 1)
  const count = Math.round(years * 365.25)
  const middle = Math.floor(count / 2)
  const keyOf = (index: number) => new Date(first + index * dayMs).toISOString().slice(0, 10)
  const data = emptyPlannerData()
  for (let index = 0; index < count; index++) {
    const key = keyOf(index)
    data.days[key] = Math.abs(index - middle) <= SAME_DAYS ? same.writtenDay() : writtenDay()
    if (new Date(first + index * dayMs).getUTCDay() === 1)
      data.weeks[key] = { goal: phrase(6), review: phrase(20), stars: pick(6) }
  }
  const entry: BookEntry = {
    id: `0B0E7C1A-0000-4000-8000-${String(years).padStart(12, '0')}`,
    name: `${years}`,
    start: `${keyOf(0)}T00:00:00Z`,
    created: `${keyOf(0)}T00:00:00Z`,
    cover: 0,
  }
  const dates = Object.keys(data.days)
  // The real program opens on today, where its rows expect daily pages too.
  const isMeasuredOn = (index: number) =>
    Math.abs(index - middle) <= 38 || Math.abs(index - (Date.now() - first) / dayMs) <= 21
  const weeks = dates.filter(
    (day, index) => /-(1[5-9]|2[01])$/.test(day) && isoWeekdayOfKey(day) === 1 && !isMeasuredOn(index),
  )
  const whole = withEveryKind(data, entry, dates, weeks)
  return { years, entry, data: whole, text: bookToText(whole), day: keyOf(middle) }
}

/** Writes the same for the same seed. */
function writer(seed: number) {
  const pick = numbersFrom(seed)
  const phrase = (most: number) => Array.from({ length: 1 + pick(most) }, () => words[pick(words.length)]).join(' ')
  const id = () =>
    `00000000-0000-4000-8000-${pick(2 ** 24)
      .toString(16)
      .padStart(6, '0')}${pick(2 ** 24)
      .toString(16)
      .padStart(6, '0')}`.toUpperCase()

  function writtenDay() {
    const day = emptyDay()
    day.tasks = Array.from({ length: 4 + pick(8) }, (_, row) => ({
      id: id(),
      text: phrase(6),
      mark: pick(5) as Mark,
      cat: pick(6),
      row,
    }))
    for (let block = 0; block < 6; block++) day.slots.fill(pick(6), block * 24, block * 24 + pick(24))
    day.comment = phrase(8)
    day.memos = day.memos.map(() => phrase(12))
    return day
  }

  return { pick, phrase, writtenDay }
}

/** Whole numbers below a limit, the same ones for the same seed. */
function numbersFrom(seed: number): (limit: number) => number {
  let state = seed + 1
  return (limit) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * limit)
  }
}

/**
 * For a program that opens on today, which comes after the shortest planner's end: the days around it are the same ones in each
 * planner, up to the end of their week. They have no memos: these would become links, by an edit, as their pages open.
 */
export function withSameDaysNow(data: PlannerData): PlannerData {
  const { writtenDay } = writer(0)
  const now = Array.from({ length: 20 }, (_, at) => formatDayKey(new Date(Date.now() + (at - 13) * dayMs)))
  const days = Object.fromEntries(now.map((day) => [day, { ...writtenDay(), memos: [] }]))
  return { ...data, days: { ...data.days, ...days } }
}

/** Six pinned pads, and one beside every day. */
export function withDeskPads(planner: FullPlanner): PlannerData {
  const data = withSameDaysNow(planner.data)
  const { days } = data
  const ext: Record<string, Record<string, ExtRecord>> = {}
  const stick = (id: string, day: string, at: string, dx: number, dy: number) => {
    const [ns, loc] = [`pad-${day.slice(0, 7)}`, { at, on: 'desk', side: 'l', dx, dy }]
    ;(ext[ns] ??= { ...data.ext[ns] })[id] = {
      loc,
      sz: 's',
      look: 'base/sky',
      text: '우유 사기',
      t: `${day}T09:00:00Z`,
    }
  }
  for (const day of Object.keys(days)) stick(`pad ${day}`, day, `d:${day}`, 30, 560)
  for (let n = 0; n < 6; n++) stick(`pin ${n}`, '2025-01-01', 'pin', 30 + (n % 3) * 120, 30 + Math.floor(n / 3) * 220)
  return { ...data, ext: { ...data.ext, ...ext } }
}
