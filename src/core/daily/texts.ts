// Texts of the daily page.

import { isoWeekdayOfKey } from '../calendar/day-key.ts'
import { weekdayLongNames } from '../calendar/date-texts.ts'
import type { DailyFace } from './layout.ts'
import type { DayKey } from '../records/types.ts'
import { dayLabel } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'

/** The tags above the date. */
export const headerTagText = textTable({
  weekend: ['주말', 'WEEKEND'],
  offDay: ['쉬는 요일', 'OFF DAY'],
  holiday: ['공휴일', 'HOLIDAY'],
  kept: ['이 날의 다른 장', 'Also on this day'],
  keptHelp: [
    '속지를 바꾸기 전에 적은 장이에요. 지워지지 않아요.',
    'Written before the page type changed. It isn’t deleted.',
  ],
})

const faceText = textTable({
  tasks: ['체크리스트, {date} {weekday}', 'Checklist, {weekday}, {date}'],
  tlog: ['타임로그 플래너, {date} {weekday}', 'Time Log Planner, {weekday}, {date}'],
})

/** What a page is called whose form is not the usual one. */
export function dailyFaceLabel(face: DailyFace, day: DayKey): string | undefined {
  if (face === 'daily') return undefined
  return faceText(face, { date: dayLabel(day), weekday: weekdayLongNames()[isoWeekdayOfKey(day) % 7]! })
}
