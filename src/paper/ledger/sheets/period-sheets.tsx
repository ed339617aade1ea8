// The sheets that sum a week and a month, days ahead included. Nothing is written on them.
import { weekdayShortNamesMondayFirst } from '../../../core/calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { monthOfInsertAnchor } from '../../../core/inserts/shown.ts'
import { balanceOn } from '../../../core/ledger/budgets.ts'
import { LEDGER_LAYOUT } from '../../../core/ledger/layout.ts'
import { type DaySummary, ledgerMonthSummary, ledgerWeekSummary } from '../../../core/ledger/sums.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { useToday } from '../../../ui/state/today.ts'
import { useMarksToday } from '../../frame/page-context.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { MonthHeading, weekOfInsert } from '../../inserts/spans.tsx'
import { LEDGER_INKS } from '../inks.ts'
import { UncountedMark } from '../marks.tsx'
import { useActiveLedgerView, useLedgerModel, useLedgerMoney } from '../use-ledger.ts'
import { PrintText } from '../writing.tsx'
import { balanceInk, BandAmounts, FIGURE, LedgerBudgetBar, LedgerCategoryGrid, RegularPaymentsList } from './blocks.tsx'

const { left, right } = LEDGER_LAYOUT
const { income, spend } = LEDGER_INKS

/**
 * One summary feeds the band, the budget bar, the table and the categories, so their figures
 * agree. In the table rows 0 to 6 are the days and row 7 is the subtotal, whose place has to match
 * the lines that ruleWeekSheet prints.
 */
export function LedgerWeekSheet({ page }: InsertProps) {
  const { band, budget, days: table, cats, subs } = LEDGER_LAYOUT.week
  const ledger = useLedgerModel()
  const { step, money, spent, earned } = useLedgerMoney()
  // Today decides which month's regular payments are listed. In a week from 26 February to 3 March
  // the list is that of March if today is 1 March. If today lies outside the week, the month of
  // its first day is taken.
  const today = useToday()
  const { days } = weekOfInsert(page)
  const week = ledgerWeekSummary(ledger, days[0]!, step)
  // The balances are matched to the summary's days by index, so both must run in the same order.
  // The last one, at index 6, is also the balance in the band.
  const balances = days.map((day) => balanceOn(ledger, day))
  useActiveLedgerView(page.live, false)

  // Half a pitch leads to the middle of the row, and 10 more lowers the baseline so that the
  // figures look centred. With a pitch of 60 the first baseline is at top + 40.
  const baseline = (row: number) => table.top + (row + 0.5) * table.pitch + 10
  const name = (row: number, text: string, fill: string) => (
    <PrintText {...FIGURE} align={0} text={text} x={left + 12} y={baseline(row)} fill={fill} />
  )
  // The column is an index into colsRight. Index 0 ends the column of day names, where the
  // uncounted mark stands, so figures begin at 1. A null text becomes a faint dot.
  const figure = (row: number, column: 1 | 2 | 3, text: string | null, fill: string) => (
    <PrintText
      {...FIGURE}
      text={text ?? '·'}
      x={table.colsRight[column] - 8}
      y={baseline(row)}
      room={306}
      fill={text ? fill : PAPER_INK.faint}
    />
  )
  // A day without income or spending shows dots there, but its balance is always written, because
  // a balance of zero is a figure too. The subtotal row prints its sums even at zero and has no
  // balance.
  return (
    <>
      <PageDrawing>
        <BandAmounts band={band} values={[week.i, week.e, balances[6]!]} saved={week.s} />
        <LedgerBudgetBar top={budget.barTop} budget={week.budget} />
        {week.days.map(({ day, i, e, bad }, row) => {
          // ISO weekdays run from 1 for Monday to 7 for Sunday, hence the step back by one for the
          // list of names. Number drops the leading zero of the date, so a key that ends in 07
          // prints 7.
          const weekday = isoWeekdayOfKey(day)
          return (
            <g key={day} data-ledger-day={day}>
              {name(row, `${weekdayShortNamesMondayFirst()[weekday - 1]} ${Number(day.slice(8))}`, weekdayInk(weekday))}
              {bad && <UncountedMark x={table.colsRight[0] - 28} y={baseline(row)} size={26} />}
              {figure(row, 1, i ? earned(i) : null, income)}
              {figure(row, 2, e ? spent(e) : null, spend)}
              {figure(row, 3, money(balances[row]!), balanceInk(balances[row]!, PAPER_INK.soft))}
            </g>
          )
        })}
        {name(7, ledgerText('subTotal'), PAPER_INK.print)}
        {figure(7, 1, earned(week.i), income)}
        {figure(7, 2, spent(week.e), spend)}
        <LedgerCategoryGrid cats={cats} period={week} />
      </PageDrawing>
      <RegularPaymentsList page={page} subs={subs} month={(days.includes(today) ? today : days[0]!).slice(0, 7)} />
    </>
  )
}

