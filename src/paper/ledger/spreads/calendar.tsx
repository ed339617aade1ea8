// The first page of a month in the ledger look: five figures above a calendar, with a sum beside each week.
import { rectXYWH } from '../../../core/base/rect.ts'
import { WEEKDAYS_UPPER } from '../../../core/calendar/date-texts.ts'
import { weekStartNumber } from '../../../core/calendar/weeks.ts'
import { LEDGER_MONTH_GRID, ledgerMonthCell } from '../../../core/ledger/layout.ts'
import { shortAmount, signAmount } from '../../../core/ledger/money.ts'
import { ledgerPeriodSummary } from '../../../core/ledger/sums.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { WON_UNIT_LINE } from '../../../core/ledger/words.ts'
import { monthEventsAround } from '../../../core/monthly/events.ts'
import { monthGrid } from '../../../core/monthly/layout.ts'
import { PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { dayWithWeekday } from '../../../core/texts/dates.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { openDay } from '../../../store/nav/open.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { LEDGER_INKS } from '../inks.ts'
import { Press } from '../press.tsx'
import { useLedgerMoney, usePlannerTint } from '../use-ledger.ts'
import { countTo, DashedColumns, HandText, type Highlight, PrintText, Rules, SectionLabel } from '../writing.tsx'
import { BudgetCell } from './budget-cell.tsx'
import { CalendarDay, CalendarWeek } from './calendar-cells.tsx'
import { DrawnPart, LedgerSpread } from './sheet.tsx'
import {
  countedNote,
  leftFigure,
  leftNote,
  type LedgerMonthFigures,
  type MonthPageProps,
  useLedgerMonth,
} from './use-month.ts'

/**
 * Draws the calendar page of a month and lays the buttons that open its days over it.
 * MonthLedgerCalendar gets the month's figures and its grid, sums the grid's days in one go, and
 * deals the results out by position: one summary to a day's cell, seven to a week's sum. Title and
 * Figures write the head of the page from the same figures. The drawing goes into PageDrawing,
 * while the budget field and the buttons are laid beside it in the spread, the buttons just while
 * the page is live.
 */
const HEAD = { y: 300, size: 17, weight: 700, tracking: 1.5 }

export function MonthLedgerCalendar({ month, live, events }: MonthPageProps & { readonly events: boolean }) {
  const figures = useLedgerMonth(month)
  const ext = usePlannerStore(({ data }) => data.ext)
  const grid = monthGrid(month, weekStartNumber(useWeekStart()))
  // A month that yields no grid draws nothing. The hooks stand above this return because React
  // needs the same hooks called in the same order on each render; one placed below it would break
  // that.
  if (!grid) return null
  const { left, weeks, right, top, bottom } = LEDGER_MONTH_GRID
  const { cells, rows } = grid
  // The rows share a fixed height, so a month of six weeks gets lower cells than one of five. That
  // is why the days are told when there are six.
  const height = (bottom - top) / rows
  const boxOf = (at: number) => ledgerMonthCell(grid, at)
  // The days of the neighbouring months are summed too, which keeps this list in step with cells.
  // The code below depends on that order: days[at] belongs to cells[at], and row 2 takes the
  // entries 14 to 20.
  const { days } = ledgerPeriodSummary(
    figures.ledger,
    cells.map(({ key }) => key),
  )
  // Events with a blank text are dropped before a day looks for its own. A day takes the first
  // event whose span from s to e covers it, both ends included, so a blank one left in could hide
  // another that has something to show. With events off the list is empty and the cells keep their
  // space for amounts.
  const plans = events ? monthEventsAround({ ext }, grid.first, grid.last).filter(({ text }) => text.trim()) : []
  return (
    <LedgerSpread data-ledger-month={month} data-ledger-month-page="cal">
      <PageDrawing>
        <Title figures={figures} events={events} />
        <Figures figures={figures} />
        {cells.slice(0, 7).map(({ weekday }, at) => (
          <PrintText
            key={at}
            {...HEAD}
            text={WEEKDAYS_UPPER[weekday - 1]!}
            x={boxOf(at).x + 14}
            fill={weekdayInk(weekday)}
          />
        ))}
        <PrintText {...HEAD} text={ledgerText('wkHead')} x={right - 12} align={1} />
        <Rules across={countTo(rows - 1).map((row) => [left, right, top + (row + 1) * height])} />
        <DashedColumns xs={countTo(6).map((at) => boxOf(at + 1).x)} top={top} bottom={bottom} />
        <Rules weight="medium" down={[[weeks, top, bottom]]} />
        <Rules weight="heavy" across={[top, bottom].map((y) => [left, right, y])} />
        {cells.map((cell, at) => (
          <CalendarDay
            key={at}
            cell={cell}
            box={boxOf(at)}
            summary={days[at]!}
            today={figures.today}
            event={plans.find(({ s, e }) => s <= cell.key && cell.key <= e)}
            tight={rows === 6}
          />
        ))}
        {countTo(rows).map((row) => (
          <CalendarWeek
            key={row}
            figures={figures}
            days={days.slice(row * 7, row * 7 + 7)}
            box={rectXYWH(weeks, top + row * height, right - weeks, height)}
          />
        ))}
      </PageDrawing>
      <BudgetCell
        month={month}
        live={live}
        budget={figures.budget}
        box={rectXYWH(502, 138, 257.2, 108)}
        baseline={212}
        size={54}
        look="gauge"
      />
      <DrawnPart top={top} />
      {live &&
        cells.map(
          ({ key, inMonth }, at) =>
            inMonth && (
              <Press
                key={key}
                box={boxOf(at)}
                name={dayWithWeekday(key)}
                {...(days[at]!.bad && { hint: ledgerText('ledgerBad') })}
                data-ledger-open-day={key}
                onClick={() => openDay(key)}
              />
            ),
        )}
    </LedgerSpread>
  )
}

function Title({ figures, events }: { figures: LedgerMonthFigures; events: boolean }) {
  const { year, number, name } = figures
  const { currency } = useLedgerMoney()
  const tint = usePlannerTint()
  // False unless the currency is KRW and the language is Korean. The note line filters out empty
  // parts before joining them, so no stray dot is left when this one is missing.
  const unit = currency === 'KRW' && currentLanguage() === 'ko' && WON_UNIT_LINE
  // Shared by both small lines beside the month's number. Starting at 190 with a room of 290 they
  // end at 480, short of the first figure at 500.
  const small = { x: 190, size: 20, weight: 600, tracking: 0.4, room: 290, fill: PAPER_INK.soft }
  return (
    <>
      <HandText
        text={String(number)}
        x={116}
        y={236}
        size={150}
        align={0.5}
        room={116}
        fill={PAPER_INK.red}
        highlight={{ colour: tint, low: true }}
      />
      <PrintText text={name} x={188} y={170} size={30} weight={700} tracking={2} />
      <PrintText
        {...small}
        text={`${ledgerText('calSub', { y: year })} · ${ledgerText(events ? 'mcSched' : 'mcAmt')}`}
        y={206}
      />
      <PrintText {...small} text={[unit, countedNote(figures)].filter(Boolean).join(' · ')} y={238} />
    </>
  )
}

/**
 * Five columns with a gap of 30 between them, as the pitch is 291.2 and the width 261.2. The last
 * begins at 500 + 4 × 291.2 = 1664.8 and ends at 1926. The budget field in MonthLedgerCalendar is
 * placed by numbers of its own, 502 to 759.2, so a change here has to be carried over there.
 */
const STAT = { left: 500, pitch: 291.2, width: 261.2 }

function Figures({ figures }: { figures: LedgerMonthFigures }) {
  // The saved sum is written under LEFT just while no budget is set and the sum isn't zero; the
  // note from leftNote stands below in either case.
  const { counted, budget } = figures
  const { currency, money } = useLedgerMoney()
  const short = (amount: number) => shortAmount(amount, currency)
  // The order of the keys is the order of the columns, since Object.entries keeps string keys as
  // they were inserted. BUDGET has no text because BudgetCell fills that column, and LEFT must
  // stay fourth: the two small notes below are placed with xOf(3).
  const cells: Record<string, { text: string; fill?: string; highlight?: Highlight }> = {
    BUDGET: { text: '' },
    INCOME: { text: signAmount(true, short(counted.i)), fill: LEDGER_INKS.income },
    SPENT: { text: signAmount(false, short(counted.e)), fill: LEDGER_INKS.spend },
    LEFT: leftFigure(figures, short),
    'NO-SPEND': { text: ledgerText('daysOf', { n: counted.noSpend }), fill: LEDGER_INKS.noSpend },
  }
  const xOf = (at: number) => STAT.left + at * STAT.pitch
  return (
    <>
      {Object.entries(cells).map(([label, figure], at) => (
        <g key={label} data-ledger-month-stat={label}>
          <SectionLabel text={label} x0={xOf(at)} x1={xOf(at) + STAT.width} y={120} close={252} />
          <HandText {...figure} x={xOf(at) + STAT.width / 2} y={212} size={54} align={0.5} room={STAT.width - 20} />
        </g>
      ))}
      {!budget && counted.s !== 0 && (
        <g data-ledger-month-saved={counted.s}>
          <PrintText
            text={ledgerText('savedText', { amount: money(counted.s) })}
            x={xOf(3) + STAT.width}
            y={143}
            size={16}
            weight={600}
            align={1}
            room={STAT.width - 4}
            fill={PAPER_INK.soft}
          />
        </g>
      )}
      <PrintText
        text={leftNote(figures)}
        x={xOf(3) + STAT.width / 2}
        y={239}
        size={16}
        weight={600}
        align={0.5}
        room={STAT.width - 4}
        fill={PAPER_INK.soft}
      />
    </>
  )
}
