// Which pages are pictured for the widgets, most wanted first. Tomorrow's are made today: the app may not run at midnight.
import { clamp } from '../base/numbers.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { DailyPageGeometry, TIME_LOG_LAYOUT } from '../daily/layout.ts'
import { paletteColour } from '../page/colours.ts'
import { pagesAroundDay } from '../page-plan/sequence.ts'
import type { BookEntry, DayKey, PageKind, PlannerData } from '../records/types.ts'
import type { TimetableClock } from '../timetable/clock.ts'
import type { WidgetConfig } from './configs.ts'
import { widgetDailyFace, type WidgetLook, widgetPageFor } from './looks.ts'

const DAYS = 2
/** So many pages of a day can be leafed through on a widget. */
const SLOT_WINDOW = 8

/** Where a widget draws the time by itself, in the units of the page. */
export type NowLine = ReturnType<typeof nowLineOf>

export interface WidgetPageJob {
  readonly key: string
  readonly book: string
  /** The day that the widget asks for; `pos` is on the nearest that the planner has. */
  readonly calendarDay: DayKey
  readonly pos: { kind: PageKind; day: DayKey; week: DayKey; front: null; slot?: number }
  readonly choice: WidgetLook
  readonly face: string
  /** Of a daily page: its slot, that of the choice, and the range that is pictured. */
  readonly slots: { readonly slot: number; readonly base: number; readonly lo: number; readonly hi: number } | null
  readonly fallback: boolean
  readonly pads: boolean
  readonly nowLine: NowLine
  readonly accent: string
}

export interface WidgetPlanInput {
  /** Those that show this planner. */
  readonly configs: readonly WidgetConfig[]
  readonly book: BookEntry
  readonly data: PlannerData
  readonly today: DayKey
  readonly weekStart: WeekStartNumber
  readonly clock: TimetableClock
  /** Where the planner opens on a day. */
  pagesOn(day: DayKey): { readonly day: DayKey; readonly week: DayKey }
}

export function planWidgetPages(input: WidgetPlanInput): WidgetPageJob[] {
  const jobs = new Map<string, WidgetPageJob>()
  for (const config of input.configs.filter(({ kind }) => kind !== 'memo'))
    for (let ahead = 0; ahead < DAYS; ahead++)
      for (const job of jobsOfDay(config, addDaysToKey(input.today, ahead), input)) jobs.set(job.key, job)
  const weight = ({ slots, calendarDay }: WidgetPageJob) => {
    const away = slots ? Math.abs(slots.slot - slots.base) : 0
    return away && away + (calendarDay === input.today ? 1 : 100)
  }
  return [...jobs.values()].sort((one, other) => weight(one) - weight(other))
}

function jobsOfDay(config: WidgetConfig, calendarDay: DayKey, input: WidgetPlanInput): WidgetPageJob[] {
  const { data, weekStart, clock } = input
  const { choice, pads } = config
  const { day, week } = input.pagesOn(calendarDay)
  const book = input.book.id.toUpperCase()
  const key = `${book}_${calendarDay}_${choice}_${pads ? 'p' : 'n'}`
  const { accent } = paletteColour(data.days[day]?.theme ?? data.prefs.defaultTheme)
  const common = { book, calendarDay, choice, pads, accent }
  const pos = { day, week, front: null }
  if (choice === 'weekly' || choice === 'monthly')
    return [
      { ...common, key, pos: { ...pos, kind: choice }, face: choice, slots: null, fallback: false, nowLine: null },
    ]

  const pages = widgetDailyFace(data, pagesAroundDay(data, input.book, day, weekStart), day)
  const { slot: base, fallback } = widgetPageFor(pages, choice)
  const { lo, hi } = widgetSlotWindow(base, pages[0]!.slot, pages.at(-1)!.slot)
  return pages
    .filter(({ slot }) => (config.kind === 'time' ? slot === base : slot >= lo && slot <= hi))
    .map(({ slot, face }) => ({
      ...common,
      key: slot === base ? key : `${key}_s${slot - base}`,
      pos: { ...pos, kind: 'daily', ...(slot !== 0 && { slot }) },
      face,
      slots: { slot, base, lo, hi },
      fallback: fallback && slot === base,
      nowLine: nowLineOf(face, clock),
    }))
}

/** The chosen page is the fourth where there is room. */
export function widgetSlotWindow(base: number, lowest: number, highest: number): { lo: number; hi: number } {
  const lo = clamp(base - 3, lowest, Math.max(lowest, highest - SLOT_WINDOW + 1))
  return { lo, hi: Math.min(highest, lo + SLOT_WINDOW - 1) }
}

function nowLineOf(face: string, { shift, startHour }: TimetableClock) {
  const { slotsLeft: x, cell, gridTop: y, hourPitch: rowH, timeLeft, timeRight } = DailyPageGeometry
  const tint = { tintX: timeLeft, tintW: timeRight - timeLeft }
  if (face === 'daily') return { kind: 'timetable', dayStartHour: 6, shift, x, w: 6 * cell, y, rowH, ...tint } as const
  if (face !== 'tlog') return null
  const { x0, x1, y0, y1, hours } = TIME_LOG_LAYOUT.strip
  return { kind: 'strip', startHour, x: x0, y: y0, w: x1 - x0, h: y1 - y0, hoursX0: hours.x0 } as const
}
