// The month so far: its budget, fixed expenses, days without spending, categories and savings, and a line for the next one.
import { clamp01 } from '../../../core/base/numbers.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import { fixedListLayout, stampSheetLayout, SUMMARY_CATEGORY_PLACES } from '../../../core/ledger/layout.ts'
import { percentOf, shortAmount } from '../../../core/ledger/money.ts'
import { ledgerMonthKey, parseLedgerMonth, writeLedgerMonth } from '../../../core/ledger/records.ts'
import { categorySums, fixedExpensesOfMonth, topCategories } from '../../../core/ledger/sums.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { openLedgerDialog } from '../dialog-store.ts'
import { HIGHLIGHTS, LEDGER_INKS } from '../inks.ts'
import { NoSpendStamp } from '../marks.tsx'
import { Press } from '../press.tsx'
import { useLedgerMoney, usePlannerTint } from '../use-ledger.ts'
import { countTo, HandText, HighlightSwash, PrintText, Rules, SectionLabel } from '../writing.tsx'
import { BudgetCell } from './budget-cell.tsx'
import { FixedBlock } from './fixed-block.tsx'
import { LedgerNote } from './note.tsx'
import { DrawnPart, LedgerSpread } from './sheet.tsx'
import { SummaryCategories } from './summary-categories.tsx'
import { LEFT_HALF, LIST_TOP, RIGHT_HALF } from './summary-places.ts'
import {
  countedNote,
  leftFigure,
  leftNote,
  type LedgerMonthFigures,
  type MonthPageProps,
  useLedgerMonth,
} from './use-month.ts'

const { soft, faint } = PAPER_INK

/**
 * Head, UsedBand, Stamps and Saving all take the same figures object, so the month is reckoned
 * once per render and the parts cannot disagree about how many days count.
 */
interface FiguresProps {
  readonly figures: LedgerMonthFigures
}

/**
 * The vertical places are worked out first from the number of rows, then the page is laid in two
 * layers: PageDrawing holds what is only drawn, and the budget cell, the saving press, the fixed
 * block and the note follow it. The press is left out when live is false; the other three are
 * handed live themselves.
 */
export function MonthLedgerSummary({ month, live }: MonthPageProps) {
  const planner = usePlanner()
  const figures = useLedgerMonth(month)
  // This asks for the whole month and is not given the counted days. Its number of rows also
  // decides, through fixedListLayout, how far down the left half the stamps begin.
  const fixed = fixedExpensesOfMonth(figures.ledger, month)
  const list = fixedListLayout(fixed.rows.length)
  const sums = topCategories(categorySums(figures.counted, useLedgerMoney().categories), SUMMARY_CATEGORY_PLACES)
  // Each category pushes the saving block down by 92, but from the fourth on it stays put: no sums
  // give 426 + 0 + 60 = 486, four or more give 426 + 368 + 60 = 854.
  const savingTop = LIST_TOP + Math.min(sums.length, 4) * 92 + 60
  // The rules at nextTop + 84 and + 150 lie 66 apart, which is the pitch of the note's region.
  // Both hang on this value so that the writing stays on its lines; change the spacing of one only
  // with the other.
  const nextTop = savingTop + 190
  // The press over the saving block spans savingTop + 14 to + 124, just above the rule that Saving
  // draws at + 126, so it has to move whenever that block does.
  return (
    <LedgerSpread data-ledger-month={month} data-ledger-month-page="sum">
      <PageDrawing>
        <Head figures={figures} />
        <UsedBand figures={figures} />
        <Rules down={[[980, 380, 1240]]} />
        <Stamps figures={figures} top={LIST_TOP + list.rows * list.pitch + 110} />
        <SummaryCategories sums={sums} />
        <Saving figures={figures} top={savingTop} />
        <SectionLabel text="NEXT MONTH" {...RIGHT_HALF} y={nextTop + 16} />
        <Rules across={[84, 150].map((dy) => [RIGHT_HALF.x0, RIGHT_HALF.x1, nextTop + dy])} />
      </PageDrawing>
      <BudgetCell
        month={month}
        live={live}
        budget={figures.budget}
        box={rectXYWH(560, 140, 421.33, 122)}
        baseline={244}
        size={80}
        look="figure"
      />
      <DrawnPart top={LIST_TOP} />
      {live && (
        <Press
          box={rectXYWH(RIGHT_HALF.x0, savingTop + 14, RIGHT_HALF.x1 - RIGHT_HALF.x0, 110)}
          name="SAVING"
          hint={ledgerText('ledgerManage')}
          data-ledger-saving-settings=""
          onClick={() => openLedgerDialog(planner, { mode: 'all', month })}
        />
      )}
      <FixedBlock month={month} live={live} fixed={fixed} />
      <LedgerNote
        id={ledgerMonthKey(month)}
        read={(record) => parseLedgerMonth(record).next}
        write={(record, next, time) => writeLedgerMonth(record, { next }, time)}
        region={{ left: 1020, width: 910, top: nextTop + 24, pitch: 66, fs: 44 }}
        hint={ledgerText('nextHint')}
        live={live}
      />
    </LedgerSpread>
  )
}

