// One month on its page: the title, a cell for each day, and the plan beside them.

import { memo } from 'react'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { monthPlanLayout } from '../../core/month-plan/plan.ts'
import { monthFacts, type MonthFacts } from '../../core/monthly/facts.ts'
import { monthText } from '../../core/monthly/texts.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { useBridgeHolidays } from '../../store/device/options.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { useToday } from '../../ui/state/today.ts'
import { usePaperView } from '../frame/page-context.ts'
import { MonthDrawing } from './art.tsx'
import { BridgeMarks, BridgeWash } from './bridge-holidays.tsx'
import { CellPresses } from './cell-presses.tsx'
import { MonthDayCell } from './day-cell.tsx'
import { MonthEvents } from './events/lanes.tsx'
import { MonthPlanColumn } from './plan/column.tsx'
import { MonthTitle } from './title.tsx'
import './monthly.css'

interface MonthlyPageProps {
  /**
   * A key such as 2026-03: the label takes the year from the first four characters and the month
   * from the sixth on, so the two digits and the dash have to stay.
   */
  readonly month: string
  /** What the cells show: the tasks and times of their days, or events. */
  readonly look: 'todo' | 'events'
  /**
   * Not enough by itself: the parts become live only if the paper view is in live mode too.
   */
  readonly interactive: boolean
}

/**
 * The layout takes no month, so one object made at load serves them all. Its identity never
 * changes, which lets the memoised plan column skip drawing when nothing else did.
 */
const MONTH_PLAN_LAYOUT = monthPlanLayout()

export const MonthlyPage = memo(function MonthlyPage({ month, look, interactive }: MonthlyPageProps) {
  const facts = useMonthFacts(month)
  const colour = usePlannerStore((planner) => paletteColour(planner.data.prefs.defaultTheme))
  const live = usePaperView().mode === 'live' && interactive
  // While this is on, the wash comes before the cells in the drawing and so lies under them, and
  // the marks come after and lie on top.
  const bridges = useBridgeHolidays()
  // This has to stay below the hooks: React needs the same hooks in the same order at every
  // drawing, with facts or without.
  if (!facts) return null
  const { grid, cells, ddays } = facts
  return (
    <div
      role="region"
      aria-label={monthText('page', { year: Number(month.slice(0, 4)), month: Number(month.slice(5)) })}
      data-month={month}
      data-month-look={look}
      style={{ position: 'absolute', inset: 0 }}
    >
      <Boundary name="month's title">
        <MonthTitle grid={grid} colour={colour} />
      </Boundary>
      <Boundary name="month's days">
        <MonthDrawing>
          {bridges && <BridgeWash grid={grid} />}
          {cells.map((cell, index) => (
            <MonthDayCell
              key={cell.key}
              grid={grid}
              index={index}
              cell={cell}
              tint={colour.tint}
              withTasks={look === 'todo'}
            />
          ))}
          {bridges && <BridgeMarks grid={grid} overLanes={look === 'events'} />}
        </MonthDrawing>
        {live && <CellPresses facts={facts} look={look} accent={colour.accent} />}
      </Boundary>
      <Boundary name="month's events">{look === 'events' && <MonthEvents grid={grid} live={live} />}</Boundary>
      <Boundary name="month's plan">
        <MonthPlanColumn month={month} ddays={ddays} layout={MONTH_PLAN_LAYOUT} live={live} />
      </Boundary>
    </div>
  )
})

/**
 * Gathers what the page draws from the planner's data, the week start, today and the active book.
 * A change in any of them, midnight included, gives new facts. With no active book the facts get
 * null, and the result itself can be null, which callers must handle.
 */
export function useMonthFacts(month: string): MonthFacts | null {
  const weekStart = weekStartNumber(useWeekStart())
  const today = useToday()
  return usePlannerStore((planner) => monthFacts(planner.data, month, weekStart, today, planner.activeBook() ?? null))
}
