// Why "today" opens another day's page: told once in a window's life.
import { holidayText } from '../../core/calendar/holidays.ts'
import { isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { weekdayLongNames } from '../../core/calendar/date-texts.ts'
import { todayPage } from '../../core/page-plan/composition.ts'
import { effectiveHiddenWeekdays, holidayHidesDay } from '../../core/page-plan/hidden-days.ts'
import { extNamespace } from '../../core/records/ext-bag.ts'
import type { BookEntry, DayKey, PlannerData } from '../../core/records/types.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { plannerStore } from '../planner-store.ts'
import { todayKey } from './moves.ts'
import { activePlanner } from './nav-store.ts'

const text = textTable({
  weekend: ['주말을 끈 플래너라 월요일 장을 펼쳤어요.', 'Weekends are hidden, so Monday’s page is open.'],
  dayOff: ['쉬는 요일이라 {weekday} 장을 펼쳤어요.', 'Today is a day off, so {weekday}’s page is open.'],
})

/**
 * Lives with the module, so every caller in the window shares it.
 */
let told = false

/** Why this day is shown in place of today; null also when that was told before. */
export function firstTodayNotice(day: DayKey): string | null {
  const { data } = plannerStore.getState()
  const book = activePlanner()
  // These tests come first, so once a notice was told, or while the layout settings are empty,
  // today's page is not worked out at all.
  if (told || !book || !Object.keys(extNamespace(data, 'layout')).length) return null
  const notice = todayNoticeText(data, book, day, todayKey())
  // A null answer leaves the flag down, so a later call that has something to tell still can.
  told = notice !== null
  return notice
}

/** Null when the shown day needs no explanation. */
export function todayNoticeText(data: PlannerData, book: BookEntry, shown: DayKey, today: DayKey): string | null {
  const { page, notice } = todayPage(data, book, today)
  // With weekends off, Saturday 2026-03-07 leads to Monday the 9th; if the 10th is shown instead,
  // the person turned there and gets no reason.
  if (!notice || page !== shown) return null
  const list = effectiveHiddenWeekdays(data, book)
  // ISO weekdays run from 1 to 7, and the remainder turns Sunday's 7 into 0, the first name;
  // Thursday stays 4.
  const weekday = weekdayLongNames()[isoWeekdayOfKey(shown) % 7]!
  if (notice === 'todayWeekend') return text('weekend')
  // The holiday is given as the reason only if the weekday itself is not switched off too.
  return holidayHidesDay(today, list) && !list.includes(isoWeekdayOfKey(today))
    ? holidayText('todayHoliday', { weekday })
    : text('dayOff', { weekday })
}
