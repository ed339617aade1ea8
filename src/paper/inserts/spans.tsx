// What the kinds share that show a week or a month.

import { useShallow } from 'zustand/react/shallow'
import { WEEKDAYS_UPPER } from '../../core/calendar/date-texts.ts'
import { weekDays } from '../../core/calendar/weeks.ts'
import { DAY_COLUMN } from '../../core/inserts/day-boxes.ts'
import { monthOfInsertAnchor, weekOfInsertAnchor } from '../../core/inserts/shown.ts'
import { monthGrid, type MonthGrid } from '../../core/monthly/layout.ts'
import { isDayHidden } from '../../core/page-plan/hidden-days.ts'
import { weekdayInk } from '../../core/page/colours.ts'
import { INSERT_PAGE_METRICS as M } from '../../core/page/regions.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import type { Ruler } from './ruler.ts'
import { InsertLabel } from './ruling.tsx'
import type { InsertPaper, ShownInsert } from './shown-insert.ts'

/** The Monday that the week's record is kept under, and its days from the first. */
export function weekOfInsert({ entry, day, weekStart }: InsertPaper): { week: DayKey; days: DayKey[] } {
  const week = weekOfInsertAnchor(entry.at, day, weekStart)
  return { week, days: weekDays(week, weekStart) }
}

export function monthOfInsert({ entry, day, weekStart }: InsertPaper): MonthGrid {
  return monthGrid(monthOfInsertAnchor(entry.at, day), weekStart)!
}

/** For each day, whether it has no page of its own. */
export const useHiddenDays = (days: readonly DayKey[]): readonly boolean[] =>
  usePlannerStore(useShallow((planner) => days.map((day) => isDayHidden(planner.data, day, planner.activeBook()))))

/** A month's weeks between two heavy rules, under the names of the weekdays. */
export function ruleCalendar(ruler: Ruler, { rows, cells }: MonthGrid, top: number, bottom: number): void {
  for (const [column, { weekday }] of cells.slice(0, 7).entries()) {
    const x = M.left + DAY_COLUMN * column
    const head = { size: 18, weight: 600, fill: weekdayInk(weekday), align: 0.5 }
    ruler.label(WEEKDAYS_UPPER[weekday - 1]!, x + DAY_COLUMN / 2, top - 14, head)
    if (column) ruler.down('hair', x, top, bottom)
  }
  for (let row = 0; row <= rows; row++) ruler.across(row % rows ? 'hair' : 'heavy', top + ((bottom - top) * row) / rows)
}

/** "2026. 03", large and in the page's colour. Goes into a `PageDrawing`. */
export const MonthHeading = ({ month, page }: { month: string; page: ShownInsert }) => (
  <InsertLabel text={month.replace('-', '. ')} x={M.left} baseline={178} size={58} weight={600} fill={page.accent} />
)
