/*
 * Checks the sentences about a planner's period: those for a given day in Korean and English, then
 * the Korean ones shown while the days are being chosen. The language is state that the module
 * keeps between tests, so it is set back after each one.
 */
import { afterEach, expect, test } from 'vitest'
import { plannerPeriodShort, plannerPeriodText } from './planner-period.ts'
import { setLanguage } from './translate.ts'

afterEach(() => setLanguage('ko'))

const planner = { start: '2026-03-02', end: '2026-03-31' }
/**
 * March 31 is 29 days after the start and reads as day 30. It is still inside the planner, since
 * only a `today` later than `end` ends it.
 */
const cases: [today: string, recordDays: number | null, korean: string, english: string][] = [
  ['2026-03-01', null, '1일 뒤에 시작해요', 'Starts in 1 day'],
  ['2026-03-31', 0, '오늘은 30일째 · 아직 기록이 없어요', 'Day 30 today · No records yet'],
  ['2026-04-01', 12, '끝난 플래너예요 · 기록한 날 12일', 'This planner has ended · 12 recorded days'],
]
for (const [today, recordDays, korean, english] of cases)
  test(`on ${today} a planner says "${korean}"`, () => {
    expect(plannerPeriodText(planner, recordDays, today)).toBe(korean)
    setLanguage('en')
    expect(plannerPeriodText(planner, recordDays, today)).toBe(english)
  })

test('the days that are being chosen are put into a sentence', () => {
  expect(plannerPeriodShort('2026-03-02', '2026-03-02')).toBe('2026. 3. 2.부터 2026. 3. 2.까지, 1일 동안만 넘어가요.')
  expect(plannerPeriodShort('2026-03-02', null)).toContain('종료일이 없으니')
  expect(plannerPeriodShort('2026-03-02', '2026-03-01')).toBe('시작일 이전으로는 넘어가지 않고, 종료일에서 멈춰요.')
  // A start that is no day gives no sentence at all.
  expect(plannerPeriodShort('', null)).toBe('')
})
