// What stands on the upright month, in its own units: title, days, the card of today and the plan.
import { memo, useMemo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { MONTHS_LONG, WEEKDAYS_UPPER } from '../../../core/calendar/date-texts.ts'
import { bridgeTipsForMonth } from '../../../core/calendar/leave-tips.ts'
import { starPath } from '../../../core/lettering/hand-shapes.ts'
import { monthPlanLayout } from '../../../core/month-plan/plan.ts'
import type { MonthFacts } from '../../../core/monthly/facts.ts'
import {
  MONTH_PAGE_LAYOUT,
  type MonthGrid,
  PHONE_MONTH_LAYOUT as L,
  type phoneMonthGridBox,
} from '../../../core/monthly/layout.ts'
import { hexWithAlpha, paletteColour, type PaletteColour, PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { translate } from '../../../core/texts/translate.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { HandText, MONTH_STAR_COLOURS, MonthDrawing, PlanTape, PrintText } from '../../../paper/monthly/art.tsx'
import { FirstTipChip } from '../../../paper/monthly/bridge-holidays.tsx'
import { CellPresses } from '../../../paper/monthly/cell-presses.tsx'
import { MonthEvents } from '../../../paper/monthly/events/lanes.tsx'
import { MonthPlanColumn } from '../../../paper/monthly/plan/column.tsx'
import { useHandMeasure } from '../../../paper/text/use-hand-measure.ts'
import { useBridgeHolidays } from '../../../store/device/options.ts'
import { flip } from '../../../store/nav/flip.ts'
import { goToday } from '../../../store/nav/open.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { CELL_WIDTH, TouchMonthCell } from './month-cell.tsx'
import { TodayCard } from './today-card.tsx'

interface MonthSheetProps {
  readonly facts: MonthFacts
  readonly box: ReturnType<typeof phoneMonthGridBox>
  readonly look: 'todo' | 'events'
}

/** Presses and events are those of the monthly page, with cells of this size and shifted to this grid. */
const shift = { x: L.grid.x - MONTH_PAGE_LAYOUT.grid.x, y: L.grid.top - MONTH_PAGE_LAYOUT.grid.y }
/**
 * Reckoned in the shifted box around the presses: `shift` is taken away here and added again
 * there, so the line ends up at x 60, y 282 of the sheet.
 */
const addLine = { box: rectXYWH(60 - shift.x, 282 - shift.y, 1157, 110), size: 52 }

/**
 * Later parts lie over earlier ones: the drawing of the days, then the buttons, the presses with
 * the events, the card and the plan. Everything is placed in units of the sheet; whoever shows it
 * does the scaling.
 */
export function MonthSheet({ facts, box, look }: MonthSheetProps) {
  const { grid, cells, ddays } = facts
  const colour = usePlannerStore((planner) => paletteColour(planner.data.prefs.defaultTheme))
  const bridges = useBridgeHolidays()
  // Only the first tip of the month is used. It is undefined when the option is off or the month
  // has none. Remembering it keeps the object the same, without which the memoised cells would be
  // drawn on each render.
  const tip = useMemo(() => (bridges ? bridgeTipsForMonth(grid.month)[0] : undefined), [bridges, grid.month])
  // Presses and events find their cells from `cw` and `ch`, so the grid of the facts is copied
  // with the size used here. The facts themselves stay untouched.
  const ownGrid = useMemo(() => ({ ...grid, cw: CELL_WIDTH, ch: L.grid.cellHeight }), [grid])
  // All but `planY` are constants of the layout, so that is the one thing to watch. The plan
  // begins at that height and keeps the same margin on both sides.
  const plan = useMemo(
    () => monthPlanLayout(L.plan.scale, L.plan.x, box.planY, L.width - 2 * L.plan.x, box.planY + L.plan.room),
    [box.planY],
  )
  // A grid also holds days of the neighbouring months, and today may be one of them. So finding it
  // is not enough for the card; `box` must have set a place aside as well.
  const today = cells.find((cell) => cell.today)
  return (
    <>
      <MonthDrawing>
        <Title grid={grid} colour={colour} />
        {cells.map((cell, index) => (
          <TouchMonthCell key={cell.key} {...{ cell, index, colour, bridges, tip }} withTasks={look === 'todo'} />
        ))}
        {tip && <FirstTipChip tip={tip} x={1233} y={166} size={24} />}
      </MonthDrawing>
      <TurnButtons tint={colour.tint} />
      <div style={{ position: 'absolute', left: shift.x, top: shift.y }}>
        <CellPresses facts={{ ...facts, grid: ownGrid }} look={look} accent={colour.accent} addLine={addLine} />
        {look === 'events' && <MonthEvents grid={ownGrid} filling={L.lanes} live />}
      </div>
      {today && box.todayCard && <TodayCard cell={today} y={box.todayCard.y} accent={colour.accent} />}
      <MonthPlanColumn month={grid.month} ddays={ddays} layout={plan} live />
    </>
  )
}

/**
 * Measures the name of the month, since all that stands to its right depends on how long it is.
 */
const Title = memo(function Title({ grid, colour }: { grid: MonthGrid; colour: PaletteColour }) {
  const { widthOf } = useHandMeasure()
  // '2025-03' gives the year '2025' and the number '03', which is printed with its zero; the name
  // is then taken from index 2. The empty defaults are there for the types.
  const [year = '', number = ''] = grid.month.split('-')
  const name = MONTHS_LONG[Number(number) - 1]!
  // After a short name the number keeps its fixed place; a long one pushes it to the right. The
  // year shares this x and the star follows 110 further on, so the three never drift apart.
  const x = Math.max(L.number.x, L.name.x + widthOf(name, L.name.size) + L.number.dx)
  return (
    <>
      <PlanTape {...L.tape} colour={colour.tint} />
      <HandText x={L.name.x} y={L.name.baseline} size={L.name.size} fill={PAPER_INK.print}>
        {name}
      </HandText>
      <PrintText
        text={number}
        x={x}
        baseline={L.number.baseline}
        size={L.number.size}
        tracking={3}
        fill={colour.accent}
      />
      <PrintText text={year} x={x} {...L.year} tracking={5} fill={PAPER_INK.soft} />
      <path d={starPath(x + 110, 84, 26)} fill={MONTH_STAR_COLOURS.star} />
      {grid.cells.slice(0, 7).map(({ weekday }, column) => (
        <PrintText
          key={weekday}
          text={WEEKDAYS_UPPER[weekday - 1]!}
          x={L.grid.x + CELL_WIDTH * (column + 0.5)}
          align={0.5}
          tracking={3}
          {...L.weekdays}
          fill={weekdayInk(weekday)}
        />
      ))}
      <path
        d={`M${L.grid.x} ${L.headRule.y}h${L.grid.width}`}
        stroke={PAPER_INK.print}
        strokeWidth={L.headRule.thickness}
      />
    </>
  )
})

/**
 * Real buttons above the drawing, so that they can be focused and read out. They stand 8 units
 * apart: 900 + 96 ends at 996 and the next begins at 1004, that one ends at 1122 and the last
 * begins at 1130. A wider one must push its neighbours.
 */
function TurnButtons({ tint }: { tint: string }) {
  const buttons = [
    {
      x: 900,
      width: 96,
      label: translate('이전 장'),
      face: <Icon name="chevronLeft" font={38} weight="bold" />,
      run: () => flip(-1),
    },
    { x: 1004, width: 118, label: translate('오늘'), face: 'TODAY', run: goToday },
    {
      x: 1130,
      width: 96,
      label: translate('다음 장'),
      face: <Icon name="chevronRight" font={38} weight="bold" />,
      run: () => flip(1),
    },
  ]
  // `x` serves as the key, so no two buttons may begin at the same place.
  return buttons.map(({ x, width, label, face, run }) => (
    <button
      key={x}
      type="button"
      className="qm-ui ph-monthly-button"
      aria-label={label}
      style={{ ...rectStyle(rectXYWH(x, 64, width, 96)), background: hexWithAlpha(tint, 0.55), color: PAPER_INK.print }}
      onClick={() => {
        hapticFeedback.tap()
        // Called with nothing, so that `goToday` does not get the click event as an argument.
        run()
      }}
    >
      {face}
    </button>
  ))
}
