// A week in the ledger look: what it comes to, its days side by side, its categories and a note.
import { rectXYWH } from '../../../core/base/rect.ts'
import { MONTHS_LONG } from '../../../core/calendar/date-texts.ts'
import { addDaysToKey, civilOfKey, isDayKey } from '../../../core/calendar/day-key.ts'
import { weekDays, weekKeyOf } from '../../../core/calendar/weeks.ts'
import { WEEK_CATEGORY_PLACES, weekCategoryGrid } from '../../../core/ledger/layout.ts'
import { roundToUnit } from '../../../core/ledger/money.ts'
import { ledgerWeekKeyIn, parseLedgerWeek, writeLedgerWeek } from '../../../core/ledger/records.ts'
import {
  ledgerWeekSummary,
  type PeriodBudget,
  type PeriodSummary,
  sumDays,
  topCategories,
  weekCategoryList,
} from '../../../core/ledger/sums.ts'
import { categorySumName, daySpanText, ledgerText, ofBudgetDays, weekOfMonthText } from '../../../core/ledger/texts.ts'
import { weekColumnX } from '../../../core/pads/geometry.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { dayWithWeekday } from '../../../core/texts/dates.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { openDay } from '../../../store/nav/open.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { useToday } from '../../../ui/state/today.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { WeekHeadArt } from '../../weekly/column-art.tsx'
import { WeeklyGoal, WeeklyStars } from '../../weekly/week-head.tsx'
import type { WeekSpreadProps } from '../../weekly/week-spread.tsx'
import { categoryHighlight, HIGHLIGHTS, LEDGER_INKS, OVER_INK } from '../inks.ts'
import { Press } from '../press.tsx'
import { useBudgetHint, useInviting, useLedgerInBook, useLedgerMoney, usePlannerTint } from '../use-ledger.ts'
import { DashedColumns, HandText, PrintText, Rules, SectionLabel } from '../writing.tsx'
import { LedgerNote } from './note.tsx'
import { DrawnPart, LedgerSpread } from './sheet.tsx'
import { WEEK_COLUMN, WeekDayColumn } from './week-column.tsx'

const { soft, faint } = PAPER_INK

/**
 * Finds the week's days, sums them once and hands the same summary to the head, budget, columns
 * and categories. The goal, stars, note and presses follow the drawing, and each of them is told
 * or decided by live.
 */
export function WeekLedgerSpread({ week: day, interactive = true }: WeekSpreadProps) {
  const start = useWeekStart()
  const today = useToday()
  // The hook stands before the && on purpose: the other way round it would be skipped when
  // interactive is false, and React needs the same hooks on every render.
  const live = useInviting() && interactive
  // A value that is no day key falls back to the week of today.
  const monday = weekKeyOf(isDayKey(day) ? day : today, start)
  const days = weekDays(monday, start)
  // Two keys name the same week. The goal, the stars and the Thursday go by monday, the ledger's
  // summary and note by the first day shown, which depends on the week start. Mixing them up would
  // read or write another record.
  const first = days[0]!
  const week = ledgerWeekSummary(useLedgerInBook(days), first, useLedgerMoney().step)
  // The note's id is looked up in the planner's data and not simply formed from the date, so it
  // has to be asked again whenever the data changes; the selector does that.
  const note = usePlannerStore(({ data }) => ledgerWeekKeyIn(data, first))
  // Each press covers only the date corner of its column, 120 of 260 wide and as high as the head.
  // A bad day adds its hint there.
  return (
    <LedgerSpread data-ledger-week={first}>
      <PageDrawing>
        <WeekHeadArt />
        <WeekFigures week={week} thursday={addDaysToKey(monday, 3)} today={today} />
        <WeekBudget budget={week.budget} />
        {week.days.map((summary, at) => (
          <WeekDayColumn key={at} summary={summary} x={weekColumnX(at)} />
        ))}
        <WeekCategories week={week} />
        <SectionLabel text="ONE LINE" x0={1146} x1={1958} y={1036} close={1236} />
        <Rules across={[1128, 1188].map((y) => [1146, 1958, y])} />
      </PageDrawing>
      <WeeklyGoal week={monday} interactive={live} />
      <WeeklyStars week={monday} interactive={live} />
      <DrawnPart top={CELL.y} />
      <LedgerNote
        id={note}
        read={(record) => parseLedgerWeek(record).one}
        write={(record, one, time) => writeLedgerWeek(record, { one }, time)}
        region={{ left: 1154, width: 796, top: 1072, pitch: 60, fs: 40 }}
        hint={ledgerText('oneHint')}
        live={live}
      />
      {live &&
        days.map((each, at) => (
          <Press
            key={at}
            box={rectXYWH(weekColumnX(at), WEEK_COLUMN.top, 120, WEEK_COLUMN.head)}
            name={dayWithWeekday(each)}
            {...(week.days[at]!.bad && { hint: ledgerText('ledgerBad') })}
            data-ledger-open-day={each}
            onClick={() => {
              // Ends a running edit while this page is still the one shown; openDay then turns
              // away from it.
              endEdit()
              openDay(each)
            }}
          />
        ))}
    </LedgerSpread>
  )
}