/**
 * Three cells of 433.33 with gaps of 40: cell 0 runs from 560 to 993.33, cell 2 from 1506.66 to
 * about 1940, where the right half ends.
 */
const cellOf = (at: number) => ({ x0: 560 + 473.33 * at, x1: 993.33 + 473.33 * at })

/**
 * Draws the labels of all three cells but the figures of the last two only. The budget's own
 * figure comes from BudgetCell, whose box ends at 981.33, the same 12 inside its cell as the
 * figures here.
 */
function Head({ figures }: FiguresProps) {
  const { year, number, name, counted } = figures
  const { money, spent } = useLedgerMoney()
  const tint = usePlannerTint()
  // Right-aligned: for cell 1 the text ends at 1466.66 - 12 = 1454.66 and may reach 408 to the
  // left. Props written after the spread win, which is how the small note above the last figure
  // gets its own y and size.
  const figure = (at: number) => ({ x: cellOf(at).x1 - 12, y: 244, size: 80, align: 1, room: 408 }) as const
  const d = counted.days.length
  // With no counted day the month still lies ahead, so there is no day to name and the line falls
  // back to year, name and countedNote.
  const asOf = d ? ledgerText('asOf', { y: year, MONTH: name, d }) : `${year} ${name} · ${countedNote(figures)}`
  return (
    <>
      <HandText
        text={ledgerText('monthTitle', { m: number })}
        x={64}
        y={216}
        size={92}
        room={466}
        highlight={{ colour: tint, low: true }}
      />
      <PrintText text={asOf} x={62} y={262} size={19} weight={600} tracking={1} room={470} fill={soft} />
      {['BUDGET', 'SPENT', 'LEFT'].map((label, at) => (
        <SectionLabel key={label} text={label} {...cellOf(at)} y={120} close={266} />
      ))}
      <HandText {...figure(1)} text={spent(counted.e)} fill={LEDGER_INKS.spend} />
      <HandText {...figure(2)} {...leftFigure(figures, money)} />
      <PrintText text={leftNote(figures)} {...figure(2)} y={152} size={19} weight={600} fill={soft} />
    </>
  )
}

/**
 * Without a budget there is no share to show, and the band's place stays empty.
 */
