// How a day without a daily page is marked in weeks and calendars, and how it is written on all the same.

import { isoWeekdayOfKey } from '../calendar/day-key.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { holidayText } from '../calendar/holidays.ts'
import { produce } from '../base/produce.ts'
import { extNamespace, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import {
  hiddenByWeekendRule,
  hiddenWeekdays,
  holidayHidesDay,
  isDayForcedShown,
  isSkipped,
  keepsPage,
  setDayShownIn,
} from './hidden-days.ts'
import { LAYOUT } from './rules.ts'

/**
 * The two menu texts are the same for every reason; the other four change with why the day is off.
 */
export interface HiddenDayTags {
  readonly tag: string
  readonly writeThisDay: string
  readonly hideThisDay: string
  /** For a mouse and for touch. */
  readonly hint: string
  readonly touchHint: string
  readonly calendarHelp: string
}

/**
 * Each row holds Korean, then English. The weekend and dayOff rows need the same suffixes, because
 * hiddenDayTags builds their keys from the reason.
 */
const text = textTable({
  writeThisDay: ['이 날 쓰기', 'Use This Day'],
  hideThisDay: ['이 날 다시 끄기', 'Hide This Day Again'],
  weekend: ['주말', 'WEEKEND'],
  'weekend.hint': [
    '주말이라 숨은 날이에요 — 오른쪽 클릭으로 이 날 쓰기',
    'Hidden because it’s a weekend — right-click to use this day',
  ],
  'weekend.touchHint': [
    '주말이라 숨은 날이에요 — 길게 눌러 이 날 쓰기',
    'Hidden because it’s a weekend — long-press to use this day',
  ],
  'weekend.calendarHelp': ['주말이라 숨은 날', 'Hidden on a weekend'],
  dayOff: ['쉬는 요일', 'OFF DAY'],
  'dayOff.hint': [
    '쉬는 요일이라 숨은 날이에요 — 오른쪽 클릭으로 이 날 쓰기',
    'Hidden because it’s a day off — right-click to use this day',
  ],
  'dayOff.touchHint': [
    '쉬는 요일이라 숨은 날이에요 — 길게 눌러 이 날 쓰기',
    'Hidden because it’s a day off — long-press to use this day',
  ],
  'dayOff.calendarHelp': ['쉬는 요일이라 숨은 날', 'Hidden on a day off'],
})

/**
 * Words the reason without testing whether the day is hidden; hiddenDayState answers that.
 */
export function hiddenDayTags(data: HasExt, day: DayKey): HiddenDayTags {
  const menu = { writeThisDay: text('writeThisDay'), hideThisDay: text('hideThisDay') }
  // The holiday texts apply only when the weekday is not off as well: with the list [6, 7, 8], a
  // holiday on a Saturday is tagged as a weekend.
  if (holidayHidesDay(day, hiddenWeekdays(data)))
    return {
      tag: holidayText('tag'),
      ...menu,
      hint: holidayText('hint.click'),
      touchHint: holidayText('hint.touch'),
      calendarHelp: holidayText('calendarHelp'),
    }
  const why = isoWeekdayOfKey(day) > 5 ? 'weekend' : 'dayOff'
  return {
    tag: text(why),
    ...menu,
    hint: text(`${why}.hint`),
    touchHint: text(`${why}.touchHint`),
    calendarHelp: text(`${why}.calendarHelp`),
  }
}

/** "off": hidden, and can be written on; "kept": shown because its owner asked for it; "no": neither. */
export function hiddenDayState(data: PlannerData, day: DayKey, period: PeriodSource | null): 'no' | 'off' | 'kept' {
  if (!Object.keys(extNamespace(data, LAYOUT)).length || isSkipped(data, day) || !bookHasDay(period, day)) return 'no'
  // Writing keeps the page whatever the rule says, so a written day is neither off nor kept, even
  // with a shown record.
  if (keepsPage(data, day)) return 'no'
  if (hiddenByWeekendRule(data, day, period)) return 'off'
  if (!isDayForcedShown(data, day)) return 'no'
  // The rule passes over a day with a shown record, so it is asked again without one. This also
  // renews the effective list: in an unwritten planner of one Saturday and Sunday, both off,
  // dropping Saturday's record leaves no day, so the list empties and the answer is 'no'.
  const without = produce(data, (draft) => setDayShownIn(draft, day, false))
  return hiddenByWeekendRule(without, day, period) ? 'kept' : 'no'
}