/**
 * The label height and lower edge that the four head sections share; DrawnPart starts at the same
 * y. It may stand below the component that uses it because it is read on render, after the module
 * has loaded.
 */
const CELL = { y: 134, close: 300 }

/** A week belongs to the month of its Thursday. */
function WeekFigures({ week, thursday, today }: { week: PeriodSummary; thursday: DayKey; today: DayKey }) {
  const { step, money, spent } = useLedgerMoney()
  const tint = usePlannerTint()
  // The fallback for an unreadable key keeps month at 1, so looking up the month's name still
  // finds an entry.
  const [year, month, date] = civilOfKey(thursday) ?? [0, 1, 1]
  // Counts which Thursday of its month this is: the 7th gives 1, the 8th gives 2, the 29th gives
  // 5.
  const n = Math.ceil(date / 7)
  // Relies on the summary holding all seven days in order.
  const range = daySpanText(week.days[0]!.day, week.days[6]!.day)
  const noSpend = ledgerText('daysOf', { n: week.noSpend })
  // The words after the number start at 1166 plus this width and get 240 minus it, so they always
  // end at 1406, the cell's right edge. The cap of 184 leaves them at least 56.
  const noSpendWidth = Math.min(184, useHandMeasure().widthOf(noSpend, 76))
  // Spread over all seven days even while the week is still running, and rounded to the currency's
  // step.
  const average = ledgerText('dailyAvg', { amount: money(roundToUnit(week.e, step, 7)) })
  // A month's calendar counts no day ahead.
  const passed = week.days.filter(({ day }) => day <= today)
  // Comparing day keys as text works because year, month and day stand in that order with leading
  // zeros.
  const soFar = sumDays(passed).e
  // Told only when the sum up to today differs from the week's, that is when something is entered
  // for a later day. A past week has all its days in passed and a future one has none, so neither
  // shows it; today therefore lies in this week, and its day number, 9 for a key ending in 09, is
  // enough.
  const spentTo =
    passed.length > 0 && soFar !== week.e && ledgerText('spentTo', { d: Number(today.slice(8)), amount: money(soFar) })
  // spentTo may be false, and the filter drops it before joining, so the average then stands
  // without a separator.
  return (
    <>
      <SectionLabel
        text={ledgerText('weekHead', { n, MONTH: MONTHS_LONG[month - 1]!.toUpperCase() })}
        x0={42}
        x1={578}
        {...CELL}
      />
      <HandText text={range} x={48} y={238} size={84} room={520} highlight={{ colour: tint, low: true }} />
      <PrintText text={weekOfMonthText(year, month, n)} x={46} y={282} size={20} fill={soft} />
      <SectionLabel text="THIS WEEK" x0={594} x1={1130} {...CELL} />
      <g data-ledger-week-e={week.e}>
        <HandText text={spent(week.e)} x={1126} y={238} size={76} align={1} room={520} fill={LEDGER_INKS.spend} />
      </g>
      <g data-ledger-week-average="">
        <PrintText
          text={[spentTo, average].filter(Boolean).join(' · ')}
          x={1126}
          y={282}
          size={20}
          align={1}
          room={520}
          fill={soft}
        />
      </g>
      <SectionLabel text="NO-SPEND" x0={1146} x1={1406} {...CELL} />
      <g data-ledger-week-ns={week.noSpend}>
        <HandText text={noSpend} x={1156} y={238} size={76} room={noSpendWidth} fill={LEDGER_INKS.noSpend} />
      </g>
      <HandText
        text={ledgerText('ofDays', { n: 7 })}
        x={1166 + noSpendWidth}
        y={236}
        size={32}
        room={240 - noSpendWidth}
        fill={soft}
      />
    </>
  )
}

