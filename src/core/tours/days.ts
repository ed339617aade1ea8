// What both tours show of the sample planner, and the places on a day's page that they light up.
import { insetRect, rectXYWH } from '../base/rect.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import type { PlannerPeriod } from '../calendar/period.ts'
import { type WeekStart, weekKeyOf } from '../calendar/weeks.ts'
import { COMMENT_MENU_GEOMETRY, DailyPageGeometry as P } from '../daily/layout.ts'
import type { DayKey, PlannerData } from '../records/types.ts'

type Days = PlannerData['days']

/** The day itself or the last full one before it: on a day off there is next to nothing to point at. */
export function fullDayUntil(day: DayKey, start: DayKey, days: Days): DayKey {
  for (let at = day; at >= start; at = addDaysToKey(at, -1)) if (!days[at]?.dayOff) return at
  return day
}

/** A full day before its last, and its last whole week. */
export function sampleTourDays({ start, end }: PlannerPeriod, today: DayKey, weekStart: WeekStart, days: Days) {
  const last = end ?? today
  const later = (a: DayKey, b: DayKey) => (a > b ? a : b)
  const wholeWeek = addDaysToKey(weekKeyOf(addDaysToKey(last, 1), weekStart), -7)
  return {
    day: fullDayUntil(later(start, addDaysToKey(last, -1)), start, days),
    week: later(weekKeyOf(start, weekStart), wholeWeek),
    last,
  }
}

/** A hole takes in the printed word on the rule above its box, and leaves out the one below. */
const LIFT = 6
const between = (left: number, top: number, right: number, bottom: number) =>
  rectXYWH(left, top, right - left, bottom - top)
const tasksBottom = P.gridTop + P.tasksHeight

export const DAILY_TOUR_SPOTS = {
  date: insetRect(P.dateBox, -LIFT, 0, 30, 0),
  dday: insetRect(P.ddayBox, -LIFT, 0, 30, 0),
  comment: insetRect(P.commentBox, -LIFT, 0, 0, 0),
  commentMenu: COMMENT_MENU_GEOMETRY.area,
  total: insetRect(P.totalBox, -LIFT, 0, 0, 0),
  tasks: between(P.left, P.gridTop, P.boxMinX + P.boxSize + 8, tasksBottom),
  taskText: between(P.taskTextX - 8, P.gridTop, P.boxMinX - 6, tasksBottom),
  taskCategory: between(P.left, P.gridTop - LIFT, P.categoryX, tasksBottom),
  marks: between(P.boxMinX - 8, P.gridTop, P.boxMinX + P.boxSize + 8, tasksBottom),
  memo: between(P.left, P.memoTop - LIFT, P.leftEnd, P.memoTop + P.memoHeight),
  timetable: between(P.timeLeft, P.gridTop - LIFT, P.timeRight, P.gridBottom),
}
