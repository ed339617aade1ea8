// The planner that trial PDFs are made of.
import { randomUuid } from '../../core/base/ids.ts'
import { addDays, dayStartIso, parseDayKey, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { startOfWeek } from '../../core/calendar/weeks.ts'
import { printText } from '../../core/print/texts.ts'
import type { BookEntry, DayKey, PlannerData } from '../../core/records/types.ts'
import { makeSampleWeeks } from '../../core/samples/sample-weeks.ts'
import { weekStart } from '../../store/device/week-start.ts'

/**
 * The start lies 42 days before the first day of the week that holds `today`: with weeks from
 * Monday and a Wednesday given, that is the Monday six weeks before this week's.
 */
export function sampleBook(today: DayKey): { book: BookEntry; data: PlannerData } {
  // A key that cannot be parsed falls back to the present moment, for the start and the sample
  // weeks alike.
  const date = parseDayKey(today) ?? new Date()
  const start = dayStartIso(addDays(startOfWeek(date, weekStart()), -42))
  const book = { id: randomUuid(), name: printText('demoPlanner'), start, cover: 0, created: toIsoSeconds(new Date()) }
  return { book, data: makeSampleWeeks(date) }
}
