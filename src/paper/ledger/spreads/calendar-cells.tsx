// A day of the ledger's calendar, and the sum of a week beside its row.
import { type Rect, rectBottom, rectRight } from '../../../core/base/rect.ts'
import { dayIndexOf } from '../../../core/calendar/day-key.ts'
import { shortAmount, signAmount } from '../../../core/ledger/money.ts'
import { budgetOfPeriod, type DaySummary, sumDays, totalsOf } from '../../../core/ledger/sums.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { MONTH_EVENT_COLOURS, type MonthEvent } from '../../../core/monthly/events.ts'
import type { MonthGridCell } from '../../../core/monthly/layout.ts'
import { PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { useMarksToday } from '../../frame/page-context.ts'
import { measureText } from '../../text/role-text.ts'
import { useHand } from '../../text/use-hand-font.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { HIGHLIGHTS, LEDGER_INKS } from '../inks.ts'
import { NoSpendOval, RepeatMark, UncountedMark, useNoSpendOvalWidth } from '../marks.tsx'
import { useLedgerMoney } from '../use-ledger.ts'
import { HandText, PrintText } from '../writing.tsx'
import type { LedgerMonthFigures } from './use-month.ts'

/**
 * Draws a single day of the month grid and the small column of sums that closes a week's row.
 * CalendarDay hands its props on unchanged to Amounts, which compares the day with today and so
 * chooses between the counted figures and those written ahead. CalendarWeek works apart from both:
 * it takes the summaries of a row, narrows them to the month's own days and stacks whichever lines
 * have something to say. Positions are offsets from the box that the caller passes in.
 */
const { soft, red } = PAPER_INK

interface CalendarDayProps {
  readonly cell: MonthGridCell
  readonly box: Rect
  readonly summary: DaySummary
  readonly today: DayKey
  /**
   * Undefined where no event covers the day or events are switched off; besides the text itself,
   * it decides whether the income has to give way.
   */
  readonly event: MonthEvent | undefined
  /** The month has six weeks. */
  readonly tight: boolean
}

export function CalendarDay(props: CalendarDayProps) {
  const { cell, box, summary, today, event } = props
  const marksToday = useMarksToday()
  // Days of the neighbouring months get faint ink, and the early return below leaves them at the
  // bare date, even when their summary holds sums.
  const ink = cell.inMonth ? weekdayInk(cell.weekday) : PAPER_INK.faint
  const date = (
    <PrintText
      text={String(Number(cell.key.slice(-2)))}
      x={box.x + 30}
      y={box.y + 43}
      size={28}
      weight={600}
      align={0.5}
      fill={ink}
    />
  )
  if (!cell.inMonth) return date
  return (
    <g data-ledger-cal-day={cell.key}>
      {marksToday && cell.key === today && (
        <circle cx={box.x + 30} cy={box.y + 33} r={24} fill="none" stroke={red} strokeWidth={2.6} />
      )}
      {date}
      {summary.bad && <UncountedMark x={box.x + 62} y={box.y + 43} size={28} />}
      {event && (
        <HandText
          text={event.text}
          x={box.x + 18}
          y={box.y + 90}
          size={30}
          room={box.width - 30}
          cut
          highlight={{ colour: MONTH_EVENT_COLOURS[event.c]?.fill ?? HIGHLIGHTS.none, pad: 6 }}
        />
      )}
      <Amounts {...props} />
    </g>
  )
}

/** A day ahead counts nowhere yet: what is written for it stands in soft ink, with the payments that fall on it whole. */
function amountsAhead({ items }: DaySummary) {
  // Keeps entries without a mode and, of those with one, just the expenses marked 'once'. A 'once'
  // income or an expense of another mode is left out of the totals ahead.
  const shown = items.filter(({ mode, kind }) => !mode || (mode === 'once' && kind === 'e'))
  // The fields after the spread win over those of totalsOf, so a day ahead never gets the no-spend
  // oval. The repeat mark follows from any kept entry that has a mode.
  return { ...totalsOf(shown), ns: false, repeats: shown.some(({ mode }) => mode) }
}

function Amounts({ box, summary, today, event, tight }: CalendarDayProps) {
  const { currency } = useLedgerMoney()
  const { widthOf } = useHandMeasure()
  const oval = useNoSpendOvalWidth()
  // Today itself is not ahead, since the comparison is strict: its figures are taken from the
  // summary as counted.
  const isAhead = summary.day > today
  const { i, e, ns, repeats } = isAhead ? amountsAhead(summary) : { ...summary, repeats: false }
  const size = isAhead ? 28 : tight ? 30 : 34
  // The step from the spent line up to the income line. With size 34 and a hand scale of 1 it is
  // 36, so the top of the income lies 70 above y. Beside an event and a spent sum, the income is
  // therefore raised once the box is less than 182 high (22 + 70 + 90).
  const line = size * useHand().scale + 2
  const [x, y] = [rectRight(box) - 14, rectBottom(box) - 22]
  // Income goes up beside the date where the lines below are taken.
  const raised = ns || (e !== 0 && event !== undefined && y - line - size < box.y + 90)
  const amount = { x, size, align: 1 } as const
  const spent = signAmount(false, shortAmount(e, currency))
  // The oval and the repeat mark share the line with the spent amount, so their width comes off
  // its room. They can't meet: ns is false on days ahead, and repeats is false on the others.
  const room = box.width - 28 - (ns ? oval + 4 : repeats ? 24 : 0)
  return (
    <>
      {i !== 0 && (
        <HandText
          {...amount}
          text={signAmount(true, shortAmount(i, currency))}
          y={raised ? box.y + 44 : e ? y - line : y}
          room={box.width - (raised ? (summary.bad ? 100 : 78) : 28)}
          fill={isAhead ? soft : LEDGER_INKS.income}
        />
      )}
      {e !== 0 && <HandText {...amount} text={spent} y={y} room={room} fill={isAhead ? soft : LEDGER_INKS.spend} />}
      {repeats && <RepeatMark x={x - Math.min(room, widthOf(spent, size)) - 16} y={y - 8} r={8} ink={soft} />}
      {ns && (
        <NoSpendOval x={box.x + (e ? 10 + oval / 2 : box.width / 2)} y={y - 10} seed={dayIndexOf(summary.day) ?? 0} />
      )}
    </>
  )
}

/** What was spent and what is left of the budget are both those of the month's own days. */
export function CalendarWeek(props: { figures: LedgerMonthFigures; days: readonly DaySummary[]; box: Rect }) {
  const { figures, days, box } = props
  const { currency, step } = useLedgerMoney()
  const short = (amount: number) => shortAmount(amount, currency)
  // The first and last rows can hold days of the neighbouring months; the prefix test drops them,
  // so that two months showing the same week don't both count them.
  const own = days.filter(({ day }) => day.startsWith(figures.month))
  const passed = own.filter(({ day }) => day <= figures.today)
  const { i, e, noSpend } = sumDays(passed)
  // The budget is asked for the week's own days, those still to come included, while the sums
  // above stop at today. A week with no day passed yet gets null and so no budget line.
  const budget = passed.length ? budgetOfPeriod(figures.ledger, own, step, figures.today) : null
  const lines = [
    e !== 0 && { label: ledgerText('wkSpent'), text: signAmount(false, short(e)), fill: LEDGER_INKS.spend },
    i !== 0 && { label: ledgerText('wkIncome'), text: signAmount(true, short(i)), fill: LEDGER_INKS.income },
    budget !== null && {
      label: ledgerText(budget.over ? 'wkOver' : 'wkLeft'),
      text: short(Math.abs(budget.left)),
      fill: budget.over ? red : PAPER_INK.text,
    },
    noSpend > 0 && { label: '', text: ledgerText('noSpendDays', { n: noSpend }), fill: LEDGER_INKS.noSpend },
  ].filter((line) => line !== false)
  // Lines stand 34 apart until they no longer fit: four lines in a box 120 high get (120 - 16) / 4
  // = 26. With no lines the division gives Infinity, the minimum stays 34 and nothing is drawn.
  const pitch = Math.min(34, (box.height - 16) / lines.length)
  return lines.map(({ label, ...value }, at) => {
    // Centres the block of lines in the box. In a box 200 high, two lines with a pitch of 34 leave
    // 66 above them and stand at 92 and 126.
    const y = box.y + (box.height - pitch * lines.length) / 2 + pitch * (at + 1) - 8
    return (
      <g key={label} data-ledger-week-row={label || 'ns'}>
        <PrintText text={label} x={box.x + 14} y={y} size={17} weight={600} fill={soft} />
        <HandText
          {...value}
          x={rectRight(box) - 8}
          y={y}
          size={24}
          align={1}
          room={box.width - 30 - measureText(label, 'print', 17, 600)}
        />
      </g>
    )
  })
}
