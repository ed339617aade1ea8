// The date on a page, as the button that opens its menu. Every page has one; what the menu says is only needed once it opens.
import { weekdayLongNames } from '../calendar/date-texts.ts'
import { civilOfKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'

export const pageDateText = textTable(
  {
    dateHelp: ['이 장 — 옮기기 · 생략하기 · 속지 바꾸기', 'This page — move, skip, change type'],
    name: ['{date}, 이 장 — 옮기기 · 생략하기 · 속지 바꾸기', '{date}, this page — move, skip, change type'],
  },
  { strict: 'pageDateText' },
)

const longDays = textTable({
  day: ['{m}월 {d}일 {wd}', '{wd}, {m|month} {d}'],
  dayInYear: ['{y}년 {m}월 {d}일 {wd}', '{wd}, {m|month} {d}, {y}'],
})

/** "3월 5일 목요일" or "Thursday, March 5". */
export function dayLabelWithWeekday(day: DayKey, form: 'day' | 'dayInYear' = 'day'): string {
  const [y = 0, m = 1, d = 1] = civilOfKey(day) ?? []
  const values = { y, m, d, wd: weekdayLongNames()[isoWeekdayOfKey(day) % 7] ?? '' }
  return longDays(form, values)
}
