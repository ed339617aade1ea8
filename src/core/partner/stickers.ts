// Which of the partner's stickers a plan's days get, and where.
import { addDaysToKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import { daysBeforeExam } from './pack.ts'
import type { PartnerPlan, PartnerPlanDay } from './plan.ts'
import { QUIZ_TITLES, SAYS } from './study-words.ts'

/** The entries from the start to the exam, one for each date, in order. */
type Days = (entries: readonly PartnerPlanDay[], plan: PartnerPlan) => DayKey[]

const has = (day: PartnerPlanDay, kind: string) => day.items.some(({ type }) => type === kind)
const isMockExam = ({ theme = '' }: PartnerPlanDay) => SAYS.mockExam.test(theme)

const studied =
  (fits: (day: PartnerPlanDay) => boolean): Days =>
  (entries, { examDate }) =>
    entries.filter((day) => day.date < examDate && fits(day)).map(({ date }) => date)

const first: Days = (entries) => entries.slice(0, 1).map(({ date }) => date)
const exam: Days = (_, { examDate }) => [examDate]
const eve: Days = (_, { startDate, examDate }) => (startDate < examDate ? [addDaysToKey(examDate, -1)] : [])
const empty: Days = (entries, plan) =>
  daysBeforeExam(plan).filter((day) => !entries.some(({ date, items }) => date === day && items.length))
const lecture = studied((day) => has(day, 'lecture'))
const real = studied(isMockExam)
const review = studied(
  (day) => !has(day, 'lecture') && !isMockExam(day) && (has(day, 'review') || SAYS.review.test(day.theme ?? '')),
)
const quiz = (start: string) =>
  studied(({ items }) => items.some(({ type, title }) => type === 'quiz' && title.normalize('NFC').startsWith(start)))
/** Of each so many of these days, one. */
const turn =
  (days: Days, each: number, which: number): Days =>
  (entries, plan) =>
    days(entries, plan).filter((_, at) => at % each === which)

/** A row's number is part of its stickers' ids: add at the end only. */
const PARTNER_STICKER_PLACEMENTS: readonly (readonly [
  Days,
  name: string,
  x: number,
  y: number,
  size: number,
  turned: number,
])[] = [
  [first, 'together', 165, 1310, 110, -4],
  [first, 'hello', 375, 1310, 100, 6],
  [quiz(QUIZ_TITLES.gichul10), 'gichul10', 150, 1066, 88, -3],
  [quiz(QUIZ_TITLES.gichul20), 'gichul20', 150, 1066, 88, -3],
  [quiz(QUIZ_TITLES.ox10), 'ox10', 355, 1066, 88, 3],
  [quiz(QUIZ_TITLES.ox20), 'ox20', 355, 1066, 88, 3],
  [quiz(QUIZ_TITLES.blank10), 'blank10', 355, 1066, 88, 2],
  [quiz(QUIZ_TITLES.blank20), 'blank20', 355, 1066, 88, 2],
  [eve, 'cheer', 165, 1310, 110, -5],
  [eve, 'fighting', 375, 1310, 105, 4],
  [exam, 'pass', 165, 1310, 110, -6],
  [exam, 'welldone', 375, 1310, 110, 5],
  [real, 'fighting', 165, 1310, 110, -4],
  [real, 'correct', 375, 1310, 110, 5],
  [review, 'review', 165, 1310, 110, 5],
  [turn(review, 2, 0), 'question', 375, 1310, 105, -6],
  [turn(review, 2, 1), 'question', 380, 1350, 100, 6],
  [lecture, 'studyhard', 165, 1310, 105, -5],
  [turn(lecture, 4, 0), 'fighting', 375, 1310, 105, -5],
  [turn(lecture, 4, 1), 'correct', 375, 1310, 105, 5],
  [turn(lecture, 4, 2), 'cheer', 375, 1310, 105, -4],
  [turn(lecture, 4, 3), 'welldone', 375, 1310, 105, 4],
  [empty, 'hello', 165, 1310, 110, -4],
]

const STICKER_WIDTH = 180
const ROWS = { top: 444.5, pitch: 76.12, right: 1040, margin: 8 }
const LEAST_APART = 120
const MOST_ON_FIRST_DAY = 3

/** Where a day's tasks end. */
export const belowTasks = (tasks: number): number => ROWS.top + tasks * ROWS.pitch + ROWS.margin

export interface PlanSticker {
  readonly day: DayKey
  readonly row: number
  readonly name: string
  readonly x: number
  readonly y: number
  readonly size: number
  readonly turned: number
}

/** None lies on another, or on a task. */
export function planStickers(entries: readonly PartnerPlanDay[], plan: PartnerPlan): PlanSticker[] {
  const stuck = new Map<DayKey, PlanSticker[]>()
  for (const [row, [days, name, x, y, size, turned]] of PARTNER_STICKER_PLACEMENTS.entries())
    for (const day of days(entries, plan)) {
      const others = stuck.get(day) ?? []
      const crowded =
        others.some((other) => Math.abs(other.x - x) < LEAST_APART && Math.abs(other.y - y) < LEAST_APART) ||
        (day === entries[0]?.date && others.length >= MOST_ON_FIRST_DAY)
      const tasks = entries.find(({ date }) => date === day)?.items.length ?? 0
      const half = Math.round((STICKER_WIDTH * size) / 100) / 2
      const covers = tasks > 0 && x - half < ROWS.right && y + half > ROWS.top && y - half < belowTasks(tasks)
      if (!crowded && !covers) stuck.set(day, [...others, { day, row, name: `tovrelle/${name}`, x, y, size, turned }])
    }
  return [...stuck.values()].flat()
}