function UsedBand({ figures: { budget, counted, length } }: FiguresProps) {
  if (!budget) return null
  const { pct, frac, over } = budget
  const d = counted.days.length
  // The share of the month is told only while the month is running, for instance 15 of 30 days as
  // 50 percent beside the budget's pct. Before its first day and once all days count, the
  // comparison would say nothing.
  const text =
    d > 0 && d < length
      ? ledgerText('usedLine', { pct, mpct: percentOf(d, length), d })
      : ledgerText('usedLineAll', { pct })
  // A frac of 0.5 gives a band of 463. The floor of 0.02 keeps a stub of about 18.5 visible when
  // next to nothing is spent. Only this lower end is held here; the upper one rests on the frac
  // from budgetUsage.
  return (
    <g data-ledger-month-used={pct}>
      <HighlightSwash
        box={rectXYWH(60, 300, 926 * Math.max(frac, 0.02), 44)}
        colour={over ? HIGHLIGHTS.over : HIGHLIGHTS.purple}
        alpha={0.6}
      />
      <HandText text={text} x={70} y={334} size={36} />
    </g>
  )
}

/**
 * Goes through every day of the month, not just the counted ones, so the sheet keeps its full
 * shape from the first day on.
 */
function Stamps({ figures: { counted, length }, top }: FiguresProps & { readonly top: number }) {
  const { scale, centreOf } = stampSheetLayout(top + 30, length)
  return (
    <>
      <SectionLabel text="NO-SPEND STAMPS" {...LEFT_HALF} y={top + 8} />
      {countTo(length).map((at) => {
        // The index stands for the day: counted.days has to start at the first of the month and
        // leave no gap. On the 12th of a 30-day month, indexes 0 to 11 find a summary and 12 to 29
        // find undefined.
        const [{ x, y }, passed] = [centreOf(at), counted.days[at]]
        if (passed?.ns) return <NoSpendStamp key={at} x={x} y={y} r={36 * scale} day={at + 1} />
        // What remains is a day with spending, drawn as a solid ring, or a day still to come,
        // dashed and fainter.
        return (
          <g key={at}>
            <circle
              cx={x}
              cy={y}
              r={34 * scale}
              fill="none"
              strokeWidth={1.5}
              stroke={passed ? PAPER_INK.rule : faint}
              strokeDasharray={passed ? undefined : '4 5'}
            />
            <PrintText
              text={String(at + 1)}
              x={x}
              y={y + 9 * scale}
              size={24 * scale}
              weight={600}
              align={0.5}
              fill={passed ? soft : faint}
            />
          </g>
        )
      })}
    </>
  )
}

/**
 * Saved amount, goal and percentage share one line, so the places to the right depend on how wide
 * the saved amount turns out.
 */
function Saving({ figures: { ledger, counted }, top }: FiguresProps & { readonly top: number }) {
  const { currency, money } = useLedgerMoney()
  const goal = ledger.cfg.sg
  const saved = shortAmount(counted.s, currency)
  // Measured at 64, the size it is drawn in; the two must agree. The goal starts 26 after the
  // amount. At the cap of 420 it starts at 1480 and ends by 1730, short of the percentage, which
  // reaches left to 1746 at most.
  const width = Math.min(420, useHandMeasure().widthOf(saved, 64))
  // The band is clamped while the percentage is not: saving one and a half times the goal fills
  // the 902 and reads 150%.
  return (
    <g data-ledger-saved={counted.s}>
      <SectionLabel text="SAVING" {...RIGHT_HALF} y={top + 2} />
      <Rules across={[[RIGHT_HALF.x0, RIGHT_HALF.x1, top + 126]]} />
      {goal && (
        <HighlightSwash
          box={rectXYWH(1024, top + 44, 902 * clamp01(counted.s / goal), 60)}
          colour={HIGHLIGHTS.green}
          alpha={0.6}
        />
      )}
      <HandText text={saved} x={1034} y={top + 92} size={64} room={width} />
      {goal && (
        <>
          <PrintText text={`/ ${money(goal)}`} x={1060 + width} y={top + 88} size={22} room={250} fill={soft} />
          <HandText text={`${percentOf(counted.s, goal)}%`} x={1916} y={top + 92} size={52} align={1} room={170} />
        </>
      )}
    </g>
  )
}
