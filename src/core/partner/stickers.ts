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

interface Spot {
  readonly x: number
  readonly size: number
}

/** Below the last line and beside the corner that turns the page: there no sticker lies on words or takes the press for a line. */
const FOOT_Y = 1943
const [firstSpot, secondSpot]: [Spot, Spot] = [
  { x: 240, size: 52 },
  { x: 350, size: 52 },
]
/** The tickets are low, and have words. */
const [thirdSpot, fourthSpot]: [Spot, Spot] = [
  { x: 498, size: 88 },
  { x: 672, size: 88 },
]

/** A row's number is part of its stickers' ids: add at the end only. Of those for one spot a day gets the first. */
const PARTNER_STICKER_PLACEMENTS: readonly (readonly [Days, name: string, Spot, turned: number])[] = [
  [first, 'together', firstSpot, -4],
  [first, 'hello', secondSpot, 6],
  [quiz(QUIZ_TITLES.gichul10), 'gichul10', thirdSpot, -3],
  [quiz(QUIZ_TITLES.gichul20), 'gichul20', thirdSpot, -3],
  [quiz(QUIZ_TITLES.ox10), 'ox10', fourthSpot, 3],
  [quiz(QUIZ_TITLES.ox20), 'ox20', fourthSpot, 3],
  [quiz(QUIZ_TITLES.blank10), 'blank10', fourthSpot, 2],
  [quiz(QUIZ_TITLES.blank20), 'blank20', fourthSpot, 2],
  [eve, 'cheer', firstSpot, -5],
  [eve, 'fighting', secondSpot, 4],
  [exam, 'pass', firstSpot, -6],
  [exam, 'welldone', secondSpot, 5],
  [real, 'fighting', firstSpot, -4],
  [real, 'correct', secondSpot, 5],
  [review, 'review', firstSpot, 5],
  [turn(review, 2, 0), 'question', secondSpot, -6],
  [turn(review, 2, 1), 'question', secondSpot, 6],
  [lecture, 'studyhard', firstSpot, -5],
  [turn(lecture, 4, 0), 'fighting', secondSpot, -5],
  [turn(lecture, 4, 1), 'correct', secondSpot, 5],
  [turn(lecture, 4, 2), 'cheer', secondSpot, -4],
  [turn(lecture, 4, 3), 'welldone', secondSpot, 4],
  [empty, 'hello', firstSpot, -4],
]

const MOST_ON_FIRST_DAY = 3

export interface PlanSticker extends Spot {
  readonly day: DayKey
  readonly row: number
  readonly name: string
  readonly y: number
  readonly turned: number
}

export function planStickers(entries: readonly PartnerPlanDay[], plan: PartnerPlan): PlanSticker[] {
  const stuck = new Map<DayKey, PlanSticker[]>()
  for (const [row, [days, name, spot, turned]] of PARTNER_STICKER_PLACEMENTS.entries())
    for (const day of days(entries, plan)) {
      const others = stuck.get(day) ?? []
      const full = day === entries[0]?.date && others.length >= MOST_ON_FIRST_DAY
      if (!full && !others.some(({ x }) => x === spot.x))
        stuck.set(day, [...others, { day, row, name: `tovrelle/${name}`, ...spot, y: FOOT_Y, turned }])
    }
  return [...stuck.values()].flat()
}
