// What a planner's first and last day mean, in a sentence.
import { civilOfKey, dayIndexOf } from '../calendar/day-key.ts'
import { formatYmd } from '../calendar/date-texts.ts'
import { type PeriodSource, periodOf } from '../calendar/period.ts'
import type { DayKey } from '../records/types.ts'
import { translate, translateInContext } from './translate.ts'

/** How far a planner has come. `recordDays` counts the days written on; null leaves them out. */
export function plannerPeriodText(entry: PeriodSource, recordDays: number | null, today: DayKey): string {
  const { start, end } = periodOf(entry)
  const days = dayIndexOf(today)! - dayIndexOf(start)!
  const parts = [
    days < 0
      ? translate('{daysBetween}일 뒤에 시작해요', { daysBetween: -days })
      : end !== undefined && today > end
        ? translate('끝난 플래너예요')
        : translate('오늘은 {0}일째', { 0: days + 1 }),
  ]
  if (end === undefined) parts.push(translate('종료일 없음 — 계속 넘어가요'))
  if (recordDays === 0) parts.push(translate('아직 기록이 없어요'))
  else if (recordDays !== null) parts.push(translate('기록한 날 {recordDays}일', { recordDays }))
  return parts.join(' · ')
}

/** Where the pages of a planner begin and stop, while its days are being chosen. */
export function plannerPeriodShort(start: DayKey, end: DayKey | null): string {
  const first = civilOfKey(start)
  if (!first) return ''
  const shortDate = formatYmd(...first)
  if (end === null)
    return translate('{shortDate} 이전으로는 넘어가지 않아요. 종료일이 없으니 앞으로는 끝없이 계속 넘어가요.', {
      shortDate,
    })
  const last = civilOfKey(end)
  if (!last || end < start) return translate('시작일 이전으로는 넘어가지 않고, 종료일에서 멈춰요.')
  const days = dayIndexOf(end)! - dayIndexOf(start)! + 1
  return translate('{shortDate}부터 {shortDate2}까지, {0}일 동안만 넘어가요.', {
    shortDate,
    shortDate2: formatYmd(...last),
    0: days,
  })
}

/** "2026. 3. 1. – 2026. 12. 31.", or open at its end. */
export function plannerPeriodLabel(entry: PeriodSource): string {
  const { start, end } = periodOf(entry)
  const words = (day: DayKey) => formatYmd(...civilOfKey(day)!)
  return `${words(start)} – ${end === undefined ? translateInContext('period', '계속') : words(end)}`
}

/** The same with the number of its days, where it has an end. */
export function plannerPeriodWithDays(entry: PeriodSource): string {
  const { start, end } = periodOf(entry)
  const periodText = plannerPeriodLabel(entry)
  if (end === undefined) return periodText
  return translate('{periodText} · {n}일', { periodText, n: dayIndexOf(end)! - dayIndexOf(start)! + 1 })
}