/**
 * An overrun comes as a negative left; the wording already says over, so the amount is written
 * without its sign. With no budget the cell shows the hint where the page is inviting, and
 * otherwise just its label.
 */
function WeekBudget({ budget }: { budget: PeriodBudget | null }) {
  const { money } = useLedgerMoney()
  const inviting = useInviting()
  const hint = useBudgetHint()
  return (
    <>
      <SectionLabel text="WEEK BUDGET" x0={1422} x1={1958} {...CELL} />
      {budget ? (
        <g data-ledger-week-budget={budget.pct}>
          <HandText text={money(budget.cap)} x={1954} y={174} size={30} align={1} fill={soft} />
          <HandText
            text={ledgerText(budget.over ? 'overBy' : 'weekLeft', { amount: money(Math.abs(budget.left)) })}
            x={1432}
            y={238}
            size={64}
            room={514}
            fill={budget.over ? OVER_INK : PAPER_INK.text}
            highlight={{ colour: budget.over ? HIGHLIGHTS.over : HIGHLIGHTS.green }}
          />
          <PrintText
            text={ofBudgetDays(budget, ledgerText('weekUsed', { amount: money(budget.used), pct: budget.pct }))}
            x={1428}
            y={282}
            size={20}
            weight={600}
            room={526}
            fill={soft}
          />
        </g>
      ) : (
        inviting && <PrintText text={hint} x={1428} y={218} size={20} room={526} fill={faint} />
      )}
    </>
  )
}

/**
 * The number of sums picks the layout: either name above amount, or name and amount side by side
 * in rows of four.
 */
function WeekCategories({ week }: { week: PeriodSummary }) {
  const { categories, spent } = useLedgerMoney()
  const { widthOf } = useHandMeasure()
  const sums = topCategories(weekCategoryList(week, categories), WEEK_CATEGORY_PLACES)
  // The stacked form writes at fixed heights, 1116 and 1186, so it suits a single row of up to
  // four; a fifth sum would land on top of the first.
  const { stacked, pitch, size } = weekCategoryGrid(sums.length)
  return (
    <>
      <SectionLabel text="BY CATEGORY" x0={42} x1={1130} y={1036} close={1236} />
      <DashedColumns xs={[314, 586, 858]} top={1066} bottom={1236} />
      {sums.map((sum, at) => {
        // Four columns at 58, 330, 602 and 874, each after the first 16 past its dashed line.
        // Index 5 falls in the second column of the second row.
        const [x, colour] = [58 + 272 * (at % 4), categoryHighlight(categories, sum.name)]
        const name = { text: categorySumName(sum), x, size, cut: true }
        // A category with nothing spent can be in the list; its amount is written faintly.
        const amount = { text: spent(sum.cents), fill: sum.cents ? LEDGER_INKS.spend : faint }
        // The middle of the row, lowered by 0.3 of the size because y is the baseline. Index 5
        // with a pitch of 40 and a size of 30 gives 1060 + 60 + 9 = 1129.
        const y = 1060 + (Math.floor(at / 4) + 0.5) * pitch + 0.3 * size
        // The amount ends at x + 242 and the name at x + 228 less this width, which keeps 14
        // between them.
        const amountWidth = Math.min(150, widthOf(amount.text, size))
        return (
          <g key={at} data-ledger-week-cat={sum.name}>
            {stacked ? (
              <>
                <HandText {...name} y={1116} room={244} highlight={{ colour, pad: 6 }} />
                <HandText
                  {...amount}
                  x={x}
                  y={1186}
                  size={44}
                  room={238}
                  highlight={{ colour, low: true, alpha: 0.55 }}
                />
              </>
            ) : (
              <>
                <HandText {...name} y={y} room={228 - amountWidth} highlight={{ colour, pad: 4 }} />
                <HandText {...amount} x={x + 242} y={y} size={size} align={1} room={amountWidth} />
              </>
            )}
          </g>
        )
      })}
    </>
  )
}
