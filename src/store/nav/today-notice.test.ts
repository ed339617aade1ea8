/*
 * Checks the wording that explains a replaced today, one test per table row. A row gives the days
 * that are off, today and the day shown, and expects one sentence or null. The last two rows hold
 * the silent cases: today has its own page, or the shown day is not today's replacement.
 */
import { expect, test } from 'vitest'
import { stampOfDay } from '../../core/calendar/local-dates.ts'
import { newPlannerData } from '../../core/records/planner.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { bookEntry } from '../testing.ts'
import { todayNoticeText } from './today-notice.ts'

/**
 * Starts before every date in the table, so no row falls ahead of the planner's first day.
 */
const book = bookEntry(1, { start: stampOfDay('2026-01-01') })

// oxfmt-ignore
const cases: [name: string, off: ExtRecord, today: string, shown: string, notice: string | null][] = [
  ['a weekend', { hide: [6, 7] }, '2026-03-07', '2026-03-09', '주말을 끈 플래너라 월요일 장을 펼쳤어요.'],
  ['another day off', { hide: [3] }, '2026-03-04', '2026-03-05', '쉬는 요일이라 목요일 장을 펼쳤어요.'],
  ['a holiday', { holidays: true }, '2026-05-05', '2026-05-06', '공휴일이라 수요일 장을 펼쳤어요.'],
  ['a day that has its page', { hide: [6, 7] }, '2026-03-04', '2026-03-04', null],
  ['a turn to some other day', { hide: [6, 7] }, '2026-03-07', '2026-03-10', null],
]
for (const [name, weekend, today, shown, notice] of cases)
  test(`why today's page is another one, on ${name}`, () =>
    expect(todayNoticeText({ ...newPlannerData(), ext: { layout: { weekend } } }, book, shown, today)).toBe(notice))
