// What is written by hand beside the figures of the statistics.
import { splitMinutes } from '../base/text.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import type { Pen } from '../pens/pens.ts'
import type { DayKey } from '../records/types.ts'
import { monthDaySlash } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'
import { translate } from '../texts/translate.ts'
import type { PlannerStats } from './compute.ts'
import type { StatsSectionId } from './layout.ts'

/**
 * Functions rather than strings, so that each text is translated when it is asked for. The
 * overview and the D-day section have no entry, and callers must expect undefined.
 */
export const sectionSubtitles: Readonly<Partial<Record<StatsSectionId, () => string>>> = {
  weeks: () => translate('주간 합계 · 누르면 그 주로'),
  highlighters: () => translate('이번 달 형광펜별'),
  timeOfDay: () => translate('지난 4주 · 자주 칠한 시간'),
  calendar: () => translate('누르면 그날로'),
  weekdays: () => translate('요일별 평균 · 지난 8주'),
  marks: () => translate('이번 달 할 일'),
}

/**
 * Both ends are included: a start of 9 March ends on 15 March.
 */
export const weekSpanText = (start: DayKey): string =>
  `${monthDaySlash(start)} – ${monthDaySlash(addDaysToKey(start, 6))}`

/** Under the six figures, in their order. */
export function overviewSubtitles(stats: PlannerStats): string[] {
  const { weeks, month, monthDays, marked, markCounts } = stats
  // `weeks` runs from oldest to newest, so the last entry is the current week and the one before
  // it is last week. Without minutes last week, only the dates are shown.
  const lastWeek = weeks.at(-2)!.minutes
  const [lh, lm] = splitMinutes(lastWeek)
  const span = weekSpanText(weeks.at(-1)!.start)
  return [
    lastWeek ? `${span} · ${translate('지난주 {lh}H{lm}M', { lh, lm })}` : span,
    translate('{month}월 1일부터', { month }),
    monthDays ? translate('기록한 {monthDays}일 평균', { monthDays }) : translate('기록한 날 평균'),
    translate('{month}월에 타임테이블을 칠한 날', { month }),
    streakText(stats),
    marked
      ? translate('표시한 할 일 {marked}개 중 ○ {done}개', { marked, done: markCounts[0]! })
      : translate('할 일에 ○△×→ 를 표시해요'),
  ]
}

/**
 * The order of the cases matters. An ended planner comes first, because nothing can be painted any
 * more; an unpainted day off comes before the zero streak, so that nobody is urged to paint on it.
 */
function streakText({ streak, streakIncludesToday, todayOff, hasEnded }: PlannerStats): string {
  if (hasEnded) return translate(streak ? '끝까지 이어서 기록' : '끝난 플래너예요')
  if (todayOff && !streakIncludesToday) return translate(streak ? '오늘은 DAY OFF · 이어서 기록' : '오늘은 DAY OFF')
  if (!streak) return translate('오늘 칠하면 1일째')
  return translate(streakIncludesToday ? '오늘까지 이어서 기록' : '어제까지 · 오늘도 칠해요')
}

/** Null while no task of the month is marked. */
export const donePercent = ({ markCounts, marked }: PlannerStats): number | null =>
  marked ? Math.round((markCounts[0]! / marked) * 100) : null

/**
 * A pen that is both earlier and retired is labelled as earlier.
 */
export function penChartName({ name, earlier, retired }: Pen): string {
  if (earlier) return translate('{name} (예전)', { name })
  return retired ? translate('{name} (지운 펜)', { name }) : name
}

/**
 * The `Again` forms serve the second hour of a range: Korean drops the half of the day there,
 * English repeats it.
 */
const hourText = textTable({
  midnight: ['자정', 'midnight'],
  noon: ['정오', 'noon'],
  am: ['오전 {h}시', '{h} AM'],
  pm: ['오후 {h}시', '{h} PM'],
  amAgain: ['{h}시', '{h} AM'],
  pmAgain: ['{h}시', '{h} PM'],
})

/** From a full hour of the clock to the next. Korean names the half of the day only once. */
export function hourRangeLabel(hour: number): string {
  const words = (at: number, again: '' | 'Again') => {
    // Hour 23 asks for 24 as its end, which is not 12 and so reads as midnight, like 0.
    if (at % 12 === 0) return hourText(at === 12 ? 'noon' : 'midnight')
    return hourText(`${at < 12 ? 'am' : 'pm'}${again}`, { h: at % 12 })
  }
  // The second hour can leave out its half of the day because the half only changes at 12 and 24,
  // which have words of their own: 9 gives "오전 9시 – 10시", 11 ends in "정오".
  return `${words(hour, '')} – ${words(hour + 1, 'Again')}`
}