/**
 * Here the band's third figure is the net of the month, not a balance as on the week sheet; the
 * balance at the month's end stands by itself at the top right. The regular payments are those of
 * the sheet's own month, whatever day today is.
 */
export function LedgerMonthSheet({ page }: InsertProps) {
  const { end, band, budget, cats, subs } = LEDGER_LAYOUT.month
  const { step, money } = useLedgerMoney()
  const month = monthOfInsertAnchor(page.entry.at, page.day)
  const summary = ledgerMonthSummary(useLedgerModel(), month, step)
  useActiveLedgerView(page.live, false)
  return (
    <>
      <PageDrawing>
        <MonthHeading month={month} page={page} />
        {/* A month in the ledger's look counts up to today. */}
        <PrintText
          text={ledgerText('countedWhole')}
          x={left + band.cellW + 12}
          y={end.label}
          size={22}
          weight={500}
          fill={PAPER_INK.soft}
        />
        <g data-ledger-end={summary.end}>
          <PrintText
            {...FIGURE}
            text={money(summary.end)}
            x={right}
            y={end.baseline}
            size={40}
            room={700}
            fill={balanceInk(summary.end)}
          />
        </g>
        <BandAmounts band={band} values={[summary.i, summary.e, summary.net]} saved={summary.s} />
        <LedgerBudgetBar top={budget.barTop} budget={summary.budget} />
        <FlowByDay days={summary.days} accent={page.accent} />
        <LedgerCategoryGrid cats={cats} period={summary} />
      </PageDrawing>
      <RegularPaymentsList page={page} subs={subs} month={month} />
    </>
  )
}

/**
 * Draws one slot for each day: a bar for what was spent, a dot at the top for income, and a mark
 * when something is uncounted. The bars compare the days of one month only, since the scale comes
 * from that month's largest day.
 */
function FlowByDay({ days, accent }: { days: readonly DaySummary[]; accent: string }) {
  const { top, bottom, numbers } = LEDGER_LAYOUT.month.flow
  const today = useToday()
  const marksToday = useMarksToday()
  // The slots share the full width, so a month of 28 days fills the sheet as one of 31 does.
  const width = (right - left) / days.length
  // The floor of 1 keeps a month without spending from dividing by zero.
  const largest = Math.max(1, ...days.map(({ e }) => e))
  return days.map(({ day, i, e, bad }, at) => {
    // The date is the index plus one, so the days must start at the first of the month without
    // gaps. Numbers are printed under the 1st, each fifth day and the last: a month of 31 days
    // shows 30 and 31 side by side.
    const [x, date] = [left + at * width, at + 1]
    // The largest day ends 16 below the top. The income dot takes up the first 12 of these, so the
    // two never touch. A day with half the largest spending gets half that height.
    const height = (e / largest) * (bottom - top - 16)
    return (
      <g key={day} data-ledger-flow={day} data-e={e}>
        {e > 0 && (
          <rect
            x={x + 3}
            y={bottom - height}
            width={width - 6}
            height={height}
            rx={3}
            opacity={0.75}
            fill={marksToday && day === today ? accent : PAPER_INK.plum}
          />
        )}
        {i > 0 && <circle cx={x + width / 2} cy={top + 6} r={6} fill={income} />}
        {bad && <UncountedMark x={x + width / 2 - 5} y={numbers + 19} size={20} />}
        {(date === 1 || date % 5 === 0 || date === days.length) && (
          <PrintText text={String(date)} x={x + width / 2} y={numbers} size={16} align={0.5} fill={PAPER_INK.soft} />
        )}
      </g>
    )
  })
}
